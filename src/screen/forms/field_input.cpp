#include "screen/forms/field_input.h"

#include "common/choices.h"
#include "common/pictures.h"
#include "components/jov_utils.h"
#include "platform/ui/button.h"
#include "platform/ui/date_edit.h"
#include "platform/ui/message.h"
#include "platform/ui/tick_combo.h"
#include "platform/ui/typing.h"
#include "platform/ui/watch.h"
#include "screen/forms/part_boxes.h"

#include <QCheckBox>
#include <QFileDialog>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QRadioButton>
#include <QRegularExpression>
#include <QStyle>

FieldInput::FieldInput(const Field& field) : field(field), choices_(field.type.choices)
{
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(4);
}

void FieldInput::place(QWidget* control, const QString& suffix)
{
    control->setObjectName(field.object + suffix);
    if (field.width > 0) control->setMinimumWidth(field.width);
    layout()->addWidget(control);
    controls_ += control;
}

void FieldInput::setEditable(bool editable)
{
    for (QWidget* control : controls_) {
        if (qobject_cast<QLineEdit*>(control) || qobject_cast<QPlainTextEdit*>(control))
            control->setProperty("readOnly", !editable);
        else
            control->setEnabled(editable);
        control->setFocusPolicy(editable ? Qt::StrongFocus : Qt::ClickFocus);
        if (control->testAttribute(Qt::WA_WState_Polished)) { // it would keep the colour of its first state
            control->style()->unpolish(control);
            control->style()->polish(control);
        }
    }
}

