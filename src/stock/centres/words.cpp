#include "stock/centres/words.h"

#include "common/choices.h"
#include "common/login.h"
#include "screen/filters/cascade_filter.h"

namespace stock::centres {

namespace {

class OneStoreFilter : public StoreFilter {
  public:
    OneStoreFilter(FilterBar& bar, const OneStore& options)
        : StoreFilter(bar,
                      {.isOne = true, .onEnter = Pick, .required = options.missing, .resetsCenter = false}),
          options_(options)
    {
        connect(&bar, &FilterBar::changed, this, [this](const Filter* filter) {
            if (!code().isEmpty() && options_.searchedBy.contains(filter->name())) emit submitted();
        });
    }
    bool check() override { return StoreFilter::check() && (namesStore() || pick()); }

  private:
    const OneStore options_;
};

} // namespace

MakeFilter oneStore(const OneStore& options)
{
    return [options](FilterBar& bar) { return new OneStoreFilter(bar, options); };
}

MakeFilter brandByLogin()
{
    return filter::brand(filter::BrandFirst::ByLogin, {.label = "브랜드"});
}

MakeFilter materialName()
{
    return filter::text("name", "OptionJajeName", "자재명");
}

MakeFilter barcode()
{
    return filter::text("barcode", "OptionBarcode", "바코드");
}

MakeFilter materialUse()
{
    const MakeFilter use =
        filter::choice("use", "OptionUseYn", "자재사용", {{"", "전체"}, {"0", "사용"}, {"1", "미사용"}}, "0");
    return IsStoreLogin() ? filter::disabled(use) : use;
}

MakeFilter stockState()
{
    return filter::choice("has_stock", "OptionJegoCheck", "재고유무",
                          {{"", "전체"}, {"Y", "재고있음"}, {"N", "재고없음"}}, "Y");
}

MakeFilter goodsClasses(const GoodsClasses& options)
{
    return [options](FilterBar& bar) {
        const auto choices = [&bar, options](int level, const QString& above) {
            const QString store = options.store.isEmpty() ? bar.codeOf("store") : options.store;
            return choicesOf(R"(
                select distinct :code, :name from :classes
                where store_idx = :store and (:parent = :above or :is_large)
                  and case when :shippable then :code in (select g.:code from shippable_goods(:store) g)
                           else virtual = 'N' end
                order by 2, 1)",
                             {{"code", db::Name(QString("prod_l%1_cd").arg(level))},
                              {"name", db::Name(QString("prod_l%1_nm").arg(level))},
                              {"classes", db::Name(QString("pi_%1").arg(level))},
                              {"parent", db::Name(QString("prod_l%1_cd").arg(std::max(1, level - 1)))},
                              {"store", store},
                              {"above", above},
                              {"is_large", level == 1},
                              {"shippable", options.ofShippableGoods}});
        };
        return new CascadeFilter(bar, "class",
                                 {.levels = {{"class_1", options.objects[0], "대분류"},
                                             {"class_2", options.objects[1], "중분류"},
                                             {"class_3", options.objects[2], "소분류"}},
                                  .choices = choices,
                                  .after = "store"});
    };
}

void exportAndTell(ReportScreen& screen)
{
    const List& list = screen.report().lists.first();
    if (screen.grid().lineCount() > 0)
        ExportGridToExcel(screen.expand(list.excel), screen.expand(list.sheet), screen.grid(),
                          {.tells = true});
}

} // namespace stock::centres
