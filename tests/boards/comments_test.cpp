#include "boards.h"

#include "common/rooms.h"
#include "support/narrowing.h"

namespace {

// What customers write to a store, and the answers of head office.
class CustomerPosts : public Boards {
  protected:
    static QByteArray written(const QByteArray& key, const QByteArray& answered, int depth)
    {
        return "call proc_cust_voice('1', '" + key + "', '" + key + "', '" + key + "', 'P', '" + answered +
               "', " + QByteArray::number(depth) + ", 0, '" + (answered.isEmpty() ? "1" : "2") +
               "', '2', 'b1u1', 'F11062000001', '', '', '', 'N', null, null)";
    }
    // Customers have answered the post "P" twice, and we the first of them.
    void answer()
    {
        for (const QByteArray& call :
             {written("P", "", 0), written("later", "P", 0), written("first", "P", 0)})
            tenant().exec(call);
        open(ShowCustVoice1Form);
        goTo("P", posts);
        behind("BtnListAdd", [&](QWidget& editor) {
            write(editor, "답", "ours");
            EXPECT_EQ(press(editor), "");
        });
    }
};

} // namespace

TEST_F(CustomerPosts, ACommentStandsDirectlyBelowTheOneItAnswersAlsoWhenTwoComeAtOnce)
{
    answer();
    behind("BtnListAdd", [&](QWidget& editor) {
        write(editor, "답", "deeper");
        const test::Rival rival(login.database, written("rival", "first", 1));
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(comments, "NEW_TITLE"), "first|    → rival|    → ours|        → deeper|later");
}

TEST_F(CustomerPosts, ACommentNeedsATitleAndWords)
{
    open(ShowCustVoice1Form);
    behind("BtnListAdd", [&](QWidget& editor) {
        write(editor, " ", "ours");
        EXPECT_EQ(press(editor), "제목을 확인해주십시오.");
        write(editor, "답", "");
        EXPECT_EQ(press(editor), "내용을 확인해주십시오.");
    });
}

TEST_F(CustomerPosts, OnlyOurOwnCommentsAreChangedUnlessSomebodyWasFaster)
{
    answer();
    behindRow(comments, 0, [](QWidget& view) {
        EXPECT_FALSE(test::find(view, "BtnOK")->isEnabled());
        EXPECT_EQ(view.windowTitle(), "고객의 소리 덧글 게시판 - 보기");
    });
    behindRow(comments, 1, [&](QWidget& editor) {
        EXPECT_EQ(editor.windowTitle(), "고객의 소리 덧글 게시판 - 수정");
        write(editor, "답", "changed");
        EXPECT_EQ(press(editor), "");
    });
    EXPECT_EQ(column(comments, "NEW_TITLE"), "first|    → changed|later");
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
}

TEST_F(CustomerPosts, AreSearchedByTitleAndInTheLastWeek)
{
    answer();
    test::type(*screen, "OptionTitle", "no such title\n");
    EXPECT_EQ(column(comments, "NEW_TITLE"), "");
    test::type(*screen, "OptionTitle", "");
    tenant().exec("update erp_cust_voice set reg_date = current_date - 8 where voice_idx = 'P'");
    tenant().exec(written("오늘", "", 0));
    test::click(*screen, "OptionDate");
    test::click(*screen, "BtnSearch");
    EXPECT_EQ(column(posts, "NEW_TITLE"), "오늘|친절한 응대 감사합니다");
}

TEST_F(CustomerPosts, ThePageOfTheCustomersIsToldWhatCannotBeWritten)
{
    answer();
    const auto told = [](const QByteArray& call) {
        const db::Row reply = tenant().query(call).first();
        return reply.text("rtn_code_out") + ' ' + reply.text("rtn_value_out");
    };
    EXPECT_EQ(told(written("P", "", 0)).section(' ', 0, 0), "-1") << "there already";
    EXPECT_EQ(told(written("x", "gone", 0)).section(' ', 0, 0), "-2");
    EXPECT_EQ(told(written("x", "P", 0).replace("voice('1'", "voice('9'")).section(' ', 1), "작업구분 오류.");
    tenant().exec("update erp_cust_voice set delete_yn = 'Y' where voice_idx = 'P'");
    EXPECT_EQ(told(written("x", "first", 1)).section(' ', 0, 0), "-2");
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
