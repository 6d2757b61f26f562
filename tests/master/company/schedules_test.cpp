#include "support/captions.h"
#include "windows.h"

#include <QRegularExpression>
#include <QTextEdit>

namespace {

struct Kind {
    void (*show)();
    const char* button; // that picks what is scheduled
    QString item;
};
const Kind goods{ShowGoodsScheduleForm, "BtnGoodsSelect", "사이다"},
    discounts{ShowDcCodeScheduleForm, "BtnDcCodeSelect", "새 할인"},
    menus{ShowPiSltItemScheduleForm, "BtnDcCodeSelect", "누리봄 점심세트"};

class Schedules : public Company {
  protected:
    // Another brand has a discount and a group of the same codes.
    Schedules()
    {
        tenant().script(R"(
            insert into dc_groupcode (store_idx, dcgrp_cd, dcgrp_nm)
            values ('B24010200001', '0777', '새 그룹'), ('B24010200002', '0777', '남의 그룹');
            insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm)
            values ('B24010200002', '0777', '777777', '남의 할인'), ('B24010200001', '0777', '777777', '새 할인'),
                   ('B24010200001', '0777', '777778', '다른 할인'))");
    }
    // One that was due two days ago, for 강남점 and 분당점.
    void enter(const Kind& kind)
    {
        open(kind.show);
        inEditor(Tool::New, [&](QWidget& editor) {
            test::type(editor, "EditScheduleTitle", "새 예약");
            formOf(editor).setValue("notify_day", twoDaysAgo);
            formOf(editor).setValue("notify_time", "09:08:07");
            formOf(editor).setValue("schedule_note", "메모");
            tick(editor, "BtnStoreSelect", {"강남점", "분당점"});
            tick(editor, kind.button, {kind.item});
            EXPECT_EQ(press("BtnOK", &editor),
                      twoDaysAgo + "은 지난 날짜이므로 매장에 바로 적용됩니다.\n저장하시겠습니까?|등록 "
                                   "작업이 성공하였습니다.");
        });
    }
    // 겨울 메뉴 가격, which waits for the four open stores of 누리봄밥상.
    void edit(const Act& act)
    {
        open(ShowGoodsScheduleForm);
        inEditor(Tool::Save, act);
    }
    const QString twoDaysAgo = QDate::currentDate().addDays(-2).toString(Qt::ISODate);
};

} // namespace

TEST_F(Schedules, NeedATitleStoresAndItemsOfTheirBrand)
{
    for (const Kind& kind : {goods, discounts, menus}) {
        open(kind.show);
        inEditor(Tool::New, [&](QWidget& editor) {
            test::type(editor, "EditScheduleTitle", "새 예약");
            tick(editor, "BtnStoreSelect", {"강남역점"});
            tick(editor, kind.button, {kind.item});
            for (const char* brand : {"달보드레분식", "누리봄밥상"}) // which has others of both
                test::choose(editor, "EditBrandIdx", brand);
            expectRequired(editor, "BtnOK", {{"EditScheduleTitle", "제목을 확인해주십시오."}});
            EXPECT_EQ(press("BtnOK", &editor), "매장을 선택해주십시오.");
            tick(editor, "BtnStoreSelect", {"강남역점"});
            EXPECT_TRUE(press("BtnOK", &editor).endsWith(" 선택해주십시오."));
            test::picture(editor, "schedule");
        });
    }
}

TEST_F(Schedules, AreListedWithTheirStoresAndItems)
{
    for (const auto& [kind, all, item] : {std::tuple(goods, "겨울 메뉴 가격|새 예약", "상품명 사이다"),
                                          {discounts, "쿠폰 개편|새 예약", "그룹명 새 그룹|할인명 새 할인"},
                                          {menus, "새 예약|점심세트 구성 변경", "상품명 누리봄 점심세트"}}) {
        enter(kind);
        EXPECT_EQ(column("SCHEDULE_TITLE"), all);
        EXPECT_EQ(test::cell(*screen, first, test::gridOf(*screen).currentLine(), "NOTIFY_DATE"),
                  twoDaysAgo + " 09:08:07");
        EXPECT_EQ(test::find<QTextEdit>(*screen, "EditScheduleNote")->toPlainText(), "메모");
        EXPECT_EQ(column("STORE_NM", second), "강남점|분당점");
        EXPECT_EQ(test::captioned(*screen, "DBAdvGrid3", 0), item);
        EXPECT_EQ(test::gridOf(*screen, "DBAdvGrid3").lineCount(), 1);
    }
}

