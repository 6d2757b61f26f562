#pragma once

// What the menu opens.
void ShowStoreBaljuManageForm();
void ShowStoreSujuForm();
void ShowStoreBaljuConfirmForm();
void ShowBaljuStoreRoyaltyForm();
void ShowBaljuJajeMngCodeForm();
void ShowBaljuStateViewForm();
