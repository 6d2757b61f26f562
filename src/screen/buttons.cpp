#include "screen/buttons.h"

#include "common/authentication.h"
#include "platform/ui/message.h"
#include "screen/form.h"
#include "screen/group_login.h"

#include <QPushButton>

Action exportButton(const char* name, const QString& caption, int list)
{
    return {name, caption, [list](ReportScreen& screen) { screen.exportList(list); }};
}

Action closeButton(const char* name, const QString& caption)
{
    return {name, caption, [](ReportScreen& screen) { screen.close(); }};
}

Action switchLoginButton(const QString& menuItem)
{
    return {"BtnAutoLogin", "로그인 변경", [menuItem](ReportScreen&) {
                if (const QString user = ShowFranchiseAutoLogin(); !user.isEmpty())
                    ReLoginAndOpen(user, menuItem);
            }};
}

std::function<void(ReportScreen&)> exportOrSay(int list, const QString& nothing)
{
    return [=](ReportScreen& screen) {
        if (screen.grid(list).lineCount() > 0)
            screen.exportList(list);
        else
            ShowMsg(nothing);
    };
}

void captionSave(FormDialog& dialog)
{
    dialog.okButton->setText("저장");
}
