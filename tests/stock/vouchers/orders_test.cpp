#include "platform/ui/busy.h"
#include "purchases.h"

#include <QHeaderView>
#include <QTest>

using test::cell, test::click, test::column;

using PurchaseOrders = Purchases;

namespace {

// A member types its lines into the list. Of the first, a box weighs 3 kg by now; P0 is another order.
class TypedOrders : public Purchases {
  protected:
    void openOne(int lines = 1)
    {
        become("MEMBER1");
        add("P1", "1", lines, "101");
        add("P0", "1", 0, "101");
        tenant().exec("update ecm_jaje_master set release_weight = 3 where jaje_code = '20001'");
        PurchaseFormTypeOption.set(1);
        open(ShowPurchaseOrderForm);
    }
    LiveGrid& list() { return static_cast<LiveGrid&>(screen->grid(1)); }
};

} // namespace

TEST_F(PurchaseOrders, NameTheirPartnersBeforeTheirLines)
{
    leaveOnePartnerEach();
    open(ShowPurchaseOrderForm);
    test::inDialog([this] { click(*screen, "BtnNew"); },
                   [&](QWidget& dialog) {
                       EXPECT_EQ(press("BtnOK", &dialog), "매입처를 확인해주십시오.");
                       click(dialog, "BtnFindPurchase");
                       EXPECT_EQ(press("BtnInsert", &dialog), "물류센터를 선택해주십시오.");
                       EXPECT_EQ(press("BtnOK", &dialog), "물류센터를 확인해주십시오.");
                       click(dialog, "BtnFindCenter");
                       pick(dialog, pork, "1");
                       EXPECT_FALSE(test::find(dialog, "BtnFindPurchase")->isEnabled()) << "the line is its";
                   });
}

TEST_F(PurchaseOrders, ThePickerOffersTheSuppliersMaterialsByTheirClassesAndSumsUpWhatIsPicked)
{
    test::asMaker(R"(insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code)
                     select franchise_idx, jaje_code, '002' from ecm_jaje_master where jaje_name = '무')");
    inNewOne(ShowPurchaseOrderForm, [&](QWidget& dialog) {
        inPicker(dialog, [&](QWidget& picker) {
            const int line = test::lineOf(picker, pork);
            enter(test::gridOf(picker), line, "unit_qty", "10");
            EXPECT_EQ(test::captioned(picker, "DBAdvGrid1", line),
                      "자재명 돼지 앞다리살|수량 10|단위 박스|규격 1kg*10|단가 62,000|금액 620,000|부가세 "
                      "0|합계 620,000");
            EXPECT_EQ(test::captioned(picker, "DBAdvGrid1", -1),
                      "수량 10|금액 620,000|부가세 0|합계 620,000");
            test::picture(picker, "purchase_picker");
            EXPECT_FALSE(column(picker, "DBAdvGrid1", "jaje_name").contains(paste)) << "of another supplier";
            test::choose(picker, "OptionJajePI1", "육류");
            EXPECT_EQ(test::find<QComboBox>(picker, "OptionJajePI2")->findText("근채"), -1) << "of 채소";
            test::choose(picker, "OptionJajePI2", "돈육");
            EXPECT_EQ(test::find<QComboBox>(picker, "OptionJajePI3")->count(), 2);
            EXPECT_EQ(column(picker, "DBAdvGrid1", "jaje_name"), QStringList({neck, pork}));
        });
    });
}

