#include "common/rooms.h"
#include "fixture.h"

namespace {

// In February 2020, 누리된장 moved in each way, and no other material.
class Movements : public Stock {
  protected:
    Movements()
    {
        test::asMaker(QString(R"(
        update ecm_jaje_master set release_price1 = 14000, release_price3 = 28000, buy_price1 = 7000 where jaje_name = '누리된장';
        update directory.edm_store_erp set chulgodanga_type = '3' where erp_store_idx = '%1')")
                          .arg(storeKey(gangnam))
                          .toUtf8());
        neighbour_.emplace();
    }
    QString line(const char* item, QDate to, const QString& unit = "중량단위")
    {
        open(room::windowOf(item));
        if (auto* period = screen->filters().find<PeriodFilter>())
            period->setPeriod({2020, 2, 1}, to);
        else
            screen->filters().find<DayFilter>()->setDay(to);
        for (const char* units : {"OptionBoxUnit", "OptionUnitGb"})
            if (screen->findChild<QWidget*>(units)) test::choose(*screen, units, unit);
        for (const char* stocks : {"OptionJegoCheck", "OptionJegoState"})
            if (screen->findChild<QWidget*>(stocks)) test::choose(*screen, stocks, "전체");
        screen->search();
        EXPECT_EQ(test::faultsOf(*screen), "");
        EXPECT_EQ(test::column(*screen, firstGrid(), "jaje_name").count(paste), 1) << item;
        if (screen->grid().lineCount() > 1) {
            EXPECT_EQ(shown(rice).count('|'), shown(paste).count('|')) << "zeros where nothing moved";
        }
        return shown(paste);
    }

    const QDate until{2020, 3, 5}, counted{2020, 2, 10};
    const QString material =
        "대분류 김치·장류|중분류 장류|소분류 된장|품명 누리된장|자재코드 10014|관리코드 M10014"
        "|바코드 8800888801148|규격 14kg|";
    // On that day, when it had never moved.
    void countRice()
    {
        test::typeCell(*screen, firstGrid(), lineOf(rice, firstGrid()), "silsa_qty", "5");
        press("BtnSave");
        EXPECT_EQ(figure(rice, "late_qty"), 5);
    }

  private:
    std::optional<test::Neighbour> neighbour_;
};

class MovementsOfAStore : public Movements {
  protected:
    MovementsOfAStore()
    {
        become("STORE1");
        tenant().exec(R"(
        insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                                             bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum,
                                             pos_etc_sale_qty, pos_etc_sale_sum, trans_in_qty, trans_in_sum, trans_out_qty,
                                             trans_out_sum, recalc_qty, recalc_sum)
        values (:store, :code, '2020-01-31', 7, 71, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
               (:store, :code, '2020-02-10', 100, 910, 30, 301, 1, 12, 8, 83, 4, 45, 5, 56, 9, 97, 3, 38, -2, -29),
               (:store, :code, '2020-03-06', 500, 600, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0))",
                      {{"store", GetStoreIdx()}, {"code", code(paste)}});
        // This chain doesn't show what was produced.
        tenant().exec(R"(
        insert into erp_jaje_recipe_product (ejrp_idx, store_idx, base_day, recipe_group_idx, prod_cd, product_qty, discard_qty)
        select 'P', :store, '2020-02-10', group_idx, prod_cd, 9, 9 from erp_jaje_recipe_group where jaje_code = :code)",
                      {{"store", GetStoreIdx()}, {"code", code(paste)}});
    }
};

class MovementsOfTheCentres : public Movements {
  protected:
    MovementsOfTheCentres()
    {
        tenant().exec(R"(
        insert into erp_store_balju_day_sum (franchise_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                                             bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum)
        values (:franchise, :code, '2020-01-31', 7, 71, 0, 0, 0, 0, 0, 0, 0, 0),
               (:franchise, :code, '2020-02-10', 100, 910, 30, 301, 1, 12, 8, 83, 4, 45))",
                      {{"franchise", GetFranchiseIdx()}, {"code", code(paste)}});
        tenant().exec(
            R"(insert into erp_center_mat_day_sum (franchise_idx, mat_in_cd, base_day, recalc_qty, recalc_sum)
                     values (:franchise, :code, '2020-02-10', -2, -29))",
            {{"franchise", GetFranchiseIdx()}, {"code", code(paste)}});
    }
};

} // namespace

