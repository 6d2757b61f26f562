#include "app/main_window.h"

#include "app/login_dialog.h"
#include "common/authentication.h"
#include "common/dm.h"
#include "common/main_menu.h"
#include "platform/secret.h"
#include "platform/ui/icons.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"

namespace {

constexpr auto program = "DarevODU 외식";

TfmMain* instance_ = nullptr;

} // namespace

struct TfmMain::Button {
    const char* name;
    const char* caption;
    const char* icon;
    QKeySequence keys;
    std::optional<Tool> tool; // none: the button is the main window's own
};

const QList<TfmMain::Button>& TfmMain::buttons()
{
    static const QList<Button> buttons{
        {"PrevTbtn", "이전화면", "previous", Qt::CTRL | Qt::Key_PageUp, {}},
        {"NextTbtn", "다음화면", "next", Qt::CTRL | Qt::Key_PageDown, {}},
        {"CloseTBtn", "닫기", "close", Qt::CTRL | Qt::Key_W, {}},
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
    instance_ = this;
    setObjectName("TfmMain");
    setWindowTitle(program);
    setMinimumSize(800, 600);
    resize(1280, 800);

    auto* centre = new QWidget(this);
    auto* layout = new QVBoxLayout(centre);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    buildToolbar();
    layout->addWidget(toolbar_);
    tabs_ = new QTabBar(centre);
    tabs_->setObjectName("bsSkinMDITabsBar1");
    tabs_->setDocumentMode(true);
    tabs_->setDrawBase(false);
    tabs_->setExpanding(false);
    tabs_->setTabsClosable(true);
    tabs_->setFocusPolicy(Qt::NoFocus);
    layout->addWidget(tabs_);
    stack_ = new QStackedWidget(centre);
    layout->addWidget(stack_, 1);
    setCentralWidget(centre);
    buildStatusBar();

    const auto screenAt = [this](int index) { return static_cast<Screen*>(stack_->widget(index)); };
    connect(tabs_, &QTabBar::currentChanged, this, [this](int index) {
        stack_->setCurrentIndex(index);
        showCurrent();
    });
    connect(tabs_, &QTabBar::tabCloseRequested, this, [=](int index) { screenAt(index)->close(); });

    connect(&MainMenu::instance(), &MainMenu::changed, this, &TfmMain::buildMenu);
    buildMenu();

    TByteLogin& login = TByteLogin::instance();
    login.OnLogin = [this](const QString& id, const QString& password) {
        return MainLoginLogin(id, password);
    };
    connect(&login, &TByteLogin::OnChange, this, &TfmMain::MainLoginChange);
    connect(&tenant(), &db::Session::opened, this, &TfmMain::showServerState);
    connect(&tenant(), &db::Session::lost, this, &TfmMain::showServerState);
    showCurrent();
    showServerState();
}

TfmMain::~TfmMain()
{
    TByteLogin::instance().OnLogin = {};
    instance_ = nullptr;
}

TfmMain& TfmMain::instance()
{
    return *instance_;
}

void TfmMain::buildToolbar()
{
    toolbar_ = new QWidget(this);
    toolbar_->setObjectName("bsSkinToolBar1");
    auto* layout = new QHBoxLayout(toolbar_);
    layout->setContentsMargins(4, 3, 8, 3);
    layout->setSpacing(1);
    for (const Button& button : buttons()) {
        auto* control = new QToolButton(toolbar_);
        control->setObjectName(button.name);
        control->setText(button.caption);
        control->setIcon(ui::icon(button.icon));
        control->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        control->setAutoRaise(true);
        control->setShortcut(button.keys);
        control->setToolTip(
            QString("%1 (%2)").arg(button.caption, button.keys.toString(QKeySequence::NativeText)));
        layout->addWidget(control);
        const auto press = [this, name = QByteArray(button.name), tool = button.tool] {
            if (name == "PrevTbtn") return step(-1);
            if (name == "NextTbtn") return step(1);
            if (Screen* screen = current()) {
                if (tool)
                    screen->command(*tool);
                else
                    screen->close();
            } else if (ShowMsg("종료하시겠습니까?", 2) == 1) {
                close();
            }
        };
        connect(control, &QToolButton::clicked, this, press);
    }
    title_ = new QLabel(toolbar_);
    title_->setObjectName("MainTitlePanel");
    title_->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    QFont font = title_->font();
    font.setBold(true);
    title_->setFont(font);
    layout->addWidget(title_, 1);
}

void TfmMain::buildStatusBar()
{
    QStatusBar* bar = statusBar();
    bar->setObjectName("MainStatusBar");
    const auto panel = [&](const char* name, const QString& text = {}) {
        auto* label = new QLabel(text, bar);
        label->setObjectName(name);
        label->setContentsMargins(6, 0, 6, 0);
        bar->addWidget(label);
        return label;
    };
    serverState_ = panel("BottomPanelServerState");
    loginState_ = panel("BottomPanelLoginState");
    version_ = panel("BottomPanelVersion", "Ver " + GetAppVersion());
}

void TfmMain::buildMenu()
{
    const std::function<void(QMenu*, const std::vector<MenuItem>&)> fill =
        [&](QMenu* menu, const std::vector<MenuItem>& items) {
            for (const MenuItem& item : items) {
                if (!item.isVisible) continue;
                if (item.isSeparator()) {
                    menu->addSeparator();
                } else if (item.isGroup()) {
                    QMenu* group = menu->addMenu(item.caption);
                    group->setObjectName(item.name);
                    group->setEnabled(item.isEnabled);
                    fill(group, item.items);
                } else {
                    QAction* action = menu->addAction(item.caption);
                    action->setObjectName(item.name);
                    action->setEnabled(item.isEnabled);
                    connect(action, &QAction::triggered, this,
                            [name = item.name] { MainMenu::instance().click(name); });
                }
            }
        };
    menuBar()->clear();
    for (const MenuItem& item : MainMenu::instance().items()) {
        if (!item.isVisible) continue;
        QMenu* menu = menuBar()->addMenu(item.caption);
        menu->setObjectName(item.name);
        fill(menu, item.items);
    }
    windows_ = menuBar()->addMenu("윈도우");
    windows_->setObjectName("MENU_Windows");
    connect(windows_, &QMenu::aboutToShow, this, [this] {
        windows_->clear();
        for (Screen* screen : screens()) {
            QAction* action = windows_->addAction(screen->windowTitle());
            action->setCheckable(true);
            action->setChecked(screen == current());
            connect(action, &QAction::triggered, screen, [this, screen] { activate(screen); });
        }
    });
}

bool TfmMain::start(const QStringList& arguments)
{
    TByteLogin& login = TByteLogin::instance();
    if (arguments.size() < 2 || login.LoginEvent(arguments[0], arguments[1]) != 1) DoLogonLogoff();
    isFirstShow_ = false;
    return login.LoginState();
}

void TfmMain::DoLogonLogoff()
{
    TByteLogin& login = TByteLogin::instance();
    if (login.LoginState()) {
        if (ShowMsg(login.UserName + "님, 로그아웃하시겠습니까?", 2) == 1) login.SetLoginState(false);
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

    ShowLoginDialog(isFirstShow_ ? nullptr : this);

    settings.WriteString("SETUP", "DAREVODU_ID_CHECK", login.LogIDSave ? "TRUE" : "FALSE");
    settings.WriteString("SETUP", "DAREVODU_ID", login.LogIDSave ? login.Login : QString());
    settings.WriteString("SETUP", "DAREVODU_PASSWORD_CHECK", login.LogPassSave ? "TRUE" : "FALSE");
    settings.WriteString("SETUP", "DAREVODU_PASSWORD",
                         login.LogPassSave ? protect(login.Password) : QString());
}

bool TfmMain::MainLoginLogin(const QString& id, const QString& password)
{
    const std::optional<Identity> identity = AuthenticateUser(id, password);
    if (!identity) return false;
    TByteLogin& login = TByteLogin::instance();
    login.Kind = identity->kind;
    login.LoginType = identity->kind == LoginKind::Store ? ltStore : ltFranChise;
    login.UserText = identity->user;
    login.UserName = identity->name;
    login.FranChiseID = identity->franchise;
    login.StoreID = identity->store;
    TDM::instance().TenantServer = identity->server;
    caption_ = identity->caption;
    return true;
}

void TfmMain::MainLoginChange(bool loggedIn)
{
    TByteLogin& login = TByteLogin::instance();
    TDM& dm = TDM::instance();
    CloseAllMdiChildren();
    if (loggedIn) {
        if (dm.ConnectTenantServer()) {
            login.DBIndex = tenant().value("select directory.sql_get_seq('L', 'DAREVODU_LOGIN', 5)");
            WriteLoginLog(true, login.DBIndex, login.UserText);
        }
        setWindowTitle(caption_ + ' ' + program);
        loginState_->setText(login.UserName);
        MainMenu::instance().hideTagged();
        ApplyMenuPermissions(login.UserText);
        OpenFirstMenuAfterLogin();
    } else {
        WriteLoginLog(false, login.DBIndex, login.UserText);
        setWindowTitle(program);
        loginState_->clear();
        MainMenu::instance().hideTagged();
        tenant().close();
    }
}

void TfmMain::OpenFirstMenuAfterLogin()
{
    if (!IsConsignorLogin()) MainMenu::instance().click("MENU_fmNotice");
}

Screen* TfmMain::current() const
{
    return static_cast<Screen*>(stack_->currentWidget());
}

void TfmMain::step(int by)
{
    if (const int count = tabs_->count())
        tabs_->setCurrentIndex((tabs_->currentIndex() + by + count) % count);
}

void TfmMain::add(Screen* screen)
{
    stack_->addWidget(screen);
    const int index = tabs_->addTab(screen->windowTitle());
    connect(screen, &QWidget::windowTitleChanged, this, [this, screen](const QString& title) {
        tabs_->setTabText(stack_->indexOf(screen), title);
        showCurrent();
    });
    connect(screen, &Screen::toolsChanged, this, &TfmMain::showCurrent);
    tabs_->setCurrentIndex(index);
    showCurrent();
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
    disconnect(screen, nullptr, this, nullptr);
    stack_->removeWidget(screen);
    tabs_->removeTab(index);
    showCurrent();
}

void TfmMain::showCurrent()
{
    const Screen* screen = current();
    title_->setText(screen ? screen->windowTitle() : QString());
    for (const Button& button : buttons()) {
        if (!button.tool) continue;
        auto* control = toolbar_->findChild<QToolButton*>(button.name);
        control->setEnabled(screen && screen->tools().testFlag(*button.tool));
        if (*button.tool == Tool::Save) control->setText(screen ? screen->saveCaption() : button.caption);
    }
}

void TfmMain::showServerState()
{
    serverState_->setText(tenant().isOpen() ? "서버1 연결" : "서버1 끊김");
}

void TfmMain::CloseAllMdiChildren()
{
    for (Screen* screen : QList(screens()))
        screen->close();
}

void TfmMain::closeEvent(QCloseEvent* event)
{
    if (!screens().isEmpty() && ShowMsg("작업화면이 있습니다. 그래도 종료하시겠습니까?", 2) != 1) {
        event->ignore();
        return;
    }
    CloseAllMdiChildren();
    TByteLogin::instance().SetLoginState(false);
}
