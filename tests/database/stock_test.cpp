/*
 * Drives the stock bookkeeping of the database through SQL: vouchers and their lines are inserted,
 * changed and deleted, and the tests read back the day and month sums, stock_on and stock_day. The
 * fixture leaves one order in state 'Y', which moves nothing yet, and a test advances it from
 * there. Where a test has a table of changes, the steps build on one another, so the expected
 * figures are running totals and no step can be moved or dropped alone. Stock is kept apart for a
 * centre, owned by a franchise, for a store, and in the last test for a store's own material.
 */
#include "fixture.h"

// Two stores, one material, and an order of it.
class Stock : public DatabaseTest {
  protected:
    Stock()
    {
        // The order holds 20 units worth 200 and has a shipment day in January. With a
        // release_weight of 10, one unit of a transfer is 10 in stock. I2 has no order and serves
        // as the other end of transfers.
        test::asMaker(R"(
            insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1');
            insert into directory.ecm_store_info (store_idx, brand_idx) values ('I1', 'B1'), ('I2', 'B1');
            insert into ecm_jaje_master (franchise_idx, jaje_code, release_weight) values ('F1', '10001', 10);
            insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date) values ('O1', 'I1', 'Y', '2024-01-31');
            insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, jaje_qty, money_sum)
            values ('OL1', 'O1', '10001', 20, 200))");
    }
};

// The sums have to follow a change to a voucher as well as one to its lines, whichever of the two
// arrives first.
TEST_F(Stock, FollowsTheVouchers)
{
    // State 'A' moves nothing, 'B' takes 20 from the centre and 'C' gives them to the store.
    // Moving the shipment from January to February leaves both totals alone. Of the purchase only
    // the line with form_types '2' counts: -30 + 90 = 60, without the 100 of the other line.
    const struct {
        // The return of 4 counts while it has a chulgo_date. The transfer line waits for its
        // voucher, then 26 - 10 = 16. Deleting the order gives back its 30, 64 + 30 = 94 and 16 -
        // 30 = -14, so deleting its lines afterwards must not give them back a second time.
        const char *change, *centre, *store; // stock in weight units
    } cases[] = {
        {"update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'O1'", "0", "0"},
        {"update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'O1'", "-20", "0"},
        {"update erp_store_balju set jeonpyo_state = 'C', ipgo_date = '2024-02-01 09:00' where balju_idx = "
         "'O1'",
         "-20", "20"},
        {"update erp_store_balju_list set jaje_qty = 30 where balju_list_idx = 'OL1'", "-30", "30"},
        {"insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, jaje_qty) values "
         "('OL2', 'O1', '10001', 5)",
         "-35", "35"},
        {"delete from erp_store_balju_list where balju_list_idx = 'OL2'", "-30", "30"},
        {"update erp_store_balju set chulgo_date = '2024-02-03', note = 'x' where balju_idx = 'O1'", "-30",
         "30"},
        {"insert into erp_purchase_order (purchase_order_idx, franchise_idx, form_types, jeonpyo_state, "
         "ipgo_date) "
         "values ('P1', 'F1', '1', 'B', '2024-02-05')",
         "-30", "30"},
        {"insert into erp_purchase_order_list (purchase_order_list_idx, purchase_order_idx, form_types, "
         "jaje_code, "
         "jaje_qty) values ('PL1', 'P1', '1', '10001', 100), ('PL2', 'P1', '2', '10001', 90)",
         "60", "30"},
        {"insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date) "
         "values ('R1', 'I1', 'A', '2024-02-06')",
         "60", "30"},
        {"insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, jaje_qty) "
         "values ('RL1', 'R1', '10001', 4)",
         "64", "26"},
        {"update erp_store_banpum set chulgo_date = null", "60", "30"},
        {"update erp_store_banpum set chulgo_date = '2024-02-06'", "64", "26"},
        {"insert into erp_store_transfer_list (transfer_list_idx, transfer_idx, jaje_code, unit_qty) "
         "values ('TL1', 'T1', '10001', 1)",
         "64", "26"},
        {"insert into erp_store_transfer (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date) "
         "values ('T1', 'I1', 'I2', 'A', '2024-02-07')",
         "64", "16"},
        {"delete from erp_store_balju where balju_idx = 'O1'", "94", "-14"},
        {"delete from erp_store_balju_list where balju_idx = 'O1'", "94", "-14"},
    };
    for (const auto& [change, centre, store] : cases) {
        tenant().exec(change);
        // Day and month sums are separate tables that have to agree after each change.
        for (const char* sums : {"day", "month"}) {
            // All days are added up, so this shows amounts but not the day of booking. Without any
            // row the sum is null, which coalesce turns into the 0 of the first case. The table is
            // an identifier and cannot be a bound value, hence db::Name.
            EXPECT_EQ(
                ask("select coalesce(sum(ipgo_qty + bipgo_qty - chulgo_qty - bchulgo_qty - disuse_qty), 0) "
                    "from :sums where franchise_idx = 'F1'",
                    {{"sums", db::Name(QString("erp_store_balju_%1_sum").arg(sums))}}),
                centre)
                << sums << ": " << change;
            EXPECT_EQ(ask("select coalesce(sum(ipgo_qty - bchulgo_qty + trans_in_qty - trans_out_qty), 0) "
                          "from :sums where store_idx = 'I1'",
                          {{"sums", db::Name(QString("erp_store_goods_%1_sum").arg(sums))}}),
                      store)
                << sums << ": " << change;
        }
    }
    // The month is stored as its last day, the 29th in a leap year, and I2 has the 10 that left
    // I1.
    EXPECT_EQ(ask("select string_agg(concat(base_year_month, ' ', trans_in_qty), ' ') "
                  "from erp_store_goods_month_sum where store_idx = 'I2'"),
              "2024-02-29 10");
}