namespace {

// The first click selects the whole, as Tab does.
void selectByClick(QWidget* box, QLineEdit* line)
{
    const auto isEntered = std::make_shared<bool>(false);
    ui::onEvent(box, QEvent::FocusIn, [=](QEvent& event) {
        *isEntered = static_cast<QFocusEvent&>(event).reason() == Qt::MouseFocusReason;
    });
    ui::watch(line, [=](QEvent& event) {
        const bool isClick =
            event.type() == QEvent::MouseButtonRelease || event.type() == QEvent::ContextMenu;
        if (isClick && std::exchange(*isEntered, false) && !line->hasSelectedText()) line->selectAll();
        return false;
    });
}

class LinesInput : public FieldInput {
  protected:
    using FieldInput::FieldInput;
    QLineEdit* addLine(int length, const QString& suffix = {})
    {
        auto* edit = add(new QLineEdit, suffix);
        if (length > 0 && length <= 20)
            edit->setFixedWidth(std::max(
                field.width, fontMetrics().horizontalAdvance('0') * std::max(length, 4) * 5 / 4 + 20));
        return edit;
    }
    QLineEdit* line(int index = 0) const { return static_cast<QLineEdit*>(controls_[index]); }
    void put(const QString& text, int index = 0)
    {
        line(index)->setText(text);
        line(index)->setCursorPosition(0);
    }
};

struct WordsInput : LinesInput {
    explicit WordsInput(const Field& field) : LinesInput(field)
    {
        addLine(field.type.limit);
        if (field.type.kind == Field::Secret) {
            line()->setEchoMode(QLineEdit::Password);
            ui::typeOver(line());
        }
        if (field.isLatin) TJovUtils::SetKorOrEng(false, line());
        if (field.isRight) line()->setAlignment(Qt::AlignRight);
        connect(line(), &QLineEdit::textEdited, this, [this] {
            // At the limit Qt takes half an emoji.
            const QString typed = line()->text().left(line()->cursorPosition());
            if (!typed.isEmpty() && typed.back().isHighSurrogate()) return line()->backspace();
            static const QRegularExpression breaks(R"(\R|\t)");
            replace(breaks, " "); // pasted ones would be stored unseen
            if (const QString& signs = this->field.alphabet; !signs.isEmpty())
                replace(QRegularExpression("(?!" + signs + ")."), {}); // the dashes of a telephone number
            changed();
        });
    }
    void replace(const QRegularExpression& signs, const QString& by)
    {
        QString text = line()->text();
        if (!text.contains(signs)) return;
        const qsizetype caret = text.left(line()->cursorPosition()).replace(signs, by).size();
        line()->setText(text.replace(signs, by));
        line()->setModified(true);
        line()->setCursorPosition(int(caret));
    }
    QString text() const override
    {
        const QString text = field.isUntrimmed ? line()->text() : line()->text().trimmed();
        return field.isCapitals ? text.toUpper() : text;
    }
    void setText(const QString& text) override
    {
        // What is stored already is never cut.
        if (field.type.limit > 0 && !isHidden())
            line()->setMaxLength(std::max(field.type.limit, int(text.size())));
        put(text);
    }
    bool isHidden() const { return line()->echoMode() == QLineEdit::Password; }
    // Cut unseen, a password would never fit again. One that the program proposes may be longer.
    bool isSound() override
    {
        if (!isHidden() || field.type.limit == 0 || text().size() <= field.type.limit ||
            !line()->isModified())
            return true;
        ShowMsg(QString("최대 %1자리까지 가능합니다.").arg(field.type.limit));
        line()->selectAll(); // it is typed anew
        return false;
    }
};

// Takes any key, and is judged as a whole. Its limit counts the digits before the point.
class NumberInput : public LinesInput {
  public:
    explicit NumberInput(const Field& field)
        : LinesInput(field), digits_(field.type.limit > 0 ? field.type.limit : 10)
    {
        addLine(0)->setFixedWidth(
            fontMetrics().horizontalAdvance('0') * (std::max(digits_, 4) + field.places + 1) + 20);
        line()->setAlignment(Qt::AlignRight);
        line()->setInputMethodHints(Qt::ImhFormattedNumbersOnly);
        line()->installEventFilter(this);
        connect(line(), &QLineEdit::textEdited, this, [this] {
            exact_.clear();
            changed();
        });
    }
    QString text() const override
    {
        if (!exact_.isEmpty()) return exact_;
        const auto number = ui::typedNumber(line()->text());
        return number ? number->toString() : line()->text().trimmed();
    }
    QString value() const override { return text().isEmpty() && !field.isOptional ? "0" : text(); }
    void setText(const QString& text) override
    {
        display(text, line()->hasFocus());
        sound_ = this->text();
    }
    bool isSound() override
    {
        const auto fault = this->fault();
        if (fault) ShowMsg(QString("숫자를 확인해주십시오.\r" + *fault).trimmed());
        return !fault;
    }
    void setEditable(bool editable) override
    {
        if (!editable && fault()) setText(QString(sound_)); // nobody could mend it
        LinesInput::setEditable(editable);
    }

  protected:
    // No commas while it is typed in: a further digit would put them out of place.
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() != QEvent::FocusIn && event->type() != QEvent::FocusOut) return false;
        const auto& focus = static_cast<QFocusEvent&>(*event);
        const bool isAside =
            focus.reason() == Qt::ActiveWindowFocusReason || focus.reason() == Qt::PopupFocusReason;
        if (fault() || line()->isReadOnly() || (isAside && focus.lostFocus())) return false;
        const bool isSelected = focus.gotFocus() && line()->hasSelectedText();
        if (focus.lostFocus() || line()->text().contains(',') || !exact_.isEmpty())
            display(text(), focus.gotFocus());
        if (isSelected) line()->selectAll();
        sound_ = text();
        return false;
    }

  private:
    void display(const QString& text, bool isTypedIn)
    {
        const auto number = db::Decimal::parse(text);
        const bool isWhole = number && field.isShownWhole && !isTypedIn;
        exact_ = isWhole ? number->toString() : QString();
        QString shown = !number     ? text
                        : isTypedIn ? number->toString()
                                    : (isWhole ? number->rounded(0) : *number).toString(-1);
        if (number && shown.contains('.')) shown.remove(QRegularExpression(R"(\.?0*$)"));
        put(shown);
    }
    // What the program has put here is never one.
    std::optional<QString> fault() const
    {
        if (text().isEmpty() || text() == sound_) return {};
        const auto number = ui::typedNumber(line()->text());
        if (!number) return QString();
        if (*number < 0 && !field.isSigned) return "음수는 입력할 수 없습니다.";
        if (*number != number->rounded(field.places))
            return field.places ? QString("소수점 이하 %1자리까지 입력할 수 있습니다.").arg(field.places)
                                : "소수는 입력할 수 없습니다.";
        if (QString::number(std::abs(number->toInteger())).size() > digits_)
            return QString("%1자리까지 입력할 수 있습니다.").arg(digits_);
        return {};
    }

    const int digits_;
    QString sound_; // the last text without a fault
    QString exact_; // what is shown whole
};