TEST_F(Schedules, OfferMenusAndNotTheirDishes)
{
    tenant().exec("insert into pi_master (store_idx, prod_cd, prod_nm, prod_gb) "
                  "values ('B24010200001', '000711', '점심 선택', '01'), ('B24010200001', '000719', '저녁 "
                  "선택', '09')");
    open(menus.show);
    inEditor(Tool::Save, [](QWidget& editor) {
        test::inDialog([&] { test::click(editor, "BtnDcCodeSelect"); },
                       [](QWidget& picker) {
                           EXPECT_EQ(test::column(picker,
                                                  picker.findChild<grid::Grid*>()->objectName().toLatin1(),
                                                  "PROD_NM")
                                         .join('|'),
                                     "누리봄 점심세트|저녁 선택|점심 선택");
                       });
    });
}

TEST_F(Schedules, PickingBeginsWithWhatIsSaved)
{
    tenant().exec("insert into erp_schedule_type1_store (schedule_type1_sidx, schedule_idx, store_idx) "
                  "select 'X', schedule_idx, 'I24010200007' from erp_schedule where schedule_title = '겨울 "
                  "메뉴 가격'"); // of another brand
    edit([&](QWidget& editor) {
        EXPECT_EQ(formOf(editor).value("erp_schedule_type1_store"), "5개");
        tick(editor, "BtnStoreSelect", {"강남역점", "강남점", "분당점", "수원시청점"});
        EXPECT_EQ(press("BtnOK", &editor), "매장을 선택해주십시오.");
        tick(editor, "BtnStoreSelect", {"강남점"});
        EXPECT_EQ(press("BtnOK", &editor), "수정 작업이 성공하였습니다.");
    });
    EXPECT_EQ(column("STORE_NM", second), "강남역점|분당점|수원시청점|신촌점");
    EXPECT_EQ(workRows(), "0");
}

TEST_F(Schedules, TicksTouchNoColleaguesAndAreNotLostUnasked)
{
    tenant().exec("insert into erp_store_list_temp (temp_idx, store_idx, check_value) "
                  "values ('colleague', 'I24010200002', 1), ('colleague', 'I24010200003', 0)");
    edit([&](QWidget& editor) {
        tick(editor, "BtnStoreSelect", {"강남점", "분당점"});
        EXPECT_EQ(ask("select string_agg(check_value::text, '' order by store_idx) from "
                      "erp_store_list_temp where temp_idx = 'colleague'"),
                  "10");
        messages.answers = {2};
        EXPECT_FALSE(editor.close()) << "they would be lost";
    });
}

TEST_F(Schedules, AChangeLeavesTheRestAsAColleagueHasSetIt)
{
    edit([&](QWidget& editor) {
        tenant().exec(
            "update erp_schedule set notify_date = sysdate()::date - 1, create_date = '2020-01-02', "
            "create_user = (select us_idx from directory.erp_user where us_code = 'SUPER1') "
            "where schedule_title = '겨울 메뉴 가격'");
        EXPECT_FALSE(test::find(editor, "EditBrandIdx")->isEnabled());
        test::type(editor, "EditScheduleTitle", "사이다");
        EXPECT_EQ(press("BtnOK", &editor), "수정 작업이 성공하였습니다.");
    });
    EXPECT_EQ(ask("select concat_ws(' ', sysdate()::date - notify_date::date, create_date::date, us_code) "
                  "from erp_schedule join directory.erp_user on us_idx = create_user "
                  "where schedule_title = '사이다'"),
              "1 2020-01-02 SUPER1");
}

