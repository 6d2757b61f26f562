#include "common/choices.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "platform/ui/busy.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"
#include "support/report.h"
#include "support/windows.h"

#include <QBarCategoryAxis>
#include <QBarSeries>
#include <QChartView>
#include <QComboBox>
#include <QDateEdit>
#include <QGraphicsTextItem>
#include <QGroupBox>
#include <QHeaderView>
#include <QLineSeries>
#include <QRegularExpression>
#include <QScrollBar>
#include <QShortcut>
#include <QTabWidget>
#include <QTest>
#include <QTextBrowser>

using grid::Column, grid::Money, grid::Sum, test::activate;

namespace {

class Lists : public test::OneReport {
  protected:
    Lists() : test::OneReport("HEAD", {1000, 600}, &test::sharedDemo) { sell(); }
    static void sell()
    {
        tenant().script(R"(
            create temp table sold (shop, dish, hour, amt) as
            values ('강남', '국수', 9, 10), ('강남', '만두', 12, 20), ('홍대', '국수', 12, 40), ('홍대', '국수', 23, 80))");
    }
    void show(const QList<List>& lists, const QList<MakeFilter>& filters = {})
    {
        close();
        report.lists = lists;
        report.filters = filters;
        activate(open([this] { showReport(report); }));
    }
    static QList<office::Table> workbook(const QString& name)
    {
        return office::readWorkbook(workFolder("Excel") + '/' + name + ".xlsx");
    }
    static List shops()
    {
        return {.name = "Shops",
                .columns = {{"shop", "매장"}, {"amt", "금액", Money, Sum}},
                .statement = "select shop, sum(amt) as amt from sold group by shop order by shop",
                .key = {"shop"},
                .sheet = "매장",
                .remove = Removal{.statement = "delete from sold where shop = :shop",
                                  .question = "[%shop%] 삭제할까요?",
                                  .done = "삭제되었습니다."}};
    }
    static List dishes(const char* name, List::Filled filled)
    {
        return {.name = name,
                .title = "상품",
                .caption = "%shop% 상품",
                .filled = filled,
                .of = "Shops",
                .columns = {Column::tick(), {"dish", "상품"}, {"hour", "%shop% 시간"}},
                .statement = "select dish, hour from sold where shop = :shop order by hour",
                .key = {"dish", "hour"},
                .remove = Removal{"delete from sold where shop = :shop and dish = :dish and hour = :hour"}};
    }
    static MakeFilter text(const char* name)
    {
        return [name](FilterBar& bar) { return new TextFilter(bar, name, name, name, {.width = 80}); };
    }
    Report report{.name = "TfmLists", .fillsAtOnce = true};
};

TEST_F(Lists, AreFilledByTheSearchByAnotherListOrByTheirOwnButton)
{
    List again = shops(), own = shops();
    again.name = "Again";
    own.name = "Own";
    own.filled = List::ByButton;
    own.statement = "select shop, amt from sold where amt > :least";
    own.filters = {text("least")};
    own.actions = {searchList("BtnOwn", 4)};
    show({shops(), again, dishes("Followed", List::ByRow), dishes("Opened", List::ByDoubleClick), own});
    test::type(*screen, "least", "50");
    test::click(*screen, "BtnOwn");
    screen->search();
    EXPECT_EQ(screen->grid(1).lineCount(), 2);
    EXPECT_EQ(test::column(*screen, "Followed", "dish"), QStringList({"국수", "만두"}));
    EXPECT_EQ(test::column(*screen, "Own", "amt"), QStringList("80")) << "the search leaves it alone";
    test::doubleClick(*screen, "Shops", 1);
    EXPECT_EQ(test::column(*screen, "Opened", "hour"), QStringList({"12", "23"}));
}

TEST_F(Lists, OfDetailsAreNamedAfterTheirRowAndGoWithIt)
{
    show({shops(), dishes("Dishes", List::ByDoubleClick)});
    const auto* group = qobject_cast<QGroupBox*>(screen->grid(1).parentWidget());
    EXPECT_EQ(group->title(), "상품");
    test::doubleClick(*screen, "Shops", 1);
    EXPECT_EQ(group->title(), "홍대 상품");
    EXPECT_EQ(screen->grid(1).model().columns()[2].caption, "홍대 시간");
    ASSERT_TRUE(screen->remove());
    EXPECT_EQ(messages.texts, QStringList({"[홍대] 삭제할까요?", "삭제되었습니다."}));
    EXPECT_EQ(screen->grid(1).lineCount(), 0);
}

TEST_F(Lists, OpenARowOnceWhileDetailsAreReadSlowly)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    List leader = shops(), details = dishes("Dishes", List::ByRow);
    details.statement = "select dish, hour from sold, pg_sleep(0.25) where shop = :shop";
    QStringList opened;
    leader.onRow = [&](ReportScreen&, const db::Row& row, const QByteArray&) {
        opened += row.text("shop");
        tenant().query("select pg_sleep(0.25)");
    };
    show({leader, details});
    screen->search();
    QTest::qWait(100);
    QTableView& table = test::gridOf(*screen, "Shops").table();
    const auto click = [&](int line) {
        const QPoint cell = table.visualRect(table.model()->index(line, 0)).center();
        QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, cell);
        return cell;
    };
    for (int i = 0; i < 2; ++i) // as nothing happens
        QTest::mouseDClick(table.viewport(), Qt::LeftButton, {}, click(1));
    QTest::qWait(100);
    click(0);
    for (int i = 0; i < 2; ++i)
        QTest::keyClick(&table, Qt::Key_Return);
    EXPECT_EQ(opened, QStringList({"홍대", "강남"}));
}

