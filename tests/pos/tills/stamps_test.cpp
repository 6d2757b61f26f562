#include "tills.h"

#include <QAbstractButton>

// 강남점 follows its brand, where 10 stamps are worth 5,000.
class Stamps : public Tills {
  protected:
    explicit Stamps(const QString& id = "STORE1") : Tills(id) {}
    // With a card of its own, of 16 stamps.
    static Screen& openOwn()
    {
        ask("update dc_code set bigo = 'STNBR', send_yn = 'Y' where store_idx = :owner and dc_cd = '900070'");
        ask("insert into os_stamp_mode (st_store_idx, st_mode, st_store_qty, st_cut_qty, st_amt) "
            "values (:owner, '2', 0, 16, 5000)");
        return open(ShowStampInfoForm);
    }
    static QString rules()
    {
        return ask("select st_mode, st_store_qty, st_cut_qty, st_amt from os_stamp_mode where st_store_idx = "
                   ":owner");
    }
    static QString count(const Screen& screen) { return find<QLineEdit>(screen, "st_cut_qty")->text(); }
};

TEST_F(Stamps, AStoreReadsTheRulesOfTheBrandItFollows)
{
    Screen& screen = open(ShowStampInfoForm);
    EXPECT_EQ(find<QLineEdit>(screen, "st_amt")->text(), "5,000");
    EXPECT_TRUE(find<QLineEdit>(screen, "st_amt")->isReadOnly());
    EXPECT_FALSE(find(screen, "st_mode")->isEnabled());
    for (const char* ofHeadOffice : {"BtnGoods", "BtnSend"})
        EXPECT_FALSE(find(screen, ofHeadOffice)->isVisible()) << ofHeadOffice;
}

TEST_F(Stamps, ACardOfItsOwnTakesUpToSixteen)
{
    Screen& screen = open(ShowStampInfoForm);
    click(screen, "bigo3");
    for (const char* count : {"16", "17"}) {
        type(screen, "st_cut_qty", count);
        click(screen, "BtnSave");
    }
    EXPECT_EQ(fetch("dc_code", "bigo"), "STNBR");
    EXPECT_EQ(rules(), "2,0,16,5000");
    leavesWork = true;
}

TEST_F(Stamps, ALookAtTheBrandKeepsTheOwnNumbers)
{
    Screen& screen = openOwn();
    type(screen, "st_cut_qty", "15");
    for (const char* basis : {"bigo1", "bigo1", "bigo3"}) // on second thoughts
        click(screen, basis);
    EXPECT_EQ(count(screen), "15");
    click(screen, "bigo1");
    screen.command(Tool::Refresh); // begins anew
    for (const char* basis : {"bigo1", "bigo3"})
        click(screen, basis);
    EXPECT_EQ(count(screen), "16");
}

TEST_F(Stamps, AreSwitchedOffWithoutLosingTheirRules)
{
    Screen& screen = openOwn();
    ask("update os_stamp_mode set st_amt = 700 where st_store_idx = :owner"); // by a colleague
    type(screen, "st_cut_qty", "12");
    click(screen, "BtnSave");
    choose(screen, "use_yn", "미사용");
    click(screen, "BtnSave");
    EXPECT_EQ(fetch("dc_code", "bigo, use_yn"), ",N");
    EXPECT_EQ(rules(), "2,0,12,700");
}

TEST_F(Stamps, ACardOfItsOwnBeginsWithTheNumbersOfTheBrand)
{
    ask("insert into os_stamp_mode (st_store_idx, st_mode, st_store_qty, st_cut_qty, st_amt) "
        "values (:owner, '2', 0, 12, 700)"); // from an earlier card
    Screen& screen = open(ShowStampInfoForm);
    click(screen, "bigo2");
    click(screen, "BtnSave");
    EXPECT_EQ(rules(), "2,0,10,5000");
}

TEST_F(Stamps, NoStoreFollowsABrandWithoutRules)
{
    Screen& screen = openOwn();
    ask("delete from os_stamp_mode");
    click(screen, "bigo1");
    EXPECT_TRUE(messages.last().startsWith("브랜드 설정된 값이 없습니다."));
    EXPECT_TRUE(find<QAbstractButton>(screen, "bigo2")->isChecked());
    leavesWork = true;
}

class StampsOfHeadOffice : public Stamps {
  protected:
    StampsOfHeadOffice() : Stamps("HEAD") {}
    static Screen& openBrand()
    {
        Screen& screen = open(ShowStampInfoForm);
        choose(screen, "OptionBrand", "누리봄밥상");
        return screen;
    }
    // In the dialog that sends them to stores.
    static void send(const std::function<void(QWidget& dialog)>& act)
    {
        Screen& screen = openBrand();
        inNextDialog(act);
        click(screen, "BtnSend");
    }
};

