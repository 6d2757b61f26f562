#include "fixture.h"
#include "support/small_chain.h"

class StatementRows : public DatabaseTest {
  protected:
    StatementRows() : DatabaseTest(scene) {}
    static inline test::Scene scene{[] { test::asMaker(test::smallChain); }};

    // The chain goes on under the key of a franchise with rules of its own.
    void moveTo(const QByteArray& franchise)
    {
        test::asMaker(QByteArray(R"(
            insert into directory.ecm_franchise (franchise_idx) values ('$f') on conflict do nothing;
            update directory.ecm_brand set franchise_idx = '$f' where brand_idx = 'B1';
            update ecm_jaje_master set franchise_idx = '$f' where franchise_idx = 'F1')")
                          .replace("$f", franchise));
    }
    // The materials of the first copy, in their order.
    QString write(const char* supplier, const char* order) const
    {
        tenant().exec("delete from erp_store_balju_prn_temp");
        tenant().query("select insert_erpstorebalju_prntemp('T', 1, 0, 'I1', 0, :supplier, :order)",
                       {{"supplier", supplier}, {"order", order}});
        return ask("select string_agg(jaje_name, ' ' order by idx) from erp_store_balju_prn_temp "
                   "where group_no = 1");
    }
};

// Three orders, two returns and a disposal of two days, which a deposit has paid in part.
class OwedSums : public StatementRows {
  protected:
    OwedSums()
    {
        test::addOrder(tenant(), "I24011400001", 1, "2024-01-14", 1000);
        test::addOrder(tenant(), "I24011500001", 1, "2024-01-15", 200);
        test::addOrder(tenant(), "I24011500002", 1, "2024-01-15", 30);
        tenant().script(R"(
            insert into erp_store_banpum (balju_idx, store_idx, center_code, jeonpyo_state, chulgo_date, total_sum)
            values ('I24011500003', 'S1', '001', 'A', '2024-01-15', 5), ('I24011500004', 'S1', '001', 'Y', '2024-01-15', 7);
            insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, total_sum)
            values ('R1', 'I24011500003', '00001', 'R', 1, 5), ('R2', 'I24011500004', '00001', 'R', 1, 7);
            insert into erp_store_disuse (balju_idx, store_idx, chulgo_date, total_sum)
            values ('I24011500005', 'S1', '2024-01-15', 9);
            insert into erp_store_disuse_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, total_sum)
            values ('D1', 'I24011500005', '00001', 'R', 1, 9);
            insert into ecm_ipgeum_record (store_idx, center_code, reg_date, ipgeum_date, ipgeum_kind, ipgeum_bank_money, ipgeum_pn_money)
            values ('S1', '001', '2024-01-14 10:00', '2024-01-14', 'B', 400, null),
                   ('S1', '002', '2024-01-15 10:00', '2024-01-15', 'P', null, 50))");
    }
    // Before the voucher, with it, and the last deposit.
    QString owed(const char* writer, const char* voucher) const
    {
        tenant().exec("delete from erp_store_balju_prn_temp");
        tenant().query(QByteArray("select ") + writer + "('T', 1, 0, :key, 0, 'FRANCHISE', 'SORT_NAME')",
                       {{"key", voucher}});
        return ask("select distinct concat_ws(' ', last_misu, misu_sum, last_ipgum) "
                   "from erp_store_balju_prn_temp");
    }
};

