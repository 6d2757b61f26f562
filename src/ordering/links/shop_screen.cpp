#include "ordering/links/shop_screen.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "ordering/links/words.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/watch.h"
#include "screen/excel.h"
#include "screen/screen.h"
#include "subjects/filters.h"

#include <QAbstractButton>
#include <QApplication>
#include <QBoxLayout>
#include <QCheckBox>
#include <QGroupBox>
#include <QJsonArray>
#include <QLabel>
#include <QLineEdit>
#include <QPointer>
#include <QProgressBar>
#include <QRegularExpressionValidator>
#include <QScrollArea>
#include <QThread>

namespace ordering::links {

namespace {

// The shop writes numbers now as such, now as texts.
QString textOf(const QJsonValue& value)
{
    return value.isDouble() ? QString::number(value.toDouble(), 'f', QLocale::FloatingPointShortest)
                            : value.toString();
}

bool isSuccess(const QJsonObject& reply)
{
    return reply["result"].toString() == "success";
}

// Its box takes digits only. A click selects them, so that a 2 typed before the "0" doesn't order twenty.
// What stands between those of a telephone number just goes, and so do the commas of an amount, but 1.5
// pieces are no 15.
class DigitsOnly : public QRegularExpressionValidator {
  public:
    DigitsOnly(QLineEdit* box, bool isAmount)
        : QRegularExpressionValidator(QRegularExpression("[0-9]*"), box), dropped_(isAmount ? "," : "\\D")
    {
        box->setValidator(this);
        box->setInputMethodHints(Qt::ImhDigitsOnly);
        ui::onEvent(box, QEvent::MouseButtonRelease, [box](QEvent&) { box->selectAll(); });
        if (isAmount)
            connect(box, &QLineEdit::inputRejected, box, [box] {
                box->clear();
                ShowMsg("숫자를 확인해주십시오.");
            });
    }

    State validate(QString& text, int& caret) const override
    {
        caret = int(text.left(caret).remove(dropped_).size());
        return QRegularExpressionValidator::validate(text.remove(dropped_), caret);
    }

  private:
    const QRegularExpression dropped_;
};

// What the shop offers, each with a tick and a count.
class GoodsList : public QScrollArea, public ui::HoldsWork {
  public:
    GoodsList()
    {
        setWidgetResizable(true);
        offer({});
    }

    void offer(const QJsonArray& goods)
    {
        rows_.clear();
        auto* page = new QWidget;
        auto* cells = new QGridLayout(page);
        for (const QJsonValue& one : goods) {
            const int line = int(rows_.size());
            const Row row{textOf(one["goods_idx"]).toLongLong(), textOf(one["goods_price"]).toInt(),
                          new QCheckBox(textOf(one["goods_nm"]).replace('&', "&&")), new QLineEdit("0")};
            row.tick->setObjectName(QString("chkProd_%1").arg(line + 1));
            row.count->setObjectName(QString("edProdCnt_%1").arg(line + 1));
            row.count->setAlignment(Qt::AlignRight);
            row.count->setFixedWidth(60);
            row.count->setMaxLength(6);
            new DigitsOnly(row.count, true);
            connect(row.count, &QLineEdit::textEdited, row.tick, [row](const QString& text) {
                if (!text.isEmpty()) row.tick->setChecked(true);
            });
            connect(row.count, &QLineEdit::returnPressed, row.count, [row] {
                if (row.count->text().isEmpty()) row.count->setText("0");
            });
            cells->addWidget(row.tick, line, 0);
            cells->addWidget(row.count, line, 1);
            cells->addWidget(new QLabel(grid::Money.text(db::Decimal(row.price)) + " 원"), line, 2,
                             Qt::AlignRight);
            rows_ += row;
        }
        cells->setColumnStretch(0, 1);
        cells->setRowStretch(int(rows_.size()), 1);
        setWidget(page);
        GoodsList::countAsRead();
    }

    // Their part of the order; empty when nothing is chosen.
    Json::Members chosen() const
    {
        QList<Json> lines;
        qint64 total = 0;
        for (const Row& row : rows_) {
            const qint64 count = row.count->text().toLongLong();
            if (!row.tick->isChecked() || count <= 0) continue;
            lines += Json::object({{"goods_idx", row.goods}, {"goods_cnt", count}});
            total += row.price * count;
        }
        if (lines.isEmpty()) return {};
        return {{"total_price", total}, {"goods", Json::array(lines)}};
    }

    bool hasChanges() const override { return Json::object(chosen()).text() != ordered_; }
    void countAsRead() override { ordered_ = Json::object(chosen()).text(); }