TEST_F(StampsOfHeadOffice, EachRuleStandsAtItsCaption)
{
    ask("update os_stamp_mode set st_mode = '1', st_store_qty = 3, st_cut_qty = 4, st_amt = 5 "
        "where st_store_idx = :owner");
    Screen& screen = openBrand();
    EXPECT_FALSE(find(screen, "bigo2")->isEnabled()) << "for stores";
    EXPECT_EQ(captioned(screen), "사용여부 사용/2|차감기준 적립된 날짜 순으로 차감/2|사용매장적립기준수량 "
                                 "3|사용시차감수량 4|사용시할인금액 5");
}

TEST_F(StampsOfHeadOffice, RulesThatCouldNotBeReadAreNotOverwritten)
{
    Screen& screen = open(ShowStampInfoForm);
    login.keepChanges();
    test::asMaker("alter table os_stamp_mode rename to away");
    screen.command(Tool::Refresh);
    test::asMaker("alter table away rename to os_stamp_mode");
    const QByteArray inUse = "select count(*) from dc_code where dc_cd = '900070' and use_yn = 'Y'";
    const QString before = ask(inUse);
    click(screen, "BtnSave");
    EXPECT_TRUE(messages.last().endsWith("다시 조회해주십시오."));
    EXPECT_EQ(ask(inUse), before);
}

TEST_F(StampsOfHeadOffice, OnlyChangedRulesAreWritten)
{
    Screen& screen = open(ShowStampInfoForm);
    ask("update os_stamp_mode set st_amt = 700"); // by a colleague
    choose(screen, "st_mode", "적립된 날짜 순으로 차감");
    type(screen, "st_store_qty", "6");
    type(screen, "st_cut_qty", "9");
    click(screen, "BtnSave");
    EXPECT_EQ(rules(), "1,6,9,700");
}

TEST_F(StampsOfHeadOffice, GoodsAreTakenOutClassByClassWhenThatIsApplied)
{
    ask("insert into pi_1 (store_idx, prod_l1_nm, use_yn) values (:owner, '옛', 'N')");
    ask("update pi_master set send_yn = case prod_cd when '000001' then 'N' else 'Y' end "
        "where store_idx = :owner");
    const QByteArray off = "select count(*) from pi_master where store_idx = :owner and dccode_use = 'N'";
    const int before = ask(off).toInt();
    Screen& screen = openBrand();
    for (const char* button : {"BtnClose", "BtnApply"}) {
        EXPECT_EQ(ask(off).toInt(), before);
        inNextDialog([&](QWidget& dialog) {
            for (const char* other : {"매실차", "비빔냉면"}) // of another class, no longer sold
                EXPECT_FALSE(column(dialog, "GridRight", "name").contains(other)) << other;
            for (int turn = 0; turn < 2; ++turn) {
                const QString code = gridOf(dialog, "GridRight").currentRow()->text("code");
                click(dialog, "BtnRemove");
                EXPECT_EQ(gridOf(dialog, "GridLeft").currentRow()->text("code"), code);
            }
            EXPECT_EQ(find<QComboBox>(dialog, "OptionLargeGroup")->count(), 5);
            choose(dialog, "OptionLargeGroup", "포장상품");
            EXPECT_EQ(captioned(dialog, "GridRight", 0), "코드 000022|상품명 햅쌀 4kg");
            EXPECT_EQ(column(dialog, "GridRight", "name"),
                      QStringList({"햅쌀 4kg", "제철나물 한봉", "포기김치 1kg"}));
            EXPECT_NO_THROW(login.database.session()->query("select from pi_master for update nowait"));
            click(dialog, button);
        });
        click(screen, "BtnGoods");
    }
    EXPECT_EQ(ask(off).toInt(), before + 2);
    EXPECT_EQ(ask("select count(*) from pi_master where store_idx <> :owner and dccode_use = 'N'"), "0")
        << "not sent yet";
    EXPECT_EQ(fetch("pi_master", "prod_cd, dccode_use"), "000001,N") << "other changes go on waiting";
}

