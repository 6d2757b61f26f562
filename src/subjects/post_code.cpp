#include "subjects/post_code.h"

#include "common/dm.h"
#include "platform/grid/grid.h"
#include "platform/net/http.h"
#include "platform/ui/desktop.h"
#include "platform/ui/icons.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/forms/form.h"

#include <QCheckBox>
#include <QCloseEvent>
#include <QDialog>
#include <QDialogButtonBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QUrl>
#include <QXmlStreamReader>

namespace {

using grid::Centre, grid::Column;

const grid::Columns columns{Column("roadAddr", "도로명주소").width(330),
                            Column("jibunAddr", "지번주소").width(280),
                            {"zipNo", "우편번호", Centre},
                            Column("detBdNmList", "상세건물명").width(160)};
const grid::Columns details{{"bdNm", "건물명"},       {"siNm", "시도명"},       {"sggNm", "시군구명"},
                            {"emdNm", "읍면동명"},    {"liNm", "리명"},         {"rn", "도로명"},
                            {"buldMnnm", "건물본번"}, {"buldSlno", "건물부번"}, {"mtyn", "산여부"},
                            {"lnbrMnnm", "지번본번"}, {"lnbrSlno", "지번부번"}};

struct Page {
    int total = 0, number = 1, size = 98;
    db::Rows addresses;
    int pages() const { return (total + size - 1) / size; }
};

Page readPage(const QByteArray& answer, Page page)
{
    QStringList names;
    for (const Column& column : columns + details)
        names += QString::fromUtf8(column.field);
    QList<QStringList> addresses;
    QXmlStreamReader xml(answer);
    if (!xml.readNextStartElement()) throw net::Error(xml.errorString().toStdString());
    while (xml.readNextStartElement()) {
        const bool isAddress = xml.name() == QLatin1String("juso");
        if (isAddress) addresses += QStringList(names.size(), QString());
        while (xml.readNextStartElement()) {
            const QString name = xml.name().toString(),
                          text = xml.readElementText(QXmlStreamReader::IncludeChildElements);
            if (isAddress && names.contains(name)) addresses.last()[names.indexOf(name)] = text;
            if (name == "totalCount") page.total = text.toInt();
            if (name == "currentPage") page.number = std::max(text.toInt(), 1);
            if (name == "countPerPage") page.size = std::max(text.toInt(), 1);
        }
    }
    if (xml.hasError()) throw net::Error(xml.errorString().toStdString());
    page.addresses = db::Rows::of(names, addresses);
    return page;
}

class PostCodeDialog : public QDialog {
  public:
    PostCodeDialog() : QDialog(ui::windowInUse())
    {
        setObjectName("TfmPostCodeSearch");
        setWindowTitle("우편번호 검색");
        setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
        ui::sizeWindow(*this, {980, 520});
        auto* top = new QHBoxLayout;
        top->addWidget(search_, 1);
        search_->setObjectName("EditSearch");
        search_->setPlaceholderText("도로명, 건물명 또는 지번");
        top->addWidget(button("BtnSearch", "검색", [this] { search(); }));
        details_->setObjectName("CheckDetail");
        top->addWidget(details_);
        top->addStretch(1);
        top->addWidget(count_);
        top->addWidget(place_);
        QPushButton* previous = button("BtnPrev", {}, [this] {
            if (page_.number > 1) fetch(page_.number - 1);
        });
        previous->setIcon(ui::icon("previous"));
        QPushButton* next = button("BtnNext", {}, [this] {
            if (page_.number < page_.pages()) fetch(page_.number + 1);
        });
        next->setIcon(ui::icon("next"));
        top->addWidget(previous);
        top->addWidget(next);

        auto* buttons = new QDialogButtonBox;
        buttons->addButton(button("BtnOK", "선택", [this] { accept(); }), QDialogButtonBox::ActionRole);
        buttons->addButton(button("BtnCancel", "취소", [this] { reject(); }), QDialogButtonBox::ActionRole);
        auto* rows = new QVBoxLayout(this);
        rows->addLayout(top);
        rows->addWidget(&grid_, 1);
        rows->addWidget(buttons);
        grid_.setObjectName("AdvStringGrid1");
        connect(search_, &QLineEdit::returnPressed, this, [this] { search(); });
        connect(details_, &QCheckBox::clicked, this, [this] { show(Page()); });
        connect(&grid_, &grid::Grid::activated, this, &PostCodeDialog::accept);
        show(Page());
        search_->setFocus();
    }
    void accept() override
    {
        const auto row = grid_.currentRow();
        if (!row || row->text("roadAddr").isEmpty()) return;
        found = {row->text("zipNo"), row->text("roadAddr")};
        QDialog::accept();
    }
    FoundAddress found;

