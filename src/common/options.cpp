#include "common/options.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/switches.h"
#include "platform/ui/message.h"

namespace {

bool isStore(OptionOwner owner)
{
    return owner == OptionOwner::Store || (owner == OptionOwner::Login && IsStoreLogin());
}

int changes = 0; // of options, by this program

db::Params ownerOf(OptionOwner owner)
{
    return {{"owner", isStore(owner) ? GetStoreIdx() : GetFranchiseIdx()},
            {"scope", isStore(owner) ? "2" : "1"}};
}

db::Rows read(OptionOwner owner, const QString& name)
{
    return readRowsOnce(R"(select option_name, data_01, use_yn from erp_config_setup
        where store_idx = :owner and fran_or_store_or_brand = :scope order by config_idx)",
                        ownerOf(owner), changes)
        .where("option_name", name);
}

enum class Existing { Keep, Replace };

bool write(OptionOwner owner, const QString& name, const QString& value, std::optional<bool> use,
           Existing existing)
{
    if (!IsServerConnected(false)) return false;
    const db::Params key = ownerOf(owner) + db::Params{{"name", name}};
    try {
        db::Transaction transaction(tenant());
        // Of two first writers the second must find the row of the first.
        tenant().query("select pg_advisory_xact_lock(hashtext(concat('option', :owner::text, :scope::text, "
                       ":name::text)))",
                       key);
        tenant().exec(R"(merge into erp_config_setup o
            using (select :owner::text as store_idx, :scope::text as scope, :name::text as option_name,
                          :value::text as value, :use::text as use) n
            on o.store_idx = n.store_idx and o.fran_or_store_or_brand = n.scope
               and o.option_name = n.option_name
            when matched and :replaces then update set data_01 = n.value, use_yn = coalesce(n.use, o.use_yn)
            when not matched then
                insert (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01, use_yn)
                values (sql_get_seq('I', 'ERPCONFIGSETUP', 5), n.store_idx, n.scope, n.option_name,
                        n.value, n.use))",
                      key + db::Params{{"value", value},
                                       {"replaces", existing == Existing::Replace},
                                       {"use", !use   ? ""
                                               : *use ? "Y"
                                                      : "N"}});
        transaction.commit();
        ++changes;
        return true;
    } catch (const db::Error& error) {
        qWarning("option %s not saved: %s", qUtf8Printable(name), error.what());
        return false;
    }
}

} // namespace

QString ReadConfigOption(OptionOwner owner, const QString& name)
{
    const db::Rows rows = read(owner, name);
    return rows.isEmpty() ? QString() : rows.first().text("data_01");
}

bool UpdateConfigOption(OptionOwner owner, const QString& name, const QString& value, std::optional<bool> use)
{
    return write(owner, name, value, use, Existing::Replace);
}

void EnsureConfigOption(OptionOwner owner, const QString& name, const QString& value, bool use)
{
    if (read(owner, name).isEmpty()) write(owner, name, value, use, Existing::Keep);
}

int ChoiceOption::get() const
{
    const db::Rows rows = read(owner, name);
    const QString code = rows.isEmpty() ? QString() : rows.first().text("data_01");
    if (!code.isEmpty()) return int(codes.indexOf(code.toUpper()));
    if (rows.isEmpty() && isStore(owner) == IsStoreLogin() && standard >= 0 && standard < codes.size())
        write(owner, name, codes[standard], {}, Existing::Keep);
    return standard;
}

bool ChoiceOption::set(int position) const
{
    return position >= 0 && position < codes.size() && UpdateConfigOption(owner, name, codes[position]);
}

BaljuForm GetBaljuFormType()
{
    if (!IsStoreLogin()) {
        const int form = BaljuFormTypeFranchiseOption.get();
        return form < 0 ? BaljuForm::Excel : BaljuForm(form);
    }
    const QString own = LookupFieldValue(R"(select balju_form_type_store
            from erp_store_ext where store_idx = :store and bfts_default = 'N')",
                                         {{"store", GetStoreIdx()}});
    const int form =
        own.isEmpty() ? BaljuFormTypeStoreOption.get() : int(BaljuFormTypeStoreOption.codes.indexOf(own));
    return form < 0 ? BaljuForm::Excel : BaljuForm(form);
}

