#pragma once

// What the menu opens.
void ShowSaleServiceForm();
void ShowSaleBillServiceForm();
