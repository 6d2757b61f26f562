#pragma once
#include <QFont>
#include <QStringList>

namespace ui {

// The lines that the paragraphs take at this width: broken between words, and within those that are longer.
QStringList brokenAt(double width, const QStringList& paragraphs, const QFont& font);

} // namespace ui
