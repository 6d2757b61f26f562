#include "common/choices.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "screen/reports/buttons.h"
#include "screen/reports/report_windows.h"
#include "screen/reports/row_editor.h"

using namespace master::materials;

static constexpr auto sameLine = "select from erp_jaje_recipe where store_idx = :store_idx and prod_cd = "
                                 ":prod_cd and jaje_code = :jaje_code";

enum { Goods, Materials, Lines };

// A stored line, or a new one for the current goods and material.
static QString ShowRecipeRegisterDialog(ReportScreen& screen, const std::optional<db::Row>& line)
{
    const auto goods = screen.rowWanted(Goods, "상품을 먼저 선택하십시오.");
    const auto material = line || !goods ? line : screen.rowWanted(Materials, "자재를 먼저 선택하십시오.");
    if (!goods || !material) return {};
    const auto showNames = [&](FormDialog& dialog) {
        dialog.form().setValue("prod_nm", goods->text("prod_nm"));
        dialog.form().setValue("jaje_name", material->text("jaje_name"));
    };
    return editRow(
        {.name = "TfmRecipeForFranchiseRegister",
         .title = "레시피 등록",
         .stored = Stored{.table = "erp_jaje_recipe",
                          .code = "recipe_idx",
                          .owner = {},
                          .parents = {"store_idx", "prod_cd", "jaje_code"},
                          .codes = {.by = CodeRule::Sequence, .sequence = "ERPJAJERECIPE"}},
         .fields = {Field("prod_nm", "상품명").readOnly().group("상품 정보"),
                    Field("jaje_name", "자재명").readOnly().group("자재 정보"),
                    Field("yield_rate", "수        율", Field::Number).upTo(7).initially("100").unit(" % "),
                    Field("used_qty", "사  용  량", Field::Number)
                        .upTo(7)
                        .decimals(3)
                        .initially("1")
                        .unit(material->text("weight_unit")),
                    Field("use_yn", "사용여부", inUseOrNot)},
         .checks = {required("yield_rate", "수율을 확인해주십시오."),
                    required("used_qty", "사용량을 확인해주십시오."),
                    whenNew(noRowIn("used_qty", "중복된 자료가 존재합니다.", sameLine))},
         .texts = {.failed = "등록 작업에 실패하였습니다.", .changeFailed = "수정 작업에 실패하였습니다."},
         .onOpen = showNames},
        line ? line->text("recipe_idx") : QString(),
        {{"store_idx", goods->text("store_idx")},
         {"prod_cd", goods->text("prod_cd")},
         {"jaje_code", material->text("jaje_code")}});
}

static void changeLine(ReportScreen& screen)
{
    if (const auto line = screen.rowWanted(Lines)) screen.edit(Lines, line);
}

static void showAllRecipes(ReportScreen& screen)
{
    const QString brand = screen.valueOf("brand");
    if (brand.isEmpty()) return;
    const Report recipes{
        .name = "TfmRecipeForFranchiseExcel",
        .title = "상품 레시피 엑셀 출력",
        .filters = {},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"PROD_CD", "상품코드", Centre},
                               {"MGR_CD", "상품연동코드", Centre},
                               {"PROD_NM", "상품명", Text.wide(160)},
                               {"JAJE_CODE", "자재코드", Centre},
                               {"NEW_CODE", "자재연동코드", Centre},
                               {"JAJE_NAME", "자재명", Text.wide(160)},
                               {"YIELD_RATE", "적용율", Money},
                               {"USED_QTY", "사용량", Money.places(2, 3)},
                               {"REPEATED", "중복체크", Centre}},
                   .statement = R"(
            select prod_cd, mgr_cd, prod_nm, r.jaje_code, new_code, jaje_name, yield_rate, used_qty,
                   case when row_number() over (partition by prod_cd, r.jaje_code order by recipe_idx) > 1
                        then '중복' end as repeated
            from erp_jaje_recipe r join pi_master using (store_idx, prod_cd)
            join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = r.jaje_code
            where store_idx = :brand order by prod_nm, prod_cd, jaje_name, r.jaje_code, recipe_idx)",
                   .excel = "상품_자재_레시피(%today%)",
                   .sheet = "목록%today%",
                   .excelToReport = true}},
        .actions = {exportButton("BtnExcel", "엑셀 저장")},
        .given = {{"brand", brand}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog(recipes, &screen).exec();
}

