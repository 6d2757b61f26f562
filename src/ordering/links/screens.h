#pragma once
#include <QString>

class QWidget;

void ShowRollPaperRequestForm();
void ShowSmsChargeRequestForm();
void ShowVatReportRequestForm();
void ShowVirtualAccountForm();
void ShowStoreLinkCdForm();
void ShowFranchiseDuzonIUForm();
void ShowBaljuAutoConfirmEmailForm();

// Pages of the configuration screen; empty for all but stores.
QWidget* MakeDuzonICubePage();
QWidget* MakeDuzonIUPage();

// These return the keys of the orders that were made.
QStringList ShowDalmontOrderImport(QWidget* owner);
QStringList ShowWelfareOrderRegister();
