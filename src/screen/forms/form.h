#pragma once
#include "platform/ui/dialog.h"
#include "screen/forms/field.h"
#include "screen/stored.h"

class FieldInput;
class QDialogButtonBox;
class QGridLayout;
class QLabel;
class QPushButton;

// What must hold before a save, in the order of the list. The first that fails says its message and puts the
// cursor into its field. All are asked again inside the saving transaction, so they only look and say nothing
// themselves. In a message, %column% stands for the value of that field.
struct Check {
    QByteArray column;
    std::function<bool(const Form&)> holds;
    QString message;
    enum { Nothing, Always, WhenNew } required = Nothing; // the label says so
    bool isQuestion = false;
    // A save of a row that existed asks only after a change of one of these; without any always.
    QByteArrayList fields = {};
};
Check required(const char* column, const QString& message);
// No other stored row of the same owner and parent has this value. What is left as it was needs no proof.
Check unique(const char* column, const QString& message, StoredRows::Among among = {});
// The statement looks for the other rows with this value.
Check unique(const char* column, const QString& message, const char* statement);
// Any other rule against rows that are in the way. The field only gets the cursor, and rests the check when
// closed.
Check noRowIn(const char* field, const QString& message, const char* statement);
// Rows that exist already are left in peace. An empty box keeps their password.
Check whenNew(Check check);
// The message is a question: after OK the save goes on. With `fields` a row that existed is asked about only
// after a change of one of them.
Check asking(Check check, const QByteArrayList& fields = {});
Check asking(const QString& question); // before every save

// What the user is told after a save; nothing where a text is empty. %column% as in checks; %1 stands for the
// words of the database.
struct SaveTexts {
    QString done = {}, failed = "저장에 실패하였습니다.";
    QString changeDone = {}, changeFailed = {}; // where they differ for a row that existed
};

// The inputs of one row.
class Form : public QWidget, public ui::HoldsWork {
    Q_OBJECT
  public:
    explicit Form(const QList<Field>& fields, const QList<Check>& checks = {}, QWidget* parent = nullptr);
    // The same for what is stored. `outer` knows further values for statements, such as those of a screen.
    Form(const Stored& stored, const QList<Field>& fields, const QList<Check>& checks,
         const ValueSource& outer);
    // The form in a frame that scrolls when there is too little room.
    QWidget* scrolling();
    void dropMargins(); // to stand in a line with other widgets

    void startNew();
    void startNext(); // the same, but fields that are `kept` stay
    void load(const db::Row& row);
    void clear(bool keeps = false);
    void setViewOnly(bool viewOnly);
    bool isNew() const { return isNew_; }
    bool hasChanged(const QByteArray& column) const; // since the row was read or begun
    bool hasChanges() const override;
    void countAsRead() override;
    db::Params given; // further values for statements, such as the key of the row

    // What nobody has touched reads as it is stored, also where its control can't show that.
    QString value(const QByteArray& column) const;
    bool isEmpty(const QByteArray& column) const; // also a number box, whose value is 0 then
    db::Decimal number(const QByteArray& column) const;
    QStringList ticked(const QByteArray& column) const
    {
        return value(column).split(',', Qt::SkipEmptyParts);
    }
    void setValue(const QByteArray& column, const QString& value);
    void setUnit(const QByteArray& column, const QString& words); // of a field that has one
    const Choices& choices(const QByteArray& column) const;
    std::optional<Choice> chosen(const QByteArray& column) const;      // none for a code that isn't offered
    void setChoices(const QByteArray& column, const Choices& choices); // the first is chosen
    // Reads the choices of a field anew, and of those after it, which all keep what is chosen. False when
    // that is no longer offered, and the first has taken its place.
    bool offerAgain(const QByteArray& column);
    // The file that was chosen since the row was read, or "".
    QString file(const QByteArray& column) const;
    void chooseFile(const QByteArray& column, const QString& path);
    void showPicture(const QByteArray& column, const QImage& picture); // one that lies elsewhere
    QString expand(QString text) const;                                // its %column%s

    // What is to be written: all fields of a new row, else the changed ones and those `together` with them;
    // of the editor's own table or of those set `apart`. Left out are fields that are only shown and empty
    // passwords; others come as their hash.
    db::Params values(const QByteArray& part = {}) const;
    // What a statement asks for by name: a field, a given value, a column of the row as it was read, a value
    // of the screen around, or one of the login. `:old_NAME` is a field's value as it was read.
    db::Params parameters(const QByteArray& statement) const;
    qint64 exec(const QByteArray& statement) const;
    // For `Field::after`: the first two columns of a statement, behind an entry without a code.
    Choices choicesOf(const QByteArray& statement, const QString& first = {}) const;