TEST_F(PurchaseOrders, ANewOneIsStoredWithItsPartnersDayAndUserButNotWhatWasPickedByMistake)
{
    inNewOne(ShowPurchaseOrderForm, [&](QWidget& dialog) {
        pick(dialog, pork, "10");
        pick(dialog, neck, "1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "jaje_name"), QStringList({neck, pork}));
        test::gridOf(dialog).goTo(0);
        click(dialog, "BtnDelete");
        test::type(dialog, "EditNote", "back door");
        test::type(dialog, "EditIpgoPreDate", yesterday);
        test::picture(dialog, "purchase_dialog");
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask("select concat_ws(' ', purchase_code, center_code, form_types, jeonpyo_state, note, "
                  "ipgo_pre_date, reg_id, upd_id, reg_date::date, upd_date::date) from erp_purchase_order"),
              QString("002 001 1 Y back door %1 %2 %2 %3 %3").arg(yesterday, GetLoginUserIdx(), today));
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), "620,000");
    EXPECT_EQ(ask("select count(*) from erp_purchase_order_list_temp"), "0");
    EXPECT_EQ(lines("1"), "R 10 100 62000 62000 620000");
}

TEST_F(PurchaseOrders, TheDialogAsksBeforeALineLeavesAndChangesNothingUntilItSaves)
{
    add("P1", "1", 3);
    open(ShowPurchaseOrderForm);
    const QString before = lines("1");
    const QByteArray changed =
        "select concat_ws(' ', note, nullif(ipgo_pre_date, current_date)) from erp_purchase_order";
    for (const char* end : {"BtnCancel", "BtnOK"}) {
        EXPECT_EQ(lines("1"), before);
        EXPECT_EQ(ask(changed), "");
        inDialog([&](QWidget& dialog) {
            test::type(dialog, "EditNote", "급함");
            test::type(dialog, "EditIpgoPreDate", yesterday);
            messages.answers = {0};
            for (const int left : {3, 2}) {
                click(dialog, "BtnDelete"); // 돼지 목살
                EXPECT_EQ(test::gridOf(dialog).lineCount(), left);
            }
            setQuantity(dialog, "25", 'W');
            click(dialog, end);
        });
    }
    EXPECT_EQ(lines("1"), "W 25 25 6200 62000 155000, R 10 100 145000 145000 1450000");
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), "1,605,000");
    EXPECT_EQ(ask(changed), "급함 " + yesterday);
}

TEST_F(PurchaseOrders, TheNextLineCanBeClickedWhileTheLastIsWrittenSlowly)
{
    add("P1", "1", 2);
    open(ShowPurchaseOrderForm);
    inDialog([](QWidget& dialog) {
        const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
        auto& list = static_cast<LiveGrid&>(test::gridOf(dialog));
        QObject::connect(&list, &LiveGrid::written, [] { tenant().query("select pg_sleep(0.25)"); });
        setQuantity(dialog, "25", 'R');
        QTableView& table = list.table();
        QTest::mouseClick(table.viewport(), Qt::LeftButton, {},
                          table.visualRect(table.model()->index(1, 0)).center());
        EXPECT_EQ(list.currentLine(), 1) << "else its quantity would go to the last one";
    });
}

