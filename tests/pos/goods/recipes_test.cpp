#include "fixture.h"

#include <QRegularExpression>

class Recipes : public SharedGoods {
  protected:
    // Another brand has recipes for the same codes, and 매실차 only an old one.
    Recipes()
    {
        const QByteArray ofStore = " and store_idx = (select store_idx from directory.ecm_store_info where "
                                   "store_nm = '분당점' limit 1);";
        tenant().script(R"(
            delete from erp_store_pi_recipe_mng;
            insert into erp_jaje_recipe (recipe_idx, store_idx, prod_cd, use_yn)
            select store_idx || prod_cd, 'B24010200002', prod_cd, 'Y' from pi_master where store_idx = 'B24010200001'
            union all select 'old', store_idx, prod_cd, 'N' from pi_master where store_idx = 'B24010200001' and prod_nm = '매실차';
            update pi_master set prod_l1_cd = null, prod_l2_cd = null where prod_nm = '매실차')" +
                        ofStore + "update pi_master set prod_nm = '매장 이름' where prod_cd < '9'" + ofStore);
    }
    // 분당점, which has names of its own for the dishes, and 매실차 in no class.
    Screen& openStore()
    {
        Screen& screen = open("HEAD", ShowStorePIRecipeMngForm);
        choose(screen, "OptionBrand", "누리봄밥상");
        type(screen, "OptionStore", "분당점\n");
        return screen;
    }
};

TEST_F(Recipes, AreForTheDishesOfHeadOfficeByItsNames)
{
    const QStringList dishes = column(openStore(), "DBAdvGrid1", "PROD_NM");
    EXPECT_TRUE(dishes.contains("매실차")) << "of no class";
    EXPECT_FALSE(dishes.join("").contains(QRegularExpression("점주특선|매장 이름")));
    EXPECT_FALSE(dishes.contains(""));
}

TEST_F(Recipes, OfAnotherBrandAndOldOnesDoNotCount)
{
    Screen& screen = openStore();
    EXPECT_EQ(cell(screen, "DBAdvGrid1", goTo(screen, "DBAdvGrid1", "prod_nm", "매실차"), "RECIPE_CHECK"),
              "");
}

TEST_F(Recipes, AreFoundByClassNameAndUse)
{
    Screen& screen = openStore();
    choose(screen, "OptionJajePI1", "식사");
    choose(screen, "OptionJajePI2", "면류");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{"물냉면"});
    choose(screen, "OptionJajePI2", "찌개");
    choose(screen, "OptionJajePI3", "김치찌개");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList({"묵은지김치찌개", "차돌김치찌개"}));
    choose(screen, "OptionJajePI1", "선택");
    type(screen, "OptionJajeName", "김밥\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{});
    type(screen, "OptionJajeName", "냉면\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{"물냉면"});
    choose(screen, "OptionJajeUse", "중지");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{"비빔냉면"});
}

TEST_F(Recipes, AddUpTheCostsOfTheirMaterials)
{
    // Another brand cooks the same, and another franchise buys the same.
    tenant().script(R"(
        insert into erp_jaje_recipe select (jsonb_populate_record(r, '{"recipe_idx": "x", "store_idx": "B24010200002"}')).*
        from erp_jaje_recipe r join pi_master g using (store_idx, prod_cd) where prod_nm = '물냉면' limit 1;
        update erp_jaje_recipe set used_qty = 150, yield_rate = 90;
        update ecm_jaje_master set tax_sw = '0', release_price1 = 1000, release_weight = 1000;
        insert into ecm_jaje_master select (jsonb_populate_record(m, '{"franchise_idx": "F11062000009"}')).*
        from ecm_jaje_master m where franchise_idx = 'F11062000001')");
    Screen& screen = openStore();
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog, "DBAdvGrid3", 0), "상품명 물냉면|자재명 냉면육수|사용량 150|단위 "
                                                      "봉|수율(%) 90|원가 165|수율 원가 149|사용여부 사용");
        QStringList materials = column(dialog, "DBAdvGrid3", "JAJE_NAME");
        EXPECT_EQ(materials.removeDuplicates(), 0);
        EXPECT_EQ(captioned(dialog, "DBAdvGrid3", -1), "원가 330|수율 원가 297");
    });
    doubleClick(screen, "DBAdvGrid1", goTo(screen, "DBAdvGrid1", "prod_nm", "물냉면"), "RECIPE_CHECK");
}

TEST_F(Recipes, HideTheirCostsFromStores)
{
    Screen& own = open("STORE1", ShowStorePIRecipeMngForm);
    own.command(Tool::Refresh);
    EXPECT_TRUE(column(own, "DBAdvGrid1", "PROD_NM").contains("물냉면"));
    const auto none = whenDialogOpens([](QWidget& dialog) {
        ADD_FAILURE() << "a store sees the costs of head office";
        dialog.close();
    });
    doubleClick(own, "DBAdvGrid1", goTo(own, "DBAdvGrid1", "recipe_check", "설정"), "RECIPE_CHECK");
    delete none;
}

class SwitchedRecipes : public Recipes {
    const Bystander bystander;
};

TEST_F(SwitchedRecipes, AreConfirmedOneByOneOrTogether)
{
    Screen& screen = openStore();
    const int line = goTo(screen, "DBAdvGrid1", "recipe_check", "설정");
    messages.answers = {2};
    for (const QString shown : {"", "사용", "", "사용", ""}) { // not before it is confirmed
        doubleClick(screen, "DBAdvGrid1", line, "RECIPE_USE");
        EXPECT_EQ(cell(screen, "DBAdvGrid1", line, "RECIPE_USE"), shown);
    }
    EXPECT_EQ(captioned(screen, "DBAdvGrid1", line),
              "대분류 식사|중분류 면류|소분류 냉면|상품명 물냉면|레시피 설정 설정");
    gridOf(screen).model().tick(0, true);
    gridOf(screen).model().tick(1, true);
    messages.answers = {2};
    for (int turn = 0; turn < 2; ++turn) // not before it is confirmed
        click(screen, "BtnUpdateCancel");
    EXPECT_EQ(messages.last(), "2 건이 적용되었습니다.");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "RECIPE_USE").count("사용"), 2);
    EXPECT_EQ(ask("select count(*) from erp_store_pi_recipe_mng where use_yn = 1"), "2");
    gridOf(screen).model().tick(0, true);
    click(screen, "BtnUpdateOK");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "RECIPE_USE").count("사용"), 1);
}
