#include "common/rooms.h"
#include "march.h"
#include "support/captions.h"

#include <QFile>

static const char *const stores = "DBAdvGrid1", *const items = "DBAdvGrid2", *const entries = "DBAdvGrid3";

class CashBooks : public March {
  protected:
    // Another item of the account, one that nobody knows, and another account
    CashBooks()
    {
        test::asMaker(
            "insert into ac_info (store_idx, reg_dt, acct_gb, acct_cd, det_cd, amt) values "
            "('I24010200001', '20120310', '2', '001', '003', 10), ('I24010200001', '20120310', '2', "
            "'001', '999', 20), ('I24010200001', '20120310', '1', '001', '001', 40)");
    }
};

TEST_F(CashBooks, LeadFromStoresToEntries)
{
    const Screen& out = search(room::windowOf("MENU_fmSaleWithDraw"));
    EXPECT_EQ(line(out, stores, 0), "강남점|8,530");
    test::doubleClick(out, stores, 0);
    EXPECT_EQ(test::gridOf(out, items).lineCount(), 4);
    const int sauces = int(test::column(out, items, "DET_NM").indexOf("소스류"));
    EXPECT_EQ(line(out, items, sauces), "강남점|본사공급|소스류|5,000");
    test::doubleClick(out, items, sauces);
    EXPECT_EQ(test::captioned(out, entries, 0), "날짜 2012-03-01|항목 소스류|금액 4,000|상세내역 간장");
    EXPECT_EQ(test::captioned(out, entries, -1), "항목 2|금액 5,000");
}

TEST_F(CashBooks, AreExportedUnderTheirPeriod)
{
    const Screen& out = search(ShowSaleWithDrawForm);
    test::doubleClick(out, stores, 0);
    test::doubleClick(out, items, 0);
    test::click(out, "btnExcel");
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/출금관리 상세내역(2012-03-01~2012-03-10).xlsx"))
        << said().toStdString();
    said();
}

TEST_F(CashBooks, CountAnUnknownItemForItsAccountButListNoEntryOfIt)
{
    const Screen& in = search(room::windowOf("MENU_fmSaleDeposit"));
    test::doubleClick(in, stores, 0);
    EXPECT_EQ(line(in, stores, 0), "강남점|910");
    EXPECT_EQ(line(in, items, 1), "강남점|002|기타입금|870");
    test::doubleClick(in, items, 1);
    EXPECT_EQ(test::column(in, entries, "AMT"), QStringList{"800"});
}
