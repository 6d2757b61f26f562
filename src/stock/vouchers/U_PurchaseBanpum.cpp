#include "stock/vouchers/screens.h"

#include "stock/vouchers/purchase_lists.h"

using namespace stock::vouchers;

// What a centre sends back to a supplier, or writes off.
static Report outgoing(const char* className, PurchaseForm form)
{
    const QString name = nameOf(form);
    return reportOf({
        .name = className,
        .form = form,
        .filters = {.states = {{"Y", name + "예정"}, {"A", name + "확정"}},
                    .state = "Y",
                    .sorts = {{"reg_date", "등록일"},
                              {"balju_date", name + "확정일"},
                              {"purchase_order_idx", "전표번호"}}},
        .lastDate = {"balju_date", name + "확정일∇", grid::Day.wide(96)},
        .actions =
            QList{newVoucher(form)} + actionsOf({name, name + "확정(F3)", name + "취소(F4)", "Y", "A"}),
    });
}

void ShowPurchaseBanpumForm()
{
    showForFranchise([] { return outgoing("TfmPurchaseBanpum", PurchaseForm::Return); });
}

void ShowPurchaseDisuseForm()
{
    showForFranchise([] { return outgoing("TfmPurchaseDisuse", PurchaseForm::Disposal); });
}
