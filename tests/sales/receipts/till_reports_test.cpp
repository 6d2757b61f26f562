#include "common/dm.h"
#include "common/login.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "sales/receipts/screens.h"
#include "screen/reports/report.h"
#include "subjects/launchers.h"
#include "subjects/store_filter.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QDir>
#include <QHeaderView>
#include <QLabel>
#include <QScopeGuard>
#include <QTest>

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

const QString gangnam = "I24010200001";

// Days long past in 강남점. Bill 1 has a coupon, points, two payments, and was refunded three days later.
// Bills 2 and 3 were cancelled, one of them with a message for each payment. On bill 4 a dish was taken back
// after midnight; it was refunded too, and a cancelled bill has its number. Bill 5 has another cancel code,
// which only some reports leave out.
const char* const march2020 = R"(
    insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm) values ('@', 'T1', '국') on conflict do nothing;
    insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_nm, tax_sw) values ('@', 'T1', 'T1', '새 국밥', '2'), ('@', 'T2', 'T1', '새 김치', '3')
    on conflict do nothing;
    insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt, menu_dc, code_dc, point_dc, vat, cash, card, gc_rep, clr_cd)
    values ('@', '20200302', 1, 20000, 0, 2000, 1000, 1545, 7000, 10000, 0, null), ('@', '20200302', 2, 10000, 0, 0, 0, 909, 4000, 6000, 0, '04'),
           ('@', '20200302', 3, 10000, 0, 0, 0, 909, 10000, 0, 0, '04'), ('@', '20200302', 5, 10000, 0, 600, 300, 909, 0, 0, 0, '01'),
           ('@', '20200310', 4, 10000, 0, 0, 0, 909, 700, 200, 100, null),
           ('@', '20200310', 4, 9, 0, 0, 0, 0, 9, 9, 9, '04');
    insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt, vat, code_dc,
                          code_dccd, point_dc, prom_dc, balance_dc, clr_cd, pay_sw, ord_time, upd_dt, upd_empno, join_pre_tbl_no)
    select '@', day, seq, line, 'T1', 'T1', '100%국''밥', qty, 10000, qty * 10000, qty * 900, nullif(coupon, 0), '700001', nullif(coupon / 2, 0), nullif(promotion, 0), promotion / 3, clr, '1', '23:59:00',
           day::date + 1 || ' 00:00:30', '0002', '001'
    from (values ('20200302', 1, 1, 2, 2000, 0, null), ('20200302', 2, 1, 2, 500, 40, null), ('20200302', 2, 2, 5, 0, 0, '04'),
                 ('20200302', 3, 1, 1, 0, 0, null), ('20200302', 5, 1, 1, 600, 0, null), ('20200310', 4, 1, 2, 0, 300, null), ('20200310', 4, 2, -1, 0, 0, null))
           l (day, seq, line, qty, coupon, promotion, clr);
    insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, qty, unit_price, amt, vat, pay_sw)
    values ('@', '20200310', 4, 1, 'T1', 'T2', '- 김치', 1, 500, 500, 0, '1');
    insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, card_type, card_month, cancel_yn, allpay_yn, bigo)
    values ('@', '20200302', 1, '2020030200100001-01', '01', 7000, null, null, 'N', 'B', '20200305'),
           ('@', '20200302', 1, '2020030200100001-02', '02', 10000, 'LOTTE CARD', '0', 'N', 'B', '20200305'),
           ('@', '20200305', 9, '2020030200100001-01', '01', 7000, null, null, 'Z', 'Z', null),
           ('@', '20200305', 9, '2020030200100001-02', '02', 10000, null, null, 'Z', 'Z', null),
           ('@', '20200302', 2, '2020030200100002-01', '01', 4000, null, null, 'Y', null, null),
           ('@', '20200302', 2, '2020030200100002-02', '02', 6000, 'my lotte', '3', 'Y', null, null),
           ('@', '20200302', 3, '2020030200100003-01', '01', 10000, null, null, 'Y', null, null),
           ('@', '20200302', 5, '2020030200100005-01', '04', 9100, null, null, 'N', null, null),
           ('@', '20200310', 4, '2020031000100004-01', '04', 10000, null, null, 'N', 'B', '20200312'),
           ('@', '20200312', 8, '2020031000100004-01', '04', 10000, null, null, 'Z', 'Z', null);
    insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, gift_amt, totamt, etcnum, cancel_yn)
    values ('@', '20200310', 4, '01', '누리봄 상품권', 2, 10000, 20000, '01', 'Y'), ('@', '20200310', 4, '02', '백화점 상품권', 1, 5000, 5000, '01', 'Y');
    insert into os_cancel_msg (store_idx, sal_ymd, sal_seq, cancel_type, bill_no, cancel_msg)
    select store_idx, sal_ymd, sal_seq, '3', bill_no, '실수' from os_pay where sal_ymd = '20200302' and sal_seq < 3;
    insert into os_cancel_msg values ('@', '20200302', 2, '5', '1', '생신');
    insert into os_order_cancel_msg values ('@', '20200302', 3, 0, '변심'), ('@', '20200302', 3, 1, '품절'), ('@', '20200310', 4, 2, '오타');
    insert into os_etc_inwon (store_idx, sal_ymd, sal_seq, n11, n12, n21, n22, n31, n32, n41, n42, n51, n52, n61, n62)
    values ('@', '20200302', 1, 0, 5, 6, 7, 2, 1, 8, 9, 10, 11, 3, 0), ('@', '20200302', 2, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7),
           ('@', '20200302', 5, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7);
    insert into os_staff_score values ('@', '20200302', 1, '0001', '가', '4'), ('@', '20200302', 1, '0001', '가', '0'), ('@', '20200302', 2, '0001', '가', '5'),
                                      ('@', '20200302', 1, '0002', '나', '3'), ('@', '20200302', 5, '0002', '나', '5'), ('@', '20200310', 4, '0001', '가', '2');
    insert into os_deliveryapp values ('@', '20200302', 1, '요기요'), ('@', '20200302', 5, '쿠팡'), ('@', '20200310', 4, '먹깨비 앱');
    insert into ms_point_detail (store_idx, sal_ymd, sal_seq, cust_cd) values ('@', '20200302', 1, '100001'), ('@', '20200302', 5, '100001'), ('@', '20200310', 4, '100002');
    update os_pay set upd_dt = sal_ymd::date + time '13:00:07' where store_idx = '@' and sal_ymd like '202003%';
    update os_order set pos_no = '003' where store_idx = '@' and sal_ymd like '202003%';
)";

class TillReports : public test::OneReport {
  protected:
    explicit TillReports(const QString& user = "HEAD") : OneScreen(user) {}
    ~TillReports() override { EXPECT_EQ(messages.texts, QStringList()); }
    static void enter(QByteArray sql, const QString& store = gangnam)
    {
        test::asMaker(sql.replace("'@'", '\'' + store.toUtf8() + '\''));
    }
    // 강남역점 has bills with the same numbers, from another till, and so has April.
    static void enterMarch()
    {
        enter(march2020);
        enter(QByteArray(march2020).replace("001000", "009000"), "I24010200002");
        enter(QByteArray(march2020).replace("202003", "202004"));
    }

    ReportScreen& open(void (*show)())
    {
        ReportScreen& screen = OneScreen::open(show);
        if (auto* store = screen.filters().find<StoreFilter>(); store && !IsStoreLogin())
            store->setStore(gangnam, "강남점");
        return screen;
    }
    ReportScreen& search(void (*show)(), QDate from, QDate to)
    {
        ReportScreen& screen = open(show);
        if (auto* period = screen.filters().find<PeriodFilter>()) period->setPeriod(from, to);
        if (!std::exchange(hasTwin_, true)) test::addTwinOfSales(login.database);
        screen.search();
        return screen;
    }
    ReportScreen& inMarch(void (*show)(), int from, int to)
    {
        return search(show, {2020, 3, from}, {2020, 3, to});
    }

    // A column by its caption or, where two have the same, by its field.
    static int columnNamed(const grid::Model& model, const QString& name)
    {
        for (int column = 0; column < model.columnCount(); ++column)
            if (model.columns()[column].caption == name) return column;
        const int column = model.columnOf(name.toUtf8());
        EXPECT_GE(column, 0) << name.toStdString();
        return column;
    }
    static QString sum(ReportScreen& screen, int list, const QString& name)
    {
        const grid::Model& model = screen.grid(list).model();
        return grid::Money.text(model.sumOfField(model.columns()[columnNamed(model, name)].field));
    }
    // By its key the cursor finds a row again after the next search.
    static void expectRowsToDiffer(ReportScreen& screen, int list)
    {
        const grid::Grid& grid = screen.grid(list);
        for (int line = 0; !grid.key().isEmpty() && line < grid.lineCount(); ++line)
            if (grid.model().isData(line)) {
                EXPECT_EQ(grid.model().find(grid.keyOf(grid.model().row(line))), line)
                    << screen.report().name << " takes a row for another in list " << list;
            }
    }
    // The lines of a list, each as these columns between blanks, or whole with its captions.
    static QStringList lines(ReportScreen& screen, int list, const QString& names = {})
    {
        expectRowsToDiffer(screen, list);
        const grid::Model& model = screen.grid(list).model();
        QStringList all;
        for (int line = 0; names.isEmpty() && line < model.rowCount(); ++line)
            all += test::captioned(screen, screen.report().lists[list].name, line);
        if (names.isEmpty()) return all;
        for (int line = 0; line < model.rowCount(); ++line) {
            QStringList cells;
            for (const QString& name : names.split(','))
                cells += model.text(line, columnNamed(model, name));
            all += cells.join(' ').simplified();
        }
        return all;
    }
    // Two stores with the same codes and numbers, in the order of their names.
    static void expectBothStores(ReportScreen& screen)
    {
        screen.filters().find<StoreFilter>()->setStore({}, "강남");
        screen.search();
        QStringList stores = lines(screen, 0, "store_nm").filter("강남");
        stores.removeDuplicates();
        EXPECT_EQ(stores, (QStringList{"강남역점", "강남점"})) << screen.report().name;
    }
    static void drill(ReportScreen& screen, int list, int line = 0)
    {
        test::doubleClick(screen, screen.report().lists[list].name, line);
    }

    // The toolbar and each button write a workbook, and no two the same.
    void expectWorkbooks(ReportScreen& screen)
    {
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
    }

    void expectEveryListToHaveRows()
    {
        const QDate today =
            tenant().query("select max(sal_ymd)::date as day from os_order_h").first().date("day");
        QStringList withoutTotal;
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
                EXPECT_GT(screen.grid(list).lineCount(), 0) << "list " << list;
                withoutTotal += test::withoutTotal(screen.grid(list));
            }
            if (!IsStoreLogin()) expectWorkbooks(screen);
            EXPECT_EQ(test::faultsOf(screen), QString());
            test::picture(screen, screen.report().name);
        }
        EXPECT_EQ(withoutTotal, QStringList({"상품권금액", "포인트사용금액"}));
    }

  private:
    bool hasTwin_ = false;
};

