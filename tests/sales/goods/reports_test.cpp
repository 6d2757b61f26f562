#include "platform/folders.h"
#include "platform/office/reader.h"
#include "reports.h"
#include "subjects/store_filter.h"

#include <QComboBox>
#include <QFile>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QTest>

namespace {

struct Window {
    void (*show)();
    QMap<QByteArray, QString> totals; // of 강남점 in March
    QString line = {};                // one of them
};

// They differ in the cancel codes that they respect, in components and in the promotion discount.
const QList<Window> windows{
    {ShowSaleInquiryForGoodsForm,
     {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"VAT", "1,800"}, {"QTY", "6"}},
     "No 4|분류명 식사|상품명 옛 '찌개\\|바코드 8801|판매가 9,000|매출건수 2|총매출 18,000|매출합계 "
     "17,000|순매출 15,400|부가세 1,600|할인 500|P할인 300|프로모션할인 200"},
    {ShowSaleInquiryForGoods123Form,
     {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"VAT", "1,800"}, {"QTY", "6"}},
     "No 1|대분류 식사|중분류 찌개|소분류 장찌개|관리코드 M000001|상품명 옛 '찌개\\|바코드 8801|판매가 "
     "9,000|매출건수 2|총매출 18,000|매출합계 17,000|순매출 15,400|부가세 1,600|할인 500|P할인 "
     "300|프로모션할인 200"},
    {ShowSaleInquiryForStoreGoodsForm,
     {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"VAT", "1,800"}, {"QTY", "6"}},
     "No 1|매장명 강남점|분류명 식사|상품명 옛 '찌개\\|바코드 8801|판매가 9,000|매출건수 2|총매출 "
     "18,000|매출합계 17,000|순매출 15,400|부가세 1,600|할인 500|P할인 300|프로모션할인 200"},
    {ShowSaledayToStoreForm,
     {{"AMT", "23,250"}, {"TOTAMT", "29,300"}, {"QTY", "6"}, {"DC", "1,050"}},
     "일자 2019-03-05|점포코드 S0001|매장명 강남점|상품코드 000001|상품명 옛 '찌개\\|판매수량 2|총매출액 "
     "18,000|할인 1,050|합계 16,950"},
    {ShowSaleInquiryForGoodsTakeForm,
     {{"AMTSUM", "4,000"}},
     "No 1|분류명 포장상품|상품명 햅쌀 4kg|상품코드 000022|바코드 8800999900518|판매가 4,000|매출건수 "
     "1|총매출 4,000|매출합계 4,000|순매출 4,000|부가세 0|할인 0|P할인 0|프로모션할인 0"},
    {ShowSaleInquiryForGoodsFForm,
     {{"AMTSUM", "19,300"}, {"TOTAMT", "20,300"}, {"QTY", "3"}},
     "No 4|분류명 식사|상품명 옛 '찌개\\|바코드 8801|판매가 9,000|매출건수 2|총매출 18,000|매출합계 "
     "17,000|순매출 15,400|부가세 1,600|할인 500|P할인 300|프로모션할인 200"},
    {ShowSaleInquiryForGoodsSaleGForm,
     {{"AMTSUM", "23,300"}, {"TOTAMT", "29,300"}, {"QTY", "6"}, {"SCALE_G", "450"}},
     "No 2|분류명 식사|상품명 옛 '찌개\\|바코드 8801|매출건수 2|저울(g) 0|총매출 18,000|매출합계 "
     "17,000|순매출 15,400|부가세 1,600|할인 500|P할인 300|프로모션할인 200"},
    {ShowSaleInquiryForGoodsKidForm,
     {{"AMTSUM", "23,500"},
      {"TOTAMT", "29,300"},
      {"QTY", "6"},
      {"LIST_PRICE", "65,000"},
      {"AT_LIST_PRICE", "43,500"},
      {"OVER_LIST_PRICE", "-14,200"}},
     "No 3|분류명 식사|상품명 옛 '찌개\\|바코드 8801|판매가 9,000|매출건수 2|단가매출 18,000|초과매출 "
     "0|총매출 18,000|매출합계 17,200|순매출 15,600|부가세 1,600|할인 500|P할인 300"},
    {ShowSaleInquiryForERPGoodsForm,
     {{"AMTSUM", "12,500"}, {"TOTAMT", "18,300"}, {"QTY", "5"}},
     "No 6|분류명 주력|상품명 옛 '찌개\\|관리코드 M000001|판매가 9,000|매출건수 2|총매출 18,000|매출합계 "
     "17,200|순매출 15,600|부가세 1,600|할인 500|P할인 300"},
    {ShowSaleInquiryForERPStoreGoodsForm,
     {{"AMTSUM", "12,500"}, {"TOTAMT", "18,300"}, {"QTY", "5"}},
     "No 4|매장명 강남점|분류명 주력|상품명 옛 '찌개\\|관리코드 M000001|판매가 9,000|매출건수 2|총매출 "
     "18,000|매출합계 17,200|순매출 15,600|부가세 1,600|할인 500|P할인 300"},
    {ShowSaleInquiryForSetGoodsForm,
     {{"AMTSUM", "21,300"}, {"TOTAMT", "22,300"}, {"QTY", "3"}},
     "No 4|분류명 식사|상품명 옛 '찌개\\|판매가 9,000|매출건수 2|총매출 18,000|매출합계 17,000|순매출 "
     "15,400|부가세 1,600|할인 500|P할인 300|프로모션할인 200"},
    {ShowSaleInquiryForGoodsDetailForm,
     {{"AMTSUM", "32,000"}, {"TOTAMT", "38,000"}, {"QTY", "9"}},
     "매장명 강남점|분류명 식사|상품명 옛 '찌개\\|판매가 9,000|매출건수 2|총매출 18,000|매출합계 "
     "17,000|순매출 15,400|부가세 1,600|할인 500|P할인 300|프로모션할인 200"},
    {ShowSaleInquiryForpurchaseForm,
     {{"AMTSUM", "32,000"}, {"TOTAMT", "38,000"}, {"QTY", "9"}, {"PURAMT", "18,060"}, {"RATE", "43.56 %"}},
     "No 식사|매출건수 6|총매출 29,000|매출합계 28,000|순매출 25,400|부가세 2,600|할인 500|P할인 "
     "300|프로모션할인 200|매입단가 24,350|매입합계 10,700|매출이익 17,300|이익율 61.79 %"},
    {ShowSaleMoreInquiryForGoodsForm,
     {{"AMTSUM", "23,000"},
      {"TOTAMT", "29,000"},
      {"QTY", "7"},
      {"TOTALPER", "30.95"},
      {"CASH", "4,500"},
      {"CARD", "8,500"}},
     "No 3|분류명 식사|상품명 옛 '찌개\\|바코드 8801|판매가 9,000|매출건수 2|총매출 18,000|매출합계 "
     "17,000|순매출 15,400|부가세 1,600|할인 500|P할인 300|현금 9,000|현금비율 50.0|카드 9,000|카드비율 "
     "50.0|합계 18,000|구성비 42.86|프로모션할인 200"},
    {ShowSaleInquiryForPIGoodsForm,
     {{"AMTSUM", "32,300"}, {"TOTAMT", "38,300"}, {"QTY", "7"}, {"DC", "1,000"}},
     "분류명 식사|매출수량 4|총매출 29,300|매출합계 28,300|순매출 25,700|부가세 2,600|할인합계 "
     "1,000|매출합계 비율 96.6"},
    {ShowSaleInquiryForABCGoodsForm,
     {{"AMTSUM", "32,000"}, {"AMT", "38,000"}, {"QTY", "6"}, {"RATE", "99.38%"}, {"DC", "1,000"}},
     "NO 1|ABC A|상품분류 식사|상품명 옛 '찌개\\|단가 9,000|수량 2|총매출 18,000|매출합계 17,000|구성비 "
     "55.90%|할인액 1,000"},
    {ShowSaleInquiryForPITimeForm, {{"FIGURE", "32,000"}, {"FIGURE@05", "17,000"}}},
    {ShowSaleInquiryForPITime2Form, {{"AMTSUM@13", "24,000"}, {"QTY@05", "2"}, {"QTY@06", "0"}}},
    {ShowSaleInquiryForPIMonthForm, {{"FIGURE@201902", "15,200"}, {"FIGURE@201903", "33,030"}}},
    {ShowSaleInquiryForPIDayForm,
     {{"FIGURE", "33,030"}, {"FIGURE@20190306", "-15,170"}, {"FIGURE@20190331", "0"}}},
    {ShowSaleForOrdEmpNoForm, {{"FIGURE", "28,000"}, {"FIGURE@I240102000010002", "28,000"}}},
    {ShowSaleForCalEmpNoForm, {{"FIGURE", "32,000"}, {"FIGURE@I240102000010001", "32,000"}}},
};

