#include "common/login.h"
#include "stock/centres/screens.h"
#include "stock/centres/U_StorePIRecipeProdReg.h"
#include "stock/centres/words.h"

using namespace stock::centres;
using grid::Money, grid::Text;

static QString enterProduction(ReportScreen& screen, const std::optional<db::Row>& row)
{
    return OpenRecipeProductionEditor(&screen, row->text("brand_idx"), row->text("store_idx"),
                                      row->date("base_day"))
               ? row->text("prod_cd")
               : QString();
}

ReportScreen* ShowStorePIRecipeProdForm()
{
    return showReport({
        .name = "TfmStorePIRecipeProd",
        .title = "매장 상품 레시피 생산",
        .filters = {filter::brand(filter::BrandFirst::OwnBrands, {.label = "브랜드"}), filter::oneStore(),
                    filter::emptying(filter::day(false, {"OptionDate", "검색날짜"})),
                    goodsClasses({{"OptionJajePI1", "OptionJajePI2", "OptionJajePI3"}}), materialName(),
                    filter::choice("use", "OptionJajeUse", "사용여부",
                                   {{"", "전체"}, {"Y", "사용"}, {"N", "중지"}})},
        .lists = {{.name = "DBAdvGrid1",
                   .title = "상품 목록",
                   .columns = {{"prod_l1_nm", "대분류", Text.wide(80)},
                               {"prod_l2_nm", "중분류", Text.wide(80)},
                               {"prod_l3_nm", "소분류", Text.wide(80)},
                               {"prod_nm", "상품명", Text.wide(150)},
                               {"product_qty", "생산량", Money},
                               {"discard_qty", "폐기량", Money},
                               {"chulgo_qty", "출고수량", Money},
                               {"bipgo_qty", "취소수량", Money},
                               {"one_used_qty", "투입수량", TwoPlaces},
                               {"one_used_money", "투입금액", TwoPlaces},
                               {"tot_used_qty", "전체수량", Money},
                               {"tot_used_money", "전체금액", Money}},
                   .statement = R"(
                       select prod_cd, g.store_idx, b.store_idx as brand_idx, :day::date as base_day, n.prod_nm,
                              c1.prod_l1_nm, c2.prod_l2_nm, c3.prod_l3_nm, p.*, u.*,
                              coalesce(trunc(tot_used_qty / nullif(product_qty, 0) + 0.005, 2), 0) as one_used_qty,
                              coalesce(trunc(tot_used_money / nullif(product_qty, 0) + 0.005, 2), 0) as one_used_money
                       from producible_goods(:store, :day::date)
                       join pi_master g using (prod_cd)
                       join pi_master b using (prod_cd)
                       cross join lateral (select case when :own_store::text is null then b.prod_nm else g.prod_nm end) n (prod_nm)
                       left join pi_1 c1 on (c1.store_idx, c1.prod_l1_cd) = (g.store_idx, g.prod_l1_cd)
                       left join pi_2 c2 on (c2.store_idx, c2.prod_l1_cd, c2.prod_l2_cd) = (g.store_idx, g.prod_l1_cd, g.prod_l2_cd)
                       left join pi_3 c3 on (c3.store_idx, c3.prod_l2_cd, c3.prod_l3_cd) = (g.store_idx, g.prod_l2_cd, g.prod_l3_cd)
                       cross join lateral (
                           select sum(product_qty) as product_qty, sum(discard_qty) as discard_qty,
                                  sum(chulgo_qty) as chulgo_qty, sum(bipgo_qty) as bipgo_qty
                           from erp_jaje_recipe_product r
                           where (r.store_idx, r.base_day, r.prod_cd) = (g.store_idx, :day::date, g.prod_cd)) p
                       cross join lateral (
                           select sum(r.product_qty) as tot_used_qty, sum(r.product_sum) as tot_used_money
                           from produced_material r
                           where (r.store_idx, r.base_day, r.prod_cd) = (g.store_idx, :day::date, g.prod_cd)) u
                       where g.store_idx = :store and b.store_idx = :brand
                         and (g.use_yn = :use or :use is null) and has_plain_text(n.prod_nm, :name)
                         and (g.prod_l1_cd = :class_1 or :class_1 is null) and (g.prod_l2_cd = :class_2 or :class_2 is null)
                         and (g.prod_l3_cd = :class_3 or :class_3 is null)
                       order by c1.prod_l1_nm, c2.prod_l2_nm, c3.prod_l3_nm, n.prod_nm)",
                   .key = {"prod_cd"},
                   .edit = enterProduction}},
        .tools = Tools(Tool::Refresh) | Tool::Save,
        .fillsAtOnce = IsStoreLogin(),
    });
}
