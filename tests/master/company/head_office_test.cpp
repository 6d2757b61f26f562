#include "support/chain.h"
#include "windows.h"

#include <QDateEdit>

using HeadOffice = Company;

TEST_F(HeadOffice, KeepsItsRecord)
{
    test::nameColumns("directory.ecm_franchise", R"(
        franchise_cd franchise_ceoname franchise_biz_type franchise_biz_kind franchise_email1 franchise_homepage franchise_addr)",
                      "franchise_idx = 'F11062000001'");
    test::asMaker("update directory.ecm_franchise set franchise_zipcode = '04524', franchise_telno = "
                  "'02-1-2', franchise_telno2 = '031-3-4'");
    open(ShowFranchiseForm);
    EXPECT_EQ(
        test::captioned(*screen),
        "업체코드 franchise_cd|*업체상호 누리봄에프앤비|전화번호1 02-1-2|전화번호2 031-3-4|대표자 "
        "franchise_ceoname|사업자번호 999-88-00001|업태 franchise_biz_type|종목 franchise_biz_kind|E-MAIL "
        "franchise_email1|홈페이지 franchise_homepage|우편번호 04524|주소 franchise_addr");
    EXPECT_TRUE(test::find(*screen, "BtnZipSearch")->isEnabled());
    test::type(*screen, "EditBizNo1", "123");
    test::type(*screen, "EditFranChiseName", " ");
    command(Tool::Save);
    EXPECT_EQ(said(), "변경하시겠습니까?|업체 상호를 확인해주십시오.");
    test::type(*screen, "EditFranChiseName", "새 상호");
    messages.answers = {0};
    command(Tool::Save);
    EXPECT_EQ(said(), "변경하시겠습니까?");
    command(Tool::Save);
    EXPECT_EQ(said(), "변경하시겠습니까?|수정에 성공하였습니다.");
    EXPECT_EQ(ask("select franchise_biz_no from directory.ecm_franchise where franchise_nm = '새 상호'"),
              "1238800001");
    const QString typed = changeAll(formOf(*screen));
    command(Tool::Save);
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(*screen), typed);
    said();
    test::asMaker("update directory.ecm_franchise set franchise_nm = '남의 변경'");
    command(Tool::Refresh);
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditFranChiseName")->text(), "남의 변경");
    test::asMaker("alter table directory.ecm_franchise rename to gone");
    command(Tool::Refresh);
    EXPECT_EQ(said(), "데이터 조회에 실패하였습니다.");
}

