#pragma once
#include "platform/grid/grid.h"

// What stands beside a grid to read its current row in.
using MakePane = std::function<QWidget*(grid::Grid&)>;

namespace pane {

// A long text.
MakePane text(const char* name, const QString& title, const char* field);
// A small page. What it takes from the row has to be escaped (`toHtmlEscaped`); pictures go in as `data:`.
MakePane page(const char* name, const QString& title, std::function<QString(const db::Row&)> html);
// A text for such a page, as it was typed.
QString lines(const QString& text);
// Captions with their values, one below the other.
MakePane fields(const char* name, const QString& title, const grid::Columns& fields);

// One pane with another at its foot.
MakePane above(const MakePane& main, const MakePane& foot);

// For panes of one's own: calls `show` whenever the current row is another or reads differently.
void follow(grid::Grid& grid, QWidget* pane, const std::function<void(const std::optional<db::Row>&)>& show);

} // namespace pane
