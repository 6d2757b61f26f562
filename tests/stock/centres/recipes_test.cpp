#include "fixture.h"
#include "platform/db/installation.h"

#include <QComboBox>
#include <QFile>

namespace {

class RecipeIssues : public Stock {
  protected:
    static void sell(const QString& goods, int ago, int quantity)
    {
        const db::Params bill{{"store", GetStoreIdx()}, {"ago", ago}, {"number", 9000 + quantity}};
        tenant().exec(R"(insert into os_master (store_idx, sal_ymd, sal_seq)
                         values (:store, to_char(current_date - :ago::integer, 'YYYYMMDD'), :number))",
                      bill);
        tenant().exec(R"(
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, qty)
            select store_idx, to_char(current_date - :ago::integer, 'YYYYMMDD'), :number, 1, prod_cd, :quantity
            from pi_master where store_idx = :store and prod_nm = :goods)",
                      bill + db::Params{{"goods", goods}, {"quantity", quantity}});
    }
    static void runJob() { test::asMaker("call job_recipe_issues()"); }
    static void runJobAfterMidnight()
    {
        test::asMaker(R"(
            select set_config('timezone', format('<night>%s', round(extract(epoch from
                now() - (current_date + 1 + time '03:00') at time zone 'UTC') / 3600)), false);
            call job_recipe_issues())");
    }
    static void setRecipe(const QString& material, const char* quantity)
    {
        tenant().exec("update erp_jaje_recipe set used_qty = :quantity::numeric where jaje_code = :code",
                      {{"code", code(material)}, {"quantity", quantity}});
    }
    static void registerProduction(const QString& goods, int ago, int produced, int discarded = 0)
    {
        const db::Params store{{"store", GetStoreIdx()}};
        tenant().exec(
            R"(insert into erp_jaje_recipe_product_temp (group_idx, prod_cd, product_qty, discard_qty, is_change)
                         select 'W', prod_cd, :produced, :discarded, 'Y' from pi_master where store_idx = :store and prod_nm = :goods)",
            store + db::Params{{"goods", goods}, {"produced", produced}, {"discarded", discarded}});
        EXPECT_EQ(ask("select fn_recipe_product_reg('W', (current_date - :ago::integer)::text, :store, null)",
                      store + db::Params{{"ago", ago}}),
                  "1");
        tenant().exec("delete from erp_jaje_recipe_product_temp");
    }
    static db::Params dayOf(const QString& material, int ago)
    {
        return {{"store", GetStoreIdx()}, {"code", code(material)}, {"ago", ago}};
    }
    static void count(const QString& material, int ago, const db::Value& quantity)
    {
        tenant().exec(
            R"(insert into erp_store_jaje_temp (group_idx, store_idx, jaje_code, user_set_date, silsa_qty, mat_data_change)
                         values ('W', :store, :code, current_date - :ago::integer, :quantity, 'Y'))",
            dayOf(material, ago) + db::Params{{"quantity", quantity}});
        tenant().script("call erp_store_jaje_mng_silsa('W'); delete from erp_store_jaje_temp");
    }
    // All that is stored of other days and stores.
    static QString besides(int ago)
    {
        return ask(R"(
            select string_agg(md5(line), ' ' order by line)
            from (select store_idx, base_day, p::text from erp_jaje_recipe_product p
                  union all select store_idx, base_day, p::text from erp_jaje_recipe_product_plan p
                  union all select store_idx, base_day, i::text from erp_jaje_recipe_issue i
                  union all select store_idx, base_day, s::text from erp_store_goods_day_sum s) r (store_idx, base_day, line)
            where (store_idx, base_day) <> (:store, current_date - :ago::integer))",
                   {{"store", GetStoreIdx()}, {"ago", ago}});
    }
    static db::Decimal onDay(const QString& material, int ago, const char* field)
    {
        return tenant()
            .query(
                R"(select * from stock_on('store', :store, current_date - :ago::integer, current_date - :ago::integer)
                      where jaje_code = :code)",
                dayOf(material, ago))
            .first()
            .decimal(field);
    }
    static db::Decimal issued(const QString& material, int ago) { return onDay(material, ago, "chulgo_qty"); }
    static db::Decimal stockOf(const QString& material, int ago) { return onDay(material, ago, "late_qty"); }
};

