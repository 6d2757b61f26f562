#include "fixture.h"

#include <QComboBox>
#include <QTest>

TEST_F(StoreStock, ClassNamesAreSingleAmongTheirSiblings)
{
    open(ShowMaterialClassInputForm);
    const auto add = [&](const QByteArray& level, const QString& name) {
        press("Btn" + level + "GroupInsert");
        test::type(*screen, "Label" + level + "GroupName", name);
        return press("Btn" + level + "GroupSave");
    };
    EXPECT_EQ(add("Large", "Box"), "대분류 [Box] 신규 등록되었습니다");
    EXPECT_EQ(add("Large", "BOX"), "대분류 [BOX] 명칭이 중복되었습니다");
    EXPECT_EQ(add("Small", "낱개"), "상위 항목을 선택해주십시오.");
    EXPECT_EQ(add("Middle", "채소류"), "중분류 [채소류] 신규 등록되었습니다");
    EXPECT_EQ(add("Small", "채소류"), "소분류 [채소류] 신규 등록되었습니다");
    EXPECT_EQ(test::column(*screen, "GridSmallGroup", "mat_class_name"), QStringList{"채소류"});
    EXPECT_EQ(add("Middle", "과일류"), "중분류 [과일류] 신규 등록되었습니다");
    EXPECT_EQ(test::column(*screen, "GridSmallGroup", "mat_class_name"), QStringList());
    test::type(*screen, "LabelLargeGroupName", "box");
    test::type(*screen, "LabelLargeGroupSearch", "식재료\n");
    EXPECT_EQ(test::column(*screen, "GridSmallGroup", "mat_class_name"), QStringList());
    test::type(*screen, "LabelLargeGroupSearch", "Box\n");
    test::type(*screen, "LabelLargeGroupName", "box");
    EXPECT_EQ(press("BtnLargeGroupSave"), "대분류 [box] 수정 되었습니다");
    EXPECT_EQ(
        ask(R"(select string_agg(concat(mat_class_m1_cd, mat_class_s1_cd, mat_class_name), ' ' order by mat_class_m1_cd, mat_class_s1_cd)
                     from erp_material_class_input where store_idx = :store and mat_class_l1_cd = (
                         select mat_class_l1_cd from erp_material_class_input where mat_class_name = 'box'))"),
        "00000000box 00010000채소류 00010001채소류 00020000과일류");
}

TEST_F(StoreStock, AClassBeingTypedFollowsTheLargeClass)
{
    open(ShowMaterialClassInputForm);
    press("BtnMiddleGroupInsert");
    test::type(*screen, "LabelMiddleGroupName", "상자");
    press("BtnLargeGroupInsert");
    test::type(*screen, "LabelLargeGroupName", "포장재");
    press("BtnLargeGroupSave");
    for (const char* combo : {"ComboMiddleGroupLargeName", "ComboSmallGroupLargeName"})
        EXPECT_EQ(test::find<QComboBox>(*screen, combo)->currentText(), "포장재") << combo;
    press("BtnMiddleGroupSave");
    EXPECT_EQ(test::column(*screen, "GridMiddleGroup", "mat_class_name"), QStringList{"상자"});
}

TEST_F(StoreStock, AMaterialIsCheckedAndSavedWithoutLowerClasses)
{
    open(ShowMaterialInputForm);
    EXPECT_EQ(test::find<QComboBox>(*screen, "EditLargeGroupSh")->currentText(), "소모품");
    ASSERT_GT(screen->grid().lineCount(), 0);
    test::choose(*screen, "EditUseSearch", "N");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    test::choose(*screen, "EditUseSearch", "선택");
    test::inNextDialog([&](QWidget& dialog) {
        test::choose(dialog, "EditLargeGroup", "선택");
        EXPECT_EQ(press("BtnOK", &dialog), "대분류코드를 확인해주십시오.");
        test::choose(dialog, "EditLargeGroup", "소모품");
        test::type(dialog, "EditProdNM", "대파");
        EXPECT_EQ(press("BtnOK", &dialog), "자재명이 이미 존재합니다.");
        test::type(dialog, "EditProdNM", "수세미");
        test::type(dialog, "EditBCD_NO", "s10001");
        EXPECT_EQ(press("BtnOK", &dialog), "바코드가 이미 존재합니다.");
        test::type(dialog, "EditBCD_NO", "");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    screen->command(Tool::New);
    EXPECT_EQ(screen->grid().currentRow()->text("mat_in_name"), "수세미");
    EXPECT_EQ(ask("select concat(mat_in_class_l1_cd, mat_in_class_m1_cd, mat_in_class_s1_cd) from "
                  "erp_material_input where mat_in_name = '수세미'"),
              "000200000000");
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(test::find<QComboBox>(dialog, "EditLargeGroup")->currentText(), "소모품");
    });
    screen->command(Tool::New);

    become("HEAD");
    ShowMaterialInputForm();
    EXPECT_EQ(said(), "열람 권한이 없습니다.");
}

