#pragma once
#include "common/choice.h"
#include "subjects/store_filter.h"

// The filters that nearly every screen uses, with the options in which the screens differ.
namespace filter {

// -- Whose rows

// The first entry: a brand or, where the login sees all brands, "전체" or "선택" for all of them. By login:
// head office chooses one of its brands, its centres and consignors begin with "전체".
// `AllUnlessLimited`: no "전체" for a user who looks after single brands or stores.
enum class BrandFirst { OwnBrands, All, AllUnlessLimited, Choose, ByLogin };
MakeFilter brand(BrandFirst first = BrandFirst::OwnBrands, const Look& look = {});
// The same, but after its change the list stays until the next search.
MakeFilter waitingBrand(BrandFirst first, const Look& look = {});
// The member whose rows the master of a franchise group wants to see; it comes before the brand. `:member`
// is the one chosen, `:members` are all that are meant.
enum class Members { Alone, WithOwn };
MakeFilter member(Members members = Members::Alone, const Look& look = {});
// Behind that choice: the member's database link, seen by those who maintain the installation.
MakeFilter memberLink();
MakeFilter store(const StoreFilter::Options& options = {});
MakeFilter storeByPicker(const QString& missing = {}); // the same, but Enter picks
// One store, `:store`, without which nothing is searched. A typed name is found or picked.
MakeFilter oneStore(const QString& missing = "매장을 먼저 선택해주십시오.");
// Whose till data, `:owner`: the brand that head office chooses, or the store that is logged in.
MakeFilter owner(const Look& look = {});
// The same, but without the tick "본사 선택" head office works on any store of the brand.
QList<MakeFilter> anyOwner();

// -- These narrow `:stores`, and hand over their own code too

MakeFilter supervisor(const Look& look = {}); // `:supervisor`, marked for the store; only for head office
MakeFilter inCharge();                        // `:in_charge`, the person in the store's record
MakeFilter openStores(const QString& first = "Y"); // `:open`: open, closed or both
MakeFilter region(const Look& look = {});          // `:region`
MakeFilter tradeArea(const Look& look = {});       // `:trade_area`
MakeFilter car(const Look& look = {});             // `:car`, which delivers to the store

// -- Partners and tills

MakeFilter center(const Look& look = {});    // `:center`; centres of one chain may choose others
MakeFilter ownCenter(const Look& look = {}); // the same, but no centre leaves its own
MakeFilter centers();                        // `:centers`, several at once
MakeFilter supplier();                       // `:supplier`, of head office
// Picked or typed: `:supplier` or `:supplier_names`.
MakeFilter supplierByName();
// `:supplier` among those of the picked store; 'NOT_DEFINE' stands for materials without one.
MakeFilter storeSupplier(bool withUndefined = false);
// `:pos`, among the tills of the stores named; it comes after the store.
MakeFilter pos();

// -- Classes, large to small: `:class_1` to `:class_3`, their names `:class_1_name` …

struct Classes {
    int levels = 3;
    QList<const char*> objects = {}; // where the combos have other names than usual
    QString first = {};
    bool inUseOnly = false;  // leaves out stopped large classes of `materialClasses` and `goodsClasses`
    QString firstLarge = {}; // in place of `first`
};
// Of head office's materials. The large ones are those of the brand, where there is a brand filter.
MakeFilter materialClasses(const Classes& classes = {});
// Of the goods that the stores of the brand sell. Stores may give one name different codes.
enum class ClassOrder { ByName, AsAtTheTill };
MakeFilter goodsClasses(const Classes& classes = {}, ClassOrder order = ClassOrder::ByName);
// The stores that such choices belong to: what the store box means, whatever the other filters say.
QStringList storesOfBox(const FilterBar& bar);
// Of the goods of one owner: the one given, else that of the filter before.
MakeFilter ownerClasses(const Classes& classes = {}, const QString& owner = {});

MakeFilter notForStores(const MakeFilter& filter); // stores don't see it
// Its choices are read again with every change of the store's name, or only when a store is picked.
MakeFilter followingStore(const MakeFilter& filter);
MakeFilter followingPickedStore(const MakeFilter& filter);

} // namespace filter