struct TillReportsOfAStore : TillReports {
    TillReportsOfAStore() : TillReports("STORE1") {}
};
struct TillReportsInScope : TillReports {
    TillReportsInScope() : TillReports("HEADSTORE") {}
};

} // namespace

TEST_F(TillReports, EveryListHasSomethingForToday)
{
    expectEveryListToHaveRows();
}

TEST_F(TillReportsOfAStore, EveryListHasSomethingForToday)
{
    expectEveryListToHaveRows();
}

TEST_F(TillReports, APeriodThatEndsBeforeItBeginsListsNothing)
{
    const QDate today = QDate::currentDate();
    for (const auto show : everyWindow) {
        ReportScreen& screen = search(show, today, today.addDays(-9));
        const auto* period = screen.filters().find<PeriodFilter>();
        if (period && period->isEnabled()) {
            EXPECT_EQ(screen.grid().lineCount(), 0) << screen.report().name;
        }
        const QList<void (*)()> needRows{ShowPembaPointForm, ShowCancellationSalesForm,
                                         ShowSearchSaleCashDForm, ShowSaleInquiryForMobilePayForm};
        if (needRows.contains(show)) screen.command(Tool::Excel);
        if (auto* store = screen.filters().find<StoreFilter>()) store->reset();
        screen.search();
    }
    EXPECT_EQ(
        said(),
        "출력할 내용이 존재하지 않습니다|매장을 선택해 주세요.|매장을 선택해 주세요.|매장을 선택하세요.|"
        "매장을 선택해주십시오|엑셀저장 할 데이터가 없습니다.|매장을 선택하세요.|엑셀 저장할 데이터가 "
        "없습니다.|매장을 선택하세요.");
}

TEST_F(TillReportsInScope, AStoreOutsideTheScopeHasNoRows)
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

TEST_F(TillReportsInScope, PartnersOfOtherStoresAreNotOffered)
{
    enter(R"(insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_seq, dc_nm, use_yn)
             values ('@', '0001', '900005', 977, '남의 제휴', 'Y'), ('I24010200002', '0001', '900005', 978, '우리 제휴', 'Y'),
                    ('I24010200002', '0001', '900015', 979, '옛 제휴', 'N'), ('I24010200002', '0002', '900005', 980, '옛 제휴', 'Y'))");
    const auto* partners = test::find<QComboBox>(open(ShowGiftConSearchForm), "cmbGiftCon");
    EXPECT_GE(partners->findText("우리 제휴"), 0);
    EXPECT_EQ(partners->findText("남의 제휴"), -1);
    EXPECT_EQ(partners->findText("옛 제휴"), -1);
    EXPECT_EQ(partners->findText("스탬프"), -1) << "which isn't a partner's card";
}

TEST_F(TillReports, TheClassOfMembersGoodsOutlastsTheStoreButNotTheBrand)
{
    test::choose(open(ShowSaleInquiryForCustGoodsForm), "CbPiCode", "일품요리");
    test::type(*screen, "OptionStore", "강남역점\n");
    EXPECT_EQ(screen->valueOf("class"), "일품요리");
    test::choose(*screen, "OptionBrand", "달보드레분식");
    const auto* classes = test::find<QComboBox>(*screen, "CbPiCode");
    EXPECT_TRUE(classes->findText("분식") >= 0 && classes->findText("일품요리") < 0);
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

TEST_F(TillReports, ALaterRefundCountsOnceAndOnItsOwnDay)
{
    enterMarch();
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

TEST_F(TillReports, TwoPaymentsDoubleNoDishes)
{
    enterMarch();
    enter("insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) values ('@', '20200320', 1, '04')");
    EXPECT_EQ(inMarch(ShowSaleStaffScoreForm, 20, 20).grid().lineCount(), 0) << "nobody sold anything";
    // Another store has a word about that receipt. On bill 4 a first payment was cancelled at once.
    enter(R"(
        insert into os_cancel_msg values ('I24010200002', '20200302', 1, '3', '2020030200100001-01', '남의 말');
        update os_order set ord_gb = case sal_seq when 2 then 'S' else 'Z' end, menu_dc = 7 where sal_ymd = '20200302' and sal_seq in (2, 3);
        update os_pay set bill_no = '2020031000100004-02' where bill_no = '2020031000100004-01';
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_amt, cancel_yn) values ('@', '20200310', 4, '2020031000100004-01', 10000, 'Y'))");
    ReportScreen& cancelled = inMarch(ShowCancellationSalesForm, 2, 5);
    EXPECT_EQ(lines(cancelled, 0, "amt"), QStringList{"20,000"});
    drill(cancelled, 0);
    EXPECT_EQ(lines(cancelled, 1),
              (QStringList{
                  "일자 2020-03-02|취소시간 13:00:07|영수증번호 2020030200100002-01|금액 4,000|종류 현금",
                  "일자 2020-03-02|취소시간 13:00:07|영수증번호 2020030200100002-02|금액 6,000|종류 카드",
                  "일자 2020-03-02|취소시간 13:00:07|영수증번호 2020030200100003-01|금액 10,000|종류 현금"}));
    drill(cancelled, 1);
    EXPECT_EQ(lines(cancelled, 2),
              QStringList{"상품명 (S)100%국'밥|수량 2|할인 547|금액 20,000|상세내역 실수"});
    drill(cancelled, 1, 2);
    EXPECT_EQ(lines(cancelled, 2, "상품명,수량,상세내역,취소사유"), QStringList{"(TS)100%국'밥 1 변심"});

    ReportScreen& others = inMarch(ShowSaleInquiryForCodeForm, 10, 10); // nothing was said about them
    drill(others, 0);
    EXPECT_EQ(test::captioned(others, "DBAdvGrid1", -1), "수량 2|할인금액 300");
    ReportScreen& coupons = inMarch(ShowSaleInquiryForCodeForm, 1, 31);
    drill(coupons, 0);
    EXPECT_EQ(lines(coupons, 1, "일자,할인금액,상세내역"),
              (QStringList{"2020-03-02 2,000 실수", "2020-03-05 -2,000 실수"}));
    enter("insert into os_cancel_msg values ('@', '20200302', 1, '5', '9', '생신')");
    for (const auto show : {ShowSaleInquiryForCodeForm, ShowSaleInquiryForBillCodeForm}) {
        ReportScreen& discounts = inMarch(show, 2, 2);
        const int last = discounts.report().lists.size() - 1;
        for (int list = 0; list < last; ++list)
            drill(discounts, list);
        EXPECT_EQ(lines(discounts, last, "수량,할인금액,상세내역"),
                  (QStringList{"2 2,000 생신", "2 2,000 실수"}));
        const grid::Model& model = discounts.grid(last).model();
        EXPECT_EQ(model.footerText(columnNamed(model, "수량")) + ' ' +
                      model.footerText(columnNamed(model, "할인금액")),
                  "2 2,000");
        drill(discounts, 0, discounts.grid().model().rowCount() - 1); // the subtotal
        EXPECT_EQ(discounts.grid(1).lineCount(), 0);
    }
    // A code that the store doesn't have
    enter("update os_order set code_dccd = '999999' where sal_ymd = '20200302'");
    for (const auto show : {ShowSaleInquiryForCodeForm, ShowSaleInquiryForBillCodeForm})
        EXPECT_EQ(inMarch(show, 2, 2).grid().lineCount(), 0);

    // What was left unpaid isn't given back; the till still has to tell of the refund of bill 5.
    enter(R"(
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt, code_dc, code_dccd, pay_sw)
        values ('@', '20200310', 4, 7, '차', 1, 3, 9, '700001', '0');
        insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, qty, amt, pay_sw)
        values ('@', '20200310', 4, 1, 'T1', 'T2', '- 물', 1, 3, '0');
        update os_pay set allpay_yn = 'B', bigo = '20200306' where sal_ymd = '20200302' and sal_seq = 5)");
    ReportScreen& returns = inMarch(ShowSaleReturnBillInfoForm, 5, 12);
    drill(returns, 0);
    EXPECT_EQ(lines(returns, 1, "bill_no,amt"),
              (QStringList{"2020030200100001 20,000", "2020031000100004 10,500"}));
    drill(returns, 1);
    EXPECT_EQ(lines(returns, 2, "수량,할인,상세내역"), QStringList{"2 3,000 실수"});
    drill(returns, 1, 1);
    EXPECT_EQ(lines(returns, 2),
              (QStringList{"반품시간 2020-03-12 13:00:07|반품영수증 2020031000100004-02|포스번호 003|"
                           "반품사유 오타|상품명 100%국'밥|수량 1|할인 300|금액 10,000",
                           "반품시간 2020-03-12 13:00:07|반품영수증 2020031000100004-02|반품사유 오타|"
                           "상품명 김치|수량 1|할인 0|금액 500"}));

    enter("insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, amt, "
          "code_dc, "
          "code_dccd, menu_dc, pay_sw) values ('@', '20200310', 4, 9, 'T1', 'T1', -1, 0, -500, '700001', "
          "-20, '1')");
    EXPECT_EQ(lines(inMarch(ShowSaleInquiryForCodeForm, 10, 10), 0, "할인합계"),
              (QStringList{"-500", "280", "-220"}));
    EXPECT_EQ(lines(inMarch(ShowSaleInquiryForBillCodeForm, 10, 10), 0, "할인합계"),
              (QStringList{"300", "300"}))
        << "a discount that was taken back was not granted";
}