TEST_F(HeadOffice, KeepsStoresOutOfItsWindows)
{
    become("STORE1");
    for (const auto show :
         {ShowBrandManageForm, ShowFranGroupLoginForm, ShowStoreGroupManagerForm, ShowGoodsScheduleForm,
          ShowDcCodeScheduleForm, ShowPiSltItemScheduleForm, ShowControlCenterForm,
          ShowShopDeliveryCourceForm, ShowShopDeliveryCarForm, ShowStorePIMasterManagerForm,
          ShowStoreSupervisorForm, ShowStoreLoanForm, ShowStoreErpEasySetupForm, ShowShopPurchaseForm,
          ShowDistributionCenterForm, ShowDistributionConsignorForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
    const auto dialog = test::whenDialogOpens([](QWidget& password) {
        ADD_FAILURE() << "a store changes no password of head office";
        static_cast<QDialog&>(password).done(QDialog::Rejected);
    });
    ShowFranChisePassForm();
    delete dialog;
    ShowFranchiseForm();
    EXPECT_EQ(Workspace::instance().screens().size(), 0);
}

TEST_F(HeadOffice, ChangesThePasswordOfAnyOfItsUsersAndLogsOut)
{
    open(ShowFranchiseForm);
    test::type(*screen, "EditFranChiseName", "새 상호");
    const QString wrong = "아이디 또는 기존 비밀번호가 일치하지 않습니다.";
    test::inDialog(ShowFranChisePassForm, [&](QWidget& dialog) {
        EXPECT_FALSE(dialog.close());
        test::type(dialog, "EditNewPass1", "new1");
        const QString cases[][4]{
            {"super1", "demo", "new2", "변경 할 비밀번호와 비밀번호 확인이 일치하지 않습니다."},
            {"super1", "other", "NEW1", wrong},
            {"center1", "demo", "NEW1", wrong},
            {"member1", "demo", "NEW1", wrong},
            {"super1", "Demo", "NEW1", "변경에 성공하였습니다."}};
        test::type(dialog, "EditID", "x");
        test::type(dialog, "EditOldPass", "x");
        EXPECT_EQ(test::captioned(dialog),
                  "프랜차이즈업체상호 누리봄에프앤비|*아이디 x|*기존비밀번호 x|*변경할비밀번호 new1");
        expectRequired(dialog, "BtnOK",
                       {{"EditID", "아이디를 확인해주십시오."},
                        {"EditOldPass", "기존 비밀번호를 확인해주십시오."},
                        {"EditNewPass1", "변경 할 비밀번호를 확인해주십시오."}});
        for (const auto& [id, old, again, message] : cases) {
            test::type(dialog, "EditID", id);
            test::type(dialog, "EditOldPass", old);
            test::type(dialog, "EditNewPass2", again);
            EXPECT_EQ(press("BtnOK", &dialog), message);
        }
        messages.answers = {1, 2};
    });
    EXPECT_TRUE(TByteLogin::instance().LoginState());
    EXPECT_EQ(Workspace::instance().screens(), QList{screen}) << "what is typed has to stay";
    EXPECT_EQ(ask("select string_agg(us_code, '') from directory.erp_user where "
                  "directory.is_password(us_idx, 'new1')"),
              "SUPER1");
    test::inDialog(ShowFranChisePassForm, [](QWidget& dialog) {
        for (const auto& [box, text] : {std::pair("EditID", "super1"),
                                        {"EditOldPass", "new1"},
                                        {"EditNewPass1", "new2"},
                                        {"EditNewPass2", "new2"}})
            test::type(dialog, box, text);
        test::click(dialog, "BtnOK");
    });
    EXPECT_FALSE(TByteLogin::instance().LoginState());
}

TEST_F(HeadOffice, BrandCodesAreSingleOverAllFranchises)
{
    test::giveFranchiseKey(login.database, "F17061500001");
    tenant().exec("delete from ecm_brand_link");
    test::asMaker(
        "update directory.ecm_brand set brand_use = 'N', mng_employee_idx = null where brand_cd = 'DBD'");
    test::asMaker("update directory.ecm_brand set homepage = 'page', create_date = '2020-02-03'");
    open(ShowBrandManageForm);
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "브랜드 코드 NRB|브랜드 명칭 누리봄밥상|담당자 김하늘|담당자 연락처 02-0807-8560|사용여부 "
              "Y|홈페이지 주소 page|등록일자 2020-02-03");
    test::choose(*screen, "OptionUse", "전체");
    test::type(*screen, "OptionBrandName", "분식\n");
    EXPECT_EQ(column("BRAND_CD"), "DBD");
    test::type(*screen, "OptionBrandName", "\n");
    test::choose(*screen, "OptionUse", "미사용");
    EXPECT_EQ(column("BRAND_CD"), "DBD");
    test::choose(*screen, "OptionUse", "사용");
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(test::captioned(editor),
                  "*브랜드코드 NRB|*브랜드명칭 누리봄밥상|사용여부 Y/2|홈페이지 page|담당자 김하늘/9");
        expectRequired(editor, "BtnOK",
                       {{"EditBrandCD", "브랜드 코드를 확인해주십시오."},
                        {"EditBrandNM", "브랜드 명칭을 확인해주십시오."}});
        test::type(editor, "EditBrandCD", "god");
        EXPECT_EQ(press("BtnOK", &editor), "이미 존재합니다. 확인해주십시오.");
        test::type(editor, "EditBrandCD", "new");
        const test::Rival rival(login.database,
                                "select lock_owner('brand codes'); "
                                "update directory.ecm_brand set brand_cd = 'NEW' where brand_cd = 'ARD'");
        EXPECT_EQ(press("BtnOK", &editor), "이미 존재합니다. 확인해주십시오.");
        test::type(editor, "EditBrandCD", "nrb");
        test::choose(editor, "EditMngEmployeeIdx", "선택하세요");
        EXPECT_EQ(press("BtnOK", &editor), "저장에 성공하였습니다.");
    });
    test::choose(*screen, "OptionManager", "미지정");
    EXPECT_EQ(column("BRAND_CD"), "nrb");
    test::choose(*screen, "OptionManager", "전체");
    test::choose(*screen, "OptionUse", "전체");
    expectStored(Tool::Save);
    QString before;
    for (const QString code : {"x1", "x2"}) {
        test::inDialog([&] { test::click(*screen, "BtnBrandBonsaCode"); },
                       [&](QWidget& editor) {
                           EXPECT_EQ(formOf(editor).value("link_brand_idx"), before);
                           test::type(editor, "EditLinkBrandIdx", code);
                           test::click(editor, "BtnOK");
                       });
        before = code.toUpper();
        EXPECT_EQ(ask("select string_agg(link_brand_idx, '') from ecm_brand_link"), before);
    }
}

