#include "common/rooms.h"
#include "march.h"
#include "platform/office/reader.h"
#include "platform/print/printers.h"
#include "support/captions.h"

#include <QHeaderView>

static const char* const statement = "AdvStringGrid1";

class MonthlyProfit : public March {
  protected:
    // The sales and outlays of the 5th are already those of the 1st.
    MonthlyProfit()
    {
        test::asMaker("update os_pay set sal_ymd = '20120301' where sal_ymd = '20120305'; "
                      "update erp_daily_maintenance_fee set reg_dt = '20120301' where reg_dt = '20120305'");
    }
    const Screen& of(QDate month, const QString& store = "강남점")
    {
        return search(room::windowOf("MENU_FMPROFLOSSMONTHLY"), month, store);
    }
    const QDate march = {2012, 3, 10}, april = {2012, 4, 1};
};

TEST_F(MonthlyProfit, StandsBesideTheMonthBefore)
{
    const Screen& screen = of(march);
    EXPECT_EQ(test::captioned(screen, statement, 1),
              "항 목 카드|매출 및 금액 전 월 20,000원|매출 및 금액 금 월 "
              "42,000원|비 율 전 월 74.07%|비 율 금 월 63.64%");
    EXPECT_EQ(line(screen, statement, 4), "소스류|0원|5,000원|0%|62.5%|");
    EXPECT_EQ(line(screen, statement, 5), "채소|700원|3,000원|100%|37.5%|");
    EXPECT_EQ(line(screen, statement, 9), "5.경상 이익|26,300원|56,000원|100%|100%|");
}

TEST_F(MonthlyProfit, KeepsTheOrderOfItsItems)
{
    const Screen& screen = of(march);
    emit test::gridOf(screen, statement).table().horizontalHeader()->sectionClicked(1);
    EXPECT_EQ(test::column(screen, statement, "TYPE_NM").join('|'),
              "1.매출|카드|현금|2.재료매입|소스류|채소|3.매출 총 이익|4.일반 관리비|전기요금|5.경상 이익");
}

TEST_F(MonthlyProfit, AddsUpAllStores)
{
    EXPECT_EQ(test::column(of(march, ""), statement, "CURR_MEACHUL").join('|'),
              "190,000원|42,000원|148,000원|8,090원|5,090원|3,000원|181,910원|2,090원|2,090원|179,820원");
}

TEST_F(MonthlyProfit, HasItsItemsWithoutAnyEntry)
{
    const Screen& screen = of({2011, 1, 1});
    EXPECT_EQ(test::column(screen, statement, "TYPE_NM").join('|'),
              "1.매출|카드|현금|2.재료매입|재료|기타|3.매출 총 이익|4.일반 관리비|급여|기타|5.경상 이익");
    EXPECT_EQ(line(screen, statement, 1), "카드|0원|0원|0%|0%|");
    EXPECT_EQ(line(screen, statement, 4), "재료|0원|0원|0%|0%|");
}

TEST_F(MonthlyProfit, KeepsItemsThatOnlyTheMonthBeforeHas)
{
    const Screen& screen = of(april);
    EXPECT_EQ(line(screen, statement, 1), "카드|42,000원|0원|63.64%|0%|");
    EXPECT_EQ(line(screen, statement, 5), "채소|3,000원|0원|37.5%|0%|");
}

TEST_F(MonthlyProfit, IsPrintedOnceThereIsAPrinter)
{
    const Screen& screen = of(april);
    const QTemporaryDir jobs;
    printing::divertJobs(jobs.path(), {});
    test::click(screen, "btnPrint");
    printing::divertJobs(jobs.path(), {"사무실"});
    test::click(screen, "btnPrint");
    EXPECT_EQ(said(), "프린터가 없습니다.|인쇄가 완료 되었습니다.");
    const QString paper = printed(jobs);
    EXPECT_TRUE(paper.contains("강남점") && paper.contains("2012년04월") && paper.contains("42,000원"))
        << qPrintable(paper);
}

TEST_F(MonthlyProfit, IsExportedUnderItsMonth)
{
    of(april);
    command(Tool::Excel);
    said();
    const office::Table book =
        office::readWorkbook(workFolder("Excel") + "/손익계산서 월보(201204).xlsx").first();
    EXPECT_EQ(book.rows.last().join('|'), "5.경상 이익|56000|4880|100|100");
}
