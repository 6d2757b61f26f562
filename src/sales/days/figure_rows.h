#pragma once
#include "sales/days/words.h"

namespace sales::days {

// The figures as rows; tills, staff or order types side by side, and their total.

// `members` has a row for each column: store_idx, key, head, rank, the columns of sales_figures() and of
// side_figure, and salclr. Keep the result in a static.
QByteArray figureRowsOf(const QByteArray& members);

struct FigureRows {
    const char* name;
    QString title;
    QString corner; // over the names of the figures
    QString excel;
    const char* statement;
    const char* per = "";
    bool hasDepositsAndPromotions = true; // else they are neither shown nor taken off
};
void showFigureRows(const FigureRows& rows);

} // namespace sales::days
