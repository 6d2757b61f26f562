#include "fixture.h"
#include "support/chain.h"

namespace {

// Of 소주, before, on and after 10 February 2020. 행주 has never moved.
class Movements : public StoreStock {
  protected:
    Movements()
    {
        ask("delete from erp_material_day_sum where store_idx = :store and mat_in_cd = '0005' returning 1");
        ask("call move_store_material(:store, '0101', '2020-01-31', received => 7)");
        ask("call move_store_material(:store, '0101', '2020-02-10', received => 100, returned => 8, "
            "corrected => -2, sold => 30, sold_for => 46000, moved_in => 5, moved_out => 1)");
        ask("call move_store_material(:store, '0101', '2020-03-06', received => 500)");
    }
};

} // namespace

TEST_F(Movements, OfAPeriodStandBetweenTheStocksAroundIt)
{
    open(ShowCollectpayDaySearchForm);
    test::type(*screen, "EditMatNMSh", "소주");
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 2, 1}, {2020, 3, 5});
    screen->search();
    test::workBeside("erp_material_collectpay_temp", "group_idx", "last_qty");
    screen->refresh();
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "자재명 소주|규격 1병|단위 개|전일재고 7.0|입고수량 100.0|입고금액 150,000.00|"
              "판매수량 30.0|판매금액 46,000.00|반품수량 8.0|반품금액 12,000.00|조정수량 2.0|"
              "조정금액 3,000.00|현재고 71.0|현재고금액 106,500.00");
    EXPECT_EQ(screen->grid().lineCount(), 1);
}

TEST_F(Movements, UntilADayMakeItsStock)
{
    const auto search = [&](void (*show)(), const QDate& day) {
        open(show);
        test::type(*screen, "EditMatNMSh", "소주");
        screen->filters().find<DayFilter>()->setDay(day);
        screen->search();
        EXPECT_EQ(screen->grid().lineCount(), 1);
        return test::captioned(*screen, first, 0);
    };
    EXPECT_EQ(search(ShowMaterialManagementForm, {2020, 2, 10}),
              "자재명 소주|바코드 S10101|규격 1병|단위 개|원가 1,500.00|현재고 71.0|실사재고 71.0|"
              "조정값 0.0|수정  |이력1 " +
                  day(0) + " 자재입고 FROM 120.0 TO 220.0|이력2 " + day(12) + " 자재입고 FROM 0.0 TO 120.0");
    EXPECT_EQ(search(ShowNowMaterialSearchForm, {2020, 3, 5}),
              "자재명 소주|규격 1병|단위 개|적정재고 40.0|재고수량 71.0|재고금액(매입가) 106,500.00|"
              "재고금액(판매가) 355,000.00");
    EXPECT_EQ(test::captioned(*screen, first, -1),
              "재고수량 71|재고금액(매입가) 106,500|재고금액(판매가) 355,000");
}

TEST_F(StoreStock, OneChainListsOnlyWhatItsTillsSell)
{
    open(ShowNowMaterialSearchForm);
    screen->search();
    EXPECT_TRUE(test::column(*screen, first, "mat_in_name").contains("대파")) << "others list what they buy";
    tenant().exec("update pi_master set inv_yn = 'Y'"); // in every store
    test::giveFranchiseKey("F12092000001");
    open(ShowNowMaterialSearchForm);
    screen->search();
    EXPECT_EQ(test::column(*screen, first, "mat_in_name"), (QStringList{"병맥주", "사이다", "소주"}));
    ask("update pi_master set virtual = case prod_cd when '000017' then 'N' else 'Y' end where store_idx = "
        ":store returning 1");
    screen->search();
    EXPECT_EQ(test::column(*screen, first, "mat_in_name"), QStringList{"소주"});
    ask("update pi_master set inv_yn = 'N' where store_idx = :store returning 1");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(Movements, WhatNeverMovedStandsWithZeros)
{
    for (const auto& [show, neverMoved] :
         {std::pair(&ShowCollectpayDaySearchForm,
                    "자재명 행주|규격 1개|단위 개|전일재고 0.0|입고수량 0.0|입고금액 0.00|판매수량 0.0|"
                    "판매금액 0.00|반품수량 0.0|반품금액 0.00|조정수량 0.0|조정금액 0.00|현재고 0.0|"
                    "현재고금액 0.00"),
          {&ShowNowMaterialSearchForm, "자재명 행주|규격 1개|단위 개|적정재고 10.0|"},
          {&ShowMaterialManagementForm,
           "자재명 행주|바코드 S10005|규격 1개|단위 개|원가 7,700.00|현재고 0.0|실사재고 0.0|조정값 0.0|"}}) {
        open(show);
        screen->search();
        const QString cloth = test::captioned(*screen, first, lineOf("행주"));
        EXPECT_TRUE(cloth.startsWith(neverMoved)) << cloth.toStdString();
    }
}
