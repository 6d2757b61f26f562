#include "ordering/orders/U_BaljuIpgoReg.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "common/options.h"
#include "platform/ui/message.h"
#include "screen/reports/report_windows.h"

#include <QCloseEvent>

using grid::Column, grid::Sum;

static bool isShipped(const QString& order)
{
    return LookupFieldValue("select jeonpyo_state from erp_store_balju where balju_idx = :order",
                            {{"order", order}}) == "B";
}

static void book(ReportScreen& screen, bool isDirect)
{
    constexpr auto process = "call pramo_ipgo_process_ver2(:work, :order, :is_direct, :user)";
    const QString question =
        QString("입고확정을 하시겠습니까?\r확정시 출고수량과 입고수량이\r동일하지 않으면 %1,\r"
                "확정에 대한 전표는 취소가 불가능합니다.\r진행하시겠습니까?")
            .arg(isDirect ? "수동으로 반품전표를 생성하시고" : "자동 반품전표가 생성되고");
    try {
        if (screen.grid().lineCount() == 0) return ShowMsg("출고 자재가 존재하지 않습니다.");
        if (!isShipped(screen.valueOf("order"))) return ShowMsg("출고 상태에서 확정이 가능합니다.");
        if (!agrees(question)) return;
        db::Transaction transaction(tenant());
        screen.grid().requireShown();
        tenant().exec(process, screen.parameters(process));
        transaction.commit();
        acceptDialog(screen);
    } catch (const db::Error& error) {
        ShowFailure("작업에 실패하였습니다:%1", error);
    }
}

static CellEdit receivedQuantity()
{
    const auto isAtMostShipped = [](const db::Row& row, const QString& typed) {
        if (db::Decimal::parse(typed).value_or(0) <= row.decimal("chulgo_qty")) return true;
        ShowMsg("입고수량은 출고수량보다 많을 수 없습니다.");
        return false;
    };
    return {.field = "ipgo_qty",
            .write = R"(
                update erp_store_ipgo_temp_pramo w
                set ipgo_qty = q, ipgo_money = chulgo_money * q / nullif(chulgo_qty, 0),
                    ipgo_tax = chulgo_tax * q / nullif(chulgo_qty, 0)
                from (select :value::numeric) typed (q)
                where group_idx = :work and jaje_code = :jaje_code)",
            .check = isAtMostShipped};
}

static Report receipt(const QString& order, bool isDirect)
{
    const bool isOpen = isShipped(order);
    const grid::Format quantity = GetQtyDisplayFormat().wide(68);
    constexpr grid::Format amount = grid::Money.places(2).wide(92);
    return {
        .name = "TfmBaljuIpgoReg",
        .title = "입고 등록",
        .filters = {},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {Column("jaje_name", "자재명").width(170),
                        {"standard_type", "규격"},
                        Column("ord_unit", "단위").width(50),
                        {"inbox_qty", "발주수량", quantity, Sum},
                        {"chulgo_qty", "출고수량", quantity, Sum},
                        {"chulgo_money", "출가공급가", amount, Sum},
                        {"chulgo_tax", "출고부가세", amount, Sum},
                        {"ipgo_qty", "입고수량", quantity, Sum},
                        {"ipgo_money", "입고공급가", amount, Sum},
                        {"ipgo_tax", "입고부가세", amount, Sum}},
            .statement = R"(
                select w.*, m.jaje_name, m.standard_type
                from erp_store_ipgo_temp_pramo w
                join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = w.jaje_code
                where w.group_idx = :work order by m.jaje_name)",
            .key = {"jaje_code"},
            .edits = isOpen ? QList{receivedQuantity()} : QList<CellEdit>(),
        }},
        .actions = {{.name = "BtnOK",
                     .caption = "입고확정",
                     .run = [=](ReportScreen& screen) { book(screen, isDirect); },
                     .enabled = [=](ReportScreen&) { return isOpen; }},
                    {"BtnCancel", "취소", rejectDialog}},
        .given = {{"order", order}, {"is_direct", isDirect}},
        .search = "갱신",
        .fillsAtOnce = true,
        .work = Work{.tables = {{"erp_store_ipgo_temp_pramo", "group_idx"}},
                     .fill = "call pramo_ipgo_temp_ver2(:work, :order)",
                     .failure = "작업에 실패하였습니다:%1"},
    };
}

bool ShowBaljuIpgoReg(QWidget* owner, const QString& order, bool isDirect)
{
    struct Dialog : ReportDialog {
        using ReportDialog::ReportDialog;
        void closeEvent(QCloseEvent* event) override { event->ignore(); } // only the buttons close it
    };
    const Report report = receipt(order, isDirect);
    return Dialog(
               Reports{.name = report.name, .title = report.title, .tabs = {report}, .closeButton = nullptr},
               owner)
               .exec() == QDialog::Accepted;
}
