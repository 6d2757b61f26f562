#include "platform/grid/across.h"

#include <QSet>
#include <unordered_map>

namespace grid {

namespace {

struct Head {
    db::Row row;
    QByteArray suffix; // of its fields
};

std::string_view bytesOf(const db::Rows& rows, int row, int column)
{
    return column < 0 ? std::string_view() : rows.bytes(row, column);
}

bool isBefore(const db::Row& a, const db::Row& b, const QList<QByteArray>& fields)
{
    // Numbers stand before words.
    const auto rank = [](const QString& text) {
        const auto number = db::Decimal::parse(text);
        return std::tuple(!number, number.value_or(0), text);
    };
    for (const QByteArray& field : fields)
        if (a.text(field) != b.text(field)) return rank(a.text(field)) < rank(b.text(field));
    return false;
}

QList<Head> headsOf(const Across& across, const db::Rows& rows, const db::Rows& given)
{
    std::unordered_map<std::string_view, bool> seen;
    const auto firstOfEach = [&](const db::Rows& from) {
        QList<db::Row> firsts;
        const int by = from.column(across.by);
        for (int row = 0; row < from.size(); ++row)
            if (const auto value = bytesOf(from, row, by); !value.empty() && seen.emplace(value, true).second)
                firsts += from[row];
        return firsts;
    };
    const QList<db::Row> fixed = firstOfEach(given);
    QList<db::Row> found = firstOfEach(rows);
    QList<QByteArray> order = across.order;
    order += across.by;
    std::ranges::sort(found, [&](const db::Row& a, const db::Row& b) { return isBefore(a, b, order); });

    QList<Head> heads;
    QSet<QByteArray> taken;
    for (const db::Row& row : fixed + found) {
        QByteArray suffix = '@' + row.text(across.by).toUtf8();
        while (taken.contains(suffix.toLower())) // names of fields know no case, codes do
            suffix.prepend('\'');
        taken += suffix.toLower();
        heads += {row, suffix};
    }
    return heads;
}

Columns columnsUnder(const QString& caption, Columns values, const QByteArray& suffix)
{
    const Columns plain = values;
    for (Column& column : values) {
        column.caption = column.caption.isEmpty() ? caption : caption + '|' + column.caption;
        for (QByteArray* field :
             {&column.field, &column.summed, &column.sorted, &column.ratioOf.first, &column.ratioOf.second})
            if (std::ranges::find(plain, *field, &Column::field) != plain.end()) *field += suffix;
    }
    return values;
}

QString captionOf(const Across& across, const db::Row& head)
{
    QStringList rows = across.caption.split('|');
    for (QString& row : rows)
        row = expand(row, head).replace('|', '/');
    return rows.join('|');
}

void add(QString& cell, const QString& value, const Column& column)
{
    if (cell.isEmpty())
        cell = value;
    else if (const auto number = db::Decimal::parse(value); number && column.format.type == Format::Number)
        cell = (db::Decimal::parse(cell).value_or(0) + *number).toString();
}

} // namespace

QString headOf(const QByteArray& field)
{
    return QString::fromUtf8(field).section('@', 1);
}

CrossTable crossed(const Across& across, const db::Rows& rows, const QList<QByteArray>& key,
                   const db::Rows& given)
{
    CrossTable table;
    QStringList names;
    for (int column = 0; column < rows.columns(); ++column)
        names += rows.name(column);
    std::unordered_map<std::string, qsizetype> firstCells;
    for (const Head& head : headsOf(across, rows, given)) {
        firstCells[head.row.text(across.by).toStdString()] = names.size();
        for (const Column& column : columnsUnder(captionOf(across, head.row), across.values, head.suffix)) {
            table.columns += column;
            if (across.style)
                table.columns.last().styled([style = across.style, field = column.field](const db::Row& row) {
                    return style(row, field);
                });
            names += QString::fromUtf8(column.field);
        }
    }
    const bool hasOnlyLabels = !rows.isEmpty() && firstCells.empty() && !across.zeroes;
    if (!across.total.isEmpty() && !hasOnlyLabels)
        for (Column column : columnsUnder(across.total, across.values, {}))
            table.columns += column.style ? column : column.styled([](auto&) { return Style{.bold = true}; });
    if (rows.columns() == 0) return table;

    const int by = rows.column(across.by);
    QList<int> keys, values;
    for (const QByteArray& field : key)
        keys += rows.column(field);
    for (const Column& column : across.values)
        values += rows.column(column.field);
    keys.removeIf([&](int field) { return values.contains(field); });

    QList<QStringList> lines;
    std::unordered_map<std::string, qsizetype> places;
    for (int row = 0; row < rows.size(); ++row) {
        std::string identity;
        for (const int field : keys)
            (identity += bytesOf(rows, row, field)) += '\0';
        const auto [place, isNew] = places.emplace(identity, lines.size());
        if (isNew) {
            QStringList& line = lines.emplaceBack(names.size());
            for (int field = 0; field < rows.columns(); ++field)
                if (field != by && !values.contains(field)) line[field] = rows.text(row, field);
        }
        const auto first = firstCells.find(std::string(bytesOf(rows, row, by)));
        if (first == firstCells.end()) continue;
        QStringList& line = lines[place->second];
        for (int i = 0; i < values.size(); ++i) {
            if (values[i] < 0) continue;
            const QString value = rows.text(row, values[i]);
            add(line[first->second + i], value, across.values[i]);
            add(line[values[i]], value, across.values[i]);
        }
    }

    for (int i = 0; i < values.size(); ++i) {
        const Column& column = across.values[i];
        if (values[i] < 0 || column.format.type != Format::Number) continue;
        const int dividend = rows.column(column.ratioOf.first), divisor = rows.column(column.ratioOf.second);
        for (QStringList& line : lines) {
            const auto number = [&](int field) { return db::Decimal::parse(line[field]).value_or(0); };
            if (dividend >= 0 && divisor >= 0 && !number(divisor).isZero())
                line[values[i]] = db::Decimal::divide(number(dividend) * column.ratioFactor, number(divisor),
                                                      column.format.mostPlaces)
                                      .toString();
            if (!across.zeroes) continue;
            if (line[values[i]].isEmpty()) line[values[i]] = QStringLiteral("0");
            for (qsizetype cell = rows.columns() + i; cell < line.size(); cell += values.size())
                if (line[cell].isEmpty()) line[cell] = QStringLiteral("0");
        }
    }
    table.rows = db::Rows::of(names, lines);
    return table;
}

} // namespace grid
