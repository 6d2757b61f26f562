#include "common/rooms.h"
#include "fixture.h"
#include "platform/office/workbook.h"
#include "platform/print/preview.h"
#include "screen/dialogs/import.h"
#include "support/file_server.h"
#include "support/libreoffice.h"
#include "support/narrowing.h"
#include "support/sheet.h"
#include "support/workbook.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QRegularExpression>
#include <QTest>

using Ledgers = Stock;
using Counts = Stock;
using MonthlyCounts = Stock;

// What stands on the sheet of a colleague.
static QString countedBeside(const char* sheet)
{
    return ask("select string_agg(distinct silsa_qty::integer::text, ' ') from :sheet where group_idx = "
               "'colleague'",
               {{"sheet", db::Name(sheet)}});
}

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
            if (store.isEmpty()) {
                EXPECT_FALSE(test::column(*screen, firstGrid(), "jaje_name")
                                 .contains("라면사리")); // of another centre
            }
            test::type(*screen, "OptionJajeName", "'%\n");
            EXPECT_EQ(screen->grid().lineCount(), 0);
        }
    };
    check("STORE1", gangnam,
          {ShowStoreJegoListForm, ShowStoreJajeSubalListForm, ShowStoreJajeSuBulForm,
           ShowStoreJajeManagementForm});
    check("CENTER1", {},
          {ShowCenterJegoListForm, ShowCenterJajeSubalListForm, ShowCenterMaterialManagementForm});
    for (const char* user : {"GROUP", "MEMBER1"})
        for (const auto show :
             {ShowCenterJegoListForm, ShowCenterJajeSubalListForm, ShowCenterMaterialManagementForm}) {
            become(user);
            open(show);
            screen->search();
            EXPECT_GT(screen->grid().lineCount(), 0) << user;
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
    test::choose(*screen, "OptionJegoCheck", "재고없음");
    EXPECT_FALSE(test::column(*screen, firstGrid(), "jaje_name").contains(paste));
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

TEST_F(Ledgers, APeriodsMovementsAreGroupedAsEachWindowWantsThem)
{
    test::asMaker(QString(R"(
        update ecm_jaje_master set release_price1 = 14000, release_price3 = 28000, buy_price1 = 7000 where jaje_name = '누리된장';
        update directory.edm_store_erp set chulgodanga_type = '3' where erp_store_idx = '%1')")
                      .arg(storeKey(gangnam))
                      .toUtf8());
    const test::Neighbour neighbour(login.database);
    become("STORE1");
    tenant().exec(R"(
        insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                                             bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum,
                                             pos_etc_sale_qty, pos_etc_sale_sum, trans_in_qty, trans_in_sum, trans_out_qty,
                                             trans_out_sum, recalc_qty, recalc_sum)
        values (:store, :code, '2020-01-31', 7, 71, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
               (:store, :code, '2020-02-10', 100, 910, 30, 301, 1, 12, 8, 83, 4, 45, 5, 56, 9, 97, 3, 38, -2, -29),
               (:store, :code, '2020-03-06', 500, 600, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0))",
                  {{"store", GetStoreIdx()}, {"code", code(paste)}});
    // This chain doesn't show what was produced.
    tenant().exec(R"(
        insert into erp_jaje_recipe_product (ejrp_idx, store_idx, base_day, recipe_group_idx, prod_cd, product_qty, discard_qty)
        select 'P', :store, '2020-02-10', group_idx, prod_cd, 9, 9 from erp_jaje_recipe_group where jaje_code = :code)",
                  {{"store", GetStoreIdx()}, {"code", code(paste)}});
    const auto line = [&](const char* item, QDate to, const QString& unit = "중량단위") {
        open(room::windowOf(item));
        if (auto* period = screen->filters().find<PeriodFilter>())
            period->setPeriod({2020, 2, 1}, to);
        else
            screen->filters().find<DayFilter>()->setDay(to);
        for (const char* units : {"OptionBoxUnit", "OptionUnitGb"})
            if (screen->findChild<QWidget*>(units)) test::choose(*screen, units, unit);
        for (const char* stocks : {"OptionJegoCheck", "OptionJegoState"})
            if (screen->findChild<QWidget*>(stocks)) test::choose(*screen, stocks, "전체");
        screen->search();
        EXPECT_EQ(test::faultsOf(*screen), "");
        EXPECT_EQ(test::column(*screen, firstGrid(), "jaje_name").count(paste), 1) << item;
        if (screen->grid().lineCount() > 1) {
            EXPECT_EQ(shown(rice).count('|'), shown(paste).count('|')) << "zeros where nothing moved";
        }
        return shown(paste);
    };
    const auto countRice = [&] {
        test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", "5");
        press("BtnSave");
        EXPECT_EQ(figure(rice, "late_qty"), 5) << "it never moved before";
    };
    const QDate until(2020, 3, 5), counted(2020, 2, 10);
    const QString material =
        "대분류 김치·장류|중분류 장류|소분류 된장|품명 누리된장|자재코드 10014|관리코드 M10014"
        "|바코드 8800888801148|규격 14kg|";
    EXPECT_EQ(
        line("MENU_MIL_SUBUL", until),
        material +
            "발주단위 통|중량단위 kg|전일재고수량 7|전일재고금액 15,400|당일입고수량 100|당일입고금액 910"
            "|당일출고수량 30|당일출고금액 301|생산수량 0|생산금액 0|폐기수량 0|폐기금액 0|기타출고수량 5"
            "|기타출고금액 56|반품입고수량 1|반품입고금액 12|반품출고수량 8|반품출고금액 83|이관입고수량 9"
            "|이관입고금액 97|이관출고수량 3|이관출고금액 38|폐기수량 4|폐기금액 45|조정재고수량 -2"
            "|조정재고금액 -29|현재고수량 65|현재고금액 143,000");
    EXPECT_EQ(line("MENU_MIL_SUBUL", until, "발주단위").section('|', 10),
              "전일재고수량 1|전일재고금액 15,400|당일입고수량 7|당일입고금액 910|당일출고수량 "
              "2|당일출고금액 301|생산수량 0|생산금액 0|폐기수량 0|폐기금액 0|기타출고수량 0|기타출고금액 "
              "56|반품입고수량 0|반품입고금액 12|반품출고수량 1|반품출고금액 83|이관입고수량 1|이관입고금액 "
              "97|이관출고수량 0|이관출고금액 38|폐기수량 0|폐기금액 45|조정재고수량 0|조정재고금액 "
              "-29|현재고수량 5|현재고금액 143,000");
    EXPECT_TRUE(line("MENU_MIL_SUBUL", {2020, 1, 5})
                    .contains("|전일재고수량 7|전일재고금액 15,400|당일입고수량 0|당일입고금액 0|"));
    EXPECT_EQ(
        line("MENU_MIL_SUBULBU", until),
        "식자재코드 10014|식자재명 누리된장|규격 14kg|재고단위 kg|기초재고 수량 7|기초재고 금액 7,700"
        "|당기매입 수량 88|당기매입 금액 782|당기출고 수량 29|당기출고 금액 289|로스 수량 12|로스 금액 128"
        "|전산재고 수량 67|전산재고 금액 71,529|조정재고 수량 -2|조정재고 금액 -29|기말재고 수량 65"
        "|기말재고 금액 71,500");
    EXPECT_EQ(
        line("MENU_STORE_JAGO", until),
        "자재명 누리된장|규격 14kg|단위 kg|입고수량 100|입고금액 910|판매수량 30|판매금액 301|반품수량 8"
        "|반품금액 83|폐기수량 4|폐기금액 45|현재수량 58|현재금액 481");
    EXPECT_TRUE(line("MENU_MIL_JEGO", counted)
                    .endsWith("|규격 14kg|발주단위 통|중량단위 kg|수량 65|매입금액 71,500"));
    EXPECT_EQ(line("MENU_MIL_SILSA", counted), QString(material).replace("품명", "자재명") +
                                                   "발주단위 통|중량단위 kg|현재고 65|실사재고 65|조정값 0");
    countRice();

    become("HEAD");
    tenant().exec(R"(
        insert into erp_store_balju_day_sum (franchise_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                                             bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum)
        values (:franchise, :code, '2020-01-31', 7, 71, 0, 0, 0, 0, 0, 0, 0, 0),
               (:franchise, :code, '2020-02-10', 100, 910, 30, 301, 1, 12, 8, 83, 4, 45))",
                  {{"franchise", GetFranchiseIdx()}, {"code", code(paste)}});
    tenant().exec(
        R"(insert into erp_center_mat_day_sum (franchise_idx, mat_in_cd, base_day, recalc_qty, recalc_sum)
                     values (:franchise, :code, '2020-02-10', -2, -29))",
        {{"franchise", GetFranchiseIdx()}, {"code", code(paste)}});
    EXPECT_EQ(
        line("MENU_fmCenterJajeSubalList", until),
        material +
            "단위 kg|전일재고수량 7|전일재고금액 3,500|당일입고수량 100|당일입고금액 910|당일출고수량 30"
            "|당일출고금액 301|반품입고수량 1|반품입고금액 12|반품출고수량 8|반품출고금액 83|폐기수량 4"
            "|폐기금액 45|조정재고수량 -2|조정재고금액 -29|현재고수량 64|현재고금액 32,000");
    EXPECT_TRUE(line("MENU_fmCenterJegoList", counted, "박스단위")
                    .endsWith("|규격 14kg|단위 통|수량 4.57|매입금액 32,000"));
    EXPECT_EQ(
        line("t3", counted),
        "자재명 누리된장|관리코드 M10014|바코드 8800888801148|전일재고수량 7|당일입고수량 100|당일출고수량 30"
        "|반품입고수량 1|반품출고수량 8|폐기수량 4|현재고 64|실사재고 64|조정값 0");
    countRice();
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

