#include "tills.h"

#include <QAbstractButton>
#include <QComboBox>

TEST_F(Tills, CancelReasonsAreNumberedByKindAndStoppedInTheFocusedList)
{
    Screen& screen = open(ShowOrderSaleCancelCodeForm);
    inNextDialog([&](QWidget& dialog) {
        for (const QString& name : {odd, odd.toUpper()}) {
            type(dialog, "clr_nm", name);
            click(dialog, "BtnOK");
        }
    });
    click(screen, "BtnNewSale");
    EXPECT_EQ(messages.texts, QStringList{"중복된 명칭을 사용하였습니다."});
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, clr_nm"), "03|13|" + odd);
    EXPECT_EQ(gridOf(screen, "GridSale").currentRow()->text("clr_nm"), odd);
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "clr_nm", odd);
        click(dialog, "BtnOK");
    });
    click(screen, "BtnNewOrder");
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd"), "01|13");

    goTo(screen, "GridSale", "clr_cd", "10");
    click(screen, "BtnUse");
    EXPECT_EQ(fetch("cm_cancel"), "");
    click(screen, "BtnStop");
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, use_yn"), "03|10|N");
    EXPECT_EQ(gridOf(screen, "GridSale").currentRow()->text("use_yn"), "N");
}

TEST_F(Tills, AddressesAreEnteredOnThreeLevelsAndDeletedFromTheLast)
{
    Screen& screen = open(ShowShortCutAddressCodeForm);
    goTo(screen, "GridAddr1", "addr1_cd", "001");
    EXPECT_EQ(column(screen, "GridAddr2", "addr2_nm"), (QStringList{"누리동", "한빛동"}));
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "addr1_nm", odd);
        click(dialog, "BtnSave1");
        choose(dialog, "ComboGroup", odd);
        type(dialog, "addr2_nm", "누리동");
        click(dialog, "BtnSave2");
        EXPECT_EQ(find<QComboBox>(dialog, "ComboDong")->count(), 1);
        click(dialog, "BtnSave3");
        EXPECT_EQ(messages.last(), "지역명칭을 확인해주십시오.");
        type(dialog, "addr3_nm", "1번지");
        click(dialog, "BtnSave3");
    });
    screen.command(Tool::New);
    EXPECT_EQ(fetch("cm_addr3", "addr1_cd, addr2_cd, addr3_cd"), "003|001|001");
    EXPECT_EQ(column(screen, "GridAddr3", "addr3_nm"), QStringList{"1번지"});
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "삭제할 수가 없습니다.");

    goTo(screen, "GridAddr1", "addr1_cd", "001");
    goTo(screen, "GridAddr2", "addr2_cd", "002");
    inNextDialog([](QWidget& dialog) {
        EXPECT_FALSE(find(dialog, "addr3_nm")->isEnabled());
        type(dialog, "addr1_nm", "아파트 단지");
        type(dialog, "addr2_nm", "한빛2동");
        click(dialog, "BtnSave2");
        EXPECT_TRUE(dialog.isVisible());
        click(dialog, "BtnSave1");
        EXPECT_FALSE(dialog.isVisible());
    });
    screen.command(Tool::Save);
    click(screen, "BtnStop");
    EXPECT_EQ(gridOf(screen, "GridAddr2").currentRow()->text("addr2_nm"), "한빛2동");
    screen.command(Tool::Delete);
    EXPECT_EQ(column(screen, "GridAddr2", "addr2_nm"), QStringList{"누리동"});
    goTo(screen, "GridAddr3", "addr3_cd", "001");
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select addr3_nm from cm_addr3 where store_idx = :owner order by 1"),
              "1번지|누리마을 2단지|중앙빌딩");
}