TEST_F(TillReports, ACancelledBillWithTheNumberOfAnotherDoublesNothing)
{
    enterMarch();
    enter(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd)
        select store_idx, sal_ymd, sal_seq, case when clr_cd is null then '04' end from os_master where sal_ymd = '20200302' and sal_seq < 5;
        update os_order set ord_gb = 'S', svc_cd = '02', amt = 0, cust_cd = '100001' where sal_ymd = '20200302' and sal_seq = 1;
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, ord_gb, svc_cd, point_dc, pay_sw)
        values ('@', '20200302', 1, 3, '차', 1, 100, 'S', 'X', 9, '0');
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, point_dc, clr_cd, cust_cd, pay_sw)
        values ('@', '20200302', 1, 4, '물', 1, 100, 50, '01', null, '1'), ('@', '20200302', 1, 5, '빵', 1, 100, 0, null, '100002', '1');
        update os_master set clr_cd = case when clr_cd is null then '04' end where sal_ymd = '20200302' and sal_seq in (2, 3);
        update os_master set cal_time = case clr_cd when '04' then '12:0' || sal_seq else '13:00' end;
        insert into ms_card (store_idx, card_no, cust_cd) values ('@', '11', '100001'))");
    const struct {
        void (*show)();
        QList<std::pair<const char*, QStringList>> lists; // each behind a double click on the one before
    } cases[] = {
        {ShowSalePointForm,
         {{"총매출,포인트사용,카드번호", {"20,000 1,000 11, 900001100001", "10,000 300"}},
          {"", {"일자 2020-03-02|상품명 100%국'밥|수량 2|포인트 1,000|금액 0"}}}},
        {ShowSaleInquiryForBillCodeForm, {{"qty,dc", {"2 2,000", "1 600"}}, {"qty,dc", {"2 2,000"}}}},
        {ShowSaleBillServiceForm,
         {{"수량,서비스금액", {"2 20,000", "1 100"}},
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

TEST_F(TillReports, EachRowLeadsToItsOwnBills)
{
    enterMarch();
    // Bill 6 was wholly free. Another dish of bill 4 was taken back by a colleague, and one that cost
    // nothing. The tills of 강남역점 give the same receipt numbers.
    enter(R"(
        update os_order set ord_gb = case sal_seq when 4 then 'Z' else 'S' end, svc_cd = '02', menu_dc = coalesce(prom_dc / 6, 40)
        where sal_ymd like '202003%' and sal_seq in (1, 4, 5) and qty > 0;
        insert into os_cancel_msg values ('@', '20200302', 1, '5', '1', '생일'), ('@', '20200302', 1, '3', '1', '회수'), ('@', '20200302', 1, '5', '9', '회식');
        insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200302', 6);
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, amt, ord_gb, svc_cd, upd_empno, upd_dt, join_pre_tbl_no)
        values ('@', '20200302', 6, 1, '차', 1, 5000, 0, 'S', '02', '0002', null, null),
               ('@', '20200310', 4, 3, '차', -1, 3000, -3000, null, null, '0003', '2020-03-11 00:00:40', '001'),
               ('@', '20200310', 4, 4, '차', 1, 100, 0, 'S', 'X', null, null, null), -- and at a table that is gone
               ('@', '20200310', 4, 5, '차', -1, 1, -1, null, null, '0002', '2020-03-11 00:00:50', '777'),
               ('@', '20200310', 4, 6, '물', -1, 0, 0, null, null, '0003', '2020-03-11 00:00:55', '001');
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, qty, amt, code_dc, code_dccd, pay_sw) values ('@', '20200302', 6, 2, 1, 10, 10, '700001', '1');
        insert into ti_master (store_idx, floor, tbl_no) values ('I24010200002', 1, '777');
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn) values ('@', '20200310', 4, '2020031000200004-02', 'Y');
        update os_staff_score set staff_score = '' where staff_score = '0';
        insert into os_staff_score values ('@', '20200302', 6, '0001', '가', '1');
        update os_pay set bill_no = replace(bill_no, '009000', '001000'), upd_dt = '2020-12-31' where store_idx = 'I24010200002';
        insert into os_cancel_msg values ('I24010200002', '20200302', 1, '3', '2020030200100001-01', '남의 말');
        update ei_employee set emp_nm = case emp_no when '0002' then '김철수' when '0003' then '홍길동' else '직원' || emp_no end where store_idx = '@')");
    const QString bill = "2020030200100001 ", other = "2020031000100004 ";
    const struct {
        void (*show)();
        int from, to;
        QList<std::pair<const char*, QStringList>> lists; // each behind a double click on the one before
    } cases[] = {
        {ShowSaleServiceForm,
         2,
         2,
         {{"매장명,직원,합계", {"강남점 20,000 20,000"}},
          {"",
           {"일자 2020-03-02|영수증번호 2020030200100001|상품명 100%국'밥|수량 2|서비스 매출 20,000|"
            "구분 직원|상세내역 생일",
            "일자 2020-03-02|영수증번호 2020030200100005|상품명 100%국'밥|수량 1|서비스 매출 10,000|"
            "구분 직원"}}}},
        {ShowSaleBillServiceForm,
         1,
         31,
         {{"매장명,amt7", {"강남점 45,100"}},
          {"서비스 구분,수량", {"직원 5", "기타 1"}},
          {"bill_no,amt", {bill + "20,000", "2020030200100005 10,000", other + "20,000"}},
          {"",
           {"일자 2020-03-02|영수증번호 2020030200100001|상품명 100%국'밥|수량 2|서비스 매출 20,000|"
            "구분 직원|상세내역 생일"}}}},
        {ShowSaleInquiryForCodeForm,
         10,
         10,
         {{"dc_nm,qty,dc", {"기타 2 350", "2 350"}},
          {"", {"일자 2020-03-10|상품명 100%국'밥|수량 2|할인금액 350"}}}},
        {ShowSaleInquiryForBillCodeForm,
         1,
         31,
         {{"dc_nm,qty,dc", {"2천원 할인쿠폰 3 2,010", "기타 4 390", "7 2,400"}},
          {"영수증번호,할인수량,할인금액", {bill + "2 2,000", "2020030200100005 1 600"}},
          {"일자,상품명,수량,할인금액,상세내역",
           {"2020-03-02 100%국'밥 2 2,000 생일", "2020-03-02 100%국'밥 2 2,000 실수",
            "2020-03-02 100%국'밥 2 2,000 회수", "2020-03-02 100%국'밥 2 2,000 회식"}}}},
        {ShowSalePointForm,
         2,
         2,
         {{"",
           {"매장명 강남점|총매출 30,000|포인트 사용 1,300",
            "매장명 소계|총매출 30,000|포인트 사용 1,300"}}}},
        {ShowSaleStaffScoreForm,
         1,
         31,
         {{"매장명,담당자코드,담당자명,점수합계,영수건수",
           {"강남점 0001 직원0001 7 2", "강남점 0002 김철수 8 2", "강남점 0003 홍길동 0 0",
            "강남점 0004 직원0004 0 0", "강남점 0005 직원0005 0 0", "강남점 0006 직원0006 0 0"}},
          {"",
           {"일자 2020-03-02|담당자코드 0001|담당자명 가|평균 1.7|합계 5",
            "일자 2020-03-10|담당자코드 0001|담당자명 가|평균 2.0|합계 2"}},
          {"영수증번호,점수", {bill + "0", bill + "4", "1"}}}},
        {ShowSaleOrdCancelForm,
         1,
         31,
         {{"amt", {"13,001"}},
          {"",
           {"일자 2020-03-10|영수증번호 2020031000100004|취소사유 오타|주문시간 23:59:00|"
            "취소시간 2020-03-11 00:00:30|경과시간 1분 30초|상품명 100%국'밥|수량 1|금액 10,000|"
            "포스번호 003|담당자 김철수",
            "일자 2020-03-10|영수증번호 2020031000100004|취소시간 2020-03-11 00:00:40|상품명 차|수량 1|"
            "금액 3,000|담당자 홍길동"}}}},
        {ShowSaleOrdEmpCancelForm,
         1,
         31,
         {{"담당자명,주문취소 금액", {"김철수 10,001", "홍길동 3,000"}},
          {"",
           {"일자 2020-03-10|영수증번호 2020031000100004|포스번호 003|취소사유 오타|주문시간 23:59:00|"
            "취소시간 2020-03-11 00:00:30|상품명 100%국'밥|수량 1|금액 10,000",
            "일자 2020-03-10|영수증번호 2020031000100004|취소시간 2020-03-11 00:00:50|상품명 차|수량 1|"
            "금액 1"}}}},
        {ShowSaleReturnInfoForm,
         1,
         10,
         {{"pay_amt", {"17,000"}},
          {"",
           {"반품시간 2020-03-05 13:00:07|반품영수증 2020030200100001-01|포스번호 003|상품명 100%국'밥|"
            "수량 2|할인 3,040|금액 20,000|상세내역 실수",
            "반품시간 2020-03-05 13:00:07|반품영수증 2020030200100001-02|포스번호 003|상품명 100%국'밥|"
            "수량 2|할인 3,040|금액 20,000|상세내역 실수"}}}}};
    for (const auto& c : cases) {
        ReportScreen& screen = inMarch(c.show, c.from, c.to);
        SCOPED_TRACE(screen.report().name);
        for (int list = 0; list < c.lists.size(); ++list) {
            if (list > 0) drill(screen, list - 1);
            EXPECT_EQ(lines(screen, list, c.lists[list].first), c.lists[list].second);
        }
        if (c.show == ShowSaleStaffScoreForm) {
            EXPECT_EQ(test::captioned(screen, "DBAdvGrid1", -1), "평균 1.8|합계 7");
        }
        if (c.show != ShowSaleOrdEmpCancelForm) expectBothStores(screen);
    }
}

TEST_F(TillReports, ACancelledDishLeadsToItsWholeOrder)
{
    enterMarch();
    // Another bill, whose guest waited longer
    enter(
        R"(insert into os_order (store_idx, sal_ymd, sal_seq, qty, amt, ord_time, upd_dt, upd_empno, join_pre_tbl_no)
             values ('@', '20200310', 7, 9, 45, null, null, null, null), ('@', '20200310', 7, -1, -5, '23:59:00', '2020-03-11 00:11:00', '0002', '001'))");
    ReportScreen& screen = inMarch(ShowSaleOrdCancelForm, 10, 10);
    drill(screen, 0);
    emit screen.grid(1).table().horizontalHeader()->sectionClicked(5);
    EXPECT_EQ(lines(screen, 1, "경과시간,금액"), (QStringList{"12분 0초 5", "1분 30초 10,000"}));
    emit screen.grid(1).table().horizontalHeader()->sectionClicked(5);
    drill(screen, 1);
    drill(screen, 1);
    const auto orders = screen.findChildren<ReportScreen*>();
    ASSERT_EQ(orders.size(), 1);
    EXPECT_EQ(test::find<QLabel>(*orders.first(), "LabelTitle")->text(),
              "강남점 매장의 2020-03-10 전체주문내역");
    EXPECT_EQ(lines(*orders.first(), 0),
              (QStringList{"일자 2020-03-10|영수증번호 2020031000100004|포스번호 003|주문시간 "
                           "23:59:00|상품명 100%국'밥|수량 2|금액 20,000",
                           "일자 2020-03-10|영수증번호 2020031000100004|포스번호 003|주문시간 "
                           "23:59:00|취소시간 2020-03-11 00:00:30|상품명 100%국'밥|수량 -1|금액 -10,000"}));
    screen.command(Tool::Excel);
    messages.texts.clear();
    const QString file = workFolder("Excel") + "/주문취소 내역(2020-03-10~2020-03-10).xlsx";
    EXPECT_EQ(office::readWorkbook(file).first().cell(1, 5), "1분 30초");
}

