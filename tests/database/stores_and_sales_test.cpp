/*
 * Checks which stores a login may see through store_scope, and on which day a bill and its refund
 * count in counted_bill. The constructor lays out franchises, stores and logins with many near
 * misses, and the first test reads the scope back as one line of store keys. It adds settings of
 * the franchise between its checks, so their order matters.
 */
#include "fixture.h"

class StoresAndSales : public DatabaseTest {
  protected:
    StoresAndSales()
    {
        // Many rows are there to be refused: rights marked 0, rights of the user 'another', a
        // store of F9 granted to 'by store', and two settings that each miss the one for F1 by a
        // single column. I2 is closed and has no row in edm_store_erp, and I9 bears the same name
        // as I1.
        test::asMaker(R"(
            insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F1', 'tenant'), ('F6', 'tenant'), ('F7', 'tenant'),
                ('F8', 'tenant'), ('F9', 'tenant');
            insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1'), ('B2', 'F1'), ('B6', 'F6'), ('B7', 'F7'),
                ('B8', 'F8'), ('B9', 'F9');
            insert into ecm_franchise_group (master_franchise_idx, franchise_idx, is_use) values ('F1', 'F9', 'Y'), ('F1', 'F8', 'Y'),
                ('F1', 'F7', 'N'), ('F6', 'F7', 'Y');
            insert into directory.ecm_store_info (store_idx, store_nm, brand_idx, store_use) values
                ('I1', '강남점', 'B1', 'Y'), ('I2', '강북점', 'B1', 'N'), ('I3', 'Busan_점', 'B2', 'Y'), ('I9', '강남점', 'B9', 'Y'),
                ('I7', '전 회원', 'B7', 'Y'), ('I8', '회원', 'B8', 'Y');
            insert into directory.edm_store_erp (erp_idx, erp_store_idx, erp_controlcenter_idx)
            values ('E1', 'I1', '002'), ('E3', 'I3', '001');
            insert into directory.erp_user (us_idx, franchise_idx, us_fran_or_store, us_store_idx, us_ctrl_store_type) values
                ('head', 'F1', '1', null, '0'), ('by brand', 'F1', '1', null, '2'), ('by store', 'F1', '1', null, '3'),
                ('store', 'F1', '2', 'I2', '0'), ('centre', 'F1', '3', '001', '0');
            insert into erp_user_brand_mng values ('1', 'B2', 'by brand', 1), ('2', 'B1', 'by brand', 0),
                ('3', 'B1', 'another', 1);
            insert into erp_user_store_mng values ('1', 'I1', 'by store', 1), ('2', 'I9', 'by store', 1), ('3', 'I2', 'by store', 0),
                ('4', 'I3', 'another', 1);
            insert into erp_store_supervisor (ss_idx, store_idx, user_idx, select_yn, is_supervisor) values
                ('1', 'I2', 'head', 1, 0), ('2', 'I3', 'head', 0, 1), ('3', 'I1', 'head', 0, 0), ('4', 'I1', 'store', 1, 1);
            insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01) values
                ('X', 'F1', '2', 'STORE_BRAND_SELECT_TYPE_FRANCHISE', 'SELECT'), ('Y', 'F9', '1', 'STORE_BRAND_SELECT_TYPE_FRANCHISE', 'SELECT'))");
    }
};

TEST_F(StoresAndSales, EveryLoginSeesItsOwnStores)
{
    auto stores = [&](const char* arguments) {
        return ask(QByteArray("select string_agg(store_idx, ' ' order by store_idx) from store_scope(") +
                   arguments + ")");
    };
    // The franchise does not limit its users.
    EXPECT_EQ(stores("'by brand', for_vouchers => true"), "I1 I2 I3");
    // Before F1 has its setting, the brands granted to a user bind where the caller asks for it
    // with always_limited.
    EXPECT_EQ(stores("'by brand', always_limited => true"), "I3");
    tenant().exec(
        "insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01) "
        "values ('1', 'F1', '1', 'STORE_BRAND_SELECT_TYPE_FRANCHISE', 'SELECT')");
    // Names match without regard to case or outer blanks, and _ and % stand for themselves, so '%'
    // finds nothing. Either of the two supervisor flags is enough, which gives I2 and I3. Members
    // need is_use 'Y' under F1, so I7 is missing. Asking for a store outside the scope of the
    // login gives nothing and does not widen it.
    const struct {
        const char *arguments, *stores;
    } cases[] = {
        {"'head'", "I1 I2 I3"},
        {"'by brand'", "I3"},
        {"'by brand', for_vouchers => true", "I3"},
        {"'by store'", "I1"}, // never a store of another franchise
        {"'store'", "I2"},
        {"'centre'", "I3"},
        {"'centre', for_vouchers => true", "I1 I2 I3"},
        {"null", ""},
        {"'head', brand => 'B1'", "I1 I2"},
        {"'head', brand => 'B1', open => 'Y'", "I1"},
        {"'head', store_name => ' busan_'", "I3"},
        {"'head', store_name => '%'", ""},
        {"'head', supervisor => 'head'", "I2 I3"},
        {"'head', of_members => true", "I8 I9"},
        {"'head', of_members => true, member => 'F8'", "I8"},
        {"'store', store => 'I1'", ""},
        {"'by brand', store => 'I1'", ""},
    };
    for (const auto& [arguments, expected] : cases)
        EXPECT_EQ(stores(arguments), expected) << arguments;
    tenant().exec(
        "insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01) "
        "values ('2', 'F1', '1', 'BALJU_CENTER', 'PART_CENTER')");
    EXPECT_EQ(stores("'centre'"), "I1 I2 I3") << "several centres deliver to each";
}

TEST_F(StoresAndSales, RefundsOfALaterDayCountAgainstThatDay)
{
    // The first bill has two refunded payments and must still be taken off once. ORDER_PICK in
    // bigo is no day, and a cancelled payment is no refund even with a day beside it. The last
    // payment belongs to no bill.
    tenant().script(R"(
        insert into os_master (store_idx, sal_ymd, sal_seq, sal_amt) values
            ('I1', '20240101', 1, 100), ('I1', '20240101', 2, 10), ('I1', '20240102', 1, 1);
        insert into os_pay (store_idx, sal_ymd, sal_seq, cancel_yn, allpay_yn, bigo) values
            ('I1', '20240101', 1, 'N', 'B', '20240103'), ('I1', '20240101', 1, 'N', 'B', '20240103'),
            ('I1', '20240101', 2, 'N', null, 'ORDER_PICK'), ('I1', '20240102', 1, 'Y', 'B', '20240103'),
            ('I1', '20240103', 1, 'Z', 'Z', null))");
    auto sum = [&](const char* from, const char* to) {
        return ask("select concat(sum(sign), ' ', sum(sign * sal_amt)) from counted_bill "
                   "where store_idx = 'I1' and count_ymd between :from and :to",
                   {{"from", from}, {"to", to}});
    };
    EXPECT_EQ(sum("20240101", "20240101"), "2 110");
    EXPECT_EQ(sum("20240103", "20240103"), "-1 -100");
    // Over the month the refund meets its bill: 3 - 1 = 2 bills and 111 - 100 = 11.
    EXPECT_EQ(sum("20240101", "20240131"), "2 11");
}
