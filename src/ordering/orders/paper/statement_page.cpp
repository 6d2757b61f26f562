#include "ordering/orders/paper/statement_page.h"

#include "common/lookups.h"
#include "common/money.h"
#include "common/options.h"
#include "common/switches.h"
#include "platform/text/korean.h"

#include <array>
#include <cmath>

namespace ordering::orders {

namespace {

using print::Canvas;
using print::Style;

// Everything is in 1/96 inch.
constexpr double width = 756, footRow = 19, footLabel = 76, memoWidth = 2 * width / 3 - footLabel - 8;

struct Place {
    double left, width;
    double right() const { return left + width; }
};

enum Cell { No, Name, Quantity, Unit, Standard, Price, Amount, Tax, Total, FieldCount };

struct Layout {
    std::array<Place, FieldCount> columns;
    std::array<double, FieldCount - 1> separators;
    double headTop, headHeight, rowHeight, upperFoot, lowerFoot;
    int nameBytes, standardBytes;
    double nameSize = 10;
};

Layout halfPage()
{
    Layout layout{.headTop = 0, .headHeight = 155, .rowHeight = 17, .upperFoot = 139, .lowerFoot = 120};
    if (IsClientGroupC()) {
        layout.columns = {{{2, 25},
                           {30, 310},
                           {343, 41},
                           {388, 29},
                           {420, 75},
                           {498, 48},
                           {551, 66},
                           {622, 59},
                           {686, 66}}};
        layout.separators = {28, 341, 386, 418, 496, 549, 620, 684};
        layout.nameBytes = 46;
        layout.standardBytes = 20;
    } else {
        layout.columns = {{{4, 29},
                           {36, 186},
                           {226, 41},
                           {271, 57},
                           {331, 111},
                           {445, 64},
                           {515, 73},
                           {594, 73},
                           {672, 80}}};
        layout.separators = {34, 223, 269, 329, 443, 513, 591, 670};
        layout.nameBytes = 28;
        layout.standardBytes = 17;
    }
    return layout;
}

Layout fullPage()
{
    Layout layout{.headTop = 108, .headHeight = 269, .rowHeight = 27, .upperFoot = 83, .lowerFoot = 83};
    const bool wide = IsWideNameStatementClient();
    const std::array<double, FieldCount> widths =
        wide ? std::array<double, FieldCount>{31, 306, 33, 57, 51, 57, 65, 56, 72}
             : std::array<double, FieldCount>{31, 186, 43, 57, 111, 67, 75, 76, 82};
    double left = 2;
    for (size_t i = 0; i < FieldCount; ++i) {
        layout.columns[i] = {left, widths[i]};
        if (i < layout.separators.size()) layout.separators[i] = layout.columns[i].right() + 1;
        left = layout.columns[i].right() + 3;
    }
    layout.nameBytes = wide ? 59 : 28;
    layout.standardBytes = wide ? 18 : 17;
    layout.nameSize = wide ? 8 : 10;
    return layout;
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
          layout_(fullPage_ ? fullPage() : halfPage()),
          quantity_(GetQtyDisplayFormat()),
          notes_(rows.LoadNotes())
    {
        const int account = PrintBankInfoOption.get();
        for (StatementNotes& notes : notes_)
            notes.bankAccount = bankLine(notes, account);
    }

    print::Document draw(const db::Rows& rows);

  private:
    void head(Canvas page, const db::Row& row, bool isSupplierCopy) const;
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

print::Document Painter::draw(const db::Rows& rows)
{
    print::Document document(print::Pixel);
    const double mm = print::Millimetre / print::Pixel;
    print::Bands bands(document, {5 * mm, 10 * mm, 5 * mm, 1 * mm});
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
    constexpr std::array names{"순번",  "품    명", "수 량",  "단 위", "규  격",
                               "단 가", "금 액",    "부가세", "합 계"};
    page.frame({0, captions, width, 17});
    for (size_t i = 0; i < FieldCount; ++i)
        page.text({layout_.columns[i].left, captions, layout_.columns[i].width, 17}, names[i], centred);
    for (const double x : layout_.separators)
        page.line({x, captions}, {x, captions + 17});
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
    for (const double x : layout_.separators)
        band.line({x, 0}, {x, height});

    const auto cell = [&](Cell field, const QString& text, Style style, double size = 10) {
        const Place& column = layout_.columns[field];
        const bool isNumber = style.align & Qt::AlignRight;
        style.size = size;
        band.text({column.left, 0, column.width - (fullPage_ && isNumber ? 4 : 0), height}, text, style);
    };
    cell(No, row.text("count_no"), centred);
    // On a full page long names must do with the height there is, as large as they can be.
    const bool isHighEnough = height > lineHeight(row) - 0.1;
    const auto name = [&](Cell field, const QString& text, int bytes) {
        cell(field, isHighEnough ? korean::wrapped(text, bytes) : text, isHighEnough ? left : wrapped,
             layout_.nameSize);
    };
    name(Name, row.text("jaje_name"), layout_.nameBytes);
    Style quantity = right;
    quantity.fixedPitch = !fullPage_ && IsFixedQuantityStatementClient();
    cell(Quantity, quantity_.text(row.text("jaje_qty")), quantity,
         !fullPage_ && IsSmallQuantityStatementClient() ? 7 : 10);
    cell(Unit, row.text("release_unit"), centred);
    name(Standard, row.text("standard_type"), layout_.standardBytes);
    cell(Price, grid::Money.text(row.text("release_price")), right);
    cell(Amount, grid::Money.text(row.text("money_sum")), right);
    cell(Tax, grid::Money.text(row.text("tax_sum")), right);
    cell(Total, grid::Money.text(row.text("total_sum")), right);
}

double Painter::memoHeight(const QString& memo)
{
    print::Page unseen;
    return std::max(footRow,
                    Canvas(unseen, {}, print::Pixel).text({0, 0, memoWidth, 0}, memo, wrapped).height());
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

print::Document drawStatements(const StatementRows& rows, StatementCopies copies)
{
    return Painter(rows, copies).draw(rows.OpenStatementReport(copies == StatementCopies::Both));
}

} // namespace ordering::orders
