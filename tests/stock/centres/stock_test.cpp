#include "fixture.h"
#include "platform/office/workbook.h"
#include "platform/print/preview.h"
#include "screen/dialogs/import.h"
#include "support/file_server.h"
#include "support/libreoffice.h"
#include "support/narrowing.h"
#include "support/sheet.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QRegularExpression>
#include <QTest>

using Ledgers = Stock;
using Counts = Stock;
using MonthlyCounts = Stock;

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
}

TEST_F(Ledgers, APeriodsMovementsAreGroupedAsEachWindowWantsThem)
{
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
    const auto figures = [&](ReportScreen* (*show)(), QDate to, const QList<const char*>& fields) {
        open(show);
        screen->filters().find<PeriodFilter>()->setPeriod({2020, 2, 1}, to);
        if (screen->findChild<QWidget*>("OptionBoxUnit")) test::choose(*screen, "OptionBoxUnit", "중량단위");
        screen->search();
        EXPECT_EQ(test::faultsOf(*screen), "");
        QStringList texts;
        for (const char* field : fields)
            texts += test::cell(*screen, firstGrid(), lineOf(paste), field);
        return texts.join(' ');
    };
    EXPECT_EQ(figures(ShowStoreJajeSuBulForm, {2020, 3, 5},
                      {"last_qty", "bought_qty", "used_qty", "loss_qty", "before_qty", "late_qty"}),
              "7 88 29 12 67 65");
    EXPECT_EQ(figures(ShowStoreJajeSuBulForm, {2020, 3, 5}, {"bought_sum", "used_sum", "loss_sum"}),
              "782 289 128");
    EXPECT_EQ(figures(ShowStoreGoodJegoForm, {2020, 3, 5}, {"curr_qty", "curr_sum"}), "58 481");
    EXPECT_EQ(figures(ShowStoreJajeSubalListForm, {2020, 1, 5}, {"last_qty", "ipgo_qty", "late_qty"}),
              "7 0 7");
    EXPECT_EQ(figures(ShowStoreJajeSubalListForm, {2020, 3, 5},
                      {"ipgo_qty", "ipgo_sum", "chulgo_qty", "chulgo_sum", "pos_etc_sale_qty",
                       "pos_etc_sale_sum", "bipgo_qty", "bipgo_sum", "bchulgo_qty", "bchulgo_sum",
                       "trans_in_qty", "trans_in_sum", "trans_out_qty", "trans_out_sum", "disuse_qty",
                       "disuse_sum", "silsa_gap_qty", "silsa_gap_sum"}),
              "100 910 30 301 5 56 1 12 8 83 9 97 3 38 4 45 -2 -29");

    const auto counted = [&](ReportScreen* (*show)(), const QList<const char*>& fields) {
        open(show);
        screen->filters().find<DayFilter>()->setDay({2020, 2, 10});
        screen->search();
        QStringList texts;
        for (const char* field : fields)
            texts += figure(paste, field).toString();
        return texts.join(' ');
    };
    EXPECT_EQ(counted(ShowStoreJajeManagementForm, {"late_qty", "silsa_qty"}), "65 65");

    become("HEAD");
    tenant().exec(R"(
        insert into erp_store_balju_day_sum (franchise_idx, jaje_code, base_day, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum,
                                             bipgo_qty, bipgo_sum, bchulgo_qty, bchulgo_sum, disuse_qty, disuse_sum)
        values (:franchise, :code, '2020-01-31', 7, 71, 0, 0, 0, 0, 0, 0, 0, 0),
               (:franchise, :code, '2020-02-10', 100, 910, 30, 301, 1, 12, 8, 83, 4, 45))",
                  {{"franchise", GetFranchiseIdx()}, {"code", code(paste)}});
    EXPECT_EQ(figures(ShowCenterJajeSubalListForm, {2020, 3, 5},
                      {"last_qty", "ipgo_qty", "ipgo_sum", "chulgo_qty", "chulgo_sum", "bipgo_qty",
                       "bipgo_sum", "bchulgo_qty", "bchulgo_sum", "disuse_qty", "disuse_sum", "late_qty"}),
              "7 100 910 30 301 1 12 8 83 4 45 66");
    EXPECT_EQ(
        counted(ShowCenterMaterialManagementForm, {"last_qty", "ipgo_qty", "chulgo_qty", "bipgo_qty",
                                                   "bchulgo_qty", "disuse_qty", "late_qty", "silsa_qty"}),
        "7 100 30 1 8 4 66 66");
}

