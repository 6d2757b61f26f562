#include "common/rooms.h"
#include "fixture.h"
#include "platform/print/preview.h"
#include "support/narrowing.h"
#include "support/sheet.h"

#include <QComboBox>
#include <QRegularExpression>
#include <QTemporaryDir>

using Ledgers = Stock;

TEST_F(Ledgers, AllWindowsOfAPlaceShowOneQuantity)
{
    const auto check = [&](const char* user, const QString& store,
                           const QList<ReportScreen* (*)()>& windows) {
        become(user);
        for (const auto show : windows) {
            open(show);
            if (screen->findChild<QWidget*>("OptionBoxUnit"))
                test::choose(*screen, "OptionBoxUnit", "중량단위");
            screen->search();
            EXPECT_EQ(figure(paste, "late_qty"), stock(store, paste));
            EXPECT_EQ(test::faultsOf(*screen) + said(), "");
            test::picture(*screen, screen->objectName());
            test::type(*screen, "OptionJajeName", "'%\n");
            EXPECT_EQ(screen->grid().lineCount(), 0) << "no such name";
        }
    };
    check("STORE1", gangnam,
          {ShowStoreJegoListForm, ShowStoreJajeSubalListForm, ShowStoreJajeSuBulForm,
           ShowStoreJajeManagementForm});
    check("CENTER1", {},
          {ShowCenterJegoListForm, ShowCenterJajeSubalListForm, ShowCenterMaterialManagementForm});
}

TEST_F(Ledgers, OfCentresAreShownToGroupsMembersAndTheCentreItself)
{
    for (const char* user : {"GROUP", "MEMBER1", "CENTER1"}) {
        become(user);
        for (const auto show :
             {ShowCenterJegoListForm, ShowCenterJajeSubalListForm, ShowCenterMaterialManagementForm}) {
            open(show);
            screen->search();
            const QStringList materials = test::column(*screen, firstGrid(), "jaje_name");
            EXPECT_FALSE(materials.isEmpty()) << user;
            EXPECT_FALSE(user == QString("CENTER1") && materials.contains("라면사리")) << "another centre's";
        }
    }
}

TEST_F(Ledgers, EachValuesTheStockByItsOwnPrice)
{
    test::asMaker(QString(R"(
        update ecm_jaje_master set release_price1 = 14000, release_price3 = 28000, buy_price1 = 7000 where jaje_name = '누리된장';
        update ecm_jaje_master set release_weight = 0 where jaje_name = '신동진쌀';
        update directory.edm_store_erp set chulgodanga_type = '3' where erp_store_idx = '%1')")
                      .arg(storeKey(gangnam))
                      .toUtf8());
    open(ShowCenterJegoListForm);
    EXPECT_EQ(figure(paste, "latest_sum"), stock({}, paste) * 500);
    EXPECT_EQ(figure(paste, "latest_qty"), db::Decimal::divide(stock({}, paste), 14, 4));
    become("STORE1");
    open(ShowStoreJajeSubalListForm);
    EXPECT_EQ(figure(paste, "late_sum"), stock(gangnam, paste) * 2200);
    open(ShowStoreJegoListForm);
    test::choose(*screen, "OptionUnitGb", "발주단위");
    screen->search();
    EXPECT_EQ(figure(paste, "latest_sum"), stock(gangnam, paste) * 1100);
    EXPECT_EQ(figure(rice, "latest_qty"), stock(gangnam, rice));
    EXPECT_EQ(figure(rice, "latest_sum"), 0);
    EXPECT_LT(figure("깐마늘", "latest_qty"), 0);
    const QString broth = "냉면육수"; // 30 packets at 26,400, with tax
    EXPECT_EQ(figure(broth, "latest_sum"), stock(gangnam, broth) * 880);
}

TEST_F(Ledgers, MaterialsOutOfStockAreListedAlone)
{
    open(ShowCenterJegoListForm);
    EXPECT_TRUE(test::column(*screen, firstGrid(), "jaje_name").contains(paste));
    test::choose(*screen, "OptionJegoCheck", "재고없음");
    EXPECT_FALSE(test::column(*screen, firstGrid(), "jaje_name").contains(paste));
}

