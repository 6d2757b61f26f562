#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Coupons and other discounts of each store: by day with later refunds taken off, or by receipt as they were
// granted.

static List discounts(const QString& quantity)
{
    const List list{
        .name = "AdvStringGrid8",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명"},
                    {"DC_NM", "할인코드", Centre.wide(110)},
                    {"QTY", quantity, Count, Sum},
                    {"DC", "할인합계", Money, Sum}},
        .statement = R"(
            select l.store_idx, s.store_nm, l.dc_cd, case when l.dc_cd = '0' then '기타' else c.dc_nm end as dc_nm, l.qty, l.dc
            from (select store_idx, dc_cd, sum(qty) as qty, sum(dc) as dc from discount_line
                  where count_ymd between :from and :to and store_idx = any(:stores) and bill_clr_cd is null and (:with_refunds or is_granted)
                  group by 1, 2) l
            join directory.ecm_store_info s on s.store_idx = l.store_idx
            left join dc_code c on (c.store_idx, c.dcgrp_cd, c.dc_cd) = (l.store_idx, '0002', l.dc_cd)
            where l.dc_cd = '0' or c.dc_cd is not null
            order by s.store_nm, l.store_idx, l.dc_cd = '0', l.dc_cd)",
        .key = {"store_idx", "dc_cd"},
        .breaks = {{"store_nm", "소계"}},
        .totalLabel = "합계",
    };
    return exported("할인(쿠폰) 내역", list);
}

// A discount stands under each message of its bill, and counts once.
static List goods(const char* statement)
{
    return {
        .name = "DBAdvGrid1",
        .filled = List::ByDoubleClick,
        .emptiedBySubtotal = true,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"KIC_SEND_NM", "상품명", Name},
                    Column("QTY", "수량", Count).sumOf("counted_qty"),
                    Column("DC", "할인금액", Money).sumOf("counted_dc"),
                    {"CANCEL_MSG", "상세내역", Centre.wide(150)}},
        .statement = statement,
    };
}

void ShowSaleInquiryForCodeForm()
{
    const char* const goodsByDay = R"(
        select l.count_ymd as sal_ymd, l.kic_send_nm, sum(l.qty) as qty, sum(l.dc) as dc, m.cancel_msg,
               sum(l.qty) filter (where coalesce(m.no, 1) = 1) as counted_qty, sum(l.dc) filter (where coalesce(m.no, 1) = 1) as counted_dc
        from discount_line l left join bill_message m using (store_idx, sal_ymd, sal_seq)
        where store_idx = :store_idx and l.dc_cd = :dc_cd and l.count_ymd between :from and :to and l.bill_clr_cd is null
        group by l.count_ymd, l.kic_send_nm, m.cancel_msg, l.sign order by 1, 2, l.sign desc, m.cancel_msg)";
    showReport({
        .name = "TfmSaleInquiryForCode",
        .title = "할인(쿠폰) 내역",
        .filters = storesAndPeriod(),
        .lists = {discounts("할인수량"), exported("할인(쿠폰)상세내역", goods(goodsByDay))},
        .actions = {exportButton("BtnExcelSub", "상세내역 엑셀전환", 1)},
        .given = {{"with_refunds", true}},
    });
}

void ShowSaleInquiryForBillCodeForm()
{
    const List receipts{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .emptiedBySubtotal = true,
        .columns = {{"BILL_NO", "영수증번호", Receipt},
                    {"QTY", "할인수량", Count, Sum},
                    {"DC", "할인금액", Money, Sum}},
        .statement = R"(
            select *
            from (select sal_ymd, sal_seq, code_dccd, paid_receipt(store_idx, sal_ymd, sal_seq) as bill_no, sum(qty) as qty, sum(dc) as dc
                  from discount_line
                  where store_idx = :store_idx and dc_cd = :dc_cd and count_ymd between :from and :to and is_granted
                  group by store_idx, sal_ymd, sal_seq, code_dccd) b
            where bill_no is not null
            order by sal_ymd, bill_no)",
        .key = {"sal_ymd", "sal_seq", "code_dccd"},
    };
    const char* const goodsOfReceipt = R"(
        select sal_ymd, l.kic_send_nm, sum(l.qty) as qty, sum(l.dc) as dc, m.cancel_msg,
               sum(l.qty) filter (where coalesce(m.no, 1) = 1) as counted_qty, sum(l.dc) filter (where coalesce(m.no, 1) = 1) as counted_dc
        from discount_line l left join bill_message m using (store_idx, sal_ymd, sal_seq)
        where store_idx = :store_idx and sal_ymd = :sal_ymd and sal_seq = :sal_seq and l.dc_cd = :dc_cd and l.is_granted
        group by sal_ymd, l.kic_send_nm, m.cancel_msg order by 1, 2, m.cancel_msg)";
    showReport({
        .name = "TfmSaleInquiryForBillCode",
        .title = "영수증별할인(쿠폰)내역",
        .filters = storesAndPeriod(),
        .lists = {discounts("수량"), receipts, goods(goodsOfReceipt)},
        .given = {{"with_refunds", false}},
    });
}
