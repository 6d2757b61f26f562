#include "master/materials/screens.h"
#include "master/materials/words.h"

using namespace master::materials;

static const Report materialMngForStore{
    .name = "TfmMaterialMngForStore",
    .title = "매장 별 자재관리",
    .filters = {filter::brand(filter::BrandFirst::ByLogin), filter::store({.servesOnce = true}),
                filter::choice("open", "OptionStoreUse", "오픈구분", {{"Y", "개점"}, {"N", "폐점"}}),
                filter::choice("orders", "OptionOrderEnable", "주문여부", {{"Y", "가능"}, {"N", "불가능"}}),
                filter::center()},
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "가맹점명",
                  .columns = {{"STORE_NM", "매장명"}, {"CENTER_NAME", "센터명"}},
                  .statement = R"(
                select s.store_idx, s.store_nm, s.brand_idx, c.center_name, array[s.store_idx] as at_stores
                from directory.ecm_store_info s
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
                left join ecm_controlcenter c
                  on c.franchise_idx = :franchise and c.center_code = e.erp_controlcenter_idx
                where s.store_idx = any(:stores) and e.erp_order_enable_yn = :orders
                  and (e.erp_controlcenter_idx = :center or :center is null)
                order by s.store_nm)",
                  .key = {"STORE_IDX"},
              },
              {
                  .name = "DBAdvGrid2",
                  .title = "자재명 관리 목록",
                  .filled = List::ByClick,
                  .columns =
                      {{"JAJE_CODE", "자재코드", grid::Centre},
                       {"JAJE_NAME", "자재명"},
                       {"JAJE_L1_NM", "대분류명"},
                       {"JAJE_L2_NM", "중분류명"},
                       {"JAJE_L3_NM", "소분류명"},
                       {"CHULGO_TYPE_TEXT", "관리여부", grid::Centre},
                       grid::Column("JAJE_USE_YN", "사용여부", grid::Centre).named({{"0", "사용"}}, "중지")},
                  .statement = R"(
                select m.jaje_code, jaje_name, jaje_use_yn, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm,
                       case when w.chulgo_type = 'Y' then null else '출고' end as chulgo_type_text
                from find_materials(:franchise, :brand_idx, :class_1, :class_2, :class_3, :material, :use) m
                left join ecm_jaje_store w on w.franchise_idx = m.franchise_idx and w.jaje_code = m.jaje_code
                                          and w.store_idx = :store_idx
                order by m.jaje_name)",
                  .key = {"JAJE_CODE"},
                  .excel = "매장별자재관리(%today%)",
                  .sheet = "자재목록",
                  .excelToReport = true,
                  .onDoubleClick = turning(1, "chulgo_type_text", release, withhold),
                  .filters = {filter::materialClasses(),
                              filter::text("material", "OptionJajeNM", "자재명", {.after = "brand"}),
                              useOrAllFilter("OptionJajeUseYn")},
                  .actions = {{"BtnGoodsSearch", "상품조회", [](ReportScreen& screen) { screen.follow(1); }},
                              {"BtnAllSelect", "전체선택",
                               forAllListed(1, release, "전체 선택을 선택하셨습니다.\r진행하시겠습니까?")},
                              {"BtnAllCancel", "전체취소",
                               forAllListed(1, withhold,
                                            "[주의]\r전체 취소를 선택하였습니다.\r진행하시겠습니까?")}},
              }},
    .search = "가맹점선택",
    .fillsAtOnce = true,
    .refusesStores = true,
    .searchedBy = {"*"},
};

void ShowMaterialMngForStoreForm()
{
    showReport(materialMngForStore);
}
