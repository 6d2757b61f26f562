// The workbooks that people read.
#include "ordering/orders/order_workbooks.h"

#include "common/options.h"
#include "ordering/orders/order_sheets.h"

namespace ordering::orders {

static bool hasLines(const Lines& order)
{
    return !order.first().isNull("balju_list_idx");
}

void exportSheetPerOrder(ReportScreen& screen)
{
    constexpr Shape amount = Cents.right();
    static const Layout head{{"전표번호", 0, "balju_idx"},
                             {"발주일자", 0, "ordered_at"},
                             {"매장명", 0, "store_nm"},
                             {"관할센터", 0, "center_name"},
                             {"출고일자", 0, "shipped"},
                             {"전표상태", 0, "state"},
                             {"수주금액", 0, "order_money", amount},
                             {"수주세액", 0, "order_tax", amount},
                             {"수주합계", 0, "order_total", amount}},
        body{{"번호", 12.75, "no", Whole},       {"자재명", 32.25, "jaje_name"},
             {"수량", 32.25, "quantity", Cents}, {"단위", 20, "unit"},
             {"규격", 32.25, "standard_type"},   {"바코드", 20, "barcode_no"},
             {"단가", 10.75, "price", amount},   {"금액", 10.75, "money", amount},
             {"부가세", 10.75, "tax", amount},   {"합계", 10.75, "total", amount}};
    constexpr auto statement = R"(
        select *, row_number() over (partition by place order by jaje_l1_cd, jaje_name) as no from line order by place, no)";
    exportChosen(screen, "매장수주목록_(%1)", statement, [](const Lines& lines) {
        QList<office::Sheet> sheets;
        for (const Lines& order : runsOf(lines, "place")) {
            if (!hasLines(order)) {
                sheets += sheetOf(body, order.first().text("balju_idx"), {});
                continue;
            }
            QList<office::Row> rows{titlesOf(head), cellsOf(head, order.first()), {}, titlesOf(body)};
            for (const db::Row& line : order)
                rows += cellsOf(body, line);
            sheets +=
                sheetOf(body, grid::expand("%franchise_idx%_%balju_idx%(%store_nm%)", order.first()), rows);
        }
        return sheets;
    });
}

void exportAllLines(ReportScreen& screen)
{
    const grid::Format format = GetQtyDisplayFormat();
    const Shape amount{Shape::Grouped, format.fewestPlaces, format.mostPlaces, Qt::AlignRight};
    const Layout layout{{"매장명", 20, "store_nm"},
                        {"전표번호", 15, "balju_idx"},
                        {"발주일자", 15, "ordered"},
                        {"관할센터", 20, "center_name"},
                        {"출고일자", 15, "shipped"},
                        {"전표상태", 15, "state"},
                        {"배송기사", 30, "car_and_driver"},
                        {"관리코드", 15, "new_code"},
                        {"자재코드", 15, "jaje_code"},
                        {"영문", 30, "jaje_eng_name"},
                        {"대분류", 30, "class_name"},
                        {"자재명", 30, "jaje_name"},
                        {"수량", 15, "quantity", Cents.right()},
                        {"단위", 15, "unit"},
                        {"규격", 15, "standard_type"},
                        {"바코드", 20, "barcode_no"},
                        {"단가", 15, "price", Whole.right()},
                        {"금액", 15, "money", amount},
                        {"부가세", 15, "tax", amount},
                        {"합계", 15, "total", amount}};
    exportChosen(screen, "매장수주목록(%1)", "select * from line order by place, jaje_l1_cd, jaje_name",
                 [&](const Lines& lines) {
                     return QList{flatSheet(layout, lines,
                                            [](const db::Row& line) { return !line.isNull("class_name"); })};
                 });
}

