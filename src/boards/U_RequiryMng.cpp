// Work requests between the franchise and the maker. Their rows lie in the directory.
#include "boards/post_editor.h"
#include "boards/screens.h"
#include "common/choices.h"
#include "common/keys.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

#include <QPushButton>

using namespace boards;

// Those of the states whose letters are given.
static Choices states(const char* letters, const QString& first = {})
{
    return choicesOf(R"(select option_cd, option_nm from local_option_list
                        where option_type = 'STATE_TYPE' and option_cd = any(string_to_array(:letters, null))
                        order by option_seq)",
                     {{"letters", letters}}, first);
}

static bool isOurs(const db::Row& row)
{
    return row.text("fsv_code_idx") == GetFranchiseIdx() && row.text("fsv_gubun") == "F";
}

static void searchFor(ReportScreen& screen, const QString& request)
{
    screen.search();
    screen.showSaved({{"CLAIM_IDX", request}});
}

static QString OpenRequestEditor(ReportScreen& screen, const std::optional<db::Row>& request)
{
    if (request && !isOurs(*request)) {
        ShowMsg("타업체에서 등록한 자료는 수정할 수 없습니다.");
        return {};
    }
    const QString saved =
        editRow({.name = "TfmRequiryMngRegister",
                 .title = "작업 요청",
                 .stored = Stored{.table = {"directory", "esv_claim_manager"},
                                  .code = "claim_idx",
                                  .owner = {"fsv_code_idx", "franchise"},
                                  .codes = {.by = CodeRule::Sequence, .sequence = "CLAIMMANAGERIDX"},
                                  .stamps = {stamp::user("user_idx"), stamp::time("update_date"),
                                             stamp::time("register_date").whenNew(),
                                             stamp::value("fsv_gubun", "F").whenNew(),
                                             stamp::value("fsv_to_gubun", "V").whenNew(),
                                             stamp::value("fsv_to_code_idx", "타른홀트코드").whenNew()}},
                 .fields = {Field("title_text", "EditTitleText", "제목"),
                            Field("claim_state", "EditClaimState", "작업상태", states("RID")).initially("R"),
                            Field("job_state", "EditJobState", "최종상태", states("IDCW")).initially("I")},
                 .checks = {required("title_text", "제목을 확인해주십시오."),
                            required("claim_state", "작업상태를 확인해주십시오."),
                            required("job_state", "최종상태를 확인해주십시오.")},
                 .texts = {.failed = "수정작업에 실패하였습니다."},
                 .buttons = {.close = "닫기"}},
                request ? request->text("claim_idx") : QString());
    if (!saved.isEmpty()) searchFor(screen, saved);
    return {};
}

static QString drawDirectoryKey(const char* sequence)
{
    const QString key = GetNameServerLinkSeq("I", sequence);
    if (key.isEmpty()) throw Refusal("인덱스 생성에 실패하였습니다.");
    return key;
}

static void writeComment(PostEditor& editor, const QString& request, const QString& comment,
                         const QString& storedFile)
{
    const Attachment file = editor.attach("add_filename", storedFile, [] {
        return "CLAIMLISTADDFILE/CLAIMLISTADDFILE-" + drawDirectoryKey("CLAIMADDFILEIDX");
    });
    const db::Params values{
        {"request", request}, {"comment", comment}, {"file", file.name.toUpper()}, {"stored", file.stored}};
    if (!editor.form().isNew())
        return editor.changeRow(R"(
            update directory.esv_claim_list
            set update_date = sysdate(), claimlist_state = :claimlist_state, user_idx = :user, title_text = :title_text,
                note_text = :note_text, add_filename = :file, add_fullfilename = :stored
            where claimlist_idx = :comment and fsv_code_idx = :franchise and fsv_gubun = 'F'
              and update_date is not distinct from :update_date::timestamp)",
                                values);
    editor.run(R"(
        insert into directory.esv_claim_list
            (claimlist_idx, claim_idx, fsv_code_idx, fsv_gubun, user_idx, register_date, claimlist_state, update_date,
             title_text, note_text, add_filename, add_fullfilename)
        values (:comment, :request, :franchise, 'F', :user, sysdate(), :claimlist_state, sysdate(), :title_text,
                :note_text, :file, :stored))",
               values);
    editor.changeRow(R"(
        update directory.esv_claim_manager set sub_title_count = coalesce(sub_title_count, 0) + 1, update_date = sysdate()
        where claim_idx = :request)",
                     values);
}

