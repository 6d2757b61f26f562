#include "stock/centres/screens.h"
#include "stock/centres/words.h"

using namespace stock::centres;
using grid::Money;

// "현재수량" is the net of the period, no stock.
ReportScreen* ShowStoreGoodJegoForm()
{
    return showReport({
        .name = "TfmStoreGoodJego",
        .title = "매장 재고 현황 (레시피)",
        .filters = {filter::period({.label = "기간 검색", .toObject = "OptionEndDate", .firstDay = -1}),
                    brandByLogin(), oneStore({.missing = {}}), materialName()},
        .lists = {{.name = "DBAdvGrid3",
                   .title = "목록",
                   .columns = {{"jaje_name", "자재명", grid::Text.wide(160)},
                               {"standard_type", "규격"},
                               {"weight_unit", "단위", grid::Centre.wide(56)},
                               {"ipgo_qty", "입고수량", Money},
                               {"ipgo_sum", "입고금액", Money},
                               {"chulgo_qty", "판매수량", Money},
                               {"chulgo_sum", "판매금액", Money},
                               {"bchulgo_qty", "반품수량", Money},
                               {"bchulgo_sum", "반품금액", Money},
                               {"disuse_qty", "폐기수량", Money},
                               {"disuse_sum", "폐기금액", Money},
                               {"curr_qty", "현재수량", Money},
                               {"curr_sum", "현재금액", Money}},
                   .statement = R"(
                       select s.*, m.jaje_name, m.standard_type, m.weight_unit,
                              ipgo_qty - chulgo_qty - bchulgo_qty - disuse_qty as curr_qty,
                              ipgo_sum - chulgo_sum - bchulgo_sum - disuse_sum as curr_sum
                       from (select jaje_code, sum(ipgo_qty) as ipgo_qty, sum(ipgo_sum) as ipgo_sum,
                                    sum(chulgo_qty) as chulgo_qty, sum(chulgo_sum) as chulgo_sum,
                                    sum(bchulgo_qty) as bchulgo_qty, sum(bchulgo_sum) as bchulgo_sum,
                                    sum(disuse_qty) as disuse_qty, sum(disuse_sum) as disuse_sum
                             from erp_store_goods_day_sum
                             where store_idx = :store and base_day between :from::date and :to::date
                             group by jaje_code) s
                       join ecm_jaje_master m using (jaje_code)
                       where m.franchise_idx = :franchise and has_plain_text(m.jaje_name, :name)
                       order by m.jaje_name, jaje_code)",
                   .key = {"jaje_code"},
                   .excel = "매장재고현황_(%from%_%to%)",
                   .sheet = "%from%_%to%",
                   .excelToReport = true}},
    });
}
