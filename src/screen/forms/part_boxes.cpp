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

void PartBoxes::edited(int index)
{
    const QString text = boxes_[index]->text(), old = before_[index];
    const int caret = boxes_[index]->cursorPosition(), last = int(boxes_.size()) - 1;
    const QString head = text.left(caret), tail = text.mid(caret);
    if (text.size() < old.size() && old.startsWith(head) && old.endsWith(tail)) return; // only deleted
    const bool isOneKey = head.size() <= 1 || old.startsWith(head.chopped(1));

    QStringList parts = before_;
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
            for (int i = at; i <= (isOneKey ? at : last); ++i)
                parts[i].clear();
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

    for (int i = 0; i <= last; ++i)
        if (boxes_[i]->text() != parts[i]) boxes_[i]->setText(parts[i]);
    ranOn_ = ranOn;
    if (isAtDash) ++at;
    if (at != index) boxes_[at]->setFocus();
    isAtDash ? boxes_[at]->selectAll() : boxes_[at]->setCursorPosition(int(parts[at].size() - tail.size()));
}

void PartBoxes::refuse(int index, bool isOneKey)
{
    QLineEdit* box = boxes_[index];
    const int caret = box->cursorPosition();
    const QString digit = box->text().mid(caret - 1);
    box->setText(QString(before_[index]));
    box->setCursorPosition(caret - 1);
    if (!isOneKey) return void(ShowMsg("자릿수를 확인해주십시오."));
    if (!isLeftWhenFull_) return QApplication::beep();
    QKeyEvent tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
    QApplication::sendEvent(box, &tab);
    // A digit behind the full number begins the next one.
    auto* next = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    if (digit.size() == 1 && next && next != box && next->text().isEmpty() &&
        (next->inputMethodHints() & Qt::ImhDigitsOnly))
        next->insert(digit);
}
