#include "fixture.h"

namespace {

// Goods given away: by store, with their reasons, and by what was given.
struct Services : SalesInMarch {};

class GoodsGivenAway : public SalesInMarch {
  protected:
    // 국밥 on bills 1 and 4, and 김치, under which name other goods were given away too.
    GoodsGivenAway()
    {
        enter(R"(
            update os_order set ord_gb = 'S', svc_cd = case sal_seq when 4 then '03' else '02' end where sal_ymd like '20200%' and qty > 0;
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, ord_gb, svc_cd, pay_sw)
            values ('@', '20200302', 1, 9, 'T2', 'T1', '김치', 1, 500, 'S', '02', '1'),
                   ('@', '20200302', 1, 8, 'T2', 'T1', '묵은 김치', 1, 700, 'S', '02', '1'),
                   ('@', '20200302', 1, 5, 'T1', 'T1', '김치', 1, 600, 'S', '02', '1'),
                   ('@', '20200310', 4, 8, 'T2', 'T1', '김치', 1, 500, 'S', '02', '1'), -- was taken back
                   ('@', '20200310', 4, 7, 'T2', 'T1', '김치', -1, 500, 'S', '02', '1'),
                   ('@', '20200302', 1, 7, 'T2', 'T1', '물김치', 1, 9, 'S', '02', '1'), -- was taken back
                   ('@', '20200302', 1, 6, 'T2', 'T1', '물김치', -1, 9, 'S', '02', '1'))");
    }
    ReportScreen& open() { return inMarch(ShowGoodsSaleServiceForm, 1, 31); }
};

} // namespace

TEST_F(Services, OfAStoreAddUpToItsTotal)
{
    const QDate today = QDate::currentDate();
    ReportScreen& screen = search(ShowSaleServiceForm, today.addDays(-20), today);
    ASSERT_GT(screen.grid().lineCount(), 0);
    drill(screen, 0);
    EXPECT_EQ(screen.grid(1).model().sumOfField("amt7"), screen.grid().currentRow()->decimal("amt7"));

    ReportScreen& receipts = search(ShowSaleBillServiceForm, today.addDays(-20), today);
    const char* const amounts[] = {"amt7", "amt", "amt", "amt7"};
    for (int list = 0; list < 3; ++list) {
        ASSERT_GT(receipts.grid(list).lineCount(), 0);
        drill(receipts, list);
        EXPECT_EQ(receipts.grid(list + 1).model().sumOfField(amounts[list + 1]),
                  receipts.grid(list).currentRow()->decimal(amounts[list]));
    }
    drill(receipts, 0);
    EXPECT_EQ(receipts.grid(3).lineCount(), 0);
}

TEST_F(Services, NameTheirReceiptAndWhatWasSaidAboutThem)
{
    enter(R"(
        update os_order set ord_gb = 'S', svc_cd = '02' where sal_ymd = '20200302' and sal_seq in (1, 5);
        insert into os_cancel_msg values ('@', '20200302', 1, '5', '1', '생일'),
                                         ('@', '20200302', 1, '3', '1', '회수'), -- about a cancellation
                                         ('@', '20200302', 1, '5', '9', '회식'); -- about another line
        insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200302', 6); -- was wholly free
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, amt, ord_gb, svc_cd)
        values ('@', '20200302', 6, 1, '차', 1, 5000, 0, 'S', '02'))");
    ReportScreen& screen = inMarch(ShowSaleServiceForm, 2, 2);
    EXPECT_EQ(lines(screen, 0, "매장명,직원,합계"), QStringList{"강남점 20,000 20,000"});
    drill(screen, 0);
    EXPECT_EQ(
        lines(screen, 1),
        (QStringList{"일자 2020-03-02|영수증번호 2020030200100001|상품명 100%국'밥|수량 2|서비스 매출 20,000|"
                     "구분 직원|상세내역 생일",
                     "일자 2020-03-02|영수증번호 2020030200100005|상품명 100%국'밥|수량 1|서비스 매출 10,000|"
                     "구분 직원"}));
}

