#include "store_vouchers.h"

#include "ordering/shipments/screens.h"

#include <QComboBox>

using VoucherReports = StoreVouchers;

TEST_F(VoucherReports, HaveTheSumsOfEachVoucher)
{
    Screen& screen = list(ShowOrderPresentConditionForm);
    const auto column = [&](const char* field) { return test::column(screen, "AdvStringGrid8", field); };
    EXPECT_EQ(column("BALJU_DATE"), QStringList({"2020-03-02", "", "소 계", "2020-03-02", "", "소 계"}));
    EXPECT_EQ(column("JAJE_NAME"), QStringList({"가래떡", "국수", "", "가래떡", "국수", ""}));
    EXPECT_EQ(column("TOTAL_SUM"), QStringList({"1,100", "4,400", "5,500", "1,100", "4,400", "5,500"}));
    const grid::Model& model = test::gridOf(screen, "AdvStringGrid8").model();
    EXPECT_EQ(model.footerText(model.columnOf("TOTAL_SUM")), "11,000");
}

TEST_F(VoucherReports, AreOfOneKindFromTheNextSearchOn)
{
    Screen& screen = list(ShowOrderPresentConditionForm);
    test::choose(screen, "optionJeonpyoKind", "기타출고");
    EXPECT_EQ(reported(screen), QStringList({"T01", "T02"})); // until the next search
    test::click(screen, "BtnOpen");
    EXPECT_EQ(reported(screen), QStringList({"T03"}));
}

TEST_F(VoucherReports, AreOfTheStatesOfTheirWindow)
{
    EXPECT_EQ(reported(list(ShowChulgoPresentConditionForm)), QStringList({"T04", "T05"}));
    EXPECT_EQ(reported(list(ShowBanpumPresentConditionForm)), QStringList({"R01", "R02"}));
}

TEST_F(VoucherReports, OfReturnsCanBeNarrowedToAStateUntilTheReset)
{
    Screen& returns = list(ShowBanpumPresentConditionForm);
    test::choose(returns, "optionJeonpyoState", "반품확정");
    test::click(returns, "BtnOpen");
    EXPECT_EQ(reported(returns), QStringList({"R02"}));
    test::click(returns, "btnReset");
    EXPECT_EQ(test::find<QComboBox>(returns, "optionJeonpyoState")->currentText(), "선택하세요");
}

TEST_F(VoucherReports, AreExportedAlsoWithoutLines)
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
