#include "boards/rtf.h"

#include "platform/text/korean.h"

#include <optional>
#include <QHash>
#include <QSet>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>

namespace rtf {

namespace {

QString escaped(const QString& text)
{
    QString result;
    for (const QChar c : text) {
        if (c == '\\' || c == '{' || c == '}')
            (result += '\\') += c;
        else if (c == '\t')
            result += "\\tab ";
        else if (c == QChar::LineSeparator)
            result += "\\line ";
        else if (c.unicode() < 128)
            result += c;
        else
            result += QString("\\u%1?").arg(qint16(c.unicode()));
    }
    return result;
}

bool isLetter(QChar c)
{
    return c.unicode() < 128 && c.isLetter();
}

// Code page 1252: Latin-1 with punctuation in the place of its second row of control characters.
QString fromWestern(const QByteArray& bytes)
{
    constexpr QStringView row = u"€?‚ƒ„…†‡ˆ‰Š‹Œ?Ž??‘’“”•–—˜™š›œ?žŸ";
    QString text = QString::fromLatin1(bytes);
    for (QChar& c : text)
        if (c.unicode() >= 0x80 && c.unicode() < 0xa0) c = row[c.unicode() - 0x80];
    return text;
}

// What else the fonts of symbols have up there serves as the mark of a list.
QString fromSymbols(const QByteArray& bytes)
{
    static const QHash<int, char16_t> signs{{0xa3, u'≤'}, {0xac, u'←'}, {0xae, u'→'},
                                            {0xb0, u'°'}, {0xb1, u'±'}, {0xb3, u'≥'},
                                            {0xb4, u'×'}, {0xb8, u'÷'}, {0xb9, u'≠'}};
    QString text = QString::fromLatin1(bytes);
    for (QChar& c : text)
        if (c.unicode() >= 0x80) c = QChar(signs.value(c.unicode(), u'•'));
    return text;
}

class Reader {
  public:
    Reader(const QString& text, QTextDocument& document) : text_(text), cursor_(&document) {}

    void read()
    {
        cursor_.beginEditBlock(); // else every insertion lays its paragraph out
        while (at_ < text_.size()) {
            const QChar c = text_[at_++];
            if (c == '\\') {
                readControl();
            } else if (c == '{' || c == '}') {
                flushBytes();
                toSkip_ = 0;
                if (c == '{')
                    outer_ += group_;
                else if (!outer_.isEmpty())
                    group_ = outer_.takeLast();
            } else if (c != '\r' && c != '\n' && !c.isNull()) {
                take(c);
            }
        }
        flushBytes();
        flushRun();
        cursor_.endEditBlock();
    }

  private:
    enum Charset { Western = 0, Symbols = 2, Korean = 129 };
    enum Content { Words, Fonts, Colours, Skipped };
    // What lasts until the closing brace.
    struct Group {
        Content content = Words;
        QTextCharFormat format;
        QTextCharFormat wideFormat; // in what Korean letters differ from it
        bool isWide = false;
        std::optional<int> font; // else the usual one
        int substitutes = 1;     // characters behind a Unicode one, for readers that lack it
    };

    void readControl()
    {
        const qsizetype start = at_;
        while (at_ < text_.size() && isLetter(text_[at_]))
            ++at_;
        if (at_ == start) return at_ < text_.size() ? symbol(text_[at_++]) : void();
        const qsizetype digits = at_;
        if (at_ < text_.size() && text_[at_] == '-') ++at_;
        while (at_ < text_.size() && text_[at_].isDigit())
            ++at_;
        const int number = at_ > digits ? text_.mid(digits, at_ - digits).toInt() : 1;
        if (at_ < text_.size() && text_[at_] == ' ') ++at_;
        flushBytes();
        word(text_.mid(start, digits - start), number);
    }

    void symbol(QChar c)
    {
        if (c == '\'') {
            takeByte(char(text_.mid(at_, 2).toInt(nullptr, 16)));
            at_ += 2;
        } else if (c == '*') {
            group_.content = Skipped;
        } else if (c == '\r' || c == '\n') {
            take('\n');
        } else if (c != '-') {
            take(c == '~' ? ' ' : c == '_' ? '-' : c);
        }
    }