class Production : public RecipeIssues {
  protected:
    void produce(const QString& quantity)
    {
        test::inNextDialog([&](QWidget& editor) {
            for (const char* button : {"BtnApply", "BtnOK"})
                EXPECT_EQ(press(button, &editor), "변경사항이 없습니다.");
            const int line = lineOf(editor, "DBAdvGrid1", "prod_nm", "공기밥");
            test::gridOf(editor).goTo(line);
            if (quantity == "10")
                test::type(editor, "EditProductQty", quantity);
            else
                test::typeCell(editor, "DBAdvGrid1", line, "product_qty", quantity);
            test::gridOf(editor).goTo(line);
            test::type(editor, "EditDiscardQty", quantity == "10" ? "" : quantity.right(1));
            if (quantity == "12") press("BtnApply", &editor); // else "저장" does
            test::workBeside("erp_jaje_recipe_product_temp", "group_idx", "product_qty");
            test::picture(editor, "production-editor");
            EXPECT_EQ(press("BtnOK", &editor), "저장하시겠습니까?");
        });
        command(Tool::Save);
    }
};

} // namespace

TEST_F(Production, IsTheDaysIssueWhateverTheTillsSold)
{
    test::giveFranchiseKey(login.database, "F17061500001");
    become("STORE1");
    tenant().exec("update os_order set clr_cd = '04' where sal_ymd = to_char(current_date, 'YYYYMMDD')");
    sell("공기밥", 0, 30);
    sell("공기밥", 0, -5);
    registerProduction("공기밥", 1, 7);
    tenant().exec("update pi_master set prod_l2_cd = null, prod_l3_cd = null where prod_nm = '떡갈비'");
    open(ShowStorePIRecipeProdForm);
    produce("10");
    produce("12");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(stock(gangnam, rice, "chulgo_qty"), number("1.2"));
        runJob();
    }
    const QString bowl = "대분류 주류·음료|중분류 추가|소분류 공기밥|상품명 공기밥|";
    const auto bowls = [&](const QString& goods = "공기밥") {
        const int line = lineOf(*screen, firstGrid(), "prod_nm", goods);
        return test::captioned(*screen, firstGrid(), line);
    };
    EXPECT_EQ(bowls(), bowl + "생산량 12|폐기량 2|출고수량 30|취소수량 5|투입수량 0.10|투입금액 "
                              "290.00|전체수량 1|전체금액 3,480");
    EXPECT_EQ(test::faultsOf(*screen), "");
    test::picture(*screen, "production");

    // Only what is added follows a changed recipe.
    setRecipe(rice, "0.2");
    produce("16");
    EXPECT_EQ(ask("select count(*) from erp_jaje_recipe_product_temp where product_qty <> 99"), "0")
        << "typed into a colleague's";
    EXPECT_EQ(bowls(), bowl + "생산량 16|폐기량 6|출고수량 30|취소수량 5|투입수량 0.13|투입금액 "
                              "362.50|전체수량 2|전체금액 5,800");
    tenant().exec(R"(
        insert into erp_jaje_recipe_product (ejrp_idx, store_idx, base_day, recipe_group_idx, prod_cd, product_qty, discard_qty,
                                             chulgo_qty, bipgo_qty)
        select 'other' || ejrp_idx, :other, base_day, recipe_group_idx, prod_cd, product_qty, discard_qty, 99, 99
        from erp_jaje_recipe_product where store_idx = :store)",
                  {{"store", GetStoreIdx()}, {"other", storeKey("강남역점")}});
    open(ShowStoreJajeSubalListForm);
    EXPECT_TRUE(shown(rice).contains(
        "|당일출고수량 0|당일출고금액 0|생산수량 2|생산금액 5,800|폐기수량 1|폐기금액 2,900|"));
    test::choose(*screen, "OptionUnitGb", "발주단위"); // of 20 kg
    screen->search();
    EXPECT_EQ(figure(rice, "product_qty"), number("0.1"));
    EXPECT_EQ(figure(rice, "discard_qty"), number("0.05"));

    open(ShowStorePIRecipeProdForm);
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_EQ(test::column(editor, "DBAdvGrid1", "prod_nm").count("공기밥"), 1);
        EXPECT_EQ(test::captioned(editor, "DBAdvGrid1", lineOf(editor, "DBAdvGrid1", "prod_nm", "공기밥")),
                  "상품명 공기밥|생산량 16|폐기량 6|출고수량 30|취소수량 5");
        test::type(editor, "EditDiscardQty", "9");
        messages.answers = {0};
        EXPECT_TRUE(press("BtnCancel", &editor).startsWith("변경사항이 있습니다."));
        test::choose(editor, "OptionJajePI1", "일품요리");
        press("bsSkinButton1", &editor);
        EXPECT_FALSE(test::column(editor, "DBAdvGrid1", "prod_nm").contains("공기밥"));
        test::typeCell(editor, "DBAdvGrid1", lineOf(editor, "DBAdvGrid1", "prod_nm", "떡갈비"), "product_qty",
                       "33");
        for (const auto& [filter, text, left] :
             {std::tuple("OptionJajePI1", "식사",
                         "묵은지김치찌개 물냉면 보리굴비정식 우렁된장찌개 제육쌈밥정식 차돌김치찌개"),
              {"OptionJajePI2", "찌개", "묵은지김치찌개 우렁된장찌개 차돌김치찌개"},
              {"OptionJajePI3", "김치찌개", "묵은지김치찌개 차돌김치찌개"}}) {
            test::choose(editor, filter, text);
            press("bsSkinButton1", &editor);
            EXPECT_EQ(test::column(editor, "DBAdvGrid1", "prod_nm").join(' '), left);
        }
        test::choose(editor, "OptionJajePI1", "선택");
        test::type(editor, "OptionJajeName", "갈비\n");
        EXPECT_EQ(test::column(editor, "DBAdvGrid1", "prod_nm"), QStringList{"떡갈비"});
        test::type(editor, "OptionJajeName", "\n");
        tenant().exec(R"(
            update erp_jaje_recipe_product_plan p set product_qty = 40, discard_qty = 7
            from pi_master g where (g.store_idx, g.prod_cd) = (p.store_idx, p.prod_cd))"); // by a colleague
        tenant().exec(R"(
            insert into erp_jaje_recipe_product_plan (store_idx, base_day, prod_cd, product_qty, discard_qty)
            select store_idx, current_date, prod_cd, 6, 5 from pi_master
            where store_idx = :store and prod_nm in ('보리굴비정식', '제육쌈밥정식'))",
                      {{"store", GetStoreIdx()}});
        test::typeCell(editor, "DBAdvGrid1", lineOf(editor, "DBAdvGrid1", "prod_nm", "공기밥"), "discard_qty",
                       "3");
        for (const auto& [goods, field] : {std::pair("차돌김치찌개", "product_qty"),
                                           {"보리굴비정식", "product_qty"},
                                           {"제육쌈밥정식", "discard_qty"}})
            test::typeCell(editor, "DBAdvGrid1", lineOf(editor, "DBAdvGrid1", "prod_nm", goods), field, "4");
        messages.answers = {0};
        press("BtnOK", &editor);
        EXPECT_TRUE(editor.isVisible()) << "not yet";
        press("BtnOK", &editor);
    });
    command(Tool::Save);
    EXPECT_TRUE(bowls().contains("|생산량 40|폐기량 3|출고수량 30|취소수량 5|"));
    EXPECT_TRUE(bowls("떡갈비").contains("|생산량 33|폐기량 7|"));
    EXPECT_TRUE(bowls("차돌김치찌개").contains("|생산량 4|폐기량 0|")) << "for the first time";
    EXPECT_TRUE(bowls("보리굴비정식").contains("|생산량 4|폐기량 5|"));
    EXPECT_TRUE(bowls("제육쌈밥정식").contains("|생산량 6|폐기량 4|"));

    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-1));
    screen->search();
    EXPECT_TRUE(bowls().startsWith(bowl + "생산량 7|"));
    const db::Decimal yesterday = issued(rice, 1), value = onDay(rice, 1, "chulgo_sum");
    tenant().exec("update ecm_jaje_master set release_price1 = 2 * release_price1");
    produce("8");
    EXPECT_EQ(issued(rice, 1), yesterday + number("0.2"));
    EXPECT_EQ(onDay(rice, 1, "chulgo_sum"), value + 1160) << "at the new price";

    tenant().exec("update pi_master set prod_nm = prod_nm || ' (점심)' where store_idx = :store",
                  {{"store", GetStoreIdx()}});
    tenant().exec("update pi_1 set virtual = 'Y' where prod_l1_nm = '포장상품'");
    tenant().exec(R"(
        update erp_store_pi_recipe_mng m set use_yn = 0 from pi_master g
        where (g.store_idx, g.prod_cd) = (m.store_idx, m.prod_cd) and m.store_idx = :store and g.prod_nm like '낙지볶음%')",
                  {{"store", GetStoreIdx()}});
    become("HEAD");
    open(ShowStorePIRecipeProdForm);
    test::type(*screen, "OptionStore", gangnam + '\n');
    const auto names = [&] {
        screen->search();
        return test::column(*screen, firstGrid(), "prod_nm").join(' ');
    };
    EXPECT_TRUE(names().contains("공기밥") && !names().contains("낙지볶음"))
        << "which this store doesn't produce";
    produce("11"); // by its name at head office
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionJajePI1")->findText("포장상품"), -1) << "no real class";
    for (const auto& [classes, chosen, left] :
         {std::tuple("OptionJajePI1", "식사",
                     "물냉면 보리굴비정식 제육쌈밥정식 묵은지김치찌개 차돌김치찌개 우렁된장찌개"),
          {"OptionJajePI2", "찌개", "묵은지김치찌개 차돌김치찌개 우렁된장찌개"},
          {"OptionJajePI3", "김치찌개", "묵은지김치찌개 차돌김치찌개"}}) {
        test::choose(*screen, classes, chosen);
        EXPECT_EQ(names(), left);
    }
    // Cold noodles were produced on another day, and at another store.
    tenant().script(R"(
        update erp_store_pi_recipe_mng set use_yn = 0;
        insert into erp_jaje_recipe_product_plan (store_idx, base_day, prod_cd, product_qty)
        select store_idx, current_date - 5 * (store_nm = '강남점')::integer, prod_cd, 1
        from directory.ecm_store_info s join pi_master using (store_idx)
        where store_nm in ('강남점', '강남역점') and prod_nm like '물냉면%')");
    test::choose(*screen, "OptionJajePI1", "선택");
    EXPECT_TRUE(names().contains("공기밥")) << "it was produced";
    EXPECT_FALSE(names().contains("사이다") || names().contains("물냉면"));
}

