#include "master/materials/screens.h"
#include "master/materials/words.h"

using namespace master::materials;

// What a dish takes of each material, what that costs, and how many dishes a release unit makes.
void ShowMaterialInfoForProdForm()
{
    showReport({
        .name = "TfmMaterialInfoForProd",
        .title = "상품 별 재료/단가 자료",
        .filters = {brandFilter(),
                    brandGoodsClasses(
                        {.objects = {"EditLargeGroupSh", "EditMiddleGroupSh", "EditSmallGroupSh"},
                         .inUseOnly = true}),
                    filter::text("goods", "EditProdNMSh", "상품명", {.after = "brand"})},
        .lists = {{
            .name = "DBGridRecipe",
            .columns = {{"PROD_L1_NM", "대분류", Text.wide(90)},
                        {"PROD_NM", "상품명", Text.wide(150)},
                        {"SAL_TOT_AMT", "단가", Money},
                        {"JAJE_NAME", "식재료", Text.wide(150)},
                        {"RELEASE_WEIGHT", "규격", Quantity},
                        {"WEIGHT_UNIT", "규격단위", Centre.wide(64)},
                        {"RELEASE_PRICE1", "단가", Money},
                        {"USED_QTY", "사용량", Quantity},
                        {"USED_UNIT", "사용량단위", Centre.wide(76)},
                        {"WONGA", "단위단가", Money},
                        {"PROD_QTY", "생산수량", Money.places(1)}},
            .statement = R"(
                select prod_l1_nm, prod_nm, sal_tot_amt, jaje_name, release_weight, weight_unit, release_price1, used_qty,
                       weight_unit as used_unit,
                       case release_weight when 0 then 0 else release_price1 * used_qty / release_weight end as wonga,
                       case used_qty when 0 then 0 else release_weight / used_qty end as prod_qty
                from directory.ecm_brand b
                join pi_master p on p.store_idx = b.brand_idx
                join pi_1 using (store_idx, prod_l1_cd)
                left join erp_jaje_recipe r using (store_idx, prod_cd)
                left join ecm_jaje_master m on (m.franchise_idx, m.jaje_code) = (b.franchise_idx, r.jaje_code)
                where b.franchise_idx = :franchise and (b.brand_idx = :brand or :brand is null)
                  and p.use_yn = 'Y' and p.virtual = 'N'
                  and (prod_l1_cd = :class_1 or :class_1 is null) and (prod_l2_cd = :class_2 or :class_2 is null)
                  and (prod_l3_cd = :class_3 or :class_3 is null)
                  and has_text(prod_nm, :goods)
                order by prod_l1_nm, prod_nm, jaje_name)",
            .excel = "상품별재료단가(%today%)",
            .sheet = "목록%today%",
            .excelToReport = true,
        }},
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"brand", "class"},
    });
}
