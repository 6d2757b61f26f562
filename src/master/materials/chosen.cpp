#include "master/materials/chosen.h"

#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"

#include <QGridLayout>
#include <QLabel>
#include <QListWidget>

namespace master::materials {

static void add(QListWidget& list, const Choice& choice)
{
    (new QListWidgetItem(choice.text, &list))->setData(Qt::UserRole, choice.code);
}

static QStringList codesIn(const QListWidget& list)
{
    QStringList codes;
    for (int i = 0; i < list.count(); ++i)
        codes += list.item(i)->data(Qt::UserRole).toString();
    return codes;
}

static void choose(const Chosen& chosen, Form& form)
{
    QDialog dialog(&form);
    dialog.setObjectName(chosen.dialog);
    dialog.setWindowTitle(chosen.title);
    auto* layout = new QGridLayout(&dialog);
    const auto addList = [&](int column, const QString& purpose, const Choices& choices) {
        auto* list = new QListWidget;
        list->setObjectName("ListBox" + QString::number(column + 1));
        for (const Choice& choice : choices)
            add(*list, choice);
        layout->addWidget(new QLabel(chosen.hint.arg(purpose)), 0, column);
        layout->addWidget(list, 1, column);
        return list;
    };
    QListWidget* offered = addList(0, "적용", chosen.offer());
    QListWidget* taken = addList(1, "취소", form.choicesOf(chosen.names));
    QObject::connect(offered, &QListWidget::itemActivated, [taken](const QListWidgetItem* item) {
        const QString code = item->data(Qt::UserRole).toString();
        if (!codesIn(*taken).contains(code)) add(*taken, {code, item->text()});
    });
    QObject::connect(taken, &QListWidget::itemActivated, [](QListWidgetItem* item) { delete item; });

    auto* buttons = new QHBoxLayout;
    layout->addLayout(buttons, 2, 1, Qt::AlignRight);
    buttons->addWidget(ui::makeButton("BtnOK", "적용", [&] {
        if (taken->count() == 0) return ShowMsg(chosen.nothing);
        dialog.accept();
    }));
    buttons->addWidget(ui::makeButton("BtnCancel", "취소", [&] { dialog.reject(); }));
    if (dialog.exec() == QDialog::Accepted) form.setValue(chosen.column, codesIn(*taken).join(','));
}

QList<Field> fieldsOf(const Chosen& chosen)
{
    const auto names = [chosen](const Form& form) {
        const Choices found = form.value(chosen.column).isEmpty() ? Choices() : form.choicesOf(chosen.names);
        return found.isEmpty() ? Choices{{"", chosen.none}} : found;
    };
    return {Field(chosen.column, {}).unseen().apart(),
            Field(chosen.column + "_shown", chosen.object, chosen.label)
                .after(chosen.column, names)
                .apart()
                .listing()
                .button(chosen.button, "선택", [chosen](Form& form) { choose(chosen, form); })};
}

void showFirst(Form& form, const QByteArray& column)
{
    form.setValue(column, form.choices(column).value(0).code);
}

} // namespace master::materials
