#include "common/rooms.h"

#include "common/switches.h"
#include "ordering/orders/cost_histories.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"
#include "ordering/orders/paper/statement_print.h"
#include "ordering/orders/screens.h"

using namespace ordering::orders;

static QString enterAsked(QWidget* owner, const launch::StoreVoucher& asked)
{
    return ShowStoreBaljuRegisterDialog(owner,
                                        {.kind = EntryKind(asked.kind),
                                         .isNew = asked.voucher.isEmpty(),
                                         .voucher = asked.voucher,
                                         .store = asked.store,
                                         .heldCenter = NeedsOneTickedCenter() ? asked.center : QString(),
                                         .givenCenter = asked.center});
}

static const room::Launchers launchers([] {
    launch::ShowStoreBaljuRegisterDialog = enterAsked;
    launch::ShowStatementPrint = ShowStatementPrint;
    launch::ShowMaterialCostHistory = ShowMaterialCostHistory;
});

static const room::Windows windows{
    {"MENU_fmStoreBalju", ShowStoreBaljuManageForm},
    {"MENU_fmStoreSuju", ShowStoreSujuForm},
    {"MENU_fmStoreBaljuConfirm", ShowStoreBaljuConfirmForm},
    {"MENU_STOREBALJU_ROYALTY", ShowBaljuStoreRoyaltyForm},
    {"MENU_BALJU_JAJE_MNG_CODE", ShowBaljuJajeMngCodeForm},
    {"MENU_BALJU_STATE", ShowBaljuStateViewForm},
};