// A telephone number, or any other in parts. Boxes are numbered from 1.
class PartsInput : public LinesInput {
  public:
    explicit PartsInput(const Field& field)
        : LinesInput(field),
          isPlainPhone_(field.partLengths.isEmpty()),
          hasDashes_(isPlainPhone_ || field.joining != Field::InOnePiece),
          lengths_(isPlainPhone_ ? QList{4, 4, 4} : field.partLengths)
    {
        QList<QLineEdit*> boxes;
        for (int i = 0; i < lengths_.size(); ++i) {
            if (i > 0) layout()->addWidget(new QLabel("-"));
            boxes += addLine(lengths_[i], QString::number(i + 1));
            boxes.last()->setInputMethodHints(Qt::ImhDigitsOnly);
            selectByClick(boxes.last(), boxes.last());
        }
        new PartBoxes(boxes, lengths_, field);
        for (QLineEdit* box : boxes)
            connect(box, &QLineEdit::textEdited, this, [this] { changed(); });
    }
    QString text() const override
    {
        QStringList parts;
        for (int i = 0; i < lengths_.size(); ++i)
            parts += line(i)->text().leftJustified(hasDashes_ ? 0 : lengths_[i]);
        if (!hasDashes_) return parts.join("").remove(QRegularExpression(" +$"));
        if (isPlainPhone_ && parts[2].isEmpty() && !parts[1].isEmpty()) parts.removeLast(); // 1588-1234
        return parts.join('-');
    }
    // The last box gets all that is left.
    void setText(const QString& text) override
    {
        static const QRegularExpression dash(R"(\s*-\s*|\s+)");
        qsizetype from = 0;
        for (int i = 0; i < lengths_.size(); from += lengths_[i++]) {
            const bool isLast = i + 1 == lengths_.size();
            put(hasDashes_ || text.contains('-') ? text.trimmed().section(dash, i, isLast ? -1 : i)
                                                 : text.mid(from, isLast ? -1 : lengths_[i]).trimmed(),
                i);
        }
    }

  private:
    const bool isPlainPhone_, hasDashes_;
    const QList<int> lengths_;
};

struct MemoInput : FieldInput {
    explicit MemoInput(const Field& field) : FieldInput(field), edit(add(new QPlainTextEdit))
    {
        edit->setTabChangesFocus(true);
        edit->setFixedHeight(fontMetrics().lineSpacing() * field.height + 12);
        connect(edit, &QPlainTextEdit::textChanged, this, [this] {
            const QString text = edit->toPlainText();
            if (const qsizetype over = text.size() - limit; this->field.type.limit && over > 0) {
                const QSignalBlocker quiet(edit);
                QTextCursor typed = edit->textCursor();
                int end = std::max(0, int(typed.position() - over));
                if (text[end].isLowSurrogate()) --end; // else half an emoji stays
                typed.setPosition(end, QTextCursor::KeepAnchor);
                typed.removeSelectedText();
            }
            changed();
        });
    }
    QString text() const override
    {
        return field.isUntrimmed ? edit->toPlainText() : edit->toPlainText().trimmed();
    }
    void setText(const QString& text) override
    {
        const QSignalBlocker quiet(edit);
        limit = std::max(qsizetype(field.type.limit), text.size());
        edit->setPlainText(text);
    }
    QPlainTextEdit* edit;
    qsizetype limit = 0;
};

