#include "support/program.h"

#include "app/menu.h"
#include "common/dm.h"

namespace test {

Program::Program()
{
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    TDM& dm = TDM::instance();
    dm.DirectoryServer = database.server();
    dm.DirectoryServer.user = "directory";
    dm.IniInfo.FilePath = folder.path() + '/';
    dm.IniInfo.WriteString("SETUP", "MAKE_SHORTCUTLINK", "FALSE");
    MainMenu::instance().set(mainMenuItems());
}

Program::~Program()
{
    TDM::instance().DirectoryServer = {};
}

} // namespace test
