#include "platform/folders.h"
#include "platform/office/reader.h"
#include "screen/excel.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QFile>
#include <QTemporaryDir>

using grid::Column;

class Workbooks : public testing::Test {
  protected:
    Workbooks()
    {
        grid.setColumns({Column::tick(), Column("store", "매장"), Column("code", "코드|번호"),
                         Column("amt", "코드|금액", grid::Money, grid::Sum), Column("key", "").hidden()});
        grid.setRows(db::Rows::of(
            {"store", "code", "amt", "key"},
            {{"강남[1]", "007", "1000", "B"}, {"홍대", "=1+1", "20", "A"}, {"강남[1]", "008", "5", "B"}}));
    }
    test::Messages messages;
    grid::Grid grid;
};

TEST_F(Workbooks, HoldWhatTheGridShows)
{
    ASSERT_TRUE(
        ExportWorkbookToExcel("목록(2026/01).xls", grid::sheetsOf(grid, "1월", "제목"), {.toReport = false}));
    const auto tables = office::readWorkbook(workFolder("Excel") + "/목록(2026-01).xlsx");
    EXPECT_EQ(tables.first().rows, (QList<QStringList>{{"제목"},
                                                       {"매장", "코드"},
                                                       {"", "번호", "금액"},
                                                       {"강남[1]", "007", "1000"},
                                                       {"홍대", "=1+1", "20"},
                                                       {"강남[1]", "008", "5"},
                                                       {"합계", "", "1025"}}));
}

TEST_F(Workbooks, HaveASheetForEachStore)
{
    ASSERT_TRUE(ExportDistinctToExcel("매장별.xls", "key", "store", grid));
    const auto tables = office::readWorkbook(workFolder("Report") + "/매장별.xlsx");
    ASSERT_EQ(tables.size(), 2);
    EXPECT_EQ(tables[0].name + ' ' + tables[1].name, "강남(1) 홍대");
    EXPECT_EQ(tables[0].rows.last(), QStringList({"합계", "", "1005"}));
}

TEST_F(Workbooks, StayWhenTheirUserDeclinesToReplaceThem)
{
    const QDir folder(workFolder("Report"));
    for (const QString& name : {QString("강남 30%1호점"), QString(90, u'가')}) {
        const auto count = [&] { return folder.entryList({name.left(9) + '*'}).size(); };
        for (const qsizetype before = count(); count() < before + 3;) {
            const qsizetype last = count();
            messages.answers = {2};
            ASSERT_TRUE(ExportGridToExcel(name, "전체", grid, {.opens = false}));
            ASSERT_EQ(count(), last + 1) << qPrintable(name);
        }
    }
    EXPECT_TRUE(folder.exists("강남 30%1호점(1).xlsx"));
}

TEST_F(Workbooks, BesideAnOlderOneAreNamed)
{
    for (const QString said : {" 폴더에 저장되었습니다.", "/기간별(1).xlsx에 저장되었습니다."}) {
        messages.answers = {2};
        ASSERT_TRUE(ExportGridToExcel("기간별", "전체", grid, {.toReport = false}));
        EXPECT_TRUE(messages.last().endsWith(said)) << qPrintable(messages.last());
    }
}

TEST_F(Workbooks, ThatNoProgramOpensAreNamed)
{
    const QByteArray path = qgetenv("PATH");
    for (const QString opener : {"/bin/true", "/bin/false", "/missing"}) {
        const QTemporaryDir programs;
        QFile::link(opener, programs.filePath("xdg-open"));
        qputenv("PATH", QFile::encodeName(programs.path()));
        messages.texts.clear();
        OpenWorkbook("/a/b.xlsx");
        EXPECT_EQ(messages.texts.join("").contains("/a/b.xlsx"), opener != "/bin/true") << qPrintable(opener);
    }
    qputenv("PATH", path);
}
