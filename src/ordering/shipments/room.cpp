#include "common/rooms.h"

#include "ordering/shipments/screens.h"

static const room::Windows windows{
    {"MENU_fmOrderPresentCondition", ShowOrderPresentConditionForm},
    {"MENU_fmChulgoPresentCondition", ShowChulgoPresentConditionForm},
    {"MENU_fmBanpumPresentCondition", ShowBanpumPresentConditionForm},
};
