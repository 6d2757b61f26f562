#include "app/program.h"

#include "app/main_window.h"
#include "app/menu.h"
#include "app/scaling.h"
#include "common/authentication.h"
#include "common/dm.h"
#include "platform/log.h"
#include "platform/processes.h"
#include "platform/ui/busy.h"
#include "platform/ui/clicks.h"
#include "platform/ui/desktop.h"
#include "platform/ui/look.h"
#include "platform/ui/typing.h"
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <QApplication>
#include <QCoreApplication>
#include <QCursor>
#include <QFont>
#include <QPainter>
#include <QSplashScreen>

namespace {

// What no screen caught ends as a message, not as the end of the program.
class Application : public QApplication {
  public:
    using QApplication::QApplication;

    bool notify(QObject* receiver, QEvent* event) override
    {
        try {
            return QApplication::notify(receiver, event);
        } catch (const db::ConnectionLost& error) {
            ShowFailure("서버가 연결되지 않았습니다.", error);
        } catch (const std::exception& error) {
            ShowFailure("작업에 실패하였습니다.\r%1", error);
        }
        return true;
    }
};

// Shown while the program gets ready.
class TfmWelcome : public QSplashScreen {
  public:
    TfmWelcome() : QSplashScreen(picture())
    {
        setObjectName("fmWelcome");
        setCursor(Qt::BusyCursor);
        show();
        QCoreApplication::processEvents();
    }

  private:
    static QPixmap picture()
    {
        const double ratio = qApp->devicePixelRatio();
        QPixmap pixmap(QSize(360, 200) * ratio);
        pixmap.setDevicePixelRatio(ratio);
        pixmap.fill(ui::colour::accent);
        QPainter painter(&pixmap);
        painter.setPen(Qt::white);
        QFont font = QApplication::font();
        font.setPointSizeF(24);
        font.setBold(true);
        painter.setFont(font);
        painter.drawText(QRect(0, 50, 360, 50), Qt::AlignCenter, "DarevODU");
        font.setPointSizeF(12);
        font.setBold(false);
        painter.setFont(font);
        painter.drawText(QRect(0, 102, 360, 30), Qt::AlignCenter, "외식");
        return pixmap;
    }
};

} // namespace

int runProgram(int argc, char** argv)
{
    if (argc == 2 && std::strcmp(argv[1], "--version") == 0) { // an update tries it so before it is installed
        std::puts(ODU_VERSION);
        return 0;
    }
    ui::preferX11();
    startScaling(argc, argv);
    Application application(argc, argv);
    application.setApplicationName("DarevODU");
    startLogFile();
    ui::applyLook(application);
    ui::showBusyWhileWaiting();
    ui::watchTyping();
    ui::watchClicks();
    ui::watchWindows();

    auto welcome = std::make_unique<TfmWelcome>();
    StartOwnDatabase();
    whenToldToEnd([] {
        for (db::Session* session : {&tenant(), &TDM::instance().NameServer})
            session->close();
        LeaveOwnDatabase();
        std::_Exit(0);
    });
    MainMenu::instance().set(mainMenuItems());
    TfmMain window;
    welcome.reset();

    const int result = window.start(application.arguments().mid(1)) ? application.exec() : 0;
    LeaveOwnDatabase();
    return result;
}
