#include "purchases.h"

#include <QLabel>

namespace {

class Orders : public Purchases {
  protected:
    void inNewOrder(const std::function<void(QWidget& editor)>& act)
    {
        open(ShowOrderInMasterForm);
        test::inNextDialog(act);
        command(Tool::New);
    }
};

// Where the lines of an order or return come from.
class MaterialPicker : public Orders {
  protected:
    // In that of an order to 한길주방.
    void inPicker(
        const std::function<void(QWidget& picker)>& act,
        const std::function<void(QWidget& editor)>& after = [](QWidget&) {})
    {
        inNewOrder([&](QWidget& editor) {
            test::type(editor, "EditComName", "한길\n");
            test::inNextDialog(act);
            press("BtnInsert", &editor);
            after(editor);
        });
    }
    static QString totals(const QWidget& picker)
    {
        return test::find<QLabel>(picker, "LabelTotals")
            ->text()
            .remove(" &nbsp;")
            .remove("<b>")
            .remove("</b>");
    }
};

using OrderEditor = Orders;
using PickedMaterials = MaterialPicker;

} // namespace

TEST_F(OrderEditor, HeadOfficeChoosesAStoreAndThenASupplier)
{
    become("HEAD");
    inNewOrder([&](QWidget& editor) {
        EXPECT_NE(test::find<QComboBox>(editor, "OptionBrand")->currentText(), "");
        EXPECT_EQ(press("BtnInsert", &editor), "매장을 선택하여 주십시요!");
        EXPECT_TRUE(test::find(editor, "EditStoreName")->hasFocus());
        EXPECT_EQ(press("BtnComSearch", &editor), "매장을 먼저 선택해주십시오.");
        test::type(editor, "EditStoreName", "강남점\n");
        EXPECT_TRUE(test::find(editor, "EditComName")->hasFocus());
    });
}

TEST_F(OrderEditor, ASupplierIsFoundByWhatIsTypedAndThenAmongAll)
{
    inNewOrder([&](QWidget& editor) {
        test::type(editor, "EditComName", "한길");
        press("BtnComSearch", &editor); // by what was typed
        EXPECT_EQ(test::find<QLineEdit>(editor, "EditComName")->text(), "한길주방");
        test::type(editor, "EditComName", "한강");
        EXPECT_EQ(press("BtnInsert", &editor), "거래처를 선택하여 주십시요!") << "no longer that one";
        test::type(editor, "EditComName", "한길\n");
        test::inNextDialog(
            [](QWidget& all) { EXPECT_EQ(test::gridOf(all, "GridLargeGroup").lineCount(), 3); });
        press("BtnComSearch", &editor); // another one
    });
}

TEST_F(OrderEditor, AnotherStoreOrBrandDropsWhatWasChosenInIt)
{
    become("HEAD");
    inNewOrder([&](QWidget& editor) {
        test::type(editor, "EditStoreName", "강남점\n");
        test::type(editor, "EditComName", "한길\n");
        test::type(editor, "EditStoreName", "강남역점\n");
        EXPECT_EQ(test::find<QLineEdit>(editor, "EditComName")->text(), "") << "it was another store's";
        test::choose(editor, "OptionBrand", test::find<QComboBox>(editor, "OptionBrand")->itemText(1));
        EXPECT_EQ(test::find<QLineEdit>(editor, "EditStoreName")->text(), "") << "it was another brand's";
    });
}

TEST_F(OrderEditor, StoreAndSupplierAreFixedWhileThereAreLines)
{
    become("HEAD");
    inNewOrder([&](QWidget& editor) {
        test::type(editor, "EditStoreName", "강남점\n");
        test::type(editor, "EditComName", "한길\n");
        const auto enabled = [&] {
            QString boxes;
            for (const char* box :
                 {"OptionBrand", "EditStoreName", "BtnStoreSearch", "EditComName", "BtnComSearch"})
                boxes += test::find(editor, box)->isEnabled() &&
                                 !test::find(editor, box)->property("readOnly").toBool()
                             ? '1'
                             : '0';
            return boxes;
        };
        EXPECT_EQ(enabled(), "11111");
        pick(editor, {{"대파", "1"}, {"주방세제", "2"}});
        EXPECT_EQ(enabled(), "00000");
        messages.answers = {0};
        for (const QStringList& left : {QStringList{"대파", "주방세제"}, {"주방세제"}}) {
            EXPECT_EQ(press("BtnDel", &editor), "삭제하시겠습니까?");
            EXPECT_EQ(test::column(editor, work, "mat_in_name"), left);
        }
        EXPECT_EQ(press("BtnDel", &editor), "삭제하시겠습니까?");
        EXPECT_EQ(enabled(), "11111");
    });
}

