#include "common/dm.h"
#include "common/login.h"
#include "fixture.h"

#include <QComboBox>
#include <QScopeGuard>

namespace {

// What was paid through partners, by the numbers of their kinds.
class Partners : public SalesInMarch {
  protected:
    // Each kind once, and once cancelled, on bill 1; the same in April and in another store.
    static void enterKinds()
    {
        enter(
            R"(insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, cancel_yn, dc_amt, dc_amt_etc1, use_point)
                 select store, day, 1, 1, type, cancel_yn, case when type in ('2', '14') then 1 end, nullif(earned, 0), case when type in ('5', '34', '71') then 20 end
                 from (values ('1', 'N', 5000), ('1', 'Y', 9), ('2', 'N', 0), ('2', 'Y', 0), ('3', 'N', 700), ('3', 'Y', 300), ('5', 'N', 0), ('5', 'Y', 0),
                              ('14', 'N', 0), ('14', 'Y', 0), ('34', 'N', 0), ('71', 'N', 0)) l (type, cancel_yn, earned),
                      (values ('@', '20200302'), ('@', '20200402'), ('I24010200002', '20200302')) b (store, day);
                 insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, cancel_yn, dc_amt) values ('@', '20200303', 1, 1, '2', 'N', 6), ('@', '20200304', 1, 1, '71', 'N', 6))");
    }
};

class PartnerCards : public Partners {
  protected:
    // Another bill was paid so too. Other groups and stores have other names for the codes.
    PartnerCards()
    {
        enterKinds();
        enter(R"(
            update os_pay set card_apv_no = '1' where pay_kind = '01';
            update os_pay set pay_kind = '02', card_apv_no = '2' where sal_ymd = '20200302' and sal_seq = 5; -- by card, not in cash
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, card_apv_no, cancel_yn) values ('@', '20200302', 5, '2020030200100005-02', '01', '3', 'Y');
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, cancel_yn) values ('@', '20200302', 1, '2020030200100009-01', '01', 'Y');
            insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, cancel_yn) values ('@', '20200303', 5, '2020030300100005-01', '02', 'N');
            insert into os_associates (store_idx, sal_ymd, sal_seq, type_seqno, type, cancel_yn, use_point)
            values ('@', '20200302', 5, 2, '45', 'N', 9), -- a partner without a name
                   ('@', '20200302', 5, 1, '34', 'N', 4), ('@', '20200303', 5, 1, '34', 'N', 5);
            insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_seq, dc_nm) values ('@', '0002', 'X1', 34, '! 다른 것'), ('I24010200002', '0001', 'X1', 34, '! 남의 것');
            update os_associates set code_no = 'code_no', prod_nm = 'prod_nm' where sal_ymd = '20200302')");
    }
    ReportScreen& open() { return inMarch(ShowGiftConSearchForm, 1, 31); }
};

// Partners with a window of their own.
class OtherPartners : public TillReports {
  protected:
    OtherPartners()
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
            update dc_code set dc_seq = 60 where store_idx = '@' and dcgrp_cd = '0001' and dc_seq = 14;
            update os_associates set code_no = 'code_no', user_name = 'user_name', tel_no = 'tel_no', prod_nm = 'prod_nm' where sal_ymd = '20200302')");
    }
};

struct PartnersInScope : TillReports {
    PartnersInScope() : TillReports("HEADSTORE") {}
};

} // namespace

TEST_F(PartnersInScope, OfOtherStoresAreNotOffered)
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

