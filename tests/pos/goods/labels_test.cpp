#include "fixture.h"
#include "platform/print/preview.h"
#include "platform/print/printers.h"
#include "pos/goods/labels.h"

#include <QProcess>
#include <QRegularExpression>
#include <QTest>

class Labels : public GoodsRoom {
  protected:
    Labels()
    {
        print::divertJobs(folder.path(), {"Label"});
        TDM::instance().IniInfo.FilePath = folder.path() + '/';
    }
    QString shell(const QString& command) const
    {
        QProcess process;
        process.setWorkingDirectory(folder.path());
        process.start("sh", {"-c", command});
        process.waitForFinished(-1);
        return QString::fromUtf8(process.readAllStandardOutput()).simplified();
    }
    // Of all jobs so far, in black and white as a printer gets them; a code counts once on a page.
    QString scanned(int dpi) const
    {
        return shell(QString(R"(for job in *.pdf; do pdftoppm -r %1 -mono -png "$job" "$job"; done
                                [ -z "$ODU_PICTURES" ] || cp *.png "$ODU_PICTURES"
                                zbarimg -q --raw -Sdisable -Sean13.enable -Scode39.enable *.png | sort)")
                         .arg(dpi));
    }
    // How often the jobs show a text; blanks don't survive the reading.
    qsizetype printed(QString text) const
    {
        const QRegularExpression blanks(R"([\p{Z}\p{C}])");
        return shell(R"(for job in *.pdf; do pdftotext -raw "$job" -; done)")
            .remove(blanks)
            .count(text.remove(blanks));
    }
    int jobs() const { return int(QDir(folder.path()).entryList({"*.pdf"}).size()); }
    struct Size {
        const char *box, *least, *label;
    };
    // Each box asks for its size, and then gets the least one.
    void size(QWidget& dialog, const char* tooLittle, std::initializer_list<Size> sizes)
    {
        for (const Size& size : sizes) {
            type(dialog, size.box, tooLittle);
            click(dialog, "BtnOK");
            EXPECT_EQ(messages.last(), QString(size.label) + "를 확인해주십시오.");
            type(dialog, size.box, size.least);
        }
    }
};

// On a printer of so many dots to the inch.
class PrintedLabels : public Labels, public testing::WithParamInterface<int> {
  protected:
    PrintedLabels() { print::divertJobs(folder.path(), {"Label"}, GetParam()); }
};
INSTANTIATE_TEST_SUITE_P(Resolutions, PrintedLabels, testing::Values(203, 300, 600));