TEST_F(Lists, OfDetailsBelongToTheRowThatIsCurrentAfterARefresh)
{
    show({shops(), dishes("Dishes", List::ByRow)});
    EXPECT_EQ(test::column(*screen, "Dishes", "hour"), QStringList({"9", "12"}));
    tenant().exec("delete from sold where shop = '강남'");
    screen->refresh();
    EXPECT_EQ(screen->grid(1).lineCount(), 0) << "nobody chose the next row";
    test::clickCell(*screen, "Shops", 0, "shop");
    EXPECT_EQ(test::column(*screen, "Dishes", "hour"), QStringList({"12", "23"}));
}

TEST_F(Lists, OfDetailsBelongToWhatTheirRowWasSearchedWith)
{
    List sold = shops();
    sold.statement =
        "select shop, 1 as amt from sold where hour >= :from::integer group by shop order by shop";
    const Report report{
        .name = "TfmLists",
        .filters = {text("from")},
        .lists = {
            sold,
            {.name = "Hours",
             .filled = List::ByDoubleClick,
             .columns = {{"hour", "%from%시부터"}},
             .statement = "select hour from sold where shop = :shop and hour >= :from::integer order by 1"}}};
    ReportScreen screen(report);
    activate(screen);
    test::type(screen, "from", "12\n");
    test::type(screen, "from", "23");
    test::doubleClick(screen, "Shops", 1);
    EXPECT_EQ(test::column(screen, "Hours", "hour"), QStringList({"12", "23"}));
    EXPECT_EQ(screen.grid(1).model().columns().first().caption, "12시부터");
}

TEST_F(Lists, KeepCursorAndTicksWhileTheyShowTheSameThing)
{
    show({shops(), dishes("Dishes", List::ByRow)});
    screen->grid(1).goTo(1);
    screen->grid(1).model().tick(0, true);
    screen->refresh(1);
    EXPECT_TRUE(screen->grid(1).model().isTicked(0));
    screen->search();
    EXPECT_EQ(screen->grid(1).currentLine(), 1);
    EXPECT_FALSE(screen->grid(1).model().isTicked(0)) << "a new search";
    screen->grid().goTo(1);
    EXPECT_EQ(screen->grid(1).currentLine(), 0) << "the dishes of another shop";
}

