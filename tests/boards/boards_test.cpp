#include "boards.h"

#include "common/rooms.h"

#include "support/narrowing.h"

#include <QAbstractButton>
#include <QTest>

static constexpr auto posts = "DBAdvGrid1", comments = "DBAdvGrid2";

static QByteArray customerWrites(const QByteArray& key, const QByteArray& answered, int depth)
{
    return "call proc_cust_voice('1', '" + key + "', '" + key + "', '" + key + "', 'P', '" + answered +
           "', " + QByteArray::number(depth) + ", 0, '" + (answered.isEmpty() ? "1" : "2") +
           "', '2', 'b1u1', 'F11062000001', '', '', '', 'N', null, null)";
}

TEST_F(Boards, ACommentStandsDirectlyBelowTheOneItAnswersAlsoWhenTwoComeAtOnce)
{
    for (const QByteArray& call :
         {customerWrites("P", "", 0), customerWrites("later", "P", 0), customerWrites("first", "P", 0)})
        tenant().exec(call);
    open(ShowCustVoice1Form);
    select(posts, "NEW_TITLE", "P");
    behind("BtnListAdd", [&](QWidget& editor) {
        write(editor, " ", "ours");
        EXPECT_EQ(press(editor), "제목을 확인해주십시오.");
        write(editor, "답", "");
        EXPECT_EQ(press(editor), "내용을 확인해주십시오.");
        write(editor, "답", "ours");
        const test::Rival rival(login.database, customerWrites("rival", "first", 1));
        EXPECT_EQ(press(editor), "");
    });
    behind("BtnListAdd", [&](QWidget& editor) {
        write(editor, "답", "deeper");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(comments, "NEW_TITLE"), "first|    → ours|        → deeper|    → rival|later");

    behindRow(comments, 0, [](QWidget& view) {
        EXPECT_FALSE(test::find(view, "BtnOK")->isEnabled());
        EXPECT_EQ(view.windowTitle(), "고객의 소리 덧글 게시판 - 보기");
    });
    behindRow(comments, 1, [&](QWidget& editor) {
        EXPECT_EQ(editor.windowTitle(), "고객의 소리 덧글 게시판 - 수정");
        write(editor, "답", "changed");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(comments, "NEW_TITLE"), "first|    → changed|        → deeper|    → rival|later");
    behindRow(comments, 1, [&](QWidget& editor) {
        test::type(editor, "EditTitle", "제목");
        for (const char* colleague :
             {"delete_yn = 'Y'", "delete_yn = 'N', note = 'changed', update_date = current_date"}) {
            tenant().exec(QByteArray("update erp_cust_voice set ") + colleague);
            EXPECT_EQ(press(editor), "작업에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.")
                << colleague;
        }
    });
    EXPECT_EQ(test::cell(*screen, comments, 1, "NEW_TITLE"), "    → changed");
    test::type(*screen, "OptionTitle", "no such title\n");
    EXPECT_EQ(column(comments, "NEW_TITLE"), "");
    test::type(*screen, "OptionTitle", "");
    tenant().exec("update erp_cust_voice set reg_date = current_date - 8 where voice_idx = 'P'");
    tenant().exec(customerWrites("오늘", "", 0));
    test::click(*screen, "OptionDate");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "NEW_TITLE"), "오늘|친절한 응대 감사합니다");

    EXPECT_EQ(tenant().query(customerWrites("P", "", 0)).first().text("rtn_code_out"), "-1"); // there already
    EXPECT_EQ(tenant().query(customerWrites("x", "gone", 0)).first().text("rtn_code_out"), "-2");
    EXPECT_EQ(tenant()
                  .query(customerWrites("x", "P", 0).replace("voice('1'", "voice('9'"))
                  .first()
                  .text("rtn_value_out"),
              "작업구분 오류.");
    tenant().exec("update erp_cust_voice set delete_yn = 'Y' where voice_idx = 'P'");
    EXPECT_EQ(tenant().query(customerWrites("x", "first", 1)).first().text("rtn_code_out"), "-2");
}

