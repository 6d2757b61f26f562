#include "common/dm.h"
#include "subjects/info_popups.h"
#include "support/screen.h"
#include "support/server.h"

#include <gtest/gtest.h>
#include <QBuffer>
#include <QCheckBox>
#include <QScrollArea>
#include <QTest>

TEST(InfoPopups, CodesAreListedOnDemand)
{
    const test::Login login("HEADSTORE");
    login.database.owner()->exec(R"(
        insert into ecm_bankbook (franchise_idx, bankbook_code, bank_account, bank_fran_or_store, bank_store_idx)
        select franchise_idx, 'T' || kind, 'T' || kind, kind, center_code from ecm_controlcenter, unnest('{1,2,3}'::text[]) kind
        where franchise_idx = :franchise and center_name = '용인물류센터')",
                                 {{"franchise", GetFranchiseIdx()}});
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 0);
        test::click(dialog, "BtnOpen1");
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 3);
        test::type(dialog, "OptionCenter", "용인\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid2", "center_name"), QStringList("용인물류센터"));
        test::type(dialog, "OptionAccount", "T\n");
        EXPECT_EQ(test::column(dialog, "DBAdvGrid3", "center_name"), QStringList({"", "용인물류센터"}));
        test::click(dialog, "BtnClose");
    });
    ShowInfoPopup(nullptr);
}

TEST(InfoPopups, EveryColumnOfMaterialsIsExplained)
{
    const test::Login login("HEAD");
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "pk").mid(0, 3), QStringList({"1", "2", ""}));
        EXPECT_FALSE(test::column(dialog, "DBAdvGrid1", "comments").contains(""));
        EXPECT_TRUE(test::gridOf(dialog).goTo({{"column_name", "JAJE_NAME"}}));
        EXPECT_EQ(test::cell(dialog, "DBAdvGrid1", test::gridOf(dialog).currentLine(), "data_length"), "120");
        test::click(dialog, "BtnClose");
    });
    ShowTableInfoView(nullptr, "ECM_JAJE_MASTER");
}

TEST(InfoPopups, TheHistoryOfDaySumsHasAmounts)
{
    const test::Login login("HEAD");
    tenant().exec("insert into erp_material_input (store_idx, mat_in_cd, mat_in_purchase_money) values ('S', "
                  "'M', 500)");
    tenant().exec(R"(insert into erp_material_day_sum (store_idx, mat_in_cd, base_day, ipgo_qty)
                     values ('S', 'M', :day::date - 2, 3), ('S', 'M', :day::date - 9, 1))",
                  {{"day", QDate::currentDate()}});
    tenant().exec("update erp_material_day_sum set ipgo_qty = 4 where store_idx = 'S'");
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, dialog.objectName());
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "gubun"), QStringList({"등록", "수정"}));
        EXPECT_EQ(test::column(dialog, "DBAdvGrid1", "ipgo_sum"), QStringList({"1,500", "2,000"}));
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
    const test::Server server([&](QTcpSocket& socket) {
        socket.waitForReadyRead();
        socket.write("HTTP/1.0 200 OK\r\n\r\n" + file.data());
    });
    ShowImageView({}); // would never return
    test::whenDialogOpens([&](QWidget& dialog) {
        QWidget* view = test::find<QScrollArea>(dialog, "ScrollPanel")->widget();
        EXPECT_TRUE(QTest::qWaitFor(
            [=] { return view->grab().toImage().pixelColor(view->rect().center()) == Qt::red; }));
        EXPECT_LT(view->width(), dialog.width());
        test::find<QCheckBox>(dialog, "CheckAutoSize")->click();
        EXPECT_EQ(view->size(), image.size());
        test::click(dialog, "BtnClose");
    });
    ShowImageView(server.address("/a.png"));
}
