#include "database/fixture.h"

using Demo = DatabaseTest;

TEST_F(Demo, BillsAddUp)
{
    EXPECT_EQ(ask(R"(select count(*) from os_master
        where sal_amt - menu_dc - code_dc - point_dc - coalesce(balance_dc, 0) - coalesce(prom_dc, 0) + svc_charge
              <> cash + card + gcard + sikgwon + cre_amt)"),
              "0");
    EXPECT_EQ(ask(R"(select count(*) from os_master left join (
            select store_idx, sal_ymd, sal_seq, sum(pay_amt) as paid, sum(vat) as vat from os_pay
            where cancel_yn <> 'Z' group by 1, 2, 3) p using (store_idx, sal_ymd, sal_seq)
        where paid is distinct from cash + card + gcard + sikgwon + cre_amt or p.vat <> os_master.vat)"),
              "0");
    EXPECT_EQ(ask(R"(select count(*) from os_master left join (
            select store_idx, sal_ymd, sal_seq, sum(amt) as amt, sum(menu_dc + code_dc) as dc, sum(vat) as vat
            from os_order where clr_cd is null group by 1, 2, 3) l using (store_idx, sal_ymd, sal_seq)
        where amt is distinct from sal_amt or dc <> menu_dc + code_dc or l.vat <> os_master.vat)"),
              "0");
    EXPECT_EQ(ask(R"(select count(*) from (select tot from oc_register where oc_gb = '2' and sum_gb = '2') r
        where tot is null or tot <= 0)"),
              "0");
}

// Every payment, discount and cancellation has a bill today, and the refunds that reach back have one too.
TEST_F(Demo, TodayHasEverything)
{
    const char* const conditions[] = {
        "cash > 0 and card > 0", "gcard > 0 and gc_rep > 0",
        "sikgwon > 0",           "cre_amt > 0",
        "menu_dc > 0",           "code_dc > 0",
        "point_dc > 0",          "balance_dc > 0",
        "prom_dc > 0",           "svc > 0",
        "svc_charge > 0",        "clr_cd = '04'",
        "tbl_no > '1000'",
    };
    for (const char* condition : conditions)
        EXPECT_NE(
            ask(QByteArray(
                    "select count(*) from os_master where sal_ymd = to_char(current_date, 'YYYYMMDD') and ") +
                condition),
            "0")
            << condition;
    EXPECT_NE(
        ask("select count(*) from os_pay where allpay_yn = 'B' and bigo = to_char(current_date, 'YYYYMMDD') "
            "and sal_ymd < bigo"),
        "0");
    EXPECT_NE(ask("select count(*) from os_pay where allpay_yn = 'B' and bigo = sal_ymd"), "0");
}
