/*
 * Opens the information pop-ups as a user would and checks what their grids, workbooks and picture
 * show. Each test prepares its rows, registers what to do with the next dialog and only then calls
 * the Show function, because the checks run while that call is still open. The tests of the code
 * lists share a fixture with stores, centres and accounts in several states.
 */
#include "common/dm.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "subjects/info_popups.h"
#include "support/captions.h"
#include "support/server.h"
#include "support/windows.h"

#include <QBuffer>
#include <QCheckBox>
#include <QScrollArea>
#include <QTest>

namespace {

// "코드정보" of a user who looks after 강남역점, 분당점 (closed) and 홍대점.
class CodeLists : public test::OneScreen<> {
  protected:
    CodeLists() : OneScreen("HEADSTORE", {}, &test::sharedDemo)
    {
        // Accounts T1 to T3 differ only in kind, and TX belongs to another franchise, so a search
        // for T shows which kinds and owners the list lets through. One store and one centre go
        // out of use for the filters by state.
        test::asMaker(R"(
            insert into ecm_bankbook (franchise_idx, bankbook_code, bank_name, bank_account, bank_note, bank_use_yn, bank_fran_or_store,
                                      bank_store_idx)
            select franchise_idx, 'T' || kind, '은행', 'T' || kind, '비고', 'Y', kind, center_code from ecm_controlcenter, unnest('{1,2,3}'::text[]) kind
            where franchise_idx = 'F11062000001' and center_name = '용인물류센터'
            union all select 'FX', 'TX', '은행', 'TX', '비고', 'Y', '1', null;
            update directory.ecm_store_info set store_use = 'N' where store_idx = 'I24010200003';
            update ecm_controlcenter set center_use_yn = 'N' where center_name = '김포물류센터')");
    }
    // The act has to be registered first, since ShowInfoPopup opens the dialog in which it runs.
    // The acts passed here press no closing button.
    static void inPopup(const std::function<void(QWidget& dialog)>& act)
    {
        test::inNextDialog(act);
        ShowInfoPopup(nullptr);
    }
    // The workbook of a list has its last line.
    static void expectWorkbook(const QWidget& dialog, const char* button, const char* kind, const char* text)
    {
        // The click writes the workbook, so the file is read only afterwards. Its name carries the
        // kind and the current day in ISO form: 매장 gives 매장코드정보_(day).xlsx, with a sheet named
        // 매장목록.
        test::click(dialog, button);
        const office::Table sheet =
            office::readWorkbook(workFolder("Report") + '/' + kind + "코드정보_(" +
                                 QDate::currentDate().toString(Qt::ISODate) + ").xlsx")
                .first();
        EXPECT_EQ(sheet.name, kind + QString("목록"));
        EXPECT_TRUE(sheet.rows.last().contains(text)) << kind;
    }
};

} // namespace

TEST_F(CodeLists, StoresAreListedOnDemandByBrandAndUse)
{
    inPopup([](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 0);
        test::click(dialog, "BtnOpen1");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"), QStringList({"강남역점", "홍대점"}));
        test::type(dialog, "OptionStore", "홍\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"), QStringList("홍대점"));
        // Were 홍 still in the name box, no store of this brand would fit; that 강남역점 comes back
        // shows that choosing a brand drops the name.
        test::choose(dialog, "OptionBrand", "누리봄밥상");
        test::click(dialog, "BtnOpen1");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "store_nm"), QStringList("강남역점"))
            << "the name was of another brand";
        // 분당점, closed by the fixture, is left out until closed stores are asked for.
        test::choose(dialog, "OptionOpen", "폐점");
        test::click(dialog, "BtnOpen1");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "브랜드 누리봄밥상|매장명 분당점|매장코드 S0003|개점여부 폐점");
        expectWorkbook(dialog, "BtnExcel1", "매장", "분당점");
    });
}

TEST_F(CodeLists, CentresAreThoseInUseOrAll)
{
    inPopup([](QWidget& dialog) {
        test::click(dialog, "BtnOpen2");
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid2", 0), "센터명 용인물류센터|센터코드 001|사용여부 사용");
        EXPECT_EQ(test::gridOf(dialog, "DBAdvGrid2").lineCount(), 1) << "those in use";
        test::choose(dialog, "OptionUse", "전체");
        test::type(dialog, "OptionCenter", "용인\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid2", "center_name"), QStringList("용인물류센터"));
        expectWorkbook(dialog, "BtnExcel2", "센터", "001");
    });
}

TEST_F(CodeLists, AccountsAreThoseOfHeadOfficeAndItsCentres)
{
    inPopup([](QWidget& dialog) {
        // T fits T1, T2, T3 and TX, but only kind 1, head office, and kind 3, a centre, come back.
        // The line of head office has no centre name, hence the blank.
        test::type(dialog, "OptionAccount", "T\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid3", "center_name"), QStringList({"", "용인물류센터"}));
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid3", 1),
                  "본사구분 센터|센터명 용인물류센터|은행 은행|계좌번호 T3|비고 비고|사용여부 사용");
        test::choose(dialog, "OptionKind", "본사");
        test::type(dialog, "OptionAccount", "T\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid3", "bank_account"), QStringList("T1"));
        expectWorkbook(dialog, "BtnExcel3", "계좌", "T1");
    });
}

