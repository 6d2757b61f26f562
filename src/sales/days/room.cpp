#include "common/rooms.h"

#include "sales/days/bill_list.h"
#include "sales/days/screens.h"

static const room::Launchers launchers([] { launch::showReceipt = sales::days::showReceipt; });

static const room::Windows windows{
    {"MENU_fmSaleInquiryForToday", ShowSaleInquiryForTodayForm},
    {"MENU_fmSaleInquiryForToday4", ShowSaleInquiryForToday4Form},
    {"N14", ShowSaleInquiryForToday1Form},
    {"MENU_fmSaleInquiryForPeriod", ShowSaleInquiryForPeriodForm},
    {"MENU_fmSaleInquiryForPeriod4", ShowSaleInquiryForPeriod4Form},
    {"N15", ShowSaleInquiryForPeriod1Form},
    {"MENU_InquiryForPeriod3", ShowSaleInquiryForPeriod3Form},
    {"q1", ShowSaleDeliveryInquiryForm},
    {"MENU_fmSaleInquiryForTime", ShowSaleInquiryForTimeForm},
    {"MENU_fmSaleInquiryForComparisonPeriod", ShowSaleInquiryForComparisonPeriodForm},
    {"MENU_fmSaleInquiryForWeekday", ShowSaleInquiryForWeekdayForm},
    {"MENU_fmSaleInquiryForMonth", ShowSaleInquiryForMonthForm},
    {"N64", ShowSaleInquiryForDeliveryForm},
    {"MENU_fmSearchSaleForMonth", ShowSearchSaleForMonthForm},
    {"MENU_fmSearchSaleForDay", ShowSearchSaleForDayForm},
    {"MENU_fmSearchSaleForDayCompareToBrand", ShowSearchSaleForDayCompareToBrandForm},
    {"MENU_fmSearchSaleForTopD", ShowSearchSaleForTopDForm},
    {"MENU_fmSearchSaleForTop", ShowSearchSaleForTopForm},
    {"MENU_fmSearchSaleForTopM", ShowSearchSaleForTopMForm},
    {"MENU_fmSaleSearchPos", ShowSaleSearchPosForm},
    {"MENU_fmSaleOrdEmp", ShowSaleOrdEmpForm},
    {"MENU_fmSaleCalEmp", ShowSaleCalEmpForm},
    {"MENU_fmSaleInquiryForTable", ShowSaleInquiryForTableForm},
    {"N17", ShowSaleCallForm},
    {"MENU_SaleTypePayment", ShowSaleOrderTypePaymentForm},
    {"MENU_SaleTypeGoods", ShowSaleOrderTypeGoodsForm},
    {"N71", ShowSaleInquiryForPeriod2Form},
    {"MENU_SaleInquiryForStoreMonth", ShowSaleInquiryForStoreMonthForm},
    {"MENU_SearchSaleForMonthPos", ShowSearchSaleForMonthPosForm},
    {"MENU_SaleInWeek2", ShowSaleInquiryForWeek2Form},
    {"MENU_SALEORDEMPBILL", ShowSaleOrdEmpBillForm},
    {"N38", ShowSalePayDetailForm},
    {"MENU_SaleForDayDetail1", ShowSaleInquiryForDayDetailForm},
    {"MENU_fmSaleDaySettle", ShowSaleDaySettleForm},
    {"N24", ShowSaleDeadlineSearchForm},
    {"N39", ShowSaleStateListForm},
};
