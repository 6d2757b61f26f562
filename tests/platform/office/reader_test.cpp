#include "platform/office/reader.h"
#include "platform/office/template.h"
#include "support/files.h"
#include "support/libreoffice.h"

#include <gtest/gtest.h>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QtEndian>
#include <xlsxwriter.h>
#include <zip.h>

using namespace office;

namespace {

// What users keep in their files: codes with zeros, bar codes as numbers, days, formulas, charts, gaps.
QString foreignWorkbook(const QString& path)
{
    lxw_workbook* book = workbook_new(QFile::encodeName(path));
    lxw_worksheet* sheet = workbook_add_worksheet(book, "자재목록");
    auto format = [&](const char* code) {
        lxw_format* format = workbook_add_format(book);
        format_set_num_format(format, code);
        return format;
    };
    worksheet_write_string(sheet, 0, 0, "0012", nullptr);
    worksheet_write_number(sheet, 0, 1, 8801234567890, nullptr);
    worksheet_write_number(sheet, 0, 3, 1.1, format("#,##0.00\"day\""));
    worksheet_write_number(sheet, 2, 0, 45352, format("yyyy\"년\" m\"월\" d\"일\""));
    worksheet_write_number(sheet, 2, 1, 45352.75, format("yyyy-mm-dd hh:mm"));
    worksheet_write_formula_num(sheet, 2, 2, "=B1*0-12.5", nullptr, -12.5);
    worksheet_write_formula_str(sheet, 2, 3, "=A1&\"-A\"", nullptr, "0012-A");
    worksheet_write_number(sheet, 2, 4, 12, format("0000"));
    lxw_chart* chart = workbook_add_chart(book, LXW_CHART_COLUMN);
    chart_add_series(chart, nullptr, "=자재목록!$B$1:$D$1");
    worksheet_insert_chart(sheet, 1, 1, chart);
    workbook_add_worksheet(book, "빈 시트");
    sheet = workbook_add_worksheet(book, "셋째");
    worksheet_write_string(sheet, 0, 0, "끝", nullptr);
    workbook_close(book);
    return path;
}

// The same in the older form, as LibreOffice writes it after it has calculated the formulas.
const QByteArray& oldWorkbook()
{
    static const QByteArray content = [] {
        const QTemporaryDir folder;
        const QString source = foreignWorkbook(folder.filePath("a.xlsx"));
        return test::readFile(test::convert(fillTemplate(source, folder.filePath("b.xlsx"), {}), "xls"));
    }();
    return content;
}

// A workbook of which only the sheet's XML is given; `times` repeats its middle.
QString hostileWorkbook(const QString& path, const QByteArray& start, const QByteArray& middle = {},
                        int times = 0)
{
    const QByteArray relation =
        "<Relationships><Relationship Id=\"r1\" Type=\"x/%1\" Target=\"%2\"/></Relationships>";
    auto relationTo = [&](const char* type, const char* target) {
        return QByteArray(relation).replace("%1", type).replace("%2", target);
    };
    QFile::remove(path);
    auto add = [&](const char* name, const QByteArray& start, const QByteArray& middle = {}, int times = 0) {
        zip_t* archive = zip_open(QFile::encodeName(path), ZIP_CREATE, nullptr);
        const auto fragment = [](const QByteArray& bytes) {
            return zip_buffer_fragment_t{reinterpret_cast<zip_uint8_t*>(const_cast<char*>(bytes.data())),
                                         zip_uint64_t(bytes.size())};
        };
        std::vector<zip_buffer_fragment_t> fragments(size_t(times) + 1, fragment(middle));
        fragments[0] = fragment(start);
        zip_file_add(archive, name,
                     zip_source_buffer_fragment(archive, fragments.data(), fragments.size(), 0), 0);
        zip_close(archive);
    };
    add("_rels/.rels", relationTo("officeDocument", "book.xml"));
    add("_rels/book.xml.rels", relationTo("worksheet", "sheet.xml"));
    add("book.xml", "<workbook xmlns:r=\"r\"><sheets><sheet name=\"a\" r:id=\"r1\"/></sheets></workbook>");
    add("sheet.xml", start, middle, times);
    return path;
}

// An .xls file of 512-byte sectors: their table, the list of streams, and the records.
QByteArray hostileOldWorkbook(QByteArray records, int timesTheTable = 1)
{
    constexpr quint32 end = 0xfffffffe;
    const auto put = [](QByteArray& bytes, int at, quint32 value) {
        qToLittleEndian(value, bytes.data() + at);
    };
    QByteArray head(512, '\xff'), table(512, '\xff'), list(512, '\0');
    std::memcpy(head.data(), "\xd0\xcf\x11\xe0\xa1\xb1\x1a\xe1", 8);
    put(head, 30, 9);
    put(head, 48, 1);
    put(head, 56, 0);
    for (int i = 0; i < timesTheTable; ++i)
        put(head, 76 + 4 * i, 0);
    const int sectors = int(records.size() + 511) / 512;
    for (int i = 0; i < sectors - 1; ++i)
        put(table, 4 * (2 + i), 3 + i);
    std::memcpy(list.data(), u"Workbook", 16);
    put(list, 64, 18);
    put(list, 116, 2);
    put(list, 120, quint32(records.size()));
    put(table, 4, end);
    return head + table + list + records.leftJustified(sectors * 512, '\0');
}

// So many sheets, which all are the same long one.
QByteArray sheetRecords(int sheets)
{
    const QByteArray begin = QByteArray::fromHex("090802000006"), end = QByteArray::fromHex("0a000000");
    QByteArray entry = QByteArray::fromHex("85000900 00000000 0000 010061");
    qToLittleEndian(quint32(begin.size() + sheets * entry.size() + end.size()), entry.data() + 4);
    return begin + entry.repeated(sheets) + end + begin + QByteArray::fromHex("01020000").repeated(500) + end;
}

} // namespace

