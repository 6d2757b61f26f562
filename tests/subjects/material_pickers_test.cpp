/*
 * Checks how materials are picked: in two large pickers with class, centre and barcode filters,
 * and in the small boxes that give a voucher line its material, unit, price or quantity. A name
 * typed in a line is looked up first and a dialog opens only when that doesn't settle it, so
 * taken() reports both what was offered and which code came out. Handlers for a dialog are
 * registered before the call under test.
 */
#include "common/dm.h"
#include "common/options.h"
#include "subjects/goods_pickers.h"
#include "subjects/material_boxes.h"
#include "subjects/value_dialogs.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/windows.h"

#include <QLineEdit>
#include <QPushButton>
#include <QTest>

namespace {

const QString F = "F11062000001";

// Beside another franchise with the same materials.
class MaterialPickers : public test::OneScreen<> {
  protected:
    MaterialPickers() : OneScreen("HEAD", {}, &scene) {}
    static inline test::Scene scene{[] {
        test::addNeighbour();
        // 무 without smaller classes or centre would be lost to a join that demands them. 돼지 앞다리살
        // becomes the one material of centre C, and barcode 88 is the beginning of longer ones,
        // which shows whether a search compares whole barcodes.
        tenant().script(R"(
            update ecm_jaje_master set jaje_l2_cd = null, jaje_l3_cd = null, center_code = null where jaje_name = '무';
            update ecm_jaje_master set center_code = 'C' where jaje_name = '돼지 앞다리살';
            update ecm_jaje_master set barcode_no = '88' where jaje_name = '차돌박이'; -- as the others begin
            insert into ecm_controlcenter (franchise_idx, center_code, center_name) values ('F11062000001', 'C', 'Own'))");
    }};
    static QStringList offered(const QWidget& dialog)
    {
        return test::column(dialog, "DBAdvGrid1", "JAJE_NAME");
    }
    // Chooses one class below the other, and searches.
    static void expectClasses(const QWidget& dialog,
                              const QList<std::tuple<const char*, const char*, int>>& classes)
    {
        // The classes must be given from large to small, as each choice narrows the one before:
        // 김치·장류 leaves 5 lines, 장류 2 and 된장 1. Enter in the blank barcode box starts the search.
        for (const auto& [level, name, left] : classes) {
            test::choose(dialog, level, name);
            test::type(dialog, "OptionBarcode", "\n");
            EXPECT_EQ(test::gridOf(dialog).lineCount(), left) << name;
        }
    }
    QString code, name;
};

// A line of a voucher of 용인물류센터 is being changed. Shrimps come from both centres, from any, and are out
// of use.
class MaterialBoxes : public test::OneScreen<> {
  protected:
    MaterialBoxes() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        // X1 to X3 are told apart by centre and use, where jaje_use_yn 1 means out of use. X4 has
        // no centre, and its barcode 84 is what taken() picks in the dialog. X5 repeats the name
        // and barcode of X1 in another franchise and must not turn up.
        test::asMaker(R"(
            insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, standard_type, barcode_no, center_code, jaje_use_yn,
                                         release_weight, release_price2, buy_price2)
            values ('F11062000001', 'X1', '새우 대', '1kg', '81', '001', '0', 2, 10000, 7000),
                   ('F11062000001', 'X2', '새우 중', '2kg', '82', '002', '0', 2, 10000, 7000),
                   ('F11062000001', 'X3', '새우 소', '3kg', '83', '001', '1', 2, 10000, 7000),
                   ('F11062000001', 'X4', '새우살', '4kg', '84', null, '0', 2, 10000, 7000),
                   ('FX', 'X5', '새우 대', '5kg', '81', '001', '0', 2, 10000, 7000))");
    }
    // What was typed finds; "offered, offered > code" when the user took 새우살 by its barcode.
    QString taken(std::optional<QString> (*find)(const db::Row& row, const QString& name),
                  const QString& name) const
    {
        // Stays blank when no dialog opens, so " > X3" means that the name alone was enough.
        QString offered;
        // The name box is emptied before the search by barcode, or both would have to fit. As the
        // handler takes 새우살 whatever was offered, a code other than X4 can't have come from the
        // dialog.
        const auto dialog = test::whenDialogOpens([&](QWidget& dialog) {
            offered = test::column(dialog, "DBAdvGrid1", "jaje_name").join(',');
            test::type(dialog, "OptionJajeNM", "");
            test::type(dialog, "OptionBarcode", "84\n");
            EXPECT_EQ(test::cells(dialog, "DBAdvGrid1", 0), QStringList({"새우살", "4kg"}));
            test::doubleClick(dialog, "DBAdvGrid1", 0);
        });
        const QString code = find(line, name).value_or("none");
        // Ends the wait for a dialog that may not have come; the handler refers to locals of this
        // call.
        delete dialog;
        return offered + " > " + code;
    }
    const db::Row line = db::Rows::of({"center_code", "jaje_code", "unit_gubun", "release_price"},
                                      {{"001", "X1", "R", "10000"}})
                             .first();
};

} // namespace

