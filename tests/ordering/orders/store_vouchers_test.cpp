#include "store_vouchers.h"

#include "common/options.h"
#include "ordering/orders/order_actions.h"
#include "ordering/shipments/screens.h"
#include "support/sheet.h"

#include <future>
#include <QAbstractItemView>
#include <QComboBox>
#include <QSpinBox>
#include <QTest>
#include <thread>

TEST_F(StoreVouchers, AreShownToTheirStoreCentreAndBrand)
{
    become("STORE1");
    EXPECT_EQ(reported(list(ShowOrderPresentConditionForm)), QStringList({"T01", "T02"}));
    become("CENTER1");
    EXPECT_EQ(orders(list(ShowStoreSujuForm)), QStringList({"T04", "T02", "T01"}));
    become("HEADBRAND");
    EXPECT_EQ(orders(list(ShowStoreSujuForm)), QStringList({"T05"}));
}

TEST_F(StoreVouchers, AreNotInvoicedByCentres)
{
    become("CENTER1");
    EXPECT_FALSE(list(ShowStoreSujuForm).findChild<QWidget*>("BtnBillListSum")) << "it shows amounts";
}

TEST_F(StoreVouchers, AreNotShippedByStores)
{
    become("STORE1");
    ShowStoreSujuForm();
    EXPECT_EQ(said(), "권한이 없습니다.");
}

TEST_F(StoreVouchers, AreRefusedToAStoreThatDoesNotOrderHere)
{
    become("STORE1");
    tenant().exec("update directory.edm_store_erp set erp_use = 'N'");
    ShowStoreBaljuManageForm();
    EXPECT_TRUE(said().startsWith("ERP 사용권한이 없습니다."));
}

// One member keeps its vouchers beside the master's (T07), the other in a schema of its own (T08). There it
// also has a T07, of last year, and the master has a T08. The master calls other materials and accounts by
// the codes of its members.
class MemberVouchers : public StoreVouchers {
  protected:
    MemberVouchers() : StoreVouchers(&scene) { become("GROUP"); }
    static void setOut()
    {
        StoreVouchers::setOut();
        test::giveMemberOwnSchema();
        test::asMaker(R"(
            insert into tenant.erp_store_balju select * from member.erp_store_balju where balju_idx = 'T08';
            update tenant.erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T08';
            insert into tenant.erp_store_balju_list select * from member.erp_store_balju_list where balju_idx = 'T08';
            update tenant.erp_store_balju_list set buy_price1 = 1 where balju_idx = 'T08';
            update tenant.ecm_jaje_master set buy_price1 = 2 where jaje_code like 'Z%';
            update member.erp_store_balju set note = '옆문' where balju_idx = 'T08';
            insert into member.edm_store_erp_extend values ('I24010200011', '002');
            insert into member.erp_store_balju
            select m.* from member.erp_store_balju o, jsonb_populate_record(o, '{"balju_idx": "T07", "jeonpyo_code": "T07",
                                                                                 "balju_date": "2019-03-02", "chulgo_date": "2019-03-04"}') m
            where o.balju_idx = 'T08')");
    }
    static QString stateOfMember()
    {
        return ask(
            "select jeonpyo_state from erp_store_balju_all where balju_idx = 'T08' and home = 'member'");
    }
    static inline test::Scene scene{setOut};
};

TEST_F(MemberVouchers, AreReportedForAllOrOneOfThem)
{
    Screen& report = list(ShowOrderPresentConditionForm);
    EXPECT_EQ(reported(report), QStringList({"T07", "T08"}));
    EXPECT_EQ(test::cell(report, "AdvStringGrid8", 0, "JAJE_NAME"), "가래떡");
    test::choose(report, "OptionFranchise", "아름드리푸드");
    EXPECT_EQ(reported(report), QStringList({"T08"}));
    const auto* brands = test::find<QComboBox>(report, "OptionBrand");
    EXPECT_EQ(brands->count(), 2);
    EXPECT_EQ(brands->itemText(1), "아름드리찜닭");
}

TEST_F(MemberVouchers, AreListedWithTheirLines)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::picture(screen, "TfmStoreSuju-group");
    EXPECT_EQ(orders(screen), QStringList({"T08", "T07"}));
    EXPECT_EQ(test::column(screen, "GridStoreBaljuList", "JAJE_NAME"), QStringList({"가래떡", "국수"}));
}

