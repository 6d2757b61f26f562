#include "fixture.h"
#include "support/narrowing.h"

#include <QSet>

namespace {

// One supplier has a name that is a part of another's, and 식재료 has more classes.
class StoreFilters : public StoreStock {
  protected:
    StoreFilters()
    {
        ask("insert into erp_company_input (store_idx, com_in_name) values (:store, '한강') returning 1");
        ask(R"(
        insert into erp_material_class_input (store_idx, mat_class_l1_cd, mat_class_m1_cd, mat_class_s1_cd, mat_class_name)
        values (:store, '0001', '0002', '0000', '가공류'), (:store, '0001', '0001', '0001', '잎'),
               (:store, '0001', '0001', '0002', '뿌리'), (:store, '0001', '0002', '0001', '통조림') returning 1)");
    }
    // The stores of the rows in two lists.
    QSet<QString> storesListed()
    {
        QSet<QString> stores;
        for (const auto show : {ShowOrderInMasterForm, ShowYetStockInForm}) {
            open(show);
            EXPECT_GT(screen->grid().lineCount(), 0);
            for (const db::Row& row : screen->grid().model().rows())
                stores += row.text("store_idx");
        }
        return stores;
    }
    // Tries each list that asks for a supplier, from all days.
    void inEachListOfSuppliers(const std::function<void()>& act)
    {
        const QDate today = QDate::currentDate();
        for (const auto show : {ShowOrderInMasterForm, ShowYetStockInForm, ShowOrderAndStockSearchForm,
                                ShowCompanyAndStockSearchForm}) {
            open(show);
            SCOPED_TRACE(screen->objectName().toStdString());
            for (auto* period : screen->findChildren<PeriodFilter*>())
                period->setPeriod(today.addDays(-40), today);
            act();
        }
    }
};

} // namespace