TEST_F(Schedules, MoveToAnotherDayOrHour)
{
    open(menus.show);
    for (const auto& [field, later] :
         {std::pair("notify_time", QString("10:11:12")),
          std::pair("notify_day", QDate::currentDate().addDays(9).toString(Qt::ISODate))})
        inEditor(Tool::Save, [&, field = field, later = later](QWidget& editor) {
            formOf(editor).setValue(field, later);
            EXPECT_EQ(press("BtnOK", &editor), "수정 작업이 성공하였습니다.");
        });
    EXPECT_EQ(column("NOTIFY_DATE").section('|', 0, 0),
              QDate::currentDate().addDays(9).toString(Qt::ISODate) + " 10:11:12");
}

TEST_F(Schedules, OfALaterDayAskWhetherTheHourIsMeant)
{
    open(ShowGoodsScheduleForm);
    inEditor(Tool::New, [&](QWidget& editor) {
        test::type(editor, "EditScheduleTitle", "여름 메뉴");
        tick(editor, "BtnStoreSelect", {"강남점"});
        tick(editor, goods.button, {goods.item});
        const QString tomorrow = QDate::currentDate().addDays(1).toString(Qt::ISODate);
        formOf(editor).setValue("notify_day", tomorrow);
        messages.answers = {2};
        EXPECT_EQ(press("BtnOK", &editor), tomorrow + ' ' + formOf(editor).value("notify_time") +
                                               "부터 적용됩니다.\n저장하시겠습니까?");
        formOf(editor).setValue("notify_time", "06:00:00");
        EXPECT_EQ(press("BtnOK", &editor), "등록 작업이 성공하였습니다.");
    });
}

// 청국장 waits in 겨울 메뉴 가격 for a later day.
TEST_F(Schedules, BringNoPriceBeforeTheDayOfAnotherUnasked)
{
    open(ShowGoodsScheduleForm);
    inEditor(Tool::New, [&](QWidget& editor) {
        test::type(editor, "EditScheduleTitle", "영문명칭");
        tick(editor, "BtnStoreSelect", {"강남점", "강남역점", "분당점"});
        tick(editor, goods.button, {"청국장"});
        tenant().exec("update pi_master set sal_tot_amt = 7900 where store_idx = 'B24010200001' and prod_nm "
                      "= '청국장'");
        messages.answers = {2};
        EXPECT_TRUE(
            press("BtnOK", &editor).startsWith("같은 매장의 같은 상품이 다른 날짜의 예약에도 있습니다."));
        tenant().exec("update pi_master set sal_tot_amt = 7900 where prod_nm = '청국장' and store_idx <> "
                      "'I24010200003'");
        EXPECT_EQ(press("BtnOK", &editor), "등록 작업이 성공하였습니다.")
            << "only one store has a price of its own";
    });
}

TEST_F(Schedules, OfMenusAreListedWhateverTheirDay)
{
    tenant().exec(
        "update erp_schedule set notify_date = notify_date + interval '60 days' where schedule_type = 3");
    open(menus.show);
    EXPECT_EQ(column("SCHEDULE_TITLE"), "점심세트 구성 변경");
}

TEST_F(Schedules, ADeletedOneTakesItsStoresAndItemsAlong)
{
    tenant().script(R"(
        insert into erp_schedule
        select other.* from erp_schedule s, jsonb_populate_record(s, jsonb_build_object('schedule_idx', 'later', 'notify_date', sysdate() + interval '40 days')) other
        where s.schedule_title = '겨울 메뉴 가격'
        union all
        select other.* from erp_schedule s, jsonb_populate_record(s, '{"schedule_idx": "other", "franchise_idx": "F24010200002"}') other
        where s.schedule_title = '겨울 메뉴 가격')");
    open(ShowGoodsScheduleForm);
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
}

TEST_F(Schedules, OfAnotherBrandAreNotDeleted)
{
    become("HEADBRAND"); // of another brand
    open(ShowGoodsScheduleForm);
    EXPECT_EQ(refusalOf(Tool::Delete), "권한이 없습니다.");
}

