#pragma once
#include <ostream>
#include <QString>

// Failed comparisons show text, not character codes.
inline void PrintTo(const QString& text, std::ostream* out)
{
    *out << '"' << text.toStdString() << '"';
}