// The vouchers fall on one day with figures that differ from each other, so a quantity or an
// amount in the wrong column of stock_on is recognised at once.
TEST_F(Stock, EachKindOfVoucherHasItsOwnQuantityAndAmount)
{
    // Purchase orders part by form_types: P1 is a receipt, P4 ends in bchulgo_qty and P5 in
    // disuse_qty. Two corrections of one day add up, 5 + 4 = 9 and 50 + 46 = 96, and do not
    // replace each other. Material 10002 does not move, and a row for it would lengthen the result
    // compared below.
    tenant().script(R"(
        update erp_store_balju set (jeonpyo_state, chulgo_date, ipgo_date) = ('C', '2024-01-30', '2024-01-30');
        insert into erp_purchase_order (purchase_order_idx, franchise_idx, form_types, jeonpyo_state, balju_date, ipgo_date)
        values ('P1', 'F1', '1', 'B', null, '2024-01-30'), ('P4', 'F1', '4', 'A', '2024-01-30', null),
               ('P5', 'F1', '5', 'A', '2024-01-30', null);
        insert into erp_purchase_order_list (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, jaje_qty, money_sum)
        values ('PL1', 'P1', '2', '10001', 90, 901), ('PL4', 'P4', '4', '10001', 5, 52), ('PL5', 'P5', '5', '10001', 6, 63);
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date) values ('R1', 'I1', 'A', '2024-01-30');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, jaje_qty, money_sum) values ('RL1', 'R1', '10001', 4, 41);
        insert into erp_store_disuse (balju_idx, store_idx, jeonpyo_state, chulgo_date) values ('R1', 'I1', 'A', '2024-01-30');
        insert into erp_store_disuse_list (balju_list_idx, balju_idx, jaje_code, jaje_qty, money_sum) values ('DL1', 'R1', '10001', 7, 74); -- numbered like the return
        insert into erp_pos_etc_sale (jeonpyo_idx, store_idx, jeonpyo_state, sale_date) values ('E1', 'I1', 'A', '2024-01-30');
        insert into erp_pos_etc_sale_recipe (jeonpyo_list_idx, jeonpyo_idx, jaje_code, sal_tot_qty, sal_amt) values ('EL1', 'E1', '10001', 8, 85);
        insert into erp_store_transfer (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date)
        values ('T1', 'I1', 'I2', 'A', '2024-01-30'), ('T2', 'I2', 'I1', 'A', '2024-01-30');
        insert into erp_store_transfer_list (transfer_list_idx, transfer_idx, jaje_code, unit_gubun, unit_qty, money_sum)
        values ('TL1', 'T1', '10001', 'W', 2, 23), ('TL2', 'T2', '10001', 'R', 1, 101);
        insert into ecm_jaje_master (franchise_idx, jaje_code, release_weight) values ('F1', '10002', 7);
        call correct_stock(array[('store', 'I1', '10001', '2024-01-30', 1, 10)::stock_change,
                                 ('centre', 'F1', '10001', '2024-01-30', 5, 50)::stock_change]);
        call correct_stock(array[('store', 'I1', '10001', '2024-01-30', 2, 24)::stock_change,
                                 ('centre', 'F1', '10001', '2024-01-30', 4, 46)::stock_change]))");
    // Later every line is corrected, and each voucher has a twin that nobody has confirmed.
    const struct {
        // The names in which the kinds differ; they fill %1 to %6 of the script in this order.
        const char *vouchers, *lines, *key, *lineKey, *quantity, *amount;
    } kinds[] = {
        {"erp_store_balju", "erp_store_balju_list", "balju_idx", "balju_list_idx", "jaje_qty", "money_sum"},
        {"erp_store_banpum", "erp_store_banpum_list", "balju_idx", "balju_list_idx", "jaje_qty", "money_sum"},
        {"erp_store_disuse", "erp_store_disuse_list", "balju_idx", "balju_list_idx", "jaje_qty", "money_sum"},
        {"erp_purchase_order", "erp_purchase_order_list", "purchase_order_idx", "purchase_order_list_idx",
         "jaje_qty", "money_sum"},
        {"erp_store_transfer", "erp_store_transfer_list", "transfer_idx", "transfer_list_idx", "unit_qty",
         "money_sum"},
        {"erp_pos_etc_sale", "erp_pos_etc_sale_recipe", "jeonpyo_idx", "jeonpyo_list_idx", "sal_tot_qty",
         "sal_amt"},
    };
    // The lines are corrected before they are copied, so the twins hold the new figures.
    // jsonb_populate_record starts from the old row and overwrites just the named columns, so a
    // twin differs in its keys and its state alone. The pattern '^..$' takes voucher keys of two
    // characters and so passes over the twins, whose keys have three.
    for (const auto& [vouchers, lines, key, lineKey, quantity, amount] : kinds)
        tenant().script(QString(R"(
            update %2 set (%5, %6) = (%5 + 1, %6 + 10) where %3 ~ '^..$';
            insert into %1 select (jsonb_populate_record(v, jsonb_build_object('%3', %3 || 'Y', 'jeonpyo_state', 'Y'))).*
            from %1 v where %3 ~ '^..$';
            insert into %2 select (jsonb_populate_record(l, jsonb_build_object('%3', %3 || 'Y', '%4', %4 || 'Y'))).*
            from %2 l where %3 ~ '^..$')")
                            .arg(vouchers, lines, key, lineKey, quantity, amount)
                            .toUtf8());
    // Each pair is quantity/amount in the order of the format call. The centre ends with 91 - 21 +
    // 5 - 6 - 7 + 9 = 71. For the store, 2 of unit 'R' come in at weight 10 as 20, while the 3 of
    // unit 'W' going out are weight already: 21 - 5 - 8 - 9 + 20 - 3 + 3 = 19. The twins add
    // nothing, and the return and the disuse stay apart in spite of their common key.
    for (const auto& [place, owner, movements, later] :
         {std::tuple("centre", "F1", "91/911 21/210 5/51 6/62 7/73 0/0 0/0 0/0 9/96 71/713",
                     "last_qty 71, last_sum 713, late_qty 71, late_sum 713"),
          {"store", "I1", "21/210 0/0 0/0 5/51 8/84 9/95 20/111 3/33 3/34 19/92",
           "last_qty 19, last_sum 92, late_qty 19, late_sum 92"}}) {
        const char* statement = R"(
            select format('%s/%s %s/%s %s/%s %s/%s %s/%s %s/%s %s/%s %s/%s %s/%s %s/%s', ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                          bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum, pos_etc_sale_qty, pos_etc_sale_sum,
                          trans_in_qty, trans_in_sum, trans_out_qty, trans_out_sum, recalc_qty, recalc_sum, late_qty, late_sum)
            from stock_on(:place, :owner, '2024-01-30', '2024-02-29'))";
        EXPECT_EQ(ask(statement, {{"place", place}, {"owner", owner}}), movements) << place;
        // The range above runs to the end of February and would hide a movement booked too late.
        // Here the stock before and after the next day must be equal and all else zero. Since the
        // row is turned into pairs of key and value, a new column that is not zero shows up too.
        const char* nextDay = R"(
            select string_agg(key || ' ' || value, ', ' order by key)
            from stock_on(:place, :owner, '2024-01-31', '2024-01-31') s, jsonb_each_text(to_jsonb(s) - 'jaje_code')
            where value <> '0')";
        EXPECT_EQ(ask(nextDay, {{"place", place}, {"owner", owner}}), later) << place;
    }
    // The pattern keeps to owners named as in this fixture, so that other data in the database
    // does not interfere.
    EXPECT_EQ(ask("select string_agg(distinct place || ' ' || owner, ', ') from stock_day "
                  "where owner ~ '^[FI].$'"),
              "centre F1, store I1, store I2");
}

