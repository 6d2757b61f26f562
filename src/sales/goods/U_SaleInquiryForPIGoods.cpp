#include "sales/goods/screens.h"
#include "sales/goods/words.h"

namespace goods = sales::goods;

using grid::Money, grid::Sum;

// One row and one bar for each large class.
static const Report saleInquiryForPIGoods{
    .name = "TfmSaleInquiryForPIGoods",
    .title = "상품 분류 별 매출",
    .filters = {filter::brand(), filter::storeByPicker(), goods::sinceYesterday()},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {grid::Column("PROD_L1_NM", "분류명", grid::Centre).styled([](const db::Row&) {
                        return grid::Style{.bold = true};
                    }),
                    {"QTY", "매출수량", goods::CentredCount, Sum},
                    {"TOTAMT", "총매출", Money, Sum},
                    {"AMTSUM", "매출합계", Money, Sum},
                    {"PUREAMT", "순매출", Money, Sum},
                    {"VAT", "부가세", Money, Sum},
                    {"DC", "할인합계", Money, Sum},
                    {"RATE", "매출합계 비율", grid::Money.places(1).centred()}},
        // The rate is what the discounts leave of the amount, with what was given away on both sides.
        .statement = R"(
            select prod_l1_cd, prod_l1_nm, sum(qty) as qty, sum(totamt) as totamt, sum(amtsum) as amtsum,
                   sum(amtsum - vat) as pureamt, sum(vat) as vat, sum(dc + pdc + promdc) as dc,
                   coalesce(round(sum(amtsum + svc) * 100 / nullif(sum(amt + svc), 0), 1), 0) as rate
            from goods_sales(:stores, :from, :to, 'loose lines')
            group by 1, 2 order by 1, 2)",
        .fixedOrder = true,
        .excel = "상품 분류별 매출조회(%period%)",
        .sheet = "%period%",
        .charts = {{.name = "DBChart1",
                    .title = "대그룹 별 매출",
                    .label = "PROD_L1_NM",
                    .series = {{"AMTSUM"}},
                    .marks = true}},
    }},
};

void ShowSaleInquiryForPIGoodsForm()
{
    showReport(saleInquiryForPIGoods);
}