TEST_F(Production, LessComesOffWhatWasBookedNewestFirst)
{
    become("STORE1");
    tenant().exec("update os_order set clr_cd = '04' where sal_ymd = to_char(current_date, 'YYYYMMDD')");
    runJob();
    // Its recipe is the first one.
    tenant().exec("delete from erp_jaje_recipe_group where jaje_code = :code", {{"code", code(rice)}});
    registerProduction("공기밥", 0, 100, 100);
    setRecipe(rice, "0.2");
    for (const auto& [bowls, kilograms] : {std::pair{110, "12"}, {105, "11"}, {10, "1"}, {0, "0"}}) {
        registerProduction("공기밥", 0, bowls, bowls);
        EXPECT_EQ(issued(rice, 0), number(kilograms)) << bowls;
        EXPECT_EQ(number(ask("select sum(discard_qty) from produced_material "
                             "where store_idx = :store and base_day = current_date and jaje_code = :code",
                             {{"store", GetStoreIdx()}, {"code", code(rice)}})),
                  number(kilograms))
            << bowls << " discarded";
    }
}

TEST_F(Production, OfAnOlderDayLeavesItsOtherSalesAlone)
{
    become("STORE1");
    const db::Decimal before = issued(paste, 10), value = onDay(paste, 10, "chulgo_sum");
    ASSERT_GT(before, 0);
    setRecipe(paste, "0.8");
    tenant().exec("update ecm_jaje_master set release_price1 = 2 * release_price1");
    sell("물냉면", 10, 3); // too late for the job
    const db::Decimal broth = issued("냉면육수", 10);
    const QString others = besides(10);
    registerProduction("공기밥", 10, 0, 1);
    registerProduction("우렁된장찌개", 10, 0, 1);
    EXPECT_EQ(ask("select sum(discard_qty) = 2 from erp_jaje_recipe_product "
                  "where store_idx = :store and base_day = current_date - 10",
                  {{"store", GetStoreIdx()}}),
              "t");
    EXPECT_EQ(issued(paste, 10), before);
    EXPECT_EQ(onDay(paste, 10, "chulgo_sum"), value);

    registerProduction("우렁된장찌개", 10, 2); // in place of its own sales
    EXPECT_EQ(issued(paste, 10), number("1.6"));
    EXPECT_EQ(stock(gangnam, "쌀떡볶이떡"), 0) << "what another brand makes under the same code";
    EXPECT_EQ(issued("냉면육수", 10), broth);
    EXPECT_EQ(besides(10), others);
}

