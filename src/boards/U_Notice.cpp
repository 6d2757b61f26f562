#include "boards/screens.h"
#include "boards/U_NoticeDetail.h"
#include "boards/words.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/rights.h"
#include "common/switches.h"
#include "platform/ui/message.h"
#include "screen/reports/report_windows.h"
#include "screen/stored.h"
#include "subjects/filters.h"
#include "subjects/store_group_picker.h"

using namespace boards;

static const QString deletionFailed = "삭제 작업에 실패하였습니다.";

static bool showsNotices(ReportScreen& screen)
{
    return screen.valueOf("kind") == "1";
}

static void reloadAt(ReportScreen& screen, const QString& notice)
{
    screen.refresh();
    screen.showSaved({{"NOTICE_IDX", notice}});
}

static void readNotice(ReportScreen& screen)
{
    const auto notice = screen.grid().currentRow();
    if (!notice) return;
    OpenNoticeView(&screen, notice->text("reg_type"), notice->text("notice_list_idx"));
    screen.refresh();
}

// What others wrote is only read.
static QString openNotice(ReportScreen& screen, const std::optional<db::Row>& notice)
{
    if (!notice && IsStoreLogin() && showsNotices(screen)) return {};
    if (!notice || notice->text("franchise_or_store_idx") == ownParty())
        return OpenNoticeEditor(
            &screen, {.kind = screen.valueOf("kind"), .key = notice ? notice->text("notice_idx") : ""});
    readNotice(screen);
    return {};
}

static void reply(ReportScreen& screen)
{
    const auto notice = screen.grid().currentRow();
    if (!notice) return;
    const QString saved = OpenNoticeEditor(&screen, {.kind = notice->text("reg_type"),
                                                     .thread = notice->text("base_notice_idx"),
                                                     .answered = notice->text("notice_idx")});
    if (!saved.isEmpty()) reloadAt(screen, saved);
}

static void sendToStores(ReportScreen& screen)
{
    const auto notice = screen.rowWanted();
    if (!notice) return;
    if (notice->text("write_type") != "1" || notice->text("franchise_or_store") != "1")
        return ShowMsg("본사의 공지사항만 적용할 수 있습니다. 덧글은 적용되지 않습니다.");
    if (!deliverToStores(Delivery::Notice, notice->text("notice_idx"))) return;
    ClearNoticeTemp();
    screen.refresh();
}

static QStringList entriesOf(const QString& thread)
{
    QStringList keys;
    for (const db::Row& row :
         readRows("select notice_idx from erp_notice where base_notice_idx = :thread order by 1",
                  {{"thread", thread}}))
        keys += row.text("notice_idx");
    return keys;
}

// Head office deletes whatever it or its stores wrote, a first entry with its replies. A store deletes only
// its own first entries, and the replies stay.
static void DeleteSelectedNotice(ReportScreen& screen)
{
    if (!IsStoreLogin() && screen.activeList() == 1) return void(screen.remove(1));
    const auto notice = screen.rowWanted();
    if (!notice || !IsServerConnected()) return;
    const QString key = notice->text("notice_idx"), writer = notice->text("franchise_or_store_idx");
    if (writer != ownParty() && (IsStoreLogin() || GetStoreFranchiseIdx(writer) != GetFranchiseIdx()))
        return ShowMsg("타업체 등록글은 삭제할 수 없습니다.");
    const bool isFirst = notice->text("write_type") == "1", withReplies = isFirst && !IsStoreLogin();
    if (IsStoreLogin() && !isFirst) return;
    QStringList keys{key};
    QString rest;
    try {
        if (withReplies) keys = entriesOf(key);
        if (ExecScalarInt("select count(*) from erp_notice_board where board_idx = :key and delete_yn = 'N'",
                          {{"key", key}}) > 0)
            rest = "고객용 목록의 같은 글은 삭제되지 않습니다.\r";
    } catch (const db::Error& error) {
        return ShowFailure(deletionFailed, error);
    }
    if (keys.size() > 1) rest += "덧글도 모두 자동 삭제됩니다.\r";
    if (!agrees(rest + "삭제하시겠습니까?")) return;
    const bool isGone = inTransaction(deletionFailed, [&] {
        lockOwner("notice " + notice->text("base_notice_idx"));
        if (withReplies && entriesOf(key) != keys)
            throw Refusal(deletionFailed + "\r이미 변경되었거나 삭제된 자료입니다.");
        tenant().exec("call delete_notices(:keys)", {{"keys", keys}});
    });
    screen.refresh();
    if (isGone) screen.grid().goOn();
}

