#include "screen/subjects.h"

#include "common/dm.h"
#include "common/login.h"

namespace filter {

static Choices queryChoices(const QByteArray& statement, const db::Params& params)
{
    Choices choices;
    if (!tenant().isOpen()) return choices;
    for (const db::Row& row : tenant().query(statement, params)) choices += {row.text("code"), row.text("text")};
    return choices;
}

MakeFilter brand(BrandFirst first)
{
    const auto choices = [first](const FilterBar&) {
        Choices brands = queryChoices("select distinct b.brand_idx as code, b.brand_nm as text from store_scope(:user) s join directory.ecm_brand b using (brand_idx) order by 2", {{"user", GetLoginUserIdx()}});
        if (first == BrandFirst::All && !IsStoreLogin()) brands.prepend({"", "전체"});
        return brands;
    };
    return choice("brand", {.object = "OptionBrand", .label = "매장", .choices = choices, .required = "브랜드를 먼저 선택해주십시오.", .width = 130});
}

MakeFilter store(const StoreFilter::Options& options)
{
    return [options](FilterBar& bar) { return new StoreFilter(bar, options); };
}

MakeFilter supervisor()
{
    const auto choices = [](const FilterBar&) {
        return Choices{{"", "전체"}} + queryChoices(R"(
            select u.us_idx as code, u.us_name as text from directory.erp_user u
            where u.franchise_idx = :franchise and u.us_fran_or_store = '1' and u.us_use_yn = 'Y' order by 2)", {{"franchise", GetFranchiseIdx()}});
    };
    return [choices](FilterBar& bar) {
        auto* filter = new ChoiceFilter(bar, "supervisor", {.object = "OptionMngNM", .label = "담당자", .choices = choices, .after = "brand", .width = 90});
        filter->setVisible(!IsStoreLogin());
        return filter;
    };
}

MakeFilter openStores()
{
    const Choices choices{{"", "전체"}, {"Y", "개점"}, {"N", "폐점"}};
    return choice("open", {.object = "OptionOpen", .label = "개점/폐점", .choices = [choices](const FilterBar&) { return choices; }, .initial = "Y", .width = 64});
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
