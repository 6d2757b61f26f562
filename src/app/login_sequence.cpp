#include "app/login_sequence.h"

#include "app/first_menu.h"
#include "app/login_dialog.h"
#include "app/main_window.h"
#include "app/password_change.h"
#include "app/update.h"
#include "common/authentication.h"
#include "common/dm.h"
#include "common/files.h"
#include "common/keys.h"
#include "common/lookups.h"
#include "common/main_menu.h"
#include "common/options.h"
#include "common/rights.h"
#include "common/switches.h"
#include "platform/folders.h"
#include "platform/secret.h"
#include "platform/ui/message.h"

#include <QFile>
#include <QWidget>

LoginSequence::LoginSequence(QWidget* window, ProgramUpdate& update)
    : QObject(window), window_(window), update_(update)
{
    TByteLogin& login = TByteLogin::instance();
    login.OnLogin = [this](const QString& id, const QString& password) {
        return MainLoginLogin(id, password);
    };
    connect(&login, &TByteLogin::OnChange, this, &LoginSequence::MainLoginChange);
    connect(&login, &TByteLogin::userWanted, this, &LoginSequence::becomeUser, Qt::QueuedConnection);
    afterLogin_.setObjectName("AfterLoginAutoStart");
    afterLogin_.setSingleShot(true);
    afterLogin_.setInterval(2000);
    connect(&afterLogin_, &QTimer::timeout, this, &LoginSequence::tellNewOrders);
}

LoginSequence::~LoginSequence()
{
    TByteLogin::instance().OnLogin = {};
}

bool LoginSequence::start(const QStringList& arguments)
{
    TByteLogin& login = TByteLogin::instance();
    isFirstShow_ = true;
    const QStringList kept = TakeLoginAfterRestart();
    const QStringList& silent = arguments.size() < 2 ? kept : arguments;
    if (login.LoginEvent(silent[0], silent[1]) == 1)
        checkForUpdate();
    else
        DoLogonLogoff();
    isFirstShow_ = false;
    return login.LoginState();
}

// For the next login dialog.
void LoginSequence::rememberLogin() const
{
    const TByteLogin& login = TByteLogin::instance();
    TIniInfo& settings = TDM::instance().IniInfo;
    settings.WriteString("SETUP", "DAREVODU_ID_CHECK", login.LogIDSave ? "TRUE" : "FALSE");
    settings.WriteString("SETUP", "DAREVODU_ID", login.LogIDSave ? login.Login : QString());
    if (login.LogPassSave && update_.UpdateRestartPending) return; // the logout has taken the password
    settings.WriteString("SETUP", "DAREVODU_PASSWORD_CHECK", login.LogPassSave ? "TRUE" : "FALSE");
    settings.WriteString("SETUP", "DAREVODU_PASSWORD",
                         login.LogPassSave ? protect(login.Password) : QString());
}

void LoginSequence::DoLogonLogoff()
{
    TByteLogin& login = TByteLogin::instance();
    if (login.LoginState()) {
        if (agrees(login.UserName + "님, 로그아웃하시겠습니까?") && TfmMain::instance().CloseAllMdiChildren())
            login.SetLoginState(false);
        return;
    }
    TIniInfo& settings = TDM::instance().IniInfo;
    const auto isOn = [&](const char* key) {
        return settings.ReadString("SETUP", key, "TRUE").trimmed().compare("TRUE", Qt::CaseInsensitive) == 0;
    };
    login.LogIDSave = isOn("DAREVODU_ID_CHECK");
    login.Login = login.LogIDSave ? settings.ReadString("SETUP", "DAREVODU_ID") : QString();
    login.LogPassSave = isOn("DAREVODU_PASSWORD_CHECK");
    login.Password =
        login.LogPassSave ? unprotect(settings.ReadString("SETUP", "DAREVODU_PASSWORD")) : QString();

    const bool loggedIn = ShowLoginDialog(isFirstShow_ ? nullptr : window_);
    if (loggedIn) {
        // A retired item that two franchises still see.
        if (MenuItem* item = MainMenu::instance().find("pembaPoint")) {
            item->isVisible = IsPembaPointClient();
            emit MainMenu::instance().changed();
        }
        checkForUpdate();
    }
    rememberLogin();
    if (!isFirstShow_) OpenFirstMenuAfterLogin();
}

static void fetchAnalysisTemplate()
{
    const QString name = "운영분석_보고서.xlsx", file = workFolder("Excel") + '/' + name;
    if (!QFile::exists(file)) FtpDownload(file, name);
}

// Once the login is through.
void LoginSequence::checkForUpdate()
{
    bool isUpdated = false;
    afterLogin_.stop();
    keepLogin([&] { isUpdated = update_.CheckUpdateAtLogin(); });
    if (isUpdated) return;
    if (FetchesAnalysisTemplate()) fetchAnalysisTemplate();
    afterLogin_.start();
}

void LoginSequence::checkForUpdateByHand()
{
    keepLogin([&] { update_.CheckUpdateManually(); });
}

// The update window logs out; where the old program works on, its user is back without being asked, as after
// a switch of accounts no password is known.
void LoginSequence::keepLogin(const std::function<void()>& check)
{
    TByteLogin& login = TByteLogin::instance();
    const bool wasLoggedIn = login.LoginState();
    const QString password = login.Password;
    check();
    if (!wasLoggedIn || login.LoginState() || update_.UpdateRestartPending) return;
    takeIdentity();
    login.Password = password;
    login.SetLoginState(true);
}

