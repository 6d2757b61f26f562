/*
 * Drives the order list under different logins and compares the text of its grids, filters and
 * buttons with literal strings. A test usually changes rows or options, logs in with become()
 * where the login matters, and then opens the list, so that the screen shows the new state. list()
 * searches the week of 1 to 8 March 2020, which holds the fixture's orders T1 to T4, and orders()
 * and amounts() turn the grids into strings. Several lambdas read the fixture's screen member and
 * so need a screen to be open already.
 */
#include "order_road.h"

#include "common/options.h"
#include "common/ordering/order_rules.h"
#include "ordering/orders/entry/U_StoreBaljuForm.h"

#include <QComboBox>

using OrderList = OrderRoad;

// Of the first order and its first line.
static QString amounts(const Screen& screen)
{
    // Fields count from 0 over the visible columns, so a new visible column in front shifts these
    // numbers. For T4 the order gives 5,000, 500 and 5,500; its line of two 누리된장 gives price
    // 2,000, amount 4,000, tax 400 and total 4,400.
    return line(screen, "GridStoreBalju").section('|', 10, 12) + " of " +
           line(screen, "GridStoreBaljuList").section('|', 4);
}

// TEST_F names the suite after the alias, while the fixture class behind both aliases stays
// OrderRoad with its one shared scene.
TEST_F(OrderList, EachLoginHasItsOrdersAmountsAndButtons)
{
    // Names without their Btn prefix. Found buttons are joined in this order, so each expected
    // string below must keep it too.
    const char* all = "Copy JajeCostApply BillList ExcelReport ExcelReportAll ExcelForPurchase "
                      "ExcelReportPurchase ExcelOnlyMaster JegoView";
    const char* ofCentres = "Copy JajeCostApply BillList ExcelForPurchase";
    const struct {
        const char *login, *orders;
        bool seesMoney;
        const char* buttons; // besides those that everybody has
    } cases[] = {{"HEAD", "T4 T3 T2 T1", true, all},
                 {"HEADSTORE", "T4", true, all},
                 {"STORE1", "T3 T2 T1", true, "ExcelReportAll ExcelForPurchase ExcelReportPurchase JegoView"},
                 {"CENTER1", "T3 T1", false, ofCentres},
                 {"CENTER2", "T4", false, ofCentres}};
    // Without a centre T2 still stands in the lists of HEAD and STORE1, but CENTER1 gets only T3
    // and T1.
    tenant().exec("update erp_store_balju set center_code = null where balju_idx = 'T2'"); // an old one
    for (const auto& [id, listed, seesMoney, buttons] : cases) {
        become(id);
        ReportScreen& screen = list();
        EXPECT_EQ(orders(screen), listed) << id;
        // Hidden money reads as 0 and not as an empty cell, so the number of fields is the same
        // for every login.
        EXPECT_EQ(amounts(screen),
                  seesMoney ? "5,000|500|5,500 of 2,000|4,000|400|4,400" : "0|0|0 of 0|0|0|0")
            << id;
        QStringList offered;
        for (const QString& button : QString(all).split(' '))
            if (screen.findChild<QWidget*>("Btn" + button)) offered += button;
        EXPECT_EQ(offered.join(' '), buttons) << id;
        screen.resize(1010, 640);
        test::picture(screen, QString("orders_") + id);
    }
}

TEST_F(OrderList, AUserOfSomeStoresSeesOnlyTheirsWhateverTheFranchiseSays)
{
    // Even with this option at 0, HEADSTORE keeps to T4, the one order of its store.
    StoreBrandSelectOption.set(0);
    become("HEADSTORE");
    EXPECT_EQ(orders(list()), "T4");
}

TEST_F(OrderList, AFranchiseMayHideTheAmountsOfLines)
{
    // Only the line amounts turn to 0; the order above keeps its 5,000, 500 and 5,500.
    BaljuShowMoneyFranchiseOption.set(1);
    EXPECT_EQ(amounts(list()), "5,000|500|5,500 of 0|0|0|0");
}

using OrderListOfOneChain = OrderRoad;

TEST_F(OrderListOfOneChain, CentresOnlyLook)
{
    test::giveFranchiseKey("F13101000002");
    become("CENTER1");
    EXPECT_FALSE(list().tools() & (Tool::Delete | Tool::Save));
    // The handler must be in place before the form is opened below. It leaves by BtnCancel, since
    // BtnOK is disabled for a centre.
    test::whenDialogOpens([](QWidget& form) {
        EXPECT_FALSE(test::find(form, "BtnOK")->isEnabled());
        test::click(form, "BtnCancel");
    });
    ShowStoreBaljuFormDialog(nullptr, {.isNew = true, .store = "I24010200001"});
}

TEST_F(OrderListOfOneChain, StoresSeeThePhoneOfTheirDriver)
{
    test::giveFranchiseKey("F12022400001");
    become("STORE1");
    ReportScreen& screen = list();
    // The phone follows the name in brackets; once it is null the brackets go as well.
    EXPECT_EQ(test::cell(screen, "GridStoreBalju", 0, "BAESONGCAR_NAME"), "1호차(010-0220-0816)");
    tenant().exec("update ecm_baesongcar set baesongcar_gisa_tel = null");
    screen.refresh();
    EXPECT_EQ(test::cell(screen, "GridStoreBalju", 0, "BAESONGCAR_NAME"), "1호차");
}

