#include "platform/text/korean.h"
#include "support/file_server.h"
#include "windows.h"

#include <QAction>
#include <QBuffer>
#include <QImage>
#include <QLabel>
#include <QRegularExpression>
#include <QTest>
#include <QTextEdit>

namespace {

class Sending : public Company {
  protected:
    static QString workRows()
    {
        return ask(
            R"(select count(*) from (select from erp_store_list_temp union all select from erp_brand_list_temp
                                              union all select from erp_goods_list_temp) work)");
    }
    QString fileWith(const QString& name, const QByteArray& content) const
    {
        test::writeFile(folder.filePath(name), content);
        return folder.filePath(name);
    }
    static QByteArray png(Qt::GlobalColor colour)
    {
        QImage image(40, 30, QImage::Format_RGB32);
        image.fill(colour);
        QBuffer bytes;
        image.save(&bytes, "PNG");
        return bytes.data();
    }
    // Enters a schedule that is due, for 강남점 and 분당점.
    void schedule(void (*show)(), const char* button, const char* field, const QString& item)
    {
        open(show);
        inEditor(Tool::New, [&](QWidget& editor) {
            test::type(editor, "EditScheduleTitle", "새 예약");
            tick(editor, "BtnStoreSelect", "STORE_NM", {"강남역점"});
            tick(editor, button, field, {item});
            for (const char* brand : {"달보드레분식", "누리봄밥상"}) // which has others of both
                test::choose(editor, "EditBrandIdx", brand);
            expectRequired(editor, "BtnOK", {{"EditScheduleTitle", "제목을 확인해주십시오."}});
            formOf(editor).setValue("notify_day", QDate::currentDate().addDays(-2).toString(Qt::ISODate));
            formOf(editor).setValue("notify_time", "09:08:07");
            formOf(editor).setValue("schedule_note", "메모");
            EXPECT_EQ(press("BtnOK", &editor), "매장을 선택해주십시오.");
            tick(editor, "BtnStoreSelect", "STORE_NM", {"강남역점"});
            tick(editor, "BtnStoreSelect", "STORE_NM", {"강남점", "분당점"}); // begins anew
            EXPECT_TRUE(press("BtnOK", &editor).endsWith(" 선택해주십시오."));
            tick(editor, button, field, {item});
            test::picture(editor, "schedule");
            EXPECT_EQ(press("BtnOK", &editor), "등록 작업이 성공하였습니다.");
        });
        EXPECT_EQ(test::cell(*screen, first, test::gridOf(*screen).currentLine(), "NOTIFY_DATE"),
                  QDate::currentDate().addDays(-2).toString(Qt::ISODate) + " 09:08:07");
        EXPECT_EQ(test::find<QTextEdit>(*screen, "EditScheduleNote")->toPlainText(), "메모");
        EXPECT_EQ(column("STORE_NM", second), "강남점|분당점");
        EXPECT_EQ(column(field, "DBAdvGrid3"), item);
    }

    QTemporaryDir folder;
};

} // namespace

