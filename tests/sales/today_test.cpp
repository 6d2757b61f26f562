#include "sales/screens.h"
#include "screen/screen.h"
#include "support/screen.h"

#include <gtest/gtest.h>

TEST(SaleInquiryForToday, ListsTheStores)
{
    test::Login login("HEAD");
    test::Messages messages;
    ShowSaleInquiryForTodayForm();
    Screen& screen = *Workspace::instance().screens().first();
    test::click(screen, "BtnOpen");
    screen.resize(1280, 700);
    test::picture(screen, "TfmSaleInquiryForToday");
    EXPECT_EQ(messages.texts, QStringList());
    EXPECT_GT(test::gridOf(screen).lineCount(), 3);
    screen.close();
}
