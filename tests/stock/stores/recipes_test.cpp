#include "fixture.h"

#include <QLineEdit>
#include <QTest>

namespace {

// What goes into a dish; the window stands on 우렁된장찌개.
class Recipes : public StoreStock {
  protected:
    Recipes()
    {
        open(ShowRecipeInputForm).activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(screen));
    }
    void begin(const QString& amount)
    {
        test::clickCell(*screen, goods, 0, "prod_nm");
        test::type(*screen, "EditAmount", amount);
    }

    static constexpr auto goods = "QueryProdMaste", lines = "QueryReMaste", materials = "QueryMatMaste";
};

using RecipeEditor = Recipes;

} // namespace

TEST_F(Recipes, EnterAndTabWalkThroughALineAndSaveIt)
{
    test::type(*screen, "EditRate", "50\n");
    QTest::keyClick(screen->focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(said(), "수정이 성공하였습니다.");
    EXPECT_EQ(shown("대파", "re_rate", lines), "50");
}

TEST_F(RecipeEditor, ALineNeedsAmountMaterialAndYield)
{
    test::clickCell(*screen, goods, 0, "prod_nm");
    EXPECT_EQ(press("BtnSave"), "사용량을 입력하여 주십시오.");
    begin("0.125");
    EXPECT_EQ(press("BtnSave"), "자재를 선택하여 주십시오.");
    EXPECT_TRUE(test::gridOf(*screen, materials).hasFocus());
    test::clickCell(*screen, materials, 0, "mat_in_name");
    EXPECT_TRUE(test::find(*screen, "EditAmount")->hasFocus());
    test::type(*screen, "EditRate", "0");
    EXPECT_EQ(press("BtnSave"), "수율을 입력하여 주십시오.");
}

TEST_F(RecipeEditor, ADishHoldsEachMaterialOnce)
{
    begin("0.125");
    test::clickCell(*screen, materials, 0, "mat_in_name");
    EXPECT_EQ(press("BtnSave"), "이미 등록된 자재입니다! 다른 자재를 선택하여 주십시오.");
}

TEST_F(Recipes, AmountsKeepThreeDecimalsAndGiveTheCostWithTheYield)
{
    begin("0.125");
    test::gridOf(*screen, materials).goTo(4);
    test::gridOf(*screen, materials).setFocus();
    test::keys("\n");
    EXPECT_EQ(press("BtnSave"), "등록이 성공하였습니다.");
    EXPECT_EQ(test::captioned(*screen, lines, 3), "코드 4|상품명 우렁된장찌개|자재명 행주|사용량 0.125|"
                                                  "수율 100|원가 7,700|수율 원가 962.5|사용여부 사용|"
                                                  "등록일자 " +
                                                      day(0));
    EXPECT_EQ(test::column(*screen, lines, "mat_in_name"), (QStringList{"대파", "애호박", "두부", "행주"}));
    EXPECT_EQ(test::column(*screen, lines, "ratecost"), (QStringList{"350", "440", "540", "962.5"}));
    for (const auto& [box, name] : {std::pair("EditMatName", "행주"), {"EditProdName", "우렁된장찌개"}})
        EXPECT_EQ(test::find<QComboBox>(*screen, box)->currentText(), name);
    test::type(*screen, "EditRate", "50");
    EXPECT_EQ(press("BtnSave"), "수정이 성공하였습니다.");
    EXPECT_EQ(shown("행주", "ratecost", lines), "481.25");
}

TEST_F(Recipes, GetALineForEachMaterialAndAnotherMaterialInALineThatWasClicked)
{
    const auto take = [&](int material) {
        test::clickCell(*screen, materials, material, "mat_in_name");
        test::type(*screen, "EditAmount", "2");
        return press("BtnSave");
    };
    for (const int material : {4, 5}) {
        EXPECT_EQ(take(material), "등록이 성공하였습니다.");
        test::keys("\n"); // one Enter too many
    }
    test::clickCell(*screen, lines, 0, "mat_in_name");
    EXPECT_EQ(take(6), "수정이 성공하였습니다.");
    EXPECT_EQ(test::column(*screen, lines, "mat_in_name"),
              (QStringList{"애호박", "두부", "행주", "소주", "병맥주"}));
}

TEST_F(RecipeEditor, GoodsAndMaterialsShowTheirFields)
{
    ask("update pi_master set (bcd_no, sn, wt, wt_unit_price, reg_dt) = ('880', '77', 2, 3, '2020-01-05') "
        "where store_idx = :store and prod_cd = '000001' returning 1");
    open(ShowRecipeInputForm);
    EXPECT_EQ(test::captioned(*screen, goods, 0),
              "대분류 식사|중분류 찌개|소분류 장찌개|상품명 우렁된장찌개|판매단가 9,000|사용여부 Y|"
              "영문명칭 Soybean Paste Stew|코드 000001|등록일자 2020-01-05|바코드 880|관리번호 77|중량 2|"
              "중량단가 3");
    EXPECT_EQ(test::captioned(*screen, materials, 0),
              "코드 0001|자재명 대파|대분류 식재료|중분류 채소류|규격 1개|구매단위 01|구매중량 1|"
              "구매단가 3,500|과/면세 3|판매단가 7,000|관리코드 0001|바코드 S10001|등록일자 " +
                  day(240) + "|사용여부 Y|바코드종류 01|소비자가 7,700");
    test::picture(*screen, "store-recipes");
}

TEST_F(Recipes, EnterDeletesNoOtherLine)
{
    EXPECT_EQ(press("BtnEdit"), "삭제 되었습니다.");
    EXPECT_TRUE(test::gridOf(*screen, lines).hasFocus());
}

TEST_F(RecipeEditor, NothingIsAskedUntilSomethingIsTyped)
{
    test::clickCell(*screen, goods, 0, "prod_nm");
    test::clickCell(*screen, materials, 1, "mat_in_name");
    EXPECT_TRUE(screen->mayDropChanges());
    EXPECT_EQ(said(), "") << "nothing has been typed";
}

TEST_F(Recipes, TheFirstLineOfADishOutlastsARefreshButNoOtherDish)
{
    ask("delete from erp_recipe_input where store_idx = :store returning 1");
    command(Tool::Refresh);
    test::clickCell(*screen, materials, 0, "mat_in_name");
    test::type(*screen, "EditAmount", "7");
    command(Tool::Refresh);
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAmount")->text(), "7") << "the first of its dish";
    test::clickCell(*screen, goods, 1, "prod_nm");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAmount")->text(), "0");
}

TEST_F(RecipeEditor, MaterialsNarrowByClassBarcodeAndName)
{
    test::type(*screen, "EditMatNMSh", "행주");
    QTest::keyClick(test::find(*screen, "EditMatNMSh"), Qt::Key_Tab);
    EXPECT_EQ(test::column(*screen, materials, "mat_in_name"), QStringList{"행주"});
    tenant().exec("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '행주'");
    classifyDrinks();
    expectLeft(*screen, "BtnSearch2", materials,
               {{"EditMatNMSh", "행", ""},
                {"EditMatBarSh", "S10002", "애호박"},
                {"EditLargeGroupMat", "주류·음료", "소주 병맥주 사이다"},
                {"EditMiddleGroupMat", "병제품", "소주 사이다"},
                {"EditSmallGroupMat", "냉장", "소주"}});
}

TEST_F(RecipeEditor, GoodsNarrowByClassUseAndName)
{
    ask("update pi_master set use_yn = 'N' where store_idx = :store and prod_cd = '000018' returning 1");
    expectLeft(*screen, "BtnSearch", goods,
               {{"EditProdNMSh", "주", "소주 점주특선 순두부"}, {"EditProdUseYN", "N", "비빔냉면 병맥주"}},
               "prod_nm");
    test::choose(*screen, "EditProdUseYN", "Y");
    expectLeft(*screen, "BtnSearch", goods,
               {{"EditLargeGroupSh", "주류·음료", "누리막걸리 소주 사이다 매실차 공기밥"},
                {"EditMiddleGroupSh", "주류", "누리막걸리 소주"},
                {"EditSmallGroupSh", "소주", "소주"}},
               "prod_nm");
}
