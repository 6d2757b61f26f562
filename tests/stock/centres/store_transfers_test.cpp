/*
 * Drives the screen on which one store hands materials to another, and checks its messages, its
 * grids and the rows it leaves in the database. A test mostly enters a voucher as STORE1 with
 * enter(), reopens it as another user with goTo(), and compares stored() before and after. What
 * happens in a dialog is handed over before the press or command that opens it, so nested handlers
 * read from the outside in and run once the later line opens their window. Quantities pass from
 * the picker to the editor and reach the voucher with the editor's BtnOK. Tests of concurrency
 * change the same rows past the screen while it still shows the old state.
 */
#include "fixture.h"
#include "support/narrowing.h"

#include <QComboBox>
#include <QTest>

namespace {

class StoreTransfers : public Stock {
  protected:
    // A new one of 강남점 to 강남역점, from the centre of 용인.
    void inNewOne(const std::function<void(QWidget& editor)>& act)
    {
        become("STORE1");
        open(ShowStoreJajeTransferForm);
        // act runs while the editor is open, after both head fields are filled, because BtnInsert
        // refuses to open the picker without a receiving store and a centre.
        test::inNextDialog([&](QWidget& editor) {
            // The newline enters the fragment, which the field completes to 강남역점.
            test::type(editor, "OptionToStore", "강남역\n");
            test::choose(editor, "OptionCenter", "용인물류센터");
            act(editor);
        });
        command(Tool::New);
    }
    // Puts one material into the open editor through its picker. The row is found by name, so the
    // order of the picker's grid does not matter.
    void pick(const QWidget& editor, const QString& material, const QString& boxes)
    {
        test::inNextDialog([&](QWidget& picker) {
            test::typeCell(picker, lines, test::lineOf(picker, material, lines), "unit_qty", boxes);
            press("BtnSave", &picker);
        });
        press("BtnInsert", &editor);
    }
    // 강남점 offers 강남역점 two boxes of 누리된장, while a colleague is entering others.
    QString enter()
    {
        // Leaves the voucher saved in state N with STORE1 still logged in. Callers that need
        // another user must switch afterwards.
        inNewOne([&](QWidget& editor) {
            test::inNextDialog([&](QWidget& picker) {
                // Rows of another work group now lie in the same scratch table, so a statement
                // that forgets group_work_idx would touch them too. LeaveAColleaguesWorkAlone
                // reads them back as group colleague with quantity 99.
                test::workBeside("erp_store_transfer_jaje_temp", "group_work_idx", "unit_qty");
                test::typeCell(picker, lines, test::lineOf(picker, paste, lines), "unit_qty", "2");
                press("BtnSave", &picker);
            });
            press("BtnInsert", &editor);
            // This has to wait until the picker has delivered its line, since the colleague's row
            // is later expected to carry the same material, 10014.
            test::workBeside("erp_store_transfer_list_temp", "group_work_idx", "unit_qty");
            test::picture(editor, "transfer-editor");
            EXPECT_EQ(press("BtnOK", &editor), "");
        });
        // Relies on the screen standing on the voucher that was just saved.
        return screen->grid().currentRow().value().text("transfer_idx");
    }
    // In goTo("HEAD", enter()) the voucher is entered first, as STORE1, because arguments are
    // evaluated before the call. A failing ASSERT_TRUE leaves this helper but not the test that
    // called it.
    void goTo(const char* user, const QString& voucher)
    {
        become(user);
        open(ShowStoreJajeTransferForm);
        ASSERT_TRUE(screen->grid().goTo({{"transfer_idx", voucher}}));
    }
    // Writes the state past the screen, so the list shows it only after another search.
    static void set(const QString& voucher, const QString& state)
    {
        tenant().exec("update erp_store_transfer set jeonpyo_state = :state where transfer_idx = :key",
                      {{"key", voucher}, {"state", state}});
    }
    // The voucher, and each line behind a plus.
    static QString stored(const QString& voucher)
    {
        // The one-row values list keeps a row when the voucher is gone, and concat_ws skips nulls,
        // so a deleted voucher gives an empty string. The lines are looked up by the key and not
        // through h, so lines left behind by a deletion would still show. They are joined without
        // an order, which suits the vouchers of one line that are compared here.
        return ask(R"(
            select concat_ws(' ', h.store_idx, h.to_store_idx, h.center_idx, h.jeonpyo_state, h.trans_date = current_date,
                             h.money_sum, round(h.tax_sum), round(h.total_sum),
                             (select string_agg(concat_ws(' ', '+', jaje_code, unit_qty, release_price, tax_sw, buy_price1,
                                                          money_sum, round(tax_sum), round(total_sum)), ' ')
                              from erp_store_transfer_list where transfer_idx = :key))
            from (values (1)) one left join erp_store_transfer h on h.transfer_idx = :key)",
                   {{"key", voucher}});
    }
    // The screen, the editor and the picker each call their grid of lines by this name, so the
    // window passed along decides which one is meant.
    static constexpr auto lines = "DBAdvGrid2";
};

} // namespace