  private:
    struct Row {
        qint64 goods, price;
        QCheckBox* tick;
        QLineEdit* count;
    };
    QList<Row> rows_;
    QByteArray ordered_;
};

// Unseen among the filters, it learns when a store is picked or dropped.
class StoreWatch : public Filter {
  public:
    explicit StoreWatch(FilterBar& bar) : Filter(bar, "watch", {}) { hide(); }
    std::optional<db::Value> value(const QByteArray&) const override { return {}; }
    QString text() const override { return {}; }
    bool follows(const QByteArray& other) const override { return other == "store"; }
    void refill() override
    {
        if (tell) tell();
    }
    std::function<void()> tell;
};

class ShopScreen : public Screen {
  public:
    explicit ShopScreen(const ShopRequests& requests);
    void command(Tool tool) override;

  private:
    void arrange();
    void ask(const char* path, const Json::Members& members, const QString& failed, QObject* listener,
             const std::function<void(const QJsonObject&)>& take);
    void setWaiting(bool isWaiting);
    void LoadStoreForRequest();
    void RequestShopGoods();
    void submit();
    void ListRequests();
    void RequestOrderList();

    const ShopRequests requests_;
    FilterBar* filters_;
    Form* form_;
    GoodsList* goods_ = nullptr;
    QGroupBox* const request_ = new QGroupBox("신청");
    grid::Grid* const grid_ = new grid::Grid;
    QProgressBar* const busy_ = new QProgressBar;
    QString period_; // of the list
    bool isWaiting_ = false, listsNext_ = false;
};

ShopScreen::ShopScreen(const ShopRequests& requests) : requests_(requests)
{
    setWindowTitle(requests.title);
    StoreWatch* watch = nullptr;
    filters_ = new FilterBar({filter::brand(), filter::oneStore(),
                              [&](FilterBar& bar) { return watch = new StoreWatch(bar); }, filter::period()},
                             this);
    filters_->add(ui::makeButton("BtnSearchStart", "조회", [this] { ListRequests(); }));
    form_ = new Form(QList<Field>{Field("store_idx", "edStoreIdx", "매장코드", 12).readOnly(),
                                  Field("store_nm", "edStoreNm", "매장명").readOnly().beside()} +
                         requests.fields,
                     QList<Check>{required("store_idx", "매장이 선택되어야 합니다.")} + requests.checks);
    for (const QByteArray& column : requests.digitsOnly)
        new DigitsOnly(form_->control<QLineEdit>(column), column == "amount");
    arrange();
    watch->tell = [this] { mayDropChanges() ? LoadStoreForRequest() : filters_->goBack(); };
    connect(filters_, &FilterBar::submitted, this, &ShopScreen::ListRequests);
    LoadStoreForRequest();
    if (IsStoreLogin()) ListRequests();
}

void ShopScreen::arrange()
{
    auto* inputs = new QGridLayout(request_);
    inputs->addWidget(form_, 0, 0);
    inputs->setColumnStretch(0, 3);
    if (requests_.goodsType) {
        inputs->addWidget(goods_ = new GoodsList, 0, 1);
        inputs->setColumnStretch(1, 2);
    }
    inputs->addWidget(ui::makeButton("btnSubmit", "신청", [this] { submit(); }), 1, 0, 1, -1, Qt::AlignRight);
    grid_->setObjectName("AdvStringGrid1");
    grid_->setColumns(requests_.list.columns);
    busy_->setRange(0, 0);
    busy_->setFixedHeight(6);
    busy_->hide();
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->addWidget(filters_);
    rows->addWidget(request_);
    rows->addWidget(busy_);
    rows->addWidget(grid_, 1);
}

void ShopScreen::command(Tool tool)
{
    if (tool == Tool::Refresh) ListRequests();
    if (tool == Tool::Excel)
        ExportGridToExcel(requests_.list.excel + '(' + period_ + ')', period_, *grid_, {.toReport = false});
}

void ShopScreen::setWaiting(bool isWaiting)
{
    isWaiting_ = isWaiting;
    filters_->setEnabled(!isWaiting);
    request_->setEnabled(!isWaiting);
    busy_->setVisible(isWaiting);
}

// The shop may take very long. Meanwhile the program goes on, and this window sends nothing else. The
// answer is taken as long as the `listener` lives.
void ShopScreen::ask(const char* path, const Json::Members& members, const QString& failed, QObject* listener,
                     const std::function<void(const QJsonObject&)>& take)
{
    const QString service = webService();
    if (service.isEmpty()) return;
    const net::Request request{
        .address = service + path,
        .body = Json::object(Json::Members{{"store_idx", form_->value("store_idx")}} + members).text(),
        .headers = {"Content-Type: application/json", "Content-Language: UTF-8"},
        .patience = 3000};
    const auto reply = std::make_shared<std::optional<QJsonObject>>();
    QThread* thread = QThread::create([request, reply] {
        try {
            *reply = net::fetchObject(request);
        } catch (const net::Error& error) {
            qWarning("%s: %s", qPrintable(request.address), error.what());
        }
    });
    connect(thread, &QThread::finished, thread, &QObject::deleteLater);
    // Waiting takes the keyboard from a closed box. A button doesn't get it back: an Enter too many would
    // press it.
    const QPointer<QWidget> typedIn = focusWidget();
    connect(thread, &QThread::finished, this, [this, typedIn] {
        setWaiting(false);
        if (typedIn && !window()->focusWidget() && !qobject_cast<QAbstractButton*>(typedIn))
            typedIn->setFocus();
        if (std::exchange(listsNext_, false)) RequestOrderList();
    });
    connect(thread, &QThread::finished, listener, [reply, failed, take] {
        if (*reply && (*reply)->contains("result"))
            take(**reply);
        else
            ShowMsg(failed);
    });
    setWaiting(true);
    thread->start();
}

void ShopScreen::LoadStoreForRequest()
{
    filters_->searched();
    const QString store = filters_->codeOf("store");
    if (store.isEmpty() && form_->value("store_idx").isEmpty()) return;
    form_->startNew();
    grid_->clear();
    if (goods_) goods_->offer({});
    const db::Rows rows = readRowsToShow(R"(
        select store_idx, store_nm, ceo_nm, email_addr, replace(cp_no, '-', '') as cp_no, replace(biz_no, '-', '') as biz_no
        from directory.ecm_store_info where store_idx = :store)",
                                         {{"store", store}});
    if (rows.isEmpty()) return;
    for (int i = 0; i < rows.columns(); ++i)
        if (const QByteArray column = rows.name(i).toUtf8(); form_->has(column))
            form_->setValue(column, rows.text(0, i));
    form_->countAsRead();
    // Without a shop one message is enough: the list of orders, which comes next, has it.
    if (goods_ && !GetInstallationSetting("WEB_SERVICE_ADDRESS").isEmpty()) RequestShopGoods();
}

void ShopScreen::RequestShopGoods()
{
    ask("/store_shop/goodsCall.asp", {{"goods_type", requests_.goodsType}}, "상품정보 조회 예외 발생.", this,
        [this](const QJsonObject& reply) {
            if (isSuccess(reply))
                goods_->offer(reply["goods_detail"].toArray());
            else
                ShowMsg("상품정보를 찾을 수 없습니다.");
        });
}

void ShopScreen::submit()
{
    if (isWaiting_ || !form_->check()) return;
    const Json::Members goods = goods_ ? goods_->chosen() : Json::Members();
    if (goods_ && goods.isEmpty()) {
        ShowMsg("선택된 상품이 없습니다.");
        return;
    }
    const auto& order = requests_.order;
    // Also when the window has been closed meanwhile: who hears nothing orders again.
    ask(order.path, order.members(*form_) + goods, order.failed, qApp,
        [order, form = QPointer(form_), list = QPointer(goods_)](const QJsonObject& reply) {
            if (form && isSuccess(reply)) form->countAsRead();
            if (list && isSuccess(reply)) list->countAsRead();
            ShowMsg(isSuccess(reply) ? order.done : order.refused + textOf(reply["msg"]));
        });
}

void ShopScreen::ListRequests()
{
    if (isWaiting_) {
        listsNext_ = true;
        return;
    }
    grid_->clear();
    if (!filters_->check() || !IsServerConnected()) return;
    listsNext_ = isWaiting_; // the check has picked a store, whose goods come first
    if (!listsNext_) RequestOrderList();
}

void ShopScreen::RequestOrderList()
{
    const auto* period = filters_->find<PeriodFilter>();
    period_ = filters_->expand("%from%~%to%");
    filters_->searched();
    const auto& list = requests_.list;
    ask(list.path,
        {{"start_date", period->from().toString("yyyyMMdd")},
         {"end_date", period->to().toString("yyyyMMdd")},
         {"stype", list.type}},
        list.failed, this, [this, &list](const QJsonObject& reply) {
            QStringList names;
            for (const grid::Column& column : list.columns)
                names += column.field;
            QList<QStringList> rows;
            for (const QJsonValue& element : isSuccess(reply) ? reply[list.member].toArray() : QJsonArray()) {
                QStringList& row = rows.emplaceBack();
                for (const QString& name : names)
                    row += textOf(element[name]);
            }
            grid_->setRows(db::Rows::of(names, rows));
        });
}

} // namespace

void showShopRequests(const ShopRequests& requests)
{
    if (GetLoginType() == ltVendor)
        ShowMsg("권한이 없습니다.");
    else
        openScreen(requests.name, [&] { return new ShopScreen(requests); });
}

} // namespace ordering::links
