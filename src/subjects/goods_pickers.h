#pragma once
#include "platform/db/rows.h"

class QWidget;

// Dialogs that tick rows of a selection list (common/lists.h) among the goods and discounts that a store or a
// brand (`owner`) has at its tills. False when they were closed otherwise than with OK; the ticks stay.

bool ShowGoodsMultiSelect(const QString& list, const QString& owner);
bool ShowDcCodeMultiSelect(const QString& list, const QString& owner);
// For selection menus: goods of the kinds 01 and 09 only.
bool ShowMenuItemMultiSelect(const QString& list, const QString& brand);

// One goods of an owner, looked for by a part of its name: `prod_cd`, `prod_nm` and `prod_l1_cd` to
// `prod_l3_cd`.
std::optional<db::Row> ShowGoodsSearch(const QString& owner, const QString& name, const QString& current);

// One of head office's materials. Code and name are replaced only when one was chosen.

bool ShowMaterialSelect(QString& code, QString& name);
// Without brands and centres; its list waits for the first search.
bool ShowGoodsMasterPicker(QWidget* owner, QString& code, QString& name);
