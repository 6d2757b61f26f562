#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// What members paid with points: stores, their receipts, the goods of one. Later refunds are taken off.
void ShowSalePointForm()
{
    const List stores{
        .name = "AdvStringGrid8",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명"},
                    {"GROSS", "총매출", Money, Sum},
                    {"POINT_DC", "포인트 사용", Money, Sum}},
        .statement = R"(
            select store_idx, s.store_nm, sum(b.gross) as gross, sum(b.point_dc) as point_dc
            from (select store_idx, sum(gross) as gross, sum(point_dc) as point_dc from point_use_line
                  where count_ymd between :from and :to and store_idx = any(:stores)
                  group by store_idx, sal_ymd, sal_seq, sign, ord_gb having sum(qty) <> 0) b
            join directory.ecm_store_info s using (store_idx)
            group by 1, 2 order by s.store_nm, store_idx)",
        .key = {"store_idx"},
        .breaks = {{"store_nm", "소계"}},
        .totalLabel = "합계",
    };
    const List receipts{
        .name = "DBAdvGrid1",
        .filled = List::ByDoubleClick,
        .columns = {{"BILL_NO", "영수증번호", Receipt},
                    {"GROSS", "총매출", Money, Sum},
                    {"POINT_DC", "포인트사용", Money, Sum},
                    {"CARD_NO", "카드번호", Centre.wide(110)}},
        .statement = R"(
            select sal_ymd, sal_seq, paid_receipt(store_idx, sal_ymd, sal_seq) as bill_no,
                   (select string_agg(distinct c.card_no, ', ') from os_order o join ms_card c using (store_idx, cust_cd)
                    where (o.store_idx, o.sal_ymd, o.sal_seq) = (l.store_idx, l.sal_ymd, l.sal_seq) and o.point_dc <> 0) as card_no,
                   sum(gross) as gross, sum(point_dc) as point_dc
            from point_use_line l
            where store_idx = :store_idx and count_ymd between :from and :to and line_clr_cd is null
            group by store_idx, sal_ymd, sal_seq order by bill_no)",
        .key = {"sal_ymd", "sal_seq"},
    };
    const List goods{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"KIC_SEND_NM", "상품명", Name},
                    {"QTY", "수량", Count, Sum},
                    {"POINT_DC", "포인트", Money, Sum},
                    {"AMT", "금액", Money, Sum}},
        .statement = R"(
            select sal_ymd, kic_send_nm, sum(qty) as qty, sum(point_dc) as point_dc, sum(amt) as amt
            from point_use_line
            where store_idx = :store_idx and sal_ymd = :sal_ymd and sal_seq = :sal_seq and sign = 1 and line_clr_cd is null
            group by 1, 2 order by 1, 2)",
    };
    showReport({
        .name = "TfmSalePoint",
        .title = "포인트 사용내역",
        .filters = storesAndPeriod(),
        .lists = {stores, exported("포인트 사용내역", receipts), goods},
    });
}
