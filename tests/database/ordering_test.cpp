#include "fixture.h"

class Ordering : public DatabaseTest {
  protected:
    Ordering()
    {
        test::asMaker(R"(
            insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F1', 'tenant');
            insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B1', 'F1'), ('B2', 'F1');
            insert into directory.ecm_store_info (store_idx, brand_idx, store_use) values
                ('I1', 'B1', 'Y'), ('I2', 'B1', 'N'), ('I3', 'B2', 'Y');
            insert into directory.edm_store_erp (erp_idx, erp_store_idx, erp_order_enable_yn, yeosinhando, yeosin_enabled)
            values ('1', 'I1', 'Y', 1000, 'Y'), ('2', 'I2', 'Y', null, 'N'), ('3', 'I3', 'N', 0, 'N');
            insert into ecm_jaje_master (franchise_idx, jaje_code, release_weight, tax_sw)
            values ('F0', '10001', 5, '0'), ('F1', '10001', 12, '0'), ('F1', '10002', 0, '1'))");
    }
    // Of the order that is being entered.
    static constexpr auto lines =
        "string_agg(concat_ws(' ', jaje_code, unit_gubun, unit_qty::float, jaje_qty::float, "
        "total_sum::float), ', ' order by balju_list_idx) from erp_store_balju_list_temp "
        "where group_temp_idx = 'G'";
};

TEST_F(Ordering, TheCreditLeftForAVoucherCountsTheOpenOnes)
{
    tenant().script(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, chulgo_date, total_sum) values
            ('1', 'I1', 'A', current_date, 500), ('2', 'I1', 'Y', current_date, 300), ('3', 'I1', 'N', current_date, 250),
            ('4', 'I2', 'N', current_date, 250))");
    expect({{"fn_balju_yeosin_check('3')", "-50"},
            {"fn_balju_yeosin_check('2')", "200"},
            {"fn_balju_yeosin_check('4')", "0"}}); // has no limit
}

TEST_F(Ordering, IsForStoresThatAreOpenAndMayOrder)
{
    expect({{"fn_store_balju_check('I1')", "정상"},
            {"fn_store_balju_check('I2')", "중지된 매장입니다."},
            {"fn_store_balju_check('I3')", "주문이 중지된 매장입니다."},
            {"fn_store_balju_check('I9')", "등록되지 않은 매장입니다."}});
}

TEST_F(Ordering, WaitsForTheReceiptOfTheOrderBeforeWhereThatIsChecked)
{
    tenant().script(
        "insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('5', 'I1', 'B'), ('6', "
        "'I2', 'B'); "
        "insert into erp_store_balju_ctrl (store_idx, ipgo_check) values ('I1', 'N'), ('I2', 'Y')");
    expect({{"fn_store_balju_check('I1')", "정상"}});
    tenant().exec("update erp_store_balju_ctrl set ipgo_check = 'Y'");
    expect({{"fn_store_balju_check('I1')", "입고하지 않은 주문이 있습니다."}});
    tenant().exec("update erp_store_balju set jeonpyo_state = 'C' where balju_idx = '5'");
    expect({{"fn_store_balju_check('I1')", "정상"}});
}

TEST_F(Ordering, TheNoteBeforeAnOrderIsThatOfTheFranchise)
{
    tenant().script(R"(
        insert into erp_message_master values ('F1', 'STOREBALJU', 'F', '주문', 100, 'Y'), ('F1', 'OLD', 'F', '주문', 100, 'N'),
            ('F1', 'UNUSED', 'F', '주문', 100, 'Y');
        insert into erp_message_list (franchise_idx, msg_code, msg_text, fran_store_idx, fran_or_store, use_yn)
        values ('F1', 'STOREBALJU', '재고 확인', 'F1', 'F', 'Y'), ('F1', 'STOREBALJU', '매장', 'I1', 'S', 'Y'),
               ('F1', 'OLD', '옛말', 'F1', 'F', 'Y'), ('F1', 'UNUSED', '옛말', 'F1', 'F', 'N'))");
    expect({{"fn_balju_create_msg_check('F1', 'STOREBALJU', 'F', 'F')", "재고 확인"},
            {"fn_balju_create_msg_check('F2', 'STOREBALJU', 'F', 'F')", ""},
            {"fn_balju_create_msg_check('F1', 'OLD', 'F', 'F')", ""},
            {"fn_balju_create_msg_check('F1', 'UNUSED', 'F', 'F')", ""}});
}

