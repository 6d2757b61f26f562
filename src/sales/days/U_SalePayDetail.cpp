#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Centre, grid::Money, grid::Sum;

// The goods of every bill of one store; the first line of each says how it was paid. Refunds follow the
// sales.
static const Report payDetail{
    .name = "TfmSalePayDetail",
    .title = "기간별 상세 매출 조회",
    .filters = {filter::brand(), filter::oneStore("매장을 먼저 선택해주십시오"), filter::period(),
                filter::disabled(filter::openStores())},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"SAL_YMD1", "일자", grid::Day},
                    {"BILL_NO", "영수증번호", Centre.wide(132)},
                    {"PAY_TYPE", "결제수단", Centre},
                    {"PAY_AMT", "결제금액", Money, Sum},
                    {"PROD_CD", "품목코드", Centre.wide(70)},
                    {"KIC_SEND_NM", "품명"},
                    {"QTY", "수량", grid::Quantity.wide(48)},
                    {"UNIT_PRICE", "단가", Money},
                    {"AMT", "합계", Money, Sum},
                    {"PUREAMT", "공급가", Money, Sum},
                    {"VAT", "부가세", Money, Sum},
                    {"DC", "할인", Money, Sum},
                    {"MEMO", "비고", grid::Text.wide(220)}},
        .statement = R"(
            with paid as (
                select sign, count_ymd, sal_ymd, sal_seq, bill_no, pay_kind, sum(pay_amt) as pay_amt,
                       string_agg(concat(case when pay_kind = '02' then coalesce(card_type, '백업단말기')
                                              when card_type is not null then '상품권'
                                              when pay_kind = '01' and card_apv_date is null then '현금'
                                              when pay_kind = '01' then '현금영수증'
                                              when pay_kind = '03' then '외상'
                                              when pay_kind = '04' and card_apv_date is not null then '상품권 현금영수증'
                                              else '상품권' end, '(', pay_amt, ')'), ' ') as memo
                from listed_payment
                where store_idx = :store and count_ymd between :from and :to
                group by 1, 2, 3, 4, 5, 6
            ), bill as (
                select sign, sal_ymd, sal_seq, max(count_ymd) as sal_ymd1, max(substr(bill_no, 1, 16)) as bill_no,
                       sign * sum(pay_amt) as pay_amt, string_agg(memo, ' ' order by bill_no) as memo,
                       case when sign < 0 then '반품'
                            else string_agg(case pay_kind when '01' then '현금' when '02' then '카드' when '03' then '외상' else '상품권' end,
                                            '/' order by bill_no) end as pay_type,
                       row_number() over (order by sign desc, max(count_ymd), max(substr(bill_no, 1, 16)), sal_seq) as bill
                from paid group by 1, 2, 3
            ), line as (
                select b.bill, row_number() over (partition by b.bill order by min(tbl_sal_seq)) as place,
                       prod_cd, kic_send_nm, unit_price, sum(sign * qty) as qty, sum(sign * amt) as amt, sum(sign * vat) as vat,
                       sum(sign * (coalesce(menu_dc, 0) + coalesce(code_dc, 0) + coalesce(point_dc, 0)
                                   + coalesce(balance_dc, 0) + coalesce(prom_dc, 0))) as dc
                from bill b
                join os_order o on o.store_idx = :store and o.sal_ymd = b.sal_ymd and o.sal_seq = b.sal_seq and o.clr_cd is null
                group by b.bill, prod_cd, kic_send_nm, unit_price
                having sum(qty) <> 0
            )
            select l.*, l.amt - coalesce(l.vat, 0) as pureamt, b.sal_ymd1, b.bill_no, b.pay_type, b.pay_amt, b.memo
            from line l left join bill b on b.bill = l.bill and l.place = 1
            order by l.bill, l.place)",
        .fixedOrder = true,
        .excel = "기간별 상세 매출조회(%period%)",
        .sheet = "%period%",
    }},
};

void ShowSalePayDetailForm()
{
    showReport(payDetail);
}