TEST_F(StoreTransfers, NameAnotherStoreAndTheCentreBeforeTheirLines)
{
    become("STORE1");
    open(ShowStoreJajeTransferForm);
    test::inNextDialog([&](QWidget& editor) {
        // The checks come in a fixed order: something to save, then a receiver, then one that
        // differs from the sender, then a centre. Each step mends just the fault that was last
        // reported, so the next message can appear.
        EXPECT_EQ(press("BtnOK", &editor), "저장할 상품이 존재하지 않습니다.");
        EXPECT_EQ(press("BtnInsert", &editor), "이관매장을 선택해주십시오.");
        test::type(editor, "OptionToStore", gangnam + "\n");
        EXPECT_EQ(press("BtnInsert", &editor), "기준매장과 이관매장이 같습니다.");
        test::type(editor, "OptionToStore", "강남역\n");
        EXPECT_EQ(press("BtnInsert", &editor), "센터를 선택해주십시오.");
        test::choose(editor, "OptionCenter", "용인물류센터");
        pick(editor, paste, "1");
        EXPECT_FALSE(test::find(editor, "OptionToStore")->isEnabled()) << "the lines are for this store";
    });
    command(Tool::New);
}

TEST_F(StoreTransfers, AreOfTheMaterialsOfTheStoresOwnFranchise)
{
    // A count above 1 would mean that the function also returns the materials of other franchises.
    EXPECT_EQ(ask("select count(*) from transfer_materials(:store) where jaje_name = '무'",
                  {{"store", storeKey("대전둔산점")}}),
              "1")
        << "other members have it too";
}

TEST_F(StoreTransfers, PickedBoxesAddUp)
{
    inNewOne([&](QWidget& editor) {
        test::inNextDialog([&](QWidget& picker) {
            // The picker stays open after BtnSave, so the same material is saved twice in one
            // visit. 1 + 1 must give one line of 2, not two lines of 1.
            for (int i = 0; i < 2; ++i) {
                test::typeCell(picker, lines, test::lineOf(picker, paste, lines), "unit_qty", "1");
                press("BtnSave", &picker);
            }
        });
        press("BtnInsert", &editor);
        EXPECT_EQ(test::column(editor, lines, "unit_qty"), QStringList{"2"});
    });
}

TEST_F(StoreTransfers, LeaveAColleaguesWorkAlone)
{
    const QString voucher = enter();
    test::inNextDialog([&](QWidget& editor) {
        pick(editor, "비빔고추장", "3");
        // The added line is made current first, so that BtnDelete removes it and row 0 is 누리된장
        // again.
        EXPECT_TRUE(test::gridOf(editor, lines).goTo({{"jaje_name", "비빔고추장"}}));
        press("BtnDelete", &editor);
        test::typeCell(editor, lines, 0, "unit_qty", "5");
        press("BtnOK", &editor);
    });
    command(Tool::Save);
    command(Tool::Delete);
    EXPECT_EQ(stored(voucher), "");
    // There is no condition on the group, so a row that this user's editing left behind would show
    // up beside the colleague's.
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', group_work_idx, jaje_code, unit_qty), ',') "
                  "from erp_store_transfer_list_temp"),
              "colleague 10014 99");
    // The picker's table can hold many materials, and distinct folds the colleague's equal rows
    // into one entry.
    EXPECT_EQ(ask("select string_agg(distinct concat_ws(' ', group_work_idx, unit_qty), ',') "
                  "from erp_store_transfer_jaje_temp"),
              "colleague 99");
}

