#include "common/options.h"
#include "links_fixture.h"
#include "screen/dialogs/import.h"
#include "subjects/launchers.h"
#include "support/captions.h"
#include "support/file_server.h"
#include "support/libreoffice.h"
#include "support/workbook.h"

#include <QFileDialog>

using namespace test;

class Sheets : public Links {
  protected:
    Sheets()
    {
        asMaker(R"(
            insert into ecm_jaje_master (franchise_idx, jaje_code, new_code, release_weight, tax_sw, release_price1, release_price2,
                                         buy_price1, buy_price2)
            values ('F11062000001', 'X1', 'PORK', 10, '0', 1000, 2000, 700, 800), ('F11062000001', 'X2', 'TWICE', 1, '1', 1, 0, 1, 1),
                   ('F11062000001', 'X3', 'TWICE', 1, '1', 1, null, 1, 1), ('F11062000001', 'X4', '0012', 4, '1', 50, 60, 30, 40),
                   ('F11062000001', 'X6', 'TAXED', 10, '2', 1, 2200, 1, 1),
                   ('F24010200002', 'X1', 'PORK', 11, '1', 1, 2, 3, 4), ('F24010200002', 'X5', '012', 1, '1', 1, 1, 1, 1);
            update directory.edm_store_erp set erp_baesongcourse_idx = '003' where erp_store_idx = 'I24010200001';
            -- A colleague's work.
            insert into test_balju_temp (work_group_idx, pos_nm_in, biz_no_in, jaje_code_in, qty_in, balju_date_in, chulgo_date_in,
                                         store_idx, store_nm, job_state, total_sum)
            values ('OTHER', '홍대점', '9998800106', 'X1', 5, '2020-03-02', '2020-03-02', 'I24010200006', '홍대점', 'Y', 7))");
    }
    QString workbook(const QList<QStringList>& lines)
    {
        return writeWorkbook(folder.filePath("sheet"), QList<QStringList>{{"머리"}} + lines);
    }
    static QStringList shipped(const QString& voucher, const QString& store, const QString& material,
                               const QString& quantity = "2", const QString& tax = "200",
                               const QString& price = "1,000")
    {
        QStringList cells =
            QStringList{"2020-03-02", voucher, "", "", "", "", price, quantity, "2,000", tax} +
            QStringList(26, "");
        cells[20] = store;
        cells[35] = material;
        return cells;
    }
    // Of a store, told by its business number.
    static QStringList welfare(int store, const QString& material = "X1", const QString& quantity = "1,200")
    {
        const QString number =
            ask("select biz_no from directory.ecm_store_info where store_idx = 'I2401020000" +
                QByteArray::number(store) + "'");
        return QStringList{"매장", number, material, quantity, "2020-03-01", "2020-03-02"};
    }
    QByteArray meanwhile; // done by somebody else
    QStringList importDalmont(const QString& file)
    {
        whenDialogOpens([&](QWidget& dialog) {
            dialog.findChild<ImportPanel*>()->read(file);
            faults = column(dialog, "GridExcel", "faults");
            states = column(dialog, "GridExcel", "state");
            red.clear();
            const grid::Model& lines = gridOf(dialog, "GridExcel").model();
            for (int column = 0; !states.isEmpty() && column < lines.columns().size(); ++column)
                if (lines.style(int(states.size()) - 1, column).background.isValid())
                    red += lines.columns()[column].caption;
            stored = captioned(dialog, "GridExcel", 0);
            picture(dialog, "dalmont");
            if (!meanwhile.isEmpty()) asMaker(meanwhile);
            click(dialog, "BtnInsert");
            dialog.close();
        });
        return launch::ShowDalmontOrderImport(nullptr);
    }
    bool registerOatline(const QList<QStringList>& lines)
    {
        const QString file = workbook(lines);
        whenDialogOpens([&](QWidget& dialog) {
            whenDialogOpens([&](QWidget& files) {
                type(files, "fileNameEdit", file);
                static_cast<QDialog&>(files).accept();
            });
            for (const char* button : {"BtnExcelIn", "BtnDbSave", "BtnDbSave", "BtnSearch", "BtnBaljuReg",
                                       "BtnDbSave", "BtnBaljuReg"}) // nothing is ordered twice
                click(dialog, button);
            EXPECT_EQ(find(dialog, "BtnExcelIn")->isEnabled(), find(dialog, "BtnBaljuReg")->isEnabled());
            stored = captioned(dialog, "DBAdvGrid1", 1);
            picture(dialog, "oatline");
            dialog.close();
        });
        return isAll(launch::ShowWelfareOrderRegister());
    }
    static bool isAll(const QStringList& made)
    {
        return !made.isEmpty() &&
               made.join(',') == ask("select string_agg(balju_idx, ',' order by balju_idx) "
                                     "from erp_store_balju where chulgo_date = '2020-03-02'");
    }
    static QString orders()
    {
        return ask(R"(
            select string_agg(concat_ws(' ', right(store_idx, 1), jeonpyo_state, center_code, balju_date, unit_qty, jaje_qty, release_price,
                                        trim_scale(l.tax_sum), trim_scale(l.total_sum), trim_scale(o.total_sum)), ', ' order by store_idx, jaje_code)
            from erp_store_balju o join erp_store_balju_list l using (balju_idx) where chulgo_date = '2020-03-02')");
    }
    // What else is known of the first line of an order.
    static QString details()
    {
        return ask(R"(
            select concat_ws(' ', jeonpyo_code = balju_idx, left(balju_idx, 1), left(balju_list_idx, 1), jeonpyo_kind, o.note, us_code,
                             reg_id = upd_id, baesong_idx, trim_scale(o.money_sum), trim_scale(o.tax_sum), jaje_code, unit_gubun, l.tax_sw, buy_price1,
                             buy_price2, trim_scale(l.money_sum))
            from erp_store_balju o join erp_store_balju_list l using (balju_idx) join directory.erp_user on us_idx = o.reg_id
            where chulgo_date = '2020-03-02' order by o.store_idx, jaje_code limit 1)");
    }
    QStringList faults, states, red; // red: captions in the last line
    QString stored;
};

