// For which of its goods a store uses the recipe of head office.
#include "common/login.h"
#include "pos/goods/class_tree.h"
#include "pos/goods/screens.h"
#include "screen/filters/cascade_filter.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

namespace pos::goods {
namespace {

const Report composition{
    .name = "TfmJajeRecipeView",
    .title = "레시피 구성 목록",
    .filters = {},
    .lists = {{
        .name = "DBAdvGrid3",
        .title = "상품 목록",
        .columns = {{"PROD_NM", "상품명", grid::Text.wide(180)},
                    {"JAJE_NAME", "자재명", grid::Text.wide(220)},
                    {"USED_QTY", "사용량", grid::Quantity},
                    {"WEIGHT_UNIT", "단위", grid::Centre},
                    {"YIELD_RATE", "수율(%)", grid::Money},
                    {"CAL_RELEASE_PRICE", "원가", grid::Money, grid::Sum},
                    {"YIELD_PRICE", "수율 원가", grid::Money, grid::Sum},
                    {"USE_YN_TXT", "사용여부", grid::Centre}},
        .statement = R"(
            select prod_nm, jaje_name, used_qty, weight_unit, yield_rate, cost as cal_release_price, cost * yield_rate / 100 as yield_price,
                   case r.use_yn when 'Y' then '사용' else '미사용' end as use_yn_txt
            from erp_jaje_recipe r
            join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = r.jaje_code
            left join pi_master g on g.store_idx = r.store_idx and g.prod_cd = r.prod_cd,
            coalesce(with_tax(release_price1, m.tax_sw = '0') * used_qty / known_weight(release_weight), 0) cost
            where r.store_idx = :brand_idx and r.prod_cd = :prod_cd order by jaje_name)",
        .totalLabel = "합   계",
    }},
    .searchButton = nullptr,
    .fillsAtOnce = true,
};

// The statement that gives a row its use, whether it is there already or not.
QByteArray setting(const QByteArray& use)
{
    return R"(
        insert into erp_store_pi_recipe_mng (store_idx, prod_cd, use_yn, reg_user) values (:store_idx, :prod_cd, )" +
           use + R"(, :user)
        on conflict (store_idx, prod_cd) do update set use_yn = excluded.use_yn, upd_user = :user, upd_date = sysdate())";
}

Action applying(const char* name, const QString& caption, const QByteArray& use)
{
    return {name, caption, [=](ReportScreen& screen) {
                const qsizetype count =
                    screen.rowsWanted(ReportScreen::Ticked, 0, "자재가 존재하지 않습니다.").size();
                if (count == 0) return;
                if (agrees("선택하신 상품을 " + caption + " 하시겠습니까?") &&
                    screen.write(setting(use), ReportScreen::Ticked, 0, "작업에 실패하였습니다."))
                    ShowMsg(QString("%1 건이 적용되었습니다.").arg(count));
            }};
}

void openRecipe(ReportScreen& screen, const db::Row& goods, const QByteArray& field)
{
    if (field.toUpper() == "RECIPE_CHECK" && !IsStoreLogin())
        ReportDialog(composition, &screen, goods).exec();
}

void turnUse(ReportScreen& screen, const db::Row& goods, const QByteArray& field)
{
    if (field.toUpper() == "RECIPE_USE" && agrees(goods.text("prod_nm") + "\r\r 변경하시겠습니까?"))
        screen.write(setting(goods.text("recipe_use").isEmpty() ? "1" : "0"), ReportScreen::Current, 0,
                     "작업에 실패하였습니다.");
}

Filter* storeClasses(FilterBar& bar)
{
    const auto choices = [&bar](int level, const QString& above) {
        return realClasses(bar.codeOf("store"), level, above, {.byName = true});
    };
    return new CascadeFilter(bar, "class",
                             {.label = {},
                              .levels = {{"class_1", "OptionJajePI1", "대분류"},
                                         {"class_2", "OptionJajePI2", "중분류"},
                                         {"class_3", "OptionJajePI3", "소분류"}},
                              .choices = choices,
                              .after = "store"});
}

const Report recipes{
    .name = "TfmStorePIRecipeMng",
    .title = "상품 레시피 설정",
    .filters = {filter::brand(filter::BrandFirst::OwnBrands, {.label = "브랜드"}),
                filter::oneStore("매장을 먼저 선택해주십시오."), storeClasses,
                filter::text("name", "OptionJajeName", "자재명"),
                filter::choice("use", "OptionJajeUse", "사용여부", {{"Y", "사용"}, {"N", "중지"}})},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {grid::Column::tick(),
                    {"PROD_L1_NM", "대분류"},
                    {"PROD_L2_NM", "중분류"},
                    {"PROD_L3_NM", "소분류"},
                    {"PROD_NM", "상품명", grid::Text.wide(240)},
                    grid::Column("RECIPE_CHECK", "레시피 설정", grid::Centre).marked(),
                    grid::Column("RECIPE_USE", "사용여부", grid::Centre).marked()},
        .statement = R"(
            select g.store_idx, s.brand_idx, g.prod_cd, prod_l1_nm, prod_l2_nm, prod_l3_nm, shown as prod_nm,
                   (select '설정' from erp_jaje_recipe
                    where store_idx = s.brand_idx and prod_cd = g.prod_cd and use_yn = 'Y' limit 1) as recipe_check,
                   case r.use_yn when 1 then '사용' end as recipe_use
            from pi_master g
            join directory.ecm_store_info s using (store_idx)
            left join pi_1 using (store_idx, prod_l1_cd)
            left join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd)
            left join pi_3 using (store_idx, prod_l2_cd, prod_l3_cd)
            left join erp_store_pi_recipe_mng r using (store_idx, prod_cd)
            join pi_master h on h.store_idx = s.brand_idx and h.prod_cd = g.prod_cd,
            concat(case when :own_store::text is null then h.prod_nm else g.prod_nm end) shown
            where g.store_idx = :store and g.virtual = 'N' and g.use_yn = :use
              and (g.prod_l1_cd = :class_1 or :class_1 is null) and (g.prod_l2_cd = :class_2 or :class_2 is null)
              and (g.prod_l3_cd = :class_3 or :class_3 is null) and (strpos(upper(shown), upper(:name)) > 0 or :name is null)
            order by prod_l1_nm, prod_l2_nm, prod_l3_nm, shown)",
        .key = {"prod_cd"},
        .onRow = openRecipe,
        .onDoubleClick = turnUse,
    }},
    .actions = {applying("BtnUpdateCancel", "사용 적용", "1"), applying("BtnUpdateOK", "미사용 적용", "0")},
    .tools = Tool::Refresh,
};

} // namespace

void ShowStorePIRecipeMngForm()
{
    showReport(recipes);
}

} // namespace pos::goods
