// Where reports are shown.
#include "screen/reports/report_windows.h"

#include "common/login.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"

#include <QShortcut>
#include <QTabWidget>
#include <QVBoxLayout>

// A window of its own has no toolbar, only its keys.
static void addToolKeys(Screen* screen)
{
    for (const auto& [key, tool] : {std::pair(QKeySequence(Qt::Key_F5), Tool::Refresh),
                                    std::pair(QKeySequence(Qt::CTRL | Qt::Key_E), Tool::Excel)})
        new QShortcut(key, screen, screen, [screen, tool = tool] { screen->press(tool); });
}

ReportScreen* ReportScreen::openDetail(const Report& report, const db::Row& row, const QByteArray& key)
{
    const QString name = report.name + QString("_") + row.text(key);
    if (findChild<ReportScreen*>(name)) {
        ShowMsg("이미 존재합니다");
        return nullptr;
    }
    auto* detail = new ReportScreen(report, row);
    detail->setParent(this,
                      Qt::Window); // not a tool: the main window's shortcuts would mean the screen below
    detail->setObjectName(name);
    detail->setAttribute(Qt::WA_DeleteOnClose);
    ui::sizeWindow(*detail, {1008, 600});
    detail->move(window()->geometry().center() - detail->rect().center());
    detail->grid().setFocus();
    new QShortcut(Qt::Key_Escape, detail, detail, &QWidget::close);
    addToolKeys(detail);
    return detail;
}

void ReportScreen::closeDetailWindows()
{
    qDeleteAll(findChildren<ReportScreen*>(Qt::FindDirectChildrenOnly));
}

static bool refuses(const Report& report)
{
    const bool refused = report.refusesStores && IsStoreLogin();
    if (refused) ShowMsg("권한이 없습니다.");
    return refused;
}

ReportScreen* showReport(const Report& report)
{
    if (refuses(report)) return nullptr;
    auto* screen =
        static_cast<ReportScreen*>(openScreen(report.name, [&] { return new ReportScreen(report); }));
    if (screen && &screen->report() != &report) screen->become(report);
    return screen;
}

ReportScreen* showReport(Report&& report)
{
    if (refuses(report)) return nullptr;
    const auto own = std::make_shared<const Report>(std::move(report));
    return static_cast<ReportScreen*>(openScreen(own->name, [&] {
        auto* screen = new ReportScreen(*own);
        QObject::connect(screen, &QObject::destroyed, [own] {});
        return screen;
    }));
}

ReportTabs::ReportTabs(Reports reports, const std::optional<db::Row>& origin)
    : reports_(std::move(reports)), tabs_(new QTabWidget)
{
    setWindowTitle(reports_.title);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(tabs_);
    tabs_->setObjectName(reports_.tabsName);
    tabs_->setTabBarAutoHide(true);
    tabs_->setDocumentMode(count() == 1);
    if (count() == 1)
        tabs_->tabBar()->setFocusPolicy(Qt::NoFocus); // it is hidden, but would stop the Tab key
    for (const Report& report : reports_.tabs) {
        auto* screen = new ReportScreen(report, origin);
        screen->setObjectName(report.name);
        tabs_->addTab(screen, report.title);
    }
    const auto takeTools = [this] {
        setTools(reports_.excel.isEmpty() ? current().tools() : current().tools() | Tool::Excel,
                 current().saveCaption());
    };
    connect(tabs_, &QTabWidget::currentChanged, this, takeTools);
    takeTools();
    if (reports_.searchesOnTab)
        connect(tabs_, &QTabWidget::currentChanged, this, [this] { current().search(); });
}

ReportTabs::~ReportTabs()
{
    tabs_->disconnect(this);
    delete tabs_; // before their descriptions
}

ReportScreen& ReportTabs::tab(int index) const
{
    return *static_cast<ReportScreen*>(tabs_->widget(index));
}

ReportScreen& ReportTabs::current() const
{
    return tab(tabs_->currentIndex());
}

void ReportTabs::showTab(int index)
{
    tabs_->setCurrentIndex(index);
}

void ReportTabs::command(Tool tool)
{
    if (tool != Tool::Excel || reports_.excel.isEmpty()) return current().command(tool);
    QList<office::Sheet> sheets;
    for (int i = 0; i < count(); ++i)
        sheets += tab(i).sheets();
    ExportWorkbookToExcel(current().expand(reports_.excel), sheets,
                          {.toReport = reports_.tabs.first().lists.first().excelToReport});
}

ReportDialog::ReportDialog(const Reports& reports, QWidget* owner, const std::optional<db::Row>& origin)
    : Dialog(owner), tabs_(new ReportTabs(reports, origin))
{
    setObjectName(reports.name);
    setWindowTitle(report().expand(reports.title));
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(tabs_, 1);
    if (reports.closeButton)
        rows->addWidget(ui::makeButton(reports.closeButton, "닫기",
                                       [this, result = reports.closesAs] {
                                           if (close()) setResult(result);
                                       }),
                        0, Qt::AlignRight);
    addToolKeys(tabs_);
    ui::sizeWindow(*this, {1008, 620});
}

ReportDialog::ReportDialog(const Report& report, QWidget* owner, const std::optional<db::Row>& origin)
    : ReportDialog(Reports{report.name, report.title, {report}}, owner, origin)
{
}

void acceptDialog(ReportScreen& screen)
{
    if (auto* dialog = qobject_cast<QDialog*>(screen.window())) dialog->accept();
}

void rejectDialog(ReportScreen& screen)
{
    if (auto* dialog = qobject_cast<QDialog*>(screen.window())) dialog->reject();
}
