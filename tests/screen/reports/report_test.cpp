#include "common/dm.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

#include "support/screen.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QDateEdit>
#include <QTest>

static const Report letters{
    .name = "TfmLetters",
    .title = "Letters",
    .filters = {filter::choice("kind", "OptionKind", "Kind", {{"1", "one"}, {"2", "two"}}), filter::day()},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {{"letter", "Letter"}},
        .statement = "select :kind::text as letter, :day::text as day",
    }},
};

TEST(Report, IsServedByTheKeyboardAlone)
{
    const test::Login login("HEAD");
    QWidget window; // in which it is a page
    ReportScreen screen(letters);
    screen.setParent(&window);
    screen.show();
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    auto* kind = test::find<QComboBox>(screen, "OptionKind");
    EXPECT_EQ(window.focusWidget(), kind);
    QTest::keyClick(kind, Qt::Key_Down);
    QTest::keyClick(kind, Qt::Key_Return);
    EXPECT_EQ(test::column(screen, "DBAdvGrid1", "letter"), QStringList("2"));

    QTest::keyClick(kind, Qt::Key_Tab);
    auto* day = qobject_cast<QDateEdit*>(window.focusWidget());
    ASSERT_TRUE(day);
    QTest::keyClicks(day, "20250307");
    QTest::keyClick(day, Qt::Key_Return);
    EXPECT_EQ(screen.grid().currentRow()->text("day"), "20250307");
    screen.grid().setFocus();
    QTest::keyClick(&screen.grid().table(), Qt::Key_Tab);
    EXPECT_EQ(window.focusWidget(), kind) << "round to the first field";
    QTest::mouseClick(day, Qt::LeftButton, {}, {0, day->height() / 2});
    EXPECT_EQ(day->date(), QDate(2025, 3, 7)) << "its frame is no button";
}

TEST(Report, DetailsBelongToTheRowThatIsCurrentAfterARefresh)
{
    const test::Login login("HEAD");
    tenant().script("create temp table letter as select unnest(array['a', 'b']) as letter");
    const Report report{
        .name = "TfmLetterDetails",
        .title = "Letters",
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"letter", "Letter"}},
                   .statement = "select letter from letter order by letter",
                   .key = {"letter"}},
                  {.name = "DBAdvGrid2",
                   .filled = List::ByRow,
                   .columns = {{"detail", "Detail"}},
                   .statement = "select :letter::text as detail"}},
    };
    ReportScreen screen(report);
    screen.search();
    EXPECT_EQ(test::column(screen, "DBAdvGrid2", "detail"), QStringList("a"));
    tenant().exec("delete from letter where letter = 'a'");
    screen.refresh();
    EXPECT_EQ(test::column(screen, "DBAdvGrid2", "detail"), QStringList()) << "nobody chose the next row";
    test::clickCell(screen, "DBAdvGrid1", 0, "letter");
    EXPECT_EQ(test::column(screen, "DBAdvGrid2", "detail"), QStringList("b"));
}
