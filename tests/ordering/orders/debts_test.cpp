#include "order_road.h"

// 강남점 owes for T1 and T2, which have arrived, and for T3, which is on its way. The payment of T1 has
// begun.
class Debts : public OrderRoad {
  protected:
    Debts()
    {
        test::asMaker(R"(
            update erp_store_balju set jeonpyo_state = case balju_idx when 'T3' then 'B' else 'C' end where balju_idx like 'T_';
            insert into erp_loan values ('T1', 'N', '2020-03-05');
            insert into erp_store_balju select m.* from erp_store_balju o, -- of another store
                jsonb_populate_record(o, '{"balju_idx": "S1", "store_idx": "I24010200002"}') m where o.balju_idx = 'T1')");
    }
    // For all, before the order T2, and with it.
    static QString owed()
    {
        return ask("select 'all', receivable('I24010200001', null, '2020-03-09'), 'before', min(last_misu), "
                   "'with it', min(misu_sum) from statement_lines(1, 'T2')");
    }
};

TEST_F(Debts, EndWithThePayment)
{
    EXPECT_EQ(owed(), "all,16500,before,5500,with it,11000") << "it has only begun";
    tenant().exec("update erp_loan set state_yn = 'Y'");
    EXPECT_EQ(owed(), "all,11000,before,0,with it,5500");
    tenant().exec("insert into erp_loan values ('T2', 'Y')");
    EXPECT_EQ(owed(), "all,5500,before,0,with it,0");
}

TEST_F(Debts, BeginWithTheConfirmation)
{
    for (const char* state : {"Y", "N"}) {
        tenant().exec("update erp_store_balju set jeonpyo_state = :state where balju_idx = 'T1'",
                      {{"state", state}});
        EXPECT_EQ(owed(), "all,11000,before,0,with it,5500") << state;
    }
    tenant().exec("update erp_store_balju set jeonpyo_state = 'Y' where balju_idx = 'T2'");
    EXPECT_EQ(owed(), "all,5500,before,0,with it,5500") << "T1 is a draft";
    tenant().exec("update erp_store_balju set jeonpyo_state = 'Y' where balju_idx = 'T1'");
    EXPECT_EQ(owed(), "all,5500,before,5500,with it,11000") << "both are printed before their confirmation";
    test::asMaker(R"(
        update erp_store_balju set jeonpyo_state = case balju_idx when 'T1' then 'A' else 'B' end where balju_idx in ('T1', 'T2');
        delete from erp_config_setup where option_name = 'BALJU_MISU_CONFIRM_TYPE_FRANCHISE';
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01)
        values ('X', 'F11062000001', '1', 'BALJU_MISU_CONFIRM_TYPE_FRANCHISE', 'TYPE_B'))");
    EXPECT_EQ(owed(), "all,11000,before,0,with it,5500") << "owed from shipment on";
}

TEST_F(Debts, OnAStatementAreThoseToItsCentre)
{
    tenant().exec("update erp_store_balju set center_code = '002' where balju_idx = 'T1'");
    EXPECT_EQ(owed(), "all,16500,before,0,with it,5500");
}

TEST_F(Debts, AreLessWhatWentBackToTheCentre)
{
    tenant().script(R"(
        update erp_store_balju set center_code = '002' where balju_idx = 'T1';
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date, center_code, total_sum)
        select code, store, state, case code when 'U0' then '2020-03-03' else '2020-03-04' end::date, center, total
        from (values ('U0', 'I24010200001', 'A', '001', 3000), ('U1', 'I24010200001', 'A', '001', 200), ('U2', 'I24010200001', 'Y', '001', 30),
                     ('U3', 'I24010200002', 'A', '001', 4), ('U4', 'I24010200001', 'A', '002', 5),
                     ('U5', 'I24010200001', 'A', '001', 1000)) r (code, store, state, center, total);
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code) values ('U5', 'U5', '10014'))");
    EXPECT_EQ(ask("select 'before', last_misu, 'with it', misu_sum from statement_lines(2, 'U5')"),
              "before,7800,with it,6800");
}
