#include "fixture.h"
#include "support/chain.h"

#include <QComboBox>

namespace {

using Names = std::array<const char*, 3>;

struct Step {
    const char* control;
    QString chosen; // typed, or the entry of a combo; "" is its first one
    QString found;  // with all steps before
};

struct Window {
    void (*show)();
    const char *grid, *field, *name;
    QList<Step> steps;
};

class MaterialFilters : public Materials {
  protected:
    // Each step ends with Enter in the box `name`, which searches for what was typed there last.
    void narrow(const QWidget& window, const char* grid, const QByteArray& field, const char* name,
                const QList<Step>& steps, QString typed = {})
    {
        for (const auto& [control, chosen, found] : steps) {
            auto* combo = qobject_cast<QComboBox*>(test::find(window, control));
            if (combo)
                test::choose(window, control, chosen.isEmpty() ? combo->itemText(0) : chosen);
            else if (control == QByteArray(name))
                typed = chosen;
            else
                test::type(window, control, chosen);
            test::type(window, name, typed + '\n');
            EXPECT_EQ(test::column(window, grid, field).join(", "), found)
                << qPrintable(window.objectName()) << ' ' << control << ' ' << qPrintable(chosen);
        }
        EXPECT_EQ(said(), "");
    }
    void narrowEach(const QList<Window>& windows)
    {
        for (const auto& [window, grid, field, name, steps] : windows) {
            show(window, grid);
            if (window == ShowGoodsMngForConsignorForm) test::choose(*screen, "OptionBrand", "누리봄밥상");
            if (field == QByteArray("STORE_NM")) {
                EXPECT_EQ(test::column(*screen, grid, "CENTER_NAME").join(' '),
                          "용인물류센터 용인물류센터 김포물류센터");
            }
            narrow(*screen, grid, field, name, steps);
        }
    }
    // Brings a list to the front, with what belongs to the first row of the one that leads it.
    void show(void (*window)(), const QByteArray& grid)
    {
        open(window);
        EXPECT_EQ(screen->grid().lineCount() > 0,
                  window != ShowRecipeForFranchiseForm && window != ShowDistributionSubCenterForm);
        for (int list = 0; list < screen->report().lists.size(); ++list) {
            if (screen->report().lists[list].name != grid) continue;
            screen->showTabOf(list);
            if (screen->leaderOf(list) >= 0) screen->follow(list);
        }
    }
};

} // namespace

TEST_F(MaterialFilters, EveryWindowFindsMaterialsByBrandClassNameAndUse)
{
    test::addNeighbour();
    const Names usual{"OptionJajePI1", "OptionJajePI2", "OptionJajePI3"},
        two{"OptionJajePI1", "OptionJajePI2", nullptr};
    const struct {
        void (*show)();
        const char *grid, *brand;
        Names classes;
        const char *name, *use;
        QString stopped;
    } windows[]{
        {ShowPurchMngForMaterialForm, second, nullptr, usual, "OptionJajeNM", "OptionUseYn", "사용안함"},
        {ShowMaterialMngForPurchForm, second, nullptr, usual, "OptionJajeNM", "OptionUseYn", "사용안함"},
        {ShowCenterMngForMaterialForm, second, nullptr, usual, "OptionJajeNM", "OptionUseYn", "사용안함"},
        {ShowMaterialMngForStoreForm, second, nullptr, usual, "OptionJajeNM", "OptionJajeUseYn", "중지"},
        {ShowMaterialMngForJajeForm, second, "OptionBrand", usual, "OptionJajeNM", "OptionJajeUseYn", "중지"},
        {ShowLabelForJajeForm, first, "OptionBrand", usual, "OptionJajeName", "OptionJajeUse", "중지"},
        {ShowPrintForJajeForm, first, "OptionBrand", usual, "OptionJajeName", "OptionJajeUse", "중지"},
        {ShowBaesongForJajeForm, second, "OptionBrand", usual, "OptionJajeName", "OptionJajeUse", "중지"},
        {ShowJajeCostMngForm, first, "OptionBrand", two, "OptionJajeName", "OptionJajeUse", "중지"},
        {ShowJajeDangaChangeForm, first, nullptr, two, "OptionJajeName", "OptionJajeUse", "중지"},
        {ShowStoreJajeGroupForm, "GridJaje", "OptionBrandJaje", usual, "OptionJajeName", nullptr, ""},
        {ShowFranchiseMaterialAddForm,
         first,
         "OptionBrand",
         {"EdL1Cd", "EdL2Cd", "EdL3Cd"},
         "EdName",
         "ComboUse",
         "미사용"},
        {ShowRecipeForFranchiseForm,
         "DBGridJaje",
         "OptionBrand",
         {"EditLargeJajeGroup", "EditMiddleJajeGroup", "EditSmallJajeGroup"},
         "EditJajeNMSh",
         "EditJajeUseYN",
         "미사용"},
    };
    for (const auto& [window, grid, brand, classes, name, use, stopped] : windows) {
        show(window, grid);
        if (test::gridOf(*screen, grid).model().columnOf("JAJE_L3_NM") >= 0 &&
            screen->grid().lineCount() > 0) {
            const QString line = test::captioned(*screen, grid, lineOf(pork, grid));
            EXPECT_TRUE(QString(line).replace("류명", "류").contains("대분류 육류|중분류 돈육|소분류 냉장육"))
                << qPrintable(line);
        }
        QList<Step> steps;
        if (brand)
            steps += {{brand, "달보드레분식", "떡볶이소스, 쌀떡볶이떡"},
                      {brand, "누리봄밥상", "떡갈비 패티, 떡볶이소스, 쌀떡볶이떡"}};
        steps += {{classes[0], "육류", "떡갈비 패티"},
                  {name, "", "돼지 목살, 돼지 앞다리살, 떡갈비 패티, 육회용 홍두깨, 차돌박이"},
                  {classes[1], "우육", "육회용 홍두깨, 차돌박이"}};
        if (classes[2]) steps += {classes[2], "냉동육", "차돌박이"};
        if (use) steps += {{use, stopped, ""}, {classes[0], "", "위생장갑"}};
        narrow(*screen, grid, "JAJE_NAME", name, steps, "떡");
    }
}

