#include "subjects/filters.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/switches.h"
#include "platform/ui/button.h"
#include "screen/filters/cascade_filter.h"
#include "subjects/partner_pickers.h"

namespace filter {

namespace {

// One row of a list that is read when the screen opens, and again after a change of the filter `after`.
MakeFilter oneOf(const QByteArray& name, const Look& look,
                 const std::function<Choices(const FilterBar&)>& rows, const QByteArray& after = {},
                 int width = 110)
{
    const auto choices = [rows, first = look.first](const FilterBar& bar) {
        return (first.isEmpty() ? Choices() : Choices{{"", first}}) + rows(bar);
    };
    return choice(
        name,
        {.object = look.object, .label = look.label, .choices = choices, .after = after, .width = width});
}

Choices headOfficeStaff(const FilterBar&)
{
    return choicesOf(R"(
        select us_idx, us_name from directory.erp_user
        where franchise_idx = :franchise and us_fran_or_store = '1' and us_use_yn = 'Y' order by us_name)");
}

bool isLimitedUser()
{
    return IsHeadOfficeLogin() && IsBrandSelectByUser() &&
           !readRowsToShow(
                "select from directory.erp_user where us_idx = :user and us_ctrl_store_type in ('2', '3')")
                .isEmpty();
}

class MemberFilter : public ChoiceFilter {
  public:
    using ChoiceFilter::ChoiceFilter;
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter == "members") return code().isEmpty() ? offered() : QStringList{code()};
        return ChoiceFilter::value(parameter);
    }
};

class OwnerFilter : public ChoiceFilter {
  public:
    using ChoiceFilter::ChoiceFilter;
    QString code() const override { return IsStoreLogin() ? GetStoreIdx() : ChoiceFilter::code(); }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        return parameter == "brand" ? ChoiceFilter::code() : ChoiceFilter::value(parameter);
    }
};

// The tick that decides between the brand and the store before it.
class OwnerSwitch : public FlagFilter {
  public:
    explicit OwnerSwitch(FilterBar& bar)
        : FlagFilter(bar, "owner", "OptionFranCheck", "본사 선택", !IsStoreLogin())
    {
        emptiesList = true;
        setEnabled(!IsStoreLogin());
        refill();
        connect(this, &Filter::changed, this, &OwnerSwitch::refill);
    }
    QString code() const override { return bar_.codeOf(source()); }
    QString text() const override { return bar_.find(source())->text(); }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter != name()) return {};
        return code();
    }
    bool follows(const QByteArray& other) const override { return other == "store"; }
    void refill() override { bar_.find("store")->setEnabled(!isTicked()); }
    void reset() override
    {
        FlagFilter::reset();
        refill();
    }

  private:
    QByteArray source() const { return isTicked() ? "brand" : "store"; }
};

using ClassChoices = std::function<Choices(const FilterBar&, int level, const QString& above)>;

// Without a label for all, each level has its own.
MakeFilter cascade(const Classes& classes, const Classes& usual, const QString& label,
                   const QByteArray& after, const ClassChoices& choices, bool offersAll = false)
{
    CascadeFilter::Options options{.label = label,
                                   .levels = {},
                                   .choices = {},
                                   .after = after,
                                   .first = classes.first.isNull() ? usual.first : classes.first,
                                   .offersAll = offersAll};
    const QStringList labels{"대분류", "중분류", "소분류"};
    for (int i = 0; i < classes.levels; ++i)
        options.levels += CascadeFilter::Level{
            "class_" + QByteArray::number(i + 1), classes.objects.value(i, usual.objects[i]),
            label.isEmpty() ? labels[i] : QString(), i == 0 ? classes.firstLarge : QString()};
    return [options, choices](FilterBar& bar) mutable {
        options.choices = [&bar, choices](int level, const QString& above) {
            return choices(bar, level, above);
        };
        return new CascadeFilter(bar, "class", options);
    };
}

} // namespace

