#include "common/login.h"
#include "fixture.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "support/report.h"

#include <QDir>

namespace {

const QList<void (*)()> everyWindow{ShowSearchSaleCardForm,
                                    ShowFreePayReceivedCardForm,
                                    ShowSearchSaleCashDForm,
                                    ShowSearchSaleCashMForm,
                                    ShowSaleInquiryForCodeForm,
                                    ShowSalePointForm,
                                    ShowSaleServiceForm,
                                    ShowSaleInquiryForReceivedForm,
                                    ShowSaleInquiryForReceived_MergeForm,
                                    ShowSaleOrderInfoForm,
                                    ShowSaleInquiryForBillCodeForm,
                                    ShowSaleBillServiceForm,
                                    ShowCSBalanceForm,
                                    ShowGoodsSaleServiceForm,
                                    ShowSaleTaxGoodsForm,
                                    ShowCSBalanceDetailForm,
                                    ShowSaleTicketListForm,
                                    ShowSaleStaffScoreForm,
                                    ShowStoreBusinessDayCountForm,
                                    ShowSaleInquiryForGiftpayForm,
                                    ShowPembaPointForm,
                                    ShowSaleDeliveryforGoodsForm,
                                    ShowSaleDailyForSexAndAgeForm,
                                    ShowSaleInquiryForCustGoodsForm,
                                    ShowCancellationSalesForm,
                                    ShowSaleOrdCancelForm,
                                    ShowSaleReturnInfoForm,
                                    ShowSaleOrdEmpCancelForm,
                                    ShowSaleReturnBillInfoForm,
                                    ShowSaleMirtleTSearchForm,
                                    ShowSaleMirtlePSearchForm,
                                    ShowSaleMirtleGSearchForm,
                                    ShowGiftConSearchForm,
                                    ShowPaycoSearchForm,
                                    ShowSaleInquiryForMobilePayForm};

class EveryWindow : public TillReports {
  protected:
    using TillReports::TillReports;
    // On the last day with sales, as if a user had opened row by row.
    void inEachFilled(const std::function<void(ReportScreen& screen)>& act)
    {
        const QDate today =
            tenant().query("select max(sal_ymd)::date as day from os_order_h").first().date("day");
        for (const auto show : everyWindow) {
            ReportScreen& screen = open(show);
            SCOPED_TRACE(screen.report().name);
            if (auto* period = screen.filters().find<PeriodFilter>()) period->setPeriod(today, today);
            if (auto* day = screen.filters().find<DayFilter>()) day->setDay(today);
            if (auto* month = screen.filters().find<MonthFilter>()) month->setMonth(today);
            screen.search();
            for (int list = 0; list < screen.report().lists.size(); ++list) {
                screen.showTabOf(list);
                const int leader = screen.leaderOf(list);
                for (int line = 0;
                     leader >= 0 && line < screen.grid(leader).lineCount() && !screen.grid(list).lineCount();
                     ++line)
                    drill(screen, leader, line);
            }
            act(screen);
        }
    }
    void expectAllToBeFilled(const std::function<void(const grid::Grid& list)>& look = {})
    {
        inEachFilled([&](ReportScreen& screen) {
            for (int list = 0; list < screen.report().lists.size(); ++list) {
                EXPECT_GT(screen.grid(list).lineCount(), 0) << "list " << list;
                if (look) look(screen.grid(list));
            }
            EXPECT_EQ(test::faultsOf(screen), "");
            test::picture(screen, screen.report().name);
        });
    }
};

struct EveryWindowOfAStore : EveryWindow {
    EveryWindowOfAStore() : EveryWindow("STORE1") {}
};
struct EveryWindowInScope : EveryWindow {
    EveryWindowInScope() : EveryWindow("HEADSTORE") {}
};

} // namespace

TEST_F(EveryWindowOfAStore, FillsEachListAndColumn)
{
    expectAllToBeFilled();
}

TEST_F(EveryWindow, FillsEachListAndColumnAndAddsUpItsAmounts)
{
    QStringList withoutTotal;
    expectAllToBeFilled([&](const grid::Grid& list) { withoutTotal += test::withoutTotal(list); });
    EXPECT_EQ(withoutTotal.join(' '), "상품권금액 포인트사용금액"); // these alone aren't added up
}

