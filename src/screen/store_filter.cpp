#include "screen/store_filter.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/rights.h"
#include "platform/ui/icons.h"
#include "platform/ui/message.h"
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
    reset();
    QAction* action = edit_->addAction(ui::icon("search"), QLineEdit::TrailingPosition);
    action->setToolTip("매장 찾기");
    connect(action, &QAction::triggered, this, &StoreFilter::pick);
    connect(edit_, &QLineEdit::returnPressed, this, [this] {
        if (options_.onEnter == Pick)
            pick();
        else if (options_.onEnter == Search)
            emit submitted();
    });
    connect(edit_, &QLineEdit::textEdited, this, [this] {
        if (options_.typing == KeepsKey || key_.isEmpty()) return;
        key_.clear();
        if (options_.match == ByPickedKey) emit changed();
    });
}

void StoreFilter::setStore(const QString& key, const QString& name)
{
    key_ = key;
    edit_->setText(name);
}

void StoreFilter::reset()
{
    setStore({}, IsStoreLogin() ? GetStoreName(GetStoreIdx()) : QString());
}

bool StoreFilter::check()
{
    if (IsStoreLogin() || text().isEmpty() || bar_.codeOf("supervisor").isEmpty()) return true;
    ShowMsg("매장선택 또는 슈퍼바이저 선택 한가지만 가능합니다.");
    return false;
}

QString StoreFilter::text() const
{
    return edit_->text().trimmed();
}

std::optional<db::Value> StoreFilter::value(const QByteArray& parameter) const
{
    if (parameter == "stores") return stores();
    if (parameter == "store") return IsStoreLogin() ? GetStoreIdx() : key_;
    return {};
}

// The master of a franchise group chooses among its members.
bool StoreFilter::isOfMembers() const
{
    return bar_.find("member") && bar_.codeOf("member") != GetFranchiseIdx();
}

QStringList StoreFilter::stores() const
{
    const bool byKey = options_.match != ByName && !key_.isEmpty();
    const bool byName = options_.match == ByName || (options_.match == ByKeyElseName && key_.isEmpty());
    QStringList keys;
    for (const db::Row& row :
         tenant().query(R"(select store_idx from store_scope(:user, :brand, :store, :name, :supervisor, :open,
                               for_vouchers => :vouchers, of_members => :members, member => :member))",
                        {{"user", GetLoginUserIdx()},
                         {"brand", bar_.codeOf("brand")},
                         {"store", byKey ? key_ : QString()},
                         {"name", byName ? text() : QString()},
                         {"supervisor", bar_.codeOf("supervisor")},
                         {"open", bar_.codeOf("open")},
                         {"vouchers", options_.forVouchers},
                         {"members", isOfMembers()},
                         {"member", bar_.codeOf("member")}}))
        keys += row.text("store_idx");
    return keys;
}

void StoreFilter::pick()
{
    QString brand = bar_.codeOf("brand"), key, name = text();
    if (brand.isEmpty() && IsBrandManagedUser()) {
        ShowMsg("브랜드를 선택후 사용하실 수 있습니다.");
        return;
    }
    if (isOfMembers() ? !ShowStoreListGroup(bar_.codeOf("member"), brand, key, name)
                      : !FindOrPickStore(brand, key, name))
        return;
    if (auto* brands = qobject_cast<ChoiceFilter*>(bar_.find("brand")); brands && brands->code() != brand) {
        if (!brands->choose(brand)) brands->choose({});
        bar_.refillAfter("brand");
    }
    // The centre chosen before may not deliver to this store.
    if (auto* center = qobject_cast<ChoiceFilter*>(bar_.find("center"))) center->reset();
    setStore(key, name);
    if (options_.onPick == SearchAtOnce) emit submitted();
}

void StoreFilter::searched()
{
    if (options_.servesOnce) reset();
}
