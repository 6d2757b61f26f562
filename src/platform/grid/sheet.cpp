#include "platform/grid/sheet.h"

#include "platform/ui/look.h"

namespace grid {

namespace {

QString excelFormat(const Format& format)
{
    if (format.type != Format::Number) return {};
    QString pattern = "#,##0";
    if (format.mostPlaces > 0)
        pattern +=
            '.' + QString(format.fewestPlaces, '0') + QString(format.mostPlaces - format.fewestPlaces, '#');
    if (*format.suffix) pattern += '"' + QString::fromUtf8(format.suffix) + '"';
    return pattern;
}

// A number is handed over as a number, whatever stands around it on the screen.
office::Content content(const Format& format, const QString& stored, const QString& shown)
{
    if (shown.isEmpty()) return {};
    if (format.type == Format::Number)
        if (const auto number = db::Decimal::parse(stored)) return *number;
    return shown;
}

// A sum is the number that it reads as, without its unit.
office::Content sumContent(const Format& format, const QString& shown)
{
    return content(format, QString(shown).remove(QString::fromUtf8(format.suffix)), shown);
}

// Captions of several rows: equal upper ones side by side are merged, a lone one reaches down to the last
// row.
QList<office::Row> header(const Columns& columns, const QList<int>& shown)
{
    QList<QStringList> captions;
    int depth = 1;
    for (const int column : shown) {
        captions += QString(columns[column].caption).replace('\n', ' ').split('|');
        depth = std::max(depth, int(captions.last().size()));
    }
    if (depth == 1) return {};
    QList<office::Row> rows(depth, office::Row{.style = office::headerStyle});
    for (int row = 0; row < depth; ++row) {
        for (int i = 0; i < captions.size(); ++i) {
            const QStringList& own = captions[i];
            office::Cell cell;
            if (row < own.size()) {
                cell.content = own[row];
                if (row + 1 == own.size()) {
                    cell.rowSpan = depth - row;
                } else {
                    int last = i;
                    while (last + 1 < captions.size() && captions[last + 1].size() > row + 1 &&
                           captions[last + 1].mid(0, row + 1) == own.mid(0, row + 1))
                        ++last;
                    cell.columnSpan = last - i + 1;
                }
            }
            rows[row].cells += cell;
        }
    }
    return rows;
}

} // namespace

office::Sheet sheetOf(const Grid& grid, const QString& name)
{
    const Model& model = grid.model();
    const Columns& columns = model.columns();
    office::Sheet sheet{.name = name};
    QList<int> shown;
    for (int i = 0; i < columns.size(); ++i) {
        const Column& column = columns[i];
        if (column.isHidden || column.isTick) continue;
        shown += i;
        sheet.columns += office::Column{
            .title = QString(column.caption).replace('\n', ' '),
            .width = office::widthOfPixels(column.format.width),
            .style = {.format = excelFormat(column.format), .alignment = column.format.alignment}};
    }
    sheet.header = header(columns, shown);
    sheet.next = [&model, &columns, shown, line = 0](office::Row& row) mutable {
        if (line >= model.rowCount()) return false;
        const int span = model.labelSpan(line);
        if (!model.isData(line)) row.style = {.background = ui::colour::subtotal, .bold = true};
        for (const int column : shown) {
            const QString text = model.text(line, column);
            const Format format = model.format(line, column);
            office::Cell cell;
            if (model.isData(line)) {
                const Style style = model.style(line, column);
                cell = {content(format, model.stored(line, column), text),
                        {.color = style.text, .background = style.background, .bold = style.bold}};
                if (columns[column].formatOf) {
                    cell.style.format = excelFormat(format);
                    cell.style.alignment = format.alignment;
                }
            } else {
                cell = {sumContent(format, text), {.format = excelFormat(format)}};
            }
            if (column == 0 && span > 1) {
                cell.columnSpan = span;
                cell.style.alignment = Qt::AlignHCenter;
            }
            row.cells += cell;
        }
        ++line;
        return true;
    };
    if (!grid.hasFooter()) return sheet;
    for (int row = 0; row < model.footerRows(); ++row) {
        office::Row total{.style = office::totalStyle};
        for (const int column : shown) {
            const Format format = model.footerFormat(column, row);
            total.cells += office::Cell{sumContent(format, model.footerText(column, row)),
                                        {.format = excelFormat(format)}};
        }
        if (!total.cells.isEmpty() && std::holds_alternative<std::monostate>(total.cells.first().content))
            total.cells.first() = {.content = grid.footerLabel(row),
                                   .style = {.alignment = Qt::AlignHCenter}};
        sheet.rows += total;
    }
    return sheet;
}

office::Sheet sheetOf(const std::shared_ptr<const Grid>& grid, const QString& name)
{
    office::Sheet sheet = sheetOf(*grid, name);
    sheet.next = [grid, next = sheet.next](office::Row& row) { return next(row); };
    return sheet;
}

QList<office::Sheet> sheetsOf(const Grid& grid, const QString& name, const QString& title)
{
    QList<office::Sheet> sheets;
    for (std::unique_ptr<Grid>& made : grid.pages()) {
        const std::shared_ptr<const Grid> page = std::move(made);
        const db::Rows& rows = page->model().rows();
        sheets += sheetOf(page, page->windowTitle());
        if (!rows.isEmpty()) sheets.last().title = expand(title, rows.first());
    }
    if (!sheets.isEmpty()) return sheets;
    sheets += sheetOf(grid, name);
    sheets.last().title = title;
    return sheets;
}

} // namespace grid
