#include "common/rooms.h"

#include "sales/days/bill_list.h"
#include "sales/days/screens.h"

static const room::Launchers launchers([] { launch::showReceipt = showReceipt; });

static const room::Windows windows{
    {"MENU_fmSaleInquiryForToday", ShowSaleInquiryForTodayForm},
    {"MENU_fmSaleInquiryForTime", ShowSaleInquiryForTimeForm},
    {"MENU_fmSaleInquiryForComparisonPeriod", ShowSaleInquiryForComparisonPeriodForm},
};
