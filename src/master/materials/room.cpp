#include "common/rooms.h"

#include "master/materials/screens.h"

static const room::Windows windows{
    {"MENU_fmDistributionSubCenter", ShowDistributionSubCenterForm},
    {"MENU_fmMaterialMngForStore", ShowMaterialMngForStoreForm},
};