TEST_F(Partners, CountPointsAndGifticonsByTheirKind)
{
    enterKinds();
    EXPECT_EQ(lines(inMarch(ShowSaleMirtlePSearchForm, 1, 31), 0),
              QStringList{"매장명 강남점|영업일자 2020-03-02|포인트적립 5,000|포인트적립건수 1|추후적립 "
                          "400|추후적립 건수 0|포인트사용 20|포인트사용건수 1|적립 - 사용 5,380"});
    EXPECT_EQ(
        lines(inMarch(ShowSaleMirtleTSearchForm, 1, 31), 0),
        QStringList{
            "매장명 강남점|기프티콘 사용(금액) 7|기프티콘 건수 2|포인트 적립(금액) 5,000|포인트 적립 건수 "
            "1|추후 적립(금액) 400|추후 적립 건수 0|포인트 사용(금액) 20|포인트 사용 건수 1|정산금액 5,373"});
    EXPECT_EQ(lines(inMarch(ShowSaleMirtleGSearchForm, 1, 31), 0),
              (QStringList{"매장명 강남점|영업일자 2020-03-02|기프티콘 사용금액 1|기프티콘 사용건수 1",
                           "매장명 강남점|영업일자 2020-03-03|기프티콘 사용금액 6|기프티콘 사용건수 1"}));
}

TEST_F(Partners, OfAnotherBrandAreSearchedAtOnce)
{
    enterKinds();
    inMarch(ShowSaleMirtleGSearchForm, 1, 31);
    test::choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(lines(*screen, 0, "매장명"), (QStringList{"신촌점", "신촌점"}));
}

TEST_F(Partners, HaveTheirAmountsInDifferentFieldsAndSomeGiveVouchers)
{
    // The fields hold 1, 2 and 3.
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

TEST_F(PartnerCards, LeadFromThePartnerToReceiptsAndGoods)
{
    ReportScreen& cards = open();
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
}

TEST_F(PartnerCards, LeadNowhereFromASubtotal)
{
    ReportScreen& cards = open();
    drill(cards, 0);
    drill(cards, 0, 2); // the subtotal
    EXPECT_EQ(cards.grid(1).lineCount(), 0);
}

TEST_F(PartnerCards, AreChosenByThePartner)
{
    ReportScreen& cards = open();
    test::choose(cards, "cmbGiftCon", "온들포인트");
    cards.search();
    EXPECT_EQ(lines(cards, 0, "수량,할인합계"), (QStringList{"3 29", "3 29"}));
}

TEST_F(OtherPartners, OfOneFranchiseAreCountedThereAlone)
{
    EXPECT_EQ(sum(inMarch(ShowGiftConSearchForm, 1, 31), 0, "dc_amt"), "0");
    const auto setFranchise = [](const QString& key) {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "PARTNER_CARD_FRANCHISE_1", key);
    };
    setFranchise(GetFranchiseIdx());
    const auto restore = qScopeGuard([&] { setFranchise({}); });
    EXPECT_EQ(sum(inMarch(ShowGiftConSearchForm, 1, 31), 0, "dc_amt"), "1");
}

TEST_F(OtherPartners, PaycoPointsLeadToTheirReceipts)
{
    ReportScreen& points = inMarch(ShowPaycoSearchForm, 1, 31);
    EXPECT_EQ(sum(points, 0, "dc_amt"), "300");
    drill(points, 0);
    EXPECT_EQ(lines(points, 1), QStringList{"영수증번호 2020030200100001|할인수량 1|할인금액 300"});
    drill(points, 1);
    EXPECT_EQ(lines(points, 2), QStringList{"일자 2020-03-02|상품명 PAYCO POINT|수량 1|할인금액 300"});
}

TEST_F(OtherPartners, MobilePaymentsAreSearchedByOneWayToPay)
{
    EXPECT_EQ(sum(inMarch(ShowSaleInquiryForMobilePayForm, 1, 31), 0, "dc_amt"), "5,000");
    drill(*screen, 0);
    drill(*screen, 1);
    EXPECT_EQ(lines(*screen, 2), QStringList{"일자 2020-03-02|결제수단 가|수량 1|결제금액 5,000"});
    test::choose(*screen, "cmbPayco", "전체");
    screen->search();
    EXPECT_EQ(said(), "결제 방식을 선택해 주십시요.");
}

TEST_F(OtherPartners, PointsAreListedWithTheirCustomer)
{
    EXPECT_EQ(lines(inMarch(ShowPembaPointForm, 1, 31), 0),
              QStringList{"매장명 강남점|일자 2020-03-02|바코드번호 code_no|고객명 user_name|전화번호 "
                          "tel_no|포인트사용금액 700"});
}
