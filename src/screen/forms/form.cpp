#include "screen/forms/form.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/pictures.h"
#include "platform/db/statement.h"
#include "platform/ui/busy.h"
#include "platform/ui/button.h"
#include "platform/ui/html_label.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/forms/field_input.h"
#include "screen/live_grid.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QScrollArea>

Check required(const char* column, const QString& message)
{
    const QByteArray name = column;
    return {name, [name](const Form& form) { return !form.isEmpty(name); }, message, Check::Always};
}

Check whenNew(Check check)
{
    check.holds = [holds = check.holds](const Form& form) { return !form.isNew() || holds(form); };
    if (check.required == Check::Always) check.required = Check::WhenNew;
    return check;
}

Check asking(Check check, const QByteArrayList& fields)
{
    if (!fields.isEmpty()) check.fields = fields;
    check.isQuestion = true;
    check.required = Check::Nothing;
    return check;
}

Check asking(const QString& question)
{
    return asking({{}, [](const Form&) { return false; }, question});
}

Check unique(const char* column, const QString& message, StoredRows::Among among)
{
    const QByteArray name = column;
    return {name,
            [name, among](const Form& form) {
                return !form.rows().isTaken(name, form.value(name), form.code(), among);
            },
            message,
            Check::Nothing,
            false,
            QByteArrayList{name}};
}

Check unique(const char* column, const QString& message, const char* statement)
{
    Check check = noRowIn(column, message, statement);
    check.fields = db::parameterNames(statement) << column;
    return check;
}

Check noRowIn(const char* field, const QString& message, const char* statement)
{
    return {field,
            [statement](const Form& form) {
                return tenant().query(statement, form.parameters(statement)).isEmpty();
            },
            message};
}

// -- Controls

Form::Form(const QList<Field>& fields, const QList<Check>& checks, QWidget* parent)
    : QWidget(parent), checks_(checks)
{
    build(fields);
}

Form::Form(const Stored& stored, const QList<Field>& fields, const QList<Check>& checks,
           const ValueSource& outer)
    : checks_(checks), stored_(stored), outer_(outer)
{
    build(fields);
}

void Form::build(const QList<Field>& fields)
{
    for (const Field& field : fields) {
        Input input{FieldInput::make(field), new QLabel};
        input.label->setBuddy(input.box->control());
        input.box->changed = [this, &field = input.box->field] {
            ui::keepInput(); // the next box is often typed into without a look
            follow(field.column, field.react);
            showState();
        };
        if (!field.suffix.isEmpty() && field.type.kind != Field::Tick)
            input.behind += new QLabel(field.suffix);
        for (const Field::Button& button : field.buttons)
            if (button.press)
                input.buttons += ui::makeButton(button.name, button.caption,
                                                [this, press = button.press] { press(*this); });
        for (QPushButton* button : input.buttons)
            input.behind += button;
        if (field.note) input.note = ui::htmlLabel();
        if (field.enter)
            for (QWidget* control : input.box->controls())
                control->installEventFilter(this);
        inputs_ += input;
    }

    auto* columns = new QHBoxLayout(this);
    QVBoxLayout* column = nullptr;
    for (qsizetype from = 0, to = 0; from < fields.size(); from = to) {
        do
            ++to;
        while (to < fields.size() && !fields[to].beginsGroup);
        if (!column || fields[from].beginsColumn) {
            columns->addLayout(column = new QVBoxLayout, 1);
            column->addStretch(1);
        }
        const QString& title = fields[from].groupTitle;
        QWidget* group = title.isEmpty() ? new QWidget : new QGroupBox(title);
        column->insertWidget(column->count() - 1, group);
        auto* grid = new QGridLayout(group);
        const int margin = title.isEmpty() ? 0 : 4;
        grid->setContentsMargins(margin, margin, margin, margin);
        arrange(*grid, from, to);
    }
    startNew();
}

void Form::dropMargins()
{
    layout()->setContentsMargins({});
}

