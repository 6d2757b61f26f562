#include "subjects/store_pickers.h"

#include "common/choices.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/dialogs/picker.h"
#include "subjects/filters.h"

#include <QComboBox>

static grid::Columns storeColumns(bool withBrand = false)
{
    grid::Columns columns{
        {"STORE_CD", "매장코드", grid::Centre},    {"STORE_NM", "매장명"},
        {"CEO_NM", "대표자명", grid::Centre},      {"STORE_USE_TEXT", "사용여부", grid::Centre},
        {"SHOP_OPEN_DATE", "개점날자", grid::Day}, {"SHOP_CLOSE_DATE", "폐점날자", grid::Day}};
    if (withBrand) columns.insert(1, {"BRAND_NM", "브랜드"});
    return columns;
}

// Users who look after some brands or stores pick among those, also where they may read the sales of all.
static const Picker storeInfoList{
    .name = "TfmStoreInfoList",
    .title = "매장 리스트",
    .filters = {filter::text("search", "OptionStore", "매장명")},
    .columns = storeColumns(),
    .statement = R"(
        select s.*, case s.store_use when 'Y' then '사용' else '중지' end as store_use_text
        from store_scope(:user, :brand, always_limited => true) s
        where has_text(s.store_nm, :search)
        order by s.store_nm)",
    .key = {"store_idx"},
    .emptiesSearch = true,
    .search = {"BtnSearchStart", "검색"},
};

static const Picker storeInfoListGroup{
    .name = "TfmStoreInfoListGroup",
    .title = "매장 리스트",
    .filters = {filter::text("search", "OptionStore", "매장명")},
    .columns = storeColumns(true),
    .statement = R"(
        select s.*, b.brand_nm, case s.store_use when 'Y' then '사용' else '중지' end as store_use_text
        from directory.ecm_store_info s join directory.ecm_brand b using (brand_idx)
        where s.store_idx in (
                select store_idx from store_scope(:user) where :member = :franchise or :with_own
                union all
                select store_idx from ecm_store_info_group
                where master_franchise_idx = :franchise and :member is distinct from :franchise
                  and (franchise_idx = :member or :member is null))
          and (s.brand_idx = :brand or :brand is null)
          and has_text(s.store_nm, :search)
        order by b.brand_nm, s.store_nm)",
    .key = {"store_idx"},
    .search = {"BtnSearchStart", "검색"},
};

// Head office looks at one brand at a time.
static Choices brandsToTick(const FilterBar&)
{
    return IsHeadOfficeLogin() ? brandChoices() : brandChoices("전체", true);
}

static const Picker storeSelect{
    .name = "TfmStoreSelect",
    .title = "매장 선택",
    .filters = {filter::choice("brand",
                               {.object = "OptionBrand", .label = "브랜드", .choices = brandsToTick}),
                filter::text("search", "OptionStore", "매장검색"),
                filter::choice("use", "OptionUse", "사용여부", {{"", "전체"}, {"Y", "사용"}, {"N", "중지"}})},
    .columns = {{"BRAND_NM", "브랜드 명칭"},
                {"BRAND_USE_TXT", "브랜드 사용여부", grid::Centre},
                {"STORE_NM", "매장명칭"},
                {"STORE_USE_TXT", "매장 사용여부", grid::Centre},
                {"CHECK_VALUE_TXT", "선택", grid::Centre}},
    .statement = R"(
        select store_idx, s.store_nm, b.brand_nm,
               case b.brand_use when 'Y' then '브랜드  운영' end as brand_use_txt,
               case s.store_use when 'Y' then '매장 운영' end as store_use_txt,
               case t.check_value when 1 then '선택' end as check_value_txt
        from erp_store_list_temp t
        join store_scope(:user, :brand, open => :use) s using (store_idx)
        join directory.ecm_brand b using (brand_idx)
        where t.temp_idx = :list and has_text(s.store_nm, :search)
        order by b.brand_nm, s.store_nm)",
    .key = {"store_idx"},
    .ticks = "erp_store_list_temp",
    .ticksAll = true,
    .accept = {"BtnOK", "확인"},
    .cancel = {},
};

static const Picker brandSelect{
    .name = "TfmBrandSelect",
    .title = "브랜드 선택",
    .filters = {filter::text("search", "OptionBrand", "브랜드 명칭")},
    .columns = {{"BRAND_NM", "브랜드 명칭"},
                {"BRAND_USE_TXT", "브랜드 사용여부", grid::Centre},
                {"CHECK_VALUE_TXT", "선택", grid::Centre}},
    .statement = R"(
        select brand_idx, b.brand_nm, case b.brand_use when 'Y' then '브랜드  운영' end as brand_use_txt,
               case t.check_value when 1 then '선택' end as check_value_txt
        from erp_brand_list_temp t join directory.ecm_brand b using (brand_idx)
        where t.temp_idx = :list and b.franchise_idx = :franchise and has_text(b.brand_nm, :search)
        order by b.brand_nm)",
    .key = {"brand_idx"},
    .emptiesSearch = true,
    .ticks = "erp_brand_list_temp",
    .accept = {"BtnOK", "확인"},
    .cancel = {},
};

static bool take(const std::optional<db::Row>& row, QString& brand, QString& store, QString& name)
{
    if (!row) return false;
    brand = row->text("brand_idx");
    store = row->text("store_idx");
    name = row->text("store_nm");
    return true;
}

bool ShowStoreInfoList(QString& brand, QString& store, QString& name)
{
    return take(pickRow(storeInfoList, name, {{"brand", brand}}, store), brand, store, name);
}

bool ShowStoreListGroup(const QString& member, QString& brand, QString& store, QString& name, bool withOwn)
{
    const db::Params given{{"member", member}, {"brand", brand}, {"with_own", withOwn}};
    // The picker's button opens the whole list, also where one store alone is in it.
    return take(name.trimmed().isEmpty() ? pickRow(storeInfoListGroup, {}, given, store)
                                         : findOrPickRow(storeInfoListGroup, name, given, store),
                brand, store, name);
}

bool FindOrPickStore(QString& brand, QString& store, QString& name)
{
    return take(findOrPickRow(storeInfoList, name, {{"brand", brand}}, store), brand, store, name);
}

bool FindOrPickPartnerStore(QString& brand, QString& store, QString& name)
{
    Picker partners = storeInfoList;
    partners.columns = partners.columns.first(2);
    partners.statement = R"(
        select brand_idx, store_idx, store_cd, store_nm from directory.ecm_store_info
        where brand_idx = :brand and delete_yn = 'N' and has_text(store_nm, :search) order by store_nm)";
    return take(findOrPickRow(partners, name, {{"brand", brand}}, store), brand, store, name);
}

bool FindStoreByName(QString brand, QString& store, QString& name)
{
    return FindOrPickStore(brand, store, name);
}

bool PickStoreOfSelectedBrand(const QComboBox* brands, QString& store, QString& name)
{
    QString brand = brands->currentData().toString();
    if (!brand.isEmpty()) return ShowStoreInfoList(brand, store, name);
    ShowMsg("브랜드를 먼저 선택해주십시오.");
    return false;
}

bool ShowStoreMultiSelect(const QString& list, const QString& brand)
{
    return tickRows(storeSelect, list, {{"brand", brand}});
}

bool ShowBrandMultiSelect(const QString& list)
{
    return tickRows(brandSelect, list);
}
