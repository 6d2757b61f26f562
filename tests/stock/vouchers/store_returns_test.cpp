#include "stock/vouchers/screens.h"

#include "common/options.h"
#include "fixture.h"
#include "platform/print/preview.h"
#include "platform/ui/tick_combo.h"
#include "support/chain.h"
#include "support/narrowing.h"
#include "support/sheet.h"

#include <QDialog>

using test::cell, test::click, test::column;

class StoreReturns : public VoucherTest {
  protected:
    // One box of 돼지 앞다리살, 10 kg at 74,000.
    static void add(const QString& key, int store, const QString& state,
                    const QString& table = "erp_store_banpum")
    {
        const db::Params voucher{{"key", key}, {"store", QString("I240102%1").arg(store, 5, 10, QChar('0'))}};
        tenant().exec(
            R"(
            insert into :table (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date,
                                center_code, money_sum, tax_sum, total_sum, reg_id, upd_id)
            select :key, :key, :store, :state, 'A', localtimestamp, current_date, erp_controlcenter_idx, 74000, 0, 74000, :user, :user
            from directory.edm_store_erp where erp_store_idx = :store)",
            voucher + db::Params{{"table", db::Name(table)}, {"state", state}, {"user", GetLoginUserIdx()}});
        tenant().exec(R"(
            insert into :table (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                                money_sum, tax_sum, total_sum)
            values (:key, :key, case when :store > 'I24010200008' then '20001' else '10001' end, 'R', 1, 10, 74000, '1',
                    74000, 0, 74000))",
                      voucher + db::Params{{"table", db::Name(table + "_list")}});
    }
    static QStringList listed(const Screen& screen) { return column(screen, "DBAdvGrid1", "balju_idx"); }
    // The stock of the centres, that of 강남역점, and its debt.
    static QList<db::Decimal> balances()
    {
        return {stock(), stock("'store', 'I24010200002'"),
                number("select receivable('I24010200002', null, current_date + 9)")};
    }
};

TEST_F(StoreReturns, AConfirmationMovesStockAndDebt)
{
    add("R1", 2, "Y");
    add("D1", 2, "Y", "erp_store_disuse");
    const QList<db::Decimal> before = balances();
    ReportScreen& returns = open(ShowStoreBanpumSForm);
    EXPECT_TRUE(isPicked(returns, "DBAdvGrid3", "release_price"));
    click(returns, "BtnCommand2");
    EXPECT_TRUE(returns.grid().hasFocus()); // Enter moves no other voucher
    EXPECT_EQ(balances(), QList({before[0] + 10, before[1] - 10, before[2] - 74000}));
    EXPECT_EQ(ask("select confirm_date = ipgo_date::date from erp_store_banpum"), "t");
    EXPECT_FALSE(isTyped(returns.grid(1), "unit_qty"));
    EXPECT_FALSE(test::find(returns, "BtnBanpumListDelete")->isEnabled());
    EXPECT_FALSE(returns.findChild<QWidget*>("BtnAutoLogin")) << "of groups";
    click(returns, "BtnCommand3");
    EXPECT_EQ(balances(), before);

    ReportScreen& disposals = open(ShowStoreDisuseForm);
    for (const char* field : {"unit_qty", "jaje_name"})
        EXPECT_FALSE(isTyped(disposals.grid(1), field)) << field;
    EXPECT_FALSE(disposals.findChild<QWidget*>("BtnBillList")) << "there are papers of returns only";
    click(disposals, "BtnCommand2");
    EXPECT_EQ(balances(), QList({before[0], before[1] - 10, before[2]}));
}

