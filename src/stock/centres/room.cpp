#include "common/rooms.h"

#include "stock/centres/screens.h"

static const room::Windows windows{
    {"MENU_fmCenterJegoList", ShowCenterJegoListForm},
    {"MENU_fmCenterJajeSubalList", ShowCenterJajeSubalListForm},
    {"t3", ShowCenterMaterialManagementForm},
    {"MENU_MIL_JEGO", ShowStoreJegoListForm},
    {"MENU_MIL_SUBUL", ShowStoreJajeSubalListForm},
    {"MENU_MIL_SUBULBU", ShowStoreJajeSuBulForm},
    {"MENU_STORE_JAGO", ShowStoreGoodJegoForm},
    {"MENU_MIL_SILSA", ShowStoreJajeManagementForm},
    {"MENU_STORE_TRANSFER", ShowStoreJajeTransferForm},
    {"MENU_ErpPosEtcSale", ShowErpPosEtcSaleForm},
    {"MENU_STOREPI_RECIPE_PROD", ShowStorePIRecipeProdForm},
    {"MENU_STORESILSA_JEGO", ShowStoreSilsaJegoForm},
    {"MENU_STORESILSA_JEGO_STATE", ShowStoreSilsaJegoStateForm},
};