TEST_F(Ledgers, EachFilterNarrowsEachList)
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
    for (const auto& [show, filters] :
         {std::pair(&ShowStoreJegoListForm, "브랜드 누리봄밥상|조회일자 0|자재사용 사용|단위구분 중량단위"),
          {ShowStoreJajeSubalListForm, "브랜드 누리봄밥상|조회일자 0~0|자재사용 사용|단위구분 중량단위"},
          {ShowStoreJajeSuBulForm, "브랜드 누리봄밥상|조회일자 0~0|자재사용 사용|단위구분 중량단위"},
          {ShowStoreJajeManagementForm, "브랜드 누리봄밥상|실사일자 0|자재사용 사용"},
          {ShowStoreSilsaJegoForm, "브랜드 누리봄밥상|검색기간 0|사용 사용|단위변경 낱개단위"},
          {ShowCenterJegoListForm,
           "조회일자 0|브랜드 누리봄밥상|재고유무 재고있음|사용여부 사용|출력단위 박스단위"},
          {ShowCenterJajeSubalListForm,
           "조회일자 0~0|브랜드 누리봄밥상|재고유무 있음|사용여부 사용|출력단위 박스단위"},
          {ShowCenterMaterialManagementForm, "실사일자 0|브랜드 누리봄밥상|재고유무 재고있음"}}) {
        open(show);
        EXPECT_EQ(test::filtersOf(*screen), filters);
        SCOPED_TRACE(screen->objectName().toStdString());
        const bool isCount = show == ShowStoreJajeManagementForm || show == ShowStoreSilsaJegoForm ||
                             show == ShowCenterMaterialManagementForm;
        const bool namesAll =
            show == ShowStoreJegoListForm || (isCount && show != ShowStoreJajeManagementForm);
        const auto names = [&](bool isSearched = false) {
            if (!isSearched) screen->search();
            return test::column(*screen, firstGrid(), "jaje_name");
        };
        const auto chooseBrand = [&](const QString& brand, const QString& store) {
            test::choose(*screen, "OptionBrand", brand);
            if (screen->findChild<QWidget*>("OptionStore")) test::type(*screen, "OptionStore", store + '\n');
        };
        chooseBrand("달보드레분식", "신촌점");
        EXPECT_EQ(names().contains("무"), namesAll) << "only the other brand gets it";
        if (show == ShowStoreJegoListForm) {
            EXPECT_EQ(test::cell(*screen, firstGrid(), lineOf("무"), "jaje_l1_nm"), "");
        }
        chooseBrand("누리봄밥상", gangnam);
        const QStringList all = names();
        QStringList order;
        for (const db::Row& row : screen->grid().model().rows())
            order += (isCount ? QString() : row.text("jaje_l1_nm") + ' ') + row.text("jaje_name");
        EXPECT_TRUE(std::ranges::is_sorted(order)) << order.join('|').toStdString();
        EXPECT_EQ(all.contains("냉면육수"), show == ShowCenterMaterialManagementForm) << "no longer in use";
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
            if ((show == ShowStoreSilsaJegoForm || show == ShowCenterMaterialManagementForm) &&
                *filter != 'U') {
                EXPECT_EQ(screen->grid().lineCount(), 0) << "until the next search";
            }
            const QStringList left = names(!isCount && *filter != 'U');
            EXPECT_TRUE(left.contains(listed)) << choice;
            EXPECT_FALSE(left.contains(hidden)) << choice;
            EXPECT_TRUE(left.contains("깐마늘") || *filter == 'U') << "in no smaller class than " << choice;
        }
        EXPECT_TRUE(all.contains("신동진쌀") && all.contains("함흥냉면사리") && all.contains("비빔고추장"));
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
    EXPECT_FALSE(test::find(*screen, "OptionJaje")->isVisibleTo(screen)) << "recipes are head office's";

    tenant().exec(
        R"(insert into erp_pos_etc_sale (jeonpyo_idx, store_idx, jeonpyo_state, sale_type, reg_date, sale_date)
                     values ('S', :store, 'Y', 'S', current_date - 6, current_date))",
        {{"store", GetStoreIdx()}});
    screen->filters().find<ChecksFilter>()->setCodes({"C"}); // entered six days ago
    test::find<QCheckBox>(*screen, "OptionBaljuDate")->setChecked(true);
    for (const auto& [ago, lines] : {std::pair{6, 1}, {5, 0}}) {
        const QDate day = QDate::currentDate().addDays(-ago);
        screen->findChildren<PeriodFilter*>().first()->setPeriod(day, day);
        screen->search();
        EXPECT_EQ(screen->grid().lineCount(), lines) << ago;
    }
}

