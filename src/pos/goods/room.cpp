#include "common/rooms.h"

#include "pos/goods/labels.h"
#include "pos/goods/screens.h"

using namespace pos::goods;

static const room::Launchers launchers([] {
    launch::ShowJajeLabelPrint = ShowJajeLabelPrint;
    launch::ShowBarCodePrint = ShowBarCodePrint;
});

static const room::Windows windows{
    {"MENU_fmGoodsRegister", ShowGoodsRegisterForm},
    {"MENU_fmGoodsKeySetup", ShowGoodsKeySetupForm},
    {"MENU_fmSetGoodsRegister", ShowSetGoodsRegisterForm},
    {"MENU_fmSeatKeySetup", ShowSeatKeySetupForm},
    {"MENU_BARCODE_PRINT", ShowLabelPrintForm},
    {"T2", ShowShowCardForm},
    {"MENU_STOREPI_RECIPE_MNG", ShowStorePIRecipeMngForm},
};
