#include "fixture.h"

// The tables in which dialogs keep what is being entered reckon for them.
class WorkRows : public DatabaseTest {
  protected:
    // One change after the other.
    void expectChanges(std::initializer_list<std::pair<const char*, const char*>> changes) const
    {
        for (const auto& [change, result] : changes)
            EXPECT_EQ(ask(QByteArray("update ") + change), result) << change;
    }
};

// A box of 12 bottles at 1,200 with tax on top.
TEST_F(WorkRows, OrderLinesFollowQuantityUnitAndPrice)
{
    tenant().script(R"(
        insert into erp_store_balju_list_temp
            (group_temp_idx, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, release_weight, money_sum, total_sum,
             deleting_yn)
        values ('G', 'R', 1, 12, 1200, '0', 12, 7, 7, 'N'))");
    const struct {
        const char *change, *row; // quantity in weight units, price, amount, tax, total
    } cases[] = {
        {"minor_cd = '1'", "12 1200 7  7"}, // stored amounts stay until something they depend on changes
        {"unit_qty = 2", "24 1200 2400 240 2640"},
        {"unit_gubun = 'W', unit_qty = 24", "24 100 2400 240 2640"},
        {"unit_gubun = 'R', unit_qty = 2", "24 1200 2400 240 2640"},
        {"tax_sw = '2', release_price = 1100", "24 1100 2000 200 2200"},
        {"tax_sw = '1'", "24 1100 2200 0 2200"},
        {"unit_qty = 1, jaje_qty = 99", "99 1100 1100 0 1100"},
        {"tax_sw = '0'", "12 1100 1100 110 1210"},
        {"deleting_yn = 'Y'", "0 1100 0 0 0"},
        {"deleting_yn = 'N', unit_qty = 3, tax_sw = '1'", "36 1100 3300 0 3300"},
        {"auto_calc = 'N', unit_qty = 4, total_sum = 5", "48 1100 3300 0 5"},
        {"auto_calc = 'Y', unit_gubun = 'W', release_price = 90", "4 90 360 0 360"}, // typed together
        {"unit_gubun = 'R', unit_qty = 10 / 12.0", "10 1080 900 0 900"},
    };
    for (const auto& [change, row] : cases)
        EXPECT_EQ(ask(QByteArray("update erp_store_balju_list_temp set ") + change +
                      " returning concat_ws(' ', trim_scale(jaje_qty), trim_scale(release_price), "
                      "round(money_sum, 2)::float, coalesce(round(tax_sum, 2)::float::text, ''), "
                      "total_sum::float)"),
                  row)
            << change;
}

TEST_F(WorkRows, PickedMaterialsAreReckonedInTheirUnit)
{
    tenant().script(R"(
        insert into ecm_jaje_master (franchise_idx, jaje_code, release_weight)
        values ('F0', '10001', 5), ('F1', '10000', 9), ('F1', '10001', 12), ('F2', '10001', 7);
        insert into erp_jaje_master_temp (franchise_idx, jaje_code, unit_gubun, release_price, tax_sw)
        values ('F1', '10001', 'R', 1200, '0'))");
    expectChanges({
        {"erp_jaje_master_temp set unit_qty = 2 returning jaje_qty, total_sum::float", "24,2640"},
        {"erp_jaje_master_temp set unit_gubun = 'W' returning jaje_qty, total_sum::float", "2,220"},
        {"erp_jaje_master_temp set unit_gubun = 'R', chulgodanga_type = 'X' returning jaje_qty, "
         "money_sum::float, tax_sum::float",
         "24,200,20"}, // for a purchase the price stays
        {"erp_jaje_master_temp set tax_sw = '2', release_price = 110 returning money_sum::float, "
         "tax_sum::float, total_sum::float",
         "200,20,220"},
    });
}

TEST_F(WorkRows, TransfersAreReckonedWhenTheyAreMarkedSo)
{
    tenant().script(R"(
        insert into erp_store_transfer_jaje_temp (franchise_idx, release_price, tax_sw) values ('F1', 1100, '2');
        insert into erp_store_transfer_list_temp (franchise_idx, unit_qty, release_price, tax_sw, tax_auto) values ('F1', 2, 1000, '0', 'Y'))");
    expectChanges({
        {"erp_store_transfer_jaje_temp set unit_qty = 3 returning money_sum", ""},
        {"erp_store_transfer_jaje_temp set unit_qty = 3, tax_auto = 'Y' returning money_sum::float", "3000"},
        // A store's own materials: kind 1 has its tax on top, and the purchase price counts.
        {"erp_store_transfer_jaje_temp set franchise_idx = null, tax_sw = '1', buy_price1 = 500 returning "
         "total_sum::float",
         "1650"},
        {"erp_store_transfer_list_temp set jaje_code = 'X' returning money_sum::float, tax_sum::float, "
         "total_sum::float",
         "2000,200,2200"},
    });
}

