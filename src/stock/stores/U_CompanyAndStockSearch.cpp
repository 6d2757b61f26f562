#include "common/login.h"
#include "common/options.h"
#include "platform/ui/message.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"

using namespace stock::stores;

void ShowCompanyAndStockSearchForm()
{
    if (GetLoginType() == ltVendor) return ShowMsg("권한이 없습니다.");
    const QDate today = QDate::currentDate();
    const auto largeClasses = [](const FilterBar& bar) {
        return Choices{{"", "선택하세요"}} + classChoices(bar.codeOf("store"), Sorted::ByName);
    };
    constexpr grid::Format rate = Amount.unit(" %").wide(64);
    showReport(
        Report{.name = "TfmCompanyAndStockSearch",
               .title = "거래처별 매입현황",
               .filters = storeFilters("가맹점을 선택해주십시오.") +
                          QList<MakeFilter>{supplierFilter("매입처"),
                                            filter::period({.label = "입고일자",
                                                            .toObject = "OptionEndDate",
                                                            .firstDay = 1 - today.day(),
                                                            .lastDay = today.daysInMonth() - today.day()}),
                                            filter::choice("class_1", {.object = "OptionLarge",
                                                                       .label = "대분류",
                                                                       .choices = largeClasses,
                                                                       .after = "store"}),
                                            filter::text("name", "OptionMaterialName", "상품명")},
               .lists = {{.name = "MasterGrid",
                          .columns = {{"com_in_name", "거래처명", Text.wide(100)},
                                      {"mat_class_name", "대분류", Text.wide(70)},
                                      {"mat_in_name", "품명", Text.wide(90)},
                                      {"or_c_standard", "규격", Text.wide(50)},
                                      {"st_c_quamtity", "수량", GetQtyDisplayFormat().wide(56), Sum},
                                      {"or_c_cost", "매입단가", Amount, Sum},
                                      {"st_c_money", "매입가", Amount, Sum},
                                      {"st_c_tax", "부가세", Amount, Sum},
                                      {"st_c_sum", "매입합계", Amount, Sum},
                                      {"or_c_sale_cost", "판매단가", Amount, Sum},
                                      {"or_c_sale_money", "판매가", Amount, Sum},
                                      {"or_c_sale_tax", "부가세", Amount, Sum},
                                      {"or_c_sale_sum", "판매합계", Amount, Sum},
                                      {"or_sale_margin", "매출이익", Amount, Sum},
                                      Column("or_sale_rate", "이익율", rate)
                                          .ratio("or_sale_margin", "or_c_sale_sum", 100)
                                          .footed("0")},
                          // Sale amounts are those of what arrived, taxed like the order, or like the
                          // purchase where nothing was ordered: amounts of sheets are rounded. Without a
                          // sale price there is no margin.
                          .statement = R"(
                       select c.com_in_cd, c.com_in_name, m.lname as mat_class_name, m.mat_in_name, m.mat_in_standard as or_c_standard, bought.*,
                              or_c_sale_sum - st_c_sum as or_sale_margin,
                              case when or_c_sale_sum > 0 then (or_c_sale_sum - st_c_sum) / or_c_sale_sum * 100 when or_c_sale_sum <= 0 then 0 end
                                  as or_sale_rate
                       from (select or_m_com_cd, or_c_mat_cd, st_c_cost as or_c_cost, nullif(or_c_sale_cost, 0) as or_c_sale_cost,
                                    sum(st_c_quamtity) as st_c_quamtity, sum(st_c_money) as st_c_money, sum(st_c_tax) as st_c_tax,
                                    sum(st_c_sum) as st_c_sum, sum(s.money) as or_c_sale_money, sum(s.tax) as or_c_sale_tax,
                                    sum(s.total) as or_c_sale_sum
                             from erp_order_in_master h
                             join erp_order_in_client o using (store_idx, or_statement_cd)
                             join erp_stockin_client r
                                 on (r.store_idx, r.st_statement_cd, r.st_c_cd, r.st_c_mat_cd) = (o.store_idx, o.or_statement_cd, o.or_c_cd, o.or_c_mat_cd)
                             left join lateral split_tax(st_c_quamtity * or_c_sale_cost,
                                                         on_top => coalesce(or_c_sale_sum / nullif(or_c_quamtity * or_c_sale_cost, 0),
                                                                            st_c_sum / nullif(st_c_quamtity * st_c_cost, 0)) > 1.05,
                                                         included => case when or_c_sale_sum <> 0 then or_c_sale_tax else st_c_tax end <> 0) s
                                 on or_c_sale_cost <> 0
                             where h.store_idx = :store and or_m_state = '입고완료' and or_m_in_date between :from::date::text and :to::date::text
                             group by 1, 2, 3, 4) bought
                       join erp_company_input c on c.store_idx = :store and c.com_in_cd = or_m_com_cd
                       join find_store_materials(:store, :class_1, name => :name) m on m.mat_in_cd = or_c_mat_cd and m.lname is not null
                       where is_meant(c.com_in_cd, c.com_in_name, :supplier, :supplier_names)
                       order by c.com_in_name, c.com_in_cd, m.lname, m.mat_in_name, or_c_cost)",
                          .breaks = {{"com_in_cd", "합 계"}},
                          .totalLabel = "총 합 계",
                          .excel = "거래처별 매입현황_%store%(%today%)",
                          .sheet = "%today%"}},
               .commands = {{Tool::Excel, exportUnopened()}},
               .search = "검색",
               .searchButton = "BtnSearch",
               .fillsAtOnce = IsStoreLogin(),
               .onOpen = [](ReportScreen& screen) { screen.filters().find("name")->setFocus(); }});
}
