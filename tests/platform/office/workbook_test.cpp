#include "platform/office/package.h"
#include "platform/office/reader.h"
#include "platform/office/workbook.h"
#include "support/libreoffice.h"

#include <csignal>
#include <gmock/gmock.h>
#include <QTemporaryDir>
#include <sys/resource.h>

using namespace office;

static db::Decimal number(const char* text)
{
    return db::Decimal::parse(QString::fromUtf8(text)).value();
}

// A grid with two header rows, merged labels, subtotals and a total.
static Sheet report()
{
    const Style money{.format = "#,##0.##", .alignment = Qt::AlignRight};
    Sheet sheet{.name = "매출", .title = "매출조회 : 2024-03-01 ~ 2024-03-31"};
    sheet.columns = {{"", 14}, {"", 10}, {"", 12, money}, {"", 12}};
    sheet.header = {{{{"매장", {}, 1, 2}, {"코드", {}, 1, 2}, {"매출", {}, 2}, {}}},
                    {{{}, {}, {"금액", {.color = Qt::red}}, {"판매일"}}}};
    sheet.next = [row = 0](Row& out) mutable {
        switch (row++) {
        case 0:
            out.cells = {{"강남점", {}, 1, 2}, {"0012"}, {number("1234.56")}, {QDate(2024, 3, 1)}};
            return true;
        case 1:
            out.cells = {{"덮인 글"}, {"=1+1"}, {number("-5"), {.background = Qt::yellow}}, {}};
            return true;
        default:
            return false;
        }
    };
    sheet.rows = {{{{"합계", {}, 2}, {}, {number("1229.56")}}, totalStyle}};
    return sheet;
}

TEST(Workbook, ShowsWhatTheGridShows)
{
    const QTemporaryDir folder;
    const QString path = writeWorkbook(folder.filePath(fileName("매출.xls")), {report()});
    EXPECT_EQ(path, folder.filePath("매출.xlsx"));

    EXPECT_EQ(test::shownCells(path).join(u'\n').toStdString(),
              "매출조회 : 2024-03-01 ~ 2024-03-31 colspan=4\n"
              "매장 rowspan=2 bgcolor=#DDE5EE\n"
              "코드 rowspan=2 bgcolor=#DDE5EE\n"
              "매출 colspan=2 bgcolor=#DDE5EE\n"
              "금액 bgcolor=#DDE5EE color=#FF0000\n"
              "판매일 bgcolor=#DDE5EE\n"
              "강남점 rowspan=2\n"
              "0012\n"
              "1,234.56 sdval=1234.56\n"
              "2024-03-01 sdval=45352\n"
              "=1+1\n"
              "-5 bgcolor=#FFFF00 sdval=-5\n"
              "\n"
              "합계 colspan=2 bgcolor=#E8E8D4\n"
              "1,229.56 bgcolor=#E8E8D4 sdval=1229.56\n");
}

TEST(Workbook, AColumnGrowsWithItsNumbers)
{
    const QTemporaryDir folder;
    Sheet sheet = report();
    sheet.rows.first().cells.last() = {number("123456789012")};
    Package package(writeWorkbook(folder.filePath("a"), {sheet}));
    QList<int> widths;
    for (PartReader part(package, "xl/worksheets/sheet1.xml"); part.next();)
        if (part.begins("col")) widths += int(part.attribute("width").toDouble());
    EXPECT_THAT(widths, testing::ElementsAre(14, 10, testing::Ge(qstrlen("123,456,789,012")), 12));
}

