#pragma once
#include "master/company/selection.h"

namespace master::company {

// The stores or the items of a schedule: where they are stored, and how the user chooses them.
struct ScheduleMembers {
    QString label, missing;
    const char* button;
    Members stored;
    const char* fill; // enters the candidates of a `:brand` into the list `:temp_idx`
    bool (*tick)(const QString& list, const QString& brand);
};
extern const ScheduleMembers scheduledGoods, scheduledDiscounts, scheduledMenuItems;

struct ScheduleEditor {
    int type;
    const char* name;
    QString title;
    const ScheduleMembers* items;
};

// Changes a waiting schedule, or without a key enters one. Returns the key of what was saved, or "".
QString OpenScheduleEditor(const ScheduleEditor& editor, const QString& schedule);

} // namespace master::company