TEST_F(StoreTransfers, ShowTheirStoresSumsAndLines)
{
    enter();
    test::picture(*screen, "transfers");
    EXPECT_EQ(test::faultsOf(*screen), "");
    // The first two fields are left out of the comparison. The sums come from two boxes: 2 x
    // 47,400 = 94,800, a tenth of it as tax is 9,480, together 104,280.
    EXPECT_EQ(current().section('|', 2), "기준매장 강남점|이관매장 강남역점|이관상태 이관등록|이관확정일 " +
                                             QDate::currentDate().toString(Qt::ISODate) +
                                             "|매출금액 94,800|부가세 9,480|매출 합계 104,280|등록자 장서빈");
    EXPECT_EQ(
        test::captioned(*screen, lines, 0),
        "상품명 누리된장|대분류 김치·장류|단위 통|규격 14kg|매입가 38,000|수량 2|매출금액 94,800|부가세 9,480"
        "|매출합계 104,280");
}

// The voucher passes from N to Y by the sender's request and to A by the receiver's confirmation,
// and stock may move at the second step alone. Two boxes of 14 kg make the 28 that leave one store
// and reach the other.
TEST_F(StoreTransfers, MoveStockWhenTheReceiverConfirms)
{
    // Both levels are read before the voucher exists, so the checks do not depend on the stock the
    // data starts with.
    const db::Decimal sender = stock(gangnam, paste), receiver = stock("강남역점", paste);
    const QString voucher = enter();
    EXPECT_FALSE(test::find(*screen, "BtnConfirm")->isEnabled()) << "that is the receiver's";
    press("BtnRequest");
    EXPECT_EQ(screen->grid().currentRow()->text("jeonpyo_state"), "Y");
    EXPECT_EQ(stock(gangnam, paste), sender);
    goTo("STORE2", voucher);
    press("BtnConfirm");
    EXPECT_EQ(stock(gangnam, paste), sender - 28);
    EXPECT_EQ(stock("강남역점", paste), receiver + 28);
}

TEST_F(StoreTransfers, ConfirmedMeanwhileMoveStockOnceAndStay)
{
    const db::Decimal receiver = stock("강남역점", paste);
    goTo("HEAD", enter());
    {
        // The other session confirms the voucher while this screen still lists it as open. The
        // block ends its life before the search below.
        const test::Rival store(login.database,
                                "update erp_store_transfer set jeonpyo_state = 'A' where transfer_idx = '" +
                                    screen->grid().currentRow()->text("transfer_idx").toUtf8() + "'");
        // The user is asked first and refused afterwards, so the state is checked again after the
        // answer.
        EXPECT_EQ(press("BtnConfirm"), "이관확정 하시겠습니까?|상태가 변경되어 작업이 완료하지 "
                                       "못하였습니다.\n새로 고침을 시도후 확인해주십시오.");
    }
    // Lists confirmed vouchers, so that BtnCancel is pressed on this one. The button reported a
    // failure above, yet the stock rose by 28, so the movement follows the change of state in the
    // database and not the button.
    screen->filters().find<ChecksFilter>()->setCodes({"A"});
    screen->search();
    press("BtnCancel");
    EXPECT_EQ(stock("강남역점", paste), receiver + 28) << "what has arrived stays";
}

TEST_F(StoreTransfers, ASecondPressConfirmsNoOtherOne)
{
    const QString other = enter();
    goTo("HEAD", enter());
    EXPECT_EQ(press("BtnConfirm"), "이관확정 하시겠습니까?|이관확정 작업이 완료되었습니다.");
    screen->grid().setFocus(); // as after a message
    // The confirmed voucher has left the list and no other has taken its place as the current one.
    // That is why a second press asks nothing and confirms nothing.
    EXPECT_EQ(screen->grid(1).lineCount(), 0);
    EXPECT_EQ(press("BtnConfirm"), "");
    QTest::keyClick(&screen->grid().table(), Qt::Key_Down); // goes on at the next
    EXPECT_EQ(screen->grid().currentRow().value().text("transfer_idx"), other);
}

