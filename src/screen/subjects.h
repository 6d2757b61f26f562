#pragma once
#include "common/choice.h"
#include "screen/store_filter.h"

// The filters that nearly every screen uses, with the options in which the screens differ.
namespace filter {

// The first entry: a brand or, where the login sees all brands, "전체" or "선택" for all of them. By login:
// head office chooses one of its brands, its centres and consignors begin with "전체".
enum class BrandFirst { OwnBrands, All, Choose, ByLogin };
MakeFilter brand(BrandFirst first = BrandFirst::OwnBrands);
// The member whose rows the master of a franchise group wants to see; it comes before the brand.
MakeFilter member();
MakeFilter store(const StoreFilter::Options& options = {});
MakeFilter supervisor(); // only for head office
MakeFilter openStores(); // open, closed or both
MakeFilter center();
MakeFilter centers(); // several at once
// Large, middle and small class of head office's materials: `:class_1` to `:class_3`. The large ones are
// those of the brand, where there is a brand filter.
MakeFilter materialClasses();
MakeFilter day(bool hasButtons = true);
MakeFilter period(const PeriodFilter::Options& options = {});
MakeFilter choice(const QByteArray& name, const ChoiceFilter::Options& options);
// One of a few codes; the first at first.
MakeFilter choice(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QString& initial = {});
MakeFilter flag(const QByteArray& name, const char* object, const QString& label);
MakeFilter checks(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QStringList& ticked);
MakeFilter text(const QByteArray& name, const char* object, const QString& label, int width = 110);
// Stores don't see it.
MakeFilter notForStores(const MakeFilter& filter);

} // namespace filter
