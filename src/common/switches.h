#pragma once
#include <QStringList>

// What single franchise chains had built for them alone. Screens ask by name and know no keys.
// A new one stands under the folder that asks for it and is named after what differs. Which items of the menu
// a chain has is told by menu_rules.cpp, its kinds of order by order_kinds.cpp, and what its printed
// statements have of their own by `statement_rule` (routines/ordering/orders/statement_rows.sql).
struct Switch {
    enum Login { Anyone, StoreLogin, NoStoreLogin, CenterLogin, HeadOfficeLogin };

    const char* franchises; // their keys, between blanks
    Login login = Anyone;
    bool exceptThese = false;

    QStringList keys() const { return QString(franchises).split(' '); }
    // For the franchise and the kind of the running login.
    bool operator()() const;
};

// The same for the logins of single stores.
struct StoreSwitch {
    const char* stores;
    bool operator()() const;
};

// clang-format off

// Everywhere: store orders
inline constexpr Switch
    // materials are picked without their management codes, and their units and prices may change there
    IsNotWelfareOrderClient{"F17061500001", Switch::Anyone, true},
    // asked by no screen
    IsNotCollectionReportClient{"F18121900001", Switch::Anyone, true},
    // sub-materials follow their materials' quantities, units stay, and orders aren't entered by touch
    IsCollectionReportClient{"F18121900001"},
    // stores order whole units: what they type is rounded up
    IsClientE{"F20081000001 F11062000001", Switch::StoreLogin},
    // purchase dialogs take quantities below 0; purchase lists let no quantity or material be changed
    IsClientBOrTest{"F11062000001 F18031900001"},
    // gifts and discounts are no voucher kinds for stores
    IsWelfareOrderClientLogin2{"F17061500001"},
    // orders are entered first and submitted later
    IsExtendedOrderKindFranchise{"F16121200003 F11062000001 F17061500001"},
    // some materials have order and delivery days of their own, and go into vouchers of their own
    IsClientEOrTest{"F11062000001 F20081000001"},
    // new orders of stores are refused after the reception time
    IsOrderAllowedCheckClient{"F11062000001 F20081000001"},
    // delivery days and dates come from the store's own delivery course
    IsDeliveryDayCheckFranchise{"F12042300001"},
    // only materials on the store's account, with royalties
    IsCenterOrderFranchiseKey{"F16121200003"},
    // stores can't change the kind of a saved order
    IsCenterOrderFranchiseKey2{"F16121200003"},
    // materials are offered by store-material group
    IsStoreGroupOrderFranchise{"F16121200003 F15040700001 F15012000001 F17111400001 F11070100001 "
                               "F12021500001 F20081000001 F21120100002"},
    // lines without a quantity stay in orders that are changed
    IsEmptyLineClient{"F12042300001 F11062000001"},
    // stores can't change the day of shipment, at one chain they always can
    IsFixedShipDayClient{"F20081000001", Switch::StoreLogin}, IsFreeShipDayClient{"F17061500001"},
    // when an order is saved, its day of shipment must still be the one of the open window
    IsShipDayCheckedClient{"F12022400001", Switch::StoreLogin},
    // stores may exceed their credit
    IsUnlimitedCreditClient{"F12022400001"},
    // lines of an order are numbered
    IsNumberedLineClient{"F17011300001"},
    // new orders can take over what the store usually orders for that weekday
    IsUsualQuantityClient{"F11062000001 F17061500001"},
    // returns may hold materials that are no longer supplied
    IsStoppedMaterialReturnClient{"F18051400004"},
    // the store order screen has a button for the bill list
    IsClientStoreLoginA{"F17090500001", Switch::StoreLogin},
    // a logistics partner packs and delivers, and reports its quantities
    IsLogisticsPartnerClient{"F17061500001"},
    // shipped orders go to one sheet of a workbook, not to a sheet for each store
    IsOneSheetWorkbookClient{"F21102600003"},
    // shipments are also listed by the day on which the store opened
    IsStoreOpeningOrderClient{"F20081000001 F11062000001"},
    // head office may merge vouchers
    IsClientGroupF{"F11062000001 F15040700001 F15012000001 F20081000001", Switch::HeadOfficeLogin},
    // asked by no screen: statements know these chains by the rule 'trace number'
    IsMaterialCostClient{"F11062000001 F17011300001"};