MakeFilter brand(BrandFirst first, const Look& given)
{
    const Look look = orUsual(given, {"OptionBrand", "매장", "선택"});
    const auto choices = [first, ofMember = look.first](const FilterBar& bar) {
        const auto* members = qobject_cast<ChoiceFilter*>(bar.find("member"));
        if (members && members->code() != GetFranchiseIdx())
            return groupBrandChoices(members->code(), members->offered().contains(GetFranchiseIdx()),
                                     ofMember);
        if (first == BrandFirst::ByLogin)
            return IsHeadOfficeLogin() ? brandChoices() : brandChoices("전체", true);
        if (first == BrandFirst::AllUnlessLimited) return brandChoices(isLimitedUser() ? "" : "전체");
        return brandChoices(first == BrandFirst::All ? "전체" : first == BrandFirst::Choose ? "선택" : "");
    };
    return choice("brand", {.object = look.object,
                            .label = look.label,
                            .choices = choices,
                            .after = "member",
                            .required = "브랜드를 먼저 선택해주십시오.",
                            .width = 130,
                            .emptiesList = true});
}

MakeFilter waitingBrand(BrandFirst first, const Look& look)
{
    return adjusted(brand(first, look), [](Filter& brand) { brand.emptiesList = false; });
}

MakeFilter member(Members members, const Look& given)
{
    return [members, look = orUsual(given, {"OptionFranchise", "", "선택"})](FilterBar& bar) {
        const auto choices = [=](const FilterBar&) {
            return groupFranchiseChoices(look.first, members == Members::WithOwn);
        };
        auto* filter = new MemberFilter(
            bar, "member",
            {.object = look.object, .label = look.label, .choices = choices, .emptiesList = true});
        filter->setVisible(IsGroupMasterLogin()); // for everybody else there is nothing to choose
        return filter;
    };
}

MakeFilter memberLink()
{
    const auto link = [](const FilterBar& bar) {
        if (!IsMaintenanceMode()) return Choices();
        return choicesOf(R"(select franchise_idx, dblink from ecm_franchise_group
                            where master_franchise_idx = :franchise and franchise_idx = :member)",
                         {{"member", bar.codeOf("member")}});
    };
    return disabled([link](FilterBar& bar) {
        auto* filter = new ChoiceFilter(
            bar, "link", {.object = "OptionFranchiseInfo", .label = {}, .choices = link, .after = "member"});
        filter->setVisible(IsMaintenanceMode());
        return filter;
    });
}

MakeFilter store(const StoreFilter::Options& options)
{
    return [options](FilterBar& bar) { return new StoreFilter(bar, options); };
}

MakeFilter storeByPicker(const QString& missing)
{
    return store({.onEnter = StoreFilter::Pick, .required = missing});
}

MakeFilter oneStore(const QString& missing)
{
    return store({.isOne = true, .onEnter = StoreFilter::Pick, .required = missing});
}

MakeFilter owner(const Look& given)
{
    return [look = orUsual(given, {"OptionBrand", "매장"})](FilterBar& bar) {
        return new OwnerFilter(bar, "owner",
                               {.object = look.object,
                                .label = look.label,
                                .choices = [](const FilterBar&) { return brandChoices(); },
                                .required = "브랜드를 먼저 선택해주십시오.",
                                .width = 130,
                                .emptiesList = true});
    };
}

QList<MakeFilter> anyOwner()
{
    return {brand(), oneStore({}), [](FilterBar& bar) { return new OwnerSwitch(bar); }};
}

MakeFilter supervisor(const Look& look)
{
    return notForStores(
        oneOf("supervisor", orUsual(look, {"OptionMngNM", "담당자", "전체"}), headOfficeStaff, "brand", 90));
}

MakeFilter inCharge()
{
    return oneOf("in_charge", {"OptionEmployee", "담당자", "선택하세요"}, headOfficeStaff);
}

MakeFilter openStores(const QString& first)
{
    return emptying(
        choice("open", "OptionOpen", "개점/폐점", {{"", "전체"}, {"Y", "개점"}, {"N", "폐점"}}, first));
}

