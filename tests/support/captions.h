#pragma once
#include <QWidget>

// What a user reads: each caption with what stands there.
namespace test {

// In a form; a box to choose from also tells how many entries it has.
QString captioned(const QWidget& form);
// In a line of a list; -1 is that of the sums.
QString captioned(const QWidget& window, const char* grid, int line);

// Each of these columns then holds its own name.
void nameColumns(const QByteArray& table, const QByteArray& columns, const QByteArray& condition);

} // namespace test
