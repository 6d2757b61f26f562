#pragma once

// Head office and its suppliers
void ShowPurchaseOrderForm();
void ShowPurchaseIpgoForm();
void ShowPurchaseMiIpgoForm();
void ShowPurchaseBanpumForm();
void ShowPurchaseDisuseForm();

// What came of it
void ShowBaljuContrastPurchaseForm();
void ShowBaljuContrastBanpumForm();
void ShowBaljuBonsaBanpumListForm();
void ShowBaljuBonsaDisuseListForm();
void ShowIpgoScheduleListForm();
void ShowJajePurchaseIpgoTotalForm();

// Stores
void ShowStoreBanpumSForm();
void ShowStoreDisuseForm();

// The empty upload sheet of the tax office's service for statements. True when it was saved.
bool ExportESeroStatementExcel();
