#pragma once
#include "components/post_it.h"
#include "screen/screen.h"

#include <QMainWindow>
#include <QTimer>

class QComboBox;
struct Identity;
struct MenuItem;
class QLabel;
class QStackedWidget;
class QTabBar;
class QToolButton;

// The main window: menu, toolbar, the open screens and a line of states.
class TfmMain : public QMainWindow, public Workspace {
    Q_OBJECT
  public:
    TfmMain();
    ~TfmMain() override;
    static TfmMain& instance();

    // Logs in: silently with an ID and a password, or as the user who was there before a restart; otherwise
    // by the dialog. False when the user gave up.
    bool start(const QStringList& arguments);
    // Before the program restarts itself: the next start logs in the same user, once.
    void keepLoginForRestart();
    void DoLogonLogoff();
    void CloseAllMdiChildren();

    void add(Screen* screen) override;
    void activate(Screen* screen) override;
    void remove(Screen* screen) override;

  protected:
    void closeEvent(QCloseEvent* event) override;
    void changeEvent(QEvent* event) override;

  private:
    struct Button;
    static const QList<Button>& buttons();

    void buildToolbar();
    void buildStatusBar();
    void buildMenu();
    void fillMenu(QMenu* menu, const std::vector<MenuItem>& items);
    void press(const Button& button);
    void openSmsCharge();
    Screen* current() const;
    void showCurrent();

    bool MainLoginLogin(const QString& id, const QString& password);
    bool logIn(const std::optional<Identity>& identity);
    void MainLoginChange(bool loggedIn);
    void OpenFirstMenuAfterLogin();
    void becomeUser(const QString& user, const QString& menuItem);
    void tellNewOrders();

    void showServerState();
    void checkMessages();
    void showServerTime();
    void placeWindow();
    void resizeTo(int screenSize);
    void resizeWithin(const QSize& size);

    QWidget* toolbar_;
    QTabBar* tabs_;
    QStackedWidget* stack_;
    QLabel *title_, *serverState_, *loginState_, *serverTime_, *upgrade_;
    QComboBox* screenSize_;
    TJovMessagePostIt note_;

    QString loginTitle_; // of the coming login
    bool isFirstShow_ = true;
    bool usesTempPassword_ = false;
    std::optional<qint64> serverAhead_; // seconds between this clock and the server's
    QTimer afterLogin_{this}, check_{this}, clock_{this};
};
