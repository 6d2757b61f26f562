// The goods of a period with a subtotal for each large class, and its twins.
#include "sales/goods/screens.h"
#include "sales/goods/words.h"

#include "common/choices.h"
#include "common/login.h"
#include "platform/ui/message.h"

namespace goods = sales::goods;

using grid::Column, grid::Money, grid::Sum;

namespace {

// Goods stand in one row unless a field of `:apart` tells them apart. Only with `:promotion` that discount is
// taken off.
const QByteArray goodsByClass =
    "select " + goods::numberedByClass("goods_nm, prod_cd, bcd_no, mgr_cd, unit_price, list_price") + R"(,
           amtsum - vat as pureamt, totamt - at_list_price as over_list_price, *
    from (select prod_l1_cd, prod_l1_nm, goods_nm,
                 case when 'PROD_CD' = any(:apart) then prod_cd end as prod_cd,
                 case when 'BCD_NO' = any(:apart) then bcd_no end as bcd_no,
                 case when 'MGR_CD' = any(:apart) then mgr_cd end as mgr_cd,
                 case when 'UNIT_PRICE' = any(:apart) and not :any_price then unit_price else 0 end as unit_price,
                 case when 'LIST_PRICE' = any(:apart) then list_price end as list_price,
                 sum(qty) as qty, sum(scale_g) as scale_g, sum(qty * list_price) as at_list_price, sum(totamt) as totamt,
                 sum(case when :promotion then amtsum else amtsum + promdc end) as amtsum,
                 sum(vat) as vat, sum(dc) as dc, sum(pdc) as pdc, sum(promdc) as promdc
          from goods_sales(:stores, :from, :to, classes => :classes, takeout => :takeout, latest => :latest,
                           large => :class_1_name, barcode => :barcode, named => :name)
          where (prod_l1_cd = :class_code or :class_code is null)
            and (not :consigned or line_prod_cd in (select prod_cd from pi_master_consignor
                                                    where (franchise_idx, brand_idx, cons_code) = (:franchise, :brand, :consignor)))
          group by 1, 2, 3, 4, 5, 6, 7, 8) goods
    order by 1)";

struct Twin {
    const char* name;
    QString title;
    QList<MakeFilter> filters; // behind brand and store
    grid::Columns columns;     // behind number, class and name
    db::Params given = {};
    QString excel = "상품별매출조회", heading = {};
    const char* grid = "AdvStringGrid8";
};

Report describe(const Twin& twin)
{
    const db::Params usual{{"apart", QStringList{"BCD_NO", "UNIT_PRICE"}},
                           {"promotion", true},
                           {"classes", "line"},
                           {"takeout", false},
                           {"latest", false},
                           {"any_price", false},
                           {"class_1_name", nullptr},
                           {"class_code", nullptr},
                           {"consigned", false},
                           {"consignor", GetConsignorCode()}};
    return {
        .name = twin.name,
        .title = twin.title,
        .filters = QList{filter::brand(), filter::storeByPicker()} + twin.filters,
        .lists = {{
            .name = twin.grid,
            .title = "매장 목록",
            .columns = goods::numberClassAndName() + twin.columns,
            .statement = goodsByClass.constData(),
            .breaks = {{"CLASS", "%prod_l1_nm%"}},
            .totalLabel = "합계",
            .excel = twin.excel + "(%period%)",
            .sheet = "%period%",
            .heading = twin.heading,
        }},
        .given = twin.given + usual,
    };
}

QList<MakeFilter> allFilters(const MakeFilter& classes = goods::largeClass())
{
    return {goods::supervisor(),
            classes,
            filter::period(),
            goods::barcode(),
            goods::name(),
            goods::latest(),
            filter::flag("any_price", "Chk_Price", "단가 미반영")};
}

grid::Columns usualColumns()
{
    return grid::Columns{goods::barcodeColumn(), goods::priceColumn()} + goods::figures();
}

// Exactly one class, by code and name: of the brand's own set, or of the stores that are named.
class OneClassFilter : public ChoiceFilter {
  public:
    explicit OneClassFilter(FilterBar& bar)
        : ChoiceFilter(bar, "class_code",
                       {.object = "CbPiCode", .label = "대분류", .choices = classes, .after = "brand"})
    {
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        return parameter == "class_1_name" ? text() : ChoiceFilter::value(parameter);
    }
    bool check() override
    {
        if (!ChoiceFilter::check()) return false;
        // Without stores there is nothing that a class would have to narrow.
        if (!code().isEmpty() || filter::storesOfBox(bar_).isEmpty()) return true;
        ShowMsg("데이터 조회에 실패하였습니다.");
        return false;
    }

