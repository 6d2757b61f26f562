#include "subjects/transfers.h"
#include "support/captions.h"
#include "support/windows.h"

namespace {

// Offers three materials at prices that aren't those of their master.
bool pickSauces(const Transfers& transfers, const TransferEntry& entry)
{
    WorkPicker picker = transferPicker(transfers, entry);
    picker.name = "TfmSauces";
    picker.work.fill = R"(
        insert into erp_store_transfer_jaje_temp
            (group_work_idx, franchise_idx, jaje_code, release_price, tax_sw, buy_price1, buy_price2, unit_gubun)
        select :work::text, :franchise, code, 1000, '0', 800, 700, 'R' from unnest(array['10014', '10015', '10016']) code)";
    picker.statement = R"(
        select o.*, m.jaje_name from erp_store_transfer_jaje_temp o join transfer_materials(:sender) m using (jaje_code)
        where group_work_idx = :work order by jaje_code)";
    return pickWork(picker, entry.work);
}

class TransferVouchers : public test::OneReport {
  protected:
    TransferVouchers() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        test::asMaker(R"(
            insert into erp_store_transfer (transfer_idx, store_idx, to_store_idx, jeonpyo_state, trans_date, center_idx, money_sum,
                                            tax_sum, total_sum, reg_id)
            values ('T1', 'I24010200001', 'I24010200002', 'N', '2020-01-02', '002', 300, 30, 330, 'gone'),
                   ('T2', 'I24010200002', 'I24010200004', 'N', '2020-01-01', '001', 300, 30, 330, 'gone');
            insert into erp_store_transfer_list (transfer_list_idx, transfer_idx, jaje_code, jaje_qty, unit_qty, release_price, tax_sw,
                                                 buy_price1, buy_price2, unit_gubun, money_sum, tax_sum, total_sum)
            select 'L' || voucher || line, 'T' || voucher, (10011 + line)::text, 14, 1, 100 * line, case line when 3 then '1' else '0' end,
                   60, 50, case line when 3 then 'B' else 'R' end, 99, 9, 108
            from generate_series(1, 2) voucher, generate_series(1, 3) line
            union all values ('L14', 'T1', 'X', 1, 1, 7, '1', 7, 7, 'R', 7, 0, 7))");
    }
    void list()
    {
        open([] {
            showReport(transferReport({.list = {"TfmTransfers", "Transfers"},
                                       .editor = {"TfmTransfer", "Transfer"},
                                       .vouchers = {"erp_store_transfer", "TRANSFER"},
                                       .lines = {"erp_store_transfer_list", "TRANSFERLIST"},
                                       .materials = "transfer_materials",
                                       .money = "매출",
                                       .isOfHeadOffice = true,
                                       .pick = pickSauces}));
        });
        test::click(*screen, "OptionBaljuDate"); // of any day
        screen->search();
    }
    bool listAgain(const char* state = "N")
    {
        tenant().exec("update erp_store_transfer set jeonpyo_state = :state where transfer_idx = 'T1'",
                      {{"state", state}});
        screen->search();
        return screen->grid().goTo({{"transfer_idx", "T1"}});
    }
    static constexpr auto lines = "DBAdvGrid2";
};

} // namespace

TEST_F(TransferVouchers, AreChangedLineByLine)
{
    test::asMaker(R"(
        insert into erp_store_transfer_list_temp (group_work_idx, jaje_code, unit_qty)
        select 'colleague', code, 99 from generate_series(10013, 10016) code;
        insert into erp_store_transfer_jaje_temp (group_work_idx, jaje_code, unit_qty)
        select group_work_idx, jaje_code, unit_qty from erp_store_transfer_list_temp)");
    const auto stored = [](const char* voucher) {
        return ask(R"(
            select concat_ws(' ', trans_date, center_idx, money_sum, round(tax_sum), round(total_sum),
                             (select string_agg(concat_ws(' ', '+', jaje_code, jaje_qty, unit_qty, release_price, tax_sw, buy_price1,
                                                          buy_price2, unit_gubun, money_sum, round(tax_sum), round(total_sum)),
                                                ' ' order by jaje_code)
                              from erp_store_transfer_list l where l.transfer_idx = h.transfer_idx))
            from erp_store_transfer h where transfer_idx = :key)",
                   {{"key", voucher}});
    };
    const QString other = stored("T2");
    list();
    ASSERT_TRUE(screen->grid().goTo({{"transfer_idx", "T1"}}));
    screen->grid().model().tick(screen->grid().currentLine(), true);
    test::inNextDialog([&](QWidget& editor) {
        EXPECT_EQ(editor.findChild<FilterBar*>()->expand("%brand%, %sender%, %receiver%, %center%"),
                  "누리봄밥상, 강남점, 강남역점, 김포물류센터");
        EXPECT_EQ(test::column(editor, lines, "jaje_name"),
                  QStringList({"누리된장", "묵은지", "새송이버섯", ""}))
            << "also a material that there is no more";
        test::typeCell(editor, lines, 1, "unit_qty", "3");
        test::inNextDialog([&](QWidget& picker) {
            for (const int line : {0, 1, 2})
                test::typeCell(picker, lines, line, "unit_qty", "5");
            press("BtnSave", &picker);
        });
        press("BtnInsert", &editor);
        test::gridOf(editor, lines).goTo({{"jaje_code", "10016"}});
        press("BtnDelete", &editor);
        press("BtnOK", &editor);
    });
    command(Tool::Save);
    EXPECT_EQ(stored("T1"),
              "2020-01-02 002 11706 1169 12875 + 10012 14 1 100 0 60 50 R 99 9 108 "
              "+ 10013 14 3 200 0 60 50 R 600 60 660 + 10014 19 6 1000 0 800 700 R 6000 600 6600 "
              "+ 10015 5 5 1000 0 800 700 R 5000 500 5500 + X 1 1 7 1 7 7 R 7 0 7");
    EXPECT_EQ(stored("T2"), other);
    EXPECT_TRUE(screen->grid().model().isTicked(screen->grid().currentLine())) << "the next button means it";
    for (const char* work : {"erp_store_transfer_list_temp", "erp_store_transfer_jaje_temp"})
        EXPECT_EQ(
            ask("select string_agg(concat_ws(' ', jaje_code, unit_qty), ', ' order by jaje_code) from :work",
                {{"work", db::Name(work)}}),
            "10013 99, 10014 99, 10015 99, 10016 99")
            << "a colleague's";
}