TEST_F(Ledgers, TheCentresStockIsPrintedUnderTheFranchisesName)
{
    test::asMaker("update directory.ecm_franchise set franchise_nm = '우리 식당' where franchise_idx = '" +
                  GetFranchiseIdx().toUtf8() + "'");
    open(ShowCenterJegoListForm);
    QStringList texts;
    test::inNextDialog([&](QWidget& dialog) {
        texts = test::texts(static_cast<print::Preview&>(dialog).view().document(), 0);
        test::picture(dialog, "stock-print");
    });
    EXPECT_TRUE(screen->tools().testFlag(Tool::Preview));
    command(Tool::Preview);
    const QTemporaryDir folder;
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    command(Tool::Excel);
    qunsetenv("DAREVODU_FOLDER");
    EXPECT_TRUE(said().endsWith("센터별재고현황.xlsx에 저장되었습니다."));
    const QString line =
        QStringList{code(paste), paste,
                    "14kg",      grid::Money.text(figure(paste, "latest_qty")),
                    "38,000",    test::cell(*screen, firstGrid(), lineOf(paste), "latest_sum")}
            .join('|');
    const QString sum = grid::Money.text(screen->grid().model().sumOfField("latest_sum"));
    for (const QString& text : {QString("우리 식당"), line, QString("누  계"), sum})
        EXPECT_TRUE(texts.join('|').contains(text)) << text.toStdString();
}

