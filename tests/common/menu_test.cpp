#include "app/first_menu.h"
#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/main_menu.h"
#include "common/menu_rules.h"
#include "common/rights.h"
#include "support/screen.h"

#include <gtest/gtest.h>

TEST(MenuRules, SomeItemsAreForSingleFranchises)
{
    test::Login login("HEAD");
    const struct {
        const char* item;
        const char* franchise;
        bool isHidden;
    } cases[] = {
        {"MENU_fmFranchise", "F1", false},
        {"MENU_fmFranchise", "", false},
        {"N19", "F12013000001", false},
        {"N19", "F11062000001", true},
        {"N19", "", true},
        {"Menu_Quell", "F1", true},
        {"MENU_QUELL", "F1", false},
        {"MENU_STORE_JAGO", "F14112400002", false},
        {"MENU_MIL_SILSA", "F12042300001", false},
        {"MENU_fmOrderInMaster", "F12042300001", true},
        {"MENU_fmOrderInMaster", "F1", false},
        {"MENU_fmOrderInMaster", "", false},
        {"MENU_CONSIGNOR", "F21042700001", false},
        {"MENU_STAT_WEEK_JAJE", "F11062000001", true},
        {"MENU_fmChulgoAdjustment", "F14080400001", false},
        {"MENU_fmChulgoAdjustment", "F1", true},
    };
    for (const auto& c : cases) {
        test::become(LoginKind::HeadOffice, c.franchise);
        EXPECT_EQ(IsMenuHiddenForFranchise(c.item), c.isHidden) << c.item << ' ' << c.franchise;
    }
    test::become(LoginKind::Center, "F17011300001");
    EXPECT_EQ(MenuItemsOpenToCenters(), QStringList{"MENU_fmFranchiseMaterialAdd"});
    test::become(LoginKind::Center, "F18101700001");
    EXPECT_EQ(MenuItemsOpenToCenters().size(), 7);
}

TEST(FranchiseGroup, TheMasterChoosesAmongItsMembers)
{
    const auto names = [](const Choices& choices) {
        QStringList names;
        for (const Choice& choice : choices)
            names += choice.text;
        return names.join(',');
    };
    test::Login login("GROUP");
    EXPECT_EQ(GetFranchiseGroupRole(), "M");
    EXPECT_FALSE(IsMenuHiddenForFranchise("MENU_FRANGROUP_LOGIN"));
    EXPECT_EQ(names(groupFranchiseChoices("선택")), "선택,가온들푸드,아름드리푸드");
    EXPECT_EQ(names(groupFranchiseChoices({}, true)), "가온들푸드,아름드리푸드,해든솔외식그룹");
    test::asMaker("update ecm_franchise_group set sub_no = '9'");
    EXPECT_EQ(GetFranchiseGroupSeq("ID"), QStringList({"ID", "ID9", "ID9"}));
    const QString member = groupFranchiseChoices().first().code;
    test::asMaker("update ecm_franchise_group set is_use = 'N' where franchise_idx = '" + member.toUtf8() +
                  '\'');
    EXPECT_EQ(names(groupFranchiseChoices()), "아름드리푸드");

    test::become(LoginKind::HeadOffice, member);
    EXPECT_EQ(GetFranchiseGroupRole(), "S") << "a new login reads it anew";
    EXPECT_EQ(names(groupFranchiseChoices("선택")), "가온들푸드");
    EXPECT_TRUE(IsMenuHiddenForFranchise("MENU_FRANGROUP_LOGIN"));
}

TEST(MenuRights, AWithheldGroupKeepsWhatIsAddedToIt)
{
    test::Login login("HEAD");
    const auto nothing = [] {};
    MainMenu& menu = MainMenu::instance();
    menu.set({{"Sales",
               "매출",
               1,
               {{"Today", "금일", 1, "", nothing},
                {"Analysis",
                 "분석",
                 1,
                 {{"New", "월간", 1, "", nothing},
                  {"Deeper", "비교", 1, {{"Newer", "연간", 1, "", nothing}}}}}}}});
    tenant().exec("insert into esc_admin values (:franchise, :user, 'Analysis', '1', 'M', 'N')",
                  {{"franchise", GetFranchiseIdx()}, {"user", GetLoginUserIdx()}});
    ApplyMenuPermissions(GetLoginUserIdx());
    EXPECT_FALSE(menu.find("Analysis")->isVisible);
    for (const QString item : {"Today", "New", "Newer"}) {
        EXPECT_EQ(menu.click(item), item == "Today") << qPrintable(item);
        EXPECT_EQ(IsMenuUsableForUser(item), item == "Today") << qPrintable(item);
    }
}

