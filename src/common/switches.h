#pragma once
#include <QStringList>

// What single franchise chains had built for them alone. Screens ask by name; only this table knows keys.
struct Switch {
    enum Login { Anyone, StoreLogin, CenterLogin, HeadOfficeLogin };

    QStringList franchises;
    Login login = Anyone;
    bool exceptThese = false;

    // For the franchise and the kind of the running login.
    bool operator()() const;
};

// clang-format off

// Store orders
inline const Switch
    // a line's unit may change between release unit and weight
    IsNotWelfareOrderClient{{"F17061500001"}, Switch::Anyone, true},
    IsNotCollectionReportClient{{"F18121900001"}, Switch::Anyone, true},
    // unit quantities of store lines may be edited
    IsCollectionReportClient{{"F18121900001"}},
    // unit quantities entered by stores are checked
    IsClientE{{"F20081000001", "F11062000001"}, Switch::StoreLogin},
    // the quantity box and purchase vouchers check quantities
    IsClientBOrTest{{"F11062000001", "F18031900001"}},
    // gifts and discounts are no voucher kinds for stores
    IsWelfareOrderClientLogin2{{"F17061500001"}},
    // orders are entered first and submitted later
    IsExtendedOrderKindFranchise{{"F16121200003", "F11062000001", "F17061500001"}},
    // voucher options (all, general, daily), reception times, delivery days per material
    IsClientEOrTest{{"F11062000001", "F20081000001"}},
    // new orders of stores are refused after the reception time
    IsOrderAllowedCheckClient{{"F11062000001", "F20081000001"}},
    // delivery days and dates come from the store's own delivery course
    IsDeliveryDayCheckFranchise{{"F12042300001"}},
    // only materials on the store's account, with royalties
    IsCenterOrderFranchiseKey{{"F16121200003"}},
    // kinds of order of its own, some of them also outside the order window
    IsCenterOrderFranchiseKey2{{"F16121200003"}},
    // materials are offered by store-material group
    IsStoreGroupOrderFranchise{{"F16121200003", "F15040700001", "F15012000001", "F17111400001", "F11070100001",
                                "F12021500001", "F20081000001", "F21120100002"}},
    // lines without a quantity stay in orders that are changed
    IsEmptyLineClient{{"F12042300001", "F11062000001"}},
    // stores can't change the day of shipment, at one chain they always can
    IsFixedShipDayClient{{"F20081000001"}, Switch::StoreLogin}, IsFreeShipDayClient{{"F17061500001"}},
    // when an order is saved, its day of shipment must still be the one of the open window
    IsShipDayCheckedClient{{"F12022400001"}, Switch::StoreLogin},
    // stores may exceed their credit
    IsUnlimitedCreditClient{{"F12022400001"}},
    // lines of an order are numbered
    IsNumberedLineClient{{"F17011300001"}},
    // new orders can take over what the store usually orders for that weekday
    IsUsualQuantityClient{{"F11062000001", "F17061500001"}},
    // returns may hold materials that are no longer supplied
    IsStoppedMaterialReturnClient{{"F18051400004"}},
    // the store order screen has a button for the bill list
    IsClientStoreLoginA{{"F17090500001"}, Switch::StoreLogin},
    // a logistics partner packs and delivers, and reports its quantities
    IsLogisticsPartnerClient{{"F17061500001"}},
    // shipped orders go to one sheet of a workbook, not to a sheet for each store
    IsOneSheetWorkbookClient{{"F21102600003"}},
    // shipments are also listed by the day on which the store opened
    IsStoreOpeningOrderClient{{"F20081000001", "F11062000001"}},
    // head office may merge vouchers
    IsClientGroupF{{"F11062000001", "F15040700001", "F15012000001", "F20081000001"}, Switch::HeadOfficeLogin},
    // printed vouchers choose their price and amount columns by material cost
    IsMaterialCostClient{{"F11062000001", "F17011300001"}};

// Printed statements
inline const Switch
    // a sentence about the materials instead of what the store owes; the marks of the two copies change places
    IsSentenceStatementClient{{"F17011300001"}},
    // small quantities
    IsSmallQuantityStatementClient{{"F13082700001"}},
    // quantities in the fixed-pitch font
    IsFixedQuantityStatementClient{{"F11062000001"}},
    // one copy on a sheet: a wide column of names in small print
    IsWideNameStatementClient{{"F15040700001", "F20081000001", "F15012000001"}},
    // stores pay into the virtual account that they have
    IsVirtualAccountStatementClient{{"F12022400001", "F19081200001"}};

// Logistics centres
inline const Switch
    // centres see neither prices nor amounts, and no Excel or stock buttons
    IsClientOrTestA{{"F17090500001", "F11062000001"}, Switch::CenterLogin},
    // centres may only look at store orders
    IsViewOnlyCenterLogin{{"F13101000002"}, Switch::CenterLogin},
    // orders, returns, disposals and delivery courses are kept per centre
    IsClientB{{"F18031900001"}},
    // prints, ledger, receipts and receivables name the centre
    IsClientGroupC{{"F17011300001", "F11062000001", "F18031900001", "F19021300001"}},
    // centres are offered the materials of all centres, unless an order belongs to one
    IsAllMaterialsClient{{"F12022400001", "F15040700001"}, Switch::CenterLogin},
    // centres choose among all centres
    IsAllCentersClient{{"F18101700001"}, Switch::CenterLogin},
    // the franchise has a default centre
    IsClientGroupD{{"F18031900001", "F11062000001", "F19021300001"}};

// Quantities, stock and menu
inline const Switch
    // stock screens count transfers between stores
    IsWelfareOrderClientLogin{{"F17061500001"}},
    // receipt and issue screens show transfers and offer a choice of centre
    IsWelfareOrderClient{{"F17061500001"}},
    // quantities without a fixed number of decimals are whole
    IsWholeQuantityClient{{"F18051400004"}},
    // items for consignors and their goods
    IsConsignorMenuFranchise{{"F21042700001", "F11062000001"}},
    // a retired item of the menu stays in sight
    IsPembaPointClient{{"F18011600001", "F14073100003"}},
    // the program puts a shortcut on the desktop of stores only
    IsNoShortcutClient{{"F14020400002"}};

// clang-format on

// A new order may be saved although the store's order-time check has failed.
bool IsCenterOrderFranchise();
bool CanDeleteStoreOrder();

// This installation offers the service functions: MODE in ServerConfig.Ini holds the word of this build.
bool IsMaintenanceMode();
// The franchise's data is real; a demonstration must use the test endpoints of outside services.
bool IsLiveNameServer();