TEST_F(Ledgers, HeadOfficeNamesAStoreFirst)
{
    open(ShowStoreJegoListForm);
    test::choose(*screen, "OptionCenter", "용인물류센터");
    EXPECT_EQ(said(), "");
    EXPECT_EQ(press("BtnSearch"), "매장을 선택하셔야 합니다.");
    test::type(*screen, "OptionStore", gangnam + "\n");
    EXPECT_EQ(screen->grid().lineCount(), 0);
    test::choose(*screen, "OptionCenter", "선택하세요");
    EXPECT_EQ(figure(paste, "latest_qty"), stock(gangnam, paste));
}

TEST_F(Ledgers, EachFilterNarrowsEachList)
{
    test::asMaker(R"(
        update ecm_jaje_master m
        set jaje_use_yn = '1', (jaje_l1_cd, jaje_l2_cd, jaje_l3_cd) = (
            select jaje_l1_cd, jaje_l2_cd, jaje_l3_cd from ecm_jaje_master p
            where p.franchise_idx = m.franchise_idx and jaje_name = '누리된장')
        where jaje_name = '냉면육수')");
    for (const auto show : {ShowStoreJegoListForm, ShowStoreJajeSubalListForm, ShowStoreJajeSuBulForm,
                            ShowStoreJajeManagementForm, ShowStoreSilsaJegoForm, ShowCenterJegoListForm,
                            ShowCenterJajeSubalListForm, ShowCenterMaterialManagementForm}) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        if (screen->findChild<QWidget*>("OptionStore")) test::type(*screen, "OptionStore", gangnam + '\n');
        const auto names = [&] {
            screen->search();
            return test::column(*screen, firstGrid(), "jaje_name");
        };
        const QStringList all = names();
        for (const auto& [filter, choice, listed, hidden] :
             {std::array{"Purchase", "맛누리식품", "묵은지", "신동진쌀"},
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
            const QStringList left = names();
            EXPECT_TRUE(left.contains(listed)) << choice;
            EXPECT_FALSE(left.contains(hidden)) << choice;
        }
        EXPECT_TRUE(all.contains("신동진쌀") && all.contains("함흥냉면사리") && all.contains("비빔고추장"));
    }
}

TEST_F(Ledgers, EachListOfAStoreNarrowsByItsFilters)
{
    become("STORE1");
    tenant().exec("update pi_master set use_yn = 'N' where prod_nm = '떡갈비'");
    const std::pair<ReportScreen* (*)(), QList<test::Narrowing>> cases[] = {
        {ShowStoreGoodJegoForm, {{"OptionJajeName", "된장", "jaje_name", {paste}}}},
        {ShowStoreJajeManagementForm,
         {{"OptionJajeName", "된장", "jaje_name", {paste}},
          {"OptionLargeGroup", "김치·장류", "jaje_l1_nm", {"김치·장류"}}}},
        {ShowStoreSilsaJegoForm,
         {{"EditMatNMSh", "된장", "jaje_name", {paste}},
          {"EditLargeGroupSh",
           "김치·장류",
           "jaje_name",
           {paste, "냉면육수", "떡볶이소스", "묵은지", "비빔고추장"}}}},
        {ShowStorePIRecipeProdForm,
         {{"OptionJajeName", "공기", "prod_nm", {"공기밥"}},
          {"OptionJajePI1", "식사", "prod_l1_nm", {"식사"}},
          {"OptionJajeUse", "중지", "prod_nm", {"떡갈비"}}}},
        {ShowErpPosEtcSaleForm, {{"OptionJeonpyo", "확정", "jeonpyo_state", {"확정"}}}}};
    for (const auto& [show, filters] : cases) {
        open(show);
        SCOPED_TRACE(screen->objectName().toStdString());
        test::expectNarrowing(*screen, filters);
    }
    EXPECT_FALSE(test::find(*screen, "OptionJaje")->isVisibleTo(screen)) << "recipes are head office's";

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
    open(ShowCenterJegoListForm);
    QStringList texts;
    test::inNextDialog([&](QWidget& dialog) {
        texts = test::texts(static_cast<print::Preview&>(dialog).view().document(), 0);
        test::picture(dialog, "stock-print");
    });
    screen->command(Tool::Preview);
    const QString name =
        tenant().value("select franchise_nm from directory.ecm_franchise where franchise_idx = :key",
                       {{"key", GetFranchiseIdx()}});
    const db::Decimal boxes = figure(paste, "latest_qty");
    for (const QString& text : {name, paste, QString("누  계"), grid::Money.text(boxes)})
        EXPECT_TRUE(texts.contains(text)) << text.toStdString();
}

