#include "stock/vouchers/store_returns.h"

#include "platform/text/korean.h"
#include "stock/vouchers/words.h"
#include "subjects/store_workbook.h"
#include "subjects/voucher_states.h"

using office::Cell;

namespace stock::vouchers {

namespace {

// The lines of the chosen vouchers as `line`; `place` is that of their voucher in the list.
db::Rows read(ReportScreen& screen, const ReturnKind& kind, const char* statement)
{
    static const QByteArray lines = R"(
        with line as (
            select place, balju_idx, b.franchise_idx, v.store_idx, s.store_nm, v.balju_date, v.chulgo_date, v.jeonpyo_state,
                   c.center_name, v.money_sum * :amounts as voucher_money, v.tax_sum * :amounts as voucher_tax,
                   v.total_sum * :amounts as voucher_total, l.jaje_code, l.unit_gubun, l.unit_qty, m.new_code,
                   m.jaje_name, m.jaje_eng_name, m.standard_type, m.release_unit, m.jaje_l1_cd,
                   boxes_in(l.unit_gubun, l.unit_qty, l.jaje_qty, m.release_weight) as boxes,
                   case l.unit_gubun when 'R' then l.unit_qty else l.jaje_qty end as qty,
                   case l.unit_gubun when 'R' then m.release_unit else m.weight_unit end as unit,
                   l.release_price * :amounts as release_price, l.money_sum * :amounts as money_sum,
                   l.tax_sum * :amounts as tax_sum, l.total_sum * :amounts as total_sum
            from unnest(:homes::text[], :chosen::text[]) with ordinality chosen (home, balju_idx, place)
            join :all_vouchers v using (home, balju_idx)
            join :all_lines l using (home, balju_idx)
            join directory.ecm_store_info s on s.store_idx = v.store_idx
            join directory.ecm_brand b on b.brand_idx = s.brand_idx
            join ecm_jaje_master_all m on m.franchise_idx = b.franchise_idx and m.jaje_code = l.jaje_code
            left join ecm_controlcenter_all c on c.franchise_idx = b.franchise_idx and c.center_code = v.center_code))";
    const QStringList homes = chosen(screen, "home");
    if (homes.isEmpty()) return {};
    const db::Params asked{{"homes", homes}, {"chosen", chosen(screen, "balju_idx")}};
    return readOrSay(lines + statement, kind.views() + asked).value_or(db::Rows());
}

QString stateOf(const db::Row& row, const ReturnKind& kind)
{
    for (const Choice& state : kind.states() + Choices{{"B", "그외1"}, {"C", "그외2"}})
        if (state.code == row.text("jeonpyo_state")) return state.text;
    return {};
}

Cell centred(const office::Content& content, const QString& format = {})
{
    return {content, {.format = format, .alignment = Qt::AlignHCenter}};
}

Cell day(const db::Row& row, const char* field)
{
    return centred(row.isNull(field) ? office::Content() : row.date(field));
}

// "#,##0.##", but without the lone point that Excel would leave behind a whole number.
Cell number(db::Decimal value)
{
    return {value, {.format = value.rounded(2) == value.rounded(0) ? "#,##0" : "#,##0.##"}};
}

QString QtyTextFormat(db::Decimal quantity)
{
    return quantity == quantity.rounded(0)   ? "#,##0"
           : quantity == quantity.rounded(1) ? "#,##0.0"
                                             : "#,##0.00";
}

office::Row captions(const QStringList& texts)
{
    office::Row row{.style = office::headerStyle};
    for (const QString& text : texts)
        row.cells += Cell{text};
    return row;
}

office::Sheet emptySheet(const QString& name, const QList<double>& widths, const office::Row& first)
{
    office::Sheet sheet{.name = name, .header = {first}};
    for (const double width : widths)
        sheet.columns += office::Column{.width = width};
    return sheet;
}

office::Sheet voucherSheet(const db::Rows& lines, const ReturnKind& kind)
{
    const db::Row first = lines.first();
    const QString name = first.text("balju_idx") + '(' + first.text("store_nm") + ')';
    office::Sheet sheet =
        emptySheet(korean::left(name, 30).replace('[', '(').replace(']', ')'),
                   {12.75, 32.25, 32.25, 20, 32.25, 10.75, 10.75, 10.75, 10.75},
                   captions({"전표번호", kind.name + "일자", "매장명", "관할센터", kind.name + "확정",
                             "전표상태", "수주금액", "수주세액", "수주합계"}));
    sheet.rows = {
        {{centred(first.text("balju_idx")), day(first, "balju_date"), centred(first.text("store_nm")),
          centred(first.text("center_name")), day(first, "chulgo_date"), centred(stateOf(first, kind)),
          number(first.decimal("voucher_money")), number(first.decimal("voucher_tax")),
          number(first.decimal("voucher_total"))}},
        {},
        captions({"번호", "자재명", "수량", "단위", "규격", "단가", "금액", "부가세", "합계"})};
    for (const db::Row& line : lines)
        sheet.rows += office::Row{{centred(db::Decimal(line.index() + 1)), centred(line.text("jaje_name")),
                                   centred(line.decimal("qty"), QtyTextFormat(line.decimal("qty"))),
                                   centred(line.text("unit")), centred(line.text("standard_type")),
                                   number(line.decimal("release_price")), number(line.decimal("money_sum")),
                                   number(line.decimal("tax_sum")), number(line.decimal("total_sum"))}};
    return sheet;
}

office::Sheet supplierSheet(const db::Rows& lines, const ReturnKind& kind)
{
    const QString name = lines.first().text("purchase_name");
    office::Sheet sheet =
        emptySheet(name.isEmpty() ? "미지정" : name, {10, 32.25, 22.25, 8, 16, 12, 12, 12, 32.25, 16, 16},
                   {{centred(QString("매입처")), centred(name)}});
    sheet.header += captions({"No.", "자재명", "규격", "수량", "단위", "금액", "부가세", "합계", "매장명",
                              kind.name + "일자", kind.name + "확정"});
    for (const db::Row& line : lines) {
        const int next = line.index() + 1;
        sheet.rows +=
            office::Row{{centred(db::Decimal(next), "#,##0"), centred(line.text("jaje_name")),
                         centred(line.text("standard_type")), Cell{line.decimal("qty"), {"#,##0.00"}},
                         centred(line.text("unit")), number(line.decimal("money_sum")),
                         number(line.decimal("tax_sum")), number(line.decimal("total_sum")),
                         centred(line.text("store_nm")), day(line, "balju_date"), day(line, "chulgo_date")}};
        if (next < lines.size() && lines[next].text("material") == line.text("material")) continue;
        sheet.rows += office::Row{{Cell{}, centred(QString("소  계")), Cell{},
                                   line.isNull("boxes") ? Cell{} : number(line.decimal("boxes")),
                                   centred(line.text("release_unit"))},
                                  office::subtotalStyle};
    }
    return sheet;
}

// A sheet for each value of `key`, in the order of the rows.
void exportSheets(const QString& fileName, const db::Rows& rows, const char* key, const ReturnKind& kind,
                  office::Sheet (*sheetOf)(const db::Rows&, const ReturnKind&))
{
    QList<office::Sheet> sheets;
    for (const db::Row& row : rows)
        if (row.index() == 0 || rows[row.index() - 1].text(key) != row.text(key))
            sheets += sheetOf(rows.where(key, row.text(key)), kind);
    if (!sheets.isEmpty()) ExportWorkbookToExcel(fileName + "_(" + today() + ')', sheets);
}

} // namespace

