#include "platform/ui/clicks.h"
#include "platform/ui/desktop.h"
#include "platform/ui/look.h"
#include "platform/ui/typing.h"

#include <ctime>
#include <gtest/gtest.h>
#include <QDateTime>
#include <QDialog>
#include <QFile>
#include <QPointer>
#include <QSettings>
#include <QTemporaryDir>
#include <QTimer>

// Every test program begins in the hour after noon, so that none runs into another day. Its databases follow.
static void moveToNoon()
{
    const int hoursBehind = QDateTime::currentDateTimeUtc().time().hour() - 12;
    qputenv("TZ", QString::asprintf("Etc/GMT%+d", hoursBehind).toLatin1());
    tzset();
}

// The screen of a small notebook, a program that takes every file, and a user without files.
static void pretendDesktop(const QTemporaryDir& folder)
{
    QFile::link("/bin/true", folder.filePath("xdg-open"));
    qputenv("PATH", QFile::encodeName(folder.path()) + ':' + qgetenv("PATH"));
    qputenv("XDG_DATA_HOME", QFile::encodeName(folder.path()));
    if (qEnvironmentVariable("QT_QPA_PLATFORM", "offscreen") != "offscreen") return;
    QFile screens(folder.filePath("screens.json"));
    screens.open(QFile::WriteOnly);
    screens.write(R"({"screens": [{"width": 1280, "height": 800, "logicalDpi": 96, "logicalBaseDpi": 96}]})");
    qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + QFile::encodeName(screens.fileName()));
}

// A test that awaited a dialog which never opened has tested nothing.
struct AwaitedDialogs : testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override
    {
        for (const QTimer* timer :
             qApp->findChildren<QTimer*>("awaited dialog", Qt::FindDirectChildrenOnly)) {
            if (timer->isActive()) ADD_FAILURE() << "no dialog opened";
            delete timer;
        }
    }
};

// A dialog that no test awaits would hold the program until it is killed.
static void leaveForgottenDialogs()
{
    auto* timer = new QTimer(qApp);
    QObject::connect(timer, &QTimer::timeout, [seen = QPointer<QWidget>()]() mutable {
        auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (dialog && dialog == seen) {
            ADD_FAILURE() << "nobody answered " << qPrintable(dialog->objectName());
            dialog->done(QDialog::Rejected);
        }
        seen = dialog;
    });
    timer->start(60'000);
}

int main(int argc, char** argv)
{
    moveToNoon();
    const QTemporaryDir desktop;
    pretendDesktop(desktop);
    // Windows without a screen complain about every size hint.
    static const QtMessageHandler print =
        qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& context, const QString& text) {
            if (!text.startsWith("This plugin does not support")) print(type, context, text);
        });
    QApplication application(argc, argv);
    // A login that is kept for a restart must not reach another test program.
    const QTemporaryDir registry;
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, registry.path());
    ui::applyLook(application);
    ui::watchTyping();
    ui::watchClicks();
    ui::watchWindows();
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new AwaitedDialogs);
    leaveForgottenDialogs();
    return RUN_ALL_TESTS();
}
