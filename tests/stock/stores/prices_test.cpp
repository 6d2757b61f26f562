#include "fixture.h"

#include <QLineEdit>
#include <QTest>

namespace {

// What suppliers ask for a material; the window stands on 대파, for which 새벽시장 채소 has asked twice.
class MaterialPrices : public StoreStock {
  protected:
    MaterialPrices()
    {
        open(ShowMaterialCostInputForm).activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(screen));
    }
    QString typed() const { return test::find<QLineEdit>(*screen, "EditMatCost")->text(); }
    QStringList prices() const { return test::column(*screen, "GridMatCost", "mc_mat_pu_cost"); }
    QStringList suppliers() const { return test::column(*screen, "GridCompany", "com_in_name"); }
};

using PriceEditor = MaterialPrices;

} // namespace

TEST_F(PriceEditor, NeedsASupplierAndAnAmount)
{
    EXPECT_EQ(press("BtnSave"), "거래처를 선택하여 주십시오.");
    EXPECT_TRUE(test::gridOf(*screen, "GridCompany").hasFocus());
    test::clickCell(*screen, "GridMatCost", 0, "mname");
    test::type(*screen, "EditMatCost", "0");
    EXPECT_EQ(press("BtnSave"), "구매단가을 입력하여 주십시오.");
}

TEST_F(MaterialPrices, EnterWalksThroughTheEntryAndSavesIt)
{
    test::clickCell(*screen, "GridMatCost", 0, "mname");
    test::type(*screen, "EditMatCost", "3333\n\n\n");
    EXPECT_EQ(said(), "수정이 성공하였습니다.");
    EXPECT_EQ(prices(), (QStringList{"3,333", "3,500"}));
    EXPECT_EQ(test::captioned(*screen, "GridMatCost", 0),
              "자재명 대파|거래처명 새벽시장 채소|순차 1|구매단가 3,333|사용 사용|등록일자 " + day(100) +
                  "|코드 2");
}

TEST_F(PriceEditor, ANewOneBeginsAsTheMaterialsOwn)
{
    test::clickCell(*screen, "GridMatCost", 0, "mname");
    test::clickCell(*screen, "GridMaterial", 0, "mat_in_name");
    EXPECT_EQ(typed(), "3500") << "its own purchase price";
    EXPECT_TRUE(test::find(*screen, "EditMatCost")->hasFocus());
    test::clickCell(*screen, "GridCompany", 2, "com_in_name");
    EXPECT_TRUE(screen->mayDropChanges());
    EXPECT_EQ(said(), "") << "nothing has been typed";
}

TEST_F(MaterialPrices, AnotherSupplierBeginsANewOne)
{
    test::clickCell(*screen, "GridMatCost", 1, "mname");
    test::gridOf(*screen, "GridCompany").goTo(1);
    test::gridOf(*screen, "GridCompany").setFocus();
    test::keys("\n");
    test::type(*screen, "EditMatCost", "3600");
    EXPECT_EQ(press("BtnSave"), "등록이 성공하였습니다.");
    EXPECT_EQ(test::find<QLineEdit>(*screen, "EditDate")->text(), ask("select current_date"));
    EXPECT_EQ(test::captioned(*screen, "GridMatCost", 2),
              "자재명 대파|거래처명 한길주방|순차 1|구매단가 3,600|사용 사용|등록일자 " + day(0) +
                  "|코드 12");
    EXPECT_EQ(prices(), (QStringList{"3,400", "3,500", "3,600"}));
}

TEST_F(PriceEditor, OneBeingTypedOutlastsARefresh)
{
    test::clickCell(*screen, "GridCompany", 1, "com_in_name");
    test::type(*screen, "EditMatCost", "3600");
    screen->refresh(2);
    for (const auto& [box, name] : {std::pair("EditMatName", "대파"), {"EditComName", "한길주방"}})
        EXPECT_EQ(test::find<QComboBox>(*screen, box)->currentText(), name);
    EXPECT_EQ(typed(), "3600");
}