TEST_F(Ledgers, HeadOfficeNamesAStoreFirst)
{
    open(ShowStoreJegoListForm);
    test::choose(*screen, "OptionCenter", "용인물류센터");
    EXPECT_EQ(said(), "");
    EXPECT_EQ(press("BtnSearch"), "매장을 선택하셔야 합니다.");
    test::type(*screen, "OptionStore", gangnam + "\n");
    EXPECT_GT(screen->grid().lineCount(), 0);
    test::choose(*screen, "OptionCenter", "선택하세요");
    EXPECT_EQ(figure(paste, "latest_qty"), stock(gangnam, paste));

    open(ShowStoreGoodJegoForm);
    test::inNextDialog([](QWidget& picker) { test::click(picker, "BtnOK"); });
    press("BtnOpen");
    EXPECT_NE(test::find<QLineEdit>(*screen, "OptionStore")->text(), "") << "is picked";
}

namespace {

// 냉면육수 is in the same small class as 누리된장, but no longer in use; 깐마늘 is in its large class alone.
class MaterialLists : public Stock {
  protected:
    MaterialLists()
    {
        test::asMaker(R"(
        update ecm_jaje_master m
        set jaje_use_yn = '1', (jaje_l1_cd, jaje_l2_cd, jaje_l3_cd) = (
            select jaje_l1_cd, jaje_l2_cd, jaje_l3_cd from ecm_jaje_master p
            where p.franchise_idx = m.franchise_idx and jaje_name = '누리된장')
        where jaje_name = '냉면육수';
        insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code) -- another chain buys all from all
        select 'FX', jaje_code, purchase_code from ecm_jaje_master join ecm_purchasecompany using (franchise_idx)
        where franchise_idx = 'F11062000001';
        update ecm_jaje_master m
        set (jaje_l1_cd, jaje_l2_cd, jaje_l3_cd) = (
            select jaje_l1_cd, null, null from ecm_jaje_master p
            where p.franchise_idx = m.franchise_idx and jaje_name = '누리된장')
        where jaje_name = '깐마늘' and franchise_idx = 'F11062000001';
        insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code)
        select franchise_idx, jaje_code, '004' from ecm_jaje_master
        where jaje_name = '깐마늘' and franchise_idx = 'F11062000001')");
    }
    void choosePlace(const QString& brand, const QString& store)
    {
        test::choose(*screen, "OptionBrand", brand);
        if (screen->findChild<QWidget*>("OptionStore")) test::type(*screen, "OptionStore", store + '\n');
    }
    QStringList names() const { return test::column(*screen, firstGrid(), "jaje_name"); }

    struct Window {
        ReportScreen* (*show)();
        const char* filters; // that it opens with
        bool isCount = false;
        bool namesAll = false; // also what the brand doesn't get
    };
    const QList<Window> windows{
        {ShowStoreJegoListForm, "브랜드 누리봄밥상|조회일자 0|자재사용 사용|단위구분 중량단위", false, true},
        {ShowStoreJajeSubalListForm, "브랜드 누리봄밥상|조회일자 0~0|자재사용 사용|단위구분 중량단위"},
        {ShowStoreJajeSuBulForm, "브랜드 누리봄밥상|조회일자 0~0|자재사용 사용|단위구분 중량단위"},
        {ShowStoreJajeManagementForm, "브랜드 누리봄밥상|실사일자 0|자재사용 사용", true},
        {ShowStoreSilsaJegoForm, "브랜드 누리봄밥상|검색기간 0|사용 사용|단위변경 낱개단위", true, true},
        {ShowCenterJegoListForm,
         "조회일자 0|브랜드 누리봄밥상|재고유무 재고있음|사용여부 사용|출력단위 박스단위"},
        {ShowCenterJajeSubalListForm,
         "조회일자 0~0|브랜드 누리봄밥상|재고유무 있음|사용여부 사용|출력단위 박스단위"},
        {ShowCenterMaterialManagementForm, "실사일자 0|브랜드 누리봄밥상|재고유무 재고있음", true, true}};
};

} // namespace