TEST_P(PrintedLabels, OfGoodsFollowTheOwnersForm)
{
    become("STORE1");
    const QString barcode =
        ask("select bcd_no from pi_master where store_idx = 'I24010200001' and prod_nm = '햅쌀 4kg'");
    tenant().exec("insert into erp_printer_form (store_idx, gubun, field_name, locate_x, locate_y, "
                  "font_size, is_number, "
                  "is_barcode, use_yn) values (:store, 'GOOD_BARCODE', 'SPEC', 1, 70, 7, 'N', 'N', 'N'), "
                  "(:store, 'GOOD_BARCODE', 'MFR_CD', 1, 75, 7, 'N', 'N', 'N'), "
                  "('I24010200003', 'GOOD_BARCODE', 'MFR_CD', 1, 75, 7, 'N', 'N', 'N')",
                  {{"store", store1}});
    tenant().exec("insert into erp_goods_list_temp (temp_idx, prod_cd, count_value) " // a colleague at it
                  "select 'x', prod_cd, 7 from pi_master where store_idx = :store and bcd_no is not null",
                  {{"store", store1}});
    tenant().exec(
        "insert into pi_master (store_idx, prod_nm, prod_l1_cd) values (:store, '무바코드', '0004')",
        {{"store", store1}});
    TDM::instance().IniInfo.WriteString("PRINTER", "BARCODE", "Gone");
    inNextDialog([&](QWidget& list) {
        choose(list, "OptionLarge", "포장상품");
        EXPECT_TRUE(find(list, "OptionBarcode")->hasFocus()); // for the scanner
        EXPECT_EQ(column(list, "DBAdvGrid1", "PROD_NM"),
                  QStringList({"제철나물 한봉", "포기김치 1kg", "햅쌀 4kg"}));
        EXPECT_EQ(captioned(list, "DBAdvGrid1", 2),
                  "상품코드 000022|상품명 햅쌀 4kg|규격 봉|바코드 8800999900518|판매가격 16,000|출력수량 0");
        choose(list, "OptionLarge", "주류·음료");
        choose(list, "OptionMiddle", "주류");
        choose(list, "OptionSmall", "소주");
        EXPECT_EQ(column(list, "DBAdvGrid1", "PROD_NM"), QStringList{"소주"});
        choose(list, "OptionLarge", "포장상품");
        choose(list, "OptionMiddle", "농산물");
        type(list, "OptionProdName", "쌀\n");
        EXPECT_EQ(column(list, "DBAdvGrid1", "PROD_NM"), QStringList{"햅쌀 4kg"});
        type(list, "OptionProdName", "\n");
        choose(list, "OptionLarge", "선택하세요");
        click(list, "BtnPrint");
        EXPECT_EQ(messages.last(), "선택된 코드가 없습니다.");
        type(list, "OptionBarcode", "1717\n");
        EXPECT_EQ(find<QLabel>(list, "LabelTitle")->text(), "존재하지 않습니다.");
        type(list, "OptionBarcode", barcode + '\n');
        EXPECT_EQ(find<QLabel>(list, "LabelTitle")->text(), "");
        typeCell(list, "DBAdvGrid1", gridOf(list).currentLine(), "COUNT_VALUE",
                 barcode.left(8)); // scanned there
        EXPECT_EQ(messages.last(), "출력수량을 확인해주십시오.");
        typeCell(list, "DBAdvGrid1", gridOf(list).currentLine(), "COUNT_VALUE", "2");
        EXPECT_EQ(list.focusWidget()->objectName(), "OptionBarcode"); // for the next one
        picture(list, "label-list");
        inNextDialog([&](QWidget& job) {
            EXPECT_EQ(captioned(job, "DBAdvGrid1", 0),
                      "상품명 햅쌀 4kg|규격 봉|판매가격 16,000|바코드 8800999900518|출력수량 2");
            EXPECT_EQ(gridOf(job).lineCount(), 1);
            click(job, "BtnOK");
            EXPECT_TRUE(messages.last().startsWith("해당 프린터가 없거나"));
            inNextDialog([&](QWidget& setup) {
                inNextDialog([&](QWidget& item) {
                    choose(item, "EditFieldName", "바코드");
                    EXPECT_TRUE(find<QLineEdit>(item, "EditLocateX")->isReadOnly());
                    click(item, "BtnOK");
                    EXPECT_EQ(messages.last(), "이미 존재한 항목입니다.");
                    choose(item, "EditFieldName", "원산지");
                    size(item, "",
                         {{"EditLocateX", "1", "LEFT mm"},
                          {"EditLocateY", "62", "TOP mm"},
                          {"EditFontSize", "7", "폰트 Size"}});
                    picture(item, "label-item");
                    click(item, "BtnOK");
                });
                click(setup, "BtnInsert");
                EXPECT_EQ(captioned(setup, "DBAdvGrid1", gridOf(setup).currentLine()),
                          "출력항목 원산지|LEFT mm 1|TOP mm 62|폰트 크기 7|숫자형 N|바코드형 N|WIDTH mm "
                          "0|HEIGHT mm 0|사용여부 Y");
                goTo(setup, "DBAdvGrid1", "field_name", "BCD_NO");
                inNextDialog([&](QWidget& bars) {
                    size(bars, "4",
                         {{"EditLocateWidth", "38", "WIDTH mm"}, {"EditLocateHeight", "14", "HEIGHT mm"}});
                    click(bars, "BtnOK");
                });
                click(setup, "BtnUPdate");
                for (const char* item : {"SPEC", "MFR_CD"}) { // neighbours
                    goTo(setup, "DBAdvGrid1", "field_name", item);
                    inNextDialog([&](QWidget& changed) {
                        type(changed, "EditFontSize", "16");
                        click(changed, "BtnOK");
                        EXPECT_EQ(messages.last(), "폰트 Size를 확인해주십시오.");
                        type(changed, "EditFontSize", "9");
                        click(changed, "BtnOK");
                    });
                    click(setup, "BtnUPdate");
                }
                messages.answers = {2};
                for (int turn = 0; turn < 2; ++turn) // the first time it is kept
                    click(setup, "BtnDelete");
                choose(setup, "PrintList", "Label");
                picture(setup, "label-form");
                click(setup, "BtnOK");
            });
            click(job, "BtnPrinterSelect");
            click(job, "BtnOK");
            closeWith("BtnCancel", job);
        });
        click(list, "BtnPrint");
    });
    ShowGoodsBarcodePrint(nullptr, store1);
    EXPECT_EQ(scanned(GetParam()), barcode + ' ' + barcode);
    const QString texts = "햅쌀4kg@3,12|16,000@3,24|8800999900518@8,51|국내산@1,62|"; // mm
    EXPECT_EQ(shell(R"sh(for job in *.pdf; do pdftotext -bbox "$job" -; done |
                         sed -nE 's/.*xMin="([0-9.]+)" yMin="([0-9.]+)".*>(.*)<.*/\3 \1 \2/p' |
                         awk '{printf "%s@%.0f,%.0f|", $1, $2 * 25.4 / 72, $3 * 25.4 / 72}')sh")
                  .remove(QRegularExpression(R"(\p{C}|\p{Z})")),
              texts + texts);
    EXPECT_EQ(
        ask(
            R"(select field_name, locate_x, locate_y, font_size, locate_width, locate_height from erp_printer_form
                        where store_idx = 'I24010200001' or field_name = 'MFR_CD' order by locate_y)"),
        "PROD_NM,3,12,11,0,0|SAL_TOT_AMT,3,24,15,0,0|BCD_NO,0,40,0,38,14|ORG_CD,1,62,7,0,0|SPEC,1,70,9,,|"
        "MFR_CD,1,75,7,,");
    EXPECT_EQ(ask("select distinct temp_idx, count_value from erp_goods_list_temp"), "x,7");
}

