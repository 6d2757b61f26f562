#include "order_road.h"

// T1 has been shipped, T3 has no lines. Paste comes from another centre by now.
class OrderWorkbooks : public OrderRoad {
  protected:
    OrderWorkbooks()
    {
        tenant().script(R"(
            delete from erp_store_balju_list where balju_idx = 'T3';
            update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'T1';
            update ecm_jaje_master set center_code = '002' where jaje_name = '누리된장')");
        tick(list(), {"T1", "T2", "T3"});
    }
    QList<office::Table> written(const char* button, const QString& name)
    {
        EXPECT_EQ(press(button), "");
        return workbook(name);
    }
    static QString row(const office::Table& sheet, int row) { return sheet.rows.value(row).join('|'); }
};

TEST_F(OrderWorkbooks, HaveASheetForEachOrder)
{
    const auto sheets = written("BtnExcelReport", "매장수주목록_(%1)");
    ASSERT_EQ(sheets.size(), 3);
    EXPECT_EQ(sheets[0].name + ' ' + sheets[1].name, "T3 F11062000001_T2(강남점)");
    EXPECT_EQ(row(sheets[1], 1),
              "T2|2020-03-02 10:30:00|강남점|용인물류센터|2020-03-04|수주예정|5000|500|5500");
    EXPECT_EQ(row(sheets[1], 4), "1|누리된장|2|통|14kg|8800888801148|2000|4000|400|4400");
}

TEST_F(OrderWorkbooks, HaveAllLinesInOneSheet)
{
    const office::Table sheet = written("BtnExcelReportAll", "매장수주목록(%1)").value(0);
    ASSERT_EQ(sheet.rows.size(), 5);
    EXPECT_EQ(
        row(sheet, 1),
        "강남점|T2|2020-03-02|용인물류센터|2020-03-04|수주예정|1호차(010-0220-0816)|M10014|10014||김치·장류|"
        "누리된장|2|통|14kg|8800888801148|2000|4000|400|4400")
        << "the centre is that of the order";
    EXPECT_EQ(sheet.cell(3, 1) + sheet.cell(3, 5), "T1출고완료");
}

TEST_F(OrderWorkbooks, HaveABlockForEachSupplierOfAnOrder)
{
    const office::Table sheet = written("BtnExcelForPurchase", "매장수주매입처별_(%1)").value(0);
    QList<int> blocks;
    for (int row = 0; row < sheet.rows.size(); ++row)
        if (sheet.cell(row, 0) == "전표번호") blocks += row + 1;
    EXPECT_EQ(blocks, QList({3, 9, 16, 22}));
    EXPECT_EQ(row(sheet, 3), "T2|2020-03-02 10:30:00|강남점|들마루농산");
    EXPECT_EQ(row(sheet, 6), "1|무|1|박스|18kg");
}

TEST_F(OrderWorkbooks, HaveASheetForEachSupplierWithTheSumsOfItsMaterials)
{
    const auto sheets = written("BtnExcelReportPurchase", "수주매입처별_(%1)");
    ASSERT_EQ(sheets.size(), 2);
    EXPECT_EQ(sheets[1].name, sheets[1].cell(0, 1));
    EXPECT_EQ(row(sheets[1], 2), "1|누리된장|14kg|4|통|8000|800|8800|강남점|2020-03-02|2020-03-04");
    EXPECT_EQ(row(sheets[1], 3), "|소  계||4|통");
}

TEST_F(OrderWorkbooks, AddUpEachMaterial)
{
    const office::Table sheet = written("BtnExcelOutSimpleMode", "%1_매장수주목록").value(0);
    EXPECT_EQ(row(sheet, 0), "자재명|자재코드|단위수량|단가");
    EXPECT_EQ(row(sheet, 1), "누리된장|10014|4|0");
}

TEST_F(OrderWorkbooks, HaveTheListItself)
{
    EXPECT_EQ(written("BtnExcelOnlyMaster", "수주관리_(%1)").value(0).name, "발주목록");
}