// Total less discounts is what was paid, which is the net amount and its tax.
void expectAmountsToAddUp(ReportScreen& screen)
{
    const grid::Model& model = screen.grid().model();
    const int sold = model.columnOf("GOODS_NM") < 0 ? -1 : model.find({{"GOODS_NM", "옛 '찌개\\"}});
    if (sold < 0) return;
    const auto sum = [&](const QString& captions) {
        int amount = 0;
        for (int column = 0; column < model.columnCount(); ++column)
            if (model.columns()[column].caption.contains(QRegularExpression(captions)))
                amount += model.text(sold, column).remove(',').toInt();
        return amount;
    };
    EXPECT_EQ(sum("^총매출") - sum("할인"), sum("^매출합계$")) << screen.report().name;
    if (model.columnOf("PDC") >= 0) {
        EXPECT_EQ(sum("^할인$") - sum("^P할인$"), 500 - 300) << screen.report().name;
    }
    if (model.columnOf("PUREAMT") >= 0) {
        EXPECT_EQ(sum("^순매출$") + sum("^부가세$"), sum("^매출합계$")) << screen.report().name;
    }
}

TEST_F(GoodsReport, EachTreatsCancellationsSetsAndDiscountsInItsOwnWayAndAddsUp)
{
    for (const auto& [show, totals, line] : windows) {
        searchMarch(show);
        EXPECT_TRUE(line.isEmpty() || captioned().contains(line)) << screen->report().name << '\n'
                                                                  << captioned().join('\n').toStdString();
        for (const auto& [field, expected] : totals.asKeyValueRange()) {
            ASSERT_GE(model().columnOf(field), 0) << screen->report().name << ' ' << field.constData();
            EXPECT_EQ(total(field), expected) << screen->report().name << ' ' << field.constData();
            if (const QByteArray slot = field.mid(field.indexOf('@') + 1);
                slot.size() <= 8 && slot != field) {
                const QString caption = model().columns()[model().columnOf(field)].caption;
                EXPECT_TRUE(caption.startsWith(slot.right(2)))
                    << caption.toStdString() << " over " << slot.constData();
            }
        }
        EXPECT_EQ(test::withoutTotal(screen->grid()), QStringList()) << screen->report().name;
        expectAmountsToAddUp(*screen);
    }
}

