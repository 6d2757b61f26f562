#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Bills that were returned, on the day of their return: the goods of a store, or those of one receipt.

static List returningStores()
{
    return {
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명", Name}, {"PAY_AMT", "반품금액", Money, Sum}},
        .statement = R"(
            select store_idx, s.store_nm, p.pay_amt
            from (select store_idx, sum(pay_amt) as pay_amt from os_pay
                  where cancel_yn = 'Z' and sal_ymd between :from and :to and store_idx = any(:stores) group by 1) p
            join directory.ecm_store_info s using (store_idx)
            order by s.store_nm, store_idx)",
        .key = {"store_idx"},
    };
}

// Without a `:receipt` the goods stand under each payment of their bill, and always under each reason.
static List returnedGoods()
{
    const List list{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = {{"UPD_DT", "반품시간", Moment},
                    {"BILL_NO", "반품영수증", Receipt, RowCount},
                    {"POS_NO", "포스번호", Clock},
                    {"CLR_NM", "반품사유"},
                    {"KIC_SEND_NM", "상품명", Name},
                    {"QTY", "수량", Count, Sum},
                    {"DC", "할인", Money, Sum},
                    {"AMT", "금액", Money, Sum},
                    {"CANCEL_MSG", "상세내역", Centre.wide(240)}},
        .statement = R"(
            select l.upd_dt, bill_no, l.pos_no, r.clr_nm, l.kic_send_nm, sum(l.qty) as qty, sum(l.dc) as dc, sum(l.amt) as amt, m.cancel_msg,
                   row_number() over (partition by l.sal_ymd, l.sal_seq, l.pos_no, l.is_component, l.kic_send_nm) > 1 as is_repeated
            from returned_line l
            left join (select distinct bill_no, cancel_msg from os_cancel_msg where store_idx = :store_idx) m using (bill_no)
            left join lateral (select distinct clr_nm from cancellation_reason r
                               where (r.store_idx, r.sal_ymd, r.sal_seq) = (l.store_idx, l.sal_ymd, l.sal_seq)) r on true
            where l.store_idx = :store_idx and l.return_ymd between :from and :to
              and (l.receipt = :receipt and l.is_first_payment or :receipt is null)
            group by l.upd_dt, bill_no, l.sal_ymd, l.sal_seq, l.pos_no, l.is_component, l.kic_send_nm, r.clr_nm, m.cancel_msg
            order by l.upd_dt, bill_no, l.kic_send_nm)",
        .totals = {.repeated = "is_repeated"},
        .band = 1,
    };
    return exported("반품내역", list);
}

void ShowSaleReturnInfoForm()
{
    showReport({
        .name = "TfmSaleReturnInfo",
        .title = "반품내역 조회",
        .filters = storesAndPeriod(),
        .lists = {returningStores(), returnedGoods()},
        .given = {{"receipt", QString()}},
    });
}

void ShowSaleReturnBillInfoForm()
{
    const List receipts{
        .name = "DBAdvGrid3",
        .filled = List::ByDoubleClick,
        .columns = {{"BILL_NO", "영수증번호", Receipt}, {"AMT", "금액", Money, Sum}},
        .statement = R"(
            select receipt, receipt as bill_no, sum(amt) as amt
            from returned_line
            where store_idx = :store_idx and return_ymd between :from and :to and is_first_payment
            group by receipt, sal_ymd, sal_seq order by receipt)",
        .key = {"receipt"},
    };
    showReport({
        .name = "TfmSaleReturnBillInfo",
        .title = "영수증별 반품내역",
        .filters = storesAndPeriod(),
        .lists = {returningStores(), receipts, returnedGoods()},
    });
}
