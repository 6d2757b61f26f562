#include "common/rooms.h"

#include "common/switches.h"
#include "master/materials/screens.h"

static void changePricesInBulk()
{
    if (HasBulkPriceChange()) ShowJajeDangaChangeForm();
}

static const room::Windows windows{
    {"MENU_fmFranchiseGoodsGroup", ShowFranchiseGoodsGroupForm},
    {"MENU_fmFranchiseMaterialAdd", ShowFranchiseMaterialAddForm},
    {"MENU_FRANGROUPJAJECHULGO", ShowFranchiseGroupJajeChulgoDangaForm},
    {"MENU_fmMaterialMngForStore", ShowMaterialMngForStoreForm},
    {"MENU_fmMaterialMngForJaje", ShowMaterialMngForJajeForm},
    {"MENU_fmPurchMngForMaterial", ShowPurchMngForMaterialForm},
    {"N22", ShowCenterMngForMaterialForm},
    {"MENU_fmMaterialMngForPurch", ShowMaterialMngForPurchForm},
    {"MENU_fmRecipeForFranchise", ShowRecipeForFranchiseForm},
    {"MENU_fmMaterialInfoForProd", ShowMaterialInfoForProdForm},
    {"MENU_fmDistributionSubCenter", ShowDistributionSubCenterForm},
    {"MENU_BAESONG_FOR_JAJE", ShowBaesongForJajeForm},
    {"MENU_LABEL_FOR_JAJE", ShowLabelForJajeForm},
    {"MENU_PRINTFORJAJE", ShowPrintForJajeForm},
    {"MENU_STOREJAJE_GROUP", ShowStoreJajeGroupForm},
    {"MENU_JAJE_COST_MNG", ShowJajeCostMngForm},
    {"MENU_JAJE_DANGA_CHANGE", changePricesInBulk},
    {"MENU_ECMJAJEMASTERSUB", ShowEcmJajeMasterSubForm},
    {"MENU_BALJU_EXTEND_JAJE_BS", ShowBaljuExtendJajeBsForm},
    {"MENU_CONSIGNER_GOODS", ShowGoodsMngForConsignorForm},
};
