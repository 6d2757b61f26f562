#include "common/rooms.h"

#include "sales/receipts/screens.h"

static const room::Windows windows{
    {"MENU_fmSaleService", ShowSaleServiceForm},
    {"MENU_fmSaleBillService", ShowSaleBillServiceForm},
};