TEST_F(StoreTransfers, AreListedByDayAndStore)
{
    goTo("HEAD", enter());
    // Both dates lie eight days back, so the voucher must be missing whichever date the period is
    // applied to.
    test::asMaker(R"(
        insert into erp_store_transfer (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date, reg_date)
        values ('OLD', 'I24010200003', 'I24010200004', 'A', current_date - 8, current_date - 8))");
    // Without this filter the voucher could be missing because of its state A instead of its age.
    screen->filters().find<ChecksFilter>()->setCodes({"A"});
    const auto expectNotOld = [this] {
        screen->search();
        EXPECT_EQ(screen->grid().model().find({{"transfer_idx", "OLD"}}), -1) << "of the last seven days";
    };
    expectNotOld();
    test::click(*screen, "OptionBaljuDate");
    test::expectNarrowing(*screen, {{"OptionFromStore", "분당", "from_store_nm", {"분당점"}},
                                    {"OptionToStore", "시청", "to_store_nm", {"수원시청점"}}});
    test::click(*screen, "OPtionRegDate");
    expectNotOld();
}

TEST_F(StoreTransfers, TakeMoreAtTodaysPriceAndTheFirstPurchasePrice)
{
    const QString voucher = enter();
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "OptionToStore")->isEnabled());
        EXPECT_EQ(test::find<QLineEdit>(editor, "OptionFromStore")->text(), gangnam);
        EXPECT_EQ(test::find<QLineEdit>(editor, "OptionToStore")->text(), "강남역점");
        // A digit and a backspace leave the cell empty, which counts as 0 without a message.
        test::typeCell(editor, lines, 0, "unit_qty", "1\b");
        EXPECT_EQ(said() + test::cell(editor, lines, 0, "total_sum"), "0");
        // Prices change after the voucher was saved, which separates the values kept in its line
        // from those of the master table.
        tenant().exec("update ecm_jaje_master set buy_price1 = 1, release_price2 = 50000");
        test::inNextDialog([&](QWidget& picker) {
            // Every material now costs 1 to buy, so a single 38,000 can come from the saved line
            // alone.
            EXPECT_EQ(test::column(picker, lines, "buy_price1").count("38,000"), 1) << "as it was picked";
            // A material new to the voucher takes today's prices: 3 x 50,000 = 150,000, tax
            // 15,000, total 165,000, bought at 1.
            test::typeCell(picker, lines, test::lineOf(picker, "비빔고추장", lines), "unit_qty", "3");
            test::typeCell(picker, lines, test::lineOf(picker, paste, lines), "unit_qty", "1");
            press("BtnSave", &picker);
        });
        press("BtnInsert", &editor);
        EXPECT_TRUE(test::gridOf(editor, lines).goTo({{"jaje_name", "비빔고추장"}}));
        EXPECT_EQ(test::captioned(editor, lines, test::gridOf(editor, lines).currentLine()),
                  "상품명 비빔고추장|대분류 김치·장류|단위 통|규격 14kg|매입가 1|수량 3|"
                  "매출금액 150,000|부가세 15,000|매출합계 165,000");
        EXPECT_EQ(press("BtnDelete", &editor), "삭제하시겠습니까?");
        EXPECT_EQ(test::column(editor, lines, "jaje_name"), QStringList{paste});
        test::typeCell(editor, lines, 0, "unit_qty", "5");
        press("BtnOK", &editor);
    });
    command(Tool::Save);
    // The line ends with today's sale price and its old purchase price: 5 x 50,000 = 250,000, tax
    // 25,000, total 275,000, and still 38000.
    EXPECT_EQ(
        stored(voucher),
        "I24010200001 I24010200002 001 N t 250000 25000 275000 + 10014 5 50000 0 38000 250000 25000 275000");
}

