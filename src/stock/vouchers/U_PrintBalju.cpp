#include "stock/vouchers/U_PrintBalju.h"

#include "platform/print/preview.h"
#include "platform/text/korean.h"
#include "stock/vouchers/words.h"

namespace {

constexpr auto statement = R"(
    select l.purchase_order_idx, l.purchase_name, p.purchase_empnm, p.purchase_emp_telno, p.purchase_business_fax,
           l.center_name, c.center_empnm, c.center_emp_telno, c.center_business_fax, l.jaje_name, l.standard_type,
           l.unit_gubun_text, l.unit_qty, l.ipgo_date, l.release_price * :purchase_prices as release_price,
           l.money_sum * :purchase_prices as money_sum, l.tax_sum * :purchase_prices as tax_sum,
           l.total_sum * :purchase_prices as total_sum
    from purchase_voucher_line l
    join ecm_purchasecompany p using (franchise_idx, purchase_code)
    join ecm_controlcenter c using (franchise_idx, center_code)
    where l.purchase_order_idx = any(:vouchers) and l.form_types = '1' and franchise_idx = :franchise
      and (center_code = :own_center or :own_center is null)
    order by l.jaje_name, l.purchase_order_list_idx)";

// Millimetres from the upper left margin.
constexpr double width = 198, headHeight = 44.5, captionHeight = 8.5, rowHeight = 9, footHeight = 7.9;
constexpr int rowsPerPage = 24;

constexpr Qt::Alignment centre = Qt::AlignCenter, right = Qt::AlignRight | Qt::AlignVCenter;

struct PrintedCell {
    const char* caption;
    double edge, left, width; // the line before it, and its text
    Qt::Alignment alignment = centre;
    const char* summed = nullptr;
    grid::Format sum = grid::Money;
};
constexpr PrintedCell cells[] = {{"순번", 0, 0, 7.7},
                                 {"품     명", 7.9, 8.5, 36.5},
                                 {"규     격", 45.2, 45.8, 28.3},
                                 {"단위", 74.3, 74.9, 9.5},
                                 {"단가", 84.9, 85.5, 15.3, right},
                                 {"발주량", 101.9, 102.4, 9.8, right, "unit_qty", grid::Quantity},
                                 {"공급가", 113.2, 113.8, 17.5, right, "money_sum"},
                                 {"부가세", 132.3, 132.8, 17.5, right, "tax_sum"},
                                 {"합계액", 151.3, 151.9, 18.3, right, "total_sum"},
                                 {"입고일", 171.2, 171.7, 10.3},
                                 {"입고장소", 182.3, 182.8, 14.8}};

printing::Style fixed(double pixels, Qt::Alignment alignment = centre)
{
    return {.size = pixels * 0.75, .align = alignment, .fixedPitch = true};
}

void drawHead(printing::Canvas page, const db::Rows& lines)
{
    page.text({0, 0.5, width, 9.3}, "발  주  서", {.size = 21.75, .align = centre, .bold = true});
    page.text({177.8, 6.9, 19.8, 4.5}, stock::vouchers::today(), fixed(13, right));
    const QList<QList<const char*>> rows{
        {"수    신", "purchase_name", "발    신", "center_name"},
        {"담 당 자", "purchase_empnm", "담 당 자", "center_empnm"},
        {"전화번호", "purchase_emp_telno", "전화번호", "center_emp_telno"},
        {"팩스번호", "purchase_business_fax", "팩스번호", "center_business_fax"}};
    const double edges[] = {0, 22.8, 99.2, 122, width};
    for (int row = 0; row < rows.size(); ++row) {
        const double top = 11.9 + row * 8.2;
        for (int i = 0; i < 4; ++i) {
            const QRectF box(edges[i], top, edges[i + 1] - edges[i], std::min(8.2, headHeight - top));
            const char* word = rows[row][i];
            const QString text = i % 2 == 0 ? word : lines.isEmpty() ? QString() : lines.first().text(word);
            page.frame(box);
            page.text(box.adjusted(0.5, 0, -0.5, 0), text, fixed(13));
        }
    }
}

void drawRules(printing::Canvas& row, double height)
{
    row.frame({0, 0, width, height});
    for (const PrintedCell& cell : cells)
        row.line({cell.edge, 0}, {cell.edge, height});
}

void drawLine(printing::Canvas& row, const db::Row& line)
{
    const auto number = [&](const char* field, const grid::Format& format = grid::Money) {
        return format.text(line.decimal(field));
    };
    const QStringList texts{QString::number(line.index() + 1),
                            korean::wrapped(line.text("jaje_name"), 22),
                            korean::wrapped(line.text("standard_type"), 17),
                            line.text("unit_gubun_text"),
                            number("release_price"),
                            number("unit_qty", grid::Quantity.places(1, 3)),
                            number("money_sum"),
                            number("tax_sum"),
                            number("total_sum"),
                            line.text("ipgo_date")};
    for (int i = 0; i < texts.size(); ++i)
        row.text({cells[i].left, 0, cells[i].width, rowHeight}, texts[i],
                 i == 0 ? fixed(12) : printing::Style{.size = 8.25, .align = cells[i].alignment});
}

// The sums of the order's first `count` lines.
void drawFoot(printing::Canvas foot, const db::Rows& lines, int count)
{
    foot.frame({0, 0, width, footHeight});
    foot.text({0, 0, 100, footHeight}, "합  계", fixed(12));
    for (const PrintedCell& cell : cells) {
        if (!cell.summed) continue;
        db::Decimal sum;
        for (int i = 0; i < count; ++i)
            sum += lines[i].decimal(cell.summed);
        foot.text({cell.left, 0, cell.width, footHeight}, cell.sum.text(sum), fixed(12, right));
    }
}

void drawPage(printing::Document& document, const db::Rows& lines, int first)
{
    const printing::Canvas page = document.addPage().part({6, 10});
    drawHead(page, lines);
    printing::Canvas captions = page.part({0, headHeight});
    drawRules(captions, captionHeight);
    for (const PrintedCell& cell : cells)
        captions.text({cell.left, 0, cell.width, captionHeight}, cell.caption, fixed(12));
    const auto rowAt = [&](int i) { return page.part({0, headHeight + captionHeight + i * rowHeight}); };
    for (int i = 0; i < rowsPerPage; ++i) {
        printing::Canvas row = rowAt(i);
        drawRules(row, rowHeight);
        if (first + i < lines.size()) drawLine(row, lines[first + i]);
    }
    drawFoot(rowAt(rowsPerPage), lines, std::min(first + rowsPerPage, lines.size()));
}

} // namespace

void ShowPrintBaljuPreview(QWidget* owner, const QStringList& vouchers)
{
    if (vouchers.isEmpty()) return;
    const auto all = stock::vouchers::readOrSay(statement, {{"vouchers", vouchers}});
    if (!all) return;
    printing::Document document;
    document.title = "발주서";
    for (const QString& voucher : vouchers) {
        const db::Rows lines = all->where("purchase_order_idx", voucher);
        for (int first = 0; first < lines.size(); first += rowsPerPage)
            drawPage(document, lines, first);
    }
    if (document.pageCount() == 0) drawPage(document, {}, 0);
    printing::Preview preview("발주서 출력 미리보기", owner);
    preview.setObjectName("TfmPrintBalju");
    preview.setDocument(std::move(document));
    preview.exec();
}
