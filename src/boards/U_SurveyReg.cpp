// The editor of a survey works on a copy, which "확인" writes back as a whole.
#include "boards/post_editor.h"
#include "boards/surveys.h"
#include "common/choices.h"
#include "common/dm.h"
#include "common/files.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

namespace boards {

namespace {

enum { Questions, Items, Stores }; // the lists
constexpr int freeText = 3;
const Choices questionKinds{{"1", "단일선택"}, {"2", "복수선택"}, {"3", "직접입력"}, {"4", "목록선택"}};
const Choices audiences{{"1", "매장"}, {"2", "고객"}, {"3", "전체"}};
const Choices pushChoices = Choices{{"0", "알림없음"}} + audiences;
const QString answered = "설문조사 이미 자료가 입력되어 수정할 수 없습니다.";

// Changes the copy. The statement knows `values` and the fields of the list's current row.
bool change(ReportScreen& screen, int list, const char* statement, const db::Params& values = {})
{
    const auto row = screen.grid(list).currentRow();
    const auto ofRow = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (row && row->has(name)) return row->text(name);
        return valueIn(screen.parameters(':' + name, list), name);
    };
    if (!inTransaction("작업에 실패하였습니다.", [&] {
            tenant().exec(statement, collectValues(statement, {valuesOf(values), ofRow}));
            tenant().exec("call number_survey_work(:work)", {{"work", screen.work().key()}});
        }))
        return false;
    screen.refresh(Questions);
    screen.grid(list).goOn();
    return true;
}

void goToLast(grid::Grid& list)
{
    list.goTo(list.lineCount() - 1);
}

void editQuestion(ReportScreen& screen, const std::optional<db::Row>& question)
{
    FormDialog dialog(
        "TfmSurveyMasterReg", "질문",
        {Field("m_title", "EditTitle", "질문", 200),
         Field("m_select_type", "EditType", "타입", {Field::Radio, questionKinds})},
        {required("m_title", "질문을 입력해주십시오."), required("m_select_type", "타입을 선택해주십시오.")},
        &screen);
    if (question) dialog.form().load(*question);
    dialog.save = [](Form&) { return true; };
    if (!dialog.exec()) return;
    const db::Params values{{"title", dialog.form().value("m_title")},
                            {"kind", dialog.form().value("m_select_type")}};
    if (question)
        change(screen, Questions,
               R"(update erp_survey_item_master_temp set m_title = :title, m_select_type = :kind
                                     where groupidx = :work and sim_idx = :sim_idx)",
               values);
    else if (change(screen, Questions, R"(
                 insert into erp_survey_item_master_temp (groupidx, sim_idx, survey_idx, m_title, m_select_type)
                 values (:work, sql_get_seq('I', 'ERPSURVEYITEMMASTER', 5), :survey, :title, :kind))",
                    values))
        goToLast(screen.grid(Questions));
}

void deleteQuestion(ReportScreen& screen)
{
    if (screen.grid(Questions).lineCount() < 2)
        ShowMsg("최소 1개의 질문 문항을 가지고 있어야 합니다.");
    else if (agrees("삭제하시겠습니까?\r삭제시 해당 답변 항목도 자동삭제합니다."))
        change(screen, Questions, R"(
            with items as (delete from erp_survey_item_detail_temp where groupidx = :work and d_sim_idx = :sim_idx)
            delete from erp_survey_item_master_temp where groupidx = :work and sim_idx = :sim_idx)");
}

void editItem(ReportScreen& screen, const std::optional<db::Row>& item)
{
    if (!item && screen.grid(Questions).currentRow()->integer("m_select_type") == freeText &&
        screen.grid(Items).lineCount() > 0)
        return ShowMsg("답변 항목을 추가 할 수 없습니다.");
    FormDialog dialog("bsSkinInputDialog1", item ? "답변 수정" : "답변 등록",
                      {Field("d_note", "EditNote", "답변 문항을 입력하세요.", 200)}, {}, &screen);
    if (item) dialog.form().load(*item);
    dialog.save = [](Form&) { return true; };
    if (!dialog.exec()) return;
    const QString text = dialog.form().value("d_note");
    if (text.isEmpty())
        ShowMsg(item ? "답변이 입력되지 않아 수정을 취소합니다." : "답변이 입력되지 않아 등록을 취소합니다.");
    else if (item)
        change(screen, Items,
               "update erp_survey_item_detail_temp set d_note = :text where groupidx = :work and sid_idx = "
               ":sid_idx",
               {{"text", text}});
    else if (change(screen, Items,
                    R"(insert into erp_survey_item_detail_temp (groupidx, sid_idx, d_sim_idx, d_note)
                                      values (:work, sql_get_seq('I', 'ERPSURVEYITEMDETAIL', 5), :sim_idx, :text))",
                    {{"text", text}}))
        goToLast(screen.grid(Items));
}

