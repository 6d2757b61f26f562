#include "sales/goods/screens.h"
#include "sales/goods/words.h"

#include "platform/ui/look.h"

namespace goods = sales::goods;

using grid::Column, grid::Money;

static grid::Style red(const db::Row&)
{
    return {.text = ui::colour::warning};
}

// What the goods earned over their present purchase price. A loss has the rate 0, also in the totals, which
// therefore come from the database.
static const Report saleInquiryForpurchase{
    .name = "TfmSaleInquiryForpurchase",
    .title = "매입가대비상품별매출조회",
    .filters = {filter::brand(), filter::storeByPicker(), goods::largeClass(), filter::period()},
    .lists = {{
        .name = "AdvStringGrid8",
        .title = "매장 목록",
        .columns = (goods::numberClassAndName() << goods::priceColumn()) + goods::figures() +
                   grid::Columns{{"PURTOTAMT", "매입단가", Money},
                                 {"PURAMT", "매입합계", Money},
                                 Column("SALTOT", "매출이익", Money).styled(red),
                                 Column("RATE", "이익율", goods::FinePercent).styled(red)},
        .statement = R"(
            select row_number() over (order by level = 3, prod_l1_nm, prod_l1_cd, level, goods_nm, unit_price) as no,
                   case level when 1 then coalesce(prod_l1_nm, prod_l1_cd) end as subtotal,
                   case level when 3 then '총합계' end as total, *, amtsum - vat as pureamt, amtsum - puramt as saltot,
                   case when amtsum > puramt and amtsum > 0 then round((amtsum - puramt) * 100 / amtsum, 2) else 0 end as rate
            from (select grouping(prod_l1_cd, goods_nm) as level, prod_l1_cd, prod_l1_nm, goods_nm, unit_price,
                         sum(qty) as qty, sum(totamt) as totamt, sum(amtsum) as amtsum, sum(vat) as vat, sum(dc) as dc,
                         sum(pdc) as pdc, sum(promdc) as promdc, sum(purtotamt) as purtotamt, sum(puramt) as puramt
                  from (select prod_l1_cd, prod_l1_nm, goods_nm, unit_price, sum(qty) as qty, sum(totamt) as totamt,
                               sum(amtsum) as amtsum, sum(vat) as vat, sum(dc) as dc, sum(pdc) as pdc, sum(promdc) as promdc,
                               max(purchase_price) as purtotamt,
                               sum(case when is_component then 0 else purchase_price * qty end) as puramt
                        from goods_sales(:stores, :from, :to, 'loose', 'counted', large => :class_1_name)
                        group by 1, 2, 3, 4) goods
                  group by rollup ((prod_l1_cd, prod_l1_nm), (goods_nm, unit_price))
                  having count(*) > 0) list
            order by 1)",
        .totals = {.total = "total", .subtotal = "subtotal"},
        .totalLabel = "총합계",
        .excel = "매입가 대비 상품별 매출조회(%period%)",
        .sheet = "%period%",
    }},
};

void ShowSaleInquiryForpurchaseForm()
{
    showReport(saleInquiryForpurchase);
}
