#include "finance/against_brand.h"
#include "finance/screens.h"

using namespace finance;
using namespace grid;

// Parts of the day stand against the whole brand, classes against its average store. The daily percentage of
// a part of the day is the store's share, not a difference.
void ShowStoreSebuOperationReportForm()
{
    constexpr Format amount = grid::Money.unit(" 원").wide(100);
    const auto percent = [](const char* field, const QString& caption) {
        return Column(field, caption, Percent.wide(84)).formatted([](const db::Row& row) {
            return Percent.unit(row.isNull("is_total") ? " %" : "%");
        });
    };
    showAgainstBrand("TfmStoreSebuOperationReport", "전체 가맹점 대비 매출",
                     {
                         .name = "AdvStringGrid4",
                         .columns =
                             {
                                 Column("SECTION", "", Centre).oncePerGroup(),
                                 {"LABEL", "", Centre.wide(110)},
                                 {"STORE_AMT", "%store_title%|월", amount},
                                 {"STORE_AVG", "%store_title%|일", amount},
                                 {"BRAND_AMT", "전체 가맹점 평균|월", amount},
                                 {"BRAND_AVG", "전체 가맹점 평균|일", amount},
                                 {"GUN_AMT", "전체 가맹점 매출 대비|월", amount},
                                 percent("GUN_AVG", "전체 가맹점 매출 대비|(%)"),
                                 {"GUN_AMT_D", "전체 가맹점 매출 대비|일", amount},
                                 percent("GUN_AVG_D", "전체 가맹점 매출 대비|일(%)"),
                             },
                         .statement = R"(
            with month as (select month_length(:from::text::date) as days),
            part as (
                select label, first_hour, s, round(s / days) as s_day, b, round(b / days) as b_day
                from month,
                     (select label, first_hour, coalesce(sum(of_store), 0) as s, coalesce(sum(of_brand), 0) as b
                      from day_part
                      left join (select opened_hour, sum(of_store) as of_store, sum(of_brand) as of_brand
                                 from bills_against_brand(:stores, :brand, :from, :to) group by 1) h
                          on opened_hour between first_hour and last_hour
                      group by 1, 2) p)
            select 1 as block, 0::numeric as place, 'Y' as is_total, '총 매출' as section, null as label,
                   sum(s) as store_amt, sum(s_day) as store_avg, sum(b) as brand_amt, sum(b_day) as brand_avg,
                   sum(s - b) as gun_amt, percent_of(sum(s - b), sum(b)) as gun_avg,
                   sum(s_day - b_day) as gun_amt_d, percent_of(sum(s_day - b_day), sum(b_day)) as gun_avg_d,
                   (select '00~06시 매출 ' || to_char(sum(net), 'FM999,999,999,999,999') || '원은 포함되지 않았습니다.'
                    from net_bill
                    where store_idx = any(:stores) and count_ymd between :from and :to and opened_hour not between '07' and '24'
                    having sum(net) <> 0) as remark
            from part
            union all
            select 2, first_hour::numeric, null, '시간대 별', label, s, s_day, b, b_day,
                   s - b, round(percent_of(s - b, b)), s_day - b_day, round(percent_of(s_day, b_day)), null
            from part
            union all
            select 3, -s, null, '메뉴 분류', prod_nm, s, round(s / days), round(b), round(b / days),
                   round(s - b), round(percent_of(s - b, b)), round(s / days) - round(b / days), round(percent_of(s - b, b)), null
            from month, classes_against_brand(:stores, :brand, :from, :to) c (prod_nm, s, b)
            where s > 0
            order by block, place, label)",
                         .remark = "remark",
                         .breaks = {{"block", ""}},
                         .rowStyle = totalsInBold,
                         .excel = "전체 가맹점 대비 매출(매장운영보고서)%month%",
                     });
}