TEST_F(PurchaseOrders, TheDialogLeavesAloneWhatAColleagueIsEditing)
{
    add("P0", "1", 2); // which a colleague is editing
    add("P1", "1", 3);
    open(ShowPurchaseOrderForm);
    inDialog([&](QWidget& dialog) {
        test::workBeside("erp_purchase_order_list_temp", "group_temp_idx", "unit_qty");
        tenant().exec(R"(
            insert into erp_purchase_order_list_temp (group_temp_idx, purchase_order_idx, purchase_order_list_idx, unit_qty,
                                                      db_state, change_yn, deleting_yn, jaje_code, form_types, unit_gubun)
            values ('colleague', 'P0', 'gone', 99, 'UPDATE', 'Y', 'N', '10003', '1', 'R'),
                   ('colleague', 'P0', 'P010001', 99, 'UPDATE', 'Y', 'N', '10001', '1', 'R'),
                   ('colleague', 'P0', 'P010002', 99, 'UPDATE', 'Y', 'Y', '10002', '1', 'R'),
                   ('colleague', 'P0', 'new', 99, 'INSERT', 'Y', 'N', '10003', '1', 'R'))");
        click(dialog, "BtnDelete"); // 돼지 목살
        setQuantity(dialog, "25", 'W');
        EXPECT_EQ(ask("select count(*) from erp_purchase_order_list_temp where unit_qty = 25"), "1");
        EXPECT_EQ(ask("select string_agg(unit_qty::integer || change_yn || deleting_yn, ' ' order by "
                      "change_yn, deleting_yn) from "
                      "erp_purchase_order_list_temp where group_temp_idx = 'colleague'"),
                  "99NN 99NN 99NN 99YN 99YN 99YN 99YY");
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(lines("1"),
              "R 10 100 62000 62000 620000, W 25 25 6200 62000 155000, R 10 100 98000 98000 980000, "
              "R 10 100 145000 145000 1450000")
        << "one line, and nothing of the colleague's";
}

TEST_F(PurchaseOrders, AreConfirmedOnceAndKnowWhoChangedThemLast)
{
    add("P1");
    open(ShowPurchaseOrderForm);
    const auto expectChange = [&](const std::function<void()>& change) {
        tenant().exec("update erp_purchase_order set upd_id = null, upd_date = null");
        change();
        EXPECT_EQ(ask("select upd_id, upd_date::date from erp_purchase_order"),
                  GetLoginUserIdx() + ',' + today);
    };
    expectChange([&] {
        inDialog([](QWidget& dialog) {
            test::type(dialog, "EditNote", "급함");
            click(dialog, "BtnOK");
        });
    });
    expectChange([&] { click(*screen, "BtnCommand1"); });
    EXPECT_EQ(messages.last(), "작업이 성공하였습니다.");
    click(*screen, "BtnCommand1");
    EXPECT_EQ(messages.last(), "이미 확정되어있습니다.");
    EXPECT_EQ(screen->grid(1).lineCount(), 1) << "without those to receive";
}

TEST_F(PurchaseOrders, TakenBackAreDeletedAfterTheQuestion)
{
    add("P1");
    move("A");
    open(ShowPurchaseOrderForm);
    move("Y");
    messages.answers = {0};
    command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from erp_purchase_order"), "1");
    said();
    command(Tool::Delete);
    EXPECT_EQ(said(), "전표번호(P1)\n\n삭제하시겠습니까?|삭제에 성공하였습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}

TEST_F(PurchaseOrders, ConfirmedMeanwhileAreNeitherChangedNorDeleted)
{
    becomeMember();
    const QString before = lines("1");
    open(ShowPurchaseOrderForm);
    {
        const test::Rival rival(login.database, "update erp_purchase_order set jeonpyo_state = 'A'");
        enter(screen->grid(1), 0, "unit_qty", "2");
    }
    EXPECT_EQ(messages.last(), "수정 작업에 실패하였습니다.");
    command(Tool::Delete);
    EXPECT_EQ(messages.last(), "확정 전표는 삭제할 수 없습니다.");
    EXPECT_EQ(lines("1"), before);
}

TEST_F(PurchaseOrders, DeletedMeanwhileAreNotSavedFromTheirDialog)
{
    becomeMember();
    open(ShowPurchaseOrderForm);
    inDialog([&](QWidget& dialog) {
        enter(test::gridOf(dialog), 0, "unit_qty", "2");
        const test::Rival rival(login.database,
                                "delete from erp_purchase_order; delete from erp_purchase_order_list");
        click(dialog, "BtnOK");
        EXPECT_TRUE(messages.last().startsWith("저장에 실패하였습니다."));
    });
    EXPECT_EQ(lines("1"), "");
}

TEST_F(TypedOrders, KeepTheirLineWhenWhatIsTypedIsNoneAndTheirWeightInAnotherUnit)
{
    openOne();
    enter(list(), 0, "unit_qty", "2");
    for (const char* quantity : {"0", "2", "", "abc"})
        enter(list(), 0, "unit_qty", quantity);
    for (const char* material : {"%", "'"}) {
        clickInNextDialog("Image2"); // the picker finds none either
        enter(list(), 0, "jaje_name", material);
    }
    EXPECT_EQ(lines("1"), "R 2 6 62000 62000 124000");
    chooseUnit(*screen, "DBAdvGrid2", 0, 'W');
    enter(list(), 0, "unit_qty", "3");
    chooseUnit(*screen, "DBAdvGrid2", 0, 'R');
    EXPECT_EQ(lines("1"), "R 1 3 62000 62000 62000");
}

TEST_F(TypedOrders, TakeATypedMaterialInItsOwnUnit)
{
    tenant().exec("update ecm_jaje_master set unit_gubun = 'W' where jaje_name = '깐마늘'"); // 5 kg at 32,000
    openOne();
    ASSERT_TRUE(list().append());
    enter(list(), 1, "jaje_name", "된장");
    EXPECT_EQ(lines("1"), "R 10 100 62000 62000 620000, R 1 14 38000 38000 41800");
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "total_sum"), QStringList({"661,800", "0"}));
    enter(list(), 1, "jaje_name", "깐마늘"); // in place of the first one
    EXPECT_EQ(lines("1"), "W 1 1 6400 32000 6400, R 1 14 38000 38000 41800");
}

TEST_F(TypedOrders, LoseOneLineAfterTheQuestion)
{
    openOne(3);
    messages.answers = {0, 0};
    for (const char* left : {"875,000", "255,000", "130,000", "0"}) {
        list().goTo(0);
        EXPECT_TRUE(press("BtnListDelete").endsWith("삭제하시겠습니까?"));
        QTest::keyClick(test::find(*screen, "BtnListDelete"), Qt::Key_Return); // one too many
        EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), left);
    }
}

