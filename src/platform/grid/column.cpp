#include "platform/grid/column.h"

#include "platform/ui/typing.h"

#include <QRegularExpression>

namespace grid {

std::optional<db::Decimal> Format::typedNumber(const QString& text) const
{
    if (zeroIsEmpty && text.trimmed().isEmpty()) return db::Decimal();
    constexpr int tooLarge = 1'000'000'000;
    const auto number = ui::typedNumber(QString(text).remove(QString::fromUtf8(suffix)));
    const bool fits = number && number->scale() <= typedPlaces && *number<tooLarge&& * number> - tooLarge;
    return fits ? number : std::nullopt;
}

QString Format::text(const db::Decimal& number) const
{
    if (zeroIsEmpty && number.isZero()) return {};
    if (type == Minutes)
        return QString("%1시간 %2분").arg(number.toInteger() / 60).arg(number.toInteger() % 60);
    const db::Decimal rounded = number.rounded(mostPlaces);
    return rounded.toString(std::max(fewestPlaces, rounded.scale())) + QString::fromUtf8(suffix);
}

QString Format::text(const QString& stored) const
{
    if (stored.isEmpty()) return {};
    switch (type) {
    case Number:
    case Minutes:
        if (const auto number = db::Decimal::parse(stored)) return text(*number);
        return stored;
    case Date:
        if (stored.size() == 8 && !stored.contains('-'))
            return QStringList{stored.left(4), stored.mid(4, 2), stored.mid(6)}.join('-');
        return stored.left(10);
    case Time:
        return stored.left(19).replace('T', ' ');
    case Words:
        break;
    }
    return stored;
}

QString expand(const QString& pattern, const std::function<std::optional<QString>(const QByteArray&)>& word)
{
    static const QRegularExpression names(R"(%(\w+)%)");
    QString text;
    qsizetype done = 0;
    for (const QRegularExpressionMatch& name : names.globalMatch(pattern)) {
        text += pattern.mid(done, name.capturedStart() - done);
        text += word(name.captured(1).toUtf8()).value_or(name.captured());
        done = name.capturedEnd();
    }
    return text + pattern.mid(done);
}

QString expand(const QString& pattern, const db::Row& row)
{
    return expand(pattern, [&](const QByteArray& name) {
        return row.has(name) ? std::optional(row.text(name)) : std::nullopt;
    });
}

bool areAlike(const Columns& some, const Columns& others)
{
    return std::equal(
        some.begin(), some.end(), others.begin(), others.end(),
        [](const Column& a, const Column& b) { return a.field == b.field && a.caption == b.caption; });
}

} // namespace grid
