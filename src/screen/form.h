#pragma once
#include "common/choice.h"
#include "platform/db/session.h"

#include <QDialog>

class Form;

// One input of an editor: the column it fills, its control and its label.
class Field {
  public:
    enum Kind { Words, Secret, Number, Pick, Phone, Date, Memo };

    Field(const char* column, const char* object, const QString& label, Kind kind = Words, int limit = 0)
        : column(column), object(object), label(label), kind(kind), limit(limit)
    {
    }
    Field(const char* column, const char* object, const QString& label, const Choices& choices)
        : column(column), object(object), label(label), kind(Pick), choices(choices)
    {
    }

    Field& readOnly()
    {
        isReadOnly = true;
        return *this;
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
    Field& capitals()
    {
        isCapitals = true;
        return *this;
    }

    QByteArray column;
    const char* object;
    QString label;
    Kind kind;
    int limit = 0; // characters; 0 for no limit
    Choices choices;
    QString initial;
    bool isReadOnly = false, isFixed = false, isBeside = false, isCapitals = false;
};

// What must hold before a save, in the order of the list. The first that fails says its message and puts the
// cursor into its field.
struct Check {
    const char* column;
    std::function<bool(const Form&)> holds;
    QString message;
};
Check required(const char* column, const QString& message);

// The inputs of one row.
class Form : public QWidget {
    Q_OBJECT
  public:
    explicit Form(const QList<Field>& fields, QWidget* parent = nullptr);

    void startNew();
    void load(const db::Row& row);
    bool isNew() const { return isNew_; }

    QString value(const QByteArray& column) const;
    void setValue(const QByteArray& column, const QString& value);
    // All that can be written, by column; read-only fields are left out.
    db::Params values() const;
    QWidget* control(const QByteArray& column) const;
    bool check(const QList<Check>& checks) const;

  private:
    struct Input {
        Field field;
        QList<QWidget*> parts; // three for a telephone number, otherwise one
    };
    const Input& input(const QByteArray& column) const;
    void makeParts(Input& input);
    void setEditable();

    QList<Input> inputs_;
    bool isNew_ = true;
};

// A form with "확인" and "취소" that closes only after its save worked.
class FormDialog : public QDialog {
    Q_OBJECT
  public:
    FormDialog(const char* name, const QString& title, const QList<Field>& fields, const QList<Check>& checks,
               QWidget* parent = nullptr);

    Form& form() { return *form_; }
    // Writes the row inside one transaction; throws, or says itself what is wrong and returns false.
    std::function<bool(Form&)> save;
    QString failure = "저장에 실패하였습니다.";

    void accept() override;

  private:
    Form* form_;
    QList<Check> checks_;
};
