#include "windows.h"

namespace {

// Users of a master log in as one of each member. Here a colleague already does as MEMBER1 and MEMBER2.
class GroupLogins : public Company {
  protected:
    GroupLogins()
    {
        test::asMaker(
            R"(insert into erp_user_auto_login (master_franchise_idx, master_user_idx, franchise_idx, franchise_user_idx)
                     select 'F24010200001', 'colleague', franchise_idx, us_idx from directory.erp_user where us_code in ('MEMBER1', 'MEMBER2'))");
        tenant().exec("insert into ecm_controlcenter (franchise_idx, center_code, center_name) values "
                      "('F24010200001', '109', '다른 센터')");
        test::asMaker("insert into directory.erp_user (us_idx, us_code, franchise_idx, us_fran_or_store) "
                      "select us_code, us_code || ' 4', franchise_idx, '4' from directory.erp_user "
                      "where us_code in ('GROUP', 'MEMBER2')");
        test::asMaker(R"(
        insert into directory.erp_user (us_idx, us_code, us_name, franchise_idx, us_fran_or_store, us_store_idx, us_cls0)
        select 'another', 'MEMBER1B', us_name, franchise_idx, '3', '101', 'CNTR' from directory.erp_user where us_code = 'MEMBER1')");
        become("GROUP");
        open(ShowFranGroupLoginForm);
        test::choose(*screen, "OptionGubun", "본사");
        command(Tool::Refresh);
    }
    static QString links()
    {
        return ask("select us_code from erp_user_auto_login join directory.erp_user on us_idx = "
                   "franchise_user_idx order by 1");
    }
};

} // namespace

TEST_F(GroupLogins, UsersAreFoundByKindAndName)
{
    test::choose(*screen, "OptionGubun", "전체");
    command(Tool::Refresh);
    EXPECT_EQ(column("US_CODE"), "GROUP|CENTER101");
    test::choose(*screen, "OptionGubun", "센터");
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "구분 센터|사용자코드 CENTER101|사용자명 대전통합센터|사용자 사용여부 Y|부서 물류|센터코드 "
              "101|센터명 대전통합센터|센터 사용여부 Y");
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 1);
    test::choose(*screen, "OptionGubun", "본사");
    for (const auto& [name, found] : {std::pair("없는", ""), {"", "GROUP"}}) {
        test::type(*screen, "OptionUserNm", name);
        command(Tool::Refresh);
        EXPECT_EQ(column("US_CODE"), found);
    }
}

TEST_F(GroupLogins, AUserOfTheMasterHasOneForEachMember)
{
    EXPECT_EQ(links(), "MEMBER1|MEMBER1|MEMBER2|MEMBER2");
    command(Tool::Delete);
    EXPECT_EQ(links(), "MEMBER1|MEMBER2|MEMBER2");
    command(Tool::Delete); // without a link
    EXPECT_EQ(said(), "삭제하시겠습니까?|삭제하시겠습니까?");
    test::doubleClick(*screen, second, 1, "US_NAME"); // links nobody
    test::doubleClick(*screen, second, 0, "SETVALUE");
    EXPECT_EQ(column("US_CODE", second) + column("SETVALUE", second), "MEMBER1|MEMBER1B설정|");
    EXPECT_EQ(
        test::captioned(*screen, second, 1),
        "구분 센터|사용자코드 MEMBER1B|사용자명 장지호|센터코드 101|센터명 대전통합센터|센터 사용여부 Y");
    EXPECT_EQ(links(), "MEMBER1|MEMBER1|MEMBER2");
    EXPECT_EQ(test::captioned(*screen, second, 0),
              "구분 본사|설정 설정|사용자코드 MEMBER1|사용자명 장지호|사용자 사용여부 Y|부서 운영팀");
    test::choose(*screen, "OptionFranchise", "아름드리푸드");
    EXPECT_EQ(column("US_CODE", second) + column("SETVALUE", second), "MEMBER2");
}
