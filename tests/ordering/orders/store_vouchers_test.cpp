#include "order_road.h"

#include "common/options.h"
#include "common/ordering/vouchers.h"
#include "ordering/orders/order_actions.h"
#include "ordering/orders/U_BaljuJeonpyoAdd.h"
#include "ordering/shipments/screens.h"
#include "platform/print/preview.h"
#include "support/sheet.h"

#include <future>
#include <QAbstractItemView>
#include <QComboBox>
#include <QSpinBox>
#include <QTabWidget>
#include <QTest>
#include <thread>

// Vouchers of a week in which nothing else happened.
class StoreVouchers : public test::OneScreen<> {
  protected:
    StoreVouchers()
    {
        tenant().script(R"(
            insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, release_unit, weight_unit, standard_type)
            select f, code, name, '박스', 'kg', '1kg*10'
            from (values ('F11062000001'), ('F24010200001')) f (f),
                 (values ('Z0001', '가래떡'), ('Z0002', '국수')) m (code, name);

            create function pg_temp.voucher(code text, store integer, state text, kind text, note text) returns void
            language sql as $$
                insert into erp_store_balju
                    (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, center_code,
                     money_sum, tax_sum, total_sum, note, reg_id, upd_id, reg_date, upd_date)
                select code, code, s.store_idx, state, kind, '2020-03-02 10:30', '2020-03-04', e.erp_controlcenter_idx,
                       5000, 500, 5500, voucher.note, u.us_idx, u.us_idx, '2020-03-02 10:30', '2020-03-02 10:30'
                from directory.ecm_store_info s
                join directory.edm_store_erp e on e.erp_store_idx = s.store_idx, directory.erp_user u
                where s.store_idx = 'I240102' || lpad(store::text, 5, '0') and u.us_code = 'HEAD';
                insert into erp_store_balju_list
                    (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, money_sum, tax_sum,
                     total_sum)
                select code || i, code, 'Z000' || i, 'R', i, i * 10, 1000 * i, 1000 * i * i, 100 * i * i, 1100 * i * i
                from generate_series(1, 2) i
            $$;
            select pg_temp.voucher('T01', 1, 'A', 'A', '문 앞에 놓아 주세요'), pg_temp.voucher('T02', 1, 'A', 'A', null),
                   pg_temp.voucher('T03', 2, 'A', 'B', null), pg_temp.voucher('T04', 3, 'B', 'A', null),
                   pg_temp.voucher('T05', 6, 'C', 'A', null), pg_temp.voucher('T06', 6, 'Y', 'A', null),
                   pg_temp.voucher('T07', 9, 'A', 'A', null), pg_temp.voucher('T08', 11, 'A', 'A', null);

            insert into erp_store_banpum
                (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, center_code)
            select replace(balju_idx, 'T', 'R'), replace(balju_idx, 'T', 'R'), store_idx,
                   case balju_idx when 'T01' then 'N' else 'A' end, 'A', balju_date, center_code
            from erp_store_balju where balju_idx in ('T01', 'T02');
            insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, jaje_qty)
            select balju_idx, balju_idx, 'Z0001', 3 from erp_store_banpum where balju_idx in ('R01', 'R02'))");
    }

    Screen& open(void (*show)())
    {
        Screen& screen = openBeside(show);
        for (auto* edit : screen.findChildren<QDateEdit*>())
            edit->setDate(edit->objectName().contains("nd") ? QDate(2020, 3, 8) : QDate(2020, 3, 1));
        return screen;
    }
    Screen& list(void (*show)())
    {
        Screen& screen = open(show);
        test::click(screen, "BtnOpen");
        return screen;
    }
    static QStringList orders(const Screen& screen)
    {
        return test::column(screen, "GridStoreBalju", "BALJU_IDX");
    }
    static QStringList reported(const Screen& screen)
    {
        QStringList vouchers = test::column(screen, "AdvStringGrid8", "JEONPYO_CODE");
        vouchers.removeAll("");
        return vouchers;
    }
    static QString state(const QString& code)
    {
        return readVoucherState({.table = "erp_store_balju", .code = code});
    }
    static void tick(Screen& screen, const QList<int>& lines)
    {
        for (const int line : lines)
            test::gridOf(screen, "GridStoreBalju").model().tick(line, true);
    }
    // What the preview shows that the button opens.
    static print::Document paperOf(const Screen& screen, const char* button)
    {
        print::Document paper;
        test::whenDialogOpens([&](QWidget& dialog) {
            paper = static_cast<print::Preview&>(dialog).view().document();
            dialog.close();
        });
        test::click(screen, button);
        return paper;
    }
    static int pagesOf(const Screen& screen, const char* button)
    {
        return paperOf(screen, button).pageCount();
    }
};

