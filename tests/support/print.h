#pragma once
#include <ostream>
#include <QDate>
#include <QString>

// Failed comparisons show texts and days, not their bytes.
inline void PrintTo(const QString& text, std::ostream* out)
{
    *out << '"' << text.toStdString() << '"';
}

inline void PrintTo(const QDate& day, std::ostream* out)
{
    *out << day.toString(Qt::ISODate).toStdString();
}
