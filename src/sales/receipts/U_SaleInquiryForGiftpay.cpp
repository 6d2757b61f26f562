#include "platform/ui/message.h"
#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"
#include "subjects/launchers.h"

using namespace sales::receipts;

// Gift certificates that were taken, the bills behind one kind, and the receipt of a bill. The amounts of a
// bill stand with each of its certificates, and count once.

static void showReceiptOfRow(ReportScreen& screen)
{
    const auto bill = screen.grid().currentRow();
    if (!bill)
        ShowMsg("내역을 선택해 주십시오.");
    else if (launch::showReceipt)
        launch::showReceipt({.store = bill->text("store_idx"),
                             .day = bill->text("sal_ymd"),
                             .number = bill->text("bill_no"),
                             .time = bill->text("upd_dt"),
                             .cashier = bill->text("upd_empno"),
                             .sequence = bill->integer("sal_seq"),
                             .net = bill->decimal("bill_amt") - bill->decimal("bill_vat"),
                             .tax = bill->decimal("bill_vat"),
                             .serviceCharge = bill->decimal("svc_charge"),
                             .total = bill->decimal("bill_amt"),
                             .giftCertificate = bill->text("gift_nm")},
                            &screen);
}

static const List billList{
    .name = "AdvStringGrid8",
    .columns = {{"COUNT_YMD", "일자", Day},
                {"BILL_NO", "영수증번호", Receipt},
                {"SAL_AMT", "총매출액", Money, Sum},
                Column("TOTAMT", "상품권 회수", Money).sumOf("taken"),
                {"GC_REP", "현금 환불", Money, Sum},
                {"CASH", "현금결제", Money, Sum},
                {"CARD", "카드결제", Money, Sum}},
    .statement = R"(
        select count_ymd, bill_no, store_idx, sal_ymd, sal_seq, gift_nm, upd_dt, upd_empno, svc_charge, bill_amt, bill_vat,
               max(sal_amt) as sal_amt, sum(totamt) as totamt, max(gc_rep) as gc_rep, max(cash) as cash, max(card) as card,
               row_number() over bill > 1 as is_repeated, sum(sum(totamt)) over bill as taken
        from certificate_line
        where store_idx = any(:listed_stores) and count_ymd between :from and :to and gift_nm is not distinct from :gift_nm
        group by count_ymd, bill_no, store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, upd_dt, upd_empno, svc_charge, bill_amt, bill_vat
        window bill as (partition by count_ymd, store_idx, sal_ymd, sal_seq)
        order by count_ymd, bill_no)",
    .breaks = {{"count_ymd"}},
    .totals = {.repeated = "is_repeated"},
    .onRow = [](ReportScreen& screen, const db::Row&, const QByteArray&) { showReceiptOfRow(screen); },
};

static const Report billsOfCertificate{
    .name = "TfmSaleinquiryforgiftPayDetail",
    .title = "상품권 상세매출",
    .filters = {filter::disabled(filter::period())},
    .lists = {exported("상품권 매출 상세내역", billList)},
    .actions = {exportButton("BtnExcelSub", "상세내역 엑셀전환", 0),
                {.name = "bsSkinButton3",
                 .caption = "영수증 미리보기",
                 .run = showReceiptOfRow,
                 .shown = [](ReportScreen&) { return bool(launch::showReceipt); }},
                closeButton("BtnClose")},
    .searchButton = nullptr,
};

static void showBills(ReportScreen& screen, const db::Row& certificate, const QByteArray&)
{
    ReportScreen* bills = screen.openDetail(billsOfCertificate, certificate, "picked_store");
    if (!bills) return;
    const auto day = [&](const char* field) {
        return QDate::fromString(certificate.text(field), "yyyyMMdd");
    };
    bills->filters().find<PeriodFilter>()->setPeriod(day("first_day"), day("last_day"));
    bills->setHeadline(screen.expand("%brand% %store% ") + certificate.text("gift_nm") +
                       " 상품권 매출상세 내역 입니다.");
    bills->show();
    bills->search();
}

void ShowSaleInquiryForGiftpayForm()
{
    const MakeFilter certificate =
        filter::followingStore(nameInStores("certificate", "CbGiCode", "상품권명", R"(
        select gift_nm, gift_nm as name from gi_master
        where store_idx = any(:stores)
        group by 1 order by 1)"));
    const List certificates{
        .name = "AdvStringGrid8",
        .title = "*해당 매출 내역을 더블 클릭 하시면 상세 매출을 보실 수 있습니다.",
        .columns = {{"NO", "No", Centre.wide(48)},
                    {"GIFT_NM", "상품권명", Name},
                    {"GIFT_AMT", "상품권금액", Money},
                    {"QTY", "사용매수", Count},
                    {"TOTAMT", "상품권회수액", Money},
                    {"GC_REP", "현금환불액", Money},
                    {"CASH", "현금결제", Money},
                    {"CARD", "카드결제", Money}},
        // Each level sums the bills, not the rows below it. Subtotals take a number too. A row carries what
        // was searched, for the window of its bills.
        .statement = R"(
            select row_number() over (order by level = 3, gift_nm, level, gift_cd, gift_amt) as no,
                   case level when 1 then '소 계' end as subtotal, case level when 3 then '합 계' end as total, gift_nm, gift_amt,
                   sum(qty) as qty, sum(totamt) as totamt, sum(gc_rep) as gc_rep, sum(cash) as cash, sum(card) as card,
                   :stores::text[] as listed_stores, :store::text as picked_store, :from::text as first_day, :to::text as last_day
            from (select grouping(gift_nm, gift_cd) as level, gift_nm, gift_cd, gift_amt, sum(qty) as qty, sum(totamt) as totamt,
                         max(gc_rep) as gc_rep, max(cash) as cash, max(card) as card
                  from certificate_line
                  where store_idx = any(:stores::text[]) and count_ymd between :from::text and :to::text
                    and (gift_nm = :certificate or :certificate is null)
                  group by store_idx, sal_ymd, sal_seq, sign, rollup (gift_nm, (gift_cd, gift_amt))) bill
            group by level, gift_nm, gift_cd, gift_amt
            order by no)",
        .totals = {.total = "total", .subtotal = "subtotal"},
        .onRow = showBills,
    };
    showReport({
        .name = "TfmSaleInquiryForGiftpay",
        .title = "상품권 매출 조회",
        .filters = storesAndPeriod({.onEnter = StoreFilter::Pick, .required = "매장을 선택해주십시오"},
                                   {certificate}),
        .lists = {exported("상품권 매출 조회", certificates)},
    });
}