TEST_F(MemberVouchers, HaveStatementsOfTheMemberThatSupplies)
{
    EXPECT_EQ(
        ask("select count(*) > 0 from ecm_franchise_group g, "
            "statement_lines(1, 'T08', g.master_franchise_idx, g.franchise_idx) where dbuser_id = 'member'"),
        "t");
    Screen& screen = list(ShowStoreSujuForm);
    tick(screen, {0, 1});
    const QString paper = test::drawn(paperOf(screen, "BtnBillList"), 0);
    EXPECT_TRUE(paper.contains("|메 모|옆문|"));
    EXPECT_TRUE(paper.contains("|가래떡|") && paper.contains("온들은행 (000-4-000002)")) << qPrintable(paper);
    EXPECT_TRUE(paper.contains(
        "|상 호|대구동성로점|주 소|대구광역시 중구 아람길 9 1층|공 급 자|사업자 번호|999-88-00004|상 호|"
        "아름드리푸드|대 표 자|임은준|"));
    EXPECT_EQ(pagesOf(screen, "BtnBillListPart"), 2);
}

TEST_F(MemberVouchers, HaveInvoicesOfTheMemberThatSupplies)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::gridOf(screen, "GridStoreBalju").goTo(1);
    EXPECT_EQ(pagesOf(screen, "BtnBillListSum"), 1) << "another member has an order with the same key";
    tick(screen, {0, 1});
    const printing::Document invoices = paperOf(screen, "BtnBillListSum");
    ASSERT_EQ(invoices.pageCount(), 2);
    for (const auto& [page, member, store] :
         {std::tuple(0, "가온들푸드", "대전둔산점"), {1, "아름드리푸드", "대구동성로점"}}) {
        const QString text = test::drawn(invoices, page);
        EXPECT_TRUE(text.contains("|가래떡|") && text.contains(QString("|업 태|%1|성 명|").arg(member)) &&
                    text.contains(QString("|업 태|%1|성 명|").arg(store)) &&
                    text.contains("|외상미수금|5,500|"))
            << member << qPrintable(text);
    }
}

TEST_F(MemberVouchers, AreMovedWhereTheyAreKept)
{
    Screen& shipping = list(ShowStoreSujuForm);
    tick(shipping, {0, 1});
    EXPECT_TRUE(press("BtnCommand2").endsWith("2 건이 확정되었습니다."));
    EXPECT_EQ(stateOfMember(), "B");
    EXPECT_EQ(state("T08") + state("T07"), "NB");
    test::asMaker("update member.erp_store_balju set jeonpyo_state = 'Y'");
    tick(list(ShowStoreBaljuManageForm), {0});
    press("BtnCommand2");
    EXPECT_EQ(stateOfMember(), "A");
}

TEST_F(MemberVouchers, AreNoneOfTheMastersCentreWithTheSameNumber)
{
    test::asMaker("update directory.erp_user set us_store_idx = '005' where us_code = 'CENTER101';"
                  "update erp_store_balju set center_code = '005' where balju_idx = 'T07'");
    become("CENTER101");
    EXPECT_EQ(orders(list(ShowStoreSujuForm)), QStringList());
}

TEST_F(MemberVouchers, AreNotPaidByThePaymentOfAnother)
{
    test::asMaker("update member.erp_store_balju set jeonpyo_state = 'C' where balju_idx = 'T08';"
                  "insert into tenant.erp_loan values ('T08', 'Y', '2020-03-05')");
    EXPECT_EQ(test::column(list(ShowStoreBaljuConfirmForm), "GridStoreBalju", "PAYMENT_STATE"),
              QStringList("입고확정"));
}