TEST_F(PurchaseOrders, WithoutDialogGoToThePartnersShown)
{
    leaveOnePartnerEach();
    PurchaseFormTypeOption.set(1);
    open(ShowPurchaseOrderForm);
    EXPECT_EQ(press("BtnNew"), "매입처를 선택해주십시오");
    test::type(*screen, "OptionPurchaseCompany", "\n");
    EXPECT_EQ(press("BtnNew"), "물류센터를 선택해주십시오");
    test::type(*screen, "OptionControlCenter", "\n");
    click(*screen, "BtnNew");
    click(*screen, "BtnOptionInit");
    click(*screen, "BtnNew");
    EXPECT_EQ(ask("select string_agg(purchase_code || center_code, ' ') from erp_purchase_order"), "002001");
}

TEST_F(PurchaseOrders, TheFocusGoesIntoTheLinesOfTheNewOneOnly)
{
    leaveOnePartnerEach();
    add("P1");
    tenant().exec("update erp_purchase_order set reg_date = current_date - 1");
    PurchaseFormTypeOption.set(1);
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    test::type(orders, "OptionPurchaseCompany", "\n");
    test::type(orders, "OptionControlCenter", "\n");
    for (const int lastDay : {-1, 0}) {
        const QDate day = QDate::currentDate();
        orders.filters().find<PeriodFilter>()->setPeriod(day.addDays(-7), day.addDays(lastDay));
        EXPECT_EQ(press("BtnNew").contains("목록에 없습니다"), lastDay < 0);
        EXPECT_EQ(orders.grid(1).isAncestorOf(orders.focusWidget()), lastDay == 0);
        EXPECT_EQ(orders.grid().currentRow().has_value(), lastDay == 0);
        EXPECT_EQ(orders.grid(1).lineCount(), 0);
    }
}

TEST_F(PurchaseLists, OfOrdersShowPartnersSumsAndDays)
{
    addVarious();
    EXPECT_EQ(shownBy("MENU_fmfmPurchaseOrder"), "전표상태 전체|-7~0|-7~0|정렬 등록일||전표번호∇ P1|전표상태 "
                                                 "발주예정|매입처명 들마루농산|물류센터명 용인물류센터"
                                                 "|등록일∇ D 23:30:00|" +
                                                     amounts +
                                                     "|입고예정일∇ D||자재명 돼지 앞다리살|수량 10.0" + line);
}