TEST_F(Counts, OnlyWhatWasCountedIsBookedAgainstTheStockOfThatMoment)
{
    test::asMaker("update ecm_jaje_master set jaje_l1_cd = null where jaje_name = '콜라 캔'");
    open(ShowCenterMaterialManagementForm);
    screen->search();
    EXPECT_FALSE(test::column(*screen, firstGrid(), "jaje_name").contains("콜라 캔")) << "no brand gets it";
    const db::Decimal uncounted = stock({}, paste);
    test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", "x");
    EXPECT_EQ(said(), "숫자를 확인해주십시오.");
    screen->search();
    test::workBeside("erp_center_mat_temp", "group_idx", "silsa_qty");
    test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", "500");
    tenant().exec(
        "update erp_center_mat_temp set silsa_qty = null, mat_data_change = 'Y' where jaje_code = :code",
        {{"code", code("무")}});
    EXPECT_EQ(test::cell(*screen, firstGrid(), lineOf(rice), "mat_data_change_text"), "수정");
    EXPECT_EQ(countedBeside("erp_center_mat_temp"), "99");
    {
        const test::Rival other(login.database, QString(R"(
            select lock_stock();
            insert into erp_store_balju_day_sum (franchise_idx, jaje_code, base_day, chulgo_qty)
            values ('%1', '%2', '2020-01-01', 40), ('%1', '%3', '2020-01-01', 14))")
                                                    .arg(GetFranchiseIdx(), code(rice), code(paste))
                                                    .toUtf8());
        EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?");
    }
    EXPECT_EQ(stock({}, rice), 500);
    EXPECT_EQ(stock({}, rice, "recalc_sum"), stock({}, rice, "recalc_qty") * 2600); // 20 kg at 52,000
    EXPECT_EQ(stock({}, paste), uncounted - 14);
    EXPECT_EQ(ask("select string_agg(jaje_code, ' ') from erp_stock_count where base_day = current_date"),
              code(rice));
    EXPECT_EQ(figure(rice, "gap_qty"), 0);
    EXPECT_EQ(test::column(*screen, firstGrid(), "jaje_name").count(rice), 1) << "without the colleague's";
}

TEST_F(Counts, OneThatAgreesWithTheSheetCountsToo)
{
    open(ShowCenterMaterialManagementForm);
    screen->search();
    const db::Decimal shown = stock({}, rice);
    test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", QString::number(shown.toInteger()));
    tenant().exec(R"(insert into erp_center_mat_day_sum (franchise_idx, mat_in_cd, base_day, recalc_qty)
                     values (:franchise, :code, current_date, -100))",
                  {{"franchise", GetFranchiseIdx()}, {"code", code(rice)}});
    press("BtnSave");
    EXPECT_EQ(stock({}, rice), shown);
}

TEST_F(Counts, AMembersCountIsItsOwn)
{
    const char* others =
        R"(select sum(recalc_qty) from erp_center_mat_day_sum where franchise_idx <> :franchise)";
    become("MEMBER1");
    const QString before = ask(others);
    open(ShowCenterMaterialManagementForm);
    screen->search();
    test::typeCell(*screen, firstGrid(), lineOf("무"), "silsa_qty", "3");
    press("BtnSave");
    EXPECT_EQ(stock({}, "무"), 3);
    EXPECT_EQ(ask(others), before);
    EXPECT_EQ(ask("select count(*) from transfer_materials(:store) where jaje_name = '무'",
                  {{"store", storeKey("대전둔산점")}}),
              "1")
        << "other members have it too";
}

