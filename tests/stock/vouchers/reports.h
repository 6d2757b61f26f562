#pragma once
#include "purchases.h"

// What was ordered, came and went back, by material.
class PurchaseReports : public Purchases {
  protected:
    static constexpr auto list = "AdvStringGrid8";

    QString shownIn(int line) const { return test::captioned(*screen, list, line).replace(today, "D"); }
    // What its last line adds up.
    QString sums()
    {
        screen->search();
        return shownIn(screen->grid().lineCount() - 1);
    }

    // 들마루농산 and 한아름축산 bring 돼지 앞다리살 and 누리된장, and get half of it back, 된장 for less;
    // more comes tomorrow. D1 throws away 돼지 목살 too.
    static void trade()
    {
        for (const QString key : {"P1", "P2", "P3"}) {
            add(key, "1", 14);
            add("R" + key, "4", 14);
        }
        tenant().exec("delete from erp_purchase_order_list where jaje_code not in ('10001', '10014')");
        add("D1", "5", 2);
        tenant().exec(R"(
            update erp_purchase_order_list
            set (jaje_qty, money_sum, tax_sum, total_sum) = (jaje_qty / 2, money_sum / 2, tax_sum / 2, total_sum / 2)
            where form_types = '4')");
        tenant().exec("update erp_purchase_order_list set release_price = 7000 where jaje_code = '10014' and "
                      "form_types = '4'");
        tenant().exec("update erp_purchase_order set note = '파손'");
        tenant().exec(
            "update erp_purchase_order set purchase_code = '002' where purchase_order_idx like '%P2'");
        move("A");
        tenant().exec(
            R"(update erp_purchase_order set balju_date = current_date + 1, ipgo_pre_date = current_date + 1
                     where purchase_order_idx like '%P3')");
    }
    // All has come, but of 된장 eight boxes in place of ten.
    static void receive()
    {
        tenant().exec(R"(
            update erp_purchase_order_list set (unit_qty, jaje_qty, money_sum, tax_sum, total_sum) = (8, 112, 304000, 30400, 334400)
            where form_types = '2' and jaje_code = '10014')");
        tenant().exec("update erp_purchase_order set jeonpyo_state = 'B' where form_types = '1'");
        tenant().exec("update erp_purchase_order set ipgo_pre_date = '2100-01-01'");
    }

    // 돼지 앞다리살, 차돌박이 and 누리된장 are ordered, sent back and thrown away today; 돼지 목살 on other
    // days and by another franchise.
    static void tradeOnOtherDaysToo()
    {
        for (const QString form : {"1", "4", "5"}) {
            add("V" + form, form, 14);
            for (const char* other : {"Yesterday", "Tomorrow", "Foreign"})
                add(other + form, form, 2);
        }
        test::asMaker(R"(
            delete from erp_purchase_order_list
            where jaje_code <> all(case when purchase_order_idx like 'V%' then array['10001', '10003', '10014'] else array['10002'] end);
            update erp_purchase_order set franchise_idx = 'FX' where purchase_order_idx like 'Foreign%')");
        move("A");
        test::asMaker(R"(
            update erp_purchase_order
            set (balju_date, ipgo_pre_date) = (select day, day from (select current_date + case when purchase_order_idx like 'Y%' then -1 else 1 end) d (day))
            where purchase_order_idx ~ '^[YT]')");
    }
    const QString beef = "차돌박이";
    // The names that are listed.
    QSet<QString> materials()
    {
        screen->search();
        QSet<QString> names;
        for (const db::Row& row : screen->grid().model().rows())
            names += row.text("jaje_name");
        return names;
    }
    // 소모품 has been stopped.
    void expectClasses(bool offersStopped)
    {
        SCOPED_TRACE(screen->objectName().toStdString());
        EXPECT_EQ(test::find<QComboBox>(*screen, "OptionJajePI1")->findText("소모품") >= 0, offersStopped);
        test::choose(*screen, "OptionJajePI1", "육류");
        EXPECT_EQ(materials(), QSet({pork, beef}));
        test::choose(*screen, "OptionJajePI2", "우육");
        EXPECT_EQ(materials(), QSet({beef}));
    }
};

using AllReports = PurchaseReports;