TEST_F(StatementRows, FillEveryCopyOfEveryPage)
{
    const struct {
        int lines, option;
        const char *result, *pages; // last group and row; pages of the first row and of the last
    } cases[] = {
        {0, 0, "1 0", ""},          {1, 0, "1 30", "1/1 1/1"},  {15, 0, "1 30", "1/1 1/1"},
        {16, 0, "3 60", "1/2 2/2"}, {25, 1, "1 50", "1/1 1/1"}, {26, 1, "3 100", "1/2 2/2"},
    };
    for (const auto& [lines, option, result, pages] : cases) {
        const QString key = QString("I%1%2").arg(lines).arg(option);
        test::addOrder(tenant(), key, lines);
        const db::Params params{{"key", key}, {"option", option}};
        EXPECT_EQ(
            ask("select concat_ws(' ', arg_return_group_no, arg_return_idx_no) from "
                "insert_erpstorebalju_prntemp(arg_group_idx => :key, arg_group_no => 1, arg_idx_no => 0, "
                "arg_jeonpyo_idx => :key, arg_print_option => :option, "
                "arg_fran_or_center => 'FRANCHISE', arg_sort_name => 'SORT_NAME')",
                params),
            result);
        EXPECT_EQ(ask("select concat_ws(' ', (array_agg(pageno order by idx))[1], "
                      "(array_agg(pageno order by idx desc))[1]) from erp_store_balju_prn_temp "
                      "where group_idx = :key",
                      {{"key", key}}),
                  pages);
        // Both copies of a page hold the same lines, one row after the other.
        EXPECT_EQ(ask("select count(*) from erp_store_balju_prn_temp a join erp_store_balju_prn_temp b "
                      "on b.group_idx = a.group_idx and b.idx = a.idx + 1 and b.group_no = a.group_no + 1 "
                      "and (b.count_no, b.jaje_name, b.total_sum, b.pageno) is not distinct from "
                      "(a.count_no, a.jaje_name, a.total_sum, a.pageno) "
                      "where a.group_idx = :key and a.group_no % 2 = 1",
                      {{"key", key}})
                          .toInt() *
                      2,
                  QString(result).split(' ')[1].toInt());
    }
}

TEST_F(StatementRows, GoByLargeClassAndThenByNameOrCode)
{
    test::addOrder(tenant(), "I1", 3);
    EXPECT_EQ(write("FRANCHISE", "SORT_NAME"), "자재098 자재097 자재099");
    EXPECT_EQ(write("FRANCHISE", "SORT_CODE"), "자재098 자재099 자재097");
    moveTo("F13032800001"); // which has them by name alone
    EXPECT_EQ(write("FRANCHISE", "SORT_NAME"), "자재097 자재098 자재099");
}

TEST_F(StatementRows, NameTheStoreAndWhoSupplies)
{
    test::addOrder(tenant(), "I1", 3);
    write("FRANCHISE", "SORT_NAME");
    const auto first = [&](const char* columns) {
        return ask("select concat_ws('|', " + QByteArray(columns) +
                   ") from erp_store_balju_prn_temp where jaje_name = '자재099' and group_no = 1");
    };
    EXPECT_EQ(
        first("biz_no, store_nm, addr, franchise_biz_no, franchise_nm, franchise_ceoname, franchise_addr"),
        "2223344444|강남점|서울 강남구 2층|1234567890|다래푸드|김대표|서울 중구 1");
    EXPECT_EQ(first("release_unit, jaje_qty, reg_date"), "kg|10|2024-01-15"); // a line in weight units
    write("CENTER", "SORT_NAME");
    EXPECT_EQ(first("franchise_biz_no, franchise_nm"), "5556677777|수원센터");
}

TEST_F(OwedSums, AreThoseBeforeTheVoucherAndWithIt)
{
    EXPECT_EQ(owed("insert_erpstorebalju_prntemp", "I24011400001"), "0 600 50");
    EXPECT_EQ(owed("insert_erpstorebalju_prntemp", "I24011500001"), "600 750 50");
    EXPECT_EQ(owed("insert_erpstorebalju_prntemp", "I24011500002"), "800 780 50");
    EXPECT_EQ(owed("insert_erpstorebanpum_prntemp", "I24011500003"), "830 775 50");
    EXPECT_EQ(owed("insert_erpstorebanpum_prntemp", "I24011500004"), "825 768 50");
    EXPECT_EQ(owed("insert_erpstoredisuse_prntemp", "I24011500005"), "825 775 50");
}

TEST_F(OwedSums, AreThoseOfTheCentreForSomeFranchises)
{
    moveTo("F17011300001");
    EXPECT_EQ(owed("insert_erpstorebalju_prntemp", "I24011500001"), "600 800 400");
}

