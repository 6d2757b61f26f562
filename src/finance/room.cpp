#include "common/rooms.h"

#include "finance/screens.h"

static const room::Windows windows{
    {"N66", ShowStoreOperationReportForm},
    {"N67", ShowStoreSebuOperationReportForm},
    {"N68", ShowStoreDayOperationReportForm},
    {"N69", ShowStoreTimeOperationReportForm},
    {"N70", ShowStoreMenuOperationReportForm},
    {"MENU_SaleInMonthAverage", ShowSaleInquiryForStoreMonthAverageForm},
    {"MENU_SORREL", ShowSorrelForm},
    {"MENU_FMPROFLOSSDAILY", ShowProfitAndLossDailyForm},
    {"MENU_FMPROFLOSSMONTHLY", ShowProfitAndLossMonthlyForm},
    {"MENU_fmIncomeStatementRegister", ShowIncomeStatementRegisterForm},
    {"MENU_fmIncomeStatement", ShowIncomeStatementForm},
    {"MENU_fmBusinessProfits", ShowBusinessProfitsForm},
    {"MENU_fmSaleDeposit", ShowSaleDepositForm},
    {"MENU_fmSaleWithDraw", ShowSaleWithDrawForm},
};
