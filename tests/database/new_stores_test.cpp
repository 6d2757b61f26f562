#include "fixture.h"

// The rows that a new store needs to begin.
class NewStores : public DatabaseTest {
  protected:
    NewStores()
    {
        becomeMaker();
        tenant().script(R"(
            insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1');
            insert into directory.ecm_store_info (store_idx, brand_idx, store_nm, ceo_nm, biz_no, tel_no, cp_no, zip_no, addr, email_addr)
            values ('I1', 'B1', '새 매장', '새 점주', '123', '02', '010', '04524', '서울', 'a@b');
            call provision_store('I1'))");
    }
    // How many rows each list has of it.
    QString lists(const char* column = "store_idx", const char* condition = "") const
    {
        return ask(R"(
            select string_agg(relname || n, ' ' order by relname)
            from (select relname, (xpath('//n/text()', query_to_xml(format('select count(*) as n from %s where store_idx = %L %s', oid::regclass,
                                                                           'I1', :condition::text), false, true, '')))[1]::text as n
                  from pg_class join pg_attribute on attrelid = oid
                  where relnamespace = 'tenant'::regnamespace and relkind = 'r' and attname = :column
                    and oid in (select attrelid from pg_attribute where attname = 'store_idx')) lists
            where n <> '0')",
                   {{"column", column}, {"condition", condition}});
    }
};

TEST_F(NewStores, AreKnownToTheirTill)
{
    EXPECT_EQ(ask("select store_nm, pos_no, aff_nm from ss_master join cm_store using (store_idx) "
                  "join directory.ecm_store_info using (store_idx, store_nm, ceo_nm, biz_no, tel_no, cp_no, "
                  "zip_no, addr, email_addr) where store_idx = 'I1'"),
              "새 매장,001,새 매장");
}

TEST_F(NewStores, HaveTheDevicesThatCanBeConnected)
{
    EXPECT_EQ(
        ask("select dvc_cd, dvcm_nm, string_agg(dvco_dvc_cd || dvco_nm, ',' order by dvco_no) "
            "from ss_device join ss_device_model m using (store_idx) join ss_device_config using (store_idx) "
            "join ss_device_option using (store_idx) where store_idx = 'I1' and dvc_no = dvcm_dvc_no "
            "and dvcm_no = dvcc_dvcm_no and dvco_no = dvcc_dvco_no group by 1, 2, dvcm_no order by dvcm_no"),
        "PRINTER,감열 프린터,PORT시리얼,USBUSB,LAN네트워크|"
        "PRINTER,도트 프린터,PORT시리얼|"
        "CARD,IC 단말기,PORT시리얼,USBUSB|"
        "SCALE,전자 저울,PORT시리얼");
}

TEST_F(NewStores, SellWithFirstOptionsAndRights)
{
    EXPECT_EQ(ask("select set_cd, set_nm, op_set_yn from ss_option_pos join ss_option using (store_idx) "
                  "where store_idx = 'I1' and op_idx = option_idx "
                  "and (op_set_yn = 'Y' or set_gb_cd = '01' and set_cd in ('01', '02', '13')) order by 1"),
              "01,선불제 (주문과 함께 계산),Y|02,후불제 (테이블 주문),N|13,통합회원 사용,N");
    EXPECT_EQ(ask("select set_gb_cd, count(*) from ss_option where store_idx = 'I1' group by 1 order by 1"),
              "01,4|02,2|03,1|04,2|05,2");
    EXPECT_EQ(
        ask("select distinct u.no1, u.no26, f.no1, s.no1 from ss_print_useoption u "
            "join ss_print_fontoption f using (store_idx) join ss_print_shadowoption s using (store_idx) "
            "where store_idx = 'I1'"),
        "Y,Y,N,N");
    EXPECT_EQ(ask("select ml1_cd, ml1_nm, level1_auth, level6_auth from ml_1 where store_idx = 'I1' "
                  "and ml1_nm in ('상품관리', '판매', '할인') order by ml1_cd"),
              "004,상품관리,1,0|102,판매,1,1|204,할인,1,1");
}