TEST_F(StampsOfHeadOffice, AreSentToTheChosenStoresOfTheBrandOnceConfirmed)
{
    asMaker("update directory.ecm_store_info set store_use = 'N' where store_nm = '강남역점'");
    tenant().exec("update dc_code set use_yn = 'N', bigo = null where dc_cd = '900070'");
    ask("update dc_code set use_yn = 'Y' where store_idx = :owner and dc_cd = '900070'");
    send([&](QWidget& dialog) {
        for (const char* other : {"강남역점", "홍대점"}) // closed, of another brand
            EXPECT_FALSE(column(dialog, "GridLeft", "name").contains(other)) << other;
        click(dialog, "BtnAddAll");
        EXPECT_EQ(gridOf(dialog, "GridLeft").lineCount(), 0);
        click(dialog, "BtnRemoveAll");
        EXPECT_EQ(press("BtnApply", &dialog), "적용 할 매장을 선택하세요.");
        goTo(dialog, "GridLeft", "name", "강남점");
        click(dialog, "BtnAdd");
        messages.answers = {2};
        click(dialog, "BtnApply");
        EXPECT_EQ(ask("select count(*) from os_trans_bigdata"), "0") << "not before it is confirmed";
        click(dialog, "BtnApply");
    });
    EXPECT_EQ(messages.last(), "매장 전송에 성공하였습니다.");
    EXPECT_EQ(ask("select distinct store_nm from os_trans_bigdata join directory.ecm_store_info using "
                  "(store_idx)"),
              "강남점");
    EXPECT_EQ(ask("select store_idx, dc_cd from dc_code where bigo = 'BRAND' and use_yn = 'Y'"),
              "I24010200001,900070");
}

TEST_F(StampsOfHeadOffice, ACardOfAStoreGivesWayOnlyAfterItsNameWasRead)
{
    tenant().exec("update dc_code set bigo = 'STORE' where dc_cd = '900070' and store_idx = 'I24010200002'");
    send([&](QWidget& dialog) {
        click(dialog, "BtnAddAll");
        messages.answers = {2};
        EXPECT_EQ(press("BtnApply", &dialog),
                  "매장단독 스탬프가 브랜드 스탬프로 바뀌는 매장: 강남역점\n선택된 매장에 적용하시겠습니까?");
    });
}

TEST_F(StampsOfHeadOffice, GoOnInTheStoresWhenTheBrandHasNoneAnyMore)
{
    Screen& screen = openBrand();
    choose(screen, "use_yn", "미사용");
    click(screen, "BtnSave");
    EXPECT_TRUE(messages.last().contains("계속 사용"));
}

TEST_F(StampsOfHeadOffice, NothingIsSentWithoutGoodsToCollectFor)
{
    ask("update pi_master set dccode_use = 'N' where store_idx = :owner");
    send([&](QWidget& dialog) {
        click(dialog, "BtnAddAll");
        EXPECT_TRUE(press("BtnApply", &dialog).startsWith("스탬프 적용 할 상품이 없습니다."));
    });
}

TEST_F(StampsOfHeadOffice, TheTillEndsWithTheGoodsOfTheBrand)
{
    ask("insert into pi_master (store_idx, prod_cd, prod_nm, dccode_use) select :owner, 'X''' || n, 'x', "
        "null from generate_series(1, 300) n"); // more than one message holds
    ask("insert into pi_master (store_idx, prod_nm, virtual) values (:owner, '공란', 'Y')");
    ask("update pi_master set dccode_use = 'N' where store_idx = :owner and prod_cd in ('000001', '000002')");
    send([&](QWidget& dialog) {
        goTo(dialog, "GridLeft", "name", "강남점");
        click(dialog, "BtnAdd");
        click(dialog, "BtnApply");
    });
    EXPECT_EQ(ask("select count(*) from os_trans_bigdata where key_field ilike '%code%'"), "4");
    const auto till = login.database.owner();
    till->script(R"(
        create schema till;
        create table till.dc_code as select dc_cd, null as bigo, 'N' as use_yn, send_yn from dc_code where store_idx = 'B24010200001';
        create table till.pi_master as select prod_cd, case dccode_use when 'N' then 'Y' else 'N' end as dccode_use, send_yn
        from pi_master where store_idx = 'B24010200001';
        set search_path = till)");
    for (const db::Row& queued : tenant().query("select key_field from os_trans_bigdata order by trans_no"))
        till->script(queued.text("key_field").toUtf8());
    EXPECT_EQ(
        till->value("select string_agg(prod_cd, '|' order by prod_cd) from pi_master where dccode_use = 'Y'"),
        ask("select prod_cd from pi_master where store_idx = :owner and dccode_use is distinct from 'N' "
            "and virtual = 'N' order by 1"));
    EXPECT_EQ(till->value("select string_agg(dc_cd || bigo, '') from dc_code where use_yn = 'Y'"),
              "900070BRAND");
}
