#include "tills.h"

// 강남점 has the groups "001" of two neighbourhoods and "002" of one. Others have rows under the same
// numbers.
class Addresses : public Tills {
  protected:
    Addresses()
    {
        ask("insert into cm_addr1 (store_idx, addr1_cd, addr1_nm) values ('I24010200003', '004', '남의 "
            "그룹')");
        ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd, addr2_nm) values "
            "('I24010200003', '003', '009', '남의 동'), ('I24010200003', '004', '001', '남의 동')");
        ask("insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm) values "
            "('I24010200003', '003', '001', '009', '남의 지역'), ('I24010200003', '001', '002', '009', '남의 "
            "지역')");
    }
    static void standAt(const Screen& screen, const QString& group, const QString& neighbourhood)
    {
        goTo(screen, "GridAddr1", "addr1_cd", group);
        goTo(screen, "GridAddr2", "addr2_cd", neighbourhood);
    }
};

TEST_F(Addresses, AreEnteredLevelByLevelInOneDialog)
{
    Screen& screen = open(ShowShortCutAddressCodeForm);
    EXPECT_EQ(captioned(screen, "GridAddr1", 0), "명칭 사무실|사용여부 사용");
    EXPECT_EQ(gridOf(screen, "GridAddr1").lineCount(), 2);
    goTo(screen, "GridAddr1", "addr1_cd", "001");
    EXPECT_EQ(column(screen, "GridAddr2", "addr2_nm"), (QStringList{"누리동", "한빛동"}));
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "addr1_nm", odd);
        click(dialog, "BtnSave1");
        choose(dialog, "ComboGroup", odd);
        type(dialog, "addr2_nm", "누리동"); // as in another group
        click(dialog, "BtnSave2");
        EXPECT_EQ(find<QComboBox>(dialog, "ComboDong")->count(), 1);
        EXPECT_EQ(find<QComboBox>(dialog, "ComboDong")->currentText(), "누리동") << "the first there is";
        for (const auto& [group, neighbourhood] : {std::pair(QString("사무실"), "중앙동"), {odd, "누리동"}}) {
            choose(dialog, "ComboGroup", group);
            EXPECT_EQ(find<QComboBox>(dialog, "ComboDong")->currentText(), neighbourhood);
        }
        click(dialog, "BtnSave3");
        EXPECT_EQ(messages.last(), "지역명칭을 확인해주십시오.");
        type(dialog, "addr3_nm", "1번지");
        click(dialog, "BtnSave3");
    });
    screen.command(Tool::New);
    EXPECT_EQ(fetch("cm_addr3", "addr1_cd, addr2_cd, addr3_cd"), "003,001,001");
    EXPECT_EQ(column(screen, "GridAddr3", "addr3_nm"), QStringList{"1번지"});
}

TEST_F(Addresses, SavingOneLevelKeepsTheNameTypedForAnother)
{
    Screen& screen = open(ShowShortCutAddressCodeForm);
    standAt(screen, "001", "002");
    inNextDialog([](QWidget& dialog) {
        EXPECT_FALSE(find(dialog, "addr3_nm")->isEnabled()) << "there is none below";
        type(dialog, "addr1_nm", "아파트 단지");
        type(dialog, "addr2_nm", "한빛2동");
        click(dialog, "BtnSave2");
        EXPECT_TRUE(dialog.isVisible());
        click(dialog, "BtnSave1");
        EXPECT_FALSE(dialog.isVisible());
    });
    screen.command(Tool::Save);
    EXPECT_EQ(gridOf(screen, "GridAddr2").currentRow()->text("addr2_nm"), "한빛2동");
    EXPECT_EQ(find<QLineEdit>(screen, "Shown_addr2_nm")->text(), "한빛2동");
}

TEST_F(Addresses, AreStoppedAndUsedAgainOnEachLevel)
{
    Screen& screen = open(ShowShortCutAddressCodeForm);
    standAt(screen, "001", "001");
    for (const auto& [table, number] : {std::pair("cm_addr1", ""), {"cm_addr2", "2"}, {"cm_addr3", "3"}}) {
        for (const auto& [button, use] : {std::pair("BtnStop", "001,N"), {"BtnUse", "001,Y"}}) {
            click(screen, QByteArray(button) + number);
            EXPECT_EQ(fetch(table, "addr1_cd, use_yn"), use) << table;
        }
        EXPECT_EQ(gridOf(screen, "GridAddr2").currentRow()->text("addr2_nm"), "누리동") << "stays chosen";
    }
}

TEST_F(Addresses, OnlyThoseWithoutOthersBelowAreDeleted)
{
    ask("insert into cm_addr1 (store_idx, addr1_cd, addr1_nm) values (:owner, '004', 'x'), (:owner, '005', "
        "'y')");
    ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd) values (:owner, '001', '003')");
    Screen& screen = open(ShowShortCutAddressCodeForm);
    goTo(screen, "GridAddr1", "addr1_cd", "001");
    screen.command(Tool::Delete);
    EXPECT_EQ(said(), "삭제할 수가 없습니다.");
    for (const char* group : {"004", "005"}) {
        goTo(screen, "GridAddr1", "addr1_cd", group);
        if (group == QByteArray("005")) // a colleague
            ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd) values (:owner, '005', '001')");
        screen.command(Tool::Delete);
    }
    EXPECT_EQ(ask("select addr1_cd from cm_addr1 where store_idx = :owner order by 1"), "001|002|005");

    for (const char* neighbourhood : {"002", "003"}) {
        standAt(screen, "001", neighbourhood);
        if (neighbourhood == QByteArray("003")) // a colleague
            ask("insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm) values "
                "(:owner, '001', '003', '001', '0번지')");
        screen.command(Tool::Delete);
    }
    EXPECT_EQ(ask("select addr2_cd from cm_addr2 where store_idx = :owner and addr1_cd = '001' order by 1"),
              "001|003");
}

TEST_F(Addresses, ADeletedOneLeavesThoseWithItsNumberElsewhere)
{
    ask("insert into cm_addr1 (store_idx, addr1_cd, addr1_nm) values (:owner, '004', 'x')");
    ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd) values (:owner, '002', '002')");
    ask("insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm) values "
        "(:owner, '002', '002', '009', '0번지'), (:owner, '001', '009', '001', '힣')");
    Screen& screen = open(ShowShortCutAddressCodeForm);
    goTo(screen, "GridAddr1", "addr1_cd", "004");
    screen.command(Tool::Delete);
    standAt(screen, "001", "002");
    screen.command(Tool::Delete);
    EXPECT_EQ(column(screen, "GridAddr2", "addr2_nm"), QStringList{"누리동"});
    goTo(screen, "GridAddr3", "addr3_cd", "001");
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from cm_addr1 where addr1_cd = '004'"), "1") << "another store's";
    EXPECT_EQ(ask("select addr1_cd from cm_addr2 where store_idx = :owner and addr2_cd = '002'"), "002");
    EXPECT_EQ(ask("select addr3_nm from cm_addr3 where store_idx = :owner order by 1"),
              "0번지|누리마을 2단지|중앙빌딩|힣");
}