TEST(Reader, ReadsBothKindsAlike)
{
    const QTemporaryDir folder;
    // The kind shows in the content, not in the name.
    for (const QString& path : {foreignWorkbook(folder.filePath("a.xls")),
                                test::writeFile(folder.filePath("b.xlsx"), oldWorkbook())}) {
        const QList<Table> tables = readWorkbook(path);
        ASSERT_EQ(tables.size(), 3);
        EXPECT_EQ(tables[0].name, "자재목록");
        EXPECT_EQ(tables[0].rows,
                  (QList<QStringList>{{"0012", "8801234567890", "", "1.1"},
                                      {},
                                      {"2024-03-01", "2024-03-01 18:00:00", "-12.5", "0012-A", "0012"}}));
        EXPECT_TRUE(tables[1].rows.isEmpty());
        EXPECT_EQ(tables[2].cell(0, 0), "끝");
        EXPECT_EQ(tables[2].cell(7, 7), "");
    }
}

TEST(Reader, RefusesWhatItCannotRead)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("a");
    const QByteArray workbook = test::readFile(foreignWorkbook(folder.filePath("good.xlsx")));
    const auto utf16 = [](const QString& text) {
        return QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
    };
    // With a password, newer workbooks lie in a stream of this name and older ones begin with such a record.
    const QByteArray lockedNew = QByteArray(oldWorkbook())
                                     .replace(utf16("Workbook") + QByteArray(48, '\0') + char(18),
                                              utf16("EncryptedPackage") + QByteArray(32, '\0') + char(34)),
                     lockedOld = QByteArray(oldWorkbook())
                                     .replace(QByteArray("\x42\0\2\0", 4), QByteArray("\x2f\0\2\0", 4));
    auto sheet = [&](const QByteArray& start, const QByteArray& middle = {}, int times = 0) {
        return [=] { return hostileWorkbook(path, start, middle, times); };
    };
    auto file = [&](const QByteArray& content) { return [=] { return test::writeFile(path, content); }; };
    const QByteArray damaged = "손상된 엑셀 파일입니다.", large = "엑셀 파일이 너무 큽니다.",
                     locked = "암호가 걸린 엑셀 파일입니다. 암호를 풀고 저장한 다음 다시 여십시오.";
    QByteArray attributes;
    for (int i = 0; i < 5'000; ++i)
        attributes += " a" + QByteArray::number(i) + "='>'";
    // A half of this letter reads "<".
    const QString disguised = "<worksheet><a" + QString(attributes).replace('>', u'갼') + "/></worksheet>";
    const struct {
        const char* name;
        std::function<QString()> make;
        QByteArray message;
    } cases[] = {
        {"missing", [&] { return folder.filePath("없음.xls"); }, "파일을 열 수 없습니다."},
        {"empty", file(""), "엑셀 파일이 아닙니다."},
        {"text", file("<table><tr><td>1</td></tr></table>"), "엑셀 파일이 아닙니다."},
        {"cut off", file(workbook.left(workbook.size() / 2)), damaged},
        {"password", file(lockedNew), locked},
        {"password of the old kind", file(lockedOld), locked},
        {"old kind, cut off", file(oldWorkbook().left(3000)), damaged},
        {"one sector as the whole table", file(hostileOldWorkbook(sheetRecords(1), 109)), damaged},
        {"one sheet many times", file(hostileOldWorkbook(sheetRecords(100))), damaged},
        {"small bomb", sheet("<worksheet>", QByteArray("<a></a>").repeated(100'000), 20), large},
        {"entities",
         sheet("<!DOCTYPE a [<!ENTITY b \"bb\">]><worksheet><row><c><v>&b;</v></c></row></worksheet>"),
         damaged},
        {"far cell", sheet("<worksheet><row r=\"999999999\"><c r=\"ZZZZZZ1\"><v>1</v></c></row></worksheet>"),
         damaged},
        {"wide rows", sheet("<worksheet>", "<row><c r=\"XFD1\"><v>1</v></c></row>", 1'000), large},
        {"long text", sheet("<worksheet><row><c><v>", QByteArray(1'000'000, '1'), 3), damaged},
        {"many attributes", sheet("<worksheet><a" + attributes + "/></worksheet>"), damaged},
        {"many attributes in UTF-16", sheet(utf16(QChar(QChar::ByteOrderMark) + disguised)), damaged},
        {"the same without its mark", sheet(utf16(disguised)), damaged},
        {"deep", sheet("<worksheet>", "<a>", 1'000'000), damaged},
        {"bomb", sheet("<worksheet>", QByteArray("<a></a>").repeated(100'000), 200), large},
    };
    EXPECT_EQ(readWorkbook(test::writeFile(path, hostileOldWorkbook(sheetRecords(1)))).size(), 1);
    const QString wide =
        "<?xml version='1.0' encoding='UTF-16'?><worksheet><row><c t='str'><v>갼</v></c></row></worksheet>";
    EXPECT_EQ(readWorkbook(sheet(utf16(QChar(QChar::ByteOrderMark) + wide))()).first().cell(0, 0), "갼");
    for (const auto& [name, make, message] : cases) {
        const QString made = make();
        try {
            readWorkbook(made);
            ADD_FAILURE() << name;
        } catch (const Error& error) {
            EXPECT_EQ(error.message().toStdString(), message.toStdString()) << name;
        }
    }
}

// Replacing them one by one in place would outlast the time that a test program has.
TEST(Reader, ReadsATextOfNothingButEscapes)
{
    const QTemporaryDir folder;
    const QByteArray escapes = QByteArray("_x0041_").repeated(130'000);
    const QString path =
        hostileWorkbook(folder.filePath("a"), "<worksheet><row><c t='inlineStr'><is>" +
                                                  ("<t>" + escapes + "</t>").repeated(4) +
                                                  "<t>_x005F_x0041__x00G1_</t></is></c></row></worksheet>");
    EXPECT_TRUE(readWorkbook(path).first().cell(0, 0) == QString(520'000, 'A') + "_x0041__x00G1_");
}

TEST(Reader, SurvivesDamage)
{
    const QTemporaryDir folder;
    const QByteArray good[] = {oldWorkbook(), test::readFile(foreignWorkbook(folder.filePath("a.xlsx")))};
    QRandomGenerator random(1);
    int refused = 0;
    for (int i = 0; i < 2000; ++i) {
        QByteArray bad = good[i % 2];
        for (int damage = 0; damage < 10; ++damage)
            bad[random.bounded(bad.size())] = char(random.bounded(256));
        try {
            readWorkbook(test::writeFile(folder.filePath("b"), bad));
        } catch (const Error&) {
            ++refused;
        }
    }
    EXPECT_GT(refused, 100);
}
