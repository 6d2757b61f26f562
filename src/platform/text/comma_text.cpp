#include "platform/text/comma_text.h"

#include <algorithm>

static bool isBlank(QChar character)
{
    return character <= u' ';
}

QString toCommaText(const QStringList& lines)
{
    if (lines.size() == 1 && lines.first().isEmpty()) return "\"\"";
    QStringList parts;
    for (QString line : lines) {
        const bool isQuoted = std::ranges::any_of(line, isBlank) || line.contains(',') || line.contains('"');
        parts += isQuoted ? '"' + line.replace('"', "\"\"") + '"' : line;
    }
    return parts.join(',');
}

QStringList fromCommaText(const QString& text)
{
    if (text.isEmpty()) return {};
    QStringList lines{QString()};
    bool isInQuotes = false;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == '"' && isInQuotes && text.mid(i + 1, 1) == '"')
            lines.last() += text[i++];
        else if (text[i] == '"')
            isInQuotes = !isInQuotes;
        else if (!isInQuotes && text[i] == ',')
            lines += QString();
        else if (isInQuotes || !isBlank(text[i]) || !lines.last().isEmpty())
            lines.last() += text[i];
    }
    return lines;
}