TEST_F(MaterialPickers, ListEachMaterialOnceWithItsClassesAndCentre)
{
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(dialog.focusWidget()->objectName(), "OptionJajeNM");
        const QStringList all = offered(dialog);
        EXPECT_EQ(QSet(all.begin(), all.end()).size(), all.size()) << "also those of both brands";
        EXPECT_EQ(all.count("무"), 1) << "without smaller classes and centre";
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", all.indexOf("누리된장")),
                  "자재코드 10014|대분류 김치·장류|중분류 장류|소분류 된장|자재명 누리된장|관리코드 "
                  "M10014|규격 14kg|출고단위 "
                  "통|출고중량 14|중량단위 kg|바코드 8800888801148|사용여부 사용|센터 용인물류센터");
    });
    EXPECT_FALSE(ShowMaterialSelect(code, name));
}

TEST_F(MaterialPickers, SearchByBrandClassCentreAndBarcode)
{
    test::inNextDialog([&](QWidget& dialog) {
        const auto all = offered(dialog).size();
        test::choose(dialog, "OptionBrand", "달보드레분식");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), all) << "not yet searched";
        test::click(dialog, "BtnSearch");
        EXPECT_FALSE(offered(dialog).contains("돼지 앞다리살"));
        test::choose(dialog, "OptionBrand", "누리봄밥상");
        expectClasses(
            dialog,
            {{"OptionJajePI1", "김치·장류", 5}, {"OptionJajePI2", "장류", 2}, {"OptionJajePI3", "된장", 1}});
        // Undoing the large class must release the smaller ones too: 된장 had left just 누리된장, which
        // is of 용인물류센터, and the next search would be empty.
        test::choose(dialog, "OptionJajePI1", "선택");
        test::choose(dialog, "OptionCenter", "김포물류센터");
        test::click(dialog, "BtnSearch");
        const QStringList centres = test::column(dialog, "DBAdvGrid1", "CENTER_NAME");
        EXPECT_EQ(QSet(centres.begin(), centres.end()), QSet<QString>{"김포물류센터"});
        test::choose(dialog, "OptionCenter", "선택하세요");
        test::type(dialog, "OptionBarcode", "8800888801148\n");
        EXPECT_EQ(offered(dialog), QStringList("누리된장"));
    });
    EXPECT_FALSE(ShowMaterialSelect(code, name));
}

TEST_F(MaterialPickers, AFullNameMeansTheOneOfThatName)
{
    // 갈은 무 contains 무 and sorts before it, so OK on the first line would take the wrong one; the
    // full name has to become the current line.
    tenant().exec("update ecm_jaje_master set jaje_name = '갈은 무' where jaje_name = '누리된장'");
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "OptionJajeNM", "무\n");
        EXPECT_EQ(offered(dialog), QStringList({"갈은 무", "무"}));
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowMaterialSelect(code, name));
    EXPECT_EQ(name, "무");
}

