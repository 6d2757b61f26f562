#include "platform/db/decimal.h"

#include <gtest/gtest.h>

using db::Decimal;
using db::Rounding;

static Decimal number(const char* text)
{
    return Decimal::parse(QString::fromUtf8(text)).value();
}

TEST(Decimal, ReadsAndWritesExactly)
{
    const std::pair<const char*, const char*> cases[] = {
        {"0", "0"},
        {"-0.05", "-0.05"},
        {"1,234,567.50", "1234567.5"},
        {" 12 ", "12"},
        {".5", "0.5"},
        {"12345678901234567890123456789.123", "12345678901234567890123456789.123"}};
    for (const auto& [text, written] : cases)
        EXPECT_EQ(number(text).toString().toStdString(), written);
    for (const char* text : {"", "-", "1.2.3", "12a", "1e5", "1.5,0"})
        EXPECT_FALSE(Decimal::parse(QString::fromUtf8(text))) << text;
}

TEST(Decimal, CalculatesWithoutLoss)
{
    EXPECT_EQ(number("0.1") + number("0.2"), number("0.3"));
    EXPECT_EQ(number("1100") - number("0.01"), number("1099.99"));
    EXPECT_EQ(number("12.5") * number("-4"), Decimal(-50));
    EXPECT_EQ(Decimal::divide(1100, number("1.1"), 4), Decimal(1000));
    EXPECT_EQ(Decimal::divide(5, 0, 2), Decimal(0));
    EXPECT_LT(number("-1.5"), number("-1.49"));
}

TEST(Decimal, CalculatesBesideNumbersOfAnyLength)
{
    const Decimal large = number("-999999999999999999999999999999.25"), half = number("0.5"),
                  tiny = number("0." + QByteArray(60, '0') + "1"), third = number("0." + QByteArray(38, '3'));
    EXPECT_FALSE(Decimal::parse('1' + std::string(30, '0')));
    EXPECT_EQ(tiny, Decimal(0));
    EXPECT_LT(large, half);
    EXPECT_GT(third, tiny);
    EXPECT_EQ((large + third - large).rounded(2), number("0.33"));
    EXPECT_EQ((large * 100 + large).rounded(0).toString(), "-100999999999999999999999999999924");
    EXPECT_EQ((third * third).rounded(4), number("0.1111"));
    EXPECT_EQ(Decimal::divide(half, third, 4), number("1.5"));
    EXPECT_EQ(Decimal::divide(large, third, 0).toString().size(), 32);
    EXPECT_EQ(Decimal::divide(third, large, 4), Decimal(0));
}

TEST(Decimal, RoundsInThreeWays)
{
    struct {
        const char* value;
        int up, even, cut;
    } cases[] = {
        {"2.5", 3, 2, 2}, {"-2.5", -3, -2, -2}, {"3.5", 4, 4, 3}, {"2.51", 3, 3, 2}, {"-0.4", 0, 0, 0}};
    for (const auto& c : cases) {
        EXPECT_EQ(number(c.value).rounded(0, Rounding::HalfUp), c.up) << c.value;
        EXPECT_EQ(number(c.value).rounded(0, Rounding::HalfEven), c.even) << c.value;
        EXPECT_EQ(number(c.value).rounded(0, Rounding::Cut), c.cut) << c.value;
    }
    EXPECT_EQ((number("2.25") + number("0.75")).rounded(3).toString(), "3");
}

TEST(Decimal, ShowsThousands)
{
    EXPECT_EQ(number("-1234567.891").toString(2), "-1,234,567.89");
    EXPECT_EQ(number("-123").toString(0), "-123");
    EXPECT_EQ(number("1000").toString(2), "1,000.00");
}
