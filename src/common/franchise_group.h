#pragma once
#include "common/choice.h"

#include <QStringList>

// Franchises that are run together: one is the master, the others are its members.

// "M" master, "S" member, "" neither. Read once for each login.
QString GetFranchiseGroupRole();
// The group is in the hands of this login: it chooses among the members and reads their rows.
bool IsGroupMasterLogin();

// The active members, with or without the own franchise; for everybody else the own franchise alone.
Choices groupFranchiseChoices(const QString& first = {}, bool withOwn = false);

// A login ID as it reads in the own franchise and in each member.
QStringList GetFranchiseGroupSeq(const QString& id);
