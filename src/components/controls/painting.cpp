/*
 * Draws what several controls have in common: text that fits its area, the focus frame, and the
 * tables and icons of a floor plan. drawTable() paints over the control's whole rectangle and
 * returns an inner area, which a caller can pass on for the texts. Table colours are mixed with
 * the palette's base colour, so they follow the palette. Changes to the painter stay between
 * save() and restore(), so the caller gets it back with its own pen, font and transform.
 */
#include "components/controls/painting.h"
#include <QPainterPath>

namespace controls {

// First shrinks the font in half points down to about 6, then cuts the end of the text: "abcd"
// becomes "abc…", then "ab…", and at the least "…" alone. A font sized in pixels reports -1
// points, so it goes straight to the cutting.
bool drawFitted(QPainter& painter, const QRect& area, int flags, QString text)
{
    constexpr qreal smallest = 6;
    QFont font = painter.font();
    const auto fits = [&] {
        painter.setFont(font);
        const QSize needed = painter.boundingRect(area, flags, text).size();
        return needed.width() <= area.width() && needed.height() <= area.height();
    };
    painter.save();
    while (!fits() && font.pointSizeF() > smallest)
        font.setPointSizeF(font.pointSizeF() - 0.5);
    // Taken before any cutting, so the result stays false even though the shortened text fits.
    const bool whole = fits();
    while (!fits() && text.size() > 1)
        text = text.chopped(text.endsWith(u'…') ? 2 : 1) + u'…';
    painter.drawText(area, flags, text);
    painter.restore();
    return whole;
}

void drawFocus(QPainter& painter, const QWidget& control, const QRect& area)
{
    if (!control.hasFocus()) return;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(control.palette().highlight(), 2));
    painter.setBrush(Qt::NoBrush);
    // One pixel inwards, so that the pen of width 2 stays inside the area.
    painter.drawRoundedRect(QRectF(area).adjusted(1, 1, -1, -1), 2, 2);
    painter.restore();
}

QColor tableColour(int number, const QPalette& palette)
{
    constexpr int hues[] = {210, 175, 130, 75, 48, 28, 2, 330, 280, 240};
    const QColor ground = palette.color(QPalette::Base);
    if (number < 1 || number > 30) return ground;
    const QColor hue = QColor::fromHsl(hues[(number - 1) % 10], 140, 120);
    // The integer division gives three strengths: 0.25, 0.4 and 0.55. Number 12 takes the second
    // hue, 175, and goes 40 percent of the way from the ground towards it.
    const qreal strength = 0.25 + 0.15 * ((number - 1) / 10);
    const auto mixed = [&](int from, int to) { return qRound(from + (to - from) * strength); };
    return {mixed(ground.red(), hue.red()), mixed(ground.green(), hue.green()),
            mixed(ground.blue(), hue.blue())};
}

namespace {

// In a square of 24 units.
QPainterPath floorIcon(int icon)
{
    QPainterPath path;
    if (icon == 1) {
        path.addPolygon(QPolygonF(QList<QPointF>{
            {2, 22}, {2, 17}, {7, 17}, {7, 12}, {12, 12}, {12, 7}, {17, 7}, {17, 2}, {22, 2}, {22, 22}}));
    } else if (icon == 2) {
        path.addEllipse(QPointF(7, 4), 2.4, 2.4);
        path.addRoundedRect(QRectF(4, 7.5, 6, 7.5), 1.5, 1.5);
        path.addRect(QRectF(5, 15.5, 4, 6.5));
        path.addEllipse(QPointF(17, 4), 2.4, 2.4);
        path.addPolygon(QPolygonF(QList<QPointF>{{15.5, 7.5}, {18.5, 7.5}, {21.5, 16}, {12.5, 16}}));
        path.addRect(QRectF(15, 16.5, 4, 5.5));
    } else if (icon == 3) {
        path.addRect(QRectF(11, 2, 9, 4.5));
        path.addRect(QRectF(14.5, 6.5, 2, 2));
        path.addPolygon(QPolygonF(QList<QPointF>{{5, 8.5}, {19, 8.5}, {21.5, 14}, {2.5, 14}}));
        path.addRect(QRectF(2.5, 15.5, 19, 6.5));
    }
    return path;
}

} // namespace

QRect drawTable(QPainter& painter, const QWidget& control, Shape shape, int colour, bool pressed)
{
    // darker(100) leaves a colour as it is; being pressed outweighs the hover shade.
    const int shade = pressed ? 118 : control.underMouse() && control.isEnabled() ? 104 : 100;
    const QColor ground = tableColour(colour, control.palette()).darker(shade);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(ground.darker(140));
    painter.setBrush(ground);
    const QRect area = control.rect();
    const QRectF edge = QRectF(area).adjusted(0.5, 0.5, -0.5, -0.5);
    const int corner = shape == Shape::Box ? 4 : 1;
    if (shape == Shape::Circle)
        painter.drawEllipse(edge);
    else
        painter.drawRoundedRect(edge, corner, corner);
    painter.restore();
    if (shape != Shape::Circle) return area.adjusted(6, 4, -6, -4);
    // The largest rectangle in an ellipse.
    const int side = area.width() * 3 / 20, top = area.height() * 3 / 20;
    // Taking 15 percent off each side leaves 70, just under the 1/√2 of an inscribed rectangle.
    return area.adjusted(side, top, -side, -top);
}

void drawFloorIcon(QPainter& painter, const QRect& area, int icon, const QString& name)
{
    const QPainterPath path = floorIcon(icon);
    // An icon number without a path gets no height, so the name has the whole area.
    const int height = path.isEmpty() ? 0 : area.height() * 2 / 5;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(area.center().x() - height / 2, area.top());
    painter.scale(height / 24.0, height / 24.0);
    painter.fillPath(path, painter.pen().color());
    painter.restore();
    drawFitted(painter, area.adjusted(0, height, 0, 0), Qt::AlignCenter | Qt::TextWordWrap, name);
}

} // namespace controls