static List goodsList()
{
    return {.name = "DBGridPIMaster",
            .title = "상품 목록",
            .columns = {{"PROD_L1_NM", "대분류", Text.wide(76)},
                        {"PROD_L2_NM", "중분류", Text.wide(76)},
                        {"PROD_L3_NM", "소분류", Text.wide(76)},
                        {"PROD_NM", "상품명"},
                        {"SAL_AMT", "판매단가", Money}},
            .statement = R"(
                select p.store_idx, p.prod_cd, p.prod_nm, p.sal_tot_amt as sal_amt, prod_l1_nm, prod_l2_nm, prod_l3_nm
                from pi_master p
                join pi_1 l1 on (l1.store_idx, l1.prod_l1_cd) = (p.store_idx, p.prod_l1_cd)
                left join pi_2 l2 on (l2.store_idx, l2.prod_l2_cd) = (p.store_idx, p.prod_l2_cd)
                left join pi_3 l3 on (l3.store_idx, l3.prod_l3_cd) = (p.store_idx, p.prod_l3_cd)
                where p.store_idx = :brand and p.use_yn = :use and p.virtual = 'N'
                  and (p.prod_l1_cd = :class_1 or :class_1 is null) and (p.prod_l2_cd = :class_2 or :class_2 is null)
                  and (p.prod_l3_cd = :class_3 or :class_3 is null)
                  and has_text(p.prod_nm, :goods)
                order by p.prod_nm)",
            .key = {"PROD_CD"},
            .filters = {brandGoodsClasses(
                            {.objects = {"EditLargeGroupSh", "EditMiddleGroupSh", "EditSmallGroupSh"},
                             .inUseOnly = true}),
                        filter::textOnce("goods", "EditProdNMSh", "상품명"),
                        filter::choice("use", "EditProdUseYN", "사  용", inUseOrNot)},
            .actions = {searchList("BtnProdSearch", Goods, "상품 조회")}};
}

static List materialList()
{
    return {.name = "DBGridJaje",
            .title = "자재 목록",
            .filled = List::ByButton,
            .columns =
                classColumns() + Columns{{"JAJE_NAME", "자재명"}, {"RELEASE_PRICE1", "판매단가", Money}},
            .statement = R"(
                select jaje_code, jaje_name, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, release_price1, weight_unit
                from find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :material, :use)
                where jaje_l1_cd in (select jaje_l1_cd from ecm_jaje_pi_1
                                     where franchise_idx = :franchise and brand_idx = :brand and use_yn = 'Y')
                order by jaje_name)",
            .key = {"JAJE_CODE"},
            .filters = {classesInUse(
                            {.objects = {"EditLargeJajeGroup", "EditMiddleJajeGroup", "EditSmallJajeGroup"},
                             .inUseOnly = true}),
                        filter::textOnce("material", "EditJajeNMSh", "자재명"),
                        filter::choice("use", "EditJajeUseYN", "사  용", usedOrNot)},
            .actions = {searchList("BtnJajeSearch", Materials, "자재 조회")}};
}

static List lineList()
{
    return {.name = "DBAdvGrid3",
            .title = "레시피 자재 목록",
            .filled = List::ByRow,
            .of = "DBGridPIMaster",
            .columns = {{"PROD_NM", "상품명", Text.wide(100)},
                        {"JAJE_NAME", "자재명", Text.wide(100)},
                        {"USED_QTY", "사용량", Quantity.wide(56)},
                        {"WEIGHT_UNIT", "단위", Centre.wide(44)},
                        {"YIELD_RATE", "수율(%)", grid::Count},
                        {"CAL_RELEASE_PRICE", "원가", Money.wide(60), grid::Sum},
                        {"YIELD_PRICE", "수율 원가", Money, grid::Sum}},
            .statement = R"(
                select recipe_idx, :prod_nm::text as prod_nm, r.jaje_code, jaje_name, used_qty, weight_unit, yield_rate,
                       r.use_yn, trim_scale(round(cost, 10)) as cal_release_price,
                       trim_scale(round(cost * yield_rate / 100, 10)) as yield_price
                from erp_jaje_recipe r
                join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = r.jaje_code,
                     coalesce(release_price1 * used_qty / known_weight(release_weight), 0) cost
                where r.store_idx = :store_idx and r.prod_cd = :prod_cd order by jaje_name)",
            .key = {"RECIPE_IDX"},
            .totalLabel = "합   계",
            .band = 1,
            .pane = pane::fields("PanelRecipe", "레시피 자재 구성 목록",
                                 {{"PROD_NM", "상품명"},
                                  {"JAJE_NAME", "자재명"},
                                  {"USE_YN", "사용여부"},
                                  {"USED_QTY", "사용량", Quantity},
                                  {"WEIGHT_UNIT", "단위"},
                                  {"YIELD_RATE", "수    율", Money.unit(" % ")},
                                  {"CAL_RELEASE_PRICE", "원    가", Money},
                                  {"YIELD_PRICE", "수율원가", Money}}),
            .edit = ShowRecipeRegisterDialog,
            .remove = Removal{.statement = "delete from erp_jaje_recipe where recipe_idx = :recipe_idx",
                              .done = "삭제 작업이 성공하였습니다.",
                              .failed = "삭제 작업이 실패하였습니다."},
            .actions = {{"BtnInsert", "등록", [](ReportScreen& screen) { screen.edit(Lines, {}); }},
                        {"BtnUpdate", "수정", changeLine},
                        removeRows("BtnDelete", Lines)}};
}

void ShowRecipeForFranchiseForm()
{
    showReport(Report{.name = "TfmRecipeForFranchise",
                      .title = "상품 별 재료 사용량",
                      .filters = {brandFilter()},
                      .lists = {goodsList(), materialList(), lineList()},
                      .commands = {{Tool::Refresh, &ReportScreen::search}, {Tool::Excel, showAllRecipes}},
                      .searchButton = nullptr,
                      .refusesStores = true,
                      .heights = {1, 1}});
}
