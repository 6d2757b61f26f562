#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Count, grid::Money;

// A week from Sunday to Saturday: any day that is chosen as its beginning stands for its week.
static MakeFilter week(const PeriodFilter::Options& options)
{
    struct Week : PeriodFilter {
        Week(FilterBar& bar, const Options& options) : PeriodFilter(bar, options)
        {
            Week::moved(First);
            setOpen(Last, false);
        }
        void moved(End) override
        {
            const QDate sunday = from().addDays(-(from().dayOfWeek() % 7));
            setPeriod(sunday, sunday.addDays(6));
        }
    };
    return [options](FilterBar& bar) { return new Week(bar, options); };
}

// Two weeks, day against day. 평균 is the mean of the seven values.
static const Report weekdays{
    .name = "TfmSaleInquiryForWeekday",
    .title = "요일 별 대비기간 매출 조회",
    .filters = {filter::brand(), filter::storeByPicker(), week({.toObject = "OptionEndDate"}),
                week({.label = "대비일자",
                      .fromObject = "OptionStartDate1",
                      .toObject = "OptionEndDate1",
                      .from = "before_from",
                      .to = "before_to",
                      .firstDay = -7})},
    .lists = {{
        .name = "AdvStringGrid6",
        .title = "매장 목록",
        .columns = {{"WEEKDAY", "요일", grid::Centre},
                    {"AMTSUM", "조회기간|매출합계", Money},
                    {"VAT", "조회기간|부가세", Money},
                    {"CNT", "조회기간|영수건", Count},
                    {"CNTAMT", "조회기간|영수단가", Money},
                    {"INWON", "조회기간|고객수", Count},
                    {"INWONAMT", "조회기간|객단가", Money},
                    {"BEFORE_AMTSUM", "대비기간|매출합계", Money},
                    {"BEFORE_VAT", "대비기간|부가세", Money},
                    {"BEFORE_CNT", "대비기간|영수건", Count},
                    {"BEFORE_CNTAMT", "대비기간|영수단가", Money},
                    {"BEFORE_INWON", "대비기간|고객수", Count},
                    {"BEFORE_INWONAMT", "대비기간|객단가", Money},
                    {"GROWTH", "신장율", Growth}},
        .statement = R"(
            with day as (
                select 1 as week, * from sales_of_each_day(:stores, :from, :to)
                union all
                select 2, * from sales_of_each_day(:stores, :before_from, :before_to)
            ), line as (
                select week, extract(dow from day) as place, null as total, weekday, amtsum, vat, qty, qtyamt, inwon, inwonamt from day
                union all
                select week, 7, '평균', null, avg(amtsum), avg(vat), avg(qty), avg(round(qtyamt)), avg(inwon), avg(round(inwonamt))
                from day group by week
                union all
                select week, 8, '합계', null, sum(amtsum), sum(vat), sum(qty), sales_per_unit(sum(amtsum), sum(qty)),
                       sum(inwon), sales_per_unit(sum(amtsum), sum(inwon))
                from day group by week
            )
            select n.total, n.weekday, left(n.weekday, 1) as bar, n.amtsum, n.vat, n.qty as cnt, n.qtyamt as cntamt, n.inwon, n.inwonamt,
                   b.amtsum as before_amtsum, b.vat as before_vat, b.qty as before_cnt, b.qtyamt as before_cntamt,
                   b.inwon as before_inwon, b.inwonamt as before_inwonamt,
                   growth_of(n.amtsum, b.amtsum) as growth
            from line n join line b on b.place = n.place and n.week = 1 and b.week = 2
            order by n.place)",
        .totals = {.total = "total"},
        .fixedOrder = true,
        .excel = "요일 별 대비기간 매출조회(%from%~%to%)",
        .sheet = "%from%~%to%",
        .charts = {{.name = "Chart1",
                    .label = "bar",
                    .series = {{"amtsum", "조회기간"}, {"before_amtsum", "대비기간"}}}},
        .stacked = true,
    }},
    .onOpen = blankForm({"weekday", "total", "bar"}),
};

void ShowSaleInquiryForWeekdayForm()
{
    showReport(weekdays);
}
