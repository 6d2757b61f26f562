#include "boards/screens.h"
#include "boards/surveys.h"
#include "common/choices.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

using namespace boards;

static QString openSurvey(ReportScreen& screen, const std::optional<db::Row>& survey)
{
    const QString key = survey ? survey->text("survey_idx") : QString();
    if (!IsStoreLogin()) return OpenSurveyEditor(&screen, key);
    // The list shows a store what it still has to answer.
    if (survey && OpenSurveyAnswerForm(&screen, key)) screen.searchAgain();
    return {};
}

static void OpenTargetAnswer(ReportScreen& screen, const db::Row& target, const QByteArray&)
{
    if (IsStoreLogin()) return;
    screen.refresh(1); // it may have answered, or been dropped, since the list was read
    const auto now = screen.grid(1).currentRow();
    if (!now || screen.grid(1).keyOf(*now) != screen.grid(1).keyOf(target))
        ShowMsg("해당 설문이 존재하지 않습니다.");
    else if (!now->isYes("ss_done"))
        ShowMsg("설문이 미작성되었습니다");
    else
        ShowAnswerMatrix(&screen, *screen.grid().currentRow(), now);
}

void ShowSurveyForm()
{
    const bool isStore = IsStoreLogin();
    showReport({
        .name = "TfmSurvey",
        .title = "설문조사",
        .filters = {filter::choice("use", "OptionUseYn", "사용여부", Choices{{"", "전체"}} + inUseOrNot, "Y"),
                    filter::choice("done", "OptionDoneYn", "진행여부", {{"", "전체"}, {"N", "진행"}, {"Y", "완료"}}, "N"),
                    filter::choice("written", "OptionWriteYn", "작성여부", {{"", "전체"}, {"Y", "작성"}, {"N", "미작성"}}, isStore ? "N" : ""),
                    filter::notForStores(filter::choice("audience", "OptionStoreUser", "매장/고객",
                                                        {{"1", "매장"}, {"2", "고객"}, {"all", "전체"}}, "all")),
                    filter::text("title", "OptionTitle", "제목")},
        .lists = {
            {.name = "bsSkinDBGrid1",
             .title = "목록",
             .columns = {grid::Column("SI_STORE_OR_USER", "구분", grid::Centre.wide(50)).named({{"1", "매장"}, {"2", "고객"}, {"3", "전체"}}),
                         {"SI_CREATE_DATE", "작성일", grid::Day}, {"SI_TITLE", "제목", grid::Text.wide(220)},
                         {"QUESTION_COUNT", "적용매장수", grid::Money}, {"ANSWER_COUNT", "응답매장수", grid::Money},
                         {"SI_ITEM_COUNT", "문항수", grid::Count},
                         grid::Column("SI_USE_YN", "사용여부", grid::Centre.wide(64)).named({{"Y", "사용"}}, "미사용"),
                         grid::Column("SI_DONE", "진행여부", grid::Centre.wide(64)).named({{"Y", "완료"}}, "진행"),
                         {"SS_DONE_TEXT", "작성여부", grid::Centre.wide(64)}, {"US_NAME", "작성자", grid::Centre.wide(66)}},
             .statement = R"(
                 select s.*, u.us_name,
                        case when t.ss_done = 'Y' then '작성' when t.ss_store_idx is not null then '미작성' end as ss_done_text
                 from erp_survey s
                 join directory.erp_user u on u.us_idx = s.si_user_idx and u.us_fran_or_store in ('1', '3')
                 left join erp_survey_store t on t.ss_survey_idx = s.survey_idx and t.ss_store_idx = :own_store
                 where s.si_franchise_idx = :franchise and has_plain_text(s.si_title, :title)
                   and (s.si_use_yn = :use or :use is null) and (s.si_done = :done or :done is null)
                   and :audience in (s.si_store_or_user, 'all')
                   and (:own_store is null or t.ss_store_idx is not null and (t.ss_done = :written or :written is null))
                 order by s.survey_idx desc)",
             .key = {"SURVEY_IDX"},
             .edit = openSurvey},
            {.name = "bsSkinDBGrid2",
             .title = "확인업체",
             .filled = List::ByRow,
             .columns = {grid::Column("GUBUN", "구분", grid::Centre.wide(50)).named({{"1", "매장"}}, "고객"),
                         {"STORE_NM", "매장명"},
                         {"SS_DONE_TEXT", "작성", grid::Centre.wide(50)}},
             .statement = R"(
                 select *, case ss_done when 'Y' then '작성' end as ss_done_text
                 from survey_respondent
                 where ss_survey_idx = :survey_idx and (ss_store_idx in (select hidden_stores(:user))) is not true
                   and case when :own_store::text is not null then gubun = '1' and ss_store_idx = :own_store
                            else (gubun = '2' or has_plain_text(store_nm, :name)) and (ss_done = :written or :written is null)
                       end
                 order by gubun, store_nm)",
             .key = {"SURVEY_STORE_IDX", "GUBUN"},
             .onRow = OpenTargetAnswer,
             .filters = {filter::notForStores(filter::text("name", "OptionStoreName", "매장명", {.width = 90}))},
             .actions = isStore ? QList<Action>() : QList{searchList("bsSkinButton1", 1, "검색")}},
        },
        .actions = {{.name = "BtnReply",
                     .caption = "통계",
                     .run = [](ReportScreen& screen) { OpenSurveyStatistics(&screen, *screen.grid().currentRow()); },
                     .enabled = hasRow()},
                    {.name = "BtnDetail",
                     .caption = "상세내역",
                     .run = [](ReportScreen& screen) { ShowAnswerMatrix(&screen, *screen.grid().currentRow()); },
                     .shown = [isStore](ReportScreen&) { return !isStore; },
                     .enabled = hasRow()}},
        .tools = isStore ? Tools(Tool::Refresh) : Tool::New | Tool::Refresh | Tool::Save | Tool::Delete,
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"use", "done", "written", "audience"},
    });
}
