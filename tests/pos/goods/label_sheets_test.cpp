#include "labels.h"
#include "platform/print/preview.h"

#include <QTest>

class LabelSheets : public Labels {
  protected:
    // Three goods of STORE1 at 171,717, of whose barcodes one is right. The class 식사 is out of use.
    LabelSheets()
    {
        become("STORE1");
        tenant().exec("update pi_1 set use_yn = 'N' where prod_l1_nm = '식사'");
        tenant().exec(R"(insert into pi_master (store_idx, prod_nm, bcd_no, sal_tot_amt, seq)
                     values (:store, :name, :right, 171717, 1), (:store, '긴 코드', '88012345678931', 171717, 2),
                            (:store, '틀린 코드', '8801234567890', 171717, 3),
                            (:store, 'Tea', null, 1, 4))",
                      {{"store", store1}, {"name", name}, {"right", right}});
    }
    // Eleven times the three: one more than a sheet of cards has places.
    Screen& fillCards()
    {
        Screen& cards = open("STORE1", ShowShowCardForm);
        choose(cards, "ShowCard_SIZE", "32칸(바코드O)");
        type(cards, "SelectPrice", "171,717\n");
        for (int turn = 0; turn < 11; ++turn)
            click(cards, "AllInBtn");
        return cards;
    }
    const QString name = "아주 긴 이름의 유기농 햅쌀 선물세트", right = "8801234567893";
};

TEST_F(LabelSheets, ScanAsTheirGoodsOrHaveNoBars)
{
    const struct {
        void (*show)();
        const char *combo, *sheet;
        QString codes;
    } cases[] = {{ShowLabelPrintForm, "BCD_SIZE", "27칸(3X9)", "8801234567890 " + right + " 88012345678931"},
                 {ShowLabelPrintForm, "BCD_SIZE", "60칸(5X12)", right},
                 {ShowShowCardForm, "ShowCard_SIZE", "32칸(바코드X)", ""},
                 {ShowShowCardForm, "ShowCard_SIZE", "32칸(바코드O)", right}};
    for (const auto& [show, combo, sheet, codes] : cases) {
        Screen& screen = open("STORE1", show);
        type(screen, "SelectPrice", "171,717\n");
        click(screen, "AllInBtn");
        choose(screen, combo, sheet);
        picture(screen, combo);
        EXPECT_TRUE(screen.tools() & Tool::Preview);
        inNextDialog([](QWidget& preview) { click(preview, "BtnPrint"); });
        screen.command(Tool::Preview);
        EXPECT_EQ(scanned(288), codes) << sheet;
        EXPECT_EQ(printed(name), 1) << sheet;
        EXPECT_EQ(printed("171,717"), 3) << sheet;
        EXPECT_EQ(printed(right), codes.isEmpty() ? 0 : 2) << sheet; // in another one, too
        shell("rm *.pdf *.png");
    }
}

TEST_F(LabelSheets, AreFilledAndEmptiedAtOnce)
{
    for (void (*show)() : {ShowLabelPrintForm, ShowShowCardForm}) {
        Screen& screen = open("STORE1", show);
        type(screen, "SelectPrice", "171,717\n");
        for (const auto& [button, count] : {std::pair("AllInBtn", 3), {"AllOutBtn", 0}}) {
            click(screen, button);
            EXPECT_EQ(gridOf(screen, "pi_master_temp_grid").lineCount(), count) << button;
        }
    }
}

TEST_F(LabelSheets, HoldNoMoreThanTheirPlaces)
{
    Screen& cards = fillCards();
    cards.command(Tool::Preview);
    EXPECT_EQ(said(), "32개이상입니다.");
}

TEST_F(LabelSheets, LoseOneCardByADoubleClick)
{
    Screen& cards = fillCards();
    gridOf(cards, "pi_master_temp_grid").goTo(4);
    const int collected = gridOf(cards, "pi_master_temp_grid").lineCount();
    QWidget* out = find(cards, "OutBtn");
    QTest::mouseClick(out, Qt::LeftButton);
    QTest::mouseDClick(out, Qt::LeftButton);
    EXPECT_EQ(gridOf(cards, "pi_master_temp_grid").currentLine(), 4);
    EXPECT_EQ(gridOf(cards, "pi_master_temp_grid").lineCount(), collected - 1);
}

