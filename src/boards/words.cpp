#include "boards/words.h"

#include "boards/post_editor.h"
#include "common/dm.h"
#include "common/files.h"
#include "common/login.h"
#include "platform/ui/button.h"
#include "subjects/filters.h"
#include "subjects/info_popups.h"

#include <QBoxLayout>
#include <QLabel>
#include <QLineEdit>

namespace boards {

QString ownParty()
{
    return IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx();
}

void runQuietly(const char* statement, const db::Params& values)
{
    try {
        db::Transaction transaction(tenant());
        tenant().exec(statement, values);
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("%s: %s", statement, error.what());
    }
}

const Board customerNotices{"erp_notice_board",      "board_idx", "NOTICEBOARD", "TfmNoticeUserReply",
                            "고객 공지 덧글 게시판", R"(
    call proc_notice_board('1', :key, :title, :note, :post, :answered, :depth, :seq, '2', '1', :user, :franchise,
                           null, null, null, 'N', null, null))"};
const Board customerVoice{"erp_cust_voice",          "voice_idx", "CUSTVOICE", "TfmCustVoice1Reply",
                          "고객의 소리 덧글 게시판", R"(
    call proc_cust_voice('1', :key, :title, :note, :post, :answered, :depth, :seq, '2', '1', :user, :franchise,
                         null, null, null, 'N', null, null))"};
const Board events{"erp_story_board",    "board_idx",          "STORYBOARD",
                   "TfmStoryBoardReply", "이벤트 덧글 게시판", R"(
    call proc_story_board('1', :key, :title, :note, :post, :answered, :depth, :seq, '2', '1', :user, :franchise,
                          null, null, null, 'N', null, null, null, null))"};
const Board opinions{"erp_opinion_board",    "opinion_idx",          "OPINIONBOARD",
                     "TfmOpinionBoardReply", "의견게진 덧글 게시판", R"(
    call proc_opinion_board('1', :key, :title, :note, :post, :answered, :depth, :seq, null, '2', '1', :user,
                            :franchise, null, null, null, 'N', null, null))"};
const Board inquiries{"erp_as_board", "as_idx", "ASBOARD", "TfmASBoardReply", "AS 접수 덧글 게시판", R"(
    call proc_as_board('1', :key, :title, :note, :post, :answered, :depth, :seq, null, null, null, '2', '1', :user,
                       :franchise, null, null, null, 'N', null, null))"};

QString keyOfEntry(const db::Rows& answer)
{
    if (answer.first().text("rtn_code_out") != "1")
        throw Refusal("작업에 실패하였습니다.\r" + answer.first().text("rtn_value_out"));
    return answer.text(0, 0);
}

// Changes or shows a comment; without one it answers the current comment, or else the post.
static void OpenCommentEditor(const Board& board, ReportScreen& screen, const std::optional<db::Row>& comment)
{
    const auto post = screen.grid(0).currentRow(), above = screen.grid(1).currentRow();
    if (!post) return;
    const bool isOurs = !comment || comment->text("writer_type") == "1";
    PostEditor editor(
        board.editorName,
        board.editorTitle + (!comment ? " - 등록"
                             : isOurs ? " - 수정"
                                      : " - 보기"),
        {Field("title", "EditTitle", "제목"),
         Field("note", "EditNote", "내용", Field::Memo).untrimmed().lines(12)},
        {required("title", "제목을 확인해주십시오."), required("note", "내용을 확인해주십시오.")}, &screen);
    QString key = comment ? comment->text("idx") : QString();
    if (comment)
        editor.read("select title, note, update_date from :table where :column = :key and delete_yn = 'N'",
                    {{"table", db::Name(board.table)}, {"column", db::Name(board.key)}, {"key", key}});
    if (!isOurs) editor.lockInputs();
    editor.write = [&] {
        if (comment)
            return editor.changeRow(
                R"(
                update :table set title = :title, note = :note, writer_cd = :user, update_date = sysdate()
                where :column = :key and franchise_idx = :franchise and delete_yn = 'N'
                  and update_date is not distinct from :update_date::timestamp)",
                {{"table", db::Name(board.table)}, {"column", db::Name(board.key)}, {"key", key}});
        key = keyOfEntry(editor.run(board.addComment, {{"key", drawKey(board.sequence)},
                                                       {"post", post->text("idx")},
                                                       {"answered", above.value_or(*post).text("idx")},
                                                       {"depth", above ? above->integer("reply_depth") : 0},
                                                       {"seq", above ? above->integer("seq") : 0}}));
    };
    if (!editor.exec()) return;
    screen.refresh(1);
    screen.grid(1).goTo({{"IDX", key}});
}

