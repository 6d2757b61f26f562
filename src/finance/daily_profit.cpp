#include "finance/daily_profit.h"

#include "common/dm.h"
#include "common/lookups.h"

namespace finance {

namespace {

using Line = QHash<QString, QString>; // fields that it doesn't name are empty

db::Rows rowsOf(const QStringList& fields, const QList<Line>& lines)
{
    QList<QStringList> rows;
    for (const Line& line : lines) {
        QStringList& row = rows.emplaceBack();
        for (const QString& field : fields)
            row += line.value(field);
    }
    return db::Rows::of(fields, rows);
}

} // namespace

DailyProfit::DailyProfit(const QString& store, QDate day) : store_(store), day_(day)
{
    const db::Params monthToDate{
        {"store", store}, {"first", day.toString("yyyyMM01")}, {"day", day.toString("yyyyMMdd")}};
    sales_ = readRows(R"(
        with income as (select kind, sal_ymd = :day as is_today, is_day_shift, amt from till_income
                        where store_idx = :store and sal_ymd between :first and :day)
        select coalesce(kind, 'all') as kind, case kind when 'card' then '카드' when 'cash' then '현금' else '합 계' end as type_nm,
               case when kind is null then 'Y' end as is_total, null as bigo,
               coalesce(sum(amt) filter (where is_today and not is_day_shift), 0) as night_sum,
               coalesce(sum(amt) filter (where not is_day_shift), 0) as accumulated_night_sum,
               coalesce(sum(amt) filter (where is_today and is_day_shift), 0) as morning_sum,
               coalesce(sum(amt) filter (where is_day_shift), 0) as accumulated_morning_sum,
               coalesce(sum(amt) filter (where is_today), 0) as day_sum, coalesce(sum(amt), 0) as accumulated_day_sum
        from (select * from income
              union all
              select unnest(array['card', 'cash']), true, true, 0 where not exists (select from income)) i
        group by rollup (i.kind)
        order by i.kind)",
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
        (row.text("maintenance_type") == "1" ? cardFee : expenses.emplaceBack()) =
            Expense{row.text("maintenance_idx"), row.text("maintenance_nm"), row.decimal("of_day"),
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
                       {"is_amount_typed", expense.isAmountTyped},
                       {"is_note_typed", expense.isNoteTyped}});
    };
    for (const Expense& expense : expenses)
        write(expense, "2");
    write(cardFee, "1");
}

bool DailyProfit::isTyped() const
{
    const auto isTyped = [](const Expense& expense) { return expense.isAmountTyped || expense.isNoteTyped; };
    return isTyped(cardFee) || std::ranges::any_of(expenses, isTyped);
}

DailyProfit::Sums DailyProfit::salesOf(const QString& kind) const
{
    const db::Rows rows = sales_.where("kind", kind);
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
    const auto purchase = [](const QString& block, const QString& account, const QString& item, Sums sums) {
        return Line{{"block", block},
                    {"acct_nm", account},
                    {"det_nm", item},
                    {"purchase", sums.day.toString()},
                    {"purchase_sum", sums.month.toString()}};
    };
    const auto expense = [](const QString& name, Sums sums, const QString& note = {}) {
        return Line{{"expense_nm", name},
                    {"expense", sums.day.toString()},
                    {"expense_sum", sums.month.toString()},
                    {"bigo", note}};
    };
    QList<Line> left, right;
    for (const db::Row& row : purchases_) {
        const QString subtotal = row.flag("is_subtotal") ? "소계" : "";
        left += purchase(row.text("acct_cd") + subtotal, row.text("acct_nm") + subtotal, row.text("det_nm"),
                         {row.decimal("of_day"), row.decimal("of_month")});
    }
    if (left.isEmpty()) left = {purchase("1", "본사공급", {}, {}), purchase("2", "자재구입", {}, {})};
    for (const Expense& item : expenses)
        right += expense(item.name, {item.amount, item.before + item.amount}, item.note);
    if (right.isEmpty()) right = {expense("급여", {}), expense("기타", {})};

    QList<Line> lines;
    const auto add = [&lines](const Line& bought, const Line& spent) {
        lines.emplaceBack(bought).insert(spent);
    };
    for (qsizetype i = 0; i < std::max(left.size(), right.size()); ++i)
        add(left.value(i), right.value(i, Line{{"expense_sum", "0"}}));
    add(purchase("합계", "합계", {}, purchaseSums()), expense("합계", expenseSums()));
    lines.last()["is_total"] = "Y";
    return rowsOf({"block", "acct_nm", "det_nm", "purchase", "purchase_sum", "expense_nm", "expense",
                   "expense_sum", "bigo", "is_total"},
                  lines);
}

// Purchases and expenses are paid in cash; only the card fee comes off the card sales.
db::Rows DailyProfit::settlement() const
{
    const Sums bought = purchaseSums(), spent = expenseSums();
    const Sums cash{bought.day + spent.day, bought.month + spent.month};
    const Sums card{cardFee.amount, cardFee.before + cardFee.amount};
    const auto line = [this](const QString& kind, const QString& name, Sums out, const QString& note = {}) {
        const Sums in = salesOf(kind);
        return Line{{"type_nm", name},
                    {"bigo", note},
                    {"is_total", kind == "all" ? "Y" : ""},
                    {"sales", in.day.toString()},
                    {"sales_sum", in.month.toString()},
                    {"expense", out.day.toString()},
                    {"expense_sum", out.month.toString()},
                    {"rest", (in.day - out.day).toString()},
                    {"rest_sum", (in.month - out.month).toString()}};
    };
    return rowsOf(
        {"type_nm", "bigo", "is_total", "sales", "sales_sum", "expense", "expense_sum", "rest", "rest_sum"},
        {line("cash", "현금", cash), line("card", "카드", card, cardFee.note),
         line("all", "합계", {cash.day + card.day, cash.month + card.month})});
}

} // namespace finance
