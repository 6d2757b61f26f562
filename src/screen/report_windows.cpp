// Where reports are shown.
#include "screen/report.h"

#include "common/login.h"
#include "platform/ui/message.h"

#include <QShortcut>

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
    detail->resize(1008, 600);
    detail->move(window()->geometry().center() - detail->rect().center());
    detail->grid().setFocus();
    new QShortcut(Qt::Key_Escape, detail, detail, &QWidget::close);
    new QShortcut(Qt::Key_F5, detail, detail, &ReportScreen::search);
    new QShortcut(Qt::CTRL | Qt::Key_E, detail, detail, [detail] { detail->exportList(); });
    return detail;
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
