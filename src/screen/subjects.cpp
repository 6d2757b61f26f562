#include "screen/subjects.h"

#include "common/choices.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/switches.h"
#include "screen/cascade_filter.h"
#include "screen/partner_pickers.h"

namespace filter {

MakeFilter brand(BrandFirst first)
{
    const auto choices = [first](const FilterBar& bar) {
        const QString member = bar.codeOf("member");
        if (bar.find("member") && member != GetFranchiseIdx())
            return groupBrandChoices(member, false, "선택");
        if (first == BrandFirst::ByLogin)
            return IsHeadOfficeLogin() ? brandChoices() : brandChoices("전체", true);
        return brandChoices(first == BrandFirst::All ? "전체" : first == BrandFirst::Choose ? "선택" : "");
    };
    return choice("brand", {.object = "OptionBrand",
                            .label = "매장",
                            .choices = choices,
                            .after = "member",
                            .required = "브랜드를 먼저 선택해주십시오.",
                            .width = 130});
}

MakeFilter member()
{
    return [](FilterBar& bar) {
        auto* filter =
            new ChoiceFilter(bar, "member",
                             {.object = "OptionFranchise",
                              .choices = [](const FilterBar&) { return groupFranchiseChoices("선택"); },
                              .resets = false});
        filter->setVisible(IsGroupMasterLogin()); // for everybody else there is nothing to choose
        return filter;
    };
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
    return notForStores(choice(
        "supervisor",
        {.object = "OptionMngNM", .label = "담당자", .choices = choices, .after = "brand", .width = 90}));
}

MakeFilter openStores()
{
    return choice("open", "OptionOpen", "개점/폐점", {{"", "전체"}, {"Y", "개점"}, {"N", "폐점"}}, "Y");
}

MakeFilter center()
{
    const auto choices = [](const FilterBar&) {
        const bool ownOnly = IsCenterLogin() && !IsAllCentersClient();
        return ownOnly ? centerChoices() : centerChoices("선택하세요", true);
    };
    return choice("center", {.object = "OptionCenter", .label = "센터", .choices = choices});
}

MakeFilter centers()
{
    return [](FilterBar& bar) {
        const auto search = [](QString code) {
            QString name;
            return SelectControlCenter(GetFranchiseIdx(), code, name) ? code : QString();
        };
        return new TicksFilter(bar, "centers",
                               {.object = "OptionCenter",
                                .label = "센터",
                                .choices = centerChoices(),
                                .isFixed = IsCenterLogin(),
                                .searchObject = "BtnCenterSelect",
                                .search = search});
    };
}

MakeFilter materialClasses()
{
    return [](FilterBar& bar) {
        return new CascadeFilter(
            bar, "class",
            {.label = "자재분류",
             .levels = {{"class_1", "OptionJajePI1"},
                        {"class_2", "OptionJajePI2"},
                        {"class_3", "OptionJajePI3"}},
             .choices = [](int level, const QString& above) { return materialClassChoices(level, above); },
             .after = "brand"});
    };
}

MakeFilter day(bool hasButtons)
{
    return [=](FilterBar& bar) { return new DayFilter(bar, "OptionCalendar", "조회일자", hasButtons); };
}

MakeFilter period(const PeriodFilter::Options& options)
{
    return [options](FilterBar& bar) { return new PeriodFilter(bar, options); };
}

MakeFilter choice(const QByteArray& name, const ChoiceFilter::Options& options)
{
    return [name, options](FilterBar& bar) { return new ChoiceFilter(bar, name, options); };
}

MakeFilter choice(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QString& initial)
{
    return choice(name, {.object = object,
                         .label = label,
                         .choices = [choices](const FilterBar&) { return choices; },
                         .initial = initial,
                         .width = 0});
}

MakeFilter flag(const QByteArray& name, const char* object, const QString& label)
{
    return [=](FilterBar& bar) { return new FlagFilter(bar, name, object, label); };
}

MakeFilter checks(const QByteArray& name, const char* object, const QString& label, const Choices& choices,
                  const QStringList& ticked)
{
    return [=](FilterBar& bar) { return new ChecksFilter(bar, name, object, label, choices, ticked); };
}

MakeFilter text(const QByteArray& name, const char* object, const QString& label, int width)
{
    return [=](FilterBar& bar) { return new TextFilter(bar, name, object, label, width); };
}

MakeFilter notForStores(const MakeFilter& make)
{
    return [make](FilterBar& bar) {
        Filter* filter = make(bar);
        filter->setVisible(!IsStoreLogin());
        return filter;
    };
}

} // namespace filter
