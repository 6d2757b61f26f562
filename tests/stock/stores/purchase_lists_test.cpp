#include "purchases.h"

namespace {

using Show = void (*)();

// A purchase with figures of its own everywhere. 강남역점 has one under the same keys.
class PurchaseLists : public Purchases {
  protected:
    PurchaseLists()
    {
        test::asMaker(R"(
        create temp table shop as select store_idx from directory.ecm_store_info where store_nm in ('강남점', '강남역점');
        insert into erp_order_in_master (store_idx, or_statement_cd, or_m_com_cd, or_m_date, or_m_in_date, or_m_state, or_m_money,
                                         or_m_tax, or_m_sum, or_m_sale_money, or_m_sale_tax, or_m_sale_sum, or_m_bigo)
        select store_idx, voucher, supplier, '2020-03-01 22:00', '2020-03-05', state, money, 12, 13, 14, 15, 16, '뒷문'
        from shop, (values ('T0', '0001', '발주완료', 10), ('T1', '0003', '입고완료', 11)) o (voucher, supplier, state, money);
        insert into erp_order_in_client (store_idx, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost,
                                         or_c_quamtity, or_c_money, or_c_tax, or_c_sum, or_c_sale_money, or_c_sale_tax,
                                         or_c_sale_sum, or_c_sale_cost)
        select store_idx, voucher, n, material, '상자', '02', 21, 22, 23, 24, 25, 26, 27, 28, price
        from shop, (values ('T1', 1, '0101', 2200), ('T1', 2, '0003', 0), ('T0', 1, '0002', 0)) l (voucher, n, material, price);
        insert into erp_stockin_master (store_idx, st_statement_cd, st_or_statement_cd, st_m_com_cd, st_m_date, st_m_money,
                                        st_m_tax, st_m_sum)
        select store_idx, 'T1', 'T1', '0003', '2020-03-05', 31, 32, 33 from shop;
        insert into erp_stockin_client (store_idx, st_statement_cd, st_or_statement_cd, st_c_cd, st_c_mat_cd, st_c_cost,
                                        st_c_quamtity, st_c_money, st_c_tax, st_c_sum)
        select store_idx, 'T1', 'T1', n, material, 41, 10, 42, 43, 44 from shop, (values (1, '0101'), (2, '0003')) l (n, material);
        insert into erp_yet_stockin_client (store_idx, yet_statement_cd, yet_or_statement_cd, yet_c_cd, yet_c_mat_cd, yet_m_com_cd,
                                            yet_c_quamtity, yet_c_money, yet_c_tax, yet_c_sum, yet_new_c_quamtity, yet_new_c_money,
                                            yet_new_c_tax, yet_new_c_sum, yet_state, yet_m_in_date, yet_m_date, yet_create_date)
        select store_idx, 'T1', 'T1', n, material, '0003', 12, 51, 52, 53, 5, 100, 200, 300, state, '2020-02-28', '2020-03-01', '2020-03-05'
        from shop, (values (1, '0101', '입고완료'), (2, '0003', '미입고등록')) l (n, material, state);
        insert into erp_return_in_master (store_idx, re_statement_cd, re_m_com_cd, re_m_date, re_m_state, re_m_money, re_m_tax,
                                          re_m_sum, re_m_sale_money, re_m_sale_tax, re_m_sale_sum, re_m_bigo)
        select store_idx, 'T2', '0001', '2020-03-01', '반품확정', 61, 62, 63, 64, 65, 66, '시든 잎' from shop;
        insert into erp_return_in_client (store_idx, re_statement_cd, re_c_cd, re_c_mat_cd, re_c_standard, re_c_unit, re_c_cost,
                                          re_c_quamtity, re_c_money, re_c_tax, re_c_sum)
        select store_idx, 'T2', 1, '0001', '단', '02', 71, 72, 73, 74, 75 from shop;
        update erp_material set mat_quamtity = 80 + right(mat_cd, 1)::integer)");
    }
    // The number of lines when each period is a day, so many days beside that of the purchase.
    int search(int ordered, int delivered = 0)
    {
        const QDate order(2020, 3, 1), delivery(2020, 3, 5);
        QList<QDate> days{order.addDays(ordered), delivery.addDays(delivered)};
        if (screen->objectName() == "TfmCompanyAndStockSearch") days = {delivery.addDays(ordered)};
        const auto periods = screen->findChildren<PeriodFilter*>();
        for (int i = 0; i < periods.size(); ++i)
            periods[i]->setPeriod(days[i], days[i]);
        screen->search();
        return screen->grid().lineCount();
    }

