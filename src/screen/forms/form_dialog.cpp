#include "screen/forms/form.h"

#include "common/dm.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "platform/ui/typing.h"
#include "platform/ui/window_size.h"

#include <QDialogButtonBox>
#include <QHBoxLayout>
#include <QKeyEvent>

FormDialog::FormDialog(const char* name, const QString& title, const QList<Field>& fields,
                       const QList<Check>& checks, QWidget* parent)
    : FormDialog(name, title, new Form(fields, checks), parent)
{
}

FormDialog::FormDialog(const char* name, const QString& title, Form* form, QWidget* parent)
    : Dialog(parent),
      okButton(new QPushButton),
      cancelButton(new QPushButton),
      form_(form),
      formRow_(new QHBoxLayout),
      buttons_(new QDialogButtonBox)
{
    setObjectName(name);
    setWindowTitle(title);
    auto* rows = new QVBoxLayout(this);
    rows->addLayout(formRow_, 1);
    formRow_->addWidget(form_->scrolling(), 1);
    setMinimumWidth(fontMetrics().height() * 26);
    setButtons({});
    buttons_->addButton(okButton, QDialogButtonBox::AcceptRole);
    buttons_->addButton(cancelButton, QDialogButtonBox::RejectRole);
    rows->addWidget(buttons_);
    connect(buttons_, &QDialogButtonBox::accepted, this, &FormDialog::accept);
    connect(buttons_, &QDialogButtonBox::rejected, this, [this] { asks_ ? void(close()) : reject(); });
}

void FormDialog::add(QWidget* widget)
{
    auto* rows = static_cast<QVBoxLayout*>(layout());
    rows->setStretch(0, 0);
    rows->insertWidget(rows->count() - 1, widget, 1);
}

void FormDialog::addBeside(QWidget* widget)
{
    formRow_->addWidget(widget, 0, Qt::AlignTop);
}

void FormDialog::setButtons(const DialogButtons& buttons)
{
    okButton->setText(buttons.ok);
    okButton->setObjectName(buttons.okName);
    asks_ = !buttons.close.isEmpty();
    cancelButton->setText(asks_ ? buttons.close : "취소");
    cancelButton->setObjectName(buttons.cancelName);
}

QPushButton* FormDialog::addButton(const char* name, const QString& caption,
                                   const std::function<void()>& press)
{
    QPushButton* button = ui::makeButton(name, caption, press);
    buttons_->addButton(button, QDialogButtonBox::ResetRole);
    return button;
}

// Tab follows the order in which the controls came, and the buttons were here before all that was added.
void FormDialog::putButtonsLast()
{
    buttons_->setFocusProxy(nullptr); // else Tab reaches its first button through it
    QWidget* last = previousInFocusChain();
    while (last != this && (!(last->focusPolicy() & Qt::TabFocus) || last->focusProxy() ||
                            last->window() != this || buttons_->isAncestorOf(last)))
        last = last->previousInFocusChain();
    for (int i = 0; last != this && i < buttons_->layout()->count(); ++i)
        if (QWidget* button = buttons_->layout()->itemAt(i)->widget())
            setTabOrder(std::exchange(last, button), button);
}

void FormDialog::setViewOnly()
{
    form_->setViewOnly(true);
    okButton->hide();
    cancelButton->setText("닫기");
}

// As large as the form.
void FormDialog::setVisible(bool visible)
{
    if (visible && !testAttribute(Qt::WA_Resized)) {
        ensurePolished();
        ui::sizeWindow(*this, sizeHint());
    }
    if (visible) putButtonsLast();
    Dialog::setVisible(visible);
}

void FormDialog::open(const char* statement, const db::Params& key)
{
    form_->given += key;
    if (std::ranges::all_of(key, [](const db::Param& part) { return part.value.isNull(); })) return;
    isReady_ = false;
    if (!IsServerConnected()) return;
    try {
        db::Params params = statement ? form_->parameters(statement) : db::Params();
        for (db::Param& param : params) // a field of the same name is still empty
            if (const auto part = std::ranges::find(key, param.name, &db::Param::name); part != key.end())
                param = *part;
        const db::Rows rows = statement ? tenant().query(statement, params)
                                        : form_->rows().read(QString::fromUtf8(key.first().value.text()));
        if (rows.size() != 1) return;
        form_->load(rows.first());
        isReady_ = true;
    } catch (const db::Error& error) {
        qWarning("%s: %s", qPrintable(objectName()), error.what());
    }
}

void FormDialog::accept()
{
    if (!finishTyping(*this)) return;
    if (!isReady_) {
        ShowMsg("화면을 닫고 다시 시도해주십시오.");
        return;
    }
    if (!(save ? form_->save(texts, save) : form_->save(texts))) return;
    hasSaved_ = true;
    savedCode_ = form_->code();
    if (!staysOpen || !form_->isNew()) return QDialog::accept();
    form_->startNext();
    form_->focusFirst();
}

void FormDialog::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Escape || !staysOnEscape) Dialog::keyPressEvent(event);
}

void FormDialog::reject()
{
    done(hasSaved_ ? Accepted : Rejected);
}