// Everywhere: printed statements
inline constexpr Switch
    // a sentence about the materials instead of what the store owes; the marks of the two copies change places
    IsSentenceStatementClient{"F17011300001"},
    // small quantities
    IsSmallQuantityStatementClient{"F13082700001"},
    // quantities in the fixed-pitch font
    IsFixedQuantityStatementClient{"F11062000001"},
    // one copy on a sheet: a wide column of names in small print
    IsWideNameStatementClient{"F15040700001 F20081000001 F15012000001"},
    // stores pay into the virtual account that they have
    IsVirtualAccountStatementClient{"F12022400001 F19081200001"};

// Everywhere: logistics centres
inline constexpr Switch
    // centres see neither prices nor amounts, and no Excel or stock buttons
    IsClientOrTestA{"F17090500001 F11062000001", Switch::CenterLogin},
    // centres may only look at store orders
    IsViewOnlyCenterLogin{"F13101000002", Switch::CenterLogin},
    // orders, returns, disposals and delivery courses are kept per centre
    IsClientB{"F18031900001"},
    // two copies of a statement have wide names, the centre's account and what is owed to it (`statement_rule`)
    IsClientGroupC{"F17011300001 F11062000001 F18031900001 F19021300001"},
    // centres are offered the materials of all centres, unless an order belongs to one
    IsAllMaterialsClient{"F12022400001 F15040700001", Switch::CenterLogin},
    // centres choose among all centres; store_scope (stores.sql) names the same key
    IsAllCentersClient{"F18101700001", Switch::CenterLogin},
    // the franchise may have a default centre, whose lines alone count against a store's credit
    IsClientGroupD{"F18031900001 F11062000001 F19021300001"};

// Everywhere: quantities, stock and menu
inline constexpr Switch
    // asked by no screen
    IsWelfareOrderClientLogin{"F17061500001"},
    // units and prices of orders are fixed, each kind has rules of its own, and ledgers show production
    IsWelfareOrderClient{"F17061500001"},
    // quantities without a fixed number of decimals are whole
    IsWholeQuantityClient{"F18051400004"},
    // items for consignors and their goods
    IsConsignorMenuFranchise{"F21042700001 F11062000001"},
    // a retired item of the menu stays in sight
    IsPembaPointClient{"F18011600001 F14073100003"},
    // release prices 1, 2, 6, 7 and 8 have names: of franchised and own stores, gifts, discounts
    HasNamedReleasePrices{"F17061500001"},
    // the program puts a shortcut on the desktop of stores only
    IsNoShortcutClient{"F14020400002"};

// master/company
inline constexpr Switch
    // brands have link codes
    HasBrandLinkCodes{"F17061500001", Switch::HeadOfficeLogin},
    // stores have a day of contract, a day of transfer and an area; they open on their "영업개시일"
    HasStoreContractDates{"F12022400001"},
    // the list of stores shows and searches their management codes
    ListsStoreManagementCodes{"F12042300001 F11062000001"},
    // a store can only be given a centre that is in use
    OffersOnlyCentersInUse{"F18112000001"},
    // stores can't change their business number
    LocksStoreBusinessNumber{"F15040700001 F15012000001 F20081000001 F11062000001", Switch::StoreLogin};

// master/materials
inline constexpr Switch
    // a material has a sub-centre in the place of its short name
    HasSubCenters{"F12042300001 F11062000001"},
    // management codes have 16 letters instead of 12
    HasLongManagementCodes{"F18051400004"},
    // two materials may have the same management code
    AllowsRepeatedManagementCodes{"F14080400001"},
    // the list of materials shows large class and supplier
    ListsMaterialClassAndSupplier{"F18051400004"},
    // the list of materials offers only the brands that the user looks after: without "전체", and with it
    ListsMaterialsOfOneManagedBrand{"F14080400001", Switch::HeadOfficeLogin},
    ListsMaterialsOfManagedBrands{"F14080700003"},
    // no new materials; the first purchase price and release prices 1 to 6 can't be typed
    LocksMaterialsAndPrices{"F17061500001"},
    // prices are changed for many materials at once
    HasBulkPriceChange{"F17061500001"},
    // new materials carry no royalty
    StartsMaterialsWithoutRoyalty{"F16121200003"};

