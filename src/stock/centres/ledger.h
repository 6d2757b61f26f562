#pragma once
#include "stock/centres/words.h"

namespace stock::centres {

// A list of all materials with their stock at the end of a day, or with their movements in a period.
struct Ledger {
    enum Price {
        Purchase,     // of the centres, whose stock is meant; the others are those of a store, with VAT
        FirstRelease, // price 1
        OfTheStore
    };
    const char* name;
    QString title;
    Price price;
    bool brandNarrows = true; // else it only decides which large classes are named
    QList<MakeFilter> filters;
    const char* grid = "cxGrid1";
    QString group = {};
    grid::Columns columns;
    QString excel, sheet;
};
Report ledgerReport(const Ledger& ledger);

// The classes and what names a material.
grid::Columns materialColumns(bool withCode);

// "당일입고수량" and "당일입고금액" for each of these.
enum class Movement {
    Opening,
    Receipts,
    Issues,
    Produced,
    Discarded,
    Other,
    ReturnsIn,
    ReturnsOut,
    TransfersIn,
    TransfersOut,
    Disposals,
    Corrections,
    Closing
};
grid::Columns movementColumns(const QList<Movement>& movements, grid::Format quantity);

QList<MakeFilter> centreFilters(const MakeFilter& days, const filter::Classes& classes,
                                const MakeFilter& state);
QList<MakeFilter> storeFilters(const MakeFilter& days, const filter::Classes& classes);
MakeFilter ledgerDay();
MakeFilter ledgerPeriod();

} // namespace stock::centres