TEST_F(Sending, AFooterKeepsItsLinesAndReachesTheStoresOfAGroup)
{
    const QString lines = "  감사합니다\n\n\"또\", 오세요";
    tenant().script(R"(
        insert into erp_youngsu_text (youngsu_idx, youngsu_text) values ('other', '남의 문구');
        insert into erp_youngsu_list (youngsu_idx, fran_or_store_idx) values ('other', 'F24010200002');
        update erp_youngsu_text set user_id = 'gone')");
    open(ShowYoungSuManagerForm);
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 1);
    EXPECT_EQ(screen->focusWidget(), &test::gridOf(*screen).table()); // Enter sends nothing
    inEditor(Tool::New, [&](QWidget& editor) {
        formOf(editor).setValue("youngsu_text", lines);
        EXPECT_EQ(press("BtnOK", &editor), "정상적으로 등록하였습니다.");
    });
    EXPECT_EQ(test::gridOf(*screen).currentLine(), 0) << "the newest first";
    EXPECT_EQ(test::captioned(*screen, first, 0).section('|', 0, 0), "등록자 명 김하늘");
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(formOf(editor).control("youngsu_text")->property("plainText").toString(), lines);
    });
    const auto send = [&](const Act& act) {
        test::inDialog([&] { test::click(*screen, "BtnSendMsg"); }, act);
    };
    const char* reached = R"(
        select string_agg(store_nm, ' ' order by store_nm) from ss_etc_option join directory.ecm_store_info using (store_idx)
        where title = 'YSMSG' and send_yn = 'N' and note = '"  감사합니다",,"""또"", 오세요"')";
    said();
    send([](QWidget&) {});
    EXPECT_EQ(said(), "매장에 적용하시겠습니까?");
    EXPECT_EQ(ask(reached) + workRows(), "0");
    send([](QWidget& picker) {
        test::doubleClick(picker, "StoreGroupDBGrid",
                          int(test::column(picker, "StoreGroupDBGrid", "GROUP_NAME").indexOf("서울 매장")));
    });
    EXPECT_EQ(ask(reached), "강남역점 강남점 신촌점 홍대점");
    EXPECT_EQ(workRows(), "0");

    tenant().exec("update erp_youngsu_text set user_id = (select us_idx from directory.erp_user where "
                  "us_code = 'SUPER1')");
    command(Tool::Refresh);
    inEditor(Tool::Save, [&](QWidget& editor) {
        formOf(editor).setValue("youngsu_text", 'a' + QString("가").repeated(1500));
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(column("US_NAME"), "정유진|정유진") << "who entered them";
    EXPECT_EQ(korean::length(test::gridOf(*screen).currentRow()->text("youngsu_text")), 1999);
    inEditor(Tool::Save, [&](QWidget& editor) {
        tenant().exec("update erp_youngsu_text set youngsu_text = '새 문구'"); // a colleague
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(column("YOUNGSU_TEXT"), "새 문구|새 문구");

    tenant().exec("update erp_youngsu_text set user_id = (select us_idx from directory.erp_user where "
                  "us_code = 'STORE1')");
    command(Tool::Refresh);
    EXPECT_EQ(refusalOf(Tool::Save), "권한이 없습니다.");
}

TEST_F(Sending, AGroupKeepsTheMembersThatNobodyTouched)
{
    tenant().exec("insert into erp_store_group (esg_idx, franchise_idx, group_name, group_type, create_user) "
                  "select 'X', 'F24010200002', '남의 것', 'S', create_user from erp_store_group limit 1");
    open(ShowStoreGroupManagerForm);
    test::choose(*screen, "OptionGroupType", "매장별");
    EXPECT_EQ(column("GROUP_NAME"), "서울 매장");
    EXPECT_EQ(test::captioned(*screen, first, 0).section('|', 0, 2),
              "구분형태 매장별|그룹명칭 서울 매장|등록자 김하늘");
    tenant().exec("insert into erp_store_group_list values ('X', 'I24010200001')"); // 강남점
    test::choose(*screen, "OptionGroupType", "선택하세요");
    inEditor(Tool::New, [&](QWidget& editor) {
        test::type(editor, "EditGroupName", "분식");
        expectRequired(editor, "BtnOK", {{"EditGroupName", "그룹 명칭을 확인해주십시오."}});
        test::choose(editor, "EditGroupType", "매장별");
        EXPECT_EQ(press("BtnOK", &editor), "매장이 선택되지 않았습니다.");
        test::choose(editor, "EditGroupType", "브랜드별");
        EXPECT_EQ(press("BtnOK", &editor), "브랜드가 선택되지 않았습니다.");
        tick(editor, "BtnSelect", "BRAND_NM", {"달보드레분식"});
        test::picture(editor, "store-group");
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(test::captioned(*screen, second, 0), "형태 브랜드|명칭 달보드레분식");
    inEditor(Tool::Save, [](QWidget& editor) { EXPECT_EQ(formOf(editor).value("ticked"), "1개"); });
    test::gridOf(*screen, second).setFocus();
    said();
    command(Tool::Delete); // the keyboard is with a member, not with the group
    EXPECT_EQ(said(), "이 목록은 수정 화면에서 변경해주십시오.");
    EXPECT_EQ(column("MEMBER_NM", second), "달보드레분식");
    test::gridOf(*screen).setFocus();
    command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from erp_store_group_list where brand_or_store_idx = 'B24010200002'"),
              "0");

    tenant().exec("update erp_store_group set create_user = (select us_idx from directory.erp_user where "
                  "us_code = 'SUPER1') where group_name = '서울 매장'");
    lineOf("GROUP_NAME", "서울 매장");
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "EditGroupType")->isEnabled());
        tick(editor, "BtnSelect", "STORE_NM", {"강남점", "분당점"});
        said();
        messages.answers = {2};
        EXPECT_FALSE(editor.close()) << said().toStdString();
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(column("MEMBER_NM", second), "강남역점|분당점|신촌점|홍대점");
    EXPECT_EQ(tenant().exec("delete from erp_store_group_list where esg_idx = 'X'"), 1) << "of another group";
    inEditor(Tool::Save, [&](QWidget& editor) {
        tenant().script(R"( -- a colleague
            insert into erp_store_group_list (esg_idx, brand_or_store_idx)
            select esg_idx, store from erp_store_group, unnest(array['I24010200001', 'I24010200004']) store
            where group_name = '서울 매장';
            delete from erp_store_group_list where brand_or_store_idx = 'I24010200007')");
        test::type(editor, "EditGroupName", "서울");
        tick(editor, "BtnSelect", "STORE_NM", {"강남점"});
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(column("MEMBER_NM", second), "강남역점|강남점|분당점|수원시청점|홍대점");

    tenant().exec("update erp_store_group_list set esg_idx = (select esg_idx from erp_store_group where "
                  "group_type = 'A') where brand_or_store_idx = 'I24010200001'");
    lineOf("GROUP_NAME", "전체 매장");
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "BtnSelect")->isEnabled());
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(column("MEMBER_NM", second), "전체매장");
    lineOf("GROUP_NAME", "서울");
    EXPECT_EQ(column("MEMBER_NM", second), "강남역점|분당점|수원시청점|홍대점");
    test::type(*screen, "OptionGroupName", "서울\n");
    EXPECT_EQ(column("GROUP_NAME") + column("US_NAME"), "서울정유진") << "who entered it";
    EXPECT_EQ(workRows(), "0");
}

TEST_F(Sending, DueGoodsReachTheChosenStoresWithTheirClasses)
{
    tenant().script(R"(
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm) values ('B24010200001', '0777', '새 분류');
        insert into pi_1_alt_lang (store_idx, prod_l1_cd, alt_lang_type, alt_string) values ('B24010200001', '0777', '001', 'new');
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm) values ('B24010200001', '0777', '0778', '둘');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm) values ('B24010200001', '0778', '0779', '셋');
        update pi_master set sal_tot_amt = 77777, prod_l1_cd = '0777', prod_l2_cd = '0778', prod_l3_cd = '0779'
        where store_idx = 'B24010200001' and prod_nm = '사이다';
        update pi_master set sal_tot_amt = 77777 where store_idx = 'B24010200001' and prod_nm = '매실차';
        update pi_master set multiprint_use = 'Y', multiprint_com = '007' where store_idx = 'I24010200001';
        update pi_master set sal_tot_amt = 77777 where store_idx = 'B24010200001' and prod_cd in (select prod_cd from erp_schedule_type1_goods);
        delete from pi_master where store_idx = 'I24010200003' and prod_nm = '사이다';
        insert into erp_schedule
        select other.* from erp_schedule s, jsonb_populate_record(s, jsonb_build_object('schedule_idx', 'later', 'notify_date', sysdate() + interval '40 days')) other
        where s.schedule_title = '겨울 메뉴 가격'
        union all
        select other.* from erp_schedule s, jsonb_populate_record(s, '{"schedule_idx": "working", "schedule_state": "WORKING"}') other
        where s.schedule_title = '겨울 메뉴 가격'
        union all
        select other.* from erp_schedule s, jsonb_populate_record(s, '{"schedule_idx": "other", "franchise_idx": "F24010200002"}') other
        where s.schedule_title = '겨울 메뉴 가격')");
    become("HEADBRAND"); // of another brand
    open(ShowGoodsScheduleForm);
    EXPECT_EQ(refusalOf(Tool::Delete), "권한이 없습니다.");
    become("HEAD");
    schedule(ShowGoodsScheduleForm, "BtnGoodsSelect", "PROD_NM", "사이다");
    EXPECT_EQ(workRows(), "0");
    tenant().exec("insert into erp_schedule_type1_store (schedule_type1_sidx, schedule_idx, store_idx) "
                  "select 'X', schedule_idx, 'I24010200007' from erp_schedule where schedule_title = '새 "
                  "예약'"); // of another brand
    inEditor(Tool::Save, [&](QWidget& editor) {
        tenant().exec(
            "update erp_schedule set notify_date = sysdate()::date - 1, create_date = '2020-01-02', "
            "create_user = (select us_idx from directory.erp_user where us_code = 'SUPER1') "
            "where schedule_title = '새 예약'"); // a colleague
        EXPECT_FALSE(test::find(editor, "EditBrandIdx")->isEnabled());
        EXPECT_EQ(formOf(editor).value("erp_schedule_type1_store"), "3개");
        test::type(editor, "EditScheduleTitle", "사이다");
        tenant().exec("insert into erp_store_list_temp (temp_idx, store_idx, check_value) "
                      "values ('colleague', 'I24010200002', 1), ('colleague', 'I24010200003', 0)");
        tick(editor, "BtnStoreSelect", "STORE_NM", {"강남점", "분당점"});
        EXPECT_EQ(press("BtnOK", &editor), "매장을 선택해주십시오.");
        tick(editor, "BtnStoreSelect", "STORE_NM", {});
        EXPECT_EQ(ask("select string_agg(check_value::text, '' order by store_idx) from "
                      "erp_store_list_temp where temp_idx = 'colleague'"),
                  "10");
        EXPECT_EQ(press("BtnOK", &editor), "수정 작업이 성공하였습니다.");
    });
    EXPECT_EQ(ask("select concat_ws(' ', sysdate()::date - notify_date::date, create_date::date, us_code) "
                  "from erp_schedule join directory.erp_user on us_idx = create_user "
                  "where schedule_title = '사이다'"),
              "1 2020-01-02 SUPER1");
    inEditor(Tool::Save, [&](QWidget& editor) {
        tick(editor, "BtnGoodsSelect", "PROD_NM", {"매실차"});
        messages.answers = {2};
        EXPECT_FALSE(editor.close()) << "ticks are typed work";
        const test::Rival job(login.database, "call job_schedules()");
        EXPECT_EQ(press("BtnOK", &editor), "진행 또는 완료된 상태이므로 수정이 불가능합니다.");
    });
    EXPECT_EQ(ask(R"(
        select string_agg(concat(right(store_idx, 1), prod_nm, prod_l1_nm, prod_l2_nm, prod_l3_nm, alt_string, p.send_yn, multiprint_com),
                          ' ' order by store_idx)
        from pi_master p left join pi_1 using (store_idx, prod_l1_cd) left join pi_1_alt_lang using (store_idx, prod_l1_cd)
        left join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd) left join pi_3 using (store_idx, prod_l2_cd, prod_l3_cd)
        where sal_tot_amt = 77777 and store_idx like 'I%')"),
              "1사이다새 분류둘셋newN007 3사이다새 분류둘셋newN");
    command(Tool::Delete);
    EXPECT_EQ(said(), "삭제하시겠습니까?|진행 또는 완료된 상태이므로 삭제가 불가능합니다.");

    command(Tool::Refresh);
    EXPECT_EQ(column("SCHEDULE_TITLE"), "겨울 메뉴 가격");
    const QByteArray waiting = test::gridOf(*screen).currentRow().value().text("schedule_idx").toLatin1();
    command(Tool::Delete);
    EXPECT_EQ(said(), "삭제하시겠습니까?|삭제 작업이 성공하였습니다.");
    EXPECT_EQ(ask("select count(*) from erp_schedule_type1_goods full join erp_schedule_type1_store using "
                  "(schedule_idx) "
                  "where schedule_idx = '" +
                  waiting + "'"),
              "0");
    EXPECT_EQ(ask("select count(*) from erp_schedule where schedule_idx in ('later', 'other')"), "2");
    test::choose(*screen, "OptionState", "완료");
    const int done = lineOf("SCHEDULE_TITLE", "가을 메뉴 종료");
    EXPECT_EQ(test::captioned(*screen, first, done).remove(QRegularExpression("20[0-9: -]{17}")),
              "상태 완료|구분 상품예약|적용날짜 |제목 가을 메뉴 종료|등록자 김하늘|작성날짜 |수정날짜 ");
    EXPECT_EQ(column("STORE_NM", second), "강남역점|강남점|분당점|수원시청점");
    EXPECT_NE(column("PROD_NM", "DBAdvGrid3"), "");
    EXPECT_EQ(refusalOf(Tool::Save), "진행 또는 완료된 항목입니다.");
    EXPECT_EQ(refusalOf(Tool::Delete), "진행 또는 완료된 항목은 삭제할 수 없습니다.");
    test::choose(*screen, "OptionState", "진행");
    EXPECT_EQ(column("SCHEDULE_STATE"), "진행중");
    EXPECT_EQ(refusalOf(Tool::Delete), "진행 또는 완료된 항목은 삭제할 수 없습니다.");
}

