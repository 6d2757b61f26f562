#include "components/post_it.h"

#include "platform/ui/icons.h"
#include <QEasingCurve>
#include <QGridLayout>
#include <QGuiApplication>
#include <QLabel>
#include <QLayout>
#include <QLinearGradient>
#include <QMouseEvent>
#include <QPainter>
#include <QPaintEvent>
#include <QPropertyAnimation>
#include <QScreen>
#include <QStyle>
#include <QTimer>
#include <QWidget>

namespace {

class TJovMsgForm : public QWidget {
  public:
    TJovMsgForm(const QString& heading, const QString& text, TJovMsgKind kind)
        : QWidget(nullptr, Qt::Tool | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint |
                               Qt::WindowDoesNotAcceptFocus),
          tint_(kind == mkError     ? QColor(240, 128, 128)
                : kind == mkWarning ? QColor(224, 240, 128)
                                    : QColor(128, 224, 240))
    {
        setObjectName("TJovMsgForm");
        setAttribute(Qt::WA_ShowWithoutActivating);
        setAttribute(Qt::WA_DeleteOnClose);
        auto* icon = new QLabel(this);
        icon->setPixmap(ui::icon(kind == mkInfo ? "information" : "warning",
                                 kind == mkError ? ui::colour::warning : ui::colour::accent)
                            .pixmap(28));
        auto* title = new QLabel(heading, this);
        title->setObjectName("lblIcon");
        auto* message = new QLabel(QString(text).replace('\r', '\n'), this);
        message->setObjectName("lblMsg");
        message->setTextFormat(Qt::PlainText);
        message->setWordWrap(true);
        message->setAlignment(Qt::AlignTop);
        auto* layout = new QGridLayout(this);
        layout->setSizeConstraint(QLayout::SetFixedSize);
        layout->addWidget(icon, 0, 0);
        layout->addWidget(title, 0, 1);
        layout->addWidget(message, 1, 0, 1, 2);
        layout->setColumnStretch(1, 1);
        layout->setRowStretch(1, 1);
        message->setFixedWidth(168);
        message->setMinimumHeight(99);
    }

    void slideIn(TJovShowPosition position, int seconds)
    {
        adjustSize();
        const QRect area = QGuiApplication::primaryScreen()->availableGeometry();
        const int right = area.right() + 1 - width(), bottom = area.bottom() + 1 - height(),
                  middle = area.top() + (area.height() - height()) / 2;
        QPoint in;
        switch (position) {
        case spLeft:
            in = {area.left(), middle};
            out_ = in - QPoint(width(), 0);
            break;
        case spRight:
            in = {right, middle};
            out_ = in + QPoint(width(), 0);
            break;
        case spRightTop:
            in = {right, area.top()};
            out_ = in - QPoint(0, height());
            break;
        case spRightBottom:
            in = {right, bottom};
            out_ = in + QPoint(0, height());
            break;
        }
        move(out_);
        show();
        slideTo(in);
        connect(&slide_, &QPropertyAnimation::finished, this, [this, seconds] {
            if (isLeaving_) {
                close();
            } else {
                QTimer::singleShot(seconds * 1000, this, [this] { leave(); });
            }
        });
    }

  protected:
    void mousePressEvent(QMouseEvent*) override { leave(); }
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        QLinearGradient ground(0, 0, width(), 0);
        ground.setColorAt(0, Qt::white);
        ground.setColorAt(1, tint_);
        painter.setPen(QColor(119, 119, 119));
        painter.setBrush(ground);
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
    }

  private:
    void slideTo(QPoint place)
    {
        slide_.stop();
        slide_.setDuration(500);
        slide_.setStartValue(pos());
        slide_.setEndValue(place);
        slide_.setEasingCurve(QEasingCurve::InQuad);
        slide_.start();
    }
    void leave()
    {
        if (isLeaving_) return;
        isLeaving_ = true;
        slideTo(out_);
    }

    QColor tint_;
    QPoint out_;
    QPropertyAnimation slide_{this, "pos"};
    bool isLeaving_ = false;
};

} // namespace

void TJovMessagePostIt::PostItShow(const QString& text, TJovMsgKind kind, TJovShowPosition position,
                                   int seconds) const
{
    const QString& heading = kind == mkError     ? MsgTextError
                             : kind == mkWarning ? MsgTextWarning
                                                 : MsgTextInfo;
    auto* note = new TJovMsgForm(heading, text, kind);
    shown_ = note;
    note->slideIn(position, seconds);
}
