/*
 * Gives the order tests their data, their way to the screens and readers that turn grids, tables
 * and workbooks into short strings. The shared scene is filled by setOut(), and the fixture points
 * the program's folder at a temporary one. A test then opens a form through open() or list(), acts
 * on it with goTo() and tick(), and reads the result from the grid, the database or an exported
 * file. orderElsewhere() and orderedElsewhere() work as a pair around such actions, to show that
 * the rows of another dialog stay untouched.
 */
#pragma once
#include "common/dm.h"
#include "ordering/orders/screens.h"
#include "platform/office/reader.h"
#include "screen/reports/report.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QCheckBox>
#include <QDateEdit>
#include <QTemporaryDir>

// A line of a list as it reads, without the columns that nobody sees.
inline QString line(const QWidget& window, const char* grid, int line = 0)
{
    // Empty cells keep their place between the bars, so callers can pick fields by number. A line
    // that does not exist gives an empty string.
    const grid::Model& model = test::gridOf(window, grid).model();
    QStringList cells;
    for (int column = 0; model.isData(line) && column < model.columnCount(); ++column)
        if (!model.columns()[column].isHidden) cells += model.text(line, column);
    return cells.join('|');
}

// What stands below the list.
inline QString sums(const QWidget& window, const char* grid)
{
    // Unlike in line(), columns without a sum leave no empty field, so the position says nothing
    // about the column.
    const grid::Model& model = test::gridOf(window, grid).model();
    QStringList cells;
    for (int column = 0; column < model.columnCount(); ++column)
        if (const QString sum = model.footerText(column); !sum.isEmpty() && !model.columns()[column].isHidden)
            cells += sum;
    return cells.join('|');
}

// The captions of its coloured cells.
inline QString marked(const QWidget& window, const char* grid, int line)
{
    // A cell counts as coloured when the model returns a valid background for it; hidden columns
    // are looked at too.
    const grid::Model& model = test::gridOf(window, grid).model();
    QStringList captions;
    for (int column = 0; column < model.columnCount(); ++column)
        if (model.index(line, column).data(Qt::BackgroundRole).isValid())
            captions += model.columns()[column].caption;
    return captions.join(' ');
}

// Meanwhile another user has the same goods in a dialog, or the same order.
inline void orderElsewhere(const QString& order = {})
{
    // The rows carry striking values under the group ANOTHER: 70 units at 7 make 490, with tax 49
    // a total of 539. If a dialog under test mixed them with its own, its names, prices or sums
    // would change. 무 alone keeps its regular price in the goods table.
    tenant().script(R"(
        insert into erp_jaje_master_temp
            (group_temp_idx, jaje_code, franchise_idx, brand_idx, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, jaje_name, release_price,
             tax_sw, unit_gubun, unit_qty, jaje_qty)
        select 'ANOTHER', jaje_code, franchise_idx, brand_idx, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, 'ANOTHER',
               case jaje_name when '무' then release_price1 else 7 end, '0', 'R', 70, 700
        from ecm_jaje_master join ecm_jaje_pi_1 using (franchise_idx, jaje_l1_cd) where jaje_name in ('무', '누리된장', '쌈채소 모둠');
        insert into erp_store_balju_list_temp
            (group_temp_idx, balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
             money_sum, tax_sum, total_sum, deleting_yn, center_code, baesong_idx, franchise_idx, royalty_idx)
        select 'ANOTHER', '0' || jaje_code, 'ANOTHER', jaje_code, 'R', 70, 700, 7, '0', 490, 49, 539, 'N', '001', '001', franchise_idx,
               'ANOTHER'
        from ecm_jaje_master where jaje_name in ('무', '누리된장', '깐마늘', '보리굴비'))");
    // For goods that are also in the given order, the temporary lines take the ids of its real
    // lines, as if that order were open twice. Where no line matches, the made-up ids stay.
    tenant().exec(R"(
        update erp_store_balju_list_temp w set balju_list_idx = l.balju_list_idx
        from erp_store_balju_list l where l.balju_idx = :order and l.jaje_code = w.jaje_code)",
                  {{"order", order}});
}

// All that stands in that dialog; nobody else may change it.
inline QString orderedElsewhere()
{
    // Hashes each whole row as text and adds them up, so the order of rows doesn't matter but a
    // changed, added or removed row alters the sum. Take it before and after an action and
    // compare; an empty table part leaves its side blank.
    return ask(R"(
        select concat((select sum(hashtext(o::text)) from erp_jaje_master_temp o where group_temp_idx = 'ANOTHER'), ' ',
                      (select sum(hashtext(l::text)) from erp_store_balju_list_temp l where group_temp_idx = 'ANOTHER')))");
}

// Orders of a week in which nothing else happened: T1 to T3 of the first store, T4 of one of another centre.
// Stores may order all day.
class OrderRoad : public test::OneReport {
  protected:
    // A derived fixture may pass a scene of its own; otherwise all tests use the shared one.
    explicit OrderRoad(test::Scene* scene = &shared) : OneScreen("HEAD", {}, scene)
    {
        // The member folder is constructed before this body runs, so its path exists already. The
        // variable is unset in the destructor before the folder itself is removed.
        qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    }
    ~OrderRoad() override { qunsetenv("DAREVODU_FOLDER"); }