TEST_F(NewStores, FindTheirListsReadyToBeFetched)
{
    EXPECT_EQ(lists("send_yn", "and send_yn is distinct from 'N'"), "");
    EXPECT_EQ(lists("use_yn", "and use_yn::text = 'Y'"),
              "ac_detail1 ac_master3 dc_groupcode3 ei_hour6 fi_design1 fi_master1 ss_option11 ti_master1000");
    EXPECT_EQ(
        lists(),
        "ac_detail1 ac_master3 bf_kind5 cm_store1 dc_code3 dc_groupcode3 ei_hour6 erp_barcode_information1 "
        "erp_maintenance_fee_info3 fi_design10 fi_master10 ml_146 os_order_changed1 ss_device3 "
        "ss_device_config7 ss_device_model4 ss_device_option3 ss_master1 ss_option11 ss_option_pos11 "
        "ss_print_fontoption3 ss_print_shadowoption3 ss_print_useoption3 ti_design540 ti_master1540");
}

TEST_F(NewStores, DeliverUnderNumbersOfTheirOwn)
{
    tenant().exec("delete from ti_master where length(tbl_no) > 3"); // like a store that is older than these
    tenant().exec("call provision_store('I1')");
    EXPECT_EQ(ask("select min(tbl_no), max(tbl_no), count(*) from ti_master where store_idx = 'I1' and "
                  "virtual = 'Y'"),
              "1000,1999,1000");
}

TEST_F(NewStores, HaveTheNamesThatReportsAskFor)
{
    tenant().exec(
        "insert into ac_detail (store_idx, acct_gb, acct_cd) "
        "select store_idx, acct_gb, acct_cd from ac_master where store_idx = 'I1' and acct_gb = '2'");
    EXPECT_EQ(ask("select acct_nm from drawer_purchase_item where store_idx = 'I1' order by acct_cd"),
              "본사공급|점포자재구입");
    EXPECT_EQ(ask("select dc_nm, dc_seq from dc_code where store_idx = 'I1' order by dc_cd"),
              "페이코,17|모바일결제,27|스탬프,71");
}

TEST_F(NewStores, KeepWhatTheyHaveDeletedAway)
{
    tenant().script(R"(
        do $$
        declare
            list regclass;
        begin
            for list in select attrelid from pg_attribute join pg_class on oid = attrelid
                        where attname = 'store_idx' and relkind = 'r' and relnamespace = 'tenant'::regnamespace and relname <> 'ss_option_pos' loop
                execute format('delete from %1$s where ctid = (select min(ctid) from %1$s where store_idx = %2$L having count(*) > 1)', list, 'I1');
            end loop;
        end $$)");
    const QString left = lists();
    tenant().exec("call provision_store('I1')");
    EXPECT_EQ(lists(), left);
}

TEST_F(NewStores, AreAddedOnceToABrandOfTheirFranchise)
{
    tenant().script(R"(
        insert into directory.erp_user (franchise_idx, us_code, us_fran_or_store) values ('F1', 'BOSS', '1');
        insert into directory.ecm_brand (brand_idx, franchise_idx, brand_nm) values ('B2', 'F1', '둘째'))");
    const auto add = [](const char* brand) {
        return ask("select directory.add_store('분점', 'BOSS', :brand)", {{"brand", QString(brand)}});
    };
    for (const char* isAdded : {"t", "f"})
        EXPECT_EQ(add("둘째"), isAdded) << "once";
    {
        const db::Transaction refused(tenant());
        EXPECT_THROW(add("셋째"), db::Error);
    }
    EXPECT_EQ(ask("select brand_idx, store_use, erp_use, erp_order_enable_yn from directory.ecm_store_info "
                  "join directory.edm_store_erp on erp_store_idx = store_idx where store_nm = '분점'"),
              "B2,Y,Y,Y");
}
