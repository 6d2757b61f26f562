#include "platform/grid/sheet.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QDialog>
#include <QHeaderView>
#include <QHelpEvent>
#include <QPushButton>
#include <QScrollBar>
#include <QTabBar>
#include <QTest>
#include <QTimer>
#include <QToolTip>

using grid::Column;

class GridTest : public testing::Test {
  protected:
    GridTest()
    {
        session.open(test::server("postgres"));
        grid.setColumns({Column("id", "번호")});
    }
    db::Rows rows(const QByteArray& sql) { return session.query(sql); }
    // Rows with a number each as their key.
    void number(const QByteArray& numbers)
    {
        grid.setKey({"id"});
        grid.setRows(rows("select " + numbers + " id"));
    }
    void sortBy(int column) { emit grid.table().horizontalHeader()->sectionClicked(column); }
    db::Session session;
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
    sortBy(1);
    EXPECT_EQ(texts(grid, 1), QStringList({"100", "9", "", "2,000", "-5"}));
    sortBy(1);
    EXPECT_EQ(texts(grid, 1), QStringList({"", "9", "100", "-5", "2,000"}));
    grid.model().replaceRow(1, rows("select 0 as kind, 101 as amount").first()); // typed since
    sortBy(1);
    EXPECT_EQ(texts(grid, 1), QStringList({"101", "100", "", "2,000", "-5"}));
}

TEST_F(GridTest, NewRowsAreSortedAsTheUserChose)
{
    grid.setColumns({Column("name", "이름"), Column("amount", "금액")});
    for (const int column : {0, 1}) {
        sortBy(column);
        grid.setRows(rows("select * from (values ('나', 2), ('가', 1), ('다', 3)) v (name, amount)"));
        EXPECT_EQ(texts(grid, column),
                  column ? QStringList({"3", "2", "1"}) : QStringList({"다", "나", "가"}));
    }
}

TEST_F(GridTest, TheCursorLeavesFixedColumnsWithoutScrollingAndIsNeverBelowThem)
{
    grid.setColumns({Column("a", "A"), Column("b", "B"), Column("c", "C"), Column("d", "D")});
    grid.setFrozen(1);
    grid.setRows(rows("select generate_series(1, 3) a, 2 b, 3 c, 4 d"));
    grid.resize(220, 200);
    grid.show();
    QScrollBar& bar = *grid.table().horizontalScrollBar();
    bar.setValue(bar.maximum());
    QTest::keyClick(&grid.table(), Qt::Key_Down);
    EXPECT_EQ(grid.currentLine(), 1);
    EXPECT_EQ(bar.value(), bar.maximum());
    grid.goTo(1, 3);
    QTest::keyClick(&grid.table(), Qt::Key_Left);
    QTest::keyClick(&grid.table(), Qt::Key_Left);
    EXPECT_GE(grid.table().visualRect(grid.table().currentIndex()).left(), grid.table().columnWidth(0));
}

TEST_F(GridTest, TheCursorReturnsToItsRowOrTakesTheNext)
{
    number("generate_series(1, 9)");
    grid.goTo(3);
    number("generate_series(3, 9)");
    EXPECT_EQ(grid.currentRow()->text("id"), "4");
    number("unnest('{1, 2, 3, 8, 9}'::int[])");
    EXPECT_EQ(grid.currentRow()->text("id"), "8");
}

TEST_F(GridTest, KeysGoOnFromTheRowThatACommandTookAway)
{
    const std::tuple<int, Qt::Key, QString> cases[]{
        {4, Qt::Key_Up, "4"}, {4, Qt::Key_Down, "6"}, {4, Qt::Key_Home, "6"}, {8, Qt::Key_Up, "8"}};
    for (const auto& [line, key, id] : cases) {
        number("generate_series(1, 9)");
        grid.goTo(line);
        grid.keepingToRow([&] { number("unnest('{1, 2, 3, 4, 6, 7, 8}'::int[])"); });
        EXPECT_FALSE(grid.currentRow());
        QTest::keyClick(&grid.table(), key);
        EXPECT_EQ(grid.currentRow()->text("id"), id);
    }
}

