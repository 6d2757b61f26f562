#include "common/main_menu.h"

#include "common/dm.h"
#include "common/menu_rules.h"
#include "common/rights.h"
#include "common/rooms.h"

MenuItem::MenuItem(const char* name, const char* caption, int tag, const char* mask,
                   std::function<void()> open)
    : name(name), caption(caption), tag(tag), mask(mask), open(std::move(open))
{
}

MenuItem::MenuItem(const char* name, const char* caption, int tag, std::vector<MenuItem> items)
    : name(name), caption(caption), tag(tag), items(std::move(items))
{
}

bool MenuItem::allows(LoginKind kind) const
{
    return mask.isEmpty() || mask.mid(int(kind), 1) == "1";
}

namespace {

template<class Visit>
void visit(std::vector<MenuItem>& items, const Visit& function)
{
    for (MenuItem& item : items) {
        function(item);
        visit(item.items, function);
    }
}

// Sets the states of an item and of everything below it. True when there is something to see.
bool apply(MenuItem& item, const MainMenu::Rights& rights)
{
    if (item.isRetired) {
        item.isVisible = item.isEnabled = false;
    } else if (item.tag > 0) {
        // Without the right to use the ERP its items stay in sight, greyed, whomever else they are for.
        const bool lacksErp = !rights.mayUseErp && item.mask.startsWith('1');
        item.isVisible = !rights.isBlocked(item) &&
                         (lacksErp || item.allows(rights.kind) || rights.alsoOpen.contains(item.name));
        item.isEnabled = item.isVisible && !lacksErp;
    }
    if (!item.isGroup()) return item.isVisible = item.isVisible && item.exists();
    bool any = false;
    for (MenuItem& child : item.items)
        any |= apply(child, rights) && !child.isSeparator();
    return item.isVisible = any;
}

} // namespace

MainMenu& MainMenu::instance()
{
    static MainMenu menu;
    return menu;
}

void MainMenu::set(std::vector<MenuItem> items)
{
    items_ = std::move(items);
    visit(items_, [](MenuItem& item) {
        if (!item.open) item.open = room::windowOf(item.name);
        item.isVisible = item.isGroup() || item.exists();
    });
    hideTagged();
}

MenuItem* MainMenu::find(const QString& name)
{
    MenuItem* found = nullptr;
    visit(items_, [&](MenuItem& item) {
        if (item.name.compare(name, Qt::CaseInsensitive) == 0) found = &item;
    });
    return found;
}

void MainMenu::rename(const QString& name, const QString& caption)
{
    if (MenuItem* item = find(name)) item->caption = caption;
}

bool MainMenu::click(const QString& name)
{
    const MenuItem* item = find(name);
    if (!item || !item->open || !item->isVisible || !item->isEnabled) return false;
    item->open();
    return true;
}

void MainMenu::apply(const Rights& rights)
{
    for (MenuItem& item : items_)
        ::apply(item, rights);
    emit changed();
}

void MainMenu::hideTagged()
{
    visit(items_, [](MenuItem& item) {
        if (item.tag > 0) item.isVisible = false;
    });
    emit changed();
}

void ApplyMenuPermissions(const QString& user)
{
    if (!IsServerConnected(false)) return;
    const QStringList blocked = WithheldMenuItems(user, IsStoreLogin() ? GetStoreIdx() : QString());
    MainMenu::Rights rights;
    rights.kind = TByteLogin::instance().Kind;
    rights.mayUseErp = CheckErpPermission(false);
    if (IsCenterLogin()) rights.alsoOpen = MenuItemsOpenToCenters();
    rights.isBlocked = [&](const MenuItem& item) {
        return blocked.contains(item.name.toUpper()) || IsMenuHiddenForFranchise(item.name);
    };
    MainMenu::instance().apply(rights);
}