TEST_F(Sending, AScheduledDishLeavesToTheStoreWhatIsTheStores)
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
        insert into erp_schedule_type1_goods
        select code, schedule_idx, code from erp_schedule, unnest(array['000005', '000721']) code where schedule_title = '겨울 메뉴 가격';
        update pi_master set seq = 77, bg_color_cd = '09', inv_yn = 'Y', plu_cd = '7', pur_cd = 'own', sf_inv_qty = 1, unit_sf_inv_qty = 2,
                             in_qty = 3, unit_in_qty = 4, min_qty = 5, unit_min_qty = 6, multiprint_use = 'Y'
        where store_idx = 'I24010200001' and prod_cd = '000001';
        update pi_master set bcd_no = 'mine' where store_idx = 'I24010200001' and prod_cd = '900001';
        update pi_1 set prod_l1_nm = '우리 식사' where store_idx = 'I24010200001' and prod_l1_cd = '0001';
        update pi_master set bcd_no = 'next' where (store_idx, prod_cd) in (('I24010200001', '000003'), ('I24010200007', '000005'));
        update pi_master set bcd_no = case prod_cd when '000001' then 'next' when '000003' then 'mine' end
        where store_idx = 'B24010200001';
        delete from pi_master_alt_lang where store_idx = 'B24010200001';
        insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type) values ('B24010200001', '000003', '002');
        insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type)
        values ('I24010200001', '000001', '001'), ('I24010200001', '900001', '003'), ('I24010200007', '000001', '004');
        update erp_schedule set notify_date = sysdate() where schedule_title = '겨울 메뉴 가격')");
    test::asMaker("call job_schedules()");
    EXPECT_EQ(ask(R"(
        select string_agg(concat_ws(' ', prod_l1_cd, prod_l2_cd, prod_l3_cd, bcd_no, p.seq, bg_color_cd, inv_yn, plu_cd, pur_cd,
                                    sf_inv_qty, unit_sf_inv_qty, in_qty, unit_in_qty, min_qty, unit_min_qty, multiprint_use), '|' order by prod_cd)
        from pi_master p join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd) join pi_3 using (store_idx, prod_l2_cd, prod_l3_cd)
        where store_idx = 'I24010200001' and prod_cd in ('000001', '000003', '000005', '000721') and p.send_yn = 'N')"),
              "0002 0001 0001 next 77 09 Y 7 own 1 2 3 4 5 6 Y|0002 0001 0002 3 03 N 01 01 01 N|0001 0002 "
              "0003 5 05 N 01 01 01 N|0002 0001 0099");
    EXPECT_EQ(
        ask(
            R"(select concat(count(*), (select prod_l1_nm from pi_1 where store_idx = 'I24010200001' and prod_l1_cd = '0001'),
                              (select string_agg(prod_cd || alt_lang_type, ' ' order by alt_lang_type) from pi_master_alt_lang where store_idx in ('I24010200001', 'I24010200007')))
                       from pi_2 where store_idx = 'I24010200001' and prod_l2_cd = '0001')"),
        "1우리 식사000003002 900001003 000001004");
}

