#pragma once
#include "platform/db/value.h"
#include "platform/grid/grid.h"

// A column whose cells can be typed into. What was typed is written at once; then the row is read again and
// shows what the database has made of it.
struct CellEdit {
    QByteArray field;
    const char* write; // sets `:value` in the row that it finds by fields of the line, such as `:jaje_code`
    const char* follow = nullptr; // then changes other rows that depend on it, in the same transaction
    db::Params given = {};        // further values for both
    QString failure = "수정작업이 실패하였습니다.";
};

// A grid that knows the statement behind its rows.
class LiveGrid : public grid::Grid {
    Q_OBJECT
  public:
    using Grid::Grid;

    // Without an answer of the database the grid is empty, the user is told, and the result false.
    bool load(const QByteArray& statement, const db::Params& params);
    bool refresh();
    // Reads one line again; all of them when it is no longer there.
    void refreshLine(int line);
    // The statement that finds just the row of a line.
    std::pair<QByteArray, db::Params> statementOf(int line) const;

    // The columns that can be typed into; to be set before the rows.
    void setEdits(const QList<CellEdit>& edits);
    // The same without typing. False, after a message, when nothing was written.
    bool write(int line, const CellEdit& edit, const QString& value);

  private:
    QByteArray statement_;
    db::Params params_;
    bool isTyping_ = false;
};
