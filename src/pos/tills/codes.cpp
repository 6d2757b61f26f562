#include "pos/tills/codes.h"

#include "common/dm.h"
#include "platform/db/table.h"
#include "platform/ui/button.h"

#include "platform/ui/watch.h"
#include <QEvent>
#include <QVBoxLayout>

namespace pos::tills {

QList<Field> CodeLevel::fields() const
{
    return {givenCode(stored.code, codeLabel), Field(name, nameLabel, 40)};
}

QList<Check> CodeLevel::checks() const
{
    return {required(name, empty), unique(name, taken, {.anyCase = true})};
}

grid::Column useColumn(const QString& caption, const QString& other)
{
    return grid::Column("use_yn", caption, grid::Centre)
        .width(70)
        .named({{"Y", "사용"}, {"y", "사용"}, {"N", "중지"}, {"n", "중지"}}, other);
}

void switchUse(ReportScreen& screen, int list, const Stored& stored, const QString& use,
               const std::function<void(const db::Row&)>& guard)
{
    const auto row = screen.rowWanted(list);
    if (!row || row->text("use_yn").toUpper() != (use == "Y" ? "N" : "Y")) return;
    db::Params asSeen;
    for (const QByteArray& column : stored.parents + QByteArrayList{"store_idx", stored.code, "use_yn"})
        asSeen += {column, row->text(column)};
    writeFor(row->text("store_idx"), {}, [&] {
        if (guard) guard(*row);
        db::updateRows(tenant(), stored.table, asSeen, {{"use_yn", use}, {"send_yn", "N"}});
    });
    if (IsServerConnected(false)) screen.refresh(list);
}

QList<Action> useButtons(const std::function<void(ReportScreen&, const QString&)>& run, int number)
{
    static constexpr const char* names[][2] = {
        {"BtnUse", "BtnStop"}, {"BtnUse2", "BtnStop2"}, {"BtnUse3", "BtnStop3"}};
    return {{names[number][0], "사용", gated([run](ReportScreen& screen) { run(screen, "Y"); })},
            {names[number][1], "중지", gated([run](ReportScreen& screen) { run(screen, "N"); })}};
}

QString currentText(ReportScreen& screen, int list, const char* field)
{
    const auto row = screen.grid(list).currentRow();
    return row ? row->text(field) : QString();
}

int focusedList(ReportScreen& screen)
{
    for (int i = 0; i < screen.report().lists.size(); ++i)
        if (screen.grid(i).isAncestorOf(screen.focusWidget())) return i;
    return -1;
}

LevelsDialog::LevelsDialog(const char* name, const QString& title, bool isForNew, QWidget* parent)
    : Dialog(parent), isForNew_(isForNew)
{
    setObjectName(name);
    setWindowTitle(title);
    setMinimumWidth(520);
    (new QVBoxLayout(this))
        ->addWidget(ui::makeButton("BtnClose", "닫기", [this] { close(); }), 0, Qt::AlignRight);
}

Form& LevelsDialog::add(const QString& title, const CodeLevel& level, const ValueSource& values,
                        const QString& code, const std::optional<Above>& above)
{
    QList<Field> fields = level.fields();
    QList<Check> checks = level.checks();
    if (above) {
        fields.prepend(Field(above->field).fixed().kept());
        checks.insert(1, found(above->field.column, above->missing, above->statement));
    }
    Form* form = form_ = new Form(level.stored, fields, checks, values);
    name_ = level.name;
    if (above && isForNew_) // a colleague may have entered further ones
        ui::watch(form->control(above->field.column), [form, column = above->field.column](QEvent& event) {
            if (event.type() != QEvent::MouseButtonPress) return false;
            if (!form->offerAgain(column)) form->setValue(column, {});
            return false;
        });
    if (!isForNew_) {
        const db::Rows rows = code.isEmpty() ? db::Rows() : form->rows().read(code);
        rows.isEmpty() ? form->setValue(level.stored.code, {}) : form->load(rows.first());
        form->setViewOnly(rows.isEmpty());
    }
    auto* group = new QGroupBox(title);
    group->setEnabled(isForNew_ || !form->isNew());
    box_ = new QHBoxLayout(group);
    box_->addWidget(form, 1);
    static_cast<QVBoxLayout*>(layout())->insertWidget(layout()->count() - 1, group);
    addButton(QByteArray("BtnSave") + QByteArray::number(layout()->count() - 1), "저장",
              [form, texts = level.texts] { return form->save(texts); });
    return *form;
}

void LevelsDialog::addButton(const char* name, const QString& caption, const std::function<bool()>& write)
{
    const auto press = [this, write, form = form_, column = name_] {
        if (!write()) return;
        hasWritten_ = true;
        if (!isForNew_) {
            form->countAsRead();
            const auto isTyped = [](const Form* other) { return !other->isNew() && other->hasChanges(); };
            if (std::ranges::none_of(findChildren<Form*>(), isTyped))
                accept(); // else that waits for its "저장"
            return;
        }
        if (written) written(*form);
        form->startNext();
        form->focus(column);
    };
    box_->addWidget(ui::makeButton(name, caption, press), 0, Qt::AlignBottom);
}

} // namespace pos::tills