TEST_F(Labels, OnSheetsScanAsTheirGoodsOrHaveNoBars)
{
    become("STORE1");
    const QString name = "아주 긴 이름의 유기농 햅쌀 선물세트", right = "8801234567893";
    tenant().exec(R"(insert into pi_master (store_idx, prod_nm, bcd_no, sal_tot_amt, seq)
                     values (:store, :name, :right, 171717, 1), (:store, '긴 코드', '88012345678931', 171717, 2),
                            (:store, '틀린 코드', '8801234567890', 171717, 3),
                            (:store, 'Tea', null, 1, 4))",
                  {{"store", store1}, {"name", name}, {"right", right}});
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
        click(screen, "AllOutBtn");
        EXPECT_EQ(gridOf(screen, "pi_master_temp_grid").lineCount(), 0);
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
    Screen& cards = *screen;
    for (int turn = 0; turn < 10; ++turn)
        click(cards, "AllInBtn");
    cards.command(Tool::Preview);
    EXPECT_EQ(messages.texts, QStringList{"32개이상입니다."});
    gridOf(cards, "pi_master_temp_grid").goTo(4);
    const int collected = gridOf(cards, "pi_master_temp_grid").lineCount();
    QWidget* out = find(cards, "OutBtn");
    QTest::mouseClick(out, Qt::LeftButton);
    QTest::mouseDClick(out, Qt::LeftButton);
    EXPECT_EQ(gridOf(cards, "pi_master_temp_grid").currentLine(), 4);
    EXPECT_EQ(gridOf(cards, "pi_master_temp_grid").lineCount(), collected - 1);
    for (const auto& [paper, lines] : {std::pair("A4용지", true), {"라벨지", false}}) {
        choose(cards, "Paper_combo", paper);
        inNextDialog([lines = lines](QWidget& preview) { // 32 fit
            EXPECT_TRUE(
                preview.findChild<print::PageView*>()->document().keepsSize); // the sheet is cut already
            const print::Page& page = preview.findChild<print::PageView*>()->document().page(0);
            EXPECT_EQ(page.shapes.size() > 32, lines);
            QSet<QPair<double, double>> places;
            for (const print::Text& text : page.texts)
                places += {text.box.x(), text.box.y()};
            EXPECT_EQ(places.size(), page.texts.size());
        });
        cards.command(Tool::Preview);
    }

    type(cards, "SelectProdNM", "tea\n");
    EXPECT_EQ(column(cards, "Pi_Master_Grid", "PROD_NM"), QStringList{"Tea"});
    tenant().exec("update pi_1 set use_yn = 'N' where prod_l1_nm = '식사'");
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
    type(cards, "SelectBarcode", right);
    click(cards, "BtnItemSearch");
    click(cards, "InBtn");
    EXPECT_EQ(column(cards, "pi_master_temp_grid", "PROD_NM").last(), name);
    EXPECT_EQ(captioned(cards, "Pi_Master_Grid", 0), "상품명 " + name + "|판매가 171,717|바코드 " + right);
}

