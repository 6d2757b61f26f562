/*
 * Checks how a store keeps its material classes on three levels, large, middle and small, each in
 * a grid of its own. A new class goes below the classes current in the grids above it, and becomes
 * the current one itself, so the order of the add() calls decides the tree. Results are read from
 * the messages, the grids and the stored codes, where 0000 stands for a level that is not used.
 */
#include "fixture.h"

namespace {

class MaterialClasses : public StoreStock {
  protected:
    MaterialClasses() { open(ShowMaterialClassInputForm); }
    // The insert button must come first: saving without it renames the current class. Returns what
    // the screen said on saving.
    QString add(const QByteArray& level, const QString& name)
    {
        press("Btn" + level + "GroupInsert");
        test::type(*screen, "Label" + level + "GroupName", name);
        return press("Btn" + level + "GroupSave");
    }
    QStringList names(const char* grid) const { return test::column(*screen, grid, "mat_class_name"); }
};

} // namespace

TEST_F(MaterialClasses, NeedTheClassAboveAndANameSingleAmongTheirSiblings)
{
    // These rows reuse the code 0004 that Box is about to get and all three names, so a check or a
    // numbering that ignores the store would fail below.
    test::asMaker(R"(
        insert into erp_material_class_input (store_idx, mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd, mat_class_name)
        select store_idx, '0004', m, s, name from directory.ecm_store_info,
               (values ('0000', '0000', 'Box'), ('0007', '0000', '채소류'), ('0001', '0007', '과일류')) c (m, s, name)
        where store_nm = '강남역점')"); // other stores use the same names and codes
    EXPECT_EQ(add("Large", ""), "대분류 명칭을 입력해 주십시오.");
    EXPECT_EQ(add("Large", "Box"), "대분류 [Box] 신규 등록되었습니다");
    // Box is current and has no middle class yet.
    EXPECT_EQ(add("Small", "낱개"), "상위 항목을 선택해주십시오.");
    // Names are compared without regard to case.
    EXPECT_EQ(add("Large", "BOX"), "대분류 [BOX] 명칭이 중복되었습니다");
    EXPECT_EQ(add("Middle", "채소류"), "중분류 [채소류] 신규 등록되었습니다");
    EXPECT_EQ(add("Middle", "채소류"), "중분류 [채소류] 명칭이 중복되었습니다");
    EXPECT_EQ(add("Small", "과일류"), "소분류 [과일류] 신규 등록되었습니다");
    EXPECT_EQ(add("Small", "과일류"), "소분류 [과일류] 명칭이 중복되었습니다");
    EXPECT_EQ(add("Middle", "과일류"), "중분류 [과일류] 신규 등록되었습니다") << "the other is a small one";
    EXPECT_EQ(add("Small", "과일류"), "소분류 [과일류] 신규 등록되었습니다") << "of another middle class";
    // Each entry is middle code, small code and name: 00020001과일류 is small class 0001 of middle
    // class 0002. Small codes start again in each middle class.
    EXPECT_EQ(
        ask(R"(select string_agg(concat(mat_class_m1_cd, mat_class_s1_cd, mat_class_name), ' ' order by mat_class_m1_cd, mat_class_s1_cd)
              from erp_material_class_input where store_idx = :store and mat_class_l1_cd = '0004')"),
        "00000000Box 00010000채소류 00010001과일류 00020000과일류 00020001과일류");
}

TEST_F(MaterialClasses, EachListHasThoseBelowTheOneAbove)
{
    add("Large", "Box");
    add("Middle", "채소류");
    add("Small", "과일류");
    EXPECT_EQ(names("GridSmallGroup"), QStringList{"과일류"});
    add("Middle", "버섯류");
    // The new middle class became current and has nothing below it.
    EXPECT_EQ(names("GridSmallGroup"), QStringList());
    test::type(*screen, "LabelMiddleGroupSearch", "채소류\n");
    EXPECT_EQ(names("GridSmallGroup"), QStringList{"과일류"});
    test::type(*screen, "LabelLargeGroupSearch", "식재료\n");
    EXPECT_EQ(names("GridSmallGroup"), QStringList());
}

TEST_F(MaterialClasses, AreRenamedAndStopped)
{
    add("Large", "Box");
    add("Middle", "채소류");
    // No insert was pressed, so this edits Box, which keeps its code 0004.
    test::type(*screen, "LabelLargeGroupName", "box");
    EXPECT_EQ(press("BtnLargeGroupSave"), "대분류 [box] 수정 되었습니다");
    EXPECT_EQ(table(*screen, "GridMiddleGroup"), "0001|채소류|사용");
    EXPECT_EQ(table(*screen, "GridLargeGroup"),
              "0001|식재료|사용\n0002|소모품|사용\n0003|주류·음료|사용\n0004|box|사용");
    test::choose(*screen, "ComboLargeGroupUse", "선택");
    EXPECT_EQ(press("BtnLargeGroupSave"), "사용 여부를 선택하여 주십시오.");
    test::choose(*screen, "ComboLargeGroupUse", "N");
    press("BtnLargeGroupSave");
    // A class below a stopped one can still be saved.
    EXPECT_EQ(press("BtnMiddleGroupSave"), "중분류 [채소류] 수정 되었습니다");
    EXPECT_EQ(table(*screen, "GridLargeGroup").section('\n', -1), "0004|box|중지");
}

TEST_F(MaterialClasses, OneBeingTypedFollowsTheLargeClass)
{
    // The middle class is left unsaved while a large one is added. It must keep its text and move
    // below the new class.
    press("BtnMiddleGroupInsert");
    test::type(*screen, "LabelMiddleGroupName", "상자");
    press("BtnLargeGroupInsert");
    test::type(*screen, "LabelLargeGroupName", "포장재");
    press("BtnLargeGroupSave");
    for (const char* combo : {"ComboMiddleGroupLargeName", "ComboSmallGroupLargeName"}) {
        const auto* classes = test::find<QComboBox>(*screen, combo);
        EXPECT_EQ(classes->currentText(), "포장재") << combo;
        EXPECT_EQ(classes->itemText(0) + classes->itemText(1), "식재료소모품") << "by their codes";
    }
    press("BtnMiddleGroupSave");
    EXPECT_EQ(names("GridMiddleGroup"), QStringList{"상자"});
}

TEST_F(MaterialClasses, GoBelowTheClassesThatWereChosenBesideTheirName)
{
    add("Large", "Box"); // has no middle class
    press("BtnSmallGroupInsert");
    test::type(*screen, "LabelSmallGroupName", "뿌리채소");
    // The large class is chosen first, then one of its middle classes. Both override Box, which is
    // current in the grid, so the codes are 0001 and 0001 and not 0004.
    test::choose(*screen, "ComboSmallGroupLargeName", "식재료");
    test::choose(*screen, "ComboSmallGroupMiddleName", "채소류");
    press("BtnSmallGroupSave");
    EXPECT_EQ(ask("select concat(mat_class_l1_cd, mat_class_m1_cd) from erp_material_class_input "
                  "where store_idx = :store and mat_class_name = '뿌리채소'"),
              "00010001");
}
