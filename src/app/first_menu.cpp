#include "app/first_menu.h"

#include "common/lookups.h"
#include "common/main_menu.h"
#include "common/rights.h"

FirstMenu GetFirstMenuSetting()
{
    const db::Rows rows = readRowsToShow(R"(
        select erp_login_first_menu, erp_login_first_sub_menu, erp_login_first_use
        from directory.erp_user_info where us_idx = :user)");
    if (rows.size() != 1) return {};
    const db::Row row = rows.first();
    return {row.text("erp_login_first_menu"), row.text("erp_login_first_sub_menu"),
            row.isYes("erp_login_first_use")};
}

QString GetFirstMenuToOpen()
{
    const FirstMenu first = GetFirstMenuSetting();
    return first.use && IsMenuUsableForUser(first.item) ? first.item : QString();
}

Choices topMenuChoices()
{
    Choices menus{{"", "메뉴 선택"}};
    for (const MenuItem& menu : MainMenu::instance().items())
        if (menu.tag > 0 && menu.isVisible && menu.isEnabled) menus += Choice{menu.name, menu.caption};
    return menus;
}

static void addOpening(const std::vector<MenuItem>& items, Choices& choices)
{
    for (const MenuItem& item : items) {
        if (item.open && item.isVisible && item.isEnabled) choices += Choice{item.name, item.caption};
        addOpening(item.items, choices);
    }
}

Choices subMenuChoices(const QString& menu)
{
    Choices items{{"", "항목 선택"}};
    for (const MenuItem& top : MainMenu::instance().items())
        if (top.name.compare(menu, Qt::CaseInsensitive) == 0) addOpening(top.items, items);
    return items;
}
