#include "ordering/orders/paper/statement_page.h"

#include "common/money.h"
#include "common/options.h"
#include "common/switches.h"
#include "platform/text/korean.h"

#include <cmath>
#include <span>

namespace ordering::orders {

namespace {

using printing::Canvas;
using printing::Style;

// Everything is in 1/96 inch.
constexpr double width = 756, footRow = 19, footLabel = 76, memoWidth = 2 * width / 3 - footLabel - 8;

struct Place {
    double left, width, line = left - 2;
};

// The columns of the lines from left to right, and where they and the lines before them stand on each kind of
// page.
struct PrintedColumn {
    const char* caption;
    Place half, withCentres, full, wideNames;
};
constexpr PrintedColumn printedColumns[]{{"순번", {4, 29}, {2, 25}, {2, 31}, {2, 31}},
                                         {"품    명", {36, 186}, {30, 310}, {36, 186}, {36, 306}},
                                         {"수 량", {226, 41, 223}, {343, 41}, {225, 43}, {345, 33}},
                                         {"단 위", {271, 57}, {388, 29}, {271, 57}, {381, 57}},
                                         {"규  격", {331, 111}, {420, 75}, {331, 111}, {441, 51}},
                                         {"단 가", {445, 64}, {498, 48}, {445, 67}, {495, 57}},
                                         {"금 액", {515, 73}, {551, 66}, {515, 75}, {555, 65}},
                                         {"부가세", {594, 73, 591}, {622, 59}, {593, 76}, {623, 56}},
                                         {"합 계", {672, 80}, {686, 66}, {672, 82}, {682, 72}}};

struct Layout {
    Place PrintedColumn::*place;
    double headTop, headHeight, rowHeight, upperFoot, lowerFoot;
    int nameBytes, standardBytes;
    double nameSize = 10;
};

Layout layoutOf(bool fullPage)
{
    if (fullPage && IsWideNameStatementClient())
        return {&PrintedColumn::wideNames, 108, 269, 27, 83, 83, 59, 18, 8};
    if (fullPage) return {&PrintedColumn::full, 108, 269, 27, 83, 83, 28, 17};
    if (IsClientGroupC()) return {&PrintedColumn::withCentres, 0, 155, 17, 139, 120, 46, 20};
    return {&PrintedColumn::half, 0, 155, 17, 139, 120, 28, 17};
}

const Style left{.align = Qt::AlignLeft | Qt::AlignVCenter},
    wrapped{.align = Qt::AlignLeft | Qt::AlignVCenter, .wrap = true};

QString voucherNumber(const QString& key)
{
    return key.isEmpty() ? key : key.left(7) + '-' + key.mid(7, 5);
}

class Painter {
  public:
    Painter(const StatementRows& rows, StatementCopies copies)
        : kind_(rows.kind()),
          fullPage_(rows.isFullPage()),
          copies_(copies),
          layout_(layoutOf(fullPage_)),
          quantity_(GetQtyDisplayFormat()),
          notes_(rows.LoadNotes())
    {
        const int account = PrintBankInfoOption.get();
        for (StatementNotes& notes : notes_)
            notes.bankAccount = bankLine(notes, account);
    }

    printing::Document draw(const db::Rows& rows);

  private:
    void head(Canvas page, const db::Row& row, bool isSupplierCopy) const;
    void separate(Canvas band, double top, double height) const;
    void line(Canvas band, const db::Row& row, double height) const;
    void foot(Canvas band, const db::Row& row, const StatementNotes& notes, double memo) const;
    double lineHeight(const db::Row& row) const;
    static double memoHeight(const QString& memo);
    QString bankLine(const StatementNotes& notes, int account) const;