TEST_F(GridTest, TicksStayWithTheirRowsInAnotherOrder)
{
    grid.setColumns({Column::tick(), Column("id", "번호")});
    number("generate_series(1, 6)");
    grid.model().tickAll(true);
    grid.model().tick(0, false);
    EXPECT_EQ(grid.model().tickedRows().size(), 5);
    grid.onSort = [this](const QByteArray&, Qt::SortOrder) { number("generate_series(6, 1, -1)"); };
    sortBy(1);
    EXPECT_EQ(grid.model().tickedRows().size(), 5);
    EXPECT_FALSE(grid.model().isTicked(5));
}

TEST_F(GridTest, SortsManyRowsAtOnce)
{
    grid.setColumns({Column("name", "이름"), Column("amount", "금액", grid::Money, grid::Sum)});
    grid.setRows(
        rows("select md5(i::text) as name, (i * 7919) % 100003 as amount from generate_series(1, 100000) i"));
    grid.model().sortBy(0, Qt::AscendingOrder);
    grid.model().sortBy(1, Qt::DescendingOrder);
    EXPECT_EQ(grid.model().text(0, 1), "100,002");
    EXPECT_EQ(grid.lineCount(), 100000);
}

// The sales of stores, side by side.
class CrossTable : public GridTest {
  protected:
    CrossTable()
    {
        grid.setColumns({Column("name", "상품명")});
        grid.setKey({"code"});
        grid.setFrozen(1);
        grid.setAcross({.by = "store",
                        .caption = "%store_nm%",
                        .values = {{"qty", "수량", grid::Count, grid::Sum},
                                   {"amt", "금액", grid::Money, grid::Sum},
                                   Column("each", "단가", grid::Money).ratio("amt", "qty")},
                        .total = "합계",
                        .order = {"place"}});
        grid.resize(760, 200);
        grid.show();
        grid.setRows(sales);
    }
    const db::Rows sales = rows(R"(select *, amt / qty as each from (values
        (1, '국수', 'a', '역삼|2호', 10, 1, 100), (1, '국수', 'A', '강남', 9, 3, 900), (2, '국수', 'a', '역삼|2호', 10, 5, 50),
        (3, '만두', null, null, null, null, null)) v(code, name, store, store_nm, place, qty, amt))");
};

TEST_F(CrossTable, HasAGroupOfColumnsForEachStoreAndTheirTotal)
{
    test::picture(grid, "grid_across");
    QStringList captions;
    for (const Column& column : grid.model().columns().mid(3, 5))
        captions += column.caption;
    EXPECT_EQ(captions,
              QStringList({"강남|단가", "역삼/2호|수량", "역삼/2호|금액", "역삼/2호|단가", "합계|수량"}));
    EXPECT_EQ(texts(grid, 1), QStringList({"3", "", ""}));
    EXPECT_EQ(texts(grid, 4), QStringList({"1", "5", ""}));
    EXPECT_EQ(texts(grid, 9).first(), "250") << "the sums are divided";
    EXPECT_EQ(grid.model().footerText(6), "25");
    EXPECT_EQ(grid::headOf(grid.model().columns()[4].field), "a");
}

TEST_F(CrossTable, KeepsNamesBesideTheirFigures)
{
    const auto* frozen = grid.table().findChild<QTableView*>();
    EXPECT_EQ(frozen->viewport()->y(), grid.table().viewport()->y());
    EXPECT_GT(frozen->viewport()->y(), 2 * grid.fontMetrics().height());
}

TEST_F(CrossTable, IsSortedByAClickAndStaysSo)
{
    QHeaderView* header = grid.table().horizontalHeader();
    const QPoint caption(header->sectionViewportPosition(4) + 20, header->height() - 8);
    QTest::mouseClick(header->viewport(), Qt::LeftButton, {}, caption);
    EXPECT_EQ(grid.currentRow()->text("code"), "1");
    grid.setRows(sales);
    EXPECT_EQ(texts(grid, 4), QStringList({"5", "1", ""}));
    QTest::mouseClick(header->viewport(), Qt::LeftButton, {}, caption);
    EXPECT_EQ(texts(grid, 4), QStringList({"", "1", "5"}));
}

TEST_F(GridTest, NewRowsLeaveItsPageInFront)
{
    grid.setColumns({Column("name", "매장명")});
    grid.setPages({"brand", "%brand%"});
    const auto fill = [&](const char* values) {
        grid.setRows(rows(QByteArray("select * from (values ") + values + ") v(brand, name)"));
    };
    fill("('가', '강남'), ('나', '분당')");
    EXPECT_EQ(texts(grid, 0), QStringList{"강남"});
    grid.findChild<QTabBar*>()->setCurrentIndex(1);
    fill("('가', '강남'), ('다', '홍대'), ('나', '분당'), ('나', '판교')");
    EXPECT_EQ(texts(grid, 0), QStringList({"분당", "판교"}));
}