TEST_F(MaterialLists, OpenWithTheirFilters)
{
    for (const Window& window : windows) {
        open(window.show);
        EXPECT_EQ(test::filtersOf(*screen), window.filters);
    }
}

TEST_F(MaterialLists, HaveWhatTheirBrandGetsByClassAndName)
{
    for (const Window& window : windows) {
        open(window.show);
        SCOPED_TRACE(screen->objectName().toStdString());
        choosePlace("달보드레분식", "신촌점");
        screen->search();
        EXPECT_EQ(names().contains("무"), window.namesAll) << "only the other brand gets it";
        if (window.show == ShowStoreJegoListForm) {
            EXPECT_EQ(test::cell(*screen, firstGrid(), lineOf("무", firstGrid()), "jaje_l1_nm"), "");
        }
        choosePlace("누리봄밥상", gangnam);
        screen->search();
        QStringList order;
        for (const db::Row& row : screen->grid().model().rows())
            order += (window.isCount ? QString() : row.text("jaje_l1_nm") + ' ') + row.text("jaje_name");
        EXPECT_TRUE(std::ranges::is_sorted(order)) << order.join('|').toStdString();
    }
}

TEST_F(MaterialLists, NarrowByEachFilter)
{
    for (const Window& window : windows) {
        open(window.show);
        SCOPED_TRACE(screen->objectName().toStdString());
        choosePlace("누리봄밥상", gangnam);
        screen->search();
        const QStringList all = names();
        EXPECT_TRUE(all.contains("신동진쌀") && all.contains("함흥냉면사리") && all.contains("비빔고추장"));
        EXPECT_EQ(all.contains("냉면육수"), window.show == ShowCenterMaterialManagementForm)
            << "no longer in use";
        for (const auto& [filter, choice, listed, hidden] :
             {std::array{"OptionCenter", "용인물류센터", "묵은지", "떡볶이소스"},
              {"Purchase", "맛누리식품", "묵은지", "신동진쌀"},
              {"Large", "김치·장류", "묵은지", "함흥냉면사리"},
              {"Middle", "장류", "누리된장", "묵은지"},
              {"Small", "된장", "누리된장", "비빔고추장"},
              {"Use", "사용", "누리된장", "냉면육수"},
              {"Use", "미사용|중지", "냉면육수", "누리된장"}}) {
            const auto* combo = screen->findChildren<QComboBox*>(QRegularExpression(filter)).value(0);
            if (!combo) continue; // not every list has all
            test::choose(*screen, combo->objectName().toLatin1(),
                         combo->itemText(combo->findText(QRegularExpression::anchoredPattern(choice),
                                                         Qt::MatchRegularExpression)));
            if (window.isCount && window.namesAll && *filter != 'U') {
                EXPECT_EQ(screen->grid().lineCount(), 0) << "until the next search";
            }
            if (window.isCount || *filter == 'U') screen->search(); // the others do at once
            const QStringList left = names();
            EXPECT_TRUE(left.contains(listed)) << choice;
            EXPECT_FALSE(left.contains(hidden)) << choice;
            EXPECT_TRUE(left.contains("깐마늘") || *filter == 'U') << "in no smaller class than " << choice;
        }
    }
}

