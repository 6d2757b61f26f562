#pragma once
#include "screen/reports/report.h"
#include "screen/stored.h"
#include "subjects/filters.h"

// What the windows of this room have in common.
namespace stock::stores {

using grid::Centre, grid::Column, grid::Count, grid::Day, grid::Money, grid::Sum, grid::Text;

inline constexpr grid::Format Amount = grid::Money.places(2).wide(84);
inline constexpr grid::Format Code = Centre.wide(56);
inline constexpr Stored::Owner ownStore{"store_idx", "own_store"};

Choices useChoices();                          // "선택", "Y", "N"
Choices wordChoices(const QStringList& words); // "선택", then each word as its own code
Column useColumn(const char* field, const QString& caption = "사용여부", const QString& other = "에러");
grid::Columns materialColumns(); // code, name, classes, standard
grid::Columns supplierColumns();

// -- Classes of a store's materials

enum class Sorted { ByCode, ByName, LargeByCode }; // the last: those below by name
// The large ones, or those below a large or middle class.
Choices classChoices(const QString& store, Sorted sorted, const QString& large = {},
                     const QString& middle = {});

// -- Filters

// `:class_1` to `:class_3`. `below` gets the codes chosen above a level, as far as there are any.
using ClassesBelow = std::function<Choices(const FilterBar&, const QString& large, const QString& middle)>;
MakeFilter classFilter(const ClassesBelow& below, bool isSecond = false);
// Of the store given, else of the one in the bar. The second set of a window has other names.
MakeFilter materialClassFilter(Sorted sorted, const QString& store = {}, bool isSecond = false);
MakeFilter useFilter(const char* object, const QString& initial = {}); // `:use`
// Brand and one store; without a text for a `missing` one the search goes on.
QList<MakeFilter> storeFilters(const QString& missing = {});
// `:supplier`, picked among those of the store, or else `:supplier_names`.
MakeFilter supplierFilter(const QString& label = "거래처");
MakeFilter lastWeek(const QString& label, const char* useObject = nullptr); // `:from`, `:to`
MakeFilter secondLastWeek(const QString& label);                            // `:from_2`, `:to_2`

// -- Windows

// Opens one of the windows in which a store keeps its codes.
void showToStore(Report report);
// For the toolbar's Excel button: says where the workbook of the list lies instead of opening it.
std::function<void(ReportScreen&)> exportUnopened(int list = 0);
// Brand and store of a row; none for a store login.
grid::Columns ownerColumns();

} // namespace stock::stores