TEST_F(StoreTransfers, AreChangedUnlessSomebodyElseWasFaster)
{
    const QString voucher = enter(), saved = stored(voucher);
    // The first change alters no value and must still be noticed, so comparing the visible fields
    // would not be enough. The state comes second because a voucher in Y can no longer be opened
    // for editing.
    for (const auto& [change, told] : {std::pair("trans_date = trans_date", "다른 사용자가"),
                                       {"jeonpyo_state = 'Y'", "상태가 변경되었습니다."}}) {
        test::inNextDialog([&](QWidget& editor) {
            test::typeCell(editor, lines, 0, "unit_qty", "6");
            // Runs while the editor is open, between its loading of the voucher and its BtnOK.
            tenant().exec(QByteArray("update erp_store_transfer set ") + change +
                              " where transfer_idx = :key",
                          {{"key", voucher}});
            EXPECT_TRUE(press("BtnOK", &editor).startsWith(told));
        });
        command(Tool::Save);
    }
    // Neither of the typed 6 boxes was saved; the state set from outside is the one difference.
    EXPECT_EQ(stored(voucher), QString(saved).replace(" N ", " Y "));
    command(Tool::Save);
    EXPECT_EQ(said(), "수정할 수 없는 상태입니다.") << "requested since it was listed";
}

TEST_F(StoreTransfers, ARequestedOneIsClosedUntilItIsTakenBack)
{
    const QString voucher = enter();
    press("BtnRequest");
    command(Tool::Save);
    EXPECT_EQ(said(), "수정할 수 없는 상태입니다.");
    // Brings the voucher from Y back to a state in which it can be deleted.
    press("BtnCancel");
    command(Tool::Delete);
    EXPECT_EQ(stored(voucher), "");
}

TEST_F(StoreTransfers, OnlyTheSenderChangesOrDeletesThem)
{
    test::asMaker(R"(
        insert into erp_store_transfer (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date, center_idx, total_sum)
        values ('OTHER', 'I24010200001', 'I24010200002', 'N', '2020-01-02', '002', 7);
        insert into erp_store_transfer_list (transfer_list_idx, transfer_idx, jaje_code, unit_qty) values ('OTHER', 'OTHER', '10001', 7))");
    // OTHER joins the same two stores and is photographed before any work. A statement that saves
    // or deletes by store and not by key would change it.
    const QString other = stored("OTHER"), voucher = enter();
    goTo("STORE2", voucher);
    command(Tool::Save);
    command(Tool::Delete);
    // One refusal for Save and one for Delete.
    EXPECT_EQ(said(), "타매장 전표는 수정이 불가합니다.|타매장 전표는 수정이 불가합니다.");
    become("STORE4");
    open(ShowStoreJajeTransferForm);
    EXPECT_FALSE(screen->grid().goTo({{"transfer_idx", voucher}})) << "neither sends nor receives it";
    goTo("STORE1", voucher);
    test::inNextDialog([&](QWidget& editor) {
        test::typeCell(editor, lines, 0, "unit_qty", "5");
        press("BtnOK", &editor);
    });
    command(Tool::Save);
    command(Tool::Delete);
    EXPECT_EQ(stored(voucher), "");
    EXPECT_EQ(stored("OTHER"), other);
}

TEST_F(StoreTransfers, WhoLooksAfterTheReceiverAloneOnlyConfirms)
{
    const QString voucher = enter();
    // The voucher was never requested, so the confirmation below takes it straight from N to A.
    goTo("HEADSTORE", voucher);
    command(Tool::Save);
    command(Tool::Delete);
    EXPECT_EQ(said(), "타매장 전표는 수정이 불가합니다.|타매장 전표는 수정이 불가합니다.");
    EXPECT_FALSE(test::find(*screen, "BtnRequest")->isEnabled());
    press("BtnConfirm");
    EXPECT_EQ(
        ask("select jeonpyo_state from erp_store_transfer where transfer_idx = :key", {{"key", voucher}}),
        "A");
}