void deleteItem(ReportScreen& screen)
{
    if (screen.grid(Items).lineCount() < 2)
        ShowMsg("최소 1개의 답변 문항을 가지고 있어야 합니다.");
    else if (agrees("삭제하시겠습니까?"))
        change(screen, Items,
               "delete from erp_survey_item_detail_temp where groupidx = :work and sid_idx = :sid_idx");
}

// Add, change, delete, up and down. Rows are moved only where there are more than two.
QList<Action> buttonsOf(int list, const std::array<const char*, 5>& names,
                        void (*edit)(ReportScreen&, const std::optional<db::Row>&),
                        void (*remove)(ReportScreen&), const char* move)
{
    const auto moving = [=](int step) {
        return [=](ReportScreen& screen) { change(screen, list, move, {{"step", step}}); };
    };
    const auto mayMove = [list](ReportScreen& screen) { return screen.grid(list).lineCount() > 2; };
    return {{.name = names[0],
             .caption = "추가",
             .run = [edit](ReportScreen& screen) { edit(screen, {}); },
             .enabled = list == Items ? hasRow(Questions) : Action::Condition()},
            {.name = names[1],
             .caption = "수정",
             .run = [=](ReportScreen& screen) { edit(screen, screen.grid(list).currentRow()); },
             .enabled = hasRow(list)},
            {names[2], "삭제", remove},
            {.name = names[3], .caption = "위", .run = moving(-1), .enabled = mayMove},
            {.name = names[4], .caption = "아래", .run = moving(1), .enabled = mayMove}};
}

Action tickAll(const char* name, const QString& caption, const char* statement)
{
    return {name, caption,
            [statement](ReportScreen& screen) { screen.write(statement, ReportScreen::All, Stores); }};
}

