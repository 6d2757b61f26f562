#include "fixture.h"
#include "platform/db/installation.h"

#include <thread>

namespace {

// FX with its brand BX joins the demo's group, in the master's schema or in one of its own. The master writes
// with the login of its tenant.
class GroupRows : public DatabaseTest, public testing::WithParamInterface<const char*> {
  protected:
    static std::function<void()> joinIn(const QByteArray& home)
    {
        return [home] {
            db::Installation(test::server("postgres")).addTenant(tenant().server().database, "another");
            test::asMaker(QByteArray(R"(
                set search_path to $home, public;
                insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('FX', '$home');
                insert into directory.ecm_brand (brand_idx, franchise_idx) values ('BX', 'FX');
                insert into ecm_baesongcar (franchise_idx, baesongcar_code, baesongcar_name) values ('FX', '001', '제 차');
                insert into ecm_zone (franchise_idx, zone_type, zone_name) values ('FX', '1', '제주');
                insert into tenant.ecm_franchise_group (master_franchise_idx, franchise_idx, dbuser_id, is_use)
                values ('F24010200001', 'FX', '$home', 'Y'))")
                              .replace("$home", home));
        };
    }
    static inline test::Scene inMastersSchema{joinIn("tenant")}, inItsOwn{joinIn("another")};

    GroupRows() : DatabaseTest(GetParam() == QByteArray("tenant") ? inMastersSchema : inItsOwn)
    {
        becomeMaker();
        tenant().exec("set search_path to :home, public", {{"home", db::Name(GetParam())}});
    }
    // "$m" is the master.
    static QByteArray forMaster(QByteArray script) { return script.replace("$m", "'F24010200001'"); }
    void asMaster(const QByteArray& script)
    {
        tenant().script("set local session authorization tenant; set local search_path to tenant, public");
        tenant().script(forMaster(script));
        tenant().script(QByteArray("set local session authorization default; set local search_path to ") +
                        GetParam() + ", public");
    }
    static QString members(const QByteArray& values, const QByteArray& table,
                           const QByteArray& condition = "true")
    {
        return ask("select string_agg(line, '|' order by line) from " + table + ", concat_ws(' ', " + values +
                   ") line where franchise_idx = 'FX' and " + condition);
    }
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Home, GroupRows, testing::Values("tenant", "another"));

TEST_P(GroupRows, ANewMemberGetsThemAllAndKeepsItsOwn)
{
    for (const QByteArray table : {"ecm_jaje_master", "ecm_jaje_purchase", "ecm_jaje_pi_2", "ecm_jaje_pi_3",
                                   "ecm_purchasecompany", "ecm_controlcenter", "ecm_baesongcourse"})
        EXPECT_EQ(ask("select count(*) from " + table + " where franchise_idx = 'FX'"),
                  ask("select count(*) from tenant." + table + " where franchise_idx = 'F24010200001'"))
            << table.constData();
    EXPECT_EQ(members("baesongcar_name", "ecm_baesongcar"), "제 차|통합 1호차|통합 2호차");
    EXPECT_EQ(members("zone_code, zone_name", "ecm_zone", "zone_type = '1'"), "001 제주|002 경기|003 인천");
    EXPECT_EQ(members("center_name, center_id, center_pw", "ecm_controlcenter"), "대전통합센터");
    EXPECT_EQ(members("purchase_code, purchase_id, purchase_pw", "ecm_purchasecompany"), "101|102");
    EXPECT_EQ(members("jaje_l1_nm", "ecm_jaje_pi_1"), "") << "none is chosen for its brand";
}

TEST_P(GroupRows, NewRowsComeUnderTheMastersCodes)
{
    asMaster(R"(
        insert into ecm_zone (franchise_idx, zone_type, zone_name) values ($m, '1', '강원');
        insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx, jaje_l1_nm)
        values ($m, '20100', 'BX', '별미'), ($m, '20100', 'B24010200003', '별미'), ($m, '20101', 'BX', '잠깐');
        delete from ecm_jaje_pi_1 where franchise_idx = $m and jaje_l1_cd = '20101';
        insert into ecm_jaje_master (franchise_idx, jaje_name, jaje_l1_cd, center_code, release_price1, image)
        values ($m, '항정살', '20100', '101', 900, 'picture');
        insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code) values ($m, '20009', '101'), ($m, '20009', '102');
        with old as (delete from ecm_jaje_purchase where franchise_idx = $m and jaje_code = '20009')
        insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code) values ($m, '20009', '102'))");
    EXPECT_EQ(members("zone_code", "ecm_zone", "zone_name = '강원'"), "101");
    EXPECT_EQ(members("jaje_l1_cd, brand_idx, jaje_l1_nm", "ecm_jaje_pi_1"), "20100 BX 별미");
    EXPECT_EQ(members("jaje_code, jaje_l1_cd, center_code, release_price1, encode(image, 'escape')",
                      "ecm_jaje_master", "jaje_name = '항정살'"),
              "20009 20100 101 900 picture");
    EXPECT_EQ(members("purchase_code", "ecm_jaje_purchase", "jaje_code = '20009'"), "102");
}

