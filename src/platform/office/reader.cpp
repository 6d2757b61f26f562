#include "platform/office/reader.h"

#include "platform/office/package.h"
#include "platform/office/xls.h"

#include <cmath>

namespace office {

namespace {

constexpr int maxRow = 1'048'576, maxColumn = 16'384;
constexpr qsizetype maxCells = 5'000'000; // gaps and shared texts included

// How the numbers with one format are shown, as far as it changes what they say.
struct NumberFormat {
    bool isTime = false;
    int digits = 0; // "00000" shows 12 as 00012
};

NumberFormat customFormat(const QString& code)
{
    static const QRegularExpression silent("\"[^\"]*\"|[\\\\_*].|\\[(?!(h+|m+|s+)\\])[^\\]]*\\]",
                                           QRegularExpression::CaseInsensitiveOption),
        time("[ymdhs]", QRegularExpression::CaseInsensitiveOption), zeros("^0+$");
    const QString plain = QString(code).remove(silent);
    return {plain.contains(time), plain.contains(zeros) ? int(std::min<qsizetype>(plain.size(), 30)) : 0};
}

// Formats that the files only name by number; 27 and up are the Korean ones.
bool isBuiltInTime(int id)
{
    return (id >= 14 && id <= 22) || (id >= 27 && id <= 36) || (id >= 45 && id <= 47) ||
           (id >= 50 && id <= 58);
}

QString timeText(double serial, bool since1904)
{
    if (since1904) serial += 1462;
    if (serial < 0 || serial >= 2'958'466) return {}; // the year 10000
    const qint64 seconds = std::llround(serial * 86400);
    const QTime time = QTime(0, 0).addSecs(int(seconds % 86400));
    const qint64 days = seconds / 86400;
    if (days == 0) return time.toString("HH:mm:ss");
    // Excel knows a 29 February 1900.
    const QString day = QDate(1899, 12, days < 60 ? 31 : 30).addDays(days).toString(Qt::ISODate);
    return time == QTime(0, 0) ? day : day + time.toString(" HH:mm:ss");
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
    if (!text.contains("_x")) return text;
    static const QRegularExpression escape("_x([0-9A-Fa-f]{4})_");
    for (auto match = escape.match(text); match.hasMatch();
         match = escape.match(text, match.capturedStart() + 1))
        text.replace(match.capturedStart(), match.capturedLength(),
                     QChar(match.captured(1).toUShort(nullptr, 16)));
    return text;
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
        QList<std::pair<QString, QString>> sheets;
        PartReader reader(package_, workbook);
        while (reader.next()) {
            if (reader.begins("workbookPr")) {
                const QStringView flag = reader.attribute("date1904");
                since1904_ = flag == u"1" || flag == u"true";
            } else if (reader.begins("sheet")) {
                const auto reference = references.value(reader.attribute("id").toString());
                if (reference.type == "worksheet")
                    sheets.append({reader.attribute("name").toString(), reference.part});
            }
        }
        QList<Table> tables;
        for (const auto& [name, part] : sheets)
            tables.append({name, readRows(part)});
        return tables;
    }

  private:
    void count(qsizetype cells)
    {
        cells_ += cells;
        if (cells_ > maxCells) failTooBig();
    }

    void readTexts(const QString& part)
    {
        PartReader reader(package_, part);
        while (reader.next()) {
            if (!reader.begins("si")) continue;
            count(1);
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
                formats_.append(custom.value(id, {.isTime = isBuiltInTime(id)}));
            }
        }
    }

    QList<QStringList> readRows(const QString& part)
    {
        QList<QStringList> rows;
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
                const QString text = readCell(reader);
                if (text.isEmpty()) continue;
                if (rows.size() <= row) {
                    count(row + 1 - rows.size());
                    rows.resize(row + 1);
                }
                QStringList& cells = rows[row];
                if (cells.size() <= column) {
                    count(column + 1 - cells.size());
                    cells.resize(column + 1);
                }
                cells[column] = text;
            }
        }
        return rows;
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
            if (reader.begins("is")) return finishCell(reader, richText(reader, "is"));
            if (reader.begins("v") || reader.ends("v")) taken = reader.isStartElement();
            if (reader.isCharacters() && taken) value += reader.text();
        }
        if (value.isEmpty()) return {};
        if (type == "s") return texts_.value(value.toInt());
        if (type == "b") return value == "1" ? "TRUE" : "FALSE";
        if (!type.isEmpty() && type != "n") return value;
        bool isNumber = false;
        const double number = value.toDouble(&isNumber);
        if (!isNumber || !std::isfinite(number)) failDamaged();
        return format.isTime ? timeText(number, since1904_)
                             : numberText(number).rightJustified(format.digits, u'0');
    }

    static QString finishCell(PartReader& reader, const QString& text)
    {
        while (reader.next() && !reader.ends("c")) {
        }
        return text;
    }

    Package package_;
    QStringList texts_;
    QList<NumberFormat> formats_;
    bool since1904_ = false;
    qsizetype cells_ = 0;
};

} // namespace

QString numberText(double number)
{
    // 15 digits are what Excel itself keeps of a number.
    const int whole = number == 0 ? 1 : int(std::floor(std::log10(std::abs(number)))) + 1;
    QString text = QString::number(number, 'f', std::clamp(15 - whole, 0, 30));
    if (text.contains(u'.')) {
        while (text.endsWith(u'0'))
            text.chop(1);
        if (text.endsWith(u'.')) text.chop(1);
    }
    return text == "-0" ? "0" : text;
}

QList<Table> readWorkbook(const QString& path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) throw Error("파일을 열 수 없습니다.");
    const QByteArray start = file.read(8);
    if (start.startsWith("PK\x03\x04")) return XlsxReader(path).read();
    if (start == "\xd0\xcf\x11\xe0\xa1\xb1\x1a\xe1") return readXls(path);
    throw Error("엑셀 파일이 아닙니다.");
}

} // namespace office
