#pragma once
#include "screen/dialogs/import.h"
#include "screen/filters/filters.h"
#include "screen/live_grid.h"
#include "screen/named.h"
#include "screen/work.h"

#include <QDialog>

class WorkPickerDialog;

// A dialog in which quantities are typed beside what is offered; "저장" makes lines of them and offers anew.
// Its statements may ask for `:work`, the filters and what is `given`.
struct WorkPicker {
    struct Button {
        const char* name;
        QString caption;
        std::function<void(WorkPickerDialog&)> run;
    };

    const char* name; // class name of the dialog
    QString title;
    Named<Work> work; // the offer; a change of a filter that it depends on makes it anew at once
    QList<MakeFilter> filters = {};
    QList<QByteArray> searchedBy = {}; // filters whose change searches at once
    grid::Columns columns;
    const char* statement;
    QList<QByteArray> key;
    QList<CellEdit> edits;
    const char* take; // hands the rows with a quantity to the caller's lines
    db::Params given = {};
    QList<Button> buttons = {};
    std::optional<Import> import = {}; // below the list, shown by "엑셀 IN"
    QString failure = "작업에 실패하였습니다.";
    const char* grid = "DBAdvGrid1";
    QString search = "검색"; // captions of the buttons
    QString save = "저장";
    QString unchanged = {}; // said by "저장" while nothing was typed
    const char *searchButton = "BtnSearch", *saveButton = "BtnSave", *closeButton = "BtnClose";
};

class WorkPickerDialog : public QDialog {
    Q_OBJECT
  public:
    // `key` is that of the caller's work rows.
    WorkPickerDialog(const WorkPicker& picker, const QString& key);

    // Shows it; true when lines were handed over.
    bool pick();
    FilterBar& filters() { return *filters_; }
    LiveGrid& grid() { return *grid_; }
    void addBelow(QWidget* widget); // the list
    void reject() override {} // quantities that were typed are not lost by the way: only "닫기" closes

  protected:
    void leave();                              // asks before it closes over quantities
    void keyPressEvent(QKeyEvent*) override {} // Enter belongs to the field or cell that has the cursor

  private:
    ValueSource values() const;
    void search();
    void save();

    const WorkPicker picker_;
    WorkArea offer_;
    FilterBar* filters_;
    LiveGrid* grid_;
    bool hasTaken_ = false;
};

inline bool pickWork(const WorkPicker& picker, const QString& key)
{
    return WorkPickerDialog(picker, key).pick();
}
