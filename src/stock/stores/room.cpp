#include "common/rooms.h"

#include "stock/stores/screens.h"

static const room::Windows windows{
    {"MENU_fmMaterialClassInput", ShowMaterialClassInputForm},
    {"MENU_fmMaterialInput", ShowMaterialInputForm},
    {"MENU_fmCompanyInput", ShowCompanyInputForm},
    {"MENU_fmMaterialCostInput", ShowMaterialCostInputForm},
    {"MENU_fmRecipeInput", ShowRecipeInputForm},
    {"MENU_fmOrderInMaster", ShowOrderInMasterForm},
    {"MENU_fmStockInMaster", ShowStockInMasterForm},
    {"MENU_fmReturnInMaster", ShowReturnInMasterForm},
    {"MENU_fmYetStockIn", ShowYetStockInForm},
    {"MENU_fmMaterialManagement", ShowMaterialManagementForm},
    {"MENU_STORE_TRANSFER_SALE", ShowStoreJajeTransferSaleForm},
    {"MENU_fmCollectpayDaySearch", ShowCollectpayDaySearchForm},
    {"MENU_fmOrderAndStockSearch", ShowOrderAndStockSearchForm},
    {"MENU_fmNowMaterialSearch", ShowNowMaterialSearchForm},
    {"MENU_fmCompanyAndStockSearch", ShowCompanyAndStockSearchForm},
    {"MENU_JEGO_AUTO_FIX", ShowJegoAutoFixForm},
};