TEST_P(GroupRows, OnlyWhatTheMasterChangedIsWrittenAndNoReleasePrice)
{
    tenant().script(R"(
        update ecm_jaje_master set buy_price1 = 1, release_price1 = 2 where franchise_idx = 'FX';
        update ecm_controlcenter set center_empnm = '우리 담당' where franchise_idx = 'FX';
        delete from ecm_jaje_purchase where franchise_idx = 'FX';
        update ecm_baesongcourse set baesongcourse_name = '우리 코스' where franchise_idx = 'FX')");
    asMaster(R"(
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_name) values ($m, '101', '07', '통합 토');
        update ecm_jaje_master set jaje_use_yn = '1', buy_price2 = 3, release_price1 = 4 where franchise_idx = $m;
        update ecm_controlcenter set center_name = '새 센터', center_pw = 'new' where franchise_idx = $m)");
    tenant().exec("call tenant.job_group_rows()");
    EXPECT_EQ(members("jaje_use_yn, buy_price1, buy_price2, release_price1", "ecm_jaje_master",
                      "jaje_code = '20001'"),
              "1 1 3 2");
    EXPECT_EQ(members("center_name, center_empnm, center_pw", "ecm_controlcenter"), "새 센터 우리 담당");
    EXPECT_EQ(members("jaje_code", "ecm_jaje_purchase"), "");
    EXPECT_EQ(members("baesongcourse_day, baesongcourse_name", "ecm_baesongcourse"),
              "02 우리 코스|04 우리 코스|06 우리 코스|07 우리 코스");
    tenant().exec(
        "insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day) values "
        "('FX', '101', '01')");
    asMaster("update ecm_baesongcourse set baesongcourse_name = '새 코스' where franchise_idx = $m and "
             "baesongcourse_day = '02'");
    EXPECT_EQ(members("baesongcourse_day, baesongcourse_name", "ecm_baesongcourse"),
              "01 새 코스|02 새 코스|04 새 코스|06 새 코스|07 새 코스");
}

