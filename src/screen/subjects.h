#pragma once
#include "screen/store_filter.h"

// The filters that nearly every screen uses, with the options in which the screens differ.
namespace filter {

enum class BrandFirst {
    OwnBrands,
    All
}; // the first entry: a brand, or "전체" where the login sees all brands
MakeFilter brand(BrandFirst first = BrandFirst::OwnBrands);
MakeFilter store(const StoreFilter::Options& options = {});
MakeFilter supervisor(); // only for head office
MakeFilter openStores(); // open, closed or both
MakeFilter day(const QString& label = "조회일자");
MakeFilter period(const PeriodFilter::Options& options = {});
MakeFilter choice(const QByteArray& name, const ChoiceFilter::Options& options);
MakeFilter text(const QByteArray& name, const char* object, const QString& label, int width = 110);

} // namespace filter
