#include "boards/rtf.h"

#include "support/file_server.h"
#include "support/libreoffice.h"
#include "support/print.h"

#include <gtest/gtest.h>
#include <QTextBlock>
#include <QTextDocument>

// The text, with the format behind each part that has one: "긴급[b]".
static QString partsOf(const QString& text)
{
    QTextDocument document;
    rtf::read(text, document);
    QStringList lines;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        QString& line = lines.emplaceBack();
        for (auto part = block.begin(); !part.atEnd(); ++part) {
            const QTextCharFormat format = part.fragment().charFormat();
            QString marks = QString(format.fontWeight() > QFont::Medium ? "b" : "") +
                            (format.fontItalic() ? "i" : "") + (format.fontUnderline() ? "u" : "");
            if (format.fontPointSize() > 15) marks += QString::number(format.fontPointSize());
            if (format.foreground().color() != Qt::black) marks += format.foreground().color().name();
            line += part.fragment().text() + (marks.isEmpty() ? "" : '[' + marks + ']');
        }
    }
    return lines.join('\n');
}

TEST(Rtf, KeepsWordsAndFormatsAlsoThroughAnotherProgram)
{
    QTextDocument document;
    document.setHtml("<p style='white-space: pre-wrap'><b>긴급</b> {a\\b}  é😀 <i>x</i><u>y</u></p>"
                     "<p><span style='font-size: 20pt; color: #ff8020'>빨강</span></p>");
    const QString ours = rtf::write(document), parts = "긴급[b] {a\\b}  é😀 x[i]y[u]\n빨강[20#ff8020]";
    EXPECT_EQ(partsOf(ours), parts);

    const QTemporaryDir folder;
    test::writeFile(folder.filePath("a.doc"), ours.toUtf8()); // they go by its content
    const QString theirs = test::convert(folder.filePath("a.doc"), "rtf");
    EXPECT_NE(test::readFile(theirs), ours.toUtf8());
    EXPECT_EQ(partsOf(test::readFile(theirs)), parts);
}

TEST(Rtf, TakesTheWordsOfWhateverItIsGiven)
{
    const std::pair<const char*, const char*> cases[]{
        {R"({\rtf1\ansi\ansicpg949{\fonttbl{\f0\fcharset129 \'b1\'bc\'b8\'b2;}}\b\'b0\'f8\'c1\'f6\b0  \'8cc\par\par})",
         "공지[b] 똠\n"},
        {R"({\rtf1\ansicpg949{\fonttbl{\f0\fcharset1 A;}}\f0\'b0\'f8})", "공"},
        {R"({\rtf1\ansicpg1252{\fonttbl{\f0\fcharset0 A;}{\f1\fcharset129 B;}}\f0 caf\'e9 \f1\'b0\'f8})",
         "café 공"},
        {R"({\rtf1\ansicpg949{\fonttbl{\f0\fcharset0 A;}{\f1\fcharset2 B;}}10\'b0C \'93\'80\'94\f1\'b7})",
         "10°C “€”•"},
        {R"({\rtf1\ansicpg1252\deff1{\fonttbl{\f0\fcharset0 A;}{\f1\fcharset129 B;}}\'b0\'f8\f0\'e9\plain\'b0\'f8})",
         "공é공"},
        {R"({\rtf1{\pict\bin2 }}ff}\trowd a\cell b\cell\row{\field{\*\fldinst HYPERLINK x}{\fldrslt link}}})",
         "a\tb\t\nlink"},
        {R"({\rtf1\ansicpg1252{\fonttbl{\f0\fcharset0 A;}}\f0\loch\'e9\dbch\'b0\'f8\loch\'e9})", "é공é"},
        {R"({\rtf1\uc2\u44277 ??{\uc0\u51648 !}\u44277 ??})", "공지!공"},
        {R"({\rtf1 cut}}} \cf9 short\)", "cut short"},
        {R"({\rtf1{\colortbl;\red255\green0\blue0;}\cf1 red\cf0  black})", "red[#ff0000] black"},
        {"{\\rtf1 a\\\nb}", "a\nb"},
        {R"({\rtf1\ul a\ulnone b\i c\i0 d\uldb e\ul0 f\b g\plain h})", "a[u]bc[i]de[u]fg[b]h"},
        {R"({\rtf1\dbch\ab\u44277 ?\loch a})", "공[b]a"},
        {R"({\rtf1{\colortbl;\red1\green2\blue3;}{\stylesheet s;}{\info t}{\*\x u}\cf1 a})", "a[#010203]"},
        {R"({\rtf1 a\~b\_c\-d\emdash e\{f\}})", "a b-cd—e{f}"},
        {"plain {text}", "plain {text}"}};
    for (const auto& [text, parts] : cases)
        EXPECT_EQ(partsOf(text), parts) << text;
}
