#include "fixture.h"
#include "pos/goods/labels.h"

class LabelForm : public GoodsRoom {
  protected:
    // Of STORE1 and, with the last item, of another store.
    LabelForm()
    {
        become("STORE1");
        tenant().exec("insert into erp_printer_form (store_idx, gubun, field_name, locate_x, locate_y, "
                      "font_size, is_number, "
                      "is_barcode, use_yn) values (:store, 'GOOD_BARCODE', 'SPEC', 1, 70, 7, 'N', 'N', 'N'), "
                      "(:store, 'GOOD_BARCODE', 'MFR_CD', 1, 75, 7, 'N', 'N', 'N'), "
                      "('I24010200003', 'GOOD_BARCODE', 'MFR_CD', 1, 75, 7, 'N', 'N', 'N')",
                      {{"store", store1}});
    }
    static void inForm(const std::function<void(QWidget& form)>& act)
    {
        inNextDialog(act);
        QString printer;
        ShowBarcodePrinterSetup(nullptr, store1, printer);
    }
    static void change(const QWidget& form, const QString& item,
                       const std::function<void(QWidget& dialog)>& act)
    {
        goTo(form, "DBAdvGrid1", "field_name", item);
        inNextDialog(act);
        click(form, "BtnUPdate");
    }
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
    static QString items()
    {
        return ask(
            R"(select concat_ws(' ', field_name, 'at', locate_x, locate_y, 'letters', font_size, 'bars', locate_width, locate_height) from erp_printer_form
                      where store_idx = :own_store or field_name = 'MFR_CD' order by locate_y, store_idx)");
    }
};

TEST_F(LabelForm, HasEachItemOnceAndAsksForItsPlaceOrSize)
{
    inForm([&](QWidget& form) {
        inNextDialog([&](QWidget& item) {
            choose(item, "EditFieldName", "바코드");
            EXPECT_TRUE(find<QLineEdit>(item, "EditLocateX")->isReadOnly());
            EXPECT_EQ(press("BtnOK", &item), "이미 존재한 항목입니다.");
            choose(item, "EditFieldName", "원산지");
            size(item, "",
                 {{"EditLocateX", "1", "LEFT mm"},
                  {"EditLocateY", "62", "TOP mm"},
                  {"EditFontSize", "7", "폰트 Size"}});
            picture(item, "label-item");
            click(item, "BtnOK");
        });
        click(form, "BtnInsert");
        EXPECT_EQ(captioned(form, "DBAdvGrid1", gridOf(form).currentLine()),
                  "출력항목 원산지|LEFT mm 1|TOP mm 62|폰트 크기 7|숫자형 N|바코드형 N|WIDTH mm "
                  "0|HEIGHT mm 0|사용여부 Y");
        change(form, "BCD_NO", [&](QWidget& bars) {
            size(bars, "4", {{"EditLocateWidth", "38", "WIDTH mm"}, {"EditLocateHeight", "14", "HEIGHT mm"}});
            click(bars, "BtnOK");
        });
        picture(form, "label-form");
    });
    EXPECT_EQ(items(), "PROD_NM at 3 12 letters 11 bars 0 0|SAL_TOT_AMT at 3 24 letters 15 bars 0 0|BCD_NO "
                       "at 0 40 letters 0 bars 38 14|ORG_CD at 1 62 letters 7 bars 0 0|SPEC at 1 70 letters "
                       "7 bars|MFR_CD at 1 75 letters 7 bars|MFR_CD at 1 75 letters 7 bars");
}

TEST_F(LabelForm, ChangesOneItemAloneAndLosesAnotherWhenThatIsConfirmed)
{
    inForm([&](QWidget& form) {
        change(form, "SPEC", [&](QWidget& item) {
            type(item, "EditFontSize", "16");
            EXPECT_EQ(press("BtnOK", &item), "폰트 Size를 확인해주십시오.");
            type(item, "EditFontSize", "9");
            click(item, "BtnOK");
        });
    });
    EXPECT_EQ(items(), "PROD_NM at 3 12 letters 11 bars 0 0|SAL_TOT_AMT at 3 24 letters 15 bars 0 0|BCD_NO "
                       "at 0 40 letters 0 bars 40 15|SPEC at 1 70 letters 9 bars|MFR_CD at 1 75 letters 7 "
                       "bars|MFR_CD at 1 75 letters 7 bars");

    inForm([&](QWidget& form) {
        goTo(form, "DBAdvGrid1", "field_name", "MFR_CD");
        messages.answers = {2};
        click(form, "BtnDelete");
        EXPECT_EQ(gridOf(form).currentRow()->text("field_name"), "MFR_CD");
        click(form, "BtnDelete");
    });
    EXPECT_EQ(ask("select store_idx from erp_printer_form where field_name = 'MFR_CD'"), "I24010200003");
}
