#include "platform/office/workbook.h"

#include "platform/office/package.h"

#include <cmath>
#include <QFile>
#include <QRegularExpression>
#include <xlsxwriter.h>
#include <zip.h>

namespace office {

static size_t qHash(const Style& style, size_t seed = 0)
{
    return qHashMulti(seed, style.format, int(style.alignment), style.color.rgba(), style.background.rgba(),
                      style.bold, style.points);
}

namespace {

constexpr int maxMerges = 65535; // the library counts them in 16 bits
// With more sheets the rows stay in memory: each sheet would keep a file open.
constexpr qsizetype maxStreamedSheets = 100;

const Style titleStyle{.alignment = Qt::AlignCenter, .bold = true, .points = 11};

Style over(Style upper, const Style& lower)
{
    if (upper.format.isEmpty()) upper.format = lower.format;
    if (!upper.alignment) upper.alignment = lower.alignment;
    if (!upper.color.isValid()) upper.color = lower.color;
    if (!upper.background.isValid()) upper.background = lower.background;
    if (!upper.points) upper.points = lower.points;
    upper.bold |= lower.bold;
    return upper;
}

void check(lxw_error error)
{
    if (error == LXW_NO_ERROR) return;
    if (error == LXW_ERROR_WORKSHEET_INDEX_OUT_OF_RANGE)
        throw Error("엑셀 시트 하나에는 1,048,576행까지만 들어갑니다.");
    throw Error(QString::fromUtf8(lxw_strerror(error)));
}

// The characters that a number or a day needs, in bold too: in a narrower column it reads "###".
double widthOf(const Content& content, const QString& format)
{
    if (std::holds_alternative<QDate>(content)) return 11;
    if (std::holds_alternative<QDateTime>(content)) return 19;
    const auto* number = std::get_if<db::Decimal>(&content);
    if (!number) return 0;
    const double value = number->toDouble();
    const int digits = 1 + int(std::log10(std::abs(value) + 1));
    double width = 1.1 * digits + 0.5 * ((digits - 1) / 3) + (value < 0 ? 2 : 1);
    // Places and a unit.
    for (const QChar sign : QStringView(format).mid(format.indexOf(u'0') + 1))
        if (sign != u'"') width += sign.unicode() < 0x80 && sign != u'%' ? 1 : 2;
    return width;
}

class Formats {
  public:
    explicit Formats(lxw_workbook* book) : book_(book) {}

    lxw_format* operator()(const Style& style, bool lines)
    {
        lxw_format*& format = formats_[{style, lines}];
        if (!format) format = make(style, lines);
        return format;
    }

  private:
    lxw_format* make(const Style& style, bool lines)
    {
        lxw_format* format = workbook_add_format(book_);
        format_set_font_name(format, "맑은 고딕");
        format_set_font_size(format, style.points ? style.points : 10);
        if (style.bold) format_set_bold(format);
        if (!style.format.isEmpty()) format_set_num_format(format, style.format.toUtf8());
        if (style.alignment & Qt::AlignLeft) format_set_align(format, LXW_ALIGN_LEFT);
        if (style.alignment & Qt::AlignRight) format_set_align(format, LXW_ALIGN_RIGHT);
        if (style.alignment & Qt::AlignHCenter) format_set_align(format, LXW_ALIGN_CENTER);
        if (!(style.alignment & (Qt::AlignTop | Qt::AlignBottom)))
            format_set_align(format, LXW_ALIGN_VERTICAL_CENTER);
        if (style.alignment & Qt::AlignTop) format_set_align(format, LXW_ALIGN_VERTICAL_TOP);
        if (style.color.isValid()) format_set_font_color(format, style.color.rgb() & 0xffffff);
        if (style.background.isValid()) format_set_bg_color(format, style.background.rgb() & 0xffffff);
        if (lines) {
            format_set_border(format, LXW_BORDER_THIN);
            format_set_border_color(format, 0xb0b0b0);
        }
        return format;
    }

    lxw_workbook* book_;
    QHash<std::pair<Style, bool>, lxw_format*> formats_;
};

class SheetWriter {
  public:
    SheetWriter(lxw_worksheet* target, const Sheet& sheet, Formats& formats)
        : target_(target), sheet_(sheet), formats_(formats)
    {
    }

    void write()
    {
        for (const Column& column : sheet_.columns)
            widths_ += column.width;
        if (!sheet_.title.isEmpty()) {
            part_ = Part::Title;
            put({.cells = {{sheet_.title, {}, std::max(1, int(sheet_.columns.size()))}}, .height = 40});
        }
        begin(Part::Header);
        for (const Row& row : header())
            put(row);
        worksheet_freeze_panes(target_, row_, sheet_.frozenColumns);

        begin(Part::Body);
        Row row;
        while (sheet_.next && sheet_.next(row)) {
            put(row);
            row.cells.clear();
            row.style = {};
            row.height = 0;
        }
        for (const Row& row : sheet_.rows)
            put(row);
        for (Merge& merge : merges_) {
            merge.lastRow = row_ - 1;
            finish(merge);
        }
        putColumns();
    }

