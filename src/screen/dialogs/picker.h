#pragma once
#include "screen/filters/filters.h"
#include "screen/live_grid.h"

#include <QDialog>

// A dialog to choose one row, or to tick several: filters over a grid.
struct Picker {
    struct Button {
        const char* name = nullptr; // null: there is none
        QString caption = {};
    };

    const char* name; // class name of the dialog
    QString title;
    QList<MakeFilter> filters = {}; // a text filter named "search" starts with what the user typed before
    grid::Columns columns;
    // It may ask for the filters and for what the caller gives. A search goes to the row that has this text
    // alone, in any letters, in the column in which the statement looks for `:search`.
    const char* statement;
    QList<QByteArray> key = {}; // tells one row from another
    bool emptiesSearch = false; // after every search
    // The list is filled when it opens and with every change of a filter, unless it waits for the search.
    enum Filled { Always, AtFirstAndBySearch, BySearch }; // the last: at first only for a text handed in
    Filled filled = Always;

    // Several rows: they stand in this selection list (common/lists.h) under the key `:list`, and a double
    // click turns the tick of one.
    const char* ticks = nullptr;
    bool ticksAll = false;   // has the two buttons for all rows shown
    bool mayBeEmpty = false; // its list, when the user presses OK

    const char* grid = "DBAdvGrid1";
    Button search = {"BtnSearch", "조회"}, accept = {"BtnOK", "선택"}, cancel = {"BtnClose", "취소"};
    Button tickAll = {"bsSkinButton1", "전체선택"}, untickAll = {"bsSkinButton2", "전체취소"};
    std::function<QWidget*()> beside = {}; // the list
};

class PickerDialog : public QDialog {
    Q_OBJECT
  public:
    // Values given for a filter fix it.
    PickerDialog(const Picker& picker, const QString& search, const db::Params& given = {},
                 const QString& current = {}, QWidget* owner = nullptr);

    const std::optional<db::Row>& chosen() const { return chosen_; }
    const LiveGrid& list() const { return *grid_; }
    void accept() override;

  protected:
    void keyPressEvent(QKeyEvent* event) override;

  private:
    void search();
    void load();
    void refresh();
    void tick();
    void tickAll(bool on);
    bool setTicks(const QByteArray& value, const QByteArray& shown, const db::Params& params);

    const Picker& picker_;
    db::Params given_;
    FilterBar* filters_;
    TextFilter* search_;
    LiveGrid* grid_;
    db::Params sent_;               // what the rows shown were asked with
    std::optional<db::Name> order_; // the column by which the user sorted them
    std::optional<db::Row> chosen_;
};

// Shows the picker; nothing when it was cancelled.
std::optional<db::Row> pickRow(const Picker& picker, const QString& search, const db::Params& given = {},
                               const QString& current = {});
// Takes the only row that matches the text, whatever the picker's further filters say, else lets the user
// pick.
std::optional<db::Row> findOrPickRow(const Picker& picker, const QString& search,
                                     const db::Params& given = {}, const QString& current = {});
// Lets the user tick rows of a selection list. The ticks stay also when it was not closed with OK.
bool tickRows(const Picker& picker, const QString& list, const db::Params& given = {});