TEST_F(Ordering, RestsOnHolidaysWhileTheCalendarIsInUse)
{
    tenant().script(R"(
        insert into erp_event_calendar values ('F1', '2024-01-05', 0, null), ('F1', '2024-01-06', 1, null),
            ('F1', '2024-01-08', 0, '창립기념일');
        insert into erp_event_calendar values ('F0', '2024-01-04', 0, '남의 휴일');
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, use_yn)
        values ('F0', 'F0', '1', 'BALJU_HOLIDAY_USE', 'Y'), ('N', 'F1', '1', 'BALJU_HOLIDAY_USE', 'N'),
               ('O', 'F1', '1', 'BALJU_CENTER', 'Y'))");
    expect({{"fn_balju_holiday_check('F1', '2024-01-07')", "정상"}});
    tenant().exec(
        "insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, use_yn) "
        "values ('1', 'F1', '1', 'BALJU_HOLIDAY_USE', 'Y')");
    expect({{"fn_balju_holiday_check('F1', '2024-01-04')", "정상"},
            {"fn_balju_holiday_check('F1', '2024-01-05')", "지정발주불가"},
            {"fn_balju_holiday_check('F1', '2024-01-06')", "정상"},
            {"fn_balju_holiday_check('F1', '2024-01-07')", "공휴일"},
            {"fn_balju_holiday_check('F1', '2024-01-08')", "창립기념일"},
            {"fn_balju_holiday_check('F1', '2024-01-12')", "정상"},
            {"fn_balju_holiday_check('F1', '2024-01-13')", "공휴일"}});
}

TEST_F(Ordering, MaterialsOlderThanTheOnlyCentreComeToIt)
{
    const auto centreOf = [](const char* material) {
        return ask("select center_code from ecm_jaje_master where franchise_idx = 'F1' and jaje_code = :code",
                   {{"code", material}});
    };
    test::asMaker(R"(
        insert into ecm_controlcenter (franchise_idx, center_code) values ('F1', '001');
        update ecm_jaje_master set course_code = '1' where jaje_code = '10001';
        update ecm_jaje_master set center_code = '009' where jaje_code = '10002';
        insert into directory.ecm_nameserver (server_idx, server_id) values ('elsewhere', 'elsewhere');
        insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F8', 'elsewhere');
        insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B8', 'F8');
        insert into ecm_controlcenter (franchise_idx, center_code) values ('F8', '008');
        insert into ecm_jaje_master (franchise_idx, jaje_code) values ('F8', '10001');
        call job_provision())");
    EXPECT_EQ(centreOf("10001") + ' ' + centreOf("10002"), "001 009");
    EXPECT_EQ(ask("select center_code from ecm_jaje_master where franchise_idx = 'F8'"), "")
        << "a franchise whose tenant is another";
    test::asMaker(R"(insert into ecm_controlcenter (franchise_idx, center_code) values ('F1', '002');
                     update ecm_jaje_master set center_code = null; call job_provision())");
    EXPECT_EQ(centreOf("10001"), "") << "neither of two";
}

