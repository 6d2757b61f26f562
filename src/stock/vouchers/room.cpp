#include "common/rooms.h"

#include "stock/vouchers/screens.h"

static const room::Windows windows{
    {"MENU_fmfmPurchaseOrder", ShowPurchaseOrderForm},
    {"MENU_fmPurchaseIpgo", ShowPurchaseIpgoForm},
    {"MENU_fmPurchaseMiIpgo", ShowPurchaseMiIpgoForm},
    {"MENU_fmPurchaseBanpum", ShowPurchaseBanpumForm},
    {"MENU_fmPurchaseDisuse", ShowPurchaseDisuseForm},
    {"MENU_fmBaljuContrastPurchase", ShowBaljuContrastPurchaseForm},
    {"MENU_fmBaljuContrastBanpum", ShowBaljuContrastBanpumForm},
    {"MENU_fmBaljuBonsaBanpumList", ShowBaljuBonsaBanpumListForm},
    {"MENU_fmBaljuBonsaDisuseList", ShowBaljuBonsaDisuseListForm},
    {"MENU_fmIpgoScheduleList", ShowIpgoScheduleListForm},
    {"MENU_PUR_JAJE_IPGO", ShowJajePurchaseIpgoTotalForm},
    {"MENU_fmStoreBanpumS", ShowStoreBanpumSForm},
    {"MENU_fmStoreDisUse", ShowStoreDisuseForm},
};
