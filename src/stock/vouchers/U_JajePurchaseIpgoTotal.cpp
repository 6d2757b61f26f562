#include "stock/vouchers/screens.h"

#include "platform/ui/message.h"
#include "stock/vouchers/words.h"
#include "subjects/filters.h"

using namespace stock::vouchers;
using grid::Column, grid::Money, grid::Sum;

static grid::Columns columns(ReportScreen& screen)
{
    constexpr grid::Format price = grid::Money.places(2).wide(86);
    grid::Columns columns{{"purchase_name", "매입처명"},
                          Column("jaje_l1_nm", "대분류").width(86),
                          Column("jaje_l2_nm", "중분류").width(86),
                          Column("jaje_name", "품명").width(160),
                          Column("standard_type", "규격").width(100),
                          {"release_unit", "단위", grid::Centre.wide(56)},
                          {"box_qty", "수량", Money, Sum},
                          {"price", "매입단가", price},
                          {"money_sum", "공급가", Money.wide(90), Sum},
                          {"tax_sum", "부가세", Money.wide(90), Sum},
                          {"total_sum", "매입가", Money.wide(90), Sum}};
    if (screen.valueOf("per_day") == "t" || !screen.valueOf("name").isEmpty())
        columns.prepend({"day", "날짜", grid::Day});
    return columns;
}

// A search for a material is always by day.
static Filter* detailBox(FilterBar& bar)
{
    Filter* box = filter::flag("per_day", "OptionBox", "상세보기")(bar);
    const Filter* name = bar.find("name");
    QObject::connect(name, &Filter::textChanged, box, [=] { box->setEnabled(name->text().isEmpty()); });
    return box;
}

static bool hasBrand(ReportScreen& screen)
{
    const bool isChosen = !screen.valueOf("brand").isEmpty();
    if (!isChosen) ShowMsg("브랜드를 먼저 선택해주십시오.");
    return isChosen;
}

// What was received, in boxes. The brand only names the classes.
void ShowJajePurchaseIpgoTotalForm()
{
    const List list{
        .name = "AdvStringGrid8",
        .columnsFor = columns,
        .statement = R"(
            select day, purchase_code, purchase_name, jaje_name, standard_type, release_unit,
                   (select min(jaje_l1_nm) from ecm_jaje_pi_1 c
                    where c.franchise_idx = :franchise and c.brand_idx = :brand and c.jaje_l1_cd = l.jaje_l1_cd) as jaje_l1_nm,
                   (select min(jaje_l2_nm) from ecm_jaje_pi_2 c
                    where c.franchise_idx = :franchise and c.jaje_l1_cd = l.jaje_l1_cd and c.jaje_l2_cd = l.jaje_l2_cd)
                       as jaje_l2_nm,
                   known_sum(boxes) as box_qty,
                   round(case when day is null then sum(boxes * price) / nullif(sum(boxes), 0) else avg(price) end, 8)
                       * :purchase_prices as price,
                   sum(money_sum) * :purchase_prices as money_sum,
                   sum(tax_sum) * :purchase_prices as tax_sum, sum(total_sum) * :purchase_prices as total_sum
            from purchase_voucher_line l,
            lateral (select boxes_in(unit_gubun, unit_qty, jaje_qty, release_weight),
                            case when :per_day or :name::text is not null then ipgo_date end,
                            box_price(release_price, unit_gubun, release_weight)) b (boxes, day, price)
            where franchise_idx = :franchise and jeonpyo_state = 'B' and form_types = '2'
              and ipgo_date between :from::date and :to::date
              and is_meant(purchase_code, purchase_name, :supplier, :supplier_names)
              and (center_code = :center or :center is null) and (center_code = :own_center or :own_center is null)
              and (jaje_l1_cd = :class_1 or :class_1 is null) and (jaje_l2_cd = :class_2 or :class_2 is null)
              and has_text(jaje_name, :name)
              and case :tax when 'TAX' then tax_sw in ('0', '2') when 'NO_TAX' then tax_sw = '1' else true end
            group by purchase_code, purchase_name, day, jaje_l1_cd, jaje_l2_cd, jaje_code, jaje_name, standard_type, release_unit
            having known_sum(boxes) is distinct from 0
            order by purchase_name, purchase_code, day, jaje_l1_cd, jaje_l2_cd, jaje_name)",
        .breaks = {{"purchase_code", "합 계"}},
        .totalLabel = "총 합 계",
    };
    showReport({
        .name = "TfmJajePurchaseIpgoTotal",
        .title = "매입처별 자재별 매입현황",
        .filters = {filter::brand(filter::BrandFirst::ByLogin, {.label = "브랜드"}), filter::supplierByName(),
                    filter::ownCenter({.label = "물류센터"}), filter::period({.label = "입고일자"}),
                    twoClasses(false), filter::text("name", "editJajeName", "상품명"), detailBox,
                    filter::choice("tax", "optionBugaseType", "부가세타입",
                                   {{"", "선택하세요"}, {"TAX", "과세"}, {"NO_TAX", "비과세"}})},
        .lists = {statusList("거래처별자재집계", list)},
        .check = hasBrand,
    });
}