TEST_F(Ordering, AFranchiseThatIsAddedGetsWhatItsWindowsNeedOnce)
{
    test::asMaker(R"(
        insert into directory.ecm_nameserver (server_idx, server_id) values ('elsewhere', 'elsewhere');
        insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F8', 'elsewhere');
        insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B8', 'F8');
        call job_provision())");
    EXPECT_EQ(ask("select string_agg(store_idx, ' ' order by store_idx) from dc_code "
                  "where dc_cd = '900070' and store_idx ~ '^.\\d$'"),
              "B1 B2 I1 I2 I3")
        << "stores and brands get what their windows need";
    const char* given = R"(
        select string_agg(line, ' ' order by line)
        from (select franchise_idx || minor_nm from erp_store_banpum_reason_link
              union all select franchise_idx || note_text from erp_message_master
              union all select franchise_idx || print_bill_code from erp_jaje_master_bill_info) given (line)
        where line ~ '^F[18][^0-9]' or line = 'F1001')";
    EXPECT_EQ(ask(given), "F1001 F1기타 F1오배송 F1유통기한 임박 F1주문 전 안내 F1파손 F1품질 불량");
    test::asMaker("delete from erp_store_banpum_reason_link where minor_cd <> '02'; call job_provision()");
    EXPECT_EQ(ask(given), "F1001 F1유통기한 임박 F1주문 전 안내");
}

// What the store I1 has ordered, returned and paid.
class Credit : public Ordering {
  protected:
    Credit()
    {
        test::asMaker(R"(
            update directory.edm_store_erp set yeosin_enabled = null where erp_store_idx = 'I3';
            insert into directory.ecm_franchise (franchise_idx, brand_nameserver) values ('F0', 'tenant');
            insert into directory.ecm_brand (brand_idx, franchise_idx) values ('B0', 'F0');
            insert into directory.ecm_store_info (store_idx, brand_idx) values ('I0', 'B0'))");
        tenant().script(R"(
            insert into erp_store_balju (balju_idx, store_idx, center_code, jeonpyo_state, chulgo_date, total_sum) values
                ('1', 'I1', '001', 'A', current_date, 100), ('2', 'I1', '002', 'C', current_date + 9, 20),
                ('3', 'I1', '001', 'Y', current_date, 7), ('4', 'I1', '002', 'Y', current_date, 60),
                ('paid', 'I1', '001', 'A', current_date, 9000), ('other store', 'I3', '001', 'A', current_date, 9000),
                ('7', 'I1', '001', 'A', current_date + 40, 9000); -- is not due yet
            insert into erp_loan (balju_idx, state_yn) values ('paid', 'Y'), ('1', 'N');
            insert into erp_store_banpum (balju_idx, store_idx, center_code, jeonpyo_state, chulgo_date, total_sum) values
                ('5', 'I1', '001', 'A', current_date, 3), ('6', 'I1', '002', 'A', current_date, 4),
                ('8', 'I1', '001', 'Y', current_date, 9000), ('9', 'I1', '001', 'A', current_date + 40, 9000);
            insert into ecm_ipgeum_record (store_idx, center_code, ipgeum_date, ipgeum_kind, ipgeum_pn_money, ipgeum_bank_money) values
                ('I1', '001', '2024-01-15', 'P', 11, 9000), ('I1', '002', '2024-01-15', 'B', 9000, 5),
                ('I1', '001', '2999-01-15', 'B', 0, 9000);
            insert into erp_store_balju_royalty (r_idx, store_idx, pay_date, pay_money) values
                ('1', 'I1', to_char(sysdate(), 'YYYY-MM'), 50), ('2', 'I1', '2999-01', 8), ('3', 'I3', '2024-01', 8))");
    }
};

TEST_F(Credit, IsLeftByWhatAStoreOwesAllCentresOrOne)
{
    // checked, limit, owed, open orders, left, royalties
    expect({{"c from store_credit('I1', null, null) c", "(t,1000,97,67,836,50)"},
            {"c from store_credit('I1', null, '4') c", "(t,1000,97,7,896,50)"},
            {"c from store_credit('I1', '001', null) c", "(t,1000,86,7,907,50)"},
            {"c from store_credit('I2', null, null) c", "(f,0,0,0,0,0)"},
            {"is_checked from store_credit('I3', null, null)", "f"}});
}

