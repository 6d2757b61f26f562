#pragma once
#include "screen/reports/report.h"
#include "subjects/filters.h"

// The filters and columns that the reports about goods share. Their figures come from `goods_sales()`.
namespace sales::goods {

MakeFilter supervisor(); // `:supervisor`
MakeFilter sinceYesterday();
MakeFilter barcode(); // `:barcode`
MakeFilter latest();  // `:latest`: goods go by their present names

// `:name`. Editing a picked store away empties it, since it was meant for that store.
enum class NameBox {
    Stays,
    Leaves,   // and hides it
    WithStore // the same, and head office sees it only once it names a store
};
MakeFilter name(NameBox box = NameBox::Stays);

MakeFilter largeClass();
MakeFilter erpClasses(int levels); // head office's own, with the values of `filter::goodsClasses`

// The fields `no` and `class` of a list that has a subtotal for each large class; "No" counts those rows too.
QByteArray numberedByClass(const QByteArray& withinClass, const QByteArray& code = "prod_l1_cd",
                           const QByteArray& name = "prod_l1_nm");
grid::Columns numberClassAndName();
grid::Column barcodeColumn();
grid::Column priceColumn();
// From 매출건수 to 프로모션할인, each with its sum.
grid::Columns figures();
grid::Columns figuresWithoutPromotion();

inline constexpr grid::Format LineNumber = grid::Centre.wide(44);
inline constexpr grid::Format CentredCount{
    .type = grid::Format::Number, .alignment = Qt::AlignHCenter, .width = 64};
inline constexpr grid::Format FinePercent = grid::Money.places(2).unit(" %");

} // namespace sales::goods
