#include "platform/db/installation.h"
#include "recipes.h"

#include <QFile>

TEST_F(RecipeIssues, LateBillsAreBookedOnce)
{
    become("STORE1");
    runJob();
    const db::Decimal today = issued(paste, 0), older = issued(paste, 5),
                      value = onDay(paste, 5, "chulgo_sum"), usual = issued(paste, 7);
    sell("우렁된장찌개", 0, 100);
    sell("우렁된장찌개", 0, -25);
    sell("우렁된장찌개", 5, 100);
    tenant().exec(
        "insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, qty) " // goods without a code
        "select store_idx, sal_ymd, sal_seq, 2, 1 from os_master where sal_seq = 9100");
    sell("우렁된장찌개", 7, int(db::Decimal::divide(usual, number("0.08"), 0).toInteger())); // as many again
    runJob();
    runJob();
    EXPECT_EQ(issued(paste, 7), usual + usual);
    EXPECT_EQ(issued(paste, 0), today + 6);
    EXPECT_EQ(issued(paste, 5), older + 8);
    EXPECT_EQ((onDay(paste, 5, "chulgo_sum") - value).rounded(0), 26286) << "14 kg cost 46,000";
}

TEST_F(RecipeIssues, AChangedRecipeIsThatOfLaterBills)
{
    become("STORE1");
    runJob();
    const db::Decimal today = issued(paste, 0), older = issued(paste, 5);
    for (const auto& [recipe, quantity] : {std::pair("0.08", 100), {"0.5", 10}}) {
        setRecipe(paste, recipe);
        sell("우렁된장찌개", 5, quantity);
        runJob();
    }
    EXPECT_EQ(issued(paste, 5), older + 13);
    EXPECT_EQ(issued(paste, 0), today);
}

TEST_F(RecipeIssues, CancelledBillsGiveBackWhatTheyTook)
{
    become("STORE1");
    runJob();
    const db::Decimal before = issued(paste, 5), value = onDay(paste, 5, "chulgo_sum");
    for (const auto& [recipe, quantity] : {std::pair("0.08", 100), {"0.5", 10}}) {
        setRecipe(paste, recipe);
        sell("우렁된장찌개", 5, quantity);
        runJob();
    }
    setRecipe(paste, "2");
    tenant().exec("update os_master set clr_cd = '04' where sal_seq > 9000");
    become("STORE2"); // sells the same on that day
    const db::Decimal elsewhere = issued(paste, 5);
    sell("우렁된장찌개", 5, 3);
    runJob();
    EXPECT_EQ(issued(paste, 5), elsewhere + 6);
    become("STORE1");
    EXPECT_EQ(issued(paste, 5), before);
    EXPECT_EQ(onDay(paste, 5, "chulgo_sum"), value);
}

TEST_F(RecipeIssues, ACountStaysACount)
{
    become("STORE1");
    runJob();
    const db::Decimal earlier = stockOf(paste, 6);
    count(paste, 4, stockOf(paste, 4)); // no difference
    const db::Decimal counted = stockOf(paste, 4), uncounted = stockOf(paste, 3);
    count(paste, 3, {}); // a cell without a number
    count(paste, 2, 100);
    setRecipe(paste, "0.8");
    for (const int ago : {6, 4, 3, 2})
        sell("우렁된장찌개", ago, 10);
    runJob();
    EXPECT_EQ(stockOf(paste, 6), earlier - 8);
    EXPECT_EQ(stockOf(paste, 4), counted);
    EXPECT_EQ(stockOf(paste, 3), uncounted - 8);
    EXPECT_EQ(stockOf(paste, 2), 100);
    registerProduction("우렁된장찌개", 2, 500);
    EXPECT_EQ(stockOf(paste, 2), 100);
}

TEST_F(RecipeIssues, ACountEnteredLateLeavesTheNextOne)
{
    become("STORE1");
    runJob();
    const db::Decimal counted = stockOf(paste, 4);
    count(paste, 4, counted);
    count(paste, 5, 1000);
    EXPECT_EQ(stockOf(paste, 5), 1000);
    EXPECT_EQ(stockOf(paste, 4), counted);
}

TEST_F(RecipeIssues, TodaysCountLosesWhatIsSoldTillSixInTheMorning)
{
    become("STORE1");
    runJob();
    setRecipe(paste, "0.8");
    count(paste, 0, 70);
    sell("우렁된장찌개", 0, 10);
    runJobAfterMidnight();
    EXPECT_EQ(stockOf(paste, 0), 62);
}

TEST_F(RecipeIssues, FirstRecipesKeepAnOpeningCountAndLaterOnesThePast)
{
    become("STORE1");
    tenant().script(R"(delete from erp_jaje_recipe_issue; update erp_store_goods_day_sum set chulgo_qty = 0;
                       update erp_jaje_recipe set use_yn = 'N' where jaje_code <> ')" +
                    code(paste).toUtf8() + "'");
    count(paste, 2, 50);
    tenant().exec("update erp_jaje_recipe set store_idx = '-' || store_idx"); // the brand has none yet
    runJob();
    tenant().exec("update erp_jaje_recipe set store_idx = substr(store_idx, 2)");
    runJob();
    EXPECT_GT(issued(paste, 8), 0);
    EXPECT_EQ(stockOf(paste, 2), 50);

    tenant().exec("update erp_jaje_recipe set use_yn = 'Y'");
    runJob();
    EXPECT_EQ(issued(rice, 2), 0);
}

TEST_F(RecipeIssues, AreBookedByOneAtATimeAndHoldUpVouchersOnlyToWrite)
{
    login.keepChanges();
    {
        const db::Transaction other(tenant());
        tenant().exec("select lock_issues()");
        for (const char* work : {"call job_recipe_issues()",
                                 "select fn_recipe_product_reg('W', current_date::text, 'I24010200001', '')"})
            EXPECT_THROW(login.database.owner()->script(QByteArray("set lock_timeout = '50ms';") + work),
                         db::Error)
                << "else both book the same sales: " << work;
    }
    runJob();
    const db::Transaction voucher(tenant());
    tenant().exec("select lock_stock()");
    EXPECT_NO_THROW(login.database.owner()->script("set lock_timeout = '1s'; call job_recipe_issues()"));
}

TEST_F(RecipeIssues, AnUpgradeTakesDaysWithIssuesAsBooked)
{
    become("STORE1");
    runJob();
    const db::Decimal before = issued(paste, 3), unbooked = issued(paste, 4);
    tenant().exec("update erp_store_goods_day_sum set chulgo_qty = 0 where base_day = current_date - 4");
    setRecipe(paste, "0.8");
    const QString counts = ask("select count(*) from erp_stock_count");
    QByteArray changes = "truncate erp_jaje_recipe_issue, erp_stock_count;";
    for (const char* name : {"202612261810_booked_sales_and_counts", "202612262340_counts_of_all_stocks"}) {
        QFile change(db::Installation::defaultFiles() + "/changes/tenant/" + name + ".sql");
        ASSERT_TRUE(change.open(QFile::ReadOnly));
        changes += change.readAll();
    }
    test::asMaker(changes.replace("create table", "create table if not exists"));
    EXPECT_EQ(ask("select count(*) from erp_stock_count"), counts);
    runJob();
    EXPECT_EQ(issued(paste, 3), before);
    EXPECT_EQ(issued(paste, 4), unbooked * 10);
    tenant().exec("update os_master set clr_cd = '04'");
    runJob();
    EXPECT_EQ(issued(paste, 3), 0);
}