TEST_F(GoodsReport, APeriodThatEndsBeforeItBeginsHasNoSales)
{
    for (const auto& [show, totals, line] : windows) {
        open(show);
        auto* period = screen->filters().find<PeriodFilter>();
        if (!period) continue;
        period->setPeriod({2019, 3, 31}, {2019, 3, 1});
        test::type(*screen, "OptionStore", "강남점");
        screen->search();
        for (const QByteArray& field : totals.keys())
            EXPECT_TRUE(total(field).remove(QRegularExpression("[^1-9]")).isEmpty())
                << screen->report().name << ' ' << field.constData();
    }
}

// A component may be of another class than its set. Two codes with one name are one class, unless it is
// sought by code.
class GoodsOfTwoCodes : public GoodsReport {
  protected:
    GoodsOfTwoCodes()
    {
        tenant().script(R"(
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, seq) values ('I24010200001', '0099', '식사', 99);
        update pi_master set prod_l1_cd = '0099' where store_idx = 'I24010200001' and prod_cd = '900001';
        update os_order set prod_l1_cd = '0099' where store_idx = 'I24010200001' and prod_cd = '900001')");
    }
};

TEST_F(GoodsOfTwoCodes, ClassesAddUpToTheWhole)
{
    const struct {
        void (*show)();
        const char* field;
        int ofTheOtherCode = 0;
    } windows[] = {{ShowSaleInquiryForGoodsForm, "AMTSUM"},
                   {ShowSaleInquiryForGoods123Form, "AMTSUM"},
                   {ShowSaleInquiryForStoreGoodsForm, "AMTSUM"},
                   {ShowSaledayToStoreForm, "AMT"},
                   {ShowSaleInquiryForGoodsSaleGForm, "AMTSUM"},
                   {ShowSaleInquiryForGoodsKidForm, "AMTSUM"},
                   {ShowSaleInquiryForSetGoodsForm, "AMTSUM"},
                   {ShowSaleInquiryForpurchaseForm, "AMTSUM"},
                   {ShowSaleMoreInquiryForGoodsForm, "AMTSUM"},
                   {ShowSaleInquiryForPITimeForm, "FIGURE", 11000},
                   {ShowSaleInquiryForPITime2Form, "AMTSUM@13", 11000},
                   {ShowSaleForCalEmpNoForm, "FIGURE", 11000},
                   {ShowSaleInquiryForPIMonthForm, "FIGURE"},
                   {ShowSaleInquiryForPIDayForm, "FIGURE"}};
    for (const auto& window : windows) {
        searchMarch(window.show);
        const auto sum = [&] { return total(window.field).remove(',').toInt(); };
        int left = sum();
        EXPECT_GT(left, 0);
        const int all = model().rowCount();
        for (const char* sold : {"식사", "주류·음료", "포장상품"}) {
            test::choose(*screen, "CbPiCode", sold);
            screen->search();
            left -= sum();
            EXPECT_LT(model().rowCount(), all) << screen->report().name;
        }
        EXPECT_EQ(left, window.ofTheOtherCode) << screen->report().name;
    }
}

