#pragma once
#include "finance/words.h"

namespace finance {

// One of the 37 lines of a store's monthly income statement.
struct IncomeLine {
    enum Group { Sales, Cost, Expenses, Profit };
    enum Source { Typed, Drawn, Computed }; // drawn: from what tills and head office have recorded
    enum Kind { Item, Total };              // of its group
    Group group;
    const char* column; // of ecm_incomestate
    const char* edit;   // in the register
    QString caption;
    Source source = Typed;
    Kind kind = Item;
    QString listedAs = {}; // where the inquiries spell it otherwise
};
const QList<IncomeLine>& incomeLines();
QString captionOf(IncomeLine::Group group);

// The registered statement of one store for a month, alone or `isCompared` with a second month.
Report incomeReport(const char* name, const QString& title, bool isCompared);

} // namespace finance
