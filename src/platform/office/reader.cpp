#include "platform/office/reader.h"

#include "platform/office/cells.h"
#include "platform/office/package.h"
#include "platform/office/xls.h"

#include <algorithm>
#include <optional>
#include <QFile>
#include <tuple>

namespace office {

namespace {

constexpr qint64 maxFile = 100'000'000;
constexpr int maxRow = 1'048'576, maxColumn = 16'384;

// "_x000D_" is the character of that number.
QString unescaped(QStringView text)
{
    const auto isDigit = [](QChar c) { return c.unicode() < 128 && std::isxdigit(c.unicode()); };
    QString plain;
    while (!text.isEmpty()) {
        const bool isEscape = text.size() >= 7 && text.startsWith(u"_x") && text[6] == u'_' &&
                              std::ranges::all_of(text.sliced(2, 4), isDigit);
        plain += isEscape ? QChar(text.sliced(2, 4).toUShort(nullptr, 16)) : text[0];
        text = text.sliced(isEscape ? 7 : 1);
    }
    return plain;
}

// The text between here and the end of the element, without the reading aids of Asian texts.
QString richText(PartReader& reader, const char* element)
{
    QString text;
    bool taken = false, aid = false;
    while (reader.next() && !reader.ends(element)) {
        if (reader.begins("t") || reader.ends("t")) taken = reader.isStartElement();
        if (reader.begins("rPh") || reader.ends("rPh")) aid = reader.isStartElement();
        if (reader.isCharacters() && taken && !aid) text += reader.text();
    }
    return text.contains("_x") ? unescaped(text) : text;
}

class XlsxReader {
  public:
    explicit XlsxReader(const QString& path) : package_(path) {}

    QList<Table> read()
    {
        const QString workbook = package_.workbookPart();
        const auto references = package_.references(workbook);
        for (const auto& reference : references) {
            if (reference.type == "sharedStrings") readTexts(reference.part);
            if (reference.type == "styles") readFormats(reference.part);
        }
        QList<std::tuple<QString, QString, int>> sheets; // the number of its tab counts charts too
        std::optional<int> activeTab;
        int tabs = 0;
        PartReader reader(package_, workbook);
        while (reader.next()) {
            if (reader.begins("workbookPr")) {
                const QStringView flag = reader.attribute("date1904");
                since1904_ = flag == u"1" || flag == u"true";
            } else if (reader.begins("workbookView") && !activeTab) {
                activeTab = reader.attribute("activeTab").toInt();
            } else if (reader.begins("sheet")) {
                const auto reference = references.value(reader.attribute("id").toString());
                if (reference.type == "worksheet")
                    sheets.append({reader.attribute("name").toString(), reference.part, tabs});
                ++tabs;
            }
        }
        for (const auto& [name, part, tab] : sheets) {
            tables_.begin(name, tab == activeTab.value_or(0));
            readSheet(part);
        }
        return tables_.take();
    }

  private:
    void readTexts(const QString& part)
    {
        PartReader reader(package_, part);
        while (reader.next()) {
            if (!reader.begins("si")) continue;
            tables_.count(1);
            texts_.append(richText(reader, "si"));
        }
    }

    void readFormats(const QString& part)
    {
        QHash<int, NumberFormat> custom;
        bool cells = false;
        PartReader reader(package_, part);
        while (reader.next()) {
            if (reader.begins("numFmt")) {
                custom.insert(reader.attribute("numFmtId").toInt(),
                              customFormat(reader.attribute("formatCode").toString()));
            } else if (reader.begins("cellXfs") || reader.ends("cellXfs")) {
                cells = reader.isStartElement();
            } else if (cells && reader.begins("xf")) {
                const int id = reader.attribute("numFmtId").toInt();
                formats_.append(custom.value(id, builtInFormat(id)));
            }
        }
    }

    void readSheet(const QString& part)
    {
        int row = -1, column = -1;
        PartReader reader(package_, part);
        while (reader.next()) {
            if (reader.begins("row")) {
                const QStringView number = reader.attribute("r");
                row = number.isEmpty() ? row + 1 : number.toInt() - 1;
                column = -1;
            } else if (reader.begins("c")) {
                const QStringView place = reader.attribute("r");
                column = place.isEmpty() ? column + 1 : columnOf(place);
                if (row < 0 || row >= maxRow || column < 0 || column >= maxColumn) failDamaged();
                tables_.set(row, column, readCell(reader));
            }
        }
    }

    // "BC12" is column 54.
    static int columnOf(QStringView place)
    {
        int column = 0;
        for (const QChar c : place) {
            if (c < u'A' || c > u'Z' || column > maxColumn) break;
            column = column * 26 + c.unicode() - 'A' + 1;
        }
        return column - 1;
    }

    QString readCell(PartReader& reader)
    {
        const QString type = reader.attribute("t").toString();
        const NumberFormat format = formats_.value(reader.attribute("s").toInt());
        QString value;
        bool taken = false;
        while (reader.next() && !reader.ends("c")) {
            if (reader.begins("is")) value = richText(reader, "is");
            if (reader.begins("v") || reader.ends("v")) taken = reader.isStartElement();
            if (reader.isCharacters() && taken) value += reader.text();
        }
        if (value.isEmpty()) return {};
        if (type == "s") return sharedText(texts_, value.toInt());
        if (type == "b") return value == "1" ? "TRUE" : "FALSE";
        if (!type.isEmpty() && type != "n") return value;
        bool isNumber = false;
        const double number = value.toDouble(&isNumber);
        if (!isNumber) failDamaged();
        return numberText(number, format, since1904_);
    }

    Package package_;
    TableList tables_;
    QStringList texts_;
    QList<NumberFormat> formats_;
    bool since1904_ = false;
};

} // namespace

QList<Table> readWorkbook(const QString& path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) throw Error("파일을 열 수 없습니다.");
    if (file.size() > maxFile) failTooBig();
    const QByteArray start = file.peek(8);
    if (start.startsWith("PK\x03\x04")) return XlsxReader(path).read();
    if (start == "\xd0\xcf\x11\xe0\xa1\xb1\x1a\xe1") return readXls(file.readAll());
    throw Error("엑셀 파일이 아닙니다.");
}

Table readActiveSheet(const QString& path)
{
    const QList<Table> tables = readWorkbook(path);
    const auto active = std::ranges::find_if(tables, &Table::isActive);
    return active == tables.end() ? tables.value(0) : *active;
}

} // namespace office
