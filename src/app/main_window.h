#pragma once
#include "app/login_sequence.h"
#include "app/update.h"
#include "components/post_it.h"
#include "screen/screen.h"

#include <QMainWindow>
#include <QTimer>

class QComboBox;
struct MenuItem;
class QLabel;
class QStackedWidget;
class QTabBar;

// The main window: menu, toolbar, the open screens and a line of states.
class TfmMain : public QMainWindow, public Workspace {
    Q_OBJECT
  public:
    TfmMain();
    ~TfmMain() override;
    static TfmMain& instance();

    // Logs in and takes its place on the desktop. False when the user gave up.
    bool start(const QStringList& arguments);
    void DoLogonLogoff() { login_.DoLogonLogoff(); }

    void add(Screen* screen) override;
    void activate(Screen* screen) override;
    void remove(Screen* screen) override;

  protected:
    void closeEvent(QCloseEvent* event) override;
    void changeEvent(QEvent* event) override;
    bool eventFilter(QObject* object, QEvent* event) override;

  private:
    struct Button;
    static const QList<Button>& buttons();

    void buildToolbar();
    void buildStatusBar();
    void buildMenu();
    void fillMenu(QMenu* menu, const std::vector<MenuItem>& items);
    void press(const Button& button);
    Screen* current() const;
    void showCurrent();
    void dropScreens();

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

    ProgramUpdate update_{this};
    LoginSequence login_{this, update_};
    std::optional<qint64> serverAhead_; // seconds between this clock and the server's
    QTimer check_{this}, clock_{this};
};
