// The views and functions that many reports stand on.
#include "fixture.h"

// Inserts nothing itself: the tests read the data already loaded or add the special cases they
// need.
class Words : public DatabaseTest {};

TEST_F(Words, GoodsAndPaymentsAddUpToTheBillsOfEachDay)
{
    // Bills, lines and payments are added up apart and then joined by store and day. The full
    // joins keep a day that one side lacks, and "is distinct from" counts it as a difference where
    // a plain comparison would give null. Components are left out because they carry amounts
    // beside those of their set. A day without a card payment needs the coalesce to equal the 0 of
    // its bills. The first column makes sure that empty views cannot succeed.
    EXPECT_EQ(ask(R"(
        select count(*) > 100, count(*) filter (where (b.amtsum, b.vat, b.card) is distinct from (l.amtsum, l.vat, p.card))
        from (select store_idx, count_ymd, sum(amtsum + balance_dc) as amtsum, sum(vat) as vat, sum(card) as card
              from sale_figure where clr_cd is null group by 1, 2) b
        full join (select store_idx, count_ymd, sum(amtsum) as amtsum, sum(vat) as vat
                   from sale_line where is_valid and not is_component group by 1, 2) l using (store_idx, count_ymd)
        full join (select store_idx, count_ymd, coalesce(sum(amt) filter (where pay_kind = '02'), 0) as card
                   from payment_line p
                   where is_valid and (store_idx, sal_ymd, sal_seq) in (select store_idx, sal_ymd, sal_seq
                                                                        from os_master where clr_cd is null)
                   group by 1, 2) p using (store_idx, count_ymd))"),
              "t,0");
}

TEST_F(Words, SalesFiguresAreTheSameHoweverTheyAreCut)
{
    // Adds the parts of one cut together again. The bounds '2' and '3' are compared as text and
    // take in the days of all years that begin with a 2.
    const auto total = [&](const QByteArray& cut) {
        return ask("select sum(cnt), sum(amtsum), sum(soduk), sum(ncash) from sales_figures("
                   "array['I24010200001', 'I24010200002'], '2', '3', " +
                   cut + ")");
    };
    // One payment of kind '01' per store has no card_no, and soduk must leave it out in each cut.
    tenant().exec(
        "insert into os_pay (store_idx, sal_ymd, pay_kind, pay_amt, card_apv_date, cancel_yn) select "
        "store_idx, max(sal_ymd), '01', 7, '20240101', 'N' from os_master group by 1"); // without a number
    // soduk comes from the payments as a single row that is joined to each bill, so max takes it
    // once where sum would multiply it by the number of bills. ncash is what remains of the cash
    // after it.
    const QString whole = ask(R"(
        select sum(cnt), sum(amtsum), max(soduk), sum(cash) - max(soduk)
        from sale_figure, (select sum(pay_amt) as soduk from os_pay
                           where store_idx in ('I24010200001', 'I24010200002') and pay_kind = '01' and cancel_yn = 'N'
                             and card_no is not null and card_apv_date is not null and refund_ymd is null) p
        where store_idx in ('I24010200001', 'I24010200002') and clr_cd is null)");
    for (const char* cut :
         {"by_store => false", "'day'", "'month', false", "'weekday'", "'hour', false", "'pos'"})
        EXPECT_EQ(total(cut), whole) << cut;
}

TEST_F(Words, BillsAreCountedByMonthAndByDayOfTheWeek)
{
    // 20240107 is a Sunday and 20240201 a Thursday, which gives the keys 1 and 5. The two bills
    // with a clr_cd of '04' and '02' do not count here.
    tenant().exec("insert into os_master (store_idx, sal_ymd, clr_cd) values ('I1', '20240107', null), "
                  "('I1', '20240107', '04'), ('I1', '20240107', '02'), ('I1', '20240201', ''), ('I1', "
                  "'20240230', null)");
    EXPECT_EQ(ask("select key, cnt from sales_figures('{I1}', '20240107', '20240301', 'weekday') order by 1"),
              "1,1|5,1|,1"); // no day of the week is the 30th of February
    // With loose, one of the two marked bills of January counts too, which makes 2. A month needs
    // no valid day, so the 30th of February counts in its month. The stores are not kept apart,
    // which leaves store_idx empty.
    EXPECT_EQ(ask("select store_idx, key, cnt from sales_figures('{I1}', '2024', '2025', 'month', false, "
                  "loose => true) order by 2"),
              ",202401,2|,202402,2");
}