TEST_F(MemberVouchers, AreChangedByTheMemberAlone)
{
    list(ShowStoreSujuForm).command(Tool::Preview);
    EXPECT_EQ(said(), "통합에서는 지원하지 않습니다.");
    test::asMaker("update member.erp_store_balju set jeonpyo_state = 'Y'");
    Screen& incoming = list(ShowStoreBaljuManageForm);
    EXPECT_FALSE(incoming.tools() & (Tool::New | Tool::Save | Tool::Delete));
    test::doubleClick(incoming, "GridStoreBalju", 0, "STORE_NM");
    EXPECT_EQ(said(), "로그인 변경을 통해 수정이 가능합니다.");
    tick(incoming, {0});
    ordering::orders::repriceOrders(static_cast<ReportScreen&>(incoming));
    EXPECT_TRUE(said().endsWith("|0 건이 적용되었습니다.")) << "nor the own order with the key of a member's";
}

TEST_F(MemberVouchers, AreWrittenToWorkbooks)
{
    const QTemporaryDir folder;
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    tick(list(ShowStoreBaljuManageForm), {0});
    press("BtnExcelReport");
    const auto sheets = office::readWorkbook(
        folder.filePath("Report/매장수주목록_(%1).xlsx").arg(QDate::currentDate().toString(Qt::ISODate)));
    EXPECT_EQ(sheets[0].cell(1, 0) + sheets[0].cell(1, 5), "T08수주확정");
    EXPECT_EQ(sheets[0].cell(4, 1), "가래떡");
    qunsetenv("DAREVODU_FOLDER");
}

TEST_F(StoreVouchers, AreListedOverTheLinesOfTheCurrentOne)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::picture(screen, "TfmStoreSuju");
    EXPECT_EQ(orders(screen), QStringList({"T05", "T04", "T02", "T01"}));
    tenant().exec("delete from erp_store_balju_list where balju_list_idx = 'T022'");
    test::gridOf(screen, "GridStoreBalju").goTo(2);
    EXPECT_EQ(test::column(screen, "GridStoreBaljuList", "JAJE_NAME"), QStringList({"가래떡"}));
}

TEST_F(StoreVouchers, AreOfTheTickedStatesAndKinds)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::find<QCheckBox>(screen, "OptionJeonpyoKind_A")->click();
    test::click(screen, "BtnOpen");
    EXPECT_EQ(orders(screen).size(), 5); // none ticked: every kind
    for (const char* box : {"OptionJeonpyoState_A", "OptionJeonpyoState_B", "OptionJeonpyoState_C"})
        test::find<QCheckBox>(screen, box)->click();
    test::click(screen, "BtnOpen");
    EXPECT_EQ(orders(screen), QStringList());
    EXPECT_EQ(test::gridOf(screen, "GridStoreBaljuList").lineCount(), 0);
}

TEST_F(StoreVouchers, AreThoseOfTheTickedCentres)
{
    Screen& screen = list(ShowStoreSujuForm);
    int searches = 0;
    QObject::connect(static_cast<ReportScreen*>(&screen), &ReportScreen::searched, [&] { ++searches; });
    auto* centres = test::find<QComboBox>(screen, "OptionCenter");
    const auto click = [&](const QString& name) {
        const QModelIndex index = centres->model()->index(centres->findText(name), 0);
        QTest::mouseClick(centres->view()->viewport(), Qt::LeftButton, {},
                          centres->view()->visualRect(index).center());
    };
    centres->showPopup();
    click("용인물류센터");
    click("김포물류센터");
    click("용인물류센터");
    EXPECT_EQ(searches, 0);
    centres->hidePopup();
    EXPECT_EQ(searches, 1);
    EXPECT_EQ(orders(screen), QStringList({"T05"}));
    test::whenDialogOpens([](QWidget& dialog) {
        test::gridOf(dialog, "bsSkinDBGrid1").goTo({{"center_name", "용인물류센터"}});
        test::click(dialog, "BtnOK");
    });
    test::click(screen, "BtnCenterSelect");
    EXPECT_EQ(orders(screen).size(), 4);
}

TEST_F(StoreVouchers, AreThoseOfTheChosenCourse)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::choose(screen, "OptionbaesongCourse", "화요 특별배송");
    EXPECT_EQ(orders(screen), QStringList());
    test::choose(screen, "OptionbaesongCourse", "선택하세요");
    EXPECT_EQ(orders(screen).size(), 4);
}

