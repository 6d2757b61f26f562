#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// The days on which each store closed its till, in the chosen month and the two before it. Days to come count
// as holidays.
void ShowStoreBusinessDayCountForm()
{
    showReport({
        .name = "TfmStoreBusinessDayCount",
        .title = "매장별 영업일수 조회",
        .filters = {filter::brand(), monthWithWords("조회년도"), filter::openStores()},
        .lists = {{
            .name = "AdvStringGrid8",
            .title = "매장 목록",
            .columns = {{"STORE_NM", "매장명", Name},
                        {"DAYS_1", "%mm_2%월", Money},
                        {"DAYS_2", "%mm_1%월", Money},
                        {"DAYS_3", "%mm%월", Money},
                        {"HOLIDAYS", "휴일", Money},
                        {"SCORE", "영업일 점수", grid::Percent}},
            .statement = R"(
                select s.store_nm, count(c.day) filter (where c.day < p.second) as days_1,
                       count(c.day) filter (where c.day >= p.second and c.day < :from::text) as days_2,
                       count(c.day) filter (where c.day >= :from::text) as days_3,
                       p.days - count(c.day) as holidays, 100.0 * count(c.day) / p.days as score
                from store_scope(:user, :brand, open => :open) s
                cross join (select to_char(first, 'YYYYMMDD') as first, to_char(first + interval '1 month', 'YYYYMMDD') as second,
                                   :to::text::date - first + 1 as days
                            from (select (:from::text::date - interval '2 months')::date) f (first)) p
                left join lateral (select distinct r.sal_ymd as day from oc_register r
                                   where r.store_idx = s.store_idx and r.sal_ymd between p.first and :to::text
                                     and r.oc_gb = '2' and r.sum_gb = '2') c on true
                group by s.store_idx, s.store_nm, p.days order by s.store_nm, s.store_idx)",
            .excel = "매장별 영업일수 조회(%year%)",
            .sheet = "%year%",
            .excelWhenEmpty = true,
        }},
    });
}