TEST_F(Words, ARefundIsTakenOffEverySumOfItsDay)
{
    // The amounts differ by digit or by doubling, so a sum betrays which columns went into it.
    // January gets the first bill, loses the one of December that was refunded on the third, and
    // counts the bill full of nulls as one bill worth 0. The bill of February must not show.
    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, balance_dc, prom_dc,
                               vat, cash, card, gcard, sikgwon, cre_amt, gc_rep, tot_inwon)
        values ('I2', '20240101', 1, 900000, 1, 2, 1000, 2000, 4000, 8000, 16000, 70000, 31, 32, 33, 34, 35, 36, 7),
               ('I2', '20231231', 1, 90000, 4, 8, 100, 200, 400, 800, 1600, 7000, 300, 400, 500, 600, 700, 800, 4),
               ('I2', '20240201', 1, 9000000, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1),
               ('I2', '20240102', 1, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null);
        insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, card_no, card_apv_date, cancel_yn, allpay_yn, bigo)
        values ('I2', '20231231', 1, '01', 3, '1', '20231231', 'N', 'B', '20240103'), ('I2', '20240101', 1, '01', 50, '1', '20240101', 'N', null, null),
               ('I2', '20240101', 1, '01', 600, '1', '20240101', 'Y', null, null), ('I2', '20240101', 1, '01', 700, '1', null, 'N', null, null),
               ('I2', '20240101', 1, '01', 800, null, '20240101', 'N', null, null), ('I2', '20240101', 1, '02', 900, '1', '20240101', 'N', null, null),
               ('I2', '20240201', 1, '01', 1000, '1', '20240201', 'N', null, null))");
    // The view and the function have to agree. amt includes both services, 900003 - 90012 =
    // 809991. amtsum leaves them out and takes off the five discounts, 810000 - 27900 = 782100,
    // and pureamt is that less the vat of 63000. gcard includes sikgwon, (33 + 34) - (500 + 600) =
    // -1033.
    for (const char* figures :
         {"sale_figure where store_idx = 'I2' and count_ymd between '20240101' and '20240131'",
          "sales_figures('{I2}', '20240101', '20240131')"})
        EXPECT_EQ(ask(QByteArray(R"(
            select string_agg(key || ' ' || value, ', ' order by key)
            from (select sum(cnt) as cnt, sum(amt) as amt, sum(amtsum) as amtsum, sum(pureamt) as pureamt, sum(vat) as vat, sum(cash) as cash,
                         sum(card) as card, sum(gcard) as gcard, sum(cre_amt) as cre_amt, sum(dc) as dc, sum(point_dc) as point_dc,
                         sum(svc_charge) as svc_charge, sum(svc) as svc, sum(balance_dc) as balance_dc, sum(prom_dc) as prom_dc,
                         sum(gc_rep) as gc_rep, sum(inwon) as inwon from )") +
                      figures + ") f, jsonb_each_text(to_jsonb(f))"),
                  "amt 809991, amtsum 782100, balance_dc 7200, card -368, cash -269, cnt 1, cre_amt -665, "
                  "dc 2700, gc_rep -764, gcard -1033, inwon 3, point_dc 3600, prom_dc 14400, pureamt 719100, "
                  "svc -3, svc_charge -6, vat 63000")
            << figures;
    // Of the payments just the 50 and the refunded 3 qualify, 50 - 3 = 47. The others are
    // cancelled, lack card_no or card_apv_date, are of another kind or belong to February. ncash
    // is -269 - 47 = -316.
    EXPECT_EQ(ask("select soduk, ncash from sales_figures('{I2}', '20240101', '20240131')"), "47,-316");
}

