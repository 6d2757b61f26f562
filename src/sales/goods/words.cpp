#include "sales/goods/words.h"

#include "common/choices.h"
#include "common/login.h"
#include "screen/filters/cascade_filter.h"
#include "screen/filters/filters.h"

namespace sales::goods {

namespace {

constexpr int longestText = 40;

class NameFilter : public TextFilter {
  public:
    NameFilter(FilterBar& bar, NameBox box)
        : TextFilter(bar, "name", "edtGoods", "상품명", {.limit = longestText}), box_(box)
    {
        if (box == NameBox::WithStore && !IsStoreLogin()) hide();
        connect(bar.find("store"), &Filter::textChanged, this, &NameFilter::refill);
    }
    bool follows(const QByteArray& other) const override { return other == "store"; }
    void refill() override
    {
        const Filter& store = *bar_.find("store");
        if (!store.code().isEmpty()) {
            wasPicked_ = isPicked_ = true;
            show();
        } else if (std::exchange(isPicked_, false)) {
            reset();
            setVisible(box_ == NameBox::Stays);
        } else if (!wasPicked_ && !store.text().isEmpty()) {
            show();
        }
    }

  private:
    NameBox box_;
    bool isPicked_ = false, wasPicked_ = false;
};

} // namespace

MakeFilter supervisor()
{
    return filter::supervisor({"bsSkinComboBox1", "슈퍼바이저 선택"});
}

MakeFilter sinceYesterday()
{
    return filter::period({.firstDay = -1});
}

MakeFilter barcode()
{
    return filter::text("barcode", "edtBcd", "바코드", {.limit = longestText});
}

MakeFilter latest()
{
    return filter::flag("latest", "Chk_Last", "최종상품명 적용");
}

MakeFilter name(NameBox box)
{
    return [box](FilterBar& bar) { return new NameFilter(bar, box); };
}

MakeFilter largeClass()
{
    return filter::goodsClasses({.levels = 1});
}

MakeFilter erpClasses(int levels)
{
    return [levels](FilterBar& bar) {
        const QList<CascadeFilter::Level> all{{"class_1", "CbPiCode", "대분류"},
                                              {"class_2", "CbPiCode2", "중분류"},
                                              {"class_3", "CbPiCode3", "소분류"}};
        const auto choices = [&bar](int level, const QString& above) {
            if (level == 3 && above.isEmpty()) return Choices();
            return choicesOf(
                R"(
                select code, name from erp_class
                where brand_idx = :brand and level = :level and (parent_cd = :above or :above is null) order by 2, 1)",
                {{"brand", bar.codeOf("brand")}, {"level", level}, {"above", level > 1 ? above : QString()}});
        };
        return new CascadeFilter(bar, "class",
                                 {.label = {},
                                  .levels = all.first(levels),
                                  .choices = choices,
                                  .after = "brand",
                                  .first = "전체",
                                  .offersAll = true});
    };
}

QByteArray numberedByClass(const QByteArray& withinClass, const QByteArray& code, const QByteArray& name)
{
    const QByteArray byClass = "order by " + name + ", " + code;
    return "row_number() over (" + byClass + ", " + withinClass + ") + dense_rank() over (" + byClass +
           ") - 1 as no, concat(" + code + ", " + name + ") as class";
}

grid::Columns numberClassAndName()
{
    return {{"NO", "No", LineNumber},
            {"PROD_L1_NM", "분류명", grid::Text.wide(100)},
            {"GOODS_NM", "상품명", grid::Text.wide(160)}};
}

grid::Column barcodeColumn()
{
    return {"BCD_NO", "바코드", grid::Centre.wide(105)};
}

grid::Column priceColumn()
{
    return {"UNIT_PRICE", "판매가", grid::Money};
}

grid::Columns figuresWithoutPromotion()
{
    using namespace grid;
    return {{"QTY", "매출건수", Count, Sum},      {"TOTAMT", "총매출", Money, Sum},
            {"AMTSUM", "매출합계", Money, Sum},   {"PUREAMT", "순매출", Money, Sum},
            {"VAT", "부가세", Money, Sum},        {"DC", "할인", Money.wide(60), Sum},
            {"PDC", "P할인", Money.wide(60), Sum}};
}

grid::Columns figures()
{
    return figuresWithoutPromotion() << grid::Column("PROMDC", "프로모션할인", grid::Money, grid::Sum);
}

} // namespace sales::goods