TEST(InfoPopups, EveryColumnOfMaterialsIsExplained)
{
    const test::Login login("HEAD", &test::sharedDemo);
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        // The first two columns form the key and are numbered in its order; the third is outside
        // it and stays blank.
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "pk").mid(0, 3), QStringList({"1", "2", ""}));
        EXPECT_FALSE(test::column(dialog, "DBAdvGrid1", "comments").contains(""));
        EXPECT_TRUE(test::gridOf(dialog).goTo({{"column_name", "JAJE_NAME"}}));
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", test::gridOf(dialog).currentLine()),
                  "순번 6|필드명 JAJE_NAME|NULL Y Y|필드 타입 TEXT|길이 120|설명 자재명");
        test::click(dialog, "BtnClose");
    });
    ShowTableInfoView(nullptr, "ECM_JAJE_MASTER");
}

TEST(InfoPopups, TheHistoryOfDaySumsHasAmounts)
{
    const test::Login login("HEAD", &test::sharedDemo);
    // The history multiplies quantities by this price of 500. Of the four sums below, just that of
    // S and M two days ago belongs in the view: the others are too old, of another material or of
    // another store.
    tenant().exec("insert into erp_material_input (store_idx, mat_in_cd, mat_in_purchase_money) values ('S', "
                  "'M', 500)");
    tenant().exec(R"(insert into erp_material_day_sum (store_idx, mat_in_cd, base_day, ipgo_qty)
                     values ('S', 'M', :day::date - 2, 3), ('S', 'M', :day::date - 9, 1), ('S', 'N', :day::date - 2, 1),
                            ('T', 'M', :day::date - 2, 1))",
                  {{"day", QDate::currentDate()}});
    tenant().exec("update erp_material_day_sum set ipgo_qty = 4, return_qty = 5, sale_qty = 6, sale_sum = "
                  "77, recalc_qty = 8 "
                  "where store_idx = 'S'");
    tenant().exec("update erp_material_day_sum set ipgo_qty = 14, return_qty = 15, sale_qty = 16, sale_sum = "
                  "177, recalc_qty = 18 "
                  "where store_idx = 'S'");
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "gubun"), QStringList({"등록", "수정", "수정"}));
        // Compares the values before and after the second update. Amounts are the new quantity
        // times the price, 14 x 500 = 7,000, 15 x 500 = 7,500 and 18 x 500 = 9,000, but the sales
        // amount is the stored sale_sum, 177.
        EXPECT_EQ(
            test::captioned(dialog, "DBAdvGrid1", 2).section('|', 1),
            "작업구분 수정|작업일자 " + QDate::currentDate().addDays(-2).toString(Qt::ISODate) +
                "|전 입고수량 4|후 입고수량 14|입고금액 7,000|전 반품수량 5|후 반품수량 15|반품금액 7,500|전 "
                "판매수량 6|후 반매수량 16|판매금액 177|전 실사수량 8|후 실사수량 18|실사금액 9,000");
        test::click(dialog, "BtnClose");
    });
    ShowMaterialDaySumHistory("S", "M", "대파");
}

TEST(InfoPopups, ALargePictureFitsOrScrolls)
{
    QImage image(2000, 1500, QImage::Format_RGB32);
    image.fill(Qt::red);
    QBuffer file;
    image.save(&file, "PNG");
    // The answer names no length, so under HTTP/1.0 the picture ends where the connection is
    // closed.
    const test::Server server([&](QTcpSocket& socket) {
        socket.waitForReadyRead();
        socket.write("HTTP/1.0 200 OK\r\n\r\n" + file.data());
    });
    ShowImageView({}); // would never return
    test::whenDialogOpens([&](QWidget& dialog) {
        QWidget* view = test::find<QScrollArea>(dialog, "ScrollPanel")->widget();
        // The picture comes through a socket, so the event loop must run until the middle of the
        // dialog turns red; sizes are compared only after that.
        EXPECT_TRUE(QTest::qWaitFor([&] {
            return dialog.screen()->grabWindow(dialog.winId()).toImage().pixelColor(dialog.rect().center()) ==
                   Qt::red;
        }));
        EXPECT_LT(view->width(), dialog.width());
        // The picture starts fitted although it is 2000 pixels wide. The click switches that off,
        // and the view takes the full 2000 x 1500.
        test::find<QCheckBox>(dialog, "CheckAutoSize")->click();
        EXPECT_EQ(view->size(), image.size());
        test::click(dialog, "BtnClose");
    });
    ShowImageView(server.address("/a.png"));
}
