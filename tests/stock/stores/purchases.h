#pragma once
#include "fixture.h"

// 강남점 orders from its own suppliers, receives what comes, and sends back what is spoilt.
class Purchases : public StoreStock {
  protected:
    struct Line {
        QString material, quantity, price = {};
    };

    // Adds materials to the order or return in an editor.
    void pick(const QWidget& editor, const QList<Line>& lines)
    {
        test::inNextDialog([&](QWidget& picker) {
            for (const Line& line : lines) {
                const int at = test::lineOf(picker, line.material);
                test::typeCell(picker, first, at, "qty", line.quantity);
                if (!line.price.isEmpty()) test::typeCell(picker, first, at, "purchase_money", line.price);
                press("BtnOK", &picker);
            }
        });
        press("BtnInsert", &editor);
    }
    // Enters an order or return and leaves its list open on it.
    QString enter(void (*list)(), const QString& supplier, const QList<Line>& lines,
                  const char* last = "BtnSave")
    {
        open(list);
        test::inNextDialog([&](QWidget& editor) {
            test::type(editor, "EditComName", supplier + "\n");
            pick(editor, lines);
            EXPECT_EQ(press(last, &editor), "");
        });
        command(Tool::New);
        EXPECT_EQ(said(), "");
        return screen->grid().currentRow().value().text("voucher");
    }
    QString ordered(const QList<Line>& lines, const QString& supplier = "새벽")
    {
        return enter(ShowOrderInMasterForm, supplier, lines);
    }
    void goTo(void (*list)(), const QString& voucher)
    {
        open(list);
        screen->grid().goTo(lineOf(voucher));
    }
    // So much of its first line has come so many days ago.
    void receive(const QString& order, const QString& quantity, int daysAgo = 0,
                 const char* button = "BtnInsert")
    {
        goTo(ShowStockInMasterForm, order);
        test::inNextDialog([&](QWidget& editor) {
            test::find<QDateEdit>(editor, "EditInDT")->setDate(QDate::currentDate().addDays(-daysAgo));
            test::type(editor, "EditBigo", quantity + " 도착");
            test::typeCell(editor, work, 0, "work_quamtity", quantity);
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
        press(button);
    }
    void changeReceipt(const QString& order, const QString& quantity, int daysAgo = 0)
    {
        receive(order, quantity, daysAgo, "BtnEdit");
    }
    // What is still missing of an order comes too.
    void receiveLate(const QString& order, const QString& quantity)
    {
        open(ShowYetStockInForm);
        ASSERT_TRUE(screen->grid().goTo({{"yet_statement_cd", order}}));
        test::typeCell(*screen, first, screen->grid().currentLine(), "yet_new_c_quamtity", quantity);
        EXPECT_EQ(press("BtnEdit"), "");
    }

    // The row on which the list stands.
    QString current() const { return test::captioned(*screen, first, screen->grid().currentLine()); }
    // The header of an editor, without the keys that no user sees.
    static QString header(const QWidget& editor) { return test::captioned(editor).section("| ", 0, 0); }
    // All lines of an editor or list.
    static QString captionedLines(const QWidget& window, const char* grid)
    {
        QStringList lines;
        for (int i = 0; i < test::gridOf(window, grid).lineCount(); ++i)
            lines += test::captioned(window, grid, i);
        return lines.join('\n');
    }

    // The stock of 대파 in the three windows that show it, and as "현재고".
    QList<int> leeksEverywhere()
    {
        QList<int> found{stock("대파")};
        for (const auto& [show, field] : {std::pair(&ShowNowMaterialSearchForm, "mat_quamtity"),
                                          std::pair(&ShowCollectpayDaySearchForm, "last_qty"),
                                          std::pair(&ShowMaterialManagementForm, "mat_quamtity")}) {
            open(show);
            screen->search();
            found += int(figure("대파", field).toInteger());
        }
        return found;
    }
    // What has moved the stock of 대파.
    QString history(const QString& voucher) const
    {
        return ask(
            "select string_agg(concat(mana_division, mana_rev_quamtity::integer), ' ' order by mana_cd) from "
            "erp_material_management where store_idx = :store and mana_mat_cd = '0001' and mana_bigo like '" +
            voucher.toUtf8() + "%'");
    }
    // On which day so much of 대파 has come ("ipgo_qty") or gone back ("return_qty").
    QString leeksByDay(const QByteArray& column) const
    {
        return ask(
            "select string_agg(concat(current_date - base_day, ':', " + column +
            "::integer), ' ' order by base_day) from erp_material_day_sum where store_idx = :store and "
            "mat_in_cd = '0001' and " +
            column + " <> 0");
    }
    // What 한길주방 has asked for 주방세제.
    QString soapPrices() const
    {
        return ask(
            "select string_agg(mc_mat_pu_cost::integer::text, ' ' order by mc_acc_cd) from "
            "erp_material_cost_input where store_idx = :store and mc_mat_cd = '0004' and mc_com_cd = '0002'");
    }
    // What is still to come of an order.
    QString missing(const QString& order) const
    {
        return ask("select string_agg(concat(yet_state, yet_c_quamtity::integer), ' ') from "
                   "erp_yet_stockin_client where yet_or_statement_cd = '" +
                   order.toUtf8() + "'");
    }
};