TEST_F(Boards, EveryBoardTakesComments)
{
    addMembersOfOthers();
    // As the stores' own programs write.
    tenant().script(R"(
        call proc_opinion_board('1', 'X', '제안', '소스를 팔아 주세요.', null, null, 0, 0, '002', '1', '1', 'I24010200001',
                                'F11062000001', 'B24010200001', 'SAUCE.JPG', 'stored', 'N', null, null);
        call proc_as_board('1', 'X', '고장', '바람이 없습니다.', null, null, 0, 0, '001', '002', '2', '1', '1', 'I24010200001',
                           'F11062000001', 'B24010200001', 'AIR.JPG', 'stored', 'N', null, null))");
    for (const auto& [item, title, first] :
         {std::tuple("MENU_STORYBOARD", "이벤트 게시판",
                     "1|진행|사진 후기 이벤트|김하늘|사진을 올리면 포인트를 드립니다.|"),
          {"MENU_fmOpinionBoard", "의견개진 게시판", "1|강남점|운영 개선|소스를 팔아 주세요.|SAUCE.JPG"},
          {"MENU_fmASBoard", "본사소통 게시판", "1|강남점|시설|에어컨|바람이 없습니다.|처리중|AIR.JPG"},
          {"MENU_CUST_VOICE", "고객의 소리",
           "1|친절한 응대 감사합니다|박현연|강남점 직원분이 아주 친절하셨습니다.|"}}) {
        OneScreen::open(room::windowOf(item));
        EXPECT_EQ(screen->windowTitle(), title);
        EXPECT_EQ(line(*screen, posts, 0) + '|' + test::find<QLineEdit>(*screen, "EditAddFileName")->text(),
                  first);
        behind("BtnListAdd", [&](QWidget& editor) {
            write(editor, "답", "1 < 2 & 3  '%'");
            EXPECT_EQ(press(editor), "");
        });
        const int added = test::gridOf(*screen, comments).currentLine();
        EXPECT_EQ(test::cell(*screen, comments, added, "WRITER_NM"), "김하늘");
        EXPECT_EQ(test::cell(*screen, comments, added, "NEW_TITLE").right(14), "1 < 2 & 3  '%'");
    }
}

TEST_F(Boards, ACustomersCommentOnAnEventIsDeletedAfterAWarningAndThePostStays)
{
    open(ShowStoryBoardForm);
    const QString before = column(posts, "NEW_TITLE");
    EXPECT_FALSE(before.contains("신규회원 환영")); // which is over
    tenant().exec(R"(call proc_story_board('1', 'C', 'title', '광고', :post, :post, 0, 0, '2', '3', null,
                                           'F11062000001', null, null, null, 'N', '손님', null, null, null))",
                  {{"post", test::gridOf(*screen, posts).currentRow()->text("idx")}});
    test::choose(*screen, "OptionUseYn", "전체");
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"OptionTitle", "사진", "NEW_TITLE", {"사진 후기 이벤트"}},
                           {"OptionUseYn", "진행", "NEW_TITLE", {"사진 후기 이벤트"}}});
    test::choose(*screen, "OptionUseYn", "진행");
    command(Tool::Refresh);
    select(comments, "WRITER_NM", "손님");
    test::gridOf(*screen, comments).setFocus();
    messages.answers = {2};
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "고객이 작성한 글입니다.\n삭제하시겠습니까?"); // not the event
    EXPECT_EQ(press(*screen, "BtnListDelete"), "고객이 작성한 글입니다.\n삭제하시겠습니까?");
    EXPECT_EQ(ask("select delete_yn from erp_story_board where board_idx = 'C'"), "Y");
    EXPECT_FALSE(column(comments, "NEW_TITLE").contains("광고"));
    EXPECT_EQ(column(posts, "NEW_TITLE"), before);

    tenant().exec("update erp_story_board set add_filename = 'a.jpg', add_fullfilename = 'gone.jpg'");
    test::choose(*screen, "OptionUseYn", "마감");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "NEW_TITLE") + column(posts, "USE_YN_TEXT"), "신규회원 환영 이벤트마감");
    behindRow(posts, 0, [](QWidget& editor) { EXPECT_FALSE(test::find(editor, "BtnOK")->isEnabled()); });
    saveAs(*screen, "BtnAddFileSaveAs", "a.jpg");
    EXPECT_EQ(messages.last(), "첨부파일이 존재하지 않습니다.");
}