TEST_F(Labels, CollectedFromOneOwnerAreNotPrintedForAnother)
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

TEST_P(PrintedLabels, OfPricesAreNotReportedAsPrintedWithoutAPrinter)
{
    become("STORE1");
    const launch::PriceLabel label{store1, "0001", "쌀", "A-1717", "9,000", 1};
    tenant().exec("update erp_barcode_information set bar_top = 1, bar_height = 2, bar_mat_yn = 1, bar_mat_x "
                  "= 3, bar_mat_y = 4, "
                  "bar_sale_x = 5, bar_sale_y = 6, bar_consumer_x = 7, bar_consumer_y = 8, bar_line_yn = 1, "
                  "bar_line_x = 9 where store_idx = 'I24010200001'");
    tenant().exec("insert into erp_barcode_information (store_idx, bar_kind, bar_top) values "
                  "('I24010200003', '03', 5)");
    // The first kind has no layout here, so neither number nor line.
    for (const auto& [kind, layout] :
         {std::pair("03", "A-1717 0 321|ORIG ₩ 1,234 30 25|NOW  ₩ 9,000 30 55|bars of 30 71 286|"),
          {"02",
           "A-1717 0 324|0001 103 6|ORIG ₩ 1,234 37 33|NOW  ₩ 9,000 35 61|line 116 43|bars of 32 71 287|"},
          {"01", "쌀 0 235|A-1717 0 338|0001 103 6|ORIG ₩ 1,234 47 98|NOW  ₩ 9,000 45 141|line 126 108|bars "
                 "of 52 71 281|"}}) {
        tenant().exec("update erp_material_input set mat_in_bar_kind = :kind, mat_in_consumer_money = 1234 "
                      "where mat_in_cd = '0001'",
                      {{"kind", kind}});
        QString places;
        inNextDialog([&](QWidget& dialog) {
            const print::Document& drawn = find<print::PageView>(dialog, "Image1")->document();
            EXPECT_TRUE(drawn.keepsSize); // whatever the printer's paper
            const auto add = [&](const QRectF& box, const QString& what) {
                places +=
                    QString("%1 %2 %3|").arg(what).arg(box.x() / drawn.unit()).arg(box.y() / drawn.unit());
            };
            for (const print::Text& text : drawn.page(0).texts)
                add(text.box, text.text);
            for (const print::Shape& line : drawn.page(0).shapes)
                add(line.box, "line");
            for (const print::Bars& bars : drawn.page(0).bars)
                add(bars.box, QString("bars of %1").arg(bars.box.height() / drawn.unit()));
        });
        launch::ShowBarCodePrint(nullptr, label);
        EXPECT_EQ(places, layout);
    }
    const auto print = [](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog), "바코드번호 A-1717|자재명 쌀|판매단가 9,000|출력매수 1");
        type(dialog, "EditRoof", "2");
        picture(dialog, "price-label");
        click(dialog, "bsSkinButton1");
    };
    inNextDialog(print);
    EXPECT_TRUE(launch::ShowBarCodePrint(nullptr, label));
    EXPECT_EQ(jobs(), 2);
    EXPECT_EQ(scanned(GetParam()), "A-1717 A-1717");
    EXPECT_EQ(printed("쌀"), 2);
    print::divertJobs(folder.path(), {});
    inNextDialog(print);
    EXPECT_FALSE(launch::ShowBarCodePrint(nullptr, label));
    EXPECT_EQ(messages.last(), "프린터가 없습니다.");
}