TEST_F(HeadOffice, LoginsAreListedForTheirOwnSide)
{
    test::asMaker(R"(
        insert into directory.edm_login (login_idx, employee_idx, login_date, logout_date, login_type)
        select us_code, us_idx, '2020-02-02 23:59:59', '2020-02-02 23:59:59', '3' from directory.erp_user
        where us_code in ('HEAD', 'STORE1', 'STORE2', 'GROUP');
        insert into directory.edm_login (login_idx, employee_idx, login_date, login_type)
        select date, us_idx, date::timestamp, '3' from directory.erp_user, unnest(array['2020-02-01 23:59:59', '2020-02-03']) date where us_code = 'HEAD';
        insert into directory.elg_edm_login (employee_idx, login_date, logout_date, login_type)
        select us_idx, '2020-02-02 09:00', '2020-02-02 10:00', '3' from directory.erp_user where us_code in ('CENTER1', 'CONSIGN1'))");
    const auto list = [&] {
        open(ShowLoginViewForm);
        for (const char* box : {"OptionStartDate", "OptionEndDate"})
            test::find<QDateEdit>(*screen, box)->setDate({2020, 2, 2});
        command(Tool::Refresh);
    };
    test::nameColumns("directory.edm_login", "app_version computer_name ip_address", "login_idx = 'HEAD'");
    list();
    EXPECT_EQ(column("US_NAME"), "김하늘");
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "프로그램 구분 ERP|사용자명 김하늘|로그인 시간 2020-02-02 23:59:59|버젼 app_version|컴퓨터명 "
              "computer_name|IP 주소 ip_address");
    test::click(*screen, "OptionAllView");
    command(Tool::Refresh);
    EXPECT_EQ(column("LOGOUT_DATE"), "|2020-02-02 10:00:00|2020-02-02 10:00:00");
    become("STORE1");
    list();
    EXPECT_EQ(column("US_NAME"), ask("select us_name from directory.erp_user where us_code = 'STORE1'"));
}

