#pragma once
#include "common/lists.h"

namespace company {

// The stores or the items of a schedule: where they are stored, and how the user chooses them.
struct ScheduleMembers {
    QString label, missing;
    const char* button;
    const char *table, *key, *sequence;
    QByteArray columns;    // which name a member, in the table and in the selection list
    QByteArray candidates; // selects these columns for a `:brand`
    const char* list;      // the table of the selection list
    QString (*drawKey)();
    WorkList::Clear clear;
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

} // namespace company