TEST(MenuRights, DependOnTheStoreOrCentreThatLogsIn)
{
    test::Login login("HEAD");
    const auto nothing = [] {};
    MainMenu& menu = MainMenu::instance();
    menu.set({{"Orders",
               "발주",
               1,
               {{"Today", "금일", 1, "11110", nothing},
                {"MENU_fmFranchiseMaterialAdd", "자재", 1, "11000", nothing},
                {"MENU_fmBrandManage", "브랜드", 1, "11000", nothing}}}});
    tenant().exec("insert into esc_admin values ('I24010200001', 'U', 'Today', '2', 'S', 'N')");
    const auto seen = [&](LoginKind kind, const char* store) {
        test::become(kind, "F17011300001", store, "U"); // its centres also see materials
        ApplyMenuPermissions("U");
        QStringList captions;
        for (const MenuItem& item : menu.items().front().items)
            if (item.isVisible) captions += item.caption;
        return captions.join(' ');
    };
    EXPECT_EQ(seen(LoginKind::Store, "I24010200001"), "");
    EXPECT_EQ(seen(LoginKind::Store, "I24010200002"), "금일");
    EXPECT_EQ(seen(LoginKind::Center, "001"), "금일 자재");
    EXPECT_EQ(seen(LoginKind::HeadOffice, ""), "금일 자재 브랜드");
}

TEST(FirstMenu, OpensWhatTheUserChoseAndMaySee)
{
    test::Login login("HEAD");
    const auto choose = [](const char* item, const char* use = "Y") {
        tenant().exec(R"(merge into directory.erp_user_info i using (select :user::text as us_idx) u
            on i.us_idx = u.us_idx
            when matched then update set erp_login_first_sub_menu = :item, erp_login_first_use = :use
            when not matched then insert (us_idx, erp_login_first_sub_menu, erp_login_first_use)
                values (u.us_idx, :item, :use))",
                      {{"user", GetLoginUserIdx()}, {"item", item}, {"use", use}});
    };
    test::asMaker("delete from directory.erp_user_info where us_idx = '" + GetLoginUserIdx().toUtf8() + '\'');
    EXPECT_EQ(GetFirstMenuToOpen(), "");
    choose("MENU_fmNotice", "N");
    EXPECT_EQ(GetFirstMenuToOpen(), "");
    choose("MENU_fmNotice");
    EXPECT_EQ(GetFirstMenuToOpen(), "MENU_fmNotice");
    tenant().exec("insert into esc_admin values (:franchise, :user, 'MENU_FMNOTICE', '1', 'S', 'N')",
                  {{"franchise", GetFranchiseIdx()}, {"user", GetLoginUserIdx()}});
    EXPECT_EQ(GetFirstMenuToOpen(), "");
}

TEST(FirstMenu, IsChosenAmongWhatTheUserSees)
{
    const auto nothing = [] {};
    MainMenu::instance().set(
        {{"A", "항상", 0, {{"A1", "로그온", 0, "", nothing}}},
         {"B",
          "매출",
          1,
          {{"B1", "금일", 1, "", nothing},
           {"B2", "분석", 1, {{"B3", "월간", 1, "", nothing}, {"B4", "없음", 1, ""}}}}}});
    EXPECT_EQ(topMenuChoices(), Choices({{"", "메뉴 선택"}}));
    MainMenu::instance().apply(
        {.kind = LoginKind::HeadOffice, .isBlocked = [](const MenuItem&) { return false; }});
    EXPECT_EQ(topMenuChoices(), Choices({{"", "메뉴 선택"}, {"B", "매출"}}));
    EXPECT_EQ(subMenuChoices("b"), Choices({{"", "항목 선택"}, {"B1", "금일"}, {"B3", "월간"}}));
    EXPECT_EQ(subMenuChoices(""), Choices({{"", "항목 선택"}}));
}