TEST_F(Words, WhatOthersLeaveEmptyIsNull)
{
    // The description of a table in the catalogue tells whether others write to it, and such a
    // table must have the trigger. The lookahead passes over "written by the database". A new
    // table is checked as soon as its description uses one of these phrases, so their wording
    // matters.
    EXPECT_EQ(ask(R"(
        select relname from pg_class c
        where relnamespace = 'tenant'::regnamespace
          and obj_description(oid, 'pg_class') ~ 'written by (its|the (?!database))|also written|and the (smartphone|stores'' terminals)'
          and not exists (select from pg_trigger where tgrelid = c.oid and tgname = 'empty_is_null'))"),
              "");
    tenant().exec("insert into os_pay (store_idx, cancel_yn, allpay_yn, bigo, card_no) values ('I1', 'N', "
                  "'B', '20240101', '')");
    // The insert tries card_no and this update allpay_yn, so the trigger has to act on both.
    // refund_ymd turns null although bigo still holds a day, because that day means a refund only
    // together with allpay_yn 'B'.
    tenant().exec("update os_pay set allpay_yn = '' where store_idx = 'I1'");
    EXPECT_EQ(
        ask("select cancel_yn, allpay_yn, bigo, card_no, refund_ymd from os_pay where store_idx = 'I1'"),
        "N,,20240101,,");
}

TEST_F(Words, ATextThatIsNoTimeIsNull)
{
    // Hour 24 rolls over into the next day, and seconds may be missing. A day that is not in the
    // calendar, a minute or second above 59, a year as far off as 3024, or a date or time on its
    // own gives null and no error.
    const struct {
        const char *written, *moment;
    } cases[] = {{"2024-02-29 09:05:07", "2024-02-29 09:05:07"},
                 {"2024-02-29 24:10:00", "2024-03-01 00:10:00"},
                 {"2024-04-30 9:05", "2024-04-30 09:05:00"},
                 {"2024-04-31 09:05:07", ""},
                 {"2024-04-30 09:05:70", ""},
                 {"3024-04-30 09:05:07", ""},
                 {"2023-02-29 09:05:07", ""},
                 {"2024-13-01 09:05:07", ""},
                 {"2024-02-29 09:65:07", ""},
                 {"2024-02-29", ""},
                 {"09:05:07", ""},
                 {"-", ""}};
    for (const auto& [written, moment] : cases)
        EXPECT_EQ(ask("select written_moment(:written)", {{"written", written}}), moment) << written;
}

TEST_F(Words, RowsMoveOnePlaceWithinTheirList)
{
    // A temporary table belongs to one session, so ask has to use the same connection as tenant().
    // The quote in the owner would break a statement that pasted the value in unquoted. The list
    // without an owner has equal and missing numbers.
    tenant().script(R"(
        create temp table item (owner text, name text, seq integer, send_yn text default 'Y');
        insert into item (owner, name, seq) values ('o''1', 'a', 10), ('o''1', 'b', 20), ('o2', 'x', 25), ('o''1', 'c', 30),
                                                   (null, 'p', 5), (null, 'q', 5), (null, 'r', null))");
    // Nothing moves beyond either end of a list, or for a name that stands in another list. A move
    // swaps the numbers of two neighbours, here 20 and 30, and sets send_yn to 'N' on both, while
    // the third row keeps its 'Y'. Equal or missing numbers cannot be swapped, so the last list is
    // numbered anew from 1 and each of its rows is marked.
    const struct {
        const char *owner, *name;
        int step;
        const char* list;
    } cases[] = {
        {"o'1", "a", -1, "f (a,10,Y) (b,20,Y) (c,30,Y)"}, {"o'1", "c", 1, "f (a,10,Y) (b,20,Y) (c,30,Y)"},
        {"o'1", "x", 1, "f (a,10,Y) (b,20,Y) (c,30,Y)"},  {"o'1", "c", -1, "t (a,10,Y) (c,20,N) (b,30,N)"},
        {"", "q", 1, "t (p,1,N) (r,2,N) (q,3,N)"},
    };
    for (const auto& [owner, name, step, list] : cases) {
        QString seen =
            ask("select move_place('item', 'seq', :step, array['owner', :owner], array['name', :name])",
                {{"step", step}, {"owner", owner}, {"name", name}});
        seen += ' ' + ask("select string_agg((name, seq, send_yn)::text, ' ' order by seq) from item "
                          "where owner is not distinct from :owner",
                          {{"owner", owner}});
        EXPECT_EQ(seen, list) << name;
    }
}