TEST_F(Ledgers, EachListOfAStoreNarrowsByItsFilters)
{
    become("STORE1");
    tenant().exec("update pi_master set use_yn = 'N' where prod_nm = '떡갈비' and store_idx = :store",
                  {{"store", GetStoreIdx()}});
    const struct {
        ReportScreen* (*show)();
        const char* opened; // its filters
        QList<test::Narrowing> filters;
    } cases[] = {{ShowStoreGoodJegoForm,
                  "기간 검색 -1~0|브랜드 누리봄밥상|강남점",
                  {{"OptionJajeName", "된장", "jaje_name", {paste}}}},
                 {ShowStoreJegoListForm,
                  "브랜드 누리봄밥상|강남점|조회일자 0|자재사용 사용|단위구분 중량단위",
                  {{"OptionBarcode", "8800888801148", "jaje_name", {paste}}}},
                 {ShowStoreJajeManagementForm,
                  "브랜드 누리봄밥상|강남점|실사일자 0|자재사용 사용",
                  {{"OptionJajeName", "된장", "jaje_name", {paste}},
                   {"OptionLargeGroup", "김치·장류", "jaje_l1_nm", {"김치·장류"}}}},
                 {ShowStoreSilsaJegoForm,
                  "브랜드 누리봄밥상|강남점|검색기간 0|사용 사용|단위변경 낱개단위",
                  {{"EditMatNMSh", "된장", "jaje_name", {paste}},
                   {"EditBCD_Search", "8800888801148", "jaje_name", {paste}},
                   {"EditLargeGroupSh",
                    "김치·장류",
                    "jaje_name",
                    {paste, "냉면육수", "떡볶이소스", "묵은지", "비빔고추장"}}}},
                 {ShowStorePIRecipeProdForm,
                  "브랜드 누리봄밥상|강남점|검색날짜 0|사용여부 전체",
                  {{"OptionJajeName", "공기", "prod_nm", {"공기밥"}},
                   {"OptionJajePI1", "식사", "prod_l1_nm", {"식사"}},
                   {"OptionJajeUse", "중지", "prod_nm", {"떡갈비"}}}},
                 {ShowErpPosEtcSaleForm,
                  "브랜드 누리봄밥상|강남점|전표상태 전체|-7~0|-7~0|구분 상태 "
                  "판매,파손반품,미출고,유통기한만료반품,미입고,폐기,분실",
                  {{"OptionJeonpyo", "확정", "jeonpyo_state", {"확정"}}}}};
    for (const auto& [show, opened, filters] : cases) {
        open(show);
        EXPECT_EQ(test::filtersOf(*screen), opened);
        SCOPED_TRACE(screen->objectName().toStdString());
        test::expectNarrowing(*screen, filters);
        if (const auto* use = screen->findChild<QWidget*>("OptionUseYn")) {
            EXPECT_FALSE(use->isEnabled()) << "stores see what is in use";
        }
    }
}

TEST_F(Ledgers, AStoreKeepsWhatItHasOfAStoppedMaterial)
{
    become("STORE1");
    test::asMaker(
        "update ecm_jaje_master set jaje_use_yn = '1' where jaje_name in ('누리된장', '떡볶이소스')");
    for (const auto show : {ShowStoreJegoListForm, ShowStoreJajeSubalListForm, ShowStoreJajeManagementForm}) {
        open(show);
        screen->search();
        const QStringList names = test::column(*screen, firstGrid(), "jaje_name");
        EXPECT_TRUE(names.contains(paste)) << screen->objectName().toStdString();
        EXPECT_FALSE(names.contains("떡볶이소스")) << "it never had any";
    }
}

TEST_F(Ledgers, TheCentresStockIsPrintedUnderTheFranchisesName)
{
    test::asMaker("update directory.ecm_franchise set franchise_nm = '우리 식당' where franchise_idx = '" +
                  GetFranchiseIdx().toUtf8() + "'");
    open(ShowCenterJegoListForm);
    QStringList texts;
    test::inNextDialog([&](QWidget& dialog) {
        texts = test::texts(static_cast<printing::Preview&>(dialog).view().document(), 0);
        test::picture(dialog, "stock-print");
    });
    EXPECT_TRUE(screen->tools().testFlag(Tool::Preview));
    command(Tool::Preview);
    const QString line =
        QStringList{code(paste), paste,
                    "14kg",      grid::Money.text(figure(paste, "latest_qty")),
                    "38,000",    test::cell(*screen, firstGrid(), lineOf(paste, firstGrid()), "latest_sum")}
            .join('|');
    const QString sum = grid::Money.text(screen->grid().model().sumOfField("latest_sum"));
    for (const QString& text : {QString("우리 식당"), line, QString("누  계"), sum})
        EXPECT_TRUE(texts.join('|').contains(text)) << text.toStdString();
}

TEST_F(Ledgers, TheCentresStockIsExported)
{
    const QTemporaryDir folder;
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    open(ShowCenterJegoListForm);
    command(Tool::Excel);
    qunsetenv("DAREVODU_FOLDER");
    EXPECT_TRUE(said().endsWith("센터별재고현황.xlsx에 저장되었습니다."));
}
