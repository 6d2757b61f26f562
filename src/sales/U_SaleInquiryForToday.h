#pragma once

void ShowSaleInquiryForTodayForm();