TEST_F(StoreVouchers, AreShippedOnceConfirmedAndTakenBackOnceShipped)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::gridOf(screen, "GridStoreBalju").goTo(3);
    test::click(screen, "BtnCommand3"); // T01 has not been shipped
    EXPECT_EQ(messages.texts, QStringList({"출고취소 작업이 불가능합니다."}));
    messages.texts.clear();
    test::click(screen, "BtnCommand2");
    EXPECT_EQ(messages.texts, QStringList({"출고확정 작업을 하시겠습니까?"}));
    EXPECT_EQ(state("T01"), "B");
    EXPECT_EQ(test::gridOf(screen, "GridStoreBalju").currentRow()->text("balju_idx"), "T01");

    messages.texts.clear();
    tick(screen, {0, 1, 2, 3}); // received, shipped, confirmed, shipped
    test::click(screen, "BtnCommand4");
    EXPECT_EQ(messages.last(), "출고-수주 취소작업이 2 건이 되었습니다.");
    EXPECT_EQ(state("T05") + state("T04") + state("T02") + state("T01"), "CYAY");
}

TEST_F(StoreVouchers, OpenInTheirEntryDialog)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::gridOf(screen, "GridStoreBalju").goTo({{"balju_idx", "T01"}});
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditJeonPyoCode")->text(), "T01");
        test::find<QDateEdit>(dialog, "EditChulgoDate")->setDate({2020, 3, 6});
        test::click(dialog, "BtnOK");
    });
    screen.command(Tool::Preview);
    EXPECT_EQ(test::gridOf(screen, "GridStoreBalju").currentRow()->text("chulgo_date"), "2020-03-06");
}

using VouchersOfTwoUsers = StoreVouchers;

// Another user is in the middle of a change of T02 when this one ships it.
TEST_F(VouchersOfTwoUsers, EndInOneStateWhenBothMoveThemAtOnce)
{
    login.keepChanges();
    const QString tooLate =
        "상태가 변경되어 작업이 완료하지 못하였습니다.\n새로 고침을 시도후 확인해주십시오.";
    for (const auto& [other, end, message] :
         {std::tuple{"A", "B",
                     QString("출고확정 작업을 하시겠습니까?")}, // an edit: first all of it, then the shipment
          std::tuple{"Y", "Y", tooLate}}) {
        tenant().exec("update erp_store_balju set jeonpyo_state = 'A' where balju_idx = 'T02'");
        Screen& screen = list(ShowStoreSujuForm);
        test::gridOf(screen, "GridStoreBalju").goTo({{"balju_idx", "T02"}});
        std::promise<void> isChanging;
        std::thread otherUser([&, other = other] {
            const auto session = login.database.session();
            db::Transaction change(*session);
            session->exec(R"(update erp_store_balju set jeonpyo_state = :to, note = '고침'
                where balju_idx = 'T02' and jeonpyo_state = 'A')",
                          {{"to", other}});
            isChanging.set_value();
            std::this_thread::sleep_for(std::chrono::milliseconds(200));
            session->exec("update erp_store_balju_list set unit_qty = 7 where balju_idx = 'T02'");
            change.commit();
        });
        isChanging.get_future().wait();
        test::click(screen, "BtnCommand2");
        otherUser.join();
        EXPECT_EQ(state("T02"), end);
        EXPECT_EQ(messages.last(), message);
        EXPECT_EQ(ask("select concat(note, sum(unit_qty)) from erp_store_balju join erp_store_balju_list "
                      "using (balju_idx) where balju_idx = 'T02' group by note"),
                  "고침14");
        close();
    }
}

TEST_F(StoreVouchers, AreNotSavedWhenTheyWereShippedMeanwhile)
{
    Screen& screen = list(ShowStoreSujuForm);
    test::gridOf(screen, "GridStoreBalju").goTo({{"balju_idx", "T01"}});
    test::whenDialogOpens([](QWidget& dialog) {
        tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx = 'T01'");
        test::find<QDateEdit>(dialog, "EditChulgoDate")->setDate({2020, 3, 6});
        test::click(dialog, "BtnOK");
        dialog.close();
    });
    screen.command(Tool::Preview);
    EXPECT_TRUE(said().startsWith("전표가 변경되어"));
    EXPECT_EQ(ask("select chulgo_date::date from erp_store_balju where balju_idx = 'T01'"), "2020-03-04");
}