// ordering/orders: entering an order
inline constexpr Switch
    // only classes in use are offered
    OffersOnlyClassesInUse{"F17061300001"},
    // lines can be read from a workbook
    ImportsOrderLines{"F11062000001 F18051400004"},
    // "규격" is the fifth column of the lines
    ShowsStandardTypeFifth{"F17011300001 F18051400004"},
    // the day of shipment can always be changed in the order form
    KeepsFormShipDayOpen{"F20081000001"},
    // stores choose the day of shipment from the order calendar, and a change of kind checks it again
    ChoosesShipDayByCalendar{"F16121200003", Switch::StoreLogin},
    // a new order is submitted at once while the store's money covers it
    SubmitsCoveredOrders{"F11062000001 F16121200003", Switch::StoreLogin},
    // a new voucher belongs to the one centre that is ticked
    NeedsOneTickedCenter{"F17061500001"},
    // lines of returns and disposals have a reason
    HasReturnReasons{"F17061500001"},
    // a store that owes money can't place the first order of a week
    RefusesWeeksFirstOrderOnDebt{"F12022400001", Switch::StoreLogin},
    // stores order only while the database calls their standing good
    ChecksStoreStanding{"F17061500001", Switch::StoreLogin},
    // after a change the user is reminded of an order that isn't submitted
    RemindsOfUnsubmittedOrder{"F17061500001"};

// ordering/orders: the list of orders
inline constexpr Switch
    // the periods of the list are fixed, not options
    HasFixedOrderPeriods{"F20081000001", Switch::StoreLogin},
    // the list shows the driver's telephone and the store's virtual account
    ShowsDriverAndVirtualAccount{"F12022400001"},
    // only orders of kinds A to D lose their confirmation, only A and B are submitted and withdrawn
    LimitsStateChangesByKind{"F11062000001"},
    // vouchers can be copied
    CopiesVouchers{"F14080400001 F11062000001 F15040700001 F20081000001 F15012000001", Switch::NoStoreLogin},
    // today's prices can be applied to vouchers: by head office and centres, and by centres alone
    RepricesVouchers{"F11062000001 F17011300001", Switch::NoStoreLogin},
    RepricesVouchersInCenters{"F17061500001", Switch::CenterLogin},
    // no button for the stock
    HidesOrderStockButton{"F17061500001"},
    // the workbook of several vouchers keeps the sum of their prices
    SumsPricesOfVouchers{"F20051400001"},
    // besides stores, who always do, the others export each voucher by supplier
    ExportsVouchersBySupplier{"F13101000002 F11062000001", Switch::NoStoreLogin},
    // the list of vouchers is exported as it is shown
    ExportsVoucherList{"F11062000001 F15040700001 F15012000001 F20081000001", Switch::HeadOfficeLogin},
    // orders are listed for the logistics partner
    ListsOrdersForLogistics{"F12042300001", Switch::NoStoreLogin},
    // "발주 업로드" writes a sheet for another system, or reads orders from one
    ExportsOrderUpload{"F18121900001", Switch::NoStoreLogin},
    ImportsOrderUpload{"F17011300001 F11062000001", Switch::NoStoreLogin},
    // welfare-card orders are read from a workbook
    ImportsWelfareCardOrders{"F12022400001"},
    // the layout in which orders go to the accounting system
    UploadsEcountLayout{"F14080400001 F11062000001"},
    UploadsTavrinLayout{"F12100500001"},
    UploadsKopraLayout{"F15040700001 F20081000001 F15012000001 F17111400001 F19011100001"},
    UploadsBriskoLayout{"F15070300001"},
    UploadsWendlorfLayout{"F12022300001"};

// ordering/shipments
inline constexpr Switch
    // a brand narrows the totals by class to its stores too
    LimitsClassTotalsToBrandStores{"F13082700001"},
    // totals by material are sorted by name across the classes
    SortsShippedMaterialsByName{"F15040700001"};

// stock/vouchers
inline constexpr Switch
    // returns and disposals are also exported flat, by voucher and by supplier
    HasFurtherReturnWorkbooks{"F12022400001"};

// stock/stores
inline constexpr Switch
    // only materials that are goods of the till are listed
    ListsOnlyMaterialsOfGoods{"F20090300002"},
    // the current stock holds only goods of the till whose stock is kept
    ListsOnlyStockOfGoods{"F12092000001"};
inline constexpr StoreSwitch
    // the current stock leads to the daily sums of a material
    HasMaterialHistory{"I17072700005"};

// pos/goods
inline constexpr Switch
    // purchase prices are whole numbers
    HasWholePurchasePrices{"F20070900001"};

// boards
inline constexpr Switch
    // who looks after brands lists only the own notices; head office writes under a caption or the brand's name
    KeepsNoticesByBrand{"F14080400001"};

// app
inline constexpr Switch
    // the template of the "운영분석" report comes from the file server
    FetchesAnalysisTemplate{"F15051200001"};

// clang-format on

// Orders aren't held against the store's credit.
bool IsCenterOrderFranchise();
bool CanDeleteStoreOrder();

// This installation offers the service functions: MODE in ServerConfig.Ini holds the word of this build.
bool IsMaintenanceMode();
// The franchise's data is real; a demonstration must use the test endpoints of outside services.
bool IsLiveNameServer();