TEST_F(WorkRows, ShippedDishesHaveTheirTaxInThePrice)
{
    tenant().script(R"(
        insert into erp_pos_etc_sale_pm_temp (qty, sal_danga, tax_sw) values (0, 1100, '2');
        insert into erp_pos_etc_sale_list_temp (qty, sal_danga, tax_sw, auto_calc) values (2, 1100, '2', 'Y'))");
    expectChanges({
        {"erp_pos_etc_sale_pm_temp set qty = 2 returning sal_amt::float, sal_vat::float", "2000,200"},
        {"erp_pos_etc_sale_pm_temp set tax_sw = '3' returning sal_amt::float, sal_vat::float", "2200,0"},
        {"erp_pos_etc_sale_list_temp set qty = qty returning sal_amt::float, sal_vat::float, "
         "sal_tot_amt::float",
         "2000,200,2200"},
    });
}

TEST_F(WorkRows, AStoresOwnMaterialsHaveTheirTaxOnTopOrInThePrice)
{
    tenant().script(R"(
        insert into erp_material_input_temp (qty, purchase_money, tax_division) values (0, 1000, '1'))");
    expectChanges({
        {"erp_material_input_temp set qty = 3 returning total_sum::float", "3300"},
        {"erp_material_input_temp set tax_division = '2' returning round(money_sum), round(tax_sum), "
         "round(total_sum)",
         "2727,273,3000"},
    });
}

TEST_F(WorkRows, PurchasesHaveTheirTaxOnTopOrInThePrice)
{
    tenant().script(R"(
        insert into erp_purchase_order_list_temp (unit_qty, release_price, tax_sw) values (1, 1100, '0'))");
    expectChanges({
        {"erp_purchase_order_list_temp set change_yn = 'Y' returning total_sum::float", "1210"},
        {"erp_purchase_order_list_temp set unit_qty = 2 returning total_sum::float", "2420"},
        {"erp_purchase_order_list_temp set tax_sw = '2' returning money_sum::float, tax_sum::float, "
         "total_sum::float",
         "2000,200,2200"},
        {"erp_purchase_order_list_temp set deleting_yn = 'Y' returning total_sum::float", "0"},
    });
}

TEST_F(WorkRows, ACountIsOneAlsoWhenItEqualsTheStock)
{
    tenant().script(R"(
        insert into erp_center_mat_temp (silsa_qty) values (3);
        insert into erp_store_jaje_temp (silsa_qty) values (3);
        insert into erp_material_temp (mat_buffer) values (3))");
    expectChanges({
        {"erp_center_mat_temp set silsa_qty = 3 returning mat_data_change", "Y"},
        {"erp_store_jaje_temp set silsa_qty = 3 returning mat_data_change", "Y"},
        {"erp_material_temp set mat_buffer = 3 returning mat_data_change", "Y"},
    });
}

TEST_F(WorkRows, AFigureIsChangedOnlyWhenItIsAnother)
{
    tenant().script(R"(
        insert into erp_jajemasterdanga_tmp (buy_price1_new, release_price1_new, release_price2_new) values (1, 1, 1);
        insert into erp_jaje_recipe_product_temp (product_qty, discard_qty) values (1, 1))");
    expectChanges({
        {"erp_jajemasterdanga_tmp set buy_price1_new = 1 returning is_change", "N"},
        {"erp_jajemasterdanga_tmp set buy_price1_new = 2 returning is_change", "Y"},
        {"erp_jajemasterdanga_tmp set release_price1_new = 2, is_change = 'N' returning is_change", "Y"},
        {"erp_jajemasterdanga_tmp set release_price2_new = 2, is_change = 'N' returning is_change", "Y"},
        {"erp_jaje_recipe_product_temp set product_qty = 1 returning coalesce(is_change, '-')", "-"},
        {"erp_jaje_recipe_product_temp set discard_qty = 2 returning is_change", "Y"},
        {"erp_jaje_recipe_product_temp set product_qty = 2, is_change = 'N' returning is_change", "Y"},
    });
}