TEST_F(Sending, ASetComesWithItsContents)
{
    tenant().script(R"(
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb)
        values ('B24010200001', '000701', '새 세트', '02'), ('B24010200001', '000702', '새 반찬', '00'), ('B24010200001', '000703', '다른 반찬', '00'),
               ('B24010200001', '000704', '나중 세트', '02');
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb)
        select 'BX', prod_cd, '남의 세트', '02' from pi_master where store_idx = 'B24010200001' and prod_nm = '누리봄 점심세트';
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, qty, seq, use_yn) values ('B24010200001', 70, '000701', '반찬', 2, 3, 'Y'), ('B24010200001', 71, '000701', '반찬', 1, 4, 'Y'), ('B24010200001', 72, '000704', '나중', 1, 5, 'Y');
        insert into pi_setgroup_alt_lang (store_idx, prod_cd, setgroup_no, alt_lang_type, alt_string) values ('B24010200001', '000701', 70, '001', 'side'), ('B24010200002', '000701', 70, '002', 'theirs');
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, qty, seq, seq_prt, use_yn) values ('B24010200001', 70, '000702', 1, 4, 5, 'Y'), ('B24010200001', 71, '000702', 1, 6, 7, 'Y'), ('B24010200001', 71, '000006', 1, 7, 8, 'Y'), ('B24010200001', 72, '000702', 1, 8, 9, 'Y'),
               ('B24010200001', 1, '000703', 1, 8, 9, 'Y'); -- of a menu that isn't a set
        update pi_master set bcd_no = 'same', sal_tot_amt = 77777 where store_idx = 'B24010200001' and prod_cd in ('000006', '000702');
        update pi_master set bcd_no = 'same' where store_idx = 'I24010200001' and prod_cd = '000006';
        insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type, alt_string) values ('I24010200001', '000006', '001', 'mine');
        update pi_setgroup set prod_g_nm = '아직' where store_idx = 'B24010200001' and prod_g_cd <> '000701';
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, use_yn, send_yn) values ('I24010200001', 1000, '000701', '매장', 'Y', 'Y'), ('I24010200001', 1001, '000701', '반찬', 'Y', 'Y');
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, use_yn, send_yn) values ('I24010200001', 1000, '000001', 'Y', 'Y'), ('I24010200001', 1001, '000001', 'Y', 'Y');
        update erp_schedule set notify_date = sysdate() where schedule_type = 1;
        insert into erp_schedule_type1_goods (schedule_type1_gidx, schedule_idx, prod_cd)
        select schedule_idx || prod_cd, schedule_idx, prod_cd from erp_schedule, pi_master
        where schedule_type = 1 and store_idx = brand_idx and prod_nm in ('새 세트', '누리봄 점심세트'))");
    test::asMaker("call job_schedules()");
    EXPECT_EQ(ask(R"(
        select string_agg(concat_ws(' ', prod_g_nm, g.qty, g.seq, prod_nm, i.qty, i.seq, i.seq_prt, g.send_yn || i.send_yn, alt_string || a.send_yn), '|' order by setgrp_prod_no, i.seq)
        from pi_setgroup g
        left join pi_setgroup_alt_lang a on (a.store_idx, a.prod_cd, a.setgroup_no) = (g.store_idx, g.prod_g_cd, g.setgrp_prod_no)
        join pi_setitem i on (i.store_idx, i.setitem_prod_no) = (g.store_idx, g.setgrp_prod_no)
        join pi_master p on (p.store_idx, p.prod_cd) = (i.store_idx, i.prod_i_cd)
        where g.store_idx = 'I24010200001' and g.use_yn = 'Y' and i.use_yn = 'Y' and prod_g_nm in ('반찬', '아직', '매장'))"),
              "매장 우렁된장찌개 YY|반찬 2 3 새 반찬 1 4 5 NN sideN|반찬 1 4 새 반찬 1 6 7 NN|반찬 1 4 "
              "제육쌈밥정식 1 7 8 NN");
    EXPECT_EQ(ask(R"(
        select string_agg(concat(setgrp_prod_no, g.use_yn, g.send_yn, i.use_yn, i.send_yn), ' ' order by setgrp_prod_no)
        from pi_setgroup g join pi_setitem i on (i.store_idx, i.setitem_prod_no) = (g.store_idx, g.setgrp_prod_no)
        where g.store_idx = 'I24010200001' and setgrp_prod_no in (1000, 1001))"),
              "1000YYYY 1001NNNN")
        << "the tills learn of what has stopped, and only of that";
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', prod_nm, sal_tot_amt, bcd_no, alt_string), '|' order by "
                  "prod_cd) from pi_master left join pi_master_alt_lang using (store_idx, prod_cd) where "
                  "store_idx = 'I24010200001' and prod_cd in ('000006', '000701', '000702', '000703')"),
              "제육쌈밥정식 13000 same mine|새 세트|새 반찬 77777")
        << "what is only offered stays as the store has it";
}