TEST_F(Stock, AnOrderMovesTheStoreOnTheDayOfItsReceiptOrElseOfItsShipment)
{
    tenant().exec("update erp_store_balju set (jeonpyo_state, chulgo_date) = ('C', '2024-01-30')");
    // Returns the days that hold a receipt after the change. If the old day kept its quantity, two
    // days would come back; a row that went down to 0 is not counted.
    const auto received = [&](const char* day) {
        tenant().exec("update erp_store_balju set ipgo_date = :day where balju_idx = 'O1'", {{"day", day}});
        return ask("select string_agg(base_day::text, ' ') from erp_store_goods_day_sum "
                   "where store_idx = 'I1' and ipgo_qty <> 0");
    };
    EXPECT_EQ(received("2024-02-05 23:00"), "2024-02-05");
    EXPECT_EQ(received(""), "2024-01-30");
}

TEST_F(Stock, TheMaterialsOfAnotherShipmentGoWithTheirVoucher)
{
    // The second voucher is the control: both of its rows have to survive.
    tenant().script(R"(
        insert into erp_pos_etc_sale (jeonpyo_idx) values ('E1'), ('E2');
        insert into erp_pos_etc_sale_list (jeonpyo_list_idx, jeonpyo_idx) values ('EL1', 'E1'), ('EL2', 'E2');
        insert into erp_pos_etc_sale_recipe (jeonpyo_list_idx, jeonpyo_idx, jaje_code) values ('EL1', 'E1', '10001'), ('EL2', 'E2', '10001');
        delete from erp_pos_etc_sale where jeonpyo_idx = 'E1')");
    // The underscore stands for exactly one character, so longer keys of other data stay out. One
    // E2 comes from each table.
    EXPECT_EQ(ask("select concat((select string_agg(jeonpyo_idx, ' ') from erp_pos_etc_sale_list "
                  "where jeonpyo_idx like 'E_'), ' ', "
                  "(select string_agg(jeonpyo_idx, ' ') from erp_pos_etc_sale_recipe where "
                  "jeonpyo_idx like 'E_'))"),
              "E2 E2");
}