TEST_F(StoreStock, ASuppliersNumbersKeepTheirParts)
{
    open(ShowCompanyInputForm);
    EXPECT_EQ(test::column(*screen, "GridLargeGroup", "com_in_name"),
              (QStringList{"새벽시장 채소", "한강주류", "한길주방"}));
    test::inNextDialog([&](QWidget& dialog) {
        test::type(dialog, "EditProdNM", "한길주방");
        EXPECT_EQ(press("BtnOK", &dialog), "거래처명이 존재합니다.");
        test::type(dialog, "EditProdNM", "바다수산");
        test::type(dialog, "EditBNLicense2", "45");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    screen->command(Tool::New);
    test::inNextDialog([&](QWidget& dialog) {
        test::type(dialog, "EditBNLicense1", "123");
        press("BtnOK", &dialog);
    });
    screen->command(Tool::Save);
    EXPECT_EQ(ask("select concat(com_in_business_license, ' ', com_in_registration_number) from "
                  "erp_company_input where com_in_name = '바다수산'"),
              "123-45- -");
}

TEST_F(StoreStock, AnotherSupplierBeginsANewPrice)
{
    open(ShowMaterialCostInputForm);
    EXPECT_EQ(press("BtnSave"), "거래처를 선택하여 주십시오.");
    test::clickCell(*screen, "GridMatCost", 0, "mname");
    test::type(*screen, "EditMatCost", "3333");
    EXPECT_EQ(press("BtnSave"), "수정이 성공하였습니다.");
    test::clickCell(*screen, "GridMaterial", 0, "mat_in_name");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditMatCost")->text(), "3500") << "its own purchase price";
    test::clickCell(*screen, "GridMatCost", 1, "mname");
    test::gridOf(*screen, "GridCompany").goTo(1);
    test::gridOf(*screen, "GridCompany").setFocus();
    test::keys("\n");
    test::type(*screen, "EditMatCost", "3600");
    screen->refresh(2);
    EXPECT_EQ(press("BtnSave"), "등록이 성공하였습니다.");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditDate")->text(), ask("select current_date"));
    EXPECT_EQ(test::column(*screen, "GridMatCost", "mc_mat_pu_cost"),
              (QStringList{"3,333", "3,500", "3,600"}));
    test::clickCell(*screen, "GridMatCost", 1, "mname");
    EXPECT_EQ(press("BtnEdit"), "삭제 되었습니다.");
    EXPECT_EQ(ask("select store_supplier_price(:store, '0001', '0001')"), "3333");
    ask("update erp_company_input set com_in_use_yn = 'N' where com_in_name = '한길주방' returning 1");
    press("bsSkinButton1");
    EXPECT_FALSE(test::column(*screen, "GridCompany", "com_in_name").contains("한길주방"));
}

TEST_F(StoreStock, ARecipeHoldsEachMaterialOnceAndKeepsItsDecimals)
{
    open(ShowRecipeInputForm);
    screen->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(screen));
    test::type(*screen, "EditRate", "50\n");
    QTest::keyClick(screen->focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(said(), "수정이 성공하였습니다.");
    EXPECT_EQ(shown("대파", "ratecost", "QueryReMaste"), "175");

    EXPECT_EQ(test::column(*screen, "QueryReMaste", "mat_in_name"), (QStringList{"대파", "애호박", "두부"}));
    test::clickCell(*screen, "QueryProdMaste", 0, "prod_nm");
    test::type(*screen, "EditAmount", "0.25");
    EXPECT_EQ(press("BtnSave"), "자재를 선택하여 주십시오.");
    test::clickCell(*screen, "QueryMatMaste", 0, "mat_in_name");
    EXPECT_EQ(press("BtnSave"), "이미 등록된 자재입니다! 다른 자재를 선택하여 주십시오.");
    test::gridOf(*screen, "QueryMatMaste").goTo(4);
    test::gridOf(*screen, "QueryMatMaste").setFocus();
    test::keys("\n");
    EXPECT_EQ(press("BtnSave"), "등록이 성공하였습니다.");
    EXPECT_EQ(shown("행주", "re_amount", "QueryReMaste"), "0.25");
    EXPECT_EQ(shown("행주", "ratecost", "QueryReMaste"), "1,925");
    test::picture(*screen, "store-recipes");
    EXPECT_EQ(press("BtnEdit"), "삭제 되었습니다.");
    EXPECT_TRUE(test::gridOf(*screen, "QueryReMaste").hasFocus()); // Enter deletes no other row

    tenant().exec("delete from erp_recipe_input");
    screen->command(Tool::Refresh);
    test::clickCell(*screen, "QueryMatMaste", 0, "mat_in_name");
    test::type(*screen, "EditAmount", "7");
    screen->command(Tool::Refresh);
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAmount")->text(), "7") << "the first of its dish";
    test::clickCell(*screen, "QueryProdMaste", 1, "prod_nm");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditAmount")->text(), "0");

    test::type(*screen, "EditMatNMSh", "행주");
    QTest::keyClick(test::find(*screen, "EditMatNMSh"), Qt::Key_Tab);
    EXPECT_EQ(test::column(*screen, "QueryMatMaste", "mat_in_name"), QStringList{"행주"});
    ask("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '행주' returning 1");
    press("BtnSearch2");
    EXPECT_EQ(test::column(*screen, "QueryMatMaste", "mat_in_name"), QStringList());
}
