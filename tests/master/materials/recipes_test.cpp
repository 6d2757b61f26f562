#include "fixture.h"
#include "support/chain.h"

#include <QComboBox>

namespace {

// 제육쌈밥정식 takes 돼지 앞다리살 and another material. Beside it there are namesakes that are out of use or
// no dish, another brand's recipe, and classes out of use.
class Recipes : public Materials {
  protected:
    Recipes()
    {
        tenant().script(R"(
        update ecm_jaje_pi_1 set use_yn = 'N' where franchise_idx = 'F11062000001' and jaje_l1_nm = '수산물';
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_l1_cd, use_yn, virtual)
        select store_idx, code, prod_nm, prod_l1_cd, used, blank
        from pi_master, (values ('990001', 'N', 'N'), ('990002', 'Y', 'Y')) other (code, used, blank)
        where store_idx = 'B24010200001' and prod_nm = '제육쌈밥정식';
        insert into erp_jaje_recipe (recipe_idx, store_idx, prod_cd, jaje_code, used_qty, yield_rate, use_yn)
        select prod_cd, 'B24010200002', prod_cd, '10003', 1, 100, 'Y' from pi_master where store_idx = 'B24010200001' and prod_nm = '제육쌈밥정식';
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, use_yn, virtual)
        values ('B24010200001', '0777', '옛 분류', 'N', 'N'), ('B24010200001', '0778', '옛 분류', 'Y', 'Y');
        update pi_master set prod_l2_cd = null, prod_l3_cd = null where store_idx = 'B24010200001' and prod_nm = '떡갈비')");
        neighbour_.emplace();
        open(ShowRecipeForFranchiseForm);
    }
    void find(const QString& dish) { test::type(*screen, "EditProdNMSh", dish + '\n'); }

    static constexpr auto goods = "DBGridPIMaster", lines = "DBAdvGrid3", materials = "DBGridJaje";
    const QString rice = "제육쌈밥정식";

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(Recipes, AreForDishesAndMaterialsInUse)
{
    const auto* classes = test::find<QComboBox>(*screen, "EditLargeJajeGroup");
    EXPECT_TRUE(classes->findText("육류") > 0 && classes->findText("수산물") < 0);
    EXPECT_LT(test::find<QComboBox>(*screen, "EditLargeGroupSh")->findText("옛 분류"), 0);
    find("떡갈비");
    EXPECT_EQ(test::column(*screen, goods, "PROD_NM"), QStringList("떡갈비")) << "without a small class";
    for (const char* use : {"미사용", "사용"}) {
        test::choose(*screen, "EditProdUseYN", use);
        test::type(*screen, "EditProdNMSh", "제육쌈밥정식\n");
        ASSERT_EQ(test::gridOf(*screen, goods).lineCount(), 1) << use;
    }
    EXPECT_EQ(test::captioned(*screen, goods, 0),
              "대분류 식사|중분류 정식|소분류 한상|상품명 제육쌈밥정식|판매단가 13,000");
    test::type(*screen, "EditJajeNMSh", "고등어\n");
    EXPECT_EQ(test::gridOf(*screen, materials).lineCount(), 0) << "of a stopped class";
}

TEST_F(Recipes, CostTheirShareOfABox)
{
    find(rice);
    EXPECT_EQ(
        test::captioned(*screen, lines, 0),
        "상품명 제육쌈밥정식|자재명 돼지 앞다리살|사용량 0.2|단위 kg|수율(%) 100|원가 1,480|수율 원가 1,480");
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(test::captioned(dialog),
                  "상품명 제육쌈밥정식|자재명 돼지 앞다리살|*수율 100|*사용량 0.2|사용여부 사용/2");
        test::type(dialog, "yield_rate", "50");
        test::type(dialog, "used_qty", "0.125");
        test::picture(dialog, "material-recipe");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(press("BtnUpdate"), "");
    EXPECT_EQ(test::cell(*screen, lines, 0, "USED_QTY") + ' ' + test::cell(*screen, lines, 0, "YIELD_PRICE"),
              "0.125 463");

    open(ShowMaterialInfoForProdForm);
    test::type(*screen, "EditProdNMSh", "제육쌈밥정식\n");
    EXPECT_EQ(test::captioned(*screen, "DBGridRecipe", 0),
              "대분류 식사|상품명 제육쌈밥정식|단가 13,000|식재료 돼지 앞다리살|규격 10|규격단위 kg|단가 "
              "74,000|사용량 0.125|사용량단위 kg|단위단가 925|생산수량 80.0");
    EXPECT_EQ(test::gridOf(*screen, "DBGridRecipe").lineCount(), 2);
}

TEST_F(Recipes, AMaterialIsInADishOnce)
{
    EXPECT_EQ(press("BtnInsert"), "상품을 먼저 선택하십시오.");
    find(rice);
    test::type(*screen, "EditJajeNMSh", "깐마늘\n");
    for (const char* answer : {"", "중복된 자료가 존재합니다."}) {
        test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnOK"); });
        EXPECT_EQ(press("BtnInsert"), answer);
    }
    test::picture(*screen, "material-recipes");
    EXPECT_EQ(press("BtnDelete"), "삭제하시겠습니까?|삭제 작업이 성공하였습니다.");
    EXPECT_EQ(test::gridOf(*screen, lines).lineCount(), 2);
}

TEST_F(Recipes, AreNotMadeForADishThatHasLeftTheList)
{
    find("");
    goTo(rice, goods);
    tenant().exec("update pi_master set use_yn = 'N' where prod_nm = :dish", {{"dish", rice}});
    screen->refresh();
    EXPECT_EQ(press("BtnInsert"), "목록에서 먼저 선택해주십시오.");
}

TEST_F(Recipes, AMaterialWithoutAWeightCostsNothing)
{
    tenant().exec("update ecm_jaje_master set release_weight = 0 where franchise_idx = 'F11062000001' "
                  "and jaje_name = '깐마늘'");
    find(rice);
    test::type(*screen, "EditJajeNMSh", "깐마늘\n");
    test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnOK"); });
    press("BtnInsert");
    EXPECT_EQ(test::cell(*screen, lines, lineOf("깐마늘", lines), "CAL_RELEASE_PRICE"), "0");
}

TEST_F(Recipes, OfTheWholeBrandAreExported)
{
    const auto all = ask("select count(*) from erp_jaje_recipe where store_idx = 'B24010200001'");
    test::inNextDialog([&](QWidget& dialog) {
        const QStringList repeated = test::column(dialog, first, "REPEATED");
        EXPECT_EQ(repeated, QStringList(all.toInt(), ""));
        EXPECT_EQ(test::captioned(
                      dialog, first,
                      test::gridOf(dialog).model().find({{"prod_nm", "제육쌈밥정식"}, {"jaje_name", pork}})),
                  "상품코드 000006|상품연동코드 M000006|상품명 제육쌈밥정식|자재코드 10001|자재연동코드 "
                  "M10001|자재명 돼지 앞다리살|적용율 100|사용량 0.20");
    });
    command(Tool::Excel);
}