static bool isFirstEntry(ReportScreen& screen, const db::Row&)
{
    return screen.grid().currentRow()->text("write_type") == "1";
}

static Report noticePage()
{
    const bool keepsOwn = KeepsNoticesByBrand() && !IsStoreLogin() && IsBrandManagedUser();
    const QString brandName =
        KeepsNoticesByBrand() && IsStoreLogin()
            ? LookupFieldValue(
                  R"(select brand_nm from directory.ecm_store_info join directory.ecm_brand using (brand_idx)
                              where store_idx = :store)",
                  {{"store", GetStoreIdx()}})
            : QString();
    const auto isUrgent = [](const db::Row& row) {
        return grid::Style{.text = row.text("reg_kind") == "2" ? Qt::red : QColor()};
    };
    return {
        .name = "PageStore",
        .title = "매장용",
        .filters = {filter::choice("kind", "OptionType", "구분", {{"1", "공지사항"}, {"2", "요청사항"}}),
                    filter::choice("seen", "OptionViewType", "확인여부",
                                   {{"no", "미확인"}, {"yes", "확인"}, {"all", "전체"}}, "all"),
                    filter::text("title_words", "OptionTitleText", "제목"),
                    filter::text("note_words", "OptionNoteText", "내용")},
        .lists =
            {
                {.name = "bsSkinDBGrid1",
                 .title = "목록",
                 .columns = {grid::Column("WRITE_TYPE", "구분", grid::Centre.wide(44))
                                 .named({{"1", "작성"}, {"2", " →"}}, "미지정"),
                             grid::Column("REG_KIND", "등록형태", grid::Centre.wide(64))
                                 .named({{"1", "일반"}, {"2", "긴급"}}, "미지정")
                                 .styled(isUrgent),
                             {"FRANCHISE_OR_STORE_IDX_TEXT", "등록업체", grid::Text.wide(100)},
                             {"TITLE", "제목", grid::Text.wide(180)},
                             {"NOTE", "내용", grid::Text.wide(200)},
                             {"READ_COUNT_TEXT", "확인", grid::Centre.wide(44)},
                             {"REGDATE", "등록일", grid::Moment},
                             {"US_NAME", "등록자", grid::Centre.wide(66)}},
                 // A request belongs to the store that wrote in its thread or has the thread in its list:
                 // either row may have been deleted.
                 .statement = R"(
                 select n.*, u.us_name, l.notice_list_idx, case when l.read_count <> 0 then '확인' end as read_count_text,
                        case left(n.franchise_or_store_idx, 1)
                            when 'F' then coalesce(i.erp_caption, :brand_name, party_name(n.franchise_or_store_idx, 'F'))
                            else party_name(n.franchise_or_store_idx, 'S')
                        end as franchise_or_store_idx_text
                 from erp_notice_list l
                 join erp_notice n using (notice_idx)
                 left join directory.erp_user u on u.us_idx = n.write_user
                 left join directory.erp_user_info i on i.us_idx = n.write_user and i.erp_caption_use = 'Y' and :keeps_own
                 where n.reg_type = :kind and l.franchise_or_store = :side
                   and l.to_franchise_or_store_idx = :party
                   and (n.write_user = :user or not :keeps_own)
                   and (:side = '2' or n.franchise_or_store_idx not in (select hidden_stores(:user)))
                   and (:side = '2' or n.write_type = '1' -- an answer is hidden like its question
                        or not exists (select from erp_notice_list s
                                       where s.notice_idx = n.notice_idx
                                         and s.to_franchise_or_store_idx in (select hidden_stores(:user))))
                   and (:side = '2' or n.reg_type = '1'
                        or not exists (select from erp_notice t left join erp_notice_list s using (notice_idx)
                                       where t.base_notice_idx = n.base_notice_idx
                                         and (t.franchise_or_store_idx in (select hidden_stores(:user))
                                              or s.to_franchise_or_store_idx in (select hidden_stores(:user)))))
                   and has_plain_text(n.title, :title_words) and has_plain_text(n.note, :note_words)
                   and case :seen::text when 'no' then l.read_count = 0 when 'yes' then l.read_count > 0 else true end
                 order by n.base_notice_idx desc, n.seq)",
                 .key = {"NOTICE_IDX"},
                 .edit = openNotice},
                {.name = "bsSkinDBGrid2",
                 .title = "확인업체",
                 .filled = List::ByRow,
                 .columns = {{"TO_FRAN_OR_STORE_TXT", "업체명칭", grid::Text.wide(130)},
                             {"READ_COUNT_TXT", "확인", grid::Centre.wide(44)}},
                 .statement = R"(
                 select notice_list_idx, case when read_count <> 0 then '확인' end as read_count_txt,
                        case franchise_or_store when '1' then coalesce(:brand_name, party_name(receiver, 'F'))
                                                else party_name(receiver, 'S') end as to_fran_or_store_txt
                 from erp_notice_list,
                      lateral (select from_franchise_or_store_idx, to_franchise_or_store_idx) p (sender, receiver)
                 where notice_idx = :notice_idx and receiver not in (select hidden_stores(:user))
                   and case when :side::text = '1' and :franchise_or_store_idx::text = :party then receiver <> :franchise
                            when :side = '1' then sender = :franchise
                            when :franchise_or_store_idx = :party then receiver = :franchise and sender = :party
                            else receiver = :franchise and sender = :franchise
                       end
                 order by to_fran_or_store_txt)",
                 .key = {"NOTICE_LIST_IDX"},
                 .remove =
                     Removal{.statement =
                                 "delete from erp_notice_list where notice_list_idx = :notice_list_idx",
                             .question = "선택하신 \r\r%to_fran_or_store_txt%\r\r 매장을 삭제하시겠습니까?",
                             .failed = deletionFailed,
                             .check = isFirstEntry},
                 .actions = IsStoreLogin()
                                ? QList<Action>()
                                : QList{removeRows("bsSkinButton1", 1, "선택 매장 공지사항 삭제")}},
            },
        .actions = {{.name = "BtnRead", .caption = "읽기", .run = readNotice, .enabled = hasRow()},
                    {.name = "BtnReply", .caption = "덧글 등록", .run = reply, .enabled = hasRow()},
                    {.name = "BtnSendMsg",
                     .caption = "적용",
                     .run = sendToStores,
                     .shown = [](ReportScreen& screen) { return !IsStoreLogin() && showsNotices(screen); }}},
        .tools = Tool::New | Tool::Refresh | Tool::Save | Tool::Delete,
        .commands = {{Tool::Delete, DeleteSelectedNotice}},
        .given = {{"party", ownParty()},
                  {"side", IsStoreLogin() ? "2" : "1"},
                  {"keeps_own", keepsOwn},
                  {"brand_name", brandName}},
        .fillsAtOnce = true,
        .searchedBy = {"kind", "seen"},
    };
}

