#include "windows.h"

namespace {

// 강남점 is also in a group of another franchise.
class StoreGroups : public Company {
  protected:
    StoreGroups()
    {
        tenant().exec(
            "insert into erp_store_group (esg_idx, franchise_idx, group_name, group_type, create_user) "
            "select 'X', 'F24010200002', '남의 것', 'S', create_user from erp_store_group limit 1");
        tenant().exec("insert into erp_store_group_list values ('X', 'I24010200001')");
        open(ShowStoreGroupManagerForm);
    }
    ~StoreGroups() override
    {
        EXPECT_EQ(ask("select count(*) from erp_store_group_list where esg_idx = 'X'"), "1")
            << "of another group";
        EXPECT_EQ(workRows(), "0");
    }
    QString members() const { return column("MEMBER_NM", second); }
};

} // namespace

TEST_F(StoreGroups, AreFoundByTheirKindAndName)
{
    test::choose(*screen, "OptionGroupType", "매장별");
    EXPECT_EQ(column("GROUP_NAME"), "서울 매장");
    EXPECT_EQ(test::captioned(*screen, first, 0).section('|', 0, 2),
              "구분형태 매장별|그룹명칭 서울 매장|등록자 김하늘");
    test::choose(*screen, "OptionGroupType", "선택하세요");
    test::type(*screen, "OptionGroupName", "전체\n");
    EXPECT_EQ(column("GROUP_NAME"), "전체 매장");
}

TEST_F(StoreGroups, NeedANameAndMembersOfTheirKind)
{
    inEditor(Tool::New, [&](QWidget& editor) {
        test::type(editor, "EditGroupName", "분식");
        expectRequired(editor, "BtnOK", {{"EditGroupName", "그룹 명칭을 확인해주십시오."}});
        test::choose(editor, "EditGroupType", "매장별");
        EXPECT_EQ(press("BtnOK", &editor), "매장이 선택되지 않았습니다.");
        test::choose(editor, "EditGroupType", "브랜드별");
        EXPECT_EQ(press("BtnOK", &editor), "브랜드가 선택되지 않았습니다.");
        tick(editor, "BtnSelect", {"달보드레분식"});
        test::picture(editor, "store-group");
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(test::captioned(*screen, second, 0), "형태 브랜드|명칭 달보드레분식");
    inEditor(Tool::Save, [](QWidget& editor) { EXPECT_EQ(formOf(editor).value("ticked"), "1개"); });
}

TEST_F(StoreGroups, AreDeletedOnlyWhileTheirOwnListHasTheFocus)
{
    goTo("서울 매장");
    const QString before = members();
    test::gridOf(*screen, second).setFocus();
    said();
    command(Tool::Delete); // the keyboard is with a member, not with the group
    EXPECT_EQ(said(), "이 목록은 수정 화면에서 변경해주십시오.");
    EXPECT_EQ(members(), before);
    test::gridOf(*screen).setFocus();
    command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from erp_store_group_list where brand_or_store_idx = 'I24010200002'"),
              "0");
}

TEST_F(StoreGroups, AChangeKeepsTheirKindAndWhoEnteredThem)
{
    tenant().exec("update erp_store_group set create_user = (select us_idx from directory.erp_user where "
                  "us_code = 'SUPER1') where group_name = '서울 매장'");
    goTo("서울 매장");
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "EditGroupType")->isEnabled());
        tick(editor, "BtnSelect", {"강남점", "분당점"});
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(members(), "강남역점|분당점|신촌점|홍대점");
    command(Tool::Refresh);
    goTo("서울 매장");
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("us_name"), "정유진");
}

TEST_F(StoreGroups, TicksAreAskedForBeforeTheEditorCloses)
{
    goTo("서울 매장");
    inEditor(Tool::Save, [&](QWidget& editor) {
        tick(editor, "BtnSelect", {"분당점"});
        said();
        messages.answers = {2};
        EXPECT_FALSE(editor.close()) << said().toStdString();
    });
}

TEST_F(StoreGroups, KeepTheMembersThatOnlyAColleagueTouched)
{
    tenant().exec(
        "delete from erp_store_group_list where esg_idx <> 'X' and brand_or_store_idx = 'I24010200001'");
    goTo("서울 매장");
    inEditor(Tool::Save, [&](QWidget& editor) {
        tenant().script(R"( -- a colleague
            insert into erp_store_group_list (esg_idx, brand_or_store_idx)
            select esg_idx, store from erp_store_group, unnest(array['I24010200001', 'I24010200004']) store
            where group_name = '서울 매장';
            delete from erp_store_group_list where brand_or_store_idx = 'I24010200007')");
        test::type(editor, "EditGroupName", "서울");
        tick(editor, "BtnSelect", {"강남점"});
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(members(), "강남역점|강남점|수원시청점|홍대점");
}

TEST_F(StoreGroups, OfAllStoresTakeNoMembers)
{
    tenant().exec("update erp_store_group_list set esg_idx = (select esg_idx from erp_store_group where "
                  "group_type = 'A') "
                  "where esg_idx <> 'X' and brand_or_store_idx = 'I24010200001'");
    goTo("전체 매장");
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "BtnSelect")->isEnabled());
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(members(), "전체매장");
    goTo("서울 매장");
    EXPECT_EQ(members(), "강남역점|신촌점|홍대점");
}
