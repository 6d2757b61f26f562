#include "fixture.h"
#include "subjects/launchers.h"
#include "support/chain.h"

#include <QLineEdit>
#include <QScopeGuard>

namespace {

class Materials : public StoreStock {
  protected:
    Materials() { open(ShowMaterialInputForm); }
    void inNew(const std::function<void(QWidget& dialog)>& act)
    {
        test::inNextDialog(act);
        command(Tool::New);
    }
    // One with a value of its own in each field.
    void enterSponge()
    {
        inNew([&](QWidget& dialog) {
            test::choose(dialog, "EditLargeGroup", "소모품");
            test::type(dialog, "EditProdNM", "Sponge A");
            for (const auto& [box, text] : {std::pair("EditBCD_NO", "8801234567890123\n"), // scanned
                                            {"EditProdENNM", "sponge-of-cellulose-for-glasses-and-pans"},
                                            {"EditSPEC", "3개입"},
                                            {"EditMgrCD", "M1"},
                                            {"EditORGCD", "한국"},
                                            {"EditMFRCD", "부산"},
                                            {"EditBigo", "파란색"},
                                            {"EditWT", "11"},
                                            {"EditPURTOTAMT", "12.5"},
                                            {"EditSALTOTAMT", "13"},
                                            {"EditConsumer", "14"},
                                            {"EditValidDate", "15"},
                                            {"EditSfInvQty", "16"}})
                test::type(dialog, box, text);
            test::choose(dialog, "EditSN", "박스");
            test::choose(dialog, "EditTAXSW", "면세");
            test::choose(dialog, "EditINV_YN", "Y");
            EXPECT_EQ(press("BtnOK", &dialog), "");
        });
    }
    void expectSponge(const QString& weightUnit, const QString& barcode, const QString& entered) const
    {
        EXPECT_EQ(
            ask("select m::text from erp_material_input m where mat_in_name = 'Sponge A'"),
            QString("(%1,0104,\"Sponge A\",0002,0000,0000,3개입,02,11,%2,12.5,3,13,M1,%3,%4,15,한국,부산,Y,"
                    "sponge-of-cellulose-for-glasses-and-pans,16,%5,파란색,14,01,,Y)")
                .arg(store, weightUnit, barcode, entered, day(0)));
    }
    static QString chosen(const QWidget& dialog, const QList<const char*>& boxes)
    {
        QStringList texts;
        for (const char* box : boxes)
            texts += test::find<QComboBox>(dialog, box)->currentText();
        return texts.join(' ');
    }

    static constexpr auto list = "cxGrid1";
};

using MaterialList = Materials;

} // namespace

TEST_F(MaterialList, MaterialsNeedAClassANameAndABarcodeOfTheirOwn)
{
    tenant().exec("update erp_material_input set mat_in_name = 'Sponge A' where mat_in_name = '행주'");
    inNew([&](QWidget& dialog) {
        test::choose(dialog, "EditLargeGroup", "선택");
        EXPECT_EQ(press("BtnOK", &dialog), "대분류코드를 확인해주십시오.");
        test::choose(dialog, "EditLargeGroup", "소모품");
        EXPECT_EQ(press("BtnOK", &dialog), "자재명을 확인해주십시오.");
        for (const char* taken : {"대파", "sponge a"}) {
            test::type(dialog, "EditProdNM", taken);
            EXPECT_EQ(press("BtnOK", &dialog), "자재명이 이미 존재합니다.");
        }
        test::type(dialog, "EditProdNM", "Sponge B");
        test::type(dialog, "EditBCD_NO", "s10001");
        EXPECT_EQ(press("BtnOK", &dialog), "바코드가 이미 존재합니다.");
    });
}

TEST_F(Materials, KeepEveryFieldAndTheDayOnWhichTheyWereEntered)
{
    enterSponge();
    EXPECT_EQ(screen->grid().currentRow().value().text("mat_in_name"), "Sponge A");
    EXPECT_EQ(test::captioned(*screen, list, screen->grid().currentLine()),
              "코드 0104|자재명 Sponge A|대분류 소모품|규격 3개입|구매단위 박스|구매중량 11|"
              "구매단가 12.50|과/면세 면세|판매단가 13|관리코드 M1|바코드 8801234567890123|등록일 " +
                  day(0) + "|사용여부 사용|바코드종류 01|소비자금액 14");
    expectSponge("01", "8801234567890123", day(0));

    tenant().exec("update erp_material_input set (mat_in_date, mat_in_last_date, mat_in_weight_unit) = "
                  "('2020-01-05', '2020-01-05', '99') where mat_in_name = 'Sponge A'");
    screen->search();
    screen->grid().goTo(lineOf("Sponge A", list));
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "중량단위를 확인해주십시오.");
        test::choose(dialog, "EditUnit", "박스");
        test::type(dialog, "EditBCD_NO", "");
        press("BtnOK", &dialog);
    });
    command(Tool::Save);
    expectSponge("02", "", "2020-01-05");
}

