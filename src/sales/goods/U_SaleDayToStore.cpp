#include "sales/goods/screens.h"
#include "sales/goods/words.h"

namespace goods = sales::goods;

using grid::Centre, grid::Money, grid::Sum;

// A refund stands on its own day. The discount here also holds what was paid from a deposit.
static const Report saledayToStore{
    .name = "TfmSaledayToStore",
    .title = "일자별 매장별 상품매출",
    .filters = {filter::brand(), filter::store(), filter::followingStore(filter::goodsClasses()),
                filter::period(), goods::barcode(), filter::text("name", "edtGoods", "상품명"),
                goods::latest()},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "일자별 매장별 매출조회",
        .columns = {{"SAL_YMD", "일자", grid::Day},
                    {"STORE_CD", "점포코드", Centre},
                    {"STORE_NM", "매장명"},
                    {"PROD_CD", "상품코드", Centre},
                    {"SOLD_NM", "상품명", grid::Text.wide(200)},
                    {"QTY", "판매수량", grid::Count, Sum},
                    {"TOTAMT", "총매출액", Money, Sum},
                    {"DC", "할인", Money, Sum},
                    {"AMT", "합계", Money, Sum}},
        .statement = R"(
            select count_ymd as sal_ymd, store_cd, store_nm, sold_nm, prod_cd, sum(qty) as qty, sum(totamt) as totamt,
                   sum(dc + pdc + promdc + balance_dc) as dc, sum(amtsum - balance_dc) as amt
            from goods_sales(:stores, :from, :to, classes => 'goods', by_day => true, latest => :latest, large => :class_1_name,
                             middle => :class_2_name, small => :class_3_name, barcode => :barcode, named => :name)
            group by count_ymd, store_cd, store_nm, sold_nm, prod_cd, store_idx
            order by 1, 2, 3, 4, 5)",
        .excel = "일자별 매장별 상품매출(%period%)",
        .sheet = "SHEET_NAME",
        .excelToReport = true,
    }},
};

void ShowSaledayToStoreForm()
{
    showReport(saledayToStore);
}
