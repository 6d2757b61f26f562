#include "recipes.h"

#include <QComboBox>

using Production = RecipeIssues;

namespace {

// 강남점 has sold 30 bowls of rice today and taken back five; yesterday it produced seven.
class ProductionWindow : public RecipeIssues {
  protected:
    ProductionWindow()
    {
        test::giveFranchiseKey("F17061500001"); // shows what was produced
        become("STORE1");
        tenant().exec("update os_order set clr_cd = '04' where sal_ymd = to_char(current_date, 'YYYYMMDD')");
        sell(bowl, 0, 30);
        sell(bowl, 0, -5);
        registerProduction(bowl, 1, 7);
        open(ShowStorePIRecipeProdForm);
    }
    void inEditor(const std::function<void(QWidget& editor)>& act)
    {
        test::inNextDialog(act);
        command(Tool::Save);
    }
    void produce(const QWidget& editor, const QString& goods, const char* field, const QString& quantity)
    {
        test::typeCell(editor, list, test::lineOf(editor, goods, list), field, quantity);
    }
    void produce(const QString& bowls, const QString& discarded = {})
    {
        inEditor([&](QWidget& editor) {
            produce(editor, bowl, "product_qty", bowls);
            if (!discarded.isEmpty()) produce(editor, bowl, "discard_qty", discarded);
            EXPECT_EQ(press("BtnOK", &editor), question);
        });
    }
    // 강남역점 has the same, under the same codes.
    void produceElsewhere()
    {
        tenant().exec(R"(
            insert into erp_jaje_recipe_product (ejrp_idx, store_idx, base_day, recipe_group_idx, prod_cd, product_qty, discard_qty,
                                                 chulgo_qty, bipgo_qty)
            select 'other' || ejrp_idx, :other, base_day, recipe_group_idx, prod_cd, product_qty, discard_qty, 99, 99
            from erp_jaje_recipe_product where store_idx = :store)",
                      {{"store", GetStoreIdx()}, {"other", storeKey("강남역점")}});
    }
    // Without its classes.
    QString registered(const QString& goods) const
    {
        return test::captioned(*screen, firstGrid(), lineOf(goods, firstGrid())).section('|', 4);
    }
    static constexpr auto list = "DBAdvGrid1";
    const QString bowl = "공기밥";
    QString question = "저장하시겠습니까?";
};

} // namespace

TEST_F(ProductionWindow, BooksTheDaysIssueWhateverTheTillsSold)
{
    produce("10");
    produce("12", "2");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(stock(gangnam, rice, "chulgo_qty"), number("1.2"));
        runJob();
    }
    EXPECT_EQ(test::captioned(*screen, firstGrid(), lineOf(bowl, firstGrid())),
              "대분류 주류·음료|중분류 추가|소분류 공기밥|상품명 공기밥|생산량 12|폐기량 2|출고수량 30"
              "|취소수량 5|투입수량 0.10|투입금액 290.00|전체수량 1|전체금액 3,480");
    EXPECT_EQ(test::faultsOf(*screen), "");
    test::picture(*screen, "production");
}

TEST_F(ProductionWindow, BooksOnlyWhatIsAddedByAChangedRecipe)
{
    produce("12", "2");
    setRecipe(rice, "0.2");
    produce("16", "6");
    EXPECT_EQ(registered(bowl), "생산량 16|폐기량 6|출고수량 30|취소수량 5|투입수량 0.13|투입금액 "
                                "362.50|전체수량 2|전체금액 5,800");
}

TEST_F(ProductionWindow, TakesQuantitiesBesideTheListToo)
{
    const auto typeBeside = [&](const char* edit, const char* quantity, const char* button) {
        inEditor([&](QWidget& editor) {
            for (const char* save : {"BtnApply", "BtnOK"})
                EXPECT_EQ(press(save, &editor), "변경사항이 없습니다.");
            test::gridOf(editor).goTo(test::lineOf(editor, bowl, list));
            test::type(editor, edit, quantity);
            if (button) press(button, &editor);
            test::picture(editor, "production-editor");
            EXPECT_EQ(press("BtnOK", &editor), "저장하시겠습니까?");
        });
    };
    typeBeside("EditProductQty", "10", nullptr); // saving applies it
    typeBeside("EditDiscardQty", "2", "BtnApply");
    EXPECT_TRUE(registered(bowl).startsWith("생산량 10|폐기량 2|"));
}

