#include "screen/store_filter.h"

#include "common/dm.h"
#include "common/login.h"
#include "platform/ui/icons.h"
#include "screen/store_pickers.h"

#include <QAction>
#include <QLineEdit>
#include <QStyle>

StoreFilter::StoreFilter(FilterBar& bar, const Options& options)
    : Filter(bar, "store", {}), options_(options), edit_(new QLineEdit)
{
    place(edit_, options.object, 140);
    edit_->setPlaceholderText("매장명");
    edit_->setEnabled(!IsStoreLogin());
    QAction* action = edit_->addAction(ui::icon("search"), QLineEdit::TrailingPosition);
    action->setToolTip("매장 찾기");
    connect(action, &QAction::triggered, this, &StoreFilter::pick);
    connect(edit_, &QLineEdit::returnPressed, this, [this] {
        if (options_.onEnter == Pick)
            pick();
        else
            emit submitted();
    });
    connect(edit_, &QLineEdit::textEdited, this, [this] {
        if (options_.typing == DropsKey) key_.clear();
    });
}

void StoreFilter::setStore(const QString& key, const QString& name)
{
    key_ = key;
    edit_->setText(name);
}

void StoreFilter::reset()
{
    setStore({}, {});
}

QString StoreFilter::text() const
{
    return edit_->text().trimmed();
}

std::optional<db::Value> StoreFilter::value(const QByteArray& parameter) const
{
    if (parameter != "stores") return {};
    return stores();
}

static QString codeOf(const FilterBar& bar, const QByteArray& name)
{
    const auto* filter = qobject_cast<ChoiceFilter*>(bar.find(name));
    return filter ? filter->code() : QString();
}

QStringList StoreFilter::stores() const
{
    const bool byKey = options_.match != ByName && !key_.isEmpty();
    const bool byName = options_.match == ByName || (options_.match == ByKeyElseName && key_.isEmpty());
    QStringList keys;
    for (const db::Row& row :
         tenant().query("select store_idx from store_scope(:user, :brand, :store, :name, :supervisor, :open)",
                        {{"user", GetLoginUserIdx()},
                         {"brand", codeOf(bar_, "brand")},
                         {"store", byKey ? key_ : QString()},
                         {"name", byName ? text() : QString()},
                         {"supervisor", codeOf(bar_, "supervisor")},
                         {"open", codeOf(bar_, "open")}}))
        keys += row.text("store_idx");
    return keys;
}

void StoreFilter::pick()
{
    QString brand = codeOf(bar_, "brand"), key = key_, name = text();
    if (!FindOrPickStore(brand, key, name)) return;
    if (auto* filter = qobject_cast<ChoiceFilter*>(bar_.find("brand"))) filter->choose(brand);
    setStore(key, name);
}
