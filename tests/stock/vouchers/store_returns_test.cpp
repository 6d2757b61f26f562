#include "store_returns.h"

#include "platform/print/preview.h"
#include "platform/ui/tick_combo.h"
#include "support/narrowing.h"
#include "support/sheet.h"

using test::cell, test::click, test::column;

TEST_F(StoreReturns, MoveStockAndDebtAndAreClosedWhileTheyAreConfirmed)
{
    add("R1", 2, "Y");
    const QList<db::Decimal> before = balances();
    open(ShowStoreBanpumSForm);
    EXPECT_TRUE(isPicked(*screen, "DBAdvGrid3", "release_price")) << "not yet";
    click(*screen, "BtnCommand2");
    EXPECT_EQ(balances(), QList({before[0] + 10, before[1] - 10, before[2] - 74000}));
    EXPECT_EQ(ask("select confirm_date = ipgo_date::date from erp_store_banpum"), "t");
    EXPECT_TRUE(screen->grid().hasFocus()) << "Enter moves no other voucher";
    EXPECT_FALSE(isTyped(screen->grid(1), "unit_qty"));
    EXPECT_FALSE(test::find(*screen, "BtnBanpumListDelete")->isEnabled());
    click(*screen, "BtnCommand3");
    EXPECT_EQ(balances(), before);
}

TEST_F(StoreReturns, DisposalsLowerTheStoresStockButNotItsDebt)
{
    add("D1", 2, "Y", "erp_store_disuse");
    const QList<db::Decimal> before = balances();
    open(ShowStoreDisuseForm);
    for (const char* field : {"unit_qty", "jaje_name"})
        EXPECT_FALSE(isTyped(screen->grid(1), field)) << field;
    EXPECT_FALSE(screen->findChild<QWidget*>("BtnBillList")) << "there are papers of returns only";
    click(*screen, "BtnCommand2");
    EXPECT_EQ(balances(), QList({before[0], before[1] - 10, before[2]}));
}

TEST_F(StoreReturns, AStoreTypesQuantitiesIntoItsOwnAndDeletesOnlyWhatItHasNotHandedIn)
{
    add("R1", 1, "N");
    add("R2", 2, "N");
    tenant().exec("update erp_store_banpum set jeonpyo_kind = 'N'"); // begun by the store
    become("STORE1");
    open(ShowStoreBanpumSForm);
    EXPECT_EQ(listed(*screen), QStringList({"R1"}));
    EXPECT_FALSE(isTyped(screen->grid(1), "jaje_name"));
    for (const char* quantity : {"3", "-5"})
        enter(screen->grid(1), 0, "unit_qty", quantity);
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "total_sum"), "222,000");
    const auto remove = [this] {
        command(Tool::Delete);
        return messages.last();
    };
    click(*screen, "BtnCommand2");
    EXPECT_EQ(ask("select jeonpyo_state from erp_store_banpum where balju_idx = 'R1'"), "Y")
        << "head office's turn";
    EXPECT_EQ(remove(), "삭제할 수 없는 상태입니다.");
    click(*screen, "BtnCommand3");
    const QByteArray move = "update erp_store_banpum set jeonpyo_state = '%' where balju_idx = 'R1'";
    tenant().exec(QByteArray(move).replace('%', 'Y')); // on another computer, and the list doesn't show it
    EXPECT_EQ(remove(), "삭제할 수 없는 상태입니다.");
    EXPECT_EQ(listed(*screen), QStringList({"R1"}));
    tenant().exec(QByteArray(move).replace('%', 'N'));
    command(Tool::Refresh);
    EXPECT_EQ(remove(), "삭제가 성공하였습니다.");
    EXPECT_EQ(ask("select string_agg(balju_idx, ' ') from erp_store_banpum_list"), "R2");
    EXPECT_EQ(ask("select balju_idx, trim_scale(total_sum) from erp_store_banpum"), "R2,74000");
}