TEST_F(Counts, AMaterialWithoutACentreIsCountedAgain)
{
    test::asMaker("update ecm_jaje_master set center_code = null where jaje_name = '신동진쌀'");
    open(ShowCenterMaterialManagementForm);
    screen->search();
    for (const char* count : {"7", "5"}) {
        test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", count);
        EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?");
        EXPECT_EQ(stock({}, rice), number(count));
    }
}

TEST_F(Counts, AStoresCountOutlastsASlipIntoTheDayAndAFailedSave)
{
    become("STORE1");
    open(ShowStoreJajeManagementForm);
    screen->search();
    test::workBeside("erp_store_jaje_temp", "group_idx", "silsa_qty");
    test::typeCell(*screen, firstGrid(), lineOf(paste), "silsa_qty", "12.5");
    EXPECT_EQ(countedBeside("erp_store_jaje_temp"), "99");
    QTest::keyClicks(screen->findChild<QWidget*>("OptionStartDate"), "20200101");
    QTest::keyClick(screen->findChild<QWidget*>("OptionStartDate"), Qt::Key_Down);
    test::asMaker("alter table erp_store_goods_day_sum add constraint broken check (false) not valid");
    EXPECT_EQ(press("BtnSave"), "저장하시겠습니까?|저장에 실패하였습니다.");
    test::asMaker("alter table erp_store_goods_day_sum drop constraint broken");
    screen->search();
    {
        const test::Rival other(login.database, QString(R"(
            select lock_stock();
            insert into erp_store_goods_day_sum (store_idx, jaje_code, base_day, chulgo_qty) values ('%1', '%2', '2020-01-01', 9))")
                                                    .arg(GetStoreIdx(), code(paste))
                                                    .toUtf8());
        press("BtnSave");
    }
    EXPECT_EQ(stock(gangnam, paste), number("12.5"));
    EXPECT_EQ(db::Decimal::divide(stock(gangnam, paste, "recalc_sum"), stock(gangnam, paste, "recalc_qty"), 4)
                  .rounded(0),
              3286);

    test::typeCell(*screen, firstGrid(), lineOf(paste), "silsa_qty", "3");
    test::find<QDateEdit>(*screen, "OptionStartDate")->setCurrentSection(QDateEdit::YearSection);
    messages.answers = {0, 0, 0};
    const db::Server server = tenant().server();
    tenant().close();
    EXPECT_FALSE(screen->close()) << "they can be saved when the server is back";
    tenant().open(server);
    EXPECT_FALSE(screen->close());
    test::find<QDateEdit>(*screen, "OptionStartDate")->stepBy(-1);
    EXPECT_EQ(screen->filters().find<DayFilter>()->day(), QDate::currentDate());
    EXPECT_EQ(figure(paste, "silsa_qty"), 3);
    test::find<QDateEdit>(*screen, "OptionStartDate")->stepBy(-1);
    EXPECT_EQ(figure(paste, "gap_qty"), 0); // another day's sheet is listed at once
    test::typeCell(*screen, firstGrid(), lineOf(paste), "silsa_qty", "2");
    press("BtnSave");
    EXPECT_EQ(stock(gangnam, paste, "late_qty",
                    int(screen->filters().find<DayFilter>()->day().daysTo(QDate::currentDate()))),
              2);
}

TEST_F(Counts, ThatAreKeptBringAllTheirFiltersBack)
{
    open(ShowStoreJajeManagementForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    test::type(*screen, "OptionStore", gangnam + '\n');
    EXPECT_GT(screen->grid().lineCount(), 0) << "once the store is known";
    test::choose(*screen, "OptionLargeGroup", "김치·장류");
    screen->search();
    test::typeCell(*screen, firstGrid(), lineOf(paste), "silsa_qty", "3");
    const auto shown = [this] {
        QStringList texts;
        for (const Filter* filter : screen->filters().all())
            texts += filter->text();
        return texts;
    };
    const QStringList searched = shown();

    test::choose(*screen, "OptionBrand", "달보드레분식");
    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(-1));
    messages.answers = {0};
    test::type(*screen, "OptionStore", "신촌점\n");
    EXPECT_EQ(shown(), searched);
    EXPECT_EQ(figure(paste, "silsa_qty"), 3);
    EXPECT_EQ(said().count("저장하지 않은"), 1);
}

