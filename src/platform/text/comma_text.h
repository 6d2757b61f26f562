#pragma once
#include <QStringList>

// Lines in one text, as the tills read the foot of a receipt: joined by commas, and in double quotes where
// they hold a blank, a control character, a comma or a double quote.
QString toCommaText(const QStringList& lines);
// A text that was cut within quotes ends there.
QStringList fromCommaText(const QString& text);