TEST_F(Tills, NoCashItemOutlivesItsCategory)
{
    Screen& screen = open(ShowTellerCodeForm);
    EXPECT_EQ(column(screen, "GridOutItems", "det_nm"), (QStringList{"소스류", "육류"}));
    goTo(screen, "GridInItems", "det_cd", "001");
    screen.command(Tool::Delete);
    EXPECT_EQ(said(), "준비금은 삭제할 수 없습니다.");

    const QByteArray store = GetStoreIdx().toUtf8(), lock = "select lock_owner('" + store + "');";
    inNextDialog([&](QWidget& dialog) {
        click(dialog, "BtnDelete1");
        EXPECT_EQ(said(), "명칭을 입력해 주십시오.");
        for (const char* name : {"가", "나"}) {
            type(dialog, "acct_nm", name);
            click(dialog, "BtnSave1");
        }
        type(dialog, "det_nm", "항목");
        click(dialog, "BtnSave2");
        EXPECT_EQ(messages.last(), "분류코드에서 항목을 선택해 주십시오.");
        choose(dialog, "ComboCategory", "가");
        {
            Rival rival(login.database, lock + "delete from ac_master where acct_nm = '가'");
            click(dialog, "BtnSave2");
        }
        EXPECT_EQ(ask("select count(*) from ac_detail where det_nm = '항목'"), "0");
        choose(dialog, "ComboCategory", "나");
        click(dialog, "BtnSave2");
        type(dialog, "acct_nm", "나");
        click(dialog, "BtnDelete1");
        EXPECT_EQ(messages.last(), "계정에 자료가 존재하여 삭제할 수 없습니다.");
        type(dialog, "det_nm", "항목");
        click(dialog, "BtnDelete2");
        EXPECT_EQ(messages.last(), "[항목]가 삭제되었습니다.");
    });
    click(screen, "BtnNewOut");

    goTo(screen, "GridOut", "acct_nm", "나");
    Rival rival(login.database,
                lock + "insert into ac_detail (store_idx, acct_gb, acct_cd, det_nm) select store_idx, "
                       "acct_gb, acct_cd, '새것' from ac_master where acct_nm = '나'");
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "계정에 자료가 존재하여 삭제할 수 없습니다.");
}

TEST_F(Tills, OfTwoCashCodesWithOneNameTheChosenIsRenamedOrDeleted)
{
    ask("insert into ac_master (store_idx, acct_gb, acct_cd, acct_nm) select :owner, kind, '90' || n, '잡비' "
        "from generate_series(1, 3) n, unnest('{1,2}'::text[]) kind");
    Screen& screen = open(ShowTellerCodeForm);
    goTo(screen, "GridOut", "acct_cd", "902");
    screen.command(Tool::Delete);
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "acct_nm", odd);
        click(dialog, "BtnSave1");
    });
    screen.command(Tool::Save); // the cursor has gone on to the next
    EXPECT_EQ(
        ask("select acct_cd, acct_nm from ac_master where acct_cd > '900' and acct_gb = '2' order by 1"),
        "901|잡비|903|" + odd);

    ask("update ac_master set acct_nm = '잡비' where acct_cd = '903'");
    goTo(screen, "GridOut", "acct_cd", "903");
    inNextDialog([](QWidget& dialog) { click(dialog, "BtnDelete1"); });
    screen.command(Tool::Save);
    EXPECT_EQ(ask("select acct_gb, acct_cd from ac_master where acct_nm = '잡비' order by 1, 2"),
              "1|901|1|902|1|903|2|901");

    inNextDialog([](QWidget& dialog) {
        type(dialog, "acct_nm", "운영비"); // also a kind of expense
        click(dialog, "BtnSave1");
    });
    click(screen, "BtnNewIn");
    EXPECT_EQ(gridOf(screen, "GridIn").currentRow()->text("acct_nm"), "운영비");
    EXPECT_EQ(cell(screen, "GridIn", gridOf(screen, "GridIn").currentLine(), "use_yn"), "사용");
}