bool IsBaljuMoneyShown()
{
    return (IsStoreLogin() ? BaljuShowMoneyStoreOption : BaljuShowMoneyFranchiseOption).is("MONEY_SHOW");
}

bool IsBrandSelectByUser()
{
    return StoreBrandSelectOption.is("SELECT");
}

grid::Format GetQtyDisplayFormat()
{
    const int choice = QtyDecimalsOption.get();
    if (choice == 2) return grid::Quantity.places(0, IsWholeQuantityClient() ? 0 : 2);
    return grid::Quantity.places(choice == 1 ? 2 : 1);
}

OptionUse ReadConfigOptionUse(const QString& name, OptionUse standard)
{
    const db::Rows rows = read(OptionOwner::Login, name);
    if (rows.isEmpty()) return standard;
    standard.use = rows.first().isYes("use_yn");
    const QStringList numbers = rows.first().text("data_01").split(',');
    for (int i = 0; i < 2 && i < numbers.size(); ++i) {
        bool ok;
        const int number = numbers[i].trimmed().toInt(&ok);
        if (!ok) break;
        (i == 0 ? standard.first : standard.second) = number;
    }
    return standard;
}

static constexpr auto leastOrder = "BALJU_LIMIT_MIN_SUM_MONEY";

OrderMinSum ReadOrderMinSum()
{
    const db::Rows rows = read(OptionOwner::Franchise, leastOrder);
    if (rows.isEmpty()) return {};
    return {rows.first().isYes("use_yn"), rows.first().decimal("data_01")};
}

bool SaveOrderMinSum(const OrderMinSum& minimum)
{
    return UpdateConfigOption(OptionOwner::Franchise, leastOrder, minimum.amount.toString(), minimum.use);
}

QString GetFranchiseCenterIdx()
{
    if (!IsClientGroupD()) return {};
    const db::Rows rows = read(OptionOwner::Franchise, "VIRTUAL_DEFAULT_CENTER");
    return !rows.isEmpty() && rows.first().isYes("use_yn") ? rows.first().text("data_01") : QString();
}

static db::Rows erpOption(const QString& code)
{
    return readRowsOnce(R"(select option_cd, option_01 from edm_franchise_erp_option
        where franchise_idx = :franchise and use_yn = 'Y')",
                        {}, changes)
        .where("option_cd", code.toUpper());
}

QString GetFranchiseErpOption(const QString& code)
{
    const db::Rows rows = erpOption(code);
    return rows.isEmpty() ? QString() : rows.first().text("option_01");
}

bool IsFranchiseErpOptionOn(const QString& code)
{
    return !erpOption(code).isEmpty();
}

bool IsStoreOptionOn(const QString& code)
{
    return !IsStoreLogin() || IsFranchiseErpOptionOn(code);
}

bool CountStoreBrandOptions(const QString& store)
{
    // A missing row of the franchise or the brand allows orders.
    const db::Rows allowed = readRowsToShow(R"(
        select from directory.edm_store_erp e
        join directory.ecm_store_info s on s.store_idx = e.erp_store_idx
        join directory.ecm_brand b on b.brand_idx = s.brand_idx
        where e.erp_store_idx = :store and e.erp_order_enable_yn = 'Y'
          and not exists (select from erp_config_setup o
                          where o.option_name = 'BALJU_ABLE' and o.use_yn <> 'Y'
                            and (o.store_idx, o.fran_or_store_or_brand)
                                in ((b.franchise_idx, '1'), (b.brand_idx, '3'))))",
                                            {{"store", store}});
    if (!allowed.isEmpty()) return true;
    ShowMsg("현재 주문불가 상태입니다.\r본사에 문의해주시기 바랍니다.");
    return false;
}
