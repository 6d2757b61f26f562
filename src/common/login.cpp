#include "common/login.h"

#include "common/dm.h"
#include "components/machine.h"

TByteLogin& TByteLogin::instance()
{
    static TByteLogin login;
    return login;
}

int TByteLogin::LoginEvent(const QString& id, const QString& password)
{
    if (id.isEmpty()) return -1;
    if (password.isEmpty()) return -2;
    Login = id;
    Password = password;
    bool accepted = false;
    try {
        accepted = OnLogin && OnLogin(id, password);
    } catch (const db::Error& error) {
        ShowFailure("서버 접속에 실패하였습니다.\r%1", error);
        SetLoginState(false);
        return failed;
    }
    SetLoginState(accepted);
    return accepted ? 1 : 0;
}

void TByteLogin::SetLoginState(bool state)
{
    if (state == state_) return;
    state_ = state;
    emit OnChange(state);
    if (state) return;
    for (QString* text : {&Password, &UserName, &DBIndex, &UserText, &StoreID, &FranChiseID})
        text->clear();
}

static const TByteLogin& login()
{
    return TByteLogin::instance();
}

QString GetFranchiseIdx()
{
    return login().LoginState() ? login().FranChiseID : QString();
}

QString GetStoreIdx()
{
    return login().LoginState() ? login().StoreID : QString();
}

QString GetCenterCode()
{
    return login().LoginType == ltFranChise ? GetStoreIdx() : QString();
}

QString GetConsignorCode()
{
    return GetCenterCode();
}

QString GetLoginUserIdx()
{
    return login().UserText;
}

bool IsHeadOfficeLogin()
{
    return login().Kind == LoginKind::HeadOffice;
}

bool IsCenterLogin()
{
    return login().Kind == LoginKind::Center;
}

bool IsConsignorLogin()
{
    return login().Kind == LoginKind::Consignor;
}

TLoginTypes GetLoginType()
{
    return login().LoginType;
}

QString GetComputerName()
{
    return TJovComputerInfo::ComputerName();
}

QString GetLocalIpAddress()
{
    static const QString address = TJovComputerInfo::IPAddress();
    return address;
}

QString GetAppVersion()
{
    return ODU_VERSION;
}
