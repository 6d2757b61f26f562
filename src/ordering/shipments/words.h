#pragma once
#include "common/options.h"
#include "ordering/shipments/screens.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

// What the reports of this room have in common.
namespace ordering::shipments {

using grid::Centre, grid::Column, grid::Columns, grid::Money, grid::Sum, grid::Text;

inline constexpr grid::Format Price = grid::Money.places(2);
inline constexpr grid::Format Rate = grid::Money.places(2).unit("%").wide(66);

// -- Filters

MakeFilter brandByLogin(const QString& label = "브랜드");
MakeFilter shippingStore();
MakeFilter shippingCenter(); // `:center`, the voucher's
MakeFilter twoClasses();
MakeFilter materialName(const char* object = "editJajeName", const QString& label = "상품명"); // `:material`
MakeFilter taxedOrNot(const QString& first = "선택하세요");                                    // `:taxes`
MakeFilter taxKind();                                                                          // the same
MakeFilter orderUnit();                                                                        // `:in_boxes`
MakeFilter course(const QString& label);                                                       // `:course`
QList<MakeFilter> storeStanding(); // `:open` and `:may_order`
// A year in which something was shipped, the latest at first; with a combo for it, a month.
MakeFilter shippingYear(const char* monthObject = nullptr);
// Days or whole months, as the user chooses between the two `names`: `:from`, `:to`, the pattern `:slot` for
// a day's text and the `:subtotal` label. %gubun% is the name chosen.
MakeFilter daysOrMonths(const QString& label, const QStringList& names = {"일계", "월계"});
// Above the first list: Enter goes to the next row whose `field` contains the text, and fills the second
// list.
MakeFilter quickSearch(const char* field);

// The brands that the user looks after, for totals that count brands whole.
QStringList ownBrands();

// -- Checks and commands

bool hasBrand(ReportScreen& screen); // says so when "전체" is chosen
// Writes the second list to the folder Report.
void exportDetails(ReportScreen& screen);

// For the periods 1 to `count`, the pattern with that number as %1, joined by commas.
QByteArray forEachPeriod(int count, const QString& pattern);

} // namespace ordering::shipments
