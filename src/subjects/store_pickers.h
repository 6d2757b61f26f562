#pragma once
#include <QString>

class QComboBox;

// Dialogs to choose stores. A store stands for itself, its brand and its name; all are replaced only when one
// was chosen. The lists open on `store`.

// The store list, opened with `name` in its search box.
bool ShowStoreInfoList(QString& brand, QString& store, QString& name);
// The same within the brand chosen in a combo; without one the user is told.
bool PickStoreOfSelectedBrand(const QComboBox* brands, QString& store, QString& name);
// Takes the only store that matches the name, else lets the user choose.
bool FindOrPickStore(QString& brand, QString& store, QString& name);
// The same among all stores of a brand, for a store that deals with them: it sees their codes and names only.
bool FindOrPickPartnerStore(QString& brand, QString& store, QString& name);
bool FindStoreByName(QString brand, QString& store, QString& name);
// The same for the master of a franchise group, among the stores of one member, or of all when `member` is
// empty. A `store` given is at first the only one shown.
bool ShowStoreListGroup(const QString& member, QString& brand, QString& store, QString& name,
                        bool withOwn = false);

// Ticks stores in a selection list (common/lists.h), of one brand only when it is given. False when the
// dialog was closed otherwise than by its button; the ticks stay.
bool ShowStoreMultiSelect(const QString& list, const QString& brand = {});
// The same for brands.
bool ShowBrandMultiSelect(const QString& list);
