#include "fixture.h"

#include <QComboBox>

namespace {

class Goods : public SalesInMarch {
  protected:
    // Of the soup that was sold on the 10th one component is no longer sold.
    Goods()
    {
        enter(R"(
            insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, qty, unit_price, amt, pay_sw)
            values ('@', '20200310', 4, 1, 'T1', 'T9', '- 무', 1, 0, 0, '1'))");
    }
    // The soup is tax-free by now, a drink was sold too.
    static void enterDrinks()
    {
        enter(R"(
            update pi_master set tax_sw = '3' where prod_cd = 'T1';
            insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_nm, tax_sw) values ('@', 'T3', 'T0', '술', '2');
            insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm) values ('@', 'T0', '주류');
            insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200310', 6);
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, qty, amt, vat, pay_sw)
            values ('@', '20200310', 6, 1, 'T1', 'T1', 1, 50, 5, '0'), ('@', '20200310', 6, 2, 'T3', 'T0', 3, 330, 30, '1'))");
    }
};

class TaxedGoods : public Goods {
  protected:
    ReportScreen& onThe10th() // under their latest names
    {
        ReportScreen& screen = inMarch(ShowSaleTaxGoodsForm, 10, 10);
        test::click(screen, "Chk_Last");
        screen.search();
        return screen;
    }
};

struct DeliveredGoods : Goods {};

struct MembersGoods : Goods {};

} // namespace

TEST_F(TaxedGoods, HaveTheNameOfTheSaleOrTheLatest)
{
    ReportScreen& screen = inMarch(ShowSaleTaxGoodsForm, 10, 10);
    EXPECT_EQ(lines(screen, 1, "상품명"), (QStringList{"100%국'밥", "김치", "무", ""}));
    test::click(screen, "Chk_Last");
    screen.search();
    EXPECT_EQ(lines(screen, 1, "상품명"), (QStringList{"무", "새 국밥", "새 김치", ""}));
}

TEST_F(TaxedGoods, AreCountedWithComponentsThatAddNoAmountAndAreNotRefunded)
{
    ReportScreen& screen = onThe10th();
    EXPECT_EQ(lines(screen, 1),
              (QStringList{
                  "No 1|과세/면세 과세|분류명 국|상품명 무|판매가 0|매출건수 1|총매출 0|매출합계 0|순매출 0|"
                  "부가세 0|할인 0|서비스 0",
                  "No 2|과세/면세 과세|분류명 국|상품명 새 국밥|판매가 10,000|매출건수 1|총매출 10,000|"
                  "매출합계 10,000|순매출 9,100|부가세 900|할인 0|서비스 0",
                  "No 3|과세/면세 과세|분류명 국|상품명 새 김치|판매가 0|매출건수 1|총매출 0|매출합계 0|"
                  "순매출 0|부가세 0|할인 0|서비스 0",
                  "No 국|매출건수 3|총매출 10,000|매출합계 10,000|순매출 9,100|부가세 900|할인 0|서비스 0"}));
    EXPECT_EQ(lines(inMarch(ShowSaleTaxGoodsForm, 12, 12), 1, "매출건수,매출합계"),
              (QStringList{"-1 -10,000", "-1 -10,000"}))
        << "components are not refunded";
}

TEST_F(TaxedGoods, StandInTheirClassesWhoseSumsTakeANumberToo)
{
    enterDrinks();
    ReportScreen& screen = onThe10th();
    EXPECT_EQ(lines(screen, 1, "No,과세/면세,분류명,상품명,매출합계"),
              (QStringList{"1 면세 국 무 0", "2 면세 국 새 국밥 10,000", "3 면세 국 새 국밥 50",
                           "4 면세 국 새 김치 0", "국 10,050", "6 과세 주류 술 330", "주류 330"}));
}

TEST_F(TaxedGoods, AreChosenByTheirTax)
{
    ReportScreen& screen = onThe10th();
    test::choose(screen, "TaxGB", "면세");
    screen.search();
    EXPECT_EQ(sum(screen, 0, "tax_amt"), "0");
    EXPECT_EQ(screen.grid(1).lineCount(), 0);
    enterDrinks();
    screen.search();
    EXPECT_EQ(
        lines(screen, 0).filter("강남점"),
        QStringList{
            "매장명 강남점|과세 수량 0|과세 부가세 0|과세 매출합계 0|면세 매출건수 1|면세 매출합계 9,700"});
    EXPECT_EQ(lines(screen, 1, "과세/면세,상품명,매출합계").filter("10,000"),
              QStringList{"면세 새 국밥 10,000"});
    test::choose(screen, "TaxGB", "전체");
    screen.search();
    EXPECT_EQ(lines(screen, 0).filter("강남점"),
              QStringList{"매장명 강남점|과세 수량 3|과세 부가세 30|과세 매출합계 330|면세 매출건수 1|"
                          "면세 매출합계 9,700"});
    test::choose(screen, "TaxGB", "과세");
    screen.search();
    EXPECT_EQ(sum(screen, 0, "free_amt") + ' ' + sum(screen, 1, "매출합계"), "0 330");
}

