#include "finance/screens.h"
#include "finance/words.h"
#include "platform/grid/sheet.h"
#include "platform/print/list.h"
#include "platform/ui/message.h"
#include "subjects/filters.h"

using namespace finance;
using namespace grid;

static void printMonth(ReportScreen& screen)
{
    if (printing::sendToDefaultPrinter(printing::documentOf({.title = "손익계산서월보",
                                                             .left = screen.expand("%brand% %store%"),
                                                             .right = screen.expand("%year%년 %mm%월"),
                                                             .tables = {sheetOf(screen.grid(), {})},
                                                             .fitsOnePage = true})))
        ShowMsg("인쇄가 완료 되었습니다.");
}

// One month beside the one before, for one store or several together. The card fee isn't among the expenses.
void ShowProfitAndLossMonthlyForm()
{
    constexpr Format amount = Won.wide(170), share = grid::Money.places(0, 2).unit("%").wide(140);
    showReport({
        .name = "TfmProfitAndLossMonthly",
        .title = "손익계산서 월보",
        .filters = {filter::brand(), filter::storeByPicker(), filter::month({.label = "매출년월"})},
        .lists = {{
            .name = "AdvStringGrid1",
            .columns =
                {
                    Column("TYPE_NM", "항 목", Text.wide(170)).formatted([](const db::Row& row) {
                        return row.isNull("is_total") ? Centre : Text;
                    }),
                    {"PRE_MEACHUL", "매출 및 금액|전 월", amount},
                    {"CURR_MEACHUL", "매출 및 금액|금 월", amount},
                    {"PRE_RATE", "비 율|전 월", share},
                    {"CURR_RATE", "비 율|금 월", share},
                    {"BIGO", "비 고", Text.wide(192)},
                },
            .statement = R"(
                with since as not materialized (select to_char(:from::text::date - interval '1 month', 'YYYYMMDD') as first_day),
                entry (section, code, type_nm, is_current, amt) as (
                    select 1, type_nm, type_nm, sal_ymd >= :from, sum(amt)
                    from till_income, since
                    where store_idx = any(:stores) and sal_ymd between first_day and :to
                    group by 2, 4
                    union all
                    values (1, '카드', '카드', true, 0), (1, '현금', '현금', true, 0)
                    union all
                    select 2, concat(acct_cd, '-', det_cd), det_nm, reg_dt >= :from, amt
                    from ac_info join drawer_purchase_item using (store_idx, acct_gb, acct_cd, det_cd), since
                    where store_idx = any(:stores) and reg_dt between first_day and :to
                    union all
                    select 4, maintenance_idx, maintenance_nm, reg_dt >= :from, amt
                    from erp_daily_maintenance_fee
                    join erp_maintenance_fee_info using (store_idx, maintenance_idx, maintenance_type), since
                    where store_idx = any(:stores) and reg_dt between first_day and :to
                      and maintenance_gb = '2' and maintenance_type = '2'),
                line as (
                    select section, code, max(type_nm) as type_nm,
                           coalesce(sum(amt) filter (where not is_current), 0) as pre,
                           coalesce(sum(amt) filter (where is_current), 0) as curr
                    from entry group by 1, 2
                    union all
                    select *, 0, 0
                    from (values (2, '1', '재료'), (2, '2', '기타'), (4, '1', '급여'), (4, '2', '기타')) blank (section)
                    where section not in (select section from entry))
                select h.section, null as code, 'Y' as is_total, title as type_nm, null as bigo,
                       sum(pre * signs[l.section]) as pre_meachul, sum(curr * signs[l.section]) as curr_meachul,
                       100 as pre_rate, 100 as curr_rate
                from (values (1, '1.매출', array[1]), (2, '2.재료매입', array[0, 1]), (3, '3.매출 총 이익', array[1, -1]),
                             (4, '4.일반 관리비', array[0, 0, 0, 1]), (5, '5.경상 이익', array[1, -1, 0, -1]))
                         h (section, title, signs), line l
                group by h.section, title
                union all
                select section, code, null, type_nm, null, pre, curr,
                       coalesce(round(percent_of(pre, sum(pre) over alike), 2), 0),
                       coalesce(round(percent_of(curr, sum(curr) over alike), 2), 0)
                from line window alike as (partition by section)
                order by section, code nulls first)",
            .fixedOrder = true,
            .rowStyle = totalsInBold,
            .excel = "손익계산서 월보(%month%)",
            .sheet = "%month%",
            .excelWhenEmpty = true,
        }},
        .actions = {{"btnPrint", "인쇄", printMonth}},
    });
}
