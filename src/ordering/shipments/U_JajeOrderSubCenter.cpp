#include "ordering/shipments/words.h"

#include "common/choices.h"
#include "platform/grid/sheet.h"
#include "subjects/launchers.h"

using namespace ordering::shipments;

namespace {

// `:key_from` and `:key_to`
MakeFilter optionalPeriod(const QByteArray& key, const QString& label, const char* box, bool isUsed)
{
    return filter::period({.label = label,
                           .from = key + "_from",
                           .to = key + "_to",
                           .useObject = box,
                           .isUsed = isUsed,
                           .leaveOut = label + "검색안함"});
}

Choices subCenters(const FilterBar& bar)
{
    return choicesOf(R"(
        select sub_center_code, sub_center_name from ecm_sub_controlcenter
        where franchise_idx = :franchise and center_code = :center order by sub_center_code)",
                     {{"center", bar.codeOf("center")}}, "선택");
}

// Whole numbers above zero are red.
void markOrdered(office::Row& row)
{
    for (office::Cell& cell : row.cells)
        if (const auto* number = std::get_if<db::Decimal>(&cell.content);
            number && *number > 0 && *number == db::Decimal::divide(*number, 1, 0))
            cell.style.color = Qt::red;
}

// The table below the periods that were searched.
void ExportSummaryToExcel(ReportScreen& screen, const QString& workbook, bool withAmounts)
{
    if (screen.grid().model().rows().columns() == 0) return void(refuseExport()); // not searched
    office::Sheet sheet = grid::sheetOf(screen.grid(), "자재주문집계");
    if (sheet.header.isEmpty()) // without stores, the captions need one row only
        for (office::Row& captions = sheet.header.emplaceBack(); const office::Column& column : sheet.columns)
            captions.cells += office::Cell{.content = column.title};
    const auto period = [&](const QString& label, const QString& key) {
        const QString from = screen.expand('%' + key + "_from%"), to = screen.expand('%' + key + "_to%");
        return office::Cell{.content = label + " : " + (from.isEmpty() ? QString() : from + " ~ " + to)};
    };
    sheet.header = QList<office::Row>{{.cells = {period("발주일자", "ordered")}},
                                      {.cells = {period("출고일자", "shipped")}},
                                      {.cells = {period("입고일자", "received"),
                                                 {.content = screen.expand("%part%").toUpper()}}}} +
                   sheet.header;
    for (int i = 0; i < sheet.columns.size(); ++i)
        sheet.columns[i].width = i == 0 ? 40 : i == 1 ? 11 : i == sheet.columns.size() - 1 ? 16 : 27;
    sheet.next = [next = sheet.next, withAmounts, count = 0](office::Row& row) mutable {
        if (!next(row)) return false;
        if (withAmounts && count++ % 2 == 0) row.cells.first().rowSpan = 2;
        markOrdered(row);
        return true;
    };
    std::ranges::for_each(sheet.rows, markOrdered);
    ExportWorkbookToExcel(workbook, {sheet}, {.toReport = false});
}

void OpenMaterialLabelPrint(ReportScreen& screen)
{
    QList<launch::LabelledMaterial> materials;
    for (const db::Row& row : screen.grid().model().rows())
        materials += {row.text("jaje_code"), row.decimal("figure")};
    if (!materials.isEmpty()) launch::ShowJajeLabelPrint(&screen, materials);
}

