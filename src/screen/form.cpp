#include "screen/form.h"

#include "common/choices.h"
#include "common/dm.h"
#include "platform/ui/message.h"

#include <QComboBox>
#include <QDateEdit>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>

Check required(const char* column, const QString& message)
{
    return {column, [column](const Form& form) { return !form.value(column).isEmpty(); }, message};
}

Form::Form(const QList<Field>& fields, QWidget* parent) : QWidget(parent)
{
    auto* grid = new QGridLayout(this);
    grid->setVerticalSpacing(4);
    grid->setHorizontalSpacing(8);
    int row = -1, column = 0;
    for (const Field& field : fields) {
        Input input{field, {}};
        makeParts(input);
        if (field.isBeside) {
            column += 2;
        } else {
            ++row;
            column = 0;
        }
        auto* label = new QLabel(field.label);
        label->setBuddy(input.parts.first());
        grid->addWidget(label, row, column, Qt::AlignRight | Qt::AlignVCenter);
        auto* cell = new QHBoxLayout;
        cell->setSpacing(4);
        for (QWidget* part : input.parts) {
            if (part != input.parts.first()) cell->addWidget(new QLabel("-"));
            cell->addWidget(part);
        }
        grid->addLayout(cell, row, column + 1);
        inputs_ += input;
    }
    // A field alone in its row takes the whole width.
    for (int i = 0; i <= row; ++i)
        if (!grid->itemAtPosition(i, 3))
            if (auto* cell = grid->itemAtPosition(i, 1)) {
                grid->removeItem(cell);
                grid->addLayout(cell->layout(), i, 1, 1, -1);
            }
    grid->setRowStretch(row + 1, 1);
    startNew();
}

void Form::makeParts(Input& input)
{
    const Field& field = input.field;
    const auto line = [&](const QString& name, int limit) {
        auto* edit = new QLineEdit;
        edit->setObjectName(name);
        if (limit > 0) edit->setMaxLength(limit);
        return edit;
    };
    switch (field.kind) {
    case Field::Words:
        input.parts = {line(field.object, field.limit)};
        break;
    case Field::Number: {
        QLineEdit* edit = line(field.object, field.limit);
        edit->setAlignment(Qt::AlignRight);
        input.parts = {edit};
        break;
    }
    case Field::Secret: {
        QLineEdit* edit = line(field.object, field.limit);
        edit->setEchoMode(QLineEdit::Password);
        input.parts = {edit};
        break;
    }
    case Field::Phone:
        for (int i = 1; i <= 3; ++i)
            input.parts += line(field.object + QString::number(i), 4);
        break;
    case Field::Pick: {
        auto* combo = new QComboBox;
        combo->setObjectName(field.object);
        FillCombo(combo, field.choices);
        input.parts = {combo};
        break;
    }
    case Field::Date: {
        auto* edit = new QDateEdit;
        edit->setObjectName(field.object);
        edit->setDisplayFormat("yyyy-MM-dd");
        edit->setCalendarPopup(true);
        input.parts = {edit};
        break;
    }
    case Field::Memo: {
        auto* edit = new QPlainTextEdit;
        edit->setObjectName(field.object);
        edit->setTabChangesFocus(true);
        edit->setFixedHeight(fontMetrics().lineSpacing() * 4);
        input.parts = {edit};
        break;
    }
    }
}

const Form::Input& Form::input(const QByteArray& column) const
{
    for (const Input& input : inputs_)
        if (input.field.column == column) return input;
    throw std::logic_error("the form has no field " + column.toStdString());
}

QWidget* Form::control(const QByteArray& column) const
{
    return input(column).parts.first();
}

QString Form::value(const QByteArray& column) const
{
    const Input& input = this->input(column);
    QWidget* part = input.parts.first();
    if (auto* combo = qobject_cast<QComboBox*>(part)) return combo->currentData().toString();
    if (auto* date = qobject_cast<QDateEdit*>(part)) return date->date().toString(Qt::ISODate);
    if (auto* memo = qobject_cast<QPlainTextEdit*>(part)) return memo->toPlainText().trimmed();
    QStringList texts;
    for (QWidget* text : input.parts)
        texts += static_cast<QLineEdit*>(text)->text().trimmed();
    QString value = texts.join('-');
    if (input.field.kind == Field::Number) value.remove(',');
    return input.field.isCapitals ? value.toUpper() : value;
}

void Form::setValue(const QByteArray& column, const QString& value)
{
    const Input& input = this->input(column);
    QWidget* part = input.parts.first();
    if (auto* combo = qobject_cast<QComboBox*>(part)) {
        combo->setCurrentIndex(combo->findData(value));
    } else if (auto* date = qobject_cast<QDateEdit*>(part)) {
        const QDate day = QDate::fromString(value.left(10), Qt::ISODate);
        date->setDate(day.isValid() ? day : QDate::currentDate());
    } else if (auto* memo = qobject_cast<QPlainTextEdit*>(part)) {
        memo->setPlainText(value);
    } else {
        const QStringList texts = input.parts.size() > 1 ? value.split('-') : QStringList{value};
        for (int i = 0; i < input.parts.size(); ++i)
            static_cast<QLineEdit*>(input.parts[i])->setText(texts.value(i));
    }
}

db::Params Form::values() const
{
    db::Params values;
    for (const Input& input : inputs_)
        if (!input.field.isReadOnly && (isNew_ || !input.field.isFixed))
            values += {input.field.column, value(input.field.column)};
    return values;
}

void Form::setEditable()
{
    for (const Input& input : inputs_) {
        const bool editable = !input.field.isReadOnly && (isNew_ || !input.field.isFixed);
        for (QWidget* part : input.parts) {
            if (auto* edit = qobject_cast<QLineEdit*>(part))
                edit->setReadOnly(!editable);
            else
                part->setEnabled(editable);
            part->setFocusPolicy(editable ? Qt::StrongFocus : Qt::ClickFocus);
        }
    }
}

void Form::startNew()
{
    isNew_ = true;
    for (const Input& input : inputs_)
        setValue(input.field.column, input.field.initial);
    setEditable();
}

// A password is never shown: its box stays empty, which keeps the stored one.
void Form::load(const db::Row& row)
{
    isNew_ = false;
    for (const Input& input : inputs_) {
        const bool isShown = input.field.kind != Field::Secret && row.has(input.field.column);
        setValue(input.field.column, isShown ? row.text(input.field.column) : QString());
    }
    setEditable();
}

bool Form::check(const QList<Check>& checks) const
{
    for (const Check& check : checks) {
        if (check.holds(*this)) continue;
        if (!check.message.isEmpty()) ShowMsg(check.message);
        control(check.column)->setFocus();
        return false;
    }
    return true;
}

FormDialog::FormDialog(const char* name, const QString& title, const QList<Field>& fields,
                       const QList<Check>& checks, QWidget* parent)
    : QDialog(parent), form_(new Form(fields)), checks_(checks)
{
    setObjectName(name);
    setWindowTitle(title);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(form_);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("확인", QDialogButtonBox::AcceptRole)->setObjectName("BtnOK");
    buttons->addButton("취소", QDialogButtonBox::RejectRole)->setObjectName("BtnCancel");
    rows->addWidget(buttons);
    connect(buttons, &QDialogButtonBox::accepted, this, &FormDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &FormDialog::reject);
}

void FormDialog::accept()
{
    if (!form_->check(checks_) || !IsServerConnected()) return;
    try {
        db::Transaction transaction(tenant());
        if (!save(*form_)) return;
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(objectName()), error.what());
        ShowMsg(failure);
        return;
    }
    QDialog::accept();
}