TEST_F(Production, SetBackToNothingLeavesTheSalesAsTheyWereBooked)
{
    become("STORE1");
    const auto sellAt = [this](const char* recipe, int quantity) {
        setRecipe(paste, recipe);
        sell("우렁된장찌개", 3, quantity);
        runJob();
    };
    sellAt("0.5", 10);
    sellAt("0.8", 20);
    const db::Decimal before = issued(paste, 3), value = onDay(paste, 3, "chulgo_sum");
    setRecipe(paste, "2");
    for (const int produced : {100, 0, 50, 0}) {
        registerProduction("우렁된장찌개", 3, produced);
        EXPECT_EQ(issued(paste, 3), produced > 0 ? db::Decimal(2 * produced) : before) << produced;
    }
    EXPECT_EQ(onDay(paste, 3, "chulgo_sum"), value);

    // What the tills have changed meanwhile is booked then: more by the new recipe, less as it was.
    for (const auto& [change, difference] : {std::pair("insert", 2), {"cancel", -16}}) {
        registerProduction("우렁된장찌개", 3, 1);
        if (*change == 'i')
            sell("우렁된장찌개", 3, 1);
        else
            tenant().exec("update os_master set clr_cd = '04' where sal_seq in (9001, 9020)");
        runJob();
        registerProduction("우렁된장찌개", 3, 0);
        EXPECT_EQ(issued(paste, 3), before + difference) << change;
    }
}