TEST_F(Credit, CountsOrdersFromTheirShipmentOnWhereTheFranchiseSaysSo)
{
    tenant().script(R"(
        -- of another franchise, a store, and another option
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01)
        select row_number() over (), c.* from (values
            ('F0', '1', 'BALJU_MISU_CONFIRM_TYPE_FRANCHISE', 'TYPE_B'), ('F1', '2', 'BALJU_MISU_CONFIRM_TYPE_FRANCHISE', 'TYPE_B'),
            ('F1', '1', 'BALJU_CENTER', 'TYPE_B'), ('F1', '1', 'BALJU_MISU_CONFIRM_TYPE_FRANCHISE', 'TYPE_A')) c)");
    expect({{"c from store_credit('I1', null, null) c", "(t,1000,97,67,836,50)"}});
    tenant().exec("update erp_config_setup set data_01 = 'TYPE_B' where data_01 = 'TYPE_A'");
    expect({{"c from store_credit('I1', null, null) c", "(t,1000,-3,9167,-8164,50)"}});
}

TEST_F(Ordering, PickedMaterialsJoinTheirLineAtItsPrice)
{
    auto pick = [&](const char* unit, int quantity) {
        tenant().exec("delete from erp_jaje_master_temp");
        tenant().exec(
            "insert into erp_jaje_master_temp (group_temp_idx, franchise_idx, jaje_code, unit_gubun, "
            "release_price, tax_sw) values ('G', 'F1', '10001', :unit, "
            "case when :unit = 'R' then 1200 else 100 end, '0')",
            {{"unit", unit}});
        tenant().exec("update erp_jaje_master_temp set unit_qty = :quantity", {{"quantity", quantity}});
        tenant().query(
            "select fn_inserterpstorebaljulisttmp('G', 'F1', 'V', jaje_code) from erp_jaje_master_temp "
            "where jaje_qty <> 0");
    };
    tenant().exec("update ecm_jaje_master set release_price1 = 1200");
    pick("R", 0);
    expect({{lines, ""}});
    pick("R", 2);
    expect({{lines, "10001 R 2 24 2640"}, {"release_weight from erp_store_balju_list_temp", "12"}});
    pick("W", 12);
    expect({{lines, "10001 R 3 36 3960"}});
    tenant().exec("update erp_store_balju_list_temp set release_price = 1000");
    pick("R", 1);
    expect({{lines, "10001 R 4 48 4400"}}); // an agreed price stays
    tenant().exec("update erp_store_balju_list_temp set unit_qty = 3");
    tenant().exec("update erp_store_balju_list_temp set auto_calc = 'N', total_sum = 4000");
    pick("R", 1);
    expect({{lines, "10001 R 4 48 5320"},
            {"concat_ws(' ', money_sum::float, tax_sum::float) from erp_store_balju_list_temp", "4200 420"}});
    tenant().exec("update erp_store_balju_list_temp set deleting_yn = 'Y'");
    pick("R", 1);
    expect({{lines, "10001 R 4 0 0, 10001 R 1 12 1320"}});
}

TEST_F(Ordering, ARoyaltyBelongsToTheOrderThatIsSavedFirstUntilThatIsDeleted)
{
    tenant().script(R"(
        insert into erp_store_balju_royalty (r_idx, franchise_idx, store_idx, jaje_code, pay_date, pay_money) values
            ('1', 'F1', 'I1', '10001', '2024-01', 1000), ('2', 'F1', 'I1', '10002', '2024-01', 500),
            ('3', 'F1', 'I1', '10001', '2999-01', 7), ('4', 'F1', 'I2', '10001', '2024-01', 7);
        call sp_store_balju_royalty('G', 'V', 'F1', 'I1');
        call sp_store_balju_royalty('H', 'W', 'F1', 'I1'))");
    const char* tied =
        "string_agg(r_idx || balju_idx, ' ' order by r_idx) from erp_store_balju_royalty where "
        "franchise_idx = 'F1'";
    expect({{lines, "10001 R 1 12 1100, 10002 R 1 1 500"}, {tied, ""}});

    // The other dialog saves first, with one of the two.
    tenant().script(R"(
        call hold_royalties('H');
        insert into erp_store_balju (balju_idx) values ('W');
        insert into erp_store_balju_list (balju_list_idx, balju_idx)
        select balju_list_idx, 'W' from erp_store_balju_list_temp where group_temp_idx = 'H' and royalty_idx = '1';
        call tie_royalties('H', 'U');
        call hold_royalties('G'))");
    expect({{lines, "10002 R 1 1 500"}, {tied, "1W"}});
    tenant().exec("delete from erp_store_balju where balju_idx = 'W'");
    expect({{tied, ""}, {"count(apply_date) from erp_store_balju_royalty where franchise_idx = 'F1'", "0"}});
}

