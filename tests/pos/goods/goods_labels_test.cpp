#include "labels.h"

class GoodsLabels : public Labels {
  protected:
    // For the goods of STORE1, where a colleague is at it, too.
    GoodsLabels()
    {
        become("STORE1");
        barcode = ask("select bcd_no from pi_master where store_idx = :own_store and prod_nm = '햅쌀 4kg'");
        tenant().script(R"(
                insert into erp_goods_list_temp (temp_idx, prod_cd, count_value)
                select 'x', prod_cd, 7 from pi_master where store_idx = 'I24010200001' and bcd_no is not null;
                insert into pi_master (store_idx, prod_nm, prod_l1_cd) values ('I24010200001', '무바코드', '0004'))");
        usePrinter("Label");
    }
    ~GoodsLabels() override
    {
        EXPECT_EQ(ask("select distinct temp_idx, count_value from erp_goods_list_temp"), "x,7")
            << "the colleague's";
    }
    static void usePrinter(const QString& name)
    {
        TDM::instance().IniInfo.WriteString("PRINTER", "BARCODE", name);
    }
    static void inList(const std::function<void(QWidget& list)>& act)
    {
        inNextDialog(act);
        ShowGoodsBarcodePrint(nullptr, store1);
    }
    // Two labels for 햅쌀 4kg, up to the dialog that prints them.
    void order(const std::function<void(QWidget& job)>& act)
    {
        inList([&](QWidget& list) {
            type(list, "OptionBarcode", barcode + '\n');
            typeCell(list, "DBAdvGrid1", gridOf(list).currentLine(), "COUNT_VALUE", "2");
            inNextDialog([&](QWidget& job) {
                act(job);
                closeWith("BtnCancel", job);
            });
            click(list, "BtnPrint");
        });
    }
    QString barcode;
};

TEST_F(GoodsLabels, AreForGoodsWithABarcode)
{
    Screen& goods = open("STORE1", ShowGoodsRegisterForm);
    inNextDialog([](QWidget& list) {
        choose(list, "OptionLarge", "포장상품");
        EXPECT_EQ(column(list, "DBAdvGrid1", "PROD_NM"),
                  QStringList({"제철나물 한봉", "포기김치 1kg", "햅쌀 4kg"}));
        EXPECT_EQ(captioned(list, "DBAdvGrid1", 2),
                  "상품코드 000022|상품명 햅쌀 4kg|규격 봉|바코드 8800999900518|판매가격 16,000|출력수량 0");
    });
    click(goods, "BtnBarcodePrint");
}

TEST_F(GoodsLabels, AreForGoodsFoundByClassAndName)
{
    inList([](QWidget& list) {
        choose(list, "OptionLarge", "주류·음료");
        choose(list, "OptionMiddle", "주류");
        choose(list, "OptionSmall", "소주");
        EXPECT_EQ(column(list, "DBAdvGrid1", "PROD_NM"), QStringList{"소주"});
        choose(list, "OptionLarge", "포장상품");
        choose(list, "OptionMiddle", "농산물");
        type(list, "OptionProdName", "쌀\n");
        EXPECT_EQ(column(list, "DBAdvGrid1", "PROD_NM"), QStringList{"햅쌀 4kg"});
    });
}

TEST_F(GoodsLabels, AreCountedFromScanToScanButNeverByABarcode)
{
    inList([&](QWidget& list) {
        choose(list, "OptionLarge", "포장상품");
        EXPECT_TRUE(find(list, "OptionBarcode")->hasFocus());
        type(list, "OptionBarcode", "1717\n");
        EXPECT_EQ(find<QLabel>(list, "LabelTitle")->text(), "존재하지 않습니다.");
        type(list, "OptionBarcode", barcode + '\n');
        EXPECT_EQ(find<QLabel>(list, "LabelTitle")->text(), "");
        typeCell(list, "DBAdvGrid1", gridOf(list).currentLine(), "COUNT_VALUE",
                 barcode.left(8)); // scanned there
        EXPECT_EQ(messages.last(), "출력수량을 확인해주십시오.");
        typeCell(list, "DBAdvGrid1", gridOf(list).currentLine(), "COUNT_VALUE", "2");
        EXPECT_EQ(list.focusWidget()->objectName(), "OptionBarcode"); // for the next one
    });
}

TEST_F(GoodsLabels, AreNotPrintedBeforeTheyAreCounted)
{
    inList([&](QWidget& list) {
        EXPECT_EQ(press("BtnPrint", &list), "선택된 코드가 없습니다.");
        picture(list, "label-list");
    });
    order([](QWidget& job) {
        EXPECT_EQ(captioned(job, "DBAdvGrid1", 0),
                  "상품명 햅쌀 4kg|규격 봉|판매가격 16,000|바코드 8800999900518|출력수량 2");
        EXPECT_EQ(gridOf(job).lineCount(), 1);
    });
}

TEST_F(GoodsLabels, GoToAnotherPrinterWhenTheirsIsGone)
{
    usePrinter("Gone");
    order([&](QWidget& job) {
        EXPECT_TRUE(press("BtnOK", &job).startsWith("해당 프린터가 없거나"));
        inNextDialog([](QWidget& setup) {
            choose(setup, "PrintList", "Label");
            click(setup, "BtnOK");
        });
        click(job, "BtnPrinterSelect");
        click(job, "BtnOK");
    });
    EXPECT_EQ(jobs(), 1);
}

class PrintedGoodsLabels : public GoodsLabels, public testing::WithParamInterface<int> {
  protected:
    PrintedGoodsLabels()
    {
        tenant().script(R"(
                insert into erp_printer_form (store_idx, gubun, field_name, locate_x, locate_y, font_size, is_number, is_barcode, use_yn)
                values ('I24010200001', 'GOOD_BARCODE', 'ORG_CD', 1, 62, 7, 'N', 'N', 'Y'), ('I24010200001', 'GOOD_BARCODE', 'SPEC', 1, 70, 7, 'N', 'N', 'N'),
                       ('I24010200003', 'GOOD_BARCODE', 'MFR_CD', 1, 75, 7, 'N', 'N', 'Y');
                update erp_printer_form set locate_width = 38, locate_height = 14 where store_idx = 'I24010200001' and field_name = 'BCD_NO')");
    }
};
INSTANTIATE_TEST_SUITE_P(Resolutions, PrintedGoodsLabels, resolutions);

TEST_P(PrintedGoodsLabels, FollowTheFormOfTheirOwner)
{
    printing::divertJobs(folder.path(), {"Label"}, GetParam());
    order([](QWidget& job) { click(job, "BtnOK"); });
    EXPECT_EQ(scanned(GetParam()), barcode + ' ' + barcode);
    const QString texts = "햅쌀4kg@3,12|16,000@3,24|8800999900518@8,51|국내산@1,62|"; // mm
    EXPECT_EQ(shell(R"sh(for job in *.pdf; do pdftotext -bbox "$job" -; done |
                         sed -nE 's/.*xMin="([0-9.]+)" yMin="([0-9.]+)".*>(.*)<.*/\3 \1 \2/p' |
                         awk '{printf "%s@%.0f,%.0f|", $1, $2 * 25.4 / 72, $3 * 25.4 / 72}')sh")
                  .remove(QRegularExpression(R"(\p{C}|\p{Z})")),
              texts + texts);
}