TEST_F(RecipeIssues, LateBillsAreBookedOnceAndCancelledOnesAsTheyWereBooked)
{
    become("STORE1");
    runJob();
    const db::Decimal today = issued(paste, 0), older = issued(paste, 5),
                      value = onDay(paste, 5, "chulgo_sum");
    sell("우렁된장찌개", 0, 100);
    sell("우렁된장찌개", 0, -25);
    sell("우렁된장찌개", 5, 100);
    tenant().exec(
        "insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, qty) " // goods without a code
        "select store_idx, sal_ymd, sal_seq, 2, 1 from os_master where sal_seq = 9100");
    const db::Decimal usual = issued(paste, 7);
    sell("우렁된장찌개", 7, int(db::Decimal::divide(usual, number("0.08"), 0).toInteger())); // as many again
    runJob();
    runJob();
    EXPECT_EQ(issued(paste, 7), usual + usual);
    EXPECT_EQ(issued(paste, 0), today + 6);
    EXPECT_EQ(issued(paste, 5), older + 8);
    EXPECT_EQ((onDay(paste, 5, "chulgo_sum") - value).rounded(0), 26286) << "14 kg cost 46,000";

    setRecipe(paste, "0.5");
    sell("우렁된장찌개", 5, 10);
    runJob();
    EXPECT_EQ(issued(paste, 0), today + 6);
    EXPECT_EQ(issued(paste, 5), older + 13);

    setRecipe(paste, "2");
    tenant().exec("update os_master set clr_cd = '04' where sal_seq > 9000");
    become("STORE2"); // sells the same on that day
    const db::Decimal elsewhere = issued(paste, 5);
    sell("우렁된장찌개", 5, 3);
    runJob();
    EXPECT_EQ(issued(paste, 5), elsewhere + 6);
    become("STORE1");
    EXPECT_EQ(issued(paste, 5), older);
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
    count(paste, 5, 1000); // entered late
    EXPECT_EQ(stockOf(paste, 5), 1000);
    EXPECT_EQ(stockOf(paste, 4), counted);

    count(paste, 0, 70); // the day goes on till six in the morning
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

TEST_F(RecipeIssues, TheJobTakesTheStocksLockOnlyToWrite)
{
    {
        const db::Transaction other(tenant());
        tenant().exec("select lock_issues()");
        for (const char* work : {"call job_recipe_issues()",
                                 "select fn_recipe_product_reg('W', current_date::text, 'I24010200001', '')"})
            EXPECT_THROW(test::asMaker(QByteArray("set lock_timeout = '50ms';") + work), db::Error)
                << "else both book the same sales: " << work;
    }
    runJob();
    const db::Transaction voucher(tenant());
    tenant().exec("select lock_stock()");
    EXPECT_NO_THROW(test::asMaker("set lock_timeout = '1s'; call job_recipe_issues()"));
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
