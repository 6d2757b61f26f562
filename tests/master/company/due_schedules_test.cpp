#include "windows.h"

namespace {

// What waits for the demo's stores: 겨울 메뉴 가격 brings three dishes (000001 to 000003) to the four open
// ones, 쿠폰 개편 the coupons 700001 and 700002 to 강남점 and 강남역점, 점심세트 구성 변경 a menu to the same
// two.
class DueSchedules : public Company {
  protected:
    static void carryOut(const QString& title)
    {
        tenant().exec("update erp_schedule set notify_date = sysdate() where schedule_title = :title",
                      {{"title", title}});
        test::asMaker("call job_schedules()");
    }
    static void addToDishes(const QStringList& goods)
    {
        for (const QString& code : goods)
            tenant().exec(
                "insert into erp_schedule_type1_goods select :code, schedule_idx, :code from erp_schedule "
                "where schedule_title = '겨울 메뉴 가격'",
                {{"code", code}});
    }
    static void carryOutDishes() { carryOut("겨울 메뉴 가격"); }
    static void carryOutCoupons() { carryOut("쿠폰 개편"); }
};

// 누리봄밥상 schedules a new set with two groups of the same name, which offer a new side dish; one offers
// 제육쌈밥정식 too, whose barcode the new dish has.
class DueSets : public DueSchedules {
  protected:
    DueSets()
    {
        tenant().script(R"(
            insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb)
            values ('B24010200001', '000701', '새 세트', '02'), ('B24010200001', '000702', '새 반찬', '00');
            insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, qty, seq, use_yn)
            values ('B24010200001', 70, '000701', '반찬', 2, 3, 'Y'), ('B24010200001', 71, '000701', '반찬', 1, 4, 'Y');
            insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, qty, seq, seq_prt, use_yn)
            values ('B24010200001', 70, '000702', 1, 4, 5, 'Y'), ('B24010200001', 71, '000702', 1, 6, 7, 'Y'),
                   ('B24010200001', 71, '000006', 1, 7, 8, 'Y'))");
        addToDishes({"000701"});
    }
};

} // namespace

TEST_F(DueSchedules, ADishComesToTheClassWhereTheStoreHasIt)
{
    tenant().script(R"(
        call move_goods_class('I24010200001', 2, '0001', '0001', '0002');
        call move_goods_class('B24010200001', 3, '0002', '0001', '0002');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm)
        values ('B24010200001', '0001', '0099', '특선'), ('B24010200001', '0002', '0099', '같은 코드'), ('I24010200001', '0002', '0099', '같은 코드'),
               ('I24010200001', '0001', '0003', '옛 한상');
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm) values ('I24010200001', '0000', '0002', '옛 정식');
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd)
        values ('B24010200001', '000721', '특선 찌개', '0001', '0001', '0099');
        update pi_1 set prod_l1_nm = '우리 식사' where store_idx = 'I24010200001' and prod_l1_cd = '0001')");
    addToDishes({"000005", "000721"});
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd
        from pi_master p join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd) join pi_3 using (store_idx, prod_l2_cd, prod_l3_cd)
        where store_idx = 'I24010200001' and prod_cd in ('000001', '000003', '000005', '000721') and p.send_yn = 'N' order by 1)"),
              "000001,0002,0001,0001|000003,0002,0001,0002|000005,0001,0002,0003|000721,0002,0001,0099");
    EXPECT_EQ(ask("select count(*) from pi_2 where store_idx = 'I24010200001' and prod_l2_cd = '0001'"), "1");
    EXPECT_EQ(ask("select prod_l1_nm from pi_1 where store_idx = 'I24010200001' and prod_l1_cd = '0001'"),
              "우리 식사");
}

