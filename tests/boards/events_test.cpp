#include "boards.h"

#include "support/narrowing.h"

#include <QTest>

namespace {

class Events : public Boards {
  protected:
    Events() { open(ShowStoryBoardForm); }
    static Form& formOf(const QWidget& editor) { return *editor.findChild<Form*>(); }
    static void typeDay(const QWidget& editor, const char* field, int daysAhead)
    {
        QTest::keyClicks(formOf(editor).control(field),
                         QDate::currentDate().addDays(daysAhead).toString("yyyyMMdd"));
    }
    // "환영", for new members, today.
    void enter(const Act& more = [](QWidget&) {})
    {
        behind(Tool::New, [&](QWidget& editor) {
            write(editor, "환영", "본문");
            test::choose(editor, "EditFormType", "신규회원");
            more(editor);
            EXPECT_EQ(press(editor), "");
        });
    }
    static QString stored(const QByteArray& columns)
    {
        return ask("select concat_ws(' ', " + columns +
                   ") from erp_story_board join erp_point_board_head on story_board_idx = board_idx where "
                   "title = '환영'");
    }
};

} // namespace

TEST_F(Events, AreThoseThatGoOnUntilOthersAreAskedFor)
{
    EXPECT_FALSE(column(posts, "NEW_TITLE").contains("신규회원 환영")); // which is over
    test::choose(*screen, "OptionUseYn", "전체");
    test::expectNarrowing(dynamic_cast<ReportScreen&>(*screen),
                          {{"OptionTitle", "사진", "NEW_TITLE", {"사진 후기 이벤트"}},
                           {"OptionUseYn", "진행", "NEW_TITLE", {"사진 후기 이벤트"}}});
    test::choose(*screen, "OptionUseYn", "마감");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "NEW_TITLE") + column(posts, "USE_YN_TEXT"), "신규회원 환영 이벤트마감");
    behindRow(posts, 0, [](QWidget& editor) { EXPECT_FALSE(test::find(editor, "BtnOK")->isEnabled()); });
}

TEST_F(Events, NeedATitleWordsAndAType)
{
    behind(Tool::New, [&](QWidget& editor) {
        EXPECT_EQ(buttons(editor), "찾기|삭제|찾기|삭제|확인|취소");
        write(editor, " ", "본문");
        EXPECT_EQ(press(editor), "제목을 확인해주십시오.");
        write(editor, "환영", "");
        EXPECT_EQ(press(editor), "내용을 확인해주십시오.");
        write(editor, "환영", "본문");
        EXPECT_EQ(press(editor), "이벤트 타입을 확인해주십시오.");
    });
}

TEST_F(Events, OnlyThoseOfTheBoardGivePointsAtTheirEnd)
{
    tenant().exec(
        "insert into local_option_list (option_type, option_cd, option_nm1) values ('OTHER', '1', '0')");
    behind(Tool::New, [&](QWidget& editor) {
        const Form& form = formOf(editor);
        EXPECT_EQ(form.value("event_type") + form.value("event_point_value"), "DONE500");
        EXPECT_EQ(form.choices("event_type").size(), 2); // those of this board
        test::choose(editor, "EditEventType", "종료시 1회");
        EXPECT_EQ(messages.texts, QStringList());
        test::choose(editor, "EditFormType", "이벤트게시판");
        EXPECT_EQ(form.value("event_type"), "DONE");
        test::choose(editor, "EditFormType", "신규회원");
        EXPECT_EQ(form.value("event_type"), "S01");
        test::choose(editor, "EditEventType", "종료시 1회");
        EXPECT_EQ(messages.last(), "종료시1회 적립 유형을 선택할 수 없는 이벤트 입니다.");
        EXPECT_EQ(form.value("event_type"), "S01");
    });
}

TEST_F(Events, AreRefusedWhileAnotherOfTheirTypeEndsWithinTheirDays)
{
    enter([&](QWidget& editor) {
        test::choose(editor, "EditUseYn", "미사용");
        {
            const test::Rival rival(login.database, R"(select lock_owner('events of F11062000001');
                update erp_point_board_head set event_close_yn = 'N', end_date = current_date + 5 where form_type = 'JOIN')");
            EXPECT_EQ(press(editor), "기간안에 중복되는 이벤트가 있습니다.\n기간을 확인해 주세요.");
        }
        // None of these is another open event for new members.
        tenant().exec(R"(
            with post as (insert into erp_story_board (board_idx, franchise_idx, use_yn, delete_yn, write_type)
                          values ('other chain', 'F1', 'Y', 'N', '2'), ('unused', 'F11062000001', 'N', 'N', '2'),
                                 ('deleted', 'F11062000001', 'Y', 'Y', '2'), ('closed', 'F11062000001', 'Y', 'N', '2'),
                                 ('login', 'F11062000001', 'Y', 'N', '2') returning board_idx)
            insert into erp_point_board_head (epbh_idx, story_board_idx, form_type, end_date, event_close_yn)
            select board_idx, board_idx, case board_idx when 'login' then 'LOGIN' else 'JOIN' end, current_date + 20,
                   case board_idx when 'closed' then 'Y' else 'N' end from post)");
        typeDay(editor, "start_date", 20);
    });
    EXPECT_EQ(ask("select use_yn from erp_story_board where board_idx = 'other chain'"), "Y")
        << "unlike the new one";
}

TEST_F(Events, NeverEndBeforeTheyBegin)
{
    behind(Tool::New, [&](QWidget& editor) {
        const Form& form = formOf(editor);
        typeDay(editor, "start_date", 20);
        EXPECT_EQ(form.value("end_date"), form.value("start_date"));
        const QString start = form.value("start_date");
        typeDay(editor, "end_date", 19);
        EXPECT_NE(form.value("start_date"), start);
        EXPECT_EQ(form.value("end_date"), form.value("start_date"));
    });
}