    ReportScreen& open(void (*show)()) { return openBeside(show); }
    // On the week of the orders.
    ReportScreen& list(void (*show)() = ShowStoreBaljuManageForm)
    {
        // Every date field is set, also those of periods that are not ticked: names with End get
        // the 8th, the rest the 1st. The search must come last, as it reads the dates.
        ReportScreen& screen = open(show);
        for (auto* edit : screen.findChildren<QDateEdit*>())
            edit->setDate(edit->objectName().contains("End") ? QDate(2020, 3, 8) : QDate(2020, 3, 1));
        screen.search();
        return screen;
    }
    static QString orders(const Screen& screen)
    {
        return test::column(screen, "GridStoreBalju", "BALJU_IDX").join(' ');
    }
    static void goTo(ReportScreen& screen, const QString& order)
    {
        // ASSERT_TRUE needs a function returning void and leaves only this one, so the calling
        // test goes on after a failure.
        ASSERT_TRUE(screen.grid().goTo({{"balju_idx", order}}));
    }
    static void tick(ReportScreen& screen, const QStringList& orders)
    {
        for (const QString& order : orders)
            screen.grid().model().tick(screen.grid().model().find({{"balju_idx", order}}), true);
    }
    static QString states()
    {
        // One letter for each order from T1 on, so the untouched data reads YYAY. The underscore
        // stands for exactly one character.
        return ask("select string_agg(jeonpyo_state, '' order by balju_idx) from erp_store_balju where "
                   "balju_idx like 'T_'");
    }
    // %1 is today.
    QList<office::Table> workbook(const QString& name) const
    {
        // The date goes in as yyyy-MM-dd, so a name with %1 finds only a file written on the same
        // day.
        return office::readWorkbook(
            folder.filePath("Report/" + name.arg(QDate::currentDate().toString(Qt::ISODate)) + ".xlsx"));
    }

    // Orders are inserted first, then the master rows are copied to franchise FX with '0 ' before
    // their names. A lookup by code that forgets the franchise would then show such a name and
    // fail the tests. The goods of the real franchise are rewritten after the copies.
    static void setOut()
    {
        // The course time is built from today's weekday and that of two days later: on a Monday,
        // day 2, it is 02000400. Both are taken from dates, so a Saturday gives 7 and 2. Line i
        // has quantity i at 1,000 x i, so the amounts are 1,000 and 4,000, which must add up to
        // the 5,000 written on each order; tax and total follow in the same way.
        test::asMaker(R"(
            update ecm_baesongcourse set baesongcourse_time =
                concat('0', to_char(sysdate(), 'D'), '000', to_char(sysdate() + interval '2 days', 'D'), '00');
            update erp_notice_list set read_count = 1;
            update directory.edm_store_erp set yeosin_enabled = 'N';
            insert into erp_store_balju
                (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, center_code, note,
                 money_sum, tax_sum, total_sum, reg_id, upd_id)
            select code, code, store, state, 'A', '2020-03-02 10:30', '2020-03-04', center, '문 앞', 5000, 500, 5500, us_idx, us_idx
            from (values ('T1', 'I24010200001', 'Y', '001'), ('T2', 'I24010200001', 'Y', '001'),
                         ('T3', 'I24010200001', 'A', '001'), ('T4', 'I24010200006', 'Y', '002')) o (code, store, state, center),
                 directory.erp_user where us_code = 'HEAD';
            insert into erp_store_balju_list
                (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, money_sum, tax_sum,
                 total_sum)
            select balju_idx || i, balju_idx, jaje_code, 'R', i, i * release_weight, 1000 * i, '0', 1000 * i * i, 100 * i * i,
                   1100 * i * i
            from erp_store_balju, (values (1, '무'), (2, '누리된장')) l (i, name)
            join ecm_jaje_master on jaje_name = name and franchise_idx = 'F11062000001'
            where balju_idx like 'T_')");
        // Another franchise has other things under the same codes, and they are found first.
        test::asMaker(R"(
            do $$
            declare
                list record;
            begin
                for list in select * from (values
                        ('ecm_jaje_master', 'jaje_name'), ('ecm_jaje_pi_1', 'jaje_l1_nm'), ('ecm_jaje_pi_2', 'jaje_l2_nm'),
                        ('ecm_jaje_pi_3', 'jaje_l3_nm'), ('ecm_jaje_purchase', 'purchase_code'),
                        ('ecm_purchasecompany', 'purchase_name'), ('ecm_controlcenter', 'center_name'),
                        ('ecm_baesongcar', 'baesongcar_name'), ('ecm_baesongcourse', 'baesongcourse_name')) l (name, title) loop
                    execute format($q$
                        insert into %1$I
                        select copy.* from %1$I r, jsonb_populate_record(r, jsonb_build_object(
                            'franchise_idx', 'FX', 'image', null, %2$L, '0 ' || %2$I)) copy
                        where r.franchise_idx = 'F11062000001' on conflict do nothing$q$, list.name, list.title);
                end loop;
            end $$;
            with own as (delete from ecm_jaje_master where franchise_idx = 'F11062000001' returning *)
            insert into ecm_jaje_master select * from own)");
    }

    // Each test has its own folder, which goes with the fixture, so no workbook is left for the
    // next test.
    const QTemporaryDir folder;
    // Tests compare with literal ids and amounts, so a change in setOut() reaches the expectations
    // of all that use this scene.
    static inline test::Scene shared{setOut};
};