TEST_F(OrderWorkbooks, HaveTheMaterialsOfEachStore)
{
    command(Tool::Excel);
    EXPECT_EQ(said(), "");
    const office::Table sheet = workbook("%1_거래명세서").value(0);
    EXPECT_EQ(row(sheet, 0),
              "매장코드|매장명|대분류|중분류|자재코드|바코드|자재명|규격|단위수량|단위|낱개수량|낱개단위|"
              "단가|금액|부가세|합계|과세구분");
    EXPECT_EQ(row(sheet, 1),
              "S0001|강남점|김치·장류|장류|10014|8800888801148|누리된장|14kg|4|통|56|kg|0|8000|800|"
              "8800|부가세별도");
    EXPECT_EQ(sheet.rows.value(2).mid(2, 5).join('|'), "채소|근채|10010|8800888801100|무");
}

using OrderLayouts = OrderRoad;

TEST_F(OrderLayouts, HideAmountsFromTheCentresThatSeeNone)
{
    become("CENTER2");
    list();
    EXPECT_EQ(press("btnBizExcel"), "") << "nothing was left out";
    EXPECT_EQ(workbook("ECOUNT_(%1)")[0].rows[1].mid(11, 3), QStringList({"0", "0", "0"}));
    command(Tool::Excel);
    EXPECT_EQ(workbook("%1_거래명세서")[0].rows[1].mid(6).join('|'),
              "누리된장|14kg|2|통|28|kg|0|0|0|0|부가세별도");
}

TEST_F(OrderLayouts, HoldOneOrderOfManyOnlyAfterAQuestion)
{
    goTo(list(), "T1");
    messages.answers = {2};
    EXPECT_TRUE(press("btnBizExcel").startsWith("선택된 전표가 없어 현재 전표 1건만"));
    EXPECT_FALSE(QDir(folder.path()).exists("Report"));
}

using OrderLayoutsOfChains = OrderRoad;

TEST_F(OrderLayoutsOfChains, AreNotOfferedInChainsWithoutOne)
{
    test::giveFranchiseKey("F13101000002");
    become("CENTER1");
    EXPECT_FALSE(list().findChild<QWidget*>("btnBizExcel"));
}

TEST_F(OrderLayouts, LinesOfOneMaterialAreCountedInBoxesAtThePriceOfOne)
{
    tenant().exec(
        "delete from ecm_jaje_purchase where jaje_code in (select jaje_code from erp_store_balju_list where "
        "balju_list_idx = 'T11')");
    tenant().exec(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price)
        select 'T1' || more.unit, 'T1', jaje_code, more.unit, more.qty, more.kg, more.price
        from erp_store_balju_list, (values ('R', 1, 14, 2000), ('W', 7, 7, 2000.0 / 14)) more (unit, qty, kg, price)
        where balju_list_idx = 'T12')");
    ReportScreen& screen = list();
    goTo(screen, "T1");
    test::click(screen, "BtnExcelOutSimpleMode");
    test::click(screen, "BtnExcelReportPurchase");
    const auto has = [](const QList<office::Table>& sheets, const char* pattern) {
        return std::ranges::any_of(sheets, [&](const office::Table& sheet) {
            return std::ranges::any_of(sheet.rows, [&](const QStringList& row) {
                return row.join(';').contains(QRegularExpression(pattern));
            });
        });
    };
    EXPECT_TRUE(has(workbook("%1_매장수주목록"), "^누리된장;.*;3.5;2000$"));
    EXPECT_TRUE(has(workbook("수주매입처별_(%1)"), "소  계;;3.5;통"));
    EXPECT_TRUE(has(workbook("수주매입처별_(%1)"), "누리된장;14kg;7;kg;"));
    EXPECT_EQ(workbook("수주매입처별_(%1)").last().name, "미지정") << "a material without a supplier";
    test::click(screen, "BtnExcelReportAll");
    EXPECT_TRUE(has(workbook("매장수주목록(%1)"), ";누리된장;7;kg;"));
}

