/*
 * Turns a database result into lines for a table view: data rows in their sorted order, with
 * subtotals between them and totals for a footer. setRows() first takes out the rows that are
 * totals themselves, then arrange() builds lines_, and every later question about a line goes
 * through that list. A number from 0 up in lines_ is a row of rows_; a negative one is a subtotal.
 * Ticks and replaced rows are kept by the row's place in rows_, so they follow it when sortBy()
 * moves it. setTotals() and setBreaks() only store their values, so they take effect with the next
 * setRows() or other call that arranges.
 */
#include "platform/grid/model.h"

#include "platform/ui/busy.h"
#include "platform/ui/look.h"

#include <numeric>
#include <QFont>

namespace grid {

void Model::setColumns(const Columns& columns)
{
    beginResetModel();
    columns_ = columns;
    // fields_ runs parallel to columns_ and is rebuilt here as well as in setRows(), so columns
    // and rows may be set in either order.
    fields_.clear();
    for (const Column& column : columns_)
        fields_ += rows_.column(column.field);
    arrange();
    endResetModel();
}

int Model::columnOf(const QByteArray& field) const
{
    for (int i = 0; i < columns_.size(); ++i)
        if (columns_[i].field.compare(field, Qt::CaseInsensitive) == 0) return i;
    return -1;
}

void Model::setRows(const db::Rows& rows)
{
    beginResetModel();
    rows_ = rows;
    // This shrinks rows_, so it has to come before ticked_ and order_ are sized by it.
    takeTotalsOut();
    replaced_.clear();
    sums_.clear();
    // Ticks belong to places in the old result and mean nothing in the new one.
    ticked_.assign(size_t(rows_.size()), false);
    order_.resize(size_t(rows_.size()));
    std::iota(order_.begin(), order_.end(), 0);
    fields_.clear();
    for (const Column& column : columns_)
        fields_ += rows.column(column.field);
    repeated_ = rows.column(totals_.repeated);
    arrange();
    endResetModel();
    emit ticksChanged();
}

void Model::takeTotalsOut()
{
    footers_.clear();
    givenSubtotals_.clear();
    // A negative place means that the result has no such field, and then no row can be of that
    // kind.
    const int total = rows_.column(totals_.total), subtotal = rows_.column(totals_.subtotal);
    if (total < 0 && subtotal < 0) return;
    // Data rows passed so far. For the rows data, data, subtotal, data the subtotal is kept with
    // 2, and arrange() puts it behind the second data row.
    int data = 0;
    for (int row = 0; row < rows_.size(); ++row) {
        if (total >= 0 && !rows_.bytes(row, total).empty())
            footers_ += rows_[row];
        else if (subtotal >= 0 && !rows_.bytes(row, subtotal).empty())
            givenSubtotals_.emplaceBack(data, rows_[row]);
        else
            ++data;
    }
    if (total >= 0) rows_ = rows_.where(totals_.total, {});
    if (subtotal >= 0) rows_ = rows_.where(totals_.subtotal, {});
    // Without data rows arrange() lays out no lines, so subtotals have nowhere to stand.
    if (rows_.isEmpty()) givenSubtotals_.clear();
}

std::optional<db::Decimal> Model::figure(const db::Row& total, int column) const
{
    const Column& shown = columns_[column];
    // Nothing, as opposed to zero, leaves the cell blank and lets a subtotal's label spread over
    // it.
    if (shown.format.type != Format::Number || !total.has(shown.field)) return {};
    return db::Decimal::parse(total.text(shown.field));
}

void Model::replaceRow(int line, const db::Row& row)
{
    if (!isData(line)) return;
    // The key is the row's place in the result, not the line, so the new values stay with the row
    // after sorting. The cached field sums may contain the old values and are dropped.
    replaced_.insert(lines_[size_t(line)], row);
    sums_.clear();
    emit dataChanged(index(line, 0), index(line, columnCount() - 1));
}

db::Row Model::row(int line) const
{
    // The line must be a data line, as a subtotal's negative number is no place in rows_. Callers
    // that may meet subtotals ask isData() first.
    const int source = lines_.at(size_t(line));
    const auto replaced = replaced_.constFind(source);
    return replaced != replaced_.constEnd() ? *replaced : rows_[source];
}

int Model::find(const QList<std::pair<QByteArray, QString>>& key) const
{
    // Most lines of a long list are ruled out by the bytes of one field.
    const int first = key.isEmpty() ? -1 : rows_.column(key.first().first);
    const std::string wanted = first < 0 ? std::string() : key.first().second.toStdString();
    for (int line = 0; line < int(lines_.size()); ++line) {
        if (!isData(line)) continue;
        const int source = lines_[size_t(line)];
        if (first >= 0 && bytes(source, first) != wanted) continue;
        const db::Row candidate = row(line);
        if (std::all_of(key.begin(), key.end(),
                        [&](const auto& part) { return candidate.text(part.first) == part.second; }))
            return line;
    }
    return -1;
}

std::string_view Model::bytes(int source, int field) const
{
    // An edited row hides the one in the result. What comes back is a view, not a copy, so it must
    // not be kept beyond a change of the rows.
    const auto replaced = replaced_.constFind(source);
    return replaced != replaced_.constEnd() ? replaced->raw(rows_.name(field).toUtf8())
                                            : rows_.bytes(source, field);
}

QString Model::storedIn(int source, int column) const
{
    const int field = fields_.value(column, -1);
    return field < 0 ? QString() : QString::fromUtf8(bytes(source, field));
}

QString Model::stored(int line, int column) const
{
    return storedIn(lines_[size_t(line)], column);
}

std::optional<db::Decimal> Model::ratio(const Column& column,
                                        const std::function<db::Decimal(const QByteArray&)>& sumOf) const
{
    // The sums are divided, not the ratios of the rows averaged: 10 of 20 and 30 of 40 give 40 of
    // 60, which is 66.7 percent and not 62.5. Rounding twice could also go wrong: 1.4449996
    // rounded to 6 places is 1.445000, which may then become 1.45, while the cut 1.444999 becomes
    // 1.44.
    const db::Decimal divisor = sumOf(column.ratioOf.second);
    if (divisor.isZero()) return db::Decimal::parse(column.footerText); // nothing, unless it is `footed("0")`
    // Cut, so that it is rounded once: when it is shown.
    return db::Decimal::divide(sumOf(column.ratioOf.first) * column.ratioFactor, divisor,
                               column.format.mostPlaces + 4, db::Rounding::Cut);
}

// Lays out the lines: the rows in their order and, behind each group, its subtotal.
void Model::arrange()
{
    subtotals_.clear();
    lines_ = order_;
    repeats_.assign(lines_.size(), 0);
    // Without groups the order itself is the layout, and no line repeats anything.
    if ((breaks_.isEmpty() && givenSubtotals_.isEmpty()) || rows_.isEmpty()) return;

    QList<int> keys;
    for (const Break& group : breaks_)
        keys += rows_.column(group.field);
    const int levels = int(keys.size());
    // One set of running sums for each level, so that an inner group can be closed and cleared
    // while the outer ones go on adding.
    std::vector<QHash<QByteArray, db::Decimal>> sums{size_t(levels)};
    // A set, because a field used by two columns, or by a sum and a ratio, must be added once per
    // row only.
    QSet<QByteArray> summed;
    for (const Column& column : columns_) {
        if (column.footer == Sum) summed += column.summedField();
        if (!column.ratioOf.first.isEmpty()) summed += {column.ratioOf.first, column.ratioOf.second};
    }

    lines_.clear();
    repeats_.clear();
    int previous = -1, count = 0;
    const auto append = [&](Subtotal subtotal) {
        subtotals_.push_back(std::move(subtotal));
        // The first subtotal, at place 0, is written as -1 and the second as -2, so none collides
        // with row 0. Readers get the place back as -source - 1.
        lines_.push_back(-int(subtotals_.size()));
        // Subtotals get an entry too, since repeats_ is indexed by line and must stay as long as
        // lines_.
        repeats_.push_back(0);
    };
    auto given = givenSubtotals_.cbegin();
    const auto appendGiven = [&] {
        // Takes those that belong behind exactly as many rows as are laid out by now. They were
        // collected in rising order, so one pass with a single iterator is enough.
        for (; given != givenSubtotals_.cend() && given->first == count; ++given) {
            Subtotal subtotal{given->second.text(totals_.subtotal), levels, {}};
            for (int column = 0; column < columns_.size(); ++column)
                subtotal.sums += figure(given->second, column);
            append(subtotal);
        }
    };
    const auto close = [&](int level) {
        // A break without a label still groups the lines for repeats(), but gets no subtotal. Its
        // sums are never read, so they need no clearing.
        if (breaks_[level].label.isEmpty()) return;
        // The label is filled from the last row of the group that ends here, not from the row that
        // broke it.
        Subtotal subtotal{expand(breaks_[level].label, rows_[previous]), level, {}};
        const auto& group = sums[size_t(level)];
        for (const Column& column : columns_) {
            std::optional<db::Decimal> value;
            if (column.footer == Sum) value = group.value(column.summedField());
            if (!column.ratioOf.first.isEmpty())
                value = ratio(column, [&](const QByteArray& field) { return group.value(field); });
            subtotal.sums += value;
        }
        // Only this level starts again from zero; the levels outside it still need what they have
        // added.
        sums[size_t(level)].clear();
        append(subtotal);
    };
    for (const int source : order_) {
        // The loop runs inwards to outwards, so the outermost change wins. With breaks on region
        // and customer, a new customer gives 1, a new region 0 and no change 2. A field that is
        // missing from the result never breaks.
        int broken = levels; // the outermost level whose value changed
        if (previous >= 0)
            for (int level = levels - 1; level >= 0; --level)
                if (keys[level] >= 0 && bytes(source, keys[level]) != bytes(previous, keys[level]))
                    broken = level;
        if (previous >= 0)
            for (int level = levels - 1; level >= broken; --level)
                close(level);
        // Must run before count goes up, while it still tells the rows above this place, and after
        // the computed subtotals, which then stand first.
        appendGiven();
        ++count;
        // The levels outside the broken one go on from the row above, and their number equals
        // broken.
        repeats_.push_back(previous >= 0 ? broken : 0);
        lines_.push_back(source);
        for (const QByteArray& field : summed) {
            const int column = rows_.column(field);
            // A row that is marked as repeated is shown but adds nothing, and neither does a value
            // that is no number.
            const auto value =
                column < 0 || !counts(source) ? std::nullopt : db::Decimal::parse(bytes(source, column));
            if (value)
                for (auto& group : sums)
                    group[field] += *value;
        }
        previous = source;
    }
    // No further row breaks the last groups, so they are closed here. There was at least one row,
    // as an empty result has returned above, so previous is valid.
    for (int level = levels - 1; level >= 0; --level)
        close(level);
    appendGiven();
}

bool Model::repeats(int line, const Column& column) const
{
    const auto named = std::ranges::find(breaks_, column.group, &Break::field);
    // A column that names no known break follows the innermost one. Without breaks that gives -1,
    // and nothing counts as repeated.
    const auto level = named == breaks_.end() ? breaks_.size() - 1 : named - breaks_.begin();
    // With region at level 0 and customer at level 1, a line where only the customer changed has
    // 1: the region repeats (1 > 0), the customer does not (1 > 1 fails).
    return level >= 0 && repeats_[size_t(line)] > level;
}

const Format& Model::format(int line, int column) const
{
    const Column& shown = columns_[column];
    if (!isData(line)) return shown.sumFormat ? *shown.sumFormat : shown.format;
    // A format made for the row is kept in format_ so that a reference can be returned. The next
    // such call overwrites it, so use the result at once or copy it.
    return shown.formatOf ? format_ = shown.formatOf(row(line)) : shown.format;
}

const Code* Model::codeAt(int line, int column) const
{
    const QList<Code>& codes = columns_[column].codes;
    if (codes.isEmpty() || !isData(line)) return nullptr;
    const QString stored = this->stored(line, column);
    const auto code =
        std::find_if(codes.begin(), codes.end(), [&](const Code& code) { return code.code == stored; });
    // Points into columns_, so it holds only until the columns are set anew.
    return code == codes.end() ? nullptr : &*code;
}

QString Model::text(int line, int column) const
{
    const Column& shown = columns_[column];
    const int source = lines_[size_t(line)];
    if (source >= 0) {
        // Left blank, because the line above already shows the same group.
        if (shown.isOncePerGroup && repeats(line, shown)) return {};
        if (!shown.codes.isEmpty()) {
            const Code* code = codeAt(line, column);
            // A stored value that is not among the codes shows the column's common text for
            // others, not the raw value.
            return code ? code->name : shown.otherCode;
        }
        return format(line, column).text(storedIn(source, column));
    }
    const Subtotal& subtotal = subtotals_[size_t(-source - 1)];
    if (subtotal.sums[column]) return format(line, column).text(*subtotal.sums[column]);
    // A sum in the first column takes the place of the label.
    return column == 0 ? subtotal.label : QString();
}

Style Model::style(int line, int column) const
{
    const int source = lines_[size_t(line)];
    if (source < 0)
        return {subtotals_[size_t(-source - 1)].level == 0 && breaks_.size() > 1 ? ui::colour::total
                                                                                 : ui::colour::subtotal,
                {},
                true};
    const Style ofRow = rowStyle_ ? rowStyle_(row(line)) : Style();
    if (!columns_[column].style) return ofRow;
    // What the column leaves open is as in the rest of the row.
    const Style own = columns_[column].style(row(line));
    // The column wins for each colour that it sets, but it can only add bold, not take away that
    // of the row.
    return {own.background.isValid() ? own.background : ofRow.background,
            own.text.isValid() ? own.text : ofRow.text, own.bold || ofRow.bold};
}

int Model::labelSpan(int line) const
{
    const int source = lines_[size_t(line)];
    if (source >= 0) return 1;
    const auto& sums = subtotals_[size_t(-source - 1)].sums;
    // The first column always belongs to the label. Sums of nothing, nothing, nothing and 5 give a
    // span of 3.
    int span = 1;
    while (span < sums.size() && !sums[span])
        ++span;
    return span;
}

db::Decimal Model::sumOfField(const QByteArray& field) const
{
    // Kept by field rather than by column, so columns and ratios with the same field share one
    // pass over the rows. setRows() and replaceRow() empty the cache.
    if (const auto known = sums_.constFind(field); known != sums_.constEnd()) return *known;
    const int place = rows_.column(field);
    db::Decimal total;
    if (place < 0) return total;
    for (int source = 0; source < rows_.size(); ++source)
        if (counts(source))
            if (const auto value = db::Decimal::parse(bytes(source, place))) total += *value;
    return sums_[field] = total;
}

db::Decimal Model::sum(int column) const
{
    return sumOfField(columns_[column].summedField());
}

Format Model::footerFormat(int column, int row) const
{
    const Column& shown = columns_[column];
    // Sums computed here have no row that formatOf could look at, so it is asked only for totals
    // that came with the result.
    if (footers_.isEmpty()) return shown.sumFormat.value_or(shown.format);
    return shown.formatOf ? shown.formatOf(footers_[row]) : shown.format;
}

QString Model::footerText(int column, int row) const
{
    const Column& shown = columns_[column];
    // Totals from the result replace everything computed here; a column without a figure in them
    // stays blank. Otherwise a ratio goes before a sum, a sum before the row count, and the fixed
    // text comes last.
    if (!footers_.isEmpty()) {
        const auto value = figure(footers_[row], column);
        return value ? footerFormat(column, row).text(*value) : QString();
    }
    if (!shown.ratioOf.first.isEmpty()) {
        const auto value = ratio(shown, [this](const QByteArray& field) { return sumOfField(field); });
        return value ? shown.format.text(*value) : QString();
    }
    if (shown.footer == Sum) return footerFormat(column, row).text(sum(column));
    if (shown.footer == RowCount) return Count.text(db::Decimal(rows_.size()));
    return shown.footerText;
}

QString Model::longestText(int column) const
{
    const int field = fields_.value(column, -1);
    int longest = -1;
    size_t length = 0;
    // Compares the stored bytes and formats only the winner, which spares formatting every row of
    // a long list.
    for (int line = 0; field >= 0 && line < int(lines_.size()); ++line) {
        const int source = lines_[size_t(line)];
        if (source < 0) continue;
        std::string_view shown = bytes(source, field);
        // Of a quotient's many places only the first are shown, and often no zeros at the end.
        if (const Format& format = columns_[column].format; format.type == Format::Number)
            if (const size_t point = shown.find('.'); point != shown.npos) {
                // With at most 2 places, 3.14159 counts as 3.14; with at most 0 the point goes
                // too. Otherwise a long quotient would beat a number that is wider on the screen.
                shown =
                    shown.substr(0, format.mostPlaces > 0 ? point + 1 + size_t(format.mostPlaces) : point);
                if (format.fewestPlaces < format.mostPlaces)
                    shown = shown.substr(0, shown.find_last_not_of('0') + 1);
            }
        if (shown.size() <= length) continue;
        length = shown.size();
        longest = line;
    }
    // Subtotals and footers are few, so they are compared as formatted texts.
    QString text = longest < 0 ? QString() : this->text(longest, column);
    for (const Subtotal& subtotal : subtotals_)
        if (subtotal.sums[column])
            if (const QString sum = columns_[column].format.text(*subtotal.sums[column]);
                sum.size() > text.size())
                text = sum;
    for (int row = 0; row < footerRows(); ++row)
        if (const QString total = footerText(column, row); total.size() > text.size()) text = total;
    return text;
}

void Model::sortBy(int column, Qt::SortOrder order, const QByteArray& first)
{
    // Reads the keys of one field and returns a comparison of two rows by their places in rows_. A
    // negative field leaves both lists empty, so that all rows are equal.
    const auto compare = [this](int field, bool numeric) {
        // Keys are read once; text compares by code point, numbers by value, NULL comes first.
        struct Keys {
            std::vector<std::pair<bool, double>> numbers;
            std::vector<std::string_view> texts;
        } keys;
        for (int source = 0; field >= 0 && source < rows_.size(); ++source) {
            const std::string_view text = bytes(source, field);
            if (numeric) {
                const QByteArrayView view(text.data(), qsizetype(text.size()));
                // The flag comes first in the pair, so an empty value sorts before -5 and is not
                // mixed up with 0.
                keys.numbers.emplace_back(!text.empty(), view.toDouble());
            } else {
                keys.texts.push_back(text);
            }
        }
        return [keys = std::move(keys)](int a, int b) {
            const size_t x = size_t(a), y = size_t(b);
            if (!keys.numbers.empty())
                return keys.numbers[x] < keys.numbers[y] ? -1 : keys.numbers[y] < keys.numbers[x] ? 1 : 0;
            return keys.texts.empty() ? 0 : keys.texts[x].compare(keys.texts[y]);
        };
    };
    emit layoutAboutToBeChanged();
    const int other = rows_.column(columns_[column].sorted);
    // A separate sort field counts as numeric until one of its values turns out not to be a
    // number; empty ones do not decide. As numbers 9 comes before 10, as text after it.
    bool isNumber = other >= 0 || columns_[column].format.type == Format::Number ||
                    columns_[column].format.type == Format::Minutes;
    for (int source = 0; other >= 0 && isNumber && source < rows_.size(); ++source)
        isNumber = bytes(source, other).empty() || db::Decimal::parse(bytes(source, other));
    const auto byColumn = compare(other >= 0 ? other : fields_.value(column, -1), isNumber);
    const auto byFirst = compare(first.isEmpty() ? -1 : rows_.column(first), false);
    // Starting from the order of the result makes equal rows fall back to that, not to the order
    // of an earlier sort.
    std::iota(order_.begin(), order_.end(), 0);
    std::stable_sort(order_.begin(), order_.end(), [&](int a, int b) {
        // The leading field ignores the direction and always rises, so its groups stay together
        // and in place while the rows within them turn round.
        if (const int leading = byFirst(a, b)) return leading < 0;
        const int result = byColumn(a, b);
        // Descending swaps the test instead of reversing the list, which keeps equal rows in the
        // order of the result here too.
        return order == Qt::AscendingOrder ? result < 0 : result > 0;
    });
    // Sorting may split or join groups, so all subtotals and repeats are worked out again.
    arrange();
    emit layoutChanged();
}

bool Model::isTicked(int line) const
{
    return isData(line) && ticked_[size_t(lines_[size_t(line)])];
}

void Model::tick(int line, bool on)
{
    if (!isData(line)) return;
    ticked_[size_t(lines_[size_t(line)])] = on;
    // Only the first column can hold the tick box, so only its cell is announced.
    emit dataChanged(index(line, 0), index(line, 0));
    emit ticksChanged();
}

void Model::tickAll(bool on)
{
    ticked_.assign(ticked_.size(), on);
    // Without lines there is no valid index to announce.
    if (!lines_.empty()) emit dataChanged(index(0, 0), index(rowCount() - 1, 0));
    emit ticksChanged();
}

QList<db::Row> Model::tickedRows() const
{
    // In the order shown and with replaced values, as both come from row().
    QList<db::Row> rows;
    for (int line = 0; line < rowCount(); ++line)
        if (isTicked(line)) rows += row(line);
    return rows;
}

// As one would type it: a number without commas, with all its places.
QString Model::typed(int line, int column) const
{
    const QString text = stored(line, column);
    // A number that cannot be read, an empty one for instance, is returned as it is stored.
    const auto number = format(line, column).type == Format::Number ? db::Decimal::parse(text) : std::nullopt;
    return number ? number->rounded(Format::typedPlaces).toString() : text;
}

QVariant Model::data(const QModelIndex& index, int role) const
{
    const int line = index.row(), column = index.column();
    const bool isTick = isTickable() && column == 0;
    switch (role) {
    case Qt::DisplayRole:
        // The box stands instead of a text on data lines, while a subtotal still shows its label
        // in that column.
        return isTick && isData(line) ? QVariant() : text(line, column);
    case Qt::EditRole:
        return isData(line) ? typed(line, column) : QVariant();
    case Qt::CheckStateRole:
        if (isTick && isData(line)) return isTicked(line) ? Qt::Checked : Qt::Unchecked;
        return {};
    case Qt::TextAlignmentRole: {
        // The label is centred over the columns it covers; the cells behind it follow their own
        // format.
        const bool isLabel = !isData(line) && labelSpan(line) > column;
        return int(Qt::AlignVCenter |
                   (isLabel ? Qt::AlignHCenter : format(index.row(), index.column()).alignment));
    }
    case Qt::BackgroundRole: {
        const QColor colour = style(line, column).background;
        return colour.isValid() ? colour : QVariant();
    }
    case Qt::ForegroundRole: {
        const QColor colour = style(line, column).text;
        return colour.isValid() ? colour : QVariant();
    }
    case Qt::FontRole:
        if (style(line, column).bold) {
            QFont font = QApplication::font();
            font.setBold(true);
            return font;
        }
        return {};
    case LabelRole: {
        const Code* code = codeAt(line, column);
        return code && code->colour.isValid() ? code->colour : QVariant();
    }
    default:
        return {};
    }
}

bool Model::setData(const QModelIndex& index, const QVariant& value, int role)
{
    if (role == Qt::CheckStateRole) {
        tick(index.row(), value.toInt() == Qt::Checked);
        return true;
    }
    // Without a handler in onEdit nothing can be changed, and subtotals never can.
    if (role != Qt::EditRole || !onEdit || !isData(index.row())) return false;
    QString text = value.toString();
    // An unchanged text counts as taken without calling onEdit, unless the column wants even that
    // confirmed.
    if (text == typed(index.row(), index.column()) && !columns_[index.column()].isConfirmable) return true;
    // Has to come before the number check, so that an emptied cell arrives there as 0.
    if (columns_[index.column()].isZeroWhenEmptied && text.trimmed().isEmpty()) text = "0";
    if (format(index.row(), index.column()).type == Format::Number) {
        const auto number = format(index.row(), index.column()).typedNumber(text);
        // Negative numbers need a signed column, and decimals one that is not whole. mistyped()
        // tells of this case alone, refused() of each text that was not taken.
        if (!number || (*number < 0 && !columns_[index.column()].isSigned) ||
            (number->scale() > 0 && columns_[index.column()].isWhole)) {
            emit mistyped();
            emit refused();
            return false;
        }
        // The handler gets the number in its plain form, however it was typed.
        text = number->toString();
    }
    ui::keepInput();
    // The model does not store the text itself: a new value shows once replaceRow() or setRows()
    // brings it.
    const bool isTaken = onEdit(index.row(), columns_[index.column()], text);
    if (!isTaken) emit refused();
    return isTaken;
}

Qt::ItemFlags Model::flags(const QModelIndex& index) const
{
    // Enabled but not selectable, so that a selection holds data lines only.
    if (!isData(index.row())) return Qt::ItemIsEnabled;
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    if (isTickable() && index.column() == 0) return flags | Qt::ItemIsUserCheckable;
    const Column& column = columns_[index.column()];
    // Without canEdit every data line of an editable column may be edited, as long as onEdit is
    // set.
    if (column.isEditable && onEdit && (!canEdit || canEdit(index.row(), column)))
        flags |= Qt::ItemIsEditable;
    return flags;
}

QVariant Model::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole) return {};
    // The raw caption, with the bars between its rows still in it.
    return columns_[section].caption;
}

} // namespace grid
