// What the stores and members have answered: one by one, and counted.
#include "boards/surveys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/grid/sheet.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/reports/report_windows.h"

namespace boards {

static MakeFilter titleOf(const db::Row& survey)
{
    return [title = survey.text("si_title")](FilterBar& bar) {
        auto* box = new TextFilter(bar, "title", "EditTitle", "제목", {.width = 520, .isReadOnly = true});
        box->setText(title);
        return box;
    };
}

static office::Row titleRow(const ReportScreen& screen, int span)
{
    return {
        .cells = {
            {.content = QString("제목"), .style = {.alignment = Qt::AlignHCenter}},
            {.content = screen.valueOf("title"), .style = {.alignment = Qt::AlignLeft}, .columnSpan = span}}};
}

// The columns hold free answers too, so the grid knows them as text.
static void makeNumbers(office::Row& row, const QString& part)
{
    for (qsizetype column = 1; column < row.cells.size(); ++column) {
        office::Cell& cell = row.cells[column];
        const QString* text = std::get_if<QString>(&cell.content);
        if (!text || (*text != "1" && part != "sum" && part != "rate")) continue;
        if (const auto number = db::Decimal::parse(QString(*text).remove('%'))) cell.content = *number;
        cell.style.format = part == "rate" ? R"(0.00"%")" : "#,##0";
    }
}

static void exportMatrix(ReportScreen& screen)
{
    office::Sheet sheet = grid::sheetOf(screen.grid(), "설문 상세 조회");
    sheet.header = QList{titleRow(screen, 1), office::Row()} + sheet.header;
    sheet.next = [next = sheet.next, &model = screen.grid().model(), line = 0](office::Row& row) mutable {
        if (!next(row)) return false;
        makeNumbers(row, model.row(line++).text("part"));
        return true;
    };
    ExportWorkbookToExcel(screen.expand("설문조사_상세보기_(%today%)"), {sheet});
}

static grid::Style totalColours(const db::Row& line)
{
    const QString part = line.text("part");
    return {.background = part == "sum"    ? QColor(0xe2, 0xf4, 0xfe)
                          : part == "rate" ? QColor(0xf5, 0xec, 0xff)
                                           : QColor()};
}

void ShowAnswerMatrix(QWidget* owner, const db::Row& survey, const std::optional<db::Row>& respondent)
{
    const Report matrix{
        .name = "TfmSurveyDetailView",
        .title = "설문 상세 조회",
        .filters = {titleOf(survey)},
        .lists = {{
            .name = "AdvStringGrid1",
            .columns = {{"STORE_NM", "구분|매장/고객", grid::Centre.wide(110)}},
            .across = grid::Across{.by = "item",
                                   .caption = "%m_seq%) %m_title%|(%d_seq%) %d_note%",
                                   .values = {{"CELL", "", grid::Centre}}},
            .heads = "select *, sid_idx as item from survey_item where survey_idx = :survey_idx order by "
                     "m_seq, d_seq",
            .statement = R"(
                with item as (select *, sid_idx as item from survey_item where survey_idx = :survey_idx),
                answer as (
                    select a.gubun, a.survey_store_idx, a.store_nm, i.item,
                           case i.m_select_type when 3 then a.sid_idx else '1' end as cell
                    from survey_answer a
                    left join item i on i.sim_idx = a.sim_idx and (i.sid_idx = a.sid_idx or i.m_select_type = 3)
                    where a.ss_survey_idx = :survey_idx and (a.ss_store_idx in (select hidden_stores(:user))) is not true
                      and (a.gubun = :kind and a.survey_store_idx = :respondent or :respondent is null)),
                total as (
                    select i.item, i.m_select_type <> 3 as is_counted, respondents,
                           (select count(distinct (gubun, survey_store_idx)) from answer a where a.item = i.item) as chosen
                    from item i, (select count(distinct (gubun, survey_store_idx)) as respondents from answer) r
                    where respondents > 0)
                select * from (
                    select 1 as place, gubun as part, survey_store_idx, store_nm, item, cell from answer
                    union all
                    select 2, 'sum', null, '합   계', item, case when is_counted then to_char(chosen, 'FM999,999,990') end from total
                    union all
                    select 3, 'rate', null, '응답율', item, case when is_counted then round(100.0 * chosen / respondents, 2) || '%' end
                    from total) line
                order by place, part, store_nm, survey_store_idx)",
            .key = {"PART", "SURVEY_STORE_IDX"},
            .frozen = 1,
            .fixedOrder = true,
            .rowStyle = totalColours,
        }},
        .actions = {{"BtnExcel", "엑셀", exportMatrix}},
        .commands = {{Tool::Excel, exportMatrix}},
        .given = {{"kind", respondent ? respondent->text("gubun") : ""},
                  {"respondent", respondent ? respondent->text("survey_store_idx") : ""}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog({.name = matrix.name, .title = matrix.title, .tabs = {matrix}, .closeButton = "BtnOK"},
                 owner, survey)
        .exec();
}

static void exportStatistics(ReportScreen& screen)
{
    if (IsStoreLogin() || screen.grid().lineCount() == 0) return;
    const office::Style centred{.alignment = Qt::AlignHCenter};
    office::Sheet sheet{.name = "설문 통계",
                        .columns = {{"번호", 8, centred},
                                    {"질문", 44},
                                    {"NO.", 8, centred},
                                    {"문항", 44},
                                    {"응답수"},
                                    {"응답율", 20}}};
    office::Row captions{.style = {.alignment = Qt::AlignHCenter, .color = Qt::blue, .bold = true}};
    for (const office::Column& column : sheet.columns)
        captions.cells += {column.title};
    sheet.header = {titleRow(screen, 5), captions};
    for (const db::Row& row : screen.grid().model().rows())
        sheet.rows += {.cells = {{row.text("m_seq_txt")},
                                 {row.text("m_title")},
                                 {row.decimal("d_seq")},
                                 {row.text("d_note")},
                                 {row.decimal("cnt")},
                                 {row.text("exact_rate") + '%'}}};
    ExportWorkbookToExcel(screen.expand("설문조사_(%today%)"), {sheet});
}

void OpenSurveyStatistics(QWidget* owner, const db::Row& survey)
{
    if (IsStoreLogin()) {
        const int answers = ExecScalarInt(R"(
            select count(*) from erp_survey_store
            where ss_survey_idx = :survey and ss_store_idx = :store and ss_done = 'Y')",
                                          {{"survey", survey.text("survey_idx")}, {"store", GetStoreIdx()}});
        if (answers == 0) ShowMsg("설문을 먼저 작성해 주십시오.");
        if (answers <= 0) return;
    }
    const auto isHeadOffice = [](ReportScreen&) { return !IsStoreLogin(); };
    const Report statistics{
        .name = "TfmSurveyStatistics",
        .title = "설문 통계",
        .filters = {titleOf(survey)},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"M_SEQ_TXT", "번호", grid::Centre.wide(40)},
                        grid::Column("M_TITLE", "질문").stretching(),
                        {"D_SEQ", "NO.", grid::Centre.wide(40)},
                        grid::Column("D_NOTE", "문항").stretching(),
                        {"CNT", "응답수", grid::Count},
                        grid::Column("ANSWER_RATE", "응답율", grid::Percent.wide(90)).withBar()},
            // The rate is of the stores that were asked, although members' answers count too.
            .statement = R"(
                select m_seq, d_seq, d_note, cnt, m_title as question, concat(d_seq, ') ', d_note) as label,
                       case d_seq when 1 then m_seq end as m_seq_txt, case d_seq when 1 then m_title end as m_title,
                       round(rate, 1) as answer_rate, trim_scale(round(rate, 13)) as exact_rate
                from survey_item
                join erp_survey using (survey_idx)
                left join (select sim_idx, sid_idx, count(*) as answers from survey_answer
                           where ss_survey_idx = :survey_idx group by 1, 2) a using (sim_idx, sid_idx)
                cross join lateral (select coalesce(answers, 0) as cnt,
                                           coalesce(100.0 * answers / nullif(question_count, 0), 0) as rate) r
                where survey_idx = :survey_idx and m_select_type <> 3
                order by m_seq, d_seq)",
            .fixedOrder = true,
            .charts = {{.name = "DBChart1",
                        .title = "%m_seq%. %question%",
                        .kind = Chart::LyingBars,
                        .label = "label",
                        .series = {{"answer_rate"}},
                        .each = "m_seq",
                        .marks = true}},
        }},
        .actions = {{.name = "BtnExcel", .caption = "엑셀", .run = exportStatistics, .shown = isHeadOffice},
                    {.name = "BtnDetail",
                     .caption = "상세내역",
                     .run = [&](ReportScreen& screen) { ShowAnswerMatrix(&screen, survey); },
                     .shown = isHeadOffice},
                    {"BtnOK", "확인", acceptDialog}},
        .commands = {{Tool::Excel, exportStatistics}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog dialog({.name = statistics.name,
                         .title = statistics.title,
                         .tabs = {statistics},
                         .closeButton = "BtnCancel"},
                        owner, survey);
    ui::sizeWindow(dialog, {1240, 680});
    dialog.exec();
}

} // namespace boards