TEST_F(OrderLayoutsOfChains, AreThoseOfEachChainWithoutIncompleteLines)
{
    test::asMaker(R"(
        update ecm_jaje_master set new_code = '00123', jaje_acronym = '00124', box_qty = 6,
                                   center_code = case jaje_name when '누리된장' then '002' end;
        update directory.ecm_store_info set biz_no = '1112233333';
        update directory.edm_store_erp set bonsa_cd = 'B7', note = 'W9')");
    const struct {
        const char *franchise, *file, *row;
    } cases[] = {
        {"F14080400001", "ECOUNT_(%1)",
         "20200304|1112233333|강남점|||매일배송|문 앞|00123|누리된장|14kg|2|2000|4000|400|김포물류센터"},
        {"F12100500001", "코르빈_(%1)",
         "20200304|W9|강남점|||매일배송|문 앞|00123|누리된장|14kg|2|2000|4000|400|김포물류센터"},
        {"F19011100001", "ECOUNT(%1)",
         "20200304||1112233333|강남점||200||||||00123|누리된장|14kg|2|2000||4000|400|문 앞|4400"},
        {"F15070300001", "브리스코(%1)",
         "20200304|11||B7|강남점||W9|||||20200304||00123|누리된장|14kg|6|2|문 앞"},
        {"F12022300001", "ECOUNT(%1)",
         "20200304|||1112233333|강남점||A001||||00124|누리된장|14kg|2|2000|4400||김치·장류|||ecount"}};
    for (const auto& [franchise, file, row] : cases) {
        close();
        test::giveFranchiseKey(franchise);
        if (franchise == QString("F12022300001")) // which also needs the class of the brand
            tenant().script(R"(
                update ecm_jaje_master set center_code = '001', jaje_l1_cd = '0' where jaje_name = '무';
                insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx, jaje_l1_nm)
                values ('F12022300001', '0', 'B24010200002', '남의 분류'))");
        ReportScreen& screen = list();
        goTo(screen, "T1");
        test::click(screen, "btnBizExcel");
        EXPECT_TRUE(messages.last().contains("1 건은 제외")) << franchise;
        const office::Table sheet = workbook(file)[0];
        EXPECT_EQ(std::pair(sheet.rows.size(), sheet.name), std::pair(qsizetype(2), QString("발주내역")))
            << franchise;
        EXPECT_EQ(sheet.rows[1].join('|'), row) << franchise;
    }
}

TEST_F(OrderLayoutsOfChains, ServeOtherSystems)
{
    const auto written = [this](const char* franchise, const char* opener, const char* button,
                                const char* file) {
        close();
        test::giveFranchiseKey(franchise);
        test::whenDialogOpens([=](QWidget& dialog) {
            test::click(dialog, button);
            dialog.close();
        });
        test::click(list(), opener);
        return workbook(file)[0];
    };
    const office::Table logistics =
        written("F12042300001", "BtnFerrowin", "BtnExcelOut", "발주연동자재목록(%1)");
    EXPECT_EQ(logistics.rows[0].join('|'), "납품일자|매출처코드|상품코드|주문수량|비고");
    EXPECT_EQ(logistics.rows[1].join('|'), "2020-03-04|N0006|M10014|2|문 앞");
    const office::Table upload =
        written("F18121900001", "BtnQuellsExcel", "bsSkinButton1", "매장주문_엑셀업로드_(%1)");
    EXPECT_EQ(upload.rows[1].join('|'),
              "2020-03-02|2020-03-04|T4|1|I24010200006|홍대점|||M10010|무|18kg|1|1000|1000|100|1100|문 앞");
    EXPECT_EQ(upload.rows[2].join('|'),
              "2020-03-02|2020-03-04|T4|2|I24010200006|홍대점|||M10014|누리된장|14kg|2|2000|4000|400|4400");
}
