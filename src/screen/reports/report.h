#pragma once
#include "platform/db/session.h"
#include "screen/excel.h"
#include "screen/filters/filters.h"
#include "screen/live_grid.h"
#include "screen/reports/chart.h"
#include "screen/reports/pane.h"
#include "screen/screen.h"
#include "screen/work.h"

class QLabel;
class QPushButton;
class QTabWidget;
class ReportScreen;
struct RowEditor;

// For a column whose codes are those of a filter.
QList<grid::Code> codesOf(const Choices& choices);

// A button.
struct Action {
    using Condition = std::function<bool(ReportScreen&)>;
    const char* name;
    QString caption;
    std::function<void(ReportScreen&)> run;
    QKeySequence key = {}; // presses it; the main toolbar's use of that key gives way
    // Asked again whenever a list, its cursor, its ticks or a filter have changed.
    Condition shown = {}, enabled = {};
};
Action resetFilters(const char* name = "btnReset");
Action searchList(const char* name, int list, const QString& caption = "조회");
Action removeRows(const char* name, int list = 0, const QString& caption = "삭제");
Action::Condition hasRow(int list = 0);

// How the ticked rows of a list, or the current one, are deleted. Texts may name fields of a single row, and
// `%count%`; an empty one isn't said. The next row is current then: without a question `check` has to ask.
struct Removal {
    const char* statement; // as for ReportScreen::write
    QString question = "삭제하시겠습니까?";
    QString done = {};
    QString failed = "삭제에 실패하였습니다.";
    QString nothing = {}; // said when there is no row
    // For each row before the question; says itself why not.
    std::function<bool(ReportScreen&, const db::Row&)> check = {};
};

// One grid of a screen and the statement that fills it. A `:name` of the statement is a field of the rows
// that led here, a filter's value, or one of the login (common/dm.h).
struct List {
    // When it is filled.
    enum Filled {
        BySearch,
        ByDoubleClick, // on a row of the list that leads it
        ByClick,       // the same; another row empties it
        ByRow,         // follows the cursor in that list
        ByButton       // `searchList`, or Enter in its own filters; only with `of` does a list lead it
    };
    struct Order {
        QByteArray field;
        Qt::SortOrder direction = Qt::AscendingOrder;
    };
    const char* name;   // object name of the grid
    QString title = {}; // of the group around it
    // Takes the place of the title while it is filled. Here, in the captions of columns and in the names of
    // the workbook, %name% is what was searched: a field of a leading row, the text of a filter, a given
    // value.
    QString caption = {};
    Filled filled = BySearch;
    const char* of = nullptr;       // name of the earlier list that leads it; else the one just before it
    bool emptiedBySubtotal = false; // by a double click on one in that list
    grid::Columns columns = {};
    // In their place, where they follow the filters: asked whenever the list is filled, and by `showColumns`.
    std::function<grid::Columns(ReportScreen&)> columnsFor = {};
    std::optional<grid::Across> across = {}; // further columns, from the data
    const char* heads = nullptr;             // statement for those of them that stand even without figures
    const char* statement;
    const char* remark = nullptr;          // its field whose text stands above the lists: what they leave out
    QList<QByteArray> key = {};            // tells rows apart; the cursor returns to the same row
    QList<CellEdit> edits = {};            // cells that can be typed into
    std::optional<Order> order = {};       // at first, without one in the statement
    QList<grid::Break> breaks = {};        // subtotals
    grid::Totals totals = {};              // those that the statement brings along
    QString totalLabel = {};               // of the row of sums, in place of "합계"
    std::optional<grid::Pages> pages = {}; // tabs and sheets from the data
    QByteArray sortedWithin = {};          // leads every order that the user chooses
    int frozen = 0;                        // columns that stay in view
    bool fixedOrder = false;               // can't be sorted
    std::function<grid::Style(const db::Row&)> rowStyle = {};
    QString tab = {};            // lists with the same caption here share a tab
    int band = 0;                // lists of one band stand side by side
    int share = 0;               // of the width of its band, where all of them have one
    QString excel = {};          // name of the workbook
    QString sheet = {};          // name of its sheet
    QString heading = {};        // first row of that sheet
    bool excelToReport = false;  // to the folder Report
    bool excelWhenEmpty = false; // of a search that found nothing: the captions
    QList<Chart> charts = {};    // of the same rows
    MakePane pane = {};          // to read the current row in
    int paneShare = 50;          // percent of the list's room; 100: all that the columns leave
    bool stacked = false;        // charts and pane stand below the grid, not beside it
    // What a row leads to, by double click or Enter; and what only a double click does: turning a mark.
    using OnRow = std::function<void(ReportScreen&, const db::Row&, const QByteArray& field)>;
    OnRow onRow = {}, onDoubleClick = {};
    // Opens the editor for a row, or for a new one, and returns the key of what was saved, or "".
    std::function<QString(ReportScreen&, const std::optional<db::Row>&)> edit = {};
    std::optional<Removal> remove = {};
    // Conditions and buttons of this list alone; they stand above it.
    QList<MakeFilter> filters = {};
    QList<Action> actions = {};
    std::function<void(ReportScreen&)> onEnter = {}; // in these filters, in place of filling the list
    const RowEditor* editor = nullptr;               // beside it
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
    // A step of its own between the checks and the search; false, after its message, when it failed.
    std::function<bool(ReportScreen&)> beforeSearch = {};
    db::Params given = {};   // values in which twins of a screen differ, where no filter has them
    QString search = "조회"; // caption of the button
    const char* searchButton = "BtnOpen"; // null: there is none
    bool fillsAtOnce = false;             // when the screen opens
    bool refusesStores = false;
    // The filters whose change searches at once ("*": all of them), while a change of the others waits for
    // the next search. Without any of them a change of whose rows are meant empties the list.
    QList<QByteArray> searchedBy = {};
    QString excel = {}; // one workbook of every list that names a `sheet`
    const char* tabsName = "PageControl1";
    std::optional<Work> work = {}; // rows of its own, under the key `:work`
    QList<int> heights = {};       // the shares of its bands; all tabs together are one band
    bool buttonsTakeFocus = true;  // not where they act on the list that has it
    // Adds what no description says: once, when the window is put together and before it is filled.
    std::function<void(ReportScreen&)> onOpen = {};
};