void exportSupplierBlocks(ReportScreen& screen)
{
    static const Layout head{{"전표번호", 0, "balju_idx"},
                             {"발주일자", 0, "ordered_at"},
                             {"매장명", 0, "store_nm"},
                             {"매입처", 0, "purchase_name"}},
        body{{"번호", 12.75, "no", Whole},
             {"자재명", 32.25, "jaje_name"},
             {"수량", 32.25, "quantity", Cents},
             {"단위", 20, "unit"},
             {"규격", 32.25, "standard_type"}};
    constexpr auto statement = R"(
        select line.*, s.purchase_code, s.purchase_name,
               row_number() over (partition by place, s.purchase_code order by jaje_name) as no
        from line left join ordered_material_supplier s using (franchise_idx, jaje_code)
        order by place, s.purchase_name, s.purchase_code, no)";
    exportChosen(screen, "매장수주매입처별_(%1)", statement, [](const Lines& lines) {
        QList<office::Row> rows;
        QString name = lines.last().text("balju_idx");
        for (const Lines& order : runsOf(lines, "place")) {
            if (!hasLines(order)) {
                rows.resize(rows.size() + 2);
                continue;
            }
            name = "매입처별";
            for (const Lines& block : runsOf(order, "purchase_code")) {
                rows += {titlesOf(head), cellsOf(head, block.first()), {}, titlesOf(body)};
                for (const db::Row& line : block)
                    rows += cellsOf(body, line);
                rows.emplaceBack();
            }
            rows.emplaceBack();
        }
        return QList{sheetOf(body, name, rows)};
    });
}

static office::Row subtotalOf(const db::Row& material)
{
    const office::Style centred{.alignment = Qt::AlignHCenter};
    return {{{},
             {QString("소  계"), centred},
             {},
             material.isNull("boxes") ? office::Cell() : cellOf(material.decimal("boxes"), Cents.right()),
             {material.text("release_unit"), centred}},
            office::subtotalStyle};
}

void exportSheetPerSupplier(ReportScreen& screen)
{
    static const Layout layout{{"No.", 10, "no", Whole},
                               {"자재명", 32.25, "jaje_name"},
                               {"규격", 22.25, "standard_type"},
                               {"수량", 8, "quantity", {Shape::Grouped, 2, 2}},
                               {"단위", 16, "unit"},
                               {"금액", 12, "money", Cents},
                               {"부가세", 12, "tax", Cents},
                               {"합계", 12, "total", Cents},
                               {"매장명", 32.25, "store_nm"},
                               {"발주일자", 16, "ordered"},
                               {"출고일자", 16, "shipped"}};
    // The members of a group may call other suppliers and materials by one code.
    constexpr auto statement = R"(
        select concat(s.purchase_code, s.purchase_name) as supplier, s.purchase_name, concat(line.jaje_code, jaje_name) as material,
               jaje_name, standard_type, unit, store_nm, ordered, shipped,
               sum(quantity) as quantity, sum(money) as money, sum(tax) as tax, sum(total) as total,
               release_unit,
               known_sum(known_sum(boxes)) over (partition by s.purchase_code, s.purchase_name, line.jaje_code, jaje_name) as boxes,
               row_number() over (partition by s.purchase_code, s.purchase_name
                                  order by jaje_name, line.jaje_code, store_nm, ordered_at) as no
        from line left join ordered_material_supplier s using (franchise_idx, jaje_code)
        where balju_list_idx is not null
        group by s.purchase_code, s.purchase_name, line.jaje_code, jaje_name, standard_type, unit_gubun, unit, unit_qty,
                 release_unit, store_idx, store_nm, ordered_at, ordered, shipped
        order by s.purchase_code, s.purchase_name, no)";
    exportChosen(screen, "수주매입처별_(%1)", statement, [](const Lines& lines) {
        QList<office::Sheet> sheets;
        for (const Lines& supplier : runsOf(lines, "supplier")) {
            const QString name = supplier.first().text("purchase_name");
            QList<office::Row> rows{{{{QString("매입처")}, {name}}, {.alignment = Qt::AlignHCenter}},
                                    titlesOf(layout)};
            for (const Lines& material : runsOf(supplier, "material")) {
                for (const db::Row& line : material)
                    rows += cellsOf(layout, line);
                rows += subtotalOf(material.first());
            }
            sheets += sheetOf(layout,
                              !name.isEmpty()    ? name
                              : sheets.isEmpty() ? "매입처명_대치"
                                                 : "미지정",
                              rows);
        }
        return sheets;
    });
}

} // namespace ordering::orders
