#pragma once
#include <QPainter>
#include <QWidget>

// What the controls of this folder draw alike.
namespace controls {

// Sets what a control shows.
template<class T>
void change(QWidget* control, T& field, const T& value)
{
    field = value;
    control->update();
}

// Draws text in smaller letters where it would not fit into the area. False when even then its end is left
// out.
bool drawFitted(QPainter& painter, const QRect& area, int flags, QString text);

// Marks the control that has the keyboard.
void drawFocus(QPainter& painter, const QWidget& control, const QRect& area);

enum class Shape { Box, Circle, List };

// Colours 1 to 10 differ by hue, 11 to 20 and 21 to 30 are the same ones, stronger; any other number is the
// plain ground.
QColor tableColour(int number, const QPalette& palette);

// Fills the control with a table of a floor plan. Returns the place for texts.
QRect drawTable(QPainter& painter, const QWidget& control, Shape shape, int colour, bool pressed = false);

// A floor icon with its name below: 1 stairs, 2 toilet, 3 counter.
void drawFloorIcon(QPainter& painter, const QRect& area, int icon, const QString& name);

} // namespace controls
