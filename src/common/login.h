#pragma once
#include <QObject>

enum TLoginTypes { ltVendor, ltFranChise, ltStore };
enum class LoginKind { None, HeadOffice, Store, Center, Consignor };

// Who is logged in. It doesn't know how a password is verified: it asks through `OnLogin`.
class TByteLogin : public QObject {
    Q_OBJECT
  public:
    static TByteLogin& instance(); // `MainLogin` of the main window

    QString Login, Password;    // as typed at the last attempt; the password stays in memory only
    QString UserName, UserText; // the user's name and key
    QString DBIndex;            // key of the record of this login
    QString FranChiseID;
    QString StoreID;                  // the store, centre or consignor of the login
    LoginKind Kind = LoginKind::None; // stays after a logout
    TLoginTypes LoginType = ltStore;
    bool LogIDSave = false, LogPassSave = false;

    bool LoginState() const { return state_; }
    void SetLoginState(bool state);
    // -1 empty ID, -2 empty password, 0 refused, 1 accepted; `failed` after a message why it can't be told
    static constexpr int failed = -3;
    int LoginEvent(const QString& id, const QString& password);

    std::function<bool(const QString& id, const QString& password)> OnLogin;

  signals:
    void OnChange(bool loggedIn); // before the identity is cleared at a logout
    void userWanted(const QString& user, const QString& menuItem);

  private:
    bool state_ = false;
};

// What screens ask. The keys are empty while nobody is logged in.
QString GetFranchiseIdx();
QString GetStoreIdx();
QString GetCenterCode();
QString GetConsignorCode();
QString GetLoginUserIdx();
bool IsHeadOfficeLogin();
bool IsCenterLogin();
bool IsConsignorLogin();
TLoginTypes GetLoginType();

// This computer and this program.
QString GetComputerName();
QString GetLocalIpAddress();
QString GetAppVersion();
inline bool IsStoreLogin()
{
    return GetLoginType() == ltStore;
}