TEST_F(GridTest, TotalsMayComeWithTheRows)
{
    grid.setColumns({Column("class", "분류"), Column("name", "상품"), Column("amt", "금액", grid::Money)});
    grid.setTotals({"total", "subtotal"});
    grid.setRows(rows(R"(select * from (values ('면', '국수', 10, null, null), ('면', '냉면', 20, null, null),
        ('면', null, 15, null, '면 평균'), ('밥', '덮밥', 60, null, null), ('밥', null, 60, null, '밥 평균'),
        (null, null, 30, '평균', null), (null, null, 90, '합계', null)) v(class, name, amt, total, subtotal))"));
    grid.resize(480, 260);
    test::picture(grid, "grid_totals");
    EXPECT_EQ(texts(grid, 0), QStringList({"면", "면", "면 평균", "밥", "밥 평균"}));
    EXPECT_EQ(texts(grid, 2), QStringList({"10", "20", "15", "60", "60"}));
    EXPECT_EQ(grid.model().dataLines(), 3);
    ASSERT_EQ(grid.model().footerRows(), 2);
    EXPECT_EQ(grid.footerLabel(0) + grid.model().footerText(2, 0), "평균30");
    EXPECT_EQ(grid.footerLabel(1) + grid.model().footerText(2, 1), "합계90");
}

TEST_F(GridTest, WhatStandsThereAgainIsNotSummedAgain)
{
    grid.setColumns({Column("bill", "영수증"), Column("amt", "금액", grid::Money, grid::Sum)});
    grid.setBreaks({{"bill"}});
    grid.setTotals({.repeated = "again"});
    grid.setRows(
        rows("select * from (values (1, 10, false), (1, 10, true), (2, 5, null)) v(bill, amt, again)"));
    EXPECT_EQ(texts(grid, 1), QStringList({"10", "10", "10", "5", "5"}));
    EXPECT_EQ(grid.model().footerText(1), "15");
}

TEST_F(GridTest, SubtotalsAreNamedByTheirGroupOrLeftOut)
{
    grid.setColumns({Column("store", "매장").oncePerGroup("store"), Column("bill", "영수증").oncePerGroup(),
                     Column("amt", "금액", grid::Money, grid::Sum)});
    grid.setBreaks({{"store", "%store% 소계"}, {"bill", ""}});
    grid.setRows(rows(
        "select * from (values ('A', 1, 1), ('A', 1, 2), ('A', 2, 4), ('B', 2, 8)) v(store, bill, amt)"));
    EXPECT_EQ(texts(grid, 0), QStringList({"A", "", "", "A 소계", "B", "B 소계"}));
    EXPECT_EQ(texts(grid, 1), QStringList({"1", "", "2", "", "2", ""}));
    EXPECT_EQ(texts(grid, 2), QStringList({"1", "2", "4", "7", "8", "8"}));
}

TEST_F(GridTest, ASheetHasSumsAsNumbersAndCellsAsTheyAreAligned)
{
    Column name("name", "자재명");
    name.formatOf = [](const db::Row&) { return grid::Centre; };
    grid.setColumns({name, Column("rate", "이익율", grid::Percent, grid::Sum)});
    grid.setBreaks({{"name", "소계"}});
    grid.setRows(rows("select '양파' as name, 64.2 as rate"));
    office::Sheet sheet = grid::sheetOf(grid, {});
    office::Row line, subtotal;
    ASSERT_TRUE(sheet.next(line) && sheet.next(subtotal));
    EXPECT_EQ(line.cells.first().style.alignment, Qt::AlignHCenter);
    for (const office::Row& sums : {subtotal, sheet.rows.first()})
        EXPECT_TRUE(sums.cells.last().content == office::Content(*db::Decimal::parse(QString("64.2"))));
}

TEST_F(GridTest, WhatIsCutIsToldInATip)
{
    const QString caption = "돼지 앞다리 불고기용 2kg";
    grid.setColumns({{"short", caption + "|수량", grid::Count}, {"lines", "답"}, {"long", "비고"}});
    grid.setRows(rows("select 1 as short, E'a<b\\nc' as lines, repeat('가', 40) as long"));
    grid.show();
    QTableView& table = grid.table();
    EXPECT_GT(table.columnWidth(0), grid.fontMetrics().horizontalAdvance(caption));
    const QString tips[]{"", "a&lt;b\nc", QString("가").repeated(40)};
    for (int column = 0; column < 3; ++column) {
        QHelpEvent help(QEvent::ToolTip, table.visualRect(table.model()->index(0, column)).center(), {});
        QCoreApplication::sendEvent(table.viewport(), &help);
        EXPECT_EQ(QToolTip::text().section('>', 1).section('<', 0, 0), tips[column]);
    }
}

