#include "app/password_change.h"
#include "app/screens.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/rights.h"
#include "components/browser.h"
#include "platform/text/korean.h"
#include "platform/ui/message.h"

// After a switch of accounts none was typed. "" when the user gives none.
static QString passwordOfLogin()
{
    const TByteLogin& login = TByteLogin::instance();
    if (!login.Password.isEmpty()) return login.Password;
    return AskForPassword("SMS충전", "[" + login.Login + "] 비밀번호를 입력해주십시오.").value_or(QString());
}

void OpenSmsCharge()
{
    const TByteLogin& login = TByteLogin::instance();
    if (!login.LoginState()) return;
    if (!IsSmsRegistered()) {
        ShowMsg("SMS 사용등록이 되지 않았습니다.\r관리자에게 문의해주시기 바랍니다.");
    } else if (korean::length(login.Login) > login.Login.size()) {
        ShowMsg("[" + login.Login + "] 한글을 지원하지 않습니다.");
    } else if (const QString password = passwordOfLogin();
               !password.isEmpty() && !PostInBrowser(GetInstallationSetting("SMS_CHARGE_ADDRESS"),
                                                     {{"UserId", login.Login},
                                                      {"UserPwd", password},
                                                      {"UserGubun", IsStoreLogin() ? "S" : "F"}})) {
        ShowMsg("작업에 실패하였습니다.");
    }
}
