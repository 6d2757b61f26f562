#include "common/dm.h"
#include "sales/days/screens.h"
#include "screen/screen.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QPlainTextEdit>

class SaleInquiryForToday : public test::OneScreen<> {
  protected:
    SaleInquiryForToday() : OneScreen("HEAD", {}, &test::sharedDemo) {}

    Screen& screen = openBeside(ShowSaleInquiryForTodayForm);
};

TEST_F(SaleInquiryForToday, ARefundLowersTheDayOfTheRefund)
{
    test::click(screen, "BtnOpen");
    test::picture(screen, "TfmSaleInquiryForToday");
    const db::Row before = test::gridOf(screen).model().row(0);
    const db::Row bill = tenant()
                             .query(R"(
            with bill as (
                update os_master m set point_dc = null
                where store_idx = :store and sal_ymd < to_char(current_date, 'YYYYMMDD') and clr_cd is null
                  and (select count(*) = 1 from os_pay p where p.store_idx = m.store_idx and p.sal_ymd = m.sal_ymd and p.sal_seq = m.sal_seq
                         and p.cancel_yn = 'N' and p.allpay_yn is null)
                  and sal_seq = 3 returning *),
            refund as (
                update os_pay p set allpay_yn = 'B', bigo = to_char(current_date, 'YYYYMMDD') from bill b
                where p.store_idx = b.store_idx and p.sal_ymd = b.sal_ymd and p.sal_seq = b.sal_seq)
            select count(*) as cnt, sum(sal_amt - menu_dc - code_dc - coalesce(balance_dc, 0) - coalesce(prom_dc, 0)) as amtsum from bill)",
                                    {{"store", before.text("store_idx")}})
                             .first();
    ASSERT_GT(bill.integer("cnt"), 0);
    test::click(screen, "BtnOpen");
    const db::Row after = test::gridOf(screen).model().row(0);
    EXPECT_EQ(after.integer("cnt"), before.integer("cnt") - bill.integer("cnt"));
    EXPECT_EQ(after.decimal("amtsum"), before.decimal("amtsum") - bill.decimal("amtsum"));

    test::doubleClick(screen, "DBAdvGrid1", 0);
    const QStringList kinds = test::column(*screen.findChild<Screen*>(), "DBAdvGrid2", "PAY_KIND");
    EXPECT_GE(kinds.count("반품"), bill.integer("cnt"));
    EXPECT_EQ(kinds.last(), "반품");
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(SaleInquiryForToday, TakesAStoreOrASupervisor)
{
    auto* supervisors = test::find<QComboBox>(screen, "OptionMngNM");
    test::choose(screen, "OptionMngNM", supervisors->itemText(1));
    test::type(screen, "OptionStore", "강남\n");
    EXPECT_EQ(messages.texts, QStringList{"매장선택 또는 슈퍼바이저 선택 한가지만 가능합니다."});
    EXPECT_EQ(test::gridOf(screen).lineCount(), 0);
}

TEST_F(SaleInquiryForToday, LeadsToTheBillsAndTheirReceipts)
{
    tenant().exec("update os_master set sal_dt = '24:10' where sal_seq = 1");
    test::click(screen, "BtnOpen");
    test::doubleClick(screen, "DBAdvGrid1", 0);
    auto* bills = screen.findChild<Screen*>();
    ASSERT_TRUE(bills);
    test::picture(*bills, "TfmSaleInquiryForTodayDetail");
    EXPECT_GT(test::gridOf(*bills, "DBAdvGrid2").lineCount(), 0);
    QString receipt;
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, "FmSaleRePrintView");
        receipt = test::find<QPlainTextEdit>(dialog, "Memo1")->toPlainText();
        test::click(dialog, "bsSkinButton2");
    });
    test::gridOf(*bills, "DBAdvGrid2").goTo(0);
    test::click(*bills, "bsSkinButton3");
    EXPECT_TRUE(receipt.contains("매출합계")) << receipt.toStdString();
    test::doubleClick(screen, "DBAdvGrid1", 0);
    EXPECT_EQ(messages.texts, QStringList{"이미 존재합니다"});
}
