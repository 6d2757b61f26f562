#include "tills.h"

// What 강남점 takes money from the drawer for and puts some in. Other stores have codes of their own.
class CashCodes : public Tills {
  protected:
    CashCodes()
    {
        ask("insert into ac_master (store_idx, acct_gb, acct_cd, acct_nm) select 'I24010200003', '2', '00' "
            "|| "
            "n, '남의 분류' from generate_series(4, 9) n");
        ask("insert into ac_detail (store_idx, acct_gb, acct_cd, det_cd, det_nm) select 'I24010200003', '2', "
            "'00' || n, '001', '남의 항목' from generate_series(4, 9) n");
    }
    // Does something in the dialog of new expenses.
    static void enter(Screen& screen, const std::function<void(QWidget& dialog)>& act)
    {
        inNextDialog(act);
        click(screen, "BtnNewOut");
    }
    static void addCategory(const QByteArray& name)
    {
        ask("insert into ac_master (store_idx, acct_gb, acct_nm) values (:owner, '2', '" + name + "')");
    }
};

TEST_F(CashCodes, ItemsStandUnderTheirCategory)
{
    Screen& screen = open(ShowTellerCodeForm);
    EXPECT_EQ(captioned(screen, "GridOut", 0), "분류코드 001|분류명칭 본사공급|사용여부 사용");
    EXPECT_EQ(captioned(screen, "GridOutItems", 0), "계정코드 002|계정명칭 소스류|사용여부 사용");
    EXPECT_EQ(column(screen, "GridOutItems", "det_nm"), (QStringList{"소스류", "육류"}));
}

TEST_F(CashCodes, TheFloatAndItemsWithEntriesAreNotDeleted)
{
    Screen& screen = open(ShowTellerCodeForm);
    goTo(screen, "GridInItems", "det_cd", "001");
    screen.command(Tool::Delete);
    EXPECT_EQ(said(), "준비금은 삭제할 수 없습니다.");
    ask("delete from ac_info");
    ask("insert into ac_info (store_idx, acct_gb, acct_cd, det_cd) select store_idx, acct_gb, acct_cd, "
        "det_cd from ac_detail where store_idx = :owner and det_nm = '육류' or store_idx = 'I24010200003' "
        "and det_nm = '소스류'");
    ask("insert into ac_info (store_idx, acct_gb, acct_cd, det_cd) values (:owner, '1', '001', '002'), "
        "(:owner, '2', '002', '002')"); // numbered like the sauces
    for (const char* item : {"육류", "소스류"}) {
        goTo(screen, "GridOutItems", "det_nm", item);
        screen.command(Tool::Delete);
    }
    EXPECT_EQ(column(screen, "GridOutItems", "det_nm"), QStringList("육류"));
}

TEST_F(CashCodes, AreStoppedAndUsedAgainInTheFocusedList)
{
    Screen& screen = open(ShowTellerCodeForm);
    for (const auto& [list, table, code] : {std::tuple("GridIn", "ac_master", "1,"),
                                            {"GridOut", "ac_master", "2,"},
                                            {"GridInItems", "ac_detail", "1,"},
                                            {"GridOutItems", "ac_detail", "2,"}})
        for (const auto& [button, use] : {std::pair("BtnStop", "N"), {"BtnUse", "Y"}}) {
            gridOf(screen, list).setFocus();
            click(screen, button);
            EXPECT_EQ(fetch(table, "acct_gb, use_yn"), QString(code) + use) << list;
        }
}

TEST_F(CashCodes, AreEnteredOneAfterTheOtherUnderTheChosenCategory)
{
    enter(open(ShowTellerCodeForm), [&](QWidget& dialog) {
        EXPECT_EQ(find<QComboBox>(dialog, "ComboCategory")->count(), 3) << "those of this store";
        for (const char* name : {"가", "나"}) {
            type(dialog, "acct_nm", name);
            click(dialog, "BtnSave1");
            EXPECT_EQ(find<QLineEdit>(dialog, "acct_nm")->text(), "") << "for the next";
        }
        type(dialog, "det_nm", "항목");
        click(dialog, "BtnSave2");
        EXPECT_EQ(messages.last(), "분류코드에서 항목을 선택해 주십시오.");
        choose(dialog, "ComboCategory", "나");
        click(dialog, "BtnSave2");
        type(dialog, "acct_nm", "다");
        click(dialog, "BtnSave1");
        EXPECT_EQ(find<QComboBox>(dialog, "ComboCategory")->currentText(), "나");
    });
    EXPECT_EQ(ask("select acct_nm from ac_detail join ac_master using (store_idx, acct_gb, acct_cd) "
                  "where store_idx = :owner and det_nm = '항목'"),
              "나");
}

