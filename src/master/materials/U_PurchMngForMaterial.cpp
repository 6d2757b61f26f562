// Who supplies a material, from either side, and which centres handle it.
#include "master/materials/screens.h"
#include "master/materials/words.h"

using namespace master::materials;

// The table has no unique key.
static constexpr auto linkSupplier = R"(
    merge into ecm_jaje_purchase p using (select) one
    on p.franchise_idx = :franchise and p.jaje_code = :jaje_code and p.purchase_code = :purchase_code
    when matched and purchase_use_yn is distinct from 'Y' then update set purchase_use_yn = 'Y', upd_dt = sysdate_text()
    when not matched then insert (franchise_idx, jaje_code, purchase_code, reg_dt, upd_dt, purchase_use_yn)
                          values (:franchise, :jaje_code, :purchase_code, sysdate_text(), sysdate_text(), 'Y'))";
static constexpr auto unlinkSupplier = R"(
    delete from ecm_jaje_purchase
    where franchise_idx = :franchise and jaje_code = :jaje_code and purchase_code = :purchase_code)";

// A centre handles every material but those from which it is excluded.
static constexpr auto excludeCenter = R"(
    insert into ecm_jaje_center (franchise_idx, jaje_code, center_code, reg_dt, upd_dt, center_use_yn)
    values (:franchise, :jaje_code, :center_code, sysdate_text(), sysdate_text(), 'N')
    on conflict (franchise_idx, center_code, jaje_code) do update set center_use_yn = 'N')";
static constexpr auto includeCenter = R"(
    delete from ecm_jaje_center where franchise_idx = :franchise and jaje_code = :jaje_code and center_code = :center_code)";

static MakeFilter anyUse()
{
    return filter::choice("use", "OptionUseYn", "사용여부", {{"", "전체"}, {"0", "사용"}, {"1", "사용안함"}});
}

static Column useColumn()
{
    return Column("JAJE_USE_YN", "사용여부", Centre.wide(64)).named({{"0", "사용"}});
}

static void readAgain(ReportScreen& screen)
{
    if (Filter* classes = screen.filters(0).find("class")) classes->refill();
    screen.search();
}

// A click into the first list fills the second, in which a double click turns a mark.
static Report pairs(const char* name, const QString& title, const List& first, List second)
{
    second.filled = List::ByClick;
    return {.name = name,
            .title = title,
            .filters = {},
            .lists = {first, second},
            .tools = Tool::Refresh,
            .commands = {{Tool::Refresh, readAgain}},
            .searchButton = nullptr,
            .fillsAtOnce = true,
            .refusesStores = true};
}

static List allMaterials()
{
    return {.name = "DBAdvGrid2",
            .title = "자재 목록",
            .columns = classColumns("명") + Columns{{"JAJE_CODE", "자재코드", Centre.wide(64)},
                                                    {"JAJE_NAME", "자재명"},
                                                    {"STANDARD_TYPE", "규격", Text.wide(80)},
                                                    useColumn()},
            .statement = R"(
                select jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_code, jaje_name, standard_type, jaje_use_yn
                from find_materials(:franchise, null, :class_1, :class_2, :class_3, :material, :use) order by jaje_name)",
            .key = {"JAJE_CODE"},
            .filters = {filter::materialClasses(), filter::textOnce("material", "OptionJajeNM", "자재명"),
                        anyUse()},
            .actions = {searchList("btnMaterialSrch", 0, "자재조회")}};
}