TEST_F(ProductionWindow, LeavesAColleaguesSheetAlone)
{
    inEditor([&](QWidget& editor) {
        test::workBeside("erp_jaje_recipe_product_temp", "group_idx", "product_qty");
        produce(editor, bowl, "product_qty", "16");
        press("BtnOK", &editor);
    });
    EXPECT_EQ(ask("select count(*) from erp_jaje_recipe_product_temp where product_qty <> 99"), "0");
}

TEST_F(ProductionWindow, FillsTheLedgerOfItsStore)
{
    produce("20", "10");
    produceElsewhere();
    open(ShowStoreJajeSubalListForm);
    EXPECT_TRUE(shown(rice).contains(
        "|당일출고수량 0|당일출고금액 0|생산수량 2|생산금액 5,800|폐기수량 1|폐기금액 2,900|"));
    test::choose(*screen, "OptionUnitGb", "발주단위"); // of 20 kg
    screen->search();
    EXPECT_EQ(figure(rice, "product_qty"), number("0.1"));
    EXPECT_EQ(figure(rice, "discard_qty"), number("0.05"));
}

TEST_F(ProductionWindow, ListsGoodsOnceInTheEditorWithWhatIsRegistered)
{
    produce("16", "6");
    produceElsewhere();
    inEditor([&](QWidget& editor) {
        EXPECT_EQ(test::column(editor, list, "prod_nm").count(bowl), 1);
        EXPECT_EQ(test::captioned(editor, list, test::lineOf(editor, bowl, list)),
                  "상품명 공기밥|생산량 16|폐기량 6|출고수량 30|취소수량 5");
    });
}

TEST_F(ProductionWindow, NarrowsTheEditorByClassAndName)
{
    tenant().exec("update pi_master set prod_l2_cd = null, prod_l3_cd = null where prod_nm = '떡갈비'");
    inEditor([&](QWidget& editor) {
        const auto names = [&] { return test::column(editor, list, "prod_nm").join(' '); };
        for (const auto& [filter, text, left] :
             {std::tuple("OptionJajePI1", "식사",
                         "묵은지김치찌개 물냉면 보리굴비정식 우렁된장찌개 제육쌈밥정식 차돌김치찌개"),
              {"OptionJajePI2", "찌개", "묵은지김치찌개 우렁된장찌개 차돌김치찌개"},
              {"OptionJajePI3", "김치찌개", "묵은지김치찌개 차돌김치찌개"}}) {
            test::choose(editor, filter, text);
            press("bsSkinButton1", &editor);
            EXPECT_EQ(names(), left);
        }
        test::choose(editor, "OptionJajePI1", "일품요리");
        press("bsSkinButton1", &editor);
        EXPECT_TRUE(names().contains("떡갈비")) << "in no smaller class";
        EXPECT_FALSE(names().contains(bowl));
        test::choose(editor, "OptionJajePI1", "선택");
        test::type(editor, "OptionJajeName", "갈비\n");
        EXPECT_EQ(names(), "떡갈비");
    });
}

TEST_F(ProductionWindow, SavesOrDropsChangesAfterAYes)
{
    inEditor([&](QWidget& editor) {
        produce(editor, bowl, "product_qty", "9");
        messages.answers = {0};
        EXPECT_TRUE(press("BtnCancel", &editor).startsWith("변경사항이 있습니다."));
        EXPECT_TRUE(editor.isVisible());
        messages.answers = {0};
        press("BtnOK", &editor);
        EXPECT_TRUE(editor.isVisible());
        press("BtnOK", &editor);
    });
    EXPECT_TRUE(registered(bowl).startsWith("생산량 9|"));
}

TEST_F(ProductionWindow, KeepsWhatAColleagueHasRegisteredMeanwhile)
{
    for (const char* goods : {"공기밥", "떡갈비"})
        registerProduction(goods, 0, 16, 6);
    inEditor([&](QWidget& editor) {
        tenant().exec("update erp_jaje_recipe_product_plan set product_qty = 40, discard_qty = 7");
        tenant().exec(R"(
            insert into erp_jaje_recipe_product_plan (store_idx, base_day, prod_cd, product_qty, discard_qty)
            select store_idx, current_date, prod_cd, 6, 5 from pi_master
            where store_idx = :store and prod_nm in ('보리굴비정식', '제육쌈밥정식'))",
                      {{"store", GetStoreIdx()}});
        for (const auto& [goods, field, quantity] : {std::tuple("공기밥", "discard_qty", "3"),
                                                     {"떡갈비", "product_qty", "33"},
                                                     {"차돌김치찌개", "product_qty", "4"},
                                                     {"보리굴비정식", "product_qty", "4"},
                                                     {"제육쌈밥정식", "discard_qty", "4"}})
            produce(editor, goods, field, quantity);
        press("BtnOK", &editor);
    });
    EXPECT_TRUE(registered(bowl).startsWith("생산량 40|폐기량 3|출고수량 30|취소수량 5|"));
    EXPECT_TRUE(registered("떡갈비").startsWith("생산량 33|폐기량 7|"));
    EXPECT_TRUE(registered("차돌김치찌개").startsWith("생산량 4|폐기량 0|")) << "for the first time";
    EXPECT_TRUE(registered("보리굴비정식").startsWith("생산량 4|폐기량 5|"));
    EXPECT_TRUE(registered("제육쌈밥정식").startsWith("생산량 6|폐기량 4|"));
}