TEST_F(TransferVouchers, AreListedByBrandAlsoWithoutWhoEnteredThem)
{
    list();
    ASSERT_TRUE(screen->grid().goTo({{"transfer_idx", "T1"}}));
    EXPECT_EQ(test::captioned(*screen, "DBAdvGrid1", screen->grid().currentLine()),
              "전표번호 T1|기준매장 강남점|이관매장 강남역점|이관상태 이관등록|이관확정일 2020-01-02|"
              "매출금액 300|부가세 30|매출 합계 330");
    EXPECT_EQ(test::gridOf(*screen, lines).lineCount(), 4);
    test::choose(*screen, "OptionBrand", "달보드레분식");
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0) << "none between stores of that brand";
}

TEST_F(TransferVouchers, AreNotSavedWhenTheLinesBeingEnteredAreGone)
{
    list();
    ASSERT_TRUE(listAgain());
    test::inNextDialog([&](QWidget& editor) {
        tenant().script("delete from erp_store_transfer_list_temp where jaje_code = '10013'");
        EXPECT_TRUE(press("BtnOK", &editor).startsWith("입력 중인 자료가 변경되어 저장하지 않았습니다."));
    });
    command(Tool::Save);
}

TEST_F(TransferVouchers, AreChangedAndDeletedWhileTheyAreRegistered)
{
    list();
    ASSERT_TRUE(listAgain());
    tenant().exec("update erp_store_transfer set jeonpyo_state = 'Y' where transfer_idx = 'T1'");
    command(Tool::Save);
    EXPECT_EQ(said(), "상태가 변경되었습니다.") << "requested since it was listed";
    ASSERT_TRUE(listAgain("Y"));
    command(Tool::Save);
    command(Tool::Delete);
    EXPECT_EQ(said(), "수정할 수 없는 상태입니다.|삭제할 수 없는 상태입니다.");
    ASSERT_TRUE(listAgain());
    command(Tool::Delete);
    EXPECT_EQ(ask("select string_agg(transfer_list_idx, ' ') from erp_store_transfer_list "
                  "where transfer_idx like 'T_'"),
              "L21 L22 L23")
        << "its lines go with it, and no others";
    EXPECT_TRUE(screen->grid().goTo({{"transfer_idx", "T2"}}));
}

TEST_F(TransferVouchers, TheSenderRequestsAndCancelsAndTheReceiverConfirms)
{
    const auto states = [] {
        return ask("select string_agg(jeonpyo_state, '' order by transfer_idx) "
                   "from erp_store_transfer where transfer_idx like 'T_'");
    };
    become("STORE2"); // gets the first, and sends the second
    list();
    for (const auto& [button, moved] :
         {std::pair("BtnRequest", "NY"), {"BtnConfirm", "AY"}, {"BtnCancel", "AN"}}) {
        for (const char* voucher : {"T1", "T2"})
            screen->grid().model().tick(screen->grid().model().find({{"transfer_idx", voucher}}), true);
        press(button);
        EXPECT_EQ(states(), moved) << button;
    }
}

TEST_F(TransferVouchers, AStoreEntersItsOwnAndAUserOfOneBrandChoosesItBeforeTheStore)
{
    become("STORE2");
    list();
    test::inNextDialog(
        [](QWidget& editor) { EXPECT_FALSE(test::find(editor, "OptionFromStore")->isEnabled()); });
    command(Tool::New);

    become("HEADBRAND");
    list();
    test::inNextDialog([&](QWidget& editor) {
        test::type(editor, "OptionFromStore", "홍대\n");
        EXPECT_EQ(said(), "브랜드를 선택후 사용하실 수 있습니다.");
        test::inNextDialog([](QWidget& centers) { test::click(centers, "BtnOK"); });
        press("BtnCenterSelect", &editor);
        EXPECT_EQ(editor.findChild<FilterBar*>()->expand("%center%"), "김포물류센터");
    });
    command(Tool::New);
}