TEST_F(MaterialList, ANewMaterialBeginsWithItsDefaults)
{
    ask("insert into erp_barcode_information (store_idx, bar_kind, bar_name) values (:store, '00', '작은 "
        "라벨') returning 1");
    inNew([&](QWidget& dialog) {
        for (const char* box : {"EditRegDT", "EditLastDate"})
            EXPECT_EQ(test::find<QLineEdit>(dialog, box)->text(), day(0)) << box;
        EXPECT_EQ(
            chosen(dialog, {"EditSN", "EditUnit", "EditTAXSW", "EditINV_YN", "EditUseYN", "EditBarKind"}),
            "개 개 부가세별도 N Y 기본 라벨");
        EXPECT_EQ(test::find<QComboBox>(dialog, "EditBarKind")->count(), 3) << "its own labels";
    });
}

TEST_F(Materials, ANewOneBeginsWithTheClassesOfTheLast)
{
    ask("update erp_material_class_input set mat_class_s1_cd = '0002' where store_idx = :store and "
        "mat_class_name = '냉장' returning 1");
    enterSponge();
    for (const char* remembered : {"소모품 선택 선택", "주류·음료 병제품 냉장"})
        inNew([&](QWidget& dialog) {
            EXPECT_EQ(chosen(dialog, {"EditLargeGroup", "EditMiddleGroup", "EditSmallGroup"}), remembered);
            test::type(dialog, "EditProdNM", "생수");
            test::choose(dialog, "EditLargeGroup", "주류·음료");
            test::choose(dialog, "EditMiddleGroup", "병제품");
            test::choose(dialog, "EditSmallGroup", "냉장");
            press("BtnOK", &dialog);
        });
}

TEST_F(MaterialList, LabelsShowABarcodeAndThePrice)
{
    QString label;
    const auto reset = qScopeGuard([] { launch::ShowBarCodePrint = nullptr; });
    launch::ShowBarCodePrint = [&](QWidget*, const launch::PriceLabel& shown) {
        label = QStringList{shown.store, shown.material, shown.name, shown.barcode, shown.price}.join(' ');
        return true;
    };
    open(ShowMaterialInputForm);
    test::choose(*screen, "EditLargeGroupSh", "주류·음료");
    press("BtnBar");
    EXPECT_EQ(label, store + " 0102 병맥주 S10102 5500");
    tenant().exec("update erp_material_input set mat_in_barcode = '' where mat_in_name = '병맥주'");
    screen->search();
    EXPECT_EQ(press("BtnBar"), "바코드가 등록되어 있지 않습니다.");
}

TEST_F(MaterialList, IsReadAsSoonAsAClassOrUseIsChosen)
{
    EXPECT_EQ(test::find<QComboBox>(*screen, "EditLargeGroupSh")->currentText(), "소모품");
    ASSERT_GT(screen->grid().lineCount(), 0);
    test::choose(*screen, "EditUseSearch", "N");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    test::choose(*screen, "EditUseSearch", "선택");
    EXPECT_GT(screen->grid().lineCount(), 0);
}

TEST_F(MaterialList, AnEmptyOneIsNeitherExportedNorLabelled)
{
    const auto reset = qScopeGuard([] { launch::ShowBarCodePrint = nullptr; });
    launch::ShowBarCodePrint = [](QWidget*, const launch::PriceLabel&) {
        ADD_FAILURE() << "a label of nothing";
        return true;
    };
    open(ShowMaterialInputForm);
    test::choose(*screen, "EditUseSearch", "N");
    command(Tool::Excel);
    EXPECT_EQ(press("BtnBar"), "엑셀저장 할 데이터가 없습니다.");
}

TEST_F(Materials, OneChainListsOnlyWhatItsTillsSell)
{
    test::giveFranchiseKey("F20090300002");
    open(ShowMaterialInputForm);
    EXPECT_EQ(screen->grid().lineCount(), 0);
    test::choose(*screen, "EditLargeGroupSh", "주류·음료");
    EXPECT_EQ(test::column(*screen, list, "mat_in_name"), (QStringList{"병맥주", "사이다", "소주"}));
    ask("update pi_master set virtual = 'Y' where store_idx = :store and prod_nm = '사이다' returning 1");
    screen->search();
    EXPECT_EQ(test::column(*screen, list, "mat_in_name"), (QStringList{"병맥주", "소주"}));
}

TEST_F(MaterialList, IsKeptByTheStoresAlone)
{
    become("HEAD");
    ShowMaterialInputForm();
    EXPECT_EQ(said(), "열람 권한이 없습니다.");
}