TEST_F(LabelSheets, HaveLinesToCutOnPlainPaperOnly)
{
    Screen& cards = fillCards();
    click(cards, "OutBtn");
    for (const auto& [paper, lines] : {std::pair("A4용지", true), {"라벨지", false}}) {
        choose(cards, "Paper_combo", paper);
        inNextDialog([lines = lines](QWidget& preview) { // 32 fit
            EXPECT_TRUE(
                preview.findChild<printing::PageView*>()->document().keepsSize); // the sheet is cut already
            const printing::Page& page = preview.findChild<printing::PageView*>()->document().page(0);
            EXPECT_EQ(page.shapes.size() > 32, lines);
            QSet<QPair<double, double>> places;
            for (const printing::Text& text : page.texts)
                places += {text.box.x(), text.box.y()};
            EXPECT_EQ(places.size(), page.texts.size());
        });
        cards.command(Tool::Preview);
    }
}

TEST_F(LabelSheets, AreForGoodsFoundByNameOrBarcode)
{
    Screen& cards = open("STORE1", ShowShowCardForm);
    type(cards, "SelectProdNM", "tea\n");
    EXPECT_EQ(column(cards, "Pi_Master_Grid", "PROD_NM"), QStringList{"Tea"});
    type(cards, "SelectBarcode", right);
    click(cards, "BtnItemSearch");
    click(cards, "InBtn");
    EXPECT_EQ(column(cards, "pi_master_temp_grid", "PROD_NM").last(), name);
    EXPECT_EQ(captioned(cards, "Pi_Master_Grid", 0), "상품명 " + name + "|판매가 171,717|바코드 " + right);
}

TEST_F(LabelSheets, AreForTheGoodsOfAClass)
{
    Screen& cards = open("STORE1", ShowShowCardForm);
    click(cards, "BtnOpen");
    EXPECT_EQ(column(cards, "DBAdvGrid1", "PROD_L1_NM"), QStringList({"일품요리", "주류·음료", "포장상품"}));
    doubleClick(cards, "DBAdvGrid1", 2);
    EXPECT_EQ(column(cards, "Pi_Master_Grid", "PROD_NM"),
              QStringList({"햅쌀 4kg", "제철나물 한봉", "포기김치 1kg"}));
    choose(cards, "YNComboBox", "중지");
    EXPECT_EQ(captioned(cards, "DBAdvGrid1", 0), "코드 0001|분류명 식사|사용여부 중지");
    type(cards, "goods_Edit", "주류"); // of any use
    click(cards, "BtnCodeSearch");
    EXPECT_EQ(column(cards, "DBAdvGrid1", "PROD_L1_NM"), QStringList{"주류·음료"});
}

TEST_F(LabelSheets, OfOneOwnerAreNotPrintedForAnother)
{
    for (void (*show)() : {ShowLabelPrintForm, ShowShowCardForm}) {
        Screen& screen = open("HEAD", show);
        choose(screen, "OptionBrand", "누리봄밥상");
        said();
        type(screen, "SelectProdNM", "청국장\n"); // cards are also printed for a brand
        EXPECT_EQ(gridOf(screen, "Pi_Master_Grid").lineCount(), show == ShowShowCardForm);
        EXPECT_EQ(said(), show == ShowShowCardForm ? "" : "매장을 선택해주세요.");
        for (const char* store : {"강남점\n", "분당점\n"}) {
            type(screen, "OptionStore", store);
            EXPECT_EQ(gridOf(screen, "pi_master_temp_grid").lineCount(), 0) << store;
            type(screen, "SelectProdNM", "청국장\n");
            for (int label = 0; label < 2; ++label)
                doubleClick(screen, "Pi_Master_Grid", 0);
            EXPECT_EQ(column(screen, "pi_master_temp_grid", "PROD_NM"), QStringList({"청국장", "청국장"}));
        }
    }
}