TEST_F(Schedules, OnceBegunTheyStay)
{
    tenant().script(R"(
        insert into erp_schedule
        select other.* from erp_schedule s, jsonb_populate_record(s, '{"schedule_idx": "working", "schedule_state": "WORKING"}') other
        where s.schedule_title = '겨울 메뉴 가격')");
    open(ShowGoodsScheduleForm);
    test::choose(*screen, "OptionState", "완료");
    const int done = goTo("가을 메뉴 종료");
    EXPECT_EQ(test::captioned(*screen, first, done).remove(QRegularExpression("20[0-9: -]{17}")),
              "상태 완료|구분 상품예약|적용날짜 |제목 가을 메뉴 종료|등록자 김하늘|작성날짜 |수정날짜 ");
    EXPECT_EQ(column("STORE_NM", second), "강남역점|강남점|분당점|수원시청점");
    EXPECT_NE(column("PROD_NM", "DBAdvGrid3"), "");
    EXPECT_EQ(refusalOf(Tool::Save), "진행 또는 완료된 항목입니다.");
    EXPECT_EQ(refusalOf(Tool::Delete), "진행 또는 완료된 항목은 삭제할 수 없습니다.");
    test::choose(*screen, "OptionState", "진행");
    EXPECT_EQ(column("SCHEDULE_STATE"), "진행중");
    EXPECT_EQ(refusalOf(Tool::Delete), "진행 또는 완료된 항목은 삭제할 수 없습니다.");

    tenant().exec("update erp_schedule set schedule_state = 'DONE' where schedule_type = 3");
    open(menus.show);
    EXPECT_EQ(column("SCHEDULE_TITLE"), "");
    test::choose(*screen, "OptionState", "완료");
    EXPECT_EQ(refusalOf(Tool::Save), "완료된 항목입니다.");
    command(Tool::Delete);
    EXPECT_EQ(said(), "완료된 항목은 삭제할 수 없습니다.");
}

TEST_F(Schedules, OneCarriedOutMeanwhileIsNeitherSavedNorDeleted)
{
    edit([&](QWidget& editor) {
        tenant().exec("update erp_schedule set notify_date = sysdate() where schedule_type = 1");
        test::type(editor, "EditScheduleTitle", "사이다");
        const test::Rival job(login.database, "call job_schedules()");
        EXPECT_EQ(press("BtnOK", &editor), "진행 또는 완료된 상태이므로 수정이 불가능합니다.");
    });
    command(Tool::Delete);
    EXPECT_EQ(said(), "삭제하시겠습니까?|진행 또는 완료된 상태이므로 삭제가 불가능합니다.");

    open(menus.show);
    tenant().exec("update erp_schedule set schedule_state = 'DONE' where schedule_type = 3");
    command(Tool::Delete);
    EXPECT_TRUE(said().endsWith("이미 변경되었거나 삭제된 자료입니다."));
}

TEST_F(Schedules, DueOnesReachTheChosenStores)
{
    for (const Kind& kind : {goods, discounts, menus})
        enter(kind);
    tenant().exec("update pi_master set sal_tot_amt = 77777 where store_idx = 'B24010200001'");
    test::asMaker("call job_schedules()");
    EXPECT_EQ(ask("select prod_nm, store_nm from pi_master join directory.ecm_store_info using (store_idx) "
                  "where sal_tot_amt = 77777 order by 1, 2"),
              "누리봄 점심세트,강남점|누리봄 점심세트,분당점|사이다,강남점|사이다,분당점");
    EXPECT_EQ(ask("select store_nm, dcgrp_nm, dc_nm from dc_code left join dc_groupcode using (store_idx, "
                  "dcgrp_cd) "
                  "join directory.ecm_store_info using (store_idx) where dcgrp_cd = '0777' order by 1"),
              "강남점,새 그룹,새 할인|분당점,새 그룹,새 할인");
    EXPECT_EQ(ask("select count(*) from erp_schedule where schedule_state = 'READY'"), "3") << "not yet due";
}