// A bill of the first of January that was refunded on the third.
class RefundedBill : public Words {
  protected:
    RefundedBill()
    {
        // Rows with clr_cd '04' stand beside valid ones, even for the bill itself, and must not
        // add to them or double them. The payments name two days of refund, and the lines go back
        // on the earlier one. One message fits the fourth line; each of the others differs from it
        // in store, day, bill or cancel_type.
        tenant().script(R"(
            insert into os_master (store_idx, sal_ymd, sal_seq, clr_cd) values ('I1', '20240101', 1, null), ('I1', '20240101', 1, '04');
            insert into os_order (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt,
                                  menu_dc, code_dc, vat, ord_gb, clr_cd)
            values ('I1', '20240101', 1, 1, 'S', '01', 'set', 2, 100, 200, 4, 30, 15, 'Z', null),
                   ('I1', '20240101', 1, 2, 'B', '02', 'back', -1, -50, -50, null, null, null, 'N', null),
                   ('I1', '20240101', 1, 3, 'X', '02', 'void', 1, 70, 70, null, null, null, 'N', '04'),
                   ('I1', '20240101', 1, 4, 'G', '02', 'gift', 3, 20, 0, null, null, null, 'S', null),
                   ('I1', '20240101', 1, 5, 'L', '02', 'less', -1, 40, -40, null, null, null, 'T', null);
            insert into os_order_setitem (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_i_cd, prod_nm, qty, unit_price, amt, clr_cd)
            values ('I1', '20240101', 1, 1, 'S', 'C', '└ rice', 2, 5, 10, null), ('I1', '20240101', 1, 1, 'S', 'Y', '└ void', 1, 5, 5, '04');
            insert into os_pay (store_idx, sal_ymd, sal_seq, pay_kind, pay_amt, card_month, cancel_yn, allpay_yn, bigo)
            values ('I1', '20240101', 1, '01', 20, null, 'N', 'B', '20240104'), ('I1', '20240101', 1, '02', 100, '03', 'N', 'B', '20240103'),
                   ('I1', '20240101', 1, '02', 9, '00', 'Y', null, null), ('I1', '20240103', 1, '02', 100, '0', 'Z', 'Z', null);
            insert into os_cancel_msg (store_idx, sal_ymd, sal_seq, cancel_type, bill_no, cancel_msg)
            values ('I1', '20240101', 1, '5', '4', 'birthday'), ('I2', '20240101', 1, '5', '4', 'x'), ('I1', '20240102', 1, '5', '4', 'x'),
                   ('I1', '20240101', 2, '5', '4', 'x'), ('I1', '20240101', 1, '3', '4', 'x'))");
    }
};

TEST_F(RefundedBill, TakesItsServicesBackWithTheirReason)
{
    // The gift has an amt of 0, so its worth is reckoned as 3 * 20 = 60. The set counts as a
    // service too but has no message. The refund turns the signs and keeps the reason.
    EXPECT_EQ(ask("select count_ymd, prod_cd, qty, amt, cancel_msg from service_line where store_idx = 'I1' "
                  "order by 1, 2"),
              "20240101,G,3,60,birthday|20240101,S,2,200,|20240103,G,-3,-60,birthday|20240103,S,-2,-200,");
}

TEST_F(RefundedBill, TakesLinesAndComponentsOffOnce)
{
    // The component takes is_takeout, prod_l1_cd and line_prod_cd from its set and loses the sign
    // before its name. For the set, dc is 4 + 30 = 34, amtsum 200 - 34 = 166 and pureamt 166 - 15
    // = 151. The gift shows in totamt and svc but adds nothing to amtsum.
    EXPECT_EQ(
        ask("select count_ymd, prod_cd, prod_nm, line_prod_cd, prod_l1_cd, is_takeout, qty, totamt, dc, "
            "amtsum, pureamt, svc from sale_line where store_idx = 'I1' and is_valid order by 1, 2"),
        "20240101,B,back,B,02,f,-1,-50,0,-50,-50,0|"
        "20240101,C,rice,S,01,t,2,10,0,10,10,0|"
        "20240101,G,gift,G,02,f,3,60,0,0,0,60|"
        "20240101,L,less,L,02,t,-1,-40,0,-40,-40,0|"
        "20240101,S,set,S,01,t,2,200,34,166,151,200|"
        "20240103,B,back,B,02,f,1,50,0,50,50,0|"
        "20240103,C,rice,S,01,t,-2,-10,0,-10,-10,0|"
        "20240103,G,gift,G,02,f,-3,-60,0,0,0,-60|"
        "20240103,L,less,L,02,t,1,40,0,40,40,0|"
        "20240103,S,set,S,01,t,-2,-200,-34,-166,-151,-200");
}