void ShowPurchMngForMaterialForm()
{
    showReport(pairs("TfmPurchMngForMaterial", "자재별 매입처 관리", allMaterials(),
                     {.name = "DBAdvGrid1",
                      .title = "거래처 목록",
                      .columns = {{"PURCHASE_CODE", "거래처코드", Centre},
                                  {"PURCHASE_NAME", "거래처명"},
                                  {"PURCHASE_USE_TEXT", "사용여부", Centre}},
                      .statement = R"(
            select purchase_code, purchase_name,
                   case when purchase_code in (select purchase_code from ecm_jaje_purchase
                                               where franchise_idx = :franchise and jaje_code = :jaje_code
                                                 and purchase_use_yn = 'Y') then '선택' end as purchase_use_text
            from ecm_purchasecompany
            where franchise_idx = :franchise and has_text(purchase_name, :name)
            order by purchase_name)",
                      .key = {"PURCHASE_CODE"},
                      .onDoubleClick = turning(1, "purchase_use_text", linkSupplier, unlinkSupplier),
                      .filters = {filter::textOnce("name", "OptionPurch", "거래처명")},
                      .actions = {searchList("BtnPurchSrch", 1)}}));
}

void ShowMaterialMngForPurchForm()
{
    showReport(pairs("TfmMaterialMngForPurch", "매입처 별 자재관리",
                     {.name = "DBAdvGrid1",
                      .title = "거래처 목록",
                      .columns = {{"PURCHASE_NAME", "거래처명", Text.wide(220)}},
                      .statement = R"(
            select purchase_code, purchase_name from ecm_purchasecompany
            where franchise_idx = :franchise and has_text(purchase_name, :name)
            order by purchase_name)",
                      .key = {"PURCHASE_CODE"},
                      .filters = {filter::textOnce("name", "OptionPurch", "거래처명")},
                      .actions = {searchList("BtnOpen", 0)}},
                     {.name = "DBAdvGrid2",
                      .title = "자재 목록",
                      .columns = Columns{{"JAJE_NAME", "자재명", Text.wide(200)}} + classColumns("명") +
                                 Columns{useColumn(), {"PURCHASE_USE_TEXT", "선택여부", Centre}},
                      .statement = R"(
            select jaje_code, jaje_name, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_use_yn,
                   case when jaje_code in (select jaje_code from ecm_jaje_purchase
                                           where franchise_idx = :franchise and purchase_code = :purchase_code
                                             and purchase_use_yn = 'Y') then '선택' end as purchase_use_text
            from find_materials(:franchise, null, :class_1, :class_2, :class_3, :material, :use) order by jaje_name)",
                      .key = {"JAJE_CODE"},
                      .onDoubleClick = turning(1, "purchase_use_text", linkSupplier, unlinkSupplier),
                      .filters = {filter::materialClasses(), nameFilter("OptionJajeNM"), anyUse()},
                      .actions = {searchList("bsSkinButton1", 1, "상품조회"),
                                  {"BtnAllSelect", "전체선택",
                                   forAllListed(1, linkSupplier, "전체를 선택으로 설정하시겠습니까?")},
                                  {"BtnAllUnselect", "전체취소",
                                   forAllListed(1, unlinkSupplier, "전체를 선택 해지하시겠습니까?")}}}));
}

void ShowCenterMngForMaterialForm()
{
    showReport(pairs("TfmCenterMngForMaterial", "자재별 센터 관리", allMaterials(),
                     {.name = "DBAdvGrid1",
                      .title = "센터 목록",
                      .columns = {{"CENTER_CODE", "센터코드", Centre},
                                  {"CENTER_NAME", "센터명"},
                                  {"CENTER_USE_YN_TEXT", "사용여부", Centre}},
                      .statement = R"(
            select center_code, center_name,
                   case when x.center_use_yn is distinct from 'N' then '선택' end as center_use_yn_text
            from ecm_controlcenter
            left join (select * from ecm_jaje_center where jaje_code = :jaje_code) x using (franchise_idx, center_code)
            where franchise_idx = :franchise and has_text(center_name, :name)
            order by center_name)",
                      .key = {"CENTER_CODE"},
                      .onDoubleClick = turning(1, "center_use_yn_text", includeCenter, excludeCenter),
                      .filters = {filter::textOnce("name", "OptionCenter", "센터명")},
                      .actions = {searchList("BtnCenterSrch", 1)}}));
}