  protected:
    // Only "선택" and "취소" end it.
    void closeEvent(QCloseEvent* event) override { event->ignore(); }
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->key() != Qt::Key_Escape) QDialog::keyPressEvent(event);
    }

  private:
    QPushButton* button(const char* name, const QString& caption, std::function<void()> run)
    {
        auto* button = new QPushButton(caption);
        button->setObjectName(name);
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, this, run);
        return button;
    }
    void show(const Page& page)
    {
        page_ = page;
        grid_.setColumns(details_->isChecked() ? columns + details : columns);
        grid_.setRows(page.addresses);
        count_->setText("결과건 = " + grid::Count.text(db::Decimal(page.total)));
        place_->setText(QString("페이지 = %1 / %2").arg(page.number).arg(page.pages()));
    }
    void search()
    {
        searched_ = search_->text().trimmed();
        show(Page());
        fetch(1);
    }
    // After a failure the page that was shown stays.
    void fetch(int number)
    {
        const auto encoded = [](const QString& text) {
            return QString::fromLatin1(QUrl::toPercentEncoding(text));
        };
        const QString service = GetInstallationSetting("ADDRESS_SERVICE");
        if (service.isEmpty()) {
            ShowMsg("주소 검색 서비스가 설정되지 않았습니다.\r관리자에게 문의하세요.");
            return;
        }
        const Page wanted{.number = number};
        const QString address =
            QString("%1/addrlink/addrLinkApi.do?currentPage=%2&countPerPage=%3&keyword=%4&confmKey=%5")
                .arg(service)
                .arg(number)
                .arg(wanted.size)
                .arg(encoded(searched_), encoded(GetInstallationSetting("ADDRESS_SERVICE_KEY")));
        try {
            show(readPage(
                net::fetch({.address = address,
                            .headers = {"Content-Type: application/json", "Referer: " + service.toUtf8()}}),
                wanted));
            if (grid_.lineCount() > 0) grid_.setFocus();
        } catch (const net::Error& error) {
            qWarning("address search: %s", error.what());
            ShowMsg("주소 검색에 실패하였습니다.");
        }
    }

    QLineEdit* search_ = new QLineEdit;
    QCheckBox* details_ = new QCheckBox("상세 보기");
    QLabel *count_ = new QLabel, *place_ = new QLabel;
    grid::Grid grid_;
    QString searched_; // further pages are of this
    Page page_;
};

} // namespace

std::optional<FoundAddress> ShowPostCodeSearch()
{
    PostCodeDialog dialog;
    if (dialog.exec() != QDialog::Accepted) return {};
    return dialog.found;
}

Field::Reaction findAddress(const QByteArray& postCode, const QByteArray& address, const QByteArray& next)
{
    return [=](Form& form) {
        const auto found = ShowPostCodeSearch();
        if (!found) return;
        form.setValue(postCode, found->postCode);
        form.setValue(address, found->address);
        if (next.isEmpty()) return;
        form.focus(next);
        form.control<QLineEdit>(next)->end(false);
    };
}