TEST_F(OrderList, TellsAllOfAnOrderAndItsLines)
{
    // The values differ on purpose-relevant columns: ordered at 10:30 but registered at 10:31, and
    // created and changed by different users, so mixed-up columns would show. The course of F0
    // shares code 003 and must not appear. The vehicle is set on the store, not on the order.
    test::asMaker(R"(
        update erp_store_balju set baesong_idx = '003', note = '개업', upd_id = (select us_idx from directory.erp_user where us_code = 'STORE1'),
            reg_date = '2020-03-02 10:31', upd_date = '2020-03-03 08:00' where balju_idx = 'T1';
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) values ('F0', '003', '가');
        update directory.edm_store_erp set baesongcar_cd = '001')");
    ReportScreen& screen = list();
    // Row 3 is T1, because the list runs T4, T3, T2, T1.
    EXPECT_EQ(test::captioned(screen, "GridStoreBalju", 3),
              "전표번호 T1|발주일자 2020-03-02 10:30:00|매장명 강남점|관할센터 용인물류센터|배송차량 "
              "1호차|배송코스 화요 특별배송|출고일자 2020-03-04|전표상태 수주예정|전표종류 정발주|수주금액 "
              "5,000|수주세액 500|수주합계 5,500|설명 개업|등록자 김하늘|등록일 2020-03-02 10:31:00|수정자 "
              "장서빈|수정일 2020-03-03 08:00:00");
    EXPECT_EQ(test::captioned(screen, "GridStoreBaljuList", 0),
              "자재명 누리된장|수량 2|단위 통|규격 14kg|단가 2,000|금액 4,000|부가세 400|합계 4,400");
    // Row -1 is the footer: four orders of 5,000, 500 and 5,500. The footer of the lines adds
    // 1,000 and 4,000 to 5,000.
    EXPECT_EQ(test::captioned(screen, "GridStoreBalju", -1),
              "수주금액 20,000|수주세액 2,000|수주합계 22,000");
    EXPECT_EQ(test::captioned(screen, "GridStoreBaljuList", -1), "금액 5,000|부가세 500|합계 5,500");
}

TEST_F(OrderList, IsNarrowedByCourseVehicleAndCalendar)
{
    // T1 has course 003 of its own, while the others fall back on 001 of their store. The case has
    // no else, so T1 and T4 get a null option, which is found under 일반 together with the 'A' of
    // T3.
    test::asMaker(R"(
        update erp_store_balju set baesong_idx = '003' where balju_idx = 'T1';
        update erp_store_balju set jeonpyo_option = case balju_idx when 'T2' then 'B' when 'T3' then 'A' end;
        update directory.edm_store_erp set erp_baesongcourse_idx = '001', baesongcar_cd = '001';
        update directory.edm_store_erp set baesongcar_cd = '002' where erp_store_idx = 'I24010200006')");
    ReportScreen& screen = list();
    // min() makes one value of however many rows share the code.
    const auto name = [](const char* table, const char* code) {
        return ask(QByteArray("select min(") + table + "_name) from ecm_" + table +
                   " where franchise_idx = :franchise and " + table + "_code = '" + code + "'");
    };
    const struct {
        const char* combo;
        QString text;
        const char* orders;
    } cases[] = {{"OptionbaesongCourse", name("baesongcourse", "003"), "T1"},
                 {"OptionbaesongCourse", name("baesongcourse", "001"), "T4 T3 T2"},
                 {"OptionBaesongCar", name("baesongcar", "002"), "T4"},
                 {"OptionBaesongCar", name("baesongcar", "001"), "T3 T2 T1"},
                 {"OptionJeonpyoOption", "매일", "T2"},
                 {"OptionJeonpyoOption", "일반", "T4 T3 T1"}};
    for (const auto& [combo, text, found] : cases) {
        // The first text is put back after each case, otherwise the filters would add up and the
        // next case would find too few orders.
        const QString all = test::find<QComboBox>(screen, combo)->currentText();
        test::choose(screen, combo, text);
        screen.search();
        EXPECT_EQ(orders(screen), found) << combo;
        test::choose(screen, combo, all);
    }
}

TEST_F(OrderList, OffersTheCoursesInUseAndTheVehiclesOfTheLogin)
{
    // Neither the course of F0 nor the unused 002 may be offered. With every store on vehicle 001,
    // STORE1 is left with a single vehicle.
    test::asMaker(R"(
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) values ('F0', '003', '가');
        update ecm_baesongcourse set baesongcourse_use_yn = 'N' where baesongcourse_code = '002';
        update directory.edm_store_erp set baesongcar_cd = '001')");
    const auto offered = [this](const char* combo) { // after the first entry, which is for all
        return QString::number(test::find<QComboBox>(*screen, combo)->count() - 1);
    };
    list();
    EXPECT_EQ(offered("OptionbaesongCourse"),
              ask("select count(distinct baesongcourse_code) from ecm_baesongcourse "
                  "where franchise_idx = :franchise and baesongcourse_code <> '002'"));
    EXPECT_EQ(offered("OptionBaesongCar"),
              ask("select count(*) from ecm_baesongcar where franchise_idx = :franchise"));
    become("STORE1");
    list();
    EXPECT_EQ(offered("OptionBaesongCar"), "1") << "its own";
}

