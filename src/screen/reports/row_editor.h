#pragma once
#include "platform/grid/column.h"
#include "screen/forms/form.h"
#include "screen/named.h"

#include <QGroupBox>

class ReportScreen;

// The editor of a table's rows, next to their list. The statement of the list may name the columns of all
// fields by `:fields`. The parents of a new row are the screen's: a filter, or the row that filled the list.
struct RowEditor {
    enum Loaded { ByCodeClick, ByClick, ByDoubleClick, ByRow }; // Enter is a double click
    struct Removal {
        const char* button = nullptr; // shown while a row is loaded, which is the one it deletes
        QString question = {};
        QString done = "데이터 삭제에 성공하였습니다.", failed = "데이터 삭제에 실패하였습니다.";
        QString caption = "삭제";
    };

    Named<Stored> stored;
    QString title = "* [신규등록] 버튼을 클릭하시면 신규등록 폼으로 변경됩니다.";
    bool isBelow = false; // the list; else beside it
    Loaded loaded = ByCodeClick;
    const char *newButton = nullptr,
               *saveButton = nullptr; // without them: `editorOf` in the screen's commands
    QString newCaption = "신규등록";
    const char* cancelButton = nullptr; // returns to the list's current row, and asks nothing
    QList<Field> fields;
    QList<Check> checks = {};
    const char* statement = nullptr;            // reads the row, where the table lacks some of its fields
    std::function<void(Form&)> onShown = {};    // after a row was read or begun
    std::function<void(Form&)> onProposed = {}; // first values that follow from the proposed code
    QString noParent = "상위 항목을 선택해주십시오.";
    QString codeTaken = "동일한 코드가 있습니다."; // another user was faster with a proposed code
    SaveTexts texts = {"데이터 저장에 성공하였습니다.", "데이터 저장에 실패하였습니다.",
                       "데이터 수정에 성공하였습니다.", "데이터 수정에 실패하였습니다."};
    Removal removal = {};
};

// Their columns for a select list, without passwords, pictures and what is `apart`.
QByteArray fieldsOf(const RowEditor& editor);
// The fields as columns of the list. The first ones are shown, the others only exported.
grid::Columns columnsOf(const RowEditor& editor, int shown);

class RowEditorPanel : public QGroupBox {
    Q_OBJECT
  public:
    RowEditorPanel(const RowEditor& editor, ReportScreen& screen, int list);

    Form& form() { return *form_; }
    QPushButton& newButton() { return *newButton_; } // of an editor that has one
    void load(const db::Row& row); // of the list; asks before it takes the place of typed work
    // Shows a row only because it is the current one: nobody has clicked it.
    bool isFollowing() const { return !form_->isNew() && !isChosen_; }
    void startNew();
    void save();
    void remove();

  private:
    friend RowEditorPanel& editorOf(ReportScreen& screen, int list);
    bool isProposed() const { return editor_.stored.codes.by == CodeRule::Proposed; }
    bool mayAdd() const;
    bool holds(const std::optional<db::Row>& row) const;
    bool mayLeave() const;
    void returnToRow();
    void read(const db::Row& row);
    void leaveRow();
    void followList();
    void cancel();
    void readList(const QString& code);

    const RowEditor editor_;
    ReportScreen& screen_;
    int list_;
    Form* form_;
    QPushButton* newButton_;
    bool isChosen_ = false;
};
RowEditorPanel& editorOf(ReportScreen& screen, int list = 0);
// Before the lists are another owner's: asks before what is typed beside them goes. False when its user keeps
// it; the filters went back then.
bool leaveEditors(ReportScreen& screen);

// The editor of one row as a dialog.
struct DialogEditor {
    const char* name; // class name of the dialog
    QString title;
    Named<Stored> stored;
    QList<Field> fields;
    QList<Check> checks = {};
    const char* statement = nullptr; // reads the row by its code, where the table lacks some of its fields
    SaveTexts texts = {};
    bool staysOpen = false; // for the next new row
    DialogButtons buttons = {};
    std::function<void(FormDialog&)> onOpen = {}; // once the row is read: first values, view only
};
// Changes the row with this code, or enters a new one. Returns the code of what was saved last, or "".
QString editRow(const DialogEditor& editor, const QString& code, const db::Params& given = {});
// The same for `List::edit`: the dialog knows the values that the statement of this list knows.
std::function<QString(ReportScreen&, const std::optional<db::Row>&)> editIn(const DialogEditor& editor,
                                                                            int list = 0);