TEST_F(MaterialFilters, GoodsAreFoundByTheirClassAndNameAndPartnersByTheirName)
{
    const auto goods = [](const Names& classes, const char* name) {
        return QList<Step>{{classes[0], "일품요리", "고등어구이, 김치전, 낙지볶음, 떡갈비, 해물파전"},
                           {classes[1], "구이", "고등어구이, 떡갈비"},
                           {classes[2], "생선구이", "고등어구이"},
                           {name, "떡", ""}};
    };
    const Names sold{"EditLargeGroupSh", "EditMiddleGroupSh", "EditSmallGroupSh"};
    test::addNeighbour();
    narrowEach({
        {ShowRecipeForFranchiseForm, "DBGridPIMaster", "PROD_NM", "EditProdNMSh",
         goods(sold, "EditProdNMSh")},
        {ShowMaterialInfoForProdForm, "DBGridRecipe", "PROD_NM", "EditProdNMSh", goods(sold, "EditProdNMSh")},
        {ShowGoodsMngForConsignorForm,
         second,
         "PROD_NM",
         "OptionProdNM",
         {{"OptionLargeGroup", "일품요리", "떡갈비, 고등어구이, 낙지볶음, 김치전, 해물파전"},
          {"OptionMiddleGroup", "구이", "떡갈비, 고등어구이"},
          {"OptionSmallGroup", "생선구이", "고등어구이"},
          {"OptionProdNM", "떡", ""},
          {"OptionLargeGroup", "", "떡갈비"},
          {"OptionBarcode", "1", ""}}},
    });

    narrowEach({
        {ShowPurchMngForMaterialForm,
         first,
         "PURCHASE_NAME",
         "OptionPurch",
         {{"OptionPurch", "축산", "한아름축산"}}},
        {ShowMaterialMngForPurchForm,
         first,
         "PURCHASE_NAME",
         "OptionPurch",
         {{"OptionPurch", "축산", "한아름축산"}}},
        {ShowCenterMngForMaterialForm,
         first,
         "CENTER_NAME",
         "OptionCenter",
         {{"OptionCenter", "김포", "김포물류센터"}}},
        {ShowDistributionSubCenterForm,
         first,
         "SUB_CENTER_CODE",
         "EdName",
         {{"EdName", "냉장", "002"}, {"CbCenter", "김포물류센터", "005"}}},
    });
}

TEST_F(MaterialFilters, StoresAreFoundByTheirCenterUseAndName)
{
    test::asMaker(
        "update directory.edm_store_erp set erp_controlcenter_idx = '002', erp_baesongcourse_idx = '001' "
        "where erp_store_idx = "
        "'I24010200003';"
        "update directory.edm_store_erp set erp_order_enable_yn = 'N' where erp_store_idx = 'I24010200004'");
    const QList<Step> stores{{"OptionStore", "강남", "강남역점, 강남점"},
                             {"OptionStore", "", "강남역점, 강남점, 분당점"},
                             {"OptionCenter", "김포물류센터", "분당점"},
                             {"OptionCenter", "용인물류센터", "강남역점, 강남점"},
                             {"OptionOrderEnable", "불가능", "수원시청점"},
                             {"OptionStoreUse", "폐점", ""},
                             {"OptionCenter", "", "일산점"}};
    test::addNeighbour();
    narrowEach({{ShowMaterialMngForStoreForm, first, "STORE_NM", "OptionStore", stores},
                {ShowMaterialMngForJajeForm, first, "STORE_NM", "OptionStore", stores}});
}

