#pragma once
#include "screen/report.h"

// How the states of vouchers read in a grid: each on a colour of its own, the same in every list.
QList<grid::Code> stateLabels(const Choices& states);

// A button that moves the ticked vouchers, or else the current one, from one state to the next. The rows need
// the field of the voucher's key and, where members of a franchise group are listed, `home`.
struct StateChange {
    const char* name; // of the button
    QString caption;
    const char* table;
    QString from, to;
    QString done;           // said after ticked ones, with their number for %1
    QStringList dated = {}; // columns that take the time of the change
    const char* key = "jeonpyo_code";
};
Action changeState(const StateChange& change);
