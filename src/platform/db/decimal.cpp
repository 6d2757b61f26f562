#include "platform/db/decimal.h"

#include <array>
#include <stdexcept>
#include <tuple>

namespace db {

namespace {

__extension__ using Wide = __int128;
constexpr int maxDigits = 38, maxWhole = 30; // sums of whole lists must fit

constexpr auto powers = [] {
    std::array<Wide, maxDigits + 1> result{};
    result[0] = 1;
    for (int i = 1; i <= maxDigits; ++i)
        result[i] = result[i - 1] * 10;
    return result;
}();

// What becomes too long by calculating loses its last digits behind the point.
void dropDigit(Wide& digits, int& scale)
{
    if (scale == 0) throw std::overflow_error("decimal overflow");
    digits /= 10;
    --scale;
}

template<class Char>
std::optional<std::pair<Wide, int>> read(const Char* at, const Char* end)
{
    auto isBlank = [](Char c) { return c == Char(' ') || c == Char('\t'); };
    while (at != end && isBlank(*at))
        ++at;
    while (at != end && isBlank(end[-1]))
        --end;
    bool negative = false;
    if (at != end && (*at == Char('-') || *at == Char('+'))) negative = *at++ == Char('-');
    Wide digits = 0;
    int scale = 0, count = 0;
    bool point = false;
    for (; at != end; ++at) {
        if (*at == Char('.') && !point) {
            point = true;
        } else if (*at >= Char('0') && *at <= Char('9')) {
            const int digit = int(*at) - '0';
            ++count;
            // More digits than fit: those behind the point are dropped, others make it no number.
            if (scale == maxDigits || digits > (powers[point ? maxDigits : maxWhole] - 1 - digit) / 10) {
                if (!point) return {};
                continue;
            }
            digits = digits * 10 + digit;
            if (point) ++scale;
        } else if (*at != Char(',') || point) {
            return {};
        }
    }
    if (count == 0) return {};
    while (scale > 0 && digits % 10 == 0) {
        digits /= 10;
        --scale;
    }
    return std::pair{negative ? -digits : digits, scale};
}

} // namespace

std::optional<Decimal> Decimal::parse(QStringView text)
{
    const auto result = read(text.utf16(), text.utf16() + text.size());
    if (!result) return {};
    return Decimal(result->first, result->second);
}

std::optional<Decimal> Decimal::parse(std::string_view text)
{
    const auto result = read(text.data(), text.data() + text.size());
    if (!result) return {};
    return Decimal(result->first, result->second);
}

QString Decimal::toString() const
{
    QString text;
    Wide rest = digits_ < 0 ? -digits_ : digits_;
    for (int i = 0; rest != 0 || i <= scale_; ++i) {
        if (i == scale_ && scale_ > 0) text.prepend(QLatin1Char('.'));
        text.prepend(QChar(ushort('0' + int(rest % 10))));
        rest /= 10;
    }
    if (digits_ < 0) text.prepend(QLatin1Char('-'));
    return text;
}

QString Decimal::toString(int places, Rounding rounding) const
{
    const Decimal value = places < 0 ? *this : rounded(places, rounding);
    QString text = value.toString();
    qsizetype point = text.indexOf(QLatin1Char('.'));
    if (places > 0) {
        if (point < 0) {
            point = text.size();
            text += QLatin1Char('.');
        }
        text += QString(places - (text.size() - point - 1), QLatin1Char('0'));
    }
    if (point < 0) point = text.size();
    const qsizetype first = text.startsWith(QLatin1Char('-')) ? 1 : 0;
    for (qsizetype at = point - 3; at > first; at -= 3)
        text.insert(at, QLatin1Char(','));
    return text;
}

double Decimal::toDouble() const
{
    // Both sides are exact, so the quotient is the nearest double.
    constexpr Digits exact = Digits(1) << 53;
    if (scale_ <= 22 && digits_ > -exact && digits_ < exact) return double(digits_) / double(powers[scale_]);
    return toString().toDouble();
}

qint64 Decimal::toInteger(Rounding rounding) const
{
    return qint64(rounded(0, rounding).digits_);
}

Decimal::Digits Decimal::scaledDown(Digits digits, Digits divisor, Rounding rounding)
{
    Digits quotient = digits / divisor;
    Digits rest = digits % divisor;
    const int sign = (digits < 0) != (divisor < 0) ? -1 : 1;
    if (rest < 0) rest = -rest;
    const Digits size = divisor < 0 ? -divisor : divisor;
    const Digits gap = size - rest;
    if (rounding == Rounding::HalfUp && rest >= gap) quotient += sign;
    if (rounding == Rounding::HalfEven && (rest > gap || (rest == gap && quotient % 2 != 0)))
        quotient += sign;
    return quotient;
}

Decimal Decimal::rounded(int places, Rounding rounding) const
{
    Decimal result = *this; // a sum may end in zeros
    if (scale_ > places) result = {scaledDown(digits_, powers[scale_ - places], rounding), places};
    while (result.scale_ > 0 && result.digits_ % 10 == 0) {
        result.digits_ /= 10;
        --result.scale_;
    }
    return result;
}

Decimal Decimal::divide(Decimal a, Decimal b, int places, Rounding rounding)
{
    if (b.isZero()) return {};
    const auto shift = [](Wide& number, int by, Wide& other) {
        for (; by > 0; --by)
            if (number < powers[maxDigits - 1] && number > -powers[maxDigits - 1])
                number *= 10;
            else
                other /= 10;
    };
    shift(a.digits_, places + b.scale_ - a.scale_, b.digits_);
    shift(b.digits_, a.scale_ - b.scale_ - places, a.digits_);
    if (b.isZero()) return {};
    Decimal result(scaledDown(a.digits_, b.digits_, rounding), places);
    while (result.scale_ > 0 && result.digits_ % 10 == 0) {
        result.digits_ /= 10;
        --result.scale_;
    }
    return result;
}

void Decimal::align(Decimal& a, Decimal& b)
{
    if (a.scale_ == b.scale_) return;
    const auto [shorter, longer] = a.scale_ < b.scale_ ? std::tie(a, b) : std::tie(b, a);
    Digits digits;
    while (__builtin_mul_overflow(shorter.digits_, powers[longer.scale_ - shorter.scale_], &digits))
        dropDigit(longer.digits_, longer.scale_);
    shorter = {digits, longer.scale_};
}

Decimal operator+(Decimal a, Decimal b)
{
    Decimal::align(a, b);
    Wide sum;
    while (__builtin_add_overflow(a.digits_, b.digits_, &sum)) {
        dropDigit(a.digits_, a.scale_);
        b.digits_ /= 10;
    }
    return {sum, a.scale_};
}

Decimal operator*(Decimal a, Decimal b)
{
    Wide product;
    while (a.scale_ + b.scale_ > maxDigits || __builtin_mul_overflow(a.digits_, b.digits_, &product)) {
        Decimal& longer = a.scale_ > b.scale_ ? a : b;
        dropDigit(longer.digits_, longer.scale_);
    }
    return {product, a.scale_ + b.scale_};
}

Decimal operator-(Decimal a)
{
    a.digits_ = -a.digits_;
    return a;
}

std::strong_ordering operator<=>(Decimal a, Decimal b)
{
    Decimal::align(a, b);
    return a.digits_ <=> b.digits_;
}

} // namespace db