// Materials down the side, stores across. A material has a line for its quantity and, `withAmounts`, one for
// its amount. One that was ordered in both units has them for each, and counts in boxes in the totals.
Report orderSummary(const char* name, const QString& title, const QString& workbook, bool withAmounts)
{
    const auto format = [quantity = GetQtyDisplayFormat()](const db::Row& row) {
        return row.text("measure") == "금액" ? Money : quantity;
    };
    const Choices states{{"", "선택하세요"}, {"A", "수주확정"}, {"B", "출고완료"}, {"C", "입고완료"}};
    return {
        .name = name,
        .title = title,
        .filters = {filter::brand(filter::BrandFirst::All), shippingStore(), shippingCenter(),
                    filter::choice("sub_center", {.object = "OptionSubCenter",
                                                  .label = "센터구분",
                                                  .choices = subCenters,
                                                  .after = "center"}),
                    filter::choice("state", "optionJeonpyoState", "주문상태", states), course("배송코스"),
                    filter::text("part", "OptionPartName", "파트구분"),
                    optionalPeriod("ordered", "발주일자", "chkBaesong", false),
                    optionalPeriod("shipped", "출고일자", "chkRelease", true),
                    optionalPeriod("received", "입고일자", "chkDelivery", false)},
        .lists = {{
            .name = "DataView",
            .title = "주문 목록",
            .columns = {Column("JAJE_NAME", "상품", Centre.wide(220)).oncePerGroup(),
                        {"MEASURE", "구분", Centre.wide(50)}},
            .across = grid::Across{.by = "STORE_IDX",
                                   .caption = "%store_nm%|%bonsa_cd%",
                                   .values = {Column("FIGURE", "", Money.wide(90)).formatted(format)},
                                   .total = withAmounts ? "상품 총합계" : "총합계",
                                   .order = {"STORE_NM"},
                                   .zeroes = true},
            .statement = R"(
                with line as (
                    select l.jaje_code, l.unit_gubun, l.store_idx, sum(l.unit_qty) as quantity, sum(l.box_qty) as boxes,
                           sum(l.total_sum) as amount, min(l.unit_gubun) over material <> max(l.unit_gubun) over material as has_both
                    from shipment_line l
                    join directory.edm_store_erp e on e.erp_store_idx = l.store_idx
                    join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
                    where l.store_idx = any(:stores) and l.is_confirmed and not l.is_return
                      and (l.balju_date >= :ordered_from::date and l.balju_date < :ordered_to::date + 1 or :ordered_from is null)
                      and (l.chulgo_date between :shipped_from::date and :shipped_to::date or :shipped_from is null)
                      and (l.ipgo_date >= :received_from::date and l.ipgo_date < :received_to::date + 1 or :received_from is null)
                      and (l.jeonpyo_state = :state or :state is null)
                      and (coalesce(l.center_code, e.erp_controlcenter_idx) = :center or :center is null)
                      and (coalesce(l.baesong_idx, e.erp_baesongcourse_idx) = :course or :course is null)
                      and (m.jaje_acronym = :sub_center or :sub_center is null)
                      and (starts_with(upper(m.jaje_name), upper(:part)) or :part is null)
                    group by 1, 2, 3
                    window material as (partition by l.jaje_code)),
                ordered as (
                    select jaje_code, unit_gubun, has_both, store_idx, quantity, amount from line
                    union all
                    select null, null, null, store_idx, round(sum(case when has_both then boxes else quantity end), 6), sum(amount)
                    from line group by rollup (store_idx))
                select o.jaje_code, concat(o.jaje_code, o.unit_gubun) as item, measure, o.store_idx, s.store_nm, e.bonsa_cd, figure,
                       case when has_both then format('%s (%s)', m.jaje_name, case o.unit_gubun when 'W' then m.weight_unit else m.release_unit end)
                            else m.jaje_name end as jaje_name,
                       case when o.jaje_code is not null then null
                            when :with_amounts then '매장 총합계 ' || measure else '총합계 ' || measure end as total
                from ordered o
                cross join lateral (values (1, '수량', quantity), (2, '금액', amount)) f (place, measure, figure)
                left join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = o.jaje_code
                left join directory.ecm_store_info s on s.store_idx = o.store_idx
                left join directory.edm_store_erp e on e.erp_store_idx = o.store_idx
                where place = 1 or :with_amounts
                order by coalesce(m.jaje_eng_name, m.jaje_name), o.jaje_code, o.unit_gubun, place)",
            .key = {"ITEM", "MEASURE"},
            .breaks = {{"ITEM", ""}},
            .totals = {.total = "TOTAL"},
            .frozen = 2,
        }},
        .commands = {{Tool::Excel,
                      [=](ReportScreen& screen) { ExportSummaryToExcel(screen, workbook, withAmounts); }}},
        .given = {{"with_amounts", withAmounts}},
        .refusesStores = true,
    };
}

} // namespace

void ShowJajeOrderSubCenterForm()
{
    showReport(orderSummary("TfmJajeOrderSubCenter", "매장별 자재 주문 집계", "매장별자재주문집계", true));
}

void ShowJajeOrderSubCenterCntForm()
{
    Report report = orderSummary("TfmJajeOrderSubCenterCnt", "매장별 자재 주문 수량 집계",
                                 "매장별자재주문수량집계", false);
    if (launch::ShowJajeLabelPrint) {
        report.tools |= Tool::Preview;
        report.commands[Tool::Preview] = OpenMaterialLabelPrint;
    }
    showReport(std::move(report));
}