TEST_F(CashCodes, AreDeletedByTheirNameInThisListAlone)
{
    addCategory("나");
    ask("insert into ac_detail (store_idx, acct_gb, acct_cd, det_nm) select store_idx, acct_gb, acct_cd, "
        "'항목' from ac_master where acct_nm = '나'");
    enter(open(ShowTellerCodeForm), [&](QWidget& dialog) {
        EXPECT_EQ(press("BtnDelete1", &dialog), "명칭을 입력해 주십시오.");
        for (const char* name : {"남의 분류", "기타입금"}) { // of another store, of the other kind
            type(dialog, "acct_nm", name);
            EXPECT_TRUE(press("BtnDelete1", &dialog).endsWith("자료가 존재하지 않습니다.\n확인해주십시오."))
                << name;
        }
        choose(dialog, "ComboCategory", "나");
        type(dialog, "det_nm", "항목");
        click(dialog, "BtnDelete2");
        EXPECT_EQ(messages.last(), "[항목]가 삭제되었습니다.");
        for (const char* name :
             {"항목", "남의 항목", "채소"}) { // gone, of another store, of another category
            type(dialog, "det_nm", name);
            click(dialog, "BtnDelete2");
            EXPECT_EQ(messages.last(),
                      QString("[%1] 은(는) 자료가 존재하지 않습니다.\n확인해주십시오.").arg(name));
        }
    });
}

TEST_F(CashCodes, NoItemOutlivesItsCategory)
{
    addCategory("가");
    addCategory("나");
    const QString refused = "계정에 자료가 존재하여 삭제할 수 없습니다.";
    Screen& screen = open(ShowTellerCodeForm);
    enter(screen, [&](QWidget& dialog) {
        type(dialog, "det_nm", "항목");
        choose(dialog, "ComboCategory", "가");
        {
            const Rival rival = meanwhile("delete from ac_master where acct_nm = '가'");
            click(dialog, "BtnSave2");
        }
        EXPECT_EQ(ask("select count(*) from ac_detail where det_nm = '항목'"), "0");
        choose(dialog, "ComboCategory", "나");
        click(dialog, "BtnSave2");
        type(dialog, "acct_nm", "나");
        click(dialog, "BtnDelete1");
        EXPECT_EQ(messages.last(), refused);
    });
    ask("delete from ac_detail where det_nm = '항목'");
    screen.command(Tool::Refresh);
    goTo(screen, "GridOut", "acct_nm", "나");
    const Rival rival = meanwhile("insert into ac_detail (store_idx, acct_gb, acct_cd, det_nm) select "
                                  "store_idx, acct_gb, acct_cd, '새것' from ac_master where acct_nm = '나'");
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), refused);
}

TEST_F(CashCodes, OfTwoWithOneNameTheChosenIsRenamedOrDeleted)
{
    ask("insert into ac_master (store_idx, acct_gb, acct_cd, acct_nm) select :owner, kind, '90' || n, '잡비' "
        "from generate_series(1, 3) n, unnest('{1,2}'::text[]) kind");
    ask("insert into ac_detail (store_idx, acct_gb, acct_cd, det_cd) values (:owner, '1', '902', '001'), "
        "('I24010200003', '2', '902', '001')");
    Screen& screen = open(ShowTellerCodeForm);
    goTo(screen, "GridOut", "acct_cd", "902");
    messages.answers = {2};
    for (int turn = 0; turn < 2; ++turn) // the first time it is kept
        screen.command(Tool::Delete);
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "acct_nm", odd);
        click(dialog, "BtnSave1");
    });
    screen.command(Tool::Save); // the cursor has gone on to the next
    EXPECT_EQ(
        ask("select acct_cd, acct_nm from ac_master where acct_cd > '900' and acct_gb = '2' order by 1"),
        "901,잡비|903," + odd);

    ask("update ac_master set acct_nm = '잡비' where acct_cd = '903'");
    goTo(screen, "GridOut", "acct_cd", "903");
    inNextDialog([](QWidget& dialog) { click(dialog, "BtnDelete1"); });
    screen.command(Tool::Save);
    EXPECT_EQ(ask("select acct_gb, acct_cd from ac_master where acct_nm = '잡비' order by 1, 2"),
              "1,901|1,902|1,903|2,901");
}

TEST_F(CashCodes, AnIncomeMayHaveTheNameOfAnExpense)
{
    ask("delete from ac_master where store_idx = :owner and acct_gb = '1'");
    Screen& screen = open(ShowTellerCodeForm);
    EXPECT_EQ(gridOf(screen, "GridIn").lineCount(), 0);
    inNextDialog([](QWidget& dialog) {
        type(dialog, "acct_nm", "운영비"); // also a kind of expense
        click(dialog, "BtnSave1");
    });
    click(screen, "BtnNewIn");
    EXPECT_EQ(column(screen, "GridIn", "acct_nm"), QStringList("운영비"));
    EXPECT_EQ(column(screen, "GridIn", "use_yn"), QStringList("사용"));
}
