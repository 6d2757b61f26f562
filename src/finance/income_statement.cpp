#include "finance/income_statement.h"

#include "platform/ui/message.h"
#include "subjects/filters.h"

using namespace grid;

namespace finance {

const QList<IncomeLine>& incomeLines()
{
    using enum IncomeLine::Group;
    using enum IncomeLine::Source;
    using enum IncomeLine::Kind;
    static const QList<IncomeLine> lines{
        {Sales, "pos_cash", "EditCash", "현금매출", Drawn},
        {Sales, "pos_card", "EditCard", "카드매출", Drawn},
        {Sales, "pos_weasang", "EditWeasang", "외상매출", Drawn},
        {Sales, "pos_gift", "EditGift", "상품권매출", Drawn},
        {Sales, "pos_total", "EditTotal1", "합계", Drawn, Total},
        {Cost, "prime_material_pay", "EditMaterial", "본사물류", Drawn},
        {Cost, "prime_code_pay", "EditCode", "지출코드합계", Drawn},
        {Cost, "prime_direct_pay", "EditDirect", "직접구입비"},
        {Cost, "prime_etc_pay", "EditEtc", "기타"},
        {Cost, "prime_total", "EditTotal2", "합계", Computed, Total},
        {Expenses, "main_labor_pay1", "EditPay1", "인건비 고정"},
        {Expenses, "main_labor_pay2", "EditPay2", "인건비 아르바이트", Drawn},
        {Expenses, "main_water_pay", "EditPay3", "수도세"},
        {Expenses, "main_electricity_pay", "EditPay4", "전기세"},
        {Expenses, "main_gas_pay", "EditPay5", "가스비", Typed, Item, "가스세"},
        {Expenses, "main_internet_pay", "EditPay6", "통신비"},
        {Expenses, "main_lease_pay", "EditPay7", "임대료"},
        {Expenses, "main_building_pay", "EditPay8", "건물관리비"},
        {Expenses, "main_insure_pay", "EditPay9", "보험료"},
        {Expenses, "main_nps_pay", "EditPay10", "국민연금"},
        {Expenses, "main_nhic_pay", "EditPay11", "건강보험"},
        {Expenses, "main_ei_pay", "EditPay12", "고용보험", Typed, Item, "고용보헙"},
        {Expenses, "main_sanjae_pay", "EditPay13", "산재보험"},
        {Expenses, "main_ad_pay", "EditPay14", "광고비"},
        {Expenses, "main_welfare_pay", "EditPay15", "복리후생비"},
        {Expenses, "main_clean_pay", "EditPay16", "청소유지비"},
        {Expenses, "main_supply_pay", "EditPay17", "소모품비"},
        {Expenses, "main_bank_pay", "EditPay18", "은행수수료"},
        {Expenses, "main_outlay_pay1", "EditPay19", "고정지출1"},
        {Expenses, "main_outlay_pay2", "EditPay20", "고정지출2"},
        {Expenses, "main_etc_pay1", "EditPay21", "기타1"},
        {Expenses, "main_etc_pay2", "EditPay22", "기타2"},
        {Expenses, "main_etc_pay3", "EditPay23", "기타3"},
        {Expenses, "pos_vat", "EditPay24", "매출부가세", Drawn},
        {Expenses, "main_etc_vat", "EditPay25", "기타부가세"},
        {Expenses, "main_total", "EditTotal3", "합계", Computed, Total},
        {Profit, "total_benefit", "EditTotal", "영업이익", Computed, Total},
    };
    return lines;
}

QString captionOf(IncomeLine::Group group)
{
    return QStringList{"매출액", "매출원가", "판매관리비", "영업이익"}[group];
}

// The lines without figures, in the fields of the statement below.
static db::Rows blankLines()
{
    QList<QStringList> rows;
    for (const IncomeLine& line : incomeLines()) {
        const QString caption = line.listedAs.isEmpty() ? line.caption : line.listedAs;
        rows += QStringList{line.column,
                            captionOf(line.group),
                            caption,
                            line.kind == IncomeLine::Total ? "Y" : "",
                            line.group == IncomeLine::Profit ? caption : "",
                            "",
                            "",
                            "",
                            ""};
    }
    return db::Rows::of(
        {"field", "section", "caption", "is_total", "footer", "amt", "amt_2", "growth", "bar"}, rows);
}

// A compared month counts only beside a registered one. The totals of the groups are the bars of a chart.
static const char* const statement = R"(
    with registered as (
        select sal_ymd, to_jsonb(i) as figures from ecm_incomestate i
        where store_idx = any(:stores) and sal_ymd in (:month, :month_2)),
    line as (
        select n, section, caption, field = any(:totals) as is_total, n = cardinality(:fields::text[]) as is_last,
               case when a.figures is not null then round(coalesce((a.figures ->> field)::numeric, 0)) end as amt,
               case when b.figures is not null then round(coalesce((b.figures ->> field)::numeric, 0)) end as amt_2
        from unnest(:fields::text[], :sections::text[], :captions::text[]) with ordinality l (field, section, caption, n)
        left join registered a on a.sal_ymd = :month
        left join registered b on b.sal_ymd = :month_2 and a.sal_ymd is not null)
    select section, caption, case when is_total then 'Y' end as is_total, case when is_last then caption end as footer,
           amt, amt_2,
           growth_of(amt, amt_2) as growth,
           case when is_total and amt is not null then n end as bar
    from line
    order by n)";

