/*
 * Measures and paints a button made of an indicator and wrapped text beside it. textArea() is the
 * shared basis: the size hints, heightForWidth() and paintEvent() take the text's place from it,
 * so what is measured matches what is drawn. The indicator's size comes from the style and depends
 * on whether the button is a radio button.
 */
#include "components/controls/tick_button.h"

#include "components/controls/painting.h"

#include <QStyleOptionButton>
#include <QStylePainter>

TickButton::TickButton(QWidget* parent) : QAbstractButton(parent)
{
    setCheckable(true);
    setFocusPolicy(Qt::StrongFocus);
    setAttribute(Qt::WA_Hover);
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Minimum);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
}

void TickButton::setRadio(bool on)
{
    radio = on;
    update();
}

void TickButton::setText(const QString& text)
{
    QAbstractButton::setText(text);
    // The base class has just made a shortcut from any "&x" in the text, so clearing it must come
    // second.
    setShortcut({});
}

QSize TickButton::indicatorSize() const
{
    return {style()->pixelMetric(radio ? QStyle::PM_ExclusiveIndicatorWidth : QStyle::PM_IndicatorWidth),
            style()->pixelMetric(radio ? QStyle::PM_ExclusiveIndicatorHeight : QStyle::PM_IndicatorHeight)};
}

QRect TickButton::textArea(int width) const
{
    const int left = margin + indicatorSize().width() + style()->pixelMetric(QStyle::PM_CheckBoxLabelSpacing);
    // The huge height lets wrapped text be measured without a limit; the width stays at least 1
    // for very narrow buttons.
    return {left, margin, qMax(1, width - left - margin), QWIDGETSIZE_MAX};
}

int TickButton::heightForWidth(int width) const
{
    const QRect lines = fontMetrics().boundingRect(textArea(width), Qt::TextWordWrap, text());
    // The font's height keeps room for one line when the text is empty.
    return 2 * margin + qMax(qMax(lines.height(), fontMetrics().height()), indicatorSize().height());
}

QSize TickButton::sizeHint() const
{
    // The left edge does not depend on the width, so 0 will do here. The extra pixel keeps the
    // text from wrapping at exactly its own width.
    const int width = textArea(0).left() + fontMetrics().horizontalAdvance(text()) + margin + 1;
    return {width, heightForWidth(width)};
}

QSize TickButton::minimumSizeHint() const
{
    return {qMin(sizeHint().width(), textArea(0).left() + 12 * fontMetrics().averageCharWidth()),
            heightForWidth(QWIDGETSIZE_MAX)};
}

void TickButton::paintEvent(QPaintEvent*)
{
    QStylePainter painter(this);
    QStyleOptionButton box;
    box.initFrom(this);
    box.state |= isChecked() ? QStyle::State_On : QStyle::State_Off;
    if (isDown()) box.state |= QStyle::State_Sunken;
    const QSize size = indicatorSize();
    box.rect = {{margin, (height() - size.height()) / 2}, size};
    painter.drawPrimitive(radio ? QStyle::PE_IndicatorRadioButton : QStyle::PE_IndicatorCheckBox, box);
    painter.setPen(palette().color(QPalette::WindowText));
    QRect area = textArea(width());
    area.setHeight(height() - 2 * margin);
    const int flags = Qt::AlignLeft | Qt::AlignVCenter | Qt::TextWordWrap;
    controls::drawFitted(painter, area, flags, text());
    // drawFitted() has restored the font, so this measures in the normal size.
    const QRect lines = painter.boundingRect(area, flags, text());
    controls::drawFocus(painter, *this, lines.adjusted(-margin, -margin, margin, margin));
}
