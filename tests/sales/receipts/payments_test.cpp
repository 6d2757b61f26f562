#include "common/dm.h"
#include "fixture.h"
#include "platform/folders.h"

#include <QFile>
#include <QHeaderView>

namespace {

// Payments by card.
struct Cards : SalesInMarch {};

// In the one brand of the installation that has them put together by issuer.
class CardsByIssuer : public Cards {
  protected:
    CardsByIssuer()
    {
        enter("update os_pay set card_no = '4321', card_apv_no = '77' where card_type = 'LOTTE CARD'");
        setBrand(open(ShowSearchSaleCardForm).valueOf("brand"));
    }
    ~CardsByIssuer() override { setBrand({}); }

  private:
    static void setBrand(const QString& brand)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "CARD_ISSUER_BRAND", brand);
    }
};

class CashReceipts : public SalesInMarch {
  protected:
    // For all but one payment of March.
    CashReceipts()
    {
        enter("update os_pay set card_apv_no = '1', card_no = '010' where sal_ymd like '202003%' and pay_amt "
              "<> 4000");
    }
    ReportScreen& inMonth()
    {
        ReportScreen& screen = open(ShowSearchSaleCashMForm);
        screen.filters().find<MonthFilter>()->setMonth({2020, 3, 1});
        return screen;
    }
};

} // namespace

TEST_F(Cards, HaveTheNamesThatTheirTerminalsWrite)
{
    EXPECT_EQ(lines(inMarch(ShowSearchSaleCardForm, 2, 2), 0, "card_company"),
              (QStringList{"LOTTE CARD", "my lotte"}));
}

TEST_F(CardsByIssuer, HaveOneNameForEach)
{
    enter(R"(
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, card_type, card_month, cancel_yn)
        select '@', '20200308', 9, '02', 1, name, '0', 'N'
        from unnest('{비씨카드,BC,롯데,현대,Hyundai,농협,NH카드,삼성,samsung,외환,하나,신한,국민,KB,"",null}'::text[]) name)");
    EXPECT_EQ(lines(inMarch(ShowSearchSaleCardForm, 8, 8), 0, "card_company,합계(A-B)|건수").join(' '),
              "국민카드 2 농협카드 2 롯데카드 1 백업단말기 2 비씨카드 2 삼성카드 2 신한카드 1 하나카드 2 "
              "현대카드 2");
    drill(*screen, 0, 3);
    EXPECT_EQ(lines(*screen, 1, "카드사명,승인금액"), (QStringList{"백업단말기 1", "백업단말기 1"}));
}

TEST_F(CardsByIssuer, LeadToTheirApprovals)
{
    ReportScreen& screen = inMarch(ShowSearchSaleCardForm, 2, 5);
    EXPECT_EQ(lines(screen, 0, "card_company,승인정보(A)|일시불,승인정보(A)|할부,취소정보(B)|건수,승인계"),
              QStringList{"롯데카드 10,000 6,000 2 0"});
    drill(screen, 0);
    EXPECT_EQ(
        lines(screen, 1),
        (QStringList{"매장명 강남점|일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100001-02|"
                     "카드번호 4321|할부기간 0|승인번호 77|승인금액 10,000|구분 정상|카드사명 LOTTE CARD",
                     "매장명 강남점|일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100002-02|"
                     "할부기간 3|승인금액 6,000|구분 취소|카드사명 my lotte"}));
}

TEST_F(CardsByIssuer, AreAllListedFromTheFirstCaption)
{
    ReportScreen& screen = inMarch(ShowSearchSaleCardForm, 2, 5);
    EXPECT_FALSE(test::find<QLineEdit>(screen, "EdType")->isVisibleTo(&screen));
    emit screen.grid().table().horizontalHeader()->sectionDoubleClicked(1);
    EXPECT_EQ(screen.grid(1).lineCount(), 0);
    emit screen.grid().table().horizontalHeader()->sectionDoubleClicked(0);
    EXPECT_EQ(lines(screen, 1, "cancel_yn"), (QStringList{"정상", "취소", "반품"}));
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1, "cancel_yn"), (QStringList{"정상", "취소"})) << "of one company again";
}

TEST_F(Cards, ThatPaidOffDebtsAreCancelledOrRefundedToo)
{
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

TEST_F(CashReceipts, OfADayLeadToTheirPayments)
{
    ReportScreen& days = inMarch(ShowSearchSaleCashDForm, 1, 31);
    EXPECT_EQ(lines(days, 0, "일자,금액"), (QStringList{"2020-03-02 16,100", "2020-03-10 10,000"}));
    drill(days, 0);
    EXPECT_EQ(
        lines(days, 1),
        (QStringList{"일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100001-01|카드번호 010|승인번호 1|"
                     "승인금액 7,000|구분 정상|결제구분 현금",
                     "일자 2020-03-02|시간 13:00:07|영수증번호 2020030200100005-01|카드번호 010|승인번호 1|"
                     "승인금액 9,100|구분 정상|결제구분 상품권"}));
}

TEST_F(CashReceipts, AreChosenByTheKindOfPayment)
{
    ReportScreen& screen = inMarch(ShowSearchSaleCashDForm, 1, 31);
    test::choose(screen, "OptionPayKind", "상품권");
    screen.search();
    EXPECT_EQ(sum(screen, 0, "pay_amt"), "19,100");
}

TEST_F(CashReceipts, OfAMonthAreChosenByTheirState)
{
    ReportScreen& screen = inMonth();
    test::click(screen, "RadioButton1");
    screen.search();
    EXPECT_EQ(lines(screen, 0, "일자,금액"), QStringList{"2020-03 27,000"});
    drill(screen, 0);
    EXPECT_EQ(lines(screen, 1, "승인금액,구분"), (QStringList{"10,000 취소", "7,000 반품", "10,000 반품"}));
}

TEST_F(CashReceipts, AreExportedUnderTheirDaysOrMonth)
{
    inMarch(ShowSearchSaleCashDForm, 1, 31).command(Tool::Excel);
    ReportScreen& month = inMonth();
    month.search();
    month.command(Tool::Excel);
    messages.texts.clear();
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/일 별 현금영수증 조회(2020-03-01~2020-03-31).xlsx"));
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/월 별 현금영수증 조회(3월).xlsx"));
}