TEST_P(GroupRows, TheMasterSeesTheRowsOfActiveMembers)
{
    tenant().script(R"(
        insert into directory.ecm_store_info (store_idx, brand_idx) values ('IX', 'BX');
        insert into directory.edm_store_erp (erp_idx, erp_store_idx) values ('EX', 'IX');
        insert into directory.erp_user (us_idx, franchise_idx) values ('UX', 'FX');
        insert into edm_vbank (franchise_idx, franchise_or_brand, brand_idx) values ('FX', 'F', 'FX');
        insert into erp_vbank (vbank_idx, franchise_idx) values ('X', 'FX');
        insert into erp_storejaje_group (franchise_idx, sj_group_code) values ('FX', 'X');
        insert into erp_storejaje_jaje (franchise_idx, jaje_code, sj_group_code) values ('FX', 'X', 'X');
        insert into edm_store_erp_extend (store_idx) values ('IX');
        insert into ecm_ipgeum_record (store_idx) values ('IX');
        insert into erp_storejaje_store (store_idx) values ('IX');
        insert into erp_store_balju (balju_idx, store_idx) values ('X', 'IX');
        insert into erp_store_banpum (balju_idx, store_idx) values ('X', 'IX');
        insert into erp_store_disuse (balju_idx, store_idx) values ('X', 'IX');
        insert into erp_store_balju_list (balju_list_idx, balju_idx) values ('X', 'X');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx) values ('X', 'X');
        insert into erp_store_disuse_list (balju_list_idx, balju_idx) values ('X', 'X'))");
    const QByteArrayList views{"ecm_store_info_group",
                               "edm_store_erp_group",
                               "erp_user_group",
                               "edm_vbank_group",
                               "erp_vbank_group",
                               "erp_storejaje_group_group",
                               "erp_storejaje_jaje_group",
                               "edm_store_erp_extend_group",
                               "ecm_ipgeum_record_group",
                               "erp_storejaje_store_group",
                               "erp_store_balju_group",
                               "erp_store_banpum_group",
                               "erp_store_disuse_group",
                               "erp_store_balju_list_group",
                               "erp_store_banpum_list_group",
                               "erp_store_disuse_list_group"};
    for (const QByteArray& view : views)
        EXPECT_EQ(ask("select string_agg(master_franchise_idx, ' ') from tenant." + view +
                      " where franchise_idx = 'FX'"),
                  "F24010200001")
            << view.constData();
    tenant().exec("update tenant.ecm_franchise_group set is_use = 'N'");
    for (const QByteArray& view : views + QByteArrayList{"linked_user"})
        EXPECT_EQ(ask("select count(*) from tenant." + view), "0") << view.constData();
}

TEST_P(GroupRows, TheMasterSeesAllOrdersOfATenantAsLongAsItHasAMember)
{
    tenant().exec(
        "insert into another.erp_store_balju (balju_idx, store_idx) values ('1', 'I1'), ('2', 'I2')");
    const QByteArray orders = "select count(*) from tenant.erp_store_balju_all where home = 'another'";
    EXPECT_EQ(ask(orders), GetParam() == QByteArray("another") ? "2" : "0");
    tenant().exec("update tenant.ecm_franchise_group set is_use = 'N'");
    EXPECT_EQ(ask(orders), "0");
    EXPECT_NO_THROW(
        ask("select from tenant.erp_store_balju_group where 1 / (store_idx <> 'I2')::integer = 1"))
        << "an error would tell the stores";
}

TEST_P(GroupRows, AMemberThatReturnsCatchesUp)
{
    asMaster("insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx) values ($m, '20100', 'BX')");
    tenant().exec("update tenant.ecm_franchise_group set is_use = 'N'");
    asMaster(R"(
        update ecm_jaje_master set jaje_use_yn = '1', release_price1 = 4 where franchise_idx = $m and jaje_code = '20001';
        insert into ecm_jaje_master (franchise_idx, jaje_use_yn, release_price1) values ($m, '0', 5);
        update ecm_baesongcar set baesongcar_gisa = 'a' where franchise_idx = $m;
        update ecm_purchasecompany set purchase_bank = 'b' where franchise_idx = $m;
        update ecm_jaje_pi_2 set jaje_l2_nm = 'c' where franchise_idx = $m;
        update ecm_jaje_pi_3 set jaje_l3_nm = 'd' where franchise_idx = $m;
        delete from ecm_jaje_pi_1 where franchise_idx = $m and brand_idx = 'BX')");
    const auto materials = [&] {
        return members("jaje_code, jaje_use_yn, release_price1", "ecm_jaje_master",
                       "jaje_code in ('20001', '20009')");
    };
    tenant().exec("call tenant.job_group_rows()");
    EXPECT_EQ(materials(), "20001 0 74000");
    tenant().exec("update tenant.ecm_franchise_group set is_use = 'Y'");
    EXPECT_EQ(materials(), "20001 1 74000|20009 0 5");
    EXPECT_EQ(members("jaje_l1_cd", "ecm_jaje_pi_1"), "");
    EXPECT_EQ(ask(R"(
        select concat((select string_agg(distinct baesongcar_gisa, '') from ecm_baesongcar where franchise_idx = 'FX'),
                      (select string_agg(distinct purchase_bank, '') from ecm_purchasecompany where franchise_idx = 'FX'),
                      (select string_agg(distinct jaje_l2_nm, '') from ecm_jaje_pi_2 where franchise_idx = 'FX'),
                      (select string_agg(distinct jaje_l3_nm, '') from ecm_jaje_pi_3 where franchise_idx = 'FX')))"),
              "abcd");
}