TEST_F(Sheets, TheGoodLinesOfAShippingListBecomeOrders)
{
    EXPECT_TRUE(isAll(importDalmont(convert(workbook({{"머리"},
                                                      shipped("1,001", "N0001", "PORK"),
                                                      shipped("1001", "N0001", "PORK", "2", "0", "3,000"),
                                                      shipped("1001", "N0001", "12", "3", "0"),
                                                      shipped("2026122601", "N0006", "PORK"),
                                                      shipped("8", "N0009", "TWICE"),
                                                      shipped("9", "", ""),
                                                      shipped("9", "", "PORK")}),
                                            "xls"))));
    EXPECT_EQ(stored, "출고일자 2020-03-02|전표번호 1,001|출고단가 1,000|출고량 2|출고금액 2,000|부가세 200|"
                      "출고거래처코드 N0001|품목코드 PORK|상태 정상|매장코드 I24010200001|자재코드 X1");
    EXPECT_EQ(faults, (QStringList{"", "", "", "", "품목코드 중복, 매장코드 없음",
                                   "품목코드 미기입, 매장코드 미기입", "매장코드 미기입"}));
    EXPECT_EQ(states, (QStringList{"정상", "정상", "정상", "정상", "오류", "오류", "오류"}));
    EXPECT_EQ(red, (QStringList{"출고거래처", "출고거래처코드"}));
    EXPECT_EQ(orders(), "1 Y 001 2020-03-02 00:00:01 4 40 1000 200 4200 6200, 1 Y 001 2020-03-02 00:00:01 3 "
                        "12 1000 0 2000 6200, 6 Y 002 2020-03-02 00:00:01 2 "
                        "20 1000 200 2200 2200");
    EXPECT_EQ(details(), "t I I A EXCEL IN HEAD t 003 6000 200 X1 R 0 700 800 4000");
}

TEST_F(Sheets, ADamagedOrFaultyShippingListIsToldOnceAndChangesNothing)
{
    writeFile(folder.filePath("damaged.xls"), "nonsense");
    EXPECT_TRUE(importDalmont(folder.filePath("damaged.xls")).isEmpty());
    EXPECT_EQ(messages.texts.size(), 1);

    asMaker("update directory.edm_store_erp set erp_controlcenter_idx = null where bonsa_cd = 'N0004'");
    QStringList dayless = shipped("3", "N0001", "PORK"), unclear = dayless;
    dayless[0] = "";
    unclear[0] = "02/03/2020";
    for (const auto& [faulty, message] :
         {std::pair(dayless, "5행의 날짜를 확인해주십시오:"),
          {unclear, "5행의 날짜를 확인해주십시오: 02/03/2020"},
          {shipped("2", "N0003", "PORK"), "전표번호 2에 매장이 둘 이상 있습니다."},
          {shipped("3", "N0004", "PORK"), "수원시청점 매장의 관할센터를 확인해주십시오."},
          {shipped("3", "N0001", "PORK", "둘"), "5행의 숫자를 확인해주십시오: 둘"},
          {shipped("3", "N0001", "PORK", "8801234567890"), "5행의 숫자를 확인해주십시오: 8801234567890"}}) {
        EXPECT_TRUE(
            importDalmont(
                workbook({{"머리"}, shipped("1", "N0001", "PORK"), shipped("2", "N0002", "PORK"), faulty}))
                .isEmpty());
        EXPECT_EQ(messages.last(), QString("작업에 실패하였습니다.\n") + message);
    }
    EXPECT_EQ(orders(), "");
}

