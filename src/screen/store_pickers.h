#pragma once
#include <QString>

// Dialogs to choose stores. A store stands for itself, its brand and its name; all three are replaced only
// when one was chosen.

// The store list, opened with `name` in its search box.
bool ShowStoreInfoList(QString& brand, QString& store, QString& name);
// Takes the only store that matches the name, else lets the user choose.
bool FindOrPickStore(QString& brand, QString& store, QString& name);
