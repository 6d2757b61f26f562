#include "stock/vouchers/screens.h"

#include "stock/vouchers/words.h"
#include "subjects/filters.h"

using namespace stock::vouchers;
using grid::Column, grid::Day, grid::Money, grid::Sum;

// Each confirmed order beside what has arrived of it, in weight units.
void ShowBaljuContrastPurchaseForm()
{
    const List list{
        .name = "AdvStringGrid8",
        .columns = {Column("purchase_name", "거래처").width(70),
                    Column("jaje_name", "품명").width(90),
                    Column("standard_type", "규격").width(50),
                    Column("weight_unit", "단위", grid::Centre.wide(44)),
                    {"balju_date", "발주내역|발주일", Day},
                    {"ipgo_pre_date", "발주내역|입고예정일", Day},
                    {"jaje_qty", "발주내역|수량", Money.wide(56), Sum},
                    {"money_sum", "발주내역|공급가", Money.wide(56), Sum},
                    {"tax_sum", "발주내역|부가세", Money.wide(56), Sum},
                    {"total_sum", "발주내역|합계액", Money.wide(56), Sum},
                    Column("ipgo_pre_place", "발주내역|입고예정장소").width(70),
                    {"ipgo_date", "입고내역|일자", Day},
                    {"ipgo_jaje_qty", "입고내역|수량", Money.wide(56), Sum},
                    {"ipgo_money_sum", "입고내역|공급가", Money.wide(56), Sum},
                    {"ipgo_tax_sum", "입고내역|부가세", Money.wide(56), Sum},
                    {"ipgo_total_sum", "입고내역|합계액", Money.wide(56), Sum},
                    Column("ipgo_place", "입고내역|입고장소").width(70),
                    {"totalgap", "발주/입고\n수량차이", Money.wide(56), Sum}},
        .statement = R"(
            select purchase_code, purchase_name, jaje_name, standard_type, weight_unit, balju_date, ipgo_pre_date,
                   min(ipgo_date) as ipgo_date, center_name as ipgo_pre_place, center_name as ipgo_place,
                   concat(:from::date, ' ~ ', :to::date) as days,
                   sum(jaje_qty * ordered) as jaje_qty, sum(money_sum * ordered) * :purchase_prices as money_sum,
                   sum(tax_sum * ordered) * :purchase_prices as tax_sum, sum(total_sum * ordered) * :purchase_prices as total_sum,
                   sum(jaje_qty * received) as ipgo_jaje_qty, sum(money_sum * received) * :purchase_prices as ipgo_money_sum,
                   sum(tax_sum * received) * :purchase_prices as ipgo_tax_sum,
                   sum(total_sum * received) * :purchase_prices as ipgo_total_sum,
                   sum(jaje_qty * (ordered - received)) as totalgap
            from purchase_voucher_line,
            lateral (select (form_types = '1')::integer, (form_types = '2' and ipgo_date is not null)::integer)
                counts (ordered, received)
            where franchise_idx = :franchise and jeonpyo_state in ('A', 'B') and form_types in ('1', '2')
              and balju_date between :from::date and :to::date
              and (purchase_code = :supplier or :supplier is null) and (center_code = :own_center or :own_center is null)
            group by purchase_code, purchase_name, jaje_code, jaje_name, standard_type, weight_unit, purchase_order_idx,
                     balju_date, ipgo_pre_date, center_name
            order by purchase_code, balju_date, jaje_code, purchase_order_idx)",
        .breaks = {{"purchase_code", "%days%  소 계"}},
    };
    showReport({
        .name = "TfmBaljuContrastPurchase",
        .title = "발주대비 매입현황",
        .filters = {filter::period(), supplierChoice("매입처")},
        .lists = {statusList("발주대비매입현황", list)},
        .actions = {resetFilters()},
    });
}
