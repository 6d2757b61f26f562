// The data layer against psql: both get the same rows of the same large chain, and the limit is what psql
// needs.
#include "bench.h"
#include "large_chain.h"

#include <malloc.h>

using bench::Clock, bench::largeChain, bench::measure, bench::Measurement;

namespace {

void measure(Clock& clock, const QByteArray& statement)
{
    measure(clock, statement + ";", [&](db::Session& session) { session.query(statement); });
}

const char* const bills = R"(
    select store_idx, sal_ymd, sal_seq, sal_dt, upd_dt, tbl_no, tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc,
           point_dc, vat, cash, card, gcard, cre_amt, pos_no, cal_empno
    from os_master limit 100000)";

const Measurement rows("100,000 rows of 20 columns", 0, [](Clock& clock) { measure(clock, bills); });

// Not a time: how much memory the same rows take, in MB. The limit is twice what the driver keeps: every text
// with its length and address.
const Measurement memory("100,000 rows of 20 columns: MB of memory", 0, [](Clock& clock) {
    db::Session session;
    session.open(largeChain());
    const auto before = mallinfo2();
    const db::Rows rows = session.query(bills);
    const auto after = mallinfo2();
    double kept = 0;
    for (int row = 0; row < rows.size(); ++row)
        for (int column = 0; column < rows.columns(); ++column)
            kept += double(rows.bytes(row, column).size() + 17);
    clock.milliseconds = double(after.uordblks + after.hblkhd - before.uordblks - before.hblkhd) / 1e6;
    clock.limit = 2 * kept / 1e6;
});

const Measurement day("One day's sales of 300 stores", 0, [](Clock& clock) {
    measure(clock, R"(
        select store_nm, figures.*
        from directory.ecm_store_info join (
            select store_idx, sum(cnt) as cnt, sum(amt) as amt, sum(amtsum) as amtsum, sum(pureamt) as pureamt,
                   sum(vat) as vat, sum(cash) as cash, sum(card) as card, sum(gcard) as gcard, sum(cre_amt) as cre_amt
            from sale_figure where count_ymd = (select max(sal_ymd) from os_master) and clr_cd is null
            group by store_idx) figures using (store_idx)
        order by store_nm)");
});

const Measurement inserts("10,000 single inserts in one transaction", 0, [](Clock& clock) {
    const QByteArray table = "create temp table entry (id integer, name text, amount numeric, day date);";
    QByteArray script = table + "begin;\n";
    for (int i = 0; i < 10000; ++i)
        script += "insert into entry values (" + QByteArray::number(i) + ", '김밥', 3500, '2024-01-01');\n";
    measure(clock, script + "commit;", [&](db::Session& session) {
        session.script(table);
        db::Transaction transaction(session);
        for (int i = 0; i < 10000; ++i)
            session.exec(
                "insert into entry values (:id, :name, :amount, :day)",
                {{"id", i}, {"name", "김밥"}, {"amount", db::Decimal(3500)}, {"day", QDate(2024, 1, 1)}});
        transaction.commit();
    });
});

} // namespace