    const QList<Show> all{ShowOrderInMasterForm, ShowStockInMasterForm,       ShowReturnInMasterForm,
                          ShowYetStockInForm,    ShowOrderAndStockSearchForm, ShowCompanyAndStockSearchForm};
};

} // namespace

TEST_F(PurchaseLists, ShowEachFigureInItsPlace)
{
    const std::pair<Show, QString> lists[]{
        {ShowOrderInMasterForm,
         "전표번호 T1|발주일자 2020-03-01|거래처명 한강주류|입고날자 2020-03-05|상태구분 입고완료|"
         "발주금액 11.00|발주세액 12.00|발주합계 13.00|판매금액 14|판매세액 15|판매합계 16|비고 뒷문\n"
         "전표번호 T0|발주일자 2020-03-01|거래처명 새벽시장 채소|입고날자 2020-03-05|상태구분 발주완료|"
         "발주금액 10.00|발주세액 12.00|발주합계 13.00|판매금액 14|판매세액 15|판매합계 16|비고 뒷문\n"
         "발주금액 21.00|발주세액 24.00|발주합계 26.00\n"
         "순번 2|자재명 두부|규격 상자|발주단위 박스|단가 21.00|수량 22.0|금액 23.00|부가세 24.00|"
         "합계 25.00|판매금액 26|판매세액 27|판매합계 28|현재고 83.0\n"
         "순번 1|자재명 소주|규격 상자|발주단위 박스|단가 21.00|수량 22.0|금액 23.00|부가세 24.00|"
         "합계 25.00|판매금액 26|판매세액 27|판매합계 28|현재고 81.0"},
        {ShowStockInMasterForm,
         "전표번호 T1|발주일자 2020-03-01|거래처명 한강주류|입고날자 2020-03-05|상태구분 입고완료|"
         "발주금액 11.00|발주세액 12.00|발주합계 13.00|입고금액 31.00|입고세액 32.00|입고합계 33.00|"
         "판매금액 14|판매세액 15|판매합계 16|비고 뒷문\n"
         "전표번호 T0|발주일자 2020-03-01|거래처명 새벽시장 채소|입고날자 2020-03-05|상태구분 발주완료|"
         "발주금액 10.00|발주세액 12.00|발주합계 13.00|판매금액 14|판매세액 15|판매합계 16|비고 뒷문\n"
         "발주금액 21.00|발주세액 24.00|발주합계 26.00|입고금액 31.00|입고세액 32.00|입고합계 33.00|"
         "판매금액 28|판매세액 30|판매합계 32\n"
         "순번 1|자재명 소주|규격 상자|발주단위 박스|단가 21.00|수량 22.0|금액 23.00|부가세 24.00|"
         "합계 25.00|판매금액 26|판매세액 27|판매합계 28|현재고 81.0\n"
         "순번 2|자재명 두부|규격 상자|발주단위 박스|단가 21.00|수량 22.0|금액 23.00|부가세 24.00|"
         "합계 25.00|판매금액 26|판매세액 27|판매합계 28|현재고 83.0"},
        {ShowReturnInMasterForm,
         "전표번호 T2|반품일자 2020-03-01|거래처명 새벽시장 채소|상태구분 반품확정|반품금액 61.00|"
         "반품세액 62.00|반품합계 63.00|판매금액 64|판매세액 65|판매합계 66|비고 시든 잎\n"
         "반품금액 61.00|반품세액 62.00|반품합계 63.00\n"
         "순번 1|자재명 대파|규격 단|발주단위 박스|단가 71.00|수량 72.0|금액 73.00|부가세 74.00|"
         "합계 75.00|현재고 81.0"},
        {ShowYetStockInForm,
         "발주일자 2020-02-28|거래처명 한강주류|자재명 두부|상태구분 미입고등록|미입고수량 12.0|"
         "입고수량 5.0|금액 51.00|부가세 52.00|합계 53.00|입고예정일 2020-03-01|순번 2|과세구분 면세\n"
         "발주일자 2020-02-28|거래처명 한강주류|자재명 소주|상태구분 입고완료|미입고수량 12.0|"
         "입고수량 5.0|금액 51.00|부가세 52.00|합계 53.00|입고예정일 2020-03-01|순번 1|"
         "과세구분 부가세포함\n"
         "금액 102.00|부가세 104.00|합계 106.00"},
        // Only what has been booked has come late.
        {ShowOrderAndStockSearchForm,
         "매입처 새벽시장 채소|자재명 애호박|규격 1개|단위 박스|발주일자 2020-03-01|발주수량 22.0|"
         "발주금액 23.00|부가세 24.00|합계액 25.00|입고수량 0.0|입고금액 0.00|부가세 0.00|합계 0.00|"
         "수량차이 22.0\n"
         "매입처 한강주류|자재명 소주|규격 1병|단위 박스|발주일자 2020-03-01|발주수량 22.0|"
         "발주금액 23.00|부가세 24.00|합계액 25.00|입고일자 2020-03-05|입고수량 15.0|입고금액 142.00|"
         "부가세 243.00|합계 344.00|수량차이 7.0\n"
         "매입처 한강주류|자재명 두부|규격 1개|단위 박스|발주일자 2020-03-01|발주수량 22.0|"
         "발주금액 23.00|부가세 24.00|합계액 25.00|입고일자 2020-03-05|입고수량 10.0|입고금액 42.00|"
         "부가세 43.00|합계 44.00|수량차이 12.0"},
        {ShowCompanyAndStockSearchForm,
         "거래처명 한강주류|대분류 식재료|품명 두부|규격 1개|수량 10.0|매입단가 41.00|매입가 42.00|"
         "부가세 43.00|매입합계 44.00\n"
         "거래처명 한강주류|대분류 주류·음료|품명 소주|규격 1병|수량 10.0|매입단가 41.00|매입가 42.00|"
         "부가세 43.00|매입합계 44.00|판매단가 2,200.00|판매가 20,000.00|부가세 2,000.00|"
         "판매합계 22,000.00|매출이익 21,956.00|이익율 99.80 %\n"
         "거래처명 합 계|수량 20.0|매입단가 82.00|매입가 84.00|부가세 86.00|매입합계 88.00|"
         "판매단가 2,200.00|판매가 20,000.00|부가세 2,000.00|판매합계 22,000.00|매출이익 21,956.00|"
         "이익율 99.80 %\n"
         "수량 20.0|매입단가 82.00|매입가 84.00|부가세 86.00|매입합계 88.00|판매단가 2,200.00|"
         "판매가 20,000.00|부가세 2,000.00|판매합계 22,000.00|매출이익 21,956.00|이익율 99.80 %"}};
    for (const auto& [show, shown] : lists) {
        open(show);
        search(0);
        QStringList lines;
        for (const List& list : screen->report().lists) {
            lines += captionedLines(*screen, list.name);
            if (test::gridOf(*screen, list.name).hasFooter())
                lines += test::captioned(*screen, list.name, -1);
        }
        EXPECT_EQ(lines.join('\n'), shown);
    }
}