TEST_F(Events, AreToldToTheCustomersOfTheirOwnChain)
{
    tenant().exec("insert into local_option_list (option_type, option_cd, option_nm1) values "
                  "('SMART_MESSAGE', '2', '0')");
    test::asMaker("insert into directory.esv_cust_smart_phone_info values ('F11062000001', '2', 'Y'), "
                  "('F11062000001', '1', 'Y'), ('F24010200001', '2', 'Y')");
    enter();
    EXPECT_EQ(ask("select string_agg(concat(sms_send_yn, sms_message), '' "
                  "order by sms_fran_or_store, sms_franchise_idx) from "
                  "directory.esv_cust_smart_phone_info"),
              "YN새로운 소식이 등록되었습니다.Y");
}

TEST_F(Events, AreToldToNobodyBeforeTheyCanBeSeen)
{
    test::asMaker("insert into directory.esv_cust_smart_phone_info values ('F11062000001', '2', 'Y')");
    enter([](QWidget& editor) { test::choose(editor, "EditUseYn", "미사용"); });
    EXPECT_EQ(ask("select sms_send_yn from directory.esv_cust_smart_phone_info"), "Y");
}

TEST_F(Events, AreStoredAsTheyWereEnteredAndChanged)
{
    const QByteArray settings = "note, use_yn, form_type, event_type, event_point_use, event_point_value, "
                                "event_close_yn, event_limit, "
                                "start_date - current_date, end_date - current_date";
    enter([&](QWidget& editor) {
        test::choose(editor, "EditPointUse", "미사용");
        test::choose(editor, "EditUseYn", "미사용");
        typeDay(editor, "start_date", 20);
        test::picture(editor, "event-editor");
    });
    EXPECT_EQ(stored(settings), "본문 N JOIN S01 N 500 N 0 20 20");
    tenant().exec("update erp_point_board_head set event_limit = 0"); // all written at once
    behind(Tool::Save, [&](QWidget& editor) {
        write(editor, "환영", "새 본문");
        typeDay(editor, "start_date", 21);
        typeDay(editor, "end_date", 25);
        test::choose(editor, "EditUseYn", "사용");
        test::choose(editor, "EditPointUse", "사용");
        test::type(editor, "EditEventPointValue", "900");
        test::type(editor, "EditPointLimit", "7");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(stored(settings), "새 본문 Y JOIN S01 Y 900 N 7 21 25");
    EXPECT_EQ(ask("select count(*) from erp_point_board_head where event_limit = 7"), "1")
        << "this one alone";
}

TEST_F(Events, KeepTheirTwoFilesUntilTheseAreReplacedOrRemoved)
{
    test::FileServers files;
    const auto content = [&](const QByteArray& column) {
        return test::readFile(files.programFile(stored(column)));
    };
    enter([&](QWidget& editor) {
        attach(editor, "add_filename", "a.jpg", "zeroth");
        attach(editor, "add_filename2", QString(80, u'가') + ".jpg", "first");
    });
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAddFileName")->text(), "a.jpg");
    EXPECT_EQ(stored("length(add_filename2)"), "84");
    const QString place = stored("add_fullfilename2");
    behind(Tool::Save, [&](QWidget& editor) {
        attach(editor, "add_filename2", "b.jpg", "second");
        EXPECT_EQ(press(editor), "");
    });
    behind(Tool::Save, [&](QWidget& editor) { EXPECT_EQ(press(editor), ""); });
    EXPECT_EQ(stored("add_filename, add_filename2, add_fullfilename2"), "a.jpg b.jpg " + place);
    EXPECT_EQ(content("add_fullfilename") + content("add_fullfilename2"), "zerothsecond");
    behind(Tool::Save, [&](QWidget& editor) {
        test::click(editor, "BtnFileDelete");
        test::click(editor, "BtnFileDelete2");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(stored("add_filename, add_fullfilename, add_filename2, add_fullfilename2"), "");
}

TEST_F(Events, TellOfAFileThatIsGone)
{
    tenant().exec("update erp_story_board set add_filename = 'a.jpg', add_fullfilename = 'gone.jpg'");
    command(Tool::Refresh);
    saveAs(*screen, "BtnAddFileSaveAs", "a.jpg");
    EXPECT_EQ(messages.last(), "첨부파일이 존재하지 않습니다.");
}

TEST_F(Events, AreChangedUnlessSomebodyElseWasFaster)
{
    enter();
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
    EXPECT_EQ(stored("delete_yn"), "Y");
}

TEST_F(Events, ACustomersCommentIsDeletedAfterAWarningAndTheEventStays)
{
    const QString before = column(posts, "NEW_TITLE");
    tenant().exec(R"(call proc_story_board('1', 'C', 'title', '광고', :post, :post, 0, 0, '2', '3', null,
                                           'F11062000001', null, null, null, 'N', '손님', null, null, null))",
                  {{"post", test::gridOf(*screen, posts).currentRow()->text("idx")}});
    command(Tool::Refresh);
    goTo("손님", comments);
    test::gridOf(*screen, comments).setFocus();
    messages.answers = {2};
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "고객이 작성한 글입니다.\n삭제하시겠습니까?"); // not the event
    EXPECT_EQ(press(*screen, "BtnListDelete"), "고객이 작성한 글입니다.\n삭제하시겠습니까?");
    EXPECT_EQ(ask("select delete_yn from erp_story_board where board_idx = 'C'"), "Y");
    EXPECT_FALSE(column(comments, "NEW_TITLE").contains("광고"));
    EXPECT_EQ(column(posts, "NEW_TITLE"), before);
}