TEST_F(StoreVouchers, AreReportedWithTheSumsOfEach)
{
    Screen& screen = list(ShowOrderPresentConditionForm);
    const auto column = [&](const char* field) { return test::column(screen, "AdvStringGrid8", field); };
    EXPECT_EQ(column("BALJU_DATE"), QStringList({"2020-03-02", "", "소 계", "2020-03-02", "", "소 계"}));
    EXPECT_EQ(column("JAJE_NAME"), QStringList({"가래떡", "국수", "", "가래떡", "국수", ""}));
    EXPECT_EQ(column("TOTAL_SUM"), QStringList({"1,100", "4,400", "5,500", "1,100", "4,400", "5,500"}));
    const grid::Model& model = test::gridOf(screen, "AdvStringGrid8").model();
    EXPECT_EQ(model.footerText(model.columnOf("TOTAL_SUM")), "11,000");

    test::choose(screen, "optionJeonpyoKind", "기타출고");
    EXPECT_EQ(reported(screen), QStringList({"T01", "T02"})); // until the next search
    test::click(screen, "BtnOpen");
    EXPECT_EQ(reported(screen), QStringList({"T03"}));
}

TEST_F(StoreVouchers, AreReportedInTheirStates)
{
    EXPECT_EQ(reported(list(ShowChulgoPresentConditionForm)), QStringList({"T04", "T05"}));

    Screen& returns = list(ShowBanpumPresentConditionForm);
    EXPECT_EQ(reported(returns), QStringList({"R01", "R02"}));
    test::choose(returns, "optionJeonpyoState", "반품확정");
    test::click(returns, "BtnOpen");
    EXPECT_EQ(reported(returns), QStringList({"R02"}));
    test::click(returns, "btnReset");
    EXPECT_EQ(test::find<QComboBox>(returns, "optionJeonpyoState")->currentText(), "선택하세요");
}