  private:
    enum class Part { Title, Header, Body };
    struct Merge {
        lxw_row_t row, lastRow;
        int column, lastColumn;
        Content content;
        lxw_format* format;
    };
    struct Recent {
        Style cell, row;
        size_t kind;
        lxw_format* format = nullptr;
        QString notation = {}; // of the format
    };

    void putColumns()
    {
        for (int i = 0; i < widths_.size(); ++i) {
            // The empty cells take the number format too: codes typed into a text column keep their zeros.
            const QString notation = sheet_.columns.value(i).style.format;
            lxw_format* format = notation.isEmpty() ? nullptr : formats_({.format = notation}, false);
            check(worksheet_set_column(target_, i, i, widths_[i], format));
        }
    }

    void widen(int column, double width)
    {
        if (width <= widths_.value(column, LXW_DEF_COL_WIDTH)) return;
        while (widths_.size() <= column)
            widths_ += LXW_DEF_COL_WIDTH;
        widths_[column] = width;
    }

    void begin(Part part)
    {
        part_ = part;
        recent_.clear();
    }

    QList<Row> header() const
    {
        if (!sheet_.header.isEmpty()) return sheet_.header;
        Row row;
        bool named = false;
        for (const Column& column : sheet_.columns) {
            row.cells.append({column.title});
            named = named || !column.title.isEmpty();
        }
        return named ? QList{row} : QList<Row>();
    }

    void put(const Row& row)
    {
        if (row.height > 0) check(worksheet_set_row(target_, row_, row.height, nullptr));
        recent_.resize(std::max(recent_.size(), size_t(row.cells.size()) * 2));
        for (int i = 0; i < row.cells.size(); ++i) {
            if (isCovered(i)) continue;
            const Cell& cell = row.cells[i];
            const Recent& look = lookOf(i, cell, row.style);
            if (cell.columnSpan == 1) widen(i, widthOf(cell.content, look.notation));
            if (cell.columnSpan > 1 || cell.rowSpan > 1)
                merge(i, cell, look.format);
            else
                put(row_, i, cell.content, look.format);
        }
        for (size_t i = 0; i < merges_.size();) {
            const Merge& merge = merges_[i];
            for (int column = merge.column; merge.row < row_ && column <= merge.lastColumn; ++column)
                check(worksheet_write_blank(target_, row_, column, merge.format));
            if (merge.lastRow > row_) {
                ++i;
            } else {
                finish(merge);
                merges_.erase(merges_.begin() + i);
            }
        }
        ++row_;
    }

    bool isCovered(int column) const
    {
        return std::any_of(merges_.begin(), merges_.end(), [&](const Merge& merge) {
            return column >= merge.column && column <= merge.lastColumn;
        });
    }

    // Most cells look like the one above them.
    const Recent& lookOf(int column, const Cell& cell, const Style& row)
    {
        const auto* number = std::get_if<db::Decimal>(&cell.content);
        const bool whole = number && number->rounded(0) == *number;
        const size_t kind = cell.content.index();
        Recent& recent = recent_[size_t(column) * 2 + whole];
        if (recent.format && recent.kind == kind && recent.cell == cell.style && recent.row == row)
            return recent;
        Style style = over(cell.style, row);
        if (part_ == Part::Title) style = over(style, titleStyle);
        if (part_ == Part::Header) style = over(style, headerStyle);
        if (part_ == Part::Body && column < sheet_.columns.size())
            style = over(style, sheet_.columns[column].style);
        // Excel shows 5 as "5." where digits behind the point are optional.
        static const QRegularExpression optionalDigits("\\.#+");
        if (whole) style.format.remove(optionalDigits);
        if (style.format.isEmpty() && std::holds_alternative<QDate>(cell.content))
            style.format = "yyyy-mm-dd";
        if (style.format.isEmpty() && std::holds_alternative<QDateTime>(cell.content))
            style.format = "yyyy-mm-dd hh:mm:ss";
        recent = {cell.style, row, kind, formats_(style, sheet_.lines && part_ != Part::Title), style.format};
        return recent;
    }

    void merge(int column, const Cell& cell, lxw_format* format)
    {
        int last = column;
        while (last < column + cell.columnSpan - 1 && !isCovered(last + 1))
            ++last;
        merges_.push_back({row_, row_ + std::max(1, cell.rowSpan) - 1, column, last, cell.content, format});
        put(row_, column, cell.content, format);
        for (int i = column + 1; i <= last; ++i)
            check(worksheet_write_blank(target_, row_, i, format));
    }

    void finish(const Merge& merge)
    {
        if ((merge.row == merge.lastRow && merge.column == merge.lastColumn) || merged_ == maxMerges) return;
        ++merged_;
        // This empties the first cell, unless its row has left the memory.
        check(worksheet_merge_range(target_, merge.row, merge.column, merge.lastRow, merge.lastColumn, "",
                                    merge.format));
        if (merge.row == merge.lastRow || !target_->optimize)
            put(merge.row, merge.column, merge.content, merge.format);
    }

