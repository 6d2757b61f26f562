#include "common/rooms.h"

#include "master/company/screens.h"

static const room::Windows windows{
    {"MENU_fmStoreManageEmployee", [] { ShowStoreManageEmployeeForm(UsersOf::HeadOffice); }},
    {"fmStoreManageEmployee1", [] { ShowStoreManageEmployeeForm(UsersOf::Stores); }},
    {"MENU_fmDistributionCenter", ShowDistributionCenterForm},
};