// Only the store's own vouchers, and only those on which the centre stands.
TEST_F(StoreVouchers, AreShownToTheirOwners)
{
    become("STORE1");
    EXPECT_EQ(reported(list(ShowOrderPresentConditionForm)), QStringList({"T01", "T02"}));
    ShowStoreSujuForm();
    EXPECT_EQ(messages.last(), "권한이 없습니다.");

    tenant().exec("update directory.edm_store_erp set erp_use = 'N'");
    ShowStoreBaljuManageForm();
    EXPECT_TRUE(messages.last().startsWith("ERP 사용권한이 없습니다."));

    become("CENTER1");
    Screen& screen = list(ShowStoreSujuForm);
    EXPECT_EQ(orders(screen), QStringList({"T04", "T02", "T01"}));
    EXPECT_FALSE(screen.findChild<QWidget*>("BtnBillListSum")) << "it shows amounts";

    become("HEADBRAND");
    EXPECT_EQ(orders(list(ShowStoreSujuForm)), QStringList({"T05"}));
    TByteLogin::instance().LoginType = ltVendor;
    said();
    for (const auto show : {ShowStoreBaljuManageForm, ShowStoreSujuForm, ShowStoreBaljuConfirmForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
}

// One member keeps its vouchers beside the master's, the other in a schema of its own.
TEST_F(StoreVouchers, OfMembersAreReadAndMovedByTheGroupMaster)
{
    test::giveMemberOwnSchema(login.database);
    const auto admin = login.database.owner();
    admin->script(R"(
        insert into tenant.erp_store_balju select * from member.erp_store_balju where balju_idx = 'T08';
        update tenant.erp_store_balju set jeonpyo_state = 'N' where balju_idx = 'T08'; -- another with the same key
        insert into tenant.erp_store_balju_list select * from member.erp_store_balju_list where balju_idx = 'T08';
        update tenant.erp_store_balju_list set buy_price1 = 1 where balju_idx = 'T08';
        update tenant.ecm_jaje_master set buy_price1 = 2 where jaje_code like 'Z%';
        update member.erp_store_balju set note = '옆문' where balju_idx = 'T08';
        insert into member.erp_store_balju
        select m.* from member.erp_store_balju o, jsonb_populate_record(o, '{"balju_idx": "T07", "jeonpyo_code": "T07",
                                                                             "balju_date": "2019-03-02", "chulgo_date": "2019-03-04"}') m
        where o.balju_idx = 'T08')");

    become("GROUP");
    Screen& report = list(ShowOrderPresentConditionForm);
    EXPECT_EQ(reported(report), QStringList({"T07", "T08"}));
    EXPECT_EQ(
        ask("select count(*) > 0 from ecm_franchise_group g, "
            "statement_lines(1, 'T08', g.master_franchise_idx, g.franchise_idx) where dbuser_id = 'member'"),
        "t")
        << "its statement can be printed";
    test::choose(report, "OptionFranchise", "아름드리푸드");
    EXPECT_EQ(reported(report), QStringList({"T08"}));
    const auto* brands = test::find<QComboBox>(report, "OptionBrand");
    EXPECT_EQ(brands->count(), 2);
    EXPECT_EQ(brands->itemText(1), "아름드리찜닭");

    Screen& screen = list(ShowStoreSujuForm);
    test::picture(screen, "TfmStoreSuju-group");
    EXPECT_EQ(orders(screen), QStringList({"T08", "T07"}));
    EXPECT_EQ(test::gridOf(screen, "GridStoreBaljuList").lineCount(), 2);
    test::gridOf(screen, "GridStoreBalju").goTo(1);
    EXPECT_EQ(pagesOf(screen, "BtnBillListSum"), 1) << "another member has an order with the same key";
    tick(screen, {0, 1});
    const QString paper = test::drawn(paperOf(screen, "BtnBillList"), 0);
    EXPECT_TRUE(paper.contains("|메 모|옆문|"));
    EXPECT_TRUE(paper.contains(
        "|상 호|대구동성로점|주 소|대구광역시 중구 아람길 9 1층|공 급 자|사업자 번호|999-88-00004|상 호|"
        "아름드리푸드|대 표 자|임은준|"))
        << "the member supplies";
    EXPECT_EQ(pagesOf(screen, "BtnBillListPart"), 2);
    const print::Document invoices = paperOf(screen, "BtnBillListSum");
    ASSERT_EQ(invoices.pageCount(), 2);
    for (const auto& [page, member, store] :
         {std::tuple(0, "가온들푸드", "대전둔산점"), {1, "아름드리푸드", "대구동성로점"}}) {
        const QString text = test::drawn(invoices, page);
        EXPECT_TRUE(text.contains(QString("|업 태|%1|성 명|").arg(member)) &&
                    text.contains(QString("|업 태|%1|성 명|").arg(store)) &&
                    text.contains("|외상미수금|5,500|"))
            << member << qPrintable(text);
    }
    test::click(screen, "BtnCommand2");
    EXPECT_EQ(messages.last(), "2 건이 확정되었습니다.");
    const auto stateOfMember = [&] {
        return admin->value("select jeonpyo_state from member.erp_store_balju where balju_idx = 'T08'");
    };
    EXPECT_EQ(stateOfMember(), "B");
    EXPECT_EQ(state("T08") + state("T07"), "NB");

    const QTemporaryDir folder;
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    admin->exec("update member.erp_store_balju set jeonpyo_state = 'Y'");
    screen.command(Tool::Preview);
    EXPECT_EQ(messages.last(), "통합에서는 지원하지 않습니다.");
    Screen& incoming = list(ShowStoreBaljuManageForm);
    EXPECT_FALSE(incoming.tools() & (Tool::New | Tool::Save | Tool::Delete));
    tick(incoming, {0});
    ordering::orders::repriceOrders(static_cast<ReportScreen&>(incoming));
    EXPECT_EQ(messages.last(), "0 건이 적용되었습니다.") << "nor the own order with the key of a member's";
    tick(incoming, {0});
    test::click(incoming, "BtnCommand2");
    EXPECT_EQ(stateOfMember(), "A");
    test::click(incoming, "BtnExcelReport");
    const auto sheets = office::readWorkbook(
        folder.filePath("Report/매장수주목록_(%1).xlsx").arg(QDate::currentDate().toString(Qt::ISODate)));
    EXPECT_EQ(sheets[0].cell(1, 0) + sheets[0].cell(1, 5), "T08수주확정");
    test::doubleClick(incoming, "GridStoreBalju", 0, "STORE_NM");
    EXPECT_EQ(messages.last(), "로그인 변경을 통해 수정이 가능합니다.");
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
    test::choose(screen, "OptionbaesongCourse", "화요 특별배송");
    EXPECT_EQ(orders(screen), QStringList());
    test::choose(screen, "OptionbaesongCourse", "선택하세요");

    test::whenDialogOpens([](QWidget& dialog) {
        test::gridOf(dialog, "bsSkinDBGrid1").goTo({{"center_name", "용인물류센터"}});
        test::click(dialog, "BtnOK");
    });
    test::click(screen, "BtnCenterSelect");
    EXPECT_EQ(orders(screen).size(), 4);
}

TEST_F(StoreVouchers, MoveFromStateToState)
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

// Another user is in the middle of a change of T02 when this one ships it.
TEST_F(StoreVouchers, EndInOneStateWhenTwoUsersMoveThemAtOnce)
{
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
    // Whoever still edits what has been shipped is refused before the first line is written.
    EXPECT_FALSE(moveVoucher({.table = "erp_store_balju", .code = "T04"}, "A", "A"));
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

TEST_F(StoreVouchers, AreExportedAlsoWhenThereAreNone)
{
    const QTemporaryDir folder;
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    Screen& screen = open(ShowBanpumPresentConditionForm);
    screen.command(Tool::Excel);
    const auto sheets =
        office::readWorkbook(folder.filePath("Excel/매장별반품현황(2020-03-01~2020-03-08).xlsx"));
    EXPECT_EQ(sheets[0].name, "2020-03-01~2020-03-08");
    EXPECT_EQ(sheets[0].rows[0].first(), "반품등록일자");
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

TEST_F(StoreVouchers, AreMergedIntoARegularOrder)
{
    tenant().script(R"(
        update erp_store_balju set jeonpyo_kind = 'B' where balju_idx = 'T01';
        select pg_temp.voucher('T10', 3, 'A', 'B', null), pg_temp.voucher('T11', 3, 'A', 'B', null); -- none is regular
        insert into ecm_controlcenter (franchise_idx, center_code) values ('FX', '001'))");
    StoreBrandSelectOption.set(0); // whatever the franchise says
    const auto merge = [](const char* id) {
        const QString user = ask("select us_idx from directory.erp_user where us_code = :id", {{"id", id}});
        return ask("call sp_balju_group_add('F11062000001', '2020-03-04', :user)", {{"user", user}});
    };
    const auto store = login.database.session();
    db::Transaction saving(*store); // holds up nobody
    store->exec("insert into erp_store_balju (balju_idx) values ('NEW')");
    tenant().exec("set lock_timeout = '5s'");
    const auto others = [] {
        return ask("select sum(hashtext(o::text)) from erp_store_balju o where balju_idx not in "
                   "('T01', 'T02', 'T10', 'T11')");
    };
    const QString before = others();
    EXPECT_EQ(merge("HEADSTORE"), "1");
    EXPECT_EQ(state("T01"), "A") << "not a store of this user";
    EXPECT_EQ(merge("HEAD"), "1");
    EXPECT_EQ(state("T01") + state("T11"), "");
    EXPECT_EQ(state("T02") + state("T10"), "AA");
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', balju_idx, lines), ', ' order by balju_idx) "
                  "from (select balju_idx, count(*) as lines from erp_store_balju_list where "
                  "balju_idx like 'T%' group by 1) l"),
              "T02 4, T03 2, T04 2, T05 2, T06 2, T07 2, T08 2, T10 4");
    EXPECT_EQ(ask("select string_agg(balju_list_idx, ' ' order by balju_list_idx) from "
                  "erp_store_balju_list_add_his"),
              "T011 T012 T021 T022 T101 T102 T111 T112")
        << "as they were, once each";
    EXPECT_EQ(others(), before);
    EXPECT_EQ(merge("HEAD"), "0");
}

TEST_F(StoreVouchers, OfOneStoreCentreAndShipDateAreMergedOnce)
{
    // Beside T01 and T02: goods taken back, another centre, a paid one, another day, one that isn't
    // confirmed.
    tenant().script(R"(
        select pg_temp.voucher('T1' || i, 1, 'A', 'A', null) from generate_series(1, 4) i;
        select pg_temp.voucher('T16', 1, 'Y', 'A', null);
        update erp_store_balju_list set unit_qty = -1 where balju_list_idx = 'T111';
        update erp_store_balju set center_code = '002' where balju_idx = 'T12';
        update erp_store_balju set note = '벨 두 번' where balju_idx = 'T02';
        update erp_store_balju set ipgo_date = '2020-03-03' where balju_idx = 'T01'; -- by mistake
        update erp_store_balju set upd_date = '2020-03-03 09:00' where balju_idx = 'T01';
        insert into erp_loan values ('T13', 'Y', '2020-03-02');
        update erp_store_balju set chulgo_date = '2020-03-05' where balju_idx = 'T14';
        insert into erp_store_balju_royalty (r_idx, balju_idx) values ('1', 'T02'), ('2', 'T13'))");
    const auto merged = [] {
        return ask(R"(
            select concat_ws(' ', o.note, o.money_sum::float, o.tax_sum::float, o.total_sum::float, count(*),
                             (select string_agg(r_idx, ',') from erp_store_balju_royalty r where r.balju_idx = 'T01'),
                             o.ipgo_date::date)
            from erp_store_balju o join erp_store_balju_list using (balju_idx) where balju_idx = 'T01' group by balju_idx)");
    };
    tenant().script(R"(
        insert into erp_store_balju_add_his (group_temp_idx, balju_idx, store_idx) values ('0', 'T0', 'I24010200001');
        insert into erp_store_balju_list_add_his (group_temp_idx, balju_idx, jaje_code) values ('0', 'T0', 'Z0001'))");
    StoreBrandSelectOption.set(0);
    become("HEADSTORE");
    test::whenDialogOpens([](QWidget& dialog) {
        test::find<QDateEdit>(dialog, "ChulgoDate")->setDate({2020, 3, 4});
        test::click(*test::find(dialog, "TabWork"), "BtnOpen");
        EXPECT_EQ(test::gridOf(dialog, "GridDB").lineCount(), 0) << "not a store of this user";
        dialog.findChild<QTabWidget*>()->setCurrentIndex(1);
        test::click(*test::find(dialog, "TabHistory"), "BtnOpen");
        EXPECT_EQ(test::gridOf(dialog, "GridWork").lineCount(), 0);
        test::click(dialog, "BtnClose");
    });
    ShowOrderSlipAdd(nullptr);
    become("HEAD");
    Screen& screen = list(ShowStoreSujuForm);
    const qsizetype before = orders(screen).size();
    const QString seenGroup = ask("select group_idx from erp_store_balju where balju_idx = 'T01'");
    const auto candidates = [](QWidget& dialog) {
        test::click(*test::find(dialog, "TabWork"), "BtnOpen");
        return test::column(dialog, "GridDB", "BALJU_IDX");
    };
    test::whenDialogOpens([&](QWidget& dialog) {
        test::click(dialog, "BtnApply");
        EXPECT_EQ(messages.last(), "적용할 데이터가 없습니다.");
        test::find<QDateEdit>(dialog, "ChulgoDate")->setDate({2020, 3, 4});
        EXPECT_EQ(candidates(dialog), QStringList({"T01", "T02"}));
        EXPECT_EQ(line(dialog, "GridDB"),
                  "1|T01|강남점|용인물류센터|2020-03-02 10:30:00|2020-03-04|2|5,000|500|5,500");
        EXPECT_EQ(sums(dialog, "GridDB"), "10,000|1,000|11,000");
        test::picture(dialog, "TfmBaljuJeonpyoAdd");

        // An error in the middle leaves everything as it was.
        const auto owner = login.database.owner();
        owner->exec(
            "alter table tenant.erp_store_balju add constraint small check (total_sum < 11000) not valid");
        test::click(dialog, "BtnApply");
        EXPECT_EQ(messages.last(), "작업에 실패하였습니다.");
        EXPECT_EQ(merged(), "문 앞에 놓아 주세요 5000 500 5500 2 2020-03-03");
        owner->exec("alter table tenant.erp_store_balju drop constraint small");

        messages.answers = {2};
        test::click(dialog, "BtnApply");
        EXPECT_EQ(messages.last(), "발주전표 작업을 하시겠습니까?");
        test::click(dialog, "BtnApply");
        EXPECT_EQ(messages.last(), "적용작업이 완료되었습니다.");
        EXPECT_EQ(merged(), "문 앞에 놓아 주세요 / 벨 두 번 10000 1000 11000 4 1");
        tenant().exec("select pg_temp.voucher('T15', 1, 'A', 'A', null)");
        EXPECT_EQ(candidates(dialog), QStringList()) << "the merged order is not merged again";

        dialog.findChild<QTabWidget*>()->setCurrentIndex(1);
        test::click(*test::find(dialog, "TabHistory"), "BtnOpen");
        EXPECT_EQ(test::column(dialog, "GridWork", "CNT"), QStringList({"2", "1"}));
        test::doubleClick(dialog, "GridWork", 0);
        EXPECT_EQ(test::column(dialog, "GridList", "BALJU_IDX"), QStringList({"T01", "T01", "T02", "T02"}));
        EXPECT_EQ(line(dialog, "GridList"), "강남점|T01|2020-03-02 10:30:00|2020-03-04|2020-03-02 "
                                            "10:30:00|2020-03-03 09:00:00|가래떡|1|1,000|100|1,100");
        EXPECT_EQ(test::column(dialog, "GridList", "JAJE_NAME"),
                  QStringList({"가래떡", "국수", "가래떡", "국수"}));
        EXPECT_EQ(sums(dialog, "GridList"), "10,000|1,000|11,000");
        test::picture(dialog, "TfmBaljuJeonpyoAdd-history");
        test::click(dialog, "BtnClose");
    });
    test::click(screen, "BtnJeonpyoAdd");
    EXPECT_EQ(orders(screen).size(), before) << "T02 has gone, T15 has come: the list was read again";
    EXPECT_FALSE(orders(screen).contains("T02"));
    EXPECT_NE(ask("select group_idx from erp_store_balju where balju_idx = 'T01'"), seenGroup)
        << "whoever edits the order as it was can't save it";
}
