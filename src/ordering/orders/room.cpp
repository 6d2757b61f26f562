#include "common/rooms.h"

#include "common/switches.h"
#include "ordering/orders/order_dialogs.h"
#include "ordering/orders/screens.h"
#include "ordering/orders/statement_print.h"
#include "ordering/orders/U_StoreBaljuRegister.h"

static QString enterAsked(QWidget* owner, const launch::StoreVoucher& asked)
{
    return ShowStoreBaljuRegisterDialog(owner,
                                        {.kind = ordering::EntryKind(asked.kind),
                                         .isNew = asked.voucher.isEmpty(),
                                         .voucher = asked.voucher,
                                         .store = asked.store,
                                         .heldCenter = NeedsOneTickedCenter() ? asked.center : QString(),
                                         .givenCenter = asked.center});
}

static const room::Launchers launchers([] {
    launch::ShowStoreBaljuRegisterDialog = enterAsked;
    launch::ShowStatementPrint = ShowStatementPrint;
    launch::ShowMaterialHistory = ShowMaterialHistory;
});

static const room::Windows windows{
    {"MENU_fmStoreSuju", ShowStoreSujuForm},
};
