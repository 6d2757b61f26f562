#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Money;

static grid::Format formatOf(const db::Row& row)
{
    return row.flag("is_rate") ? Growth : Money;
}

// One row for each figure: the period, the period it is compared with, and the growth. A ratio grows as its
// amount does.
static const Report comparisonPeriod{
    .name = "TfmSaleInquiryForComparisonPeriod",
    .title = "대비 기간 별 매출조회",
    .filters = {filter::brand(), filter::storeByPicker(), filter::period({.toObject = "OptionEndDate"}),
                filter::period({.label = "대비일자",
                                .fromObject = "OptionStartDate1",
                                .toObject = "OptionEndDate1",
                                .from = "before_from",
                                .to = "before_to",
                                .firstDay = -7,
                                .lastDay = -7})},
    .lists = {{
        .name = "AdvStringGrid6",
        .title = "매장 목록",
        .columns = {{"LABEL", "대비항목", grid::Centre.wide(130)},
                    grid::Column("NOW", "조회기간", Money.wide(130)).formatted(formatOf),
                    grid::Column("BEFORE", "대비기간", Money.wide(130)).formatted(formatOf),
                    {"GROWTH", "신장율", Growth}},
        .statement = R"(
            with period(no, first, last) as (values (1, :from::text, :to::text), (2, :before_from, :before_to)),
            figure as (
                select *,
                       (select sum(pay_amt) from os_pay where sal_ymd between p.first and p.last and cancel_yn = 'Y' and store_idx = any(:stores)) as salclr
                from period p
                cross join lateral (select sum(cre_rcv) as cre_rcv, sum(dep) as dep, sum(usedep) as usedep from side_figure
                                    where store_idx = any(:stores) and count_ymd between p.first and p.last) side
                left join (select 1 as no, * from sales_figures(:stores, :from, :to, by_store => false, loose => true)
                           union all
                           select 2, * from sales_figures(:stores, :before_from, :before_to, by_store => false, loose => true)) f using (no)
            ), line as (
                select no, l.*
                from figure f
                cross join lateral (values
                    (1, '총매출', amt, null::integer), (2, '매출합계', amtsum, null), (3, '순매출', pureamt, null), (4, '부가세', vat, null),
                    (5, '현금', cash, null), (6, '카드', card, null), (7, '외상', cre_amt, null), (8, '외상수금', cre_rcv, null),
                    (9, '예약금', dep, null), (10, '선수금', usedep, null), (11, '상품권', gcard, null), (12, '상품권환불', gc_rep, null),
                    (13, '객수', inwon, null), (14, '객단가', round(amtsum / nullif(inwon, 0), 2), null), (15, '할인', dc, null),
                    (16, '포인트할인', point_dc, null), (17, '봉사료', svc_charge, null),
                    (18, '현금비율', round(cash / nullif(amtsum, 0) * 100, 2), 5), (19, '카드비율', round(card / nullif(amtsum, 0) * 100, 2), 6),
                    (20, '상품권비율', round(gcard / nullif(amtsum, 0) * 100, 2), 11), (21, '외상비율', round(cre_amt / nullif(amtsum, 0) * 100, 2), 7),
                    (22, '서비스', svc, null), (23, '매출취소', salclr, null), (24, '예치금', balance_dc, null), (25, '프로모션할인', prom_dc, null)
                ) l(place, label, value, rate_of)
            ), pair as (
                select place, label, rate_of, coalesce(max(value) filter (where no = 1), 0) as now, coalesce(max(value) filter (where no = 2), 0) as before
                from line group by place, label, rate_of
            )
            select p.label, p.now, p.before, p.rate_of is not null as is_rate, array_position(array[5, 6, 11, 7, 2, 23], p.place) as bar,
                   growth_of(b.now, b.before) as growth
            from pair p
            join pair b on b.place = coalesce(p.rate_of, p.place)
            order by p.place)",
        .fixedOrder = true,
        .excel = "대비기간 별 매출조회(%period%)",
        .sheet = "%period%",
        .charts = {{.name = "Chart1",
                    .label = "label",
                    .series = {{"now", "조회기간"}, {"before", "대비기간"}},
                    .place = "bar"}},
    }},
    .onOpen = blankForm({"label"}),
};

void ShowSaleInquiryForComparisonPeriodForm()
{
    showReport(comparisonPeriod);
}
