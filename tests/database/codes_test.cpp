#include "fixture.h"

// New rows get their code from the database.
class Codes : public DatabaseTest {
  protected:
    // Of one row after the other.
    void expectCodes(std::initializer_list<std::pair<const char*, const char*>> rows) const
    {
        for (const auto& [row, code] : rows)
            EXPECT_EQ(ask(QByteArray("insert into ") + row), code) << row;
    }
};

TEST_F(Codes, FollowTheHighestOneOfTheSameOwner)
{
    tenant().script(R"(
        insert into ac_master (store_idx, acct_gb) values ('I1', '1'), ('I1', '1'), ('I1', '2');
        -- of another store
        insert into pi_1_erp_group (store_idx, prod_l1_cd, seq) values ('I2', '0050', 50);
        insert into pi_2_erp_group (store_idx, prod_l1_cd, prod_l2_cd, seq) values ('I2', '0001', '0050', 50);
        insert into pi_3_erp_group (store_idx, prod_l2_cd, prod_l3_cd, seq) values ('I2', '0001', '0050', 50);
        insert into ss_peripheral (store_idx, pos_no, pos_seq) values ('I2', '050', 50);
        insert into ei_employee (store_idx, emp_no) values ('I2', '0050');
        insert into cm_addr1 (store_idx, addr1_cd) values ('I2', '050');
        insert into cm_addr2 (store_idx, addr1_cd, addr2_cd) values ('I2', '001', '050'), ('I1', '050', '050');
        insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd) values ('I2', '001', '001', '050'), ('I1', '001', '050', '050'), ('I1', '050', '001', '050');
        insert into erp_material_input (store_idx, mat_in_cd) values ('I2', '0050');
        insert into erp_company_input (store_idx, com_in_cd) values ('I2', '0050');
        insert into erp_recipe_input (store_idx, re_in_cd) values ('I2', 50))");
    expectCodes({
        {"ecm_jaje_master (franchise_idx) values ('F1') returning jaje_code", "10001"},
        {"ecm_jaje_master (franchise_idx) values ('F1') returning jaje_code", "10002"},
        {"ecm_jaje_pi_2 (franchise_idx, jaje_l1_cd) values ('F1', '10001') returning jaje_l2_cd", "10001"},
        {"ecm_jaje_pi_2 (franchise_idx, jaje_l1_cd) values ('F1', '10002') returning jaje_l2_cd", "10002"},
        {"ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd) values ('F1', '10001') returning jaje_l3_cd", "10001"},
        {"ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd) values ('F1', '10002') returning jaje_l3_cd", "10002"},
        {"ecm_zone (franchise_idx, zone_type) values ('F1', '1') returning zone_code", "001"},
        {"ecm_zone (franchise_idx, zone_type) values ('F1', '2') returning zone_code", "001"},
        {"pi_1_erp_group (store_idx) values ('I1') returning prod_l1_cd || seq", "00011"},
        {"pi_2_erp_group (store_idx, prod_l1_cd) values ('I1', '0001') returning prod_l2_cd || seq", "00011"},
        {"pi_2_erp_group (store_idx, prod_l1_cd) values ('I1', '0002') returning prod_l2_cd || seq", "00021"},
        {"pi_3_erp_group (store_idx, prod_l2_cd) values ('I1', '0001') returning prod_l3_cd || seq", "00011"},
        {"pi_3_erp_group (store_idx, prod_l2_cd) values ('I1', '0002') returning prod_l3_cd || seq", "00021"},
        {"ss_peripheral (store_idx) values ('I1') returning pos_no || pos_seq", "0011"},
        {"ei_employee (store_idx) values ('I1') returning emp_no", "0001"},
        {"cm_addr1 (store_idx) values ('I1') returning addr1_cd", "001"},
        {"cm_addr2 (store_idx, addr1_cd) values ('I1', '001') returning addr2_cd", "001"},
        {"cm_addr3 (store_idx, addr1_cd, addr2_cd) values ('I1', '001', '001') returning addr3_cd", "001"},
        {"erp_material_input (store_idx) values ('I1') returning mat_in_cd", "0001"},
        {"erp_company_input (store_idx) values ('I1') returning com_in_cd", "0001"},
        {"erp_recipe_input (store_idx) values ('I1') returning re_in_cd", "1"},
        {"ac_master (store_idx, acct_gb) values ('I1', '2') returning acct_cd", "002"},
        {"ac_detail (store_idx, acct_gb, acct_cd) values ('I1', '1', '001') returning det_cd", "002"},
        {"ac_detail (store_idx, acct_gb, acct_cd) values ('I1', '1', '002') returning det_cd", "003"},
    });
    EXPECT_TRUE(ask("insert into directory.erp_user (franchise_idx) values ('F11062000001') returning us_idx")
                    .startsWith("I"));
    EXPECT_TRUE(ask("insert into erp_user_auto_login default values returning mst_sub_idx").startsWith("I"));
}