TEST_F(Boards, InquiriesAreNarrowedAndMovedThroughTheirStates)
{
    tenant().exec(R"(
        insert into erp_opinion_board
        select other.* from erp_opinion_board post,
             lateral (values ('C', '2', franchise_idx), ('F', '1', 'another')) o (key, kind, franchise),
             jsonb_populate_record(post, jsonb_build_object('opinion_idx', key || opinion_idx, 'write_type', kind,
                                                            'franchise_idx', franchise)) other)");
    // Posts outlive their kind.
    tenant().script(R"(
        update erp_opinion_board set opinion_type = '009' where writer_cd = 'I24010200006';
        update erp_as_board set as_type = '009' where writer_cd = 'I24010200003')");
    open(ShowOpinionBoardForm, "HEADSTORE");
    EXPECT_EQ(column(posts, "STORE_NM"), "분당점|강남역점");
    open(ShowOpinionBoardForm);
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"cbOpinionType", "운영 개선", "STORE_NM", {"강남역점"}},
                           {"OptionStore", "분당점", "STORE_NM", {"분당점"}},
                           {"OptionNote", "국을", "STORE_NM", {"강남점"}}});
    test::click(*screen, "OptionDate");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "STORE_NM"), "분당점|강남역점"); // of a week
    test::choose(*screen, "OptionBrand", "달보드레분식");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "STORE_NM"), "홍대점");

    open(ShowASBoardForm);
    EXPECT_EQ(buttons(*screen), "검색|덧글 달기|신청완료|처리중|처리완료|저장");
    EXPECT_EQ(column(posts, "STORE_NM"), "분당점|강남역점|강남점");
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"cbASStatus", "처리중", "STORE_NM", {"강남역점"}},
                           {"cbASType", "시설", "STORE_NM", {"강남점", "강남역점"}}});
    QStringList states = column(posts, "AS_STATUS_NAME").split('|');
    states.last() = "A/S처리완료";
    test::gridOf(*screen, posts).goTo(int(states.size()) - 1);
    auto* button = test::find(*screen, "bsSkinButton3");
    QTest::mouseClick(button, Qt::LeftButton);
    QTest::keyClick(screen->focusWidget(), Qt::Key_Return);
    QTest::mouseDClick(button, Qt::LeftButton);
    QTest::mouseRelease(button, Qt::LeftButton);
    EXPECT_EQ(column(posts, "AS_STATUS_NAME"), states.join('|')); // only the post that was meant

    test::choose(*screen, "cbASType", "POS");
    test::choose(*screen, "cbASType", "시설");
    test::choose(*screen, "cbASDetailType", "에어컨");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "AS_STATUS_NAME"), "처리중");
    test::click(*screen, "bsSkinButton3");
    EXPECT_EQ(column(posts, "AS_STATUS_NAME"), "A/S처리완료");
    test::choose(*screen, "cbASType", "전체");
    test::click(*screen, "BtnSearch");
    select(posts, "STORE_NM", "분당점");
    test::click(*screen, "bsSkinButton2");
    EXPECT_EQ(ask("select string_agg(store_nm, ' ') from erp_as_board "
                  "join directory.ecm_store_info on store_idx = writer_cd where as_status = '2'"),
              "분당점");
}

