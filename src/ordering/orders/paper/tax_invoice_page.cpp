#include "ordering/orders/paper/statement_page.h"
#include "ordering/orders/paper/tax_invoice.h"
#include "platform/grid/column.h"
#include "platform/text/korean.h"

namespace ordering::orders {

namespace {

using printing::Canvas;
using printing::Style;

// Everything is in millimetres.
constexpr double invoiceWidth = 164.8, lineHeight = 7.1, textHeight = 3.5;

const Style digit{.size = 10, .align = Qt::AlignCenter};

// The rules between cells.
using Edges = std::vector<double>;
const Edges receiverNumber{109,   113.5, 118,   122.5, 127,   131.5,       136,
                           140.5, 145,   149.8, 154.5, 159.5, invoiceWidth};
const Edges date{0, 6.3, 13, 19.3};
const Edges moneyDigits{31.2, 36.2, 41.3, 46.3, 51.3, 56.4, 61.4, 66.4, 71.4, 76.5, 81.5, 86.5};
const Edges taxDigits{86.5, 91.5, 96.6, 101.6, 106.6, 111.7, 116.9, 122, 127.3, 132.6, 137.6};
const Edges columns{0, 6.3, 13, 55.6, 68.3, 82.3, 102.7, 130.2, 151.3, invoiceWidth};

void cells(Canvas& band, const Edges& edges, double top, double bottom, const QStringList& texts,
           const Style& style = centred)
{
    for (size_t i = 0; i < edges.size(); ++i) {
        band.line({edges[i], top}, {edges[i], bottom});
        if (i + 1 < edges.size())
            band.text({edges[i], top, edges[i + 1] - edges[i], bottom - top}, texts.value(int(i)).trimmed(),
                      style);
    }
}

QStringList characters(const QString& text)
{
    return text.split(QString(), Qt::SkipEmptyParts);
}

// A box for each; the first takes all that the form has no boxes for.
QStringList digits(const QString& number, int boxes)
{
    const QString text = number.rightJustified(boxes);
    return QStringList(text.chopped(boxes - 1)) + characters(text.last(boxes - 1));
}

// Broken after so many bytes or, where there is no room for that many lines, in letters as large as can be.
void words(Canvas& band, double left, double end, double top, double bottom, const QString& text, int bytes)
{
    const QString lines = korean::wrapped(text, bytes);
    const bool fits = double(lines.count('\n') + 1) * textHeight <= bottom - top + 0.01;
    band.text({left + 0.8, top, end - left - 1.2, bottom - top}, fits ? lines : text,
              {.align = Qt::AlignLeft | Qt::AlignVCenter, .wrap = !fits});
}

struct Party {
    QString caption;
    double left, labels, values, firstName, ceo, seal, kind, item, end;
    // With the bytes that a line of them takes.
    struct Field {
        const char* name;
        int bytes;
    } name, ceoName, address, bizKind, bizType;
};
// clang-format off
const Party supplier{
    "공\n\n급\n\n자", 0, 7.1, 23, 58.5, 63.8, 79.4, 53.2, 58.5, 85.5,
    {"franchise_nm", 21}, {"franchise_ceoname", 8}, {"franchise_addr", 38}, {"f_biz_kind", 18}, {"f_biz_type", 16}};
const Party receiver{
    "공\n급\n받\n는\n자", 85.5, 93.2, 109, 137.6, 142.9, 158.5, 136.8, 142.1, invoiceWidth,
    {"store_nm", 16}, {"ceo_nm", 9}, {"addr", 35}, {"s_biz_kind", 16}, {"s_biz_type", 13}};
// clang-format on

// The rows of both parties.
constexpr double number = 10.8, name = 20.9, address = 30.2, business = 38.9, amounts = 48.4;

void party(Canvas& band, const db::Row& row, const Party& party)
{
    cells(band, {party.left, party.labels}, number, amounts, {party.caption},
          {.size = 11, .align = Qt::AlignCenter});
    for (const double y : {name, address, business})
        band.line({party.labels, y}, {party.end, y});
    const Edges labels{party.labels, party.values};
    cells(band, labels, number, name, {"등록번호"});
    cells(band, labels, name, address, {"상    호\n(법인명)"});
    cells(band, labels, address, business, {"사업장\n주   소"});
    cells(band, labels, business, amounts, {"업   태"});

    const auto words = [&](double left, double end, double top, double bottom, const Party::Field& field) {
        orders::words(band, left, end, top, bottom, row.text(field.name), field.bytes);
    };
    words(party.values, party.firstName, name, address, party.name);
    cells(band, {party.firstName, party.ceo}, name, address, {"성\n명"});
    words(party.ceo, party.seal, name, address, party.ceoName);
    band.text({party.seal, name, party.end - party.seal, address - name}, "(인)", centred);
    words(party.values, party.end, address, business, party.address);
    words(party.values, party.kind, business, amounts, party.bizKind);
    cells(band, {party.kind, party.item}, business, amounts, {"종\n목"});
    words(party.item, party.end, business, amounts, party.bizType);
}

void head(Canvas band, const db::Row& row, bool isSupplierCopy)
{
    constexpr double captions = 53.2, values = 58.7, lines = 65.9, bottom = 72.2;
    band.frame({0, 0, invoiceWidth, bottom});
    for (const double y : {number, amounts, captions, lines})
        band.line({0, y}, {invoiceWidth, y});
    band.line({0, values}, {137.6, values});

    const Style title{.size = 18, .align = Qt::AlignCenter, .bold = true};
    band.text({1.3, 0, 69.8, number}, "세 금 계 산 서", title);
    band.text({70.6, 0, 4, number}, "(", title);
    band.text({90.7, 0, 4, number}, ")", title);
    band.text({74.6, 1.6, 16.1, 7.6}, (isSupplierCopy ? "공 급 자" : "공급받는자") + QString("\n보 관 용"),
              centred);
    band.text({98, 0, 16.6, 5.6}, "책  번 호", centred);
    band.text({98, 5.6, 16.6, 5.2}, "일련번호", centred);
    band.line({114.6, 0}, {114.6, number});
    band.line({114.6, 5.6}, {invoiceWidth, 5.6});
    band.line({139.4, 0}, {139.4, 5.6});
    band.text({114.6, 0, 24, 5.6}, "권", right);
    band.text({139.4, 0, 24.6, 5.6}, "호", right);

    party(band, row, supplier);
    party(band, row, receiver);
    band.text({supplier.values, number, supplier.end - supplier.values, name - number},
              businessNumber(row.text("franchise_biz_no")), centred);
    QString boxes = row.text("biz_no").leftJustified(10);
    boxes.insert(5, '-').insert(3, '-');
    cells(band, receiverNumber, number, name, characters(boxes), digit);

    cells(band, {0, 19.3, 86.5, 137.6, invoiceWidth}, amounts, captions,
          {"작   성", "공  급  가  액", "세            액", "수 정 사 유"});
    band.line({137.6, captions}, {137.6, lines});
    const QString day = row.text("reg_date");
    cells(band, date, captions, values, {"년", "월", "일"});
    cells(band, date, values, lines, {day.mid(2, 2), day.mid(5, 2), day.mid(8, 2)}, digit);

    const QString money = QString::number(row.decimal("f_money_sum").toInteger(db::Rounding::HalfUp));
    const QString tax = QString::number(row.decimal("f_tax_sum").toInteger(db::Rounding::HalfUp));
    const QStringList units = characters("백십억천백십만천백십일");
    cells(band, {19.3, 31.2}, captions, values, {"공란수"});
    cells(band, {19.3, 31.2}, values, lines,
          {QString::number(std::max<qsizetype>(0, units.size() - money.size()))}, digit);
    cells(band, moneyDigits, captions, values, units);
    cells(band, moneyDigits, values, lines, digits(money, 11), digit);
    cells(band, taxDigits, captions, values, units.mid(1));
    cells(band, taxDigits, values, lines, digits(tax, 10), digit);

    cells(band, columns, lines, bottom,
          {"월", "일", "품        목", "규  격", "수  량", "단  가", "공급가액", "세  액", "비 고"});
}

double heightOf(const db::Row& line)
{
    const auto lines = std::max(korean::wrapped(line.text("jaje_name"), 26).count('\n'),
                                korean::wrapped(line.text("standard_type"), 6).count('\n')) +
                       1;
    return std::max(lineHeight, double(lines) * textHeight);
}

void line(Canvas band, const db::Row& row, double height)
{
    band.line({0, height}, {invoiceWidth, height});
    const QString day = row.isNull("count_no") ? QString() : row.text("reg_date");
    cells(band, columns, 0, height,
          {day.mid(5, 2), day.mid(8, 2), {}, {}, grid::Quantity.text(row.text("jaje_qty"))});
    words(band, columns[2], columns[3], 0, height, row.text("jaje_name"), 26);
    words(band, columns[3], columns[4], 0, height, row.text("standard_type"), 6);
    int column = 5;
    for (const char* field : {"release_price", "money_sum", "tax_sum"}) {
        const double left = columns[size_t(column)], end = columns[size_t(++column)];
        band.text({left + 0.8, 0, end - left - 1.6, height}, grid::Money.text(row.text(field)), right);
    }
}

void foot(Canvas band, db::Decimal total)
{
    const Edges edges{1.3, 25.4, 49.5, 73.6, 97.6, 121.7};
    band.frame({0, 0, invoiceWidth, 12.7});
    band.frame({1.3, 0.8, 162.2, 10.8});
    band.line({1.3, 6.3}, {121.7, 6.3});
    cells(band, edges, 0.8, 6.3, {"합 계 금 액", "현      금", "수      표", "어      음", "외상미수금"});
    cells(band, edges, 6.3, 11.6, {});
    band.text({2.4, 6.3, 21.4, 5.3}, total.toString(0), right);
    band.text({125.1, 0.8, 17, 10.8}, "이 금액을", centred);
    band.text({143.7, 0.8, 10, 10.8}, "영  수\n청  구", centred);
    band.text({155, 0.8, 6, 10.8}, "함", centred);
}

} // namespace

printing::Document drawTaxInvoices(const db::Rows& rows)
{
    printing::Document document;
    printing::Bands bands(document, {35, 20, 10, 1});
    bool isSupplierCopy = true;
    for (int first = 0, end; first < rows.size(); first = end, isSupplierCopy = !isSupplierCopy) {
        int empty = 0;
        db::Decimal total;
        for (end = first; end < rows.size() && rows[end].text("group_no") == rows[first].text("group_no");
             ++end) {
            empty += rows[end].isNull("count_no");
            total += rows[end].decimal("money_sum") + rows[end].decimal("tax_sum");
        }
        head(bands.add(72.2), rows[first], isSupplierCopy);
        // Lines with long names take the room of the empty ones, so that every copy stays as high as it is.
        double room = empty * lineHeight;
        for (int i = first; i < end; ++i) {
            double height = room / std::max(empty, 1);
            if (!rows[i].isNull("count_no")) {
                const double more = std::min(room, heightOf(rows[i]) - lineHeight);
                height = lineHeight + more;
                room -= more;
            }
            if (height > 0) line(bands.add(height), rows[i], height);
        }
        Canvas below = bands.add(isSupplierCopy ? 46.6 : 13.2);
        foot(below, total);
        if (isSupplierCopy)
            for (double x = -25; x < 165; x += 2) // printers have margins
                below.line({x, 29.4}, {x + 1, 29.4});
    }
    return document;
}

} // namespace ordering::orders
