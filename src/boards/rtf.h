#pragma once
#include <QString>

class QTextDocument;

// Formatted text as notices store it: size, bold, italic, underline and colour.
namespace rtf {

QString write(const QTextDocument& document);
// Replaces the content. Of everything else in a document only the words are taken; what is no RTF is plain
// text.
void read(const QString& text, QTextDocument& document);

} // namespace rtf
