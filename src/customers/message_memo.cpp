#include "customers/message_memo.h"

#include "platform/ui/look.h"
#include "platform/ui/message.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPlainTextEdit>

namespace customers {

static const QString prompt = "메시지를 입력하세요.";

MessageMemo::MessageMemo(MessageKind kind, const QString& suffix)
    : QGroupBox("메시지 작성"),
      edit_(new QPlainTextEdit),
      count_(new QLabel("0")),
      limit_(new QLabel),
      note_(new QLabel)
{
    edit_->setObjectName("EdMsg" + suffix);
    edit_->setPlaceholderText(prompt);
    edit_->setTabChangesFocus(true);
    count_->setObjectName("EdMsgByte" + suffix);
    limit_->setObjectName("Label13" + suffix);
    note_->setObjectName("Label21" + suffix);
    note_->setWordWrap(true);
    setFocusProxy(edit_);
    setStyleSheet("QPushButton { padding-left: 3px; padding-right: 3px; min-width: 0 }");

    auto* counter = new QHBoxLayout;
    counter->addStretch(1);
    counter->addWidget(count_);
    counter->addWidget(limit_);
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins(4, 4, 4, 4);
    rows->setSpacing(3);
    rows->addWidget(edit_, 1);
    rows->addLayout(counter);
    rows->addWidget(note_);
    note_->hide();

    connect(edit_, &QPlainTextEdit::textChanged, this, [this] {
        if (edit_->document()->isEmpty()) phrase_.clear();
        showBytes(bytes());
    });
    setKind(kind);
    showBytes(0);
}

QString MessageMemo::typed() const
{
    const QString text = edit_->toPlainText().replace('\n', "\r\n");
    return text.trimmed() == prompt ? QString() : text;
}

QString MessageMemo::text() const
{
    return typed().trimmed();
}

void MessageMemo::setText(const QString& text, const QString& phrase, bool isTyped)
{
    const QString kept = phrase; // it may be the member, which an emptied memo clears
    edit_->setPlainText(text);
    edit_->moveCursor(QTextCursor::End);
    edit_->document()->setModified(isTyped);
    phrase_ = kept;
}

void MessageMemo::insert(const QString& text)
{
    if (typed().isEmpty()) edit_->clear();
    edit_->insertPlainText(text);
}

bool MessageMemo::isTyped() const
{
    return edit_->document()->isModified() && !text().isEmpty();
}

bool MessageMemo::mayReplaceText() const
{
    return !isTyped() || mayReplaceWork();
}

void MessageMemo::reset()
{
    if (mayReplaceText()) clear();
}

void MessageMemo::frame(const QString& head, const QString& tail)
{
    head_ = head + "\r\n";
    tail_ = "\r\n" + tail;
    setText(head_ + text() + tail_, phrase_, isTyped());
}

void MessageMemo::unframe()
{
    const QString own = text().remove(head_).remove(tail_);
    if (own != text()) setText(own, phrase_, isTyped());
}

bool MessageMemo::checkFilled()
{
    if (!text().isEmpty()) return true;
    ShowMsg(prompt);
    clear();
    setFocus();
    return false;
}

int MessageMemo::bytes() const
{
    QString rest = typed();
    int merged = 0;
    for (const MergeField& field : fields_) {
        if (rest.contains(field.placeholder)) merged += field.length;
        rest.remove(field.placeholder);
    }
    return messageBytes(rest) + merged;
}

void MessageMemo::showBytes(int bytes)
{
    count_->setNum(bytes);
    const QColor colour = bytes > byteLimitOf(MessageKind::Sms) ? ui::colour::warning : ui::colour::accent;
    note_->setStyleSheet("color: " + colour.name());
}

void MessageMemo::setFields(const QList<MergeField>& fields)
{
    fields_ = fields;
    showBytes(bytes());
}

void MessageMemo::setKind(MessageKind kind)
{
    limit_->setText(QString("/ %1 Byte").arg(byteLimitOf(kind)));
}

void MessageMemo::addNote(const QString& words)
{
    note_->setText(words);
    note_->show();
}

void MessageMemo::addAbove(QWidget* widget)
{
    static_cast<QVBoxLayout*>(layout())->insertWidget(0, widget);
}

void MessageMemo::addButtons(const QList<QWidget*>& buttons)
{
    auto* row = new QHBoxLayout;
    row->setSpacing(3);
    for (QWidget* button : buttons)
        row->addWidget(button);
    static_cast<QVBoxLayout*>(layout())->addLayout(row);
}

} // namespace customers