TEST_F(OrderList, LinesStandAsTheyAreSortedOrEntered)
{
    // The id T40 sorts before T41 (무) and T42 (누리된장), so the order of entry differs from both
    // sorted orders.
    tenant().exec(R"(
        insert into erp_store_balju_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty)
        select 'T40', 'T4', jaje_code, 'W', 1 from ecm_jaje_master
        where jaje_name = '묵은지' and franchise_idx = 'F11062000001')");
    // Closing first makes list() open a new window under the options set since the last call.
    const auto lines = [this] {
        close();
        return test::column(list(), "GridStoreBaljuList", "JAJE_NAME").join(' ');
    };
    EXPECT_EQ(lines(), "누리된장 묵은지 무") << "by class and name";
    EXPECT_EQ(test::column(*screen, "GridStoreBaljuList", "GUBUN_UNIT_TEXT"),
              QStringList({"통", "kg", "박스"}));
    GoodsSortOption.set(1);
    EXPECT_EQ(lines(), "묵은지 누리된장 무") << "by class and code";
    // Entry order wins here although GoodsSortOption is still 1.
    BaljuFormTypeFranchiseOption.set(2);
    EXPECT_EQ(lines(), "묵은지 무 누리된장");
}

TEST_F(OrderList, BeginsWithTheLastSevenDays)
{
    const auto firstDay = [this](const char* box) {
        return test::find<QDateEdit>(*screen, box)->date().daysTo(QDate::currentDate());
    };
    // open() and not list(), which would overwrite the dates that are tested.
    open(ShowStoreBaljuManageForm);
    EXPECT_EQ(firstDay("BaljuStartDate"), 7);
    open(ShowStoreBaljuConfirmForm);
    EXPECT_EQ(firstDay("ChulgoStartDate"), 7);
    EXPECT_EQ(firstDay("IpgoStartDate"), 7);
}

TEST_F(OrderList, PeriodsReachToTheLastMinute)
{
    // Each date has orders on both edges of the week: T1 at 00:00 on the 1st and T2 at 23:59 on
    // the 8th are in, T3 and T4 are one minute outside. By shipping day T2 and T3 are in, so both
    // periods together leave T2.
    tenant().exec(R"(
        update erp_store_balju set balju_date = ordered::timestamp, ipgo_date = ordered::timestamp, chulgo_date = shipped::date
        from (values ('T1', '2020-03-01 00:00', '2020-02-29'), ('T2', '2020-03-08 23:59', '2020-03-08'),
                     ('T3', '2020-03-09 00:00', '2020-03-01'), ('T4', '2020-02-29 23:59', '2020-03-09')) o (code, ordered, shipped)
        where balju_idx = code)");
    const auto found = [&](const QStringList& periods) {
        // The two forms don't share all boxes, so a missing one is skipped.
        for (const char* box : {"OptionBaljuDate", "OptionChulgoDate", "OptionIpgoDate"})
            if (auto* use = screen->findChild<QCheckBox*>(box)) use->setChecked(periods.contains(box));
        screen->search();
        return orders(*screen);
    };
    EXPECT_EQ(orders(list()), "T2 T1") << "by the day of the order";
    EXPECT_EQ(found({"OptionChulgoDate"}), "T3 T2");
    EXPECT_EQ(found({"OptionBaljuDate", "OptionChulgoDate"}), "T2");
    tenant().exec("update erp_store_balju set jeonpyo_state = 'C' where balju_idx like 'T_'");
    list(ShowStoreBaljuConfirmForm);
    EXPECT_EQ(found({"OptionIpgoDate"}), "T2 T1");
}

TEST_F(OrderList, AStoreSeesWhatItMayStillOrder)
{
    test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'Y', yeosinhando = 90000000");
    become("STORE1");
    const auto shown = [this] {
        QStringList figures;
        // isVisibleTo() asks whether the field would show within the screen, whatever the state of
        // the window itself.
        for (const auto* figure : test::find(list(), "OptionYeoSinInfo")->findChildren<QLineEdit*>())
            if (figure->isVisibleTo(screen)) figures += figure->text();
        return figures.join(' ');
    };
    const StoreCredit credit = GetStoreCreditStatus("I24010200001").value();
    // The trailing space parts these two from the available credit. Without credit control the
    // limit and the available sum are empty but still visible, hence the double space and the
    // space at the end.
    const QString owed = credit.receivables.toString(0) + ' ' + credit.openOrders.toString(0) + ' ';
    EXPECT_EQ(shown(), "사용 90,000,000 " + owed + credit.available.toString(0));
    test::asMaker("update directory.edm_store_erp set yeosin_enabled = 'N'");
    EXPECT_EQ(shown(), "미사용  " + owed);
}
