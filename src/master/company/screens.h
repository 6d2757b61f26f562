#pragma once

// What the menu opens.

// -- Head office
void ShowFranchiseForm();
void ShowFranChisePassForm();
void ShowBrandManageForm();
void ShowBrandLogoManagerForm();
void ShowFranGroupLoginForm();
void ShowYoungSuManagerForm();
void ShowStoreGroupManagerForm();
void ShowGoodsScheduleForm();
void ShowDcCodeScheduleForm();
void ShowPiSltItemScheduleForm();
void ShowPointBoardConfigForm();
void ShowFranEventDateForm();
void ShowMessageMasterForm();

// -- Users
enum class UsersOf { HeadOffice, Stores };
void ShowStoreManageEmployeeForm(UsersOf whose);
void ShowStoreUserListForm();
void ShowLoginViewForm();

// -- Stores
void ShowStoreInfoManagerForm();
void ShowControlCenterForm();
void ShowShopDeliveryCourceForm();
void ShowShopDeliveryCarForm();
void ShowAdvUploadForm();
void ShowStorePIMasterManagerForm();
void ShowStoreSupervisorForm();
void ShowStoreLoanForm();
void ShowStoreErpEasySetupForm();
void ShowStoreBaljuControlForm();
void ShowErpStoreExtForm();

// -- Partners
void ShowShopPurchaseForm();
void ShowDistributionCenterForm();
void ShowDistributionConsignorForm();
