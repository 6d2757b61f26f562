#include "store_returns.h"

using test::cell, test::click;

namespace {

// R1 is registered, R2 confirmed; both are ticked.
class ReturnWorkbooks : public StoreReturns {
  protected:
    ReturnWorkbooks()
    {
        add("R1", 2, "Y");
        add("R2", 2, "A");
        tenant().exec("update erp_store_banpum_list set money_sum = 67000, tax_sum = 7000");
        tenant().exec(
            "update erp_store_banpum set balju_date = current_date - 2, chulgo_date = current_date - "
            "1, money_sum = 67000, tax_sum = 7000");
        test::asMaker(R"(
            insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code)
            select franchise_idx, '10001', min(purchase_code) from ecm_purchasecompany
            where franchise_idx <> 'F11062000001' group by franchise_idx;
            update ecm_purchasecompany set purchase_name = '남의 거래처' where franchise_idx <> 'F11062000001';
            update directory.edm_store_erp set baesongcar_cd = '002' where erp_store_idx <> 'I24010200002';
            insert into ecm_baesongcar (franchise_idx, baesongcar_code, baesongcar_name, baesongcar_gisa_tel)
            values ('F24010200003', '001', '남의 차', '1'))"); // others use the same codes
        test::giveFranchiseKey("F12022400001");
        open(ShowStoreBanpumSForm);
        for (const int line : {0, 1})
            screen->grid().model().tick(line, true);
    }
    static void expectDays(const QString& entered, const QString& confirmed)
    {
        EXPECT_EQ(entered, QDate::currentDate().addDays(-2).toString(Qt::ISODate));
        EXPECT_EQ(confirmed, QDate::currentDate().addDays(-1).toString(Qt::ISODate));
    }
};

// R1 has a box and a half of 돼지 앞다리살, and three of another material; the screen hides what they cost.
class HiddenReturns : public StoreReturns {
  protected:
    HiddenReturns()
    {
        add("R1", 2, "Y");
        tenant().exec(R"(
            insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price,
                                               tax_sw, money_sum, tax_sum, total_sum)
            values ('R1-2', 'R1', '10001', 'W', 5, 5, 7400, '1', 37000, 0, 37000),
                   ('R1-3', 'R1', '10002', 'R', 3, 30, 115000, '1', 345000, 0, 345000))");
        test::giveFranchiseKey("F12022400001");
        BaljuShowMoneyFranchiseOption.set(1);
        open(ShowStoreBanpumSForm);
    }
};

} // namespace

TEST_F(ReturnWorkbooks, TheStatementAddsUpEachStoresMaterials)
{
    command(Tool::Excel);
    const office::Table store = workbook("Report/" + today + "_거래명세서").first();
    EXPECT_EQ(store.name, "강남역점");
    EXPECT_EQ(store.rows[1].mid(7), QStringList({"2", "박스", "20", "kg", "0", "134000", "14000", "148000"}));
}

TEST_F(ReturnWorkbooks, TheListHasEachLineWithItsVoucher)
{
    click(*screen, "BtnExcelReportAll");
    const office::Table all = workbook("Report/매장반품목록(" + today + ")").first();
    expectDays(all.cell(1, 2), all.cell(1, 4));
    EXPECT_EQ(all.cell(1, 0) + all.cell(1, 1) + all.cell(1, 3), "강남역점R2용인물류센터");
    EXPECT_EQ(all.cell(1, 5) + all.cell(2, 5), "반품확정반품등록");
    EXPECT_EQ(all.rows[0].mid(6).join(' '),
              "배송기사 관리코드 자재코드 영문 자재명 수량 단위 규격 단가 금액 부가세 합계");
    EXPECT_EQ(all.rows[1].mid(6), QStringList({"1호차(010-0220-0816)", "M10001", "10001", "", "돼지 앞다리살",
                                               "1", "박스", "1kg*10", "74000", "67000", "7000", "74000"}));
}

TEST_F(ReturnWorkbooks, EachVoucherHasASheet)
{
    click(*screen, "BtnExcelReport");
    const QString file = "Report/매장반품목록_(" + today + ")";
    const QList<office::Table> each = workbook(file);
    ASSERT_EQ(each.size(), 2);
    EXPECT_EQ(each[1].name, "R1(강남역점)");
    EXPECT_EQ(each[1].rows[0].join(' '),
              "전표번호 반품일자 매장명 관할센터 반품확정 전표상태 수주금액 수주세액 수주합계");
    EXPECT_EQ(each[1].rows[3].join(' '), "번호 자재명 수량 단위 규격 단가 금액 부가세 합계");
    EXPECT_EQ(each[1].cell(1, 0) + each[1].cell(1, 2) + each[1].cell(1, 3) + each[1].cell(1, 5),
              "R1강남역점용인물류센터반품등록");
    EXPECT_EQ(each[1].rows[1].mid(6), QStringList({"67000", "7000", "74000"}));
    EXPECT_EQ(each[1].rows[4].join('|'), "1|돼지 앞다리살|1|박스|1kg*10|74000|67000|7000|74000");
    expectDays(each[1].cell(1, 1), each[1].cell(1, 4));
    EXPECT_TRUE(hasNumber(file, "74000"));
}

TEST_F(ReturnWorkbooks, EachSupplierHasASheet)
{
    click(*screen, "bsSkinButton2");
    const QList<office::Table> suppliers = workbook("Report/반품매입처별_(" + today + ")");
    ASSERT_EQ(suppliers.size(), 1);
    EXPECT_EQ(suppliers.first().rows[0].join(' '), "매입처 한아름축산");
    expectDays(suppliers.first().cell(2, 9), suppliers.first().cell(2, 10));
    EXPECT_EQ(suppliers.first().rows[1].join(' '),
              "No. 자재명 규격 수량 단위 금액 부가세 합계 매장명 반품일자 반품확정");
    EXPECT_EQ(suppliers.first().rows[2].mid(0, 9).join('|'),
              "1|돼지 앞다리살|1kg*10|2|박스|134000|14000|148000|강남역점");
    EXPECT_EQ(suppliers.first().rows.last(), QStringList({"", "소  계", "", "2", "박스"}));
}

TEST_F(HiddenReturns, ShowTheirMoneyOnlyInTheWorkbooks)
{
    for (const char* field : {"release_price", "money_sum", "tax_sum", "total_sum"})
        EXPECT_EQ(cell(*screen, "DBAdvGrid3", 0, field), "0") << field;
    EXPECT_FALSE(isPicked(*screen, "DBAdvGrid3", "release_price"));
    command(Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "_거래명세서").first().rows[2].mid(11),
              QStringList({"74000", "111000", "0", "111000"}));
    click(*screen, "bsSkinButton2");
    EXPECT_NE(workbook("Report/반품매입처별_(" + today + ")").first().cell(2, 5), "0");
}

TEST_F(HiddenReturns, AreCountedInBoxesInTheWorkbooks)
{
    command(Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "_거래명세서").first().rows[2].mid(7, 4),
              QStringList({"1.5", "박스", "15", "kg"}));
    click(*screen, "BtnExcelReport");
    const office::Table voucher = workbook("Report/매장반품목록_(" + today + ")").first();
    EXPECT_EQ(voucher.cell(4, 2) + voucher.cell(4, 3) + voucher.cell(5, 2) + voucher.cell(5, 3),
              "3박스1박스");
    click(*screen, "bsSkinButton2");
    EXPECT_EQ(workbook("Report/반품매입처별_(" + today + ")").first().rows.last(),
              QStringList({"", "소  계", "", "1.5", "박스"}));
}
