#pragma once
#include "screen/reports/row_editor.h"
#include "stock/stores/words.h"

// Prices and recipes: something is chosen in the lists, and entered in a panel beside its own list.
namespace stock::stores {

grid::Columns purchaseColumns(); // of the materials to choose from
// The panel's buttons and messages.
RowEditor entryPanel(const Stored& stored, const QList<Field>& fields, const QList<Check>& checks);
// Shows by its name what was chosen in a list. The statement finds all codes and names.
Field chosenField(const char* column, const char* object, const QString& label, const char* statement);
Field materialField(const char* column);
Check notZero(const char* column, const QString& message);
// By a click on its row, or by Enter.
void whenTaken(grid::Grid& list, const std::function<void(const db::Row&)>& take);
// Enter or Tab leads from each of these fields to the next, and saves in the last.
void walkByEnter(RowEditorPanel& panel, const QByteArrayList& columns);

} // namespace stock::stores
