// The editor of receipts.
#include "common/lookups.h"
#include "common/options.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "stock/stores/purchases.h"
#include "subjects/launchers.h"

#include <QHBoxLayout>

namespace stock::stores {

// Who completes a receipt after its late goods were taken in would have them in the stock twice.
static Check lateGoodsCountOnce()
{
    return asking(
        noRowIn("day",
                "미입고 등록에서 이미 입고완료한 자재가 있습니다.\r그 수량까지 입력하면 재고에 두 번 "
                "더해집니다.\r저장하시겠습니까?",
                R"(
        select from erp_order_work_client w
        join erp_order_in_client o using (store_idx, or_statement_cd, or_c_cd)
        join erp_stockin_client r on (r.store_idx, r.st_statement_cd, r.st_c_cd) = (w.store_idx, w.or_statement_cd, w.or_c_cd)
        join erp_yet_stockin_client y on (y.store_idx, y.yet_or_statement_cd, y.yet_c_cd) = (w.store_idx, w.or_statement_cd, w.or_c_cd)
        where or_work_cd = :work and yet_state = '입고완료' and w.or_c_quamtity > st_c_quamtity
          and w.or_c_quamtity + yet_new_c_quamtity > o.or_c_quamtity and yet_new_c_quamtity > 0)"));
}

// Goods that come late with the day proposed would be taken for counted. An order that is younger than its
// day, such as a delivery list, says when they came.
static Check isNotCountedSince()
{
    return asking(noRowIn("day",
                          "입고일자 이후에 실사한 자재가 있습니다.\r실사 후에 들어온 자재이면 입고일자를 "
                          "변경해주십시오.\r저장하시겠습니까?",
                          R"(
        select from erp_order_work_client w
        join erp_order_in_master o using (store_idx, or_statement_cd)
        join erp_stock_count n on (n.place, n.owner, n.jaje_code) = ('own', store_idx, or_c_mat_cd)
        where or_work_cd = :work and or_c_quamtity <> 0 and or_m_in_date = :day
          and or_m_date::date <= :day::date and base_day > :day::date)"));
}

static PurchaseEditor::Description description(bool isNew)
{
    const grid::Format quantity = GetQtyDisplayFormat();
    return {.name = "TfmStockInClient",
            .title = "자재입고 상세 등록",
            .kind = Purchase::Receipt,
            .fields = {Field("expected", "EditOrderDT", "입고예정일", 10).readOnly(),
                       Field("order_key", "EditOrderCD", "발주전표번호", 12).readOnly().beside(),
                       Field("receipt_key", "EditStockInCD", "입고전표번호", 12).readOnly().beside(),
                       Field("day", "EditInDT", "입고일자", Field::Date),
                       Field("remark", "EditBigo", "입고비고", 40).beside(), Field("store", {}).unseen(),
                       Field("supplier", {}).unseen()},
            .grid = "GridWorkClient",
            .columns = {{"or_c_cd", "순번", Count},
                        {"mat_in_name", "자재명", Text.wide(160)},
                        {"or_c_standard", "규격", Centre},
                        {"pimaster_unit_gb_name", "발주단위", Code},
                        {"or_c_cost", "발주단가", Amount},
                        {"or_c_quamtity", "발주수량", quantity},
                        {"work_quamtity", "입고수량", quantity},
                        {"work_money", "입고금액", Amount, Sum},
                        {"work_tax", "입고부가세", Amount, Sum},
                        {"work_sum", "입고합계", Amount, Sum},
                        {"mat_quamtity", "현재고", quantity}},
            .lines = R"(
                select w.or_c_cd, w.or_c_standard, w.or_c_cost, o.or_c_quamtity, o.or_c_cost as ordered_cost,
                       w.or_c_quamtity as work_quamtity, w.or_c_money as work_money, w.or_c_tax as work_tax, w.or_c_sum as work_sum,
                       w.or_c_mat_cd, m.mat_in_name, m.mat_in_barcode, m.mat_quamtity, u.pimaster_unit_gb_name
                from erp_order_work_client w
                left join erp_order_in_client o using (store_idx, or_statement_cd, or_c_cd)
                left join store_material m on (m.store_idx, m.mat_in_cd) = (w.store_idx, w.or_c_mat_cd)
                left join directory.system_option_list u on u.pimaster_unit_gb_cd = w.or_c_unit
                where w.or_work_cd = :work order by w.or_c_cd)",
            .quantity = "work_quamtity",
            .save = "call save_store_receipt(:work, :store, :voucher, :supplier, :day, :remark)",
            .stateLeft = isNew ? "입고등록된 발주전표 입니다! 수정작업을 하여 주십시요!"
                               : "입고등록이 안된 발주전표 입니다! 입고등록을 하여 주십시요!",
            .noLines = "저장할 데이터가 없습니다! 확인하여 주십시요.",
            .checks = {isNew ? isNotCountedSince() : lateGoodsCountOnce()}};
}

static void printLabel(PurchaseEditor& editor)
{
    if (!finishTyping(editor)) return;
    const auto line = editor.lines->currentRow();
    if (!line || line->decimal("work_quamtity") <= 0)
        return ShowMsg("입고등록이 안되어 있거나 입고 수량이 0보다 커야 합니다!");
    launch::ShowBarCodePrint(
        &editor, {editor.form().value("store"), line->text("or_c_mat_cd"), line->text("mat_in_name"),
                  line->text("mat_in_barcode"), Amount.text(line->decimal("ordered_cost")),
                  std::max(1, int(line->decimal("work_quamtity").toInteger(db::Rounding::HalfUp)))});
}

QString editReceipt(QWidget* owner, const QString& store, const QString& order, bool isNew)
{
    const db::Rows header = readRowsToShow(R"(
        select o.store_idx as store, or_m_com_cd as supplier, or_m_in_date as expected, or_statement_cd as order_key,
               st_statement_cd as receipt_key, coalesce(st_m_date, or_m_in_date) as day, st_m_bigo as remark
        from erp_order_in_master o left join erp_stockin_master r on (r.store_idx, r.st_or_statement_cd) = (o.store_idx, o.or_statement_cd)
        where o.store_idx = :store and or_statement_cd = :voucher)",
                                           {{"store", store}, {"voucher", order}});
    if (header.isEmpty()) return {};
    PurchaseEditor editor(description(isNew), order, isNew ? "발주완료" : "입고완료", owner);
    editor.form().load(header.first());
    if (launch::ShowBarCodePrint)
        editor.buttons->addWidget(ui::makeButton("BtnBar", "바코드", [&] { printLabel(editor); }));
    // Until there is a receipt, all that was ordered is expected.
    const bool isCopied = editor.copyLines(R"(
        insert into erp_order_work_client
            (or_work_cd, store_idx, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity,
             or_c_money, or_c_tax, or_c_sum)
        select :work, o.store_idx, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, coalesce(st_c_cost, or_c_cost),
               coalesce(st_c_quamtity, or_c_quamtity), coalesce(st_c_money, or_c_money), coalesce(st_c_tax, or_c_tax),
               coalesce(st_c_sum, or_c_sum)
        from erp_order_in_client o
        left join erp_stockin_client r on (r.store_idx, r.st_statement_cd, r.st_c_cd) = (o.store_idx, o.or_statement_cd, o.or_c_cd)
        where o.store_idx = :store and or_statement_cd = :voucher)");
    return isCopied ? editor.run() : QString();
}

} // namespace stock::stores
