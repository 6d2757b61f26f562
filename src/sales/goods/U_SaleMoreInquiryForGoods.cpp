#include "sales/goods/screens.h"
#include "sales/goods/words.h"

namespace goods = sales::goods;

using grid::Column, grid::Money, grid::Sum;

static constexpr grid::Format share(int places)
{
    return grid::Money.places(places).wide(56);
}

// 구성비 is measured against all bills of the stores, the cancelled ones too, less the refunds.
static const QByteArray goodsWithPayments =
    "select " + goods::numberedByClass("goods_nm, bcd_no, unit_price") + R"(,
           *, amtsum - vat as pureamt, cash + card as paid,
           coalesce(round((cash + card) * 100 / nullif(total, 0), 2), 0) as totalper
    from (select prod_l1_cd, prod_l1_nm, goods_nm, bcd_no, unit_price, sum(qty) as qty, sum(totamt) as totamt,
                 sum(amtsum) as amtsum, sum(vat) as vat, sum(dc) as dc, sum(pdc) as pdc, sum(promdc) as promdc,
                 round(sum(cash)) as cash, round(sum(card)) as card,
                 coalesce(round(sum(cash) * 100 / nullif(round(sum(cash + card), 6), 0), 1), 0) as cashper,
                 coalesce(round(sum(card) * 100 / nullif(round(sum(cash + card), 6), 0), 1), 0) as cardper
          from goods_sales(:stores, :from, :to, components => 'counted', large => :class_1_name)
          where strpos(present_nm, :name) > 0 or :name is null
          group by 1, 2, 3, 4, 5) goods
    cross join (select sum(signed(sign, sal_amt)) as total from counted_bill
                where store_idx = any(:stores) and count_ymd between :from and :to and (sign > 0 or clr_cd is null)) bills
    order by 1)";

// Goods with their part of the cash and card payments of their bills.
static const Report saleMoreInquiryForGoods{
    .name = "TfmSaleMoreInquiryForGoods",
    .title = "상품 별 결제 별 매출조회",
    .filters = {filter::brand(), filter::storeByPicker(), goods::largeClass(), filter::period(),
                goods::name(goods::NameBox::WithStore)},
    .lists = {{
        .name = "AdvStringGrid8",
        .title = "상품별 결제 별 매출조회",
        .columns =
            (goods::numberClassAndName() << goods::barcodeColumn() << goods::priceColumn()) +
            goods::figuresWithoutPromotion() +
            grid::Columns{{"CASH", "현금", Money, Sum},
                          Column("CASHPER", "현금비율", share(1)).ratio("CASH", "PAID", 100).footed("0"),
                          {"CARD", "카드", Money, Sum},
                          Column("CARDPER", "카드비율", share(1)).ratio("CARD", "PAID", 100).footed("0"),
                          {"PAID", "합계", Money, Sum},
                          {"TOTALPER", "구성비", share(2), Sum},
                          goods::figures().last()},
        .statement = goodsWithPayments.constData(),
        .breaks = {{"CLASS", "%prod_l1_nm%"}},
        .totalLabel = "합계",
        .excel = "상품별매출조회(%period%)",
        .sheet = "%period%",
    }},
};

void ShowSaleMoreInquiryForGoodsForm()
{
    showReport(saleMoreInquiryForGoods);
}
