#include "boards/screens.h"
#include "boards/U_StoryBoardReg.h"
#include "boards/words.h"

using namespace boards;

// The maker's service then tells the customers' phones, once there is something to see. The post stays saved,
// whatever happens here.
static void ResetSmartphoneNotice(const QString& post)
{
    runQuietly(R"(
        update directory.esv_cust_smart_phone_info
        set sms_send_yn = 'N',
            sms_message = (select min(option_nm1) from local_option_list where option_type = 'SMART_MESSAGE' and option_cd = '1')
        where sms_fran_or_store = '2' and sms_franchise_idx = :franchise
          and exists (select from erp_story_board where board_idx = :post and use_yn = 'Y'))",
               {{"post", post}});
}

static QString editPost(ReportScreen& screen, const std::optional<db::Row>& post)
{
    const QString saved = OpenPostEditor(&screen, post ? post->text("idx") : QString());
    if (!saved.isEmpty()) ResetSmartphoneNotice(saved);
    return saved;
}

static const char* const markDeleted =
    "update erp_story_board set delete_yn = 'Y' where board_idx = :idx and delete_yn = 'N'";

void ShowStoryBoardForm()
{
    List posts = plainPosts();
    posts.columns.insert(1, {"USE_YN_TEXT", "상태", grid::Centre.wide(50)});
    posts.statement = R"(
        select row_number() over (order by base_idx desc, seq) as rnum, e.*,
               case event_close_yn when 'N' then '진행' else '마감' end as use_yn_text
        from board_entry e join erp_point_board_head on story_board_idx = idx
        where board = :board and write_type = '1' and franchise_idx = :franchise and has_plain_text(title, :title)
          and in_period(reg_date, :from, :to)
          and (event_close_yn = :closed or :closed is null)
        order by rnum)";
    posts.excel = "이벤트게시판_(%today%)";
    posts.pane = postPane("내용 상세보기", true);
    posts.edit = editPost;
    posts.remove = Removal{.statement = markDeleted, .failed = "삭제 작업에 실패하였습니다."};

    const MakeFilter state = filter::choice("closed", "OptionUseYn", "상태여부",
                                            {{"", "전체"}, {"N", "진행"}, {"Y", "마감"}}, "N");
    Report report =
        boardReport(events, "TfmStoryBoard", "이벤트 게시판", {titleFilter(), searchedDays(), state}, posts);
    report.tools |= Tool::New | Tool::Save | Tool::Delete;
    report.lists[1].remove = Removal{.statement = markDeleted, .question = "%warning%삭제하시겠습니까?"};
    report.lists[1].actions += removeRows("BtnListDelete", 1);
    report.lists[1].actions.last().enabled = hasRow(1);
    showReport(std::move(report));
}
