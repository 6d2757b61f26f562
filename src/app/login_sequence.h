#pragma once
#include "common/authentication.h"

#include <QObject>
#include <QTimer>

class ProgramUpdate;

inline constexpr auto programTitle = "DarevODU 외식";

// What happens at a login and a logout, in its order: connection, record, menu, update, first screen, news.
class LoginSequence : public QObject {
    Q_OBJECT
  public:
    LoginSequence(QWidget* window, ProgramUpdate& update);
    ~LoginSequence() override;

    // Logs in: silently with an ID and a password, or as the user who was there before a restart; otherwise
    // by the dialog. False when the user gave up.
    bool start(const QStringList& arguments);
    // It may be a dialog, so after `start` it waits until the window shows. Later logins open it themselves.
    void OpenFirstMenuAfterLogin();
    void DoLogonLogoff();
    void checkForUpdateByHand();
    // Where the user came in with a temporary password.
    void askForOwnPassword();

  signals:
    void changing(); // the connection of the user who leaves is still open
    void changed(const QString& title, const QString& userName);

  private:
    bool MainLoginLogin(const QString& id, const QString& password);
    bool logIn(const std::optional<Identity>& identity);
    void takeIdentity();
    void MainLoginChange(bool loggedIn);
    void rememberLogin() const;
    void checkForUpdate();
    void keepLogin(const std::function<void()>& check);
    void becomeUser(const QString& user, const QString& menuItem);
    void tellNewOrders();

    QWidget* window_;
    ProgramUpdate& update_;
    Identity identity_;  // of the latest login
    QString loginTitle_; // of the coming login
    bool isFirstShow_ = true;
    bool usesTempPassword_ = false;
    QTimer afterLogin_{this};
};