TEST_F(HeadOffice, AUserOfTheMasterHasOneLink)
{
    const char* links = "select string_agg(us_code, ' ' order by us_code) from erp_user_auto_login "
                        "join directory.erp_user on us_idx = franchise_user_idx";
    test::asMaker(
        R"(insert into erp_user_auto_login (master_franchise_idx, master_user_idx, franchise_idx, franchise_user_idx)
                     select 'F24010200001', 'colleague', franchise_idx, us_idx from directory.erp_user where us_code in ('MEMBER1', 'MEMBER2'))");
    tenant().exec("insert into ecm_controlcenter (franchise_idx, center_code, center_name) values "
                  "('F24010200001', '109', '다른 센터')");
    test::asMaker("insert into directory.erp_user (us_idx, us_code, franchise_idx, us_fran_or_store) "
                  "select us_code, us_code || ' 4', franchise_idx, '4' from directory.erp_user "
                  "where us_code in ('GROUP', 'MEMBER2')");
    test::asMaker(R"(
        insert into directory.erp_user (us_idx, us_code, us_name, franchise_idx, us_fran_or_store, us_store_idx, us_cls0)
        select 'another', 'MEMBER1B', us_name, franchise_idx, '3', '101', 'CNTR' from directory.erp_user where us_code = 'MEMBER1')");
    become("GROUP");
    open(ShowFranGroupLoginForm);
    test::choose(*screen, "OptionGubun", "전체");
    command(Tool::Refresh);
    EXPECT_EQ(column("US_CODE"), "GROUP|CENTER101");
    test::choose(*screen, "OptionGubun", "센터");
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "구분 센터|사용자코드 CENTER101|사용자명 대전통합센터|사용자 사용여부 Y|부서 물류|센터코드 "
              "101|센터명 대전통합센터|센터 사용여부 Y");
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 1);
    test::choose(*screen, "OptionGubun", "본사");
    for (const auto& [name, found] : {std::pair("없는", ""), {"", "GROUP"}}) {
        test::type(*screen, "OptionUserNm", name);
        command(Tool::Refresh);
        EXPECT_EQ(column("US_CODE"), found);
    }
    command(Tool::Delete);
    EXPECT_EQ(ask(links), "MEMBER1 MEMBER2 MEMBER2");
    command(Tool::Delete); // without a link
    EXPECT_EQ(said(), "삭제하시겠습니까?|삭제하시겠습니까?");
    test::doubleClick(*screen, second, 1, "US_NAME"); // links nobody
    test::doubleClick(*screen, second, 0, "SETVALUE");
    EXPECT_EQ(column("US_CODE", second) + column("SETVALUE", second), "MEMBER1|MEMBER1B설정|");
    EXPECT_EQ(
        test::captioned(*screen, second, 1),
        "구분 센터|사용자코드 MEMBER1B|사용자명 장지호|센터코드 101|센터명 대전통합센터|센터 사용여부 Y");
    EXPECT_EQ(ask(links), "MEMBER1 MEMBER1 MEMBER2");
    EXPECT_EQ(test::captioned(*screen, second, 0),
              "구분 본사|설정 설정|사용자코드 MEMBER1|사용자명 장지호|사용자 사용여부 Y|부서 운영팀");
    test::choose(*screen, "OptionFranchise", "아름드리푸드");
    EXPECT_EQ(column("US_CODE", second) + column("SETVALUE", second), "MEMBER2");
}

TEST_F(HeadOffice, EachBoardKeepsOneUsualEntry)
{
    test::inDialog(ShowPointBoardConfigForm, [&](QWidget& dialog) {
        test::choose(dialog, "OptionGubun", "이벤트");
        test::picture(dialog, "point-board");
        test::type(dialog, "EditLimitCount", "-1");
        EXPECT_EQ(press("BtnSave", &dialog), "저장하시겠습니까?|횟수는 0 또는 그 이상 이어야 합니다.");
        test::type(dialog, "EditLimitCount", "0");
        test::choose(dialog, "EditDefault", "일반");
        EXPECT_EQ(press("BtnSave", &dialog), "저장하시겠습니까?|기본값이 존재하지 않습니다.");
        test::gridOf(dialog).goTo(1);
        EXPECT_TRUE(test::find<QLineEdit>(dialog, "EditLimitCount")->isReadOnly());
        test::choose(dialog, "EditDefault", "기본");
        test::type(dialog, "EditPointDefault", "-7");
        EXPECT_EQ(press("BtnSave", &dialog), "저장하시겠습니까?");
        EXPECT_EQ(formOf(dialog).code(), "S02");
        EXPECT_EQ(test::captioned(dialog, first, 1),
                  "코드 DONE|명칭 종료시 1회|포인트 사용 Y|포인트기본값 -7|기본값 Y|횟수 1");
    });
    EXPECT_EQ(ask("select string_agg(epbc_idx, ' ' order by epbc_idx) from erp_point_board_config where "
                  "epbc_default = 'Y'"),
              "S02 V01");
}