TEST_F(Counts, OnlyWhatWasCountedIsBookedAgainstTheStockOfThatMoment)
{
    open(ShowCenterMaterialManagementForm);
    screen->search();
    const db::Decimal uncounted = stock({}, paste);
    test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", "x");
    EXPECT_EQ(said(), "숫자를 확인해주십시오.");
    screen->search();
    test::typeCell(*screen, firstGrid(), lineOf(rice), "silsa_qty", "500");
    EXPECT_EQ(test::cell(*screen, firstGrid(), lineOf(rice), "mat_data_change_text"), "수정");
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
    EXPECT_EQ(figure(rice, "gap_qty"), 0);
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
    const QString before = tenant().value(others, {{"franchise", GetFranchiseIdx()}});
    open(ShowCenterMaterialManagementForm);
    screen->search();
    test::typeCell(*screen, firstGrid(), lineOf("무"), "silsa_qty", "3");
    press("BtnSave");
    EXPECT_EQ(stock({}, "무"), 3);
    EXPECT_EQ(tenant().value(others, {{"franchise", GetFranchiseIdx()}}), before);
    EXPECT_EQ(tenant().value("select count(*) from transfer_materials(:store) where jaje_name = '무'",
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
    test::typeCell(*screen, firstGrid(), lineOf(paste), "silsa_qty", "12.5");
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
}

TEST_F(Counts, ThatAreKeptBringAllTheirFiltersBack)
{
    open(ShowStoreJajeManagementForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    test::type(*screen, "OptionStore", gangnam + '\n');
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

    screen->filters().find<DayFilter>()->setDay(QDate::currentDate().addDays(1));
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0) << "nothing lies there yet";
}

TEST_F(Counts, ACentreImportsItsOwnMaterials)
{
    become("CENTER1");
    QTemporaryDir folder;
    office::Sheet sheet{.name = "Sheet1", .columns = {{"센터코드"}, {"999"}, {}, {}}};
    for (const QStringList& line : QList<QStringList>{{"번호", "자재코드", "바코드", "수량"},
                                                      {"1", code(rice), "", "1,250"},
                                                      {"2", code("라면사리"), "", "5"},
                                                      {"3", code(paste), "", "많이"},
                                                      {"4", "", "", "1"},
                                                      {"5", code(paste), "0", "1"},
                                                      {"6", code(paste), "", "30"},
                                                      {"7", code(paste), "", "12"}}) {
        sheet.rows += office::Row{};
        for (const QString& cell : line)
            sheet.rows.last().cells += office::Cell{.content = cell};
    }
    const QString xls = test::convert(office::writeWorkbook(folder.filePath("counts.xlsx"), {sheet}), "xls");
    QFile::remove(folder.filePath("counts.xlsx"));
    const QString xlsx = test::convert(xls, "xlsx");
    test::writeFile(folder.filePath("damaged.xls"), test::readFile(xls).left(700));
    open(ShowCenterMaterialManagementForm);
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(folder.filePath("damaged.xls"));
        EXPECT_NE(said(), "");
        for (const QString& workbook : {xls, xlsx}) {
            dialog.findChild<ImportPanel*>()->read(workbook);
            EXPECT_EQ(said(), "6건의 오류가 발견되었습니다.");
            EXPECT_EQ(test::column(dialog, "GridExcel", "status").join(' '),
                      "정상 검색실패 수량오류 코드없음 검색실패 자재중복 자재중복");
        }
        test::picture(dialog, "count-import");
        EXPECT_EQ(press("BtnInsert", &dialog),
                  "오류가 존재합니다. 그래도 저장하시겠습니까?|저장에 성공하였습니다.");
    });
    press("BtnExcelIn");
    press("BtnSave");
    EXPECT_EQ(stock({}, rice), 1250);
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
    EXPECT_EQ(press("OptionClose"), QString("%1년 %2년 자료가 마감되지 않았습니다.\n먼저 마감하여주십시오.")
                                        .arg(last.year())
                                        .arg(last.month()));
    showMonth(*screen, -1);
    EXPECT_TRUE(press("OptionClose").endsWith("|정상적으로 마감되었습니다."));
    EXPECT_EQ(press("OptionClose"), "이미 마감되었습니다.");
    test::typeCell(*screen, firstGrid(), lineOf(paste), "curr_qty", "9");
    EXPECT_EQ(figure(paste, "curr_qty"), 21);

    showMonth(*screen, 0);
    EXPECT_TRUE(press("OptionClose").endsWith("|정상적으로 마감되었습니다."));
    const QString next = QDate::currentDate().addMonths(1).toString("yyyy");
    tenant().exec("insert into erp_store_sale_silsa_close (store_idx, base_year, close_yn_01) "
                  "values (:store, :year, 'N') on conflict do nothing",
                  {{"store", GetStoreIdx()}, {"year", next}});
    if (auto* years = test::find<QComboBox>(*screen, "OptionYear"); years->findData(next) < 0)
        years->addItem(next, next); // in December
    showMonth(*screen, 1);
    EXPECT_EQ(press("OptionClose"), "해당월은 진행할 수 없습니다.");
}