TEST_F(Lists, KeepTheirTicksForACorrectedRowButNotForANewOne)
{
    List list = shops();
    list.columns.prepend(Column::tick());
    list.edit = [](ReportScreen&, const std::optional<db::Row>&) { return QString("홍대"); };
    show({list});
    for (const auto& row : {screen->grid().currentRow(), std::optional<db::Row>()}) {
        screen->grid().model().tick(0, true);
        screen->edit(0, row);
        EXPECT_EQ(screen->grid().model().isTicked(0), row.has_value());
    }
}

TEST_F(Lists, AcrossStayWhereTheyWereScrolledTo)
{
    show({{.name = "Cross",
           .columns = {{"line", "줄"}},
           .across = grid::Across{.by = "hour", .caption = "%hour%시", .values = {{"amt", "", Money}}},
           .statement = "select line, hour, 1 as amt from generate_series(1, 200) line, generate_series(1, "
                        "40) hour order by 1, 2"}});
    QTableView& table = screen->grid().table();
    screen->grid().goTo(150, 30);
    table.scrollTo(table.currentIndex(), QTableView::PositionAtCenter);
    const QRect cell = table.visualRect(table.currentIndex());
    screen->refresh();
    QCoreApplication::processEvents();
    EXPECT_EQ(table.indexAt(cell.center()), screen->grid().model().index(150, 30));
    EXPECT_EQ(table.currentIndex(), screen->grid().model().index(150, 30));
}

TEST_F(Lists, AfterASaveAreSearchedWithTheFiltersAsTheyStand)
{
    List list = shops();
    list.statement =
        "select shop, sum(amt) as amt from sold where shop = :name or :name is null group by 1 order by 1";
    list.edit = [](ReportScreen&, const std::optional<db::Row>&) {
        tenant().exec("insert into sold values ('신촌', '국수', 9, 1)");
        return QString("신촌");
    };
    show({list}, {filter::textOnce("name", "Name", ""), filter::emptying(filter::day())});
    test::type(*screen, "Name", "홍대\n");
    screen->command(Tool::New);
    EXPECT_EQ(screen->grid().currentRow().value().text("shop"), "신촌");

    QTest::keyClicks(test::find(*screen, "OptionCalendar"), "20200101");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    screen->command(Tool::New);
    EXPECT_EQ(test::column(*screen, "Shops", "amt"), QStringList({"30", "2", "120"}));
}

TEST_F(Lists, LeaveNoOtherRowCurrentWhereTheFiltersHideTheSavedOne)
{
    List list = shops();
    list.edit = [](ReportScreen&, const std::optional<db::Row>&) { return QString("신촌"); };
    show({list, dishes("Dishes", List::ByRow)});
    screen->command(Tool::New);
    EXPECT_TRUE(messages.last().contains("목록에 없습니다"));
    screen->grid().setFocus(); // as after a message
    EXPECT_FALSE(screen->grid().currentRow());
    EXPECT_EQ(screen->grid(1).lineCount(), 0);
}

TEST_F(Lists, WaitUntilTheirFiltersCanReadTheirChoices)
{
    bool isRefused = false;
    const auto below = [&isRefused](const FilterBar& bar) {
        if (isRefused) throw db::Error("refused");
        return choicesOf("select distinct dish, dish from sold where shop = :shop order by 1",
                         {{"shop", bar.codeOf("shop")}});
    };
    show({{.name = "Sold",
           .columns = {{"hour", "시간"}},
           .statement = "select hour from sold where shop = :shop and dish = :dish order by 1"}},
         {filter::choice("shop", "Shop", "매장", {{"강남", "강남"}, {"홍대", "홍대"}}),
          filter::choice(
              "dish",
              {.object = "Dish", .label = "상품", .choices = below, .after = "shop", .required = "상품?"})});
    login.keepChanges();
    const db::Server server = tenant().server();
    test::loseConnection();
    test::choose(*screen, "Shop", "홍대");
    screen->search();
    tenant().open(server);
    sell();
    screen->search();
    EXPECT_EQ(messages.texts, QStringList("서버가 연결되지 않았습니다."));
    EXPECT_EQ(test::column(*screen, "Sold", "hour"), QStringList({"12", "23"}));

    isRefused = true;
    test::choose(*screen, "Shop", "강남");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0) << "these were sold elsewhere";
    isRefused = false;
    screen->search();
    EXPECT_EQ(test::column(*screen, "Sold", "hour"), QStringList("9"));
}

