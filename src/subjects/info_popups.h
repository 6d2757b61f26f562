#pragma once
#include <QString>

class QWidget;

// Dialogs to look something up in. None of them writes to the database.

// A picture from a web address; nothing opens without one.
void ShowImageView(const QString& address);
// The codes of stores, centres and bank accounts, which workbooks to import must use.
void ShowInfoPopup(QWidget* owner);
// The columns of a table of the tenant.
void ShowTableInfoView(QWidget* owner, const QString& table);
// How the day sums of a store's own material were changed.
void ShowMaterialDaySumHistory(const QString& store, const QString& material, const QString& name);
