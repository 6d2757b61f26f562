#pragma once
#include "platform/office/workbook.h"
#include "platform/print/document.h"

namespace printing {

// Tables on A4 paper, below one another and as wide as the page. A table is what a workbook would get:
// `grid::sheetOf` makes one of a grid. Its captions stand on every page that it reaches.
struct List {
    QString title;
    QString left = {}, right = {}; // below the title; either may have several lines
    QList<office::Sheet> tables;
    bool fitsOnePage = false; // rows become as low as that takes
    // Every page ends with the sums of these columns over its own rows.
    QList<int> pageSums = {};
    QString pageSumLabel = "누  계";
};

Document documentOf(const List& list);

// Without a preview. Says why when nothing was printed; success is the caller's to tell.
bool sendToDefaultPrinter(const Document& document);

} // namespace printing
