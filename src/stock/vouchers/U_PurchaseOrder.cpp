#include "stock/vouchers/screens.h"

#include "common/dm.h"
#include "common/money.h"
#include "common/options.h"
#include "common/switches.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "stock/vouchers/purchase_lists.h"
#include "stock/vouchers/U_PrintBalju.h"

using namespace stock::vouchers;

static bool isPicked(ReportScreen& screen, const char* name, const QString& missing)
{
    Filter* filter = screen.filters().find(name);
    if (!filter->code().isEmpty()) return true;
    ShowMsg(missing);
    filter->setFocus();
    return false;
}

// For the supplier and the centre that the filters show; its lines are typed into the list.
static void CreateEmptyPurchaseVoucher(ReportScreen& screen)
{
    static constexpr auto insert = R"(
        insert into erp_purchase_order
            (purchase_order_idx, franchise_idx, purchase_code, center_code, form_types, jeonpyo_state, ipgo_pre_date,
             money_sum, tax_sum, total_sum, reg_id, reg_date, upd_id, upd_date)
        values (sql_get_seq('I', 'ERPSTOREBALJULIST', 5), :franchise, :supplier, :center, '1', 'Y', current_date, 0, 0, 0,
                :user, sysdate(), :user, sysdate())
        returning purchase_order_idx)";
    QString voucher;
    if (!isPicked(screen, "supplier", "매입처를 선택해주십시오") ||
        !isPicked(screen, "center", "물류센터를 선택해주십시오") ||
        !inTransaction("저장에 실패하였습니다.",
                       [&] { voucher = tenant().value(insert, screen.parameters(insert)); }))
        return;
    beginLines(screen, "purchase_order_idx", voucher);
}

// Confirmed again, they are to be received as they were ordered: what was corrected of that is gone.
static QString correctedReceipts(const QList<db::Row>& rows)
{
    return remarkOn(rows, R"(
        select count(distinct r.purchase_order_idx) from purchase_voucher_line r
        join erp_purchase_order_list o on o.purchase_order_list_idx = r.ori_purchase_order_list_idx
        where r.purchase_order_idx = any(:vouchers) and r.jeonpyo_state = 'A' and r.form_types = '2'
          and (r.jaje_qty, r.total_sum) is distinct from (o.jaje_qty, o.total_sum))",
                    "입고수량이나 단가를 수정한 전표가 %1 건 있습니다.\r"
                    "취소하면 수정한 내용이 지워지고 발주한 수량과 단가로 되돌아갑니다.\r");
}

static Report purchaseOrders()
{
    const bool seesMoney = IsMoneyShown(MoneyOf::Purchases);
    const Action print{
        "BtnReport", "발주서 출력(F5)",
        [](ReportScreen& screen) { ShowPrintBaljuPreview(&screen, chosen(screen, "voucher")); }, Qt::Key_F5};
    Report report = reportOf({
        .name = "TfmPurchaseOrder",
        .form = PurchaseForm::Order,
        .filters = {.states = {{"Y", "발주예정"}, {"A", "발주확정"}},
                    .sorts = {{"reg_date", "등록일"},
                              {"ipgo_pre_date", "입고예정일"},
                              {"purchase_order_idx", "전표번호"}}},
        .lastDate = {"ipgo_pre_date", "입고예정일∇", grid::Day.wide(96)},
        .actions = QList{newVoucher(PurchaseForm::Order)} +
                   actionsOf({.name = "발주",
                              .confirm = "발주확정(F3)",
                              .cancel = "발주취소(F4)",
                              .from = "Y",
                              .to = "A",
                              .cancelRemark = correctedReceipts}) +
                   QList{print},
        .isTyped = seesMoney && !IsClientBOrTest(),
        .isPicked = seesMoney,
    });
    if (!PurchaseFormTypeOption.is("GRID_TYPE")) report.commands[Tool::New] = CreateEmptyPurchaseVoucher;
    return report;
}

void ShowPurchaseOrderForm()
{
    showForFranchise(purchaseOrders);
}
