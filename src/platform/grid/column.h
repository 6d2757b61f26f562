#pragma once
#include "platform/db/rows.h"

#include <algorithm>
#include <QColor>

namespace grid {

// How the values of a column read. NULL is always shown empty.
struct Format {
    enum Type { Words, Number, Date, Time, Minutes } type = Words;
    Qt::Alignment alignment = Qt::AlignLeft;
    int fewestPlaces = 0, mostPlaces = 0; // digits behind the point
    const char* suffix = "";
    int width = 120;
    bool zeroIsEmpty = false;

    constexpr Format wide(int pixels) const
    {
        Format format = *this;
        format.width = pixels;
        return format;
    }
    // Always so many digits behind the point: `Money.places(2)`; or up to `most`, where the value has them.
    constexpr Format places(int fewest, int most = 0) const
    {
        Format format = *this;
        format.fewestPlaces = fewest;
        format.mostPlaces = std::max(fewest, most);
        return format;
    }
    // What stands behind the number: `Count.unit("명")`.
    constexpr Format unit(const char* text) const
    {
        Format format = *this;
        format.suffix = text;
        return format;
    }
    constexpr Format centred() const
    {
        Format format = *this;
        format.alignment = Qt::AlignHCenter;
        return format;
    }
    QString text(const QString& stored) const;
    QString text(const db::Decimal& number) const;
    // What somebody typed, when it is a number of up to nine digits and `typedPlaces`, however few are shown.
    static constexpr int typedPlaces = 6;
    std::optional<db::Decimal> typedNumber(const QString& text) const;
};

inline constexpr Format Text{};
inline constexpr Format Centre{.alignment = Qt::AlignHCenter, .width = 90};
inline constexpr Format Count{.type = Format::Number, .alignment = Qt::AlignRight, .width = 48};
inline constexpr Format Money{.type = Format::Number, .alignment = Qt::AlignRight, .width = 72};
inline constexpr Format Quantity = Money.places(0, 3);
inline constexpr Format Percent = Money.places(1).unit("%").wide(62);
inline constexpr Format Day{.type = Format::Date, .alignment = Qt::AlignHCenter, .width = 84};
inline constexpr Format Moment{.type = Format::Time, .alignment = Qt::AlignHCenter, .width = 142};
inline constexpr Format Duration{.type = Format::Minutes, .alignment = Qt::AlignRight, .width = 96};

enum Footer { NoFooter, Sum, RowCount };

struct Style {
    QColor background, text;
    bool bold = false;
};

// What a code stands for; a state also has the colour of the label that shows it.
struct Code {
    QString code, name;
    QColor colour = {};
};

// One column: the field of the result, its caption and how it reads. A caption "누적매출|건수" stands in two
// header rows, the upper one shared with its neighbours.
class Column {
  public:
    Column(const char* field, const QString& caption, Format format = Text, Footer footer = NoFooter)
        : field(field), caption(caption), format(format), footer(footer)
    {
    }

    // The first column of a grid whose lines can be ticked.
    static Column tick(const QString& caption = "선택")
    {
        Column column("", caption, Format{.alignment = Qt::AlignHCenter, .width = 38});
        column.isTick = true;
        return column;
    }

