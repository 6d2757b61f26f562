#pragma once
#include "platform/grid/grid.h"
#include "screen/filters.h"

#include <QDialog>

class QLineEdit;

// A dialog to choose one row, or to tick several: a search box, further filters, a grid.
struct Picker {
    const char* name; // class name of the dialog
    QString title;
    const char* searchObject = nullptr; // object name of the search box, the value `:search`; none without it
    QString searchLabel = {};
    QList<MakeFilter> filters = {};
    grid::Columns columns;
    const char* statement;
    bool emptiesSearch = false; // after every search
    QString accept = "선택";
    // Several rows: a double click turns the tick of a row. The ticks lie in a work table of the caller.
    std::function<void(const db::Row&)> toggle = {};
    // "전체선택" and "전체취소" over the rows shown.
    std::function<void(const QList<db::Row>&, bool)> toggleAll = {};
};

class PickerDialog : public QDialog {
    Q_OBJECT
  public:
    // `given` are further values of the statement; `cursor` the row to start on.
    PickerDialog(const Picker& picker, const QString& search, const db::Params& given = {},
                 const QList<std::pair<QByteArray, QString>>& cursor = {});

    void load();
    const std::optional<db::Row>& chosen() const { return chosen_; }
    void accept() override;

  private:
    void toggle();
    const Picker& picker_;
    db::Params given_;
    FilterBar* filters_;
    QLineEdit* search_;
    grid::Grid* grid_;
    std::optional<db::Row> chosen_;
};

// Shows the picker; nothing when it was cancelled.
std::optional<db::Row> pickRow(const Picker& picker, const QString& search, const db::Params& given = {},
                               const QList<std::pair<QByteArray, QString>>& cursor = {});
// Takes the only row that the look-up finds, or else lets the user pick.
std::optional<db::Row> findOrPickRow(const QByteArray& lookUp, const Picker& picker, const QString& search,
                                     const db::Params& given = {});