TEST_F(Codes, BeginHigherForTheMasterOfAGroup)
{
    tenant().script(R"(
        insert into edm_franchise_erp_option values
            ('FM', 'FRANCHISE_GROUP_MASTER', 'M', 'Y'), ('FS', 'FRANCHISE_GROUP_MASTER', 'S', 'Y'), ('FN', 'FRANCHISE_GROUP_MASTER', 'M', 'N'),
            ('F1', 'ANOTHER_OPTION', 'M', 'Y'))");
    expectCodes({
        {"ecm_jaje_master (franchise_idx) values ('F1') returning jaje_code", "10001"},
        {"ecm_jaje_master (franchise_idx) values ('FM') returning jaje_code", "20001"},
        {"ecm_jaje_master (franchise_idx) values ('FS') returning jaje_code", "10001"},
        {"ecm_jaje_master (franchise_idx) values ('FN') returning jaje_code", "10001"},
        {"ecm_jaje_pi_1 (franchise_idx, brand_idx) values ('FM', 'B3') returning jaje_l1_cd", "20001"},
        {"ecm_jaje_pi_2 (franchise_idx, jaje_l1_cd) values ('FM', '20001') returning jaje_l2_cd", "20001"},
        {"ecm_jaje_pi_3 (franchise_idx, jaje_l2_cd) values ('FM', '20001') returning jaje_l3_cd", "20001"},
        {"ecm_zone (franchise_idx, zone_type) values ('FM', '1') returning zone_code", "101"},
    });
}

TEST_F(Codes, AMaterialClassHasTheSameInAllBrands)
{
    expectCodes({
        {"ecm_jaje_pi_1 (franchise_idx, brand_idx, jaje_l1_nm) values ('F1', 'B1', '육류') returning "
         "jaje_l1_cd",
         "10001"},
        {"ecm_jaje_pi_1 (franchise_idx, brand_idx, jaje_l1_nm) values ('F1', 'B2', '육류') returning "
         "jaje_l1_cd",
         "10001"},
        {"ecm_jaje_pi_1 (franchise_idx, brand_idx, jaje_l1_nm) values ('F1', 'B1', '채소') returning "
         "jaje_l1_cd",
         "10002"},
        {"ecm_jaje_pi_1 (franchise_idx, brand_idx, jaje_l1_nm) values ('F1', 'B2', '주류') returning "
         "jaje_l1_cd",
         "10003"},
    });
}

TEST_F(Codes, OfAStoresOwnGoodsBeginBehindThoseOfItsBrand)
{
    tenant().exec("insert into pi_master (store_idx, prod_cd) values ('I1', '000777'), ('B1', '000012')");
    expectCodes({
        {"pi_master (store_idx) values ('I1') returning prod_cd", "900001"},
        {"pi_master (store_idx) values ('B1') returning prod_cd", "000013"},
        {"pi_1 (store_idx) values ('I1') returning prod_l1_cd", "9001"},
        {"pi_2 (store_idx, prod_l1_cd) values ('I1', '9001') returning prod_l2_cd", "9001"},
        {"pi_3 (store_idx, prod_l2_cd) values ('I1', '9001') returning prod_l3_cd", "9001"},
        {"pi_2 (store_idx, prod_l1_cd) values ('B1', '0001') returning prod_l2_cd || seq", "00011"},
        {"pi_2 (store_idx, prod_l1_cd) values ('B1', '0002') returning prod_l2_cd || seq", "00021"},
        {"pi_2 (store_idx, prod_l1_cd) values ('B1', '0001') returning prod_l2_cd || seq", "00032"},
        {"pi_1 (store_idx) values ('B1') returning prod_l1_cd || seq", "00011"},
        {"pi_1 (store_idx) values ('B1') returning prod_l1_cd || seq", "00022"},
        {"pi_3 (store_idx, prod_l2_cd) values ('B1', '0001') returning prod_l3_cd || seq", "00011"},
        {"pi_3 (store_idx, prod_l2_cd) values ('B1', '0002') returning prod_l3_cd || seq", "00021"},
    });
}

TEST_F(Codes, OfAMaterialClassBeginAnewBelowEachOther)
{
    expectCodes({
        {"erp_material_class_input (store_idx) values ('I1') returning "
         "concat(mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd)",
         "000100000000"},
        {"erp_material_class_input (store_idx, mat_class_l1_cd) values ('I1', '0001') returning "
         "concat(mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd)",
         "000100010000"},
        {"erp_material_class_input (store_idx, mat_class_l1_cd, mat_class_m1_cd) values ('I1', '0001', "
         "'0001') "
         "returning concat(mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd)",
         "000100010001"},
    });
}

