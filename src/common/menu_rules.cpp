#include "common/menu_rules.h"

#include "common/franchise_group.h"
#include "common/login.h"
#include "common/switches.h"

namespace {

struct Rule {
    enum { OnlyFor, NotFor } mode;
    QStringList franchises, items;
};

// clang-format off
const QList<Rule>& rules()
{
    static const QList<Rule> rules{
        {Rule::OnlyFor, {"F12013000001"}, {"N19", "N20", "N21"}},
        {Rule::OnlyFor, {"F11062000001"},
            {"N22", "MENU_STORE_TRANSFER_SALE", "MENU_KAKAO_AL_SEND", "MENU_KAKAO_AL_MNG"}},
        {Rule::OnlyFor, {"F13121200001"}, {"MENU_fmSearchSaleForDayCompareToBrand"}},
        {Rule::OnlyFor, {"F14080400001"}, {"MENU_fmChulgoAdjustment"}},
        {Rule::OnlyFor, {"F17061500001"},
            {"MENU_STORE_TRANSFER", "MENU_STORE_BALJU_CTRL", "MENU_JAJE_DANGA_CHANGE", "MENU_STOREPI_RECIPE_MNG",
             "MENU_STOREPI_RECIPE_PROD"}},
        {Rule::OnlyFor,
            {"F11062000001", "F12042300001", "F14080400001", "F15061800005", "F15070800001", "F17061500001",
             "F18030200001", "F18051400004", "F18112700001", "F19011100001", "F19070500001", "F19082200001",
             "F19121000001", "F20050600002", "F20061500001", "F21072000001"},
            {"MENU_MIL_SILSA", "MENU_MIL_JEGO", "MENU_MIL_SUBUL"}},
        {Rule::OnlyFor,
            {"F11062000001", "F12042300001", "F14080400001", "F15061800005", "F18112700001", "F19082200001"},
            {"MENU_ErpPosEtcSale"}},
        {Rule::OnlyFor, {"F14112400002"}, {"MENU_STORE_JAGO"}},
        {Rule::OnlyFor, {"F11062000001", "F15042700001"}, {"MENU_fmSaleInquiryForGoodsKid"}},
        {Rule::OnlyFor, {"F11062000001", "F12062000001"}, {"MENU_FMSECOM"}},
        {Rule::OnlyFor, {"F11062000001", "F12042300001"},
            {"MENU_fmDistributionSubCenter", "MENU_LABEL_FOR_JAJE", "MENU_fmJajeOrderSubCenter",
             "MENU_fmJajeOrderSubCenterCnt"}},
        {Rule::OnlyFor, {"F12022400001"}, {"MENU_SUPER_REG"}},
        {Rule::OnlyFor, {"F13082700001"}, {"MENU_FRAN_DUZON_IU"}},
        {Rule::OnlyFor, {"F17011300001"}, {"MENU_PRINTFORJAJE"}},
        {Rule::OnlyFor, {"F16121200003"}, {"MENU_FRAN_EVENT_DATE", "MENU_STOREBALJU_ROYALTY", "MENU_MSG_MANAGER"}},
        {Rule::OnlyFor, IsStoreGroupOrderFranchise.keys(), {"MENU_STOREJAJE_GROUP"}},
        {Rule::OnlyFor, {"F11062000001", "F17011300001", "F18101700001"}, {"MENU_JAJE_COST_MNG"}},
        {Rule::OnlyFor, {"F11062000001", "F17011300001"}, {"MENU_BALJU_JAJE_MNG_CODE"}},
        {Rule::OnlyFor, {"F11062000001", "F15051200001", "F19011100001"},
            {"MENU_fmOpinionTypeMng", "MENU_fmOpinionBoard", "MENU_fmASBoard", "MENU_SORREL"}},
        {Rule::OnlyFor, {"F18112700001", "F19082200001"}, {"MENU_MIL_SUBULBU"}},
        {Rule::OnlyFor, {"F18121900001"},
            {"MENU_ECMJAJEMASTERSUB", "Menu_Quell", "MENU_QuellAll", "MENU_QuellRoyalty", "MENU_QuellFirstHalf",
             "MENU_QuellSecondHalf", "MENU_QuellSubject"}},
        {Rule::OnlyFor, {"F11062000001", "F20081000001"}, {"MENU_BALJU_EXTEND_JAJE_BS"}},
        {Rule::OnlyFor, IsConsignorMenuFranchise.keys(),
            {"MENU_CONSIGNOR", "MENU_SALE_CONSIGNOR", "MENU_CONSIGNER_GOODS"}},
        {Rule::OnlyFor, {"F15051200001"}, {"N66", "N67", "N68", "N69", "N70", "MENU_SaleInMonthAverage"}},
        {Rule::OnlyFor, {"F20081000001"}, {"MENU_BALJU_AUTOCONFIRM"}},
        {Rule::NotFor,
            {"F12042300001", "F14080400001", "F15070800001", "F17061500001", "F18030200001", "F18051400004",
             "F19011100001", "F19070500001", "F19121000001", "F20050600002", "F20061500001", "F21072000001"},
            {"MENU_fmOrderInMaster", "MENU_fmStockInMaster", "MENU_fmReturnInMaster", "MENU_fmYetStockIn",
             "MENU_fmMaterialManagement", "MENU_fmCollectpayDaySearch", "MENU_fmOrderAndStockSearch",
             "MENU_fmNowMaterialSearch", "MENU_fmCompanyAndStockSearch"}},
    };
    return rules;
}
// clang-format on

const QStringList onlyInMaintenance{"MENU_JEGO_AUTO_FIX", "MENU_STAT_WEEK_STORE", "MENU_STAT_WEEK_JAJE"};
const QStringList onlyForGroupMasters{"MENU_FRANGROUPJAJECHULGO", "MENU_FRANGROUP_LOGIN"};

} // namespace

bool IsMenuHiddenForFranchise(const QString& menuItem)
{
    if (onlyInMaintenance.contains(menuItem)) return !IsMaintenanceMode();
    if (onlyForGroupMasters.contains(menuItem)) return GetFranchiseGroupRole() != "M";
    for (const Rule& rule : rules())
        if (rule.items.contains(menuItem))
            return rule.franchises.contains(GetFranchiseIdx()) == (rule.mode == Rule::NotFor);
    return false;
}

QStringList MenuItemsOpenToCenters()
{
    const QString franchise = GetFranchiseIdx();
    if (franchise == "F17061500001" || franchise == "F18101700001")
        return {"MENU_fmFranchiseMaterialAdd", "MENU_fmStoreInfoManager",   "fmStoreManageEmployee1",
                "MENU_fmControlCenter",        "MENU_fmShopDeliveryCource", "MENU_fmShopDeliveryCar",
                "MENU_fmMaterialMngForStore"};
    if (franchise == "F17011300001") return {"MENU_fmFranchiseMaterialAdd"};
    return {};
}
