#include "app/main_window.h"

#include "app/installation.h"
#include "app/scaling.h"
#include "app/screens.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/main_menu.h"
#include "components/browser.h"
#include "platform/ui/clicks.h"
#include "platform/ui/icons.h"
#include "platform/ui/message.h"
#include "platform/ui/typing.h"
#include "platform/ui/window_size.h"
#include <QCloseEvent>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QStackedWidget>
#include <QStatusBar>
#include <QStyle>
#include <QTabBar>
#include <QToolButton>
#include <QVBoxLayout>

namespace {

constexpr QSize screenSizes[] = {{1024, 768},  {1152, 864},  {1280, 720}, {1280, 768},  {1280, 800},
                                 {1280, 960},  {1280, 1024}, {1360, 768}, {1360, 1024}, {1366, 768},
                                 {1400, 1050}, {1440, 900},  {1600, 900}, {1680, 900},  {1920, 1080}};

// For workstations without an office program.
constexpr struct {
    const char *name, *icon, *hint, *title, *file;
} viewers[] = {
    {"BtnExcelViewDown", "excel", "엑셀뷰어\n다운로드", "엑셀뷰어", "xlviewer2003.exe"},
    {"BtnWordViewDown", "document", "워드뷰어\n다운로드", "워드뷰어", "wdviewer2003.exe"},
    {"BtnPowerPointDown", "slides", "파워포인트\n다운로드", "파워포인트뷰어", "ppviewer.exe"},
};

TfmMain* mainWindow = nullptr;

// Enlarged, the long captions take two lines.
QString captionOf(const QString& caption)
{
    return IsScalingOn() && caption.size() > 3 ? caption.chopped(2) + '\n' + caption.last(2) : caption;
}

// The screen in front alone decides how much room is needed at least: with less it scrolls.
struct Stack : QStackedWidget {
    using QStackedWidget::QStackedWidget;
    QSize minimumSizeHint() const override
    {
        return currentWidget() ? currentWidget()->minimumSizeHint() : QSize();
    }
    int heightForWidth(int) const override { return minimumSizeHint().height(); }
};

void show(QLabel* panel, const QString& text, bool isAlert)
{
    panel->setText(text);
    panel->setProperty("isAlert", isAlert);
    panel->style()->polish(panel);
}

} // namespace

struct TfmMain::Button {
    const char* name;
    const char* caption;
    const char* icon;
    QKeySequence keys;
    std::optional<Tool> tool = {}; // none: the button is the main window's own
    int step = 0;                  // to another screen
};

const QList<TfmMain::Button>& TfmMain::buttons()
{
    static const QList<Button> buttons{
        {"PrevTbtn", "이전화면", "previous", Qt::CTRL | Qt::Key_PageUp, {}, -1},
        {"NextTbtn", "다음화면", "next", Qt::CTRL | Qt::Key_PageDown, {}, 1},
        {"CloseTBtn", "닫기", "close", Qt::CTRL | Qt::Key_W},
        {"NewTBtn", "신규", "new", Qt::CTRL | Qt::Key_N, Tool::New},
        {"OpenTBtn", "갱신", "refresh", Qt::Key_F5, Tool::Refresh},
        {"SaveTBtn", "수정", "save", Qt::CTRL | Qt::Key_S, Tool::Save},
        {"CancelTBtn", "취소", "cancel", Qt::Key_Escape, Tool::Cancel},
        {"DelTBtn", "삭제", "delete", Qt::CTRL | Qt::Key_Delete, Tool::Delete},
        {"PrintTBtn", "미리보기", "preview", Qt::CTRL | Qt::Key_P, Tool::Preview},
        {"ExcelTBtn", "엑셀출력", "excel", Qt::CTRL | Qt::Key_E, Tool::Excel},
    };
    return buttons;
}