// A code that isn't offered shows no choice, and stays until another one is chosen.
struct PickInput : FieldInput {
    explicit PickInput(const Field& field) : FieldInput(field), combo(add(new QComboBox))
    {
        combo->setSizeAdjustPolicy(QComboBox::AdjustToContents);
        PickInput::setChoices(choices_);
        connect(combo, &QComboBox::activated, this, [this] {
            if (std::exchange(code, text()) != text() || this->field.isChosenAgain) changed();
        });
    }
    QString text() const override
    {
        return combo->currentIndex() < 0 ? code : combo->currentData().toString();
    }
    void setText(const QString& text) override
    {
        code = text;
        combo->setCurrentIndex(combo->findData(text));
    }
    void reset() override { setText(field.initial.isEmpty() ? choices_.value(0).code : field.initial); }
    void setChoices(const Choices& choices) override
    {
        choices_ = choices;
        FillCombo(combo, choices);
        setText(choices.value(0).code);
        combo->setFixedWidth(field.width > 0 ? field.width
                             : field.offer   ? 140
                                             : std::min(combo->sizeHint().width(), 260));
    }
    QComboBox* combo;
    QString code;
};

// Boxes are numbered from 1, unless there is only one.
class BoxesInput : public FieldInput {
  protected:
    using FieldInput::FieldInput;
    template<class Box>
    void addBoxes()
    {
        for (int i = 0; i < choices_.size(); ++i) {
            auto* box =
                add(new Box(choices_[i].text), choices_.size() > 1 ? QString::number(i + 1) : QString());
            box->setFixedWidth(box->sizeHint().width());
            connect(box, &Box::clicked, this, [this] { changed(); });
        }
    }
    QAbstractButton* box(int index) const { return static_cast<QAbstractButton*>(controls_[index]); }
};

struct RadioInput : BoxesInput {
    explicit RadioInput(const Field& field) : BoxesInput(field) { addBoxes<QRadioButton>(); }
    QString text() const override
    {
        for (int i = 0; i < choices_.size(); ++i)
            if (box(i)->isChecked()) return choices_[i].code;
        return {};
    }
    void setText(const QString& text) override
    {
        for (int i = 0; i < choices_.size(); ++i) {
            box(i)->setAutoExclusive(false); // else the last one could not be cleared
            box(i)->setChecked(choices_[i].code == text);
            box(i)->setAutoExclusive(true);
        }
    }
    void reset() override { setText(field.initial.isEmpty() ? choices_.value(0).code : field.initial); }
};

struct TicksInput : BoxesInput {
    explicit TicksInput(const Field& field) : BoxesInput(field), codes(field.tickCodes)
    {
        if (field.type.kind == Field::Tick) {
            choices_ = {{"", field.suffix}};
            if (codes.on.isEmpty()) codes = {"Y", "N"};
        }
        addBoxes<QCheckBox>();
    }
    QString text() const override
    {
        QStringList parts;
        for (int i = 0; i < choices_.size(); ++i)
            if (!codes.on.isEmpty())
                parts += box(i)->isChecked() ? codes.on : codes.off;
            else if (box(i)->isChecked())
                parts += choices_[i].code;
        return parts.join(codes.on.isEmpty() ? "," : "");
    }
    void setText(const QString& text) override
    {
        const qsizetype width = codes.on.size();
        for (int i = 0; i < choices_.size(); ++i)
            box(i)->setChecked(width ? text.mid(i * width, width) == codes.on
                                     : text.split(',').contains(choices_[i].code));
    }
    Field::TickCodes codes;
};

