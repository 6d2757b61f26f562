// The views and functions that many reports stand on.
#include "support/database.h"

#include <gtest/gtest.h>

class Words : public testing::Test {
  protected:
    QString rows(const QByteArray& statement)
    {
        return session->value("select string_agg(r::text, ' ') from (" + statement + ") r");
    }
    const test::Database database;
    const std::unique_ptr<db::Session> session = database.owner();
};

TEST_F(Words, GoodsAndPaymentsAddUpToTheBillsOfEachDay)
{
    EXPECT_EQ(rows(R"(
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
              "(t,0)");
}

TEST_F(Words, SalesFiguresAreTheSameHoweverTheyAreCut)
{
    const auto total = [&](const QByteArray& cut) {
        return rows("select sum(cnt), sum(amtsum), sum(soduk), sum(ncash) from sales_figures("
                    "array['I24010200001', 'I24010200002'], '2', '3', " +
                    cut + ")");
    };
    session->exec(
        "insert into os_pay (store_idx, sal_ymd, pay_kind, pay_amt, card_apv_date, cancel_yn) select "
        "store_idx, max(sal_ymd), '01', 7, '20240101', 'N' from os_master group by 1"); // without a number
    const QString whole = rows(R"(
        select sum(cnt), sum(amtsum), max(soduk), sum(cash) - max(soduk)
        from sale_figure, (select sum(pay_amt) as soduk from os_pay
                           where store_idx in ('I24010200001', 'I24010200002') and pay_kind = '01' and cancel_yn = 'N'
                             and card_no is not null and card_apv_date is not null and refund_ymd is null) p
        where store_idx in ('I24010200001', 'I24010200002') and clr_cd is null)");
    for (const char* cut :
         {"by_store => false", "'day'", "'month', false", "'weekday'", "'hour', false", "'pos'"})
        EXPECT_EQ(total(cut), whole) << cut;

    session->exec("insert into os_master (store_idx, sal_ymd, clr_cd) values ('I1', '20240107', null), "
                  "('I1', '20240107', '04'), ('I1', '20240107', '02'), ('I1', '20240201', ''), ('I1', "
                  "'20240230', null)");
    EXPECT_EQ(
        rows("select key, cnt from sales_figures('{I1}', '20240107', '20240301', 'weekday') order by 1"),
        "(1,1) (5,1) (,1)"); // no day of the week is the 30th of February
    EXPECT_EQ(rows("select store_idx, key, cnt from sales_figures('{I1}', '2024', '2025', 'month', false, "
                   "loose => true) order by 2"),
              "(,202401,2) (,202402,2)");

    session->script(R"(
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
    for (const char* figures :
         {"sale_figure where store_idx = 'I2' and count_ymd between '20240101' and '20240131'",
          "sales_figures('{I2}', '20240101', '20240131')"})
        EXPECT_EQ(session->value(QByteArray(R"(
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
    EXPECT_EQ(rows("select soduk, ncash from sales_figures('{I2}', '20240101', '20240131')"), "(47,-316)");
}

TEST_F(Words, WhatOthersLeaveEmptyIsNull)
{
    EXPECT_EQ(rows(R"(
        select relname from pg_class c
        where relnamespace = 'tenant'::regnamespace
          and obj_description(oid, 'pg_class') ~ 'written by (its|the (?!database))|also written|and the (smartphone|stores'' terminals)'
          and not exists (select from pg_trigger where tgrelid = c.oid and tgname = 'empty_is_null'))"),
              "");
    session->exec("insert into os_pay (store_idx, cancel_yn, allpay_yn, bigo, card_no) values ('I1', 'N', "
                  "'B', '20240101', '')");
    session->exec("update os_pay set allpay_yn = '' where store_idx = 'I1'");
    EXPECT_EQ(
        rows("select cancel_yn, allpay_yn, bigo, card_no, refund_ymd from os_pay where store_idx = 'I1'"),
        "(N,,20240101,,)");
}

TEST_F(Words, ATextThatIsNoTimeIsNull)
{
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
        EXPECT_EQ(session->value("select written_moment(:written)", {{"written", written}}), moment)
            << written;
}

TEST_F(Words, AMessageAccountHasAProductCashAndMessagesOfItsOwn)
{
    session->exec("call directory.open_message_account(:user, '4001')",
                  {{"user", session->value("select us_idx from directory.erp_user where us_code = 'HEAD'")}});
    session->script(R"(
        update directory.msg_smsinfo set callback_no = '1';
        update directory.msg_lmsinfo set callback_no = '2';
        update directory.msg_mmsinfo set callback_no = '3')");
    EXPECT_EQ(rows(R"(
        select login_id, sms_prdt_cd, lms_prdt_cd, mms_prdt_cd, sms_callback_no, lms_callback_no, mms_callback_no
        from directory.view_smsmsginfo_all where '4001' in (sms_prdt_cd, lms_prdt_cd, mms_prdt_cd))"),
              "(HEAD,4001,4001,4001,1,2,3)");

    // A new one begins prepaid, without credits, and with all rules off.
    session->script(R"(
        insert into directory.erp_user (us_idx, us_code, franchise_idx, us_store_idx, us_fran_or_store, us_use_yn)
        values ('U', 'NEW', 'F11062000001', 'I24010200001', '2', 'Y');
        call directory.open_message_account('U');
        delete from directory.msg_auto_option_detail where msg_user_idx = 'U' and ma_option_title = '생일';
        call directory.open_message_account('U'))");
    EXPECT_EQ(session->value("select user_type from directory.msg_smsinfo where user_idx = 'U'"), "S")
        << "by which it pays";
    EXPECT_EQ(rows("select user_type, sms_prdt_cd, lms_prdt_cd, mms_prdt_cd, sms_paid_cnt, lms_paid_cnt, "
                   "mms_paid_cnt, "
                   "sms_send_yn, tarncash from directory.view_smsmsginfo_all where login_id = 'NEW'"),
              "(S,2001,2001,2001,0,0,0,Y,0)");
    EXPECT_EQ(
        rows("select count(*), ma_use_yn, ma_state, ma_sendtype, ma_franchise_idx, ma_store_idx, "
             "ma_farnorstore "
             "from directory.msg_auto_option_detail where msg_user_idx = 'U' group by 2, 3, 4, 5, 6, 7"),
        "(11,N,STOP,SMS,F11062000001,I24010200001,2)");

    // Credits are bought with its own cash, at the price of franchises or that of stores.
    const struct {
        const char *login, *kind;
        int credits, seenPrice;
        const char* answer;
    } cases[] = {{"STORE1", "SMS", 1819, 22, "NO_CASH"},
                 {"STORE1", "SMS", 10, 20, "PRICE 22"},
                 {"STORE3", "SMS", 10, 22, "BARRED"},
                 {"STORE1", "LMS", 10, 55, "SUCCESS"},
                 {"HEAD", "MMS", 200, 200, "SUCCESS"}};
    for (const auto& [login, kind, credits, seenPrice, answer] : cases)
        EXPECT_EQ(
            session->value("select directory.convert_message_cash(franchise_idx, us_idx, :kind, :credits, "
                           "us_name, '010', :price) "
                           "from directory.erp_user where us_code = :login",
                           {{"login", login}, {"kind", kind}, {"credits", credits}, {"price", seenPrice}}),
            answer)
            << login << ' ' << kind;
    for (const auto& [franchise, credits] :
         {std::pair("F11062000001", "0"), {"F11062000001", "-10"}, {"F24010200001", "10"}})
        EXPECT_THROW(session->value("select directory.convert_message_cash(:franchise, us_idx, 'SMS', "
                                    ":credits, us_name, '010', 22) "
                                    "from directory.erp_user where us_code = 'STORE1'",
                                    {{"franchise", franchise}, {"credits", credits}}),
                     db::Error)
            << franchise << ' ' << credits;
    EXPECT_EQ(rows("select login_id, user_type, prdt_name, tarncash, sms_paid_cnt, sms_event_cnt, "
                   "lms_paid_cnt, mms_paid_cnt, sms_send_yn, sms_status, erp_status "
                   "from directory.view_smsmsginfo_all "
                   "where tarncash not in (0, 40000) or login_id = 'HEAD' order by 1"),
              "(HEAD,F,\"후불간접(기본료내)\",0,500,0,100,230,Y,사용중,이용중) "
              "(STORE1,S,선불,39450,500,20,110,30,Y,사용중,이용중)");
    EXPECT_EQ(rows("select mex_type, mex_original_cnt, mex_change_cnt, mex_change_use_cash, "
                   "mex_old_tarncash, mex_new_tarncash, mex_sms_unitfee, mex_lms_unitfee, "
                   "mex_mms_unitfee, mex_tel from directory.msg_tarncash_change_log where mex_tel = '010' "
                   "order by mex_idx"),
              "(LMS,100,10,550,40000,39450,22,55,220,010) (MMS,30,200,40000,40000,0,20,50,200,010)");

    // It sends to its own recipients of the batch, and takes back only what it has waiting.
    session->script(R"(
        update directory.msg_smsinfo set use_cnt = paid_cnt - 1, event_cnt = event_use_cnt; -- just enough
        insert into directory.msg_option_list (option_type, option_cd, option_nm1, option_seq, use_yn)
        values ('SMS_COMBINE', 'retired', '{$옛것}', 0, 'N'), ('another', 'another', '{$다른것}', 0, 'Y');
        insert into message.send_new_temp (send_tmp_cd, send_user_idx, send_gubun, send_phone, etc1)
        values ('B', 'I24010220101', 'S', '01000000001', '가'), ('other', 'I24010220101', 'S', '01000000002', null),
               ('B', 'other', 'S', '01000000003', null), ('B', 'I24010220101', 'F', '01000000004', null))");
    for (const auto& [franchise, answer] :
         {std::pair("F24010200001", "SMS 사용등록이 되지 않았습니다.-0-0"), {"F11062000001", "SUCCESS-1-1"}})
        EXPECT_EQ(session->value("select message.fn_new_combine_sms(:franchise, 'I24010220101', 'B', "
                                 "'15880000', 'S', '{$이름}님', null, 'Y', null)",
                                 {{"franchise", franchise}}),
                  answer);
    EXPECT_EQ(rows("select tr_phone, tr_msg from message.sc_tran where tr_callback = '15880000'"),
              "(01000000001,가님)");
    session->script(R"(
        truncate message.sc_tran, message.mms_msg;
        insert into message.sc_tran (tr_id, tr_etc5, tr_sendstat)
        values ('I24010220101', 'F11062000001', '0'), ('other', 'F11062000001', '0'),
               ('I24010220101', 'other', '0'), ('I24010220101', 'F11062000001', '1');
        insert into message.mms_msg (id, etc3, status, file_cnt, file_cnt_real)
        select tr_id, tr_etc5, tr_sendstat, files, files from message.sc_tran, unnest('{0, 1}'::integer[]) files)");
    for (const char* kind : {"LMS", "MMS", "SMS"})
        EXPECT_EQ(
            session->value("select message.cancel_reserved_messages(:kind, 'F11062000001', 'I24010220101')",
                           {{"kind", kind}}),
            "1")
            << kind;
}

TEST_F(Words, RowsMoveOnePlaceWithinTheirList)
{
    session->script(R"(
        create temp table item (owner text, name text, seq integer, send_yn text default 'Y');
        insert into item (owner, name, seq) values ('o''1', 'a', 10), ('o''1', 'b', 20), ('o2', 'x', 25), ('o''1', 'c', 30),
                                                   (null, 'p', 5), (null, 'q', 5), (null, 'r', null))");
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
        QString seen = session->value(
            "select move_place('item', 'seq', :step, array['owner', :owner], array['name', :name])",
            {{"step", step}, {"owner", owner}, {"name", name}});
        seen +=
            ' ' + session->value("select string_agg((name, seq, send_yn)::text, ' ' order by seq) from item "
                                 "where owner is not distinct from :owner",
                                 {{"owner", owner}});
        EXPECT_EQ(seen, list) << name;
    }
}

TEST_F(Words, ARefundTakesLinesAndComponentsOffOnce)
{
    session->script(R"(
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
    EXPECT_EQ(rows("select count_ymd, prod_cd, qty, amt, cancel_msg from service_line where store_idx = 'I1' "
                   "order by 1, 2"),
              "(20240101,G,3,60,birthday) (20240101,S,2,200,) (20240103,G,-3,-60,birthday) "
              "(20240103,S,-2,-200,)");
    EXPECT_EQ(
        rows("select count_ymd, prod_cd, prod_nm, line_prod_cd, prod_l1_cd, is_takeout, qty, totamt, dc, "
             "amtsum, pureamt, svc from sale_line where store_idx = 'I1' and is_valid order by 1, 2"),
        "(20240101,B,back,B,02,f,-1,-50,0,-50,-50,0) "
        "(20240101,C,rice,S,01,t,2,10,0,10,10,0) "
        "(20240101,G,gift,G,02,f,3,60,0,0,0,60) "
        "(20240101,L,less,L,02,t,-1,-40,0,-40,-40,0) "
        "(20240101,S,set,S,01,t,2,200,34,166,151,200) "
        "(20240103,B,back,B,02,f,1,50,0,50,50,0) "
        "(20240103,C,rice,S,01,t,-2,-10,0,-10,-10,0) "
        "(20240103,G,gift,G,02,f,-3,-60,0,0,0,-60) "
        "(20240103,L,less,L,02,t,1,40,0,40,40,0) "
        "(20240103,S,set,S,01,t,-2,-200,-34,-166,-151,-200)");
    EXPECT_EQ(
        rows("select count_ymd, state, is_instalment, amt from payment_line "
             "where store_idx = 'I1' and pay_kind = '02' and card_company = '백업단말기' order by 1, 2"),
        "(20240101,cancelled,f,9) (20240101,paid,t,100) (20240103,refunded,t,-100) "
        "(20240103,returned,f,100)");
}

TEST_F(Words, ADeliveryAppStandsInPlaceOfATable)
{
    EXPECT_EQ(rows("select fn_get_smart_header_info(no, code, name) from (values (1, '7', 'A1', '배달앱'), "
                   "(2, '7', 'A1', null), (3, null, null, null)) b (place, no, code, name) order by place"),
              "(\"배달앱 7\") (\"A1 7\") ()");
}

TEST_F(Words, ShipmentsAreCountedInBoxesAndAtCost)
{
    session->script(R"(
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
    EXPECT_EQ(rows("select is_confirmed, box_qty::float, cost::float, cost_with_vat::float, total_sum from "
                   "shipment_line "
                   "where franchise_idx = 'F1' order by balju_list_idx"),
              "(t,5,500,550,700) (t,10,1000,1000,1200) (f,-1,-100,-110,-140)");
    EXPECT_EQ(
        rows(
            "select profit_rate(1000, 800)::float, profit_rate(0, 9), profit_rate(0, 0), profit_rate(0, -9)"),
        "(20,-1,0,1)");
    session->exec("update ecm_jaje_master set release_price1 = 1, release_price2 = 2, release_price3 = 3, "
                  "release_price4 = 4, "
                  "release_price5 = 5, release_price6 = 6, release_price7 = 7, release_price8 = 8 where "
                  "jaje_code = '10001'");
    EXPECT_EQ(
        session->value(
            "select string_agg(release_price_of(m, type)::text, '' order by place) from ecm_jaje_master m, "
            "unnest(array['1', '2', '3', '4', '5', '6', '7', '8', ' 3', '9', null]) with ordinality t (type, "
            "place) "
            "where franchise_idx = 'F1' and jaje_code = '10001'"),
        "12345678311");
    EXPECT_EQ(
        session->value(
            "select string_agg(shelf_life_text(stored), ' ') from unnest('{240,121,32,13}'::text[]) stored"),
        "24시 12일 3월 1년");
}

TEST_F(Words, GrowthIsReckonedFromTheEarlierAmount)
{
    EXPECT_EQ(rows("select growth_of(150, 100)::float, growth_of(50, 100)::float, growth_of(5, 0), "
                   "growth_of(0, -5)"),
              "(50,-50,100,0)");
    EXPECT_EQ(rows("select deposit_movement('0'), deposit_movement('1'), deposit_movement('2'), "
                   "deposit_movement('3')"),
              "(적립,사용,절사,기타)");
}

TEST_F(Words, StockIsWhatMovedUpToADay)
{
    session->script(R"(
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
    const struct {
        const char *arguments, *stock;
    } cases[] = {
        {"'centre', 'F1', '2024-02-10', '2024-03-01'", "(87,900,20,67,900)"},
        {"'centre', 'F1', '2024-02-01', '2024-02-01'", "(97,900,10,87,900)"},
        {"'centre', 'F1', '2024-01-31', '2024-03-31'", "(-3,0,70,27,900)"},
        {"'centre', 'F1', '2024-03-01', '2024-01-01'", ""},
        {"'store', 'I1', '2024-02-10', '2024-02-29'", "(0,0,0,4,0)"},
        {"'own', 'I1', '2024-02-10', '2024-02-29'", "(7,,2,5,)"},
    };
    for (const auto& [arguments, stock] : cases)
        EXPECT_EQ(
            rows(QByteArray("select last_qty, last_sum, chulgo_qty, late_qty, late_sum from stock_on(") +
                 arguments + ")"),
            stock)
            << arguments;
    EXPECT_EQ(session->value("select count(*) from erp_center_mat_month_sum where mat_in_cd = 'M'"), "2");
}

TEST_F(Words, GoodsThatOnlyMovedInTheListHaveNoHistory)
{
    const QByteArray count = "select count(*) from pi_master_history";
    const int before = session->value(count).toInt();
    session->exec("update pi_master set seq = coalesce(seq, 0) + 1, upd_dt = sysdate(), send_yn = 'N'");
    EXPECT_EQ(session->value(count).toInt(), before);
    const qint64 renamed =
        session->exec("update pi_master set prod_nm = 'x' where store_idx = 'I24010200001'");
    EXPECT_EQ(session->value(count).toInt(), before + renamed);
}

TEST_F(Words, EveryPriceOfAMaterialLeavesItsHistory)
{
    for (const char* column : {"tax_sw", "box_qty", "release_weight", "buy_price1", "release_price1",
                               "release_price2", "release_price3", "release_price4", "release_price5",
                               "release_price6", "release_price7", "release_price8"}) {
        session->exec("update ecm_jaje_master set " + QByteArray(column) +
                      " = '7' where jaje_code = '10001'");
        EXPECT_EQ(session->value(R"(
            select count(*) from elg_ecm_jaje_master_history h join ecm_jaje_master m using (franchise_idx, jaje_code)
            where jaje_code = '10001' and to_jsonb(m) @> to_jsonb(h) - 'create_date')"),
                  "1")
            << column;
    }
    // Those of a group's master for its members, until and when they are sent.
    session->script(R"(
        insert into ecm_jaje_master_group (master_franchise_idx, franchise_idx, jaje_code, s_release_price1, s_release_price2,
            s_release_price3, s_release_price4, s_release_price5, s_release_price6, s_release_price7, s_release_price8, user_idx, use_yn)
        select *, 1, 2, 3, 4, 5, 6, 7, 8, 'U', 'Y' from (values ('M', 'F1', 'J'), ('M', 'F1', 'K'), ('M', 'F2', 'J'), ('N', 'F1', 'J')) k;
        update ecm_jaje_master_group set s_release_price1 = 9, upd_date = sysdate();
        update ecm_jaje_master_group set use_yn = 'N';
        insert into ecm_jaje_master_group_apply (master_franchise_idx, franchise_idx, jaje_code, apply_date)
        values ('M', 'F1', 'J', '2024-01-02'))");
    EXPECT_EQ(
        rows("select work_state, use_yn, user_idx, concat(s_release_price1, s_release_price2, "
             "s_release_price3, s_release_price4, s_release_price5, s_release_price6, s_release_price7, "
             "s_release_price8) from elg_ecm_jaje_master_group where (master_franchise_idx, franchise_idx, "
             "jaje_code) = ('M', 'F1', 'J') order by ctid"),
        "(등록,Y,U,12345678) (수정,Y,U,92345678) (취소,N,U,92345678)");
    EXPECT_EQ(rows("select master_franchise_idx, franchise_idx, jaje_code, apply_date::date "
                   "from ecm_jaje_master_group where apply_date is not null"),
              "(M,F1,J,2024-01-02)");
}

TEST_F(Words, EachStepOfAVoucherIsNoted)
{
    for (const char* vouchers : {"erp_store_balju", "erp_store_banpum", "erp_store_disuse"})
        session->script(QByteArray(R"(
            insert into $v (balju_idx, store_idx, jeonpyo_state, reg_id) values ('V', 'I1', 'N', 'A');
            update $v set chulgo_date = '2024-01-01' where balju_idx = 'V';
            update $v set jeonpyo_state = 'Y', upd_id = 'B' where balju_idx = 'V';
            delete from $v where balju_idx = 'V')")
                            .replace("$v", vouchers));
    EXPECT_EQ(session->value(R"(
        select string_agg(steps, ' ' order by steps) from (
            select balju_type || string_agg(concat(':', work_state, from_state, to_state, user_id), '' order by ctid) as steps
            from elg_erp_store_balju_state where balju_idx = 'V' group by balju_type) kinds)"),
              "BALJU:INA:UNYB:DYB BANPUM:INA:UNYB:DYB DISUSE:INA:UNYB:DYB");
    EXPECT_EQ(rows("select distinct store_idx, chulgo_date::date from elg_erp_store_balju_state "
                   "where balju_idx = 'V' and work_state <> 'I'"),
              "(I1,2024-01-01)");
}

TEST_F(Words, OwnMaterialsCountAtTheirPurchasePriceInTheHistory)
{
    session->script(R"(
        insert into erp_material_input (store_idx, mat_in_cd, mat_in_purchase_money) values ('I1', 'M', 10), ('I1', 'N', 7);
        insert into erp_material_day_sum (store_idx, mat_in_cd, base_day, ipgo_qty, return_qty, recalc_qty, sale_qty, sale_sum)
        values ('I1', 'M', '2024-01-01', 2, 3, 4, 5, 99);
        delete from erp_material_day_sum where store_idx = 'I1')");
    EXPECT_EQ(rows("select gubun, mat_in_cd, base_day, ipgo_sum, return_sum, recalc_sum, sale_qty, sale_sum, "
                   "old_ipgo_qty, old_return_qty, old_recalc_qty, old_sale_qty from "
                   "erp_material_day_sum_history where store_idx = 'I1' "
                   "order by emds_idx"),
              "(INSERT,M,2024-01-01,20,30,40,5,99,,,,) (DELETE,M,2024-01-01,,,,,,2,3,4,5)");
}

TEST_F(Words, ANewStoreMaySellAtOnce)
{
    session->script(R"(
        insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1');
        insert into directory.ecm_store_info (store_idx, brand_idx, store_nm, ceo_nm, biz_no, tel_no, cp_no, zip_no, addr, email_addr)
        values ('I1', 'B1', '새 매장', '새 점주', '123', '02', '010', '04524', '서울', 'a@b');
        call provision_store('I1'))");
    EXPECT_EQ(rows("select store_nm, pos_no, aff_nm from ss_master join cm_store using (store_idx) "
                   "join directory.ecm_store_info using (store_idx, store_nm, ceo_nm, biz_no, tel_no, cp_no, "
                   "zip_no, addr, email_addr) where store_idx = 'I1'"),
              "(\"새 매장\",001,\"새 매장\")");
    EXPECT_EQ(
        rows(
            "select dvc_cd, dvcm_nm, string_agg(dvco_dvc_cd || dvco_nm, ',' order by dvco_no) "
            "from ss_device join ss_device_model m using (store_idx) join ss_device_config using (store_idx) "
            "join ss_device_option using (store_idx) where store_idx = 'I1' and dvc_no = dvcm_dvc_no "
            "and dvcm_no = dvcc_dvcm_no and dvco_no = dvcc_dvco_no group by 1, 2, dvcm_no order by dvcm_no"),
        "(PRINTER,\"감열 프린터\",\"PORT시리얼,USBUSB,LAN네트워크\") (PRINTER,\"도트 프린터\",PORT시리얼) "
        "(CARD,\"IC 단말기\",\"PORT시리얼,USBUSB\") (SCALE,\"전자 저울\",PORT시리얼)");
    EXPECT_EQ(
        rows("select set_cd, set_nm, op_set_yn from ss_option_pos join ss_option using (store_idx) "
             "where store_idx = 'I1' and op_idx = option_idx "
             "and (op_set_yn = 'Y' or set_gb_cd = '01' and set_cd in ('01', '02', '13')) order by 1"),
        "(01,\"선불제 (주문과 함께 계산)\",Y) (02,\"후불제 (테이블 주문)\",N) (13,\"통합회원 사용\",N)");
    EXPECT_EQ(rows("select set_gb_cd, count(*) from ss_option where store_idx = 'I1' group by 1 order by 1"),
              "(01,4) (02,2) (03,1) (04,2) (05,2)");
    EXPECT_EQ(
        rows("select distinct u.no1, u.no26, f.no1, s.no1 from ss_print_useoption u "
             "join ss_print_fontoption f using (store_idx) join ss_print_shadowoption s using (store_idx) "
             "where store_idx = 'I1'"),
        "(Y,Y,N,N)");
    EXPECT_EQ(rows("select ml1_cd, ml1_nm, level1_auth, level6_auth from ml_1 where store_idx = 'I1' "
                   "and ml1_nm in ('상품관리', '판매', '할인') order by ml1_cd"),
              "(004,상품관리,1,0) (102,판매,1,1) (204,할인,1,1)");

    const auto all = [this](const char* column = "store_idx", const char* condition = "") {
        return session->value(R"(
            select string_agg(relname || n, ' ' order by relname)
            from (select relname, (xpath('//n/text()', query_to_xml(format('select count(*) as n from %s where store_idx = %L %s', oid::regclass,
                                                                           'I1', :condition::text), false, true, '')))[1]::text as n
                  from pg_class join pg_attribute on attrelid = oid
                  where relnamespace = 'tenant'::regnamespace and relkind = 'r' and attname = :column
                    and oid in (select attrelid from pg_attribute where attname = 'store_idx')) lists
            where n <> '0')",
                              {{"column", column}, {"condition", condition}});
    };
    EXPECT_EQ(all("send_yn", "and send_yn is distinct from 'N'"), "") << "its till fetches the rest";
    EXPECT_EQ(all("use_yn", "and use_yn::text = 'Y'"),
              "ac_detail1 ac_master1 dc_groupcode3 ei_hour6 fi_design1 fi_master1 ss_option11");
    // It keeps what it has deleted away.
    EXPECT_EQ(
        all(),
        "ac_detail1 ac_master1 bf_kind5 cm_store1 dc_code1 dc_groupcode3 ei_hour6 erp_barcode_information1 "
        "erp_maintenance_fee_info3 fi_design10 fi_master10 ml_146 os_order_changed1 ss_device3 "
        "ss_device_config7 ss_device_model4 ss_device_option3 ss_master1 ss_option11 ss_option_pos11 "
        "ss_print_fontoption3 ss_print_shadowoption3 ss_print_useoption3 ti_design540 ti_master540");
    session->script(R"(
        do $$
        declare
            list regclass;
        begin
            for list in select attrelid from pg_attribute join pg_class on oid = attrelid
                        where attname = 'store_idx' and relkind = 'r' and relnamespace = 'tenant'::regnamespace and relname <> 'ss_option_pos' loop
                execute format('delete from %1$s where ctid = (select min(ctid) from %1$s where store_idx = %2$L having count(*) > 1)', list, 'I1');
            end loop;
        end $$)");
    const QString left = all();
    session->exec("call provision_store('I1')");
    EXPECT_EQ(all(), left);

    session->script(R"(
        insert into directory.erp_user (franchise_idx, us_code, us_fran_or_store) values ('F1', 'BOSS', '1');
        insert into directory.ecm_brand (brand_idx, franchise_idx, brand_nm) values ('B2', 'F1', '둘째'))");
    const auto add = [this](const char* brand) {
        return session->value("select directory.add_store('분점', 'BOSS', :brand)",
                              {{"brand", QString(brand)}});
    };
    for (const char* isAdded : {"t", "f"})
        EXPECT_EQ(add("둘째"), isAdded) << "once";
    EXPECT_THROW(add("셋째"), db::Error);
    EXPECT_EQ(rows("select brand_idx, store_use, erp_use, erp_order_enable_yn from directory.ecm_store_info "
                   "join directory.edm_store_erp on erp_store_idx = store_idx where store_nm = '분점'"),
              "(B2,Y,Y,Y)");
}
