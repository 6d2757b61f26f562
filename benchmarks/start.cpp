// What a user waits for before the work begins.
#include "app/main_window.h"
#include "bench.h"
#include "common/dm.h"
#include "common/main_menu.h"

#include <cstdio>
#include <QCoreApplication>
#include <QProcess>
#include <unistd.h>

using bench::Clock, bench::Measurement;

// In a process of its own: ends it as soon as the login dialog has been painted.
static void endWithLoginDialog()
{
    if (!qEnvironmentVariableIsSet("ODU_BENCH_PROGRAM")) return;
    struct Watch : QObject {
        bool eventFilter(QObject* object, QEvent* event) override
        {
            if (event->type() == QEvent::Paint && object->objectName() == "TByteLoginForm") ::_exit(0);
            return false;
        }
    };
    qApp->installEventFilter(new Watch);
}
Q_COREAPP_STARTUP_FUNCTION(endWithLoginDialog)

static const Measurement start("Start to login dialog", 300, [](Clock& clock) {
    // No server is asked before the login.
    TDM::instance().IniInfo.WriteString("INSTALLATION", "SERVER_CONFIG_ADDRESS", "http://127.0.0.1:1/");
    QProcess program;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("ODU_BENCH_PROGRAM", "1");
    program.setProcessEnvironment(environment);
    clock.start();
    program.start(QCoreApplication::applicationFilePath(), QStringList());
    program.waitForFinished();
    clock.stop();
});

static const Measurement login("Login to usable main window", 300, [](Clock& clock) {
    TfmMain window;
    clock.start();
    window.start({"HEAD", "demo"});
    window.show();
    QCoreApplication::processEvents();
    window.grab();
    clock.stop();
    window.close();
});

static const Measurement screen("Opening a screen and filling its list", 300, [](Clock& clock) {
    TfmMain window;
    window.start({"HEAD", "demo"});
    window.show();
    QCoreApplication::processEvents();
    clock.start();
    MainMenu::instance().click("MENU_fmSaleInquiryForToday");
    window.screens().last()->command(Tool::Refresh);
    QCoreApplication::processEvents();
    window.grab();
    clock.stop();
    window.close();
});
