#include "platform/folders.h"
#include "platform/office/reader.h"
#include "subjects/store_workbook.h"
#include "support/chain.h"
#include "support/screen.h"

#include <gtest/gtest.h>

TEST(StoreWorkbook, SumsTheMaterialsOfEachStoreAcrossItsVouchers)
{
    const test::Login login("HEAD", &test::sharedDemo);
    const test::Messages messages;
    test::addNeighbour();
    test::asMaker(R"(
        update ecm_jaje_pi_1 set jaje_l1_nm = '가' where franchise_idx = 'FX';
        update ecm_jaje_pi_2 set jaje_l2_nm = '가' where franchise_idx = 'FX';
        insert into erp_store_balju (balju_idx, jeonpyo_code, store_idx, jeonpyo_state)
        values ('W1', 'W1', 'I24010200001', 'Y'), ('W2', 'W2', 'I24010200001', 'Y'), ('W3', 'W3', 'I24010200002', 'Y');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price,
                                          money_sum, tax_sum, total_sum)
        values ('W11', 'W1', '10014', 'R', 2, 28, 50000, 100000, 10000, 110000), ('W12', 'W1', '10010', 'W', 9, 9, 1000, 9000, 0, 9000),
               ('W21', 'W2', '10014', 'W', 7, 7, 3000, 21000, 2100, 23100), ('W31', 'W3', '10014', 'R', 1, 14, 50000, 50000, 5000, 55000))");
    const Report report{.name = "TfmVouchers",
                        .lists = {{.name = "Vouchers",
                                   .columns = {grid::Column::tick(), {"balju_idx", "Number"}},
                                   .statement = "select home, balju_idx from erp_store_balju_all "
                                                "where balju_idx like 'W_' order by 2",
                                   .key = {"balju_idx"}}},
                        .fillsAtOnce = true};
    ReportScreen screen(report);
    const auto written = [&] {
        exportStoreWorkbook(screen, {.name = "Stores"});
        QStringList rows;
        for (const office::Table& sheet : office::readWorkbook(
                 workFolder("Report") + '/' + QDate::currentDate().toString(Qt::ISODate) + "_Stores.xlsx"))
            for (const QStringList& row : sheet.rows)
                rows += sheet.name + ": " + row.join('|');
        return rows;
    };
    EXPECT_EQ(
        written().join('\n'),
        R"(강남점: 매장코드|매장명|대분류|중분류|자재코드|바코드|자재명|규격|단위수량|단위|낱개수량|낱개단위|단가|금액|부가세|합계|과세구분
강남점: S0001|강남점|김치·장류|장류|10014|8800888801148|누리된장|14kg|2|통|28|kg|50000|100000|10000|110000|부가세별도
강남점: S0001|강남점|채소|근채|10010|8800888801100|무|18kg|0.5|박스|9|kg|18000|9000|0|9000|비과세
강남점: 합계|||||||||||||109000|10000|119000)");
    screen.grid().model().tickAll(true);
    EXPECT_EQ(
        written().filter("누리된장").join('\n'),
        R"(강남역점: S0002|강남역점|김치·장류|장류|10014|8800888801148|누리된장|14kg|1|통|14|kg|0|50000|5000|55000|부가세별도
강남점: S0001|강남점|김치·장류|장류|10014|8800888801148|누리된장|14kg|2.5|통|35|kg|0|121000|12100|133100|부가세별도)")
        << "no price for several vouchers";
}