MakeFilter region(const Look& look)
{
    return oneOf(
        "region", orUsual(look, {"OptionZone", "지역 구분", "선택하세요"}),
        [](const FilterBar& bar) { return zoneChoices(ZoneType::Region, bar.codeOf("member")); }, "member");
}

MakeFilter tradeArea(const Look& look)
{
    return oneOf(
        "trade_area", orUsual(look, {"OptionSanggun", "상권 구분", "선택하세요"}),
        [](const FilterBar& bar) { return zoneChoices(ZoneType::TradeArea, bar.codeOf("member")); },
        "member");
}

MakeFilter car(const Look& look)
{
    return oneOf("car", orUsual(look, {"optionBaeSongCar", "배송차량", "선택하세요"}), [](const FilterBar&) {
        return choicesOf(R"(
            select baesongcar_code, baesongcar_name from ecm_baesongcar
            where franchise_idx = :franchise and baesongcar_use_yn = 'Y' order by baesongcar_code)");
    });
}

static MakeFilter centerAmong(const Look& given, bool mayLeave)
{
    const Look look = orUsual(given, {"OptionCenter", "센터", "선택하세요"});
    const auto choices = [mayLeave, first = look.first](const FilterBar& bar) {
        const bool ownOnly = IsCenterLogin() && !(mayLeave && IsAllCentersClient());
        return ownOnly ? centerChoices() : centerChoices(first, true, bar.codeOf("member"));
    };
    return choice("center",
                  {.object = look.object, .label = look.label, .choices = choices, .after = "member"});
}

MakeFilter center(const Look& look)
{
    return centerAmong(look, true);
}

MakeFilter ownCenter(const Look& look)
{
    return centerAmong(look, false);
}

MakeFilter centers()
{
    return [](FilterBar& bar) {
        const auto search = [&bar](QString code) {
            const QString member = bar.codeOf("member");
            QString name;
            return SelectControlCenter(member.isEmpty() ? GetFranchiseIdx() : member, code, name) ? code
                                                                                                  : QString();
        };
        const auto choices = [](const FilterBar& bar) {
            return centerChoices({}, false, bar.codeOf("member"));
        };
        return new TicksFilter(bar, "centers",
                               {.object = "OptionCenter",
                                .label = "센터",
                                .choices = choices,
                                .after = "member",
                                .isFixed = IsCenterLogin(),
                                .searchObject = "BtnCenterSelect",
                                .search = search});
    };
}

MakeFilter supplier()
{
    return oneOf(
        "supplier", {"OptionPurchase", "매입처", "선택하세요"},
        [](const FilterBar&) { return purchaseCompanyChoices(); }, {}, 130);
}

MakeFilter supplierByName()
{
    const auto find = [](QString& code, QString& name) {
        return SelectPurchaseCompany(GetFranchiseIdx(), code, name);
    };
    return [=](FilterBar& bar) {
        auto* filter = new LookupFilter(bar, "supplier",
                                        {.object = "OptionPurchase",
                                         .label = "매입처",
                                         .find = find,
                                         .all = purchaseCompanyChoices,
                                         .waits = true});
        filter->addButton(ui::makeButton("BtnPurchaseSelect", "검색", [filter] { filter->pick({}); }));
        return filter;
    };
}

MakeFilter storeSupplier(bool withUndefined)
{
    const auto rows = [=](const FilterBar& bar) {
        return clientCompanyChoices(bar.codeOf("store"), {}, withUndefined);
    };
    return oneOf("supplier", {"OptionCompany", "매입처", "선택하세요"}, rows, "store", 130);
}

MakeFilter pos()
{
    const auto rows = [](const FilterBar& bar) {
        const auto* stores = bar.find<StoreFilter>();
        if (!stores || !stores->namesStore()) return Choices();
        return choicesOf(
            "select distinct pos_no, pos_no from ss_master where store_idx = any(:stores) order by 1",
            {{"stores", stores->stores()}});
    };
    return oneOf("pos", {"CbPosNo", "POS번호", "전체"}, rows, "store", 70);
}