TEST_F(PurchaseLists, AreSearchedWithinEachPeriod)
{
    for (const Show show : all) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        const bool hasOne = screen->findChildren<PeriodFilter*>().size() == 1;
        for (const int aside : {1, -1}) {
            EXPECT_EQ(search(aside), 0);
            EXPECT_EQ(search(0, aside) > 0, hasOne);
        }
    }
}

TEST_F(PurchaseLists, APeriodMayBeLeftOut)
{
    for (const auto& [show, boxes] :
         {std::pair(&ShowOrderInMasterForm, QStringList{"MDate_Box", "MINDateBox"}),
          {&ShowStockInMasterForm, {"MDate_Box", "MINDateBox"}},
          {&ShowReturnInMasterForm, {"MDate_Box"}},
          {&ShowYetStockInForm, {"MDate_Box", "MINDateBox"}}}) {
        open(show);
        for (const QString& box : boxes) {
            box == "MDate_Box" ? search(1) : search(0, 1);
            press(box.toLatin1());
            screen->search();
            EXPECT_GT(screen->grid().lineCount(), 0)
                << screen->objectName().toStdString() << box.toStdString();
            press(box.toLatin1());
        }
    }
}

TEST_F(PurchaseLists, ButtonsDoNothingOverAnEmptyOne)
{
    for (const Show show : all) {
        open(show);
        search(1);
        for (const char* button : {"BtnInsert", "BtnEdit", "BtnDec", "BtnCen", "BtnRetern"})
            if (screen->findChild<QWidget*>(button)) {
                EXPECT_EQ(press(button), "") << screen->objectName().toStdString() << button;
            }
    }
}

