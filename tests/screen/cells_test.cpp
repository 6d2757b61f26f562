#include "common/ordering/vouchers.h"
#include "screen/forms/form.h"
#include "screen/reports/save_button.h"
#include "subjects/filters.h"
#include "subjects/voucher_states.h"
#include "support/windows.h"

#include <QTest>

using grid::Column;

// Slips with their lines, in tables that end with the session.
class Cells : public test::OneReport {
  protected:
    Cells() : test::OneReport("HEAD", {}, &test::sharedDemo)
    {
        tenant().script(R"(
            create temporary table slip (code text, step text, kind text, moved timestamp, mover text);
            create temporary table line (no serial, code text, name text, qty numeric);
            insert into slip values ('A', 'open', 'x'), ('B', 'open', 'y'), ('C', 'open', 'x'), ('D', 'late', 'x');
            insert into line (code, name, qty) values ('A', 'rice', 1), ('A', 'salt', 2))");
    }
    void show(const QList<CellEdit>& edits, const QList<Action>& actions = {})
    {
        open([&] {
            showReport(Report{
                .name = "TfmSlips",
                .lists = {{.name = "Slips",
                           .columns = {Column::tick(), {"code", "Code"}, {"total", "Total", grid::Quantity}},
                           .statement =
                               "select *, (select sum(qty) from line l where l.code = s.code) as total "
                               "from slip s order by code",
                           .key = {"code"}},
                          {.name = "Lines",
                           .filled = List::ByRow,
                           .columns = {{"name", "Name"}, {"qty", "Qty", grid::Quantity}},
                           .statement = "select * from line where code = :code order by name",
                           .key = {"no"},
                           .edits = edits}},
                .actions = actions,
                .fillsAtOnce = true});
        });
    }
    static QString stored()
    {
        return ask("select string_agg(concat_ws(' ', code, name, qty), ', ' order by no) from line");
    }
    static constexpr auto writeQuantity = "update line set qty = :value::numeric where no = :no::integer";
};

TEST_F(Cells, TakeNumbersAndNothingElse)
{
    const struct {
        const char *typed, *shown;
        bool isSigned = false, isZeroWhenEmptied = false;
    } cases[] = {{"1,250.5", "1,250.5"},
                 {"-5", "-5", true},
                 {"-5", {}},
                 {"1e3", {}},
                 {"1,5", {}},
                 {"0.0000001", {}},
                 {"5.1254", "5.125"},
                 {" 12 ", "12"},
                 {"-", {}, true},
                 {"1234567890", {}},
                 {" ", {}},
                 {" ", "0", false, true}};
    for (const auto& [typed, shown, isSigned, isZeroWhenEmptied] : cases) {
        tenant().exec("update line set qty = 7");
        messages.texts.clear();
        show({{.field = "qty",
               .write = writeQuantity,
               .isSigned = isSigned,
               .isZeroWhenEmptied = isZeroWhenEmptied}});
        test::typeCell(*screen, "Lines", 0, "qty", typed);
        EXPECT_EQ(test::cell(*screen, "Lines", 0, "qty"), shown ? shown : "7") << typed;
        EXPECT_EQ(messages.texts.size(), shown ? 0 : 1) << typed;
    }
}

TEST_F(Cells, AreOpenCheckedAndHeldAsDescribed)
{
    tenant().script(R"(
        alter table line add jeonpyo_code text default 'V1';
        insert into erp_store_balju (balju_idx, jeonpyo_code, jeonpyo_state) values ('V1', 'V1', 'Y'))");
    show({{
        .field = "qty",
        .write = writeQuantity,
        .when = [](const db::Row& row) { return row.text("name") != "salt"; },
        .check = [](const db::Row&, const QString& typed) { return typed != "13"; },
        .hold =
            [](const db::Row& row) {
                return moveVoucher(
                    {.table = "erp_store_balju", .code = row.text("jeonpyo_code"), .key = "jeonpyo_code"},
                    "Y", "Y");
            },
    }});
    test::typeCell(*screen, "Lines", 0, "qty", "5");
    EXPECT_EQ(test::cell(*screen, "Slips", 0, "total"), "7");
    test::typeCell(*screen, "Lines", 0, "qty", "13");
    test::typeCell(*screen, "Lines", 1, "qty", "9");
    EXPECT_EQ(messages.texts, QStringList());
    tenant().exec("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'V1'");
    test::typeCell(*screen, "Lines", 0, "qty", "6");
    EXPECT_EQ(messages.texts, QStringList("수정작업이 실패하였습니다."));
    EXPECT_EQ(stored(), "A rice 5, A salt 2");
}