  private:
    static Choices classes(const FilterBar& bar)
    {
        const bool isOfBrand = bar.find("store")->text().isEmpty();
        return choicesOf(
            R"(
            select prod_l1_cd, prod_l1_nm from pi_1 where use_yn = 'Y' and store_idx = any(:owners)
            group by 1, 2 order by min(seq), 1)",
            {{"owners", isOfBrand ? QStringList{bar.codeOf("brand")} : filter::storesOfBox(bar)}});
    }
};

} // namespace

void ShowSaleInquiryForGoodsForm()
{
    showReport(describe({.name = "TfmSaleInquiryForGoods",
                         .title = "상품 별 매출조회",
                         .filters = allFilters(),
                         .columns = usualColumns(),
                         .heading = "%brand% %store% %period%",
                         .grid = "AdvStringGrid9"}));
}

void ShowSaleInquiryForGoodsTakeForm()
{
    showReport(
        describe({.name = "TfmSaleInquiryForGoodsTake",
                  .title = "상품 별 매출조회(포장)",
                  .filters = allFilters(),
                  .columns = grid::Columns{{"PROD_CD", "상품코드", grid::Centre.wide(64)}} + usualColumns(),
                  .given = {{"takeout", true}, {"apart", QStringList{"PROD_CD", "BCD_NO", "UNIT_PRICE"}}},
                  .excel = "상품별매출조회(포장)"}));
}

void ShowSaleInquiryForGoodsFForm()
{
    const MakeFilter oneClass = [](FilterBar& bar) { return new OneClassFilter(bar); };
    showReport(describe({.name = "TfmSaleInquiryForGoodsF",
                         .title = "상품 별 매출조회(본사)",
                         .filters = allFilters(filter::followingStore(oneClass)),
                         .columns = usualColumns()}));
}

void ShowSaleInquiryForGoodsSaleGForm()
{
    showReport(describe({.name = "TfmSaleInquiryForGoodsSaleG",
                         .title = "상품별 매출조회(저울)",
                         .filters = {goods::supervisor(), goods::largeClass(), filter::period(),
                                     goods::barcode(), goods::name()},
                         .columns = grid::Columns{goods::barcodeColumn(),
                                                  goods::figures().first(),
                                                  {"SCALE_G", "저울(g)", Money, Sum}} +
                                    goods::figures().mid(1),
                         .given = {{"classes", "goods"}, {"apart", QStringList{"BCD_NO"}}},
                         .grid = "AdvStringGrid9"}));
}

void ShowSaleInquiryForGoodsKidForm()
{
    const grid::Columns figures = goods::figuresWithoutPromotion();
    showReport(describe({.name = "TfmSaleInquiryForGoodsKid",
                         .title = "시간 상품별 단가조회",
                         .filters = {goods::largeClass(), filter::period(), goods::barcode(),
                                     goods::name(goods::NameBox::WithStore), goods::latest()},
                         .columns = grid::Columns{goods::barcodeColumn(),
                                                  {"LIST_PRICE", "판매가", Money, Sum},
                                                  figures.first(),
                                                  {"AT_LIST_PRICE", "단가매출", Money, Sum},
                                                  {"OVER_LIST_PRICE", "초과매출", Money, Sum}} +
                                    figures.mid(1),
                         .given = {{"promotion", false}, {"apart", QStringList{"BCD_NO", "LIST_PRICE"}}},
                         .excel = "시간상품별단가조회"}));
}

void ShowSaleConsignorGoodsForm()
{
    showReport(describe({.name = "TfmSaleConsignorGoods",
                         .title = "위탁상품별조회",
                         .filters = {filter::period(), goods::barcode(), goods::name(), goods::latest()},
                         .columns = usualColumns(),
                         .given = {{"consigned", true}},
                         .excel = "위탁상품별조회"}));
}

void ShowSaleInquiryForERPGoodsForm()
{
    showReport(describe(
        {.name = "TfmSaleInquiryForERPGoods",
         .title = "ERP집계분류 상품별 매출조회",
         .filters = {goods::erpClasses(1), filter::period(), goods::barcode(),
                     goods::name(goods::NameBox::WithStore), goods::latest()},
         .columns = grid::Columns{{"MGR_CD", "관리코드", grid::Centre}, goods::priceColumn()} +
                    goods::figuresWithoutPromotion(),
         .given = {
             {"classes", "erp"}, {"promotion", false}, {"apart", QStringList{"MGR_CD", "UNIT_PRICE"}}}}));
}