TEST_F(ProductionWindow, AddsToAnotherDayAtTheNewPrice)
{
    setRecipe(rice, "0.2");
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-1));
    screen->search();
    EXPECT_TRUE(registered(bowl).startsWith("생산량 7|"));
    const db::Decimal yesterday = issued(rice, 1), value = onDay(rice, 1, "chulgo_sum");
    tenant().exec("update ecm_jaje_master set release_price1 = 2 * release_price1");
    question.prepend("오늘이 아닌 " + QDate::currentDate().addDays(-1).toString(Qt::ISODate) +
                     " 자료입니다.\n");
    produce("8");
    EXPECT_EQ(issued(rice, 1), yesterday + number("0.2"));
    EXPECT_EQ(onDay(rice, 1, "chulgo_sum"), value + 1160);
}

namespace {

// Head office has its own names for what 강남점 sells.
class HeadOfficesProduction : public ProductionWindow {
  protected:
    HeadOfficesProduction()
    {
        registerProduction(bowl, 0, 10);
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
    }
    QString names()
    {
        screen->search();
        return test::column(*screen, firstGrid(), "prod_nm").join(' ');
    }
};

} // namespace

TEST_F(HeadOfficesProduction, IsOfWhatTheStoreProducesUnderHeadOfficesNames)
{
    EXPECT_TRUE(names().contains(bowl));
    EXPECT_FALSE(names().contains("(점심)")) << "the store's own names";
    EXPECT_FALSE(names().contains("낙지볶음")) << "which this store doesn't produce";
    produce("11"); // the editor has them too
}

TEST_F(HeadOfficesProduction, NarrowsByClass)
{
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionJajePI1")->findText("포장상품"), -1) << "no real class";
    for (const auto& [classes, chosen, left] :
         {std::tuple("OptionJajePI1", "식사",
                     "물냉면 보리굴비정식 제육쌈밥정식 묵은지김치찌개 차돌김치찌개 우렁된장찌개"),
          {"OptionJajePI2", "찌개", "묵은지김치찌개 차돌김치찌개 우렁된장찌개"},
          {"OptionJajePI3", "김치찌개", "묵은지김치찌개 차돌김치찌개"}}) {
        test::choose(*screen, classes, chosen);
        EXPECT_EQ(names(), left);
    }
}

TEST_F(HeadOfficesProduction, KeepsWhatWasProducedThatDayThere)
{
    // Cold noodles were produced on another day, and at another store.
    tenant().script(R"(
        update erp_store_pi_recipe_mng set use_yn = 0;
        insert into erp_jaje_recipe_product_plan (store_idx, base_day, prod_cd, product_qty)
        select store_idx, current_date - 5 * (store_nm = '강남점')::integer, prod_cd, 1
        from directory.ecm_store_info s join pi_master using (store_idx)
        where store_nm in ('강남점', '강남역점') and prod_nm like '물냉면%')");
    EXPECT_TRUE(names().contains(bowl));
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
    const db::Decimal before = sellByTwoRecipes(3), value = onDay(paste, 3, "chulgo_sum");
    for (const int produced : {100, 0, 50, 0}) {
        registerProduction("우렁된장찌개", 3, produced);
        EXPECT_EQ(issued(paste, 3), produced > 0 ? db::Decimal(2 * produced) : before) << produced;
    }
    EXPECT_EQ(onDay(paste, 3, "chulgo_sum"), value);
}

TEST_F(Production, SetBackToNothingBooksWhatTheTillsHaveChangedMeanwhile)
{
    become("STORE1");
    const db::Decimal before = sellByTwoRecipes(3);
    // More by the new recipe, less as it was.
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