TEST_F(GoodsOfTwoCodes, OneWindowIsAlwaysForOneCode)
{
    searchMarch(ShowSaleInquiryForGoodsFForm);
    EXPECT_EQ(total("AMTSUM"), "8,300");
}

TEST_F(GoodsReport, GoodsAreFoundByBarcodeOrByTheNameOfTheirSale)
{
    for (const auto show :
         {ShowSaleInquiryForGoodsForm, ShowSaleInquiryForGoods123Form, ShowSaleInquiryForStoreGoodsForm,
          ShowSaledayToStoreForm, ShowSaleInquiryForGoodsSaleGForm, ShowSaleInquiryForGoodsKidForm,
          ShowSaleInquiryForSetGoodsForm, ShowSaleInquiryForpurchaseForm, ShowSaleMoreInquiryForGoodsForm}) {
        searchMarch(show);
        const char* const ofTheOldName = show == ShowSaleMoreInquiryForGoodsForm ? "0" : "2";
        for (const auto& [box, text, sold] :
             {std::tuple("edtBcd", "8801", "1"), {"edtGoods", "옛", ofTheOldName}}) {
            auto* edit = screen->findChild<QLineEdit*>(box);
            if (!edit) continue;
            edit->setText(text);
            screen->search();
            EXPECT_EQ(total("QTY"), sold) << screen->report().name << ' ' << box;
            edit->clear();
        }
    }
}

TEST_F(GoodsReport, ASupervisorHasTheSalesOfHisStores)
{
    tenant().exec("delete from erp_store_supervisor where store_idx = 'I24010200001'");
    for (const auto show :
         {ShowSaleInquiryForGoodsForm, ShowSaleInquiryForGoodsSaleGForm, ShowSaleInquiryForGoodsDetailForm}) {
        searchMarch(show, "");
        test::choose(*screen, "bsSkinComboBox1", "정유진"); // who looks after 강남역점 alone
        screen->search();
        EXPECT_EQ(total("AMTSUM"), "33,000") << screen->report().name;
    }
}