TEST_F(EveryWindow, ExportsAnotherListWithEachButton)
{
    inEachFilled([&](ReportScreen& screen) {
        const QStringList folders{workFolder("Excel"), workFolder("Report")};
        for (const QString& folder : folders)
            QDir(folder).removeRecursively();
        const bool hasTool = screen.tools().testFlag(Tool::Excel);
        if (hasTool) screen.command(Tool::Excel);
        int expected = hasTool;
        for (const Action& action : screen.report().actions) {
            if (!action.caption.contains("엑셀")) continue;
            test::click(screen, action.name);
            ++expected;
        }
        messages.texts.clear();
        QSet<QStringList> captions;
        for (const QString& folder : folders)
            for (const QFileInfo& file : QDir(folder).entryInfoList(QDir::Files))
                captions += office::readActiveSheet(file.filePath()).rows.value(0);
        EXPECT_EQ(captions.size(), expected);
    });
}

TEST_F(EveryWindow, FindsNothingInAPeriodThatEndsBeforeItBegins)
{
    const QDate today = QDate::currentDate();
    for (const auto show : everyWindow) {
        ReportScreen& screen = search(show, today, today.addDays(-9));
        const auto* period = screen.filters().find<PeriodFilter>();
        if (period && period->isEnabled()) {
            EXPECT_EQ(screen.grid().lineCount(), 0) << screen.report().name;
        }
    }
}

TEST_F(EveryWindow, AsksForAStoreWhereItNeedsOne)
{
    QStringList asked;
    for (const auto show : everyWindow) {
        ReportScreen& screen = open(show);
        if (auto* store = screen.filters().find<StoreFilter>()) store->reset();
        screen.search();
        if (const QString text = said(); !text.isEmpty()) asked += screen.report().name + (": " + text);
    }
    EXPECT_EQ(asked, (QStringList{"TfmSaleInquiryForReceived: 매장을 선택해 주세요.",
                                  "TfmSaleInquiryForReceived_Merge: 매장을 선택해 주세요.",
                                  "TfmSaleStaffScore: 매장을 선택하세요.",
                                  "TfmSaleInquiryForGiftpay: 매장을 선택해주십시오",
                                  "TfmSaleDeliveryforGoods: 매장을 선택하세요.",
                                  "TfmSaleOrdEmpCancel: 매장을 선택하세요."}));
}

TEST_F(TillReports, ExportsWithoutRowsSaySo)
{
    const QDate today = QDate::currentDate();
    for (const auto& [show, text] : {std::pair(&ShowPembaPointForm, "엑셀저장 할 데이터가 없습니다."),
                                     {ShowCancellationSalesForm, "엑셀 저장할 데이터가 없습니다."},
                                     {ShowSearchSaleCashDForm, "출력할 내용이 존재하지 않습니다"},
                                     {ShowSaleOrdCancelForm, "엑셀전환 할 자료가 없습니다."}, // of details
                                     {ShowSaleInquiryForMobilePayForm, ""}}) { // only before a search
        ReportScreen& screen = search(show, today, today.addDays(-9));
        screen.command(Tool::Excel);
        EXPECT_EQ(said(), text) << screen.report().name;
    }
}

TEST_F(EveryWindowInScope, HasNoRowsOfAStoreOutsideTheScope)
{
    // Mobile payments can only be searched by a way to pay that one of the user's stores has.
    enter(R"(insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_seq, dc_nm, use_yn)
             select 'I24010200002', dcgrp_cd, dc_cd, dc_seq, dc_nm, use_yn from dc_code where store_idx = '@' and dc_cd = '900026')");
    const QDate today = QDate::currentDate();
    for (const auto show : everyWindow) {
        ReportScreen& screen = search(show, today.addDays(-30), today);
        for (const db::Row& row : screen.grid().model().rows())
            EXPECT_TRUE(row.has("store_nm") &&
                        (QStringList{"강남역점", "분당점", "홍대점"}.contains(row.text("store_nm"))))
                << screen.report().name;
    }
}

TEST_F(TillReports, CardsPointsAndGoodsAgreeWithTheSalesFigures)
{
    const QDate today = QDate::currentDate(), first = today.addDays(-20);
    const auto ofTheBrand = [&](void (*show)()) -> ReportScreen& {
        ReportScreen& screen = open(show);
        screen.filters().find<StoreFilter>()->reset();
        screen.filters().find<PeriodFilter>()->setPeriod(first, today);
        screen.search();
        return screen;
    };
    ReportScreen& cards = ofTheBrand(ShowSearchSaleCardForm);
    const char* const sales = R"(
        select card, point_dc, amtsum + balance_dc as goods from sales_figures(:stores, :from, :to, by_store => false))";
    const db::Row figures = tenant().query(sales, cards.parameters(sales)).first();
    EXPECT_EQ(cards.grid().model().sumOfField("net_amt"), figures.decimal("card"));
    EXPECT_EQ(ofTheBrand(ShowSalePointForm).grid().model().sumOfField("point_dc"),
              figures.decimal("point_dc"));
    const grid::Model& taxes = ofTheBrand(ShowSaleTaxGoodsForm).grid().model();
    EXPECT_EQ(taxes.sumOfField("tax_amt") + taxes.sumOfField("free_amt"), figures.decimal("goods"));
}