TEST_F(RefundedBill, TellsWhatBecameOfEachPayment)
{
    // A card_month of '03' is an instalment, '00' and '0' are not. The cancelled and the returned
    // payment keep a positive amt, so the amount alone does not tell what became of them. The rows
    // were inserted without a card company, and the filter expects the name that the view gives
    // them.
    EXPECT_EQ(ask("select count_ymd, state, is_instalment, amt from payment_line "
                  "where store_idx = 'I1' and pay_kind = '02' and card_company = '백업단말기' order by 1, 2"),
              "20240101,cancelled,f,9|"
              "20240101,paid,t,100|"
              "20240103,refunded,t,-100|"
              "20240103,returned,f,100");
}

TEST_F(Words, ADeliveryAppStandsInPlaceOfATable)
{
    // The name goes before the code, the code stands in where there is no name, and with nothing
    // given the result is empty.
    EXPECT_EQ(ask("select fn_get_smart_header_info(no, code, name) from (values (1, '7', 'A1', '배달앱'), "
                  "(2, '7', 'A1', null), (3, null, null, null)) b (place, no, code, name) order by place"),
              "배달앱 7|A1 7|");
}

TEST_F(Words, ShipmentsAreCountedInBoxesAndAtCost)
{
    test::asMaker(R"(
        insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1');
        insert into directory.ecm_store_info (store_idx, brand_idx) values ('I1', 'B1');
        insert into ecm_jaje_master (franchise_idx, jaje_code, release_weight, tax_sw)
        values ('F1', '10001', 2, '0'), ('F1', '10002', 0, '2');
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('O1', 'I1', 'A');
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state) values ('R1', 'I1', 'Y');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, buy_price1, total_sum)
        values ('1', 'O1', '10001', 'W', 10, 10, 100, 700), ('2', 'O1', '10002', 'W', 10, 10, 100, 1200);
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, buy_price1, total_sum)
        values ('3', 'R1', '10001', 'R', 1, 2, 100, 140))");
    // 10 in unit 'W' at weight 2 are 5 boxes, at 100 each 500, and 550 with a tenth of tax. With a
    // release_weight of 0 the 10 count as 10 boxes, and tax_sw '2' adds no tax. Unit 'R' is boxes
    // already. The return has negative figures, and its state 'Y' is not confirmed.
    EXPECT_EQ(ask("select is_confirmed, box_qty::float, cost::float, cost_with_vat::float, total_sum from "
                  "shipment_line "
                  "where franchise_idx = 'F1' order by balju_list_idx"),
              "t,5,500,550,700|t,10,1000,1000,1200|f,-1,-100,-110,-140");
}

TEST_F(Words, WithoutAWeightNobodyKnowsTheBoxes)
{
    // At weight 10 there are 2 boxes and 20 / 10 = 2 more, together 4. At weight 0 the second line
    // is unknown, and known_sum then gives null, where a plain sum would skip it and report 2.
    EXPECT_EQ(ask("select weight, known_sum(boxes_in(unit, qty, qty, weight))::float "
                  "from (values ('R', 2), ('W', 20)) line (unit, qty), unnest('{0,10}'::numeric[]) weight "
                  "group by weight order by weight"),
              "0,|10,4");
}

TEST_F(Words, AProfitIsAShareOfTheSale)
{
    // (1000 - 800) / 1000 is 20 percent. With a sale of 0 there is nothing to divide by, and the
    // result is the bare sign of sale less cost.
    EXPECT_EQ(
        ask("select profit_rate(1000, 800)::float, profit_rate(0, 9), profit_rate(0, 0), profit_rate(0, -9)"),
        "20,-1,0,1");
}