TEST_F(Sending, ADiscountComesWithItsConditions)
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
        update dc_master set prodl1cd = '0001', prodl2cd = '0001' where dcmst_cd = '700003';
        update dc_master set prodcd = '000003' where dcmst_cd = '700001';
        update pi_master set prod_l1_cd = '1', prod_l2_cd = '2', prod_l3_cd = '3' where store_idx = 'I24010200001' and prod_cd = '000003';
        call move_goods_class('I24010200001', 2, '0001', '0001', '0002');
        update dc_code set bigo = 'STNBR' where store_idx = 'I24010200001' and dc_cd = '900070';
        update dc_code set bigo = null where store_idx = 'I24010200002' and dc_cd = '900070';
        update dc_groupcode set dcgrp_nm = '새 쿠폰' where store_idx = 'B24010200001' and dcgrp_cd = '0002';
        update dc_code set bigo = 'STORE' where (store_idx, dc_cd) in (('I24010200001', '700001'), ('I24010200004', '900070'));
        insert into erp_schedule_type1_store select 'X', schedule_idx, 'I24010200004' from erp_schedule where schedule_title = '쿠폰 개편';
        insert into erp_schedule_type2_dccode select '900070', schedule_idx, '0001', '900070' from erp_schedule where schedule_title = '쿠폰 개편';
        insert into erp_schedule_type2_dccode select 'later', 'later', '0003', '700013';
        update erp_schedule set notify_date = sysdate() where schedule_title = '쿠폰 개편')");
    test::asMaker("call job_schedules()");
    for (const char* kept : {"가을 메뉴 종료", "겨울 메뉴 가격"})
        test::asMaker(
            "call schedule_proc('" +
            ask("select schedule_idx from erp_schedule where schedule_title = '" + QByteArray(kept) + '\'')
                .toUtf8() +
            "')");
    EXPECT_EQ(ask("select count(*) from pi_master where send_yn = 'N' and store_idx = 'I24010200003'"), "0")
        << "done, or not yet due";
    EXPECT_EQ(
        ask(
            R"(select string_agg(concat_ws(' ', dcmst_cd, dc_amt, use_yn, send_yn, prodl1cd || prodl2cd || coalesce(prodl3cd, '')), '|' order by dcmst_cd)
                       from dc_master where store_idx = 'I24010200001')"),
        "000001 7 Y Y|700001 5000 Y N 123|700002 2000 N N|700003 5000 Y N 00020001|700005 9 Y Y");
    EXPECT_EQ(ask("select count(*) from dc_master where store_idx = 'I24010200003' and use_yn = 'N'"), "0");
    EXPECT_EQ(ask("select string_agg(right(store_idx, 1), '' order by store_idx) from dc_groupcode "
                  "where dcgrp_nm = '새 쿠폰' and store_idx like 'I%'"),
              "124");
    EXPECT_EQ(ask("select string_agg(concat(right(store_idx, 1), bigo), ' ' order by store_idx, dc_cd) "
                  "from dc_code "
                  "where dc_cd in ('700001', '900070') and store_idx in (select store_idx from "
                  "erp_schedule_type1_store)"),
              "1 1STNBR 2 2BRAND 3 3BRAND 4 4STORE")
        << "only a stamp card may be the store's own";
}

