#include "common/dm.h"
#include "sales/days/bill_list.h"
#include "sales/days/store_sales.h"
#include "subjects/deposits.h"

namespace sales::days {

using grid::Centre, grid::Column, grid::Count, grid::Moment, grid::Money, grid::Sum;

// The receipt of the bill under the cursor or, from the deposit column, the customer's deposit.
static void openBill(ReportScreen& screen, const db::Row& bill, const QByteArray& field)
{
    if (field != "BALANCE_DC") {
        showReceipt({.store = bill.text("store_idx"),
                     .day = bill.text("sal_ymd"),
                     .number = bill.text("bill_no"),
                     .time = bill.text("upd_dt"),
                     .cashier = bill.text("upd_empno"),
                     .sequence = bill.integer("sal_seq"),
                     .net = bill.decimal("pureamt"),
                     .tax = bill.decimal("vat"),
                     .serviceCharge = bill.decimal("svc_charge"),
                     .total = bill.decimal("amtsum")},
                    &screen);
        return;
    }
    if (bill.decimal("balance_dc").isZero() || !IsServerConnected()) return;
    try {
        const QString customer = tenant().value("select cust_cd from cs_balance where store_idx = :store and "
                                                "sal_ymd = :day and sal_seq = :sequence",
                                                {{"store", bill.text("store_idx")},
                                                 {"day", bill.text("sal_ymd")},
                                                 {"sequence", bill.integer("sal_seq")}});
        showCustomerDeposit(screen, bill.text("store_idx"), customer);
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

// One row for each bill; bills of earlier days that were refunded on this day follow as negative rows. A bill
// counts through its valid payments, whatever its cancel code says, unless a valid one has the same number.
// With gift cards, sales have no cancel code and tables just their names.
static Report billList(const char* name, const QString& title, bool hasGiftCards)
{
    const grid::Columns columns{{"NO", "NO", Count},
                                {"BILL_NO", "영수증번호", Centre.wide(132), grid::RowCount},
                                {"SAL_DT", "주문시간", Moment},
                                {"UPD_DT", "결재시간", Moment},
                                Column("MTIME", "체류시간", Centre).sortedBy("stay"),
                                {"TBL_NO", "테이블NO", Centre},
                                {"PAY_KIND", "구분", Centre.wide(50)},
                                {"SAL_AMT", "총매출", Money, Sum},
                                {"AMTSUM", "매출합계", Money, Sum},
                                {"PUREAMT", "순매출", Money, Sum},
                                {"VAT", "부가세", Money, Sum},
                                {"DC", "할인", Money, Sum},
                                {"TOT_INWON", "객수", Count, Sum},
                                {"CASH", "현금매출", Money, Sum},
                                {"CARD", "카드매출", Money, Sum},
                                {"CARD_TYPE", "카드사", Centre},
                                {"GCARD", "상품권", Money, Sum},
                                {"GC_REP", "상품권환불", Money, Sum},
                                {"CRE_AMT", "외상", Money, Sum},
                                {"SVC", "서비스", Money, Sum},
                                {"ORDNM", "주문자", Centre},
                                {"CALNM", "계산자", Centre},
                                {"POINT_DC", "포인트할인", Money, Sum},
                                {"SVC_CHARGE", "봉사료", Money, Sum},
                                {"BALANCE_DC", "예치금", Money, Sum},
                                {"PROM_DC", "프로모션할인", Money, Sum}};
    return {
        .name = name,
        .title = title,
        .filters = {filter::day(false)},
        .lists = {{
            .name = "DBAdvGrid2",
            .title = "목록",
            .columns = hasGiftCards ? withColumnsAfter(columns, "GCARD", giftCardColumns()) : columns,
            .statement = R"(
                with paid as (
                    select sal_ymd, sal_seq, refund, min(substr(bill_no, 1, 16)) as bill_no, max(card_type) as card_type,
                           max(upd_empno) as upd_empno, upper(max(bigo)) as mark, max(tbl_no) as tbl_no
                    from (select *, 0 as refund from os_pay
                          where store_idx = :store_idx and sal_ymd = :day and cancel_yn = 'N'
                          union all
                          select *, 1 from os_pay
                          where store_idx = :store_idx and bigo = :day and cancel_yn = 'N' and (allpay_yn = 'B' or not :gift_cards)) p
                    group by sal_ymd, sal_seq, refund
                ), bill as (
                    select distinct on (p.refund, f.sal_ymd, f.sal_seq) f.*, p.refund, p.bill_no, p.card_type, p.upd_empno, p.mark, p.tbl_no as paid_tbl_no,
                           case p.refund when 1 then -1 else 1 end as side,
                           extract(epoch from written_moment(f.upd_dt) - written_moment(f.sal_dt))::integer as stay,
                           (select max(t.tbl_nm) from ti_master t where t.store_idx = f.store_idx and t.tbl_no = f.tbl_no) as tbl_nm
                    from paid p
                    join sale_figure f on f.store_idx = :store_idx and f.sal_ymd = p.sal_ymd and f.sal_seq = p.sal_seq and f.sign = 1
                    where exists (select from ti_master t where t.store_idx = f.store_idx and t.tbl_no = f.tbl_no)
                      and (f.clr_cd is null or p.refund = 1 or not :gift_cards)
                    order by p.refund, f.sal_ymd, f.sal_seq, f.clr_cd is not distinct from '04'
                )
                select row_number() over (order by refund, upd_dt, sal_seq) as no, bill_no, sal_dt, upd_dt,
                       stay, stay / 60 || '분' || stay % 60 || '초' as mtime,
                       case when :gift_cards then tbl_nm
                            when mark = 'ORDER_PICK'
                                then (select fn_get_smart_header_info(paid_tbl_no, max(h.servicecode), max(h.servicename))
                                      from os_smart_header h
                                      where h.store_idx = b.store_idx and h.sal_ymd = b.sal_ymd and h.sal_seq = b.sal_seq)
                            when mark = 'SPIDERDELIVERY'
                                then coalesce(fn_get_spider_info(store_idx, sal_ymd, sal_seq, 'ORDER_APP_KIND'), tbl_nm)
                            when length(paid_tbl_no) >= 4 and paid_tbl_no > '1000' then '배달'
                            else tbl_nm
                       end as tbl_no,
                       case when refund = 1 then '반품'
                            when cash > 0 and card > 0 then '현/카'
                            when cash > 0 and gcard_only > 0 then '현/상'
                            when cash > 0 and cre_amt > 0 then '현/외'
                            when card > 0 and gcard_only > 0 then '카/상'
                            when card > 0 and cre_amt > 0 then '카/외'
                            when gcard_only > 0 and cre_amt > 0 then '외/상'
                            when cash > 0 then '현금'
                            when card > 0 then '카드'
                            when gcard_only > 0 then '상품권'
                            when cre_amt > 0 then '외상'
                            when cash = 0 and card = 0 and gcard_only = 0 and cre_amt = 0 then '현금'
                       end as pay_kind,
                       side * amt as sal_amt, side * amtsum as amtsum, side * pureamt as pureamt, side * vat as vat, side * dc as dc,
                       side * inwon as tot_inwon, side * cash as cash, side * card as card, card_type, side * (gcard_only - used) as gcard,
                       side * used as gift_card_use_amt, side * refunded as gift_card_ref_amt,
                       side * gc_rep as gc_rep, side * cre_amt as cre_amt, side * svc as svc,
                       (select max(emp_nm) from ei_employee e where e.store_idx = b.store_idx and e.emp_no = b.ord_empno) as ordnm,
                       (select max(emp_nm) from ei_employee e where e.store_idx = b.store_idx and e.emp_no = b.upd_empno) as calnm,
                       side * point_dc as point_dc, side * svc_charge as svc_charge, side * balance_dc as balance_dc,
                       side * prom_dc as prom_dc,
                       refund, store_idx, sal_ymd, sal_seq, upd_empno
                from bill b
                cross join lateral (select coalesce(sum(use_point) filter (where type = '91'), 0) as used,
                                           coalesce(sum(use_point) filter (where type = '74'), 0) as refunded
                                    from os_associates a
                                    where :gift_cards and (a.store_idx, a.sal_ymd, a.sal_seq) = (b.store_idx, b.sal_ymd, b.sal_seq)
                                      and a.cancel_yn = 'N') g
                order by refund, upd_dt, sal_seq)",
            .sortedWithin = "refund",
            .frozen = 2,
            .excel = "금일 상세 매출조회(%day%)",
            .sheet = "%day%",
            .onRow = openBill,
        }},
        .actions = {exportButton("BtnExcel", "엑셀"),
                    {"bsSkinButton3", "영수증 미리보기",
                     [](ReportScreen& screen) {
                         if (const auto bill = screen.rowWanted())
                             openBill(screen, *bill, screen.grid().currentField());
                     }},
                    closeButton("bsSkinButton1")},
        .given = {{"gift_cards", hasGiftCards}},
        .searchButton = "bsSkinButton2",
    };
}

void showBillList(ReportScreen& owner, const db::Row& row, Payments payments)
{
    static const Report plain = billList("TfmSaleInquiryForTodayDetail", "금일 매출조회 상세", false);
    static const Report gift = billList("TfmSaleInquiryForTodayDetail4", "금일 매출조회 상세 4", true);
    showStoreDetail(owner, row, payments == Payments::WithGiftCards ? gift : plain, "매출상세 내역 입니다.");
}

static const Report customerDeposit{
    .name = "TfmSaleInqueryForTodayCB",
    .title = "예치금 확인",
    .filters = {},
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "매장 목록",
                  .columns = depositBalanceColumns(),
                  .statement = R"(
                      select b.store_idx, s.store_nm, b.cust_cd, m.cust_nm, m.cp_no, b.balance_sum
                      from cs_balance_sum b
                      join directory.ecm_store_info s on s.store_idx = b.store_idx
                      left join ms_master m on m.store_idx = b.store_idx and m.cust_cd = b.cust_cd
                      where b.store_idx = :store_idx and b.cust_cd = :cust_cd
                        and exists (select from cs_balance c
                                    where c.store_idx = b.store_idx and c.cust_cd = b.cust_cd and c.cancel_yn = 'N')
                      order by m.cust_nm)",
                  .key = {"store_idx", "cust_cd"},
              },
              {
                  .name = "DBAdvGrid2",
                  .filled = List::ByDoubleClick,
                  .columns = depositMovementColumns(grid::NoFooter),
                  .statement = R"(
                      select sal_ymd, balance_seq, balance_amt, upd_dt, bigo,
                             deposit_movement(balance_type) as balance_type
                      from cs_balance
                      where store_idx = :store_idx and cust_cd = :cust_cd and cancel_yn = 'N'
                      order by upd_dt)",
                  .band = 1,
              }},
    .actions = {{"BtnClose", "닫기", [](ReportScreen& screen) { screen.close(); }}},
    .searchButton = nullptr,
};

void showCustomerDeposit(ReportScreen& owner, const QString& store, const QString& customer)
{
    const db::Row about = tenant()
                              .query("select :store::text as store_idx, :customer::text as cust_cd",
                                     {{"store", store}, {"customer", customer}})
                              .first();
    ReportScreen* deposit = owner.openDetail(customerDeposit, about, "cust_cd");
    if (!deposit) return;
    deposit->setWindowModality(Qt::WindowModal);
    deposit->show();
    deposit->search();
}

} // namespace sales::days
