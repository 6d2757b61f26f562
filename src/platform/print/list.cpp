#include "platform/print/list.h"

#include "platform/grid/column.h"
#include "platform/print/printers.h"
#include "platform/ui/message.h"

#include <cmath>
#include <QRegularExpression>
#include <QSet>

namespace printing {

namespace {

// In millimetres.
constexpr double margin = 12, width = 210 - 2 * margin, height = 297 - 2 * margin;
constexpr double titleHeight = 13, lineHeight = 5, footHeight = 6, usualRow = 6, padding = 1;
// In points: a text becomes this small to stay on one line, and no smaller where it takes several.
constexpr double leastLetters = 7.5;

using Rows = QList<office::Row>;

// What the cell leaves unset comes from `outer`.
office::Style within(office::Style style, const office::Style& outer)
{
    if (style.format.isEmpty()) style.format = outer.format;
    if (!style.alignment) style.alignment = outer.alignment;
    if (!style.color.isValid()) style.color = outer.color;
    if (!style.background.isValid()) style.background = outer.background;
    style.bold |= outer.bold;
    return style;
}

// As a spreadsheet would show it under a format such as #,##0.0#"원".
QString numberText(const db::Decimal& number, const QString& format)
{
    static const QRegularExpression pattern(R"re(^(?:"([^"]*)")?[#,0]+(?:\.(0*)(#*))?(%?)(?:"([^"]*)")?)re");
    const auto parts = pattern.match(format);
    const int fewest = int(parts.capturedLength(2));
    const grid::Format shown =
        grid::Money.places(fewest, parts.hasMatch() ? fewest + int(parts.capturedLength(3)) : 6);
    const bool isPercent = parts.capturedLength(4) > 0;
    return parts.captured(1) + shown.text(isPercent ? number * db::Decimal(100) : number) +
           parts.captured(4) + parts.captured(5);
}

QString textOf(const office::Content& content, const QString& format)
{
    if (const auto* text = std::get_if<QString>(&content)) return *text;
    if (const auto* number = std::get_if<db::Decimal>(&content)) return numberText(*number, format);
    if (const auto* day = std::get_if<QDate>(&content)) return day->toString(Qt::ISODate);
    if (const auto* time = std::get_if<QDateTime>(&content)) return time->toString("yyyy-MM-dd HH:mm:ss");
    return {};
}

// What a text takes up in letters of that style; a width of 0 sets no limit.
QSizeF extentOf(const QString& text, double width, const Style& style)
{
    Page scrap;
    return Canvas(scrap, {}, Millimetre).text({0, 0, width, 0}, text, style);
}

// Only words are broken into lines.
Style lettersOf(const office::Content& content, const office::Style& style, double width)
{
    Qt::Alignment side = style.alignment & Qt::AlignHorizontal_Mask;
    if (!side) side = std::holds_alternative<db::Decimal>(content) ? Qt::AlignRight : Qt::AlignLeft;
    const Style usual{.align = side | Qt::AlignVCenter,
                      .bold = style.bold,
                      .color = style.color.isValid() ? style.color : QColor(Qt::black)};
    const auto* words = std::get_if<QString>(&content);
    if (!words) return usual;
    Style small = usual;
    small.size = leastLetters;
    if (!words->contains('\n') && extentOf(*words, 0, small).width() <= width) return usual;
    small.wrap = true;
    return small;
}

struct Table {
    explicit Table(const office::Sheet& sheet)
        : title(sheet.title), columns(sheet.columns), header(sheet.header)
    {
        double total = 0;
        office::Row captions{.style = office::headerStyle};
        for (const office::Column& column : columns) {
            total += column.width;
            captions.cells += office::Cell{column.title};
        }
        for (const office::Column& column : columns)
            edges += edges.last() + column.width * width / total;
        if (header.isEmpty()) header = {captions};
        auto next = sheet.next; // a copy counts its rows from the first
        for (office::Row row; next && next(row); row = {})
            rows += row;
        bodyCount = rows.size();
        rows += sheet.rows;
    }

    office::Style styleOf(const office::Row& row, int column) const
    {
        return within(within(row.cells.value(column).style, row.style), columns[column].style);
    }

    // In usual rows: more than one where a text takes several lines.
    double heightOf(const office::Row& row) const
    {
        double most = usualRow;
        for (int x = 0; x < std::min(row.cells.size(), columns.size());
             x += std::max(1, row.cells[x].columnSpan)) {
            const office::Cell& cell = row.cells[x];
            const double room = edges.value(x + cell.columnSpan, width) - edges[x] - 2 * padding;
            const Style letters = lettersOf(cell.content, styleOf(row, x), room);
            if (letters.wrap && cell.rowSpan == 1)
                most = std::max(most, extentOf(textOf(cell.content, {}), room, letters).height() + padding);
        }
        return std::min(most, height / 2) / usualRow;
    }

    double heightOf(const Rows& block) const
    {
        double sum = 0;
        for (const office::Row& row : block)
            sum += heightOf(row);
        return sum;
    }

    // A merged cell is cut at the last of these rows.
    void draw(Canvas canvas, const Rows& block, double rowHeight) const
    {
        QList<double> tops{0};
        for (const office::Row& row : block)
            tops += tops.last() + heightOf(row) * rowHeight;
        QSet<std::pair<int, int>> covered;
        for (int y = 0; y < block.size(); ++y)
            for (int x = 0; x < columns.size(); ++x) {
                if (covered.contains({y, x})) continue;
                const office::Cell cell = block[y].cells.value(x);
                const int right = std::min(x + cell.columnSpan, int(columns.size()));
                const int bottom = std::min(y + cell.rowSpan, int(block.size()));
                for (int row = y; row < bottom; ++row)
                    for (int column = x; column < right; ++column)
                        covered.insert({row, column});
                drawCell(canvas, QRectF(QPointF(edges[x], tops[y]), QPointF(edges[right], tops[bottom])),
                         cell.content, styleOf(block[y], x));
            }
    }

    static void drawCell(Canvas& canvas, const QRectF& box, const office::Content& content,
                         const office::Style& style)
    {
        if (style.background.isValid()) canvas.fill(box, style.background);
        canvas.frame(box);
        const QRectF inside = box.adjusted(padding, 0, -padding, 0);
        canvas.text(inside, textOf(content, style.format), lettersOf(content, style, inside.width()));
    }

    office::Row sumsOf(qsizetype first, qsizetype end, const List& list) const
    {
        office::Row sums{.cells = QList<office::Cell>(columns.size()), .style = office::totalStyle};
        sums.cells.first() = {
            list.pageSumLabel, {.alignment = Qt::AlignHCenter}, std::max(1, list.pageSums.first())};
        for (const int column : list.pageSums) {
            db::Decimal sum;
            for (qsizetype row = first; row < std::min(end, bodyCount); ++row) {
                const office::Content content = rows[row].cells.value(column).content;
                if (const auto* number = std::get_if<db::Decimal>(&content)) sum += *number;
            }
            sums.cells[column] = {sum};
        }
        return sums;
    }

    QString title;
    QList<office::Column> columns;
    QList<double> edges{0};
    Rows header, rows;
    qsizetype bodyCount; // the rest are totals
};

} // namespace

Document documentOf(const List& list)
{
    const QList<Table> tables(list.tables.begin(), list.tables.end());
    const double sumRows = list.pageSums.isEmpty() ? 0 : 1;
    const double top =
        titleHeight + lineHeight * double(std::max(list.left.count('\n'), list.right.count('\n')) + 1);
    const double room = height - top - footHeight;

    // The page is counted in usual rows; the one above each table holds its title, or parts it from the one
    // before.
    double rowsPerPage = std::floor(room / usualRow);
    if (list.fitsOnePage) {
        double needed = 0;
        for (const Table& table : tables)
            needed += 1 + table.heightOf(table.header + table.rows) + sumRows;
        rowsPerPage = std::max(rowsPerPage, needed);
    }
    const double rowHeight = room / rowsPerPage;

    Document document;
    document.title = list.title;
    QList<Canvas> pages;
    double used = 0;
    const auto addPage = [&] {
        pages += document.addPage().part({margin, margin});
        used = 0;
    };
    const auto here = [&] { return pages.last().part({0, top + used * rowHeight}); };
    const auto fits = [&](double rows) { return list.fitsOnePage || used + rows <= rowsPerPage; };
    addPage();
    for (const Table& table : tables) {
        const double above = used > 0 || !table.title.isEmpty() ? 1 : 0;
        const double around = above + table.heightOf(table.header) + sumRows;
        qsizetype first = 0;
        do {
            double taken = around + table.heightOf(table.rows.mid(first, 1));
            if (used > 0 && (first > 0 || !fits(taken))) addPage();
            qsizetype end = std::min(first + 1, table.rows.size());
            for (; end < table.rows.size(); ++end) {
                const double next = table.heightOf(table.rows[end]);
                if (!fits(taken + next)) break;
                taken += next;
            }
            here().text({0, 0, width, rowHeight}, table.title,
                        {.align = Qt::AlignLeft | Qt::AlignVCenter, .bold = true});
            Rows block = table.header + table.rows.mid(first, end - first);
            if (!list.pageSums.isEmpty()) block += table.sumsOf(first, end, list);
            table.draw(here().part({0, above * rowHeight}), block, rowHeight);
            used += taken;
            first = end;
        } while (first < table.rows.size());
    }

    const QString now = QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm");
    const QRectF lines(0, titleHeight, width, top - titleHeight),
        foot(0, height - footHeight, width, footHeight);
    for (int i = 0; i < pages.size(); ++i) {
        Canvas& page = pages[i];
        page.text({0, 0, width, titleHeight}, list.title,
                  {.size = 18, .align = Qt::AlignHCenter | Qt::AlignTop, .bold = true});
        page.text(lines, list.left);
        page.text(lines, list.right, {.align = Qt::AlignRight | Qt::AlignTop});
        page.text(foot, QString("%1 / %2").arg(i + 1).arg(pages.size()),
                  {.size = 8, .align = Qt::AlignHCenter | Qt::AlignBottom});
        page.text(foot, now, {.size = 8, .align = Qt::AlignRight | Qt::AlignBottom});
    }
    return document;
}

bool sendToDefaultPrinter(const Document& document)
{
    const QString printer = defaultPrinter();
    if (!printer.isEmpty() && send(document, printer)) return true;
    ShowMsg(printer.isEmpty() ? "프린터가 없습니다." : "출력에 실패하였습니다.");
    return false;
}

} // namespace printing