    bool has(const QByteArray& column) const { return find(column); }
    // For what no word of `Field` says. The first of a field's controls, and all of them.
    template<class Control = QWidget>
    Control* control(const QByteArray& column) const
    {
        return &dynamic_cast<Control&>(*controls(column).first());
    }
    const QList<QWidget*>& controls(const QByteArray& column) const;
    QLabel* label(const QByteArray& column) const { return input(column).label; }
    QPushButton* button(const QByteArray& column) const { return input(column).buttons.first(); }
    void focus(const QByteArray& column) const;
    void focusFirst(); // of the boxes that can be filled
    void focusNext() { focusNextChild(); }
    // Every box holds what its field can store, and the form's checks hold. Ask before using its values.
    bool check() const;
    bool check(const QList<Check>& checks) const;

    // Checks, then runs `write` in one transaction in which the owner is locked and the checks hold; `write`
    // throws, or returns false when it has said itself what is wrong.
    bool save(const SaveTexts& texts, const std::function<bool(Form&)>& write);
    // -- With a `Stored`
    bool save(const SaveTexts& texts);
    StoredRows rows() const;
    const QString& code() const { return code_; } // of the row that was read or saved

  signals:
    void shown(); // a row was read or begun

  protected:
    bool eventFilter(QObject* control, QEvent* event) override;

  private:
    struct Input {
        FieldInput* box;
        QLabel *label = nullptr, *note = nullptr;
        QList<QPushButton*> buttons = {};
        QList<QWidget*> behind = {};
        QString before = {};              // what the controls made of the row
        std::optional<QString> read = {}; // what it holds
        std::optional<bool> isTyped = {};
    };
    void build(const QList<Field>& fields);
    void arrange(QGridLayout& grid, qsizetype from, qsizetype to);
    const Input* find(const QByteArray& column) const;
    const Input& input(const QByteArray& column) const;
    std::optional<db::Value> named(const QByteArray& name) const;
    void follow(const QByteArray& column, const Field::Reaction& react = {});
    bool isWritten(const Field& field) const;
    bool isToWrite(const Field& field) const;
    bool isClosed(const Field& field) const;
    bool isEditable(const Field& field) const;
    bool holds(const Check& check) const;
    QList<Check> checksDue() const;
    void showState();
    void writeStored();

    QList<Input> inputs_;
    QList<Check> checks_;
    std::optional<Stored> stored_;
    ValueSource outer_;
    std::optional<db::Row> loaded_;
    QString code_;
    QByteArrayList unread_; // fields whose followers couldn't be read
    bool isNew_ = true, isViewOnly_ = false;
};

// Captions and object names of a dialog's two buttons. The second is "취소", which gives up at once, or has a
// caption of its own and asks before typed work is lost.
struct DialogButtons {
    QString ok = "확인", close = {};
    const char *okName = "BtnOK", *cancelName = "BtnCancel";
};

// A form with "확인" and "취소" that closes only after its save worked.
class FormDialog : public ui::Dialog {
    Q_OBJECT
  public:
    FormDialog(const char* name, const QString& title, const QList<Field>& fields, const QList<Check>& checks,
               QWidget* parent = nullptr);
    FormDialog(const char* name, const QString& title, Form* form, QWidget* parent = nullptr);

    Form& form() { return *form_; }
    // Reads the row to change; without a key the row is new. Nothing can be saved unless there is exactly
    // one. Without a statement the row comes from the table of the form's `Stored`, by the key's first value.
    void open(const char* statement, const db::Params& key);
    void setViewOnly();
    void add(QWidget* widget);       // between the form and the buttons
    void addBeside(QWidget* widget); // to the right of the form
    void setButtons(const DialogButtons& buttons);
    // A further one, apart from those that close the dialog.
    QPushButton* addButton(const char* name, const QString& caption, const std::function<void()>& press);
    QPushButton *const okButton, *const cancelButton;

    // In place of the form's `Stored`; see `Form::save`.
    std::function<bool(Form&)> save;
    SaveTexts texts;
    // After a new row the next one begins. However it is closed then, the result is `Accepted`.
    bool staysOpen = false;
    const QString& savedCode() const { return savedCode_; } // the last one
    bool staysOnEscape = false; // which often means a cell, where there are some beside the form

    void accept() override;
    void reject() override;
    void setVisible(bool visible) override;

  protected:
    void keyPressEvent(QKeyEvent* event) override;

  private:
    void putButtonsLast();

    Form* form_;
    class QHBoxLayout* formRow_;
    QDialogButtonBox* buttons_;
    QString savedCode_;
    bool isReady_ = true, hasSaved_ = false, asks_ = false;
};
