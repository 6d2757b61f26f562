#include "screen/store_pickers.h"

#include "screen/picker.h"

using grid::Column;

static const Picker storeInfoList{
    .name = "TfmStoreInfoList",
    .title = "매장 리스트",
    .searchObject = "OptionStore",
    .searchLabel = "매장명",
    .columns = {{"STORE_CD", "매장코드", grid::Centre},
                {"STORE_NM", "매장명"},
                {"CEO_NM", "대표자명", grid::Centre},
                {"STORE_USE_TEXT", "사용여부", grid::Centre},
                {"SHOP_OPEN_DATE", "개점날자", grid::Day},
                {"SHOP_CLOSE_DATE", "폐점날자", grid::Day}},
    .statement = R"(
        select s.*, case s.store_use when 'Y' then '사용' else '중지' end as store_use_text
        from store_scope(:user, :brand) s
        where strpos(s.store_nm, :search) > 0 or :search is null
        order by s.store_nm)",
    .emptiesSearch = true,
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
    return take(pickRow(storeInfoList, name, {{"brand", brand}}), brand, store, name);
}

bool FindOrPickStore(QString& brand, QString& store, QString& name)
{
    constexpr auto lookUp = "select * from store_scope(:user, :brand, store_name => :search)";
    return take(findOrPickRow(lookUp, storeInfoList, name, {{"brand", brand}}), brand, store, name);
}
