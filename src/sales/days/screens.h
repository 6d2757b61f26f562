#pragma once

// What the menu opens.
void ShowSaleInquiryForTodayForm();
void ShowSaleInquiryForTimeForm();
void ShowSaleInquiryForComparisonPeriodForm();
