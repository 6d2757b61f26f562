#include "app/menu.h"

#include "common/rooms.h"

#include <gtest/gtest.h>

// The rights on the real menu, as if every screen existed.
class MainMenuTest : public testing::Test {
  protected:
    void SetUp() override
    {
        std::vector<MenuItem> items = mainMenuItems();
        for (MenuItem& item : items)
            fill(item);
        menu.set(std::move(items));
    }
    void fill(MenuItem& item)
    {
        if (!item.isGroup() && !item.isRetired && !item.isSeparator()) item.open = [] {};
        for (MenuItem& child : item.items)
            fill(child);
    }
    void logIn(LoginKind kind, bool mayUseErp = true, const QStringList& blocked = {})
    {
        menu.apply({kind, mayUseErp, {}, [=](const MenuItem& item) { return blocked.contains(item.name); }});
    }
    // "+" usable, "o" greyed, "-" hidden
    QString state(const QString& name)
    {
        const MenuItem* item = menu.find(name);
        return !item ? "?" : !item->isVisible ? "-" : item->isEnabled ? "+" : "o";
    }

    MainMenu menu;
};

TEST_F(MainMenuTest, HasAnItemForEachWindowOfTheRooms)
{
    const QStringList items = room::items();
    ASSERT_FALSE(items.isEmpty());
    std::map<void (*)(), QString> opened;
    for (const QString& name : items) {
        const MenuItem* item = menu.find(name);
        EXPECT_TRUE(item && item->name == name && !item->isGroup()) << qPrintable(name);
        EXPECT_EQ(items.count(name), 1) << qPrintable(name);
        // Only an item and its copy elsewhere open the same window.
        const std::function<void()> open = room::windowOf(name);
        if (auto* const* show = open.target<void (*)()>()) {
            const QString first = opened.emplace(*show, name).first->second;
            EXPECT_EQ(QString(name).remove('1'), QString(first).remove('1'));
        }
    }
}

TEST_F(MainMenuTest, FollowsMaskAndKindOfLogin)
{
    struct Case {
        const char* name;
        QString head, store, center, consignor, storeWithoutErp;
    };
    const Case cases[] = {
        {"MENU_fmBrandManage", "+", "-", "-", "-", "-"},      // 01000
        {"MENU_fmShopInfomation", "-", "+", "-", "-", "+"},   // 00100
        {"MENU_JAJE_COST_MNG", "+", "-", "+", "-", "-"},      // 01010
        {"MENU_fmStoreBalju", "+", "+", "+", "-", "o"},       // 11110
        {"MENU_SALE_CONSIGNOR", "+", "-", "-", "+", "o"},     // 11001
        {"MENU_STORESILSA_JEGO", "-", "-", "-", "-", "o"},    // 10000
        {"MENU_FRANGROUP_LOGIN", "+", "+", "+", "+", "+"},    // no mask
        {"MENU_BOARD_POINT", "-", "-", "-", "-", "-"},        // retired
        {"N7", "-", "-", "-", "-", "-"},                      // a group of retired items
        {"N100", "-", "+", "-", "-", "+"},                    // a group follows its items
        {"N147", "+", "-", "+", "-", "+"},                    // so does a menu: greyed items count
        {"MENU_fmRollPaperRequest", "+", "+", "+", "+", "+"}, // never controlled
    };
    for (const Case& c : cases) {
        const auto as = [&](LoginKind kind, bool mayUseErp = true) {
            logIn(kind, mayUseErp);
            return state(c.name);
        };
        EXPECT_EQ(as(LoginKind::HeadOffice), c.head) << c.name;
        EXPECT_EQ(as(LoginKind::Store), c.store) << c.name;
        EXPECT_EQ(as(LoginKind::Center), c.center) << c.name;
        EXPECT_EQ(as(LoginKind::Consignor), c.consignor) << c.name;
        EXPECT_EQ(as(LoginKind::Store, false), c.storeWithoutErp) << c.name;
    }
}

TEST_F(MainMenuTest, BlockedItemsTakeTheirEmptyMenusAlong)
{
    logIn(LoginKind::HeadOffice, true, {"MENU_fmFranchise"});
    EXPECT_EQ(state("MENU_fmFranchise"), "-");
    EXPECT_EQ(state("N1"), "+");
    logIn(LoginKind::HeadOffice, true, {"MENU_fmAttendance", "N27", "MENU_FMSECOM"});
    EXPECT_EQ(state("N122"), "-");
    EXPECT_FALSE(menu.click("N27"));
}

TEST_F(MainMenuTest, WithoutALoginOnlyUncontrolledItemsAreThere)
{
    logIn(LoginKind::HeadOffice);
    menu.hideTagged();
    QStringList seen;
    const std::function<void(const std::vector<MenuItem>&)> walk = [&](const std::vector<MenuItem>& items) {
        for (const MenuItem& item : items) {
            if (!item.isVisible) continue;
            seen += item.caption;
            walk(item.items);
        }
    };
    walk(menu.items());
    EXPECT_EQ(seen.join('|'),
              "마스터관리|로그온|기타발주|롤용지 주문 신청|SMS충전 주문 신청|부가세조회 주문 신청|"
              "바로가기 생성|-|종료");
}
