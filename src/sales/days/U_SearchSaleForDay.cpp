#include "common/choices.h"
#include "common/dm.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;

// Those with bills in the month that is chosen when the store is, also if they have been removed since.
static MakeFilter tillsOfTheMonth()
{
    const auto tills = [](const FilterBar& bar) {
        const Choices all{{"", "전체"}};
        const auto* stores = bar.find<StoreFilter>();
        if (!stores->namesStore() || !IsServerConnected(false)) return all;
        const auto* month = bar.find<MonthFilter>();
        return all + choicesOf(R"(
            select distinct pos_no, pos_no from os_master
            where store_idx = any(:stores) and sal_ymd between :from and :to and pos_no > '' order by 1)",
                               {{"stores", stores->stores()},
                                {"from", *month->value("from")},
                                {"to", *month->value("to")}});
    };
    return filter::choice(
        "pos", {.object = "CbPosNo", .label = "POS번호", .choices = tills, .after = "store", .width = 70});
}

// Every day of a month. 평균 is the mean of the days' values; a month without a positive total has zeroes.
static const Report daysOfMonth{
    .name = "TfmSearchSaleForDay",
    .title = "일 별 매출조회",
    .filters = {filter::month(), filter::brand(filter::BrandFirst::OwnBrands, {.label = "매장선택"}),
                filter::storeByPicker(), tillsOfTheMonth()},
    .lists = {{
        .name = "AdvStringGrid9",
        .title = "일별 목록",
        .columns =
            grid::Columns{{"TM", "매출년월", grid::Day}, {"DAY_OF_WEEK", "요일", grid::Centre.wide(56)}} +
            billsAndGuests(),
        .statement = R"(
            with day as (select * from sales_of_each_day(:stores, :from, :to, :pos)),
            counted as (select * from day where (select sum(amtsum) from day) > 0)
            select 0 as place, null as total, day as tm, to_char(day, 'FMDD') as bar, weekday as day_of_week,
                   amtsum, pureamt, qty, qtyamt, inwon, inwonamt
            from day
            union all
            select 1, '평균', null, null, null, coalesce(avg(amtsum), 0), coalesce(avg(pureamt), 0), coalesce(avg(qty), 0),
                   coalesce(avg(qtyamt), 0), coalesce(avg(inwon), 0), case when sum(inwon) <> 0 then avg(inwonamt) else 0 end
            from counted
            union all
            select 2, '합계', null, null, null, coalesce(sum(amtsum), 0), coalesce(sum(pureamt), 0), coalesce(sum(qty), 0),
                   sales_per_unit(sum(amtsum), sum(qty)), coalesce(sum(inwon), 0), sales_per_unit(sum(amtsum), sum(inwon))
            from counted
            order by place, tm)",
        .key = {"tm"},
        .totals = {.total = "total"},
        .fixedOrder = true,
        .excel = "일별매출(%year%년 %mm%월)",
        .sheet = "%year%년 %mm%월",
        .heading = "%brand% %store% %year%년 %mm%월",
        .charts = {{.name = "DBChart1",
                    .title = "일 별 매출 조회",
                    .label = "bar",
                    .series = {{"amtsum", "매출합계"}}}},
    }},
    .searchButton = "BtnSearchStart",
};

void ShowSearchSaleForDayForm()
{
    showReport(daysOfMonth);
}
