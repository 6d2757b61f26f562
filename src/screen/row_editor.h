#pragma once
#include "platform/grid/column.h"
#include "screen/form.h"

#include <QGroupBox>

class QPushButton;
class ReportScreen;

// How new rows get their code: one more than the highest, in three digits. Where codes are shared in a
// franchise group, its master numbers from 101 and its members enter no rows.
struct CodeRule {
    bool ofGroup = false;
    int last = 999; // highest code of a franchise that leads no group
};

// The editor of a table's rows, beside their list. A click on the code of a row shows it here. The statement
// of the list names the columns of all fields by `:fields`.
struct RowEditor {
    const char* table;
    const char* code; // its column; with the franchise it is the key
    CodeRule codes = {};
    const char *newButton, *saveButton;
    QList<Field> fields;
    QList<Check> checks;
    QString codeTaken; // another user was faster with the code of a new row
    QByteArrayList createdAt = {},
                   changedAt = {}; // columns that take the time of the first save and of every one
    // Writes what belongs to the row, in the same transaction.
    std::function<void(const Form&, const db::Params& written)> alsoSave = {};
    QString reason = {}; // after the message of a failed save; %1 stands for the words of the database
};

// Their columns for a select list, without passwords.
QByteArray fieldsOf(const RowEditor& editor);
// The fields as columns of the list. The first ones are shown, the others only exported.
grid::Columns columnsOf(const RowEditor& editor, int shown);

class RowEditorPanel : public QGroupBox {
    Q_OBJECT
  public:
    RowEditorPanel(const RowEditor& editor, ReportScreen& screen, int list);

  private:
    void startNew();
    void save();
    void write(const Form& form);
    QString nextCode() const;
    void showMode();

    const RowEditor& editor_;
    ReportScreen& screen_;
    int list_;
    Form* form_;
    QPushButton *new_, *save_;
};
