#include "sales/days/store_sales.h"

namespace sales::days {

using grid::Column, grid::Count, grid::Money, grid::Sum;

// One row for each day on which the store had a bill or a refund. Unlike in the list of stores, only cancel
// code 04 is left out, meal tickets aren't certificates, and a refund takes no change on certificates back.
// What was collected or deposited shows on days with bills only. 매출취소 are the cancelled bills that share
// their number with one that counts.
static const QByteArray daysOfStore = QByteArray(R"(
    with sold as (
        select count_ymd as sal_ymd, bool_or(sign > 0) as has_bills, sum(case when sign > 0 then gc_rep else 0 end) as change_given,
               )") + figureSums + R"(
        from sale_figure
        where store_idx = :store_idx and count_ymd between :from and :to and clr_cd is distinct from '04'
        group by 1
    ), gift as (
        select count_ymd as sal_ymd, sum(gift_card_use_amt) as used, sum(gift_card_ref_amt) as refunded
        from gift_card_figure
        where :gift_cards and store_idx = :store_idx and count_ymd between :from and :to and clr_cd is distinct from '04'
        group by 1
    )
    select d.sal_ymd, cnt as qty, inwon, amt as sal_amt, amtsum, pureamt, vat, cash, card, cre_amt as creamt, svc,
           change_given as gc_rep, dc, point_dc as pdc, svc_charge as svccharge, balance_dc, prom_dc, discounted,
           round(sales_per_unit(discounted, cnt), 1) as mechulamt,
           round(sales_per_unit(discounted, inwon), 1) as inwonamt, soduk, cash - soduk as ncash,
           gcard_only - coalesce(g.used, 0) as gcard, coalesce(g.used, 0) as gift_card_use_amt,
           coalesce(g.refunded, 0) as gift_card_ref_amt, rmamt, rmfamt,
           (select coalesce(sum(rcv_amt), 0) from cs_received r
            where has_bills and r.store_idx = :store_idx and r.sal_ymd = d.sal_ymd and r.cancel_yn = 'N') as rcvamt,
           (select coalesce(sum(c.sal_amt), 0) from os_master c
            where c.store_idx = :store_idx and c.sal_ymd = d.sal_ymd and c.clr_cd = '04'
              and exists (select from os_master v
                          where (v.store_idx, v.sal_ymd, v.sal_seq) = (c.store_idx, c.sal_ymd, c.sal_seq)
                            and v.clr_cd is distinct from '04')) as clramt
    from sold d
    cross join lateral (select amt - dc - coalesce(point_dc, 0)) net (discounted)
    left join gift g using (sal_ymd)
    cross join lateral (select coalesce(sum(amt), 0) as soduk from payment_line
                        where store_idx = :store_idx and count_ymd = d.sal_ymd and is_cash_receipt and is_valid) p
    cross join lateral (select coalesce(sum(tot_amt) filter (where r.sal_ymd = d.sal_ymd), 0) as rmamt,
                               coalesce(sum(tot_amt) filter (where r.newsal_ymd = d.sal_ymd), 0) as rmfamt
                        from rm_master r
                        where has_bills and r.store_idx = :store_idx and d.sal_ymd in (r.sal_ymd, r.newsal_ymd)) r
    order by d.sal_ymd)";

static Report storeDays(const char* name, const QString& title, bool hasGiftCards)
{
    const grid::Columns columns{{"SAL_YMD", "날짜", grid::Day},
                                {"QTY", "매출건수", Count, Sum},
                                Column("MECHULAMT", "매출단가", Money).ratio("DISCOUNTED", "QTY"),
                                {"INWON", "객수", Count, Sum},
                                Column("INWONAMT", "객단가", Money).ratio("DISCOUNTED", "INWON"),
                                {"SAL_AMT", "총매출", Money, Sum},
                                {"AMTSUM", "매출합계", Money, Sum},
                                {"PUREAMT", "순매출", Money, Sum},
                                {"VAT", "부가세", Money, Sum},
                                {"CASH", "현금", Money, Sum},
                                {"NCASH", "현금일반", Money, Sum},
                                {"SODUK", "소득공제", Money, Sum},
                                {"CARD", "카드", Money, Sum},
                                {"GCARD", "상품권", Money, Sum},
                                {"GC_REP", "환불", Money, Sum},
                                {"CREAMT", "외상", Money, Sum},
                                {"RCVAMT", "외상수금", Money, Sum},
                                {"SVC", "서비스", Money, Sum},
                                {"CLRAMT", "매출취소", Money, Sum},
                                {"RMFAMT", "선수금", Money, Sum},
                                {"RMAMT", "예약금", Money, Sum},
                                {"DC", "할인", Money, Sum},
                                {"PDC", "P할인", Money, Sum},
                                {"SVCCHARGE", "봉사료", Money, Sum},
                                {"BALANCE_DC", "예치금", Money, Sum},
                                {"PROM_DC", "프로모션할인", Money, Sum}};
    return {
        .name = name,
        .title = title,
        .filters = {filter::period()},
        .lists = {{
            .name = "DBAdvGrid2",
            .title = "목록",
            .columns = hasGiftCards ? withColumnsAfter(columns, "GC_REP", giftCardColumns()) : columns,
            .statement = daysOfStore.constData(),
            .key = {"sal_ymd"},
            .frozen = 1,
            .excel = "기간별 상세매출조회(%period%)",
            .sheet = "%period%",
        }},
        .actions = {exportButton("BtnExcel", "엑셀"), closeButton("bsSkinButton1")},
        .given = {{"gift_cards", hasGiftCards}},
        .searchButton = "bsSkinButton2",
    };
}

void showStoreDays(ReportScreen& owner, const db::Row& row, Payments payments)
{
    static const Report plain = storeDays("TfmSaleInquiryForPeriodDetail", "기간 별 매출 조회 상세", false);
    static const Report gift = storeDays("TfmSaleInquiryForPeriodDetail4", "기간 별 매출 조회 상세 4", true);
    showStoreDetail(owner, row, payments == Payments::WithGiftCards ? gift : plain,
                    "기간 별 매출 조회 내역 입니다.");
}

} // namespace sales::days
