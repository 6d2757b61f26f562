#pragma once
#include "ordering/orders/order_road.h"

#include "common/options.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"

#include <QComboBox>

using namespace ordering::orders;

// Orders of the demo chain's stores.
class OrderEntry : public test::OneReport {
  protected:
    OrderEntry() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        BaljuShowMoneyFranchiseOption.set(0);
        tenant().script(R"(
            create temp table test_material as
            select franchise_idx, jaje_code, jaje_name from ecm_jaje_master where franchise_idx = 'F11062000001';
            insert into erp_store_balju (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date,
                                         chulgo_date, note, center_code, baesong_idx, group_idx, total_sum)
            values ('V1', 'V1', 'I24010200001', 'Y', 'A', '2024-06-03 10:20:30', '2024-06-04', '문 앞', '001', '001', 'G0', 1);
            insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty,
                                              release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum)
            select 'L' || i, 'V1', jaje_code, 'R', 1, release_weight, 1000, '0', 70, 50, 1000, 100, 1100
            from (values (1, '누리된장'), (2, '무'), (3, '깐마늘')) l (i, name)
            join ecm_jaje_master on jaje_name = name and franchise_idx = 'F11062000001')");
        orderElsewhere("V1");
    }

    // Opens the dialog, lets `act` work in it and closes it; returns the key of what was saved.
    QString open(const Entry& entry, const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([&](QWidget& dialog) {
            act(dialog);
            if (dialog.isVisible()) test::click(dialog, "BtnCancel");
        });
        const QString elsewhere = orderedElsewhere(), saved = ShowStoreBaljuRegisterDialog(nullptr, entry);
        EXPECT_EQ(orderedElsewhere(), elsewhere) << "another user's dialog";
        EXPECT_EQ(ask("select count(*) from erp_store_balju_list_temp where group_temp_idx <> 'ANOTHER'"),
                  "0");
        return saved;
    }
    QString edit(const std::function<void(QWidget&)>& act) { return open({.voucher = "V1"}, act); }
    static void type(QWidget& dialog, const char* material, const char* field, const char* text)
    {
        test::typeCell(dialog, "DBAdvGrid1", test::lineOf(dialog, material), field, text);
    }
    // Adds one unit of each material.
    static void add(QWidget& dialog, const QList<const char*>& materials)
    {
        const auto waiting = test::whenDialogOpens([&](QWidget& picker) {
            for (const char* material : materials)
                type(picker, material, "unit_qty", "1");
            test::click(picker, "BtnSave");
            test::click(picker, "BtnClose");
        });
        test::click(dialog, "BtnInsert");
        delete waiting;
    }
    // The headers that lines belong to, with their lines.
    static QString orders(const char* condition = "balju_idx = 'V1'")
    {
        return ask(QByteArray(R"(
            select string_agg(concat_ws(' ', o.jeonpyo_state, o.note, o.chulgo_date, round(o.total_sum), lines), '; ' order by lines)
            from erp_store_balju o
            join (select balju_idx, string_agg(concat_ws(' ', jaje_name, trim_scale(unit_qty), unit_gubun), ', ' order by jaje_name, unit_gubun) as lines
                  from erp_store_balju_list join test_material using (jaje_code) group by balju_idx) l using (balju_idx)
            where )") +
                   condition);
    }
    static constexpr auto untouched = "Y 문 앞 2024-06-04 1 깐마늘 1 R, 누리된장 1 R, 무 1 R";
};

using EntryOfOneChain = OrderEntry;