TEST_F(HeadOffice, DaysOfTheCalendarOverrideTheWeek)
{
    tenant().exec(
        "insert into erp_event_calendar values ('FX', '2020-02-01', 1), ('F11062000001', '2020-02-28', 0)");
    tenant().exec("insert into erp_event_calendar (franchise_idx, date_value, balju_able, bigo) "
                  "values ('FX', '2020-02-04', 0, '남의 휴무')");
    tenant().exec("insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, "
                  "use_yn) values ('X', 'FX', '1', 'BALJU_HOLIDAY_USE', 'Y')");
    const test::Neighbour neighbour(login.database);
    open(ShowFranEventDateForm);
    test::find<QDateEdit>(*screen, "OptionDate")->setDate({2020, 2, 20}); // begins on a Saturday
    command(Tool::Refresh);
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 29);
    test::doubleClick(*screen, first, 4, "DAY_NAME"); // sets nothing
    const auto day = [&](int line) {
        return test::cell(*screen, first, line, "DAY_NAME") +
               test::cell(*screen, first, line, "BALJU_ABLE_CODE") + '/' +
               test::cell(*screen, first, line, "BIGO_TXT");
    };
    test::doubleClick(*screen, first, 0, "BALJU_ABLE_CODE");
    EXPECT_EQ(day(0), "토/");
    command(Tool::Delete);
    EXPECT_EQ(day(0), "토발주불가/공휴일");
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_TRUE(test::find<QLineEdit>(editor, "EditDate")->isReadOnly());
        formOf(editor).setValue("balju_able", "1");
        test::type(editor, "EditBigo", "특근");
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(day(0), "토/특근");
    test::doubleClick(*screen, first, 2, "BALJU_ABLE_CODE");
    EXPECT_EQ(day(2), "월발주불가/지정발주불가");
    test::gridOf(*screen).goTo(3);
    inEditor(Tool::Save, [](QWidget& editor) {
        test::type(editor, "EditBigo", "창립일");
        tenant().exec("insert into erp_event_calendar values (:franchise, '2020-02-04', 1)"); // a colleague
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(day(3) + day(4), "화발주불가/창립일수/");
    inEditor(Tool::Save, [](QWidget& editor) {
        test::type(editor, "EditBigo", "행사");
        tenant().exec("update erp_event_calendar set balju_able = 1 where bigo = '창립일'"); // a colleague
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(day(3), "화/행사");
    tenant().exec("update erp_event_calendar set bigo = '휴무' where bigo = '행사'");
    test::doubleClick(*screen, first, 3, "BALJU_ABLE_CODE");
    EXPECT_EQ(day(3), "화발주불가/휴무");
    EXPECT_EQ(day(27), "금발주불가/지정발주불가");
    for (const auto& [button, before] : {std::pair("EditUseYn1", "N"), std::pair("EditUseYn2", "Y")})
        test::inDialog([&] { test::click(*screen, "BtnSetup"); },
                       [button = button, before = before](QWidget& setup) {
                           EXPECT_EQ(formOf(setup).value("use_yn"), before);
                           test::click(setup, button);
                           test::click(setup, "BtnOK");
                       });
    EXPECT_EQ(
        ask("select string_agg(use_yn, '' order by store_idx) from erp_config_setup where option_name = "
            "'BALJU_HOLIDAY_USE'"),
        "NY");
}

TEST_F(HeadOffice, AMessageInUseNeedsItsText)
{
    tenant().exec(R"(
        insert into erp_message_list (franchise_idx, msg_code, fran_store_idx, fran_or_store, msg_text, use_yn)
        values ('F11062000001', '002', 'I24010200002', 'S', '남의 인사', 'Y'),
               ('F11062000001', 'old', 'I24010200001', 'S', '옛 인사', 'Y'))");
    tenant().exec(
        "insert into erp_message_master (franchise_idx, msg_code, fran_or_store, note_text, max_count) "
        "values ('F24010200002', '002', 'S', '남의 인사말', 1)");
    become("STORE1");
    open(ShowMessageMasterForm);
    for (const QString text : {"어서 오세요", "또 오세요"}) {
        inEditor(Tool::Save, [&](QWidget& editor) {
            formOf(editor).setValue("msg_text", " \n");
            EXPECT_EQ(press("BtnOK", &editor), "내용을 확인해주십시오.");
            formOf(editor).setValue("msg_text", text);
            test::click(editor, "BtnOK");
        });
        EXPECT_EQ(test::captioned(*screen, first, 0),
                  "제목 매장 인사말|상태 사용|내용 " + text + "|적용상태 적용");
    }
    EXPECT_EQ(ask("select string_agg(msg_text, '|' order by fran_store_idx, msg_code) from erp_message_list"),
              "주문은 오후 3시까지 부탁드립니다.|또 오세요|옛 인사|남의 인사");
    inEditor(Tool::Save, [&](QWidget& editor) {
        formOf(editor).setValue("use_yn", "N");
        formOf(editor).setValue("msg_text", {});
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    EXPECT_EQ(column("L_MSG_TEXT") + column("L_USE_YN"), "");
}
