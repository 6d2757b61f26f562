#pragma once

// What a store buys for itself: its codes, its vouchers, its stock.

void ShowMaterialClassInputForm();
void ShowMaterialInputForm();
void ShowCompanyInputForm();
void ShowMaterialCostInputForm();
void ShowRecipeInputForm();

void ShowOrderInMasterForm();
void ShowStockInMasterForm();
void ShowReturnInMasterForm();
void ShowYetStockInForm();
void ShowMaterialManagementForm();
void ShowStoreJajeTransferSaleForm();

void ShowCollectpayDaySearchForm();
void ShowOrderAndStockSearchForm();
void ShowNowMaterialSearchForm();
void ShowCompanyAndStockSearchForm();
void ShowJegoAutoFixForm();