TEST_F(Services, LeadFromTheirReasonsToReceiptsAndGoods)
{
    enter(R"(
        update os_order set ord_gb = case sal_seq when 4 then 'Z' else 'S' end, svc_cd = '02'
        where sal_ymd like '202003%' and sal_seq in (1, 4, 5) and qty > 0;
        insert into os_cancel_msg values ('@', '20200302', 1, '5', '1', '생일');
        insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn) values ('@', '20200310', 4, '2020031000200004-02', 'Y'); -- isn't its receipt
        insert into os_master (store_idx, sal_ymd, sal_seq) values ('@', '20200302', 6); -- was wholly free
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, amt, ord_gb, svc_cd)
        values ('@', '20200302', 6, 1, '차', 1, 5000, 0, 'S', '02'), ('@', '20200310', 4, 4, '차', 1, 100, 0, 'S', 'X'))");
    ReportScreen& screen = inMarch(ShowSaleBillServiceForm, 1, 31);
    EXPECT_EQ(lines(screen, 0, "매장명,amt7"), QStringList{"강남점 45,100"});
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1, "서비스 구분,수량"), (QStringList{"직원 5", "기타 1"}));
    drill(screen, 1);
    EXPECT_EQ(lines(screen, 2, "bill_no,amt"),
              (QStringList{"2020030200100001 20,000", "2020030200100005 10,000", "2020031000100004 20,000"}));
    drill(screen, 2);
    EXPECT_EQ(
        lines(screen, 3),
        QStringList{"일자 2020-03-02|영수증번호 2020030200100001|상품명 100%국'밥|수량 2|서비스 매출 20,000|"
                    "구분 직원|상세내역 생일"});
}

TEST_F(Services, OfEachReasonCountOnTheDaysOfSaleAndRefund)
{
    enter(R"(
        update os_order set ord_gb = 'S', qty = 1, svc_cd = 'X' || tbl_sal_seq where sal_ymd = '20200310';
        insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, kic_send_nm, qty, unit_price, ord_gb, svc_cd)
        select '@', '20200310', 4, 10 + n, '차', 1, n, 'S', '0' || n from generate_series(1, 6) n)");
    ReportScreen& screen = inMarch(ShowSaleServiceForm, 10, 11);
    EXPECT_EQ(lines(screen, 0, "고객,직원,접대,손실,행사,기타,합계"), QStringList{"1 2 3 4 5 6 20,021"});
    drill(screen, 0);
    QStringList reasons = lines(screen, 1, "구분,수량,서비스 매출");
    reasons.sort();
    EXPECT_EQ(reasons.join('|'),
              "2 20,000|고객 1 1|기타 1 6|손실 1 4|접대 1 3|직원 1 2|행사 1 5"); // two codes have no name
    EXPECT_EQ(sum(inMarch(ShowSaleServiceForm, 12, 12), 0, "amt7"), "-20,021");
}

TEST_F(GoodsGivenAway, StandApartByGoodsAndName)
{
    ReportScreen& screen = open();
    EXPECT_EQ(lines(screen, 0), (QStringList{"상품명 100%국'밥|서비스 수량 4|서비스 합계 40,000",
                                             "상품명 김치|서비스 수량 1|서비스 합계 600",
                                             "상품명 김치|서비스 수량 1|서비스 합계 500",
                                             "상품명 묵은 김치|서비스 수량 1|서비스 합계 700"}));
    drill(screen, 0, 2);
    EXPECT_EQ(lines(screen, 1, "일자,서비스 합계"), (QStringList{"2020-03-02 500", "소 계 500"}));
}

TEST_F(GoodsGivenAway, CountOnceForTwoPaymentsAndAreNotRefunded)
{
    enter("insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, cancel_yn) "
          "values ('@', '20200302', 1, '2020030200200001-01', 'Y')"); // under another number
    ReportScreen& screen = open();
    test::choose(screen, "SVCGB", "직원");
    screen.search();
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1),
              (QStringList{"일자 2020-03-02|매장명 강남점|영수증 번호 2020030200100001|서비스 수량 2|"
                           "서비스 합계 20,000|서비스 구분 직원",
                           "일자 소   계|서비스 수량 2|서비스 합계 20,000"}));
}

TEST_F(GoodsGivenAway, AreChosenByTheirReason)
{
    ReportScreen& screen = open();
    test::choose(screen, "SVCGB", "직원");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "서비스 수량,서비스 합계"),
              (QStringList{"2 20,000", "1 600", "1 500", "1 700"}));
    test::choose(screen, "SVCGB", "고객");
    screen.search();
    EXPECT_EQ(screen.grid().lineCount(), 0);
}
