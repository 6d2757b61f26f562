#include "common/rooms.h"

#include "master/company/screens.h"

static const room::Windows windows{
    {"MENU_fmFranchise", ShowFranchiseForm},
    {"MENU_fmFranChisePass", ShowFranChisePassForm},
    {"MENU_fmBrandManage", ShowBrandManageForm},
    {"MENU_fmBrandLogoManager", ShowBrandLogoManagerForm},
    {"MENU_fmBrandLogoManager1", ShowBrandLogoManagerForm},
    {"MENU_FRANGROUP_LOGIN", ShowFranGroupLoginForm},
    {"MENU_fmYoungSuManager", ShowYoungSuManagerForm},
    {"MENU_fmStoreGroupManager", ShowStoreGroupManagerForm},
    {"MENU_fmGoodsSchedule", ShowGoodsScheduleForm},
    {"MENU_fmDcCodeSchedule", ShowDcCodeScheduleForm},
    {"MENU_fmPiSltItemSchedule", ShowPiSltItemScheduleForm},
    {"MENU_BOARD_POINT", ShowPointBoardConfigForm},
    {"MENU_FRAN_EVENT_DATE", ShowFranEventDateForm},
    {"MENU_MSG_MANAGER", ShowMessageMasterForm},

    {"MENU_fmStoreManageEmployee", [] { ShowStoreManageEmployeeForm(UsersOf::HeadOffice); }},
    {"fmStoreManageEmployee1", [] { ShowStoreManageEmployeeForm(UsersOf::Stores); }},
    {"MENU_fmStoreUserList", ShowStoreUserListForm},
    {"MENU_fmLoginView", ShowLoginViewForm},

    {"MENU_fmStoreInfoManager", ShowStoreInfoManagerForm},
    {"MENU_fmControlCenter", ShowControlCenterForm},
    {"MENU_fmShopDeliveryCource", ShowShopDeliveryCourceForm},
    {"MENU_fmShopDeliveryCar", ShowShopDeliveryCarForm},
    {"D1", ShowAdvUploadForm},
    {"MENU_PIMASTER_LOCK", ShowStorePIMasterManagerForm},
    {"MENU_STORE_SUPERVISOR", ShowStoreSupervisorForm},
    {"MENU_STORE_LOAN", ShowStoreLoanForm},
    {"MENU_STORE_EASY_SETUP", ShowStoreErpEasySetupForm},
    {"MENU_STORE_BALJU_CTRL", ShowStoreBaljuControlForm},
    {"MENU_ERP_STORE_EXT", ShowErpStoreExtForm},

    {"MENU_fmShopPurchase", ShowShopPurchaseForm},
    {"MENU_fmDistributionCenter", ShowDistributionCenterForm},
    {"MENU_CONSIGNOR", ShowDistributionConsignorForm},
};
