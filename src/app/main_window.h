#pragma once
#include "screen/screen.h"

#include <QMainWindow>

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

    // Logs in: silently with an ID and a password, otherwise by the dialog. False when the user gave up.
    bool start(const QStringList& arguments);
    void DoLogonLogoff();

    void CloseAllMdiChildren();

    void add(Screen* screen) override;
    void activate(Screen* screen) override;
    void remove(Screen* screen) override;

  protected:
    void closeEvent(QCloseEvent* event) override;

  private:
    struct Button;
    static const QList<Button>& buttons();

    void buildToolbar();
    void buildStatusBar();
    void buildMenu();
    bool MainLoginLogin(const QString& id, const QString& password);
    void MainLoginChange(bool loggedIn);
    void OpenFirstMenuAfterLogin();
    Screen* current() const;
    void step(int by);
    void showCurrent();
    void showServerState();

    QWidget* toolbar_;
    QTabBar* tabs_;
    QStackedWidget* stack_;
    QLabel *title_, *serverState_, *loginState_, *version_;
    QMenu* windows_;
    QString caption_; // of the coming login
    bool isFirstShow_ = true;
};