class ReportScreen : public Screen, public ui::HoldsWork {
    Q_OBJECT
  public:
    // `origin` is the row that the screen is about, for one that was opened from another.
    explicit ReportScreen(const Report& report, const std::optional<db::Row>& origin = {});

    // The one that a filter, a bar or another part stands in, once the window is put together.
    static ReportScreen& of(const QWidget& part);

    void become(const Report& report); // in the same window
    void command(Tool tool) override;
    // What comes before each search: checks, the step of one's own and the work rows. False, after a message,
    // when it failed.
    bool maySearch();
    void search();
    // Fills one list: with what belongs to the current row of the list that leads it, if one does.
    void follow(int list);
    // Reads the same rows again; behind another tab, when its own comes to the front. Cursor and ticks stay.
    void refresh(int list = 0);
    // The same with the filters as they stand now: after a save, which may have gone by them.
    void searchAgain(int list = 0);
    // Puts the cursor on the row that was just saved, once the list has been read. Where the filters hide it,
    // the user is told, and no other row is current. False then.
    bool showSaved(const QList<std::pair<QByteArray, QString>>& key, int list = 0);
    void showColumns(int list = 0); // those of `columnsFor`, without waiting for a search
    void forgetOrder(int list);     // the user's: its next rows come as the statement orders them
    void showTabOf(int list);
    void exportList(int list = 0);
    // What the lists that name a `sheet` give to a workbook, also those behind other tabs.
    QList<office::Sheet> sheets();