TEST_F(Sending, AFailedScheduleWaitsAndHoldsUpNoOther)
{
    tenant().script(R"(
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb)
        values ('B24010200001', '000711', '점심 선택', '01'), ('B24010200001', '000719', '저녁 선택', '09');
        insert into dc_groupcode (store_idx, dcgrp_cd, dcgrp_nm) values ('B24010200001', '0777', '새 그룹');
        insert into dc_groupcode (store_idx, dcgrp_cd, dcgrp_nm) values ('B24010200002', '0777', '남의 그룹');
        insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm)
        values ('B24010200002', '0777', '777777', '남의 할인'), ('B24010200001', '0777', '777777', '새 할인'), ('B24010200001', '0777', '777778', '다른 할인');
        -- The brand drops a drink; a store uses the number of one of its groups for something else.
        delete from pi_setitem where store_idx = 'B24010200001'
           and prod_i_cd in (select prod_cd from pi_master where store_idx = 'B24010200001' and prod_nm = '매실차');
        update pi_setgroup set prod_g_cd = '900001' where store_idx = 'I24010200003' and setgrp_prod_no = 1;
        insert into erp_schedule_type3_sltitem select 'later', schedule_idx, '000711' from erp_schedule where schedule_title = '점심세트 구성 변경';
        update pi_master set sal_tot_amt = 77777 where store_idx = 'B24010200001' and prod_nm in ('누리봄 점심세트', '점심 선택'))");
    schedule(ShowDcCodeScheduleForm, "BtnDcCodeSelect", "DC_NM", "새 할인");
    EXPECT_EQ(test::captioned(*screen, "DBAdvGrid3", 0), "그룹명 새 그룹|할인명 새 할인");
    EXPECT_EQ(column("SCHEDULE_TITLE"), "쿠폰 개편|새 예약");
    schedule(ShowPiSltItemScheduleForm, "BtnDcCodeSelect", "PROD_NM", "누리봄 점심세트");
    inEditor(Tool::Save, [](QWidget& editor) {
        test::inDialog([&] { test::click(editor, "BtnDcCodeSelect"); },
                       [](QWidget& picker) {
                           EXPECT_EQ(picker.findChild<grid::Grid*>()->lineCount(), 3) << "menus, not dishes";
                       });
    });
    for (const auto& [field, later] :
         {std::pair("notify_time", QString("10:11:12")),
          std::pair("notify_day", QDate::currentDate().addDays(-1).toString(Qt::ISODate))})
        inEditor(Tool::Save, [&, field = field, later = later](QWidget& editor) {
            formOf(editor).setValue(field, later);
            EXPECT_EQ(press("BtnOK", &editor), "수정 작업이 성공하였습니다.");
        });
    EXPECT_EQ(column("NOTIFY_DATE").section('|', 0, 0),
              QDate::currentDate().addDays(-1).toString(Qt::ISODate) + " 10:11:12");
    EXPECT_EQ(column("SCHEDULE_TITLE"), "새 예약|점심세트 구성 변경");
    const char* states = "select string_agg(schedule_state, ' ' order by schedule_type) from erp_schedule "
                         "where schedule_title = '새 예약'";
    test::asMaker(
        "alter table dc_groupcode add constraint broken check (false) not valid; call job_schedules()");
    EXPECT_EQ(ask(states), "READY DONE");
    const char* discounts = R"(
        select string_agg(concat(right(store_idx, 1), dcgrp_nm, dc_nm), ' ' order by store_idx)
        from dc_code left join dc_groupcode using (store_idx, dcgrp_cd) where dcgrp_cd = '0777' and store_idx like 'I%')";
    EXPECT_EQ(ask(discounts), "");
    test::asMaker("alter table dc_groupcode drop constraint broken; call job_schedules()");
    EXPECT_EQ(ask(discounts), "1새 그룹새 할인 3새 그룹새 할인");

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
    for (const char* store : {"I24010200001", "I24010200003"})
        EXPECT_EQ(offered(store, "누리봄 점심세트"), "우렁된장찌개Y 묵은지김치찌개Y 사이다Y 매실차N");
    EXPECT_EQ(offered("I24010200003", "점주특선%"), "우렁된장찌개Y 묵은지김치찌개Y");
    EXPECT_EQ(ask("select string_agg(right(store_idx, 1), '' order by store_idx) from pi_master "
                  "where sal_tot_amt = 77777 and store_idx like 'I%'"),
              "13");
    tenant().exec(
        "update erp_schedule set notify_date = notify_date + interval '60 days' where schedule_type = 3");
    command(Tool::Refresh);
    EXPECT_EQ(column("SCHEDULE_TITLE"), "점심세트 구성 변경");
    const char* turn = "update erp_schedule set schedule_state = case schedule_state when 'READY' then "
                       "'DONE' else 'READY' end "
                       "where schedule_title = '점심세트 구성 변경'";
    tenant().exec(turn); // by a job
    said();
    command(Tool::Delete);
    EXPECT_TRUE(said().endsWith("이미 변경되었거나 삭제된 자료입니다."));
    tenant().exec(turn);
    test::choose(*screen, "OptionState", "완료");
    EXPECT_EQ(column("SCHEDULE_TITLE"), "새 예약");
    EXPECT_EQ(refusalOf(Tool::Save), "완료된 항목입니다.");
    command(Tool::Delete);
    EXPECT_EQ(said(), "완료된 항목은 삭제할 수 없습니다.");
    EXPECT_EQ(ask("select count(*) from erp_schedule where schedule_state = 'READY'"), "3") << "not yet due";
}