TEST_F(Lists, HaveColumnsThatFollowTheFilters)
{
    List list = shops();
    list.columnsFor = [](ReportScreen& screen) {
        return shops().columns.first(screen.valueOf("money") == "t" ? 2 : 1);
    };
    show({list}, {filter::flag("money", "Money", "금액")});
    EXPECT_EQ(screen->grid().model().columnCount(), 1);
    test::click(*screen, "Money");
    screen->showColumns();
    EXPECT_EQ(test::column(*screen, "Shops", "amt"), QStringList({"30", "120"}));
}

TEST_F(Lists, AreNamedAfterTheFirstOfTwoPeriods)
{
    show({shops()}, {filter::period(), filter::period({.from = "from_2", .to = "to_2", .firstDay = -9})});
    EXPECT_EQ(screen->expand("%period%"), screen->expand("%today%~%today%"));
}

TEST_F(Lists, OfDetailsAreEmptiedByASubtotal)
{
    List list = shops(), opened = dishes("Dishes", List::ByDoubleClick);
    list.breaks = {{"shop"}};
    opened.emptiedBySubtotal = true;
    show({list, opened});
    test::doubleClick(*screen, "Shops", 0);
    EXPECT_EQ(screen->grid(1).lineCount(), 2);
    test::doubleClick(*screen, "Shops", 3);
    EXPECT_EQ(screen->grid(1).lineCount(), 0);
}

TEST_F(Lists, RoundARatioOfSumsOnce)
{
    show({{.name = "Shares",
           .columns = {{"shop", "매장"},
                       Column("share", "비율", {.type = grid::Format::Number, .mostPlaces = 1})
                           .ratio("cash", "amt", 100)},
           .statement = "select '강남' as shop, 10004 as cash, 30000 as amt, 33.3467 as share",
           .breaks = {{"shop"}}}});
    EXPECT_EQ(test::column(*screen, "Shares", "share"), QStringList({"33.3", "33.3"}));
}

TEST_F(Lists, WithoutAKeyKeepTheirRowWhenSortedAndTheTourSaysSo)
{
    List keyless = shops();
    keyless.key = {};
    show({keyless, dishes("Dishes", List::ByRow)}, {text("shop")});
    emit screen->grid().table().horizontalHeader()->sectionClicked(1);
    EXPECT_EQ(screen->grid().currentLine(), 1);
    EXPECT_EQ(test::column(*screen, "Dishes", "hour"), QStringList({"9", "12"}));
    EXPECT_EQ(test::faultsOf(*screen),
              "Shops has details but no key; a field of Shops hides the filter shop");
}

TEST_F(Lists, AreSearchedByTheKeyboardAlone)
{
    report.filters = {filter::choice("kind", "Kind", "", {{"1", "one"}, {"2", "two"}}), filter::day()};
    report.lists = {{.name = "Asked",
                     .columns = {{"kind", "Kind"}},
                     .statement = "select :kind::text as kind, :day::text as day"}};
    QWidget window; // in which it is a page
    ReportScreen screen(report);
    screen.setParent(&window);
    activate(window);
    auto* kind = test::find<QComboBox>(screen, "Kind");
    EXPECT_EQ(window.focusWidget(), kind);
    QTest::keyClick(kind, Qt::Key_Down);
    QTest::keyClick(kind, Qt::Key_Return);
    EXPECT_EQ(screen.grid().currentRow()->text("kind"), "2");

    QTest::keyClick(kind, Qt::Key_Tab);
    auto* day = qobject_cast<QDateEdit*>(window.focusWidget());
    ASSERT_TRUE(day);
    QTest::keyClicks(day, "20250307");
    QTest::keyClick(day, Qt::Key_Return);
    EXPECT_EQ(screen.grid().currentRow()->text("day"), "20250307");
    screen.grid().setFocus();
    QTest::keyClick(&screen.grid().table(), Qt::Key_Tab);
    EXPECT_EQ(window.focusWidget(), kind) << "round to the first field";
}