MakeFilter materialClasses(const Classes& classes)
{
    const auto choices = [classes](const FilterBar&, int level, const QString& above) {
        if (level > 1 || !classes.inUseOnly) return materialClassChoices(level, above);
        return choicesOf(R"(
            select distinct jaje_l1_cd, jaje_l1_nm from ecm_jaje_pi_1
            where franchise_idx = :franchise and (brand_idx = :brand or :brand is null) and use_yn = 'Y' order by 2, 1)",
                         {{"brand", above}});
    };
    return cascade(classes, {.objects = {"OptionJajePI1", "OptionJajePI2", "OptionJajePI3"}, .first = "선택"},
                   "자재분류", "brand", choices);
}

QStringList storesOfBox(const FilterBar& bar)
{
    const Filter* box = bar.find("store");
    if (box && !box->code().isEmpty()) return {box->code()};
    const QString typed = box ? box->text() : QString();
    const Choices all = choicesOf("select store_idx, store_nm from store_scope(:user, :brand)",
                                  {{"brand", bar.codeOf("brand")}});
    const QStringList names = namesMeant(typed, all);
    QStringList keys;
    for (const auto& [key, name] : all)
        if (typed.isEmpty() || names.contains(name)) keys += key;
    return keys;
}

MakeFilter goodsClasses(const Classes& classes, ClassOrder order)
{
    const auto choices = [classes, order](const FilterBar& bar, int level, const QString& above) {
        const QString prefix = QString("prod_l%1").arg(level);
        return choicesOf(R"(
            select :code, :name from :classes
            where store_idx = any(:stores)
              and (:parent = :above or :above is null) and (use_yn = 'Y' or not :in_use)
            group by 1, 2 order by case when :by_place then min(seq) end, 2, 1)",
                         {{"code", db::Name(prefix + "_cd")},
                          {"name", db::Name(prefix + "_nm")},
                          {"classes", db::Name(QString("pi_%1").arg(level))},
                          {"parent", db::Name(QString("prod_l%1_cd").arg(std::max(1, level - 1)))},
                          {"above", level > 1 ? above : QString()},
                          {"stores", storesOfBox(bar)},
                          {"in_use", classes.inUseOnly && level == 1},
                          {"by_place", order == ClassOrder::AsAtTheTill}});
    };
    return cascade(classes, {.objects = {"CbPiCode", "CbPiCode2", "CbPiCode3"}, .first = "전체"}, {}, "brand",
                   choices, true);
}

MakeFilter ownerClasses(const Classes& classes, const QString& owner)
{
    const auto choices = [owner](const FilterBar& bar, int level, const QString& above) {
        return goodsClassChoices(level, owner.isEmpty() ? bar.codeOf("owner") : owner, above);
    };
    return cascade(
        classes,
        {.objects = {"OptionLargeGroup", "OptionMiddleGroup", "OptionSmallGroup"}, .first = "선택하세요"}, {},
        "owner", choices);
}

template<class Signal>
static MakeFilter refilledOn(Signal signal, const MakeFilter& make)
{
    return [=](FilterBar& bar) {
        Filter* filter = make(bar);
        QObject::connect(bar.find<StoreFilter>(), signal, filter, [filter] {
            if (IsServerConnected(false)) filter->refillKeeping(); // else it keeps all that it offers
        });
        return filter;
    };
}

MakeFilter followingStore(const MakeFilter& make)
{
    return refilledOn(&StoreFilter::textChanged, make);
}

MakeFilter followingPickedStore(const MakeFilter& make)
{
    return refilledOn(&StoreFilter::picked, make);
}

MakeFilter notForStores(const MakeFilter& make)
{
    return adjusted(make, [](Filter& filter) { filter.setVisible(!IsStoreLogin()); });
}

} // namespace filter
