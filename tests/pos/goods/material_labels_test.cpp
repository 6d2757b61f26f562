#include "labels.h"

class MaterialLabels : public Labels {
  protected:
    // Of 떡갈비 패티 one is ordered, and then one and a half. Another material has no text for labels.
    void order(const std::function<void(QWidget& dialog)>& act)
    {
        inNextDialog(act);
        const QString bare =
            ask("select min(jaje_code) from ecm_jaje_master where franchise_idx = 'F11062000001' "
                "and jaje_code not in (select jaje_code from edm_jaje_label)");
        launch::ShowJajeLabelPrint(nullptr, {{code, 1}, {code, *db::Decimal::parse(u"1.5")}, {bare, 1}});
    }
    static void printAll(const QWidget& dialog)
    {
        for (const char* button : {"BtnSelectAll", "BtnPrint"})
            click(dialog, button);
    }
    static void keepFor(int days)
    {
        tenant().exec("update edm_jaje_label set expiration_date = :days", {{"days", days}});
    }
    static QString until(int days)
    {
        return ask("select to_char(current_date + " + QByteArray::number(days) +
                   R"(, 'YYYY"년"MM"월 "DD"일까지"'))");
    }
    const QString code =
        ask("select min(jaje_code) from edm_jaje_label where franchise_idx = 'F11062000001'");
};

TEST_F(MaterialLabels, ComeAsOftenAsTheyWereOrdered)
{
    order([](QWidget& dialog) {
        choose(dialog, "OptionPrintQty", "5장");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "JAJE_QTY"), "5");
        choose(dialog, "OptionPrintQty", "출력수량 + 1장");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "JAJE_QTY"), QStringList({"2", "4"}));
        choose(dialog, "OptionPrintQty", "출력수량");
        printAll(dialog);
    });
    EXPECT_EQ(jobs(), 2);
    EXPECT_EQ(printed("제품명: 떡갈비 패티"), 2);
}

TEST_F(MaterialLabels, ArePrintedOnceForEachTick)
{
    order([&](QWidget& dialog) {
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
}

TEST_F(MaterialLabels, SayUntilWhenTheGoodsKeep)
{
    keepFor(3);
    order([](QWidget& dialog) {
        choose(dialog, "OptionSysdateAdd", "오늘 + 30");
        EXPECT_EQ(captioned(dialog, "DBAdvGrid1", 1),
                  "제품명(자재) 떡갈비 패티|중량(규격) 150g*40|식품유형(대분류) 육류|유통기간 " + until(32) +
                      "|정보유무 OK|출력수량 3");
        keepFor(0);
        choose(dialog, "OptionSysdateAdd", "오늘 + 6");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 1, "EXPIRY").remove(' '), until(6).remove(' '));
        keepFor(3);
        choose(dialog, "OptionSysdateAdd", "오늘");
        printAll(dialog);
    });
    EXPECT_EQ(printed(until(2)), 2);
}

TEST_F(MaterialLabels, GoToTheirOwnPrinter)
{
    printing::divertJobs(folder.path(), {"Other", "Label"});
    TDM::instance().IniInfo.WriteString("PRINTER", "JAJE_LABEL", "Label");
    order([](QWidget& dialog) {
        EXPECT_EQ(find<QComboBox>(dialog, "OptionPrinters")->currentText(), "Label");
    });
}

TEST_F(MaterialLabels, ShowAllThatTheLawAsksFor)
{
    tenant().exec(
        "update edm_jaje_label set box_text = '상자', expiration_date = 3, jaje_note = repeat('서늘한 곳에 "
        "보관 ', "
        "100), suger = '끝', materials = '쌀', sales_text = '가', banpum = '나', keep_condition = '다', "
        "pack_type = '라', fail_tel = '마', counseling_tel = '바', nutrient = '사'");
    order(printAll);
    EXPECT_EQ(scanned(300), "") << "no barcode";
    for (const char* text :
         {"식품위생법에 의한 한글표시사항", "함량: 쌀", "소분/판매원: 가", "교환: 나", "보관조건: 다",
          "포장재질: 라", "신고: 마", "상담실: 바", "영양성분: 사", "함량: 끝", "제품명: 떡갈비 패티",
          "중량: 150g*40", "식품유형: 육류", "주의사항: 서늘한", "상자"})
        EXPECT_EQ(printed(text), 2) << text;
}
