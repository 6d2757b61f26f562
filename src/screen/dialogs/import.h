#pragma once
#include "platform/grid/grid.h"
#include "platform/office/reader.h"
#include "screen/values.h"

#include <QGroupBox>

class ImportPanel;
class QLabel;
class QPushButton;

// Rows from the first sheet of a workbook that somebody else wrote. All are checked and shown first, the
// faulty ones in red with their reasons; then the good ones are saved in one transaction, which
// locks the given `:owner`, else the store or franchise that is logged in, and checks once more.
//
// The statements may also ask for `:file` (its name), the values of `head`, and what the caller gives.
//
// Cells count by their place, whatever stands above them. But where a caption of our own form or of a saved
// result has moved, the sheet is refused.
struct Import {
    struct Field {
        QByteArray name;
        QString caption = {}; // in the empty form; without one it isn't in the sheet, but set by `amend`
        int width = 12;
        bool isMarked = false; // yellow in the empty form
        // A statement for all codes that may stand there: a spreadsheet makes 12 of a typed 0012.
        const char* codes = nullptr;
    };
    // Two cells of row 1: a label that has to stand there, and a value.
    struct Head {
        QString label;
        QByteArray name;
        QString hint; // in the empty form
    };

    const char* name; // class name of the dialog
    QString title;
    QList<Head> head = {};
    QList<Field> fields; // from column A on; in a saved result under the column of that name
    int firstRow = 2;    // counted from 1; empty rows are passed over
    // Further demands on the sheet as a whole; says itself what is wrong.
    std::function<bool(ImportPanel&, const office::Table&)> accepts = {};

    // Reads `:sheet`, a table of `line`, the fields as trimmed text, and all `cells` as they stand (text[]).
    // Returns a row for each with its `line` and `faults`: the reasons, or nothing.
    const char* check;
    grid::Columns columns; // of those rows; "status" shows the faults, or "정상"
    std::function<void(ImportPanel&, const db::Row&)> onRow = {}; // double click

    std::function<bool(ImportPanel&)> confirm = {}; // before the question; says itself what is wrong
    // Reads `:good`, the table of the checked rows without faults. The first value it returns is the result.
    const char* save = nullptr;
    // The same in code; it throws what the database says.
    std::function<QString(const QList<db::Row>& good)> store = {};

    struct Workbook {
        QString file = {}, sheet = {};
    };
    Workbook form = {};                              // "양식 출력"
    Workbook result = {"%1_결과물", "엑셀IN결과물"}; // "결과 저장"; %1 is the imported file
    struct Texts {
        QString note = {};                      // beside the buttons
        QString found = {};                     // after the check, with the number of faulty rows for %1
        QString question = "저장하시겠습니까?"; // none when empty
        QString despiteFaults = "오류가 존재합니다. 저장하시겠습니까?";
        QString failed = "저장에 실패하였습니다.";
        QString noneGood = {};            // said after `confirm`; without it "저장" waits for a good row
        QString saveResult = "결과 저장"; // caption of the button
    } texts = {};
    bool stepsToFaults = false; // with the buttons "위" and "아래"
    bool importsOnce = false;   // no other file is read after a save

    // As a dialog
    const char* closeButton = "BtnClose";
    std::function<QWidget*()> foot = {}; // beside that button
    int width = 960;                     // where the screen has room for it
};

// For `Column::styled`: the cell is red where the checked row has this flag.
std::function<grid::Style(const db::Row&)> redWhen(const char* flag);

class ImportPanel : public QGroupBox {
    Q_OBJECT
  public:
    explicit ImportPanel(const Import& import, const db::Params& given = {});

    void read(const QString& path);
    void check();
    // Changes a field of the sheet's row that is checked as `row`, and checks all again.
    void amend(const db::Row& row, const QByteArray& field, const QString& value);
    void showHead(const QString& text);            // above the rows
    QString valueOf(const QByteArray& name) const; // of `head`, or a given one
    const db::Rows& rows() const { return grid_->model().rows(); }

  signals:
    void saved(const QString& result);

  private:
    void choose();
    bool take(const office::Table& sheet);
    void completeCodes();
    db::Rows run(QByteArray statement) const;
    void display(const db::Rows& rows);
    void stepToFault(int step);
    void save();
    void saveForm();

    const Import import_;
    const db::Params given_;
    db::Params ofSheet_;
    QMap<int, QVariantMap> lines_;
    grid::Grid* grid_;
    QLabel* counts_[3];
    QPushButton *choose_, *save_, *saveResult_;
    bool isSaved_ = false;
};

// The same as a dialog. The result of the last save; nothing when there was none.
std::optional<QString> showImport(const Import& import, const db::Params& given = {},
                                  QWidget* owner = nullptr);