TEST_F(TillReports, OneBrandHasItsCardsByIssuer)
{
    enterMarch();
    EXPECT_EQ(lines(inMarch(ShowSearchSaleCardForm, 2, 2), 0, "card_company"),
              (QStringList{"LOTTE CARD", "my lotte"}));

    const auto setBrand = [](const QString& brand) {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "CARD_ISSUER_BRAND", brand);
    };
    setBrand(open(ShowSearchSaleCardForm).valueOf("brand"));
    const auto restore = qScopeGuard([&] { setBrand({}); });
    enter(R"(
        update os_pay set card_no = '4321', card_apv_no = '77' where card_type = 'LOTTE CARD';
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, card_type, card_month, cancel_yn)
        select '@', '20200308', 9, '02', 1, name, '0', 'N'
        from unnest('{비씨카드,BC,롯데,현대,Hyundai,농협,NH카드,삼성,samsung,외환,하나,신한,국민,KB,"",null}'::text[]) name)");
    EXPECT_EQ(lines(inMarch(ShowSearchSaleCardForm, 8, 8), 0, "card_company,합계(A-B)|건수").join(' '),
              "국민카드 2 농협카드 2 롯데카드 1 백업단말기 2 비씨카드 2 삼성카드 2 신한카드 1 하나카드 2 "
              "현대카드 2");
    drill(*this->screen, 0, 3);
    EXPECT_EQ(lines(*this->screen, 1, "카드사명,승인금액"), (QStringList{"백업단말기 1", "백업단말기 1"}));
    ReportScreen& screen = inMarch(ShowSearchSaleCardForm, 2, 5);
    EXPECT_EQ(lines(screen, 0, "card_company,승인정보(A)|일시불,승인정보(A)|할부,취소정보(B)|건수,승인계"),
              QStringList{"롯데카드 10,000 6,000 2 0"});
    EXPECT_FALSE(test::find<QLineEdit>(screen, "EdType")->isVisibleTo(&screen));
    emit screen.grid().table().horizontalHeader()->sectionDoubleClicked(1);
    EXPECT_EQ(screen.grid(1).lineCount(), 0);
    emit screen.grid().table().horizontalHeader()->sectionDoubleClicked(0); // all
    EXPECT_EQ(lines(screen, 1, "cancel_yn"), (QStringList{"정상", "취소", "반품"}));
    drill(screen, 0);
    EXPECT_EQ(
        lines(screen, 1),
        (QStringList{"매장명 강남점|일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100001-02|"
                     "카드번호 4321|할부기간 0|승인번호 77|승인금액 10,000|구분 정상|카드사명 LOTTE CARD",
                     "매장명 강남점|일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100002-02|"
                     "할부기간 3|승인금액 6,000|구분 취소|카드사명 my lotte"}));
}

TEST_F(TillReports, ARefundedCertificateCountsOnBothDaysAndShowsItsReceipt)
{
    enterMarch();
    const auto earlier = std::exchange(launch::showReceipt, {});
    const auto restore = qScopeGuard([&] { launch::showReceipt = earlier; });
    QString shown;
    launch::showReceipt = [&](const launch::ReceiptBill& bill, QWidget*) {
        shown = QStringList{bill.day,
                            QString::number(bill.sequence),
                            bill.store,
                            bill.number,
                            bill.time,
                            bill.cashier,
                            bill.giftCertificate,
                            bill.serviceCharge.toString(),
                            bill.net.toString(),
                            bill.tax.toString(),
                            bill.total.toString()}
                    .join(' ');
    };

    // The other certificate came with a payment of its own. A third was never given back.
    enter(R"(
        update os_master set menu_dc = 1, code_dc = 20, point_dc = 300, balance_dc = 4000, prom_dc = 7, svc_charge = 8, upd_dt = '2020-03-10 14:00:00'
        where sal_ymd = '20200310' and clr_cd is null;
        insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, gift_amt, totamt, etcnum, cancel_yn)
        values ('@', '20200302', 5, '03', '도서상품권', 3, 3000, 9000, '01', 'N'), ('@', '20200302', 5, '04', '도서상품권', 1, 1, 1, '01', 'Y');
        insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, gift_amt, totamt, etcnum, cancel_yn)
        values ('@', '20200302', 5, '03', '도서상품권', 1, 3000, 3000, '02', 'N'); -- with a payment that was cancelled
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, cancel_yn) values ('@', '20200302', 5, '2020030200100005-02', '04', 3000, 'Y');
        update os_master set menu_dc = null, code_dc = null, point_dc = null where sal_ymd = '20200302' and sal_seq = 5;
        insert into gi_master values ('I24010200002', '77', '남의 상품권');
        update os_giftpay set etcnum = '02' where gift_cd = '02';
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, cancel_yn, allpay_yn, bigo)
        values ('@', '20200310', 4, '2020031000100004-02', '04', 5000, 'N', 'B', '20200312');
        update os_pay set upd_empno = '0007' where sal_ymd = '20200310')");
    ReportScreen& taken = inMarch(ShowSaleInquiryForGiftpayForm, 2, 10);
    EXPECT_EQ(
        lines(taken, 0),
        (QStringList{"No 1|상품권명 누리봄 상품권|상품권금액 10,000|사용매수 2|상품권회수액 "
                     "20,000|현금환불액 100|현금결제 700|카드결제 200",
                     "No 소 계|사용매수 2|상품권회수액 20,000|현금환불액 100|현금결제 700|카드결제 200",
                     "No 3|상품권명 도서상품권|상품권금액 3,000|사용매수 3|상품권회수액 9,000|현금환불액 "
                     "0|현금결제 0|카드결제 0",
                     "No 소 계|사용매수 3|상품권회수액 9,000|현금환불액 0|현금결제 0|카드결제 0",
                     "No 5|상품권명 백화점 상품권|상품권금액 5,000|사용매수 1|상품권회수액 5,000|현금환불액 "
                     "100|현금결제 700|카드결제 200",
                     "No 소 계|사용매수 1|상품권회수액 5,000|현금환불액 100|현금결제 700|카드결제 200"}));
    // One that stayed valid is not given back with its bill; a bill may have no discounts.
    enter(
        R"(insert into os_giftpay (store_idx, sal_ymd, sal_seq, gift_cd, gift_nm, qty, etcnum, cancel_yn) values ('@', '20200310', 4, '06', '문화상품권', 1, '01', 'N'))");
    EXPECT_EQ(ask(
                  R"(select string_agg(concat_ws(' ', count_ymd, gift_nm, bill_amt), ', ' order by count_ymd)
                                from certificate_line where gift_nm in ('도서상품권', '문화상품권'))"),
              "20200302 도서상품권 10000, 20200310 문화상품권 5679");
    test::type(taken, "OptionStore", "강남점\n");
    EXPECT_EQ(test::find<QComboBox>(taken, "CbGiCode")->findText("남의 상품권"), -1);
    test::choose(taken, "CbGiCode", "누리봄 상품권");
    taken.search();
    EXPECT_EQ(lines(taken, 0, "상품권명"), (QStringList{"누리봄 상품권", ""}));
    drill(taken, 0);
    EXPECT_EQ(lines(*taken.findChild<ReportScreen*>(), 0, "일자,상품권 회수"),
              (QStringList{"2020-03-10 20,000", "소 계 20,000"}));
    ReportScreen& screen = inMarch(ShowSaleInquiryForGiftpayForm, 10, 12);
    drill(screen, 0);
    auto* bills = screen.findChild<ReportScreen*>();
    ASSERT_TRUE(bills);
    EXPECT_EQ(test::find<QLabel>(*bills, "LabelTitle")->text(),
              "누리봄밥상 강남점 누리봄 상품권 상품권 매출상세 내역 입니다.");
    EXPECT_EQ(
        lines(*bills, 0),
        (QStringList{
            "일자 2020-03-10|영수증번호 2020031000100004-01|총매출액 5,679|상품권 회수 20,000|"
            "현금 환불 100|현금결제 700|카드결제 200",
            "일자 소 계|총매출액 5,679|상품권 회수 20,000|현금 환불 100|현금결제 700|카드결제 200",
            "일자 2020-03-12|영수증번호 2020031000100004-01|총매출액 -5,679|상품권 회수 -20,000|"
            "현금 환불 -100|현금결제 -700|카드결제 -200",
            "일자 소 계|총매출액 -5,679|상품권 회수 -20,000|현금 환불 -100|현금결제 -700|카드결제 -200"}));
    drill(*bills, 0, 2);
    const QString receipt = "20200310 4 I24010200001 2020031000100004-01 2020-03-10 14:00:00 0007 "
                            "누리봄 상품권 8 4770 909 5679";
    EXPECT_EQ(std::exchange(shown, {}), receipt);
    test::click(*bills, "bsSkinButton3");
    EXPECT_EQ(shown, receipt);
    test::clickCell(*bills, "AdvStringGrid8", 1, "count_ymd"); // a subtotal
    EXPECT_EQ(press("bsSkinButton3", bills), "내역을 선택해 주십시오.");
    EXPECT_FALSE(bills->filters().find<PeriodFilter>()->isEnabled());
    test::click(*bills, "BtnClose");
    EXPECT_FALSE(bills->isVisible());
}