void Form::arrange(QGridLayout& grid, qsizetype from, qsizetype to)
{
    const auto fieldAt = [this](qsizetype i) -> const Field& { return inputs_[i].box->field; };
    const auto isJoined = [&](qsizetype i) {
        return i < to && (fieldAt(i).isUnseen || (fieldAt(i).isBeside && fieldAt(i).label.isEmpty()));
    };
    grid.setVerticalSpacing(4);
    grid.setHorizontalSpacing(8);
    int row = -1, column = 0, columns = 0, wide = 0;
    for (qsizetype i = from; i < to;) {
        column = fieldAt(i).isBeside && i > from ? column + 2 : 0;
        if (column == 0) ++row;
        if (inputs_[i].note) grid.addWidget(inputs_[i].note, row++, 0, 1, -1);
        grid.addWidget(inputs_[i].label, row, column, Qt::AlignRight | Qt::AlignVCenter);
        auto* cell = new QHBoxLayout;
        cell->setSpacing(4);
        // Boxes are as wide as what they hold; one for long words takes what is left.
        bool isWide = false;
        for (const qsizetype first = i; i == first || isJoined(i); ++i) {
            const Input& input = inputs_[i];
            if (i > first) cell->addWidget(input.label);
            cell->addWidget(input.box);
            for (QWidget* widget : input.behind)
                cell->addWidget(widget);
            isWide |= input.box->isWide() && !input.box->field.isUnseen;
        }
        if (!isWide) cell->addStretch(1);
        const bool isLast = i == to || !fieldAt(i).isBeside;
        grid.addLayout(cell, row, column + 1, 1, isLast ? -1 : 1);
        if (!isLast && isWide) wide = column + 1;
        columns = std::max(columns, column + 1);
    }
    grid.setColumnStretch(wide ? wide : columns, 1);
}

QWidget* Form::scrolling()
{
    return ui::scrolling(*this);
}

const Form::Input* Form::find(const QByteArray& column) const
{
    for (const Input& input : inputs_)
        if (input.box->field.column == column) return &input;
    return nullptr;
}

const Form::Input& Form::input(const QByteArray& column) const
{
    if (const Input* input = find(column)) return *input;
    throw std::logic_error("the form has no field " + column.toStdString());
}

const QList<QWidget*>& Form::controls(const QByteArray& column) const
{
    return input(column).box->controls();
}

bool Form::eventFilter(QObject* control, QEvent* event)
{
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
    if (key != Qt::Key_Return && key != Qt::Key_Enter) return false;
    for (const Input& input : inputs_)
        if (input.box == control->parent() && isEditable(input.box->field)) input.box->field.enter(*this);
    return true;
}

void Form::focus(const QByteArray& column) const
{
    QWidget* control = this->control(column);
    if (QWidget* list = control->focusProxy()) return list->setFocus(); // which fills it
    control->setFocus();
    for (QWidget* around = parentWidget(); around; around = around->parentWidget())
        if (auto* area = qobject_cast<QScrollArea*>(around)) return area->ensureWidgetVisible(control);
}

void Form::focusFirst()
{
    for (const Input& input : inputs_)
        if (const Field& field = input.box->field;
            isEditable(field) && !field.isUntyped && (isNew_ || field.type.kind != Field::Secret))
            return focus(field.column);
}

bool Form::isWritten(const Field& field) const
{
    return !field.isReadOnly && (isNew_ || !field.isFixed);
}

bool Form::isToWrite(const Field& field) const
{
    if (!isWritten(field)) return false;
    if (isNew_ || field.company.isEmpty()) return isNew_ || hasChanged(field.column);
    return std::ranges::any_of(inputs_, [&](const Input& other) {
        return other.box->field.company == field.company && hasChanged(other.box->field.column);
    });
}

bool Form::isClosed(const Field& field) const
{
    return (field.isClosed && field.isClosed(*this)) || (field.isHidden && field.isHidden(*this));
}

bool Form::isEditable(const Field& field) const
{
    return !isViewOnly_ && isWritten(field) && !isClosed(field);
}

void Form::setViewOnly(bool viewOnly)
{
    isViewOnly_ = viewOnly;
    showState();
}

