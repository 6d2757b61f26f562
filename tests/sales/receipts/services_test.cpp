#include "common/dm.h"
#include "sales/receipts/screens.h"
#include "screen/report.h"
#include "support/screen.h"

#include <gtest/gtest.h>

class SalesReport : public testing::Test {
  protected:
    ReportScreen& open(void (*show)())
    {
        show();
        auto& screen = static_cast<ReportScreen&>(*Workspace::instance().screens().last());
        const QDate today = QDate::currentDate();
        screen.filters().find<PeriodFilter>()->setPeriod(today.addDays(-20), today);
        return screen;
    }
    ~SalesReport() override
    {
        while (!Workspace::instance().screens().isEmpty())
            delete Workspace::instance().screens().last();
        EXPECT_EQ(messages.texts, QStringList());
    }
    static db::Decimal sum(const ReportScreen& screen, const char* grid, const QByteArray& field)
    {
        return test::gridOf(screen, grid).model().sumOfField(field);
    }

    test::Login login{"HEAD"};
    test::Messages messages;
};

TEST_F(SalesReport, ServicesLeadFromTheStoreToTheGoods)
{
    ReportScreen& screen = open(ShowSaleBillServiceForm);
    test::click(screen, "BtnOpen");
    ASSERT_GT(test::gridOf(screen, "DBAdvGrid1").lineCount(), 0);
    test::doubleClick(screen, "DBAdvGrid1", 0);
    EXPECT_EQ(sum(screen, "DBAdvGrid3", "amt"),
              test::gridOf(screen, "DBAdvGrid1").currentRow()->decimal("amt7"));
    test::doubleClick(screen, "DBAdvGrid3", 0);
    EXPECT_EQ(sum(screen, "DBAdvGrid4", "amt"),
              test::gridOf(screen, "DBAdvGrid3").currentRow()->decimal("amt"));
    test::doubleClick(screen, "DBAdvGrid4", 0);
    EXPECT_EQ(sum(screen, "DBAdvGrid2", "amt7"),
              test::gridOf(screen, "DBAdvGrid4").currentRow()->decimal("amt"));
    test::picture(screen, "TfmSaleBillService");
    test::doubleClick(screen, "DBAdvGrid1", 0);
    EXPECT_EQ(test::gridOf(screen, "DBAdvGrid2").lineCount(), 0);
}

TEST_F(SalesReport, ServicesOfAPeriodAreListedByReason)
{
    ReportScreen& screen = open(ShowSaleServiceForm);
    test::click(screen, "BtnOpen");
    test::doubleClick(screen, "DBAdvGrid1", 0);
    test::picture(screen, "TfmSaleService");
    EXPECT_EQ(sum(screen, "DBAdvGrid2", "amt7"),
              test::gridOf(screen, "DBAdvGrid1").currentRow()->decimal("amt7"));
}