TEST_F(TillReports, ComponentsAndChannels)
{
    enterMarch();
    // One component is no longer sold.
    enter(
        R"(insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, qty, unit_price, amt, pay_sw)
             values ('@', '20200310', 4, 1, 'T1', 'T9', '- 무', 1, 0, 0, '1'))");
    ReportScreen& taxes = inMarch(ShowSaleTaxGoodsForm, 10, 10);
    EXPECT_EQ(lines(taxes, 1, "상품명"), (QStringList{"100%국'밥", "김치", "무", ""}));
    test::click(taxes, "Chk_Last");
    taxes.search();
    EXPECT_EQ(lines(taxes, 1),
              (QStringList{
                  "No 1|과세/면세 과세|분류명 국|상품명 무|판매가 0|매출건수 1|총매출 0|매출합계 0|순매출 0|"
                  "부가세 0|할인 0|서비스 0",
                  "No 2|과세/면세 과세|분류명 국|상품명 새 국밥|판매가 10,000|매출건수 1|총매출 10,000|"
                  "매출합계 10,000|순매출 9,100|부가세 900|할인 0|서비스 0",
                  "No 3|과세/면세 과세|분류명 국|상품명 새 김치|판매가 0|매출건수 1|총매출 0|매출합계 0|"
                  "순매출 0|부가세 0|할인 0|서비스 0",
                  "No 국|매출건수 3|총매출 10,000|매출합계 10,000|순매출 9,100|부가세 900|할인 0|서비스 0"}));
    test::choose(taxes, "TaxGB", "면세");
    taxes.search();
    EXPECT_EQ(sum(taxes, 0, "tax_amt"), "0");
    EXPECT_EQ(taxes.grid(1).lineCount(), 0);
    enter(R"(
        update pi_master set tax_sw = '3' where prod_cd = 'T1';
        insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_nm, tax_sw) values ('@', 'T3', 'T0', '술', '2');
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm) values ('@', 'T0', '주류');
        insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200310', 6);
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, amt, vat, pay_sw)
        values ('@', '20200310', 6, 1, 'T1', 'T1', 1, 50, 5, '0'), ('@', '20200310', 6, 2, 'T3', 'T0', 3, 330, 30, '1'))");
    taxes.search();
    EXPECT_EQ(
        lines(taxes, 0).filter("강남점"),
        QStringList{
            "매장명 강남점|과세 수량 0|과세 부가세 0|과세 매출합계 0|면세 매출건수 1|면세 매출합계 9,700"});
    EXPECT_EQ(lines(taxes, 1, "과세/면세,상품명,매출합계").filter("10,000"),
              QStringList{"면세 새 국밥 10,000"});
    test::choose(taxes, "TaxGB", "전체");
    taxes.search();
    EXPECT_EQ(lines(taxes, 0).filter("강남점"),
              QStringList{"매장명 강남점|과세 수량 3|과세 부가세 30|과세 매출합계 330|면세 매출건수 1|"
                          "면세 매출합계 9,700"});
    EXPECT_EQ(lines(taxes, 1, "No,과세/면세,분류명,상품명,매출합계"),
              (QStringList{"1 면세 국 무 0", "2 면세 국 새 국밥 10,000", "3 면세 국 새 국밥 50",
                           "4 면세 국 새 김치 0", "국 10,050", "6 과세 주류 술 330", "주류 330"}));
    test::choose(taxes, "TaxGB", "과세");
    taxes.search();
    EXPECT_EQ(sum(taxes, 0, "free_amt") + ' ' + sum(taxes, 1, "매출합계"), "0 330");
    EXPECT_EQ(lines(inMarch(ShowSaleTaxGoodsForm, 12, 12), 1, "매출건수,매출합계"),
              (QStringList{"-1 -10,000", "-1 -10,000"}));

    // The other order of that number is another store's, and other codes have the app's letter.
    enter(R"(
        update pi_master set bcd_no = '880-' || prod_cd where prod_l1_cd like 'T%';
        insert into spider_order_code_info values ('ORDER_STATE', 'A', '접수');
        delete from os_deliveryapp where sal_ymd = '20200310';
        insert into spider_order_state values ('@', '20200310', 4, 'A1'), ('@', '20200310', 7, 'A2'); -- of an unknown channel
        insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200310', 7);
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, amt, pay_sw) values ('@', '20200310', 7, 1, 'T1', 'T1', 1, 70, '1');
        insert into spider_order values ('@', 'A1', 'A'), ('I24010200002', 'A1', 'W');
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt, pay_sw) values ('@', '20200310', 4, 8, 'T3', 'T0', '술', 1, 100, 100, '1'))");
    EXPECT_EQ(
        lines(inMarch(ShowSaleDeliveryforGoodsForm, 5, 10), 0,
              "No,배달분류,대분류명,상품명,바코드,판매가,매출건수,총매출,매출합계,순매출,부가세,할인,P할인,"
              "프로모션할인"),
        (QStringList{"1 요기요 국 100%국'밥 880-T1 10,000 -2 -20,000 -17,000 -15,200 -1,800 -2,000 -1,000 0",
                     "국 -2 -20,000 -17,000 -15,200 -1,800 -2,000 -1,000 0",
                     "요기요 -2 -20,000 -17,000 -15,200 -1,800 -2,000 -1,000 0",
                     "4 앱주문 주류 술 880-T3 100 1 100 100 100 0 0 0", "주류 1 100 100 100 0 0 0 0",
                     "6 앱주문 국 100%국'밥 880-T1 10,000 1 10,000 9,700 8,800 900 0 0 300",
                     "7 앱주문 국 김치 880-T2 500 1 500 500 500 0 0 0 0",
                     "국 2 10,500 10,200 9,300 900 0 0 300", "앱주문 3 10,600 10,300 9,400 900 0 0 300"}));

    // The channels in the order in which they stand; two names are one.
    EXPECT_EQ(
        ask(R"(
                  select string_agg(names, ' ' order by code)
                  from (select delivery_channel_code(name) as code, string_agg(name, '+' order by name) as names
                        from unnest('{배민,배달의민족,요기요,웹주문,앱주문,보이는ARS,테블릿,바코드,키오스크,위메프오,위메프,먹깨비,서구배달,
                                      배달특급,쿠팡,네이버,60M,모바일,더페이,홈서비스,띵동,페이코,배슐랭,스폰지,땡겨요,우버이츠,본오더,카카오,SSG,
                                      배달통,그 밖}'::text[]) name
                        group by 1) c)"),
        "배달의민족+배민 먹깨비 서구배달 배달특급 쿠팡 네이버 60M 모바일 더페이 홈서비스 요기요 띵동 페이코 "
        "배슐랭 스폰지 땡겨요 우버이츠 본오더 카카오 위메프오 SSG 웹주문 배달통 그 밖 앱주문 보이는ARS "
        "테블릿 "
        "바코드 키오스크 위메프");

    ReportScreen& members = inMarch(ShowSaleInquiryForCustGoodsForm, 10, 10);
    test::type(members, "edtGoods", "김치\n");
    EXPECT_EQ(lines(members, 0, "구매일자,구매매장,영수증번호,대분류,상품명,판매가,수량,매출합계"),
              QStringList{"2020-03-10 강남점 2020031000100004 국 김치 500 1 500"});
    test::find<QLineEdit>(members, "edtGoods")->clear();
    test::type(members, "edtGoods", "%국'\n");
    QStringList bought = lines(members, 0, "매출합계,할인금액");
    bought.sort();
    EXPECT_EQ(bought, (QStringList{"-10,000 0", "19,600 400"}));
    test::type(members, "OptionStore", "역");
    EXPECT_EQ(members.valueOf("goods"), QString());
    test::type(members, "edtGoods", "김치");
    test::type(members, "OptionStore", "점"); // none was picked
    EXPECT_EQ(members.valueOf("goods"), "김치");

    // One member gave back on the 5th, another bought on the 10th.
    enter("insert into ms_card (store_idx, card_no, cust_cd) values ('@', '11', '100001'); "
          "update ms_master set cust_nm = '홍길동', cp_no = '010-1234-5678' where store_idx = '@' and "
          "cust_cd = '100001'; "
          "update pi_master set bcd_no = case prod_cd when 'T2' then '880' else '770' end");
    EXPECT_EQ(lines(inMarch(ShowSaleInquiryForCustGoodsForm, 2, 2), 0),
              QStringList{"고객명 홍길동|핸드폰번호 010-1234-5678|구매일자 2020-03-02|구매매장 "
                          "강남점|영수증번호 2020030200100001|대분류 국|상품명 100%국'밥|판매가 10,000|수량 "
                          "2|매출합계 17,000|할인금액 3,000|서비스 0"});
    for (const auto& [box, text, bought] : {std::tuple("edCustNm", "홍길동", "2020-03-05"),
                                            {"edCPNo", "12345", "2020-03-05"},
                                            {"edCardNo", "11", "2020-03-05"},
                                            {"edtBcd", "88", "2020-03-10"}}) {
        ReportScreen& found = inMarch(ShowSaleInquiryForCustGoodsForm, 5, 10);
        test::type(found, box, QString(text) + '\n');
        EXPECT_EQ(lines(found, 0, "count_ymd"), QStringList{bought}) << box;
    }
    test::click(*screen, "Chk_Last");
    screen->search();
    EXPECT_EQ(lines(*screen, 0, "상품명"), QStringList{"새 김치"});
    test::choose(*screen, "CbPiCode", "일품요리");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(TillReports, DebtsAndASheetForEachCustomer)
{
    enter(R"(
        delete from cs_master_sum;
        insert into ms_master (store_idx, cust_cd, cust_nm)
        select '@', code, '김/[별]' from unnest('{190001,190002,190003}'::text[]) code
        union all select brand_idx, '290001', case when brand_idx = (select brand_idx from directory.ecm_store_info where store_idx = '@')
                                                   then '우리' else '남' end from directory.ecm_brand
        union all values ('@', '290001', '옛 이름'), ('I24010200006', '290002', '남'), ('I24010200002', '290003', '이웃'), ('I24010200002', '090001', '남');
        insert into cs_master_sum values ('@', '190001', '20200331', 1), ('@', '190002', '20200331', 1), ('@', '190003', '20200331', 1),
                                         ('@', '290001', '20200301', 99000), ('@', '290001', '20200331', 20000), ('@', '290001', '20200331', 3), ('@', '290001', null, 4), ('@', '290002', '20200331', 1), ('@', '290003', '20200331', 5), ('@', '090001', '20200331', 5);
        insert into cs_master (store_idx, cust_cd, sal_ymd, cre_amt, use_yn)
        select '@', code, day, amount, 'Y' from unnest(array['190001', '290001']) code, (values ('20200201', 30000), ('20200301', 10000)) c (day, amount)
        union all values ('@', '190001', '20200201', 70, 'N'), ('@', '190001', '20200302', 70, 'N'), ('@', '190003', '20200302', 8, 'Y'); -- who paid nothing yet
        insert into cs_received (store_idx, cust_cd, sal_ymd, rcv_amt, cut_amt, pay_kind, cancel_yn)
        select '@', code, day, amount, coalesce(nullif(amount / 8, 100), case when amount is null then 60 end), kind, cancelled
        from unnest(array['190001', '190002', '290001']) code, (values ('20200303', 4000, '01', 'N'), ('20200304', 800, '02', 'N'), ('20200305', null, '01', 'N'), ('20200303', 88, '01', 'Y'),
                                                                       ('20200402', 88, '01', 'N')) r (day, amount, kind, cancelled);
        update cs_master set bill_no = '외상', upd_dt = sal_ymd; update cs_received set bill_no = '수금', upd_dt = sal_ymd)");
    const char* const amounts = "고객명,전일미수금,기간미수금,총미수금";
    EXPECT_EQ(lines(inMarch(ShowSaleInquiryForReceived_MergeForm, 1, 31), 0),
              (QStringList{"고객명 우리|전일미수금 15,360|기간미수금 4,640|총미수금 20,000",
                           "고객명 이웃|전일미수금 5|기간미수금 0|총미수금 5"}));
    test::type(*screen, "EditCustNM", "별\n");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    ReportScreen& screen = inMarch(ShowSaleInquiryForReceivedForm, 1, 31);
    EXPECT_EQ(lines(screen, 0, QString("회원코드,") + amounts),
              (QStringList{"190001 김/[별] 30,000 4,640 34,640", "190002 김/[별] 0 0 0",
                           "190003 김/[별] 0 8 8", "290001 옛 이름 30,000 4,640 34,640"}));
    test::type(screen, "EditCustNM", "별\n");
    EXPECT_EQ(screen.grid().lineCount(), 3);
    drill(screen, 0);
    EXPECT_EQ(
        lines(screen, 1),
        (QStringList{
            "고객명 김/[별]|매출일자 2020-03-01|영수증번호 외상|외상금액 10,000|현금수금 0|카드수금 0|절사 0",
            "고객명 김/[별]|매출일자 2020-03-03|영수증번호 수금|외상금액 0|현금수금 4,000|카드수금 0|절사 "
            "500",
            "고객명 김/[별]|매출일자 2020-03-04|영수증번호 수금|외상금액 0|현금수금 0|카드수금 800",
            "고객명 김/[별]|매출일자 2020-03-05|영수증번호 수금|외상금액 0|카드수금 0|절사 60"}));

    screen.filters().find<PeriodFilter>()->reset(); // not searched yet
    screen.command(Tool::Excel);
    messages.texts.clear();
    const auto sheets = office::readWorkbook(workFolder("Excel") + "/외상관리(2020-03-01~2020-03-31).xlsx");
    ASSERT_EQ(sheets.size(), 3);
    EXPECT_EQ(sheets[0].rows.size(), 6);
    EXPECT_TRUE(sheets[1].name.endsWith("(190002)"));
    EXPECT_EQ(sheets[1].cell(1, 4), "4000");
}