TEST_F(OwedSums, SomeFranchisesHaveTheTraceNumberBehindTheMaterial)
{
    moveTo("F17011300001");
    tenant().script("insert into erp_store_balju_list_ext2 (mng_idx, balju_list_idx, mng_code) "
                    "values ('1', 'I240115000011', 'K100'), ('2', 'I240115000011', 'K200')");
    owed("insert_erpstorebalju_prntemp", "I24011500001");
    EXPECT_EQ(ask("select string_agg(jaje_name, ',') from erp_store_balju_prn_temp"),
              "자재099:K200,자재099:K200");
}

TEST_F(StatementRows, ReadAMembersVouchersWithItsOwnMaterials)
{
    test::addOrder(tenant(), "I1", 1);
    test::asMaker("insert into ecm_franchise_group (master_franchise_idx, franchise_idx, dbuser_id, "
                  "franchise_nm, is_use) "
                  "values ('M1', 'F1', 'tenant', '회원사', 'Y')");
    tenant().script(R"(
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name) values ('M1', '00001', '본부자재');
        select insert_erpstorebalju_prntemp2(
            arg_master_franchise_idx => 'M1', arg_franchise_idx => 'F1', arg_group_idx => 'G', arg_group_no => 5,
            arg_idx_no => 7, arg_jeonpyo_idx => 'I1', arg_print_option => 0, arg_fran_or_center => 'FRANCHISE',
            arg_sort_name => 'SORT_NAME'))");
    EXPECT_EQ(ask("select concat_ws(' ', franchise_idx, group_no, franchise_nm, jaje_name) "
                  "from erp_store_balju_prn_temp where idx = 8"),
              "F1 5 회원사 자재099");
    EXPECT_EQ(ask("select count(*) from erp_store_balju_prn_temp where franchise_idx = 'F1'"), "30");
}

TEST_F(StatementRows, SumUpTheMaterialsOfATaxInvoice)
{
    test::addOrder(tenant(), "I1", 4);
    test::addOrder(tenant(), "I2", 2);
    test::addOrder(tenant(), "I3", 5);
    tenant().script(
        "insert into erp_group_temp (group_temp_idx, data_idx) values ('W', 'I1'), ('W', 'I2'), ('V', 'I3');"
        "update directory.ecm_store_info set biz_type = '음식업', biz_kind = '한식' where store_idx = 'S1'");
    const auto row = [&](const char* statement, const char* columns, int group) {
        tenant().exec("delete from erp_store_balju_prn_temp");
        EXPECT_EQ(ask(statement), "(3,17)"); // one page of four lines, twice
        return ask(QByteArray("select string_agg(concat_ws(' ', ") + columns +
                       "), '|' order by idx) from erp_store_balju_prn_temp where group_no = :group",
                   {{"group", group}});
    };
    const char* single = "select insert_erpstorebaljub1_prntemp('T', 3, 9, 'I2', '2024-02-01')";
    EXPECT_EQ(row(single, "jaje_name, jaje_qty, money_sum, tax_sum", 3),
              "자재098 2 200 20|자재099 10 100 10||");
    EXPECT_EQ(row(single, "s_biz_kind, s_biz_type, f_money_sum, reg_date", 4),
              QStringList(4, "음식업 한식 300 2024-02-01").join('|'));
    const char* period =
        "select insert_erpstorebaljub2_prntemp('T', 3, 9, 'S1', '001', '2024-02-01', 'CENTER', 'W')";
    EXPECT_EQ(row(period, "jaje_name, jaje_qty, money_sum", 4),
              "자재096 4 400|자재097 3 300|자재098 4 400|자재099 20 200");
    const char* many =
        "select insert_erpstorebaljub2_prntemp('T', 3, 9, 'S1', 'NULL', '2024-02-01', 'FRANCHISE', 'V')";
    EXPECT_EQ(row(many, "jaje_name, jaje_qty, money_sum", 3), "자재095 외 4건 1500|||");
}