TEST_F(StoreTransfers, ADeletionTakesTheLinesThatWereSavedMeanwhile)
{
    const QString voucher = enter();
    // The added line is unknown to the screen, which listed the voucher before. arg() fills both
    // places marked %1 with the same key.
    const test::Rival store(login.database, QString(R"(
        update erp_store_transfer set upd_date = now() where transfer_idx = '%1';
        insert into erp_store_transfer_list (transfer_list_idx, transfer_idx) values ('new', '%1'))")
                                                .arg(voucher)
                                                .toUtf8());
    command(Tool::Delete);
    EXPECT_TRUE(said().endsWith("삭제하시겠습니까?"));
    EXPECT_EQ(screen->grid().model().find({{"transfer_idx", voucher}}), -1);
    // Deleting just the lines that the screen had loaded would leave the one called new.
    EXPECT_EQ(
        ask("select count(*) from erp_store_transfer_list where transfer_idx = :key", {{"key", voucher}}),
        "0");
}

TEST_F(StoreTransfers, RequestedMeanwhileTheyAreNotDeleted)
{
    const QString voucher = enter();
    goTo("HEAD", voucher);
    {
        const test::Rival store(login.database,
                                "update erp_store_transfer set jeonpyo_state = 'Y' where transfer_idx = '" +
                                    voucher.toUtf8() + "'");
        command(Tool::Delete);
    }
    EXPECT_TRUE(said().contains("상태가 변경되어있습니다."));
    set(voucher, "N");
    // Finding the voucher again after its state is back at N proves that the refused deletion
    // removed nothing.
    screen->search();
    EXPECT_TRUE(screen->grid().goTo({{"transfer_idx", voucher}}));
}

TEST_F(StoreTransfers, HeadOfficePicksAmongItsStoresOfOneBrand)
{
    // Marks the classes of the other brand by a prefix, since otherwise both brands could offer
    // 소모품 and the picker's list would not tell them apart.
    test::asMaker(R"(
        update ecm_jaje_pi_1 set jaje_l1_nm = '분식' || jaje_l1_nm
        where brand_idx in (select brand_idx from directory.ecm_brand where brand_nm = '달보드레분식'))");
    const test::Neighbour neighbour;
    become("HEADSTORE");
    open(ShowStoreJajeTransferForm);
    test::inNextDialog([&](QWidget& editor) {
        // The sender has to be known first.
        test::type(editor, "OptionToStore", "분당\n");
        EXPECT_EQ(said(), "기준매장을 먼저 선택해주십시오.");
        test::choose(editor, "OptionBrand", "누리봄밥상");
        test::type(editor, "OptionFromStore", "강남\n"); // 강남점 is not one of them
        EXPECT_EQ(test::find<QLineEdit>(editor, "OptionFromStore")->text(), "강남역점");
        test::type(editor, "OptionToStore", "분당\n");
        test::choose(editor, "OptionCenter", "용인물류센터");
        test::inNextDialog([&](QWidget& picker) {
            EXPECT_FALSE(test::column(picker, lines, "jaje_name").contains("매실원액")) << "another centre's";
            EXPECT_EQ(test::find<QComboBox>(picker, "EditLargeGroupSh")->findText("분식소모품"), -1);
        });
        EXPECT_EQ(press("BtnInsert", &editor), "");
    });
    command(Tool::New);
}

TEST_F(StoreTransfers, ThePickerNarrowsByNameAndClass)
{
    inNewOne([&](QWidget& editor) {
        test::inNextDialog([&](QWidget& picker) {
            test::type(picker, "EditMatNMSh", "장\n");
            EXPECT_EQ(test::column(picker, lines, "jaje_name").join('|'), "누리된장|비빔고추장");
            // An empty entry lifts the name filter, which would otherwise hide the meats below.
            test::type(picker, "EditMatNMSh", "\n");
            // The three filters add up from the large to the small class and leave 5, 2 and 1
            // materials.
            for (const auto& [filter, text, left] :
                 {std::tuple("EditLargeGroupSh", "육류",
                             "돼지 목살|돼지 앞다리살|떡갈비 패티|육회용 홍두깨|차돌박이"),
                  {"EditMiddleGroupSh", "우육", "육회용 홍두깨|차돌박이"},
                  {"EditSmallGroupSh", "냉동육", "차돌박이"}}) {
                test::choose(picker, filter, text);
                EXPECT_EQ(test::column(picker, lines, "jaje_name").join('|'), left);
            }
        });
        press("BtnInsert", &editor);
    });
}