TEST_F(DeliveredGoods, StandUnderTheirChannelAndClass)
{
    enterDrinks(); // on a bill that wasn't delivered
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
        lines(inMarch(ShowSaleDeliveryforGoodsForm, 5, 10), 0),
        (QStringList{
            "No 1|배달분류 요기요|대분류명 국|상품명 100%국'밥|바코드 880-T1|판매가 10,000|매출건수 "
            "-2|총매출 -20,000|매출합계 -17,000|순매출 -15,200|부가세 -1,800|할인 -2,000|P할인 "
            "-1,000|프로모션할인 0",
            "No 국|매출건수 -2|총매출 -20,000|매출합계 -17,000|순매출 -15,200|부가세 -1,800|할인 "
            "-2,000|P할인 -1,000|프로모션할인 0",
            "No 요기요|매출건수 -2|총매출 -20,000|매출합계 -17,000|순매출 -15,200|부가세 -1,800|할인 "
            "-2,000|P할인 -1,000|프로모션할인 0",
            "No 4|배달분류 앱주문|대분류명 주류|상품명 술|바코드 880-T3|판매가 100|매출건수 1|총매출 "
            "100|매출합계 100|순매출 100|할인 0|P할인 0|프로모션할인 0",
            "No 주류|매출건수 1|총매출 100|매출합계 100|순매출 100|부가세 0|할인 0|P할인 0|프로모션할인 0",
            "No 6|배달분류 앱주문|대분류명 국|상품명 100%국'밥|바코드 880-T1|판매가 10,000|매출건수 1|총매출 "
            "10,000|매출합계 9,700|순매출 8,800|부가세 900|할인 0|P할인 0|프로모션할인 300",
            "No 7|배달분류 앱주문|대분류명 국|상품명 김치|바코드 880-T2|판매가 500|매출건수 1|총매출 "
            "500|매출합계 500|순매출 500|부가세 0|할인 0|P할인 0|프로모션할인 0",
            "No 국|매출건수 2|총매출 10,500|매출합계 10,200|순매출 9,300|부가세 900|할인 0|P할인 "
            "0|프로모션할인 300",
            "No 앱주문|매출건수 3|총매출 10,600|매출합계 10,300|순매출 9,400|부가세 900|할인 0|P할인 "
            "0|프로모션할인 300"}));
}

TEST_F(TillReports, DeliveryChannelsStandInTheirOrder)
{
    // Two names are one.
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
}

TEST_F(MembersGoods, AreFoundByAnyPartOfTheirName)
{
    ReportScreen& screen = inMarch(ShowSaleInquiryForCustGoodsForm, 10, 10);
    test::type(screen, "edtGoods", "김치\n");
    EXPECT_EQ(
        lines(screen, 0),
        QStringList{
            "고객명 최민빈|핸드폰번호 010-0610-7674|구매일자 2020-03-10|구매매장 강남점|영수증번호 "
            "2020031000100004|대분류 국|상품명 김치|판매가 500|수량 1|매출합계 500|할인금액 0|서비스 0"});
    test::find<QLineEdit>(screen, "edtGoods")->clear();
    test::type(screen, "edtGoods", "%국'\n");
    QStringList bought = lines(screen, 0, "매출합계,할인금액");
    bought.sort();
    EXPECT_EQ(bought, (QStringList{"-10,000 0", "19,600 400"}));
}

TEST_F(MembersGoods, AreNoLongerSearchedByNameWhenAPickedStoreChanges)
{
    ReportScreen& screen = inMarch(ShowSaleInquiryForCustGoodsForm, 10, 10);
    test::type(screen, "edtGoods", "김치");
    test::type(screen, "OptionStore", "역");
    EXPECT_EQ(screen.valueOf("goods"), QString());
    test::type(screen, "edtGoods", "김치");
    test::type(screen, "OptionStore", "점"); // none was picked
    EXPECT_EQ(screen.valueOf("goods"), "김치");
}

TEST_F(MembersGoods, KeepTheirClassForAnotherStoreButNotForAnotherBrand)
{
    test::choose(open(ShowSaleInquiryForCustGoodsForm), "CbPiCode", "일품요리");
    test::type(*screen, "OptionStore", "강남역점\n");
    EXPECT_EQ(screen->valueOf("class"), "일품요리");
    test::choose(*screen, "OptionBrand", "달보드레분식");
    const auto* classes = test::find<QComboBox>(*screen, "CbPiCode");
    EXPECT_TRUE(classes->findText("분식") >= 0 && classes->findText("일품요리") < 0);
}

TEST_F(MembersGoods, NameTheMemberAndWhatWasTakenOff)
{
    enter("update ms_master set cust_nm = '홍길동', cp_no = '010-1234-5678' where store_idx = '@' and "
          "cust_cd = '100001'");
    EXPECT_EQ(lines(inMarch(ShowSaleInquiryForCustGoodsForm, 2, 2), 0),
              QStringList{"고객명 홍길동|핸드폰번호 010-1234-5678|구매일자 2020-03-02|구매매장 "
                          "강남점|영수증번호 2020030200100001|대분류 국|상품명 100%국'밥|판매가 10,000|수량 "
                          "2|매출합계 17,000|할인금액 3,000|서비스 0"});
}

TEST_F(MembersGoods, AreNarrowedByEachFilter)
{
    // One member gave back on the 5th, another bought on the 10th.
    enter("insert into ms_card (store_idx, card_no, cust_cd) values ('@', '11', '100001'); "
          "update ms_master set cust_nm = '홍길동', cp_no = '010-1234-5678' where store_idx = '@' and "
          "cust_cd = '100001'; "
          "update pi_master set bcd_no = case prod_cd when 'T2' then '880' else '770' end");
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
