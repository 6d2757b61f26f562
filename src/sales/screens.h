#pragma once

// What the menu opens.
void ShowSaleInquiryForTodayForm();
void ShowSaleInquiryForTimeForm();
void ShowSaleInquiryForComparisonPeriodForm();
void ShowSaleServiceForm();
void ShowSaleBillServiceForm();