TEST_F(Lists, LoseRowsToTheToolbarWhereTheFocusIsAllOrNone)
{
    show({shops(), dishes("Dishes", List::ByRow)});
    screen->grid(1).setFocus();
    messages.answers = {2};
    screen->command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from sold"), "4");

    screen->grid(1).model().tickAll(true);
    tenant().exec("update sold set hour = 13 where dish = '만두'");
    screen->command(Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.");
    EXPECT_EQ(test::column(*screen, "Dishes", "hour"), QStringList({"9", "13"}));
    screen->command(Tool::Delete);
    EXPECT_EQ(test::column(*screen, "Dishes", "dish"), QStringList("만두"));
}

TEST_F(Lists, TellOfAChangeThatFailed)
{
    show({shops()});
    EXPECT_FALSE(screen->write("update sold set amt = 1 / 0"));
    EXPECT_EQ(messages.texts, QStringList("저장에 실패하였습니다."));
}

TEST_F(Lists, GiveACommandNoRowThatNobodyChose)
{
    tenant().exec("insert into sold values ('신촌', '국수', 9, 1)");
    show({shops()});
    EXPECT_TRUE(screen->write("update sold set shop = '홍대' where shop = :shop"));
    EXPECT_FALSE(screen->remove());
    EXPECT_EQ(messages.texts, QStringList("목록에서 먼저 선택해주십시오."));
    screen->grid().goTo(0);
    EXPECT_TRUE(screen->remove());
    EXPECT_EQ(screen->grid().currentRow().value().text("shop"), "홍대") << "to delete one after the other";
}

TEST_F(Lists, HaveButtonsWithConditionsAndKeysThatTheMainWindowLeavesToThem)
{
    int printed = 0, byToolbar = 0;
    report.filters = {text("word")};
    report.lists = {shops()};
    report.actions = {
        {.name = "BtnPrint", .run = [&](auto&) { ++printed; }, .key = Qt::Key_F5, .enabled = hasRow()},
        {.name = "BtnLabels", .shown = [](auto&) { return false; }}};
    report.fillsAtOnce = false;
    QWidget window;
    for (const QKeySequence& key : {QKeySequence(Qt::Key_F5), QKeySequence(Qt::CTRL | Qt::Key_Delete)})
        new QShortcut(key, &window, &window, [&] { ++byToolbar; });
    ReportScreen screen(report);
    screen.setParent(&window);
    activate(window);
    EXPECT_FALSE(test::find(screen, "BtnLabels")->isVisible());
    QTest::keyClick(window.windowHandle(), Qt::Key_F5);
    EXPECT_EQ(printed, 0);
    screen.search();
    QTest::keyClick(window.windowHandle(), Qt::Key_F5);
    EXPECT_EQ(printed, 1);

    test::find(screen, "word")->setFocus();
    QTest::keyClick(window.windowHandle(), Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(byToolbar, 0);
    screen.grid().setFocus();
    QTest::keyClick(window.windowHandle(), Qt::Key_Delete, Qt::ControlModifier);
    screen.hide();
    QTest::keyClick(window.windowHandle(), Qt::Key_F5);
    EXPECT_EQ(byToolbar, 2);
}

using CrossTables = Lists;

// With what belongs to a cell.
static QList<List> hours()
{
    return {{.name = "Hours",
             .columns = {{"dish", "상품"}},
             .across = grid::Across{.by = "hour",
                                    .caption = "%hour%시",
                                    .values = {{"amt", "", Money, Sum}},
                                    .total = "합계",
                                    .zeroes = true},
             .heads = "select unnest(array[23, 0]) as hour",
             .statement = "select * from sold order by shop, dish",
             .key = {"dish"},
             .pages = grid::Pages{"shop", "%shop%점"},
             .frozen = 1,
             .excel = "시간대(%word%)",
             .heading = "%word% %shop%"},
            {.name = "Cell",
             .filled = List::ByDoubleClick,
             .columns = {{"cell", "칸"}},
             .statement = "select concat(:shop::text, :dish::text, :hour::text) as cell",
             .band = 1}};
}

TEST_F(CrossTables, OpenWhatBelongsToACell)
{
    show(hours(), {text("word")});
    test::find<QTabBar>(*screen, "pages")->setCurrentIndex(1);
    test::doubleClick(*screen, "Hours", 0, "amt@23");
    EXPECT_EQ(test::cell(*screen, "Cell", 0, "cell"), "홍대국수23");
    test::picture(*screen, "lists_pages");
}

TEST_F(CrossTables, OnPagesBecomeSheetsNamedAfterWhatWasSearched)
{
    show(hours(), {text("word")});
    test::type(*screen, "word", "봄\n");
    test::type(*screen, "word", "여름");
    screen->command(Tool::Excel);
    const auto sheets = workbook("시간대(봄)");
    ASSERT_EQ(sheets.size(), 2);
    EXPECT_EQ(sheets[1].name, "홍대점");
    EXPECT_EQ(sheets[1].rows, (QList<QStringList>{{"봄 홍대"},
                                                  {"상품", "23시", "0시", "12시", "합계"},
                                                  {"국수", "80", "0", "40", "120"},
                                                  {"합계", "80", "0", "40", "120"}}));
}

TEST_F(Lists, BehindATabAreReadWhenItComesToTheFrontOrIntoTheWorkbook)
{
    List first = shops(), second = shops(), third = shops();
    first.tab = "하나";
    second.name = "Second";
    second.tab = "둘";
    second.statement = "select :word::text as shop, 1 as amt";
    third.tab = third.sheet = "셋";
    report.excel = "탭";
    show({first, second, third}, {text("word")});
    test::type(*screen, "word", "봄\n");
    EXPECT_EQ(screen->grid(1).lineCount(), 0);
    test::type(*screen, "word", "여름");
    test::find<QTabWidget>(*screen, "PageControl1")->setCurrentIndex(1);
    EXPECT_EQ(test::column(*screen, "Second", "shop"), QStringList("봄"));
    test::picture(*screen, "lists_tabs");
    screen->command(Tool::Excel);
    ASSERT_EQ(workbook("탭").size(), 3);
    EXPECT_EQ(workbook("탭").last().rows.last(), QStringList({"합계", "150"}));
}

TEST_F(Lists, OfTwoReportsShareAWindowItsToolbarAndAWorkbook)
{
    const Report one{.name = "TabOne", .title = "하나", .lists = {shops()}, .fillsAtOnce = true};
    const Report two{
        .name = "TabTwo", .title = "둘", .lists = {shops()}, .tools = Tool::Refresh | Tool::Delete};
    ReportTabs tabs(Reports{"TfmTabs", "탭", {one, two}, "둘 다"});
    EXPECT_FALSE(tabs.tools().testFlag(Tool::Delete));
    tabs.showTab(1);
    EXPECT_TRUE(tabs.tools().testFlag(Tool::Delete));
    tabs.command(Tool::Refresh);
    tabs.command(Tool::Excel);
    EXPECT_EQ(workbook("둘 다").size(), 2);
}

TEST_F(Lists, InADialogBelongToTheRowThatOpenedIt)
{
    report.title = "%shop% 상품";
    report.lists = {{.name = "Dishes",
                     .columns = {{"dish", "상품"}},
                     .statement = "select dish from sold where shop = :shop order by dish",
                     .pane = pane::text("Memo", "내용", "dish")}};
    report.fillsAtOnce = true;
    ReportDialog dialog(report, nullptr, db::Rows::of({"shop"}, {{"강남"}}).first());
    EXPECT_EQ(dialog.windowTitle(), "강남 상품");
    dialog.report().grid().goTo(1);
    EXPECT_EQ(test::find<QTextBrowser>(dialog, "Memo")->toPlainText(), "만두");
    test::picture(dialog, "lists_dialog");
}

class Charts : public Lists {
  protected:
    void draw(const Chart& chart,
              const char* statement =
                  "select *, amt * 123456 as money, date '2020-01-01' + amt * amt as day from sold")
    {
        show({{.name = "Sold", .columns = {{"shop", "매장"}}, .statement = statement, .charts = {chart}}});
        test::picture(*screen, QString("lists_%1").arg(chart.name));
    }
    const QChart& chart() const { return *screen->findChild<QChartView*>()->chart(); }
};

TEST_F(Charts, KeepEqualLabelsApartAndSwitchTheirMarks)
{
    draw({.name = "Bars",
          .label = "shop",
          .series = {{"money"}},
          .marks = true,
          .marksSwitch = {"OptionView", "금액 표시"}});
    EXPECT_EQ(qobject_cast<QBarCategoryAxis*>(chart().axes(Qt::Horizontal).first())->count(), 4);
    test::click(*screen, "OptionView");
    EXPECT_FALSE(qobject_cast<QBarSeries*>(chart().series().first())->isLabelsVisible());
}

TEST_F(Charts, AreDrawnForEachShop)
{
    draw({.name = "Each",
          .title = "%shop%",
          .kind = Chart::LyingBars,
          .label = "dish",
          .series = {{"hour"}},
          .each = "shop"});
    EXPECT_EQ(screen->findChildren<QChartView*>().size(), 2);
}

TEST_F(Charts, LayDaysToScaleAndSwitchTheirLines)
{
    draw({.name = "Lines",
          .kind = Chart::Lines,
          .label = "day",
          .series = {{"money", "금액"}, {"hour", "시간", false}},
          .seriesSwitch = {"Option", "그래프 선택"}});
    test::click(*screen, "Option_hour");
    EXPECT_EQ(chart().series().size(), 2);
    const QList<QPointF> points = qobject_cast<QLineSeries*>(chart().series().first())->points();
    EXPECT_NEAR((points[2].x() - points[1].x()) / (points[1].x() - points[0].x()), 4, 0.01); // days, not rows
}

TEST_F(Charts, ShowTheNameAndAmountOfEveryBarHoweverManyThereAre)
{
    for (const int count : {10, 40, 300}) {
        report.given = {{"count", count}};
        draw({.name = "Bars", .title = "매출", .label = "shop", .series = {{"amt", "합계"}}, .marks = true},
             R"(select '가산디지털' || n || '점' as shop, 72839040 - n * 1001 as amt
                from generate_series(1, :count::int) n)");
        screen->resize(1280, 330);
        const auto& view = *screen->findChild<QChartView*>();
        auto& scroll = *test::find<QScrollBar>(*screen, "bars");
        QSet<QString> read;
        for (int first = 0; first < count; first += scroll.pageStep()) {
            scroll.setValue(first);
            QTest::qWait(20);
            QList<QRectF> taken;
            for (QGraphicsItem* item : view.items()) {
                const auto* text = qgraphicsitem_cast<QGraphicsTextItem*>(item);
                if (!text || !text->isVisible() ||
                    !text->toPlainText().contains(QRegularExpression("점|^72")))
                    continue;
                const QRectF place = text->sceneBoundingRect().adjusted(1, 1, -1, -1);
                const bool isFree =
                    std::ranges::none_of(taken, [&](const QRectF& other) { return other.intersects(place); });
                if (isFree && view.sceneRect().contains(place)) read += text->toPlainText();
                taken += place;
            }
        }
        test::picture(*screen, QString("lists_bars_%1").arg(count));
        EXPECT_EQ(read.size(), 2 * count);
    }
}

} // namespace
