#include "components/controls/GlowLabel.h"

TGlowLabel::TGlowLabel(const QString& text, QWidget* parent) : QLabel(text, parent)
{
    QFont bold = font();
    bold.setBold(true);
    setFont(bold);
    setMargin(1); // room for the halo
}

void TGlowLabel::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const QRect area = contentsRect().adjusted(margin(), margin(), -margin(), -margin());
    const int flags = int(alignment() & Qt::AlignHorizontal_Mask) | Qt::TextWordWrap | Qt::TextExpandTabs;
    if (glowing && isEnabled()) {
        painter.setPen(glowColour.isValid() ? glowColour : palette().color(QPalette::Base));
        for (const int x : {-1, 0, 1})
            for (const int y : {-1, 0, 1})
                painter.drawText(area.translated(x, y), flags, text());
    }
    painter.setPen(palette().color(foregroundRole()));
    painter.drawText(area, flags, text());
}