TEST(Workbook, KeepsEveryText)
{
    const QTemporaryDir folder;
    const QStringList texts{"  앞뒤 빈칸  ", "한 줄\n두 줄", "<b>&\"'",
                            "_x0041_",       "\U0001F354",   "1234567890123456789"};
    Sheet sheet{.name = "글"};
    for (const QString& text : texts)
        sheet.rows.append({{{text}}});
    sheet.rows.append({{{QString("가\x01") + QChar(0xffff) + "나"}}}); // what no workbook can hold
    const QString path = writeWorkbook(folder.filePath("글.xlsx"), {sheet});
    for (const QString& file : {path, test::convert(path, "xls")}) {
        const Table table = readWorkbook(file).first();
        QStringList read;
        for (const QStringList& row : table.rows)
            read += row;
        EXPECT_EQ(read, texts + QStringList("가나")) << file.toStdString();
    }
}

// So many sheets take another way through the library than few.
TEST(Workbook, HoldsManySheetsWithMergedCells)
{
    const QTemporaryDir folder;
    const Sheet sheet{.name = "강남점", .rows = {{{{"위", {}, 1, 2}, {"1"}}}, {{{}, {"2"}}}}};
    const auto tables = readWorkbook(writeWorkbook(folder.filePath("a.xlsx"), QList<Sheet>(150, sheet)));
    ASSERT_EQ(tables.size(), 150);
    EXPECT_EQ(tables[149].name, "강남점(150)");
    EXPECT_EQ(tables[149].rows, (QList<QStringList>{{"위", "1"}, {"", "2"}}));
}

TEST(Workbook, LeavesNoHalfFile)
{
    const QTemporaryDir folder;
    const QString path = writeWorkbook(folder.filePath("매출.xlsx"), {{.name = "전", .rows = {{{{"전"}}}}}});
    Sheet large{.name = "a"};
    large.next = [row = 0](Row& out) mutable {
        out.cells = {{QString::number(row)}};
        return ++row < 20'000;
    };
    Sheet interrupted{.name = "a"};
    interrupted.next = [](Row&) -> bool { throw std::runtime_error("connection lost"); };

    // A disk without room for the file, first for its draft, then for the library's own files only.
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const auto before = std::signal(SIGXFSZ, SIG_IGN);
    for (const rlim_t room : {4'000, 300'000}) {
        const rlimit small{room, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
        EXPECT_THROW(writeWorkbook(path, {large}), Error) << room;
    }
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, before);
    EXPECT_THROW(writeWorkbook(path, {interrupted}), std::runtime_error);
    EXPECT_THROW(writeWorkbook(folder.filePath("없는 폴더/매출.xlsx"), {large}), Error);

    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("매출.xlsx"));
    EXPECT_EQ(readWorkbook(path).first().name, "전");
}

TEST(Workbook, CleansNames)
{
    const std::pair<const char*, const char*> files[] = {
        {"매출(2011-07-01~2011-07-19).xls", "매출(2011-07-01~2011-07-19).xlsx"},
        {"매출(2011/07/01).XLSX", "매출(2011-07-01).xlsx"},
        {"2024.03 매출", "2024.03 매출.xlsx"},
        {"a\\b:c*d?e\"f<g>h|i.xls", "a-b-c-d-e-f-g-h-i.xlsx"},
        {".xls", "Excel.xlsx"}};
    for (const auto& [name, clean] : files)
        EXPECT_EQ(fileName(QString::fromUtf8(name)).toStdString(), clean);
    EXPECT_LT(fileName(QString(200, u'가')).toUtf8().size(), 255);

    const QStringList taken{"강남점", "가나다라마바사아자차카타파하가나다라마바사아자차카타파하가나다"};
    const std::pair<const char*, const char*> sheets[] = {
        {"2011년 07월[매장]", "2011년 07월(매장)"},
        {"2011/07", "2011-07"},
        {"'강남'", "강남"},
        {"", "Sheet"},
        {"강남점", "강남점(2)"},
        {"가나다라마바사아자차카타파하가나다라마바사아자차카타파하가나다라마",
         "가나다라마바사아자차카타파하가나다라마바사아자차카타파하(2)"}};
    for (const auto& [name, clean] : sheets)
        EXPECT_EQ(sheetName(QString::fromUtf8(name), taken).toStdString(), clean);
}