TEST_F(GoodsWindows, AWeekOfTheDemoChainAgreesWithTheTillsRows)
{
    const QDate last = QDate::currentDate(), first = last.addDays(-6);
    const db::Row expected =
        tenant()
            .query(R"(
        with bill as (
            select store_idx, sal_ymd, sal_seq, 1 as sign from os_master where sal_ymd between :from and :to
            union all
            select distinct store_idx, sal_ymd, sal_seq, -1 from os_pay
            where bigo between :from and :to and cancel_yn = 'N' and allpay_yn = 'B'),
        line as (
            select sign, m.clr_cd as bill_clr_cd, o.*,
                   amt - coalesce(o.menu_dc, 0) - coalesce(o.code_dc, 0) - coalesce(o.point_dc, 0) - coalesce(o.prom_dc, 0) as net
            from bill join os_master m using (store_idx, sal_ymd, sal_seq) join os_order o using (store_idx, sal_ymd, sal_seq)
            where store_idx = 'I24010200001' and o.clr_cd is null)
        select sum(sign * net) as amtsum, sum(sign * vat) as vat,
               sum(sign * qty * case when qty < 0 and amt < 0 then abs(unit_price) else unit_price end) as totamt,
               (select sum(sign * net) from line where bill_clr_cd is distinct from '04') as of_lines
        from (select sign, net, vat, qty, unit_price, amt from line where bill_clr_cd is null
              union all
              select sign, c.amt, c.vat, c.qty, c.unit_price, c.amt
              from line join os_order_setitem c using (store_idx, sal_ymd, sal_seq, tbl_sal_seq)
              where bill_clr_cd is null and c.clr_cd is null) sold)",
                   {{"from", first.toString("yyyyMMdd")}, {"to", last.toString("yyyyMMdd")}})
            .first();
    const auto searchWeek = [&](void (*show)()) {
        test::type(open(show), "OptionStore", "강남점");
        screen->filters().find<PeriodFilter>()->setPeriod(first, last);
        screen->search();
    };
    const auto money = [&](const char* field) {
        return QLocale(QLocale::English).toString(expected.text(field).toDouble(), 'f', 0);
    };
    for (const auto show :
         {ShowSaleInquiryForGoodsForm, ShowSaleInquiryForGoods123Form, ShowSaleInquiryForStoreGoodsForm}) {
        searchWeek(show);
        for (const char* field : {"TOTAMT", "AMTSUM", "VAT"})
            EXPECT_EQ(total(field), money(field)) << screen->report().name << ' ' << field;
    }
    for (const auto show : {ShowSaleInquiryForPITimeForm, ShowSaleForOrdEmpNoForm, ShowSaleForCalEmpNoForm}) {
        searchWeek(show);
        EXPECT_EQ(total("FIGURE"), money("of_lines")) << screen->report().name;
    }
    searchWeek(ShowSaleInquiryForPITime2Form);
    double hours = 0;
    for (int hour = 0; hour < 24; ++hour)
        hours += total("AMTSUM@" + QByteArray::number(hour).rightJustified(2, '0')).remove(',').toDouble();
    EXPECT_EQ(hours, expected.text("of_lines").toDouble());
}

TEST_F(GoodsWindows, ATypedNameGoesWithItsStore)
{
    const struct {
        void (*show)();
        bool before, afterwards; // is there a box for it
    } windows[] = {{ShowSaleInquiryForGoodsKidForm, false, false},
                   {ShowSaleInquiryForGoodsForm, true, true},
                   {ShowSaleInquiryForStoreGoodsForm, true, false}};
    for (const auto& window : windows) {
        open(window.show);
        auto* name = test::find<QLineEdit>(*screen, "edtGoods");
        EXPECT_EQ(name->isVisibleTo(screen), window.before) << screen->report().name;
        test::type(*screen, "OptionStore", "분당\n");
        EXPECT_TRUE(name->isVisibleTo(screen)) << screen->report().name;
        name->setText("찌개");
        test::type(*screen, "OptionStore", "수원");
        EXPECT_EQ(name->isVisibleTo(screen), window.afterwards) << screen->report().name;
        EXPECT_EQ(name->text(), "");
    }
    become("STORE1");
    EXPECT_TRUE(test::find(open(ShowSaleInquiryForGoodsKidForm), "edtGoods")->isVisibleTo(screen));
}