TEST_F(Counts, AreBookedOnTheDayShown)
{
    open(ShowCenterMaterialManagementForm);
    screen->search();
    test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", "7");
    const QDate earlier = QDate::currentDate().addDays(-3);
    screen->filters().find<DayFilter>()->setDay(earlier);
    EXPECT_EQ(press("BtnSave"), "조회를 먼저 해야 합니다.");

    test::find<QDateEdit>(*screen, "OptionStartDate")->setCurrentSection(QDateEdit::YearSection);
    const auto step = [&] {
        test::find<QDateEdit>(*screen, "OptionStartDate")->stepBy(-1);
        EXPECT_EQ(screen->grid().lineCount(), 0);
    };
    step();
    messages.answers = {0};
    press("BtnExcelIn"); // the sheet that is kept takes no other day's counts
    EXPECT_EQ(figure(rice, "silsa_qty"), 7);
    step();
    screen->filters().find<DayFilter>()->setDay(earlier);
    screen->search();
    EXPECT_EQ(figure(rice, "gap_qty"), 0);
    test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", "7");
    press("BtnSave");
    EXPECT_EQ(stock({}, rice, "late_qty", 3), 7);

    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(1));
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0) << "nothing lies there yet";
}

TEST_F(Counts, ACentreImportsItsOwnMaterials)
{
    become("CENTER1");
    QTemporaryDir folder;
    const QString xlsx =
        test::writeWorkbook(folder.filePath("counts.xlsx"), {{"센터코드", "999", "", ""},
                                                             {"번호", "자재코드", "바코드", "수량"},
                                                             {"1", code(rice), "", "1,250"},
                                                             {"2", code("라면사리"), "", "5"},
                                                             {"3", code(paste), "", "많이"},
                                                             {"4", "", "", "1"},
                                                             {"5", code(paste), "0", "1"},
                                                             {"6", code(paste), "", "30"},
                                                             {"8", "", "8800888801100", "44"},
                                                             {"7", code(paste), "", "12"},
                                                             {"9", code("묵은지"), "", "0"}});
    const QString xls = test::convert(xlsx, "xls");
    test::writeFile(folder.filePath("damaged.xls"), test::readFile(xls).left(700));
    open(ShowCenterMaterialManagementForm);
    screen->search();
    test::workBeside("erp_center_mat_temp", "group_idx", "silsa_qty");
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(folder.filePath("damaged.xls"));
        EXPECT_NE(said(), "");
        for (const QString& workbook : {xls, xlsx}) {
            dialog.findChild<ImportPanel*>()->read(workbook);
            EXPECT_EQ(said(), "6건의 오류가 발견되었습니다.");
            EXPECT_EQ(test::column(dialog, "GridExcel", "status").join(' '),
                      "정상 검색실패 수량오류 코드없음 검색실패 자재중복 정상 자재중복 정상");
        }
        test::picture(dialog, "count-import");
        EXPECT_EQ(test::column(dialog, "GridExcel", "jaje_name").first(), rice);
        EXPECT_EQ(test::column(dialog, "GridExcel", "quantity").at(2), "많이");
        EXPECT_EQ(press("BtnInsert", &dialog),
                  "오류가 존재합니다. 그래도 저장하시겠습니까?|저장에 성공하였습니다.");
    });
    press("BtnExcelIn");
    EXPECT_EQ(countedBeside("erp_center_mat_temp"), "99");
    press("BtnSave");
    EXPECT_EQ(stock({}, rice), 1250);
    EXPECT_EQ(stock({}, "무"), 44);
    EXPECT_EQ(stock({}, "묵은지"), 0) << "none is left";
}

static void showMonth(ReportScreen& screen, int fromNow)
{
    screen.filters().find<MonthFilter>()->setMonth(QDate::currentDate().addMonths(fromNow));
    screen.search();
}

