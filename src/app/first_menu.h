#pragma once
#include "common/choice.h"

// The menu item that opens by itself after a login, as the user has chosen it.
struct FirstMenu {
    QString menu, item; // names: the top-level menu and the item below it
    bool use = false;
};
FirstMenu GetFirstMenuSetting();

// Empty when there is none or the user has been barred from it.
QString GetFirstMenuToOpen();

// What this login can choose among: the top-level menus, and what opens below one of them.
Choices topMenuChoices();
Choices subMenuChoices(const QString& menu);