    void put(lxw_row_t row, int column, const Content& content, lxw_format* format)
    {
        if (const auto* text = std::get_if<QString>(&content))
            check(worksheet_write_string(target_, row, column, plainText(*text).toUtf8(), format));
        else if (const auto* number = std::get_if<db::Decimal>(&content))
            check(worksheet_write_number(target_, row, column, number->toDouble(), format));
        else if (const auto* day = std::get_if<QDate>(&content))
            put(row, column, *day, QTime(0, 0), format);
        else if (const auto* time = std::get_if<QDateTime>(&content))
            put(row, column, time->date(), time->time(), format);
        else
            check(worksheet_write_blank(target_, row, column, format));
    }

    void put(lxw_row_t row, int column, QDate day, QTime time, lxw_format* format)
    {
        if (day.year() >= 1900 && day.year() <= 9999) {
            lxw_datetime value{day.year(),  day.month(),   day.day(),
                               time.hour(), time.minute(), double(time.second())};
            check(worksheet_write_datetime(target_, row, column, &value, format));
        } else {
            check(worksheet_write_string(target_, row, column, day.toString(Qt::ISODate).toUtf8(), format));
        }
    }

    lxw_worksheet* target_;
    const Sheet& sheet_;
    Formats& formats_;
    Part part_ = Part::Title;
    lxw_row_t row_ = 0;
    std::vector<Merge> merges_; // those that reach into the row
    int merged_ = 0;
    QList<double> widths_;
    std::vector<Recent> recent_; // by column, whole numbers apart
};

} // namespace

bool isComplete(const QString& path)
{
    static const QRegularExpression root("<([\\w:]+)[ >]");
    const Zip archive(zip_open(QFile::encodeName(path), ZIP_RDONLY, nullptr));
    if (!archive) return false;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
        const std::unique_ptr<zip_file, decltype(&zip_fclose)> part(
            zip_fopen_index(archive.get(), zip_uint64_t(i), 0), zip_fclose);
        if (!part) return false;
        QByteArray block(1 << 16, '\0'), start, end;
        zip_int64_t size;
        while ((size = zip_fread(part.get(), block.data(), zip_uint64_t(block.size()))) > 0) {
            if (start.isEmpty()) start = block.first(std::min<qsizetype>(size, 1000));
            end = (end + block.first(size)).right(100);
        }
        const auto match = root.match(QString::fromUtf8(start));
        if (size < 0 || !match.hasMatch() || !end.trimmed().endsWith("</" + match.captured(1).toUtf8() + ">"))
            return false;
    }
    return true;
}

double widthOfPixels(int pixels)
{
    return std::max(0.0, (pixels - 5) / 7.0);
}

QString writeWorkbook(const QString& path, const QList<Sheet>& sheets)
{
    return writeFile(path, [&](const QString& draft) {
        lxw_workbook_options options{.constant_memory = sheets.size() <= maxStreamedSheets};
        std::unique_ptr<lxw_workbook, decltype(&lxw_workbook_free)> book(
            workbook_new_opt(QFile::encodeName(draft), &options), lxw_workbook_free);
        Formats formats(book.get());
        QStringList names;
        for (const Sheet& sheet : sheets) {
            names += sheetName(sheet.name, names);
            lxw_worksheet* target = workbook_add_worksheet(book.get(), names.last().toUtf8());
            if (!target) return false;
            SheetWriter(target, sheet, formats).write();
        }
        return workbook_close(book.release()) == LXW_NO_ERROR && isComplete(draft);
    });
}

QString fileName(const QString& name)
{
    static const QRegularExpression extension("\\.xlsx?$", QRegularExpression::CaseInsensitiveOption),
        refused("[\\x00-\\x1f\\\\/:*?\"<>|]");
    QString stem = name;
    stem.remove(extension).replace(refused, "-");
    // File systems hold 255 bytes; some are kept for "(1)" and the like.
    while (stem.toUtf8().size() > 240)
        stem.chop(stem.back().isLowSurrogate() ? 2 : 1);
    stem = stem.trimmed();
    return (stem.isEmpty() ? "Excel" : stem) + ".xlsx";
}

QString sheetName(const QString& name, const QStringList& taken)
{
    constexpr qsizetype longest = 31;
    auto cut = [](const QString& text, qsizetype length) {
        const bool split = text.size() > length && text.at(length - 1).isHighSurrogate();
        return text.left(length - split);
    };
    static const QRegularExpression refused("[\\x00-\\x1f\\\\/:*?]"), quotes("^'+|'+$");
    QString clean = name;
    clean.replace(u'[', u'(').replace(u']', u')').replace(refused, "-");
    clean = cut(clean, longest).remove(quotes);
    if (clean.trimmed().isEmpty()) clean = "Sheet";
    if (clean.compare("History", Qt::CaseInsensitive) == 0) clean += u'_'; // Excel's own
    QString free = clean;
    for (int i = 2; taken.contains(free, Qt::CaseInsensitive); ++i) {
        const QString number = QString("(%1)").arg(i);
        free = cut(clean, longest - number.size()) + number;
    }
    return free;
}

} // namespace office
