#pragma once
#include "platform/grid/grid.h"
#include "screen/values.h"

// A column whose cells can be changed. What was typed is written at once; then the row is read again and
// shows what the database has made of it.
//
// A `:name` of its statements is `:value`, one of `given`, a field of the row, or one that the list's own
// statement could ask for.
struct CellEdit {
    QByteArray field;
    const char* write; // sets `:value` in the row that it finds by fields of the line, such as `:jaje_code`
    const char* follow = nullptr; // then changes other rows that depend on it, in the same transaction
    db::Params given = {};
    QString failure = "수정작업이 실패하였습니다.";

    std::function<bool(const db::Row&)> when = {}; // the rows in which it is open; else all
    bool isSigned = false;                         // takes numbers below 0
    bool isWhole = false;                          // and none with decimals
    bool isZeroWhenEmptied = false;                // else a number can't be taken out
    // False refuses what was typed; it says itself why.
    std::function<bool(const db::Row&, const QString& typed)> check = {};
    // Makes `:value` of what was typed, such as a code of a name; nothing when the user gave up.
    std::function<std::optional<QString>(const db::Row&, const QString& typed)> resolve = {};
    // Not typed at all: a double click or Enter asks for `:value`.
    std::function<std::optional<QString>(const db::Row&)> pick = {};
    // The first step of the transaction, such as `moveVoucher`. False: somebody else was
    // faster.
    std::function<bool(const db::Row&)> hold = {};
    // In place of `write` in the empty line that ↓ opens below the last; returns the fields of the new row's
    // key.
    const char* append = nullptr;
};

// A grid that knows the statement behind its rows.
class LiveGrid : public grid::Grid {
    Q_OBJECT
  public:
    explicit LiveGrid(QWidget* parent = nullptr);

    // Without an answer of the database the grid is empty, the user is told, and the result false.
    bool load(const QByteArray& statement, const db::Params& params);
    bool refresh(); // ticks stay
    const db::Params& params() const { return params_; }
    // For a save of work rows, which are gone if the program was away for too long: throws a Refusal unless
    // there are as many as its user sees.
    void requireShown();
    // Reads one line again; all of them when it is no longer there.
    void refreshLine(int line);
    // The statement that finds just the row of a line.
    std::pair<QByteArray, db::Params> statementOf(int line) const;

    // The columns that can be changed; to be set before the rows. `around` has further values for them.
    void setEdits(const QList<CellEdit>& edits, const ValueSource& around = {});
    // The same without typing. False, after a message, when nothing was written.
    bool write(int line, const CellEdit& edit, const QString& value);
    // Opens an empty line at the end, if an edit can `append`; it goes when the cursor leaves it. Of its
    // fields those are filled that the list's statement was given by name, such as the key of the voucher.
    bool append();

  signals:
    void written();
    void failed(); // to write a cell: somebody else may have been faster

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    using Key = QList<std::pair<QByteArray, QString>>;

    bool read();
    const CellEdit* editOf(const QByteArray& field) const;
    bool isOpen(int line, const CellEdit& edit) const;
    bool take(int line, const CellEdit& edit, const QString& typed);
    db::Rows run(const char* statement, const db::Row& row, const CellEdit& edit, const QString& value) const;
    void refreshAt(const Key& key);
    void dropEmptyLine();
    void dropEmptyLineIfLeft();
    QStringList fields() const;
    db::Rows rowsWith(const std::optional<QStringList>& last) const;

    QByteArray statement_;
    db::Params params_;
    QList<CellEdit> edits_;
    ValueSource around_;
    int emptyLine_ = -1;
    bool isTyping_ = false;
};
