#pragma once
#include <QByteArray>
#include <QString>

// Texts measured in bytes of the Korean code page (CP949), as forms, receipts and partner programs count
// them: Hangul takes two, Latin one.
namespace korean {

// A character that the code page lacks becomes "?".
QByteArray encoded(const QString& text);
QString decoded(const QByteArray& text);
inline int length(const QString& text)
{
    return int(encoded(text).size());
}

// The longest beginning that takes at most `bytes`.
QString left(const QString& text, int bytes);

// Line breaks after at most `bytes`, never within a character.
QString wrapped(const QString& text, int bytes);

} // namespace korean
