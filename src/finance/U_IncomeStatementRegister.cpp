#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "finance/income_statement.h"
#include "finance/screens.h"
#include "platform/ui/button.h"
#include "platform/ui/html_label.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"
#include "subjects/filters.h"

#include <QLabel>
#include <QLineEdit>
#include <QScrollArea>
#include <QVBoxLayout>

using namespace finance;

namespace {

const Stored statements{.table = "ecm_incomestate",
                        .code = "sal_ymd",
                        .owner = {"store_idx", "own_store"},
                        .stamps = {stamp::time("upd_dt")}};

// `version` is the whole row: its time has only whole seconds.
const QByteArray storedStatement =
    "select i.*, i::text as version from ecm_incomestate i where store_idx = :store and sal_ymd = :month";

// The VAT of the sales isn't taken off them: it is one of the expenses.
void addUp(Form& form)
{
    db::Decimal cost, expenses;
    for (const IncomeLine& line : incomeLines()) {
        if (line.source == IncomeLine::Computed || line.group == IncomeLine::Sales) continue;
        (line.group == IncomeLine::Cost ? cost : expenses) += form.number(line.column);
    }
    form.setValue("prime_total", cost.toString());
    form.setValue("main_total", expenses.toString());
    form.setValue("total_benefit", (form.number("pos_total") - cost - expenses).toString());
}

QString inRed(const QString& text)
{
    return QString("<font color='%1'>%2</font>").arg(ui::colour::warning.name(), text);
}

QList<Field> fields()
{
    QList<Field> fields;
    int expenses = 0;
    for (std::optional<IncomeLine::Group> group; const IncomeLine& line : incomeLines()) {
        Field field(line.column, line.edit, line.caption, Field::Number);
        field.upTo(12).mayBeNegative().initially("0");
        if (line.source == IncomeLine::Typed)
            field.onChange(addUp);
        else
            field.readOnly().unit(inRed("*"));
        if (std::exchange(group, line.group) != line.group) {
            if (line.group == IncomeLine::Expenses)
                field.groupBeside(captionOf(line.group));
            else if (line.group != IncomeLine::Profit)
                field.group(captionOf(line.group));
        }
        if (line.group == IncomeLine::Expenses && line.source != IncomeLine::Computed && expenses++ % 2)
            field.beside();
        if (line.group == IncomeLine::Profit)
            field.unit(inRed("*") + " (매출액합계 - 매출원가합계 - 판매관리비합계)");
        fields += field;
    }
    return fields;
}

// A store's income statement of a month. Silver: not registered yet. Yellow: a drawn figure has changed since
// it was saved.
class TfmIncomeStatementRegister : public Screen {
  public:
    TfmIncomeStatementRegister();
    void command(Tool tool) override;

  private:
    struct Loaded {
        QString month;
        QString version; // of the stored row; empty without one
    };
    void search();
    void load(const QString& store, const QString& month);
    void save();
    void nameSaveButton();
    void paint(const char* column, const QString& colour);