Report workingCopy(const QString& survey)
{
    return {
        .name = "SurveyLists",
        .lists =
            {
                {.name = "bsSkinDBGrid1",
                 .title = "문항 목록",
                 .columns =
                     {{"M_SEQ", "번호", grid::Count},
                      {"M_TITLE", "내용", grid::Text.wide(260)},
                      {"M_ITEM_COUNT", "항목 수", grid::Count},
                      grid::Column("M_SELECT_TYPE", "선택구분", grid::Centre).named(codesOf(questionKinds))},
                 .statement =
                     "select * from erp_survey_item_master_temp where groupidx = :work order by m_seq",
                 .key = {"SIM_IDX"},
                 .fixedOrder = true,
                 .actions = buttonsOf(Questions,
                                      {"BtnMasterInsert", "BtnMasterUpdate", "BtnMasterDelete", "BtnMasterUp",
                                       "BtnMasterDown"},
                                      editQuestion, deleteQuestion, R"(
                 select move_place('erp_survey_item_master_temp', 'm_seq', :step, array['groupidx', :work], array['sim_idx', :sim_idx]))")},
                {.name = "bsSkinDBGrid2",
                 .title = "답변 목록",
                 .filled = List::ByRow,
                 .columns = {{"D_SEQ", "번호", grid::Count}, {"D_NOTE", "항목", grid::Text.wide(320)}},
                 .statement = "select * from erp_survey_item_detail_temp where groupidx = :work and "
                              "d_sim_idx = :sim_idx order by d_seq",
                 .key = {"SID_IDX"},
                 .fixedOrder = true,
                 .actions = buttonsOf(Items,
                                      {"BtnDetailInsert", "BtnDetailUpdate", "BtnDetailDelete", "BtnDetailUp",
                                       "BtnDetailDown"},
                                      editItem, deleteItem, R"(
                 select move_place('erp_survey_item_detail_temp', 'd_seq', :step, array['groupidx', :work, 'd_sim_idx', :sim_idx],
                                   array['sid_idx', :sid_idx]))")},
                {.name = "bsSkinDBGrid3",
                 .title = "매장 목록",
                 .columns = {{"STORE_NM", "매장명", grid::Text.wide(260)},
                             {"SS_SELECTED_TEXT", "선택여부", grid::Centre}},
                 .statement = R"(
                 select ss_store_idx, store_nm, case ss_selected when 1 then '선택' end as ss_selected_text
                 from erp_survey_store_temp join directory.ecm_store_info on store_idx = ss_store_idx
                 where groupidx = :work and (ss_selected = :ticked or :ticked is null) and has_plain_text(store_nm, :name)
                   and (brand_idx = :brand or :brand is null)
                 order by store_nm)",
                 .key = {"SS_STORE_IDX"},
                 .band = 1,
                 .onDoubleClick =
                     [](ReportScreen& screen, const db::Row&, const QByteArray&) {
                         screen.write(R"(update erp_survey_store_temp set ss_selected = 1 - ss_selected
                                 where groupidx = :work and ss_store_idx = :ss_store_idx)",
                                      ReportScreen::Current, Stores);
                     },
                 .filters = {filter::brand(filter::BrandFirst::All, {.label = "브랜드명"}),
                             filter::choice("ticked", "OptionSelect", "사용여부",
                                            {{"", "전체"}, {"1", "선택"}, {"0", "미선택"}}),
                             filter::text("name", "OptionStoreName", "매장명", {.after = "brand"})},
                 .actions = {tickAll("BtnAllSelect", "선택",
                                     "update erp_survey_store_temp set ss_selected = 1 where groupidx = "
                                     ":work and ss_store_idx = any(:keys)"),
                             tickAll("BtnAllUnSelect", "해제",
                                     "update erp_survey_store_temp set ss_selected = 0 where groupidx = "
                                     ":work and ss_store_idx = any(:keys)")}},
            },
        .given = {{"survey", survey}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"brand", "ticked"},
        .work = Work{.tables = {{"erp_survey_item_master_temp", "groupidx"},
                                {"erp_survey_item_detail_temp", "groupidx"},
                                {"erp_survey_store_temp", "groupidx"}},
                     .fill = "call copy_survey_to_work(:work, :survey, :user)"},
    };
}

QList<Field> headFields(bool isNew)
{
    const Choices users = userChoices(isNew ? "선택하세요" : "");
    const bool isUserListed = std::ranges::count(users, GetLoginUserIdx(), &Choice::code) > 0;
    return {
        Field("title", "EditSITitle", "제     목", 200),
        Field("si_user_idx", "EditUser", "담당자", users).initially(isUserListed ? GetLoginUserIdx() : ""),
        Field("si_use_yn", "EditUse", "사용여부", inUseOrNot).beside(),
        Field("si_done", "EditDone", "완료여부", Choices{{"N", "미완료"}, {"Y", "완료"}}).beside(),
        Field("si_store_or_user", "EditStoreUser", "매장/고객", audiences).beside().fixed(),
        Field("push_store_or_user", "EditPush", "알림여부", pushChoices).initially("3").beside().fixed(),
        Field("add_filename", "EditAddFile", "첨부파일", Field::File)
            .accepting(pictureFiles)
            .button("BtnFileSearch", "찾기")
            .button("BtnFileDelete", "삭제")};
}

bool IsSurveyEditable(const QString& survey)
{
    return !readRows("select from erp_survey where survey_idx = :survey and editable_yn = 'Y'",
                     {{"survey", survey}})
                .isEmpty();
}

bool ValidateQuestions(grid::Grid& questions)
{
    if (questions.lineCount() == 0) return ShowMsg("질문 문항이 존재하지 않습니다."), false;
    for (int line = 0; line < questions.lineCount(); ++line) {
        const db::Row question = questions.model().row(line);
        const bool isFree = question.integer("m_select_type") == freeText;
        const int items = question.integer("m_item_count");
        if (isFree ? items == 1 : items > 0) continue;
        questions.goTo(line);
        ShowMsg(isFree ? "답변 항목이 한 개가 존재해야 합니다." : "답변 항목이 존재하지 않습니다.");
        return false;
    }
    return true;
}