bool LoginSequence::MainLoginLogin(const QString& id, const QString& password)
{
    if (!logIn(AuthenticateUser(id, password))) return false;
    usesTempPassword_ = IsTemporaryPassword(password);
    return true;
}

bool LoginSequence::logIn(const std::optional<Identity>& identity)
{
    if (!identity) return false;
    identity_ = *identity;
    usesTempPassword_ = false;
    takeIdentity();
    return true;
}

void LoginSequence::takeIdentity()
{
    TByteLogin& login = TByteLogin::instance();
    login.Kind = identity_.kind;
    login.LoginType = identity_.kind == LoginKind::Store ? ltStore : ltFranChise;
    login.UserText = identity_.user;
    login.UserName = identity_.name;
    login.FranChiseID = identity_.franchise;
    login.StoreID = identity_.store;
    TDM::instance().TenantServer = identity_.server;
    loginTitle_ = identity_.title;
}

void LoginSequence::MainLoginChange(bool loggedIn)
{
    TByteLogin& login = TByteLogin::instance();
    MainMenu& menu = MainMenu::instance();
    emit changing();
    menu.rename("MENU_Logon", loggedIn ? "로그아웃" : "로그인");
    menu.hideTagged();
    if (!loggedIn) {
        afterLogin_.stop();
        WriteLoginLog(false, login.DBIndex, login.UserText);
        emit changed(programTitle, {});
        tenant().close();
        return;
    }
    menu.rename("MENU_fmStoreBalju", IsStoreLogin() ? "매장 발주 관리" : "수주 관리");
    menu.rename("MENU_fmStoreBanpumS", IsStoreLogin() ? "반품 등록" : "반품 관리");
    if (TDM::instance().ConnectTenantServer()) {
        login.DBIndex = GetNameServerLinkSeq("L", "DAREVODU_LOGIN");
        WriteLoginLog(true, login.DBIndex, login.UserText);
    }
    if (IsCenterLogin()) loginTitle_ = GetCenterName();
    if (IsConsignorLogin())
        loginTitle_ = LookupFieldValue(
            "select cons_name from ecm_consignor where franchise_idx = :franchise and cons_code = :consignor",
            {{"consignor", GetConsignorCode()}});
    emit changed(loginTitle_ + ' ' + (IsConsignorLogin() ? "DarevODU 유통" : programTitle), login.UserName);
    try {
        ApplyMenuPermissions(login.UserText);
    } catch (const db::Error& error) { // the login stands, and its dialog must close
        ShowFailure("작업에 실패하였습니다.\r%1", error);
    }
    afterLogin_.start();
}

static void openFirstMenu()
{
    MainMenu& menu = MainMenu::instance();
    if (menu.click(GetFirstMenuToOpen()) || IsConsignorLogin() || menu.click("MENU_fmNotice")) return;
    // Centres read the notices too, although their menu lacks them.
    const MenuItem* notices = menu.find("MENU_fmNotice");
    if (IsCenterLogin() && notices && notices->open && IsMenuUsableForUser(notices->name)) notices->open();
}

void LoginSequence::OpenFirstMenuAfterLogin()
{
    try {
        if (TByteLogin::instance().LoginState()) openFirstMenu();
    } catch (const db::Error& error) {
        ShowFailure("작업에 실패하였습니다.\r%1", error);
    }
}

void LoginSequence::becomeUser(const QString& user, const QString& menuItem)
{
    TByteLogin& login = TByteLogin::instance();
    const std::optional<Identity> identity = IdentifyUser(user);
    if (!identity || !TfmMain::instance().CloseAllMdiChildren()) return; // refused, the user works on
    login.SetLoginState(false);
    logIn(identity);
    login.Login = identity->id;
    login.SetLoginState(true);
    checkForUpdate();
    OpenFirstMenuAfterLogin();
    MainMenu::instance().click(menuItem);
}

void LoginSequence::tellNewOrders()
{
    if (IsStoreLogin() || !NewOrderPopupOption.is("Y")) return;
    const int count = ExecScalarInt(
        R"(
        select count(*)
        from erp_store_balju o
        join directory.ecm_store_info s on s.store_idx = o.store_idx
        join directory.ecm_brand b on b.brand_idx = s.brand_idx
        where b.franchise_idx = :franchise and o.jeonpyo_state = 'Y' and o.reg_date >= current_date
          and o.reg_date < current_date + 1 and (o.center_code = :center or :center is null))",
        {{"center", IsCenterLogin() ? GetCenterCode() : QString()}});
    if (count > 0)
        ShowMsg(QString("[ 신규 발주 안내 ]\r\r신규발주가 있습니다.\r전표는 전체 %1건 입니다.")
                    .arg(db::Decimal(count).toString(0)));
}

void LoginSequence::askForOwnPassword()
{
    if (!usesTempPassword_) return;
    usesTempPassword_ = !ShowPasswordChange(GetLoginUserIdx());
    if (usesTempPassword_)
        ShowMsg("초기 발급된 임시 비밀번호를 사용하고 계십니다.\r비밀번호를 변경해주십시오.");
    else if (TByteLogin::instance().LogPassSave)
        rememberLogin();
}
