#include "screen/form.h"

#include "common/choices.h"
#include "common/dm.h"
#include "platform/ui/date_edit.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "screen/values.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>

Check required(const char* column, const QString& message)
{
    const QByteArray name = column;
    const auto isFilled = [name](const Form& form) {
        const QString value = form.value(name);
        return !value.isEmpty() && value != "--"; // a telephone number without digits
    };
    return {name, isFilled, message, Check::Always};
}

Check whenNew(Check check)
{
    check.holds = [holds = check.holds](const Form& form) { return !form.isNew() || holds(form); };
    if (check.required == Check::Always) check.required = Check::WhenNew;
    return check;
}

Check unique(const char* column, const QString& message, const char* statement)
{
    return {column,
            [statement](const Form& form) {
                return tenant().query(statement, form.parameters(statement)).isEmpty();
            },
            message};
}

Form::Form(const QList<Field>& fields, const QList<Check>& checks, QWidget* parent)
    : QWidget(parent), checks_(checks)
{
    auto* grid = new QGridLayout(this);
    grid->setVerticalSpacing(4);
    grid->setHorizontalSpacing(8);
    int row = -1, column = 0, columns = 0, wide = 0;
    for (int i = 0; i < fields.size(); ++i) {
        const Input input = makeInput(fields[i]);
        column = fields[i].isBeside ? column + 2 : 0;
        if (column == 0) ++row;
        grid->addWidget(input.label, row, column, Qt::AlignRight | Qt::AlignVCenter);
        auto* cell = new QHBoxLayout;
        cell->setSpacing(4);
        for (QWidget* part : input.parts) {
            if (part != input.parts.first()) cell->addWidget(new QLabel("-"));
            cell->addWidget(part);
        }
        if (fields[i].filler.name) {
            auto* button = new QPushButton(fields[i].filler.caption);
            button->setObjectName(fields[i].filler.name);
            connect(button, &QPushButton::clicked, this,
                    [this, fill = fields[i].filler.fill] { fill(*this); });
            cell->addWidget(button);
        }
        // Boxes are as wide as what they hold; one for long words takes what is left.
        const bool isShort = input.parts.first()->maximumWidth() < QWIDGETSIZE_MAX;
        if (isShort) cell->addStretch(1);
        const bool isLast = i + 1 == fields.size() || !fields[i + 1].isBeside;
        grid->addLayout(cell, row, column + 1, 1, isLast ? -1 : 1);
        if (!isLast && !isShort) wide = column + 1;
        columns = std::max(columns, column + 1);
        inputs_ += input;
    }
    grid->setColumnStretch(wide ? wide : columns, 1);
    grid->setRowStretch(row + 1, 1);
    startNew();
}