    void word(QString name, int number)
    {
        static const QHash<QString, QString> characters{
            {"par", "\n"},    {"row", "\n"},   {"sect", "\n"},     {"page", "\n"},     {"line", "\u2028"},
            {"tab", "\t"},    {"cell", "\t"},  {"nestcell", "\t"}, {"emdash", "—"},    {"endash", "–"},
            {"bullet", "•"},  {"lquote", "‘"}, {"rquote", "’"},    {"ldblquote", "“"}, {"rdblquote", "”"},
            {"emspace", " "}, {"enspace", " "}};
        static const QHash<QString, Content> destinations{
            {"fonttbl", Fonts}, {"colortbl", Colours}, {"stylesheet", Skipped}, {"info", Skipped},
            {"pict", Skipped},  {"fldinst", Skipped},  {"footnote", Words},     {"shptxt", Words}};
        static const QSet<QString> underlines{"ul", "uld", "uldash", "uldb", "ulth", "ulw", "ulwave"};
        const bool isForWide = group_.isWide && (name == "ab" || name == "ai" || name == "afs");
        if (isForWide) name.remove(0, 1);
        QTextCharFormat& format = isForWide ? group_.wideFormat : group_.format;
        if (characters.contains(name)) return put(characters[name]);
        if (destinations.contains(name))
            group_.content = destinations[name];
        else if (name == "u")
            put(QChar(char16_t(number))), toSkip_ = group_.substitutes;
        else if (name == "uc")
            group_.substitutes = number;
        else if (name == "bin")
            at_ += std::max(number, 0);
        else if (name == "ansicpg")
            codePage_ = number == 1252 ? Western : Korean;
        else if (name == "deff")
            usualFont_ = number;
        else if (name == "f")
            group_.font = number;
        else if (name == "fcharset" && (number == Western || number == Symbols || number == Korean))
            charsets_[font()] = Charset(number);
        else if (name == "red")
            colour_ = QColor(number & 255, 0, 0);
        else if (name == "green")
            colour_.setGreen(number & 255);
        else if (name == "blue")
            colour_.setBlue(number & 255);
        else if (name == "dbch" || name == "loch" || name == "hich" || name == "rtlch" || name == "ltrch")
            group_.isWide = name == "dbch";
        else if (name == "plain")
            format = group_.wideFormat = {}, group_.font.reset();
        else if (name == "b")
            format.setFontWeight(number ? QFont::Bold : QFont::Normal);
        else if (name == "i")
            format.setFontItalic(number);
        else if (name == "ulnone" || underlines.contains(name))
            format.setFontUnderline(name != "ulnone" && number);
        else if (name == "fs" && number > 0)
            format.setFontPointSize(std::min(number, 3276) / 2.0);
        else if (name == "cf" && colours_.value(number).isValid())
            format.setForeground(colours_[number]);
        else if (name == "cf")
            format.clearForeground();
    }

    void take(QChar c)
    {
        // The second byte of a Korean character may be written as a letter.
        if (c.unicode() < 128 && !bytes_.isEmpty()) return takeByte(c.toLatin1());
        flushBytes();
        if (toSkip_ > 0)
            --toSkip_;
        else if (group_.content == Colours && c == ';')
            colours_ += std::exchange(colour_, {});
        else
            put(c);
    }

    void takeByte(char byte)
    {
        if (toSkip_ > 0)
            --toSkip_;
        else if (group_.content == Words)
            bytes_ += byte;
    }

    void flushBytes()
    {
        if (bytes_.isEmpty()) return;
        const QByteArray bytes = std::exchange(bytes_, {});
        const Charset charset = group_.isWide ? Korean : charsets_.value(font(), codePage_);
        put(charset == Korean    ? korean::decoded(bytes)
            : charset == Symbols ? fromSymbols(bytes)
                                 : fromWestern(bytes));
    }

    int font() const { return group_.font.value_or(usualFont_); }

    // The end of the last paragraph begins no further one.
    void put(const QString& text)
    {
        if (group_.content != Words) return;
        if (std::exchange(hasParagraphEnded_, text == "\n")) {
            flushRun();
            cursor_.insertBlock();
        }
        if (hasParagraphEnded_) return;
        QTextCharFormat format = group_.format;
        if (group_.isWide) format.merge(group_.wideFormat);
        if (format != runFormat_) flushRun();
        runFormat_ = format;
        run_ += text;
    }

    void flushRun()
    {
        if (!run_.isEmpty()) cursor_.insertText(std::exchange(run_, {}), runFormat_);
    }

    const QString& text_;
    QTextCursor cursor_;
    qsizetype at_ = 0;
    Group group_;
    QList<Group> outer_;
    QByteArray bytes_; // of the code page, not yet decoded
    QString run_;      // of one format, not yet in the document
    QTextCharFormat runFormat_;
    QHash<int, Charset> charsets_; // by font
    Charset codePage_ = Korean;
    int usualFont_ = 0;
    QList<QColor> colours_;
    QColor colour_;
    int toSkip_ = 0;
    bool hasParagraphEnded_ = false;
};

} // namespace

QString write(const QTextDocument& document)
{
    QList<QColor> colours;
    QString body;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        for (auto part = block.begin(); !part.atEnd(); ++part) {
            const QTextCharFormat format = part.fragment().charFormat();
            const qreal points =
                format.fontPointSize() > 0 ? format.fontPointSize() : document.defaultFont().pointSizeF();
            body += QString("{\\fs%1").arg(points > 0 ? qRound(points * 2) : 18);
            if (format.fontWeight() > QFont::Medium) body += "\\b";
            if (format.fontItalic()) body += "\\i";
            if (format.fontUnderline()) body += "\\ul";
            if (format.foreground().style() != Qt::NoBrush) {
                const QColor colour = format.foreground().color();
                if (!colours.contains(colour)) colours += colour;
                body += QString("\\cf%1").arg(colours.indexOf(colour) + 1);
            }
            body += ' ' + escaped(part.fragment().text()) + '}';
        }
        body += "\\par\r\n";
    }
    QString table;
    for (const QColor& colour : colours)
        table +=
            QString("\\red%1\\green%2\\blue%3;").arg(colour.red()).arg(colour.green()).arg(colour.blue());
    // Without \stshfdbch, word processors widen every run of blanks.
    return R"({\rtf1\ansi\ansicpg949\deff0\stshfdbch0{\fonttbl{\f0\fnil\fcharset129 Gulim;}}{\colortbl;)" +
           table + "}\\uc1\r\n" + body + '}';
}

void read(const QString& text, QTextDocument& document)
{
    if (!text.startsWith("{\\rtf")) return document.setPlainText(text);
    document.clear();
    Reader(text, document).read();
    document.clearUndoRedoStacks();
}

} // namespace rtf
