#pragma once

// What the menu opens.
void ShowBaesongForJajeForm();
void ShowBaljuExtendJajeBsForm();
void ShowCenterMngForMaterialForm();
void ShowDistributionSubCenterForm();
void ShowEcmJajeMasterSubForm();
void ShowFranchiseGoodsGroupForm();
void ShowFranchiseGroupJajeChulgoDangaForm();
void ShowFranchiseMaterialAddForm();
void ShowGoodsMngForConsignorForm();
void ShowJajeCostMngForm();
void ShowJajeDangaChangeForm();
void ShowLabelForJajeForm();
void ShowMaterialInfoForProdForm();
void ShowMaterialMngForJajeForm();
void ShowMaterialMngForPurchForm();
void ShowMaterialMngForStoreForm();
void ShowPrintForJajeForm();
void ShowPurchMngForMaterialForm();
void ShowRecipeForFranchiseForm();
void ShowStoreJajeGroupForm();
