#include "common/dm.h"
#include "subjects/value_dialogs.h"
#include "support/windows.h"

#include <QAbstractSpinBox>
#include <QPushButton>
#include <QToolButton>

namespace {

// A box of "M" weighs three kilograms; "N" has no weight.
class ValueDialogs : public test::OneScreen<> {
  protected:
    ValueDialogs() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        tenant().script(R"(
            insert into ecm_jaje_master (franchise_idx, jaje_code, release_unit, weight_unit, release_weight, release_price2, buy_price1)
            values ('E', 'M', '포', 'g', 4, 1, 2), ('F', 'M', '박스', 'kg', 3, 10000, 7000), ('F', 'N', '박스', 'kg', 0, 10000, 7000))");
    }
};

} // namespace

TEST_F(ValueDialogs, AUnitIsChangedToAnotherIfTheMaterialHasAWeight)
{
    QString unit = "R";
    test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnUnit1"); });
    EXPECT_FALSE(ShowUnitPicker("F", "M", unit)) << "it has that unit already";
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::find<QPushButton>(dialog, "BtnUnit1")->text(), "박스");
        EXPECT_EQ(test::find<QPushButton>(dialog, "BtnUnit2")->text(), "kg");
        test::click(dialog, "BtnUnit2");
    });
    EXPECT_TRUE(ShowUnitPicker("F", "M", unit));
    EXPECT_EQ(unit, "W");
    EXPECT_FALSE(ShowUnitPicker("F", "N", unit));
    EXPECT_EQ(said(), "출고중량이 없는 자재는 단위를 바꿀 수 없습니다.");
}

TEST_F(ValueDialogs, APriceIsThatOfTheUnit)
{
    const auto price = [&](auto pick, const char* material, const char* unit, const char* button) {
        db::Decimal price = -1;
        test::inNextDialog([button](QWidget& dialog) { test::click(dialog, button); });
        EXPECT_TRUE(pick("F", material, unit, price));
        return price.toString();
    };
    EXPECT_EQ(price(ShowPricePicker, "M", "R", "BtnUnit2"), "10000");
    EXPECT_EQ(price(ShowPricePicker, "M", "W", "BtnUnit2"), "3333.33333333333333");
    EXPECT_EQ(price(ShowPricePicker, "N", "W", "BtnUnit2"), "0");
    EXPECT_EQ(price(ShowBuyPricePicker, "M", "W", "BtnUnit1"), "2333.33333333333333");
    EXPECT_EQ(price(ShowBuyPricePicker, "N", "W", "BtnUnit1"), "7000");
}

TEST_F(ValueDialogs, AQuantityIsAWholeNumberWithinItsLimits)
{
    int quantity = 12;
    test::inNextDialog([](QWidget& box) {
        for (const char* typed : {"0\n", "\n", "25\n", "-3\n", "1.5\n", " 11\n"})
            test::type(box, "EditQty", typed);
    });
    EXPECT_TRUE(InputQuantity(quantity, 1, 12));
    EXPECT_EQ(quantity, 11);
    EXPECT_EQ(messages.texts, QStringList(5, "수량을 확인해주십시오."));
}

TEST_F(ValueDialogs, WhatIsTypedBehindAnArrowReplacesTheQuantity)
{
    int quantity = 11;
    test::inNextDialog([](QWidget& box) {
        const auto* edit = test::find<QAbstractSpinBox>(box, "EditQty");
        test::type(box, "EditQty", "↓");
        EXPECT_EQ(edit->text(), "10");
        test::keys("7");
        EXPECT_EQ(edit->text(), "7");
        test::click(box, "bsSkinButton2");
    });
    EXPECT_FALSE(InputQuantity(quantity, 1, 12));
    EXPECT_EQ(quantity, 11);
}

TEST_F(ValueDialogs, ColoursHaveNumbers)
{
    const auto pick = [](int colour, const char* swatch, const char* button) {
        test::inNextDialog([&](QWidget& dialog) {
            QSet<QRgb> colours;
            for (const auto* each : dialog.findChildren<QToolButton*>())
                colours += each->icon().pixmap(30).toImage().pixel(15, 15);
            EXPECT_EQ(colours.size(), 11);
            if (swatch) test::click(dialog, swatch);
            test::click(dialog, button);
        });
        return ShowSeatColorPicker(colour);
    };
    EXPECT_EQ(pick(3, nullptr, "BtnSave"), 3);
    EXPECT_EQ(pick(3, "Color7", "BtnSave"), 7);
    EXPECT_EQ(pick(3, "Color7", "BtnClose"), -1);
    EXPECT_EQ(pick(-1, nullptr, "BtnSave"), -1);
}
