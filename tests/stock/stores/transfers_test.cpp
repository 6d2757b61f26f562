#include "fixture.h"

#include <QLineEdit>

namespace {

// Head office takes what 강남점 sold as moved from there to 강남역점.
class SalesTransfers : public StoreStock {
  protected:
    SalesTransfers()
    {
        for (const char* other : {"2019-12-31", "2020-01-03"})
            sell(store, "0101", other, 100);
        sell(store, "0101", "2020-01-01", 4);
        sell(store, "0101", "2020-01-02", 3);
        sell(receiver, "0101", "2020-01-02", 8);
        // Under the same goods code.
        sell(store, "0102", "2020-01-02", 50);
        tenant().exec(
            "update erp_material_input m set prodcd = first.prodcd from erp_material_input first where "
            "(first.store_idx, first.mat_in_cd, m.mat_in_cd) = (m.store_idx, '0101', '0102')");
        // The other store has none.
        sell(store, "0103", "2020-01-02", 60);
        test::asMaker(
            "update erp_material_input set prodcd = null where mat_in_cd = '0103' and store_idx = '" +
            receiver.toUtf8() + "'");
        // Nobody has bought any, until a test says so.
        tenant().exec("update erp_material_input set prodcd = '000001' where mat_in_name = '대파'");
        // Only the unit of its weight is shown.
        tenant().exec("update erp_material_input set mat_in_purchase_unit = '02' where mat_in_name = '소주'");
        ask("insert into erp_store_transfer_list_temp (group_work_idx, jaje_code, buy_price1) "
            "select 'colleague', prodcd, 9 from erp_material_input where store_idx = :store and mat_in_cd = "
            "'0101'");
        become("HEAD");
        open(ShowStoreJajeTransferSaleForm);
    }
    static void sell(const QString& store, const char* material, const char* day, int quantity)
    {
        tenant().exec("call move_store_material(:store, :material, :day::date, sold => :quantity::numeric)",
                      {{"store", store}, {"material", material}, {"day", day}, {"quantity", quantity}});
    }
    // What is proposed for 1 and 2 January 2020.
    void inPicker(const QWidget& editor, const std::function<void(QWidget& picker)>& act)
    {
        test::inNextDialog([&](QWidget& picker) {
            picker.findChild<PeriodFilter*>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
            press("BtnSearch", &picker);
            act(picker);
        });
        press("BtnInsert", &editor);
    }
    void enter(const std::function<void(QWidget& editor)>& act)
    {
        test::inNextDialog([&](QWidget& editor) {
            test::type(editor, "OptionFromStore", "강남점\n");
            test::type(editor, "OptionToStore", "강남역점\n");
            act(editor);
        });
        command(Tool::New);
    }
    // Seven bottles of 소주.
    QString enter()
    {
        enter([&](QWidget& editor) {
            inPicker(editor, [&](QWidget& picker) { press("BtnSave", &picker); });
            EXPECT_EQ(press("BtnOK", &editor), "");
        });
        return screen->grid().currentRow().value().text("transfer_idx");
    }

    const QString receiver =
        ask("select store_idx from directory.ecm_store_info where store_nm = '강남역점'");
};

using ProposedTransfers = SalesTransfers;

} // namespace

TEST_F(ProposedTransfers, AreNotForStores)
{
    become("STORE1");
    ShowStoreJajeTransferSaleForm();
    EXPECT_EQ(said(), "권한이 없습니다.");
}

TEST_F(ProposedTransfers, AreWhatTheSenderSoldInThePeriod)
{
    enter([&](QWidget& editor) {
        test::inNextDialog([&](QWidget& picker) {
            EXPECT_EQ(picker.findChild<PeriodFilter*>()->from(), QDate::currentDate().addDays(-7));
        });
        press("BtnInsert", &editor);
        inPicker(editor, [&](QWidget& picker) {
            test::workBeside("erp_store_transfer_jaje_temp", "group_work_idx", "unit_qty");
            press("BtnSearch", &picker);
            EXPECT_EQ(test::captioned(picker, second, 0),
                      "상품명 소주|대분류 주류·음료|단위 개|규격 1병|매입가 1,500|수량 7|매입금액 9,545|"
                      "부가세 955|매입합계 10,500");
            EXPECT_EQ(test::gridOf(picker, second).lineCount(), 1);
        });
    });
}