    Column& width(int pixels)
    {
        format.width = pixels;
        return *this;
    }
    // As wide as the other columns leave room, so that these stay in view.
    Column& stretching()
    {
        isStretching = true;
        return *this;
    }
    // A percentage with a bar of that length behind it.
    Column& withBar()
    {
        hasBar = true;
        return *this;
    }
    // A key that the screen needs: neither shown nor exported.
    Column& hidden()
    {
        isHidden = true;
        return *this;
    }
    // Only in the workbook.
    Column& exportOnly()
    {
        isExportOnly = true;
        return *this;
    }
    // In the total row the sums of these two fields are divided, times `factor`; averages of ratios mean
    // nothing.
    Column& ratio(const char* dividend, const char* divisor, int factor = 1)
    {
        ratioOf = {dividend, divisor};
        ratioFactor = factor;
        return *this;
    }
    // Where the shown text has no useful order, another field gives it.
    Column& sortedBy(const char* other)
    {
        sorted = other;
        return *this;
    }
    // The total row sums another field than the one shown.
    Column& sumOf(const char* other)
    {
        footer = Sum;
        summed = other;
        return *this;
    }
    // The sum reads in another way than the lines.
    Column& summedAs(const Format& other)
    {
        footer = Sum;
        sumFormat = other;
        return *this;
    }
    // What the total row says under a column without a figure.
    Column& footed(const QString& text)
    {
        footerText = text;
        return *this;
    }
    // Shown only in the first of the lines that share the value of a break: of this one, else of the
    // innermost.
    Column& oncePerGroup(const char* breakField = "")
    {
        isOncePerGroup = true;
        group = breakField;
        return *this;
    }
    // Codes read as their names, unknown ones as `other`.
    Column& named(const QList<Code>& list, const QString& other = {})
    {
        codes = list;
        otherCode = other;
        return *this;
    }
    Column& styled(std::function<Style(const db::Row&)> rule)
    {
        style = std::move(rule);
        return *this;
    }
    // Cells can be typed into. Numbers arrive as numbers, below 0 only with `isSigned`, and without decimals
    // with `isWhole`; the rest is up to the screen.
    Column& editable()
    {
        isEditable = true;
        return *this;
    }
    // Typing the value that a cell shows is an entry too, such as a count that agrees with the books.
    Column& confirmable()
    {
        isConfirmable = true;
        return *this;
    }
    // The caption says that something can be done in this column.
    Column& marked()
    {
        isMarked = true;
        return *this;
    }

    // Lines that read in another way than the rest, such as ratios between amounts.
    Column& formatted(std::function<Format(const db::Row&)> rule)
    {
        formatOf = std::move(rule);
        return *this;
    }

    const QByteArray& summedField() const { return summed.isEmpty() ? field : summed; }

    QByteArray field, summed, sorted, group;
    QString caption, footerText;
    std::optional<Format> sumFormat;
    Format format;
    Footer footer;
    bool isHidden = false, isExportOnly = false, isOncePerGroup = false, isEditable = false, isMarked = false,
         isTick = false;
    bool isSigned = false, isWhole = false, isZeroWhenEmptied = false, isConfirmable = false,
         isStretching = false, hasBar = false;
    std::pair<QByteArray, QByteArray> ratioOf;
    int ratioFactor = 1;
    QList<Code> codes;
    QString otherCode;
    std::function<Style(const db::Row&)> style;
    std::function<Format(const db::Row&)> formatOf;
};

using Columns = QList<Column>;
bool areAlike(const Columns& some, const Columns& others); // the same fields under the same captions

// Lines with the same value of `field` stand together and end with a row of their sums.
struct Break {
    QByteArray field;
    QString label =
        "소 계"; // may name fields of the group: "%store_nm% 소계"; without one there is no such row
};

// Totals that are no sums come with the rows: one that has a text in such a field is no line of data, and the
// text is its label.
struct Totals {
    QByteArray total = {};    // these rows stand below the grid, in their order
    QByteArray subtotal = {}; // these stay where they come
    QByteArray repeated = {}; // a flag: these show again what another line counts, and are not summed
};

// Rows with the same value of `by` are a page with a tab of its own, and a sheet of the workbook.
struct Pages {
    QByteArray by;
    QString caption; // from fields of its first row: "%brand_nm%집계"
};

// Each %name% replaced by what `word` says, unless it says nothing; or by that field of a row.
QString expand(const QString& pattern, const std::function<std::optional<QString>(const QByteArray&)>& word);
QString expand(const QString& pattern, const db::Row& row);

} // namespace grid
