#include "subjects/store_filter.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/rights.h"
#include "platform/ui/busy.h"
#include "platform/ui/icons.h"
#include "platform/ui/message.h"
#include "subjects/store_pickers.h"

#include <QLineEdit>
#include <QScopedValueRollback>

StoreFilter::StoreFilter(FilterBar& bar, const Options& options)
    : Filter(bar, "store", {}), options_(options), edit_(new QLineEdit)
{
    place(edit_, options.object, 140);
    edit_->setPlaceholderText("매장명");
    edit_->setEnabled(!IsStoreLogin());
    edit_->setReadOnly(options.isReadOnly);
    emptiesList = options.isOne;
    reset();
    ui::addLens(edit_, "매장 찾기", [this] { pickAndSearch(key_.isEmpty() ? text() : QString()); });
    connect(edit_, &QLineEdit::returnPressed, this, [this] {
        ui::keepInput(false); // the search begins before the box is done with its last syllable
        if (options_.onEnter == Pick && key_.isEmpty())
            pickAndSearch(text());
        else
            emit submitted();
    });
    connect(edit_, &QLineEdit::textChanged, this, &Filter::textChanged);
    connect(edit_, &QLineEdit::textEdited, this, [this] {
        ui::keepInput(); // choices beside the box are read after each letter
        const QScopedValueRollback typing(isTyping_, true);
        const QString before = std::exchange(key_, {});
        // A window about one store has no rows of another before one is picked.
        if (emptiesList && (!options_.isOne || !before.isEmpty()))
            emit changed();
        else if (!before.isEmpty() || text().isEmpty())
            bar_.refillAfter(name());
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
    if (IsStoreLogin() || !isEnabled()) return true;
    if (isTyping_) return false;
    if (!text().isEmpty() && !bar_.codeOf("supervisor").isEmpty()) {
        ShowMsg(options_.notBoth);
        return false;
    }
    if (options_.isOne && key_.isEmpty() && !text().isEmpty()) return pick();
    if (options_.required.isEmpty() || namesStore()) return true;
    ShowMsg(options_.required);
    edit_->setFocus();
    return false;
}

bool StoreFilter::namesStore() const
{
    return !code().isEmpty() || (!options_.isOne && !text().isEmpty());
}

QString StoreFilter::code() const
{
    return IsStoreLogin() ? GetStoreIdx() : key_;
}

QString StoreFilter::text() const
{
    return edit_->text().trimmed();
}

std::optional<db::Value> StoreFilter::value(const QByteArray& parameter) const
{
    if (parameter == "stores") return stores();
    if (parameter == "store") return code();
    if (parameter == "named_stores") return namesStore() ? db::Value(stores()) : db::Value();
    return {};
}

// The master of a franchise group chooses among its members.
bool StoreFilter::isOfMembers() const
{
    return bar_.find("member") && bar_.codeOf("member") != GetFranchiseIdx();
}

bool StoreFilter::includesOwn() const
{
    const auto* members = qobject_cast<ChoiceFilter*>(bar_.find("member"));
    return !isOfMembers() || (members->code().isEmpty() && members->offered().contains(GetFranchiseIdx()));
}

bool StoreFilter::isNarrowedBy(const QByteArray& filter)
{
    return QByteArrayList{"member", "brand", "supervisor", "open", "in_charge", "region", "trade_area", "car"}
        .contains(filter);
}

QStringList StoreFilter::stores() const
{
    QStringList keys;
    requireServer();
    // A name typed in full means the store of that name, also where the login or other filters leave it out.
    for (const db::Row& row : tenant().query(R"(
            select distinct s.store_idx
            from (values (false, :own::boolean), (true, :members)) part (of_members, is_wanted)
            cross join store_scope(:user, :brand, :store, :name, :supervisor, :open, for_vouchers => :vouchers,
                                   always_limited => :limited, of_members => part.of_members, member => :member) s
            left join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
            where part.is_wanted
              and (upper(s.store_nm) = upper(:name) or not exists (
                       select from directory.ecm_store_info n join directory.ecm_brand b using (brand_idx)
                       where upper(n.store_nm) = upper(:name) and (b.brand_idx = :brand or :brand is null)
                         and (b.franchise_idx = coalesce(:member, :franchise)
                              or :members and :member is null
                                 and b.franchise_idx in (select franchise_idx from ecm_franchise_group
                                                         where master_franchise_idx = :franchise))))
              and (s.super_employee_idx = :in_charge or :in_charge is null)
              and (e.erp_zone_idx = :region or :region is null)
              and (e.erp_sanggun_idx = :trade_area or :trade_area is null)
              and (e.baesongcar_cd = :car or :car is null))",
                                             {{"brand", bar_.codeOf("brand")},
                                              {"store", key_},
                                              {"name", code().isEmpty() ? text() : QString()},
                                              {"supervisor", bar_.codeOf("supervisor")},
                                              {"open", bar_.codeOf("open")},
                                              {"in_charge", bar_.codeOf("in_charge")},
                                              {"region", bar_.codeOf("region")},
                                              {"trade_area", bar_.codeOf("trade_area")},
                                              {"car", bar_.codeOf("car")},
                                              {"own", includesOwn()},
                                              {"vouchers", options_.forVouchers},
                                              {"limited", options_.alwaysLimited},
                                              {"members", isOfMembers()},
                                              {"member", bar_.codeOf("member")}}))
        keys += row.text("store_idx");
    return keys;
}

bool StoreFilter::pick(QString name)
{
    QString brand = bar_.codeOf("brand"), key = key_;
    if (brand.isEmpty() && IsBrandManagedUser()) {
        ShowMsg("브랜드를 선택후 사용하실 수 있습니다.");
        return false;
    }
    if (isOfMembers() ? !ShowStoreListGroup(bar_.codeOf("member"), brand, key, name, includesOwn())
                      : !FindOrPickStore(brand, key, name))
        return false;
    ui::keepInput(false); // a search or a new voucher follows, and one click means one
    if (auto* brands = qobject_cast<ChoiceFilter*>(bar_.find("brand")); brands && brands->code() != brand) {
        if (!brands->choose(brand)) brands->choose({});
        bar_.refillAfter("brand");
    }
    // The centre chosen before may not deliver to this store.
    if (auto* center = qobject_cast<ChoiceFilter*>(bar_.find("center")); center && options_.resetsCenter)
        center->reset();
    setStore(key, name);
    bar_.refillAfter(this->name());
    emit picked();
    return true;
}

bool StoreFilter::pickAndSearch(const QString& name)
{
    const QString before = key_;
    if (!pick(name)) return false;
    if (options_.servesOnce) return true;
    // Else the figures of the store before would stand under the new name.
    if (!options_.waits)
        emit submitted();
    else if (key_ != before)
        emit changed();
    return true;
}

void StoreFilter::searched()
{
    if (options_.servesOnce) reset();
}
