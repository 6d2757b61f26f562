#include "order_road.h"

#include <QComboBox>
#include <QTest>

// Only 무 must be traced. T2 and T1 leave on the first and the last day of the week, T3 and T4 beyond it. The
// line of T2 has two numbers.
class TraceNumbers : public OrderRoad {
  protected:
    TraceNumbers()
    {
        tenant().script(R"(
            delete from ecm_jaje_master_ext;
            update erp_store_balju set chulgo_date = shipped::date
            from (values ('T1', '2020-03-08'), ('T2', '2020-03-01'), ('T3', '2020-02-29'), ('T4', '2020-03-09')) o (code, shipped)
            where balju_idx = code;
            insert into ecm_jaje_master_ext
            select franchise_idx, jaje_code, case jaje_name when '무' then 'Y' else 'N' end
            from ecm_jaje_master where jaje_name in ('무', '누리된장');
            insert into erp_store_balju_list_ext2 values ('1', 'T21', 'b2', 3), ('2', 'T21', 'a1', 3))");
        list(ShowBaljuJajeMngCodeForm);
    }
    static void enter(QWidget& dialog, const char* number)
    {
        test::type(dialog, "EditMngCode", QString(number) + '\n'); // as a scanner does
        test::keys("3");
        test::click(dialog, "BtnOK");
    }
    void doubleClickNumbers(const QPoint& place = {}) const
    {
        QWidget* numbers = screen->grid(1).table().viewport();
        QTest::mouseClick(numbers, Qt::LeftButton, {}, place);
        QTest::mouseDClick(numbers, Qt::LeftButton, {}, place);
    }
    QStringList counts() const { return test::column(*screen, "GridLines", "cnt"); }
};

TEST_F(TraceNumbers, AreAskedForWhereTheMaterialNeedsThem)
{
    EXPECT_EQ(counts(), QStringList({"2", "0"}));
    EXPECT_EQ(test::captioned(*screen, "GridLines", 0),
              "매장명 강남점|센터명 용인물류센터|전표상태 수주예정|발주날짜 2020-03-02|출고날짜 "
              "2020-03-01|자재명 무|등록건수 2|수량 1|단위 박스|금액 1,000|부가세 100|합계 1,100");
}

TEST_F(TraceNumbers, HangOnTheirLine)
{
    EXPECT_EQ(test::column(*screen, "GridTraces", "mng_code"), QStringList({"a1", "b2"}));
    screen->grid().goTo(1);
    EXPECT_EQ(screen->grid(1).lineCount(), 0);
    EXPECT_EQ(ask("select string_agg(trace_number, ' ') from statement_lines(1, 'T2')"), "b2")
        << "the greatest";
}

TEST_F(TraceNumbers, OpenByADoubleClickWhichAlsoBeginsTheFirst)
{
    screen->grid().goTo(1);
    test::inNextDialog([](QWidget& dialog) { enter(dialog, "c3"); });
    doubleClickNumbers();
    EXPECT_EQ(counts(), QStringList({"2", "1"}));
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "EditQty", "4");
        test::click(dialog, "BtnOK");
    });
    doubleClickNumbers(screen->grid(1).table().visualRect(screen->grid(1).table().currentIndex()).center());
    EXPECT_EQ(line(*screen, "GridTraces"), "c3|4");
}

TEST_F(TraceNumbers, NarrowTheLinesLikeTheirMaterialDoes)
{
    test::type(*screen, "OptionJajeNM", "누리\n");
    EXPECT_EQ(counts(), QStringList());
    test::type(*screen, "OptionJajeNM", "\n");
    test::type(*screen, "OptionMngCode", "B2\n");
    EXPECT_EQ(counts(), QStringList("2"));
}

TEST_F(TraceNumbers, AreWrittenInARowEach)
{
    screen->grid().goTo(1);
    command(Tool::Excel);
    const office::Table sheet =
        office::readWorkbook(folder.filePath("Report/이력번호설정_(2020-03-01_2020-03-08).xlsx"))[0];
    EXPECT_EQ(QStringList({sheet.cell(1, 5), sheet.cell(1, 12), sheet.cell(2, 5), sheet.cell(2, 12),
                           sheet.cell(3, 5)}),
              QStringList({"무", "a1", "", "b2", "무"}))
        << "the material stands in the first row of its line";
}

TEST_F(TraceNumbers, AreDeletedByTheirNames)
{
    command(Tool::Delete);
    EXPECT_EQ(said(), "무 \n이력번호 : a1 (을)를 삭제하시겠습니까?");
    EXPECT_EQ(counts(), QStringList({"1", "0"}));
    EXPECT_EQ(test::column(*screen, "GridTraces", "mng_code"), QStringList("b2"));
}

TEST_F(TraceNumbers, AreNotEnteredForAnotherLineWhenTheirsIsHidden)
{
    tenant().exec("delete from erp_store_balju_list_ext2");
    test::choose(*screen, "OptionRegState", "미설정");
    screen->search();
    const auto begin = [this](const char* number) {
        const auto dialog = test::whenDialogOpens([=](QWidget& dialog) {
            enter(dialog, number);
            dialog.close();
        });
        command(Tool::New);
        return dialog;
    };
    begin("c3");
    delete begin("d4"); // the line has a number now
    EXPECT_EQ(counts(), QStringList("0"));
    test::choose(*screen, "OptionRegState", "설정");
    screen->search();
    EXPECT_EQ(ask("select balju_list_idx, mng_code from erp_store_balju_list_ext2"), "T21,c3");
    EXPECT_EQ(test::column(*screen, "GridTraces", "mng_code"), QStringList("c3"));
}

TEST_F(TraceNumbers, AreThoseOfTheLoginsStoresOrCentre)
{
    tenant().exec("update erp_store_balju set center_code = '002' where balju_idx = 'T2'");
    become("HEADSTORE");
    EXPECT_EQ(list(ShowBaljuJajeMngCodeForm).grid().lineCount(), 0);
    become("CENTER2");
    EXPECT_EQ(list(ShowBaljuJajeMngCodeForm).grid().lineCount(), 1);
    EXPECT_TRUE(line(*screen, "GridLines").endsWith("|0|0|0")) << "it sees no amounts";
    test::find<QCheckBox>(*screen, "OptionJeonpyoState_Y")->click();
    screen->search();
    EXPECT_EQ(screen->grid().lineCount(), 0);
}