TEST_F(OrderEditor, LinesAreNotDroppedUnasked)
{
    inNewOrder([&](QWidget& editor) {
        test::type(editor, "EditComName", "한길\n");
        pick(editor, {{"대파", "1"}});
        messages.answers = {2};
        EXPECT_FALSE(editor.close());
        EXPECT_EQ(said(), "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?");
        EXPECT_EQ(test::column(editor, work, "mat_in_name"), QStringList{"대파"});
    });
}

TEST_F(OrderEditor, ANewOneTakesStoreAndSupplierOfTheList)
{
    become("HEAD");
    open(ShowOrderInMasterForm);
    test::type(*screen, "OptionStore", "강남점\n");
    test::type(*screen, "OptionCom", "한길\n");
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_EQ(test::find<QComboBox>(editor, "OptionBrand")->currentText() +
                      test::find<QLineEdit>(editor, "EditStoreName")->text() +
                      test::find<QLineEdit>(editor, "EditComName")->text(),
                  "누리봄밥상강남점한길주방");
    });
    command(Tool::New);
}

TEST_F(Orders, AChangedOneIsSummedAnewAndKeepsItsEmptyLines)
{
    const QString order = ordered({{"대파", "2"}, {"대파", "3", "4000"}, {"두부", "2"}, {"애호박", "1"}});
    ask("update erp_order_in_client set or_c_sale_cost = 7000 where or_statement_cd = '" + order.toUtf8() +
        "' returning 1");
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, work, 1, "or_c_quamtity", "4");
        test::typeCell(editor, work, 1, "or_c_cost", "1900");
        test::typeCell(editor, work, 2, "or_c_quamtity", "0"); // its line stays
        test::type(editor, "EditBigo", "급함");
        test::find<QDateEdit>(editor, "EditInDT")->setDate(QDate::currentDate().addDays(-1));
        EXPECT_EQ(press("BtnSave", &editor), "");
    });
    command(Tool::Save);
    EXPECT_EQ(current().replace(order, "V"),
              "전표번호 V|발주일자 " + day(0) + "|거래처명 새벽시장 채소|입고날자 " + day(1) +
                  "|상태구분 발주완료|발주금액 26,600.00|발주세액 0.00|발주합계 26,600.00|"
                  "판매금액 63,000|판매세액 0|판매합계 63,000|비고 급함");
    EXPECT_EQ(captionedLines(*screen, second),
              "순번 1|자재명 대파|규격 1개|발주단위 개|단가 4,000.00|수량 5.0|금액 19,000.00|부가세 0.00|"
              "합계 19,000.00|판매금액 35,000|판매세액 0|판매합계 35,000|현재고 13.0\n"
              "순번 2|자재명 두부|규격 1개|발주단위 개|단가 1,900.00|수량 4.0|금액 7,600.00|부가세 0.00|"
              "합계 7,600.00|판매금액 28,000|판매세액 0|판매합계 28,000|현재고 17.0\n"
              "순번 3|자재명 애호박|규격 1개|발주단위 개|단가 2,200.00|수량 0.0|금액 0.00|부가세 0.00|"
              "합계 0.00|판매금액 0|판매세액 0|판매합계 0|현재고 14.0");
}

TEST_F(Orders, AReceivedOneIsNeitherChangedNorDeletedUntilTheReceiptIsGone)
{
    const QString order = ordered({{"대파", "5"}});
    receive(order, "5");
    goTo(ShowOrderInMasterForm, order);
    command(Tool::Delete);
    command(Tool::Save);
    EXPECT_EQ(said(),
              "입고완료된 발주입력은 삭제 할 수 없습니다!|입고완료된 발주입력은 수정 할 수 없습니다!");
    goTo(ShowStockInMasterForm, order);
    command(Tool::Delete);
    said();
    goTo(ShowOrderInMasterForm, order);
    command(Tool::Delete);
    EXPECT_EQ(said(), "경고 : " + order + " 발주전표를 삭제하시겠습니까?");
    EXPECT_FALSE(test::column(*screen, first, "voucher").contains(order));
    EXPECT_EQ(ask("select count(*) from (select or_statement_cd from erp_order_in_client union all select "
                  "st_statement_cd from erp_stockin_client union all select st_statement_cd from "
                  "erp_stockin_master) left_over where or_statement_cd = '" +
                  order.toUtf8() + "'"),
              "0");
}

TEST_F(Orders, ATypedPriceBecomesTheSuppliersButNotThatOfAReturn)
{
    enter(ShowReturnInMasterForm, "한길", {{"주방세제", "1", "220"}});
    EXPECT_EQ(soapPrices(), "9800 9900");
    ordered({{"주방세제", "1", "300"}}, "한길");
    EXPECT_EQ(soapPrices(), "9800 9900 300");
}