TEST_F(Words, EachTypeOfPriceIsAColumnOfTheMaterial)
{
    tenant().exec("insert into ecm_jaje_master (franchise_idx, jaje_code) values ('F1', '10001')");
    tenant().exec("update ecm_jaje_master set release_price1 = 1, release_price2 = 2, release_price3 = 3, "
                  "release_price4 = 4, "
                  "release_price5 = 5, release_price6 = 6, release_price7 = 7, release_price8 = 8 where "
                  "jaje_code = '10001'");
    // Each price equals its number, so the text spells out which columns were chosen. ' 3' is read
    // as 3, and the unknown '9' and null fall back to the first price. string_agg skips nulls, so
    // a missing price would shorten the text, and ordinality keeps the order.
    EXPECT_EQ(
        ask("select string_agg(release_price_of(m, type)::text, '' order by place) from ecm_jaje_master m, "
            "unnest(array['1', '2', '3', '4', '5', '6', '7', '8', ' 3', '9', null]) with ordinality t (type, "
            "place) "
            "where franchise_idx = 'F1' and jaje_code = '10001'"),
        "12345678311");
}

TEST_F(Words, AShelfLifeTellsItsUnit)
{
    // The last digit is the unit, 0 for hours, 1 for days, 2 for months and 3 for years, and the
    // digits before it are the number: 121 is 12 days.
    EXPECT_EQ(
        ask("select string_agg(shelf_life_text(stored), ' ') from unnest('{240,121,32,13}'::text[]) stored"),
        "24시 12일 3월 1년");
}

TEST_F(Words, GrowthIsReckonedFromTheEarlierAmount)
{
    // An earlier amount of 0 allows no ratio, and 5 after it gives 100. From -5 to 0 gives 0,
    // where the plain formula would give -100.
    EXPECT_EQ(ask("select growth_of(150, 100)::float, growth_of(50, 100)::float, growth_of(5, 0), "
                  "growth_of(0, -5)"),
              "50,-50,100,0");
}

TEST_F(Words, AMovementOfADepositHasAName)
{
    // A code without a name of its own, here '3', gets the general last one.
    EXPECT_EQ(ask("select deposit_movement('0'), deposit_movement('1'), deposit_movement('2'), "
                  "deposit_movement('3')"),
              "적립,사용,절사,기타");
}

TEST_F(Words, StockIsWhatMovedUpToADay)
{
    // Only day sums are written here. F1 has one correction with a center_code of null and one
    // with the column left to its default; both belong to the same stock, -1 - 2 = -3. The 500 of
    // F2 must stay out of it.
    tenant().script(R"(
        insert into erp_store_balju_day_sum (franchise_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, chulgo_qty)
        values ('F1', 'M', '2024-01-31', 100, 900, 0), ('F1', 'M', '2024-02-01', 0, 0, 10),
               ('F1', 'M', '2024-02-10', 0, 0, 20), ('F1', 'M', '2024-03-02', 0, 0, 40);
        insert into erp_center_mat_day_sum (franchise_idx, center_code, mat_in_cd, base_day, recalc_qty)
        values ('F1', null, 'M', '2024-01-05', -1), ('F2', null, 'M', '2024-01-05', 500);
        insert into erp_center_mat_day_sum (franchise_idx, mat_in_cd, base_day, recalc_qty) values ('F1', 'M', '2024-01-06', -2);
        insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, ipgo_qty, pos_etc_sale_qty, trans_out_qty)
        values ('I1', 'M', '2024-02-29', 9, 2, 3);
        insert into erp_material_day_sum (store_idx, mat_in_cd, base_day, ipgo_qty, sale_qty, return_qty)
        values ('I1', 'M', '2024-01-09', 8, 0, 1), ('I1', 'M', '2024-02-11', 0, 2, 0))");
    // last_qty is the stock before the first day: 100 - 10 - 3 = 87, and less the 20 within the
    // range 67, while the 40 of 2 March lie outside. Both ends belong to the range, as the single
    // day of 1 February shows. A range that ends before it begins has no row. The store has 9 - 2
    // - 3 = 4. Own material shows its sales as chulgo_qty, 7 - 2 = 5, and has no amounts.
    const struct {
        const char *arguments, *stock;
    } cases[] = {
        {"'centre', 'F1', '2024-02-10', '2024-03-01'", "87,900,20,67,900"},
        {"'centre', 'F1', '2024-02-01', '2024-02-01'", "97,900,10,87,900"},
        {"'centre', 'F1', '2024-01-31', '2024-03-31'", "-3,0,70,27,900"},
        {"'centre', 'F1', '2024-03-01', '2024-01-01'", ""},
        {"'store', 'I1', '2024-02-10', '2024-02-29'", "0,0,0,4,0"},
        {"'own', 'I1', '2024-02-10', '2024-02-29'", "7,,2,5,"},
    };
    for (const auto& [arguments, stock] : cases)
        EXPECT_EQ(ask(QByteArray("select last_qty, last_sum, chulgo_qty, late_qty, late_sum from stock_on(") +
                      arguments + ")"),
                  stock)
            << arguments;
    // One row each for F1 and F2: the two corrections of F1 share their month, or there would be
    // three.
    EXPECT_EQ(ask("select count(*) from erp_center_mat_month_sum where mat_in_cd = 'M'"), "2");
}

