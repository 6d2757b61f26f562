#pragma once
#include <QString>

class QWidget;

namespace pos::tills {

// What the menu opens.
void ShowShopInfomationForm();
void ShowDiscountCodeForm();
void ShowTellerCodeForm();
void ShowShortCutAddressCodeForm();
void ShowOrderSaleCancelCodeForm();
void ShowHourlySetupForm();
void ShowUserRegisterForm();
void ShowPrintOptionForm();
void ShowPeripheralForm();
void ShowDeviceLinkForm();
void ShowFunctionKeySetupForm();
void ShowOptionSetupForm();
void ShowStampInfoForm();
void ShowAttendanceForm();
void ShowAttendanceALLForm();
void ShowSecomForm();

// The dialogs of these screens. Those that edit a row take an empty code for a new one, and return the code
// of what they saved last, or "".
QString OpenDiscountCodeDialog(const QString& owner, const QString& group, bool isOfGrades,
                               const QString& code);
QString OpenDiscountGoodsDialog(const QString& owner, const QString& group, const QString& code,
                                const QString& row);
QString ShowUserRegisterDetail(const QString& store, const QString& user);
bool ShowUserLevelSetup(QWidget* parent, const QString& store);
bool ShowStampProdCd(QWidget* parent, const QString& brand);
bool ShowStampSendStore(QWidget* parent, const QString& brand, const QString& brandName);

} // namespace pos::tills