TEST_F(DueSchedules, GoodsBringTheClassesThatAStoreLacks)
{
    tenant().script(R"(
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, use_yn)
        values ('B24010200001', '0777', '새 분류', 'Y'), ('I24010200002', '0777', '새 분류', 'N'); -- stopped, since empty
        insert into pi_1_alt_lang (store_idx, prod_l1_cd, alt_lang_type, alt_string) values ('B24010200001', '0777', '001', 'new');
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm) values ('B24010200001', '0777', '0778', '둘');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, use_yn) values ('B24010200001', '0778', '0779', '셋', 'N'); -- hidden
        update pi_master set sal_tot_amt = 77777, prod_l1_cd = '0777', prod_l2_cd = '0778', prod_l3_cd = '0779'
        where store_idx = 'B24010200001' and prod_nm = '사이다';
        update pi_master set sal_tot_amt = 77777 where store_idx = 'B24010200001' and prod_nm = '매실차'; -- stays there
        delete from pi_master where store_idx = 'I24010200003' and prod_nm = '사이다';
        insert into erp_schedule_type1_store -- of another brand
        select 'X', schedule_idx, 'I24010200007' from erp_schedule where schedule_title = '겨울 메뉴 가격')");
    addToDishes({"000019"});
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select right(store_idx, 1), prod_nm, prod_l1_nm, pi_1.use_yn, prod_l2_nm, prod_l3_nm, pi_3.use_yn, alt_string, p.send_yn
        from pi_master p left join pi_1 using (store_idx, prod_l1_cd) left join pi_1_alt_lang using (store_idx, prod_l1_cd)
        left join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd) left join pi_3 using (store_idx, prod_l2_cd, prod_l3_cd)
        where sal_tot_amt = 77777 and store_idx like 'I%' order by 1)"),
              "1,사이다,새 분류,Y,둘,셋,N,new,N|2,사이다,새 분류,Y,둘,셋,N,new,N|3,사이다,새 "
              "분류,Y,둘,셋,N,new,N|4,사이다,새 분류,Y,둘,셋,N,new,N");
}

TEST_F(DueSchedules, ARenamedClassIsCalledSoWhereTheStoreHasNotNamedItItself)
{
    tenant().script(R"(
        call move_goods_class('I24010200003', 3, '0001', '0001', '0002'); -- head office has moved it, or the store
        update pi_1 set prod_l1_nm = '우리 식사' where store_idx = 'I24010200002' and prod_l1_cd = '0001';
        update pi_1 set prod_l1_nm = '한 끼' where store_idx = 'B24010200001' and prod_l1_cd = '0001';
        update pi_3 set prod_l3_nm = '국물' where store_idx = 'B24010200001' and (prod_l2_cd, prod_l3_cd) = ('0001', '0001'))");
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select right(store_idx, 1), prod_l1_nm, prod_l3_nm, pi_3.send_yn
        from pi_master join pi_1 using (store_idx, prod_l1_cd) join pi_3 using (store_idx, prod_l2_cd, prod_l3_cd)
        where prod_cd = '000001' and store_idx between 'I24010200001' and 'I24010200003' order by 1)"),
              "1,한 끼,국물,N|2,우리 식사,국물,N|3,한 끼,국물,N");
}

// 강남점 has stopped all classes with the last dish in them, 강남역점 only the classes.
TEST_F(DueSchedules, ADishOpensItsClassesWhereNothingElseWasSoldInThem)
{
    tenant().script(R"(
        update pi_1 set use_yn = 'N' where store_idx in ('I24010200001', 'I24010200002');
        update pi_2 set use_yn = 'N' where store_idx in ('I24010200001', 'I24010200002');
        update pi_3 set use_yn = 'N' where store_idx in ('I24010200001', 'I24010200002');
        update pi_3 set use_yn = 'N' where store_idx = 'B24010200001' and prod_l3_nm = '장찌개'; -- hidden everywhere
        update pi_master set use_yn = 'N' where store_idx = 'I24010200001')");
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select right(store_idx, 1), prod_l3_nm, a.use_yn || b.use_yn
        from pi_1 a join pi_2 b using (store_idx, prod_l1_cd) join pi_3 c using (store_idx, prod_l2_cd)
        where store_idx in ('I24010200001', 'I24010200002') and c.use_yn = 'Y' order by 2)"),
              "1,김치찌개,YY");
}

TEST_F(DueSchedules, ADishLeavesItsKeyItsPrinterAndItsStockToTheStore)
{
    tenant().exec(R"(
        update pi_master set seq = 77, bg_color_cd = '09', inv_yn = 'Y', plu_cd = '7', pur_cd = 'own', sf_inv_qty = 1, unit_sf_inv_qty = 2,
                             in_qty = 3, unit_in_qty = 4, min_qty = 5, unit_min_qty = 6, multiprint_use = 'Y', multiprint_com = '007'
        where store_idx = 'I24010200001' and prod_cd = '000001')");
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select prod_cd, seq, bg_color_cd, inv_yn, plu_cd, pur_cd, sf_inv_qty, unit_sf_inv_qty, in_qty, unit_in_qty, min_qty,
               unit_min_qty, multiprint_use, multiprint_com
        from pi_master where store_idx = 'I24010200001' and prod_cd = '000001' and send_yn = 'N')"),
              "000001,77,09,Y,7,own,1,2,3,4,5,6,Y,007");
}

