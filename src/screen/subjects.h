#pragma once
#include "common/choice.h"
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
MakeFilter center();
// Large, middle and small class of head office's materials: `:class_1` to `:class_3`. The large ones are
// those of the brand, where there is a brand filter.
MakeFilter materialClasses();
MakeFilter day(const QString& label = "조회일자");
MakeFilter period(const PeriodFilter::Options& options = {});
MakeFilter choice(const QByteArray& name, const ChoiceFilter::Options& options);
// One of a few codes; the first at first.
MakeFilter choice(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QString& initial = {});
MakeFilter text(const QByteArray& name, const char* object, const QString& label, int width = 110);
// Stores don't see it.
MakeFilter notForStores(const MakeFilter& filter);

} // namespace filter
