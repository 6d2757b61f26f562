#include "common/rooms.h"

#include "sales/goods/screens.h"

static const room::Windows windows{
    {"MENU_fmSaleInquiryForGoods", ShowSaleInquiryForGoodsForm},
    {"MENU_fmSaleInquiryForPIGoods", ShowSaleInquiryForPIGoodsForm},
    {"MENU_fmSaleInquiryForPITime", ShowSaleInquiryForPITimeForm},
    {"MENU_fmSaleInquiryForABCGoods", ShowSaleInquiryForABCGoodsForm},
    {"MENU_fmSaleInquiryForPIMonth", ShowSaleInquiryForPIMonthForm},
    {"MENU_fmSaleForOrdEmpNo", ShowSaleForOrdEmpNoForm},
    {"MENU_fmSaleForCalEmpNo", ShowSaleForCalEmpNoForm},
    {"MENU_fmSaleInquiryForSetGoods", ShowSaleInquiryForSetGoodsForm},
    {"N23", ShowSaleInquiryForGoodsDetailForm},
    {"N25", ShowSaleInquiryForpurchaseForm},
    {"N55", ShowSaleMoreInquiryForGoodsForm},
    {"MENU_U_SaleInquiryForGoods123", ShowSaleInquiryForGoods123Form},
    {"MENU_fmSaleInquiryForGoodsKid", ShowSaleInquiryForGoodsKidForm},
    {"MENU_StoreGoods", ShowSaleInquiryForStoreGoodsForm},
    {"MENU_fmSaleInquiryForGoodsTake", ShowSaleInquiryForGoodsTakeForm},
    {"MENU_fmSaleInquiryForGoodsF", ShowSaleInquiryForGoodsFForm},
    {"d2", ShowSaledayToStoreForm},
    {"MENU_fmSaleInquiryForPITime2", ShowSaleInquiryForPITime2Form},
    {"Menu_SalePiDay", ShowSaleInquiryForPIDayForm},
    {"MENU_BillToProd", ShowSaleInQuiryForbillProdSelectForm},
    {"MENU_SaleInquiryForProdL1ABCGoods", ShowSaleInquiryForProdL1ABCGoodsForm},
    {"Menu_GoodsSaleG", ShowSaleInquiryForGoodsSaleGForm},
    {"MENU_SALE_CONSIGNOR", ShowSaleConsignorGoodsForm},
    {"MENU_fmERPGoodsRegister", ShowERPGoodsRegisterForm},
    {"MENU_fmSaleInquiryForERPGoods", ShowSaleInquiryForERPGoodsForm},
    {"MENU_fmSaleInquiryForERPStoreGoods", ShowSaleInquiryForERPStoreGoodsForm},
};
