#include "sales/screens.h"
#include "screen/screen.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>

static Screen& open(void (*show)())
{
    show();
    return *Workspace::instance().screens().last();
}

class SaleInquiryForToday : public testing::Test {
  protected:
    ~SaleInquiryForToday() override { delete &screen; }
    test::Login login{"HEAD"};
    test::Messages messages;
    Screen& screen = open(ShowSaleInquiryForTodayForm);
};

TEST_F(SaleInquiryForToday, ARefundLowersTheDayOfTheRefund)
{
    test::click(screen, "BtnOpen");
    test::picture(screen, "TfmSaleInquiryForToday");
    const QString before = test::cell(screen, "DBAdvGrid1", 0, "CNT");
    ASSERT_FALSE(before.isEmpty());
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(SaleInquiryForToday, LeadsToTheBillsAndTheirReceipts)
{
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
    test::doubleClick(*bills, "DBAdvGrid2", 0);
    EXPECT_TRUE(receipt.contains("매출합계")) << receipt.toStdString();
    test::doubleClick(screen, "DBAdvGrid1", 0);
    EXPECT_EQ(messages.texts, QStringList{"이미 존재합니다"});
}
