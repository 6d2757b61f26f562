#include "screen/dialogs/work_picker.h"

#include "common/dm.h"
#include "platform/ui/button.h"
#include "platform/ui/clicks.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"

#include <QHBoxLayout>
#include <QSplitter>

using ui::makeButton;

WorkPickerDialog::WorkPickerDialog(const WorkPicker& picker, const QString& key)
    : QDialog(ui::windowInUse()),
      picker_(picker),
      offer_(picker.work, key),
      filters_(new FilterBar(picker_.filters, this)),
      grid_(new LiveGrid)
{
    setObjectName(picker.name);
    setWindowTitle(picker.title);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(filters_);
    filters_->add(makeButton(picker.searchButton, picker.search, [this] { search(); }));
    connect(filters_, &FilterBar::submitted, this, &WorkPickerDialog::search);
    connect(filters_, &FilterBar::changed, this, [this](const Filter* filter) {
        if (offer_.dependsOn(filter->name()) || picker_.searchedBy.contains(filter->name())) search();
    });

    auto* lists = new QSplitter(Qt::Vertical);
    lists->setChildrenCollapsible(false);
    rows->addWidget(lists, 1);
    grid_->setObjectName(picker.grid);
    grid_->setColumns(picker.columns);
    grid_->setKey(picker.key);
    grid_->setFooterLabel("합   계");
    grid_->setEdits(picker.edits, values());
    lists->addWidget(grid_);
    if (picker.import) {
        auto* import = new ImportPanel(*picker.import, db::Params{{"work", offer_.key()}} + picker.given);
        import->hide();
        lists->addWidget(import);
        connect(import, &ImportPanel::saved, grid_, &LiveGrid::refresh);
        filters_->add(
            makeButton("BtnExcelIControl", "엑셀 IN", [import] { import->setVisible(import->isHidden()); }));
    }
    for (const WorkPicker::Button& button : picker.buttons)
        filters_->add(makeButton(button.name, button.caption, [this, run = button.run] { run(*this); }));

    auto* buttons = new QHBoxLayout;
    rows->addLayout(buttons);
    buttons->addStretch();
    buttons->addWidget(makeButton(picker.saveButton, picker.save, [this] { save(); }));
    buttons->addWidget(makeButton(picker.closeButton, "닫기", [this] { leave(); }));
}

void WorkPickerDialog::leave()
{
    if (!offer_.hasChanges() || mayGiveUp()) done(hasTaken_ ? Accepted : Rejected);
}

void WorkPickerDialog::addBelow(QWidget* widget)
{
    static_cast<QBoxLayout*>(layout())->insertWidget(layout()->count() - 1, widget);
}

bool WorkPickerDialog::pick()
{
    search();
    ui::sizeWindow(*this, {std::clamp(grid_->sizeHint().width() + 24, 860, 1240), 660});
    grid_->setFocus();
    exec();
    return hasTaken_;
}

ValueSource WorkPickerDialog::values() const
{
    return [this](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "work") return offer_.key();
        if (auto given = valuesOf(picker_.given)(name)) return given;
        return filters_->value(name);
    };
}

void WorkPickerDialog::search()
{
    if (!IsServerConnected()) return;
    if (!offer_.prepare(values(), filters_)) return grid_->clear();
    grid_->load(picker_.statement, collectValues(picker_.statement, {values()}));
    filters_->searched();
}

void WorkPickerDialog::save()
{
    // An offer that could not be made anew would be taken a second time.
    if (!grid_->finishTyping() || !IsServerConnected() || !offer_.isPrepared()) return;
    if (!picker_.unchanged.isEmpty() && !offer_.hasChanges()) return ShowMsg(picker_.unchanged);
    try {
        db::Transaction transaction(tenant());
        tenant().exec(picker_.take, collectValues(picker_.take, {values()}));
        transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure(picker_.failure, error);
        return;
    }
    ui::rowIsGone(); // a double click takes them once
    hasTaken_ = true;
    offer_.expire();
    search();
    grid_->setFocus(); // nor does one Enter too many take them again
}