TEST_F(MaterialFilters, MaterialsAreFoundByTheirPartnersAndCodesToo)
{
    tenant().exec("insert into ecm_jaje_purchase values ('F11062000001', '10001', '003', null, null, 'Y')");
    test::addNeighbour();
    narrowEach({
        {ShowEcmJajeMasterSubForm,
         first,
         "JAJE_NAME",
         "OptionJajeName",
         {{"OptionJajeName", "콜라", ""}, {"OptionJajeName", "사이다", "사이다 캔"}}},
        {ShowFranchiseMaterialAddForm,
         first,
         "JAJE_NAME",
         "EdName",
         {{"ComboPurchase", "푸른물수산", "돼지 앞다리살, 보리굴비, 손질 고등어, 손질 낙지"},
          {"ComboCenter", "김포물류센터", ""},
          {"ComboPurchase", "새참음료", "매실원액, 사이다 캔, 콜라 캔"},
          {"OptionSort", "자재코드", "사이다 캔, 콜라 캔, 매실원액"},
          {"EdCode", "25", "매실원액"}}},
        {ShowJajeCostMngForm,
         first,
         "JAJE_NAME",
         "OptionJajeName",
         {{"OptionJajePI1", "면·떡·쌀", "라면사리, 신동진쌀, 쌀떡볶이떡, 찰순대, 함흥냉면사리"},
          {"OptionCenter", "용인물류센터", "신동진쌀, 함흥냉면사리"}}},
        {ShowJajeDangaChangeForm,
         first,
         "JAJE_NAME",
         "OptionJajeName",
         {{"OptionJajePI1", "면·떡·쌀", "라면사리, 신동진쌀, 쌀떡볶이떡, 찰순대, 함흥냉면사리"},
          {"OptionCenter", "용인물류센터", "신동진쌀, 함흥냉면사리"},
          {"OptionNewCode", "m10018", "신동진쌀"},
          {"OptionBarcode", "1", ""},
          {"OptionBarcode", stored("신동진쌀", "barcode_no"), "신동진쌀"},
          {"OptionIsChange", "수정", ""}}},
    });
}

TEST_F(MaterialFilters, ClassesBelongToTheOneAbove)
{
    test::addNeighbour();
    open(ShowFranchiseGoodsGroupForm);
    const auto listed = [this](const char* grid, const QByteArray& field) {
        return test::column(*screen, grid, field).join(", ");
    };
    test::type(*screen, "LabelLargeGroupSearch", "육\n");
    EXPECT_EQ(listed(first, "jaje_l1_nm"), "육류");
    test::clickCell(*screen, first, 0, "jaje_l1_nm");
    EXPECT_EQ(listed(second, "jaje_l2_nm"), "가공육, 돈육, 우육");
    narrow(*screen, second, "jaje_l2_nm", "LabelMiddleGroupSearch",
           {{"LabelMiddleGroupSearch", "우", "우육"}});
    test::clickCell(*screen, second, 0, "jaje_l2_nm");
    EXPECT_EQ(listed("DBAdvGrid3", "jaje_l3_nm"), "냉동육, 냉장육우");
    for (const char* grid : {first, second, "DBAdvGrid3"})
        EXPECT_TRUE(test::captioned(*screen, grid, 0).endsWith("|사용 사용")) << grid;
    narrow(*screen, "DBAdvGrid3", "jaje_l3_nm", "LabelSmallGroupSearch",
           {{"LabelSmallGroupSearch", "우", "냉장육우"}});
}

TEST_F(MaterialFilters, AMasterFindsThePricesOfItsMembers)
{
    become("GROUP");
    open(ShowFranchiseGroupJajeChulgoDangaForm);
    narrow(*screen, first, "JAJE_NAME", "OptionJajeName",
           {{"OptionFranchise", "아름드리푸드", "무"},
            {"OptionJajeName", "",
             "깐마늘, 누리된장, 돼지 앞다리살, 무, 묵은지, 신동진쌀, 쌈채소 모둠, 찌개 포장용기"},
            {"OptionJajePI1", "채소", "깐마늘, 무, 쌈채소 모둠"},
            {"OptionJajePI2", "근채", "무"},
            {"OptionUseYn", "중지", ""}},
           "무");
    // Sent before and after the period that is shown.
    tenant().exec(R"(
        insert into ecm_jaje_master_group_apply (master_franchise_idx, franchise_idx, jaje_code, user_idx, apply_date)
        select master_franchise_idx, franchise_idx, '20002', user_idx, sysdate() + days * interval '1 day'
        from (select * from ecm_jaje_master_group_apply limit 1) a, unnest('{-9,1}'::integer[]) days)");
    test::inNextDialog([this](QWidget& dialog) {
        test::doubleClick(dialog, first, 0, "JAJE_NAME");
        EXPECT_EQ(test::find<QLineEdit>(dialog, "OptionJajeName")->text(),
                  test::cell(dialog, first, 0, "JAJE_NAME"));
        const QString sent = "누리된장, 묵은지, 신동진쌀, 찌개 포장용기";
        narrow(dialog, first, "JAJE_NAME", "OptionJajeName",
               {{"OptionWorkType", "적용이력", sent},
                {"OptionFranchise", "아름드리푸드", ""},
                {"OptionWorkType", "수정이력", "깐마늘, 돼지 앞다리살, 무, 쌈채소 모둠"},
                {"OptionJajeName", "무", "무"},
                {"OptionWorkType", "적용이력", ""},
                {"OptionJajeName", "", ""},
                {"OptionFranchise", "가온들푸드", sent},
                {"OptionGroupTempIdx", "1", ""}});
    });
    EXPECT_EQ(press("BtnHistory"), "");
}