TEST_F(Words, GoodsThatOnlyMovedInTheListHaveNoHistory)
{
    const QByteArray count = "select count(*) from pi_master_history";
    const int before = ask(count).toInt();
    // These three columns may change on all goods at once without leaving a trace in the history.
    tenant().exec("update pi_master set seq = coalesce(seq, 0) + 1, upd_dt = sysdate(), send_yn = 'N'");
    EXPECT_EQ(ask(count).toInt(), before);
    // exec returns the number of rows it changed, and each of them has to leave one row of
    // history.
    const qint64 renamed =
        tenant().exec("update pi_master set prod_nm = 'x' where store_idx = 'I24010200001'");
    EXPECT_EQ(ask(count).toInt(), before + renamed);
}

TEST_F(Words, EveryPriceOfAMaterialLeavesItsHistory)
{
    // The literal '7' has no type yet and so fits text and numbers alike. A history row counts if
    // all it holds, apart from create_date, equals the present material. Rows of earlier rounds
    // still have the old value in the column of this round, so just the newest one can match.
    for (const char* column : {"tax_sw", "box_qty", "release_weight", "buy_price1", "release_price1",
                               "release_price2", "release_price3", "release_price4", "release_price5",
                               "release_price6", "release_price7", "release_price8"}) {
        tenant().exec("update ecm_jaje_master set " + QByteArray(column) +
                      " = '7' where jaje_code = '10001'");
        EXPECT_EQ(ask(R"(
            select count(*) from elg_ecm_jaje_master_history h join ecm_jaje_master m using (franchise_idx, jaje_code)
            where jaje_code = '10001' and to_jsonb(m) @> to_jsonb(h) - 'create_date')"),
                  "1")
            << column;
    }
}

