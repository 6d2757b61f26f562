#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Centre, grid::Count, grid::Moment, grid::Money, grid::Sum;

// Every line sold by open stores, a block for each bill and for each refund. What belongs to the bill stands
// on its first line alone, so the totals count it once. Bills of unknown tables and lines of unknown goods
// are left out.
static const Report dayDetail{
    .name = "TfmSaleInquiryForDayDetail",
    .title = "일일 상세 매출",
    .filters = {filter::brand(), filter::storeByPicker(chooseStore), filter::period(),
                classesOfStores(2, filter::ClassOrder::AsAtTheTill, false)},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"DEALT_DT", "거래일시", Moment},
                    {"TBL_NM", "테이블", Centre.wide(70)},
                    {"TOT_INWON", "인원수", Count},
                    {"KIND", "구분", Centre.wide(44)},
                    {"PROD_NM", "품명"},
                    {"PROD_CD", "품목코드", Centre.wide(64)},
                    {"PROD_L1_NM", "품목대분류", Centre},
                    {"UNIT", "단위", Centre.wide(40)},
                    {"QTY", "수량", grid::Quantity.wide(48), Sum},
                    {"UNIT_PRICE", "단가", Money},
                    {"AMTSUM", "매출금액", Money, Sum},
                    {"PUREAMT", "금액", Money, Sum},
                    {"VAT", "부가세", Money, Sum},
                    {"SVC", "서비스", Money, Sum},
                    {"DC", "할인금액", Money, Sum},
                    {"BILL_DC", "총할인금액", Money, Sum},
                    {"CUST_CD", "회원코드", Centre},
                    {"CUST_NM", "회원명", Centre},
                    {"CASH", "정산(현금)", Money, Sum},
                    {"CARD", "정산(카드)", Money, Sum},
                    {"SVC_CHARGE", "봉사금액", Money, Sum},
                    {"GCARD", "정산(PAYCO)", Money, Sum},
                    {"KONA", "정산(KONA)", Money, Sum},
                    {"CRE_AMT", "정산(기타)", Money, Sum},
                    {"POINT_DC", "마일리지 사용금액", Money, Sum},
                    {"COUPON", "쿠폰 사용금액", Money, Sum},
                    {"UNPAID", "미수금액", Money, Sum},
                    {"STORE_NM", "매장명"},
                    {"POS_NO", "POS명", Centre.wide(56)},
                    {"EMP_NM", "사원명", Centre},
                    {"CARD_TYPE", "카드사", Centre},
                    {"RECEIPT", "영수증", Centre.wide(230)},
                    {"MEMO", "비고", Centre.wide(50)},
                    {"POINTS", "마일리지 생성금액", Money},
                    {"POINT_SVC", "P서비스", Money, Sum},
                    {"SIZE", "규격", Centre.wide(50)},
                    {"SOLD_DT", "원거래일시", Moment},
                    {"REFUNDED_DT", "반품일시", Moment}},
        .statement = R"(
            with counted as (
                select store_idx, sal_ymd, sal_seq, 1 as sign, null as refund_day from os_master
                where store_idx = any(:stores) and sal_ymd between :from and :to
                union
                select store_idx, sal_ymd, sal_seq, -1, min(count_ymd) from listed_payment
                where store_idx = any(:stores) and count_ymd between :from and :to and sign < 0
                group by 1, 2, 3
            ), bill as (
                select store_idx, sal_ymd, sal_seq, sign, store_nm, tbl_nm, u.cust_cd, u.cust_nm, e.emp_nm, card_type, refunded_dt,
                       row_number() over (order by coalesce(refunded_dt, m.sal_dt), m.sal_dt, receipt, store_idx, sal_seq, sign desc) as bill,
                       coalesce(refunded_dt, m.sal_dt) as dealt_dt, case when sign < 0 then m.sal_dt end as sold_dt,
                       case when sign < 0 then '반품' else '정상' end as kind, concat(receipt, '-', store_idx) as receipt,
                       sign * tot_inwon as tot_inwon, sign * cash as cash, sign * card as card, sign * svc_charge as svc_charge,
                       sign * gcard as gcard, sign * cre_amt as cre_amt, 0 as kona, 0 as coupon, 0 as unpaid,
                       sign * (coalesce(menu_dc, 0) + coalesce(code_dc, 0) + coalesce(balance_dc, 0) + coalesce(prom_dc, 0)) as bill_dc,
                       sign * (select coalesce(sum(points), 0)
                               from ms_point_detail d,
                                    unnest(array[cash_point, cashno_point, card_point, wesang_point, random_point, grade_point]) points
                               where (d.store_idx, d.sal_ymd, d.sal_seq) = (c.store_idx, c.sal_ymd, c.sal_seq)) as points
                from counted c
                join os_master m using (store_idx, sal_ymd, sal_seq)
                join (select store_idx, store_nm from directory.ecm_store_info where store_use = 'Y') s using (store_idx)
                cross join lateral (select max(tbl_nm) as tbl_nm from ti_master t
                                    where t.store_idx = c.store_idx and t.tbl_no = m.tbl_no having count(*) > 0) t
                cross join lateral (select substr(max(bill_no), 1, 16) as receipt, array_agg(bill_no) as bill_nos,
                                           max(upd_empno) as cashier, max(upd_dt) as paid_dt,
                                           max(case pay_kind when '01' then '현금' when '02' then card_type
                                                             when '03' then '외상' when '04' then '상품권' end) as card_type
                                    from os_pay p
                                    where (p.store_idx, p.sal_ymd, p.sal_seq) = (c.store_idx, c.sal_ymd, c.sal_seq) and p.cancel_yn = 'N') p
                cross join lateral (select case when sign < 0 then coalesce(
                                        (select max(z.upd_dt) from os_pay z
                                         where z.store_idx = c.store_idx and z.bill_no = any(p.bill_nos)
                                           and z.sal_ymd = c.refund_day and z.cancel_yn = 'Z'), p.paid_dt) end) r (refunded_dt)
                left join lateral (select cust_cd, cust_nm from ms_master u where u.store_idx = c.store_idx and u.cust_cd = m.cust_cd) u on true
                left join lateral (select emp_nm from ei_employee e where e.store_idx = c.store_idx and e.emp_no = p.cashier) e on true
                where m.clr_cd is distinct from '04'
            ), line as (
                select b.bill, row_number() over (partition by b.bill order by o.tbl_sal_seq) as place, o.pos_no as till,
                       p.prod_nm, o.prod_cd, c.prod_l1_nm, 'EA' as unit, sign * o.qty as qty, o.unit_price, sign * o.vat as vat,
                       sign * net as amtsum, sign * (net - coalesce(o.vat, 0)) as pureamt, sign * discount as dc, sign * o.point_dc as point_dc,
                       case when o.svc_cd is null then 0 when o.ord_gb = 'S' and o.svc_cd <> '02' then sign * o.qty * o.unit_price end as svc,
                       case when o.ord_gb = 'S' and o.svc_cd = '02' then sign * o.qty * o.unit_price end as point_svc
                from bill b
                join os_order o using (store_idx, sal_ymd, sal_seq)
                join pi_master p on p.store_idx = o.store_idx and p.prod_cd = o.prod_cd
                join pi_1 c on c.store_idx = o.store_idx and c.prod_l1_cd = o.prod_l1_cd
                cross join lateral (select coalesce(o.menu_dc, 0) + coalesce(o.code_dc, 0) + coalesce(o.balance_dc, 0)
                                           + coalesce(o.prom_dc, 0)) d (discount)
                cross join lateral (select o.amt - discount - coalesce(o.point_dc, 0)) n (net)
                where o.clr_cd is null and (o.prod_l1_cd = :class_1 or :class_1 is null) and (o.prod_l2_cd = :class_2 or :class_2 is null)
            )
            select l.*, case when l.place = 1 then l.till end as pos_no, null as memo, null as size,
                   dealt_dt, tbl_nm, tot_inwon, kind, bill_dc, cust_cd, cust_nm, cash, card, svc_charge, gcard, kona, cre_amt, coupon,
                   unpaid, store_nm, emp_nm, card_type, receipt, points, sold_dt, refunded_dt
            from line l left join bill b on b.bill = l.bill and l.place = 1
            order by l.bill, l.place)",
        .frozen = 1,
        .fixedOrder = true,
        .excel = "일일상세매출조회(%period%)",
        .sheet = "%period%",
    }},
};

void ShowSaleInquiryForDayDetailForm()
{
    showReport(dayDetail);
}