TEST_F(StoreReturns, AStoreChangesAndDeletesOnlyWhatItHasNotHandedIn)
{
    add("R1", 1, "N");
    add("R2", 2, "N");
    tenant().exec("update erp_store_banpum set jeonpyo_kind = 'N'"); // begun by the store
    become("STORE1");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    EXPECT_EQ(listed(screen), QStringList({"R1"}));
    EXPECT_FALSE(isTyped(screen.grid(1), "jaje_name"));
    enter(screen.grid(1), 0, "unit_qty", "3");
    enter(screen.grid(1), 0, "unit_qty", "-5");
    EXPECT_EQ(cell(screen, "DBAdvGrid1", 0, "total_sum"), "222,000");
    click(screen, "BtnCommand2");
    EXPECT_EQ(ask("select jeonpyo_state from erp_store_banpum where balju_idx = 'R1'"),
              "Y"); // head office's turn
    command(screen, Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제할 수 없는 상태입니다.");
    click(screen, "BtnCommand3");
    const QByteArray move = "update erp_store_banpum set jeonpyo_state = '%' where balju_idx = 'R1'";
    tenant().exec(QByteArray(move).replace('%', 'Y')); // on another computer, and the list doesn't show it
    command(screen, Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제할 수 없는 상태입니다.");
    EXPECT_EQ(listed(screen), QStringList({"R1"}));
    tenant().exec(QByteArray(move).replace('%', 'N'));
    command(screen, Tool::Refresh);
    command(screen, Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제가 성공하였습니다.");
    EXPECT_EQ(ask("select string_agg(balju_idx, ' ') from erp_store_banpum_list"), "R2");
    EXPECT_EQ(ask("select concat_ws(' ', balju_idx, trim_scale(total_sum)) from erp_store_banpum"),
              "R2 74000");

    add("D1", 1, "Y", "erp_store_disuse");
    click(open(ShowStoreDisuseForm), "BtnCommand2");
    EXPECT_EQ(ask("select jeonpyo_state from erp_store_disuse"), "A");
}

TEST_F(StoreReturns, HeadOfficeTypesANewVoucher)
{
    test::asMaker(
        "update directory.edm_store_erp set chulgodanga_type = '3' where erp_store_idx = 'I24010200002';"
        "update ecm_jaje_master set release_price3 = 30000 where jaje_name = '냉면육수'");
    BaljuFormTypeFranchiseOption.set(2);
    become("CENTER1");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    test::type(screen, "OptionStore", "강남역");
    click(screen, "BtnCommand1");
    auto& lines = static_cast<LiveGrid&>(screen.grid(1));
    ASSERT_TRUE(lines.append());
    enter(lines, 0, "jaje_name", "냉면육수");
    EXPECT_EQ(ask("select concat_ws(' ', store_idx, center_code, jeonpyo_state, jeonpyo_kind, chulgo_date, "
                  "balju_date::date, reg_id, upd_id) from erp_store_banpum"),
              "I24010200002 001 Y A " + today + ' ' + today + ' ' + GetLoginUserIdx() + ' ' +
                  GetLoginUserIdx());
    for (const char* material : {"깐마늘", "냉면육수"}) // another, and back
        enter(lines, 0, "jaje_name", material);
    EXPECT_EQ(ask("select concat_ws(' ', money_sum::integer, total_sum::integer) from erp_store_banpum"),
              "27273 30000");
}

TEST_F(StoreReturns, AStoreEntersANewOneInTheDialog)
{
    become("STORE1");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    test::whenDialogOpens([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& picker) {
            grid::Grid& offered = test::gridOf(picker);
            enter(offered, offered.model().find({{"jaje_name", "깐마늘"}}), "unit_qty", "1");
            click(picker, "BtnSave");
            click(picker, "BtnClose");
        });
        click(dialog, "BtnInsert");
        click(dialog, "BtnOK");
        if (dialog.isVisible()) click(dialog, "BtnCancel");
    });
    click(screen, "BtnCommand1");
    EXPECT_EQ(column(screen, "DBAdvGrid3", "jaje_name"), QStringList({"깐마늘"}))
        << qPrintable(messages.last());
}

TEST_F(StoreReturns, OpenInTheEntryDialogAndOnPaper)
{
    add("R1", 2, "Y");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    int opened = 0;
    test::whenDialogOpens([&](QWidget& dialog) {
        opened += dialog.findChild<grid::Grid*>()->lineCount();
        static_cast<QDialog&>(dialog).done(0);
    });
    command(screen, Tool::Save);
    const auto paper = test::whenDialogOpens([&](QWidget& dialog) {
        auto& preview = static_cast<print::Preview&>(dialog);
        opened += test::texts(preview.view().document(), 0).join(' ').contains("앞다리살");
        preview.reject();
    });
    messages.answers = {0};
    click(screen, "BtnBillList");
    ASSERT_TRUE(paper && paper->isActive()) << "it was declined";
    click(screen, "BtnBillList");
    EXPECT_EQ(opened, 2);
}

TEST_F(StoreReturns, TheDialogKeepsWhatAColleagueHasTypedMeanwhile)
{
    add("R1", 2, "Y");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    test::whenDialogOpens([&](QWidget& dialog) {
        enter(screen.grid(1), 0, "unit_qty", "4");
        click(dialog, "BtnOK");
        EXPECT_TRUE(messages.last().startsWith("전표가 변경되어"));
        if (dialog.isVisible()) click(dialog, "BtnCancel");
    });
    command(screen, Tool::Save);
    EXPECT_EQ(number("select unit_qty from erp_store_banpum_list"), 4);
}

TEST_F(StoreReturns, EachLoginSeesItsStores)
{
    for (const int store : {1, 2, 3, 4, 6, 8, 9})
        add("R" + QString::number(store), store, "Y");
    tenant().exec(
        "update erp_store_banpum set balju_date = current_date - 8 where balju_idx = 'R8'"); // not listed
    tenant().exec("update erp_store_banpum set (center_code, balju_date) = (null, current_date - 7) "
                  "where balju_idx in ('R3', 'R9')"); // old ones
    add("S1", 2, "Y");
    tenant().exec(
        "update erp_store_banpum set jeonpyo_kind = 'N' where balju_idx = 'S1'"); // only the store's
    tenant().exec(R"(
        update erp_store_banpum
        set upd_id = (select us_idx from directory.erp_user where us_code = 'CENTER1'), upd_date = current_date,
            reg_date = current_date - 1, note = '파손', money_sum = 67000, tax_sum = 7000)");
    tenant().exec("update erp_store_banpum set (reg_id, upd_id) = (null, null) where balju_idx = 'R4'");
    tenant().exec("update erp_store_banpum_list set money_sum = 67000, tax_sum = 7000");
    EXPECT_EQ(test::filtersOf(open(ShowStoreBanpumSForm)),
              "누리봄에프앤비|매장 전체|반품 상태 반품등록,반품확정|-7~0|0~7");
    EXPECT_EQ(listed(*screen), QStringList({"R6", "R4", "R3", "R2", "R1"}));
    const QString yesterday = QDate::currentDate().addDays(-1).toString(Qt::ISODate);
    EXPECT_EQ(test::captioned(*screen, "DBAdvGrid1", 3).section('|', 2),
              "매장명 강남역점|관할센터 용인물류센터|반품확정일자 " + today +
                  "|전표상태 반품등록|수주금액 67,000|수주세액 7,000|수주합계 74,000|설명 파손|등록자 "
                  "김하늘|등록일 " +
                  yesterday + " 00:00:00|수정자 용인물류센터|수정일 " + today + " 00:00:00");
    EXPECT_EQ(test::captioned(*screen, "DBAdvGrid1", -1),
              "수주금액 335,000|수주세액 35,000|수주합계 370,000");
    EXPECT_EQ(
        test::captioned(*screen, "DBAdvGrid3", 0),
        "자재명 돼지 앞다리살|수량 1|단위 박스|규격 1kg*10|단가 74,000|금액 67,000|부가세 7,000|합계 74,000");
    test::expectNarrowing(*screen, {{"OptionStore", "강남역점", "balju_idx", {"R2"}}});
    test::find<ui::TickCombo>(*screen, "OptionCenter")->setTicked({"002"});
    screen->search();
    EXPECT_EQ(listed(*screen), QStringList{"R6"});
    tenant().exec("update erp_store_banpum set chulgo_date = current_date + 8 where balju_idx <> 'R4'");
    open(ShowStoreBanpumSForm);
    click(*screen, "OptionIpgoDate");
    screen->search();
    EXPECT_EQ(listed(*screen), QStringList{"R4"});
    become("CENTER2");
    EXPECT_EQ(listed(open(ShowStoreBanpumSForm)), QStringList({"R6"}));
    for (const char* list : {"DBAdvGrid1", "DBAdvGrid3"})
        for (const char* field : {"money_sum", "tax_sum", "total_sum"})
            EXPECT_EQ(cell(*screen, list, 0, field), "0") << "no centre's business";
    become("HEADSTORE");
    EXPECT_EQ(listed(open(ShowStoreBanpumSForm)).join(' '), ask(R"(
        select string_agg(balju_idx, ' ' order by balju_idx desc) from erp_store_banpum
        where balju_idx not in ('R8', 'S1') and store_idx in (select store_idx from store_scope('I24010220003')))"));
}

TEST_F(StoreReturns, TheMasterOfAGroupConfirmsButDoesNotEdit)
{
    add("R1", 9, "Y");
    add("R2", 11, "Y");
    test::giveMemberOwnSchema(login.database);
    test::asMaker("update member.erp_store_banpum set balju_idx = 'R1';" // each schema counts by itself
                  "update member.erp_store_banpum_list set balju_idx = 'R1'");
    become("GROUP");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    EXPECT_EQ(screen.grid(1).lineCount(), 1);
    EXPECT_EQ(cell(screen, "DBAdvGrid3", 0, "jaje_name"), "돼지 앞다리살");
    EXPECT_FALSE(isTyped(screen.grid(1), "unit_qty"));
    test::doubleClick(screen, "DBAdvGrid1", 0, "store_nm");
    EXPECT_EQ(messages.last(), "로그인 변경을 통해 수정이 가능합니다.");
    for (const int line : {0, 1})
        screen.grid().model().tick(line, true);
    click(screen, "BtnCommand2");
    EXPECT_EQ(messages.last(), "2 건이 확정되었습니다.");
    EXPECT_EQ(ask("select jeonpyo_state from erp_store_banpum_all where home = 'member'"), "A");
}

TEST_F(StoreReturns, AreWrittenToFourWorkbooks)
{
    add("R1", 2, "Y");
    add("R2", 2, "A");
    tenant().exec("update erp_store_banpum_list set money_sum = 67000, tax_sum = 7000");
    tenant().exec("update erp_store_banpum set balju_date = current_date - 2, chulgo_date = current_date - "
                  "1, money_sum = 67000, tax_sum = 7000");
    test::asMaker(R"(
        insert into ecm_jaje_purchase (franchise_idx, jaje_code, purchase_code)
        select franchise_idx, '10001', min(purchase_code) from ecm_purchasecompany
        where franchise_idx <> 'F11062000001' group by franchise_idx;
        update ecm_purchasecompany set purchase_name = '남의 거래처' where franchise_idx <> 'F11062000001';
        update directory.edm_store_erp set baesongcar_cd = '002' where erp_store_idx <> 'I24010200002';
        insert into ecm_baesongcar (franchise_idx, baesongcar_code, baesongcar_name, baesongcar_gisa_tel)
        values ('F24010200003', '001', '남의 차', '1'))"); // others use the same codes
    test::giveFranchiseKey(login.database, "F12022400001");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    auto* states = screen.filters().find<ChecksFilter>();
    states->setCodes({"A"});
    screen.search();
    EXPECT_EQ(listed(screen), QStringList{"R2"});
    states->setCodes({"Y", "A"});
    screen.search();
    for (const int line : {0, 1})
        screen.grid().model().tick(line, true);
    command(screen, Tool::Excel);
    for (const char* button : {"BtnExcelReportAll", "BtnExcelReport", "bsSkinButton2"})
        click(screen, button);

    const office::Table store = workbook("Report/" + today + "_거래명세서").first();
    EXPECT_EQ(store.name, "강남역점");
    EXPECT_EQ(store.rows[1].mid(7), QStringList({"2", "박스", "20", "kg", "0", "134000", "14000", "148000"}));
    const auto expectDays = [](const QString& entered, const QString& confirmed) {
        EXPECT_EQ(entered, QDate::currentDate().addDays(-2).toString(Qt::ISODate));
        EXPECT_EQ(confirmed, QDate::currentDate().addDays(-1).toString(Qt::ISODate));
    };
    const office::Table all = workbook("Report/매장반품목록(" + today + ")").first();
    expectDays(all.cell(1, 2), all.cell(1, 4));
    EXPECT_EQ(all.cell(1, 0) + all.cell(1, 1) + all.cell(1, 3), "강남역점R2용인물류센터");
    EXPECT_EQ(all.cell(1, 5) + all.cell(2, 5), "반품확정반품등록");
    EXPECT_EQ(all.rows[0].mid(6).join(' '),
              "배송기사 관리코드 자재코드 영문 자재명 수량 단위 규격 단가 금액 부가세 합계");
    EXPECT_EQ(all.rows[1].mid(6), QStringList({"1호차(010-0220-0816)", "M10001", "10001", "", "돼지 앞다리살",
                                               "1", "박스", "1kg*10", "74000", "67000", "7000", "74000"}));
    const QList<office::Table> each = workbook("Report/매장반품목록_(" + today + ")");
    ASSERT_EQ(each.size(), 2);
    EXPECT_EQ(each[1].name, "R1(강남역점)");
    EXPECT_EQ(each[1].rows[0].join(' '),
              "전표번호 반품일자 매장명 관할센터 반품확정 전표상태 수주금액 수주세액 수주합계");
    EXPECT_EQ(each[1].rows[3].join(' '), "번호 자재명 수량 단위 규격 단가 금액 부가세 합계");
    EXPECT_EQ(each[1].cell(1, 0) + each[1].cell(1, 2) + each[1].cell(1, 3) + each[1].cell(1, 5),
              "R1강남역점용인물류센터반품등록");
    EXPECT_EQ(each[1].rows[1].mid(6), QStringList({"67000", "7000", "74000"}));
    EXPECT_EQ(each[1].rows[4].join('|'), "1|돼지 앞다리살|1|박스|1kg*10|74000|67000|7000|74000");
    expectDays(each[1].cell(1, 1), each[1].cell(1, 4));
    const QList<office::Table> suppliers = workbook("Report/반품매입처별_(" + today + ")");
    ASSERT_EQ(suppliers.size(), 1);
    EXPECT_EQ(suppliers.first().rows[0].join(' '), "매입처 한아름축산");
    expectDays(suppliers.first().cell(2, 9), suppliers.first().cell(2, 10));
    EXPECT_EQ(suppliers.first().rows[1].join(' '),
              "No. 자재명 규격 수량 단위 금액 부가세 합계 매장명 반품일자 반품확정");
    EXPECT_EQ(suppliers.first().rows[2].mid(0, 9).join('|'),
              "1|돼지 앞다리살|1kg*10|2|박스|134000|14000|148000|강남역점");
    EXPECT_EQ(suppliers.first().rows.last(), QStringList({"", "소  계", "", "2", "박스"}));
    EXPECT_TRUE(hasNumber("Report/매장반품목록_(" + today + ")", "74000"));
}

TEST_F(StoreReturns, WorkbooksCountInBoxesAndShowWhatTheScreenHides)
{
    add("R1", 2, "Y");
    tenant().exec(R"(
        insert into erp_store_banpum_list (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price,
                                           tax_sw, money_sum, tax_sum, total_sum)
        values ('R1-2', 'R1', '10001', 'W', 5, 5, 7400, '1', 37000, 0, 37000),
               ('R1-3', 'R1', '10002', 'R', 3, 30, 115000, '1', 345000, 0, 345000))");
    test::giveFranchiseKey(login.database, "F12022400001");
    BaljuShowMoneyFranchiseOption.set(1);
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    for (const char* field : {"release_price", "money_sum", "tax_sum", "total_sum"})
        EXPECT_EQ(cell(screen, "DBAdvGrid3", 0, field), "0") << field;
    EXPECT_FALSE(isPicked(screen, "DBAdvGrid3", "release_price"));
    command(screen, Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "_거래명세서").first().rows[2].mid(7),
              QStringList({"1.5", "박스", "15", "kg", "74000", "111000", "0", "111000"}));
    click(screen, "BtnExcelReport");
    const office::Table voucher = workbook("Report/매장반품목록_(" + today + ")").first();
    EXPECT_EQ(voucher.cell(4, 2) + voucher.cell(4, 3) + voucher.cell(5, 2) + voucher.cell(5, 3),
              "3박스1박스");
    click(screen, "bsSkinButton2");
    const office::Table supplier = workbook("Report/반품매입처별_(" + today + ")").first();
    EXPECT_NE(supplier.cell(2, 5), "0");
    EXPECT_EQ(supplier.rows.last(), QStringList({"", "소  계", "", "1.5", "박스"}));
}

TEST_F(StoreReturns, WithALogisticsPartnerNeedOneCentreAndStayConfirmed)
{
    add("R1", 2, "A");
    add("R6", 6, "A"); // of another centre
    test::giveFranchiseKey(login.database, "F17061500001");
    tenant().exec(R"(
        insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01)
        values ('T', 'F17061500001', '1', 'PRAMO_SYNC_CENTER', '001'))");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    click(screen, "BtnCommand1");
    EXPECT_EQ(messages.last(), "센터를 선택해주십시오.");
    for (const char* voucher : {"R1", "R6"}) {
        ASSERT_TRUE(screen.grid().goTo({{"balju_idx", voucher}}));
        said();
        EXPECT_EQ(press("BtnCommand3").contains("확정취소(F4) 작업이 불가능합니다."),
                  QByteArray(voucher) == "R1");
    }
    EXPECT_EQ(
        ask("select string_agg(balju_idx || jeonpyo_state, ' ' order by balju_idx) from erp_store_banpum"),
        "R1A R6Y");
}
