#pragma once
#include "platform/grid/grid.h"
#include "screen/filters.h"
#include "screen/screen.h"

class QPushButton;
class ReportScreen;

// One grid of a screen and the statement that fills it. A `:name` of the statement is a field of the rows
// that led here, a filter's value, or one of the login (values.h).
struct List {
    // When it is filled.
    enum Filled {
        BySearch,
        ByDoubleClick, // on a row of the list before it
        ByRow          // follows the cursor in the list before it
    };
    const char* name;   // object name of the grid
    QString title = {}; // of the group around it
    Filled filled = BySearch;
    grid::Columns columns;
    const char* statement;
    QList<QByteArray> key = {};     // tells rows apart; the cursor returns to the same row
    QList<grid::Break> breaks = {}; // subtotals
    QByteArray sortedWithin = {};   // leads every order that the user chooses
    int frozen = 0;                 // columns that stay in view
    int band = 0;                   // lists of one band stand side by side
    QString excel = {};             // name of the workbook
    QString sheet = {};             // name of its sheet
    std::function<void(ReportScreen&, const db::Row&, const QByteArray& field)> onRow =
        {}; // double click or Enter
};

// A button beside the filters.
struct Action {
    const char* name;
    QString caption;
    std::function<void(ReportScreen&)> run;
};

// All that a screen of the kind "filters, statement, grid" is.
struct Report {
    const char* name; // class name of the screen
    QString title;
    QList<MakeFilter> filters;
    QList<List> lists;
    QList<Action> actions = {};
    Tools tools = Tools(Tool::Refresh) | Tool::Excel;
    // Further checks before a search; says itself what is missing.
    std::function<bool(ReportScreen&)> check = {};
};

class ReportScreen : public Screen {
    Q_OBJECT
  public:
    explicit ReportScreen(const Report& report);

    void command(Tool tool) override;
    void search();
    void exportList(int list = 0);

    FilterBar& filters() { return *filters_; }
    grid::Grid& grid(int list = 0) { return *grids_[list]; }
    const Report& report() const { return report_; }
    // The values that a statement asks for by name.
    db::Params parameters(const QByteArray& statement, int list = 0) const;

  signals:
    void searched();

  private:
    void build();
    void fill(int list);
    void clearFrom(int list);
    void sort(int list, const QByteArray& field, Qt::SortOrder order);
    void follow(int list);

    const Report& report_;
    FilterBar* filters_;
    QList<grid::Grid*> grids_;
    QList<std::optional<db::Row>> origins_; // the row that filled each list
    QList<db::Params> sent_;                // what each list was filled with, so that it can be sorted anew
};

// What the show routine of such a screen does.
void showReport(const Report& report);
