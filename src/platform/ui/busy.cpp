#include "platform/ui/busy.h"

#include "platform/ui/clicks.h"
#include "platform/ui/desktop.h"
#include "platform/ui/look.h"
#include "platform/waiting.h"

#include <QPainter>
#include <QPointer>
#include <QTimer>

#include <QApplication>
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QPaintEvent>
#include <QWidget>
#include <QWindow>

TfmLoading::TfmLoading(QWidget* window) : QWidget(window)
{
    constexpr int size = 96;
    setObjectName("fmLoading");
    setGeometry((window->width() - size) / 2, (window->height() - size) / 2, size, size);
    age_.start();
}

void TfmLoading::advance()
{
    const int frame = int(age_.elapsed() / 100);
    if (frame == frame_) return;
    frame_ = frame;
    repaint();
}

void TfmLoading::paintEvent(QPaintEvent*)
{
    constexpr int dots = 11;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(ui::colour::line);
    painter.setBrush(QColor(255, 255, 255, 235));
    painter.drawRoundedRect(QRectF(rect()).adjusted(.5, .5, -.5, -.5), 8, 8);
    painter.translate(rect().center());
    painter.setPen(Qt::NoPen);
    for (int i = 0; i < dots; ++i) {
        QColor ink = ui::colour::accent;
        ink.setAlphaF(1 - float((frame_ + dots * 1000 - i) % dots) / dots);
        painter.setBrush(ink);
        painter.save();
        painter.rotate(360.0 * i / dots);
        painter.drawEllipse(QPointF(0, -27), 4, 4);
        painter.restore();
    }
}

namespace ui {

namespace {

constexpr int patience = 200; // ms; shorter statements show nothing

// A busy time lasts from the first statement until the program is back in its event loop.
class BusyTime : public QObject {
  public:
    BusyTime()
    {
        end_.setSingleShot(true);
        connect(&end_, &QTimer::timeout, this, &BusyTime::end);
    }
    ~BusyTime() override { waiting::setWay({}); }

    void wait(const waiting::Sleep& sleep)
    {
        if (!since_.isValid()) since_.start();
        end_.stop();
        keepsInput_ = keepsNext_;
        while (true) {
            const int left = int(patience - since_.elapsed());
            if (left <= 0) advance();
            if (sleep(left > 0 ? left : 50)) break;
        }
        end_.start(0);
    }

    void keepInput(bool keeps)
    {
        keepsNext_ = keeps;
        end_.start(0);
    }

  protected:
    bool eventFilter(QObject*, QEvent* event) override
    {
        // A held arrow would go on long after its release. But a remote desktop may tell the release of a
        // digit together with its next press, and that looks held too.
        if (keepsInput_) {
            const auto* key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event) : nullptr;
            return key && isHeld(*key, true) && (key->text().isEmpty() || !key->text().front().isPrint());
        }
        switch (event->type()) {
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
        case QEvent::Wheel:
        case QEvent::KeyPress:
        case QEvent::ShortcutOverride:
        case QEvent::Shortcut:
        case QEvent::ContextMenu:
        case QEvent::TouchBegin:
        case QEvent::Drop:
            return true;
        default:
            return false;
        }
    }

  private:
    void advance()
    {
        if (!sincePainted_.isValid()) offerPings(false);
        // What a menu or another program uncovers: the desktop's word of it waits in the event loop.
        if (!sincePainted_.isValid() || sincePainted_.hasExpired(500)) {
            for (QWindow* window : QGuiApplication::topLevelWindows()) {
                QExposeEvent uncovered(QRect({}, window->size()));
                if (window->isExposed()) QCoreApplication::sendEvent(window, &uncovered);
            }
            sincePainted_.start();
        }
        if (!picture_) {
            QWidget* window = ui::windowInUse();
            if (!window) return;
            // The pressed button comes up again before everything stands still.
            QCoreApplication::sendPostedEvents(nullptr, QEvent::UpdateRequest);
            picture_ = new TfmLoading(window);
            picture_->show();
            qApp->installEventFilter(this);
        }
        picture_->advance();
    }

    void end()
    {
        if (picture_) {
            delete picture_;
            // What was clicked meanwhile arrives only now.
            end_.start(50);
        } else {
            qApp->removeEventFilter(this);
            keepsInput_ = keepsNext_ = false;
        }
        if (sincePainted_.isValid()) offerPings(true);
        since_.invalidate();
        sincePainted_.invalidate();
    }

    QElapsedTimer since_, sincePainted_;
    QTimer end_;
    QPointer<TfmLoading> picture_;
    // What comes during the last statement, and during the next one.
    bool keepsInput_ = false, keepsNext_ = false;
};

QPointer<BusyTime> busy;

} // namespace

QObject* showBusyWhileWaiting()
{
    if (busy) return busy;
    busy = new BusyTime;
    busy->setParent(qApp);
    waiting::setWay([](const waiting::Sleep& sleep) { busy->wait(sleep); });
    return busy;
}

void keepInput(bool keeps)
{
    if (busy) busy->keepInput(keeps);
}

} // namespace ui
