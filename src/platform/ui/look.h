#pragma once
#include <QApplication>
#include <QColor>

// The one look of the program: dense, calm, readable Korean text.
namespace ui {

// Sets style, palette and font of the application.
void applyLook(QApplication& application);

// Colours with a meaning, the same in every window.
namespace colour {
inline const QColor accent{0x2a, 0x62, 0x9b};
inline const QColor header{0xee, 0xf1, 0xf4};
inline const QColor line{0xd3, 0xd9, 0xdf};
inline const QColor stripe{0xf8, 0xfa, 0xfb};
inline const QColor subtotal{0xdd, 0xeb, 0xf7};
inline const QColor total{0xc9, 0xdd, 0xee};
inline const QColor warning{0xc0, 0x39, 0x2b};
inline const QColor muted{0x6b, 0x75, 0x80};
} // namespace colour

} // namespace ui