    const StatementKind kind_;
    const bool fullPage_;
    const StatementCopies copies_;
    const Layout layout_;
    const grid::Format quantity_;
    QHash<QString, StatementNotes> notes_;
};

printing::Document Painter::draw(const db::Rows& rows)
{
    printing::Document document(printing::Pixel);
    const double mm = printing::Millimetre / printing::Pixel;
    printing::Bands bands(document, {5 * mm, 10 * mm, 5 * mm, 1 * mm});
    for (int first = 0, end; first < rows.size(); first = end) {
        const int group = rows[first].integer("group_no");
        for (end = first; end < rows.size() && rows[end].integer("group_no") == group;)
            ++end;
        const bool isUpper = group % 2 == 1;
        const bool isSupplierCopy =
            copies_ == StatementCopies::Both ? isUpper : copies_ == StatementCopies::Supplier;

        head(bands.add(layout_.headHeight), rows[first], isSupplierCopy);
        // Lines with long names take the room of the empty ones, so that every copy stays as high as it is.
        double room = 0;
        for (int i = first; i < end; ++i)
            if (rows[i].isNull("count_no")) room += layout_.rowHeight;
        for (int i = first; i < end && !rows[i].isNull("count_no"); ++i) {
            const double more = std::min(room, lineHeight(rows[i]) - layout_.rowHeight);
            line(bands.add(layout_.rowHeight + more), rows[i], layout_.rowHeight + more);
            room -= more;
        }
        // So does a long memo, which may also go on below.
        const StatementNotes notes = notes_.value(statementVoucher(rows[first]));
        const double more = memoHeight(notes.memo) - footRow;
        const double taken = std::min(room, std::ceil(more / layout_.rowHeight) * layout_.rowHeight);
        const double below = !fullPage_ && IsSentenceStatementClient() ? 0 : layout_.lowerFoot - 75;
        const double memo = footRow + std::max(taken, std::min(more, taken + below));
        room -= taken;
        for (; room > 0; room -= layout_.rowHeight) {
            const double height = std::min(room, layout_.rowHeight);
            line(bands.add(height), rows[end - 1], height);
        }
        Canvas last = bands.add((isUpper ? layout_.upperFoot : layout_.lowerFoot) + taken);
        foot(last, rows[first], notes, memo);
        if (isUpper && !fullPage_)
            for (double x = 0; x < width; x += 8)
                last.line({x, 130 + taken}, {std::min(x + 5, width), 130 + taken});
    }
    return document;
}

void Painter::head(Canvas band, const db::Row& row, bool isSupplierCopy) const
{
    const StatementNotes notes = notes_.value(statementVoucher(row));
    Canvas page = band.part({0, layout_.headTop});
    page.text({0, 1, width, 29},
              kind_ == StatementKind::Order    ? "거 래 명 세 서"
              : kind_ == StatementKind::Return ? "반 품 명 세 서"
                                               : "폐 기 명 세 서",
              {.size = 18, .align = Qt::AlignCenter, .bold = true});
    const bool swapped = !fullPage_ && IsSentenceStatementClient();
    page.text({490, 8, 140, 18}, isSupplierCopy != swapped ? "( 공  급  자 )" : "( 공급받는자 )", left);
    page.text({4, 31, 370, 15}, "납품년월일 : " + row.text("reg_date"), left);
    page.text({378, 31, 374, 15}, "배송기사 : " + notes.delivery, right);

    // Receiver and supplier, in five rows of 18; the address takes two.
    constexpr double top = 48, high = 18, bottom = top + 5 * high, middle = 378;
    page.frame({0, top, width, bottom - top});
    for (const double x : {80., middle, middle + 20, middle + 94})
        page.line({x, top}, {x, bottom});
    for (int i = 1; i <= 3; ++i) {
        page.line({0, top + i * high}, {middle, top + i * high});
        page.line({middle + 20, top + i * high}, {width, top + i * high});
    }
    const auto field = [&](int at, double x, double labelWidth, const QString& label, const QString& value,
                           double end, int rows = 1) {
        const double y = top + at * high;
        page.text({x + 2, y, labelWidth - 4, rows * high}, label, centred);
        page.text({x + labelWidth + 4, y, end - x - labelWidth - 8, rows * high}, value,
                  rows > 1 ? wrapped : left);
    };
    field(0, 0, 80, "전 표  번 호", voucherNumber(row.text("balju_idx")), middle);
    field(1, 0, 80, "사업자 번호", businessNumber(row.text("biz_no")), 190);
    field(1, 190, 66, "전화번호", notes.telephone, middle);
    field(2, 0, 80, "상          호", row.text("store_nm"), middle);
    field(3, 0, 80, "주          소", row.text("addr"), middle, 2);
    const double supplier = middle + 20;
    page.text({middle, top, 20, bottom - top}, "공\n\n급\n\n자", centred);
    field(0, supplier, 74, "사업자 번호", businessNumber(row.text("franchise_biz_no")), width);
    field(1, supplier, 74, "상          호", row.text("franchise_nm"), width);
    field(2, supplier, 74, "대   표    자", row.text("franchise_ceoname"), width);
    field(3, supplier, 74, "주          소", row.text("franchise_addr"), width, 2);

    const double captions = layout_.headHeight - layout_.headTop - 17;
    page.frame({0, captions, width, 17});
    for (const PrintedColumn& column : printedColumns)
        page.text({(column.*layout_.place).left, captions, (column.*layout_.place).width, 17}, column.caption,
                  centred);
    separate(page, captions, 17);
}

void Painter::separate(Canvas band, double top, double height) const
{
    for (const PrintedColumn& column : std::span(printedColumns).subspan(1)) {
        const double x = (column.*layout_.place).line;
        band.line({x, top}, {x, top + height});
    }
}

double Painter::lineHeight(const db::Row& row) const
{
    const auto lines = [](const QString& text, int bytes) {
        return korean::wrapped(text, bytes).count('\n') + 1;
    };
    const auto most = std::max(lines(row.text("jaje_name"), layout_.nameBytes),
                               lines(row.text("standard_type"), layout_.standardBytes));
    return std::max(layout_.rowHeight, double(most) * layout_.nameSize * 1.55 + 1.5);
}

void Painter::line(Canvas band, const db::Row& row, double height) const
{
    band.line({0, height}, {width, height});
    for (const double x : {0., width})
        band.line({x, 0}, {x, height});
    separate(band, 0, height);

    const PrintedColumn* next = printedColumns;
    const auto cell = [&](const QString& text, Style style, double size = 10) {
        const Place& column = next++->*layout_.place;
        const bool isNumber = style.align & Qt::AlignRight;
        style.size = size;
        band.text({column.left, 0, column.width - (fullPage_ && isNumber ? 4 : 0), height}, text, style);
    };
    cell(row.text("count_no"), centred);
    // On a full page long names must do with the height there is, as large as they can be.
    const bool isHighEnough = height > lineHeight(row) - 0.1;
    const auto name = [&](const QString& text, int bytes) {
        cell(isHighEnough ? korean::wrapped(text, bytes) : text, isHighEnough ? left : wrapped,
             layout_.nameSize);
    };
    name(row.text("jaje_name"), layout_.nameBytes);
    Style quantity = right;
    quantity.fixedPitch = !fullPage_ && IsFixedQuantityStatementClient();
    cell(quantity_.text(row.text("jaje_qty")), quantity,
         !fullPage_ && IsSmallQuantityStatementClient() ? 7 : 10);
    cell(row.text("release_unit"), centred);
    name(row.text("standard_type"), layout_.standardBytes);
    cell(grid::Money.text(row.text("release_price")), right);
    cell(grid::Money.text(row.text("money_sum")), right);
    cell(grid::Money.text(row.text("tax_sum")), right);
    cell(grid::Money.text(row.text("total_sum")), right);
}

double Painter::memoHeight(const QString& memo)
{
    printing::Page unseen;
    return std::max(footRow,
                    Canvas(unseen, {}, printing::Pixel).text({0, 0, memoWidth, 0}, memo, wrapped).height());
}

// The row of the memo is `memo` high.
void Painter::foot(Canvas band, const db::Row& row, const StatementNotes& notes, double memo) const
{
    const QString pageNo = row.text("pageno");
    const bool isLastPage = pageNo.section('/', 0, 0) == pageNo.section('/', 1);
    const bool showsMoney = isLastPage && (fullPage_ || IsMoneyShown(MoneyOf::StoreVouchers));
    const bool showsDebt = showsMoney && (fullPage_ || !IsSentenceStatementClient());

    constexpr double third = width / 3;
    const double bottom = 2 * footRow + memo;
    band.frame({0, 0, width, bottom});
    for (int i = 1; i <= 2; ++i)
        band.line({0, i * footRow}, {width, i * footRow});
    for (int i = 0; i < 3; ++i) {
        const double end = i == 1 ? 2 * footRow : bottom; // the memo goes on below the middle pair
        band.line({i * third + footLabel, 0}, {i * third + footLabel, end});
        if (i > 0) band.line({i * third, 0}, {i * third, end});
    }
    const auto pair = [&](int row, int column, const QString& caption, const QString& value) {
        const double high = row < 2 ? footRow : memo;
        band.text({column * third, row * footRow, footLabel, high}, caption, centred);
        band.text({column * third + footLabel + 4, row * footRow, third - footLabel - 8, high}, value, right);
    };
    const auto money = [&](const char* field, bool shown) {
        return shown ? grid::Money.text(row.text(field)) : QString();
    };
    pair(0, 0, "공급가액", money("f_money_sum", showsMoney));
    pair(0, 1, "부 가 세", money("f_tax_sum", showsMoney));
    pair(0, 2, "합      계", money("f_total_sum", showsMoney));
    pair(1, 0, "전  미 수", money("last_misu", showsDebt));
    pair(1, 1, "직전입금액", money("last_ipgum", showsDebt));
    pair(1, 2, "미수잔액", money("misu_sum", showsDebt));
    pair(2, 0, "메      모", {});
    band.text({footLabel + 4, 2 * footRow, memoWidth, memo}, notes.memo, wrapped);
    pair(2, 2, "인  수 자", "(인)");

    band.text({4, bottom + 3, 600, 15}, notes.bankAccount, left);
    band.text({620, bottom + 3, 132, 15}, pageNo, right);
    if (isLastPage && !fullPage_ && IsSentenceStatementClient())
        band.text({4, bottom + 20, width - 8, 42}, notes.sentence, {.size = 7, .wrap = true});
}

QString Painter::bankLine(const StatementNotes& notes, int account) const
{
    const bool isOrder = kind_ == StatementKind::Order;
    const QString deposit = "입금계좌 : " + (isOrder ? notes.bankAccount : QString());
    const QString own = fullPage_ || isOrder ? notes.virtualAccount : QString();
    if (!fullPage_ && IsVirtualAccountStatementClient()) return own.isEmpty() ? deposit : "가상계좌 : " + own;
    const QString choice = PrintBankInfoOption.codes.value(account);
    if (choice == "NONE") return {};
    return choice == "VBANK" ? "가상계좌 : " + own : deposit;
}

} // namespace

QString businessNumber(const QString& digits)
{
    return digits.isEmpty() ? digits : digits.left(3) + '-' + digits.mid(3, 2) + '-' + digits.mid(5, 5);
}

printing::Document drawStatements(const StatementRows& rows, StatementCopies copies)
{
    return Painter(rows, copies).draw(rows.OpenStatementReport(copies == StatementCopies::Both));
}

} // namespace ordering::orders