TEST_F(GoodsWindows, ClassesGradesAndHoursBeginYesterday)
{
    for (const auto show :
         {ShowSaleInquiryForPIGoodsForm, ShowSaleInquiryForABCGoodsForm, ShowSaleInquiryForPITimeForm})
        EXPECT_EQ(open(show).filters().find<PeriodFilter>()->from(), QDate::currentDate().addDays(-1));
}

TEST_F(GoodsWindows, FindTheSalesOfToday)
{
    for (const auto show : {ShowSaleInquiryForGoodsTakeForm, ShowSaleInquiryForGoodsFForm,
                            ShowSaleInquiryForSetGoodsForm, ShowSaleInquiryForERPStoreGoodsForm}) {
        test::type(open(show), "OptionStore", "강남점");
        screen->search();
        EXPECT_GT(model().rowCount(), 0) << screen->report().name;
    }
}

TEST_F(GoodsWindows, AStoreChoosesAmongNoSupervisors)
{
    test::become("STORE1");
    EXPECT_EQ(test::find<QComboBox>(open(ShowSaleInquiryForGoodsDetailForm), "bsSkinComboBox1")->count(), 1);
}

// What can be chosen above the lists.
class GoodsFilters : public GoodsWindows {
  protected:
    QComboBox* box(const char* name) const { return test::find<QComboBox>(*screen, name); }
};

TEST_F(GoodsFilters, WhatAnotherStoreOrDayOffersTooStaysChosen)
{
    tenant().exec("update pi_1 set prod_l1_nm = '요리' where store_idx = 'I24010200001'");
    for (const auto show : {ShowSaleForOrdEmpNoForm, ShowSaleInquiryForPIDayForm,
                            ShowSaleInquiryForStoreGoodsForm, ShowSaledayToStoreForm}) {
        test::choose(open(show), "CbPiCode", "일품요리");
        test::type(*screen, "OptionStore", "강남역점\n");
        EXPECT_EQ(box("CbPiCode")->currentText(), "일품요리");
        test::type(*screen, "OptionStore", "강남점\n");
        EXPECT_EQ(box("CbPiCode")->currentText(), "전체");
    }
    test::type(open(ShowSaleInquiryForPITimeForm), "OptionStore", "강남역점\n");
    box("CbPosNo")->setCurrentIndex(1);
    QTest::keyClick(test::find(*screen, "OptionStartDate"), Qt::Key_Down);
    EXPECT_EQ(box("CbPosNo")->currentIndex(), 1);
}

TEST_F(GoodsFilters, TillsAreOfferedForAStore)
{
    for (const auto show : {ShowSaleInquiryForPITimeForm, ShowSaleInquiryForPITime2Form}) {
        EXPECT_EQ(test::find<QComboBox>(open(show), "CbPosNo")->count(), 1) << "without a store";
        test::type(*screen, "OptionStore", "강남");
        test::find(*screen, "OptionStartDate")->setFocus();
        QTest::keyClick(test::find(*screen, "OptionStartDate"), Qt::Key_Down);
        EXPECT_GT(box("CbPosNo")->count(), 1);
    }
}

TEST_F(GoodsFilters, SmallClassesWaitForAMiddleOne)
{
    open(ShowSaleInquiryForERPStoreGoodsForm);
    EXPECT_GT(box("CbPiCode2")->count(), 1);
    test::choose(*screen, "CbPiCode", "주력");
    EXPECT_EQ(box("CbPiCode3")->count(), 1);
}