void Form::showState()
{
    for (Input& input : inputs_) {
        const Field& field = input.box->field;
        const bool isOpen = isEditable(field), isTyped = isOpen && !field.isUntyped;
        // Only when it differs: a screen may have closed a control by hand.
        if (std::exchange(input.isTyped, isTyped) != isTyped) input.box->setEditable(isTyped);
        for (QWidget* button : input.buttons)
            button->setEnabled(field.isReadOnly ? !isViewOnly_ && !isClosed(field) : isOpen);
        if (input.note) input.note->setText(field.note(*this));
        if (field.isHidden || field.isUnseen)
            for (QWidget* widget : QList<QWidget*>{input.label, input.box} + input.behind)
                widget->setHidden(field.isUnseen || field.isHidden(*this));

        const bool isRequired = std::ranges::any_of(checks_, [&](const Check& check) {
            return check.column == field.column && field.type.kind != Field::Pick &&
                   check.required != Check::Nothing && (isNew_ || check.required == Check::Always);
        });
        const QString mark = QString("<font color='%1'>*</font> ").arg(ui::colour::warning.name());
        const bool isMarked = isRequired && isTyped && !field.label.isEmpty();
        input.label->setTextFormat(isMarked ? Qt::RichText : Qt::PlainText);
        input.label->setText(isMarked ? mark + field.label.toHtmlEscaped() : field.label);
    }
}

// -- Values

QString Form::value(const QByteArray& column) const
{
    const Input& input = this->input(column);
    return input.read && input.box->text() == input.before ? *input.read : input.box->value();
}

bool Form::isEmpty(const QByteArray& column) const
{
    const FieldInput& box = *input(column).box;
    const QString value = (box.field.type.kind == Field::Number ? box.text() : this->value(column)).trimmed();
    return value.isEmpty() || value == "--"; // a telephone number without digits
}

db::Decimal Form::number(const QByteArray& column) const
{
    return db::Decimal::parse(value(column)).value_or(db::Decimal());
}

void Form::setValue(const QByteArray& column, const QString& value)
{
    FieldInput* box = input(column).box;
    const QString before = box->text();
    box->setText(value);
    if (box->text() != before) follow(column);
    showState();
}

void Form::setUnit(const QByteArray& column, const QString& words)
{
    static_cast<QLabel*>(input(column).behind.first())->setText(words);
}

const Choices& Form::choices(const QByteArray& column) const
{
    return input(column).box->choices();
}

std::optional<Choice> Form::chosen(const QByteArray& column) const
{
    const Choices& offered = choices(column);
    const auto choice = std::ranges::find(offered, value(column), &Choice::code);
    return choice == offered.end() ? std::nullopt : std::optional(*choice);
}

void Form::setChoices(const QByteArray& column, const Choices& choices)
{
    input(column).box->setChoices(choices);
    follow(column);
}

bool Form::offerAgain(const QByteArray& column)
{
    requireServer(); // else nothing would be offered
    FieldInput& box = *input(column).box;
    const QString code = box.text();
    const auto isOffered = [&] { return std::ranges::count(box.choices(), code, &Choice::code) > 0; };
    const bool isStored = !code.isEmpty() && !isOffered(); // and stays, though it is none of them
    box.setChoices(box.field.offer(*this));
    if (!isStored && !isOffered()) return follow(column), false;
    box.setText(code);
    for (const Input& after : inputs_)
        if (after.box->field.above == column) offerAgain(after.box->field.column);
    return true;
}

// Reads what depends on a field. While that fails, nothing is saved.
void Form::follow(const QByteArray& column, const Field::Reaction& react)
{
    try {
        for (const Input& input : inputs_) {
            const Field& field = input.box->field;
            if (field.above != column) continue;
            requireServer(); // else nothing would be offered
            setChoices(field.column, field.offer(*this));
        }
        if (react) react(*this);
        unread_.removeAll(column);
    } catch (const db::Error&) {
        unread_ += column;
        throw;
    }
}

static FileInput& asFile(FieldInput* box)
{
    return dynamic_cast<FileInput&>(*box);
}

QString Form::file(const QByteArray& column) const
{
    return asFile(input(column).box).path();
}

void Form::chooseFile(const QByteArray& column, const QString& path)
{
    asFile(input(column).box).choose(path);
}

void Form::showPicture(const QByteArray& column, const QImage& picture)
{
    asFile(input(column).box).showPicture(picture);
}

QString Form::expand(QString text) const
{
    return grid::expand(text, [this](const QByteArray& column) {
        const bool isShown = has(column) && input(column).box->field.type.kind != Field::Secret;
        return isShown ? std::optional(value(column)) : std::nullopt;
    });
}

bool Form::hasChanged(const QByteArray& column) const
{
    const Input& input = this->input(column);
    const auto* file = dynamic_cast<const FileInput*>(input.box);
    return input.box->text() != input.before || (file && !file->path().isEmpty());
}