TEST_F(StoreVouchers, ArePrinted)
{
    Screen& screen = list(ShowStoreSujuForm);
    tick(screen, {2, 3}); // of the same store
    messages.answers = {2};
    const auto preview = test::whenDialogOpens([](QWidget& dialog) { dialog.close(); });
    test::click(screen, "BtnBillList");
    EXPECT_TRUE(preview) << "the user has refused";
    delete preview;
    EXPECT_EQ(pagesOf(screen, "BtnBillList"), 2);
    EXPECT_EQ(pagesOf(screen, "BtnBillListPart"), 2);
    EXPECT_EQ(pagesOf(screen, "BtnBillListSum"), 1);
    EXPECT_EQ(ask("select count(*) from erp_group_temp"), "0");
}

TEST_F(StoreVouchers, AreNotInvoicedAloneForAPeriodWithoutAWord)
{
    Screen& screen = list(ShowStoreSujuForm);
    messages.answers = {2, 2};
    EXPECT_TRUE(press("BtnBillListSum").startsWith("선택된 전표가 없어 현재 전표 1건만"));
    tick(screen, {2, 3});
    EXPECT_EQ(press("BtnBillListSum"), "출력하시겠습니까?");
}

TEST_F(StoreVouchers, AreNotPrintedOnceTheyWereTakenBack)
{
    Screen& screen = list(ShowStoreSujuForm);
    tick(screen, {2, 3});
    tenant().exec("update erp_store_balju set jeonpyo_state = 'Y' where balju_idx = :order",
                  {{"order", orders(screen)[2]}});
    const auto preview = test::whenDialogOpens([](QWidget& dialog) { dialog.close(); });
    test::click(screen, "BtnBillList");
    EXPECT_TRUE(preview) << "somebody else was faster";
    delete preview;
    EXPECT_TRUE(said().contains("상태가 변경되어"));
    EXPECT_EQ(pagesOf(screen, "BtnBillList"), 1) << "the other one";
}

TEST_F(StoreVouchers, AreWrittenToAWorkbookByStore)
{
    const QTemporaryDir folder;
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    Screen& screen = list(ShowStoreSujuForm);
    const auto written = [&] {
        screen.command(Tool::Excel);
        return office::readWorkbook(
            folder.filePath("Report/%1_거래명세서.xlsx").arg(QDate::currentDate().toString(Qt::ISODate)));
    };
    test::gridOf(screen, "GridStoreBalju").goTo(2);
    QList<office::Table> sheets = written();
    ASSERT_EQ(sheets.size(), 1);
    EXPECT_EQ(sheets[0].name, "강남점");
    EXPECT_EQ(sheets[0].rows[2].mid(6),
              QStringList({"국수", "1kg*10", "2", "박스", "20", "kg", "2000", "4000", "400", "4400"}));

    tick(screen, {1, 2, 3}); // one order of another store, two of this one: their prices are no sums
    sheets = written();
    ASSERT_EQ(sheets.size(), 2);
    EXPECT_EQ(sheets[0].rows[2].mid(8, 6), QStringList({"4", "박스", "40", "kg", "0", "8000"}));
    EXPECT_EQ(sheets[1].name, "분당점");
    qunsetenv("DAREVODU_FOLDER");
}

TEST_F(StoreVouchers, AreLookedForInThePeriodThatTheUserPrefers)
{
    ShowStoreSujuForm();
    Screen& screen = *Workspace::instance().screens().last();
    const auto shipped = [&] { return test::find<QDateEdit>(screen, "ChulgoEndDate")->date(); };
    EXPECT_FALSE(test::find<QCheckBox>(screen, "OptionBaljuDate")->isChecked());
    EXPECT_EQ(shipped(), QDate::currentDate().addDays(7));
    test::whenDialogOpens([](QWidget& dialog) {
        test::picture(dialog, "TfmOptionSetupDate");
        test::find<QSpinBox>(dialog, "OptionEndDate")->setValue(3);
        test::click(dialog, "BtnOK");
    });
    test::click(screen, "BtnChulgoDateSetup");
    EXPECT_EQ(messages.last(), "설정값을 지금 적용하시겠습니까?");
    EXPECT_EQ(shipped(), QDate::currentDate().addDays(3));
}
