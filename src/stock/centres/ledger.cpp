#include "stock/centres/ledger.h"

#include "common/login.h"
#include "common/switches.h"

namespace stock::centres {

// Movements show the amounts that were booked; the stock is valued at today's price. A store can't choose to
// see what was stopped: it keeps what it has or had of that, else a month gone by would change.
static constexpr auto statement = R"(
    select case when :brand = any(m.brands) or :brand is null then m.jaje_l1_nm end as jaje_l1_nm,
           m.jaje_l2_nm, m.jaje_l3_nm, m.jaje_name, jaje_code, m.new_code, m.barcode_no, m.standard_type,
           m.release_unit, m.weight_unit, case :unit when 'R' then m.release_unit else m.weight_unit end as unit_name,
           box_price * per / weight as buy_price, f.*,
           f.ipgo_qty - f.bchulgo_qty - f.disuse_qty as bought_qty, f.ipgo_sum - f.bchulgo_sum - f.disuse_sum as bought_sum,
           f.chulgo_qty - f.bipgo_qty as used_qty, f.chulgo_sum - f.bipgo_sum as used_sum,
           f.bchulgo_qty + f.disuse_qty as loss_qty, f.bchulgo_sum + f.disuse_sum as loss_sum,
           f.late_qty - f.silsa_gap_qty as before_qty, f.late_sum - f.silsa_gap_sum as before_sum,
           null::numeric as ing_qty, null::numeric as ing_sum, f.late_qty as latest_qty, f.late_sum as latest_sum
    from stock_materials(:franchise, :supplier, :center, :class_1, :class_2, :class_3, :name, :barcode, null) m
    left join stock_ledger(:place, coalesce(:store, :franchise), coalesce(:from::date, :day::date),
                           coalesce(:to::date, :day::date)) s using (jaje_code)
    left join (select jaje_code, sum(product_qty) as product_qty, sum(product_sum) as product_sum,
                      sum(discard_qty) as discard_qty, sum(discard_sum) as discard_sum
               from produced_material
               where :shows_production and store_idx = :store and base_day between :from::date and :to::date
               group by jaje_code) p using (jaje_code)
    left join (select jaje_code, box_price as own_price from store_material_prices(:store)) o using (jaje_code)
    cross join lateral (
        select box_weight(m.release_weight), case :unit when 'R' then box_weight(m.release_weight) else 1 end,
               coalesce(case when :place = 'centre' then m.buy_price1
                             when m.release_weight > 0
                             then with_tax(case when :by_own_price then own_price else m.release_price1 end, m.tax_sw = '0')
                        end, 0)) u (weight, per, box_price)
    cross join lateral (
        select coalesce(s.last_qty / per, 0) as last_qty, coalesce(s.last_qty * box_price / weight, 0) as last_sum,
               coalesce(s.ipgo_qty / per, 0) as ipgo_qty, coalesce(s.ipgo_sum, 0) as ipgo_sum,
               (coalesce(s.chulgo_qty, 0) - coalesce(p.product_qty, 0)) / per as chulgo_qty,
               coalesce(s.chulgo_sum, 0) - coalesce(p.product_sum, 0) as chulgo_sum,
               coalesce(p.product_qty / per, 0) as product_qty, coalesce(p.product_sum, 0) as product_sum,
               coalesce(p.discard_qty / per, 0) as discard_qty, coalesce(p.discard_sum, 0) as discard_sum,
               coalesce(s.pos_etc_sale_qty / per, 0) as pos_etc_sale_qty, coalesce(s.pos_etc_sale_sum, 0) as pos_etc_sale_sum,
               coalesce(s.bipgo_qty / per, 0) as bipgo_qty, coalesce(s.bipgo_sum, 0) as bipgo_sum,
               coalesce(s.bchulgo_qty / per, 0) as bchulgo_qty, coalesce(s.bchulgo_sum, 0) as bchulgo_sum,
               coalesce(s.trans_in_qty / per, 0) as trans_in_qty, coalesce(s.trans_in_sum, 0) as trans_in_sum,
               coalesce(s.trans_out_qty / per, 0) as trans_out_qty, coalesce(s.trans_out_sum, 0) as trans_out_sum,
               coalesce(s.disuse_qty / per, 0) as disuse_qty, coalesce(s.disuse_sum, 0) as disuse_sum,
               coalesce(s.recalc_qty / per, 0) as silsa_gap_qty, coalesce(s.recalc_sum, 0) as silsa_gap_sum,
               coalesce(s.late_qty / per, 0) as late_qty, coalesce(s.late_qty * box_price / weight, 0) as late_sum) f
    where (not :brand_narrows or m.brands is not null and (:brand = any(m.brands) or :brand is null))
      and ((f.late_qty <> 0) = (:has_stock = 'Y') or :has_stock is null)
      and (m.jaje_use_yn = :use or :use is null
           or :own_store::text is not null
              and (f.last_qty, f.late_qty, f.ipgo_qty, f.trans_in_qty, f.silsa_gap_qty) <> (0, 0, 0, 0, 0))
    order by 1, m.jaje_name, m.jaje_l2_nm, m.jaje_l3_nm)";

