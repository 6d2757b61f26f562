#include "fixture.h"

#include <QTest>

namespace {

// Meal tickets.
class Tickets : public TillReports {
  protected:
    // A sale, a return, a cancelled sale, a kind that is never listed, and the return of an earlier sale.
    Tickets()
    {
        enter(R"(
            insert into os_ticket_sale_mst (store_idx, sal_ymd, ticket_sale_idx, pay_kind, sale_type, cancel_yn, total_sum, vat)
            values ('@', '20200302', '1', '01', 1, 'N', 9000, 900), ('@', '20200303', '1', '01', 2, 'N', 4000, 400),
                   ('@', '20200304', '1', '01', 1, 'Y', 500, 0), ('@', '20200305', '1', '01', 10, 'N', 60, 0),
                   ('@', '20200306', '1', '02', 3, 'N', 30, 0),
                   ('I24010200002', '20200302', '1', '01', 1, 'N', 7, 0), ('I24010200005', '20200302', '1', '01', 1, 'N', 8, 0);
            insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, dc_ticket_cd, qty, money_sum, sale_type)
            select store_idx, sal_ymd, '1', '0002', 1, total_sum, sale_type from os_ticket_sale_mst where sal_ymd like '202003%';
            update os_ticket_sale_mst set posno = 'posno', card_type = 'card_type' where sal_ymd like '202003%';
            update os_ticket_sale_sub set dc_ticket_nm = 'dc_ticket_nm' where sal_ymd like '202003%';
            insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, qty) values ('@', '20200302', '2', 5); -- of another payment
            insert into os_ticket_sale_sub (store_idx, sal_ymd, ticket_sale_idx, dc_ticket_cd, qty, sale_type) values ('@', '20200303', '1', '0001', 5, 10), ('@', '20200305', '1', '0001', 5, 1);
            update os_ticket_sale_mst set upd_dt = '2020-03-02 12:34:56';
            update os_ticket_sale_sub set dc_money = 3)");
    }
    ReportScreen& open() { return inMarch(ShowSaleTicketListForm, 1, 31); }
};

} // namespace

TEST_F(Tickets, CantBeOpenedBeforeASearch)
{
    ReportScreen& screen = TillReports::open(ShowSaleTicketListForm);
    ShowSaleTicketListForm(); // the same window
    QTest::mouseDClick(screen.grid().table().viewport(), Qt::LeftButton);
    EXPECT_EQ(said(), "선택된 데이터가 없습니다.");
}

TEST_F(Tickets, StandUnderTheirPayment)
{
    ReportScreen& screen = open();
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
}

TEST_F(Tickets, OfCancelledPaymentsAreRedAndListedOnRequest)
{
    ReportScreen& screen = open();
    test::choose(screen, "cbType", "취소");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "구분,총매출"), QStringList{"취소 500"});
    EXPECT_EQ(screen.grid().model().style(0, 0).text, QColor(Qt::red));
}

TEST_F(Tickets, OfEachDayAddUpWithPositiveReturns)
{
    ReportScreen& screen = open();
    screen.showTabOf(2);
    EXPECT_EQ(
        lines(screen, 2),
        (QStringList{
            "매장명 강남점|일자 2020-03-02|타입 판매|식권 명 저녁식권|단가 3|수량 1|금액 9,000|결제종류 현금",
            "매장명 강남점|일자 2020-03-03|타입 반품|식권 명 저녁식권|단가 3|수량 1|금액 4,000|결제종류 현금",
            "매장명 강남점|일자 2020-03-06|타입 이전반품|식권 명 저녁식권|단가 3|수량 1|금액 30|결제종류 "
            "카드"}));
}

TEST_F(Tickets, OfClosedStoresStayAside)
{
    ReportScreen& screen = open();
    screen.filters().find<StoreFilter>()->reset();
    screen.search();
    EXPECT_EQ(lines(screen, 0, "매장명,총매출"),
              (QStringList{"강남역점 7", "강남점 9,000", "강남점 -4,000", "강남점 -30", "신촌점 27,000",
                           "신촌점 -12,000", "신촌점 -90"}))
        << "without 일산점";
}