void ExportStatementWorkbook(ReportScreen& screen, const ReturnKind& kind)
{
    exportStoreWorkbook(screen, {.layout = StoreWorkbook::Returns, .vouchers = kind.vouchers});
}

void exportAllLines(ReportScreen& screen, const ReturnKind& kind)
{
    const db::Rows lines = read(screen, kind, R"(
        select l.*, (select concat(k.baesongcar_name, '(' || k.baesongcar_gisa_tel || ')')
                     from directory.edm_store_erp e
                     join ecm_baesongcar_all k on k.franchise_idx = l.franchise_idx and k.baesongcar_code = e.baesongcar_cd
                     where e.erp_store_idx = l.store_idx order by e.erp_idx limit 1) as car
        from line l order by place, jaje_l1_cd, jaje_name)");
    if (lines.isEmpty()) return;
    office::Sheet sheet = emptySheet(
        kind.name + "내역", {20, 15, 15, 20, 15, 15, 30, 15, 15, 30, 30, 15, 15, 15, 15, 15, 15, 15},
        captions({"매장명", "전표번호", kind.name + "일자", "관할센터", kind.name + "확정", "전표상태",
                  "배송기사", "관리코드", "자재코드", "영문", "자재명", "수량", "단위", "규격", "단가",
                  "금액", "부가세", "합계"}));
    for (const db::Row& line : lines) {
        const auto text = [&](const char* field) { return centred(line.text(field)); };
        const auto money = [&](const char* field) { return centred(line.decimal(field), "#,##0"); };
        sheet.rows +=
            office::Row{{text("store_nm"), text("balju_idx"), day(line, "balju_date"), text("center_name"),
                         day(line, "chulgo_date"), centred(stateOf(line, kind)), text("car"),
                         text("new_code"), text("jaje_code"), text("jaje_eng_name"), text("jaje_name"),
                         centred(line.decimal("qty"), QtyTextFormat(line.decimal("qty"))), text("unit"),
                         text("standard_type"), money("release_price"), money("money_sum"), money("tax_sum"),
                         money("total_sum")}};
    }
    ExportWorkbookToExcel("매장" + kind.name + "목록(" + today() + ')', {sheet});
}

void exportEachVoucher(ReportScreen& screen, const ReturnKind& kind)
{
    exportSheets("매장" + kind.name + "목록",
                 read(screen, kind, "select * from line order by place, jaje_l1_cd, jaje_name"), "place",
                 kind, voucherSheet);
}

void exportBySupplier(ReportScreen& screen, const ReturnKind& kind)
{
    exportSheets(kind.name + "매입처별", read(screen, kind, R"(
        select concat(p.purchase_code, '-', p.purchase_name) as supplier, p.purchase_name,
               concat(l.jaje_code, jaje_name) as material, jaje_name, standard_type, unit, store_nm, balju_date, chulgo_date,
               sum(qty) as qty, sum(money_sum) as money_sum, sum(tax_sum) as tax_sum, sum(total_sum) as total_sum, release_unit,
               known_sum(known_sum(boxes)) over (partition by p.purchase_code, p.purchase_name, l.jaje_code, jaje_name) as boxes
        from line l
        left join (select distinct franchise_idx, jaje_code, purchase_code, purchase_name
                   from ecm_jaje_purchase_all join ecm_purchasecompany_all using (franchise_idx, purchase_code)) p
               using (franchise_idx, jaje_code)
        group by p.purchase_code, p.purchase_name, l.jaje_code, jaje_name, standard_type, unit_gubun, unit, unit_qty,
                 release_unit, store_idx, store_nm, balju_date, chulgo_date
        order by p.purchase_code, p.purchase_name, jaje_name, l.jaje_code, store_nm, balju_date)"),
                 "supplier", kind, supplierSheet);
}

} // namespace stock::vouchers