Form::Input Form::makeInput(const Field& field)
{
    Input input{field, new QLabel, {}};
    const auto addLine = [&](const QString& name, int limit) {
        auto* edit = new QLineEdit;
        edit->setObjectName(name);
        if (limit > 0) edit->setMaxLength(limit);
        if (limit > 0 && limit <= 20)
            edit->setFixedWidth(fontMetrics().horizontalAdvance('0') * std::max(limit, 4) * 5 / 4 + 20);
        input.parts += edit;
        return edit;
    };
    switch (field.type.kind) {
    case Field::Words:
        addLine(field.object, field.type.limit);
        break;
    case Field::Number:
        addLine(field.object, field.type.limit)->setAlignment(Qt::AlignRight);
        break;
    case Field::Secret:
        addLine(field.object, field.type.limit)->setEchoMode(QLineEdit::Password);
        break;
    case Field::Phone:
        for (int i = 1; i <= 3; ++i)
            addLine(field.object + QString::number(i), 4)->setInputMethodHints(Qt::ImhDigitsOnly);
        break;
    case Field::Pick: {
        auto* combo = new QComboBox;
        combo->setObjectName(field.object);
        FillCombo(combo, field.type.choices);
        combo->setFixedWidth(combo->sizeHint().width());
        input.parts = {combo};
        break;
    }
    case Field::Date: {
        auto* edit = new ui::DateEdit;
        edit->setObjectName(field.object);
        edit->setFixedWidth(edit->sizeHint().width());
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
    input.label->setBuddy(input.parts.first());
    return input;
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
    if (input.field.type.kind == Field::Number) value.remove(',');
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
        for (int i = 0; i < input.parts.size(); ++i) {
            auto* edit = static_cast<QLineEdit*>(input.parts[i]);
            // What is stored already is never cut.
            edit->setMaxLength(std::max(edit->maxLength(), int(texts.value(i).size())));
            edit->setText(texts.value(i));
            edit->setCursorPosition(0);
        }
    }
}

bool Form::hasChanged(const QByteArray& column) const
{
    return value(column) != input(column).before;
}

db::Params Form::values(const QByteArray& prefix) const
{
    db::Params values;
    for (const Input& input : inputs_) {
        const QByteArray& column = input.field.column;
        if (!isEditable(input.field) || !column.startsWith(prefix)) continue;
        QString value = this->value(column);
        if (input.field.type.kind == Field::Secret) {
            if (value.isEmpty()) continue;
            value = tenant().value("select directory.password_hash(:password)", {{"password", value}});
        }
        values += {column, value};
    }
    return values;
}

db::Params Form::parameters(const QByteArray& statement) const
{
    return collectValues(statement, {[this](const QByteArray& name) -> std::optional<db::Value> {
                             for (const Input& input : inputs_)
                                 if (input.field.column == name) return value(name);
                             for (const db::Param& param : given)
                                 if (param.name == name) return param.value;
                             if (loaded_ && loaded_->has(name)) return loaded_->text(name);
                             return {};
                         }});
}

bool Form::isEditable(const Field& field) const
{
    return !field.isReadOnly && (isNew_ || !field.isFixed);
}

void Form::showState()
{
    for (const Input& input : inputs_) {
        const bool editable = isEditable(input.field) && !input.field.isUntyped;
        for (QWidget* part : input.parts) {
            if (auto* edit = qobject_cast<QLineEdit*>(part))
                edit->setReadOnly(!editable);
            else
                part->setEnabled(editable);
            part->setFocusPolicy(editable ? Qt::StrongFocus : Qt::ClickFocus);
        }
        const bool isRequired = std::ranges::any_of(checks_, [&](const Check& check) {
            return check.column == input.field.column && input.field.type.kind != Field::Pick &&
                   check.required != Check::Nothing && (isNew_ || check.required == Check::Always);
        });
        const QString mark = QString("<font color='%1'>*</font> ").arg(ui::colour::warning.name());
        input.label->setText((isRequired && editable ? mark : QString()) + input.field.label);
    }
}

void Form::startNew()
{
    isNew_ = true;
    clear();
    showState();
}

void Form::clear()
{
    loaded_.reset();
    for (const Input& input : inputs_) {
        const Field& field = input.field;
        const bool isFirst = field.initial.isEmpty() && field.type.kind == Field::Pick;
        setValue(field.column, isFirst ? field.type.choices.value(0).code : field.initial);
    }
}

// A password is never shown: its box stays empty, which keeps the stored one.
void Form::load(const db::Row& row)
{
    isNew_ = false;
    loaded_ = row;
    for (Input& input : inputs_) {
        const bool isShown = input.field.type.kind != Field::Secret && row.has(input.field.column);
        setValue(input.field.column, isShown ? row.text(input.field.column) : QString());
        input.before = value(input.field.column);
    }
    showState();
}

void Form::focusFirst()
{
    for (const Input& input : inputs_)
        if (isEditable(input.field) && !input.field.isUntyped) return input.parts.first()->setFocus();
}

bool Form::check(const QList<Check>& checks) const
{
    for (const Check& check : checks) {
        QString message = check.message;
        try {
            if (check.holds(*this)) continue;
        } catch (const db::Error& error) {
            qWarning("check of %s: %s", check.column.constData(), error.what());
            message = "다시 시도해주십시오.";
        }
        if (!message.isEmpty()) ShowMsg(message);
        control(check.column)->setFocus();
        return false;
    }
    return true;
}

FormDialog::FormDialog(const char* name, const QString& title, const QList<Field>& fields,
                       const QList<Check>& checks, QWidget* parent)
    : QDialog(parent), form_(new Form(fields, checks))
{
    setObjectName(name);
    setWindowTitle(title);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(form_);
    setMinimumWidth(fontMetrics().height() * 26);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("확인", QDialogButtonBox::AcceptRole)->setObjectName("BtnOK");
    buttons->addButton("취소", QDialogButtonBox::RejectRole)->setObjectName("BtnCancel");
    rows->addWidget(buttons);
    connect(buttons, &QDialogButtonBox::accepted, this, &FormDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &FormDialog::reject);
}

void FormDialog::open(const char* statement, const db::Params& key)
{
    form_->given += key;
    if (std::ranges::all_of(key, [](const db::Param& part) { return part.value.isNull(); })) return;
    isReady_ = false;
    if (!IsServerConnected()) return;
    try {
        const db::Rows rows = tenant().query(statement, form_->parameters(statement));
        isReady_ = rows.size() == 1;
        if (isReady_) form_->load(rows.first());
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(objectName()), error.what());
    }
}

void FormDialog::accept()
{
    if (!isReady_) {
        ShowMsg("화면을 닫고 다시 시도해주십시오.");
        return;
    }
    if (form_->check() && IsServerConnected() && saveForm(*form_, save, failure)) QDialog::accept();
}

bool saveForm(Form& form, const std::function<bool(Form&)>& write, const QString& failure)
{
    try {
        db::Transaction transaction(tenant());
        if (!write(form)) return false;
        transaction.commit();
        return true;
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(form.window()->objectName()), error.what());
        if (!error.isDuplicate() || form.check()) ShowMsg(QString(failure).replace("%1", error.message()));
        return false;
    }
}
