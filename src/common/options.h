#pragma once
#include "platform/grid/column.h"

// Options of the back office: rows of erp_config_setup, one for each owner and name.
enum class OptionOwner { Franchise, Store, Login }; // Login: the store of a store login, else the franchise

QString ReadConfigOption(OptionOwner owner, const QString& name);
// Changes the row or makes it; `use` stays as it is when not given. False when nothing was saved.
bool UpdateConfigOption(OptionOwner owner, const QString& name, const QString& value,
                        std::optional<bool> use = {});

// Makes the row where there is none. A failure is only logged.
void EnsureConfigOption(OptionOwner owner, const QString& name, const QString& value, bool use);

// An option with a few codes to choose from. Its owner's first login to read it writes the default.
struct ChoiceOption {
    const char* name;
    QStringList codes;
    OptionOwner owner = OptionOwner::Franchise;
    int standard = 0;

    int get() const; // position of the stored code; -1: none of these
    bool set(int position) const;
    bool is(const char* code) const { return get() == codes.indexOf(QString(code)); }
};

// clang-format off
inline const ChoiceOption
    GoodsSortOption{"SUBALJU_GOODS_SORT", {"NAME_SORT", "CODE_SORT"}},
    PurchaseFormTypeOption{"PURCHASE_FORM_TYPE_FRANCHISE", {"GRID_TYPE", "EXCEL_TYPE"}},
    QtyDecimalsOption{"BALJU_QTY_TYPE_COMMON", {"1", "2", "0"}, OptionOwner::Login}, // "0": as many as needed
    MisuConfirmTypeOption{"BALJU_MISU_CONFIRM_TYPE_FRANCHISE", {"TYPE_A", "TYPE_B"}}, // due on confirmation, on shipment
    CenterPurchaseShowMoneyOption{"CENTER_PURCHASE_SHOW_MONEY", {"Y", "N"}},
    NoticeCheckOption{"BALJU_NOTICE_CHECK", {"NONE", "NORMAL", "URGENCY", "ALL"}}, // unread ones stop a store's order
    TaxIncludeOption{"BALJU_TAX_INCLUDE", {"TAX_INCLUDE", "TAX_NOT_INCLUDE"}},
    PrintBankInfoOption{"PRINT_BANK_INFO", {"BANK", "VBANK", "NONE"}},
    WebBaljuOption{"WEB_BALJU", {"NORMAL", "FIRST"}, OptionOwner::Store},
    BaljuJajeBaesongOption{"BALJU_JAJE_BAESONG", {"ALL_BAESONG", "PART_BAESONG"}},
    StoreBrandSelectOption{"STORE_BRAND_SELECT_TYPE_FRANCHISE", {"UNSELECT", "SELECT"}},
    NewOrderPopupOption{"FRANCHISE_NEW_BALJU_POPUP", {"N", "Y"}},
    BaljuFormTypeFranchiseOption{"BALJU_FORM_TYPE_FRANCHISE", {"GRID_TYPE", "POS_TYPE", "EXCEL_TYPE"}, OptionOwner::Franchise, 1},
    BaljuFormTypeStoreOption{"BALJU_FORM_TYPE_STORE", {"GRID_TYPE", "POS_TYPE"}, OptionOwner::Franchise, 1},
    BaljuShowMoneyFranchiseOption{"BALJU_SHOWMONEY_FRANCHISE", {"MONEY_SHOW", "MONEY_HIDE"}, OptionOwner::Franchise, 1},
    BaljuShowMoneyStoreOption{"BALJU_SHOWMONEY_STORE", {"MONEY_SHOW", "MONEY_HIDE"}, OptionOwner::Franchise, 1},
    BaljuCenterOption{"BALJU_CENTER", {"ALL_CENTER", "PART_CENTER"}},
    BaljuSupplierOption{"BALJU_GONGGUPJA", {"FRANCHISE", "CENTER"}},
    BillListTypeOption{"BILL_LIST_TYPE", {"HALF_PAGE", "FULL_PAGE"}};
// clang-format on

// For the side that is logged in. A store may have a form of its own.
enum class BaljuForm { Grid, Pos, Excel };
BaljuForm GetBaljuFormType();
bool IsBaljuMoneyShown();

// Brands and stores are limited to what the user looks after.
bool IsBrandSelectByUser();

// How quantities of orders read, on screen and on paper.
grid::Format GetQtyDisplayFormat();

// A condition ticked by default and two numbers, such as the first and the last day of a period from today.
struct OptionUse {
    bool use;
    int first, second;
};
OptionUse ReadConfigOptionUse(const QString& name, OptionUse standard);

// The least amount of a store's order, and whether it is in force.
struct OrderMinSum {
    bool use = false;
    db::Decimal amount;
};
OrderMinSum ReadOrderMinSum();
bool SaveOrderMinSum(const OrderMinSum& minimum);

// The centre that stands in where orders name none; only few franchises have one.
QString GetFranchiseCenterIdx();

// Service switches of the franchise, entered by the maker.
QString GetFranchiseErpOption(const QString& code);
bool IsFranchiseErpOptionOn(const QString& code);
// The same as a limit for stores: others always may.
bool IsStoreOptionOn(const QString& code);

// The store may order now; otherwise the user is told.
bool CountStoreBrandOptions(const QString& store);