TEST_F(PurchaseLists, AreExportedUnlessTheyAreEmpty)
{
    for (const auto& [show, file, refusal] :
         {std::tuple(&ShowOrderInMasterForm, "", "엑셀전환 할 자료가 없습니다."), // it is opened at once
          {&ShowStockInMasterForm, "매장_자재_입고등록", ""},
          {&ShowReturnInMasterForm, "매장_자재_반품발주", ""},
          {&ShowOrderAndStockSearchForm, "발주대비입고현황", ""},
          {&ShowCompanyAndStockSearchForm, "거래처별 매입현황_강남점", ""}}) {
        open(show);
        search(0);
        command(Tool::Excel);
        EXPECT_EQ(said().section('/', -1).section('(', 0, 0), file);
        search(1);
        command(Tool::Excel);
        EXPECT_EQ(said(), refusal) << file;
    }
}

TEST_F(Purchases, MarginsAreThoseOfWhatCame)
{
    const QString order = ordered({{"대파", "4", "3000"}, {"두부", "1", "1700"}});
    ask("update erp_order_in_client set or_c_sale_cost = case or_c_mat_cd when '0001' then 7000 else 3600 "
        "end where or_statement_cd = '" +
        order.toUtf8() + "' returning 1");
    receive(order, "3");
    ask("update erp_material_input set mat_in_tax_division = '1' returning 1"); // from now on
    open(ShowCompanyAndStockSearchForm);
    screen->filters().find<PeriodFilter>()->setPeriod(QDate::currentDate(), QDate::currentDate());
    test::type(*screen, "OptionCom", "새벽\n");
    screen->search();
    EXPECT_EQ(shown("대파", "or_sale_margin", "MasterGrid"), "12,000.00");
    EXPECT_EQ(test::column(*screen, "MasterGrid", "or_sale_rate").last(), "56.50 %") << "of both";
}

TEST_F(Purchases, SalesAreTaxedLikeTheirOrderOrWhatCameWithoutOne)
{
    ask("update erp_material_input set mat_in_tax_division = '1' returning 1");
    const QString order = ordered({{"대파", "3", "3000"}});
    receive(order, "3");
    for (const char* change :
         {"erp_order_in_client set or_c_sale_cost = 7000, or_c_quamtity = 0, or_c_sale_tax = 0, "
          "or_c_sale_sum = 0",
          "erp_order_in_client set or_c_quamtity = 3, or_c_sale_tax = 2100, or_c_sale_sum = 23100",
          "erp_stockin_client set st_c_cost = 0, st_c_money = 0, st_c_tax = 0, st_c_sum = 0"}) {
        ask(QByteArray("update ") + change + " where store_idx = :store returning 1");
        open(ShowCompanyAndStockSearchForm);
        screen->filters().find<PeriodFilter>()->setPeriod(QDate::currentDate(), QDate::currentDate());
        test::type(*screen, "OptionCom", "새벽\n");
        screen->search();
        EXPECT_EQ(shown("대파", "or_c_sale_sum", "MasterGrid"), "23,100.00") << change;
    }
}