// The screen keeps its lines while it has no figures, and tells of missing months.
static void completeIncomeScreen(ReportScreen& screen)
{
    Grid& grid = screen.grid();
    const auto has = [&grid](const char* field) { return !grid.model().rows().first().isNull(field); };
    QObject::connect(&grid, &Grid::filled, &grid, [&screen, &grid, has] {
        if (grid.lineCount() == 0) return grid.setRows(blankLines());
        grid.nameColumns([&](const QString& caption) {
            if (caption == "조회월" && has("amt")) return screen.expand("%year%년 %mm%월");
            if (caption == "대비월" && has("amt_2")) return screen.expand("%year_2%년 %mm_2%월");
            return caption;
        });
    });
    QObject::connect(&screen, &ReportScreen::searched, &screen, [&screen, has] {
        if (!has("amt"))
            ShowMsg("조회기간에 등록된 손익계산서가 없습니다.");
        else if (!has("amt_2") && screen.filters().find("month_2"))
            ShowMsg("대비기간에 등록된 손익계산서가 없습니다.");
    });
    mergeGroups(grid);
    grid.clear();
}

Report incomeReport(const char* name, const QString& title, bool isCompared)
{
    QStringList fields, sections, captions, totals;
    for (const db::Row& line : blankLines()) {
        fields += line.text("field");
        sections += line.text("section");
        captions += line.text("caption");
        if (line.isYes("is_total")) totals += line.text("field");
    }
    Report report{
        .name = name,
        .title = title,
        .filters = {filter::brand(), filter::oneStore(), filter::month()},
        .lists = {{
            .name = "AdvStringGrid1",
            .title = title,
            .columns = {Column("SECTION", "구분", Centre).oncePerGroup(),
                        {"CAPTION", "", Text.wide(130)},
                        {"AMT", "조회월", Money.wide(115)}},
            .statement = statement,
            .breaks = {{"section", ""}},
            .totals = {.total = "footer"},
            .rowStyle = totalsInBold,
        }},
        .given = {{"fields", fields},
                  {"sections", sections},
                  {"captions", captions},
                  {"totals", totals},
                  {"month_2", nullptr}},
        .onOpen = completeIncomeScreen,
    };
    if (isCompared) {
        report.filters += filter::month({.label = "대비기간",
                                         .yearObject = "OptionYear1",
                                         .monthObject = "OptionMonth1",
                                         .suffix = "_2"});
        report.lists.first().columns +=
            {{"AMT_2", "대비월", Money.wide(115)},
             {"GROWTH", "대비기간신장률", grid::Money.places(2).unit(" %").wide(70)}};
    }
    return report;
}

} // namespace finance