TEST_F(DueSchedules, ABarcodeStaysWithTheGoodsThatHaveItAtTheStore)
{
    tenant().script(R"(
        update pi_master set bcd_no = 'mine' where store_idx = 'I24010200001' and prod_cd = '900001';
        update pi_master set bcd_no = 'next' where (store_idx, prod_cd) in (('I24010200001', '000003'), ('I24010200007', '000005'));
        update pi_master set bcd_no = case prod_cd when '000001' then 'next' when '000003' then 'mine' end
        where store_idx = 'B24010200001')");
    carryOutDishes();
    EXPECT_EQ(ask("select prod_cd, bcd_no from pi_master where store_idx = 'I24010200001' and send_yn = 'N' "
                  "order by 1"),
              "000001,next|000002,|000003,")
        << "what another dish of the schedule has is free";
}

TEST_F(DueSchedules, ADishHasTheOtherLanguagesOfTheBrand)
{
    tenant().script(R"(
        delete from pi_master_alt_lang where store_idx = 'B24010200001';
        insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type) values ('B24010200001', '000003', '002');
        insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type)
        values ('I24010200001', '000001', '001'), ('I24010200001', '900001', '003'), ('I24010200007', '000001', '004'))");
    carryOutDishes();
    EXPECT_EQ(ask("select prod_cd, alt_lang_type from pi_master_alt_lang "
                  "where store_idx in ('I24010200001', 'I24010200007') order by 2"),
              "000003,002|900001,003|000001,004")
        << "those of other goods and stores stay";
}

TEST_F(DueSets, ASetBringsItsGroupsWithWhatTheyOffer)
{
    // Beside it: a set that isn't scheduled, another brand's, and a menu that isn't a set.
    tenant().script(R"(
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb)
        values ('B24010200001', '000703', '다른 반찬', '00'), ('B24010200001', '000704', '나중 세트', '02'), ('BX', '000025', '남의 세트', '02');
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, qty, seq, use_yn)
        values ('B24010200001', 72, '000704', '나중', 1, 5, 'Y');
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, qty, seq, seq_prt, use_yn)
        values ('B24010200001', 72, '000702', 1, 8, 9, 'Y'), ('B24010200001', 1, '000703', 1, 8, 9, 'Y');
        update pi_setgroup set prod_g_nm = '아직' where store_idx = 'B24010200001' and prod_g_cd = '000025';
        insert into pi_setgroup_alt_lang (store_idx, prod_cd, setgroup_no, alt_lang_type, alt_string)
        values ('B24010200001', '000701', 70, '001', 'side'), ('B24010200002', '000701', 70, '002', 'theirs'))");
    addToDishes({"000025"});
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select prod_g_nm, g.qty, g.seq, prod_nm, i.qty, i.seq, i.seq_prt, g.send_yn || i.send_yn, alt_string || a.send_yn
        from pi_setgroup g
        left join pi_setgroup_alt_lang a on (a.store_idx, a.prod_cd, a.setgroup_no) = (g.store_idx, g.prod_g_cd, g.setgrp_prod_no)
        join pi_setitem i on (i.store_idx, i.setitem_prod_no) = (g.store_idx, g.setgrp_prod_no)
        join pi_master p on (p.store_idx, p.prod_cd) = (i.store_idx, i.prod_i_cd)
        where g.store_idx = 'I24010200001' and g.use_yn = 'Y' and i.use_yn = 'Y' and g.send_yn = 'N' order by setgrp_prod_no, i.seq)"),
              "반찬,2,3,새 반찬,1,4,5,NN,sideN|반찬,1,4,새 반찬,1,6,7,NN,|반찬,1,4,제육쌈밥정식,1,7,8,NN,");
    EXPECT_EQ(ask("select prod_nm from pi_master where store_idx = 'I24010200001' and prod_cd in ('000701', "
                  "'000702', '000703', '000704') order by 1"),
              "새 반찬|새 세트");
}

TEST_F(DueSets, ANewMenuBringsItsChoicesToo)
{
    tenant().script(R"(
        update pi_master set prod_gb = '01' where prod_cd = '000701';
        insert into pi_master (store_idx, prod_cd, prod_gb) values ('I24010200002', '000701', '01') -- which it sells without any)");
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select right(store_idx, 1), string_agg(prod_g_nm, ' ') from pi_setgroup
        where store_idx in ('I24010200001', 'I24010200002') and prod_g_cd = '000701' group by 1)"),
              "1,반찬 반찬");
}