TEST_F(GridTest, NumbersAreNotCutWhileTheyGrow)
{
    grid.setColumns({{"name", "자재명"}, {"amount", "금액", grid::Money, grid::Sum}});
    grid.setRows(rows("select repeat('가', 40) as name, 1 as amount from generate_series(1, 2)"));
    grid.table().setColumnWidth(0, 30); // by the user
    grid.model().replaceRow(1, rows("select 'x' as name, 6968500000000 as amount").first());
    EXPECT_GT(grid.table().columnWidth(1), grid.fontMetrics().horizontalAdvance("6,968,500,000,001"));
    EXPECT_EQ(grid.table().columnWidth(0), 30);
}

class MarkedRow : public GridTest {
  protected:
    MarkedRow()
    {
        number("generate_series(1, 5)");
        grid.resize(300, 300);
        test::activate(grid);
        grid.goTo(1);
    }
    QPoint placeOf(int line) const { return table.visualRect(table.model()->index(line, 0)).center(); }
    QList<int> marked() const
    {
        QList<int> lines;
        for (const QModelIndex& row : table.selectionModel()->selectedRows())
            lines += row.row();
        return lines;
    }
    QTableView& table = grid.table();
};

TEST_F(MarkedRow, StaysWhereNoOtherIsMeant)
{
    QTest::keyClicks(&table, "3");
    QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, {20, table.viewport()->height() - 5});
    EXPECT_EQ(grid.currentLine(), 1);
    EXPECT_EQ(marked(), QList{1});
}

TEST_F(MarkedRow, IsTheOnlyOneForACommand)
{
    QTest::mouseClick(table.viewport(), Qt::LeftButton, Qt::ShiftModifier, placeOf(3));
    EXPECT_EQ(marked().size(), 3) << "to be copied";
    EXPECT_TRUE(grid.finishTyping());
    EXPECT_EQ(marked(), QList{grid.currentLine()}) << "a command begins";
    QTest::mouseClick(table.viewport(), Qt::RightButton, Qt::ControlModifier, placeOf(0));
    EXPECT_EQ(grid.currentLine(), 0);
    EXPECT_EQ(marked(), QList{0});
    grid.goTo(2); // with Ctrl still down
    EXPECT_EQ(marked(), QList{2});
    table.setCurrentIndex({});
    EXPECT_TRUE(marked().isEmpty());
}

TEST_F(GridTest, OnlyTheSameRowsKeepTheirPlaceInView)
{
    grid.resize(300, 300);
    grid.show();
    QScrollBar& bar = *grid.table().verticalScrollBar();
    number("generate_series(1, 99)");
    bar.setValue(50);
    number("generate_series(1, 99)");
    EXPECT_EQ(bar.value(), 50);
    number("generate_series(1, 199)");
    EXPECT_EQ(bar.value(), 0);
}

TEST_F(GridTest, TheSecondClickMeansNothingElse)
{
    QPushButton remove("삭제", &grid);
    int removed = 0;
    QObject::connect(&remove, &QPushButton::clicked,
                     [&] { number("generate_series(" + QByteArray::number(++removed) + ", 9)"); });
    remove.click();
    grid.resize(300, 340);
    remove.move(200, 300);
    test::activate(grid);
    QTest::mouseDClick(grid.windowHandle(), Qt::LeftButton, {}, remove.geometry().center());
    EXPECT_EQ(removed, 2);
    QTest::mouseClick(&remove, Qt::LeftButton);
    EXPECT_EQ(removed, 3);

    QDialog message(&grid);
    QTimer::singleShot(0, &message, &QDialog::accept);
    message.exec();
    QTest::mouseDClick(grid.table().viewport(), Qt::LeftButton, {}, {20, 60});
    EXPECT_EQ(grid.currentLine(), 0);
    QTest::mouseClick(grid.table().viewport(), Qt::LeftButton, {}, {20, 60});
    EXPECT_GT(grid.currentLine(), 0);
}