enum class Mode { New, Edit, Read };

static void OpenRequestCommentEditor(ReportScreen& screen, Mode mode)
{
    const auto request = screen.grid(0).currentRow();
    auto comment = mode == Mode::New ? std::nullopt : screen.grid(1).currentRow();
    if (!request || (mode != Mode::New && !comment)) return;
    if (mode == Mode::Edit && !isOurs(*comment)) return ShowMsg("읽기만 가능합니다.");
    const auto storedFile = [&] { return comment ? comment->text("add_fullfilename") : QString(); };
    PostEditor editor("TfmRequiryListRegister", "댓글 작성",
                      {Field("title_text", "EditTitleText", "제목"),
                       Field("claimlist_state", "EditClaimListState", "상태", states("RIDCW")).initially("R"),
                       Field("note_text", "EditNoteText", "내용", Field::Memo).lines(12),
                       Field("add_filename", "EditFileName", "첨부파일", Field::File)
                           .button("BtnFileLoad", "찾기")
                           .button("BtnFileClear", {})
                           .button("BtnFileSave", "저장",
                                   [&](Form& form) {
                                       SaveAttachmentAs(&form, {form.value("add_filename"), storedFile()});
                                   })},
                      {required("claimlist_state", "상태를 확인해주십시오."),
                       required("title_text", "제목을 확인해주십시오"),
                       required("note_text", "내용을 확인해주십시오.")},
                      &screen);
    QString key = comment ? comment->text("claimlist_idx") : QString();
    if (comment)
        comment =
            editor.read("select * from directory.esv_claim_list where claimlist_idx = :key", {{"key", key}});
    if (mode == Mode::Read) editor.lockInputs();
    QPushButton* save = editor.form().button("add_filename");
    mode == Mode::Read ? save->setEnabled(true) : save->hide();
    editor.setButtons({.close = "닫기"});
    editor.failed = mode == Mode::New ? "등록작업에 실패하였습니다." : "수정작업에 실패하였습니다.";
    editor.write = [&] {
        if (mode == Mode::New) key = drawDirectoryKey("CLAIMLISTIDX");
        writeComment(editor, request->text("claim_idx"), key, storedFile());
    };
    if (!editor.exec()) return;
    mode == Mode::New ? searchFor(screen, request->text("claim_idx")) : screen.refresh(1);
    screen.showSaved({{"CLAIMLIST_IDX", key}}, 1);
}

static Action commentButton(const char* name, const QString& caption, Mode mode)
{
    return {.name = name,
            .caption = caption,
            .run = [mode](ReportScreen& screen) { OpenRequestCommentEditor(screen, mode); },
            .enabled = hasRow(mode == Mode::New ? 0 : 1)};
}

static MakeFilter stateFilter(const QByteArray& name, const char* object, const char* letters)
{
    return filter::choice(name, {.object = object,
                                 .label = "작업 상태",
                                 .choices = [letters](const FilterBar&) { return states(letters, "전체"); },
                                 .width = 80});
}

// Its choices are the parties of the requests that were found.
static MakeFilter partyFilter(const QByteArray& name, const char* object, const QString& label,
                              const std::shared_ptr<const Choices>& parties)
{
    return filter::choice(name, {.object = object,
                                 .label = label,
                                 .choices =
                                     [parties](const FilterBar&) {
                                         return Choices{{"", "선택하세요"}} + *parties;
                                     },
                                 .width = 150});
}

static Choices partiesIn(const db::Rows& requests, const char* key, const char* name)
{
    Choices parties;
    for (const db::Row& request : requests)
        if (const Choice party{request.text(key), request.text(name)}; !parties.contains(party))
            parties += party;
    std::ranges::sort(parties, {}, &Choice::text);
    return parties;
}