TEST_F(DueSets, AGroupThatTheStoreAddedGoesOnButForANamesake)
{
    tenant().script(R"(
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, use_yn, send_yn)
        values ('I24010200001', 1000, '000701', '매장', 'Y', 'Y'), ('I24010200001', 1001, '000701', '반찬', 'Y', 'Y');
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, use_yn, send_yn)
        values ('I24010200001', 1000, '000001', 'Y', 'Y'), ('I24010200001', 1001, '000001', 'Y', 'Y'))");
    carryOutDishes();
    EXPECT_EQ(ask(R"(
        select string_agg(concat(setgrp_prod_no, g.use_yn, g.send_yn, i.use_yn, i.send_yn), ' ' order by setgrp_prod_no)
        from pi_setgroup g join pi_setitem i on (i.store_idx, i.setitem_prod_no) = (g.store_idx, g.setgrp_prod_no)
        where g.store_idx = 'I24010200001' and setgrp_prod_no in (1000, 1001))"),
              "1000YYYY 1001NNNN")
        << "the tills learn of what has stopped, and only of that";
}

TEST_F(DueSets, WhatIsOnlyOfferedStaysAsTheStoreHasIt)
{
    tenant().script(R"(
        update pi_master set bcd_no = 'same', sal_tot_amt = 77777 where store_idx = 'B24010200001' and prod_cd in ('000006', '000702');
        update pi_master set bcd_no = 'same' where store_idx = 'I24010200001' and prod_cd = '000006';
        insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type, alt_string) values ('I24010200001', '000006', '001', 'mine'))");
    carryOutDishes();
    EXPECT_EQ(ask("select prod_nm, sal_tot_amt, bcd_no, alt_string from pi_master left join "
                  "pi_master_alt_lang using (store_idx, prod_cd) "
                  "where store_idx = 'I24010200001' and prod_cd in ('000006', '000702') order by prod_cd"),
              "제육쌈밥정식,13000,same,mine|새 반찬,77777,,");
}

TEST_F(DueSchedules, AMenuBringsWhatItOffersNow)
{
    // The brand has dropped a drink; 강남역점 uses the number of one of the menu's groups for something else;
    // another schedule has another menu.
    tenant().script(R"(
        delete from pi_setitem where store_idx = 'B24010200001'
           and prod_i_cd in (select prod_cd from pi_master where store_idx = 'B24010200001' and prod_nm = '매실차');
        update pi_setgroup set prod_g_cd = '900001' where store_idx = 'I24010200002' and setgrp_prod_no = 1;
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb) values ('B24010200001', '000711', '점심 선택', '01');
        insert into erp_schedule_type3_sltitem values ('later', 'later', '000711'))");
    carryOut("점심세트 구성 변경");
    const auto offered = [](const QString& store, const QString& menu) {
        return ask(R"(
            select string_agg(p.prod_nm || i.use_yn, ' ' order by g.seq, i.seq)
            from pi_setgroup g
            join pi_setitem i on (i.store_idx, i.setitem_prod_no) = (g.store_idx, g.setgrp_prod_no)
            join pi_master p on (p.store_idx, p.prod_cd) = (i.store_idx, i.prod_i_cd)
            join pi_master m on (m.store_idx, m.prod_cd) = (g.store_idx, g.prod_g_cd)
            where g.store_idx = :store and g.use_yn = 'Y' and m.prod_nm like :menu)",
                   {{"store", store}, {"menu", menu}});
    };
    for (const char* store : {"I24010200001", "I24010200002"})
        EXPECT_EQ(offered(store, "누리봄 점심세트"), "우렁된장찌개Y 묵은지김치찌개Y 사이다Y 매실차N");
    EXPECT_EQ(offered("I24010200002", "점주특선%"), "우렁된장찌개Y 묵은지김치찌개Y");
    EXPECT_EQ(ask("select count(*) from pi_master where prod_nm = '점심 선택'"), "1");
}

