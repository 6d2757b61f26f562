#pragma once
#include <compare>
#include <QMetaType>
#include <QString>
#include <string_view>

namespace db {

enum class Rounding { HalfUp, HalfEven, Cut };

// An exact decimal number of up to 38 digits: money, prices, quantities and rates.
class Decimal {
  public:
    Decimal() = default;
    Decimal(int value) : digits_(value) {}
    Decimal(qint64 value) : digits_(value) {}

    // Reads "-1234.50"; thousands commas and blanks around are allowed.
    static std::optional<Decimal> parse(QStringView text);
    static std::optional<Decimal> parse(std::string_view text);

    QString toString() const;
    // "1,234.5": with thousands commas and exactly `places` digits behind the point; -1 keeps them.
    QString toString(int places, Rounding rounding = Rounding::HalfUp) const;
    double toDouble() const;
    qint64 toInteger(Rounding rounding = Rounding::Cut) const;

    Decimal rounded(int places, Rounding rounding = Rounding::HalfUp) const;
    bool isZero() const { return digits_ == 0; }
    int scale() const { return scale_; }

    // The quotient with `places` digits behind the point; 0 when the divisor is 0.
    static Decimal divide(Decimal a, Decimal b, int places, Rounding rounding = Rounding::HalfUp);

    friend Decimal operator+(Decimal a, Decimal b);
    friend Decimal operator-(Decimal a, Decimal b) { return a + -b; }
    friend Decimal operator*(Decimal a, Decimal b);
    friend Decimal operator-(Decimal a);
    Decimal& operator+=(Decimal other) { return *this = *this + other; }
    Decimal& operator-=(Decimal other) { return *this = *this - other; }
    friend std::strong_ordering operator<=>(Decimal a, Decimal b);
    friend bool operator==(Decimal a, Decimal b) { return (a <=> b) == 0; }

  private:
    __extension__ using Digits = __int128;
    Decimal(Digits digits, int scale) : digits_(digits), scale_(scale) {}
    static void align(Decimal& a, Decimal& b);
    static Digits scaledDown(Digits digits, Digits divisor, Rounding rounding);

    Digits digits_ = 0;
    int scale_ = 0;
};

} // namespace db

Q_DECLARE_METATYPE(db::Decimal)