    // Carries out a statement in a transaction of its own and reads the list again. It runs once with the
    // `:keys` of the rows meant, or else for each of them with its fields: the current row, the ticked ones
    // (without any the current one), or all. False when nothing changed; the user is told of an error, and of
    // a chosen row that the statement didn't hit. Ticks that served are taken off.
    enum Rows { Current, Ticked, All };
    bool write(const char* statement, Rows rows = Current, int list = 0,
               const QString& failed = "저장에 실패하였습니다.");
    QList<db::Row> rowsMeant(Rows rows, int list = 0) const;
    // The same for a command that can't do without. Where rows are listed and none is chosen, the user is
    // told to choose; where there are none, `nothing` is said.
    QList<db::Row> rowsWanted(Rows rows, int list = 0, const QString& nothing = {}) const;
    std::optional<db::Row> rowWanted(int list = 0, const QString& nothing = {}) const; // the current one
    bool remove(int list = 0);
    void edit(int list, const std::optional<db::Row>& row);

    FilterBar& filters() { return *top_; }
    FilterBar& filters(int list) { return *lists_[list].bar; } // its own, else those of the screen
    LiveGrid& grid(int list = 0) { return *lists_[list].grid; }
    WorkArea& work() { return *work_; }
    const Report& report() const { return *report_; }
    int leaderOf(int list) const; // -1: none
    // The list with the focus if it is of that kind, else the first such list in view; -1 without one.
    int activeList(const std::function<bool(const List&)>& isOfKind = {}) const;
    QString valueOf(const QByteArray& name) const; // of a filter or a given value
    // The values that a statement asks for by name.
    db::Params parameters(const QByteArray& statement, int list = 0) const;
    // Each %name% replaced by what it was when the list was filled.
    QString expand(const QString& pattern, int list = 0) const;
    // Asks the buttons' conditions again, after a change that the screen can't see.
    void updateActions();
    bool hasChanges() const override { return Screen::hasChanges() || (work_ && work_->hasChanges()); }
    void countAsRead() override
    {
        if (work_) work_->countAsRead();
    }

    // A window of its own about one row of this screen, closed with it. There is one for each `key`; null,
    // with a message, when it is open already.
    ReportScreen* openDetail(const Report& report, const db::Row& row, const QByteArray& key);
    void closeDetailWindows();
    void setHeadline(const QString& text);
    // A widget of one's own: at the top or bottom of a list's frame, or beside it in its band.
    void addTo(int list, Qt::Edge edge, QWidget* widget);
    void addBelow(QWidget* widget); // all lists

  signals:
    void searched();

  private:
    // A list as it stands in the window.
    struct Shown {
        QWidget *box = nullptr, *editor = nullptr;
        FilterBar* bar = nullptr;
        LiveGrid* grid = nullptr;
        int tab = -1;
        std::optional<db::Row> origin;  // the row that filled it
        QByteArray originField;         // and the cell
        std::optional<db::Params> sent; // what it was filled with; nothing while it is closed
        db::Params sentForHeads;
        QHash<QByteArray, QString> words; // what the filters said then
        std::optional<db::Name> order;    // the column by which the user has the database sort it
        bool isDue = false;               // its rows are read when its tab comes to the front
    };

    void build();
    QWidget* buildList(int list);
    void buildGrid(int list);
    void connectList(int list);
    QPushButton* addButton(FilterBar& bar, const Action& action);
    void showCaptions(int list);

    bool fill(int list);
    void loadInFront(int list);
    void readAgain(int list, const std::function<void()>& read);
    void load(int list);
    void clear(int list); // with all that it leads
    void clearFollowers(int list);
    void closeDetails(int list);
    void updateFollowers(int list);
    QList<int> followersOf(int list) const;
    bool isInFront(int list) const;
    std::optional<db::Value> value(const QByteArray& name, int list) const;
    std::optional<QString> fieldOf(const QByteArray& name, int list, const db::Row& row,
                                   const QByteArray& cell) const;
    std::optional<QString> leadingField(const QByteArray& name, int list) const;
    QList<office::Sheet> sheetsOf(int list);

    const Report* report_ = nullptr;
    std::optional<WorkArea> work_;
    std::optional<db::Row> origin_;
    QLabel* headline_;
    FilterBar* top_;
    QTabWidget* tabs_;
    QList<Shown> lists_;
    QList<std::pair<QPushButton*, Action>> buttons_;
};

// What the show routine of such a screen does. Reports of one name share a window. Null when refused.
ReportScreen* showReport(const Report& report);
// The same for a description that depends on the login: the screen keeps it.
ReportScreen* showReport(Report&& report);
