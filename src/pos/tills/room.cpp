#include "common/rooms.h"

#include "pos/tills/screens.h"

using namespace pos::tills;

static const room::Windows windows{
    {"MENU_fmShopInfomation", ShowShopInfomationForm},
    {"MENU_fmDiscountCode", ShowDiscountCodeForm},
    {"MENU_fmTellerCode", ShowTellerCodeForm},
    {"MENU_fmShortCutAddressCode", ShowShortCutAddressCodeForm},
    {"MENU_fmOrderSaleCancelCode", ShowOrderSaleCancelCodeForm},
    {"MENU_fmHourlySetup", ShowHourlySetupForm},
    {"MENU_fmUserRegister", ShowUserRegisterForm},
    {"MENU_FmPrintOption", ShowPrintOptionForm},
    {"MENU_fmPeripheral", ShowPeripheralForm},
    {"MENU_fmDeviceLink", ShowDeviceLinkForm},
    {"MENU_fmFunctionKeySetup", ShowFunctionKeySetupForm},
    {"MENU_fmOptionSetup", ShowOptionSetupForm},
    {"N72", ShowStampInfoForm},
    {"MENU_fmAttendance", ShowAttendanceForm},
    {"N27", ShowAttendanceALLForm},
    {"MENU_FMSECOM", ShowSecomForm},
};
