#include "ordering/orders/paper/statement_print.h"

#include "common/dm.h"
#include "common/options.h"
#include "platform/print/printers.h"
#include "platform/ui/message.h"

#include <QAbstractButton>
#include <QButtonGroup>
#include <QComboBox>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QProgressBar>
#include <QRadioButton>
#include <QSpinBox>
#include <QTimer>

namespace ordering::orders {

StatementPreview::StatementPreview(const StatementRequest& request, bool fullPage, QWidget* owner)
    : Preview("거래명세서 출력 미리보기", owner), request_(request), rows_(request.kind, fullPage)
{
}

void StatementPreview::buildRows()
{
    try {
        if (request_.mode == 1)
            rows_.BuildRowsFromList(request_.vouchers);
        else
            rows_.BuildRowsFromGroupTemp(request_.groupTempIdx);
    } catch (const db::Error& error) {
        qWarning("statement rows: %s", error.what());
        ShowMsg("오류가 발생하였습니다. 다시 시도해 주십시오.");
    }
}

void StatementPreview::showStatements(const QString& title, StatementCopies copies)
{
    try {
        printing::Document document = drawStatements(rows_, copies);
        document.title = title;
        setDocument(std::move(document));
    } catch (const db::Error& error) {
        qWarning("statements: %s", error.what());
        ShowMsg("오류가 발생하였습니다. 다시 시도해 주십시오.");
    }
}

TfmPrintSujuManager::TfmPrintSujuManager(const StatementRequest& request, QWidget* owner)
    : StatementPreview(request, false, owner), printers_(new QComboBox)
{
    setObjectName("TfmPrintSujuManager");
    printers_->setObjectName("OptionPrinters");
    printers_->addItems(printing::printerNames());
    printers_->setMinimumWidth(std::clamp(printers_->sizeHint().width(), 120, 260));
    TIniInfo& settings = TDM::instance().IniInfo;
    printers_->setCurrentText(printing::defaultPrinter());
    printers_->setCurrentText(settings.ReadString("PRINTER", "BALJU_HALF", printers_->currentText()));
    options().addWidget(new QLabel("프린트"));
    options().addWidget(printers_);
    connect(printers_, &QComboBox::currentTextChanged, this, [this, &settings](const QString& name) {
        settings.WriteString("PRINTER", "BALJU_HALF", name);
        view().fitPage();
    });

    buildRows();
    const char* name = kind() == StatementKind::Order    ? "거래명세서"
                       : kind() == StatementKind::Return ? "반품명세서"
                                                         : "폐기명세서";
    showStatements(name + QDateTime::currentDateTime().toString("_yyyyMMdd_HHmmss"));
}

QString TfmPrintSujuManager::printer() const
{
    return printers_->currentText();
}

TfmPrintSujuManager1::TfmPrintSujuManager1(const StatementRequest& request, QWidget* owner)
    : StatementPreview(request, true, owner)
{
    setObjectName("TfmPrintSujuManager1");
    const auto group = [](const QString& title) {
        auto* box = new QGroupBox(title);
        box->setLayout(new QHBoxLayout);
        return box;
    };
    auto* choices = group("선택 출력 옵션 (자동 저장)");
    choices->setObjectName("OptionPrint");
    choice_ = new QButtonGroup(this);
    for (const char* text : {"전체", "공급자", "공급받는자"}) {
        auto* button = new QRadioButton(text);
        button->setObjectName("OptionPrint" + QString::number(choice_->buttons().size()));
        choice_->addButton(button, int(choice_->buttons().size()));
        choices->layout()->addWidget(button);
    }
    auto* amount = group("인쇄 매수 옵션");
    copies_ = new QSpinBox;
    copies_->setObjectName("OptionMaxPage");
    copies_->setRange(1, 9);
    amount->layout()->addWidget(new QLabel("범위 (1 ~ 9)"));
    amount->layout()->addWidget(copies_);
    auto* state = group("상태");
    progress_ = new QProgressBar;
    progress_->setObjectName("ProgressGauge");
    state->layout()->addWidget(progress_);

    controls_ = new QWidget;
    auto* row = new QHBoxLayout(controls_);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(choices);
    row->addWidget(amount);
    row->addWidget(state, 1);
    addControls(controls_);
    connect(choice_, &QButtonGroup::idClicked, this, &TfmPrintSujuManager1::choose);
}

int TfmPrintSujuManager1::copies() const
{
    return copies_->value();
}

void TfmPrintSujuManager1::showEvent(QShowEvent* event)
{
    StatementPreview::showEvent(event);
    if (!started_) QTimer::singleShot(20, this, &TfmPrintSujuManager1::start);
    started_ = true;
}

void TfmPrintSujuManager1::start()
{
    controls_->setEnabled(false);
    progress_->setFormat("자료 수집 %p%");
    progress_->setValue(0);
    buildRows();
    progress_->setValue(100);
    controls_->setEnabled(true);

    bool isNumber = false;
    int copies = TDM::instance().IniInfo.ReadString("OPTION", "거래명세서", "0").left(1).toInt(&isNumber);
    if (!isNumber || copies > 2) copies = 0;
    choice_->button(copies)->setChecked(true);
    choose(copies);
}

void TfmPrintSujuManager1::choose(int copies)
{
    TDM::instance().IniInfo.WriteString("OPTION", "거래명세서", QString::number(copies));
    progress_->setFormat("미리보기 %p%");
    showStatements(kind() == StatementKind::Order    ? "거 래 명 세 서"
                   : kind() == StatementKind::Return ? "반 품 명 세 서"
                                                     : "폐 기 명 세 서",
                   StatementCopies(copies));
}

void ShowStatementPrint(QWidget* owner, StatementKind kind, int mode, const QStringList& vouchers,
                        const QString& groupTempIdx)
{
    const StatementRequest request{kind, mode, vouchers, groupTempIdx};
    if (BillListTypeOption.is("FULL_PAGE"))
        TfmPrintSujuManager1(request, owner).exec();
    else
        TfmPrintSujuManager(request, owner).exec();
}

} // namespace ordering::orders