bool Form::hasChanges() const
{
    return !isViewOnly_ && std::ranges::any_of(inputs_, [this](const Input& input) {
        const Field& field = input.box->field;
        return !field.isReadOnly && !field.isListing && hasChanged(field.column);
    });
}

db::Params Form::values(const QByteArray& part) const
{
    db::Params values;
    for (const Input& input : inputs_) {
        const Field& field = input.box->field;
        if (field.part != part || !isToWrite(field)) continue;
        if (field.joining == Field::InColumns)
            for (int i = 0; i < field.partLengths.size(); ++i)
                values += {field.column + QByteArray::number(i + 1), input.box->text().section('-', i, i)};
        else if (field.type.kind != Field::Secret)
            values += {field.column, input.box->toStore()};
        else if (const QString password = input.box->text(); !password.isEmpty())
            values += {field.column,
                       tenant().value("select directory.password_hash(:password)", {{"password", password}})};
    }
    return values;
}

std::optional<db::Value> Form::named(const QByteArray& name) const
{
    if (stored_ && name == stored_->code && (!code_.isEmpty() || !has(name))) return code_;
    if (has(name)) return value(name);
    for (const db::Param& param : given)
        if (param.name == name) return param.value;
    if (loaded_ && loaded_->has(name)) return loaded_->text(name);
    if (const QByteArray field = name.mid(4); name.startsWith("old_") && has(field))
        return loaded_ && loaded_->has(field) ? loaded_->text(field) : QString();
    return outer_ ? outer_(name) : std::nullopt;
}

db::Params Form::parameters(const QByteArray& statement) const
{
    return collectValues(statement, {[this](const QByteArray& name) { return named(name); }});
}

qint64 Form::exec(const QByteArray& statement) const
{
    return tenant().exec(statement, parameters(statement));
}

Choices Form::choicesOf(const QByteArray& statement, const QString& first) const
{
    return ::choicesOf(statement, parameters(statement), first);
}

// -- Rows

void Form::startNew()
{
    isNew_ = true;
    clear();
}

void Form::startNext()
{
    isNew_ = true;
    clear(true);
}

void Form::clear(bool keeps)
{
    loaded_.reset();
    code_.clear();
    unread_.clear();
    for (Input& input : inputs_) {
        const Field& field = input.box->field;
        const QString last = input.box->text();
        input.read.reset();
        if (field.offer) input.box->setChoices(field.offer(*this));
        input.box->reset();
        if (isNew_ && stored_ && outer_ && stored_->parents.contains(field.column))
            if (const auto parent = outer_(field.column); parent && !parent->isNull())
                input.box->setText(QString::fromUtf8(parent->text()));
        if (keeps && field.isKept &&
            (field.type.kind != Field::Pick || std::ranges::count(input.box->choices(), last, &Choice::code)))
            input.box->setText(last);
        input.before = input.box->text();
    }
    showState();
    emit shown();
    countAsRead();
}

static QString partsIn(const db::Row& row, const Field& field)
{
    QStringList parts;
    for (int i = 1; i <= field.partLengths.size(); ++i)
        parts += row.text(field.column + QByteArray::number(i));
    return parts.join('-');
}

// A password is never shown: its box stays empty, which keeps the stored one.
void Form::load(const db::Row& row)
{
    isNew_ = false;
    loaded_ = row;
    unread_.clear();
    code_ = stored_ ? row.text(stored_->code) : QString();
    for (Input& input : inputs_) {
        const Field& field = input.box->field;
        const bool isShown =
            field.type.kind != Field::Secret && row.has(field.column) && !row.isNull(field.column);
        const bool isPicture = isShown && field.type.kind == Field::Picture && field.part.isEmpty();
        const QString text = isPicture ? "이미지 있음" : isShown ? row.text(field.column) : QString();
        input.read.reset();
        if (field.offer) input.box->setChoices(field.offer(*this));
        input.box->setText(field.joining == Field::InColumns ? partsIn(row, field) : text);
        if (isPicture) showPicture(field.column, DecodePicture(row.bytes(field.column)));
        input.before = input.box->text();
        if (field.type.kind != Field::Words && field.partLengths.isEmpty()) input.read = text;
    }
    showState();
    emit shown();
    countAsRead();
}

void Form::countAsRead()
{
    for (Input& input : inputs_) {
        const QString text = input.box->text();
        if (std::exchange(input.before, text) != text) input.read.reset();
    }
}