static List commentsOf(const Board& board)
{
    return {
        .name = "DBAdvGrid2",
        .filled = List::ByRow,
        .columns = {{"RNUM", "번호", grid::Count},
                    {"NEW_TITLE", "내용", grid::Text.wide(300)},
                    {"REG_DATE", "등록일", grid::Moment},
                    {"WRITER_NM", "작성자", grid::Centre}},
        .statement = R"(
            select row_number() over (order by seq, idx) as rnum, *,
                   case writer_type when '1' then '' else E'고객이 작성한 글입니다.\r' end as warning
            from board_entry
            where board = :board and base_idx = :idx and write_type = '2' and franchise_idx = :franchise
            order by rnum)",
        .key = {"IDX"},
        .fixedOrder = true,
        .band = 1,
        .pane = pane::text("CommentNote", "덧글 내용 상세보기", "note"),
        .paneShare = noteShare,
        .onRow = [&board](ReportScreen& screen, const db::Row& row,
                          const QByteArray&) { OpenCommentEditor(board, screen, row); },
        .actions = {{.name = "BtnListAdd",
                     .caption = "덧글 달기",
                     .run = [&board](ReportScreen& screen) { OpenCommentEditor(board, screen, {}); },
                     .enabled = hasRow()}},
    };
}

Report boardReport(const Board& board, const char* name, const QString& title,
                   const QList<MakeFilter>& filters, List posts)
{
    posts.key = {"IDX"};
    posts.sheet = "%today%";
    posts.excelToReport = true;
    return {.name = name,
            .title = title,
            .filters = filters,
            .lists = {posts, commentsOf(board)},
            .given = {{"board", board.table}},
            .search = "검색",
            .searchButton = "BtnSearch",
            .fillsAtOnce = true};
}

List plainPosts()
{
    return {.name = "DBAdvGrid1",
            .columns = {{"RNUM", "번호", grid::Count},
                        {"NEW_TITLE", "제목", grid::Text.wide(200)},
                        {"REG_DATE", "등록일", grid::Moment},
                        {"WRITER_NM", "작성자", grid::Centre},
                        {"NOTE", "설명", grid::Text.wide(200)}},
            .statement = R"(
                select row_number() over (order by base_idx desc, seq) as rnum, *
                from board_entry
                where board = :board and write_type = '1' and franchise_idx = :franchise
                  and has_plain_text(title, :title)
                  and in_period(reg_date, :from, :to)
                order by rnum)",
            .pane = postPane("내용 상세보기"),
            .paneShare = noteShare};
}

MakePane postPane(const QString& title, bool hasPictures)
{
    return pane::above(pane::text("PostNote", title, "note"), [=](grid::Grid& posts) {
        auto* box = new QWidget;
        auto* name = new QLineEdit;
        name->setObjectName("EditAddFileName");
        name->setReadOnly(true);
        pane::follow(posts, name,
                     [name](const auto& post) { name->setText(post ? post->text("add_filename") : ""); });
        const auto attachment = [&posts]() -> Attachment {
            const auto post = posts.currentRow();
            if (!post) return {};
            return {post->text("add_filename"), post->text("add_fullfilename")};
        };
        auto* row = new QHBoxLayout(box);
        row->setContentsMargins(4, 0, 4, 0);
        row->addWidget(new QLabel("첨부파일"));
        row->addWidget(name, 1);
        row->addWidget(ui::makeButton("BtnAddFileSaveAs", "저장", [=] {
            hasPictures ? SaveAttachmentAs(box, attachment(), pictureFiles)
                        : SaveAttachmentAs(box, attachment());
        }));
        if (hasPictures)
            row->addWidget(ui::makeButton("BtnAddFileView", "보기", [=] {
                ShowImageView(programFiles().address(attachment().stored));
            }));
        return box;
    });
}

MakeFilter titleFilter()
{
    return filter::text("title", "OptionTitle", "제목", {.width = 160});
}

MakeFilter searchedDays()
{
    return filter::period({.label = "검색일자",
                           .toObject = "OptionEndDate",
                           .firstDay = -7,
                           .useObject = "OptionDate",
                           .isUsed = false});
}

} // namespace boards
