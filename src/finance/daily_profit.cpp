#include "finance/daily_profit.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"

namespace finance {

DailyProfit::DailyProfit(const QString& store, QDate day) : store_(store), day_(day)
{
    const db::Params monthToDate{
        {"store", store}, {"first", day.toString("yyyyMM01")}, {"day", day.toString("yyyyMMdd")}};
    sales_ = readRows(R"(
        with income as (select type_nm, sal_ymd = :day as is_today, is_day_shift, amt from till_income
                        where store_idx = :store and sal_ymd between :first and :day)
        select coalesce(type_nm, '합 계') as type_nm, case when type_nm is null then 'Y' end as is_total, null as bigo,
               coalesce(sum(amt) filter (where is_today and not is_day_shift), 0) as night_sum,
               coalesce(sum(amt) filter (where not is_day_shift), 0) as accumulated_night_sum,
               coalesce(sum(amt) filter (where is_today and is_day_shift), 0) as morning_sum,
               coalesce(sum(amt) filter (where is_day_shift), 0) as accumulated_morning_sum,
               coalesce(sum(amt) filter (where is_today), 0) as day_sum, coalesce(sum(amt), 0) as accumulated_day_sum
        from (select * from income
              union all
              select unnest(array['카드', '현금']), true, true, 0 where not exists (select from income)) i
        group by rollup (i.type_nm)
        order by i.type_nm)",
                      monthToDate);
    purchases_ = readRows(R"(
        select acct_cd, acct_nm, det_nm, grouping(p.det_cd) = 1 as is_subtotal,
               coalesce(sum(amt) filter (where reg_dt = :day), 0) as of_day, coalesce(sum(amt), 0) as of_month
        from drawer_purchase_item p
        left join (select * from ac_info where reg_dt between :first and :day) i using (store_idx, acct_gb, acct_cd, det_cd)
        where store_idx = :store
        group by acct_cd, acct_nm, rollup ((p.det_cd, det_nm))
        order by acct_cd, p.det_cd)",
                          monthToDate);
    // The card fee is saved under '000', whether or not the store has such an item.
    for (const db::Row& row : readRows(R"(
            select maintenance_type, maintenance_idx, maintenance_nm, sum(amt) filter (where reg_dt = :day) as of_day,
                   sum(amt) filter (where reg_dt < :day) as before, max(bigo) filter (where reg_dt = :day) as bigo
            from (select maintenance_type, maintenance_idx, maintenance_nm from erp_maintenance_fee_info
                  where store_idx = :store and maintenance_type = '2'
                  union all
                  select '1', '000', null) item
            left join (select * from erp_daily_maintenance_fee
                       where store_idx = :store and maintenance_gb = '2' and reg_dt between :first and :day) f
                using (maintenance_type, maintenance_idx)
            group by 1, 2, 3
            order by maintenance_idx)",
                                       monthToDate))
        (row.text("maintenance_type") == "1" ? cardFee : expenses.emplaceBack()) = {
            row.text("maintenance_idx"), row.text("maintenance_nm"), row.decimal("of_day"),
            row.decimal("before"), row.text("bigo")};
}

void DailyProfit::save() const
{
    const auto write = [this](const Expense& expense, const char* type) {
        tenant().exec(R"(
            insert into erp_daily_maintenance_fee as f
                (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type, amt, bigo, upd_dt, upd_emp_no)
            values (:store, :day, :item, '2', :type, :amount, :note, sysdate(), :user)
            on conflict (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type) do update
            set amt = case when :is_amount_typed then excluded.amt else f.amt end,
                bigo = case when :is_note_typed then excluded.bigo else f.bigo end,
                upd_dt = excluded.upd_dt, upd_emp_no = excluded.upd_emp_no
            where :is_amount_typed or :is_note_typed)",
                      {{"store", store_},
                       {"day", day_.toString("yyyyMMdd")},
                       {"item", expense.index},
                       {"type", type},
                       {"amount", expense.amount},
                       {"note", expense.note},
                       {"user", GetLoginUserIdx()},
                       {"is_amount_typed", expense.isAmountTyped},
                       {"is_note_typed", expense.isNoteTyped}});
    };
    for (const Expense& expense : expenses)
        write(expense, "2");
    write(cardFee, "1");
}

DailyProfit::Sums DailyProfit::salesOf(const QString& kind) const
{
    const db::Rows rows = sales_.where("type_nm", kind);
    if (rows.isEmpty()) return {};
    return {rows.first().decimal("day_sum"), rows.first().decimal("accumulated_day_sum")};
}

DailyProfit::Sums DailyProfit::purchaseSums() const
{
    Sums sums;
    for (const db::Row& row : purchases_)
        if (row.flag("is_subtotal"))
            sums = {sums.day + row.decimal("of_day"), sums.month + row.decimal("of_month")};
    return sums;
}

DailyProfit::Sums DailyProfit::expenseSums() const
{
    Sums sums;
    for (const Expense& expense : expenses)
        sums = {sums.day + expense.amount, sums.month + expense.before + expense.amount};
    return sums;
}

db::Rows DailyProfit::outlays() const
{
    QList<QStringList> left, right;
    for (const db::Row& row : purchases_) {
        const QString subtotal = row.flag("is_subtotal") ? "소계" : "";
        left += QStringList{row.text("acct_cd") + subtotal, row.text("acct_nm") + subtotal,
                            row.text("det_nm"), row.text("of_day"), row.text("of_month")};
    }
    if (left.isEmpty()) left = {{"1", "본사공급", "", "0", "0"}, {"2", "자재구입", "", "0", "0"}};
    for (const Expense& expense : expenses)
        right += QStringList{expense.name, expense.amount.toString(),
                             (expense.before + expense.amount).toString(), expense.note, ""};
    if (right.isEmpty()) right = {{"급여", "0", "0", "", ""}, {"기타", "0", "0", "", ""}};

    QList<QStringList> lines;
    for (qsizetype i = 0; i < std::max(left.size(), right.size()); ++i)
        lines += left.value(i, {"", "", "", "", ""}) + right.value(i, {"", "", "0", "", ""});
    const Sums bought = purchaseSums(), spent = expenseSums();
    lines += QStringList{"합계",
                         "합계",
                         "",
                         bought.day.toString(),
                         bought.month.toString(),
                         "합계",
                         spent.day.toString(),
                         spent.month.toString(),
                         "",
                         "Y"};
    return db::Rows::of({"block", "acct_nm", "det_nm", "purchase", "purchase_sum", "expense_nm", "expense",
                         "expense_sum", "bigo", "is_total"},
                        lines);
}

// Purchases and expenses are paid in cash; only the card fee comes off the card sales.
db::Rows DailyProfit::settlement() const
{
    const Sums bought = purchaseSums(), spent = expenseSums();
    const Sums cash{bought.day + spent.day, bought.month + spent.month};
    const Sums card{cardFee.amount, cardFee.before + cardFee.amount};
    const auto line = [](const QString& name, Sums in, Sums out, const QString& note = {}) {
        QStringList cells{name, note, name == "합계" ? "Y" : ""};
        for (const db::Decimal& amount :
             {in.day, in.month, out.day, out.month, in.day - out.day, in.month - out.month})
            cells += amount.toString();
        return cells;
    };
    return db::Rows::of(
        {"type_nm", "bigo", "is_total", "sales", "sales_sum", "expense", "expense_sum", "rest", "rest_sum"},
        {line("현금", salesOf("현금"), cash), line("카드", salesOf("카드"), card, cardFee.note),
         line("합계", salesOf("합 계"), {cash.day + card.day, cash.month + card.month})});
}

} // namespace finance