TEST_F(StoreReturns, AStoreConfirmsItsDisposalsItself)
{
    add("D1", 1, "Y", "erp_store_disuse");
    become("STORE1");
    click(open(ShowStoreDisuseForm), "BtnCommand2");
    EXPECT_EQ(ask("select jeonpyo_state from erp_store_disuse"), "A");
}

TEST_F(StoreReturns, ANewOneIsTypedAtThePriceOfItsStore)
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
    EXPECT_EQ(ask("select trim_scale(money_sum), trim_scale(total_sum) from erp_store_banpum"),
              "27273,30000");
}

TEST_F(StoreReturns, AStoreEntersANewOneInTheDialog)
{
    become("STORE1");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    test::whenDialogOpens([](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& picker) {
            enter(test::gridOf(picker), test::lineOf(picker, "깐마늘"), "unit_qty", "1");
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

TEST_F(StoreReturns, StayTickedWhileOneOfThemIsCorrected)
{
    add("R1", 2, "Y");
    add("R2", 2, "Y");
    ReportScreen& screen = open(ShowStoreBanpumSForm);
    screen.grid().model().tickAll(true);
    test::whenDialogOpens([](QWidget& dialog) { click(dialog, "BtnOK"); });
    command(screen, Tool::Save);
    click(screen, "BtnCommand2");
    EXPECT_EQ(messages.last(), "2 건이 확정되었습니다.");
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

namespace {

// R1 to R9 are those of as many stores, S1 is one that its store hasn't handed in; 용인물류센터 has changed
// them.
class StoreReturnList : public StoreReturns {
  protected:
    StoreReturnList()
    {
        for (const int store : {1, 2, 3, 4, 6, 8, 9})
            add("R" + QString::number(store), store, "Y");
        tenant().exec(
            "update erp_store_banpum set balju_date = current_date - 8 where balju_idx = 'R8'"); // not listed
        tenant().exec("update erp_store_banpum set (center_code, balju_date) = (null, current_date - 7) "
                      "where balju_idx in ('R3', 'R9')"); // old ones
        add("S1", 2, "Y");
        tenant().exec("update erp_store_banpum set jeonpyo_kind = 'N' where balju_idx = 'S1'");
        tenant().exec(R"(
            update erp_store_banpum
            set upd_id = (select us_idx from directory.erp_user where us_code = 'CENTER1'), upd_date = current_date,
                reg_date = current_date - 1, note = '파손', money_sum = 67000, tax_sum = 7000)");
        tenant().exec("update erp_store_banpum set (reg_id, upd_id) = (null, null) where balju_idx = 'R4'");
        tenant().exec("update erp_store_banpum_list set money_sum = 67000, tax_sum = 7000");
    }
};

} // namespace

TEST_F(StoreReturnList, ShowsSumsAndWhoChangedThem)
{
    EXPECT_EQ(test::filtersOf(open(ShowStoreBanpumSForm)),
              "누리봄에프앤비|매장 전체|반품 상태 반품등록,반품확정|-7~0|0~7");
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
}

TEST_F(StoreReturnList, NarrowsByStoreCentreStateAndDay)
{
    tenant().exec("update erp_store_banpum set jeonpyo_state = 'A' where balju_idx = 'R1'");
    open(ShowStoreBanpumSForm);
    test::expectNarrowing(*screen, {{"OptionStore", "강남역점", "balju_idx", {"R2"}}});
    auto* states = screen->filters().find<ChecksFilter>();
    states->setCodes({"A"});
    screen->search();
    EXPECT_EQ(listed(*screen), QStringList{"R1"});
    states->setCodes({"Y", "A"});
    test::find<ui::TickCombo>(*screen, "OptionCenter")->setTicked({"002"});
    screen->search();
    EXPECT_EQ(listed(*screen), QStringList{"R6"});
    tenant().exec("update erp_store_banpum set chulgo_date = current_date + 8 where balju_idx <> 'R4'");
    open(ShowStoreBanpumSForm);
    click(*screen, "OptionIpgoDate");
    screen->search();
    EXPECT_EQ(listed(*screen), QStringList{"R4"});
}

TEST_F(StoreReturnList, HasTheStoresOfEachLogin)
{
    EXPECT_EQ(listed(open(ShowStoreBanpumSForm)), QStringList({"R6", "R4", "R3", "R2", "R1"}));
    become("CENTER2");
    EXPECT_EQ(listed(open(ShowStoreBanpumSForm)), QStringList({"R6"}));
    become("HEADSTORE");
    EXPECT_EQ(listed(open(ShowStoreBanpumSForm)).join(' '), ask(R"(
        select string_agg(balju_idx, ' ' order by balju_idx desc) from erp_store_banpum
        where balju_idx not in ('R8', 'S1') and store_idx in (select store_idx from store_scope('I24010220003')))"));
}

TEST_F(StoreReturnList, ShowsACentreNoMoney)
{
    become("CENTER2");
    open(ShowStoreBanpumSForm);
    for (const char* list : {"DBAdvGrid1", "DBAdvGrid3"})
        for (const char* field : {"money_sum", "tax_sum", "total_sum"})
            EXPECT_EQ(cell(*screen, list, 0, field), "0") << field;
}

TEST_F(StoreReturnList, OpensAVoucherInTheEntryDialog)
{
    open(ShowStoreBanpumSForm);
    test::inDialog([this] { command(Tool::Save); },
                   [](QWidget& dialog) { EXPECT_EQ(dialog.findChild<grid::Grid*>()->lineCount(), 1); });
}

TEST_F(StoreReturnList, PrintsAVoucherAfterAQuestion)
{
    open(ShowStoreBanpumSForm);
    QString paper;
    const auto preview = test::whenDialogOpens([&](QWidget& dialog) {
        paper = test::texts(static_cast<printing::Preview&>(dialog).view().document(), 0).join(' ');
        static_cast<QDialog&>(dialog).reject();
    });
    messages.answers = {0};
    click(*screen, "BtnBillList");
    ASSERT_TRUE(preview && preview->isActive()) << "it was declined";
    click(*screen, "BtnBillList");
    EXPECT_TRUE(paper.contains("앞다리살"));
}

TEST_F(StoreReturns, TheMasterOfAGroupConfirmsButDoesNotEdit)
{
    add("R1", 9, "Y");
    add("R2", 11, "Y");
    login.keepChanges(); // another session enters the schema
    test::giveMemberOwnSchema();
    test::asMaker("update member.erp_store_banpum set balju_idx = 'R1';" // each schema counts by itself
                  "update member.erp_store_banpum_list set balju_idx = 'R1'");
    EXPECT_FALSE(open(ShowStoreBanpumSForm).findChild<QWidget*>("BtnAutoLogin")) << "a group's";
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

namespace {

// The logistics partner has taken over R1 of its centre; R6 is another centre's.
class PartnersReturns : public StoreReturns {
  protected:
    PartnersReturns()
    {
        add("R1", 2, "A");
        add("R6", 6, "A");
        test::giveFranchiseKey("F17061500001");
        tenant().exec(R"(
            insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01)
            values ('T', 'F17061500001', '1', 'PRAMO_SYNC_CENTER', '001'))");
        open(ShowStoreBanpumSForm);
    }
};

} // namespace

TEST_F(PartnersReturns, AreEnteredForOneCentreAndStayConfirmed)
{
    EXPECT_EQ(press("BtnCommand1"), "센터를 선택해주십시오.");
    for (const char* voucher : {"R1", "R6"}) {
        ASSERT_TRUE(screen->grid().goTo({{"balju_idx", voucher}}));
        EXPECT_EQ(press("BtnCommand3").contains("확정취소(F4) 작업이 불가능합니다."),
                  QByteArray(voucher) == "R1");
    }
    EXPECT_EQ(
        ask("select string_agg(balju_idx || jeonpyo_state, ' ' order by balju_idx) from erp_store_banpum"),
        "R1A R6Y");
}
