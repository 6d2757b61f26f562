#pragma once

// A store against its brand
void ShowStoreOperationReportForm();
void ShowStoreSebuOperationReportForm();
void ShowStoreDayOperationReportForm();
void ShowStoreTimeOperationReportForm();
void ShowStoreMenuOperationReportForm();
void ShowSaleInquiryForStoreMonthAverageForm();
void ShowSorrelForm();

// Profit and loss
void ShowProfitAndLossDailyForm();
void ShowProfitAndLossMonthlyForm();
void ShowIncomeStatementRegisterForm();
void ShowIncomeStatementForm();
void ShowBusinessProfitsForm();

// The cash drawer
void ShowSaleDepositForm();
void ShowSaleWithDrawForm();
