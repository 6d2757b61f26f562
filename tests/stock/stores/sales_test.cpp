// What the tills sell is taken out of stock.
#include "fixture.h"

namespace {

class SalesGaps : public StoreStock {
  protected:
    // On 2 January 2020 the tills sold five bottles of beer, and two came back from last year; nothing of it
    // is booked, but 소주 that nobody sold. 강남역점 has sold the same.
    SalesGaps()
    {
        test::asMaker(R"(
        create temp table bottle as
        select store_idx, day, seq, clr from directory.ecm_store_info,
               (values ('20191230', 1, null), ('20200102', 1, null), ('20200102', 2, '01')) b (day, seq, clr)
        where store_nm in ('강남점', '강남역점');
        insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) select * from bottle;
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, cancel_yn, allpay_yn, bigo, tbl_no, pos_no)
        select store_idx, day, seq, '01', 11000, 'N', 'B', '20200102', '001', '001' from bottle where day = '20191230';
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, unit_price, amt, menu_dc, clr_cd)
        select store_idx, day, bottle.seq, line, prod_cd, g.prod_l1_cd, qty, 5500, qty * 5500, qty * 10, line_clr
        from bottle join pi_master g using (store_idx) join erp_material_input m using (store_idx),
             (values (1, '20191230', 2, null), (1, '20200102', 5, null), (2, '20200102', 7, '01')) l (line, sold, qty, line_clr)
        where prod_cd = prodcd and mat_in_name = '병맥주' and day = sold;
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, unit_price, amt)
        select store_idx, '20200102', 1, 3, prod_cd, prod_l1_cd, 13, 9000, 117000 from bottle join pi_master using (store_idx)
        where prod_cd = '000001' and bottle.seq = 1 and day = '20200102')");
        ask("call move_store_material(:store, '0101', '2020-01-02', sold => 4, sold_for => 20000, corrected "
            "=> 6)");
        ask("call move_store_material(:store, '0101', '2020-01-03', sold => 2)"); // a day later
        open(ShowJegoAutoFixForm);
        screen->filters().find<PeriodFilter>()->setPeriod({2020, 1, 1}, {2020, 1, 2});
        screen->search();
    }
    // Materials and quantities that are still wrong, but for goods that no material stands for.
    QString gaps() const
    {
        QStringList gaps;
        for (const db::Row& gap : screen->grid().model().rows())
            if (!gap.text("mat_in_cd").isEmpty()) gaps += gap.text("mat_in_name") + ' ' + gap.text("gap_qty");
        return gaps.join(' ');
    }
    QString booked() const
    {
        return ask(
            "select string_agg(concat_ws(' ', mat_in_cd, sale_qty, sale_sum), ', ' order by mat_in_cd) from "
            "erp_material_day_sum where store_idx = :store and base_day = '2020-01-02'");
    }

    static constexpr auto list = "GridStoreBalju";
};

} // namespace

TEST_F(StoreStock, TheJobBooksTheLatestSalesOnceAndATillsOddDayStopsNoBooking)
{
    const QByteArray gaps =
        "select count(*) from store_material_sales(:store, current_date - 1, current_date) "
        "where mat_in_cd is not null and (sold, sold_for) <> (booked, booked_for)";
    ask("delete from erp_material_day_sum where store_idx = :store and base_day >= current_date - 1");
    test::asMaker("call job_store_material_sales(); update erp_material_day_sum set sale_sum = sale_sum + 1 "
                  "where sale_qty > 0; call job_store_material_sales()");
    EXPECT_EQ(ask(gaps), "0");

    ask("update os_order set sal_ymd = '20200230' where (store_idx, sal_ymd) = (:store, to_char(current_date "
        "- 5, 'YYYYMMDD'))");
    ask("update os_master set sal_ymd = '20200230' where (store_idx, sal_ymd) = (:store, "
        "to_char(current_date - 5, 'YYYYMMDD'))");
    EXPECT_NO_THROW(ask("call post_store_material_sales(:store, '2020-02-29', '2020-03-01')"));
}

TEST_F(SalesGaps, AreWhereTillsAndBooksDifferUntilTheUserAgreesToBookThem)
{
    EXPECT_EQ(test::captioned(*screen, list, 0),
              "매장인덱스 " + store +
                  "|상품코드 000018|MATERIAL코드 0102|MATERIAL명칭 병맥주|포스 판매일 20200102|"
                  "포스 수량 3|재고 수량 0|재고 금액 0|조정 수량 0|단가 0|오류 수량 3|오류 금액 0|"
                  "총합계 금액 0");
    EXPECT_EQ(test::captioned(*screen, list, 1),
              "매장인덱스 " + store +
                  "|상품코드 000017|MATERIAL코드 0101|MATERIAL명칭 소주|포스 판매일 20200102|포스 수량 0|"
                  "재고 수량 4|재고 금액 20,000|조정 수량 6|단가 5,000|오류 수량 -4|오류 금액 -20,000|"
                  "총합계 금액 0");
    EXPECT_EQ(test::captioned(*screen, list, 2),
              "매장인덱스 " + store +
                  "|포스 판매일 20200102|포스 수량 13|재고 수량 0|재고 금액 0|조정 수량 0|단가 0|"
                  "오류 수량 13|오류 금액 0|총합계 금액 0")
        << "no material stands for them";
    EXPECT_EQ(screen->grid().lineCount(), 3);

    const int soju = stock("소주");
    messages.answers = {0, 0};
    press("BtnQtyFix");
    test::doubleClick(*screen, list, 0);
    EXPECT_EQ(said(), "작업을 진행하시겠습니까?");
    EXPECT_EQ(gaps(), "병맥주 3 소주 -4") << "as was answered";
    EXPECT_EQ(press("BtnQtyFix"), "작업을 진행하시겠습니까?");
    EXPECT_EQ(gaps(), "");
    EXPECT_EQ(screen->grid().lineCount(), 1) << "goods that no material stands for";
    EXPECT_EQ(booked(), "0101 0 0, 0102 3 0");
    EXPECT_EQ(stock("소주"), soju + 4);
}

TEST_F(SalesGaps, AreNotBookedOnceTheBooksHaveMoved)
{
    {
        const test::Rival rival(login.database,
                                forRival("select wtz_jego(:store, '0101', '20200102', -1, -5000)"));
        test::doubleClick(*screen, list, lineOf("소주", list));
    }
    EXPECT_EQ(said(), "작업을 진행하시겠습니까?|오류가 발생하였습니다\n이미 변경된 자료입니다.");
}

TEST_F(SalesGaps, TheJobBooksThemWithWhatWasPaid)
{
    ask("call post_store_material_sales(:store, '2020-01-02', '2020-01-02')");
    EXPECT_EQ(booked(), "0101 0 0, 0102 3 16470");
}
