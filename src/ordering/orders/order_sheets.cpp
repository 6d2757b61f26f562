#include "ordering/orders/order_sheets.h"

#include "common/dm.h"
#include "ordering/orders/words.h"

namespace ordering::orders {

QByteArray overChosenLines(const char* statement)
{
    return R"(
        with line as (
            select chosen.place, l.franchise_idx, l.balju_idx, l.store_idx, l.store_nm, l.center_name, l.note,
                   l.baesongcar_name, l.car_and_driver, l.biz_no, l.bonsa_cd, l.store_note, l.store_course, l.balju_list_idx,
                   l.jaje_code, l.unit_gubun, l.unit_qty, l.quantity, l.unit, l.jaje_name, l.jaje_eng_name, l.jaje_acronym,
                   l.new_code, l.barcode_no, l.standard_type, l.box_qty, l.jaje_l1_cd, l.material_center, l.class_name,
                   l.release_unit, l.boxes,
                   l.brand_class_name, to_char(l.balju_date, 'YYYY-MM-DD HH24:MI:SS') as ordered_at,
                   to_char(l.balju_date, 'YYYY-MM-DD') as ordered, to_char(l.chulgo_date, 'YYYY-MM-DD') as shipped,
                   case l.jeonpyo_state when 'N' then '수주중' when 'Y' then '수주예정' when 'A' then '수주확정'
                                        when 'B' then '출고완료' when 'C' then '입고완료' end as state,
                   l.order_money * :amounts as order_money, l.order_tax * :amounts as order_tax,
                   l.order_total * :amounts as order_total, l.release_price * :amounts as price,
                   l.money_sum * :amounts as money, l.tax_sum * :amounts as tax, l.total_sum * :amounts as total
            from unnest(:homes::text[], :vouchers::text[]) with ordinality chosen (home, balju_idx, place)
            join store_order_sheet_line l using (home, balju_idx)
            where l.balju_idx = any(:vouchers)) )" +
           QByteArray(statement);
}

office::Cell cellOf(db::Decimal number, const Shape& shape)
{
    number = number.rounded(shape.mostPlaces);
    int places = shape.fewestPlaces;
    while (number.rounded(places) != number)
        ++places;
    const QString format = places == 0 ? "#,##0" : "#,##0." + QString(places, '0');
    return {number,
            {.format = shape.kind == Shape::Grouped ? format : QString(), .alignment = shape.alignment}};
}

office::Row titlesOf(const Layout& layout)
{
    office::Row titles{.style = office::headerStyle};
    for (const SheetColumn& column : layout)
        titles.cells += office::Cell{column.title};
    return titles;
}

office::Row cellsOf(const Layout& layout, const db::Row& row)
{
    office::Row cells;
    for (const auto& [title, width, field, shape] : layout)
        if (!field || row.isNull(field))
            cells.cells += office::Cell();
        else if (shape.kind == Shape::Words)
            cells.cells += office::Cell{row.text(field), {.format = "@", .alignment = shape.alignment}};
        else
            cells.cells += cellOf(row.decimal(field), shape);
    return cells;
}

// 30 bytes of code page 949, in which a Korean letter takes two.
static QString cutName(const QString& name)
{
    QString cut;
    for (int bytes = 0; const QChar letter : name)
        if ((bytes += letter.unicode() < 128 ? 1 : 2) <= 30) cut += letter;
    return cut.replace('[', '(').replace(']', ')');
}

office::Sheet sheetOf(const Layout& layout, const QString& name, const QList<office::Row>& rows)
{
    office::Sheet sheet{
        .name = cutName(name), .header = {rows.value(0)}, .rows = rows.mid(1), .lines = false};
    for (const SheetColumn& column : layout)
        sheet.columns += office::Column{.width = column.width};
    return sheet;
}

QList<Lines> runsOf(const Lines& lines, const char* field)
{
    QList<Lines> runs;
    for (const db::Row& line : lines) {
        if (runs.isEmpty() || runs.last().last().text(field) != line.text(field)) runs.emplaceBack();
        runs.last() += line;
    }
    return runs;
}

bool exportChosen(ReportScreen& screen, const QString& file, const char* statement,
                  const std::function<QList<office::Sheet>(const Lines&)>& make)
{
    const auto chosen = chosenOrders(screen);
    if (!chosen || !IsServerConnected()) return false;
    Lines lines;
    try {
        const QByteArray whole = overChosenLines(statement);
        for (const db::Row& line : tenant().query(whole, collectValues(whole, {valuesOf(*chosen)})))
            lines += line;
    } catch (const db::Error& error) {
        ShowFailure("저장에 실패하였습니다.", error);
        return false;
    }
    if (lines.isEmpty()) return refuseExport();
    return ExportWorkbookToExcel(file.arg(QDate::currentDate().toString(Qt::ISODate)), make(lines));
}

office::Sheet flatSheet(const Layout& layout, const Lines& lines,
                        const std::function<bool(const db::Row&)>& takes)
{
    QList<office::Row> rows{titlesOf(layout)};
    for (const db::Row& line : lines)
        if (!line.isNull("balju_list_idx") && takes(line)) rows += cellsOf(layout, line);
    return sheetOf(layout, rows.size() > 1 ? "발주내역" : lines.last().text("balju_idx"), rows);
}

} // namespace ordering::orders