TEST_F(StoreStock, FiltersNarrowEachList)
{
    tenant().exec("update erp_material_input set mat_in_use_yn = 'N' where mat_in_name = '두부'");
    tenant().exec("update erp_company_input set com_in_use_yn = 'N' where com_in_name = '새벽시장 채소'");
    classifyDrinks();
    const QList<test::Narrowing> ofMaterials{
        {"EditLargeGroupSh", "소모품", "mat_in_name", {"주방세제", "행주"}},
        {"EditBCD_Search", "S10001", "mat_in_name", {"대파"}},
        {"EditMatNMSh", "대파", "mat_in_name", {"대파"}},
        {"EditMatUseYN", "N", "mat_in_name", {"두부"}}};
    const QList<test::Narrowing> ofSupplier{
        {"OptionCompany", "한길주방", "mat_in_name", {"주방세제", "행주"}},
        {"OptionCompany", "미지정 매입처", "mat_in_name", {"병맥주", "사이다", "소주"}}};
    const QList<test::Narrowing> ofVouchers{{"OptionCom", "한강", "com_in_name", {"한강주류"}},
                                            {"EditStateSh", "입고완료", "stage", {"입고완료"}}};
    const QDate today = QDate::currentDate();
    const QString month =
        QString("입고일자 %1~%2").arg(1 - today.day()).arg(today.daysInMonth() - today.day());
    const std::tuple<void (*)(), QString, QList<test::Narrowing>> cases[] = {
        {ShowCollectpayDaySearchForm, "브랜드 누리봄밥상|강남점|검색기간 -7~0|사용 Y", ofMaterials},
        {ShowNowMaterialSearchForm, "브랜드 누리봄밥상|강남점|조회일자 0|사용 Y", ofMaterials + ofSupplier},
        {ShowMaterialManagementForm, "브랜드 누리봄밥상|강남점|조회일자 0|사용 Y", ofMaterials + ofSupplier},
        {ShowOrderInMasterForm, "브랜드 누리봄밥상|강남점|상태구분 선택|-7~0|-7~0", ofVouchers},
        {ShowStockInMasterForm, "브랜드 누리봄밥상|강남점|상태구분 선택|-7~0|-7~0", ofVouchers},
        {ShowReturnInMasterForm, "브랜드 누리봄밥상|강남점|상태구분 선택|-7~0", {}},
        {ShowYetStockInForm,
         "브랜드 누리봄밥상|강남점|상태구분 선택|-7~0|-7~0",
         {{"EditStateSh", "입고완료", "yet_state", {"입고완료"}}}},
        {ShowOrderAndStockSearchForm,
         "브랜드 누리봄밥상|강남점|발주기간 -7~0|사용 선택",
         {{"EditMatUseYN", "N", "mat_in_name", {"두부"}}}},
        {ShowCompanyAndStockSearchForm,
         "브랜드 누리봄밥상|강남점|" + month,
         {{"OptionLarge", "소모품", "mat_class_name", {"소모품", ""}},
          {"OptionMaterialName", "대파", "mat_in_name", {"대파", ""}}}},
        {ShowCompanyInputForm,
         "매장 누리봄밥상|사용 선택",
         {{"EditProdNMSh", "한길", "com_in_name", {"한길주방"}},
          {"EditUseSearch", "N", "com_in_name", {"새벽시장 채소"}}}},
        {ShowMaterialInputForm,
         "매장 누리봄밥상|대분류 소모품|사용 선택",
         {{"EditProdNMSh", "대파", "mat_in_name", {"대파"}},
          {"EditBCD_Search", "S10001", "mat_in_name", {"대파"}},
          {"EditUseSearch", "N", "mat_in_name", {"두부"}}}}};
    for (const auto& [show, shown, filters] : cases) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        EXPECT_EQ(test::filtersOf(*screen), shown);
        if (show == ShowCompanyAndStockSearchForm) { // not only of this month
            screen->filters().find<PeriodFilter>()->setPeriod(today.addDays(-40), today);
        }
        for (const char* combo : {"EditMatUseYN", "EditLargeGroupSh"})
            if (screen->findChild<QComboBox*>(combo)) test::choose(*screen, combo, "선택");
        test::expectNarrowing(*screen, filters);
        if (!screen->findChild<QComboBox*>("EditSmallGroupSh")) continue;
        expectLeft(*screen, "BtnSearch", screen->report().lists.first().name,
                   {{"EditLargeGroupSh", "주류·음료", "병맥주 사이다 소주"},
                    {"EditMiddleGroupSh", "병제품", "사이다 소주"},
                    {"EditSmallGroupSh", "냉장", "소주"}});
    }
}

TEST_F(StoreFilters, FindNothingWithoutAKnownUnitOrTaxKind)
{
    addUnlisted("mat_in_purchase_unit");
    const auto expectOne = [&] {
        screen->search();
        EXPECT_EQ(test::column(*screen, screen->report().lists.first().name, "mat_in_name").count("소주"), 1)
            << screen->objectName().toStdString();
    };
    for (const auto show : {ShowCollectpayDaySearchForm, ShowNowMaterialSearchForm,
                            ShowMaterialManagementForm, ShowMaterialInputForm}) {
        open(show);
        test::choose(*screen, "EditLargeGroupSh", "주류·음료");
        expectOne();
    }
    addUnlisted("mat_in_tax_division");
    expectOne();
}

TEST_F(StoreFilters, OfferTheClassesBelowTheOneChosen)
{
    const auto offered = [&](const QWidget& window) {
        QString offer;
        for (const auto& [box, choice] : {std::pair("EditLargeGroupSh", "식재료"),
                                          {"EditMiddleGroupSh", "채소류"},
                                          {"EditSmallGroupSh", "잎"}}) {
            offer += choices(window, box) + ' ';
            test::choose(window, box, choice);
        }
        return offer;
    };
    open(ShowMaterialManagementForm);
    EXPECT_EQ(offered(*screen), "소모품 식재료 주류·음료 가공류 채소류 뿌리 잎 "); // by name
    open(ShowNowMaterialSearchForm);
    EXPECT_EQ(offered(*screen), "식재료 소모품 주류·음료 가공류 채소류 뿌리 잎 ");
    open(ShowMaterialCostInputForm);
    EXPECT_EQ(offered(*screen), "식재료 소모품 주류·음료 채소류 가공류 잎 뿌리 "); // by code
}