TEST_F(Cells, AreAppendedByAName)
{
    show({{.field = "name",
           .write = "update line set name = :value where no = :no::integer",
           .resolve =
               [](const db::Row& row, const QString& typed) {
                   return typed == "b" ? std::optional("beans for " + row.text("code")) : std::nullopt;
               },
           .append = "insert into line (code, name, qty) values (:code, :value, 1) returning no"},
          {"qty", writeQuantity}});
    grid::Grid& lines = screen->grid(1);
    const auto goBelow = [&] {
        lines.goTo(lines.lineCount() - 1);
        QTest::keyClick(&lines.table(), Qt::Key_Down);
    };
    goBelow();
    test::typeCell(*screen, "Lines", 2, "qty", "4");
    test::typeCell(*screen, "Lines", 2, "name", "unknown");
    EXPECT_EQ(lines.lineCount(), 2) << "the search was given up";
    goBelow();
    EXPECT_EQ(test::column(*screen, "Lines", "name"), QStringList({"rice", "salt", ""}));
    lines.goTo(0);
    QCoreApplication::processEvents();
    EXPECT_EQ(lines.lineCount(), 2);
    goBelow();
    test::typeCell(*screen, "Lines", 2, "name", "b");
    EXPECT_EQ(stored(), "A rice 1, A salt 2, A beans for A 1");
    EXPECT_EQ(test::column(*screen, "Lines", "name"), QStringList({"beans for A", "rice", "salt"}));
    EXPECT_EQ(lines.currentLine(), 0);
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(Cells, WaitBelowTheDialogOfTheirValueWhateverIsTypedAhead)
{
    int runs = 0;
    const auto resolve = [this](const db::Row&, const QString& typed) {
        QDialog dialog;
        QTimer::singleShot(0, &dialog, [&] {
            for (const Qt::Key key : {Qt::Key_Down, Qt::Key_F2}) // IBus hands them on
                QTest::keyClick(screen->focusWidget(), key);
            dialog.accept();
        });
        dialog.exec();
        return std::optional(typed);
    };
    show({{.field = "name",
           .write = "update line set name = :value where no = :no::integer",
           .resolve = resolve}},
         {{.name = "BtnNew", .caption = "New", .run = [&](ReportScreen&) { ++runs; }, .key = Qt::Key_F2}});
    QTableView& table = screen->grid(1).table();
    table.setFocus();
    test::typeCell(*screen, "Lines", 0, "name", "x");
    QTest::keyClick(&table, 'y');
    QTest::mouseClick(table.viewport(), Qt::LeftButton, {},
                      table.visualRect(table.model()->index(1, 1)).center());
    EXPECT_EQ(stored(), "A y 1, A salt 2");
    EXPECT_EQ(runs, 0);
}

TEST_F(Cells, ThatAreRefusedKeepTheirDialogOpen)
{
    FormDialog dialog("TfmSlip", "Slip", {}, QList<Check>());
    dialog.save = [](Form&) { return true; };
    dialog.open(nullptr, {});
    auto* lines = new LiveGrid;
    dialog.add(lines);
    lines->setColumns({{"qty", "Qty", grid::Quantity}});
    lines->setEdits({{"qty", "update line set qty = 1 / 0"}});
    lines->load("select * from line", {});
    dialog.show();
    QTest::keyClick(&lines->table(), '5');
    dialog.accept();
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_EQ(messages.texts, QStringList("수정작업이 실패하였습니다."));
}

TEST_F(Cells, GoOnWithTheNextRowWhenTheirsLeavesTheList)
{
    tenant().exec("insert into line (code, name, qty) values ('A', 'tea', 3)");
    LiveGrid lines;
    lines.setColumns({{"qty", "Qty", grid::Quantity}});
    lines.setKey({"no"});
    lines.setEdits({{"qty", writeQuantity}});
    lines.load("select * from line where qty < 5 order by no", {});
    lines.show();
    for (const char digit : {'7', '8'}) {
        QTest::keyClick(&lines.table(), digit);
        QTest::keyClick(&lines.table(), Qt::Key_Down);
    }
    EXPECT_EQ(stored(), "A rice 7, A salt 8, A tea 3");
}

using States = Cells;

TEST_F(States, ChangeByRulesOfTheirOwn)
{
    QStringList told;
    show({}, {changeState({
                 .name = "BtnDone",
                 .caption = "끝",
                 .table = "slip",
                 .from = "open",
                 .to = "done",
                 .done = "%1 done",
                 .dated = {"moved"},
                 .key = "code",
                 .state = "step",
                 .changer = "mover",
                 .alsoFrom = {"late"},
                 .texts = {.question = "sure?", .impossible = "no", .countsNone = true},
                 .allows = [](const db::Row& row) { return row.text("kind") == "x"; },
                 .check = [](const db::Row& row) { return row.text("code") == "C" ? "no credit" : ""; },
                 .with = "update line set qty = qty * 10 where code = any(:moved)",
                 .after = [&](const db::Row& row) { told += row.text("code"); },
             })});
    for (const int line : {1, 2}) {
        screen->grid().goTo(line);
        test::click(*screen, "BtnDone");
    }
    for (int round = 0; round < 2; ++round) {
        screen->grid().model().tickAll(true);
        test::click(*screen, "BtnDone");
    }
    EXPECT_EQ(messages.texts,
              QStringList({"no", "sure?", "no credit", "sure?", "2 done", "sure?", "0 done"}));
    EXPECT_EQ(told, QStringList({"A", "D"}));
    EXPECT_EQ(ask("select string_agg(code, '' order by code) from slip "
                  "where step = 'done' and moved is not null and mover is not null"),
              "AD");
    EXPECT_EQ(stored(), "A rice 10, A salt 20");
}

class WorkRows : public Cells {
  protected:
    const Report report{
        .name = "TfmCounts",
        .filters = {filter::choice("slip", "OptionSlip", "Slip", {{"A", "a"}, {"B", "b"}})},
        .lists = {{.name = "Lines",
                   .columns = {{"seq", "Count", grid::Count}},
                   .statement = "select * from erp_group_temp where group_temp_idx = :work order by data_idx",
                   .key = {"data_idx"},
                   .edits = {{"seq", "update erp_group_temp set seq = :value::integer "
                                     "where group_temp_idx = :work and data_idx = :data_idx"}}}},
        .actions = {saveButton(
            {.name = "BtnSave",
             .statement = "update line set qty = qty + seq from erp_group_temp "
                          "where group_temp_idx = :work and data_idx = name",
             .count = "select count(*) from erp_group_temp where group_temp_idx = :work and seq > 0",
             .nothing = "nothing",
             .question = "%1?"})},
        .fillsAtOnce = true,
        .work = Work{.tables = {{"erp_group_temp", "group_temp_idx"}},
                     .fill = "insert into erp_group_temp select :work, name, 0 from line where code = :slip"},
    };
};

TEST_F(WorkRows, LastAsLongAsTheirValuesAndTheirScreen)
{
    {
        ReportScreen first(report), other(report);
        test::typeCell(first, "Lines", 0, "seq", "3");
        first.search();
        EXPECT_EQ(test::cell(first, "Lines", 0, "seq"), "3");
        test::choose(first, "OptionSlip", "b");
        first.search();
        other.search();
        EXPECT_EQ(first.grid().lineCount(), 0);
        EXPECT_EQ(other.grid().lineCount(), 2);
    }
    EXPECT_EQ(ask("select count(*) from erp_group_temp"), "0");
}

TEST_F(WorkRows, AreSavedOnceAndOnlyAsTheyAreShown)
{
    open([&] { showReport(report); });
    test::typeCell(*screen, "Lines", 0, "seq", "3");
    EXPECT_EQ(press("BtnSave"), "1?");
    EXPECT_EQ(press("BtnSave"), "nothing");
    EXPECT_EQ(stored(), "A rice 4, A salt 2");
    test::typeCell(*screen, "Lines", 0, "seq", "3");
    tenant().exec("delete from erp_group_temp where data_idx = 'salt'");
    EXPECT_TRUE(
        press("BtnSave").endsWith("입력 중인 자료가 변경되어 저장하지 않았습니다.\n목록을 확인해주십시오."));
    EXPECT_EQ(stored(), "A rice 4, A salt 2");
    EXPECT_EQ(screen->grid().lineCount(), 1);
}

TEST_F(WorkRows, OfKilledProgramsAreRemoved)
{
    login.keepChanges();
    const WorkList open("I20010100001", ClearGroupTemp);
    const db::Server server = tenant().server();
    tenant().close();
    tenant().open(server);
    // A restored dump has the indexes in another order.
    test::asMaker(R"(
        drop index erp_store_balju_prn_temp_group_idx_idx_idx;
        create index on erp_store_balju_prn_temp (group_idx))");
    tenant().script(R"(
        insert into erp_group_temp (group_temp_idx, data_idx)
        values ('I20010100001', 'open for long'), ('I20010100002', 'killed'), (sql_get_seq('I', 'TRANSFER', 5), 'recent'),
               ('I20010100004', 'in use a month ago'), ('I20010100005', 'in use before'),
               (to_char(current_date - 31, '"I"YYMMDD"00009"'), 'a month old'), (to_char(current_date - 32, '"I"YYMMDD"00009"'), 'older');
        insert into work_key_use values (hashtext('I20010100004')::oid, current_date - 31), (hashtext('I20010100005')::oid, current_date - 32);
        insert into erp_jaje_master_temp (group_temp_idx) values ('G20010100003');
        insert into send_new_temp2 (send_tmp_cd, etc1)
        select 'I24010220101_' || to_char(current_date - back, 'MMDD') || '101010' || drawn, back
        from (values (0, '_3f'), (31, '_3f'), (32, '_3f'), (200, '')) batch (back, drawn);
        insert into erp_store_balju_prn_temp (group_idx, balju_idx) values (sql_get_seq('T', 'TRANSFER', 5), 'I20010100002');
        call job_abandoned_work())");
    EXPECT_EQ(ask("select string_agg(etc1, ' ' order by etc1) from send_new_temp2"), "0 31");
    EXPECT_EQ(ask("select count(*) from erp_store_balju_prn_temp"), "1") << "a new key, for an old order";
    // A program whose connection is gone finds its rows at the next click.
    tenant().close();
    db::Session cron;
    cron.open(server);
    cron.script("call job_abandoned_work()");
    tenant().open(server);
    EXPECT_EQ(ask("select string_agg(data_idx, ', ' order by data_idx) from erp_group_temp"),
              "a month old, in use a month ago, open for long, recent");
    EXPECT_EQ(ask("select count(*) from erp_jaje_master_temp"), "0");
}