TEST_F(MaterialPrices, TheOneBeforeHoldsOnceTheLastIsDeleted)
{
    test::clickCell(*screen, "GridMatCost", 1, "mname");
    EXPECT_EQ(press("BtnEdit"), "삭제 되었습니다.");
    EXPECT_EQ(ask("select store_supplier_price(:store, '0001', '0001')"), "3400");
}

TEST_F(PriceEditor, ATypedOneIsNotDroppedUnasked)
{
    test::clickCell(*screen, "GridMatCost", 0, "mname");
    test::type(*screen, "EditMatCost", "4444");
    test::clickCell(*screen, "GridCompany", 0, "com_in_name"); // the one whose price it is
    EXPECT_EQ(said() + typed(), "4444");
    messages.answers = {2};
    for (const char* price : {"4444", "3500"}) { // first it is kept, then given up
        test::clickCell(*screen, "GridCompany", 2, "com_in_name");
        EXPECT_EQ(typed(), price);
    }
}

TEST_F(PriceEditor, MaterialsAndSuppliersShowTheirFields)
{
    EXPECT_EQ(test::captioned(*screen, "GridCompany", 2),
              "코드 0003|거래처명 한강주류|사용여부 사용|개인/법인 법인|등록일자 " + day(90));
    EXPECT_EQ(test::captioned(*screen, "GridMaterial", 0),
              "코드 0001|자재명 대파|대분류 식재료|중분류 채소류|규격 1개|사용여부 Y|구매단위 01|"
              "구매중량 1|구매단가 3,500|과/면세 3|판매단가 7,000|관리코드 0001|바코드 S10001|등록일자 " +
                  day(240));
    EXPECT_EQ(test::captioned(*screen, "GridMaterial", 5),
              "코드 0101|자재명 소주|대분류 주류·음료|중분류 병제품|소분류 냉장|규격 1병|사용여부 Y|"
              "구매단위 01|구매중량 1|구매단가 1,500|과/면세 2|판매단가 5,000|바코드 S10101|등록일자 " +
                  day(90));
}

TEST_F(MaterialPrices, MaterialsNarrowByClassBarcodeAndNameAndSuppliersByNameAndUse)
{
    tenant().exec("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '두부'");
    classifyDrinks();
    expectLeft(*screen, "BtnSearch", "GridMaterial",
               {{"EditMatNMSh", "두", ""},
                {"EditMatNMSh", "행", "행주"},
                {"EditBCD_Search", "S10002", "애호박"},
                {"EditLargeGroupSh", "주류·음료", "소주 병맥주 사이다"},
                {"EditMiddleGroupSh", "병제품", "소주 사이다"},
                {"EditSmallGroupSh", "냉장", "소주"}});

    tenant().exec("update erp_company_input set com_in_use_yn = 'N' where com_in_name = '한길주방'");
    press("bsSkinButton1");
    EXPECT_EQ(suppliers(), (QStringList{"새벽시장 채소", "한강주류"}));
    test::type(*screen, "EditComNMSh", "한\n");
    EXPECT_EQ(suppliers(), QStringList{"한강주류"});
    test::choose(*screen, "EditComUseYN", "선택");
    press("bsSkinButton1");
    EXPECT_EQ(suppliers(), (QStringList{"한길주방", "한강주류"}));
}

TEST_F(MaterialPrices, NeedSuppliersAndMaterialsToBeThere)
{
    tenant().exec("delete from erp_company_input");
    screen->refresh(1);
    open(ShowMaterialCostInputForm);
    EXPECT_EQ(press("BtnSave"), "거래처등록을 먼저하여 주십시오.");
    tenant().exec("delete from erp_material_input");
    open(ShowMaterialCostInputForm);
    EXPECT_EQ(press("BtnSave"), "자재등록을 먼저하여 주십시오.");
}
