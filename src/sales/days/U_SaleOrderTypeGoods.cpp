#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;

// All goods of the store against its order types, in the class that they have now. What was sold under a type
// that it no longer has is left out.
static const Report orderTypeGoods{
    .name = "TfmSaleOrderTypeGoods",
    .title = "주문유형별 판매메뉴 내역 조회",
    .filters = {filter::brand(), filter::storeByPicker(chooseStore), filter::period(),
                classesOfStores(1, filter::ClassOrder::ByName, true)},
    .lists = {{
        .name = "AdvStringGrid8",
        .title = "매장 목록",
        .columns = {{"PROD_NM", "상품명", grid::Centre.wide(180)}},
        .across = grid::Across{.by = "type_nm",
                               .caption = "%type_nm%",
                               .values = {{"AMOUNT", "", grid::Money.wide(100), grid::Sum}},
                               .total = "합계",
                               .zeroes = true},
        .heads = "select distinct type_nm from os_order_type_info where store_idx = any(:stores) order by 1",
        .statement = R"(
            select p.prod_cd, p.prod_nm, sold.type_nm, sold.amount
            from pi_master p
            join pi_1 c using (store_idx, prod_l1_cd)
            left join (select store_idx, prod_cd, t.type_nm,
                              sum(signed(sign, amt - line_menu_dc - line_code_dc - line_point_dc)) as amount
                       from counted_bill
                       join bill_order_type t using (store_idx, sal_ymd, sal_seq)
                       join bill_goods using (store_idx, sal_ymd, sal_seq)
                       where store_idx = any(:stores) and count_ymd between :from and :to
                         and clr_cd is distinct from '04' and line_clr_cd is null
                         and t.type_nm in (select type_nm from os_order_type_info where store_idx = any(:stores))
                       group by 1, 2, 3, by_hashing()) sold using (store_idx, prod_cd)
            where p.store_idx = any(:stores) and p.prod_nm <> '공란'
              and (c.prod_l1_cd = :class_1 and c.prod_l1_nm = :class_1_name or :class_1 is null)
            order by p.prod_nm, p.prod_cd)",
        .key = {"prod_cd", "prod_nm"},
        .frozen = 1,
        .excel = "주문유형별 판매메뉴 내역 조회(%period%)",
        .sheet = "%period%",
    }},
};

void ShowSaleOrderTypeGoodsForm()
{
    showReport(orderTypeGoods);
}