TfmMain::TfmMain()
{
    mainWindow = this;
    setObjectName("TfmMain");
    setWindowTitle(programTitle);
    setMinimumSize(QSize(800, 600).boundedTo(ui::roomFor(*this).size()));
    setContextMenuPolicy(Qt::NoContextMenu);

    auto* centre = new QWidget(this);
    auto* layout = new QVBoxLayout(centre);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    buildToolbar();
    layout->addWidget(toolbar_);
    tabs_ = new QTabBar(centre);
    tabs_->setObjectName("bsSkinMDITabsBar1");
    tabs_->setExpanding(false);
    tabs_->setDrawBase(false);
    tabs_->setSelectionBehaviorOnRemove(QTabBar::SelectPreviousTab);
    tabs_->setFocusPolicy(Qt::NoFocus);
    layout->addWidget(tabs_);
    stack_ = new Stack(centre);
    layout->addWidget(ui::scrolling(*stack_), 1);
    setCentralWidget(centre);
    buildStatusBar();
    note_.setShowDelayTime(60);

    connect(tabs_, &QTabBar::currentChanged, this, [this](int index) {
        stack_->setCurrentIndex(index);
        if (Screen* screen = current()) screen->takeFocus();
        showCurrent();
    });

    connect(&MainMenu::instance(), &MainMenu::changed, this, &TfmMain::buildMenu);
    buildMenu();

    connect(&login_, &LoginSequence::changing, this, &TfmMain::dropScreens);
    connect(&login_, &LoginSequence::changed, this, [this](const QString& title, const QString& user) {
        setWindowTitle(title);
        loginState_->setText(user);
    });
    connect(&update_, &ProgramUpdate::stateChanged, this,
            [this](const QString& text, bool isAlert) { ::show(upgrade_, text, isAlert); });
    connect(&update_, &ProgramUpdate::leaving, this, &QWidget::close);
    connect(&tenant(), &db::Session::opened, this, &TfmMain::showServerState);
    // Queued: a connection that comes back at once is no news.
    connect(&tenant(), &db::Session::lost, this, &TfmMain::showServerState, Qt::QueuedConnection);

    check_.setObjectName("CheckMessageTimer");
    check_.setSingleShot(true);
    check_.setInterval(30'000);
    connect(&check_, &QTimer::timeout, this, &TfmMain::checkMessages);
    connect(&clock_, &QTimer::timeout, this, [this] {
        tenant().isAlive(); // tells when it was lost
        showServerTime();
    });
    showCurrent();
}

TfmMain::~TfmMain()
{
    mainWindow = nullptr;
}

TfmMain& TfmMain::instance()
{
    return *mainWindow;
}

void TfmMain::buildToolbar()
{
    toolbar_ = new QWidget(this);
    toolbar_->setObjectName("bsSkinToolBar1");
    auto* layout = new QHBoxLayout(toolbar_);
    layout->setContentsMargins(4, 3, 8, 3);
    layout->setSpacing(0);
    const auto add = [&](const char* name, const char* caption, const char* icon) {
        auto* control = new QToolButton(toolbar_);
        control->setObjectName(name);
        control->setText(captionOf(caption));
        control->setIcon(ui::icon(icon));
        control->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        control->setFocusPolicy(Qt::NoFocus);
        layout->addWidget(control);
        return control;
    };
    for (const Button& button : buttons()) {
        if (button.tool == Tool::New || button.tool == Tool::Preview) layout->addSpacing(6);
        QToolButton* control = add(button.name, button.caption, button.icon);
        ui::leaveTypingTo(control);
        control->setShortcut(button.keys);
        control->setToolTip(
            QString("%1 (%2)").arg(button.caption, button.keys.toString(QKeySequence::NativeText)));
        connect(control, &QToolButton::clicked, this, [this, &button] { press(button); });
    }
    layout->addSpacing(6);
    connect(add("SMSBtn", "SMS충전", "message"), &QToolButton::clicked, this, OpenSmsCharge);
    title_ = new QLabel(toolbar_);
    title_->setObjectName("MainTitlePanel");
    title_->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    title_->setMinimumWidth(1); // gives way in a small window
    layout->addWidget(title_, 1);
}

void TfmMain::buildStatusBar()
{
    QStatusBar* bar = statusBar();
    bar->setObjectName("MainStatusBar");
    const auto panel = [&](const char* name, const QString& text = {}) {
        auto* label = new QLabel(text, bar);
        label->setObjectName(name);
        bar->addWidget(label);
        return label;
    };
    serverState_ = panel("BottomPanelServerState");
    loginState_ = panel("BottomPanelLoginState");
    panel("BottomPanelVersion", "Ver " + GetAppVersion());
    serverTime_ = panel("BottomPanelServerTime");
    upgrade_ = panel("UpgradeStatusPanel", updateCheckCaption);
    upgrade_->setCursor(Qt::PointingHandCursor);
    upgrade_->installEventFilter(this);

    const QString viewerAddress = GetInstallationSetting("VIEWER_ADDRESS");
    for (const auto& viewer : viewers) {
        if (viewerAddress.isEmpty()) break;
        auto* control = new QToolButton(bar); // the toolbar has no room for them
        control->setObjectName(viewer.name);
        control->setIcon(ui::icon(viewer.icon));
        control->setToolTip(viewer.hint);
        control->setFocusPolicy(Qt::NoFocus);
        bar->addPermanentWidget(control);
        connect(control, &QToolButton::clicked, this, [&viewer, viewerAddress] {
            if (agrees(QString("%1를 다운 받으시겠습니까?").arg(viewer.title)) &&
                !OpenUrlInExplorer(viewerAddress + "/down/" + viewer.file))
                ShowMsg("작업에 실패하였습니다.");
        });
    }

    screenSize_ = new QComboBox(bar);
    screenSize_->setObjectName("OptionMainScreenSize");
    screenSize_->setMaxVisibleItems(20);
    screenSize_->setFocusPolicy(Qt::NoFocus);
    for (const QSize& size : screenSizes)
        screenSize_->addItem(QString("%1 * %2").arg(size.width()).arg(size.height()));
    connect(screenSize_, &QComboBox::activated, this, &TfmMain::resizeTo);
    bar->addPermanentWidget(screenSize_);
}

void TfmMain::fillMenu(QMenu* menu, const std::vector<MenuItem>& items)
{
    for (const MenuItem& item : items) {
        if (!item.isVisible) continue;
        if (item.isSeparator()) {
            menu->addSeparator();
        } else if (item.isGroup()) {
            QMenu* group = menu->addMenu(item.caption);
            group->setObjectName(item.name);
            group->setEnabled(item.isEnabled);
            fillMenu(group, item.items);
        } else {
            QAction* action = menu->addAction(item.caption);
            action->setObjectName(item.name);
            action->setEnabled(item.isEnabled);
            connect(action, &QAction::triggered, this,
                    [name = item.name] { MainMenu::instance().click(name); });
        }
    }
}

void TfmMain::buildMenu()
{
    menuBar()->clear();
    for (QMenu* menu : menuBar()->findChildren<QMenu*>(QString(), Qt::FindDirectChildrenOnly))
        menu->deleteLater(); // the clicked item may be in it
    for (const MenuItem& item : MainMenu::instance().items()) {
        if (!item.isVisible) continue;
        QMenu* menu = menuBar()->addMenu(item.caption);
        menu->setObjectName(item.name);
        fillMenu(menu, item.items);
    }
    QMenu* windows = menuBar()->addMenu("윈도우");
    windows->setObjectName("MENU_Windows");
    connect(windows, &QMenu::aboutToShow, this, [this, windows] {
        windows->clear();
        for (Screen* screen : screens()) {
            QAction* action = windows->addAction(screen->windowTitle());
            action->setCheckable(true);
            action->setChecked(screen == current());
            connect(action, &QAction::triggered, screen, [this, screen] { activate(screen); });
        }
    });
}

void TfmMain::press(const Button& button)
{
    Screen* screen = current();
    if (button.step != 0) {
        if (screen && !finishBeforeLeaving(*screen)) return;
        const int count = std::max(1, tabs_->count());
        tabs_->setCurrentIndex((tabs_->currentIndex() + button.step + count) % count);
    } else if (screen && button.tool) {
        screen->press(*button.tool);
    } else if (screen) {
        screen->close();
    } else if (agrees("종료하시겠습니까?")) {
        close();
    }
}

bool TfmMain::start(const QStringList& arguments)
{
    RegisterProgramPlace(); // the updater may need it at this very login
    if (!login_.start(arguments)) return false;
    InitMainFolders(windowTitle());
    placeWindow();
    show();
    login_.OpenFirstMenuAfterLogin();
    if (arguments.value(0).trimmed().compare("CMD_SUBALJU", Qt::CaseInsensitive) == 0)
        MainMenu::instance().click("MENU_fmStoreBalju");
    return true;
}

// In the size that was chosen last, in the middle of the screen.
void TfmMain::placeWindow()
{
    const int size = TDM::instance().IniInfo.ReadString("OPTION", "SCREEN_SIZE", "0").toInt();
    if (size > 0 && size < screenSize_->count()) screenSize_->setCurrentIndex(size);
    resizeWithin(IsScalingOn() ? QSize(1024, 738) : screenSizes[screenSize_->currentIndex()]);
}

// With its title it never gets larger than the screen.
void TfmMain::resizeWithin(const QSize& size)
{
    const QRect free = ui::roomFor(*this);
    resize(size.boundedTo(free.size()));
    const QPoint place = free.center() - rect().center();
    move(std::max(free.x(), place.x()), std::max(free.y(), place.y()));
}

// --- Screens -----------------------------------------------------------------------------------------------

Screen* TfmMain::current() const
{
    return static_cast<Screen*>(stack_->currentWidget());
}

void TfmMain::add(Screen* screen)
{
    QWidget* const firstFocus = screen->focusWidget(); // Qt forgets it under a new parent
    const int index = stack_->addWidget(screen);
    tabs_->addTab(screen->windowTitle());
    auto* close = new QToolButton;
    close->setIcon(ui::icon("close"));
    close->setIconSize({10, 10});
    close->setFocusPolicy(Qt::NoFocus);
    ui::leaveTypingTo(close);
    connect(close, &QToolButton::clicked, screen, &QWidget::close);
    tabs_->setTabButton(index, QTabBar::RightSide, close);
    connect(screen, &QWidget::windowTitleChanged, this, [this, screen](const QString& title) {
        tabs_->setTabText(stack_->indexOf(screen), title);
        showCurrent();
    });
    connect(screen, &Screen::toolsChanged, this, &TfmMain::showCurrent);
    tabs_->setCurrentIndex(index);
    if (firstFocus) firstFocus->setFocus();
}

void TfmMain::activate(Screen* screen)
{
    tabs_->setCurrentIndex(stack_->indexOf(screen));
}

void TfmMain::remove(Screen* screen)
{
    Workspace::remove(screen);
    const int index = stack_->indexOf(screen);
    if (index < 0) return;
    ui::rowIsGone(); // a double click closes one screen
    disconnect(screen, nullptr, this, nullptr);
    stack_->removeWidget(screen);
    tabs_->removeTab(index);
}

void TfmMain::showCurrent()
{
    const Screen* screen = current();
    title_->setText(screen ? screen->windowTitle() : QString());
    for (const Button& button : buttons()) {
        if (!button.tool) continue;
        auto* control = toolbar_->findChild<QToolButton*>(button.name);
        control->setEnabled(screen && screen->tools().testFlag(*button.tool));
        if (*button.tool == Tool::Save) {
            control->setText(screen ? screen->saveCaption() : button.caption);
            control->setShortcut(button.keys); // a new text takes it away
        }
    }
}

// Whoever logs out has asked them to close before.
void TfmMain::dropScreens()
{
    while (!screens().isEmpty()) {
        Screen* screen = screens().first();
        remove(screen);
        delete screen;
    }
}

void TfmMain::closeEvent(QCloseEvent* event)
{
    if (!screens().isEmpty() && !update_.UpdateRestartPending &&
        !agrees("작업화면이 있습니다. 그래도 종료하시겠습니까?")) {
        event->ignore();
        return;
    }
    if (!CloseAllMdiChildren() && !update_.UpdateRestartPending) return event->ignore();
    disconnect(&tenant(), nullptr, this, nullptr);
    // After an update the connection is gone already, and a note about it would keep the program running.
    QCoreApplication::removePostedEvents(this, QEvent::MetaCall);
    TByteLogin::instance().SetLoginState(false);
    tenant().close();
}

// --- States ------------------------------------------------------------------------------------------------

void TfmMain::showServerState()
{
    const QString server = "서버" + QString::number(TDM::instance().NameServerConfig.ServerNo);
    if (tenant().isOpen()) {
        ::show(serverState_, server + " 연결", false);
        note_.takeBack();
        check_.start();
        clock_.start(5000);
        return;
    }
    ::show(serverState_, server + " 끊김", true);
    check_.stop();
    clock_.stop();
    if (TByteLogin::instance().LoginState())
        note_.PostItShow("서버가 끊어졌습니다.\r인터넷 상태를 확인해 주십시오.", mkError, spRightBottom,
                         note_.ShowDelayTime());
    else
        note_.PostItShowDefault("서버가 끊어졌습니다.");
}

// Half a minute after the connection, then every two hours.
void TfmMain::checkMessages()
{
    check_.setInterval(2 * 60 * 60 * 1000);
    check_.start();
    db::Rows rows;
    try {
        rows = readRowsToShow(R"(
            select sysdate() as now, u.upgrade_version, u.upgrade_title, u.upgrade_note
            from directory.erp_update e
            join directory.ess_upgrade u on u.upgrade_type = e.gubun and u.upgrade_version = e.version
            where e.gubun = '2')");
    } catch (const db::Error& error) {
        qWarning("check: %s", error.what()); // the user has not asked for it
    }
    if (rows.isEmpty()) return;
    const db::Row release = rows.first();
    serverAhead_ = QDateTime::currentDateTime().secsTo(release.time("now"));
    showServerTime();
    update_.announce(release.text("upgrade_version"), release.text("upgrade_title"),
                     release.text("upgrade_note"));
    login_.askForOwnPassword();
}

void TfmMain::showServerTime()
{
    if (!serverAhead_) return;
    serverTime_->setText(QDateTime::currentDateTime().addSecs(*serverAhead_).toString("yyyy-MM-dd hh:mm"));
}

void TfmMain::resizeTo(int screenSize)
{
    if (!IsScalingOn()) resizeWithin(screenSizes[screenSize]);
    TDM::instance().IniInfo.WriteString("OPTION", "SCREEN_SIZE", QString::number(screenSize));
}

void TfmMain::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::WindowStateChange)
        screenSize_->setEnabled(!(windowState() & (Qt::WindowMinimized | Qt::WindowMaximized)));
    QMainWindow::changeEvent(event);
}

bool TfmMain::eventFilter(QObject* object, QEvent* event)
{
    if (object == upgrade_ && event->type() == QEvent::MouseButtonRelease &&
        static_cast<QMouseEvent*>(event)->button() == Qt::LeftButton) {
        login_.checkForUpdateByHand();
        return true;
    }
    return QMainWindow::eventFilter(object, event);
}