struct TickListInput : FieldInput {
    explicit TickListInput(const Field& field) : FieldInput(field), combo(add(new ui::TickCombo))
    {
        TickListInput::setChoices(choices_);
        connect(combo, &ui::TickCombo::ticksChanged, this, [this] { changed(); });
    }
    QString text() const override { return combo->ticked().join(','); }
    void setText(const QString& text) override { combo->setTicked(text.split(',', Qt::SkipEmptyParts)); }
    void setChoices(const Choices& choices) override
    {
        choices_ = choices;
        combo->clear();
        for (const Choice& choice : choices)
            combo->addEntry(choice.text, choice.code);
    }
    ui::TickCombo* combo;
};

struct DateInput : FieldInput {
    explicit DateInput(const Field& field) : FieldInput(field), edit(add(new ui::DateEdit))
    {
        edit->setFixedWidth(edit->sizeHint().width());
        edit->mayBeEmpty = field.isOptional;
        connect(edit, &ui::DateEdit::dayEntered, this, [this] { changed(); });
    }
    QString format() const { return field.format.isEmpty() ? "yyyy-MM-dd" : field.format; }
    QString text() const override { return edit->day().toString(format()); }
    void setText(const QString& text) override
    {
        edit->setDay(QDate::fromString(text.left(format().size()), format()));
    }
    bool isSound() override { return edit->finishTyping(); }
    void reset() override
    {
        const bool isToday = field.initial.isEmpty() && !field.isOptional;
        setText(isToday ? QDate::currentDate().toString(format()) : field.initial);
    }
    ui::DateEdit* edit;
};

// Keeps whatever is typed: "0600" and "6:00" are 06:00. A QTimeEdit would put the digits into one of its
// parts.
class TimeEdit : public QAbstractSpinBox {
  public:
    explicit TimeEdit(const QString& shape) : shape_(shape)
    {
        setInputMethodHints(Qt::ImhDigitsOnly);
        setFixedWidth(fontMetrics().horizontalAdvance(shape) + 36);
        selectByClick(this, lineEdit());
        connect(lineEdit(), &QLineEdit::textEdited, this, [this] { changed(); });
    }
    std::function<void()> changed;

    QTime time() const { return ui::typedTime(text()); }
    void setTime(QTime time)
    {
        lineEdit()->setText(time.toString(shape_));
        lineEdit()->setCursorPosition(0);
    }
    void stepBy(int steps) override
    {
        if (!time().isValid()) return;
        const int caret = lineEdit()->hasSelectedText() ? 0 : lineEdit()->cursorPosition();
        setTime(time().addSecs(steps * (caret <= 2 ? 3600 : caret <= 5 ? 60 : 1)));
        lineEdit()->setCursorPosition(caret);
        changed();
    }

  protected:
    StepEnabled stepEnabled() const override { return StepUpEnabled | StepDownEnabled; }
    void focusOutEvent(QFocusEvent* event) override
    {
        QAbstractSpinBox::focusOutEvent(event);
        if (event->reason() != Qt::ActiveWindowFocusReason && time().isValid()) setTime(time());
    }

  private:
    const QString shape_;
};

struct TimeInput : FieldInput {
    explicit TimeInput(const Field& field)
        : FieldInput(field), edit(add(new TimeEdit(format().contains("ss") ? "HH:mm:ss" : "HH:mm")))
    {
        edit->changed = [this] { changed(); };
    }
    QString format() const { return field.format.isEmpty() ? "HH:mm" : field.format; }
    QString text() const override
    {
        return edit->time().isValid() ? edit->time().toString(format()) : edit->text();
    }
    void setText(const QString& text) override
    {
        const QTime time = QTime::fromString(text.left(format().size()), format());
        edit->setTime(sound = time.isValid() ? time : QTime(0, 0));
    }
    bool isSound() override
    {
        if (!edit->time().isValid() && !edit->isEnabled()) edit->setTime(sound); // nobody could mend it
        if (edit->time().isValid()) return true;
        ShowMsg("시간을 올바르게 입력하세요.");
        edit->selectAll();
        return false;
    }
    TimeEdit* edit;
    QTime sound;
};

} // namespace

