#include "ordering/orders/screens.h"

#include "common/login.h"
#include "common/lookups.h"
#include "ordering/orders/entry/order_entry.h"
#include "ordering/orders/words.h"
#include "platform/ui/message.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

#include <QPushButton>

using namespace ordering::orders;
using grid::Column, grid::Centre, grid::Moment;

// The royalty is then billed again with the next order.
static void untie(Form& form)
{
    const bool isOnOrder = !readRowsToShow("select from erp_store_balju where balju_idx = :order",
                                           {{"order", form.value("balju_idx")}})
                                .isEmpty();
    const QString situation = isOnOrder ? "발주전표가 있습니다. 초기화시 재청구가 됩니다."
                                        : "발주중이거나 발주중 미완료된 상태입니다.";
    if (agrees(situation + "\r적용 발주를 초기화 하시겠습니까?")) form.setValue("balju_idx", {});
}

static DialogEditor royaltyEditor()
{
    return {
        .name = "TfmBaljuStoreRoyaltyReg",
        .title = "로얄티 등록",
        .stored =
            Stored{.table = "erp_store_balju_royalty",
                   .code = "r_idx",
                   .parents = {"store_idx", "jaje_code", "pay_date"},
                   .codes = {.by = CodeRule::Sequence, .digits = 5, .sequence = "ERP_BALJU_ROYALTY"},
                   .stamps = {stamp::time("reg_date").whenNew(), stamp::user("reg_user").whenNew(),
                              stamp::time("upd_date").whenChanged(), stamp::user("upd_user").whenChanged()}},
        .fields = {Field("pay_money", "EditPayMoney", "금액", Field::Number).upTo(12).initially("0"),
                   Field("balju_idx", "EditBaljuIdx", "전표번호")
                       .filledBy("BtnBaljuDelete", "삭제", untie)
                       .closedWhen([](const Form& form) { return form.value("balju_idx").isEmpty(); }),
                   Field("note_text", "EditNoteText", "설명", 100)},
        .checks = {whenNew(noRowIn("pay_money", "이미 등록되어 있습니다.", R"(
            select from erp_store_balju_royalty
            where (franchise_idx, store_idx, jaje_code, pay_date) = (:franchise, :store_idx, :jaje_code, :pay_date))")),
                   asking(
                       {.column = "pay_money",
                        .holds = [](const Form& form) { return form.isEmpty("balju_idx"); },
                        .message = "전표(%balju_idx%)에 청구된 금액은 변경되지 않습니다.\r저장하시겠습니까?",
                        .fields = {"pay_money"}})},
        .buttons = {"저장"},
        .onOpen =
            [](FormDialog& dialog) {
                dialog.setWindowTitle(dialog.form().isNew() ? "매장 로얄티 등록" : "매장 로얄티 수정");
            },
    };
}

// Stays with the store: its row gets and loses the royalty.
static QString editRoyalty(ReportScreen& screen, const std::optional<db::Row>& store)
{
    return editIn(royaltyEditor(), 1)(screen, store).isEmpty() ? QString() : store->text("store_idx");
}

static bool mayDelete(ReportScreen&, const db::Row& row)
{
    if (!agrees("삭제하시겠습니까?")) return false;
    if (row.text("state") != "READY") ShowMsg("삭제할 수 없는 상태입니다.");
    return row.text("state") == "READY";
}

// Head office bills each store a monthly amount, which goes with its next order.
void ShowBaljuStoreRoyaltyForm()
{
    const Choices states{{"UNREGISTER", "미등록"}, {"READY", "미적용"}, {"DONE", "완료"}, {"ERROR", "오류"}};
    const Choices shown = statesOf(EntryKind::Order) + Choices{states[1], states[3]};
    showReport({
        .name = "TfmBaljuStoreRoyalty",
        .title = "매장 로얄티 관리",
        .filters = {filter::brand(filter::BrandFirst::All), filter::storeByPicker(),
                    filter::day(false, {"OptionDate", "적용월"}),
                    allTicked("states", "OptionRegState", "등록 상태", states)},
        .lists =
            {{
                 .name = "GridJaje",
                 .title = "자재 목록",
                 .columns = {{"jaje_code", "자재코드", Centre.wide(64)}, {"jaje_name", "자재명"}},
                 .statement = R"(
                          select jaje_code, jaje_name from ecm_jaje_master
                          where franchise_idx = :franchise
                            and (store_account_yn = '0'
                                 or jaje_code in (select jaje_code from erp_store_balju_royalty where franchise_idx = :franchise))
                          order by jaje_name)",
                 .key = {"jaje_code"},
             },
             {
                 .name = "GridRoyalty",
                 .title = "매장목록",
                 .filled = List::ByRow,
                 .columns = {Column("store_nm", "매장명").width(150),
                             {"pay_date", "적용월", Centre.wide(64)},
                             Column("shown_state", "전표상태", Centre).named(stateLabels(shown)),
                             {"pay_money", "금액", grid::Money, grid::Sum},
                             {"balju_idx", "발주전표", Centre.wide(104)},
                             {"apply_date", "적용일", Moment},
                             {"note_text", "설명"},
                             {"reg_date", "등록일", Moment},
                             Column("maker", "등록자").width(70),
                             {"upd_date", "수정일", Moment},
                             Column("changer", "수정자").width(70)},
                 .statement = R"(
                          select r.r_idx, s.store_idx, s.store_nm, w.jaje_code, w.pay_date, r.pay_money, r.balju_idx,
                                 r.apply_date, r.note_text, r.reg_date, r.upd_date, maker.us_name as maker,
                                 changer.us_name as changer, x.state,
                                 coalesce(o.jeonpyo_state, nullif(x.state, 'UNREGISTER')) as shown_state
                          from directory.ecm_store_info s
                          cross join (select :jaje_code::text, to_char(:day::date, 'YYYY-MM')) w (jaje_code, pay_date)
                          left join erp_store_balju_royalty r
                              on (r.franchise_idx, r.store_idx, r.jaje_code, r.pay_date) = (:franchise, s.store_idx, w.jaje_code, w.pay_date)
                          left join erp_store_balju o on o.balju_idx = r.balju_idx
                          left join directory.erp_user maker on maker.us_idx = r.reg_user
                          left join directory.erp_user changer on changer.us_idx = r.upd_user
                          cross join lateral (
                              select case when r.r_idx is null then 'UNREGISTER' when r.balju_idx is null then 'READY'
                                          when o.balju_idx is null then 'ERROR' else 'DONE' end) x (state)
                          where s.store_idx = any(:stores) and x.state = any(:states)
                          order by s.store_nm, r.reg_date)",
                 .key = {"store_idx"},
                 .excel = "로얄티_(%today%)",
                 .sheet = "%today%",
                 .excelToReport = true,
                 .edit = editRoyalty,
                 .remove =
                     Removal{
                         .statement =
                             "delete from erp_store_balju_royalty where r_idx = :r_idx and balju_idx is null",
                         .question = {},
                         .failed = "삭제작업에 실패하였습니다.",
                         .check = mayDelete},
             }},
        .tools = Tool::Refresh | Tool::Save | Tool::Delete | Tool::Excel,
        .fillsAtOnce = true,
        .refusesStores = true,
    });
}