TEST_F(MaterialPickers, ACentrePicksAmongItsOwn)
{
    // 무 has no centre in this scene and isn't offered either, which leaves the one material of C.
    test::become(LoginKind::Center, F, "C");
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowMaterialSelect(code, name));
    EXPECT_EQ(code + ' ' + name, "10001 돼지 앞다리살");
}

TEST_F(MaterialPickers, ThatOfTheGoodsMasterWaitsForASearchAndTakesWholeBarcodes)
{
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 0);
        // Other barcodes begin with 88, so a single line proves a whole match. Names still match
        // by a part, as 된장 finds 누리된장 below.
        test::type(dialog, "OptionBarcode", "88\n");
        EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
        EXPECT_EQ(test::captioned(dialog, "DBAdvGrid1", 0),
                  "상품코드 10003|자재명 차돌박이|바코드 88|관리코드 M10003");
        test::type(dialog, "OptionBarcode", "");
        test::type(dialog, "OptionJajeNM", "된장\n");
        EXPECT_EQ(offered(dialog), QStringList("누리된장"));
        test::type(dialog, "OptionJajeNM", "");
        expectClasses(
            dialog,
            {{"OptionJajePI1", "육류", 5}, {"OptionJajePI2", "우육", 2}, {"OptionJajePI3", "냉동육", 1}});
        EXPECT_EQ(offered(dialog), QStringList("차돌박이"));
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowGoodsMasterPicker(nullptr, code, name));
    EXPECT_EQ(name, "차돌박이");
}

TEST_F(MaterialBoxes, APurchaseTakesMaterialsOfItsCentreAndMayReturnOnesOutOfUse)
{
    // 새우 소 is found by its full name although it is out of use. The part 새우 fits several, so the
    // dialog opens with those in use that belong to centre 001 of the line or to none.
    EXPECT_EQ(taken(findPurchaseMaterial, "새우 소"), " > X3") << "no longer used, but it may go back";
    EXPECT_EQ(taken(findPurchaseMaterial, "새우"), "새우 대,새우살 > X4");
    // For a centre its own code counts, not the 001 of the line, so X2 replaces X1.
    test::become(LoginKind::Center, F, "002");
    EXPECT_EQ(taken(findPurchaseMaterial, "새우"), "새우 중,새우살 > X4");
}

TEST_F(MaterialBoxes, AnOrderTakesThoseInUseOfAllCentresOrOfItsOwn)
{
    // An order doesn't take a material out of use: the dialog opens with an empty list, and X4
    // comes from the handler's own search.
    EXPECT_EQ(taken(findStoreMaterial, "새우 소"), " > X4") << "isn't ordered";
    EXPECT_EQ(taken(findStoreMaterial, "새우 대"), " > X1");
    EXPECT_EQ(taken(findStoreMaterial, "새우"), "새우 대,새우 중,새우살 > X4");
    // With the option at 1, orders are held to the centre of the line as purchases are. It goes
    // back to 0 at the end so that later tests don't inherit it.
    BaljuCenterOption.set(1);
    EXPECT_EQ(taken(findStoreMaterial, "새우"), "새우 대,새우살 > X4");
    BaljuCenterOption.set(0);
}

TEST_F(MaterialBoxes, ALineGetsAnotherUnitOrAPriceOfItsMaterial)
{
    const auto picked = [&](auto pick, const char* button) {
        test::whenDialogOpens([button](QWidget& dialog) { test::click(dialog, button); });
        return pick(line).value_or("none");
    };
    // The line is in R, so the first button changes nothing and gives none; the second gives W.
    EXPECT_EQ(picked(pickUnit, "BtnUnit1") + picked(pickUnit, "BtnUnit2"), "noneW") << "it is in boxes now";
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(dialog.focusWidget(), test::find(dialog, "Edit2"))
            << "Enter takes the price that the line has";
        test::type(dialog, "Edit2", "\n");
    });
    EXPECT_EQ(pickReleasePrice(line), "10000");
    EXPECT_EQ(picked(pickBuyPrice, "BtnUnit2"), "7000");
}

