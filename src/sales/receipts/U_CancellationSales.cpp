#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Payments cancelled at the till: stores, their payments, the goods of one bill.
void ShowCancellationSalesForm()
{
    const List stores{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명", Name}, {"AMT", "매출취소금액", Money, Sum}},
        .statement = R"(
            select store_idx, s.store_nm, p.amt
            from (select store_idx, sum(pay_amt) as amt from os_pay
                  where cancel_yn = 'Y' and sal_ymd between :from and :to and store_idx = any(:stores) group by 1) p
            join directory.ecm_store_info s using (store_idx)
            order by s.store_nm, store_idx)",
        .key = {"store_idx"},
    };
    const List payments{
        .name = "DBAdvGrid2",
        .title = "취소 영수증",
        .filled = List::ByDoubleClick,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"CAL_TIME", "정산시간", Clock, RowCount},
                    {"UPD_DT", "취소시간", Clock},
                    {"BILL_NO", "영수증번호", Receipt},
                    {"PAY_AMT", "금액", Money, Sum},
                    Column("KIND", "종류", Centre)
                        .named({{"01", "현금"}, {"02", "카드"}, {"03", "외상"}, {"04", "상품권"}})},
        .statement = R"(
            select sal_ymd, sal_seq, m.cal_time, substr(p.upd_dt, 12, 8) as upd_dt, p.bill_no, p.pay_amt, p.pay_kind as kind
            from os_pay p
            cross join lateral (select cal_time from os_master m
                                where (m.store_idx, m.sal_ymd, m.sal_seq) = (p.store_idx, p.sal_ymd, p.sal_seq)
                                order by clr_cd is distinct from '04' limit 1) m
            where store_idx = :store_idx and sal_ymd between :from and :to and p.cancel_yn = 'Y'
            order by sal_ymd, m.cal_time, p.bill_no)",
        .key = {"sal_ymd", "sal_seq", "bill_no"},
    };
    const List goods{
        .name = "DBAdvGrid3",
        .title = "상품 내역",
        .filled = List::ByDoubleClick,
        .columns = {{"KIC_SEND_NM", "상품명", Name},
                    {"QTY", "수량", Count, Sum},
                    {"DC", "할인", Money, Sum},
                    {"UNIT_PRICE", "금액", Money, Sum},
                    {"CANCEL_MSG", "상세내역", Centre.wide(240)},
                    {"CLR_NM", "취소사유", Centre.wide(140)}},
        .statement = R"(
            select concat(case o.ord_gb when 'S' then '(S)' when 'Z' then '(TS)' end, o.kic_send_nm) as kic_send_nm,
                   sum(o.qty) as qty, sum(o.line_menu_dc + o.line_code_dc + o.line_prom_dc) as dc, sum(o.amt) as unit_price,
                   m.cancel_msg, r.clr_nm,
                   row_number() over (partition by o.kic_send_nm, o.ord_gb) > 1 as is_repeated
            from bill_goods o
            left join bill_message m on (m.store_idx, m.sal_ymd, m.sal_seq) = (o.store_idx, o.sal_ymd, o.sal_seq) and m.is_of_cancellation
            left join cancellation_reason r on (r.store_idx, r.sal_ymd, r.sal_seq) = (o.store_idx, o.sal_ymd, o.sal_seq) and r.tbl_sal_seq = 0
            where o.store_idx = :store_idx and o.sal_ymd = :sal_ymd and o.sal_seq = :sal_seq and coalesce(btrim(o.line_clr_cd), '') = ''
            group by o.kic_send_nm, o.ord_gb, m.cancel_msg, r.clr_nm
            order by 1)",
        .totals = {.repeated = "is_repeated"},
        .band = 1,
    };
    showReport({
        .name = "TfmCancellationSales",
        .title = "매출취소 내역",
        .filters = {filter::brand(), filter::store({.object = "OptionStoreNM"}),
                    filter::period({.label = "조회기간", .toObject = "OptionEndDate"})},
        .lists = {stores, exported("[%store_nm%] 매출취소내역", payments), goods},
        .commands = {{Tool::Excel, exportOrSay(1, "엑셀 저장할 데이터가 없습니다.")}},
    });
}