TEST_F(ProposedTransfers, CloseUnaskedWhileNothingIsTyped)
{
    enter([&](QWidget& editor) {
        inPicker(editor, [&](QWidget& picker) {
            press("BtnSave", &picker);
            test::keys("\n"); // one Enter too many
            EXPECT_EQ(press("BtnClose", &picker), "") << "nobody has typed what it proposes";
        });
    });
}

TEST_F(SalesTransfers, AMaterialThatWasPickedKeepsItsPrice)
{
    enter([&](QWidget& editor) {
        inPicker(editor, [&](QWidget& picker) { press("BtnSave", &picker); });
        tenant().exec(
            "update erp_material_input set mat_in_purchase_money = 1600 where mat_in_name = '소주'");
        sell(store, "0001", "2020-01-01", 2); // at a price of its own
        inPicker(editor, [&](QWidget& picker) {
            EXPECT_EQ(test::captioned(picker, second, 0),
                      "상품명 대파|대분류 식재료|단위 개|규격 1개|매입가 3,500|수량 2|매입금액 7,000|"
                      "부가세 0|매입합계 7,000");
            EXPECT_EQ(test::captioned(picker, second, 1),
                      "상품명 소주|대분류 주류·음료|단위 개|규격 1병|매입가 1,500|수량 7|매입금액 9,545|"
                      "부가세 955|매입합계 10,500");
        });
    });
}

TEST_F(SalesTransfers, ProposalsNarrowByClassAndName)
{
    sell(store, "0001", "2020-01-01", 2);
    enter([&](QWidget& editor) {
        inPicker(editor, [&](QWidget& picker) {
            EXPECT_EQ(test::column(picker, second, "jaje_name"), (QStringList{"대파", "소주"}));
            expectLeft(picker, "BtnSearch", second,
                       {{"EditMatNMSh", "주", "소주"},
                        {"EditMatNMSh", "맥", ""},
                        {"EditLargeGroupSh", "식재료", "대파"},
                        {"EditLargeGroupSh", "주류·음료", "소주"}},
                       "jaje_name");
        });
    });
}

TEST_F(SalesTransfers, MoveTheirStockOnTheirDayWhileTheyAreCompleted)
{
    const int here = stock("소주"), there = stock("소주", receiver);
    const QString voucher = enter();
    EXPECT_EQ(stock("소주"), here);
    EXPECT_EQ(ask("select concat_ws(' ', jaje_qty, unit_qty, release_price, tax_sw, buy_price1) from "
                  "erp_store_transfer_s_list where transfer_idx = '" +
                  voucher.toUtf8() + "'"),
              "7 7 5000 2 1500");
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, second, 0, "unit_qty", "6");
        editor.findChild<DayFilter*>()->setDay(QDate::currentDate().addDays(-1));
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    command(Tool::Save);
    press("BtnConfirm");
    EXPECT_EQ(ask("select trans_out_qty::integer from erp_material_day_sum where store_idx = :store and "
                  "mat_in_cd = '0101' and base_day = current_date - 1"),
              "6");
    EXPECT_EQ(stock("소주"), here - 6);
    EXPECT_EQ(stock("소주", receiver), there + 6);

    screen->filters().find<ChecksFilter>()->setCodes({}); // lists every state
    screen->search();
    ASSERT_TRUE(screen->grid().goTo({{"transfer_idx", voucher}}));
    said();
    command(Tool::Save);
    EXPECT_EQ(said(), "수정할 수 없는 상태입니다.");
    press("BtnCancel");
    EXPECT_EQ(stock("소주"), here);
    EXPECT_EQ(stock("소주", receiver), there);
}