TEST_F(Codes, OfACostAreNumberedAlsoWithinItsMaterialAndCompany)
{
    expectCodes({
        {"erp_material_cost_input (store_idx, mc_mat_cd, mc_com_cd) values ('I1', '1', '1') returning "
         "concat(mc_in_cd, mc_acc_cd)",
         "11"},
        {"erp_material_cost_input (store_idx, mc_mat_cd, mc_com_cd) values ('I1', '1', '1') returning "
         "concat(mc_in_cd, mc_acc_cd)",
         "22"},
        {"erp_material_cost_input (store_idx, mc_mat_cd, mc_com_cd) values ('I1', '1', '2') returning "
         "concat(mc_in_cd, mc_acc_cd)",
         "31"},
        {"erp_material_cost_input (store_idx, mc_mat_cd, mc_com_cd) values ('I1', '2', '1') returning "
         "concat(mc_in_cd, mc_acc_cd)",
         "41"},
    });
}

TEST_F(Codes, EndWithTheirRange)
{
    tenant().exec("insert into ecm_jaje_master (franchise_idx, jaje_code) values ('F1', '20000')");
    EXPECT_THROW(tenant().exec("insert into ecm_jaje_master (franchise_idx) values ('F1')"), db::Error);
}

TEST_F(Codes, OfADishAndItsClassesArePassedOverWhileAnyRowNamesThem)
{
    // Else what hung on the former one would hang on the new one.
    tenant().script(R"(
        insert into pi_master (store_idx, prod_cd, prod_l2_cd)
        values ('I24010200001', '001702', '9001'), ('I1', '999999', null), ('B1', '000001', null), ('B1', '899999', null);
        update pi_master set prod_l2_cd = null where prod_l2_cd = '9001'; -- what it sold lies in that class
        insert into pi_master (store_idx, prod_cd) values ('B24010200001', '900001');
        insert into pi_master_history (store_idx, prod_cd, prod_l1_cd) values ('I24010200001', 'x', '0006');
        insert into pi_master_history (store_idx, prod_cd, prod_l1_cd, prod_l3_cd) values ('I1', 'x', '9030', '9040');
        insert into dc_master (store_idx, dcmst_cd, prodl1cd) values ('B24010200001', '700009', '0005');
        insert into dc_master (store_idx, dcmst_cd, prodcd, prodl2cd, prodl3cd) values ('B1', '1', '000004', '0007', '0009');
        insert into erp_schedule (schedule_idx, brand_idx) values ('X', 'B1');
        insert into erp_schedule_type1_goods (schedule_type1_gidx, schedule_idx, prod_cd) values ('X', 'X', '000002');
        insert into erp_schedule_type3_sltitem (schedule_type3_gidx, schedule_idx, prod_cd) values ('X', 'X', '000003'))");
    expectCodes({
        {"pi_1 (store_idx) values ('B24010200001') returning prod_l1_cd", "0006"},
        {"pi_2 (store_idx, prod_l1_cd) values ('I24010200001', '0001') returning prod_l2_cd", "9002"},
        {"pi_master (store_idx) values ('B24010200001') returning prod_cd", "001703"},
        {"pi_master (store_idx) values ('I24010200001') returning prod_cd", "900002"},
        {"pi_master (store_idx) values ('B1') returning prod_cd", "000005"},
        {"pi_master (store_idx) values ('I1') returning prod_cd", "900001"},
    });
    expect({{"free_code('B1', 'prod_l2_cd', '0001', '8999')", "0008"},
            {"free_code('B1', 'prod_l3_cd', '0001', '8999')", "0010"},
            {"free_code('I1', 'prod_l1_cd', '9001', '9999')", "9031"},
            {"free_code('I1', 'prod_l3_cd', '9001', '9999')", "9041"}});
}

TEST_F(Codes, OfADiscountArePassedOverWhileAnyRowNamesThem)
{
    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd) values ('B24010200001', '700009'), ('I24010200001', '700010');
        insert into dc_master (store_idx, dcmst_cd, dc_cd) values ('B1', '1', '700001'), ('B3', '1', '700030');
        insert into dc_code (store_idx, dcgrp_cd, dc_cd) values ('B1', '0002', '700003'), ('B2', '0002', '700020');
        insert into erp_schedule (schedule_idx, brand_idx) values ('X', 'B1');
        insert into erp_schedule_type2_dccode (schedule_type2_didx, schedule_idx, dc_cd) values ('X', 'X', '700004'))");
    expect({{"free_code('B24010200001', 'dcmst_cd', '700001', '899999')", "700011"},
            {"free_code('B1', 'dc_cd', '700001', '899999')", "700005"},
            {"free_code('B2', 'dc_cd', '700001', '899999')", "700021"},
            {"free_code('B3', 'dc_cd', '700001', '899999')", "700031"}});
}

TEST_F(Codes, OfASubCentreArePassedOverWhileAnyRowNamesThem)
{
    tenant().script(R"(
        insert into ecm_sub_controlcenter (franchise_idx, center_code, sub_center_code) values ('F2', '001', '002');
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_acronym) values ('F1', '1', '004'), ('F1', '2', '마늘'),
                                                                                   ('F1', '3', '0050'), ('F1', '4', '0A5'))");
    expect({{"free_code('F1', 'sub_center_code', '001', '999')", "005"},
            {"free_code('F2', 'sub_center_code', '001', '999')", "003"}});
}