TEST_F(SalesInMarch, ALaterRefundCountsOnceAndOnItsOwnDay)
{
    // A dish that was cancelled before the bill was paid counts on neither day.
    enter(R"(
        update os_order set ord_gb = 'S', svc_cd = '02' where sal_ymd = '20200302' and sal_seq = 1;
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt, code_dc,
                              code_dccd, point_dc, ord_gb, svc_cd, pay_sw, clr_cd)
        select store_idx, sal_ymd, sal_seq, 2, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt, code_dc,
               code_dccd, point_dc, ord_gb, svc_cd, pay_sw, '04' from os_order where sal_ymd = '20200302' and sal_seq = 1)");
    const struct {
        void (*show)();
        int list;
        const char *column, *sold, *refunded;
    } cases[] = {{ShowSaleInquiryForCodeForm, 0, "할인합계", "2,000", "-2,000"},
                 {ShowSaleInquiryForBillCodeForm, 0, "할인합계", "2,000", "0"},
                 {ShowSearchSaleCardForm, 0, "승인계", "10,000", "-10,000"},
                 {ShowSalePointForm, 0, "포인트 사용", "1,300", "-1,000"},
                 {ShowSaleTaxGoodsForm, 0, "과세|매출합계", "26,100", "-17,000"},
                 {ShowSaleTaxGoodsForm, 0, "과세|부가세", "2,700", "-1,800"},
                 {ShowSaleTaxGoodsForm, 1, "매출건수", "2", "-2"},
                 {ShowSaleTaxGoodsForm, 1, "순매출", "15,200", "-15,200"},
                 {ShowSaleDeliveryforGoodsForm, 0, "순매출", "15,200", "-15,200"},
                 {ShowSaleDeliveryforGoodsForm, 0, "매출합계", "17,000", "-17,000"},
                 {ShowSaleDailyForSexAndAgeForm, 0, "women", "29", "-29"},
                 {ShowSaleDailyForSexAndAgeForm, 0, "men_amt", "100,000", "-100,000"},
                 {ShowSaleInquiryForCustGoodsForm, 0, "할인금액", "3,000", "-3,000"},
                 {ShowSaleServiceForm, 0, "직원", "20,000", "-20,000"},
                 {ShowSaleBillServiceForm, 0, "서비스금액", "20,000", "0"},
                 {ShowSaleStaffScoreForm, 0, "점수합계", "12", "0"},
                 {ShowSaleStaffScoreForm, 0, "영수건수", "3", "0"},
                 {ShowSaleReturnInfoForm, 0, "반품금액", "0", "17,000"}};
    for (const auto& c : cases) {
        ReportScreen& screen = inMarch(c.show, 2, 2);
        SCOPED_TRACE(screen.report().name);
        EXPECT_EQ(sum(screen, c.list, c.column), c.sold);
        ReportScreen& later = inMarch(c.show, 5, 5);
        EXPECT_EQ(sum(later, c.list, c.column), c.refunded);
        if (c.refunded == QString("0")) {
            EXPECT_EQ(later.grid().lineCount(), 0);
        }
    }
}