// -- Saving

bool Form::holds(const Check& check) const
{
    return (has(check.column) && isClosed(input(check.column).box->field)) || check.holds(*this);
}

bool Form::check() const
{
    for (const Input& input : inputs_)
        if (!input.box->isSound()) {
            focus(input.box->field.column);
            return false;
        }
    if (!unread_.isEmpty()) {
        const QByteArray column = unread_.last();
        input(column).box->changed();
        focus(column);
        ShowMsg("이 항목에 딸린 내용을 다시 읽었습니다.\r확인 후 저장해주십시오.");
        return false;
    }
    return check(checksDue());
}

QList<Check> Form::checksDue() const
{
    const auto isTouched = [this](const QByteArray& field) { return has(field) && hasChanged(field); };
    QList<Check> due = checks_;
    due.removeIf([&](const Check& check) {
        return !isNew_ && !check.fields.isEmpty() && std::ranges::none_of(check.fields, isTouched);
    });
    return due;
}

bool Form::check(const QList<Check>& checks) const
{
    for (const Check& check : checks) {
        try {
            IsServerConnected(false); // else a check that asks the database fails each time
            if (holds(check)) continue;
            const QString message = expand(check.message);
            if (check.isQuestion && !message.isEmpty() && agrees(message)) continue;
            if (!check.isQuestion && !message.isEmpty()) ShowMsg(message);
        } catch (const db::Error& error) {
            ShowFailure("다시 시도해주십시오.", error);
        }
        if (has(check.column)) focus(check.column);
        return false;
    }
    return true;
}

// A row is found under the parents with which it was read, whatever its fields say now.
StoredRows Form::rows() const
{
    return StoredRows(stored_.value(), [this](const QByteArray& name) -> std::optional<db::Value> {
        if (loaded_ && stored_->parents.contains(name) && loaded_->has(name)) return loaded_->text(name);
        return named(name);
    });
}

bool Form::save(const SaveTexts& texts, const std::function<bool(Form&)>& write)
{
    if (isViewOnly_ || (stored_ && !rows().mayWrite(code_)) || !check() || !IsServerConnected()) return false;
    const auto textOf = [this](const QString& ofNew, const QString& ofChanged) {
        return isNew_ || ofChanged.isEmpty() ? ofNew : ofChanged;
    };
    QList<Check> again = checksDue();
    again.removeIf([](const Check& check) { return check.isQuestion; });
    const QString code = code_;
    // Nobody is told anything while the lock is held.
    try {
        if (stored_ && stored_->beforeSave && !stored_->beforeSave(*this)) return false;
        db::Transaction transaction(tenant());
        stored_ ? rows().lock() : lockOwner(GetFranchiseIdx());
        for (const Check& check : again) {
            if (holds(check)) continue;
            if (has(check.column)) focus(check.column);
            throw Refusal(expand(check.message));
        }
        if (!write(*this)) return false;
        transaction.commit();
    } catch (const Refusal& refusal) {
        code_ = code;
        if (!refusal.message().isEmpty()) ShowMsg(refusal.message());
        return false;
    } catch (const db::Error& error) {
        code_ = code;
        // A unique key has stopped the slower of two users: the check that no longer holds speaks.
        if (!error.isDuplicate() || check(again))
            ShowFailure(expand(textOf(texts.failed, texts.changeFailed)), error);
        return false;
    }
    if (const QString done = textOf(texts.done, texts.changeDone); !done.isEmpty()) ShowMsg(expand(done));
    return true;
}

bool Form::save(const SaveTexts& texts)
{
    return save(texts, [](Form& form) {
        form.writeStored();
        return true;
    });
}

void Form::writeStored()
{
    const Stored& stored = stored_.value();
    if (stored.write) {
        code_ = stored.write(*this);
    } else if (isNew_) {
        db::Params row = values();
        row.removeIf([&](const db::Param& param) { return param.name == stored.code; });
        if (stored.codes.by == CodeRule::User || stored.codes.by == CodeRule::Proposed)
            row += {stored.code, value(stored.code)};
        code_ = rows().insert(row);
    } else {
        rows().update(code_, values());
        if (has(stored.code) && hasChanged(stored.code)) code_ = value(stored.code);
    }
    if (stored.alsoSave) stored.alsoSave(*this);
}
