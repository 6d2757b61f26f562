#pragma once
#include "common/dm.h"
#include "screen/reports/report.h"
#include "stock/stores/screens.h"
#include "support/captions.h"
#include "support/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QDateEdit>

// 강남점 at work, with one window at a time.
class StoreStock : public test::OneReport {
  protected:
    StoreStock() : OneScreen("STORE1", {1200, 700}, &test::sharedDemo) { elsewhere(); }
    void TearDown() override
    {
        OneScreen::TearDown();
        if (tenant().isOpen()) { // the test may have lost it
            EXPECT_EQ(rowsElsewhere(), elsewhere()) << "written in another store";
        }
    }

    static QString line(const QWidget& window, const char* name, int line)
    {
        return test::cells(window, name, line).join('|');
    }
    static QString table(const QWidget& window, const char* name)
    {
        const grid::Grid& grid = test::gridOf(window, name);
        QStringList lines;
        for (int i = 0; i < grid.lineCount(); ++i)
            lines += line(window, name, i);
        if (grid.hasFooter()) lines += line(window, name, -1);
        return lines.join('\n');
    }
    static QString day(int ago) { return QDate::currentDate().addDays(-ago).toString(Qt::ISODate); }
    QString shown(const QString& material, const char* field, const char* grid = first) const
    {
        return test::cell(*screen, grid, lineOf(material, grid), field);
    }
    db::Decimal figure(const QString& material, const char* field) const
    {
        return db::Decimal::parse(shown(material, field)).value_or(0);
    }
    // The statement may ask for 강남점 as `:store`.
    QString ask(const QByteArray& statement) const { return test::ask(statement, {{"store", store}}); }
    // All that a table holds of a voucher "V".
    QString stored(const QByteArray& table, const QString& voucher) const
    {
        return ask("select string_agg(r::text, ' ' order by r::text) from " + table +
                   " r where r::text like '%" + voucher.toUtf8() + "%'")
            .replace(voucher, "V")
            .remove(store + ',');
    }
    int stock(const QString& material, const QString& of = {}) const
    {
        return test::ask(
                   "select coalesce(mat_quamtity, 0)::integer from store_material where store_idx = :store "
                   "and mat_in_name = :name",
                   {{"store", of.isEmpty() ? store : of}, {"name", material}})
            .toInt();
    }
    QByteArray forRival(QByteArray statement) const
    {
        return statement.replace(":store", '\'' + store.toUtf8() + '\'');
    }

    // What a box offers, but for "선택".
    static QString choices(const QWidget& window, const char* box)
    {
        const auto* combo = test::find<QComboBox>(window, box);
        QStringList texts;
        for (int i = 1; i < combo->count(); ++i)
            texts += combo->itemText(i);
        return texts.join(' ');
    }
    struct Left {
        const char *control, *text, *names;
    };
    // Filters with what is typed or chosen there, and the materials or goods that are left. Choices stay.
    void expectLeft(const QWidget& window, const char* search, const char* grid, const QList<Left>& filters,
                    const char* field = "mat_in_name")
    {
        for (const auto& [control, text, names] : filters) {
            const bool isChosen = window.findChild<QComboBox*>(control);
            isChosen ? test::choose(window, control, text) : test::type(window, control, text);
            press(search, &window);
            EXPECT_EQ(test::column(window, grid, field).join(' '), names) << control << ' ' << text;
            if (!isChosen) test::type(window, control, "");
        }
    }
    // 병맥주 has no middle class any more, and 사이다 no small one.
    void classifyDrinks() const
    {
        tenant().exec(
            "update erp_material_input set mat_in_class_m1_cd = '0000' where mat_in_name = '병맥주'");
        tenant().exec("update erp_material_input set mat_in_class_s1_cd = '0000' where mat_in_name in "
                      "('병맥주', '사이다')");
    }
    // Another 소주, with a unit or tax kind that doesn't exist.
    void addUnlisted(const QString& column) const
    {
        tenant().exec(R"(
            insert into erp_material_input
            select (jsonb_populate_record(m, jsonb_build_object('mat_in_cd', :column::text, :column::text, '99'))).*
            from erp_material_input m where store_idx = :store and mat_in_cd = '0101')",
                      {{"store", store}, {"column", column}});
    }

    static constexpr auto first = "DBAdvGrid1", second = "DBAdvGrid2", work = "GridWorkClient";
    const QString store = GetStoreIdx();

  private:
    // What 분당점 has, a line for each table. No test means it.
    static QString rowsElsewhere()
    {
        QByteArrayList tables;
        for (const QByteArray table :
             {"order_in_master", "order_in_client", "stockin_master", "stockin_client", "return_in_master",
              "return_in_client", "yet_stockin_client", "material_day_sum", "material_class_input",
              "material_cost_input", "recipe_input"})
            tables += "select concat('" + table + " ', count(*), ' ', sum(hashtext(r::text))) from erp_" +
                      table + " r where store_idx = 'I24010200003'";
        return tenant().value("select string_agg(concat, '\n') from (" + tables.join(" union all ") + ") s");
    }

    // Before the first test, as before any other.
    static const QString& elsewhere()
    {
        static const QString rows = rowsElsewhere();
        return rows;
    }
};