TEST_F(GoodsFilters, ClassesInUseAreOfferedUnderTheNamesOfTheStore)
{
    tenant().script(
        "update pi_1 set use_yn = 'N' where prod_l1_nm = '일품요리'; "
        "update pi_1 set prod_l1_nm = '역점 식사' where store_idx = 'I24010200002' and prod_l1_nm = '식사'");
    for (const auto show : {ShowSaleInquiryForPITimeForm, ShowSaleInquiryForPITime2Form})
        EXPECT_EQ(test::find<QComboBox>(open(show), "CbPiCode")->findText("일품요리"), -1);
    test::type(open(ShowSaleInquiryForGoodsFForm), "OptionStore", "강남역점");
    EXPECT_GE(box("CbPiCode")->findText("역점 식사"), 0);
    EXPECT_EQ(box("CbPiCode")->findText("일품요리"), -1);
}

TEST_F(GoodsFilters, ClassesOutlastALostConnection)
{
    test::type(open(ShowSaleInquiryForGoodsFForm), "OptionStore", "강남역점");
    const int classes = box("CbPiCode")->count();
    login.keepChanges(); // nothing connects again inside a transaction
    test::loseConnection();
    test::type(*screen, "OptionStore", "강");
    EXPECT_EQ(box("CbPiCode")->count(), classes);
    EXPECT_EQ(press("BtnOpen"), "서버가 연결되지 않았습니다.");
}

class GoodsWorkbook : public GoodsReport {
  protected:
    static office::Table takeSheet(const char* folder)
    {
        const QString file = workFolder(folder) + "/매장별상품별매출조회(2019-03-01-2019-03-31).xlsx";
        const office::Table sheet = office::readWorkbook(file).first();
        QFile::remove(file);
        return sheet;
    }
};

TEST_F(GoodsWorkbook, HasWhatWasSearchedUnderATitle)
{
    searchMarch(ShowSaleInquiryForStoreGoodsForm);
    screen->filters().find<PeriodFilter>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
    screen->command(Tool::Excel);
    messages.texts.clear();
    const office::Table titled = takeSheet("Excel");
    EXPECT_EQ(titled.cell(0, 0), "매장별상품별매출조회 : 2019-03-01 ~ 2019-03-31");
    EXPECT_EQ(titled.rows.last().value(0), "총 계");
    EXPECT_EQ(titled.rows.last().value(8), "23300");
}

TEST_F(GoodsWorkbook, HasNoTitleWhenItIsPlain)
{
    searchMarch(ShowSaleInquiryForStoreGoodsForm);
    screen->command(Tool::Excel);
    const office::Table titled = takeSheet("Excel");
    test::click(*screen, "bsSkinButton1");
    EXPECT_EQ(takeSheet("Report").rows, titled.rows.mid(1));

    const auto setPlain = [](const QString& franchises) {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "STORE_GOODS_PLAIN_EXCEL_FRANCHISES", franchises);
    };
    setPlain("F00000000000, " + GetFranchiseIdx());
    const auto restore = qScopeGuard([&] { setPlain({}); });
    searchMarch(ShowSaleInquiryForStoreGoodsForm); // some franchises always get it so
    screen->command(Tool::Excel);
    messages.texts.clear();
    EXPECT_EQ(takeSheet("Report").rows, titled.rows.mid(1));
}

TEST_F(GoodsWorkbook, SaysItsPeriodInNameAndTitle)
{
    const std::tuple<void (*)(), const char*, const char*> books[] = {
        {ShowSaleInquiryForGoodsForm, "상품별매출조회(2019-03-01~2019-03-31)", "강남점 2019-03-01"},
        {ShowSaleInquiryForPITimeForm, "상품 시간대 별 매출조회(2019-03-01~2019-03-31)", "강남점 2019-03-01"},
        {ShowSaleInquiryForPIMonthForm, "상품 월별 매출조회(2019)", "강남점 2019년"}};
    for (const auto& [show, file, title] : books) {
        searchMarch(show);
        screen->command(Tool::Excel);
        messages.texts.clear();
        const QString book = workFolder("Excel") + '/' + file + ".xlsx";
        EXPECT_TRUE(office::readWorkbook(book).first().cell(0, 0).contains(title)) << file;
    }
}

struct GoodsOfSomeStores : GoodsReport {
    GoodsOfSomeStores() : GoodsReport("HEADSTORE") {}
};

