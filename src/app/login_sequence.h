#pragma once
#include <QObject>
#include <QTimer>

struct Identity;
class ProgramUpdate;

inline constexpr auto programTitle = "DarevODU 외식";

// What happens at a login and a logout, in its order: connection, record, menu, first screen, update, news.
class LoginSequence : public QObject {
    Q_OBJECT
  public:
    LoginSequence(QWidget* window, ProgramUpdate& update);
    ~LoginSequence() override;

    // Logs in: silently with an ID and a password, or as the user who was there before a restart; otherwise
    // by the dialog. False when the user gave up.
    bool start(const QStringList& arguments);
    void DoLogonLogoff();
    // Where the user came in with a temporary password.
    void askForOwnPassword();

  signals:
    void changing(); // the connection of the user who leaves is still open
    void changed(const QString& title, const QString& userName);

  private:
    bool MainLoginLogin(const QString& id, const QString& password);
    bool logIn(const std::optional<Identity>& identity);
    void MainLoginChange(bool loggedIn);
    void rememberLogin() const;
    void checkForUpdate();
    void OpenFirstMenuAfterLogin();
    void becomeUser(const QString& user, const QString& menuItem);
    void tellNewOrders();

    QWidget* window_;
    ProgramUpdate& update_;
    QString loginTitle_; // of the coming login
    bool isFirstShow_ = true;
    bool usesTempPassword_ = false;
    QTimer afterLogin_{this};
};
