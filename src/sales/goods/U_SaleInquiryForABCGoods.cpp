// Goods ranked by their amount: those that make the first 75 % of the sales are A, up to 95 % B.
#include "sales/goods/screens.h"
#include "sales/goods/words.h"

namespace goods = sales::goods;

using grid::Centre, grid::Column, grid::Money, grid::Sum;

namespace {

// The amount of a goods includes what was given away, the total of the bills is less their discounts: the
// shares may add up to more than 100.
const char* const rankedGoods = R"(
    select row_number() over (order by case when :by_class then prod_l1_cd end, case when :by_class then prod_l1_nm end,
                                       case when :by_class then running end, rank) as no,
           case when running <= 75 then 'A' when running <= 95 then 'B' else 'C' end as abc,
           case rank when 1 then total end as total_once, *
    from (select *, row_number() over ranks as rank, sum(rate) over ranks as running
          from (select prod_l1_cd, prod_l1_nm, goods_nm, unit_price, sum(qty) as qty, sum(amt + svc) as amt,
                       sum(amtsum) as amtsum, sum(dc + pdc + promdc) as dc
                from goods_sales(:stores, :from, :to, 'loose', 'none', latest => :latest)
                group by 1, 2, 3, 4) goods
          join (select sum(signed(sign, sal_amt - coalesce(menu_dc, 0) - coalesce(code_dc, 0) - coalesce(point_dc, 0))) as total
                from counted_bill
                where store_idx = any(:stores) and count_ymd between :from and :to and clr_cd is distinct from '04') bills
              on total <> 0
          cross join lateral round(amt * 100 / nullif(total, 0), 2) rate
          window ranks as (order by amt desc, goods_nm, unit_price, prod_l1_cd rows unbounded preceding)) ranked
    order by 1)";

grid::Style colourOfGrade(const db::Row& row)
{
    const QString grade = row.text("abc");
    return {.background = grade == "A"   ? QColor(255, 255, 225)
                          : grade == "B" ? QColor(192, 220, 192)
                                         : QColor(166, 202, 240)};
}

Report describe(const char* name, const QString& title, bool byClass)
{
    constexpr grid::Format share = grid::Money.places(2).unit("%").centred();
    Column rate("RATE", "구성비", share);
    if (!byClass) rate.ratio("AMTSUM", "TOTAL_ONCE", 100); // how much of the bills these goods explain
    return {
        .name = name,
        .title = title,
        .filters = {filter::brand(), filter::storeByPicker(), goods::sinceYesterday(), goods::latest()},
        .lists = {{
            .name = "AdvStringGrid8",
            .columns = {Column("NO", "NO", goods::LineNumber).styled(colourOfGrade),
                        Column("ABC", "ABC", Centre.wide(48), byClass ? grid::NoFooter : grid::RowCount)
                            .styled(colourOfGrade),
                        {"PROD_L1_NM", "상품분류", Centre.wide(110)},
                        {"GOODS_NM", "상품명", Centre.wide(180)},
                        {"UNIT_PRICE", "단가", Money, byClass ? grid::NoFooter : Sum},
                        {"QTY", "수량", goods::CentredCount, Sum},
                        {"AMT", "총매출", Money.wide(90), Sum},
                        {"AMTSUM", "매출합계", Money.wide(90), Sum},
                        rate,
                        {"DC", "할인액", Money, Sum}},
            .statement = rankedGoods,
            .breaks = byClass ? QList<grid::Break>{{"PROD_L1_NM", "소계"}} : QList<grid::Break>(),
            .totalLabel = "합계",
            .fixedOrder = true,
            .excel = title + "(%period%)",
            .sheet = "%period%",
        }},
        .given = {{"by_class", byClass}},
    };
}

} // namespace

void ShowSaleInquiryForABCGoodsForm()
{
    showReport(describe("TfmSaleInquiryForABCGoods", "ABC 분석", false));
}

void ShowSaleInquiryForProdL1ABCGoodsForm()
{
    showReport(describe("TfmSaleInquiryForProdL1ABCGoods", "대분류별 ABC 분석", true));
}
