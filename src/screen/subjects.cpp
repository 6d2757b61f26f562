#include "screen/subjects.h"

#include "common/choices.h"
#include "common/login.h"

namespace filter {

MakeFilter brand(BrandFirst first)
{
    const auto choices = [first](const FilterBar&) {
        return brandChoices(first == BrandFirst::All ? "전체" : "");
    };
    return choice("brand", {.object = "OptionBrand",
                            .label = "매장",
                            .choices = choices,
                            .required = "브랜드를 먼저 선택해주십시오.",
                            .width = 130});
}

MakeFilter store(const StoreFilter::Options& options)
{
    return [options](FilterBar& bar) { return new StoreFilter(bar, options); };
}

MakeFilter supervisor()
{
    const auto choices = [](const FilterBar&) {
        return choicesOf(R"(
            select us_idx as code, us_name as text from directory.erp_user
            where franchise_idx = :franchise and us_fran_or_store = '1' and us_use_yn = 'Y' order by us_name)",
                         {{"franchise", GetFranchiseIdx()}}, "전체");
    };
    return [choices](FilterBar& bar) {
        auto* filter = new ChoiceFilter(
            bar, "supervisor",
            {.object = "OptionMngNM", .label = "담당자", .choices = choices, .after = "brand", .width = 90});
        filter->setVisible(!IsStoreLogin());
        return filter;
    };
}

MakeFilter openStores()
{
    const Choices choices{{"", "전체"}, {"Y", "개점"}, {"N", "폐점"}};
    return choice("open", {.object = "OptionOpen",
                           .label = "개점/폐점",
                           .choices = [choices](const FilterBar&) { return choices; },
                           .initial = "Y",
                           .width = 64});
}

MakeFilter day(const QString& label)
{
    return [label](FilterBar& bar) { return new DayFilter(bar, "OptionCalendar", label); };
}

MakeFilter period(const PeriodFilter::Options& options)
{
    return [options](FilterBar& bar) { return new PeriodFilter(bar, options); };
}

MakeFilter choice(const QByteArray& name, const ChoiceFilter::Options& options)
{
    return [name, options](FilterBar& bar) { return new ChoiceFilter(bar, name, options); };
}

MakeFilter text(const QByteArray& name, const char* object, const QString& label, int width)
{
    return [=](FilterBar& bar) { return new TextFilter(bar, name, object, label, width); };
}

} // namespace filter
