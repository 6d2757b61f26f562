#include "purchases.h"

namespace {

class Returns : public Purchases {
  protected:
    QString returned() { return enter(ShowReturnInMasterForm, "새벽", {{"대파", "2"}}); }
    // In the editor of the one on which the list stands.
    void change(const std::function<void(QWidget& editor)>& act)
    {
        test::inNextDialog(act);
        command(Tool::Save);
    }
    // By a colleague.
    void setState(const QString& voucher, const QByteArray& state)
    {
        ask("update erp_return_in_master set re_m_state = '" + state + "' where re_statement_cd = '" +
            voucher.toUtf8() + "' returning 1");
    }
};

} // namespace

TEST_F(Returns, AChangedOneCountsOnceOnItsNewDay)
{
    const int leeks = stock("대파");
    const QString voucher = returned();
    for (const int day : {3, 5})
        change([&](QWidget& editor) {
            test::type(editor, "EditBigo", "시든 잎");
            test::find<QDateEdit>(editor, "EditInDT")->setDate(QDate::currentDate().addDays(-day));
            test::typeCell(editor, work, 0, "or_c_quamtity", QString::number(day));
            EXPECT_EQ(press("BtnSave", &editor), "");
        });
    EXPECT_EQ(leeksByDay("return_qty"), "5:5");
    EXPECT_EQ(stored("erp_return_in_client", voucher), "(V,1,0001,1개,01,3500,5,17500,0,17500,,,,)");
    change([&](QWidget& editor) {
        EXPECT_EQ(header(editor), "브랜드 누리봄밥상/1|매장 강남점|거래처 새벽시장 채소|반품일자 " + day(5) +
                                      "|비고 시든 잎");
    });
    EXPECT_EQ(current().replace(voucher, "V"),
              "전표번호 V|반품일자 " + day(5) +
                  "|거래처명 새벽시장 채소|상태구분 반품준비|반품금액 17,500.00|반품세액 0.00|"
                  "반품합계 17,500.00|판매금액 0|판매세액 0|판매합계 0|비고 시든 잎");
    EXPECT_EQ(history(voucher), "반품입고-2 반품삭제2 반품수정-3 반품삭제3 반품수정-5");
    EXPECT_EQ(stock("대파"), leeks - 5);
}

TEST_F(Returns, ADeletedOneGivesItsStockBack)
{
    const int leeks = stock("대파");
    const QString voucher = returned();
    command(Tool::Delete);
    EXPECT_EQ(said(), "경고 : " + voucher + " 반품전표를 삭제하시겠습니까?");
    EXPECT_EQ(stored("erp_return_in_client", voucher), "");
    EXPECT_EQ(history(voucher), "반품입고-2 반품삭제2");
    EXPECT_EQ(stock("대파"), leeks);
}

TEST_F(Returns, AConfirmedOneStaysAsItIsUntilThatIsTakenBackInTheListOfConfirmedOnes)
{
    const int leeks = stock("대파");
    returned();
    EXPECT_EQ(press("BtnDec"), "반품확정을 하시겠습니까?");
    EXPECT_EQ(press("BtnDec"), "반품준비 상태가 아닙니다.");
    command(Tool::Save);
    command(Tool::Delete);
    EXPECT_EQ(said(), "반품확정된 반품등록은 수정할수 없습니다! 전표취소 후 수정하여 주십시요!|"
                      "반품확정된 반품등록은 삭제할수 없습니다! 전표취소 후 삭제하여 주십시요!");
    EXPECT_EQ(stock("대파"), leeks - 2);

    test::choose(*screen, "EditStateSh", "반품확정");
    screen->search();
    EXPECT_EQ(press("BtnCen"), "반품취소을 하시겠습니까?|전표취소 작업이 완료되었습니다.");
}

TEST_F(Returns, TheListFollowsAColleagueWhoConfirmedOne)
{
    setState(returned(), "반품확정");
    EXPECT_EQ(press("BtnDec"), "반품준비 상태가 아닙니다.");
    EXPECT_EQ(test::cell(*screen, first, screen->grid().currentLine(), "stage"), "반품확정");
}

TEST_F(Returns, AnEditorChangesNothingOnceAColleagueHasConfirmedIt)
{
    const QString voucher = returned();
    change([&](QWidget& editor) {
        setState(voucher, "반품확정");
        EXPECT_EQ(press("BtnInsert", &editor) + press("BtnDel", &editor) + press("BtnSave", &editor),
                  "발주완료된 전표만 등록이 가능합니다.발주완료된 전표만 삭제가 가능합니다.발주완료된 "
                  "전표만 저장이 가능합니다.");
    });
}

TEST_F(Returns, TypedPricesAndQuantitiesTouchNoColleagues)
{
    returned();
    change([&](QWidget& editor) {
        test::workBeside("erp_order_work_client", "or_work_cd", "or_c_quamtity");
        test::typeCell(editor, work, 0, "or_c_cost", "1\b"); // emptied
        EXPECT_EQ(test::cell(editor, work, 0, "or_c_money"), "0.00");
        test::typeCell(editor, work, 0, "or_c_cost", "3500");
        test::typeCell(editor, work, 0, "or_c_quamtity", "3");
        EXPECT_EQ(ask("select string_agg(concat(or_c_quamtity, ' ', or_c_cost), '') from "
                      "erp_order_work_client where or_work_cd = 'colleague'"),
                  "99 3500");
    });
}

TEST_F(Returns, SplitTheTaxOffTheirTotal)
{
    enter(ShowReturnInMasterForm, "한길", {{"주방세제", "1", "220"}});
    for (const char* grid : {first, second})
        for (const auto& [field, amount] :
             {std::pair("money", "200.00"), {"tax", "20.00"}, {"total", "220.00"}})
            EXPECT_EQ(test::cell(*screen, grid, test::gridOf(*screen, grid).currentLine(), field), amount);
}
