#pragma once
#include "screen/reports/report.h"
#include "subjects/filters.h"

// What the windows of this room have in common.
namespace stock::centres {

inline constexpr auto noStore = "매장을 선택하셔야 합니다.";
inline constexpr grid::Format TwoPlaces = grid::Money.places(2);

// The one store of a window. Once it is known, a change of the filters `searchedBy` searches.
struct OneStore {
    QList<QByteArray> searchedBy = {};
    QString missing = noStore; // empty: the user is asked to pick one
};
MakeFilter oneStore(const OneStore& options = {});

MakeFilter brandByLogin();
MakeFilter materialName();
MakeFilter barcode();
inline const filter::Classes usualClasses{
    .objects = {"OptionLargeGroup", "OptionMiddleGroup", "OptionSmallGroup"}};
// `:use`, which stores can't change.
MakeFilter materialUse();
// `:has_stock`
MakeFilter stockState();

// Of the goods of a store: the one given, else the one of the window.
struct GoodsClasses {
    QList<const char*> objects;
    QString store = {};
    bool ofShippableGoods = false;
};
MakeFilter goodsClasses(const GoodsClasses& options);

// For `Tool::Excel`: writes the first list and says where it lies.
void exportAndTell(ReportScreen& screen);

} // namespace stock::centres
