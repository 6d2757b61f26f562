#include "app/main_window.h"
#include "common/main_menu.h"
#include "screen/report_windows.h"
#include "support/program.h"
#include "support/report.h"

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QApplication>
#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QRegularExpression>
#include <QTest>
#include <QTimer>
#include <QWidget>

// Walks through one room: each kind of user opens every item that the menu offers, refreshes and exports
// it. build/tour/ then holds a picture of every window and <room>.tsv with a line for each.
namespace {

// build/tour, seen from build/test/tests
const QString& results()
{
    static const QString folder =
        QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../../tour") + u'/';
    return folder;
}

// These do something else than open a window.
const QStringList commands{"MENU_Logon", "MENU_Close", "MENU_SHORTCUTMAKE", "MENU_KioskManage"};

// What a user must never read on a healthy system.
bool isFailure(const QString& message)
{
    static const QRegularExpression words("실패|오류|에러|error|연결되지|권한이 없습니다",
                                          QRegularExpression::CaseInsensitiveOption);
    return message.contains(words);
}

bool showsSomething(const QWidget& window)
{
    const auto widgets = window.findChildren<QWidget*>();
    return std::ranges::any_of(widgets, [](const QWidget* widget) { return widget->isVisible(); });
}

} // namespace

class Tour : public testing::TestWithParam<const char*> {
  protected:
    void SetUp() override
    {
        QDir().mkpath(results());
        // Dialogs are looked at and left.
        QObject::connect(&dialogs, &QTimer::timeout, [this] {
            QWidget* dialog = QApplication::activeModalWidget();
            if (!dialog) return;
            savePicture(*dialog);
            ++dialogCount;
            auto* cancel = dialog->findChild<QAbstractButton*>("BtnCancel");
            if (!dialog->close() && cancel) cancel->click();
        });
        dialogs.start(50);
    }
    void savePicture(QWidget& window) { EXPECT_TRUE(window.grab().save(results() + picture + ".png")); }

    void visit(TfmMain& window, const MenuItem& item)
    {
        picture = QString("%1-%2").arg(GetParam(), item.name);
        messages.texts.clear();
        dialogCount = 0;
        QElapsedTimer time;
        time.start();
        QString problem;
        try {
            MainMenu::instance().click(item.name);
            if (window.screens().isEmpty()) {
                if (dialogCount == 0) problem = "no window";
            } else {
                Screen* screen = window.screens().last();
                QCoreApplication::processEvents();
                for (const Tool tool : {Tool::Refresh, Tool::Excel})
                    if (screen->tools().testFlag(tool)) screen->command(tool);
                QCoreApplication::processEvents();
                if (!showsSomething(*screen)) problem = "empty window";
                if (auto* report = qobject_cast<ReportScreen*>(screen)) problem += test::faultsOf(*report);
                savePicture(window);
                if (auto* tabs = qobject_cast<ReportTabs*>(screen))
                    for (int i = 0; i < tabs->count(); ++i) {
                        tabs->showTab(i);
                        if (tabs->tools().testFlag(Tool::Refresh)) tabs->command(Tool::Refresh);
                        problem += test::faultsOf(tabs->tab(i));
                    }
            }
        } catch (const std::exception& error) {
            problem = error.what();
        }
        const qint64 taken = time.elapsed();
        for (const QString& message : messages.texts)
            if (isFailure(message)) problem += message;
        window.CloseAllMdiChildren();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);

        EXPECT_EQ(problem, QString())
            << GetParam() << " " << item.name.toStdString() << " " << item.caption.toStdString();
        const QString said = (problem.isEmpty() ? "ok " + messages.texts.join(" | ") : problem).simplified();
        lines += QStringList{GetParam(), item.name, said, QString::number(taken)}.join('\t') + '\n';
    }
    void visit(TfmMain& window, const std::vector<MenuItem>& items)
    {
        for (const MenuItem& item : items) {
            if (!item.isVisible || !item.isEnabled) continue;
            if (item.open && !commands.contains(item.name)) visit(window, item);
            visit(window, item.items);
        }
    }

    test::Program program;
    test::Messages& messages = program.messages;
    QTimer dialogs;
    QString picture, lines;
    int dialogCount = 0;
};

TEST_P(Tour, EveryItemOfTheMenuWorks)
{
    TfmMain window;
    picture = QString("%1-login").arg(GetParam());
    ASSERT_TRUE(window.start({GetParam(), "demo"}));
    window.resize(1280, 800);
    window.show();
    window.CloseAllMdiChildren();
    visit(window, MainMenu::instance().items());
    window.close();

    QFile file(results() + QCoreApplication::applicationName().section("tour_", 1) + ".tsv");
    ASSERT_TRUE(
        file.open(QFile::WriteOnly | (GetParam() == QString("HEAD") ? QFile::Truncate : QFile::Append)));
    file.write(lines.toUtf8());
}

INSTANTIATE_TEST_SUITE_P(As, Tour,
                         testing::Values("HEAD", "HEADBRAND", "STORE1", "CENTER1", "CONSIGN1", "GROUP"),
                         [](const auto& info) { return std::string(info.param); });