Report ledgerReport(const Ledger& ledger)
{
    const bool isOfCentres = ledger.price == Ledger::Purchase;
    Report report{
        .name = ledger.name,
        .title = ledger.title,
        .filters = ledger.filters,
        .lists = {{.name = ledger.grid,
                   .title = ledger.group,
                   .columns = ledger.columns,
                   .statement = statement,
                   .key = {"jaje_code"},
                   .fixedOrder = true,
                   .excel = ledger.excel,
                   .sheet = ledger.sheet,
                   .excelToReport = true}},
        .commands = {{Tool::Excel, exportAndTell}},
        .given = {{"place", isOfCentres ? "centre" : "store"},
                  {"by_own_price", ledger.price == Ledger::OfTheStore},
                  {"brand_narrows", ledger.brandNarrows},
                  {"shows_production", IsWelfareOrderClient()}},
        .search = "검색",
        .searchButton = "BtnSearch",
        .fillsAtOnce = isOfCentres || IsStoreLogin(),
    };
    for (const char* filter : {"store", "day", "from", "to", "has_stock"}) // none has all of these
        report.given += {filter, db::Value()};
    if (isOfCentres) report.searchedBy = {"brand", "class", "supplier", "center", "unit"};
    return report;
}

grid::Columns materialColumns(bool withCode)
{
    using grid::Centre, grid::Text;
    grid::Columns columns{
        {"jaje_l1_nm", "대분류", Text.wide(80)},   {"jaje_l2_nm", "중분류", Text.wide(80)},
        {"jaje_l3_nm", "소분류", Text.wide(80)},   {"jaje_name", "품명", Text.wide(150)},
        {"new_code", "관리코드", Centre.wide(70)}, {"barcode_no", "바코드", Centre.wide(104)},
        {"standard_type", "규격", Text.wide(90)}};
    if (withCode) columns.insert(4, {"jaje_code", "자재코드", Centre.wide(64)});
    return columns;
}

grid::Columns movementColumns(const QList<Movement>& movements, grid::Format quantity)
{
    static const std::pair<QByteArray, QString> names[] = {
        {"last", "전일재고"},      {"ipgo", "당일입고"},    {"chulgo", "당일출고"},
        {"product", "생산"},       {"discard", "폐기"},     {"pos_etc_sale", "기타출고"},
        {"bipgo", "반품입고"},     {"bchulgo", "반품출고"}, {"trans_in", "이관입고"},
        {"trans_out", "이관출고"}, {"disuse", "폐기"},      {"silsa_gap", "조정재고"},
        {"late", "현재고"}};
    grid::Columns columns;
    for (const Movement movement : movements) {
        const auto& [field, caption] = names[int(movement)];
        columns += grid::Column((field + "_qty").constData(), caption + "수량", quantity);
        columns += grid::Column((field + "_sum").constData(), caption + "금액", grid::Money);
    }
    return columns;
}

QList<MakeFilter> centreFilters(const MakeFilter& days, const filter::Classes& classes,
                                const MakeFilter& state)
{
    return {
        filter::ownCenter(),
        filter::supplier(),
        days,
        brandByLogin(),
        filter::materialClasses(classes),
        materialName(),
        barcode(),
        state,
        filter::choice("use", "OptionJajeUse", "사용여부", {{"0", "사용"}, {"1", "중지"}, {"", "전체"}}, "0"),
        filter::choice("unit", "OptionBoxUnit", "출력단위", {{"R", "박스단위"}, {"W", "중량단위"}})};
}

QList<MakeFilter> storeFilters(const MakeFilter& days, const filter::Classes& classes)
{
    return {brandByLogin(),
            oneStore({.searchedBy = {"class", "supplier", "center"}}),
            days,
            filter::ownCenter(),
            filter::supplier(),
            filter::materialClasses(classes),
            materialName(),
            barcode(),
            materialUse(),
            filter::choice("unit", "OptionUnitGb", "단위구분", {{"W", "중량단위"}, {"R", "발주단위"}})};
}

MakeFilter ledgerDay()
{
    return filter::day(false, {"OptionStartDate"});
}

MakeFilter ledgerPeriod()
{
    return filter::period({.toObject = "OptionEndDate"});
}

} // namespace stock::centres