TEST_F(MovementsOfAStore, FillItsLedgerInKgOrBoxes)
{
    EXPECT_EQ(
        line("MENU_MIL_SUBUL", until),
        material +
            "발주단위 통|중량단위 kg|전일재고수량 7|전일재고금액 15,400|당일입고수량 100|당일입고금액 910"
            "|당일출고수량 30|당일출고금액 301|생산수량 0|생산금액 0|폐기수량 0|폐기금액 0|기타출고수량 5"
            "|기타출고금액 56|반품입고수량 1|반품입고금액 12|반품출고수량 8|반품출고금액 83|이관입고수량 9"
            "|이관입고금액 97|이관출고수량 3|이관출고금액 38|폐기수량 4|폐기금액 45|조정재고수량 -2"
            "|조정재고금액 -29|현재고수량 65|현재고금액 143,000");
    EXPECT_EQ(line("MENU_MIL_SUBUL", until, "발주단위").section('|', 10),
              "전일재고수량 1|전일재고금액 15,400|당일입고수량 7|당일입고금액 910|당일출고수량 "
              "2|당일출고금액 301|생산수량 0|생산금액 0|폐기수량 0|폐기금액 0|기타출고수량 0|기타출고금액 "
              "56|반품입고수량 0|반품입고금액 12|반품출고수량 1|반품출고금액 83|이관입고수량 1|이관입고금액 "
              "97|이관출고수량 0|이관출고금액 38|폐기수량 0|폐기금액 45|조정재고수량 0|조정재고금액 "
              "-29|현재고수량 5|현재고금액 143,000");
    EXPECT_TRUE(line("MENU_MIL_SUBUL", {2020, 1, 5})
                    .contains("|전일재고수량 7|전일재고금액 15,400|당일입고수량 0|당일입고금액 0|"));
}

TEST_F(MovementsOfAStore, AreSummedUpForItsBooks)
{
    EXPECT_EQ(
        line("MENU_MIL_SUBULBU", until),
        "식자재코드 10014|식자재명 누리된장|규격 14kg|재고단위 kg|기초재고 수량 7|기초재고 금액 7,700"
        "|당기매입 수량 88|당기매입 금액 782|당기출고 수량 29|당기출고 금액 289|로스 수량 12|로스 금액 128"
        "|전산재고 수량 67|전산재고 금액 71,529|조정재고 수량 -2|조정재고 금액 -29|기말재고 수량 65"
        "|기말재고 금액 71,500");
}

TEST_F(MovementsOfAStore, MakeTheStockOfADay)
{
    EXPECT_EQ(
        line("MENU_STORE_JAGO", until),
        "자재명 누리된장|규격 14kg|단위 kg|입고수량 100|입고금액 910|판매수량 30|판매금액 301|반품수량 8"
        "|반품금액 83|폐기수량 4|폐기금액 45|현재수량 58|현재금액 481");
    EXPECT_TRUE(line("MENU_MIL_JEGO", counted)
                    .endsWith("|규격 14kg|발주단위 통|중량단위 kg|수량 65|매입금액 71,500"));
    EXPECT_EQ(line("MENU_MIL_SILSA", counted), QString(material).replace("품명", "자재명") +
                                                   "발주단위 통|중량단위 kg|현재고 65|실사재고 65|조정값 0");
    countRice();
}

TEST_F(MovementsOfTheCentres, FillTheirLedger)
{
    EXPECT_EQ(
        line("MENU_fmCenterJajeSubalList", until),
        material +
            "단위 kg|전일재고수량 7|전일재고금액 3,500|당일입고수량 100|당일입고금액 910|당일출고수량 30"
            "|당일출고금액 301|반품입고수량 1|반품입고금액 12|반품출고수량 8|반품출고금액 83|폐기수량 4"
            "|폐기금액 45|조정재고수량 -2|조정재고금액 -29|현재고수량 64|현재고금액 32,000");
}

TEST_F(MovementsOfTheCentres, MakeTheStockOfADay)
{
    EXPECT_TRUE(line("MENU_fmCenterJegoList", counted, "박스단위")
                    .endsWith("|규격 14kg|단위 통|수량 4.57|매입금액 32,000"));
    EXPECT_EQ(
        line("t3", counted),
        "자재명 누리된장|관리코드 M10014|바코드 8800888801148|전일재고수량 7|당일입고수량 100|당일출고수량 30"
        "|반품입고수량 1|반품출고수량 8|폐기수량 4|현재고 64|실사재고 64|조정값 0");
    countRice();
}
