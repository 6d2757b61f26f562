#include "common/dm.h"
#include "common/lookups.h"
#include "common/ordering/order_kinds.h"
#include "platform/ui/message.h"
#include "stock/centres/screens.h"
#include "stock/centres/U_ErpPosEtcSaleReg.h"
#include "stock/centres/words.h"
#include "subjects/voucher_states.h"

using namespace stock::centres;
using grid::Centre, grid::Column, grid::Money;

namespace {

Column kindColumn()
{
    return Column("sale_type", "구분", Centre)
        .named(codesOf(etcSaleTypeChoices(false) + Choices{{"E", "기타"}}), "미지정");
}

Column stateColumn()
{
    return Column("jeonpyo_state", "상태", Centre.wide(60))
        .named(stateLabels({{"Y", "등록"}, {"A", "확정"}}));
}

grid::Columns amountColumns()
{
    return {{"qty", "수량", Money},
            {"sal_danga", "단가", Money},
            {"sal_amt", "판매공급가", Money},
            {"sal_vat", "판매부가세", Money},
            {"sal_tot_amt", "판매합계", Money}};
}

bool isRegistered(const db::Row& row, const QString& otherwise)
{
    if (!IsServerConnected()) return false;
    const bool holds = GetPosEtcSaleState(row.text("jeonpyo_idx")) == "Y";
    if (!holds) ShowMsg(otherwise);
    return holds;
}

QString editShipment(ReportScreen& screen, const std::optional<db::Row>& row)
{
    if (!row) return OpenPosEtcSaleEditor(&screen, screen.valueOf("store"), {});
    if (!isRegistered(*row, "수정할 수 없는 상태입니다.")) return {};
    return OpenPosEtcSaleEditor(&screen, row->text("store_idx"), row->text("jeonpyo_idx"));
}

// The current one, whatever is ticked.
void DeletePosEtcSale(ReportScreen& screen)
{
    const auto row = screen.rowWanted();
    if (row && isRegistered(*row, "삭제할 수 없는 상태입니다.") &&
        mayDeleteVoucher(row->text("jeonpyo_idx")) &&
        screen.write("delete from erp_pos_etc_sale where jeonpyo_idx = :jeonpyo_idx and jeonpyo_state = 'Y'",
                     ReportScreen::Current, 0, "삭제할 수 없는 상태입니다. 확인해주십시오."))
        screen.grid().goOn();
}

void ExportPosEtcSalesToExcel(ReportScreen& screen)
{
    QStringList vouchers;
    for (const db::Row& row : screen.rowsWanted(ReportScreen::Ticked))
        vouchers += row.text("jeonpyo_idx");
    if (vouchers.isEmpty() || !IsServerConnected()) return;
    LiveGrid lines;
    lines.setColumns(grid::Columns{{"jeonpyo_idx", "등록코드", Centre.wide(104)},
                                   {"store_nm", "매장명"},
                                   kindColumn(),
                                   stateColumn(),
                                   {"reg_date", "등록일", grid::Moment},
                                   {"sale_date", "매출일", grid::Day},
                                   {"prod_nm", "상품명"}} +
                     amountColumns());
    if (lines.load(R"(
            select l.*, s.store_nm, h.sale_type, h.jeonpyo_state, h.reg_date, h.sale_date, g.prod_nm
            from erp_pos_etc_sale h
            join erp_pos_etc_sale_list l using (jeonpyo_idx)
            join directory.ecm_store_info s using (store_idx)
            left join pi_master g using (store_idx, prod_cd)
            where jeonpyo_idx = any(:vouchers) order by s.store_nm, store_idx, jeonpyo_idx, g.prod_nm)",
                   {{"vouchers", vouchers}}))
        ExportGridToExcel(screen.expand("기타출고_(%today%)"), screen.expand("%today%"), lines);
}

Action move(const char* button, const QString& caption, const QString& from, const QString& to,
            const StateChange::Texts& texts, const QStringList& dated)
{
    return changeState(
        {.name = button,
         .caption = caption,
         .table = "erp_pos_etc_sale",
         .from = from,
         .to = to,
         .done = {},
         .dated = dated,
         .key = "jeonpyo_idx",
         .state = "jeonpyo_state",
         .changer = "upd_user",
         .isAllOrNone = true,
         .texts = texts,
         .with = "update erp_pos_etc_sale set reg_type = 'ERP' where jeonpyo_idx = any(:moved)"});
}

} // namespace