// A count fixes the stock at the start of its day. Later bookings for earlier days leave today's
// stock alone, and movements from that day on are added, except sales on the day of a count that
// is already past.
TEST_F(Stock, ACountHoldsWhateverIsBookedForTheDaysBefore)
{
    // These vouchers move nothing yet and are dated a day before the main count, so confirming
    // them later is a booking for the past. P1 has its day in ipgo_pre_date alone.
    tenant().script(R"(
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, chulgo_date) values ('R1', 'I1', 'Y', '2024-02-01');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, jaje_qty) values ('RL1', 'R1', '10001', 14);
        insert into erp_store_transfer (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date)
        values ('T1', 'I1', 'I2', 'Y', '2024-02-01');
        insert into erp_store_transfer_list (transfer_list_idx, transfer_idx, jaje_code, unit_qty) values ('TL1', 'T1', '10001', 1);
        insert into erp_purchase_order (purchase_order_idx, franchise_idx, form_types, jeonpyo_state, ipgo_pre_date)
        values ('P1', 'F1', '1', 'A', '2024-02-01');
        insert into erp_purchase_order_list (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, jaje_qty)
        values ('PL1', 'P1', '2', '10001', 100);
        insert into erp_material_input (store_idx, mat_in_cd) values ('I1', '0001'))");
    // Returns the script instead of running it, so that a count can stand among the plain
    // statements of the table.
    const auto count = [](const char* day, const char* centre, const char* store, const char* own) {
        // The rows are deleted at the end because the next count uses the same group 'W' and would
        // find them again.
        return QString(R"(
            insert into erp_center_mat_temp (group_idx, franchise_idx, jaje_code, user_set_date, silsa_qty, mat_data_change)
            values ('W', 'F1', '10001', '%1', %2, 'Y');
            insert into erp_store_jaje_temp (group_idx, store_idx, jaje_code, user_set_date, silsa_qty, mat_data_change)
            values ('W', 'I1', '10001', '%1', %3, 'Y');
            insert into erp_material_temp (group_idx, store_idx, mat_in_cd, user_set_date, mat_buffer, mat_data_change)
            values ('W', 'I1', '0001', '%1', %4, 'Y');
            call erp_center_mat_mng_silsa('W'); call erp_store_jaje_mng_silsa('W'); call erp_material_management_silsa('W');
            delete from erp_center_mat_temp; delete from erp_store_jaje_temp; delete from erp_material_temp)")
            .arg(day, centre, store, own)
            .toUtf8();
    };
    // A count that finds no difference is kept as well: the shipment of 31 January, confirmed
    // after it, takes nothing from the centre. An older count entered later does not replace the
    // newer one. The return moved to the day of the count does move stock: 500 + 14 = 514 and 100
    // - 14 = 86.
    const struct {
        QByteArray change;
        // The order received again with today's date stays on its first day; booked today it would
        // give 86 + 20 = 106. The missing 20 of PL3 count when they come, 514 + 20 = 534, though
        // P1 is older than the count. Own material falls by the 4 sold a day after the count and
        // by the 3 sold on the day of today's count, 57 - 4 - 3 = 50.
        const char* stocks; // of the centres, a store, and its own material
    } cases[] = {
        {count("2024-02-02", "0", "0", "0"), "0 0 0"}, // without a difference
        {"update erp_store_balju set jeonpyo_state = 'B'", "0 0 0"},
        {count("2024-02-02", "500", "100", "50"), "500 100 50"},
        {"update erp_store_balju set jeonpyo_state = 'C', ipgo_date = '2024-02-01 09:00'", "500 100 50"},
        {"update erp_store_banpum set jeonpyo_state = 'A'", "500 100 50"},
        {"update erp_store_transfer set jeonpyo_state = 'A'", "500 100 50"},
        {"update erp_purchase_order set jeonpyo_state = 'B'", "500 100 50"},
        {"update erp_store_banpum set jeonpyo_state = 'Y'", "500 100 50"},
        {"call move_store_material('I1', '0001', '2024-02-01', received => 7)", "500 100 50"},
        {"call move_store_material('I1', '0001', '2024-02-02', sold => 10)", "500 100 50"}, // a late bill
        {count("2024-01-30", "1", "2", "3"), "500 100 50"},
        {"update erp_store_banpum set jeonpyo_state = 'A', chulgo_date = '2024-02-02'", "514 86 50"},
        {"call move_store_material('I1', '0001', '2024-02-02', received => 7)", "514 86 57"},
        // What is taken back and confirmed again moves on its first day; what had been missing, when it
        // comes.
        {"update erp_store_balju set jeonpyo_state = 'B'", "514 86 57"},
        {"update erp_store_balju set jeonpyo_state = 'C', ipgo_date = sysdate()", "514 86 57"},
        {R"(insert into erp_purchase_order (purchase_order_idx, franchise_idx, form_types, jeonpyo_state, balju_date)
            values ('P2', 'F1', '4', 'A', '2024-02-01');
            insert into erp_purchase_order_list (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, jaje_qty)
            values ('PL2', 'P2', '4', '10001', 5))",
         "514 86 57"},
        {"update erp_purchase_order set jeonpyo_state = 'Y' where purchase_order_idx = 'P2'", "514 86 57"},
        {"update erp_purchase_order set jeonpyo_state = 'A' where purchase_order_idx = 'P2'", "514 86 57"},
        {R"(insert into erp_purchase_order_list (purchase_order_list_idx, purchase_order_idx, form_types, jaje_code, jaje_qty,
                                                 form_types_3_rtn_flag)
            values ('PL3', 'P1', '3', '10001', 20, 'Y');
            select jaje_miipgo('PL3', 20))",
         "534 86 57"},
        // What is sold after a count, also on its day as long as that goes on.
        {"call move_store_material('I1', '0001', '2024-02-03', sold => 4)", "534 86 53"},
        {"insert into erp_stock_count (place, owner, jaje_code, base_day) values ('own', 'I1', '0001', "
         "business_day());"
         "call move_store_material('I1', '0001', business_day(), sold => 3)",
         "534 86 50"},
    };
    for (const auto& [change, stocks] : cases) {
        tenant().script(change);
        // The left join keeps a place for which stock_on has no row, and coalesce shows it as 0.
        // trim_scale drops trailing zeros, so that the text does not depend on the scale of the
        // numbers.
        EXPECT_EQ(ask(R"(
            select string_agg(coalesce(trim_scale(late_qty), 0)::text, ' ' order by n)
            from (values (1, 'centre', 'F1'), (2, 'store', 'I1'), (3, 'own', 'I1')) p (n, place, owner)
            left join lateral stock_on(place, owner, current_date, current_date) on true)"),
                  stocks)
            << change.toStdString();
    }
}