TEST_F(Sheets, OrderForTheUsersStoresOnly)
{
    StoreBrandSelectOption.set(0); // whatever the franchise says
    become("HEADSTORE");
    EXPECT_TRUE(importDalmont(workbook({{"머리"}, shipped("1", "N0001", "PORK")})).isEmpty());
    EXPECT_EQ(faults, QStringList("매장코드 없음"));
    EXPECT_FALSE(registerOatline({welfare(1)}));
    EXPECT_EQ(orders(), "");
}

TEST_F(Sheets, AFaultyWelfareSheetOrdersNothing)
{
    QStringList unordered = welfare(2), unshipped = welfare(2);
    unordered[4] = unshipped[5] = "3월";
    const QString unreadable = "수량 또는 날짜를 확인해주십시오. 번호: 2", wrong = "오류가 존재합니다.";
    for (const auto& [faulty, message] : {std::pair(unordered, unreadable),
                                          {unshipped, unreadable},
                                          {welfare(2, "X1", "많이"), unreadable},
                                          {welfare(1), wrong},
                                          {welfare(9), wrong},
                                          {welfare(2, "NONE"), wrong},
                                          {welfare(2, "X3"), wrong},
                                          {welfare(2, "X2"), wrong},
                                          {welfare(2, "X1", "0"), wrong},
                                          {welfare(2, "X1", "8801234567890"), wrong}}) {
        EXPECT_FALSE(registerOatline({welfare(1), faulty}));
        EXPECT_EQ(said(), QStringList({message, message, wrong, message, wrong}).join('|'));
    }
    EXPECT_FALSE(registerOatline({}));
    messages.answers = {2, 2};
    EXPECT_FALSE(registerOatline({welfare(1)}));
    EXPECT_EQ(orders(), "");
}

TEST_F(Sheets, AFlawlessWelfareSheetIsOrderedOnce)
{
    EXPECT_TRUE(registerOatline({welfare(1), QStringList(6, ""), welfare(2, "X6", "1")}))
        << messages.last().toStdString();
    EXPECT_EQ(orders(),
              "1 Y 001 2020-03-01 00:00:01 1200 12000 1000 120000 1320000 1320000, 2 Y 001 2020-03-01 "
              "00:00:01 1 10 2200 200 2200 2200");
    EXPECT_EQ(details(), "t I I A 복지카드 HEAD t 003 1200000 120000 X1 R 0 700 800 1200000");
    EXPECT_EQ(stored, "순번 2|매장명 매장|사업자번호 9998800102|수량 1|공급가 2,000|부가세 200|합계 2,200|"
                      "결과매장명 강남역점|결과매장코드 I24010200002|검색결과 Y");
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', work_group_idx, store_idx, job_state, total_sum), ',') "
                  "from test_balju_temp"),
              "OTHER I24010200006 Y 7");
}

TEST_F(Sheets, TwoStoresOfOneOwnerAreToldApartByTheirNames)
{
    asMaker("update directory.ecm_store_info set biz_no = '111-11-11111' where store_idx in ('I24010200002', "
            "'I24010200003')");
    QStringList shared = welfare(2);
    EXPECT_FALSE(registerOatline({shared}));
    shared[0] = "분당점";
    EXPECT_TRUE(registerOatline({shared}));
    EXPECT_TRUE(orders().startsWith("3 Y"));
    asMaker("delete from erp_store_balju where chulgo_date = '2020-03-02'; update directory.ecm_store_info "
            "set store_use = 'N' where store_idx = 'I24010200003'"); // closed since
    EXPECT_TRUE(registerOatline({shared}));
    EXPECT_TRUE(orders().startsWith("2 Y"));
}

// Somebody has corrected a few lines and imports all of it again.
TEST_F(Sheets, ThatWereOrderedBeforeAreAskedAbout)
{
    const QString list = workbook({{"머리"}, shipped("1", "N0001", "PORK"), shipped("2", "N0002", "PORK")});
    for (const bool isList : {true, false}) {
        const auto import = [&] {
            isList ? void(importDalmont(list)) : void(registerOatline({welfare(3), welfare(4)}));
        };
        import();
        EXPECT_FALSE(said().contains("중복"));
        const QString once = orders();
        messages.answers = {2, 2};
        import();
        EXPECT_TRUE(said().startsWith("이미 발주된 자재가 2건 있습니다.\n중복하여 발주하시겠습니까?"));
        EXPECT_EQ(orders(), once);
    }
}

TEST_F(Sheets, ThatSomebodyElseOrdersMeanwhileAreAskedAbout)
{
    meanwhile =
        R"(select write_sheet_orders('[{"voucher": 1, "line": 1, "store_idx": "I24010200001", "jaje_code": "X1",
        "ordered": "2020-03-02", "shipped": "2020-03-02", "qty": 2, "price": 1000, "tax_sw": "0", "money": 2000, "tax": 200}]', 'x', 'EXCEL IN'))";
    messages.answers = {2};
    importDalmont(workbook({{"머리"}, shipped("1", "N0001", "PORK")}));
    EXPECT_TRUE(said().startsWith("이미 발주된 자재가 1건 있습니다."));
}