TEST_F(Ordering, HeadOfficeDeliversToTickedStoresAndGroups)
{
    tenant().script(R"(
        insert into erp_store_list_temp values ('T', 'I1', 1), ('T', 'I2', 0), ('X', 'I3', 1);
        insert into erp_store_group (esg_idx, franchise_idx, group_type) values ('GA', 'F1', 'A'), ('GB', 'F1', 'B'), ('GS', 'F1', 'S');
        insert into erp_store_group_list values ('GB', 'B2'), ('GS', 'I2'), ('GX', 'B1'), ('GX', 'I1');
        insert into erp_notice (notice_idx, franchise_or_store_idx) values ('N', 'F1'), ('O', 'F1');
        insert into erp_youngsu_text (youngsu_idx, youngsu_text) values ('Y', '감사합니다'), ('Z', '또 오세요');
        insert into ss_etc_option values ('I1', 'PIMASTERLOCK', '001', 'Y');
        insert into erp_brand_img_mng values ('P', 'B1', '여름', 'A.PNG', null, 3, 'P-A.PNG', 'logo', 'Y'), ('Q', 'B1', '겨울', '', null, 1, '', '', 'Y');
        call store_select_gen('T', 'DIRECT_SELECTED', 1, 'O');
        call store_select_gen(null, 'GS', 1, 'N');
        call store_select_gen(null, 'GA', 1, 'N'); -- the others get it too
        call store_select_gen(null, 'GA', 2, 'Y');
        call store_select_gen(null, 'GB', 2, 'Z');
        call store_select_gen(null, 'GS', 3, 'P');
        update ss_image_logo set (download_yn, send_yn) = ('Y', 'Y');
        update erp_brand_img_mng set (img_note, img_filename, img_types, img_fullname, base_folder, img_use_yn) = ('가을', 'B.PNG', 4, 'P-B.PNG', 'foot', 'N');
        call store_select_gen(null, 'GB', 3, 'P'); call store_select_gen(null, 'GS', 3, 'P'))");
    expect({{"string_agg(concat_ws(' ', notice_idx, from_franchise_or_store_idx, to_franchise_or_store_idx, "
             "franchise_or_store, read_count), ',' order by notice_list_idx) from erp_notice_list where "
             "notice_idx in ('N', 'O')",
             "O F1 I1 2 0,N F1 I2 2 0,N F1 I1 2 0,N F1 I3 2 0"},
            {"string_agg(concat_ws(' ', store_idx, title, posno, note, upddt::date = current_date, send_yn), "
             "',' order by store_idx, title) from ss_etc_option "
             "where store_idx in ('I1', 'I2', 'I3')",
             "I1 PIMASTERLOCK 001 Y N,I1 YSMSG 001 감사합니다 t N,I2 YSMSG 001 감사합니다 t N,I3 YSMSG 001 "
             "또 오세요 t N"},
            {"string_agg(i::text, ' ' order by store_idx) from ss_image_logo i where img_idx in ('P', 'Q')",
             "(I2,P,가을,B.PNG,4,P-B.PNG,foot,N,N,N) (I3,P,가을,B.PNG,4,P-B.PNG,foot,N,N,N)"}});
}

TEST_F(Ordering, AUserDeliversToTheStoresThatTheyLookAfter)
{
    tenant().exec("insert into erp_store_group (esg_idx, franchise_idx, group_type) values ('GD', "
                  "'F11062000001', 'A')");
    expect({{"string_agg(s, ' ') from directory.erp_user, addressed_stores(null, 'GD', us_idx) s "
             "where us_code = 'HEADSTORE'",
             "I24010200002 I24010200003 I24010200006"}});
}