TEST_F(Sending, APictureOutlivesAChangeOfItsDescription)
{
    test::FileServers servers;
    tenant().exec("insert into erp_brand_img_mng (img_idx, brand_idx, img_types, img_note) "
                  "values ('X', 'B24010200002', '5', '남의 바탕')");
    open(ShowBrandLogoManagerForm);
    test::choose(*screen, "OptionSelect", "포스_듀얼");
    lineOf("IMG_NOTE", "누리봄밥상 개점 행사");
    EXPECT_EQ(refusalOf(Tool::Delete), "삭제하시겠습니까?");
    EXPECT_EQ(
        ask("select string_agg(img_note, '|' order by img_idx) from erp_brand_img_mng where img_types = 3"),
        "누리봄밥상 계절 메뉴|달보드레분식 계절 메뉴|달보드레분식 개점 행사");
    const auto add = [&](const QString& message) {
        inEditor(Tool::New, [&](QWidget& editor) {
            test::type(editor, "EditImgNote", "대기");
            expectRequired(editor, "BtnOK", {{"EditImgNote", "설명을 확인해주십시오."}});
            EXPECT_EQ(press("BtnOK", &editor), "이미지를 확인해주십시오.");
            formOf(editor).chooseFile("img_filename", fileWith("Idle.jpg", png(Qt::red)));
            test::picture(editor, "image");
            EXPECT_EQ(press("BtnOK", &editor).section('|', -1), message); // behind the transfer's own
        });
    };
    test::choose(*screen, "OptionSelect", "키오스크_바탕"); // has none yet
    add("");
    for (const char* kind : {"키오스크_바탕", "키오스크_로고", "포스_로그인"}) {
        test::choose(*screen, "OptionSelect", kind);
        EXPECT_EQ(refusalOf(Tool::New), "한개 이상을 등록할 수 없습니다.");
        EXPECT_EQ(refusalOf(Tool::Delete), "최소 한개는 존재하여야 합니다.");
    }
    test::choose(*screen, "OptionSelect", "키오스크_대기");
    add("");
    inEditor(Tool::Save, [](QWidget& editor) {
        test::type(editor, "EditImgNote", "새 설명");
        test::click(editor, "BtnOK");
    });
    tick(*screen, "BtnSendMsg", "STORE_NM", {"강남점"});
    EXPECT_TRUE(said().contains("매장에 적용하시겠습니까?"));
    const QString name =
        ask("select string_agg(img_fullname, '') from ss_image_logo where img_note = '새 설명'");
    EXPECT_EQ(name.mid(12), "-B24010200001-Idle.jpg");
    EXPECT_EQ(test::readFile(servers.tillFile("IMAGE/" + name)), png(Qt::red));
    test::inDialog([&] { test::doubleClick(*screen, first, 0); },
                   [](QWidget& history) {
                       EXPECT_EQ(test::gridOf(history).lineCount(), 1);
                       EXPECT_EQ(test::captioned(history, first, 0),
                                 QDate::currentDate().toString("매장명 강남점|일자 yyyy-MM-dd|파일명 ") +
                                     "IDLE.JPG|타입 키오스크_대기|다운여부 미적용|개점여부 개점");
                   });

    become("HEADSTORE");
    open(ShowBrandLogoManagerForm);
    test::choose(*screen, "OptionSelect", "키오스크_대기");
    lineOf("IMG_NOTE", "새 설명");
    test::inDialog([&] { test::click(*screen, "btnSendHistory"); },
                   [](QWidget& history) {
                       EXPECT_EQ(test::column(history, first, "STORE_NM"), QStringList()) << "not the user's";
                   });

    become("STORE1");
    open(ShowBrandLogoManagerForm);
    EXPECT_FALSE(test::find(*screen, "BtnSendMsg")->isVisibleTo(screen));
    test::choose(*screen, "OptionSelect", "키오스크_대기");
    add("");
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("img_note"), "대기");
    EXPECT_EQ(test::captioned(*screen, first, lineOf("IMG_NOTE", "새 설명")),
              "사용여부 사용|설명 새 설명|파일 및 경로 IDLE.JPG");
    EXPECT_EQ(ask("select string_agg(concat(img_types, base_folder, send_yn, download_yn), ' ') from "
                  "ss_image_logo where img_note = '대기'"),
              "6CFNN");
    command(Tool::Delete);
    EXPECT_EQ(said(), "삭제 권한이 없습니다.");
    tenant().exec("insert into ss_image_logo (store_idx, img_idx, img_note) "
                  "select 'I24010200003', img_idx, '분당' from ss_image_logo where img_note = '대기'");
    tenant().exec("update ss_image_logo set img_types = 6 where img_note = '분당'");
    lineOf("IMG_NOTE", "대기");
    tenant().exec("update ss_image_logo set img_types = 5 where img_note = '새 설명'"); // a colleague
    EXPECT_TRUE(refusalOf(Tool::Delete).endsWith("이미 변경되었거나 삭제된 자료입니다.")) << "the last one";
    tenant().exec("update ss_image_logo set img_types = 6 where img_note = '새 설명'");
    command(Tool::Refresh);
    lineOf("IMG_NOTE", "대기");
    EXPECT_EQ(refusalOf(Tool::Delete), "삭제하시겠습니까?");
    EXPECT_EQ(ask("select string_agg(img_note, ' ') from ss_image_logo where img_note in ('대기', '분당')"),
              "분당")
        << "only this store's";
    servers.stop();
    add("등록작업에 실패하였습니다.");
    command(Tool::Refresh);
    EXPECT_EQ(column("IMG_FILENAME"), "IDLE.JPG");
}

TEST_F(Sending, APictureForAllStoresStaysWithinItsBrand)
{
    test::asMaker("delete from ss_image_logo");
    open(ShowBrandLogoManagerForm);
    test::choose(*screen, "OptionBrand", "달보드레분식");
    test::inDialog([&] { test::click(*screen, "BtnSendMsg"); },
                   [](QWidget& picker) {
                       EXPECT_FALSE(test::find(picker, "OptionBrand")->isEnabled());
                       test::click(picker, "bsSkinButton1");
                       test::click(picker, "BtnOK");
                   });
    EXPECT_EQ(ask("select string_agg(distinct brand_idx, ' ') from ss_image_logo join "
                  "directory.ecm_store_info using (store_idx)"),
              "B24010200002");
}

