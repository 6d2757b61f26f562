#include "support/screen.h"

#include <gtest/gtest.h>
#include <QElapsedTimer>
#include <QHeaderView>

using grid::Column;

class GridTest : public testing::Test {
  protected:
    db::Rows rows(const char* sql) { return session->query(sql); }
    test::Database database;
    std::unique_ptr<db::Session> session = database.session();
    grid::Grid grid;
};

static QStringList texts(const grid::Grid& grid, int column)
{
    QStringList texts;
    for (int line = 0; line < grid.lineCount(); ++line)
        texts += grid.model().text(line, column);
    return texts;
}

TEST_F(GridTest, ShowsSubtotalsAndDividesSumsForRatios)
{
    grid.setColumns({Column("voucher", "전표번호").oncePerGroup(), Column("name", "자재명"),
                     Column("money", "금액|합계", grid::Money, grid::Sum),
                     Column("count", "금액|건수", grid::Count, grid::Sum),
                     Column("each", "단가", grid::Money).ratio("money", "count")});
    grid.setBreaks({{"voucher", "소 계"}});
    grid.setRows(rows("select * from (values ('A', '양파', 1000.5, 1, 1000), ('A', '대파', 3000, 3, 1000), "
                      "('B', '쌀', 200, 0, null)) v(voucher, name, money, count, each)"));
    grid.resize(640, 240);
    test::picture(grid, "grid_subtotals");
    EXPECT_EQ(texts(grid, 0), QStringList({"A", "", "소 계", "B", "소 계"}));
    EXPECT_EQ(texts(grid, 2), QStringList({"1,001", "3,000", "4,001", "200", "200"}));
    EXPECT_EQ(texts(grid, 4), QStringList({"1,000", "1,000", "1,000", "", ""}));
    EXPECT_EQ(grid.model().labelSpan(2), 2);
    EXPECT_EQ(grid.model().footerText(4), "1,050");
}

TEST_F(GridTest, SortsNumbersByValueAndKeepsTheLeadingOrder)
{
    grid.setColumns({Column("kind", "구분"), Column("amount", "금액", grid::Money)});
    grid.setSortedWithin("kind");
    grid.setRows(
        rows("select * from (values (0, 9), (0, 100), (1, -5), (1, 2000), (0, null)) v(kind, amount)"));
    emit grid.table().horizontalHeader()->sectionClicked(1);
    EXPECT_EQ(texts(grid, 1), QStringList({"100", "9", "", "2,000", "-5"}));
    emit grid.table().horizontalHeader()->sectionClicked(1);
    EXPECT_EQ(texts(grid, 1), QStringList({"", "9", "100", "-5", "2,000"}));
}

TEST_F(GridTest, TheCursorReturnsToItsRowOrTakesTheNext)
{
    grid.setColumns({Column::tick(), Column("id", "번호")});
    grid.setKey({"id"});
    grid.setRows(rows("select generate_series(1, 9) id"));
    grid.goTo(3);
    grid.setRows(rows("select generate_series(3, 9) id"));
    EXPECT_EQ(grid.currentRow()->text("id"), "4");
    grid.setRows(rows("select id from generate_series(3, 9) id where id <> 4"));
    EXPECT_EQ(grid.currentRow()->text("id"), "5");
    grid.model().tickAll(true);
    grid.model().tick(0, false);
    EXPECT_EQ(grid.model().tickedRows().size(), 5);
    grid.onSort = [this](const QByteArray&, Qt::SortOrder) {
        grid.setRows(rows("select id from generate_series(3, 9) id where id <> 4 order by id desc"));
    };
    emit grid.table().horizontalHeader()->sectionClicked(1);
    EXPECT_EQ(grid.model().tickedRows().size(), 5) << "the same rows in another order";
    EXPECT_FALSE(grid.model().isTicked(5));
}

TEST_F(GridTest, SortsManyRowsAtOnce)
{
    grid.setColumns({Column("name", "이름"), Column("amount", "금액", grid::Money, grid::Sum)});
    grid.setRows(
        rows("select md5(i::text) as name, (i * 7919) % 100003 as amount from generate_series(1, 100000) i"));
    QElapsedTimer timer;
    timer.start();
    grid.model().sortBy(0, Qt::AscendingOrder);
    grid.model().sortBy(1, Qt::DescendingOrder);
    RecordProperty("milliseconds", int(timer.elapsed()));
    EXPECT_EQ(grid.model().text(0, 1), "100,002");
    EXPECT_EQ(grid.lineCount(), 100000);
}
