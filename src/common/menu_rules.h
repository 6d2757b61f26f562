#pragma once
#include <QStringList>

// Which items of the main menu the franchise has at all, whoever is logged in. Names are case-sensitive.
bool IsMenuHiddenForFranchise(const QString& menuItem);

// Items of head office that the franchise opens to its logistics centres as well.
QStringList MenuItemsOpenToCenters();
