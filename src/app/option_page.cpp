#include "app/option_page.h"

#include "common/login.h"
#include "platform/db/session.h"
#include "platform/ui/button.h"
#include "platform/ui/look.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>

OptionPage::OptionPage()
{
    auto* boxes = new QVBoxLayout(this);
    const auto addGroup = [&](Group group, const QString& title) {
        auto* box = new QGroupBox(title);
        boxes->addWidget(box);
        box->hide(); // until it has rows
        QGridLayout* rows = groups_[group] = new QGridLayout(box);
        rows->setContentsMargins(10, 4, 10, 4);
        rows->setVerticalSpacing(3);
        rows->setColumnMinimumWidth(0, fontMetrics().horizontalAdvance("가") * 16);
        rows->setColumnStretch(1, 1);
    };
    addGroup(Everybody, "공용 선택");
    IsStoreLogin() ? addGroup(Stores, "매장 선택") : addGroup(HeadOffice, "본사 선택");
    boxes->addStretch(1);
}

static void addRow(QGridLayout* rows, const OptionPage::Row& row)
{
    auto* form = new Form(row.fields, row.checks);
    form->dropMargins();
    QPushButton* button = ui::makeButton(row.button, row.caption, [form, save = row.save] {
        if (form->check()) save(*form);
    });
    const int line = rows->rowCount();
    rows->addWidget(new QLabel(row.label), line, 0);
    rows->addWidget(form, line, 1);
    rows->addWidget(button, line, 2);
    if (!row.note.isEmpty()) {
        auto* note = new QLabel(row.note);
        note->setStyleSheet("margin: 0 0 6px 8px; color: " + ui::colour::muted.name());
        rows->addWidget(note, line + 1, 1, 1, -1);
    }

    bool isLocked = row.isLocked;
    try {
        row.load(*form);
        form->countAsRead();
    } catch (const db::Error& error) {
        qWarning("%s: %s", row.button, error.what());
        isLocked = true; // it would save its first values over the stored ones
    }
    form->setDisabled(isLocked);
    button->setDisabled(isLocked);
}

void OptionPage::add(Group group, const QList<Row>& rows)
{
    if (!groups_.contains(group)) return;
    for (const Row& row : rows)
        addRow(groups_[group], row);
    groups_[group]->parentWidget()->show();
}
