#include "components/controls/key_pages.h"
#include "components/controls/month_calendar.h"
#include "components/controls/RkImgButton.h"
#include "platform/print/list.h"
#include "platform/print/preview.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QLabel>
#include <QTest>
#include <QTextDocumentFragment>

static QString shown(const QWidget& calendar, const char* cell)
{
    return QTextDocumentFragment::fromHtml(test::find<QLabel>(calendar, cell)->text())
        .toPlainText()
        .simplified();
}

TEST(MonthCalendar, ChoosesADayAndKnowsItsNote)
{
    MonthCalendar calendar(
        {.day = QDate(2024, 1, 31), .marks = [](QDate first) {
             return QMap<QDate, MonthCalendar::Mark>{{first, {Qt::red, first.toString("M월")}}};
         }});
    calendar.show();
    test::click(calendar, "BtnNext");
    EXPECT_EQ(calendar.day(), QDate(2024, 2, 29));
    test::picture(calendar, "MonthCalendar");
    QTest::mouseClick(test::find(calendar, "Label4"), Qt::LeftButton); // before the first, a Thursday
    EXPECT_EQ(calendar.day(), QDate(2024, 2, 29));
    QTest::mouseClick(test::find(calendar, "Label5"), Qt::LeftButton);
    EXPECT_EQ(calendar.mark().note, "2월");
    test::click(calendar, "BtnToday");
    EXPECT_EQ(calendar.day(), QDate(2024, 1, 31));
}

TEST(MonthCalendar, SumsWeeksWeekdaysAndTheMonth)
{
    MonthCalendar calendar({.figures = {{"amount", "매출: ", Qt::red}, {"amount", "현금: ", Qt::blue}}});
    // Six weeks, from a Saturday to a Monday.
    calendar.setFigures(
        QDate(2025, 3, 1),
        db::Rows::of({"day", "amount"},
                     {{"20250301", "1000"}, {"2025-03-02", "20"}, {"20250308", "300"}, {"20250331", "-4"}}));
    calendar.resize(960, 560);
    test::picture(calendar, "MonthFigures");
    EXPECT_EQ(shown(calendar, "Label1"), "");
    EXPECT_EQ(shown(calendar, "Label7"), "1 매출: 1,000 현금: 1,000");
    EXPECT_EQ(shown(calendar, "WeekSum2"), "매출: 320 현금: 320");
    EXPECT_EQ(shown(calendar, "Label49"), "매출: 1,300 현금: 1,300");
    EXPECT_EQ(shown(calendar, "WeekSum7"), "매출: 1,316 현금: 1,316");
    EXPECT_EQ(std::get<db::Decimal>(calendar.sheet("3").rows.last().cells.last().content), db::Decimal(1316));
}

TEST(KeyPages, TurnRoundAndChooseTheFirstRealKey)
{
    KeyPages pages({"Key", "Left", "Right", 2, 3, true});
    QList<KeyPages::Key> keys;
    for (int i = 0; i < 7; ++i)
        keys += {.code = QString::number(i), .text = QString("분류 %1").arg(i), .isBlank = i == 5};
    pages.setKeys(keys);
    pages.resize(260, 180);
    pages.show();
    EXPECT_EQ(pages.chosenCode(), "0");
    test::click(pages, "Left");
    EXPECT_EQ(pages.chosenCode(), "6");
    EXPECT_FALSE(test::find(pages, "Key03")->isEnabled());

    pages.setRows(2);
    EXPECT_EQ(pages.pageCount(), 3);
    test::click(pages, "Right");
    test::click(pages, "Key02");
    test::picture(pages, "KeyPages");
    EXPECT_EQ(pages.chosenCode(), "4");
    EXPECT_FALSE(test::find<TRkImgButton>(pages, "Key02")->ButtonUpState());
    EXPECT_TRUE(test::find<TRkImgButton>(pages, "Key01")->ButtonUpState());
}

TEST(PrintedList, RepeatsCaptionsAndSumsEachPage)
{
    office::Sheet table{.name = "", .columns = {{"품명", 30}, {"금액", 10, {.format = "#,##0.#\"원\""}}}};
    table.next = [row = 0](office::Row& next) mutable {
        next.cells = {{QString("자재 %1").arg(++row)}, {db::Decimal(1000)}};
        return row <= 50;
    };
    printing::List list{
        .title = "재고현황", .left = "누리봄", .right = "2025-03-01", .tables = {table}, .pageSums = {1}};
    const auto textsOf = [](const printing::Page& page) {
        QStringList texts;
        for (const printing::Text& text : page.texts)
            texts += text.text;
        return texts;
    };
    const printing::Document document = printing::documentOf(list);
    ASSERT_EQ(document.pageCount(), 2);
    qsizetype printed = 0;
    for (const int page : {0, 1}) {
        const QStringList texts = textsOf(document.page(page));
        printed += texts.count("1,000원");
        EXPECT_TRUE(texts.contains("품명"));
        EXPECT_EQ(texts.value(texts.indexOf("누  계") + 1), QString("%1,000원").arg(texts.count("1,000원")));
    }
    EXPECT_EQ(printed, 50);

    table.title = "2. 매입";
    list.tables += table;
    list.fitsOnePage = true;
    printing::PageView view;
    view.setDocument(printing::documentOf(list));
    view.resize(800, 1100);
    test::picture(view, "PrintedList");
    ASSERT_EQ(view.document().pageCount(), 1);
    EXPECT_EQ(textsOf(view.document().page(0)).count("1,000원"), 100);
}

TEST(PrintedList, BreaksLongNotesIntoLinesThatCanBeRead)
{
    const QString note = QString("냉장고 수리비와 출장비 ").repeated(5);
    office::Sheet table{.name = "", .columns = {{"품명", 40}, {"비고", 10}}};
    table.rows = QList<office::Row>(30, {{{QString("수리")}, {note}}});
    printing::PageView view;
    view.setDocument(printing::documentOf({.title = "일보", .tables = {table}}));
    view.resize(800, 1100);
    test::picture(view, "PrintedNotes");
    int notes = 0;
    for (int page = 0; page < view.document().pageCount(); ++page)
        for (const printing::Text& text : view.document().page(page).texts) {
            notes += text.text == note;
            EXPECT_GE(text.height, 7 * printing::Point);
            EXPECT_LT(text.box.bottom(), view.document().size().height());
        }
    EXPECT_EQ(notes, 30);
}
