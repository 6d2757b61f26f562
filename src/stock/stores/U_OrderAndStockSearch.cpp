#include "common/options.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"

using namespace stock::stores;

void ShowOrderAndStockSearchForm()
{
    const grid::Format quantity = GetQtyDisplayFormat().wide(60);
    showReport(Report{.name = "TfmOrderAndStockSearch",
                      .title = "발주대비 입고현황",
                      .filters = storeFilters() + QList<MakeFilter>{supplierFilter(), lastWeek("발주기간"),
                                                                    useFilter("EditMatUseYN")},
                      .lists = {{.name = "DBAdvGrid1",
                                 .columns = {{"com_in_name", "매입처", Centre},
                                             {"mat_in_name", "자재명"},
                                             {"mat_in_standard", "규격", Text.wide(56)},
                                             {"pimaster_unit_gb_name", "단위", Code},
                                             {"or_m_date", "발주일자", Day},
                                             {"or_c_quamtity", "발주수량", quantity},
                                             {"or_c_money", "발주금액", Amount},
                                             {"or_c_tax", "부가세", Amount},
                                             {"or_c_sum", "합계액", Amount},
                                             {"st_m_date", "입고일자", Day},
                                             {"total_in_qty", "입고수량", quantity},
                                             {"total_in_money", "입고금액", Amount},
                                             {"total_in_tax", "부가세", Amount},
                                             {"total_in_sum", "합계", Amount},
                                             {"gap_qty", "수량차이", quantity}},
                                 .statement = R"(
                       select c.com_in_name, m.mat_in_name, m.mat_in_standard, u.pimaster_unit_gb_name, h.or_m_date, o.*, r.st_m_date,
                              came.*, o.or_c_quamtity - total_in_qty as gap_qty
                       from erp_order_in_master h
                       join erp_order_in_client o using (store_idx, or_statement_cd)
                       join directory.system_option_list u on u.pimaster_unit_gb_cd = o.or_c_unit
                       join erp_material_input m on (m.store_idx, m.mat_in_cd) = (h.store_idx, o.or_c_mat_cd)
                       join erp_company_input c on (c.store_idx, c.com_in_cd) = (h.store_idx, h.or_m_com_cd)
                       left join erp_stockin_master r on (r.store_idx, r.st_or_statement_cd) = (h.store_idx, h.or_statement_cd)
                       cross join lateral (
                           select coalesce(sum(quantity), 0) as total_in_qty, coalesce(sum(money), 0) as total_in_money,
                                  coalesce(sum(tax), 0) as total_in_tax, coalesce(sum(total), 0) as total_in_sum
                           from (select st_c_quamtity, st_c_money, st_c_tax, st_c_sum from erp_stockin_client
                                 where (store_idx, st_or_statement_cd, st_c_cd, st_c_mat_cd) = (o.store_idx, o.or_statement_cd, o.or_c_cd, o.or_c_mat_cd)
                                 union all
                                 select yet_new_c_quamtity, yet_new_c_money, yet_new_c_tax, yet_new_c_sum from erp_yet_stockin_client
                                 where (store_idx, yet_or_statement_cd, yet_c_cd, yet_c_mat_cd) = (o.store_idx, o.or_statement_cd, o.or_c_cd, o.or_c_mat_cd)
                                   and yet_state = '입고완료') parts (quantity, money, tax, total)) came
                       where h.store_idx = :store and h.or_m_date >= :from::date and h.or_m_date < :to::date + 1
                         and is_meant(c.com_in_cd, c.com_in_name, :supplier, :supplier_names) and (m.mat_in_use_yn = :use or :use is null)
                       order by h.or_statement_cd, o.or_c_cd)",
                                 .key = {"or_statement_cd", "or_c_cd"},
                                 .excel = "발주대비입고현황(%today%)",
                                 .sheet = "From_%from%_To_%to%"}},
                      .commands = {{Tool::Excel, exportUnopened()}},
                      .searchButton = "BtnSearch",
                      .fillsAtOnce = true});
}
