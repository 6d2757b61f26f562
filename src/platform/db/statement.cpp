#include "platform/db/statement.h"

#include <stdexcept>

namespace db {

namespace {

bool isWord(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
}

struct Piece {
    QByteArray text; // SQL as it stands, or the name of a parameter
    bool isName;
};

// Skips quoted text, comments, casts (::) and array slices ([1:n]).
std::vector<Piece> split(const QByteArray& sql)
{
    std::vector<Piece> pieces;
    qsizetype from = 0, at = 0;
    const qsizetype size = sql.size();
    auto skipPast = [&](const QByteArray& end, qsizetype start) {
        const qsizetype found = sql.indexOf(end, start);
        at = found < 0 ? size : found + end.size();
    };
    while (at < size) {
        const char c = sql[at];
        const char next = at + 1 < size ? sql[at + 1] : '\0';
        if (c == '\'' || c == '"') {
            skipPast(QByteArray(1, c), at + 1);
        } else if (c == '-' && next == '-') {
            skipPast("\n", at);
        } else if (c == '/' && next == '*') {
            skipPast("*/", at + 2);
        } else if (c == '$' && (at == 0 || !isWord(sql[at - 1]))) {
            qsizetype end = at + 1;
            while (end < size && isWord(sql[end]))
                ++end;
            if (end < size && sql[end] == '$' && (end == at + 1 || !isdigit(uchar(sql[at + 1]))))
                skipPast(sql.mid(at, end - at + 1), end + 1);
            else
                ++at;
        } else if (c == ':' && next == ':') {
            at += 2;
        } else if (c == ':' && isWord(next) && !isdigit(uchar(next)) && (at == 0 || !isWord(sql[at - 1]))) {
            qsizetype end = at + 1;
            while (end < size && isWord(sql[end]))
                ++end;
            pieces.push_back({sql.mid(from, at - from), false});
            pieces.push_back({sql.mid(at + 1, end - at - 1), true});
            from = at = end;
        } else {
            ++at;
        }
    }
    pieces.push_back({sql.mid(from), false});
    return pieces;
}

QByteArray written(const Name& name)
{
    QByteArray text;
    for (const QString& part : name.path)
        text += (text.isEmpty() ? "" : ".") + quotedIdentifier(part);
    if (name.order == Order::Descending) text += " desc nulls last";
    if (name.order == Order::Ascending) text += " asc nulls first";
    return text;
}

} // namespace

QByteArray quotedIdentifier(const QString& name)
{
    return '"' + name.toUtf8().replace('"', "\"\"") + '"';
}

BoundStatement bind(const QByteArray& sql, const Params& params, const ValueSource& known)
{
    BoundStatement result;
    result.sql.reserve(sql.size());
    QHash<QByteArray, int> numbers;
    for (const Piece& piece : split(sql)) {
        if (!piece.isName) {
            result.sql += piece.text;
            continue;
        }
        int& number = numbers[piece.text];
        if (number == 0) {
            const auto param = std::ranges::find(params, piece.text, &Param::name);
            const std::optional<Value> value = param != params.end() ? param->value
                                               : known               ? known(piece.text)
                                                                     : std::nullopt;
            if (!value) throw std::logic_error("statement parameter not given: " + piece.text.toStdString());
            if (value->name()) {
                result.sql += written(*value->name());
                continue;
            }
            result.values.push_back(*value);
            number = int(result.values.size());
        }
        result.sql += '$' + QByteArray::number(number);
    }
    for (const Param& param : params)
        if (!numbers.contains(param.name))
            throw std::logic_error("statement does not use parameter: " + param.name.toStdString());
    return result;
}

QList<QByteArray> parameterNames(const QByteArray& sql)
{
    QList<QByteArray> names;
    for (const Piece& piece : split(sql))
        if (piece.isName && !names.contains(piece.text)) names.append(piece.text);
    return names;
}

} // namespace db