TEST_F(MonthlyCounts, MonthsAreCountedAndClosedInTheirOrder)
{
    become("STORE1");
    open(ShowStoreSilsaJegoForm);
    EXPECT_EQ(press("OptionClose"), "조회 후 실행이 가능합니다.");
    test::choose(*screen, "OptionViewType", "박스단위");
    showMonth(*screen, -1);
    test::typeCell(*screen, firstGrid(), lineOf(paste), "curr_qty", "1.5");
    EXPECT_EQ(figure(paste, "curr_money"), (figure(paste, "danga") * number("1.5")).rounded(2));
    test::choose(*screen, "OptionViewType", "낱개단위");
    showMonth(*screen, 0);
    EXPECT_EQ(figure(paste, "late_qty"), 21);
    EXPECT_EQ(test::faultsOf(*screen), "");
    test::picture(*screen, "monthly-count");

    const QDate last = QDate::currentDate().addMonths(-1);
    tenant().exec("call begin_count_year(:store, null)", {{"store", storeKey("강남역점")}}); // has closed it
    EXPECT_EQ(press("OptionClose"), QString("%1년 %2년 자료가 마감되지 않았습니다.\n먼저 마감하여주십시오.")
                                        .arg(last.year())
                                        .arg(last.month()));
    showMonth(*screen, -1);
    EXPECT_TRUE(press("OptionClose").endsWith("|정상적으로 마감되었습니다."));
    EXPECT_EQ(press("OptionClose"), "이미 마감되었습니다.");
    test::typeCell(*screen, firstGrid(), lineOf(paste), "curr_qty", "9");
    EXPECT_EQ(figure(paste, "curr_qty"), 21);

    showMonth(*screen, 0);
    const QString month = QDate::currentDate().toString("yyyyMM");
    const auto set = [&](const char* state) {
        tenant().exec("select set_count_month(:store, :month, :state, null)",
                      {{"store", GetStoreIdx()}, {"month", month}, {"state", state}});
    };
    set("Y"); // by a colleague
    test::typeCell(*screen, firstGrid(), lineOf(paste), "curr_qty", "9");
    EXPECT_EQ(said(), "수정작업이 실패하였습니다.");
    set("N");
    messages.answers = {0};
    EXPECT_TRUE(press("OptionClose").endsWith("진행하시겠습니까?")) << "not yet";
    tenant().exec(
        "insert into erp_store_sale_silsa_close (store_idx, base_year, :month) values (:store, '2020', 'N')",
        {{"store", GetStoreIdx()}, {"month", db::Name("close_yn_" + month.right(2))}});
    EXPECT_TRUE(press("OptionClose").endsWith("|정상적으로 마감되었습니다."));
    EXPECT_EQ(ask("select string_agg(store_idx || left(month, 4), ' ' order by month) from count_month "
                  "where right(month, 2) = right(:month, 2) and close_yn = 'N'",
                  {{"month", month}}),
              GetStoreIdx() + "2020 " + storeKey("강남역점") + month.left(4))
        << "another year and another store stay open";
    test::typeCell(*screen, firstGrid(), lineOf(paste), "curr_qty", "9");
    EXPECT_EQ(figure(paste, "curr_qty"), 0) << "closed here, though not at the other store";
    const QString next = QDate::currentDate().addMonths(1).toString("yyyy");
    tenant().exec("insert into erp_store_sale_silsa_close (store_idx, base_year, close_yn_01) "
                  "values (:store, :year, 'N') on conflict do nothing",
                  {{"store", GetStoreIdx()}, {"year", next}});
    if (auto* years = test::find<QComboBox>(*screen, "OptionYear"); years->findData(next) < 0)
        years->addItem(next, next); // in December
    showMonth(*screen, 1);
    EXPECT_EQ(press("OptionClose"), "해당월은 진행할 수 없습니다.");
    test::typeCell(*screen, firstGrid(), lineOf(paste), "curr_qty", "9");
    EXPECT_EQ(figure(paste, "curr_qty"), 0);
}

TEST_F(MonthlyCounts, AMonthEndsOnThe25th)
{
    become("STORE1");
    tenant().script(QString(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        select 'T' || d, '%1', 'C', d::timestamp
        from unnest(array['2019-12-25 23:00', '2019-12-26', '2020-01-25 23:00', '2020-01-26']) d;
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        values ('T2020 coming', '%1', 'B', '2020-01-10'), ('T2020 other', '%3', 'C', '2020-01-10');
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        select balju_idx, balju_idx, '%2', 'R', 1, 10, 1401 from erp_store_balju where balju_idx ~ '^T20(19|20)';
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        values ('rice', 'T2019-12-26', '%5', 'W', 5, 5, 500);
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        values ('R1', '%1', 'A', '2020-01-10'), ('R2', '%1', 'Y', '2020-01-10'), ('R3', '%3', 'A', '2020-01-10');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        select balju_idx || unit, balju_idx, '%2', unit, boxes, weight, 701
        from erp_store_banpum, (values ('W', 7, 7), ('R', 1, 10)) l (unit, boxes, weight) where balju_idx in ('R1', 'R2', 'R3');
        insert into erp_store_sale_silsa (store_idx, base_year, jaje_code, unit_12, qty_12, money_12, unit_01, qty_01, money_01)
        values ('%1', '2019', '%2', 'W', 28, 5000, 'R', 90, 901), ('%1', '2020', '%2', 'R', 80, 801, null, 1, 1500),
               ('%1', '2019', '%4', 'W', 30, 900, null, null, null), ('%3', '2020', '%4', null, null, null, 'W', 4, 44))")
                        .arg(GetStoreIdx(), code(paste), storeKey("강남역점"), code("묵은지"), code(rice))
                        .toUtf8());
    open(ShowStoreSilsaJegoForm);
    screen->filters().find<MonthFilter>()->setMonth({2020, 1, 1});
    screen->search();
    const QString material = "자재명 누리된장|규격 14kg|박스단위 통|낱개단위 kg|";
    EXPECT_EQ(shown(paste),
              material + "전월수량 28|전월금액 5,000|입고수량 20|입고금액 2,802|반품수량 17|반품금액 1,402"
                         "|실사수량 14.00|실사금액 1,500|사용수량 17|사용금액 2,763");
    EXPECT_EQ(shown("묵은지").section('|', 4),
              "전월수량 30|전월금액 900|입고수량 0|입고금액 0|반품수량 0|반품금액 0"
              "|실사수량 0.00|실사금액 0|사용수량 30|사용금액 900");
    EXPECT_EQ(shown(rice).section('|', 4),
              "전월수량 0|전월금액 0|입고수량 5|입고금액 500|반품수량 0|반품금액 0"
              "|실사수량 0.00|실사금액 0|사용수량 5|사용금액 500");
    EXPECT_EQ(figure("비빔고추장", "danga").rounded(0), 3889) << "14 kg at 49,500 and their tax";
    EXPECT_EQ(figure("냉면육수", "danga"), 880) << "30 packets at 26,400, with tax";
    test::choose(*screen, "OptionViewType", "박스단위"); // searches at once
    EXPECT_EQ(shown(paste),
              material + "전월수량 2|전월금액 5,000|입고수량 2|입고금액 2,802|반품수량 2|반품금액 1,402"
                         "|실사수량 1.00|실사금액 1,500|사용수량 2|사용금액 2,926");
    EXPECT_EQ(figure("비빔고추장", "danga"), 54450);
}