TEST_F(MaterialBoxes, AnOrderedQuantityIsNotNegative)
{
    test::become(LoginKind::HeadOffice, "F"); // whose settings allow none
    db::Decimal ordered = 3, paid = 500;
    QString unit = "W";
    test::inNextDialog([&](QWidget& box) {
        const auto* byWeight = test::find<QPushButton>(box, "BtnGubun2");
        EXPECT_EQ(test::find<QPushButton>(box, "BtnGubun1")->text() + ' ' + byWeight->text(), "박스 kg");
        EXPECT_TRUE(byWeight->isChecked()) << "the unit of the line";
        test::type(box, "EditQty", "-1");
        EXPECT_EQ(press("BtnOK", &box), "수량을 확인해주십시오.");
    });
    EXPECT_FALSE(ShowStoreBaljuInputBox(true, ordered, paid, "박스", "kg", unit));
}

TEST_F(MaterialBoxes, TakeTheOnlyMaterialOfANameOrSearchFromTheVeryOne)
{
    const db::Row soy = tenant()
                            .query("select * from ecm_jaje_master where jaje_name = '누리된장' "
                                   "and franchise_idx = 'F11062000001'")
                            .first();
    // The leading blank is ignored and a part of the name is enough, as long as one material fits.
    EXPECT_EQ(findPurchaseMaterial(soy, " 누리된"), soy.text("jaje_code"));
    // The renamed 무 contains 누리된장, sorts before it and has the same centre and class, so only the
    // full name tells the two apart. The dialog must start on the very name and come back to it
    // after another search, since Return takes the current line.
    tenant().exec(
        "update ecm_jaje_master set jaje_name = '가 누리된장', center_code = :center, jaje_l1_cd = :class "
        "where jaje_name = '무'",
        {{"center", soy.text("center_code")}, {"class", soy.text("jaje_l1_cd")}});
    test::whenDialogOpens([](QWidget& search) {
        test::picture(search, "material_search");
        EXPECT_EQ(test::gridOf(search).currentRow()->text("jaje_name"), "누리된장");
        test::type(search, "OptionJajeNM", "가 누리\n");
        test::type(search, "OptionJajeNM", "누리된장\n");
        EXPECT_EQ(test::gridOf(search).lineCount(), 2);
        QTest::keyClick(&test::gridOf(search).table(), Qt::Key_Return); // on the very name
    });
    EXPECT_EQ(findPurchaseMaterial(soy, "누리된장"), soy.text("jaje_code"));
}

TEST_F(MaterialBoxes, TheInputBoxKeepsThePriceThatNobodyTouched)
{
    db::Decimal quantity = 1, price = *db::Decimal::parse(u"3.3");
    QString unit = "R";
    test::whenDialogOpens([](QWidget& box) {
        test::picture(box, "input_box");
        test::click(box, "BtnGubun2");
        auto* price = test::find<QLineEdit>(box, "EditPrice");
        const QString shown = price->text();
        // -1 is refused, then the text first shown is put back. The price must come out as the 3.3
        // passed in, whatever the box shows for it, and the change from R to W doesn't convert it.
        price->setText("-1");
        test::click(box, "BtnOK");
        price->setText(shown);
        for (const char* typed : {"x", "2.5"}) {
            test::find<QLineEdit>(box, "EditQty")->setText(typed);
            test::click(box, "BtnOK");
        }
    });
    EXPECT_TRUE(ShowStoreBaljuInputBox(true, quantity, price, "박스", "kg", unit));
    EXPECT_EQ(quantity.toString() + unit + price.toString(), "2.5W3.3");
    EXPECT_EQ(messages.texts, QStringList({"금액을 확인해주십시오.", "수량을 확인해주십시오."}));
}
