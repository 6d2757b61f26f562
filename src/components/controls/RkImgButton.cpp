#include "components/controls/RkImgButton.h"

#include "platform/text/korean.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QSpinBox>
#include <QStyleOptionButton>
#include <QStylePainter>

void typeKey(QWidget* edit, Qt::Key key)
{
    auto* text = qobject_cast<QLineEdit*>(edit);
    auto* number = qobject_cast<QSpinBox*>(edit);
    if ((!text && !number) || !edit->isEnabled() || edit->property("readOnly").toBool()) return;
    if (key == Qt::Key_Clear) {
        if (text)
            text->clear();
        else
            number->setValue(0);
    } else if (key == Qt::Key_Backspace && number) {
        number->setValue(number->value() / 10); // never leaves the field empty
    } else {
        const bool digit = key >= Qt::Key_0 && key <= Qt::Key_9;
        const QString typed = digit ? QString(QChar(char16_t(key))) : QString();
        QCoreApplication::postEvent(edit, new QKeyEvent(QEvent::KeyPress, key, Qt::NoModifier, typed));
    }
}

TRkImgButton::TRkImgButton(QWidget* parent) : QAbstractButton(parent)
{
    setCheckable(true);
    setFocusPolicy(Qt::TabFocus);
    setAttribute(Qt::WA_Hover);
    resize(sizeHint());
}

void TRkImgButton::SetTxt(const QString& text)
{
    if (text == caption) return;
    caption = korean::wrapped(text, TextWidth);
    update();
}

void TRkImgButton::paintEvent(QPaintEvent*)
{
    QStylePainter painter(this);
    const QPixmap& picture = ButtonUpState() ? imageUp : imageDown;
    QStyleOptionButton face;
    face.initFrom(this);
    face.state |= ButtonUpState() ? QStyle::State_Raised : QStyle::State_Sunken;
    if (isChecked())
        face.palette.setBrush(QPalette::Button, palette().brush(QPalette::Inactive, QPalette::Highlight));
    if (picture.isNull()) {
        painter.drawPrimitive(QStyle::PE_PanelButtonCommand, face);
    } else {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(rect(), picture);
    }

    QRect free = rect().adjusted(4, 3, -4, -3);
    const auto foot = [&](const QString& text, const QFont& font, const QColor& colour) {
        if (text.trimmed().isEmpty()) return;
        painter.setFont(font);
        painter.setPen(colour);
        const int height = painter.fontMetrics().height();
        controls::drawFitted(painter, {free.left(), free.bottom() + 1 - height, free.width(), height},
                             Qt::AlignCenter, text);
        free.setBottom(free.bottom() - height);
    };
    QFont bold = QApplication::font();
    bold.setBold(true);
    bold.setPointSizeF(10);
    // On a low key both share a line, and leave the rest to the caption.
    const bool isLow = free.height() < 4 * fontMetrics().height();
    foot(isLow ? (second + "  " + amount).trimmed() : amount, font(), palette().color(QPalette::WindowText));
    if (!isLow) foot(second, bold, palette().color(isEnabled() ? QPalette::Link : QPalette::ButtonText));
    bold.setPointSizeF(qMax(6.0, bold.pointSizeF() - caption.count(u'\n')));
    painter.setFont(bold);
    painter.setPen(palette().color(QPalette::ButtonText));
    const bool whole = controls::drawFitted(painter, free, Qt::AlignCenter | Qt::TextWordWrap, caption);
    setToolTip(whole ? QString() : Qt::convertFromPlainText(QString(caption).remove(u'\n')));
    controls::drawFocus(painter, *this, rect());
}