TEST_F(MonthlyCounts, AMonthEndsOnThe25th)
{
    become("STORE1");
    tenant().script(QString(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        select 'T' || d, '%1', 'C', d::timestamp
        from unnest(array['2020-02-25 23:00', '2020-02-26', '2020-03-25 23:00', '2020-03-26']) d;
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        select balju_idx, balju_idx, '%2', 'R', 1, 14, 1400 from erp_store_balju where balju_idx like 'T2020%';
        insert into erp_store_banpum (balju_idx, store_idx, jeonpyo_state, ipgo_date)
        values ('R1', '%1', 'A', '2020-03-10'), ('R2', '%1', 'Y', '2020-03-10');
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, total_sum)
        select balju_idx, balju_idx, '%2', 'W', 7, 7, 701 from erp_store_banpum where balju_idx in ('R1', 'R2'))")
                        .arg(GetStoreIdx(), code(paste))
                        .toUtf8());
    open(ShowStoreSilsaJegoForm);
    screen->filters().find<MonthFilter>()->setMonth({2020, 3, 1});
    screen->search();
    QStringList figures;
    for (const char* field : {"late_qty", "late_money", "ipgo_qty", "ipgo_sum", "banpum_qty", "banpum_sum",
                              "curr_qty", "curr_money", "use_qty", "use_money"})
        figures += test::cell(*screen, firstGrid(), lineOf(paste), field);
    EXPECT_EQ(figures.join(' '), "0 0 28 2,800 7 701 0.00 0 21 2,100");
    EXPECT_EQ(figure("비빔고추장", "danga").rounded(0), 3889) << "14 kg at 49,500 and their tax";
}

TEST_F(MonthlyCounts, OnlyHeadOfficeReopens)
{
    const QByteArray month = "close_yn_" + QDate::currentDate().toString("MM").toLatin1();
    const auto reopen = [&] {
        open(ShowStoreSilsaJegoStateForm);
        screen->search();
        EXPECT_EQ(test::faultsOf(*screen), "");
        test::picture(*screen, "monthly-state");
        test::doubleClick(*screen, firstGrid(), lineOf(*screen, firstGrid(), "store_nm", "강남역점"), month);
        return said();
    };
    EXPECT_EQ(reopen(), "마감 상태가 아닙니다.");
    become("STORE2"); // which has never counted
    open(ShowStoreSilsaJegoForm);
    screen->search();
    EXPECT_TRUE(press("OptionClose").endsWith("|정상적으로 마감되었습니다."));
    EXPECT_EQ(reopen(), "권한이 없습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 1);
    become("HEAD");
    open(ShowStoreSilsaJegoForm);
    EXPECT_FALSE(test::find(*screen, "OptionClose")->isEnabled());
    EXPECT_TRUE(reopen().endsWith("|마감 취소가 공성하였습니다."));
    EXPECT_EQ(test::cell(*screen, firstGrid(), screen->grid().currentLine(), month), "");
    EXPECT_EQ(reopen(), "마감 상태가 아닙니다.");

    const QDate longAgo = QDate::currentDate().addYears(-2);
    tenant().exec(R"(insert into erp_store_sale_silsa_close (store_idx, base_year, close_yn_05)
                     values (:store, :year, 'Y'))",
                  {{"store", storeKey("강남역점")}, {"year", QString::number(longAgo.year())}});
    showMonth(*screen, -24);
    test::doubleClick(*screen, firstGrid(), lineOf(*screen, firstGrid(), "store_nm", "강남역점"),
                      "close_yn_05");
    EXPECT_EQ(said(), "해당월은 취소가 불가능합니다.");
}
