#include "screen/screen.h"

#include "platform/grid/grid.h"
#include "platform/ui/message.h"
#include "platform/ui/typing.h"
#include "screen/forms/form.h"

#include <QAbstractButton>
#include <QKeyEvent>

namespace {
Workspace*& current()
{
    static Workspace* workspace = nullptr;
    return workspace;
}

// In a text Ctrl+Delete takes a word, not the row that the toolbar would.
bool isForText(const QKeyEvent& key, const QWidget* focused)
{
    return key.keyCombination() == (Qt::CTRL | Qt::Key_Delete) && focused &&
           std::ranges::any_of(std::array{"QLineEdit", "QAbstractSpinBox", "QTextEdit", "QPlainTextEdit"},
                               [&](const char* kind) { return focused->inherits(kind); });
}
} // namespace

void Screen::setTools(Tools tools, const QString& saveCaption)
{
    tools_ = tools;
    saveCaption_ = saveCaption;
    emit toolsChanged();
}

void Screen::press(Tool tool)
{
    if (tool == Tool::Cancel ? finishBeforeLeaving(*this) : finishTyping(*this)) command(tool);
}

// The keyboard goes where the user left it, at first to the first field or list: Enter would press a button.
void Screen::takeFocus()
{
    QWidget *target = focusWidget(), *button = nullptr;
    for (QWidget* next = nextInFocusChain(); !target && next != this; next = next->nextInFocusChain())
        if (isAncestorOf(next) && next->isEnabled() && next->isVisibleTo(this) && !next->focusProxy() &&
            (next->focusPolicy() & Qt::TabFocus)) {
            const auto* pressed = qobject_cast<QAbstractButton*>(next);
            QWidget*& first = pressed && !pressed->isCheckable() ? button : target;
            if (!first) first = next;
        }
    if (!target) target = button;
    if (target) target->setFocus();
}

bool Screen::event(QEvent* event)
{
    if (event->type() == QEvent::ShortcutOverride &&
        isForText(*static_cast<QKeyEvent*>(event), focusWidget())) {
        event->accept();
        return true;
    }
    // The program closes its screens one by one: the question must stand before the work that it is about.
    if (event->type() == QEvent::Close && !isVisible() && hasChanges()) Workspace::instance().activate(this);
    if (event->type() == QEvent::Close && !(finishBeforeLeaving(*this) && mayClose())) {
        event->ignore();
        return true;
    }
    const bool handled = QWidget::event(event);
    // An editor begins in its own fields.
    if (event->type() == QEvent::Show && !dynamic_cast<FormDialog*>(window())) takeFocus();
    if (event->type() == QEvent::Close && event->isAccepted()) Workspace::instance().remove(this);
    return handled;
}

Screen::~Screen()
{
    Workspace::instance().remove(this);
}

Workspace::Workspace()
{
    current() = this;
}

Workspace::~Workspace()
{
    if (current() == this) current() = nullptr;
}

Workspace& Workspace::instance()
{
    if (!current()) {
        static Workspace desktop;
        current() = &desktop;
    }
    return *current();
}

void Workspace::add(Screen* screen)
{
    screen->resize(1280, 800);
    screen->show();
}

void Workspace::activate(Screen* screen)
{
    screen->show();
    screen->raise();
    screen->activateWindow();
}

void Workspace::remove(Screen* screen)
{
    screens_.removeOne(screen);
}

bool Workspace::CloseAllMdiChildren()
{
    // At once: they delete their work rows, and the connection may be closed next.
    for (Screen* screen : QList(screens_))
        if (screens_.contains(screen) && screen->close()) delete screen;
    return screens_.isEmpty();
}

bool CanOpenAnotherScreen()
{
    if (Workspace::instance().screens().size() < Workspace::screenLimit) return true;
    ShowMsg(QString("동시 화면은 %1개까지 가능합니다.").arg(Workspace::screenLimit));
    return false;
}

void tellThatItIsHidden(grid::Grid& list)
{
    list.table().setCurrentIndex({});
    ShowMsg("저장되었으나 조회 조건에 맞지 않아 목록에 없습니다.\r조회 조건을 확인해주십시오.");
}

Screen* openScreen(const QString& name, const std::function<Screen*()>& make)
{
    Workspace& workspace = Workspace::instance();
    for (Screen* screen : workspace.screens()) {
        if (screen->objectName() != name) continue;
        workspace.activate(screen);
        return screen;
    }
    if (!CanOpenAnotherScreen()) return nullptr;
    Screen* screen = make();
    screen->setObjectName(name);
    screen->setAttribute(Qt::WA_DeleteOnClose);
    workspace.screens_.append(screen);
    workspace.add(screen);
    return screen;
}
