#pragma once
#include "ordering/orders/order_road.h"

#include "components/controls/key_pages.h"
#include "ordering/orders/entry/U_StoreBaljuForm.h"

class TouchForm : public OrderRoad {
  protected:
    explicit TouchForm(test::Scene* scene = &shared) : OrderRoad(scene) { orderElsewhere("T1"); }

    // Does something in the form that comes next, and leaves it.
    static void inForm(const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([act](QWidget& form) {
            const QString elsewhere = orderedElsewhere();
            act(form);
            EXPECT_EQ(orderedElsewhere(), elsewhere) << "another user's dialog";
            if (form.isVisible()) test::click(form, "BtnCancel");
        });
    }
    static void press(QWidget& form, const char* panel, const QString& text)
    {
        auto* keys = test::find<KeyPages>(form, panel);
        const auto index = std::ranges::find(keys->keys(), text, &KeyPages::Key::text) - keys->keys().begin();
        ASSERT_LT(index, keys->keys().size()) << qPrintable(text);
        const auto buttons = keys->findChildren<QAbstractButton*>(Qt::FindDirectChildrenOnly);
        while (keys->page() != index / buttons.size())
            keys->findChild<QAbstractButton*>(QString(panel).replace("Panel", "Left").prepend("Btn"))
                ->click();
        buttons[index % buttons.size()]->click();
    }
    static void touchRadish(QWidget& form)
    {
        press(form, "LargePanel", "채소");
        press(form, "MiddlePanel", "근채");
        press(form, "GoodsPanel", "무");
    }
    static QString quantities(QWidget& form)
    {
        return test::column(form, "DBAdvGrid1", "d_unit_qty").join(' ');
    }
};
