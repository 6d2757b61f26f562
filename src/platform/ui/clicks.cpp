#include "platform/ui/clicks.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>

namespace {

class Clicks : public QObject {
  public:
    explicit Clicks(QObject* application) : QObject(application)
    {
        application->installEventFilter(this);
        connect(qApp, &QApplication::focusChanged, this, [this](QWidget* from, const QWidget* to) {
            focusBefore_ = from;
            if (spent && to && to != spent && to->window() == spent->window()) spent = nullptr;
        });
    }
    bool isRowGone = false;
    QPointer<QWidget> spent; // a button, until the keyboard leaves it

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        switch (event->type()) {
        case QEvent::MouseButtonPress:
            if (!static_cast<QMouseEvent*>(event)->flags().testFlag(Qt::MouseEventCreatedDoubleClick))
                isRowGone = isDialogGone_ = isDropping_ = false;
            focusBefore_ = nullptr;
            return false;
        case QEvent::KeyPress: {
            const int key = static_cast<QKeyEvent*>(event)->key();
            return spent && watched == spent && (key == Qt::Key_Return || key == Qt::Key_Enter);
        }
        case QEvent::Hide:
            if (const auto* window = qobject_cast<QWidget*>(watched);
                window && (window->isModal() || (window->windowType() == Qt::Popup &&
                                                 window->geometry().contains(QCursor::pos()))))
                isDialogGone_ = true;
            return false;
        case QEvent::MouseButtonDblClick: {
            isDropping_ = isDialogGone_;
            const auto* button = qobject_cast<QAbstractButton*>(watched);
            if (isDropping_ || !isRowGone || !button || button->isCheckable()) return isDropping_;
            if (button->hasFocus() && focusBefore_) focusBefore_->setFocus(); // nor does Enter act there
            return true;
        }
        case QEvent::MouseButtonRelease:
            return std::exchange(isDropping_, false);
        default:
            return false;
        }
    }

  private:
    bool isDialogGone_ = false, isDropping_ = false;
    QPointer<QWidget> focusBefore_; // this click
};

QPointer<Clicks> clicks;

} // namespace

void ui::watchClicks()
{
    if (!clicks) clicks = new Clicks(qApp);
}

void ui::rowIsGone(QWidget* button)
{
    if (!clicks) return;
    clicks->isRowGone = true;
    if (button) clicks->spent = button;
}
