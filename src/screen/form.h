#pragma once
#include "common/choice.h"
#include "platform/db/session.h"

#include <QDialog>

class Form;
class QLabel;

// One input of an editor: the column it fills, its control and its label.
class Field {
  public:
    enum Kind { Words, Secret, Number, Pick, Phone, Date, Memo };

    // What can be entered: words of any or a limited length, one of several choices, or another kind.
    struct Type {
        Type(int limit = 0) : limit(limit) {}
        Type(Kind kind) : kind(kind) {}
        Type(const Choices& choices) : kind(Pick), choices(choices) {}
        Kind kind = Words;
        int limit = 0; // characters; 0 for no limit
        Choices choices;
    };

    Field(const QByteArray& column, const QByteArray& object, const QString& label, const Type& type = {})
        : column(column), object(object), label(label), type(type)
    {
    }
    // The control is named after the column.
    Field(const QByteArray& column, const QString& label, const Type& type = {})
        : Field(column, column, label, type)
    {
    }

    // As many characters at most, for kinds other than words.
    Field& upTo(int limit)
    {
        type.limit = limit;
        return *this;
    }
    // Only shown.
    Field& readOnly()
    {
        isReadOnly = true;
        return *this;
    }
    // Saved, but never typed: a button fills it.
    Field& untyped()
    {
        isUntyped = true;
        return *this;
    }
    // The button behind this box, which may fill other boxes too.
    Field& filledBy(const char* name, const QString& caption, std::function<void(Form&)> fill)
    {
        filler = {name, caption, std::move(fill)};
        return untyped();
    }
    // Can be set for a new row only.
    Field& fixed()
    {
        isFixed = true;
        return *this;
    }
    Field& initially(const QString& value)
    {
        initial = value;
        return *this;
    }
    // Stands in the row of the field before it.
    Field& beside()
    {
        isBeside = true;
        return *this;
    }
    // Stored in capitals, however it was typed.
    Field& capitals()
    {
        isCapitals = true;
        return *this;
    }

    // The list of the rows leaves it out.
    Field& unlisted()
    {
        isUnlisted = true;
        return *this;
    }

    struct Filler {
        const char* name = nullptr;
        QString caption;
        std::function<void(Form&)> fill;
    };

    QByteArray column, object;
    QString label;
    Type type;
    Filler filler;
    QString initial;
    bool isReadOnly = false, isFixed = false, isBeside = false, isCapitals = false, isUnlisted = false,
         isUntyped = false;
};

// What must hold before a save, in the order of the list. The first that fails says its message and puts the
// cursor into its field.
struct Check {
    QByteArray column;
    std::function<bool(const Form&)> holds;
    QString message;
    enum { Nothing, Always, WhenNew } required = Nothing; // the label says so
};
Check required(const char* column, const QString& message);
// The statement looks for other rows that are in the way.
Check unique(const char* column, const QString& message, const char* statement);
// Rows that exist already are left in peace. An empty box keeps their password.
Check whenNew(Check check);

// The inputs of one row.
class Form : public QWidget {
    Q_OBJECT
  public:
    explicit Form(const QList<Field>& fields, const QList<Check>& checks = {}, QWidget* parent = nullptr);

    void startNew();
    void load(const db::Row& row);
    void clear();
    bool isNew() const { return isNew_; }
    bool hasChanged(const QByteArray& column) const; // since the row was read
    db::Params given; // further values for statements, such as the key of the row

    QString value(const QByteArray& column) const;
    void setValue(const QByteArray& column, const QString& value);
    // What was entered for the columns whose names begin so. Left out are fields that can't be changed and
    // empty passwords; others come as their hash.
    db::Params values(const QByteArray& prefix = {}) const;
    // What a statement asks for by name: a field, a given value, a column of the row as it was read, or a
    // value of the login.
    db::Params parameters(const QByteArray& statement) const;
    QWidget* control(const QByteArray& column) const;
    void focusFirst(); // of the boxes that can be filled
    bool check() const { return check(checks_); }
    bool check(const QList<Check>& checks) const;

  private:
    struct Input {
        Field field;
        QLabel* label;
        QList<QWidget*> parts; // three for a telephone number, otherwise one
        QString before = {};   // the value as it was read
    };
    const Input& input(const QByteArray& column) const;
    Input makeInput(const Field& field);
    bool isEditable(const Field& field) const;
    void showState();

    QList<Input> inputs_;
    QList<Check> checks_;
    std::optional<db::Row> loaded_;
    bool isNew_ = true;
};

// A form with "확인" and "취소" that closes only after its save worked.
class FormDialog : public QDialog {
    Q_OBJECT
  public:
    FormDialog(const char* name, const QString& title, const QList<Field>& fields, const QList<Check>& checks,
               QWidget* parent = nullptr);

    Form& form() { return *form_; }
    // Reads the row to change; without a key the row is new. Nothing can be saved unless there is exactly
    // one.
    void open(const char* statement, const db::Params& key);
    // Writes the row inside one transaction; throws, or says itself what is wrong and returns false.
    std::function<bool(Form&)> save;
    QString failure = "저장에 실패하였습니다.";

    void accept() override;

  private:
    Form* form_;
    bool isReady_ = true;
};

// Runs `write` in one transaction. When that fails because another user was faster, the check that no longer
// holds speaks; otherwise `failure`, in which %1 stands for the words of the database.
bool saveForm(Form& form, const std::function<bool(Form&)>& write, const QString& failure);