TEST_P(GroupRows, TheJobBringsAMaterialThatIsMissing)
{
    tenant().exec("delete from ecm_jaje_master where franchise_idx = 'FX' and jaje_code = '20001'");
    tenant().exec("call tenant.job_group_rows()");
    EXPECT_EQ(members("jaje_code", "ecm_jaje_master", "jaje_code = '20001'"), "20001");
}

TEST_P(GroupRows, AMemberOfAnOlderDatabaseCatchesUpButKeepsItsOwnSupplier)
{
    tenant().script(R"(
        update ecm_jaje_master set jaje_use_yn = '1' where franchise_idx = 'FX';
        update ecm_purchasecompany set purchase_id = 'ID', purchase_name = '옛 이름' where franchise_idx = 'FX';
        update ecm_purchasecompany set purchase_biz_no = null, purchase_bank = '제 은행'
        where franchise_idx = 'FX' and purchase_code = '102';
        update tenant.ecm_franchise_group set is_behind = true;
        call tenant.job_group_rows())");
    asMaster("update ecm_purchasecompany set purchase_bank = '새 은행' where franchise_idx = $m");
    EXPECT_EQ(members("jaje_use_yn", "ecm_jaje_master", "jaje_code = '20001'"), "0");
    EXPECT_EQ(members("purchase_code, purchase_id, purchase_name, purchase_bank", "ecm_purchasecompany"),
              "101 ID 통합식자재 새 은행|102 ID 옛 이름 제 은행");
}

TEST_P(GroupRows, TheJobAndASaveOfTheMasterBringThemOnce)
{
    tenant().script(R"(
        delete from ecm_jaje_master where franchise_idx = 'FX';
        delete from ecm_jaje_purchase where franchise_idx = 'FX')");
    const auto maker = login.database.owner(), master = login.database.session();
    maker->script("begin; call tenant.job_group_rows()");
    std::thread job([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        maker->script("commit");
    });
    master->script(forMaster(
        "update ecm_jaje_master set jaje_name = '새 이름' where franchise_idx = $m and jaje_code = '20001'"));
    job.join();
    EXPECT_EQ(members("jaje_name", "ecm_jaje_master", "jaje_code = '20001'"), "새 이름");
    EXPECT_EQ(
        members("purchase_code", "ecm_jaje_purchase", "jaje_code = '20001'"),
        ask("select string_agg(purchase_code, '|' order by purchase_code) from tenant.ecm_jaje_purchase "
            "where franchise_idx = 'F24010200001' and jaje_code = '20001'"));
}

TEST_P(GroupRows, NothingElseOfAMemberIsReached)
{
    asMaster(R"(
        insert into ecm_baesongcar (franchise_idx, baesongcar_code) values ($m, '001'), ($m, '002'), ($m, 'x'), ('F11062000001', '103');
        update ecm_baesongcar set baesongcar_name = '남의 차' where franchise_idx = $m and baesongcar_code = '001';
        update ecm_baesongcar set baesongcar_code = '004' where franchise_idx = $m and baesongcar_code = '101';
        update ecm_baesongcar set franchise_idx = 'FY' where franchise_idx = $m and baesongcar_code = '102';
        update ecm_jaje_master set center_code = '001' where franchise_idx = $m;
        delete from ecm_controlcenter where franchise_idx = $m)");
    EXPECT_EQ(members("baesongcar_code, baesongcar_name", "ecm_baesongcar"),
              "001 제 차|101 통합 1호차|102 통합 2호차");
    EXPECT_EQ(members("jaje_code, center_code", "ecm_jaje_master", "jaje_code = '20001'"), "20001");
    EXPECT_EQ(members("center_code", "ecm_controlcenter"), "101");
    // The steps have no rights of their own.
    EXPECT_THROW(asMaster("call complete_member(row('F11062000001', 'FX', 'another'))"), db::Error);
}
