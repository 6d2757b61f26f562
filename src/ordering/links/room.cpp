#include "common/rooms.h"

#include "common/login.h"
#include "ordering/links/payment_pages.h"
#include "ordering/links/screens.h"
#include "subjects/launchers.h"

static const room::Launchers launchers([] {
    launch::ShowWelfareOrderRegister = ShowWelfareOrderRegister;
    launch::ShowDalmontOrderImport = ShowDalmontOrderImport;
    launch::ShowGoodsPaymentPage = [](QWidget*, const QString& order) { StartGoodsPayment(order); };
    launch::ShowGoodsPaymentRegistration = [](QWidget*) { CheckGoodsPaymentReady(GetStoreIdx()); };
    launch::MakeDuzonICubePage = MakeDuzonICubePage;
    launch::MakeDuzonIUPage = MakeDuzonIUPage;
});

static const room::Windows windows{
    {"MENU_fmRollPaperRequest", ShowRollPaperRequestForm},
    {"MENU_fmSmsChargeRequest", ShowSmsChargeRequestForm},
    {"MENU_fmVatReportRequest", ShowVatReportRequestForm},
    {"MENU_fmVirtualAccount", ShowVirtualAccountForm},
    {"MENU_STORE_LINKCD", ShowStoreLinkCdForm},
    {"MENU_FRAN_DUZON_IU", ShowFranchiseDuzonIUForm},
    {"MENU_BALJU_AUTOCONFIRM", ShowBaljuAutoConfirmEmailForm},
};
