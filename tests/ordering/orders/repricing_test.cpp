#include "order_road.h"

#include "common/options.h"
#include "ordering/orders/cost_histories.h"

// T1 is open and T2 being entered. Now both materials cost 1,000, one of them with its tax.
class Repricing : public OrderRoad {
  protected:
    Repricing()
    {
        test::asMaker(R"(
            update directory.edm_store_erp set chulgodanga_type = '3';
            update ecm_jaje_master set release_price3 = 1000, tax_sw = case jaje_name when '무' then '0' else '2' end
            where franchise_idx = 'F11062000001';
            update ecm_jaje_master set release_price3 = 7 where franchise_idx = 'FX';
            update erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T2')");
    }
    static QString reprice() { return ask("select reprice_orders('{T1,T2}', :franchise, :user)"); }
    static QString group()
    {
        return ask("select coalesce(group_idx, 'none') from erp_store_balju where balju_idx = 'T1'");
    }
    // The lines of T1, which have changed today.
    static QString history()
    {
        QString listed;
        test::whenDialogOpens([&](QWidget& history) {
            listed = test::captioned(history, "DBAdvGrid1", 0).section('|', 3);
            history.close();
        });
        ShowOrderCostHistory("T1");
        return listed;
    }
};
using RepricingBesideOthers = Repricing;

TEST_F(RepricingBesideOthers, ChangesTickedOrdersThatAreNotConfirmed)
{
    ReportScreen& screen = list();
    tick(screen, {"T1", "T2", "T3", "T4"});
    const QString question =
        "선택하신 전표의 자재 단가를 적용하시겠습니까?\n확정된 전표 1건은 변경되지 않습니다.";
    messages.answers = {2};
    EXPECT_EQ(press("BtnJajeCostApply"), question);
    {
        const test::Rival rival(login.database,
                                "update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'T4'");
        EXPECT_EQ(press("BtnJajeCostApply"), question + "|2 건이 적용되었습니다.");
    }
    EXPECT_EQ(test::column(screen, "GridStoreBalju", "TOTAL_SUM"),
              QStringList({"5,500", "5,500", "3,100", "3,100"}));
}

TEST_F(Repricing, KeepsWhoStillEditsTheOldPricesFromSaving)
{
    reprice();
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', balju_idx, upd_date::date = current_date, reg_date), ', "
                  "' order by balju_idx) "
                  "from erp_store_balju where balju_idx like 'T_' and group_idx is not null"),
              "T1 t, T2 t");
}

TEST_F(Repricing, LeavesAnOrderWhosePricesAreStillThose)
{
    reprice();
    const QString before = group();
    goTo(list(), "T1");
    EXPECT_TRUE(press("BtnJajeCostApply").endsWith("|0 건이 적용되었습니다."));
    EXPECT_EQ(group(), before) << "who edits it can go on";
}

TEST_F(Repricing, FindsTheTaxWithinThePrice)
{
    reprice();
    EXPECT_EQ(ask("select money_sum, tax_sum from erp_store_balju_list where balju_list_idx = 'T12'"),
              "1818.18,181.82");
    EXPECT_EQ(ask("select money_sum, tax_sum from erp_store_balju where balju_idx = 'T1'"), "2818.18,281.82");
}

TEST_F(Repricing, KeepsThePriceOfWhatHasNoneToday)
{
    for (const char* none : {"null", "0"}) {
        test::asMaker(QByteArray("update directory.edm_store_erp set chulgodanga_type = '4'; "
                                 "update ecm_jaje_master set release_price4 = ") +
                      none);
        reprice();
        EXPECT_EQ(
            ask("select release_price, total_sum from erp_store_balju_list where balju_list_idx = 'T11'"),
            "1000,1100")
            << none;
    }
}