    FilterBar* filters_;
    Form* form_;
    std::optional<Loaded> loaded_; // only after a search that has read everything
};

TfmIncomeStatementRegister::TfmIncomeStatementRegister()
    : filters_(new FilterBar(
          {filter::brand(),
           filter::store({.isOne = true, .isReadOnly = true, .required = "매장을 먼저 선택해주십시오."}),
           filter::month()},
          this)),
      form_(new Form(fields()))
{
    setWindowTitle("손익계산서 등록");
    for (auto* unit : form_->findChildren<QLabel*>())
        if (unit->text().startsWith(inRed("*"))) unit->setTextFormat(Qt::RichText);
    filters_->add(ui::makeButton("BtnOpen", "조회", [this] { search(); }));
    connect(filters_, &FilterBar::submitted, this, &TfmIncomeStatementRegister::search);
    connect(filters_, &FilterBar::changed, this, &TfmIncomeStatementRegister::search);

    auto* panel = new QWidget;
    panel->setObjectName("MainScreen");
    auto* inside = new QVBoxLayout(panel);
    inside->addWidget(form_);
    for (const char* note : {"*붉은색 [*] 표시가 되어있는 항목은 수정할 수 없습니다.",
                             "*회색일 경우 등록하지 않음을 나타냄 저장버튼 클릭.",
                             "*노락색일 경우 저장된 데이터와 현재 데이터가 틀림 수정버튼 클릭."})
        inside->addWidget(ui::htmlLabel(inRed(note)));
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    area->setWidget(panel);
    inside->setSizeConstraint(QLayout::SetFixedSize);

    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->addWidget(filters_);
    rows->addWidget(area, 1);
    form_->setViewOnly(true); // until there is a month to type for
    nameSaveButton();
}

void TfmIncomeStatementRegister::command(Tool tool)
{
    if (tool == Tool::Refresh) search();
    if (tool == Tool::Save) save();
}

void TfmIncomeStatementRegister::nameSaveButton()
{
    const bool isNew =
        IsStoreLogin() &&
        readRowsToShow(storedStatement, {{"store", GetStoreIdx()}, {"month", *filters_->value("month")}})
            .isEmpty();
    setTools(Tools(Tool::Refresh) | Tool::Save, isNew ? "저장" : "수정");
}

void TfmIncomeStatementRegister::paint(const char* column, const QString& colour)
{
    form_->control(column)->setStyleSheet(colour.isEmpty() ? QString()
                                                           : "QLineEdit { background: " + colour + " }");
}

void TfmIncomeStatementRegister::search()
{
    if (!mayDropChanges()) return filters_->goBack();
    loaded_.reset();
    form_->setViewOnly(true);
    form_->startNew();
    for (const IncomeLine& line : incomeLines())
        paint(line.column, {});
    if (!filters_->check() || !IsServerConnected()) return;
    try {
        nameSaveButton();
        // A store reads what it will write, whatever brand it has been moved to.
        load(IsStoreLogin() ? GetStoreIdx() : filters_->find<StoreFilter>()->stores().value(0),
             filters_->find<MonthFilter>()->text());
        filters_->searched();
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

void TfmIncomeStatementRegister::load(const QString& store, const QString& month)
{
    const db::Params key{{"store", store}, {"month", month}};
    const db::Rows stored = readRows(storedStatement, key);
    const db::Row drawn = readRows("select * from drawn_income_figures(:store, :month)", key).first();
    const bool isStored = !stored.isEmpty();
    bool isOutdated = false;
    for (const IncomeLine& line : incomeLines()) {
        const db::Decimal saved = isStored ? stored.first().decimal(line.column).rounded(0) : db::Decimal();
        const db::Decimal now =
            line.source == IncomeLine::Drawn ? drawn.decimal(line.column).rounded(0) : saved;
        form_->setValue(line.column, now.toString());
        paint(line.column, !isStored ? "silver" : now == saved ? "white" : "yellow");
        isOutdated |= isStored && now != saved;
    }
    if (isOutdated) paint("total_benefit", "yellow");
    addUp(*form_);
    form_->countAsRead();
    form_->setViewOnly(!IsStoreLogin());
    loaded_ = {month, isStored ? stored.first().text("version") : QString()};
}

void TfmIncomeStatementRegister::save()
{
    if (!form_->check()) return;
    if (!loaded_ || !IsStoreLogin()) {
        ShowMsg(loaded_ ? "각 매장에서만 등록 가능합니다." : "조회된 데이터가 없습니다.");
        return;
    }
    // The window opens with this month, while statements are written for the last one; and sales that are
    // still to come would be missing in all inquiries.
    if (loaded_->version.isEmpty() && loaded_->month >= businessDay().toString("yyyyMM") &&
        !agrees(QString("%1년 %2월은 아직 끝나지 않았습니다.\r저장하시겠습니까?")
                    .arg(loaded_->month.first(4), loaded_->month.last(2))))
        return;
    const QString caption = saveCaption(), failed = caption + "에 실패하였습니다.";
    const bool isSaved = inTransaction(failed, [&] {
        const db::Rows now = tenant().query(storedStatement + " for update",
                                            {{"store", GetStoreIdx()}, {"month", loaded_->month}});
        if ((now.isEmpty() ? QString() : now.first().text("version")) != loaded_->version)
            throw Refusal(failed + "\r다른 사용자가 먼저 저장하였습니다. 다시 조회해주십시오.");
        db::Params amounts;
        for (const IncomeLine& line : incomeLines())
            amounts.emplaceBack(line.column, form_->number(line.column));
        StoredRows(statements).put(loaded_->month, amounts);
    });
    if (!isSaved) return;
    form_->countAsRead();
    ShowMsg(caption + " 되었습니다.");
    search();
}

} // namespace

void ShowIncomeStatementRegisterForm()
{
    if (maySeeProfits())
        openScreen("TfmIncomeStatementRegister", [] { return new TfmIncomeStatementRegister; });
}