ReportScreen* ShowErpPosEtcSaleForm()
{
    const Choices kinds = etcSaleTypeChoices(false);
    QStringList allKinds;
    for (const Choice& kind : kinds)
        allKinds += kind.code;
    return showReport({
        .name = "TfmErpPosEtcSale",
        .title = "기타출고 관리",
        .filters = {brandByLogin(), filter::store({.onEnter = StoreFilter::Pick, .forVouchers = true}),
                    filter::choice("state", "OptionJeonpyo", "전표상태",
                                   {{"", "전체"}, {"Y", "등록"}, {"A", "확정"}}),
                    filter::period({.label = "등록일자",
                                    .fromObject = "BaljuStartDate",
                                    .toObject = "BaljuEndDate",
                                    .from = "entered_from",
                                    .to = "entered_to",
                                    .firstDay = -7,
                                    .useObject = "OptionBaljuDate",
                                    .isUsed = false}),
                    filter::period({.label = "판매일자",
                                    .fromObject = "ChulgoStartDate",
                                    .toObject = "ChulgoEndDate",
                                    .firstDay = -7,
                                    .useObject = "OptionChulgoDate"}),
                    filter::checks("kinds", "OptionSaleType", "구분 상태", kinds, allKinds)},
        .lists = {{.name = "GridStoreBalju",
                   .title = "전표 목록",
                   .columns = {Column::tick(),
                               {"jeonpyo_idx", "등록코드", Centre.wide(104)},
                               {"store_nm", "매장명"},
                               kindColumn(),
                               stateColumn(),
                               {"reg_date", "등록일", grid::Moment},
                               {"sale_date", "매출일", grid::Day},
                               {"money_sum", "공급가", Money},
                               {"tax_sum", "부가세", Money},
                               {"total_sum", "합계", Money},
                               {"note_text", "비고", grid::Text.wide(200)}},
                   .statement = R"(
                       select h.*, s.store_nm from erp_pos_etc_sale h join directory.ecm_store_info s using (store_idx)
                       where store_idx = any(:stores) and h.sale_type = any(:kinds)
                         and h.jeonpyo_state in ('Y', 'A') and (h.jeonpyo_state = :state or :state is null)
                         and (h.reg_date::date between :entered_from::date and :entered_to::date or :entered_from is null)
                         and (h.sale_date between :from::date and :to::date or :from is null)
                       order by h.jeonpyo_idx desc)",
                   .key = {"jeonpyo_idx"},
                   .edit = editShipment},
                  {.name = "GridStoreBaljuList",
                   .title = "상품 목록",
                   .filled = List::ByRow,
                   .columns = grid::Columns{{"prod_nm_txt", "상품명", grid::Text.wide(180)},
                                            {"jaje", "자재명", grid::Text.wide(180)},
                                            {"spec", "규격"}} +
                              amountColumns(),
                   .statement = R"(
                       select case when jaje_code is null then g.prod_nm end as prod_nm_txt, m.jaje_name as jaje,
                              case when jaje_code is null then g.spec else m.standard_type end as spec, l.*
                       from (select prod_cd, null as jaje_code, qty, sal_danga, sal_amt, sal_vat, sal_tot_amt
                             from erp_pos_etc_sale_list where jeonpyo_idx = :jeonpyo_idx
                             union all
                             select prod_cd, jaje_code, sal_tot_qty, sal_danga / coalesce(nullif(recipe_qty, 0), 1),
                                    sal_amt, sal_vat, sal_tot_amt
                             from erp_pos_etc_sale_recipe where jeonpyo_idx = :jeonpyo_idx and :recipes = 'Y') l
                       left join (select * from ecm_jaje_master where franchise_idx = :franchise) m using (jaje_code)
                       left join pi_master g on g.store_idx = :store_idx and g.prod_cd = l.prod_cd
                       order by g.prod_nm, l.prod_cd, jaje_code nulls first)",
                   .fixedOrder = true,
                   .band = 1,
                   .filters = {filter::notForStores(filter::choice("recipes", "OptionJaje", "레시피",
                                                                   {{"N", "감춤"}, {"Y", "보이기"}}))}}},
        .actions = {move("BtnConfirm", "전표확정", "Y", "A",
                         {"전표확정을 하시겠습니까?", "이미 확정된 상태입니다."},
                         {"upd_date", "confirm_date"}),
                    move("BtnCancel", "확정취소", "A", "Y",
                         {"확정취소를 하시겠습니까?", "이미 취소된 상태입니다."}, {"upd_date"})},
        .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save | Tool::Delete | Tool::Excel,
        .commands = {{Tool::Delete, DeletePosEtcSale}, {Tool::Excel, ExportPosEtcSalesToExcel}},
        .fillsAtOnce = true,
        .searchedBy = {"brand", "recipes"},
    });
}