TEST_F(PurchaseLists, OfOrdersNarrowByTheirFilters)
{
    addVarious();
    const char* field = "purchase_order_idx";
    test::expectNarrowing(open(ShowPurchaseOrderForm),
                          {{"OptionJeongPyoState", "발주확정", field, {"P2"}},
                           {"OptionPurchaseCompany", "한아름", field, {"P2"}},
                           {"OptionControlCenter", "용인", field, {"P1", "P3"}}});
    click(*screen, "OptionIngoDate"); // of their confirmation
    screen->search();
    EXPECT_EQ(listed(*screen), QStringList{"P2"});
}

TEST_F(PurchaseLists, OfOrdersAreSortedByAMarkedCaption)
{
    add("P1");
    add("P2");
    tenant().exec(
        "update erp_purchase_order set ipgo_pre_date = current_date + 1 where purchase_order_idx = 'P1'");
    ReportScreen& orders = open(ShowPurchaseOrderForm);
    EXPECT_EQ(listed(orders), QStringList({"P2", "P1"}));
    emit orders.grid().table().horizontalHeader()->sectionClicked(
        orders.grid().model().columnOf("ipgo_pre_date"));
    EXPECT_EQ(listed(orders), QStringList({"P1", "P2"}));
}

TEST_F(PurchasePapers, OfAnOrderOf25LinesHaveTwoPagesWithBothContactsAndEachLine)
{
    add("P1", "1", 25);
    tenant().exec("update erp_purchase_order_list set unit_qty = 2.26");
    tenant().exec("update erp_purchase_order set ipgo_date = current_date");
    open(ShowPurchaseOrderForm);
    QStringList head{"수    신", "들마루농산", "발    신", "용인물류센터"};
    for (const auto& [caption, field] :
         {std::pair("담 당 자", "empnm"), {"전화번호", "emp_telno"}, {"팩스번호", "business_fax"}})
        head += {caption,
                 ask(QByteArray("select purchase_") + field +
                     " from ecm_purchasecompany where franchise_idx = :franchise and purchase_code = '001'"),
                 caption,
                 ask(QByteArray("select center_") + field +
                     " from ecm_controlcenter where franchise_idx = :franchise and center_code = '001'")};
    const QList<QStringList> pages = paper();
    ASSERT_EQ(pages.size(), 2);
    EXPECT_EQ(pages[0].count("2.26"), 24);
    EXPECT_EQ(pages[1].last(), cell(*screen, "DBAdvGrid1", 0, "total_sum"));
    const QString page = pages[0].join('|');
    for (const QString& text :
         {head.join('|'), "|3|누리된장|14kg|통|38,000|2.26|380,000|38,000|418,000|" + today + "|4|",
          QString("|합  계|54.24|10,215,909|322,091|10,538,000")})
        EXPECT_TRUE(page.contains(text)) << text.toStdString() << page.toStdString();
}

TEST_F(PurchasePapers, OfAnOrderWithoutLinesAreEmpty)
{
    add("P1", "1", 0);
    open(ShowPurchaseOrderForm);
    EXPECT_EQ(paper().size(), 1);
}

TEST_F(PurchaseOrders, TheSupplyValueLeavesOutIncludedTax)
{
    tenant().exec("update ecm_jaje_master set tax_sw = '2', buy_price1 = 1100 where jaje_code = '10001'");
    add("P1");
    open(ShowPurchaseOrderForm);
    inDialog([&](QWidget& dialog) {
        enter(test::gridOf(dialog), 0, "unit_qty", "20");
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(number("select tax_sum from erp_purchase_order_list"), 2000);
    command(Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "발주").first().rows[1].mid(5),
              QStringList({"1100", "20000", "2000", "22000"}));
}