void ShowRequiryMngForm()
{
    const auto senders = std::make_shared<Choices>(), receivers = std::make_shared<Choices>();
    const auto report = std::make_shared<const Report>(Report{
        .name = "TfmRequiryMng",
        .title = "작업 요청 관리",
        .filters = {stateFilter("state", "OptionClaimState", "RID"),
                    filter::period({.label = "등록날짜", .fromObject = "RegStartDate", .toObject = "RegEndDate",
                                    .firstDay = -7, .useObject = "OptionRegisterDate"}),
                    filter::text("title", "OptionTitle", "제목", {.width = 160})},
        .lists = {
            {.name = "bsSkinDBGrid1",
             .title = "목록",
             .columns = {{"REGISTER_DATE", "등록날짜", grid::Moment}, {"FROM_NAME", "등록업체"},
                         {"CLAIM_TYPE_TEXT", "등록업체구분", grid::Centre}, {"USER_NAME", "작성자", grid::Centre},
                         {"TO_NAME", "대상 업체명"}, {"TITLE_TEXT", "제목", grid::Text.wide(240)},
                         {"CLAIM_STATE_TEXT", "작업상태", grid::Centre.wide(70)}, {"JOB_STATE_TEXT", "최종상태", grid::Centre.wide(70)},
                         {"SUB_TITLE_COUNT", "댓글 갯수", grid::Money}, {"UPDATE_DATE", "수정날짜", grid::Moment}},
             .statement = R"(
                 select * from work_request
                 where ((fsv_code_idx, fsv_gubun) = (:party, :party_kind) or (fsv_to_code_idx, fsv_to_gubun) = (:party, :party_kind))
                   and not array[fsv_code_idx, fsv_to_code_idx] && array(select hidden_stores(:user))
                   and (claim_state = :state or :state is null) and has_plain_text(title_text, :title)
                   and in_period(register_date, :from, :to)
                   and (from_party = :sender or :sender is null) and (to_party = :receiver or :receiver is null)
                 order by register_date desc, claim_idx desc)",
             .key = {"CLAIM_IDX"},
             .edit = OpenRequestEditor,
             .filters = {partyFilter("sender", "OptionFromName", "등록업체", senders),
                         partyFilter("receiver", "OptionToName", "대상업체", receivers)}},
            {.name = "bsSkinDBGrid2",
             .title = "목록",
             .filled = List::ByRow,
             .columns = {{"REGISTER_DATE", "등록날짜", grid::Moment}, {"PER_NM", "등록자", grid::Centre.wide(66)},
                         {"TITLE_TEXT", "제목"}, {"BIZ_NM", "구분", grid::Text.wide(90)},
                         {"CLAIM_STATE_TEXT", "작업상태", grid::Centre.wide(66)}, {"UPDATE_DATE", "수정날짜", grid::Moment}},
             .statement = R"(
                 select c.*, party_name(fsv_code_idx, fsv_gubun) as biz_nm, person_name(user_idx, fsv_gubun) as per_nm,
                        option_nm as claim_state_text
                 from directory.esv_claim_list c
                 join local_option_list on option_type = 'STATE_TYPE' and option_cd = claimlist_state
                 where claim_idx = :claim_idx and (claimlist_state = :comment_state or :comment_state is null)
                 order by claimlist_idx desc)",
             .key = {"CLAIMLIST_IDX"},
             .band = 1,
             .pane = pane::text("bsSkinDBMemo21", "내용", "note_text"),
             .onRow = [](ReportScreen& screen, const db::Row&, const QByteArray&) { OpenRequestCommentEditor(screen, Mode::Edit); },
             .filters = {stateFilter("comment_state", "OptionClaimListState", "RIDCW")},
             .actions = {searchList("BtnOpen", 1, "검색"), commentButton("BtnInsert", "등록", Mode::New),
                         commentButton("BtnUpdate", "수정", Mode::Edit), commentButton("BtnRead", "읽기", Mode::Read)}},
        },
        .tools = Tool::New | Tool::Refresh | Tool::Save,
        .given = {{"party", IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx()}, {"party_kind", IsStoreLogin() ? "S" : "F"}},
        .search = "검색",
        .searchButton = "BtnSearchStart",
        .searchedBy = {"state", "sender", "receiver", "comment_state"},
    });
    openScreen(report->name, [&] {
        auto* screen = new ReportScreen(*report);
        // A search begins with all parties again, and offers those that it found.
        QObject::connect(screen, &ReportScreen::searched, [screen, report, senders, receivers] {
            FilterBar& parties = screen->filters(0);
            if (!(parties.codeOf("sender") + parties.codeOf("receiver")).isEmpty()) {
                for (Filter* party : parties.all())
                    party->reset();
                screen->follow(0);
            }
            *senders = partiesIn(screen->grid().model().rows(), "from_party", "from_name");
            *receivers = partiesIn(screen->grid().model().rows(), "to_party", "to_name");
            for (Filter* party : parties.all())
                party->refill();
        });
        screen->search();
        return screen;
    });
}