TEST_F(Labels, OfMaterialsComeAsOftenAsTheyWereOrdered)
{
    const auto expiry = [](int days) {
        return ask("select to_char(current_date + " + QByteArray::number(days) +
                   R"(, 'YYYY"년"MM"월 "DD"일까지"'))");
    };
    const QString code =
        ask("select min(jaje_code) from edm_jaje_label where franchise_idx = 'F11062000001'");
    tenant().exec(
        "update edm_jaje_label set box_text = '상자', expiration_date = 3, jaje_note = repeat('서늘한 곳에 "
        "보관 ', "
        "100), suger = '끝', materials = '쌀', sales_text = '가', banpum = '나', keep_condition = '다', "
        "pack_type = '라', fail_tel = '마', counseling_tel = '바', nutrient = '사'");
    print::divertJobs(folder.path(), {"Other", "Label"});
    TDM::instance().IniInfo.WriteString("PRINTER", "JAJE_LABEL", "Label");
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(find<QComboBox>(dialog, "OptionPrinters")->currentText(), "Label");
        choose(dialog, "OptionPrintQty", "5장");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "JAJE_QTY"), "5");
        choose(dialog, "OptionPrintQty", "출력수량 + 1장");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "JAJE_QTY"), QStringList({"2", "4"}));
        choose(dialog, "OptionSysdateAdd", "오늘 + 30");
        EXPECT_EQ(captioned(dialog, "DBAdvGrid1", 1),
                  "제품명(자재) 떡갈비 패티|중량(규격) 150g*40|식품유형(대분류) 육류|유통기간 " + expiry(32) +
                      "|정보유무 OK|출력수량 4");
        tenant().exec("update edm_jaje_label set expiration_date = 0");
        choose(dialog, "OptionSysdateAdd", "오늘 + 6");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 1, "EXPIRY").remove(' '), expiry(6).remove(' '));
        tenant().exec("update edm_jaje_label set expiration_date = 3");
        choose(dialog, "OptionSysdateAdd", "오늘");
        choose(dialog, "OptionPrintQty", "출력수량");
        EXPECT_EQ(press("BtnPrint", &dialog), "선택한 제품이 없습니다.");
        for (const auto& [button, count] :
             {std::pair("BtnSelectAll", 2), {"BtnSelectNone", 0}, {"BtnSelectAll", 2}}) {
            click(dialog, button);
            EXPECT_EQ(gridOf(dialog).model().tickedRows().size(), count) << button;
        }
        picture(dialog, "material-labels");
        click(dialog, "BtnPrint");
        EXPECT_TRUE(gridOf(dialog).model().tickedRows().isEmpty()); // pressed again, it prints none twice
    });
    const QString bare =
        ask("select min(jaje_code) from ecm_jaje_master where franchise_idx = 'F11062000001' "
            "and jaje_code not in (select jaje_code from edm_jaje_label)");
    launch::ShowJajeLabelPrint(nullptr, {{code, 1}, {code, *db::Decimal::parse(u"1.5")}, {bare, 1}});
    EXPECT_EQ(jobs(), 2);
    EXPECT_EQ(scanned(300), "");
    EXPECT_EQ(printed(expiry(2)), 2);
    for (const char* text :
         {"식품위생법에 의한 한글표시사항", "함량: 쌀", "소분/판매원: 가", "교환: 나", "보관조건: 다",
          "포장재질: 라", "신고: 마", "상담실: 바", "영양성분: 사", "함량: 끝", "제품명: 떡갈비 패티",
          "중량: 150g*40", "식품유형: 육류", "주의사항: 서늘한", "상자"})
        EXPECT_EQ(printed(text), 2) << text;
}
