#pragma once
#include "platform/db/session.h"
#include "screen/chart.h"
#include "screen/filters.h"
#include "screen/live_grid.h"
#include "screen/screen.h"

class QLabel;
class ReportScreen;
struct RowEditor;

// For a column whose codes are those of a filter.
QList<grid::Code> codesOf(const Choices& choices);

// A button.
struct Action {
    const char* name;
    QString caption;
    std::function<void(ReportScreen&)> run;
};
Action resetFilters();

// One grid of a screen and the statement that fills it. A `:name` of the statement is a field of the rows
// that led here, a filter's value, or one of the login (values.h).
struct List {
    // When it is filled.
    enum Filled {
        BySearch,
        ByDoubleClick, // on a row of the list before it
        ByClick,       // the same; another row empties it
        ByRow          // follows the cursor in the list before it
    };
    struct Order {
        QByteArray field;
        Qt::SortOrder direction = Qt::AscendingOrder;
    };
    const char* name;   // object name of the grid
    QString title = {}; // of the group around it
    Filled filled = BySearch;
    grid::Columns columns;
    const char* statement;
    QList<QByteArray> key = {};      // tells rows apart; the cursor returns to the same row
    QList<CellEdit> edits = {};      // cells that can be typed into
    std::optional<Order> order = {}; // at first, without one in the statement
    QList<grid::Break> breaks = {};  // subtotals
    QByteArray sortedWithin = {};    // leads every order that the user chooses
    int frozen = 0;                  // columns that stay in view
    bool fixedOrder = false;         // can't be sorted
    std::function<grid::Style(const db::Row&)> rowStyle = {};
    int band = 0;                    // lists of one band stand side by side
    QString excel = {};              // name of the workbook
    QString sheet = {};              // name of its sheet
    QString heading = {};            // first row of that sheet
    bool excelToReport = false;      // to the folder Report, where no workbook is replaced unasked
    bool excelWhenEmpty = false;     // writes the captions alone
    std::optional<Chart> chart = {}; // of the same rows, beside the grid
    std::function<void(ReportScreen&, const db::Row&, const QByteArray& field)> onRow =
        {}; // double click or Enter
    // Opens the editor for a row, or for a new one, and returns the key of what was saved, or "".
    std::function<QString(ReportScreen&, const std::optional<db::Row>&)> edit = {};
    // Conditions and buttons of this list alone; they stand above it.
    QList<MakeFilter> filters = {};
    QList<Action> actions = {};
    const RowEditor* editor = nullptr; // beside it
};

// All that a screen of the kind "filters, statement, grid" is.
struct Report {
    const char* name; // class name of the screen
    QString title;
    QList<MakeFilter> filters;
    QList<List> lists;
    QList<Action> actions = {};
    Tools tools = Tools(Tool::Refresh) | Tool::Excel;
    // What a button of the main toolbar does in place of the usual.
    QHash<Tool, std::function<void(ReportScreen&)>> commands = {};
    // Further checks before a search; says itself what is missing.
    std::function<bool(ReportScreen&)> check = {};
    db::Params given = {};   // values in which twins of a screen differ, where no filter has them
    QString search = "조회"; // caption of the button
    const char* searchButton = "BtnOpen"; // null: there is none
    bool fillsAtOnce = false;             // when the screen opens
    bool refusesStores = false;
    // The filters whose change searches at once ("*": all of them), while a change of the others waits for
    // the next search. Without any of them a change of whose rows are meant empties the list.
    QList<QByteArray> searchedBy = {};
};

class ReportScreen : public Screen {
    Q_OBJECT
  public:
    // `origin` is the row that the screen is about, for one that was opened from another.
    explicit ReportScreen(const Report& report, const std::optional<db::Row>& origin = {});

    void become(const Report& report); // in the same window
    void command(Tool tool) override;
    void search();
    // Fills a list with what belongs to the current row of the list before it.
    void follow(int list);
    // Reads the same rows again.
    void refresh(int list = 0);
    void exportList(int list = 0);

    // Carries out a statement in a transaction of its own and reads the list again; false when it failed.
    // `:keys` are the keys of the rows meant: the current one, the ticked ones (without any the current one),
    // or all.
    enum Rows { Current, Ticked, All };
    bool write(const char* statement, Rows rows = Current, int list = 0);
    QList<db::Row> rowsMeant(Rows rows, int list = 0) const;

    FilterBar& filters(int list = 0) { return *bars_[list]; }
    grid::Grid& grid(int list = 0) { return *grids_[list]; }
    const Report& report() const { return *report_; }
    QString valueOf(const QByteArray& name) const; // of a filter or a given value
    // The values that a statement asks for by name.
    db::Params parameters(const QByteArray& statement, int list = 0) const;

    // A window of its own about one row of this screen, closed with it. There is one for each `key`; null,
    // with a message, when it is open already.
    ReportScreen* openDetail(const Report& report, const db::Row& row, const QByteArray& key);
    void setHeadline(const QString& text);

  signals:
    void searched();

  private:
    void build();
    void fill(int list);
    void clearFrom(int list);
    void fail(int list, const db::Error& error);
    bool hasOwnBar(int list) const { return list == 0 || bars_[list] != bars_[0]; }
    void edit(int list, const std::optional<db::Row>& row);
    std::optional<db::Value> value(const QByteArray& name, int list) const;

    const Report* report_ = nullptr;
    std::optional<db::Row> origin_;
    QLabel* headline_;
    QList<FilterBar*> bars_; // of each list; the first stands above all
    QList<LiveGrid*> grids_;
    QList<std::optional<db::Row>> origins_; // the row that filled each list
    QList<std::optional<db::Params>> sent_; // what each list was filled with; nothing while it is closed
    QList<std::optional<db::Name>> orders_; // the column by which the user sorted each list
};

// What the show routine of such a screen does. Reports of one name share a window. Null when refused.
ReportScreen* showReport(const Report& report);
// The same for a description that depends on the login: the screen keeps it.
ReportScreen* showReport(Report&& report);
