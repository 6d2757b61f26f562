#include "common/lookups.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/ui/message.h"

using namespace master::materials;

// What these stores have ordered of them already is shipped all the same.
static QString ordersLeft(const QStringList& materials, const QStringList& stores)
{
    const int orders = ExecScalarInt(R"(
        select count(distinct balju_idx) from erp_store_balju join erp_store_balju_list using (balju_idx)
        where store_idx = any(:stores) and jaje_code = any(:materials)
          and jeonpyo_state in ('N', 'Y', 'A') and chulgo_date >= current_date)",
                                     {{"stores", stores}, {"materials", materials}});
    return orders > 0 ? QString("\r이미 등록된 발주 %1건은 취소되지 않습니다.").arg(orders) : QString();
}

// For every ticked material at every ticked store.
static Action buttonForTicked(const char* name, const QString& caption, const QString& verb,
                              const char* statement,
                              QString (*remark)(const QStringList&, const QStringList&) = nullptr)
{
    return {name, caption, [=](ReportScreen& screen) {
                const QStringList materials = keysOf(screen.grid(0).model().tickedRows(), "jaje_code"),
                                  stores = keysOf(screen.grid(1).model().tickedRows(), "store_idx");
                if (materials.isEmpty())
                    ShowMsg(verb + "할 자재를 선택해주십시오.");
                else if (stores.isEmpty())
                    ShowMsg(verb + "할 매장을 선택해주십시오.");
                else if (carryOut({.statement = statement,
                                   .question = caption + "을 진행하시겠습니까?" +
                                               (remark ? remark(materials, stores) : QString()),
                                   .done = {},
                                   .given = {{"at_stores", stores}}},
                                  screen))
                    screen.search();
            }};
}

void ShowMaterialMngForJajeForm()
{
    showReport({
        .name = "TfmMaterialMngForJaje",
        .title = "자재 별 매장관리",
        .filters = {brandFilter()},
        .lists =
            {{.name = "DBAdvGrid2",
              .title = "자재 목록",
              .columns =
                  Columns{
                      Column::tick(), {"JAJE_CODE", "자재코드", Centre.wide(64)}, {"JAJE_NAME", "자재명"}} +
                  classColumns("명") +
                  Columns{Column("JAJE_USE_YN", "사용여부", Centre.wide(64)).named({{"0", "사용"}}, "중지")},
              .statement = R"(
                select jaje_code, jaje_name, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_use_yn
                from find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :material, :use) order by jaje_name)",
              .key = {"JAJE_CODE"},
              .filters = {filter::materialClasses(), nameFilter("OptionJajeNM"),
                          useOrAllFilter("OptionJajeUseYn")},
              .actions = {searchList("BtnGoodsSearch", 0, "상품조회")}},
             {.name = "DBAdvGrid1",
              .title = "가맹점",
              .filled = List::ByClick,
              .columns = {Column::tick(),
                          {"STORE_NM", "매장명", Text.wide(150)},
                          {"CHULGO_TYPE_TEXT", "관리여부", Centre},
                          {"CENTER_NAME", "센터명"}},
              .statement = R"(
                select s.store_idx, s.store_nm, c.center_name,
                       case when w.chulgo_type is distinct from 'Y' then '출고' end as chulgo_type_text
                from directory.ecm_store_info s
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
                left join ecm_controlcenter c on c.franchise_idx = :franchise and c.center_code = e.erp_controlcenter_idx
                left join ecm_jaje_store w
                       on w.franchise_idx = :franchise and w.store_idx = s.store_idx and w.jaje_code = :jaje_code
                where s.store_idx = any(:stores) and e.erp_order_enable_yn = :orders
                  and (e.erp_controlcenter_idx = :center or :center is null)
                order by s.store_nm)",
              .key = {"STORE_IDX"},
              .filters = {filter::store(),
                          filter::choice("open", "OptionStoreUse", "오픈구분",
                                         {{"Y", "개점"}, {"N", "폐점"}}),
                          filter::choice("orders", "OptionOrderEnable", "주문여부",
                                         {{"Y", "가능"}, {"N", "불가능"}}),
                          filter::center()},
              .actions = {searchList("BtnStoreSearch", 1, "매장조회"),
                          buttonForTicked("BtnRelease", "출고 선택", "출고", release),
                          buttonForTicked("BtnWithhold", "출고 취소", "취소", withhold, ordersLeft)}}},
        .actions = {searchList("BtnOpen", 1, "가맹점선택")},
        .tools = Tool::Refresh,
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"brand", "open", "orders"},
    });
}