TEST_F(GoodsOfSomeStores, NothingOfAnotherStoreIsCounted)
{
    for (const auto show : {ShowSaleInquiryForGoodsForm, ShowSaleInquiryForStoreGoodsForm,
                            ShowSaleInquiryForPITimeForm, ShowSaleInquiryForABCGoodsForm}) {
        searchMarch(show, "");
        EXPECT_EQ(model().sumOfField(model().columnOf("FIGURE") < 0 ? "AMTSUM" : "FIGURE"),
                  db::Decimal(33000))
            << screen->report().name;
    }
    EXPECT_EQ(total("RATE"), "100.00%");
}

TEST_F(GoodsOfSomeStores, NoWindowFindsAnotherStoreByName)
{
    for (const auto show : {ShowSaleInquiryForGoodsForm,
                            ShowSaleInquiryForGoodsDetailForm,
                            ShowSaleInquiryForGoods123Form,
                            ShowSaleInquiryForPIGoodsForm,
                            ShowSaleInquiryForPITimeForm,
                            ShowSaleInquiryForPITime2Form,
                            ShowSaleInquiryForPIMonthForm,
                            ShowSaleInquiryForPIDayForm,
                            ShowSaleInquiryForABCGoodsForm,
                            ShowSaleInquiryForProdL1ABCGoodsForm,
                            ShowSaleInquiryForSetGoodsForm,
                            ShowSaleForOrdEmpNoForm,
                            ShowSaleForCalEmpNoForm,
                            ShowSaleInquiryForpurchaseForm,
                            ShowSaleMoreInquiryForGoodsForm,
                            ShowSaleInquiryForGoodsTakeForm,
                            ShowSaleInquiryForGoodsFForm,
                            ShowSaleInquiryForGoodsSaleGForm,
                            ShowSaleInquiryForGoodsKidForm,
                            ShowSaleInquiryForStoreGoodsForm,
                            ShowSaledayToStoreForm,
                            ShowSaleInquiryForERPGoodsForm,
                            ShowSaleInquiryForERPStoreGoodsForm}) {
        searchMarch(show, "강남점");
        EXPECT_EQ(model().rowCount(), 0) << screen->report().name;
        EXPECT_EQ(std::exchange(messages.texts, {}), QStringList()) << screen->report().name;
    }
    open(ShowSaleInQuiryForbillProdSelectForm)
        .filters()
        .find<StoreFilter>()
        ->setStore("I24010200001", "강남점");
    screen->search();
    EXPECT_EQ(model().rowCount(), 0);
}

struct GoodsOfAConsignor : GoodsReport {
    GoodsOfAConsignor() : GoodsReport("CONSIGN1") {}
};

TEST_F(GoodsOfAConsignor, OnlyItsOwnAreListed)
{
    test::asMaker("insert into pi_master_consignor (franchise_idx, brand_idx, prod_cd, cons_code) "
                  "select franchise_idx, 'B24010200002', '900001', cons_code from pi_master_consignor where "
                  "cons_code = '001' limit 1");
    searchMarch(ShowSaleConsignorGoodsForm, "");
    EXPECT_EQ(lines({"GOODS_NM", "AMTSUM"}), (QStringList{"햅쌀 4kg|4,000", "|4,000"}));
}

TEST_F(GoodsOfAConsignor, TheyStandUnderTheirPresentNamesWhenAsked)
{
    searchMarch(ShowSaleConsignorGoodsForm, "");
    test::asMaker("update pi_master set prod_nm = '새 쌀' where prod_cd = '000022'");
    test::click(*screen, "Chk_Last");
    screen->search();
    EXPECT_EQ(lines({"GOODS_NM"}).first(), "새 쌀");
}

TEST_F(GoodsOfAConsignor, AnotherBrandSellsNone)
{
    open(ShowSaleConsignorGoodsForm).search();
    EXPECT_GT(model().rowCount(), 0);
    test::choose(*screen, "OptionBrand", "달보드레분식");
    screen->search();
    EXPECT_EQ(model().rowCount(), 0);
}

} // namespace