TEST_F(TillReports, PartnerLinesCountByTheirKind)
{
    enterMarch();
    enter(
        R"(insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, cancel_yn, dc_amt, dc_amt_etc1, use_point)
             select store, day, 1, 1, type, cancel_yn, case when type in ('2', '14') then 1 end, nullif(earned, 0), case when type in ('5', '34', '71') then 20 end
             from (values ('1', 'N', 5000), ('1', 'Y', 9), ('2', 'N', 0), ('2', 'Y', 0), ('3', 'N', 700), ('3', 'Y', 300), ('5', 'N', 0), ('5', 'Y', 0),
                          ('14', 'N', 0), ('14', 'Y', 0), ('34', 'N', 0), ('71', 'N', 0)) l (type, cancel_yn, earned),
                  (values ('@', '20200302'), ('@', '20200402'), ('I24010200002', '20200302')) b (store, day);
             insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, cancel_yn, dc_amt) values ('@', '20200303', 1, 1, '2', 'N', 6), ('@', '20200304', 1, 1, '71', 'N', 6))");
    EXPECT_EQ(lines(inMarch(ShowSaleMirtlePSearchForm, 1, 31), 0,
                    "매장명,영업일자,포인트적립,포인트적립건수,추후적립,추후적립 "
                    "건수,포인트사용,포인트사용건수,적립 - 사용"),
              QStringList{"강남점 2020-03-02 5,000 1 400 0 20 1 5,380"});
    EXPECT_EQ(lines(inMarch(ShowSaleMirtleTSearchForm, 1, 31), 0,
                    "매장명,기프티콘 사용(금액),기프티콘 건수,포인트 적립(금액),포인트 적립 건수,추후 "
                    "적립(금액),추후 적립 건수,포인트 사용(금액),포인트 사용 건수,정산금액"),
              QStringList{"강남점 7 2 5,000 1 400 0 20 1 5,373"});
    EXPECT_EQ(lines(inMarch(ShowSaleMirtleGSearchForm, 1, 31), 0),
              (QStringList{"매장명 강남점|영업일자 2020-03-02|기프티콘 사용금액 1|기프티콘 사용건수 1",
                           "매장명 강남점|영업일자 2020-03-03|기프티콘 사용금액 6|기프티콘 사용건수 1"}));
    test::choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(lines(*screen, 0, "매장명"), (QStringList{"신촌점", "신촌점"}));
    // Another bill was paid so too. Other groups and stores have other names for the codes.
    enter(R"(
        update os_pay set card_apv_no = '1' where pay_kind = '01';
        update os_pay set pay_kind = '02', card_apv_no = '2' where sal_ymd = '20200302' and sal_seq = 5; -- by card, not in cash
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, card_apv_no, cancel_yn) values ('@', '20200302', 5, '2020030200100005-02', '01', '3', 'Y');
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, cancel_yn) values ('@', '20200302', 1, '2020030200100009-01', '01', 'Y');
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, cancel_yn) values ('@', '20200303', 5, '2020030300100005-01', '02', 'N');
        insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, cancel_yn, use_point)
        values ('@', '20200302', 5, 2, '45', 'N', 9), -- a partner without a name
               ('@', '20200302', 5, 1, '34', 'N', 4), ('@', '20200303', 5, 1, '34', 'N', 5);
        insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_seq, dc_nm) values ('@', '0002', 'X1', 34, '! 다른 것'), ('I24010200002', '0001', 'X1', 34, '! 남의 것'))");
    test::nameColumns("os_associates", "code_no prod_nm", "sal_ymd = '20200302'");
    ReportScreen& cards = inMarch(ShowGiftConSearchForm, 1, 31);
    EXPECT_EQ(lines(cards, 0), (QStringList{"매장명 강남점|할인코드 모바일상품권|수량 1|할인합계 1",
                                            "매장명 강남점|할인코드 온들포인트|수량 3|할인합계 29",
                                            "매장명 소계|수량 4|할인합계 30"}));
    drill(cards, 0, 1);
    EXPECT_EQ(lines(cards, 1), (QStringList{"영수증번호 2020030200100001|수량 1|할인금액 20|소득공제 공제",
                                            "영수증번호 2020030200100005|수량 1|할인금액 4",
                                            "영수증번호 2020030300100005|수량 1|할인금액 5"}));
    drill(cards, 1);
    EXPECT_EQ(lines(cards, 2),
              QStringList{"일자 2020-03-02|상품명 prod_nm|수량 1|할인금액 20|쿠폰번호 code_no"});
    drill(cards, 0, 2); // the subtotal
    EXPECT_EQ(cards.grid(1).lineCount(), 0);
    test::choose(cards, "cmbGiftCon", "온들포인트");
    cards.search();
    EXPECT_EQ(lines(cards, 0, "수량,할인합계"), (QStringList{"3 29", "3 29"}));
    expectBothStores(cards);

    // Each kind has its amount in another field (1, 2, 3), and some are vouchers for money.
    enter(
        R"(insert into os_associates (store_idx, sal_ymd, sal_seq, type, prod_nm, apv_type, cancel_yn, dc_amt, dc_amt_etc1, use_point)
             select '@', '20200320', 1, type, '커피', approval, 'N', 1, 2, 3
             from (values ('14', '02'), ('14', '04'), ('16', ''), ('20', null), ('34', ''), ('37', ''), ('45', ''), ('54', ''), ('77', '01'), ('77', '02')) k (type, approval))");
    EXPECT_EQ(
        ask(
            R"(select string_agg(concat_ws(' ', type, prod_nm, amt), ', ' order by type, prod_nm desc)
                                from partner_card_line where sal_ymd = '20200320')"),
        "14 커피 1, 14 금액권 1, 16 금액권 1, 20 금액권 1, 34 커피 3, 37 커피 3, 45 금액권 3, 54 커피 2, "
        "77 커피 3, 77 금액권 3");
}

TEST_F(TillReports, BusinessDaysOfThreeMonths)
{
    enter(R"(insert into oc_register (store_idx, sal_ymd, pos_no, reg_seq, oc_gb, sum_gb)
             select '@', day, pos, 1, '2', '2' from unnest(array['20191231', '20200101', '20200229', '20200201', '20200301', '20200331', '20200401']) day, unnest(array['001', '002']) pos
             union all values ('@', '20200330', '001', 1, '1', '2'), ('@', '20200330', '001', 2, '2', '1'),
                              ('I24010200002', '20200310', '001', 1, '2', '2'))");
    ReportScreen& screen = open(ShowStoreBusinessDayCountForm);
    screen.filters().find<MonthFilter>()->setMonth({2020, 3, 1});
    screen.search();
    EXPECT_EQ(lines(screen, 0, "매장명,01월,02월,03월,휴일,영업일 점수").filter("강남점"),
              QStringList{"강남점 1 2 2 86 5.5%"});
    EXPECT_EQ(screen.grid().model().columns()[1].caption, "01월");
    test::asMaker("update directory.ecm_store_info set store_use = 'N' where store_nm = '강남점'");
    screen.search();
    EXPECT_FALSE(test::column(screen, "AdvStringGrid8", "STORE_NM").contains("강남점")) << "closed by now";
    test::choose(screen, "OptionOpen", "폐점");
    screen.search();
    EXPECT_TRUE(test::column(screen, "AdvStringGrid8", "STORE_NM").contains("강남점"));
}

TEST_F(TillReportsOfAStore, ATableIsSettledWhileItIsLookedAt)
{
    enter("update os_order_h set sal_ymd = '20200302'; update os_order set sal_ymd = '20200302', upd_dt = "
          "'24:10' "
          "where pay_sw = '0'");
    // One table is open, with a dish that was cancelled and one that was taken back; the other has paid.
    enter(R"(
        update ti_master set tbl_nm = case store_idx when '@' then '창가' else '홀' end where tbl_no = '001';
        insert into os_order_h (store_idx, sal_ymd, sal_seq, pay_sw, amt, tbl_no, in_won)
        values ('@', '20200303', 1, '0', 9000, '001', 3), ('@', '20200303', 2, '1', 500, '002', 1), ('@', '20200303', 5, '0', 800, '003', 2), ('I24010200002', '20200303', 1, '0', 60, '001', 1);
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, amt, menu_dc, pay_sw, clr_cd, upd_dt)
        values ('@', '20200301', 1, 1, '물', 1, 1, 0, '0', null, '2020-03-01 09:00:00'), ('@', '20200303', 5, 1, '국밥', 1, 800, 0, '0', null, '2020-03-03 12:30:00'),
               ('@', '20200303', 1, 1, '국밥', 2, 10000, 1000, '0', null, '2020-03-03 12:00:00'), ('@', '20200303', 1, 2, '김치', 1, 70, 0, '0', '04', '2020-03-03 11:00:00'),
               ('@', '20200303', 1, 5, '물', 1, 9, 0, '1', null, '2020-03-03 11:30:00'), -- was paid at once
               ('@', '20200303', 1, 3, '차', 1, 5, 0, '0', null, '2020-03-03 12:01:00'), ('@', '20200303', 1, 4, '차', -1, -5, 0, '0', null, '2020-03-03 12:02:00'),
               ('@', '20200303', 2, 1, '국밥', 1, 500, 0, '1', null, '2020-03-03 10:00:00'), ('I24010200002', '20200303', 1, 1, '국밥', 1, 60, 0, '0', null, '2020-03-03 09:00:00');
        update os_order set code_dc = 200, point_dc = 30, prom_dc = 4 where menu_dc = 1000;
        update os_order set upd_dt = to_char(sysdate() - interval '7510 seconds', 'YYYY-MM-DD HH24:MI:SS') where sal_ymd = '20200303' and sal_seq = 5)");
    ReportScreen& screen = open(ShowSaleOrderInfoForm);
    screen.filters().find<DayFilter>()->setDay({2020, 3, 3});
    screen.search();
    EXPECT_EQ(lines(screen, 0), QStringList{"매장명 강남점|테이블수 2|금액합계 9,800"});
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1, "테이블명,객수,총매출"), (QStringList{"창가 3 9,000", "테이블 3 2 800"}));
    EXPECT_EQ(lines(screen, 1, "주문시간").first() + ' ' + lines(screen, 1, "경과시간").last(),
              "2020-03-03 12:00:00 2시간 5분");
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2), QStringList{"상품명 국밥|수량 2|합계금액 10,000|할인 1,234"});

    screen.filters().find<DayFilter>()->setDay({2020, 3, 2});
    screen.search();
    drill(screen, 0);
    EXPECT_GT(screen.grid(1).lineCount(), 0) << "also with a time that can't be read";
    enter("update os_order_h set pay_sw = '1'; update os_order set pay_sw = '1' where pay_sw = '0'");
    drill(screen, 1);
    EXPECT_EQ(screen.grid(2).lineCount(), 0);
    screen.search();
    EXPECT_EQ(screen.grid(0).lineCount() + screen.grid(1).lineCount(), 0);
}