TEST_F(DueSchedules, ADiscountBringsItsGroupAndReplacesAllConditionsButTheStoresOwn)
{
    tenant().script(R"(
        update dc_master set dc_amt = 5000 where store_idx = 'B24010200001' and dc_cd = '700001';
        delete from dc_master where store_idx = 'B24010200001' and dc_cd = '700002';
        insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, dc_amt, use_yn, send_yn)
        values ('B24010200001', '700003', '0002', '700001', 5000, 'Y', 'Y'),
               ('B24010200001', '700004', '0003', '700013', 1, 'Y', 'Y'), -- not in the schedule
               ('B24010200001', '000001', '0002', '700002', 5000, 'Y', 'Y'),
               ('I24010200001', '000001', '0002', '700002', 7, 'Y', 'Y'), -- the store's own
               ('I24010200001', '700005', '0003', '700013', 9, 'Y', 'Y');
        update dc_groupcode set dcgrp_nm = '새 쿠폰' where store_idx = 'B24010200001' and dcgrp_cd = '0002';
        insert into erp_schedule_type2_dccode select 'later', 'later', '0003', '700013')");
    carryOutCoupons();
    EXPECT_EQ(ask("select dcmst_cd, dc_amt, use_yn, send_yn from dc_master where store_idx = 'I24010200001' "
                  "order by 1"),
              "000001,7,Y,Y|700001,5000,Y,N|700002,2000,N,N|700003,5000,Y,N|700005,9,Y,Y");
    EXPECT_EQ(ask("select count(*) from dc_master where store_idx = 'I24010200003' and use_yn = 'N'"), "0");
    EXPECT_EQ(ask("select store_idx from dc_groupcode where dcgrp_nm = '새 쿠폰' and store_idx like 'I%' "
                  "order by 1"),
              "I24010200001|I24010200002");
}

TEST_F(DueSchedules, AConditionNamesTheClassesOfTheStore)
{
    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, prodl1cd, prodl2cd)
        values ('B24010200001', '700003', '0002', '700001', '0001', '0001');
        update dc_master set prodcd = '000003' where dcmst_cd = '700001';
        update pi_master set prod_l1_cd = '1', prod_l2_cd = '2', prod_l3_cd = '3' where store_idx = 'I24010200001' and prod_cd = '000003';
        call move_goods_class('I24010200001', 2, '0001', '0001', '0002'))");
    carryOutCoupons();
    EXPECT_EQ(ask("select dcmst_cd, prodl1cd, prodl2cd, prodl3cd from dc_master "
                  "where store_idx = 'I24010200001' and dc_cd = '700001' order by 1"),
              "700001,1,2,3|700003,0002,0001,");
}

TEST_F(DueSchedules, OnlyAStampCardMayBeTheStoresOwn)
{
    tenant().script(R"(
        update dc_code set bigo = 'STNBR' where store_idx = 'I24010200001' and dc_cd = '900070';
        update dc_code set bigo = null where store_idx = 'I24010200002' and dc_cd = '900070';
        update dc_code set bigo = 'STORE' where (store_idx, dc_cd) in (('I24010200001', '700001'), ('I24010200004', '900070'));
        insert into erp_schedule_type1_store select 'X', schedule_idx, 'I24010200004' from erp_schedule where schedule_title = '쿠폰 개편';
        insert into erp_schedule_type2_dccode select '900070', schedule_idx, '0001', '900070' from erp_schedule where schedule_title = '쿠폰 개편')");
    carryOutCoupons();
    EXPECT_EQ(ask("select string_agg(concat(right(store_idx, 1), bigo), ' ' order by store_idx, dc_cd) "
                  "from dc_code "
                  "where dc_cd in ('700001', '900070') and store_idx in (select store_idx from "
                  "erp_schedule_type1_store)"),
              "1 1STNBR 2 2BRAND 3 3BRAND 4 4STORE")
        << "only a stamp card may be the store's own";
}

TEST_F(DueSchedules, WhatIsDoneOrNotYetDueStaysWhereItIs)
{
    for (const char* kept : {"가을 메뉴 종료", "겨울 메뉴 가격"})
        test::asMaker(
            "call schedule_proc('" +
            ask("select schedule_idx from erp_schedule where schedule_title = '" + QByteArray(kept) + '\'')
                .toUtf8() +
            "')");
    EXPECT_EQ(ask("select count(*) from pi_master where send_yn = 'N' and store_idx = 'I24010200003'"), "0")
        << "done, or not yet due";
}

TEST_F(DueSchedules, AFailedOneWaitsAndHoldsUpNoOther)
{
    const char* states = "select schedule_title, schedule_state from erp_schedule where schedule_type > 1 "
                         "order by schedule_type";
    tenant().exec("update erp_schedule set notify_date = sysdate()");
    test::asMaker(
        "alter table dc_groupcode add constraint broken check (false) not valid; call job_schedules()");
    EXPECT_EQ(ask(states), "쿠폰 개편,READY|점심세트 구성 변경,DONE");
    EXPECT_EQ(ask("select count(*) from dc_code where send_yn = 'N'"), "0") << "a part of it";
    test::asMaker("alter table dc_groupcode drop constraint broken; call job_schedules()");
    EXPECT_EQ(ask(states), "쿠폰 개편,DONE|점심세트 구성 변경,DONE");
}