TEST_F(Repricing, IsListedForTheCurrentOrderOrAll)
{
    reprice();
    tenant().exec(R"(
        update elg_store_balju_cost_change
        set reg_date = reg_date - case when balju_idx = 'T1' then 1 when balju_list_idx = 'T21' then 2 else 0 end * interval '1 day')");
    goTo(list(), "T1");
    test::whenDialogOpens([](QWidget& history) {
        test::picture(history, "repricings");
        EXPECT_EQ(test::column(history, "DBAdvGrid1", "price") +
                      test::column(history, "DBAdvGrid1", "new_price"),
                  QStringList({"2,000", "1,000"}));
        test::choose(history, "OptionJeonpyo", "전체 전표");
        EXPECT_EQ(test::column(history, "DBAdvGrid1", "balju_idx").filter("T"), QStringList({"T1", "T2"}))
            << "since yesterday";
        const int bean = test::gridOf(history).model().find({{"balju_idx", "T2"}, {"jaje_name", "누리된장"}});
        EXPECT_EQ(test::captioned(history, "DBAdvGrid1", bean).section('|', 3),
                  "자재명 누리된장|단가 2,000|변경단가 1,000|변경구매단가 38,000|금액 4,000|변경금액 "
                  "1,818|부가세 400|변경부가세 182|합계 4,400|변경합계 2,000|작업자 김하늘");
        history.close();
    });
    test::click(*screen, "BtnJajeCostHistory");
}

TEST_F(Repricing, IsListedWithTheAmountsThatEachLoginMaySee)
{
    reprice();
    for (const auto& [id, expected] :
         {std::pair("CENTER1", "자재명 누리된장|단가 0|변경단가 0|변경구매단가 0|금액 0|변경금액 0|부가세 "
                               "0|변경부가세 0|합계 0|변경합계 0|작업자 김하늘"),
          std::pair("CENTER2", ""), std::pair("HEADSTORE", "")}) {
        become(id);
        EXPECT_EQ(history(), expected) << id;
    }
    test::giveFranchiseKey("F12022400001");
    CenterPurchaseShowMoneyOption.set(1);
    become("CENTER1");
    EXPECT_EQ(history(), "자재명 누리된장|단가 2,000|변경단가 1,000|변경구매단가 0|금액 4,000|변경금액 "
                         "1,818|부가세 400|변경부가세 182|합계 4,400|변경합계 2,000|작업자 김하늘")
        << "what a store pays, but not what head office does";
}

// T1 is a gift, T2 sold at a discount: 700 for a half box of paste.
class RepricedKinds : public OrderRoad {
  protected:
    RepricedKinds()
    {
        test::asMaker(R"(
            update directory.edm_store_erp set operate_gubun = '가맹';
            update ecm_jaje_master set release_price6 = 0, release_price7 = 100, buy_price1 = 70, buy_price2 = 50, tax_sw = '0';
            update erp_store_balju set jeonpyo_kind = case balju_idx when 'T1' then 'H' else 'I' end where balju_idx in ('T1', 'T2');
            update ecm_jaje_master set release_price7 = 1400, box_qty = 1 where jaje_name = '누리된장';
            update erp_store_balju_list set unit_gubun = 'W', unit_qty = 7 where balju_list_idx = 'T22')");
        reprice();
    }
    static QString reprice() { return ask("select reprice_orders('{T1,T2}', :franchise, :user)"); }
};

TEST_F(RepricedKinds, KeepToTheirOwnPrices)
{
    const auto costs = [](const char* line) {
        return ask("select 'total', o.total_sum, 'bought at', buy_price1, buy_price2 from erp_store_balju o "
                   "join erp_store_balju_list using (balju_idx) where balju_list_idx = :line",
                   {{"line", line}});
    };
    EXPECT_EQ(costs("T11"), "total,0.00,bought at,0,0");
    EXPECT_EQ(costs("T21"), "total,880.00,bought at,50,70")
        << "100 for a box and 700 for a half, and their tax";
}

TEST_F(RepricedKinds, ChangeWithTheirTaxAndPurchasePricesToo)
{
    const auto gift = [] { return ask("select group_idx from erp_store_balju where balju_idx = 'T1'"); };
    const QString before = gift();
    for (const auto& [change, lines] : {std::pair("buy_price2 = 51", "2"), {"buy_price1 = 71", "2"}}) {
        tenant().exec(QByteArray("update ecm_jaje_master set ") + change);
        EXPECT_EQ(reprice(), lines) << change << ", which a gift doesn't have";
        EXPECT_EQ(gift(), before) << "who edits it can go on";
    }
    tenant().exec("update ecm_jaje_master set tax_sw = '1'");
    EXPECT_EQ(reprice(), "4");
}