TEST_F(Sending, AnAdAndItsFileComeAndGoTogether)
{
    test::FileServers servers;
    open(ShowAdvUploadForm);
    EXPECT_EQ(press("BtnSave"), "매장을 선택해 주세요.");
    become("STORE2");
    open(ShowAdvUploadForm);
    const auto save = [&](const QString& name, const QByteArray& content) {
        formOf(*screen).chooseFile("picture", fileWith(name, content));
        return press("BtnSave");
    };
    const auto file = [&] {
        return test::readFile(servers.programFile(
            ask("select add_fullfilename from erp_adv_board where store_idx = 'I24010200002'")));
    };
    formOf(*screen).chooseFile("picture", fileWith("large.png", png(Qt::red).leftJustified(10'000'001)));
    EXPECT_EQ(messages.last(), "10메가 바이트를 초과할 수 없습니다.");
    EXPECT_EQ(save("전단.png", png(Qt::red)), "입력되었습니다.");
    EXPECT_EQ(test::captioned(*screen, first, 0),
              QDate::currentDate().toString("파일명 전단.png|시작일자 yyyy-MM-dd|") +
                  QDate::currentDate().addDays(7).toString("종료일자 yyyy-MM-dd|사용유무 Y"));
    test::doubleClick(*screen, first, 0);
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return !test::find<QLabel>(*screen, "picturePreview")->pixmap().isNull(); }));
    test::picture(*screen, "ad");
    formOf(*screen).setValue("end_date", "20991231");
    EXPECT_EQ(press("BtnSave"), "수정되었습니다.");
    EXPECT_EQ(column("END_DATE"), "2099-12-31");
    EXPECT_EQ(file(), png(Qt::red));

    test::doubleClick(*screen, first, 0);
    EXPECT_EQ(formOf(*screen).value("picture") + formOf(*screen).value("end_date"), "전단.png20991231");
    test::click(*screen, "pictureClear");
    EXPECT_EQ(press("BtnSave"), "첨부파일을 선택해 주십시요.");
    EXPECT_EQ(save("new.png", png(Qt::blue)), "수정되었습니다.");
    EXPECT_EQ(column("ADD_FILENAME"), "new.png");
    EXPECT_EQ(file(), png(Qt::blue));
    test::doubleClick(*screen, first, 0);
    const QString name = formOf(*screen).value("add_fullfilename");
    EXPECT_TRUE(name.startsWith("Adv\\I24010200002_I") && name.endsWith("_전단.png"));
    EXPECT_TRUE(press("BtnDelete").endsWith("삭제 되었습니다."));
    EXPECT_EQ(test::readFile(servers.programFile(name)), "no such file");

    save("stays.png", png(Qt::red));
    test::doubleClick(*screen, first, 0);
    tenant().exec("update erp_adv_board set adv_idx = 'x' || adv_idx");
    EXPECT_EQ(save("lost.png", png(Qt::blue)), "작업에 실패하였습니다.");
    EXPECT_EQ(file(), png(Qt::red)) << "it goes up with its row alone";
    tenant().exec("update erp_adv_board set adv_idx = substr(adv_idx, 2)");
    servers.stop();
    EXPECT_EQ(save("lost.png", png(Qt::red)).section('|', -1), "첨부파일 업로드에 실패하였습니다.");
    test::doubleClick(*screen, first, 0);
    EXPECT_TRUE(press("BtnDelete").endsWith("삭제에 실패하였습니다."));
    command(Tool::Refresh);
    EXPECT_EQ(column("ADD_FILENAME"), "stays.png");
}

TEST_F(Sending, ATypedAdIsAskedForBeforeAnotherStoresTakeItsPlace)
{
    tenant().exec(R"(
        insert into erp_adv_board (store_idx, adv_idx, seq, start_date, end_date, add_filename, use_yn)
        values ('I24010200001', 'A', 1, '20200101', '20200102', 'a.png', 'Y'),
               ('I24010200001', 'B', 1, '20200101', '20200102', 'b.png', 'N'),
               ('I24010200002', 'C', 1, '20200101', '20200102', 'c.png', 'N'))");
    open(ShowAdvUploadForm);
    test::type(*screen, "OptionStore", "강남점\n");
    for (const auto& [use, files] :
         {std::pair("사용", "a.png|이달의메뉴.jpg"), std::pair("미사용", "b.png|개점기념.jpg"),
          std::pair("전체", "a.png|b.png|개점기념.jpg|이달의메뉴.jpg")}) {
        test::choose(*screen, "OptionUseYn", use);
        command(Tool::Refresh);
        EXPECT_EQ(column("ADD_FILENAME"), files);
    }
    const auto choose = [&](const char* how, int answer) {
        said();
        messages.answers = {answer};
        if (how == QString("brand"))
            test::choose(*screen, "OptionBrand", "달보드레분식");
        else
            test::inDialog(
                [&] { test::find<QLineEdit>(*screen, "OptionStore")->actions().first()->trigger(); },
                [](QWidget& stores) { test::doubleClick(stores, first, 0); });
        EXPECT_EQ(said().count("저장하지 않은"), 1) << how;
    };
    for (const char* how : {"brand", "store"}) {
        test::choose(*screen, "OptionBrand", "누리봄밥상");
        test::type(*screen, "OptionStore", "강남점\n");
        test::doubleClick(*screen, first, 0);
        formOf(*screen).setValue("use_yn", "N");
        choose(how, 0);
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionStore")->text(), "강남점") << how;
        EXPECT_EQ(formOf(*screen).code() + formOf(*screen).value("use_yn"), "AN") << how;
        choose(how, 1);
        EXPECT_TRUE(formOf(*screen).isNew()) << how;
    }
}