TEST_F(StoreFilters, OfferTheStatesOfTheirVouchers)
{
    for (const auto& [show, states] : {std::pair(&ShowOrderInMasterForm, "발주완료 입고완료"),
                                       {&ShowStockInMasterForm, "발주완료 입고완료"},
                                       {&ShowReturnInMasterForm, "반품준비 반품확정"},
                                       {&ShowYetStockInForm, "미입고등록 반송완료 입고완료"}}) {
        open(show);
        EXPECT_EQ(choices(*screen, "EditStateSh"), states);
    }
}

TEST_F(StoreFilters, ASupplierTypedInFullIsThatOneElseAPartNarrows)
{
    become("HEAD");
    inEachListOfSuppliers([&] {
        test::type(*screen, "OptionStore", "강남점");
        test::type(*screen, "OptionCom", "한강");
        screen->search();
        EXPECT_EQ(screen->grid().lineCount(), 0) << "another one's name in full";
        test::type(*screen, "OptionCom", "강주");
        screen->search();
        EXPECT_GT(screen->grid().lineCount(), 0) << "a part of 한강주류";
        test::type(*screen, "OptionStore", "강남점\n");
        test::type(*screen, "OptionCom", "강주\n");
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionCom")->text(), "한강주류");
        screen->search();
        QSet<QString> suppliers;
        for (const db::Row& row : screen->grid().model().rows())
            suppliers += row.text("com_in_name");
        EXPECT_EQ(suppliers, QSet<QString>{"한강주류"});
    });
}

TEST_F(StoreFilters, AnotherStoreDropsTheSupplierFoundButNotWhatIsTyped)
{
    become("HEAD");
    inEachListOfSuppliers([&] {
        test::type(*screen, "OptionStore", "강남점\n");
        test::type(*screen, "OptionCom", "강주\n");
        test::type(*screen, "OptionStore", "강남역점\n");
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionCom")->text(), "");
        test::type(*screen, "OptionCom", "강주");
        test::type(*screen, "OptionStore", "강남점\n");
        EXPECT_EQ(test::find<QLineEdit>(*screen, "OptionCom")->text(), "강주") << "each store has its own";
    });
}

TEST_F(StoreFilters, ListsHoldOnlyTheStoresOfTheLogin)
{
    EXPECT_EQ(storesListed(), QSet{store});
    become("HEADSTORE");
    QSet<QString> own;
    for (const db::Row& row : tenant().query("select store_idx from store_scope(:user)"))
        own += row.text("store_idx");
    const QSet<QString> listed = storesListed();
    EXPECT_FALSE(listed.isEmpty());
    EXPECT_TRUE(own.contains(listed));
}

TEST_F(StoreFilters, HeadOfficeSeesBrandAndStoreOfEachRow)
{
    become("HEADSTORE");
    open(ShowYetStockInForm);
    const db::Row row = screen->grid().model().row(0);
    EXPECT_EQ(
        test::cell(*screen, first, 0, "brand_nm") + ' ' + test::cell(*screen, first, 0, "store_nm"),
        ask("select concat(brand_nm, ' ', store_nm) from directory.ecm_store_info join directory.ecm_brand "
            "using (brand_idx) where store_idx = '" +
            row.text("store_idx").toUtf8() + "'"));
}

TEST_F(StoreFilters, HeadOfficeChoosesTheBrandWhoseGapsItCorrects)
{
    become("HEAD");
    open(ShowJegoAutoFixForm);
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionBrand")->currentText(), "선택");
}