TEST_F(TillReports, ServicesLeadFromTheStoreToTheGoods)
{
    const QDate today = QDate::currentDate();
    ReportScreen& screen = search(ShowSaleBillServiceForm, today.addDays(-20), today);
    const char* const amounts[] = {"amt7", "amt", "amt", "amt7"};
    for (int list = 0; list < 3; ++list) {
        ASSERT_GT(screen.grid(list).lineCount(), 0);
        drill(screen, list);
        EXPECT_EQ(screen.grid(list + 1).model().sumOfField(amounts[list + 1]),
                  screen.grid(list).currentRow()->decimal(amounts[list]));
    }
    drill(screen, 0);
    EXPECT_EQ(screen.grid(3).lineCount(), 0);
}

TEST_F(TillReports, ServicesOfAPeriodAreListedByReason)
{
    const QDate today = QDate::currentDate();
    ReportScreen& screen = search(ShowSaleServiceForm, today.addDays(-20), today);
    ASSERT_GT(screen.grid().lineCount(), 0);
    drill(screen, 0);
    EXPECT_EQ(screen.grid(1).model().sumOfField("amt7"), screen.grid().currentRow()->decimal("amt7"));

    enterMarch();
    enter(R"(
        update os_order set ord_gb = 'S', qty = 1, svc_cd = 'X' || tbl_sal_seq where sal_ymd = '20200310';
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, ord_gb, svc_cd)
        select '@', '20200310', 4, 10 + n, '차', 1, n, 'S', '0' || n from generate_series(1, 6) n)");
    ReportScreen& march = inMarch(ShowSaleServiceForm, 10, 11);
    EXPECT_EQ(lines(march, 0, "고객,직원,접대,손실,행사,기타,합계"), QStringList{"1 2 3 4 5 6 20,021"});
    drill(march, 0);
    QStringList reasons = lines(march, 1, "구분,수량,서비스 매출");
    reasons.sort();
    EXPECT_EQ(reasons.join('|'),
              "2 20,000|고객 1 1|기타 1 6|손실 1 4|접대 1 3|직원 1 2|행사 1 5"); // two codes have no name
    EXPECT_EQ(sum(inMarch(ShowSaleServiceForm, 12, 12), 0, "amt7"), "-20,021");
}

TEST_F(TillReports, GoodsGivenAwayCountOnceForTwoPaymentsAndAreNotRefunded)
{
    enterMarch();
    enter("update os_order set ord_gb = 'S', svc_cd = case sal_seq when 4 then '03' else '02' end where "
          "sal_ymd like '20200%' and qty > 0");
    enter("insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, "
          "qty, unit_price, ord_gb, svc_cd, pay_sw) "
          "values ('@', '20200302', 1, 9, 'T2', 'T1', '김치', 1, 500, 'S', '02', '1'), "
          "('@', '20200302', 1, 8, 'T2', 'T1', '묵은 김치', 1, 700, 'S', '02', '1'), "
          "('@', '20200302', 1, 5, 'T1', 'T1', '김치', 1, 600, 'S', '02', '1'), " // other goods of that name
          "('@', '20200310', 4, 8, 'T2', 'T1', '김치', 1, 500, 'S', '02', '1'), "
          "('@', '20200310', 4, 7, 'T2', 'T1', '김치', -1, 500, 'S', '02', '1'), "
          "('@', '20200302', 1, 7, 'T2', 'T1', '물김치', 1, 9, 'S', '02', '1'), "
          "('@', '20200302', 1, 6, 'T2', 'T1', '물김치', -1, 9, 'S', '02', '1')"); // was taken back
    ReportScreen& screen = inMarch(ShowGoodsSaleServiceForm, 1, 31);
    EXPECT_EQ(lines(screen, 0), (QStringList{"상품명 100%국'밥|서비스 수량 4|서비스 합계 40,000",
                                             "상품명 김치|서비스 수량 1|서비스 합계 600",
                                             "상품명 김치|서비스 수량 1|서비스 합계 500",
                                             "상품명 묵은 김치|서비스 수량 1|서비스 합계 700"}));
    test::choose(screen, "SVCGB", "직원");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "서비스 수량,서비스 합계"),
              (QStringList{"2 20,000", "1 600", "1 500", "1 700"}));
    drill(screen, 0, 2);
    EXPECT_EQ(lines(screen, 1, "일자,서비스 합계"), (QStringList{"2020-03-02 500", "소 계 500"}));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1),
              (QStringList{"일자 2020-03-02|매장명 강남점|영수증 번호 2020030200100001|서비스 수량 2|"
                           "서비스 합계 20,000|서비스 구분 직원",
                           "일자 소   계|서비스 수량 2|서비스 합계 20,000"}));
    test::choose(screen, "SVCGB", "고객");
    screen.search();
    EXPECT_EQ(screen.grid().lineCount(), 0);
}

TEST_F(TillReports, CashReceiptsByStateAndKind)
{
    enterMarch();
    enter("update os_pay set card_apv_no = '1', card_no = '010' where sal_ymd like '202003%' and pay_amt <> "
          "4000");
    ReportScreen& days = inMarch(ShowSearchSaleCashDForm, 1, 31);
    EXPECT_EQ(lines(days, 0, "일자,금액"), (QStringList{"2020-03-02 16,100", "2020-03-10 10,000"}));
    drill(days, 0);
    EXPECT_EQ(
        lines(days, 1),
        (QStringList{"일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100001-01|카드번호 010|승인번호 1|"
                     "승인금액 7,000|구분 정상|결제구분 현금",
                     "일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100005-01|카드번호 010|승인번호 1|"
                     "승인금액 9,100|구분 정상|결제구분 상품권"}));
    days.command(Tool::Excel);
    messages.texts.clear();
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/일 별 현금영수증 조회(2020-03-01~2020-03-31).xlsx"));
    test::choose(days, "OptionPayKind", "상품권");
    days.search();
    EXPECT_EQ(sum(days, 0, "pay_amt"), "19,100");
    expectBothStores(days);

    ReportScreen& month = open(ShowSearchSaleCashMForm);
    month.filters().find<MonthFilter>()->setMonth({2020, 3, 1});
    test::click(month, "RadioButton1");
    month.search();
    EXPECT_EQ(lines(month, 0, "일자,금액"), QStringList{"2020-03 27,000"});
    drill(month, 0);
    EXPECT_EQ(lines(month, 1, "승인금액,구분"), (QStringList{"10,000 취소", "7,000 반품", "10,000 반품"}));
    month.command(Tool::Excel);
    messages.texts.clear();
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/월 별 현금영수증 조회(3월).xlsx"));
}

TEST_F(TillReports, CollectionsByCardAreCancelledOrRefunded)
{
    enterMarch();
    enter(
        R"(insert into cs_received (store_idx, sal_ymd, bill_no, pay_kind, rcv_amt, card_type, card_month, cancel_yn)
             values ('@', '20200302', '2020030200100001-02', '02', 3000, 'LOTTE CARD', '0', 'N'),
                    ('@', '20200302', 'b', '02', 500, 'LOTTE CARD', '2', 'Y'), ('@', '20200302', 'c', '01', 70, null, null, 'N');
             update cs_received set upd_dt = '2020-03-02 12:34:5' || card_month, card_no = '4321', card_apv_no = '77';
             insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, card_type, card_month, cancel_yn, allpay_yn, bigo)
             values ('@', '20200302', 7, 'd', '02', 9, '현대', '0', 'N', 'B', '20200305'), -- not for a debt
                    ('@', '20200302', 7, 'b', '02', 500, 'LOTTE CARD', '2', 'Y', null, '20200305'))");
    const char* const figures =
        "card_company,승인정보(A)|일시불,취소정보(B)|일시불,취소정보(B)|할부,합계(A-B)|건수,승인계";
    ReportScreen& collected = inMarch(ShowFreePayReceivedCardForm, 2, 2);
    EXPECT_EQ(lines(collected, 0, figures), QStringList{"LOTTE CARD 3,000 0 500 1 3,000"});
    drill(collected, 0);
    EXPECT_EQ(lines(collected, 1),
              (QStringList{"매장명 강남점|일자 2020-03-02|시간 12:34:50|영수증번호 "
                           "2020030200100001-02|카드번호 4321|할부기간 0|승인번호 77|"
                           "승인금액 3,000|구분 정상|카드사명 LOTTE CARD",
                           "매장명 강남점|일자 2020-03-02|시간 12:34:52|영수증번호 b|카드번호 4321|할부기간 "
                           "2|승인번호 77|승인금액 500|구분 취소|"
                           "카드사명 LOTTE CARD"}));
    EXPECT_EQ(lines(inMarch(ShowFreePayReceivedCardForm, 5, 5), 0, figures),
              (QStringList{"LOTTE CARD 0 3,000 0 -1 -3,000", "현대 0 0 0 0 0"}));
}

TEST_F(TillReports, TicketsBelongToThePaymentOfTheirDay)
{
    enter(R"(
        insert into os_ticket_sale_mst (store_idx, sal_ymd, ticket_sale_idx, pay_kind, sale_type, cancel_yn, total_sum, vat)
        values ('@', '20200302', '1', '01', 1, 'N', 9000, 900), ('@', '20200303', '1', '01', 2, 'N', 4000, 400),
               ('@', '20200304', '1', '01', 1, 'Y', 500, 0), ('@', '20200305', '1', '01', 10, 'N', 60, 0),
               ('@', '20200306', '1', '02', 3, 'N', 30, 0),
               ('I24010200002', '20200302', '1', '01', 1, 'N', 7, 0), ('I24010200005', '20200302', '1', '01', 1, 'N', 8, 0);
        insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, dc_ticket_cd, qty, money_sum, sale_type)
        select store_idx, sal_ymd, '1', '0002', 1, total_sum, sale_type from os_ticket_sale_mst where sal_ymd like '202003%')");
    test::nameColumns("os_ticket_sale_mst", "posno card_type", "sal_ymd like '202003%'");
    test::nameColumns("os_ticket_sale_sub", "dc_ticket_nm", "sal_ymd like '202003%'");
    enter(R"(
        insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, qty) values ('@', '20200302', '2', 5); -- of another payment
        insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, dc_ticket_cd, qty, sale_type) values ('@', '20200303', '1', '0001', 5, 10), ('@', '20200305', '1', '0001', 5, 1);
        update os_ticket_sale_mst set upd_dt = '2020-03-02 12:34:56';
        update os_ticket_sale_sub set dc_money = 3)");
    ReportScreen& unsearched = open(ShowSaleTicketListForm);
    ShowSaleTicketListForm();
    QTest::mouseDClick(unsearched.grid().table().viewport(), Qt::LeftButton);
    EXPECT_EQ(std::exchange(messages.texts, {}), QStringList{"선택된 데이터가 없습니다."});

    ReportScreen& screen = inMarch(ShowSaleTicketListForm, 1, 31);
    EXPECT_EQ(
        lines(screen, 0),
        (QStringList{"매장명 강남점|일자 2020-03-02|타입 판매|구분 정상|포스번호 posno|정산시간 12:34:56|"
                     "영수증번호 1|결제종류 현금|카드사 card_type|총매출 9,000|부가세 900",
                     "매장명 강남점|일자 2020-03-03|타입 반품|구분 정상|포스번호 posno|정산시간 12:34:56|"
                     "영수증번호 1|결제종류 현금|카드사 card_type|총매출 -4,000|부가세 -400",
                     "매장명 강남점|일자 2020-03-06|타입 반품|구분 이전|포스번호 posno|정산시간 12:34:56|"
                     "영수증번호 1|결제종류 카드|카드사 card_type|총매출 -30|부가세 0"}));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1),
              QStringList{"일자 2020-03-02|영수증번호 1|단가 3|수량 1|금액 9,000|식권명 dc_ticket_nm"});
    test::choose(screen, "cbType", "취소");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "구분,총매출"), QStringList{"취소 500"});
    EXPECT_EQ(screen.grid().model().style(0, 0).text, QColor(Qt::red));
    test::choose(screen, "cbType", "정상");
    screen.showTabOf(2);
    EXPECT_EQ(
        lines(screen, 2),
        (QStringList{
            "매장명 강남점|일자 2020-03-02|타입 판매|식권 명 저녁식권|단가 3|수량 1|금액 9,000|결제종류 현금",
            "매장명 강남점|일자 2020-03-03|타입 반품|식권 명 저녁식권|단가 3|수량 1|금액 4,000|결제종류 현금",
            "매장명 강남점|일자 2020-03-06|타입 이전반품|식권 명 저녁식권|단가 3|수량 1|금액 30|결제종류 "
            "카드"}));

    screen.filters().find<StoreFilter>()->reset(); // 일산점 is closed
    screen.showTabOf(0);
    screen.search();
    EXPECT_EQ(lines(screen, 0, "매장명,총매출"),
              (QStringList{"강남역점 7", "강남점 9,000", "강남점 -4,000", "강남점 -30", "신촌점 27,000",
                           "신촌점 -12,000", "신촌점 -90"}));
}

