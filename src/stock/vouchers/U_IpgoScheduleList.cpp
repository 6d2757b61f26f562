#include "stock/vouchers/screens.h"

#include "stock/vouchers/words.h"
#include "subjects/filters.h"

using namespace stock::vouchers;
using grid::Column, grid::Money, grid::Sum;

// Orders that are confirmed and not yet received, in weight units.
void ShowIpgoScheduleListForm()
{
    const List list{
        .name = "AdvStringGrid8",
        .columns = {{"ipgo_pre_date", "예정일", grid::Day},
                    Column("purchase_name", "거래처").width(130).oncePerGroup(),
                    Column("jaje_name", "품명").width(180),
                    {"barcode_no", "바코드", grid::Centre.wide(110)},
                    {"standard_type", "규격", grid::Centre.wide(100)},
                    {"weight_unit", "단위", grid::Centre.wide(56)},
                    {"jaje_qty", "수량", Money, Sum},
                    {"money_sum", "공급가", Money, Sum},
                    {"tax_sum", "부가세", Money, Sum},
                    {"total_sum", "합계액", Money, Sum},
                    {"center_name", "입고장소"}},
        .statement = R"(
            select min(ipgo_pre_date) as ipgo_pre_date, purchase_code, purchase_name, jaje_name, barcode_no, standard_type,
                   weight_unit, sum(jaje_qty) as jaje_qty, sum(money_sum) * :purchase_prices as money_sum,
                   sum(tax_sum) * :purchase_prices as tax_sum, sum(total_sum) * :purchase_prices as total_sum,
                   center_name
            from purchase_voucher_line
            where franchise_idx = :franchise and voucher_type = '1' and jeonpyo_state = 'A' and form_types = '2'
              and balju_date is not null and ipgo_pre_date between :from::date and :to::date
              and (purchase_code = :supplier or :supplier is null) and (center_code = :own_center or :own_center is null)
              and has_text(jaje_name, :name) and (barcode_no = :barcode or :barcode is null)
            group by purchase_code, purchase_name, jaje_code, jaje_name, barcode_no, standard_type, weight_unit, balju_date,
                     center_code, center_name
            order by case :sort when '1' then balju_date end, purchase_code, jaje_code, balju_date, center_code)",
        .breaks = {{"purchase_code"}},
        .totalLabel = "총 합 계",
    };
    showReport({
        .name = "TfmIpgoScheduleList",
        .title = "입고 예정 조회",
        .filters = {filter::period(), supplierChoice("거래처"),
                    filter::choice("sort", "OptionStoreUse", "정렬방식", {{"1", "예정일"}, {"2", "거래처"}}),
                    filter::text("name", "OptionProdName", "품명"),
                    filter::text("barcode", "OptionBarcode", "바코드")},
        .lists = {statusList("입고예정조회", list)},
        .actions = {resetFilters()},
        .searchedBy = {"sort"},
    });
}