FileInput::FileInput(const Field& field) : FieldInput(field)
{
    if (field.type.kind == Field::Picture) {
        preview_ = new QLabel;
        preview_->setObjectName(field.object + "Preview");
        preview_->setFrameShape(QFrame::StyledPanel);
        preview_->setAlignment(Qt::AlignCenter);
        const int height = fontMetrics().lineSpacing() * field.height + 12;
        preview_->setFixedSize(height * 4 / 3, height);
        layout()->addWidget(preview_);
    }
    name_ = add(new QLineEdit);
    name_->setReadOnly(true);
    name_->setMinimumWidth(std::max(field.width, 110));
    name_->setFocusPolicy(Qt::ClickFocus);
    const auto addButton = [&](const char* suffix, const QString& caption,
                               const std::function<void()>& press) {
        const QByteArray name = field.object + suffix;
        const Field::Button button = field.buttons.value(buttons_.size(), {name, caption, {}});
        buttons_ += ui::makeButton(button.name, button.caption, press);
        layout()->addWidget(buttons_.last());
        if (button.caption.isEmpty()) buttons_.last()->hide();
    };
    addButton("Choose", "선택", [this] {
        const QString title = preview_ ? this->field.label : "첨부파일 선택";
        const QString path = QFileDialog::getOpenFileName(this, title, {}, this->field.files.filter);
        if (!path.isEmpty()) choose(path);
    });
    addButton("Clear", "삭제", [this] {
        setText({});
        changed();
    });
}

QString FileInput::text() const
{
    return name_->text();
}

void FileInput::setText(const QString& text)
{
    path_.clear();
    picture_.clear();
    name_->setText(text);
    if (preview_) preview_->clear();
}

db::Value FileInput::toStore() const
{
    if (!preview_) return text();
    return picture_.isEmpty() ? db::Value() : db::Value(picture_);
}

void FileInput::setEditable(bool editable)
{
    for (QWidget* button : buttons_)
        button->setEnabled(editable);
}

void FileInput::choose(const QString& path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return ShowMsg("파일을 열 수 없습니다.");
    if (field.files.most > 0 && file.size() > field.files.most) return ShowMsg(field.files.tooLarge);
    const QByteArray bytes = preview_ ? file.readAll() : QByteArray();
    const QImage picture = DecodePicture(bytes);
    if (preview_ && picture.isNull()) return ShowMsg("이미지 파일이 아닙니다.");
    setText(QFileInfo(path).fileName());
    path_ = path;
    picture_ = bytes;
    showPicture(picture);
    changed();
}

void FileInput::showPicture(const QImage& picture)
{
    if (!preview_) return;
    if (picture.isNull()) return preview_->clear();
    preview_->setPixmap(QPixmap::fromImage(
        picture.scaled(preview_->contentsRect().size(), Qt::KeepAspectRatio, Qt::SmoothTransformation)));
}

FieldInput* FieldInput::make(const Field& field)
{
    switch (field.type.kind) {
    case Field::Words:
    case Field::Secret:
        if (!field.partLengths.isEmpty()) return new PartsInput(field);
        return new WordsInput(field);
    case Field::Number:
        return new NumberInput(field);
    case Field::Pick:
        return new PickInput(field);
    case Field::Radio:
        return new RadioInput(field);
    case Field::Tick:
    case Field::Ticks:
        return new TicksInput(field);
    case Field::TickList:
        return new TickListInput(field);
    case Field::Phone:
        return new PartsInput(field);
    case Field::Date:
        return new DateInput(field);
    case Field::Time:
        return new TimeInput(field);
    case Field::Memo:
        return new MemoInput(field);
    case Field::File:
    case Field::Picture:
        return new FileInput(field);
    }
    Q_UNREACHABLE();
}
