#include "support/chain.h"
#include "windows.h"

#include <QDateEdit>

using HeadOffice = Company;

TEST_F(HeadOffice, ShowsItsRecordAsItIsNow)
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
    test::asMaker("update directory.ecm_franchise set franchise_nm = '남의 변경'");
    command(Tool::Refresh);
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditFranChiseName")->text(), "남의 변경");
    test::asMaker("alter table directory.ecm_franchise rename to gone");
    command(Tool::Refresh);
    EXPECT_EQ(said(), "데이터 조회에 실패하였습니다.");
}

TEST_F(HeadOffice, ChangesItsRecordAfterAQuestion)
{
    open(ShowFranchiseForm);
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

TEST_F(HeadOffice, ChangesThePasswordOfAnyOfItsUsersWhoKnowsTheOldOne)
{
    test::inDialog(ShowFranChisePassForm, [&](QWidget& dialog) {
        EXPECT_FALSE(dialog.close());
        test::type(dialog, "EditNewPass1", "new1");
        const QString wrong = "아이디 또는 기존 비밀번호가 일치하지 않습니다.";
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
    });
    EXPECT_EQ(ask("select string_agg(us_code, '') from directory.erp_user where "
                  "directory.is_password(us_idx, 'new1')"),
              "SUPER1");
}

TEST_F(HeadOffice, ANewPasswordLogsOutUnlessSomethingTypedHasToStay)
{
    open(ShowFranchiseForm);
    test::type(*screen, "EditFranChiseName", "새 상호");
    const auto change = [](const char* from, const char* to) {
        test::inDialog(ShowFranChisePassForm, [&](QWidget& dialog) {
            for (const auto& [box, text] : {std::pair("EditID", "super1"),
                                            {"EditOldPass", from},
                                            {"EditNewPass1", to},
                                            {"EditNewPass2", to}})
                test::type(dialog, box, text);
            test::click(dialog, "BtnOK");
        });
    };
    messages.answers = {1, 1, 2};
    change("demo", "new1");
    EXPECT_TRUE(TByteLogin::instance().LoginState());
    EXPECT_EQ(Workspace::instance().screens(), QList{screen});
    close();
    change("new1", "new2");
    EXPECT_FALSE(TByteLogin::instance().LoginState());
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

TEST_F(HeadOffice, EachBoardKeepsOneDefaultEntryAndNoNegativeLimit)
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