void writeSurvey(PostEditor& editor, const QString& survey, const QString& work, const QString& storedFile)
{
    const Attachment file = editor.attach("add_filename", storedFile, [&] {
        return "SurveyBoard\\" + GetFranchiseIdx() + '_' + survey + '_' +
               endOfName(editor.form().value("add_filename"));
    });
    const db::Params values{{"survey", survey}, {"work", work}, {"stored", file.stored}};
    // An answer changes the survey's row first too, so the one waits for the other.
    const char* const statement = editor.form().isNew() ? R"(
        insert into erp_survey (survey_idx, si_franchise_idx, si_title, si_create_date, si_user_idx, si_use_yn, si_done,
                                answer_count, editable_yn, si_store_or_user, push_store_or_user, add_filename, add_fullfilename)
        values (:survey, :franchise, :title, sysdate(), :si_user_idx, :si_use_yn, :si_done, 0, 'Y', :si_store_or_user,
                :push_store_or_user, :add_filename, :stored))"
                                                        : R"(
        update erp_survey
        set si_title = :title, si_user_idx = :si_user_idx, si_use_yn = :si_use_yn, si_done = :si_done,
            add_filename = :add_filename, add_fullfilename = :stored
        where survey_idx = :survey and editable_yn = 'Y' and xmin::text = :version)";
    if (editor.run(statement, values).changed() == 0)
        throw Refusal(IsSurveyEditable(survey) ? editor.failed + "\r이미 변경되었거나 삭제된 자료입니다."
                                               : answered);
    editor.run("call save_survey_work(:work, :survey, :user)", values);
}

} // namespace

QString OpenSurveyEditor(QWidget* owner, const QString& survey)
{
    const bool isNew = survey.isEmpty();
    const QString key = isNew ? GetSeqValue("I", "ERPSURVEY") : survey;
    if (key.isEmpty()) return {};
    const Report copy = workingCopy(key);
    PostEditor editor("TfmSurveyReg", "설문조사", headFields(isNew),
                      {{{}, [&](const Form&) { return isNew || IsSurveyEditable(key); }, answered},
                       required("title", "제목을 입력해주십시오."),
                       required("si_user_idx", "담당자를 선택해주십시오."),
                       required("si_use_yn", "사용여부를 선택해주십시오."),
                       required("si_done", "완료여부를 확인해주십시오."),
                       required("si_store_or_user", "매장/고객을 확인해주십시오.")},
                      owner);
    const auto before =
        isNew ? std::nullopt
              : editor.read("select *, si_title as title, xmin::text as version from erp_survey "
                            "where survey_idx = :survey and si_franchise_idx = :franchise",
                            {{"survey", key}});
    auto* lists = new ReportScreen(copy);
    editor.add(lists);
    editor.staysOnEscape = true;
    if (!lists->work().isPrepared()) return {};
    ui::sizeWindow(editor, {1000, 690});
    editor.failed = "수정작업에 실패하였습니다.";
    const auto reachesSomebody = [&] {
        return !isNew || editor.form().value("si_store_or_user") == "2" ||
               ExecScalarInt(
                   "select count(*) from erp_survey_store_temp where groupidx = :work and ss_selected = 1",
                   {{"work", lists->work().key()}}) != 0 ||
               insists("선택한 매장이 없어 어느 매장에도 보이지 않습니다.\r그래도 저장하시겠습니까?");
    };
    editor.confirm = [&] {
        const QString push = pushChoices.value(editor.form().value("push_store_or_user").toInt()).text;
        return (!isNew || agrees("푸쉬 알림은 " + push + " (으)로 선택하셨습니다.\r확인해주십시오.")) &&
               ValidateQuestions(lists->grid(Questions)) && reachesSomebody();
    };
    editor.write = [&] {
        lists->grid(Questions).requireShown();
        writeSurvey(editor, key, lists->work().key(), before ? before->text("add_fullfilename") : QString());
    };
    return editor.exec() ? key : QString();
}

} // namespace boards