TEST_F(Tills, AGradeThatMembersHoldIsStoppedNowhere)
{
    ask("update ms_master set cust_grade = (select min(dc_cd) from dc_code where store_idx = :owner and "
        "dcgrp_cd = '0003') "
        "where store_idx = :owner");
    Screen& screen = open(ShowDiscountCodeForm);
    goTo(screen, "GridGroups", "dcgrp_cd", "0003");
    goTo(screen, "GridCodes", "dc_cd", ask("select min(cust_grade) from ms_master where store_idx = :owner"));
    inNextDialog([](QWidget& dialog) {
        choose(dialog, "use_yn", "중지");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnEditCode");
    click(screen, "BtnStop");
    const QString refused = "등급을 사용하고 있는 회원이 있습니다.\n중지할 수 없습니다.";
    EXPECT_EQ(messages.texts, (QStringList{refused, refused}));
}

TEST_F(TillsOfHeadOffice, ANewGoodsRowGivesItsDiscountToTheOlderOnes)
{
    ask("update dc_master set prodcd = '000001' where dc_cd = '700001'");
    ask("insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, prodl1cd, send_yn) "
        "values (:owner, 'x', '0002', '700001', '0002', 'Y')");
    tenant().exec(
        "update dc_code set dc_nm = '개점기념' where store_idx = 'I24010200001' and dc_cd = '900013'");
    Screen& screen = open(ShowDiscountCodeForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    type(screen, "OptionName", "개점기념\n");
    ASSERT_EQ(gridOf(screen, "GridCodes").currentRow()->text("dc_nm"), "개점기념 쿠폰");
    const QString goods = "매실차";
    inNextDialog([&](QWidget& dialog) {
        const auto search = [&] {
            type(dialog, "prod_nm", goods);
            inNextDialog([](QWidget& picker) { click(picker, "BtnOK"); });
            click(dialog, "BtnGoods");
        };
        const auto save = [&] { return click(dialog, "BtnOK"), messages.last(); };
        EXPECT_EQ(save(), "할인 율/액을 확인하세요.");
        choose(dialog, "prodl1cd", "일품요리");
        type(dialog, "dc_value", "3000");
        EXPECT_EQ(save(), "등록 작업에 성공하였습니다."); // only the other code names goods
        type(dialog, "dc_value", "3000");
        type(dialog, "tot_use_num", "2");
        type(dialog, "prod_nm", goods);
        EXPECT_EQ(save(), "상품과 분류가 일치하지 않습니다.");
        search();
        EXPECT_EQ(save(), "등록 작업에 성공하였습니다.");
        EXPECT_EQ(save(), "할인쿠폰을 등록 할 수 없습니다.");
        search();
        EXPECT_EQ(save(), "이미 등록된 데이터가 존재합니다.");
        choose(dialog, "inverse_yn", "Y");
        EXPECT_EQ(save(), "제외상품을 확인하세요.");
    });
    screen.command(Tool::New);
    EXPECT_EQ(column(screen, "GridGoods", "dc_amt_text"), (QStringList{"3,000", "3,000", "3,000"}));
    EXPECT_EQ(fetch("dc_master", "left(dcmst_cd, 1), dc_cd"), "7|700002|7|700002|7|700002");

    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(find<QLineEdit>(dialog, "tot_use_num")->text(), "2");
        choose(dialog, "dc_gb", "율");
        type(dialog, "dc_value", "15");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("dc_master", "dc_amt"), "0.15|0.15|0.15");
    EXPECT_EQ(cell(screen, "GridGoods", 0, "dc_amt_text"), "15");

    inNextDialog([](QWidget& dialog) {
        ask("update dc_master set dc_gb = '1', dc_amt = 500 where dc_cd = '700002'"); // a colleague
        type(dialog, "notetext", "개점");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("dc_master", "dc_amt"), "500");
    gridOf(screen, "GridGoods").setFocus();
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select dc_cd from dc_master where store_idx = :owner order by 1"),
              "700001|700001|700002|700002");
}

TEST_F(Tills, AStoreHasDiscountCodesOfItsOwn)
{
    tenant().exec("delete from dc_code where dc_cd < '700000'"); // its numbers begin anew
    Screen& screen = open(ShowDiscountCodeForm);
    click(screen, "BtnNewCode");
    EXPECT_EQ(messages.last(), "제휴는 등록이 불가능합니다.");
    goTo(screen, "GridGroups", "dcgrp_cd", "0002");
    goTo(screen, "GridCodes", "dc_cd", "700001");
    screen.command(Tool::Delete);
    EXPECT_EQ(messages.last(), "프랜차이즈 코드이므로 삭제할 수 없습니다.");

    goTo(screen, "GridGroups", "dcgrp_cd", "0003");
    goTo(screen, "GridCodes", "dc_cd", "700011");
    picture(screen, "grades");
    click(screen, "BtnStop");
    EXPECT_TRUE(messages.last().startsWith("등급을 사용하고 있는 회원이"));
    inNextDialog([](QWidget& dialog) {
        type(dialog, "dc_nm", " vip ");
        click(dialog, "BtnOK");
        type(dialog, "dc_nm", "이웃");
        for (const char* kind : {"use_sw1", "use_sw2"}) {
            click(dialog, kind);
            EXPECT_TRUE(find<QLineEdit>(dialog, "add_p2")->isReadOnly()) << kind;
        }
        click(dialog, "use_sw3");
        EXPECT_FALSE(find<QLineEdit>(dialog, "add_p2")->isReadOnly());
        type(dialog, "add_p2", "1.5");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnNewCode");
    EXPECT_EQ(fetch("dc_code", "dc_cd, dc_nm, dc_seq, use_sw, add_p2"), "000001|이웃|4|3|1.5");
    inNextDialog([](QWidget& dialog) {
        ask("update dc_code set use_yn = 'N' where dc_nm = '이웃'"); // a colleague
        type(dialog, "dc_nm", "친구");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnEditCode");
    EXPECT_EQ(fetch("dc_code", "dc_nm, use_yn"), "친구|N");

    ask("update ss_option_pos set op_set_yn = 'Y' where store_idx = :owner and op_idx = '0113'");
    screen.command(Tool::Refresh);
    EXPECT_EQ(screen.tools(), Tools());
    EXPECT_FALSE(find(screen, "BtnStop")->isVisible());
}
