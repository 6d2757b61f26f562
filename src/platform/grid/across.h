#pragma once
#include "platform/grid/column.h"

namespace grid {

// Columns that come from the data. The rows are long, one for each line and value of `by`; the grid lays
// them side by side, behind its own columns. Figures that meet in a cell are added. A row without `by` only
// brings its line.
struct Across {
    QByteArray by;
    QString caption; // over the columns of one value, from fields of its row: "%class_nm%|%jaje_name%"
    Columns values;  // these stand there for each; a caption of their own makes a further header row
    // Over last columns with the sums of each line. With or without them, a line has these sums in the fields
    // of `values`.
    QString total = {};
    QList<QByteArray> order = {}; // fields that order the columns before `by` does; numbers by their value
    bool zeroes = false;          // where there is no row; else such cells are empty
    // The look of a cell, where it depends on its own figures: `field` is the cell's.
    std::function<Style(const db::Row&, const QByteArray& field)> style = {};
};

// The field of a cell is "qty@0001": that of the value, and what `by` is in this column.
QString headOf(const QByteArray& field);

struct CrossTable {
    Columns columns;
    db::Rows rows;
};
// Lines are told apart by the fields `key` and keep the order in which they first come. `heads` are rows with
// `by` and the fields of the caption: their columns stand first, in this order, with or without figures.
CrossTable crossed(const Across& across, const db::Rows& rows, const QList<QByteArray>& key,
                   const db::Rows& heads = {});

} // namespace grid
