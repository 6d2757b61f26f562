#include "app/main_window.h"
#include "app/menu.h"
#include "platform/ui/look.h"

int main(int argc, char** argv)
{
    QApplication application(argc, argv);
    application.setApplicationName("DarevODU");
    application.setApplicationDisplayName("DarevODU 외식");
    ui::applyLook(application);

    MainMenu::instance().set(mainMenuItems());
    TfmMain window;
    if (!window.start(application.arguments().mid(1))) return 0;
    window.show();
    return application.exec();
}
