#include "sales/goods/screens.h"
#include "sales/goods/words.h"

#include "platform/ui/look.h"

namespace goods = sales::goods;

static grid::Columns columns()
{
    grid::Columns columns = (goods::numberClassAndName() << goods::priceColumn()) + goods::figures();
    columns[1].field = "LINE_CLASS";
    columns[4].sumOf("LINE_QTY"); // a set counts once, not again with its parts
    return columns;
}

static const QByteArray linesOfSets =
    "select " +
    goods::numberedByClass("l.kic_send_nm, is_component, l.prod_nm, unit_price", "l.prod_l1_cd",
                           "c.prod_l1_nm") +
    R"(,
           c.prod_l1_nm, is_component, l.prod_nm as goods_nm, unit_price,
           case when not is_component then c.prod_l1_nm end as line_class,
           sum(qty) as qty, sum(qty) filter (where not is_component) as line_qty, sum(totamt) as totamt,
           sum(amtsum) as amtsum, sum(pureamt) as pureamt, sum(vat) as vat, sum(dc) as dc, sum(point_dc) as pdc,
           sum(prom_dc) as promdc
    from (select store_idx, sal_ymd, sal_seq from os_order_setitem
          where store_idx = any(:stores) and sal_ymd between :from and :to
          union
          select store_idx, sal_ymd, sal_seq from refunded_bill join os_order_setitem using (store_idx, sal_ymd, sal_seq)
          where store_idx = any(:stores) and count_ymd between :from and :to) b
    cross join lines_of_bill(b.store_idx, b.sal_ymd, b.sal_seq) l
    join pi_1 c on (c.store_idx, c.prod_l1_cd) = (l.store_idx, l.prod_l1_cd)
    join pi_master m on (m.store_idx, m.prod_cd) = (l.store_idx, l.prod_cd)
    where count_ymd between :from and :to and is_valid and (c.prod_l1_nm = :class_1_name or :class_1_name is null)
    group by l.prod_l1_cd, c.prod_l1_nm, l.kic_send_nm, l.prod_nm, unit_price, is_component
    order by 1)";

// All lines of the bills with a set or choice, in red, and what was chosen in them.
static const Report saleInquiryForSetGoods{
    .name = "TfmSaleInquiryForSetGoods",
    .title = "세트/선택 상품 매출조회",
    .filters = {filter::brand(), filter::storeByPicker(), goods::largeClass(), filter::period()},
    .lists = {{
        .name = "AdvStringGrid8",
        .columns = columns(),
        .statement = linesOfSets.constData(),
        .breaks = {{"CLASS", "%prod_l1_nm%"}},
        .totalLabel = "합계",
        .rowStyle =
            [](const db::Row& row) {
                return row.flag("is_component") ? grid::Style() : grid::Style{.text = ui::colour::warning};
            },
        .excel = "세트,선택 상품 매출조회(%period%)",
        .sheet = "%period%",
    }},
};

void ShowSaleInquiryForSetGoodsForm()
{
    showReport(saleInquiryForSetGoods);
}
