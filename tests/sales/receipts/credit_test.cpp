/*
 * Checks two reports of what members owe, one for the members of a store and one for those shared
 * within a brand. They reckon in opposite directions: the store's adds the credit before the
 * period to that of the period, while the brand's starts from the latest balance in cs_master_sum
 * and takes the period off to find what was owed before. The rows entered by the constructor tell
 * the two apart. Further tests follow a member to the ledger, search by name and export.
 */
#include "fixture.h"
#include "platform/folders.h"
#include "platform/office/reader.h"

#include <QTest>

namespace {

class Credit : public TillReports {
  protected:
    // Three members of the store with one name, and 290001, whom the brand's stores share.
    Credit()
    {
        // A collection's cut is an eighth of its amount, but the 100 that 800 would give becomes
        // null, and a null amount has a cut of 60. In March that makes 4,000 + 500 + 800 + 60 =
        // 5,360, without the cancelled 88. Credit of 10,000 less 5,360 leaves the 4,640 that both
        // reports expect.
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
    }
    ReportScreen& ofTheStore() { return inMarch(ShowSaleInquiryForReceivedForm, 1, 31); }
    ReportScreen& ofTheBrand() { return inMarch(ShowSaleInquiryForReceived_MergeForm, 1, 31); }
};

} // namespace

TEST_F(Credit, OfSharedMembersIsReckonedBackFromTheirLatestBalance)
{
    // Of the two balances of the 31st the 20,000 counts and not the 3, and the one without a day
    // is passed over. 20,000 - 4,640 = 15,360 was owed before. 290003 has no movements, so its 5
    // is all from before.
    EXPECT_EQ(lines(ofTheBrand(), 0),
              (QStringList{"고객명 우리|전일미수금 15,360|기간미수금 4,640|총미수금 20,000",
                           "고객명 이웃|전일미수금 5|기간미수금 0|총미수금 5"}));
}

TEST_F(Credit, OfAStoresMembersIsLoweredByCollectionsWhereThePeriodHasCredit)
{
    // 190002 has collections but no credit, and they don't push it below zero. 290001 stands under
    // the store's own name for it, and its balance of 20,000 plays no part: 30,000 + 4,640 =
    // 34,640.
    EXPECT_EQ(lines(ofTheStore(), 0, "회원코드,고객명,전일미수금,기간미수금,총미수금"),
              (QStringList{"190001 김/[별] 30,000 4,640 34,640", "190002 김/[별] 0 0 0",
                           "190003 김/[별] 0 8 8", "290001 옛 이름 30,000 4,640 34,640"}));
}

TEST_F(Credit, IsFoundByPartOfTheMembersName)
{
    test::type(ofTheBrand(), "EditCustNM", "별\n");
    // The line break in the typed text has already started the search. Here screen is the window
    // opened last.
    EXPECT_EQ(screen->grid().lineCount(), 0);
    test::type(ofTheStore(), "EditCustNM", "별\n");
    EXPECT_EQ(screen->grid().lineCount(), 3);
}

TEST_F(Credit, LeadsToTheLedgerOfAMember)
{
    ReportScreen& screen = ofTheStore();
    drill(screen, 0);
    // A null leaves its caption out, unlike a 0: the 800 has no cut and the collection of the 5th
    // has no cash. Credit with use_yn 'N' and the cancelled collection don't appear.
    EXPECT_EQ(
        lines(screen, 1),
        (QStringList{
            "고객명 김/[별]|매출일자 2020-03-01|영수증번호 외상|외상금액 10,000|현금수금 0|카드수금 0|절사 0",
            "고객명 김/[별]|매출일자 2020-03-03|영수증번호 수금|외상금액 0|현금수금 4,000|카드수금 0|절사 "
            "500",
            "고객명 김/[별]|매출일자 2020-03-04|영수증번호 수금|외상금액 0|현금수금 0|카드수금 800",
            "고객명 김/[별]|매출일자 2020-03-05|영수증번호 수금|외상금액 0|카드수금 0|절사 60"}));
}

TEST_F(Credit, IsExportedWithASheetForEachMember)
{
    ReportScreen& screen = ofTheStore();
    test::type(screen, "EditCustNM", "별\n");
    screen.filters().find<PeriodFilter>()->reset(); // not searched yet
    screen.command(Tool::Excel);
    // Whatever the export reported has to go, because the fixture's destructor expects no message
    // left over.
    messages.texts.clear();
    const auto sheets = office::readWorkbook(workFolder("Excel") + "/외상관리(2020-03-01~2020-03-31).xlsx");
    ASSERT_EQ(sheets.size(), 3);
    EXPECT_EQ(sheets[0].rows.size(), 6);
    // Excel allows neither slashes nor brackets in the name of a sheet, and the three members are
    // called the same, so the code tells the sheets apart.
    EXPECT_TRUE(sheets[1].name.endsWith("(190002)"));
    // Row 0 holds the captions. 190002 has no credit, so its first line is the collection of the
    // 3rd, with the cash in column 4.
    EXPECT_EQ(sheets[1].cell(1, 4), "4000");
}

TEST_F(Credit, OfSharedMembersIsSearchedWithEnterOnceAStoreIsPicked)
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
    // The callback refers to wasAsked, so the timer has to go before that variable does.
    delete timer;
    EXPECT_TRUE(wasAsked);
}