TEST_F(Words, PricesOfAGroupForItsMembersLeaveTheirHistoryAndTheDayTheyAreSent)
{
    // The other three rows differ from the first in one part of the key each, and the day inserted
    // at the end must reach none of them.
    tenant().script(R"(
        insert into ecm_jaje_master_group (master_franchise_idx, franchise_idx, jaje_code, s_release_price1, s_release_price2,
            s_release_price3, s_release_price4, s_release_price5, s_release_price6, s_release_price7, s_release_price8, user_idx, use_yn)
        select *, 1, 2, 3, 4, 5, 6, 7, 8, 'U', 'Y' from (values ('M', 'F1', 'J'), ('M', 'F1', 'K'), ('M', 'F2', 'J'), ('N', 'F1', 'J')) k;
        update ecm_jaje_master_group set s_release_price1 = 9, upd_date = sysdate();
        update ecm_jaje_master_group set use_yn = 'N';
        insert into ecm_jaje_master_group_apply (master_franchise_idx, franchise_idx, jaje_code, apply_date)
        values ('M', 'F1', 'J', '2024-01-02'))");
    // Each row shows the prices as they stood after its step, so the first digit goes from 1 to 9.
    // Setting use_yn to 'N' is noted as a cancellation and not as a change, and the day of sending
    // adds no fourth row. ctid stands for the order of insertion, which holds while the table
    // reuses no space.
    EXPECT_EQ(
        ask("select work_state, use_yn, user_idx, concat(s_release_price1, s_release_price2, "
            "s_release_price3, s_release_price4, s_release_price5, s_release_price6, s_release_price7, "
            "s_release_price8) from elg_ecm_jaje_master_group where (master_franchise_idx, franchise_idx, "
            "jaje_code) = ('M', 'F1', 'J') order by ctid"),
        "등록,Y,U,12345678|수정,Y,U,92345678|취소,N,U,92345678");
    EXPECT_EQ(ask("select master_franchise_idx, franchise_idx, jaje_code, apply_date::date "
                  "from ecm_jaje_master_group where apply_date is not null"),
              "M,F1,J,2024-01-02");
}

TEST_F(Words, EachStepOfAVoucherIsNoted)
{
    // Four statements leave three steps per kind, because a new chulgo_date without a new state is
    // not noted.
    for (const char* vouchers : {"erp_store_balju", "erp_store_banpum", "erp_store_disuse"})
        tenant().script(QByteArray(R"(
            insert into $v (balju_idx, store_idx, jeonpyo_state, reg_id) values ('V', 'I1', 'N', 'A');
            update $v set chulgo_date = '2024-01-01' where balju_idx = 'V';
            update $v set jeonpyo_state = 'Y', upd_id = 'B' where balju_idx = 'V';
            delete from $v where balju_idx = 'V')")
                            .replace("$v", vouchers));
    // concat skips nulls, so INA is an insert into state 'N' by A, UNYB an update from 'N' to 'Y'
    // by B, and DYB a delete in state 'Y' with B as its last user.
    EXPECT_EQ(ask(R"(
        select string_agg(steps, ' ' order by steps) from (
            select balju_type || string_agg(concat(':', work_state, from_state, to_state, user_id), '' order by ctid) as steps
            from elg_erp_store_balju_state where balju_idx = 'V' group by balju_type) kinds)"),
              "BALJU:INA:UNYB:DYB BANPUM:INA:UNYB:DYB DISUSE:INA:UNYB:DYB");
    // The insert is left out because the voucher had no day yet. The later steps of all three
    // kinds must carry the same store and day, or distinct would give more than one row.
    EXPECT_EQ(ask("select distinct store_idx, chulgo_date::date from elg_erp_store_balju_state "
                  "where balju_idx = 'V' and work_state <> 'I'"),
              "I1,2024-01-01");
}

TEST_F(Words, OwnMaterialsCountAtTheirPurchasePriceInTheHistory)
{
    // Material N with its price of 7 shows whether the price is looked up by material and not by
    // store alone.
    tenant().script(R"(
        insert into erp_material_input (store_idx, mat_in_cd, mat_in_purchase_money) values ('I1', 'M', 10), ('I1', 'N', 7);
        insert into erp_material_day_sum (store_idx, mat_in_cd, base_day, ipgo_qty, return_qty, recalc_qty, sale_qty, sale_sum)
        values ('I1', 'M', '2024-01-01', 2, 3, 4, 5, 99);
        delete from erp_material_day_sum where store_idx = 'I1')");
    // At a price of 10 the quantities 2, 3 and 4 become 20, 30 and 40, while sale_sum stays at the
    // 99 that was written. A delete fills the old quantities and leaves the new figures null.
    EXPECT_EQ(ask("select gubun, mat_in_cd, base_day, ipgo_sum, return_sum, recalc_sum, sale_qty, sale_sum, "
                  "old_ipgo_qty, old_return_qty, old_recalc_qty, old_sale_qty from "
                  "erp_material_day_sum_history where store_idx = 'I1' "
                  "order by emds_idx"),
              "INSERT,M,2024-01-01,20,30,40,5,99,,,,|DELETE,M,2024-01-01,,,,,,2,3,4,5");
}