TEST_F(MonthlyCounts, OnlyHeadOfficeReopens)
{
    const QByteArray thisMonth = "close_yn_" + QDate::currentDate().toString("MM").toLatin1();
    const auto reopen = [&](const QByteArray& month) {
        open(ShowStoreSilsaJegoStateForm);
        screen->search();
        EXPECT_EQ(test::faultsOf(*screen), "");
        test::picture(*screen, "monthly-state");
        test::doubleClick(*screen, firstGrid(), lineOf(*screen, firstGrid(), "store_nm", "강남역점"), month);
        return said();
    };
    const db::Params other{{"store", storeKey("분당점")}, {"month", QDate::currentDate().toString("yyyyMM")}};
    tenant().exec("call begin_count_year(:store, null)", {{"store", storeKey("분당점")}});
    tenant().exec("select set_count_month(:store, :month, 'Y', null)", other);
    EXPECT_EQ(reopen(thisMonth), "마감 상태가 아닙니다.");
    become("STORE2"); // which has never counted
    open(ShowStoreSilsaJegoForm);
    screen->search();
    EXPECT_TRUE(press("OptionClose").endsWith("|정상적으로 마감되었습니다."));
    EXPECT_EQ(reopen(thisMonth), "권한이 없습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 1);
    become("HEAD");
    open(ShowStoreSilsaJegoForm);
    EXPECT_FALSE(test::find(*screen, "OptionClose")->isEnabled());
    test::type(*screen, "OptionStore", gangnam + '\n');
    screen->search();
    const grid::Model& counts = screen->grid().model();
    EXPECT_FALSE(counts.flags(counts.index(0, counts.columnOf("curr_qty"))) & Qt::ItemIsEditable);
    const QDate last = QDate::currentDate().addMonths(-1);
    const QByteArray monthBefore = "close_yn_" + last.toString("MM").toLatin1();
    const bool isSameYear = last.year() == QDate::currentDate().year(); // in January there is none to reopen
    if (isSameYear) {
        EXPECT_EQ(reopen(monthBefore), "마감 취소가 불가능합니다.") << "the next one is closed";
    }
    messages.answers = {0};
    EXPECT_TRUE(reopen(thisMonth).endsWith("마감을 취소하시겠습니까?")) << "not yet";
    EXPECT_TRUE(reopen(thisMonth).endsWith("|마감 취소가 공성하였습니다."));
    QString closed = "프랜차이즈 누리봄에프앤비|브랜드 누리봄밥상|매장명 강남역점";
    for (int month = 1; month < QDate::currentDate().month(); ++month)
        closed += QString("|%1월 마감").arg(month);
    EXPECT_EQ(current(), closed);
    EXPECT_EQ(reopen(thisMonth), "마감 상태가 아닙니다.");
    EXPECT_EQ(ask("select close_yn from count_month where store_idx = :store and month = :month", other),
              "Y");
    if (isSameYear) {
        EXPECT_TRUE(reopen(monthBefore).endsWith("|마감 취소가 공성하였습니다."));
    }

    test::asMaker("update directory.ecm_store_info set delete_yn = 'Y' where store_nm = '신촌점'");
    screen->search();
    EXPECT_FALSE(test::column(*screen, firstGrid(), "store_nm").contains("신촌점")) << "deleted";

    const QDate longAgo = QDate::currentDate().addYears(-2);
    tenant().exec(R"(insert into erp_store_sale_silsa_close (store_idx, base_year, close_yn_05)
                     values (:store, :year, 'Y'))",
                  {{"store", storeKey("강남역점")}, {"year", QString::number(longAgo.year())}});
    showMonth(*screen, -24);
    test::doubleClick(*screen, firstGrid(), lineOf(*screen, firstGrid(), "store_nm", "강남역점"),
                      "close_yn_05");
    EXPECT_EQ(said(), "해당월은 취소가 불가능합니다.");
}