TEST_F(Boards, OfTwoEventsForTheSameDaysOneIsRefused)
{
    test::FileServers files;
    tenant().exec("insert into local_option_list (option_type, option_cd, option_nm1) values ('OTHER', '1', "
                  "'0'), ('SMART_MESSAGE', '2', '0')");
    test::asMaker("insert into directory.esv_cust_smart_phone_info values ('F11062000001', '2', 'Y'), "
                  "('F11062000001', '1', 'Y'), ('F24010200001', '2', 'Y')");
    open(ShowStoryBoardForm);
    behind(Tool::New, [&](QWidget& editor) {
        const Form& form = *editor.findChild<Form*>();
        EXPECT_EQ(form.value("event_type") + form.value("event_point_value"), "DONE500");
        EXPECT_EQ(form.choices("event_type").size(), 2); // those of this board
        write(editor, " ", "본문");
        EXPECT_EQ(press(editor), "제목을 확인해주십시오.");
        write(editor, "환영", "");
        EXPECT_EQ(press(editor), "내용을 확인해주십시오.");
        write(editor, "환영", "본문");
        EXPECT_EQ(buttons(editor), "찾기|삭제|찾기|삭제|확인|취소");
        EXPECT_EQ(press(editor), "이벤트 타입을 확인해주십시오.");
        messages.texts.clear();
        test::choose(editor, "EditEventType", "종료시 1회");
        EXPECT_EQ(messages.texts, QStringList());
        test::choose(editor, "EditFormType", "이벤트게시판");
        EXPECT_EQ(form.value("event_type"), "DONE");
        test::choose(editor, "EditFormType", "신규회원");
        EXPECT_EQ(form.value("event_type"), "S01");
        test::choose(editor, "EditEventType", "종료시 1회");
        EXPECT_EQ(messages.last(), "종료시1회 적립 유형을 선택할 수 없는 이벤트 입니다.");
        EXPECT_EQ(form.value("event_type"), "S01");
        test::choose(editor, "EditPointUse", "미사용");
        test::choose(editor, "EditUseYn", "미사용");
        attach(editor, "add_filename", "a.jpg", "zeroth");
        attach(editor, "add_filename2", QString(80, u'가') + ".jpg", "first");
        test::picture(editor, "event-editor");

        const test::Rival rival(login.database, R"(select lock_owner('events of F11062000001');
            update erp_point_board_head set event_close_yn = 'N', end_date = current_date + 5 where form_type = 'JOIN')");
        EXPECT_EQ(press(editor), "기간안에 중복되는 이벤트가 있습니다.\n기간을 확인해 주세요.");
        // None of these is another open event for new members.
        tenant().exec(R"(
            with post as (insert into erp_story_board (board_idx, franchise_idx, use_yn, delete_yn, write_type)
                          values ('other chain', 'F1', 'Y', 'N', '2'), ('unused', 'F11062000001', 'N', 'N', '2'),
                                 ('deleted', 'F11062000001', 'Y', 'Y', '2'), ('closed', 'F11062000001', 'Y', 'N', '2'),
                                 ('login', 'F11062000001', 'Y', 'N', '2') returning board_idx)
            insert into erp_point_board_head (epbh_idx, story_board_idx, form_type, end_date, event_close_yn)
            select board_idx, board_idx, case board_idx when 'login' then 'LOGIN' else 'JOIN' end, current_date + 20,
                   case board_idx when 'closed' then 'Y' else 'N' end from post)");
        QTest::keyClicks(form.control("start_date"), QDate::currentDate().addDays(20).toString("yyyyMMdd"));
        EXPECT_EQ(form.value("end_date"), form.value("start_date"));
        const QString start = form.value("start_date");
        QTest::keyClicks(form.control("end_date"), QDate::currentDate().addDays(19).toString("yyyyMMdd"));
        EXPECT_NE(form.value("start_date"), start);
        EXPECT_EQ(form.value("end_date"), form.value("start_date"));
        QTest::keyClicks(form.control("start_date"), QDate::currentDate().addDays(20).toString("yyyyMMdd"));
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(ask("select use_yn from erp_story_board where board_idx = 'other chain'"), "Y");
    EXPECT_EQ(ask("select string_agg(concat(sms_send_yn, sms_message), '' "
                  "order by sms_fran_or_store, sms_franchise_idx) from "
                  "directory.esv_cust_smart_phone_info"),
              "YN새로운 소식이 등록되었습니다.Y");

    EXPECT_EQ(
        ask(
            R"(select concat_ws(' ', use_yn, form_type, event_type, event_point_use, event_point_value, event_close_yn,
                                        event_limit, start_date - current_date, end_date - current_date, length(add_filename2))
                       from erp_story_board join erp_point_board_head on story_board_idx = board_idx where title = '환영')"),
        "N JOIN S01 N 500 N 0 20 20 84");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAddFileName")->text(), "a.jpg");
    const QString stored = ask("select add_fullfilename2 from erp_story_board where title = '환영'");
    tenant().exec("update erp_point_board_head set event_limit = 0"); // all written at once
    behind(Tool::Save, [&](QWidget& editor) {
        write(editor, "환영", "새 본문");
        for (const auto& [field, days] : {std::pair("start_date", 21), {"end_date", 25}})
            QTest::keyClicks(editor.findChild<Form*>()->control(field),
                             QDate::currentDate().addDays(days).toString("yyyyMMdd"));
        test::choose(editor, "EditUseYn", "사용");
        test::choose(editor, "EditPointUse", "사용");
        test::type(editor, "EditEventPointValue", "900");
        test::type(editor, "EditPointLimit", "7");
        attach(editor, "add_filename2", "b.jpg", "second");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(test::readFile(files.programFile(stored)), "second");
    EXPECT_EQ(test::readFile(files.programFile(
                  ask("select add_fullfilename from erp_story_board where title = '환영'"))),
              "zeroth");
    behind(Tool::Save, [&](QWidget& editor) { EXPECT_EQ(press(editor), ""); });
    EXPECT_EQ(ask("select add_fullfilename2 from erp_story_board where title = '환영'"), stored);
    EXPECT_EQ(
        ask(
            R"(select string_agg(concat_ws(' ', note, use_yn, event_point_use, event_point_value, add_filename, add_filename2,
                                                   start_date - current_date, end_date - current_date), '|')
                       from erp_story_board join erp_point_board_head on story_board_idx = board_idx where event_limit = 7)"),
        "새 본문 Y Y 900 a.jpg b.jpg 21 25");
    behind(Tool::Save, [&](QWidget& editor) {
        test::click(editor, "BtnFileDelete");
        test::click(editor, "BtnFileDelete2");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(ask("select concat(add_filename, add_fullfilename, add_filename2, add_fullfilename2) "
                  "from erp_story_board where title = '환영'"),
              "");
    behind(Tool::Save, [&](QWidget& editor) {
        for (const char* colleague : {"update erp_story_board set delete_yn = 'Y' where title = '환영'",
                                      "update erp_story_board set delete_yn = 'N' where title = '환영'; "
                                      "update erp_point_board_head set event_point_value = 9"}) {
            tenant().script(colleague);
            EXPECT_EQ(press(editor), "작업에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.")
                << colleague;
        }
    });
    command(Tool::Delete);
    EXPECT_EQ(ask("select delete_yn from erp_story_board where title = '환영'"), "Y");
}

TEST_F(Boards, TheCodeOfADeletedTypeIsNotGivenAgain)
{
    open(ShowOpinionTypeMngForm);
    EXPECT_EQ(buttons(*screen), "신규|수정|삭제|신규|수정|삭제|신규|수정|삭제");
    select("GridOpinionGroup", "opinion_type", "003");
    EXPECT_EQ(press(*screen, "BtnOpinionDelete"), "구분항목 [기타] 삭제 되었습니다");
    QTest::keyClick(screen->focusWidget(), Qt::Key_Return); // deletes no other type
    test::type(*screen, "EditOpinionTypeName", " abc ");
    EXPECT_EQ(press(*screen, "BtnOpinionNew"), "구분항목 [abc] 신규 등록되었습니다");
    test::type(*screen, "EditOpinionTypeName", "ABC");
    EXPECT_EQ(press(*screen, "BtnOpinionNew"), "구분항목 [ABC] 자료가 중복되었습니다");
    EXPECT_EQ(press(*screen, "BtnOpinionUpdate"), "구분항목 [ABC] 수정 되었습니다");
    EXPECT_EQ(column("GridOpinionGroup", "opinion_type") + column("GridOpinionGroup", "use_yn"),
              "001|002|004Y|Y|Y");
    select("GridOpinionGroup", "opinion_type", "001");
    test::type(*screen, "EditOpinionTypeName", " ");
    for (const char* button : {"BtnOpinionNew", "BtnOpinionUpdate"})
        EXPECT_EQ(press(*screen, button), "구분 항목 명칭을 입력해 주십시오.") << button;
    test::type(*screen, "EditASTypeName", "배달");
    EXPECT_EQ(press(*screen, "BtnASNew"), "AS 구분항목 [배달] 신규 등록되었습니다");

    select("GridMiddleGroup", "as_type_name", "POS");
    test::type(*screen, "EditASDetailTypeName", "냉장고");
    press(*screen, "BtnASDetailNew");
    EXPECT_EQ(column("GridSmallGroup", "as_detail_type_name"), "프린터|냉장고");
    test::type(*screen, "EditASDetailTypeName", "모니터");
    EXPECT_EQ(press(*screen, "BtnASDetailUpdate"), "AS 상세 구분항목 [모니터] 수정 되었습니다");
    EXPECT_EQ(column("GridSmallGroup", "as_detail_type_name"), "프린터|모니터");
    select("GridSmallGroup", "as_detail_type_name", "모니터");
    EXPECT_EQ(press(*screen, "BtnASDetailDelete"), "AS 상세 구분항목 [모니터] 삭제 되었습니다");
    EXPECT_EQ(column("GridSmallGroup", "as_detail_type_name"), "프린터");
    EXPECT_EQ(ask("select count(*) from erp_afterservice_detail_type"), "3");

    for (int types = 3; types > 0; --types)
        press(*screen, "BtnASDelete");
    test::type(*screen, "EditASDetailTypeName", "고아");
    EXPECT_EQ(press(*screen, "BtnASDetailNew"), "상위 항목을 선택해주십시오.");
}

TEST_F(Boards, WorkRequestsGoBothWaysButOnlyOurOwnAreChanged)
{
    constexpr auto requests = "bsSkinDBGrid1", notes = "bsSkinDBGrid2";
    test::FileServers files;
    test::asMaker("insert into directory.ecm_vendor (vendor_idx, vendor_nm) values ('other', 'other')");
    open(ShowRequiryMngForm);
    behind(Tool::New, [&](QWidget& editor) {
        EXPECT_EQ(press(editor), "제목을 확인해주십시오.");
        test::type(editor, "EditTitleText", "새 요청");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(requests, "TO_NAME"), "타른홀트|누리봄에프앤비|타른홀트");
    EXPECT_EQ(line(*screen, requests, 0), "누리봄에프앤비|본사|김하늘|타른홀트|새 요청|등록|진행중|0");
    const QByteArray earlier = "register_date = date_trunc('day', register_date)";
    tenant().exec("update directory.esv_claim_manager set " + earlier + " where title_text = '새 요청'");
    behind(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "EditJobState", "완료");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(line(*screen, requests, 0), "누리봄에프앤비|본사|김하늘|타른홀트|새 요청|등록|완료|0");
    EXPECT_EQ(ask("select title_text from directory.esv_claim_manager where " + earlier), "새 요청");
    EXPECT_EQ(line(*screen, requests, 1),
              "타른홀트|개발사|정예윤|누리봄에프앤비|서버 점검 일정 확인|진행중|진행중|1");
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"OptionClaimState", "등록", "TITLE_TEXT", {"새 요청"}},
                           {"OptionTitle", "서버", "TITLE_TEXT", {"서버 점검 일정 확인"}}});
    test::choose(*screen, "OptionToName", "누리봄에프앤비");
    EXPECT_EQ(column(requests, "TITLE_TEXT"), "서버 점검 일정 확인");
    test::choose(*screen, "OptionToName", "선택하세요");
    test::choose(*screen, "OptionFromName", "타른홀트");
    EXPECT_EQ(column(requests, "TITLE_TEXT"), "서버 점검 일정 확인");
    expectNoDialog([&] { command(Tool::Save); });
    EXPECT_EQ(messages.last(), "타업체에서 등록한 자료는 수정할 수 없습니다.");

    test::asMaker("update directory.esv_claim_manager set sub_title_count = null where title_text = '서버 "
                  "점검 일정 확인'");
    behind("BtnInsert", [&](QWidget& editor) {
        EXPECT_EQ(buttons(editor), "찾기|확인|닫기");
        EXPECT_EQ(press(editor), "제목을 확인해주십시오");
        test::type(editor, "EditTitleText", "자료");
        EXPECT_EQ(press(editor), "내용을 확인해주십시오.");
        test::find<QPlainTextEdit>(editor, "EditNoteText")->setPlainText("붙입니다");
        attach(editor, "add_filename", "report.txt");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(requests, "SUB_TITLE_COUNT"), "0|1|1");
    test::asMaker(R"(
        insert into directory.esv_claim_list
        select same_time.*
        from directory.esv_claim_list ours
        join directory.esv_claim_manager other on other.title_text = '새 요청',
             jsonb_populate_record(ours, jsonb_build_object('claimlist_idx', 'X', 'claim_idx', other.claim_idx,
                                                            'add_filename', null)) same_time
        where ours.title_text = '자료')");
    behind("BtnUpdate", [&](QWidget& editor) {
        test::type(editor, "EditTitleText", "고친 자료");
        test::choose(editor, "EditClaimListState", "보류");
        test::find<QPlainTextEdit>(editor, "EditNoteText")->setPlainText("다시 붙입니다");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(notes, "TITLE_TEXT"), "고친 자료|확인했습니다");
    EXPECT_EQ(ask("select title_text from directory.esv_claim_list where claimlist_idx = 'X'"), "자료");
    EXPECT_EQ(line(*screen, notes, 0), "김하늘|고친 자료|누리봄에프앤비|보류");
    test::choose(*screen, "OptionClaimListState", "진행중");
    EXPECT_EQ(column(notes, "TITLE_TEXT"), "확인했습니다");
    test::choose(*screen, "OptionClaimListState", "전체");
    select(notes, "TITLE_TEXT", "고친 자료");
    behind("BtnRead", [](QWidget& view) {
        EXPECT_TRUE(test::find(view, "BtnFileSave")->isEnabled());
        EXPECT_FALSE(test::find(view, "BtnOK")->isEnabled());
        EXPECT_TRUE(test::find<QPlainTextEdit>(view, "EditNoteText")->isReadOnly());
        EXPECT_EQ(test::find<QPlainTextEdit>(view, "EditNoteText")->toPlainText(), "다시 붙입니다");
    });
    EXPECT_EQ(
        test::readFile(files.programFile(
            ask("select add_fullfilename from directory.esv_claim_list where add_filename = 'REPORT.TXT'"))),
        "content");
    behind("BtnUpdate", [&](QWidget& editor) {
        test::asMaker("update directory.esv_claim_list set update_date = current_date"); // a colleague
        EXPECT_EQ(press(editor), "수정작업에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.");
    });
    select(requests, "TITLE_TEXT", "신규 매장 개설 요청");
    EXPECT_EQ(press(*screen, "BtnUpdate"), "읽기만 가능합니다.");

    open(ShowRequiryMngForm, "GROUP");
    EXPECT_EQ(column(requests, "TITLE_TEXT"), "");

    test::asMaker(
        "update directory.esv_claim_manager set fsv_gubun = 'S', fsv_code_idx = 'I24010200001', "
        "fsv_to_gubun = 'F', fsv_to_code_idx = 'F11062000001' where title_text = '신규 매장 개설 요청'");
    for (const auto& [id, sees] : {std::pair("HEAD", true), {"HEADSTORE", false}, {"STORE1", true}}) {
        open(ShowRequiryMngForm, id);
        EXPECT_EQ(column(requests, "TITLE_TEXT").contains("신규 매장"), sees) << id;
    }
    test::asMaker("update directory.esv_claim_manager set register_date = register_date - interval '9 days'");
    command(Tool::Refresh);
    EXPECT_EQ(column(requests, "TITLE_TEXT"), "");
    test::click(*screen, "OptionRegisterDate");
    command(Tool::Refresh);
    EXPECT_EQ(column(requests, "TITLE_TEXT"), "신규 매장 개설 요청");
}

TEST_F(Boards, ServiceRequestsShowByStateAndScopeWithoutAnEmployeeInCharge)
{
    constexpr auto requests = "DBGridEcmAsAcceptance";
    test::asMaker("update directory.ecm_store_info set mng_employee_idx = null");
    for (const auto& [id, open_, all] : {std::tuple("HEAD", "강남점|신촌점", "강남점|신촌점|강남역점"),
                                         {"HEADSTORE", "", "강남역점"},
                                         {"STORE1", "강남점", "강남점"},
                                         {"GROUP", "", ""}}) {
        open(ShowAsAcceptanceForm, id);
        EXPECT_EQ(column(requests, "STORE_NM"), open_) << id;
        for (QAbstractButton* box : screen->findChildren<QAbstractButton*>())
            if (box->isChecked()) box->click();
        EXPECT_EQ(column(requests, "STORE_NM"), all) << id;
    }
    open(ShowAsAcceptanceForm);
    QStringList states;
    for (const QAbstractButton* box : screen->findChildren<QAbstractButton*>())
        if (box->isCheckable() && !box->text().isEmpty()) states += box->text();
    EXPECT_EQ(states.join('|'), "접수|처리중|완료");
    test::picture(*screen, "service-request");
    QStringList details;
    for (const auto* box : screen->findChild<Form*>()->findChildren<QLineEdit*>())
        if (!QRegularExpression("^(I|20|$)").match(box->text()).hasMatch()) details += box->text();
    EXPECT_EQ(details.join('|'), "처리중|누리봄밥상|강남점|장지석|010-0287-2677|무상|방문|이수윤");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 1);
    EXPECT_EQ(column("GridQuestionItems", "ASM_NM"), "영수증 프린터|카드 단말기");
    EXPECT_EQ(line(*screen, "GridQuestionItems", 0), "장비|영수증 프린터");
    EXPECT_EQ(line(*screen, requests, 0),
              "처리중|누리봄밥상|강남점|장지석|카드 승인 뒤에 영수증이 나오지 않습니다.|010-0287-2677|||"
              "내일 오전에 방문하겠습니다.|무상|방문|이수윤");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 2);
    EXPECT_EQ(line(*screen, "GridWorkers", 0), "담당|이수윤");
    EXPECT_EQ(column("GridWorkers", "EMPLOYEE_NM"), "이수윤");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 3);
    EXPECT_EQ(line(*screen, "GridConsultNotes", 0), "이수윤|전화 상담");
    select(requests, "STORE_NM", "신촌점"); // which nobody has answered yet
    EXPECT_EQ(column("GridConsultNotes", "EMPLOYEE_NM"), "");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 2);
    EXPECT_EQ(column("GridWorkers", "EMPLOYEE_NM"), "");
    test::find(*screen, "WorkTab")->setProperty("currentIndex", 0);
    EXPECT_EQ(screen->findChild<Form*>()->value("store_nm"), "신촌점");

    test::nameColumns("directory.ecm_employee", "employee_nm employee_telno employee_cpno", "true");
    test::asMaker("update directory.ecm_store_info set mng_employee_idx = (select min(employee_idx) from "
                  "directory.ecm_employee)");
    command(Tool::Refresh);
    const QString form = test::captioned(*screen->findChild<Form*>());
    EXPECT_TRUE(form.contains("담당자 employee_nm|담당자전화 employee_telno|담당자휴대 employee_cpno|"))
        << form.toStdString();
}