static Report customerPage()
{
    List posts = plainPosts();
    posts.edit = [](ReportScreen& screen, const std::optional<db::Row>& post) {
        return OpenNoticeEditor(&screen, {.forCustomers = true, .key = post ? post->text("idx") : ""});
    };
    posts.remove = Removal{
        .statement = "update erp_notice_board set delete_yn = 'Y' where board_idx = :idx and delete_yn = 'N'",
        .failed = deletionFailed,
        .check = [](ReportScreen& screen, const db::Row&) {
            return screen.activeList() != 1 || refuse("덧글은 삭제할 수 없습니다.");
        }};
    Report page = boardReport(customerNotices, "PageUser", "고객용", {searchedDays(), titleFilter()}, posts);
    page.tools = Tool::New | Tool::Refresh | Tool::Save | Tool::Delete;
    page.search = "조회";
    page.fillsAtOnce = false;
    return page;
}

namespace {

class TfmNotice : public ReportTabs {
  public:
    TfmNotice()
        : ReportTabs({.name = "TfmNotice",
                      .title = "공지사항",
                      .tabs = IsStoreLogin() ? QList{noticePage()} : QList{noticePage(), customerPage()},
                      .searchesOnTab = true})
    {
        connect(&tab(0).filters(), &FilterBar::changed, this, &TfmNotice::ApplyNoticeToolbar);
        ApplyNoticeToolbar();
    }

  private:
    // Stores write requests, but no notices.
    void ApplyNoticeToolbar()
    {
        setTools(current().tools().setFlag(Tool::New, !IsStoreLogin() || !showsNotices(tab(0))));
    }
};

} // namespace

void ShowNoticeForm()
{
    try {
        if (IsMenuUsableForUser("MENU_fmNotice")) openScreen("TfmNotice", [] { return new TfmNotice; });
    } catch (const db::Error& error) {
        qWarning("notices not opened: %s", error.what());
    }
}