TEST_F(SalesInMarch, ACancelledBillWithTheNumberOfAnotherDoublesNothing)
{
    enter(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd)
        select store_idx, sal_ymd, sal_seq, case when clr_cd is null then '04' end from os_master where sal_ymd = '20200302' and sal_seq < 5;
        update os_order set ord_gb = 'S', svc_cd = '02' where sal_ymd = '20200302' and sal_seq = 1;
        update os_master set clr_cd = case when clr_cd is null then '04' end where sal_ymd = '20200302' and sal_seq in (2, 3);
        update os_master set cal_time = case clr_cd when '04' then '12:0' || sal_seq else '13:00' end)");
    const struct {
        void (*show)();
        QList<std::pair<const char*, QStringList>> lists; // each behind a double click on the one before
    } cases[] = {
        {ShowSalePointForm,
         {{"총매출,포인트사용", {"20,000 1,000", "10,000 300"}}, {"수량,포인트", {"2 1,000"}}}},
        {ShowSaleInquiryForBillCodeForm, {{"qty,dc", {"2 2,000", "1 600"}}, {"qty,dc", {"2 2,000"}}}},
        {ShowSaleBillServiceForm,
         {{"수량,서비스금액", {"2 20,000"}},
          {"수량,서비스금액", {"2 20,000"}},
          {"수량,서비스 매출", {"2 20,000"}}}},
        {ShowCancellationSalesForm, {{"정산시간,금액", {"12:02 4,000", "12:02 6,000", "12:03 10,000"}}}}};
    for (const auto& c : cases) {
        ReportScreen& screen = inMarch(c.show, 2, 2);
        SCOPED_TRACE(screen.report().name);
        for (int list = 0; list < c.lists.size(); ++list) {
            drill(screen, list);
            EXPECT_EQ(lines(screen, list + 1, c.lists[list].first), c.lists[list].second);
        }
    }
}

// 강남역점 gives its receipts the same numbers.
TEST_F(SalesInMarch, StoresWithTheSameNumbersStandApart)
{
    enter(R"(
        update os_order set ord_gb = 'S', svc_cd = '02' where sal_ymd = '20200302' and sal_seq = 1;
        update os_pay set bill_no = replace(bill_no, '009000', '001000'), card_apv_no = '1';
        insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, cancel_yn, dc_amt)
        select store, '20200302', 1, 1, '14', 'N', 1 from unnest(array['@', 'I24010200002']) store)");
    for (const auto show :
         {ShowSaleServiceForm, ShowSaleBillServiceForm, ShowSaleInquiryForCodeForm,
          ShowSaleInquiryForBillCodeForm, ShowSalePointForm, ShowSaleStaffScoreForm, ShowSaleOrdCancelForm,
          ShowSaleReturnInfoForm, ShowGiftConSearchForm, ShowSearchSaleCashDForm}) {
        ReportScreen& screen = inMarch(show, 1, 31);
        screen.filters().find<StoreFilter>()->setStore({}, "강남"); // both, in the order of their names
        screen.search();
        QStringList stores = lines(screen, 0, "store_nm").filter("강남");
        stores.removeDuplicates();
        EXPECT_EQ(stores, (QStringList{"강남역점", "강남점"})) << screen.report().name;
    }
}

TEST_F(SalesInMarch, CountOnceUnderEachOfTheirPaymentsReasonsAndMessages)
{
    enter(R"(
        insert into os_order_cancel_msg select store_idx, sal_ymd, sal_seq, tbl_sal_seq, '또' from os_order_cancel_msg;
        insert into os_cancel_msg select store_idx, sal_ymd, sal_seq, cancel_type, bill_no, '또' from os_cancel_msg;
        insert into ms_point_detail select * from ms_point_detail;
        insert into os_ticket_sale_mst (store_idx, sal_ymd, ticket_sale_idx, pay_kind, sale_type, cancel_yn)
        values ('@', '20200302', '1', '01', 1, 'N'), ('@', '20200302', '1', '02', 1, 'N');
        insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, dc_ticket_cd, qty, money_sum, sale_type)
        values ('@', '20200302', '1', '0002', 3, 9000, 1))");
    const std::pair<void (*)(), QString> sums[]{
        {ShowCancellationSalesForm, "수량 2|할인 540|금액 20,000"},
        {ShowSaleReturnInfoForm, "반품영수증 4|수량 2|할인 3,000|금액 20,000"},
        {ShowSaleOrdCancelForm, "영수증번호 2|수량 1|금액 10,000"},
        {ShowSaleOrdEmpCancelForm, "영수증번호 2|수량 1|금액 10,000"},
        {ShowSaleInquiryForCustGoodsForm, "판매가 40,500|수량 2|매출합계 10,100|할인금액 400|서비스 0"},
        {ShowSaleInquiryForGiftpayForm,
         "사용매수 3|상품권회수액 25,000|현금환불액 100|현금결제 700|카드결제 200"},
        {ShowSaleTicketListForm, "수량 3|금액 9,000"}};
    for (const auto& [show, sum] : sums) {
        ReportScreen& screen = inMarch(show, 1, 10);
        const int last = screen.report().lists.size() - 1;
        for (int list = 0; list < last; ++list)
            drill(screen, list);
        screen.showTabOf(last);
        EXPECT_EQ(test::captioned(screen, screen.report().lists[last].name, -1), sum) << screen.report().name;
    }
}