TEST_F(TillReports, EachPartnerHasItsOwnLinesAndAmounts)
{
    enter(R"(
        insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, dc_type, cancel_yn, dc_amt, use_point)
        select store, day, 1, 1, type, dc_type, cancel_yn, 1, points
        from (values ('17', '1', 'N', 300), ('17', '0', 'N', 20), ('17', '1', 'Y', 20), ('061 ', '0', 'N', 700), ('61', '0', 'Y', 20), ('61', '1', 'N', 20),
                     ('60', '0', 'N', 20)) l (type, dc_type, cancel_yn, points),
             (values ('@', '20200302'), ('@', '20200402'), ('I24010200002', '20200302')) b (store, day);
        insert into os_mobile_pay values ('@', '20200302', 1, 1, '27', '가', 5000, 'N'), ('@', '20200302', 1, 2, '27', '가', 20, 'Y'), ('@', '20200302', 1, 3, '28', '나', 20, 'N'),
                                         ('@', '20200402', 1, 1, '27', '가', 20, 'N');
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn) values ('@', '20200302', 1, '2020030200100001-01', 'Y');
        update dc_code set dc_seq = 60 where store_idx = '@' and dcgrp_cd = '0001' and dc_seq = 14)");
    test::nameColumns("os_associates", "code_no user_name tel_no prod_nm", "sal_ymd = '20200302'");
    ReportScreen& points = inMarch(ShowPaycoSearchForm, 1, 31);
    EXPECT_EQ(sum(points, 0, "dc_amt"), "300");
    drill(points, 0);
    EXPECT_EQ(lines(points, 1), QStringList{"영수증번호 2020030200100001|할인수량 1|할인금액 300"});
    drill(points, 1);
    EXPECT_EQ(lines(points, 2), QStringList{"일자 2020-03-02|상품명 PAYCO POINT|수량 1|할인금액 300"});
    EXPECT_EQ(sum(inMarch(ShowSaleInquiryForMobilePayForm, 1, 31), 0, "dc_amt"), "5,000");
    drill(*screen, 0);
    drill(*screen, 1);
    EXPECT_EQ(lines(*screen, 2), QStringList{"일자 2020-03-02|결제수단 가|수량 1|결제금액 5,000"});
    test::choose(*screen, "cmbPayco", "전체");
    screen->search();
    EXPECT_EQ(said(), "결제 방식을 선택해 주십시요.");
    EXPECT_EQ(lines(inMarch(ShowPembaPointForm, 1, 31), 0),
              QStringList{"매장명 강남점|일자 2020-03-02|바코드번호 code_no|고객명 user_name|전화번호 "
                          "tel_no|포인트사용금액 700"});

    EXPECT_EQ(sum(inMarch(ShowGiftConSearchForm, 1, 31), 0, "dc_amt"), "0");
    const auto setFranchise = [](const QString& key) {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "PARTNER_CARD_FRANCHISE_1", key);
    };
    setFranchise(GetFranchiseIdx());
    const auto restore = qScopeGuard([&] { setFranchise({}); });
    EXPECT_EQ(sum(inMarch(ShowGiftConSearchForm, 1, 31), 0, "dc_amt"), "1");
}

TEST_F(TillReports, DepositsAreBalancedAndOpenToTheirMovements)
{
    enter(R"(
        insert into cs_balance_sum values ('@', 'T1', 800), ('@', 'T2', 0), ('@', 'T3', 60), ('@', 'T4', 9), ('I24010200002', 'T1', 7);
        insert into cs_balance (store_idx, cust_cd, sal_ymd, balance_type, balance_amt, cancel_yn)
        values ('@', 'T1', '20200302', '0', 900, 'N'), ('@', 'T1', '20200302', '1', 50, 'Y'), ('@', 'T1', '20200402', '1', 100, 'N'),
               ('@', 'T2', '20200302', '2', 5, 'N'), ('@', 'T3', '20200302', '0', 60, 'Y'), ('@', 'T4', '20200402', '0', 9, 'N'), ('I24010200002', 'T1', '20200302', '0', 7, 'N');
        insert into ms_master (store_idx, cust_cd, cust_nm, cp_no) values ('@', 'T1', '가', '010-1'), ('@', 'T2', '나', '010-2'), ('I24010200002', 'T1', '남', '010-3');
        update cs_balance set upd_dt = '2020-03-02 12:34:5' || balance_type)");
    test::nameColumns("cs_balance", "balance_seq bigo", "sal_ymd like '202003%'");
    ReportScreen& screen = inMarch(ShowCSBalanceForm, 1, 31);
    EXPECT_EQ(lines(screen, 0, "balance_sum").last(), "9") << "on any day, of an unknown member";
    drill(screen, 0);
    EXPECT_EQ(sum(screen, 1, "금액"), "1,000");
    EXPECT_FALSE(screen.filters().find<PeriodFilter>()->isEnabled());
    test::click(screen, "Chk_Date");
    EXPECT_TRUE(screen.filters().find<PeriodFilter>()->isEnabled());
    screen.search();
    EXPECT_EQ(lines(screen, 0), QStringList{"매장명 강남점|고객명 가|전화번호 010-1|예치금 800"});
    test::click(screen, "bsSkinButton1");
    messages.texts.clear();
    EXPECT_TRUE(QFile::exists(workFolder("Report") + "/예치금내역 (2020-03-01~2020-03-31).xlsx"));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1), QStringList{"일자 2020-03-02|예치금번호 balance_seq|예치금 타입 적립|금액 "
                                            "900|수정시간 2020-03-02 12:34:50|비고 bigo"});
    test::type(screen, "Edt_Customer", "나\n");
    EXPECT_EQ(screen.grid().lineCount(), 0);

    test::click(screen, "Chk_Zero");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "balance_sum"), QStringList{"0"});

    ReportScreen& details = inMarch(ShowCSBalanceDetailForm, 1, 31);
    EXPECT_EQ(lines(details, 0, "금액").filter("100").first(), "100") << "of another month";
    test::click(details, "Chk_Date");
    details.search();
    EXPECT_EQ(lines(details, 0),
              (QStringList{"매장명 강남점|일자 2020-03-02|고객명 가|전화번호 010-1|예치금번호 "
                           "balance_seq|예치금 타입 적립|금액 900|수정시간 2020-03-02 12:34:50|비고 bigo",
                           "매장명 강남점|일자 2020-03-02|고객명 나|전화번호 010-2|예치금번호 "
                           "balance_seq|예치금 타입 절사|금액 5|수정시간 2020-03-02 12:34:52|비고 bigo"}));
    test::choose(details, "BalanceType", "사용");
    details.search();
    EXPECT_EQ(details.grid().lineCount(), 0);
    test::choose(details, "BalanceType", "적립");
    details.search();
    EXPECT_EQ(lines(details, 0, "cust_nm"), QStringList{"가"});
    test::choose(details, "BalanceType", "절사");
    details.search();
    EXPECT_EQ(lines(details, 0, "cust_nm"), QStringList{"나"});
    test::choose(details, "BalanceType", "전체");
    test::type(details, "Edt_Customer", "가\n");
    EXPECT_EQ(lines(details, 0, "cust_nm"), QStringList{"가"});
}

TEST_F(TillReports, EnterPicksAStoreForTheDebtsOfIntegratedMembersAndThenSearches)
{
    ReportScreen& screen = open(ShowSaleInquiryForReceived_MergeForm);
    auto* name = test::find<QLineEdit>(screen, "OptionStore");
    name->setFocus();
    QTest::keyClick(name, Qt::Key_Return);
    EXPECT_GT(screen.grid().lineCount(), 0);

    screen.filters().find<StoreFilter>()->reset();
    bool wasAsked = false;
    const auto timer = test::whenDialogOpens([&](QWidget& picker) {
        wasAsked = true;
        picker.close();
    });
    QTest::keyClick(name, Qt::Key_Return);
    delete timer;
    EXPECT_TRUE(wasAsked);
}

TEST_F(TillReports, TheTotalOfGuestsNamesTheSexes)
{
    enterMarch();
    // On the next day nobody was counted.
    enter("insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200303', 1)");
    ReportScreen& guests = inMarch(ShowSaleDailyForSexAndAgeForm, 2, 3);
    EXPECT_EQ(lines(guests, 0, "일자,여성,women,women_amt,men,men_amt"),
              (QStringList{"2020-03-02 10대 0명 0 5명 20,000", "20대 6명 20,000 7명 20,000",
                           "30대 2명 20,000 1명 20,000", "40대 8명 20,000 9명 20,000",
                           "50대 10명 20,000 11명 20,000", "60대 3명 20,000 0명 0",
                           "2020-03-03 10대 0명 0 0명 0", "20대 0명 0 0명 0", "30대 0명 0 0명 0",
                           "40대 0명 0 0명 0", "50대 0명 0 0명 0", "60대 0명 0 0명 0"}));
    const grid::Model& model = guests.grid().model();
    QStringList total;
    for (int column = model.columnOf("women_band"); column < model.columnCount(); ++column)
        total += model.footerText(column, 0);
    EXPECT_EQ(total.join(' '), "여자 29명 100,000 남자 33명 100,000");
}
