#include "touch_form.h"

#include "screen/dialogs/import.h"
#include "support/workbook.h"

// Boxes of 무 came at several prices; a code of theirs is a barcode here, and 누리된장 came for nothing.
class SuppliersSheet : public TouchForm {
  protected:
    SuppliersSheet()
    {
        test::asMaker(R"(
            update ecm_jaje_master set barcode_no = '880', new_code = '880' where jaje_name = '깐마늘';
            update ecm_jaje_master set new_code = 'G', release_price3 = 46000 where jaje_name = '누리된장';
            update ecm_jaje_master set new_code = 'R', buy_price2 = 50, course_code = '003' where jaje_name = '무';
            update directory.edm_store_erp set chulgodanga_type = '3')");
        QList<QStringList> lines(4, {"머리"});
        for (const QString line :
             {"1|||R|무||2|1,000|2001|2001|2001", "2|||R|무||1|1,100|1100|1000||1000|100",
              "3|||없음|||1|1|1|1", "4|||R|||많이||1|1", "5|||R|무||1|0|0|0|0", "6|||880||||1|1|1|1",
              "7|||G|누리된장||1|0|0|0|0"})
            lines += line.split('|');
        path_ = test::writeWorkbook(folder.filePath("supplier.xlsx"), lines);
    }
    // Reads the sheet in its dialog and takes the good rows; then `act` works in the form.
    void insert(
        const std::function<void(QWidget&)>& act, const std::function<void(QWidget&)>& look = [](QWidget&) {})
    {
        const QString elsewhere = orderedElsewhere();
        inForm([&](QWidget& form) {
            test::whenDialogOpens([&](QWidget& dialog) {
                test::find<ImportPanel>(dialog, "PanelExcel")->read(path_);
                look(dialog);
                test::click(dialog, "BtnInsert");
                test::click(dialog, "BtnOK");
            });
            test::click(form, "BtnExcelInput");
            act(form);
        });
        ShowStoreBaljuFormDialog(nullptr, {.isNew = true, .store = "I24010200001"});
        EXPECT_EQ(orderedElsewhere(), elsewhere) << "another user's dialog";
    }

  private:
    QString path_;
};

TEST_F(SuppliersSheet, IsCheckedRowByRow)
{
    insert([](QWidget&) {},
           [](QWidget& dialog) {
               EXPECT_EQ(test::column(dialog, "GridExcel", "result"),
                         QStringList({"무", "무", "식재코드 없음", "무, 수량 문자, 평균단가 미기입", "무",
                                      "깐마늘, 수량 미기입", "누리된장"}));
               EXPECT_EQ(test::captioned(dialog, "GridExcel", 1),
                         "No 2|식재코드 R|상품명 무|수량 1|평균단가 1,100|계 1,100|계(VAT제외) 1,000|과세 "
                         "1,000|VAT 100|상태 정상|자재코드 10010|결과 내용 무");
               EXPECT_EQ(marked(dialog, "GridExcel", 2) + ' ' + marked(dialog, "GridExcel", 3),
                         "식재코드 수량 평균단가");
               test::picture(dialog, "supplier_sheet");
           });
}

TEST_F(SuppliersSheet, AddsUpItsGoodRowsOnce)
{
    insert([](QWidget& form) {
        EXPECT_EQ(test::captioned(form, "DBAdvGrid1", 0), " *|자재명 무|수량 4.0|단위 박스|낱개수량 18|단가 "
                                                          "1,000|합계 3,101|금액 3,001|부가세 100|규격 18kg");
        EXPECT_EQ(
            ask("select jaje_qty, 'bought at', buy_price1, buy_price2, 'centre', center_code, 'course', "
                "baesong_idx "
                "from erp_store_balju_list_temp where group_temp_idx <> 'ANOTHER' order by balju_list_idx"),
            "72,bought at,12500,50,centre,001,course,003|14,bought at,38000,38000,centre,001,course,001");
        EXPECT_FALSE(test::find(form, "BtnExcelInput")->isEnabled());
    });
}

TEST_F(SuppliersSheet, SetsTodaysPricesExceptOfWhatCameForNothing)
{
    insert([](QWidget& form) {
        press(form, "LargePanel", "채소");
        press(form, "MiddlePanel", "근채");
        EXPECT_EQ(test::find<KeyPages>(form, "GoodsPanel")->keys().value(0).amount, "1,210")
            << "the last price, taxed as there";
        EXPECT_EQ(ask("select count(*) from erp_jaje_master_temp where release_price = 1100"), "1");
        test::click(form, "BtnPlus");
        EXPECT_EQ(test::column(form, "DBAdvGrid1", "gtotal_sum"), QStringList({"5,000", "0"}));
    });
    EXPECT_EQ(ask("select string_agg(release_price3::text, ' ' order by jaje_code) from ecm_jaje_master "
                  "where jaje_name in ('무', '누리된장') and franchise_idx = 'F11062000001'"),
              "1100 46000");
    EXPECT_EQ(ask("select count(*) from ecm_jaje_master where release_price3 = 1100"), "1");
}
