#include "platform/ui/text_lines.h"

#include <QRegularExpression>
#include <QTextLayout>

QStringList ui::brokenAt(double width, const QStringList& paragraphs, const QFont& font)
{
    // Korean sets no space before a bracket.
    static const QRegularExpression beforeBracket(R"((?<=\w)(?=\())",
                                                  QRegularExpression::UseUnicodePropertiesOption);
    const QString mayBreak = QChar(0x200b);
    QStringList lines;
    for (QString paragraph : paragraphs) {
        paragraph.replace(beforeBracket, mayBreak);
        QTextLayout layout(paragraph, font);
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        layout.setTextOption(option);
        layout.beginLayout();
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
            line.setLineWidth(width);
            lines += paragraph.mid(line.textStart(), line.textLength()).remove(mayBreak).trimmed();
        }
        layout.endLayout();
    }
    return lines;
}
