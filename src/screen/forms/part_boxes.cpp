#include "screen/forms/part_boxes.h"

#include "platform/ui/message.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QRegularExpression>

PartBoxes::PartBoxes(const QList<QLineEdit*>& boxes, const QList<int>& lengths, const Field& field)
    : QObject(boxes.first()),
      boxes_(boxes),
      lengths_(lengths),
      isPhone_(field.type.kind == Field::Phone),
      isLeftWhenFull_(field.isLeftWhenFull),
      before_(boxes.size(), QString())
{
    for (int i = 0; i < boxes.size(); ++i) {
        boxes[i]->installEventFilter(this);
        connect(boxes[i], &QLineEdit::textEdited, this, [this, i] { edited(i); });
        connect(boxes[i], &QLineEdit::textChanged, this, [this, i] {
            before_[i] = boxes_[i]->text();
            if (before_.last().isEmpty()) ranOn_ = false;
        });
    }
    connect(boxes.last(), &QLineEdit::editingFinished, this, [this] { ranOn_ = false; });
}

bool PartBoxes::isFull(int index, const QString& digits) const
{
    static const QRegularExpression areaCode(R"(^(02|0(?!2|30|50)\d\d)$)");
    return digits.size() >= lengths_[index] || (isPhone_ && index == 0 && digits.contains(areaCode));
}

// Digits replace a part that was only entered, or is full, unless they go on from others.
// Other keys replace nothing.
bool PartBoxes::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::FocusIn) {
        const auto reason = static_cast<QFocusEvent*>(event)->reason();
        if (reason != Qt::ActiveWindowFocusReason && reason != Qt::PopupFocusReason) caret_ = Entered;
    } else if (event->type() == QEvent::MouseButtonPress) {
        caret_ = Placed;
    } else if (event->type() == QEvent::KeyPress) {
        auto* box = static_cast<QLineEdit*>(watched);
        if (box->isReadOnly()) return false;
        const auto& key = static_cast<QKeyEvent&>(*event);
        const bool isCommand = key.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
        const QChar letter = isCommand || key.text().isEmpty() ? QChar() : key.text()[0];
        if (caret_ == Entered && key.key() >= Qt::Key_Home && key.key() <= Qt::Key_Down) caret_ = Placed;
        if (letter.isDigit() || key.matches(QKeySequence::Paste)) {
            const bool isDone =
                caret_ == Entered || (caret_ == Placed && isFull(int(boxes_.indexOf(box)), box->text()));
            if (isDone && !box->hasSelectedText() && box->cursorPosition() == box->text().size())
                box->selectAll();
        } else if (letter.isPrint()) {
            return caret_ != Typing || box->hasSelectedText();
        }
    }
    return false;
}

void PartBoxes::edited(int index)
{
    const QString text = boxes_[index]->text(), old = before_[index];
    const int caret = boxes_[index]->cursorPosition(), last = int(boxes_.size()) - 1;
    const QString head = text.left(caret), tail = text.mid(caret);
    caret_ = Typing;
    if (text.size() < old.size() && old.startsWith(head) && old.endsWith(tail)) return; // only deleted
    const bool isOneKey = head.size() <= 1 || old.startsWith(head.chopped(1));

    QStringList parts = before_;
    const auto emptyFrom = [&](int part) { std::fill(parts.begin() + part, parts.end(), QString()); };
    parts[index].clear();
    int at = index;
    bool ranOn = ranOn_, isAtDash = false;
    for (const QChar key : head.trimmed() + (isOneKey && head.endsWith(' ') ? " " : "")) {
        if (key < '0' || key > '9') {
            isAtDash |= !key.isLetter() && !parts[at].isEmpty() && at < last && tail.isEmpty();
            continue;
        }
        if (at < last && tail.isEmpty() && (isAtDash || isFull(at, parts[at]))) {
            ranOn = ++at == last && !isAtDash;
            emptyFrom(at);
        }
        isAtDash = false;
        parts[at] += key;
    }
    if (isPhone_ && ranOn && at == last && tail.isEmpty()) { // 02-555-1234, until a further digit comes
        const QString digits = parts[last - 1] + parts[last];
        if (digits.size() == 7 || digits.size() == 8) {
            parts[last - 1] = digits.chopped(4);
            parts[last] = digits.right(4);
        }
    }
    parts[at] += tail;
    if (parts[at].size() > lengths_[at]) return refuse(index, isOneKey);
    if (isAtDash) emptyFrom(++at); // 1588-1234 over 02-555-1234

    for (int i = 0; i <= last; ++i)
        if (boxes_[i]->text() != parts[i]) boxes_[i]->setText(parts[i]);
    ranOn_ = ranOn;
    if (at != index) boxes_[at]->setFocus();
    isAtDash ? boxes_[at]->selectAll() : boxes_[at]->setCursorPosition(int(parts[at].size() - tail.size()));
    caret_ = isAtDash ? Entered : Typing;
}

void PartBoxes::refuse(int index, bool isOneKey)
{
    QLineEdit* box = boxes_[index];
    const int caret = box->cursorPosition();
    const QString digit = box->text().mid(caret - 1);
    box->setText(QString(before_[index]));
    box->setCursorPosition(caret - 1);
    if (!isOneKey || !isLeftWhenFull_) return ShowMsg("자릿수를 확인해주십시오.");
    QKeyEvent tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
    QApplication::sendEvent(box, &tab);
    // A digit behind the full number begins the next one.
    auto* next = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    if (digit.size() != 1 || !next || next == box || !(next->inputMethodHints() & Qt::ImhDigitsOnly)) return;
    next->selectAll();
    next->insert(digit);
}