TEST_F(PickedMaterials, AreThoseInUseByClassBarcodeAndName)
{
    tenant().exec("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '두부'");
    classifyDrinks();
    inPicker([&](QWidget& picker) {
        expectLeft(picker, "BtnSearch", first,
                   {{"EditBCD_Search", "S10001", "대파"},
                    {"EditProdNMSh", "행", "행주"},
                    {"EditLargeGroupSh", "주류·음료", "병맥주 사이다 소주"},
                    {"EditMiddleGroupSh", "병제품", "사이다 소주"},
                    {"EditSmallGroupSh", "냉장", "소주"},
                    {"EditLargeGroupSh", "선택", "대파 병맥주 사이다 소주 애호박 주방세제 행주"},
                    {"EditUseSearch", "N", "두부"}});
    });
}

TEST_F(PickedMaterials, HaveAKnownUnitAndTax)
{
    addUnlisted("mat_in_purchase_unit");
    addUnlisted("mat_in_tax_division");
    inPicker([](QWidget& picker) { EXPECT_EQ(test::column(picker, first, "mat_in_name").count("소주"), 1); });
}

TEST_F(MaterialPicker, PricesAreTheSuppliersOrElseTheMaterialsOwn)
{
    ask("update erp_material_input set mat_in_purchase_money = 1234, mat_in_weight_unit = '02' where "
        "store_idx = :store returning 1");
    // Prices that are no longer used are still agreed.
    ask("update erp_material_cost_input set mc_in_use_yn = 'N' where store_idx = :store returning 1");
    inPicker(
        [&](QWidget& picker) {
            const int leek = test::lineOf(picker, "대파"), soap = test::lineOf(picker, "주방세제");
            test::typeCell(picker, first, leek, "qty", "1");
            test::typeCell(picker, first, soap, "qty", "2");
            EXPECT_EQ(test::captioned(picker, first, leek),
                      "코드 0001|자재명 대파|규격 1개|수량 1.0|구매단위 개|구매중량 1|구매단가 1,234.00|"
                      "금액 1,234.00|부가세 0.00|합계 1,234.00|판매단가 7,000|과/면세 면세|관리코드 0001|"
                      "바코드 S10001|등록일자 " +
                          day(240) + "|사용여부 사용");
            EXPECT_EQ(test::captioned(picker, first, soap),
                      "코드 0004|자재명 주방세제|규격 1개|수량 2.0|구매단위 개|구매중량 1|"
                      "구매단가 9,900.00|금액 18,000.00|부가세 1,800.00|합계 19,800.00|판매단가 19,800|"
                      "과/면세 부가세포함|관리코드 0004|바코드 S10004|등록일자 " +
                          day(240) + "|사용여부 사용");
            EXPECT_EQ(totals(picker),
                      "수량 합계 3.00 금액 합계 19,234.00 부가세 합계 1,800.00 전체 합계 21,034.00");
            press("BtnOK", &picker);
            EXPECT_TRUE(picker.close());
        },
        [&](QWidget& editor) {
            EXPECT_EQ(captionedLines(editor, work),
                      "순번 1|자재명 대파|규격 1개|발주단위 개|단가 1,234.00|수량 1.0|금액 1,234.00|"
                      "부가세 0.00|합계 1,234.00|현재고 13\n"
                      "순번 2|자재명 주방세제|규격 1개|발주단위 개|단가 9,900.00|수량 2.0|금액 18,000.00|"
                      "부가세 1,800.00|합계 19,800.00|현재고 17");
            EXPECT_EQ(test::captioned(editor, work, -1), "금액 19,234.00|부가세 1,800.00|합계 21,034.00");
        });
}

TEST_F(PickedMaterials, AddToTheirLineWhenPickedAgain)
{
    inPicker(
        [&](QWidget& picker) {
            for (const QString quantity : {"2", "3"}) {
                test::typeCell(picker, first, test::lineOf(picker, "대파"), "qty", quantity);
                EXPECT_TRUE(totals(picker).startsWith("수량 합계 " + quantity + '.'))
                    << "the others are taken";
                press("BtnOK", &picker);
            }
        },
        [&](QWidget& editor) {
            EXPECT_EQ(test::column(editor, work, "or_c_quamtity") + test::column(editor, work, "or_c_sum"),
                      (QStringList{"5.0", "17,500.00"}));
        });
}

TEST_F(PickedMaterials, TypedQuantitiesTouchNoColleagues)
{
    inPicker([&](QWidget& picker) {
        test::workBeside("erp_material_input_temp", "group_idx", "qty");
        test::typeCell(picker, first, 0, "qty", "1");
        EXPECT_EQ(
            ask("select count(*) from erp_material_input_temp where group_idx = 'colleague' and qty <> 99"),
            "0");
    });
}
