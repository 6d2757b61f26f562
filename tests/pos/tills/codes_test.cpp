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
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, clr_nm"), "03,13," + odd);
    EXPECT_EQ(gridOf(screen, "GridSale").currentRow()->text("clr_nm"), odd);
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "clr_nm", odd);
        click(dialog, "BtnOK");
    });
    click(screen, "BtnNewOrder");
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, use_yn"), "01,13,Y");

    EXPECT_EQ(column(screen, "GridOrder", "clr_nm"),
              (QStringList{odd, "고객 변심", "재료 소진", "주문 실수"}));
    EXPECT_EQ(gridOf(screen, "GridSale").lineCount(), 4);
    goTo(screen, "GridSale", "clr_cd", "10");
    click(screen, "BtnUse");
    EXPECT_EQ(fetch("cm_cancel"), "");
    click(screen, "BtnStop");
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, use_yn"), "03,10,N");
    EXPECT_EQ(gridOf(screen, "GridSale").currentRow()->text("use_yn"), "N");
    inNextDialog([](QWidget& dialog) {
        type(dialog, "clr_nm", "늦음");
        click(dialog, "BtnOK");
    });
    goTo(screen, "GridOrder", "clr_cd", "10");
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("cm_cancel", "clr_gb, clr_cd, clr_nm, use_yn"), "01,10,늦음,Y");
    EXPECT_EQ(captioned(screen, "GridOrder", gridOf(screen, "GridOrder").currentLine()),
              "사용/중지 사용|계정명칭 늦음");
}

TEST_F(Tills, AddressesAreEnteredOnThreeLevelsAndDeletedFromTheLast)
{
    ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd, addr2_nm) values ('I24010200003', '003', "
        "'009', "
        "'남의 동'), ('I24010200003', '004', '001', '남의 동')");
    ask("insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm) values ('I24010200003', "
        "'003', '001', '009', '남의 지역')");
    Screen& screen = open(ShowShortCutAddressCodeForm);
    EXPECT_EQ(captioned(screen, "GridAddr1", 0), "명칭 사무실|사용여부 사용");
    EXPECT_EQ(gridOf(screen, "GridAddr1").lineCount(), 2);
    goTo(screen, "GridAddr1", "addr1_cd", "001");
    EXPECT_EQ(column(screen, "GridAddr2", "addr2_nm"), (QStringList{"누리동", "한빛동"}));
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "addr1_nm", odd);
        click(dialog, "BtnSave1");
        choose(dialog, "ComboGroup", odd);
        type(dialog, "addr2_nm", "누리동");
        click(dialog, "BtnSave2");
        EXPECT_EQ(find<QComboBox>(dialog, "ComboDong")->count(), 1);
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
    EXPECT_EQ(find<QLineEdit>(screen, "Shown_addr2_nm")->text(), "한빛2동");
    ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd) values (:owner, '003', '002')");
    // Of other neighbourhoods
    ask("insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm) values "
        "(:owner, '002', '002', '009', '0번지'), ('I24010200003', '001', '002', '009', '0번지')");
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select addr1_cd from cm_addr2 where store_idx = :owner and addr2_cd = '002'"), "003");
    EXPECT_EQ(column(screen, "GridAddr2", "addr2_nm"), QStringList{"누리동"});
    ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd) values (:owner, '001', '003')");
    screen.command(Tool::Refresh);
    goTo(screen, "GridAddr1", "addr1_cd", "001");
    goTo(screen, "GridAddr2", "addr2_cd", "003");
    ask("insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm) values (:owner, '001', "
        "'003', '001', '0번지')"); // a colleague
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from cm_addr2 where store_idx = :owner and addr2_cd = '003'"), "1");
    goTo(screen, "GridAddr2", "addr2_cd", "001");
    ask("insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm) values (:owner, '001', "
        "'009', '001', '힣')");
    goTo(screen, "GridAddr3", "addr3_cd", "001");
    for (const auto& [table, number] : {std::pair("cm_addr1", ""), {"cm_addr2", "2"}, {"cm_addr3", "3"}}) {
        click(screen, QByteArray("BtnUse") + number);
        fetch(table);
        for (const auto& [button, use] : {std::pair("BtnStop", "001,N"), {"BtnUse", "001,Y"}}) {
            click(screen, QByteArray(button) + number);
            EXPECT_EQ(fetch(table, "addr1_cd, use_yn"), use) << table;
        }
    }
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select addr3_nm from cm_addr3 where store_idx = :owner order by 1"),
              "0번지|0번지|1번지|누리마을 2단지|중앙빌딩|힣");

    ask("insert into cm_addr1 (store_idx, addr1_cd, addr1_nm) values (:owner, '004', 'x'), (:owner, '005', "
        "'y'), ('I24010200003', '004', 'x')");
    screen.command(Tool::Refresh);
    for (const char* group : {"004", "005"}) {
        goTo(screen, "GridAddr1", "addr1_cd", group);
        if (group == QByteArray("005")) // a colleague
            ask("insert into cm_addr2 (store_idx, addr1_cd, addr2_cd) values (:owner, '005', '001')");
        screen.command(Tool::Delete);
    }
    EXPECT_EQ(ask("select addr1_cd from cm_addr1 where store_idx = :owner order by 1"), "001|002|003|005");
    EXPECT_EQ(ask("select count(*) from cm_addr1 where addr1_cd = '004'"), "1");
}

TEST_F(Tills, NoCashItemOutlivesItsCategory)
{
    Screen& screen = open(ShowTellerCodeForm);
    EXPECT_EQ(captioned(screen, "GridOut", 0), "분류코드 001|분류명칭 본사공급|사용여부 사용");
    EXPECT_EQ(captioned(screen, "GridOutItems", 0), "계정코드 002|계정명칭 소스류|사용여부 사용");
    EXPECT_EQ(column(screen, "GridOutItems", "det_nm"), (QStringList{"소스류", "육류"}));
    goTo(screen, "GridInItems", "det_cd", "001");
    screen.command(Tool::Delete);
    EXPECT_EQ(said(), "준비금은 삭제할 수 없습니다.");
    ask("delete from ac_info");
    ask("insert into ac_info (store_idx, acct_gb, acct_cd, det_cd) select store_idx, acct_gb, acct_cd, "
        "det_cd from ac_detail where store_idx = :owner and det_nm = '육류' or store_idx = 'I24010200003' "
        "and "
        "det_nm = '소스류'");
    ask("insert into ac_info (store_idx, acct_gb, acct_cd, det_cd) values (:owner, '1', '001', '002'), "
        "(:owner, '2', '002', '002')"); // numbered like the sauces
    for (const char* item : {"육류", "소스류"}) {
        goTo(screen, "GridOutItems", "det_nm", item);
        screen.command(Tool::Delete);
    }
    EXPECT_EQ(column(screen, "GridOutItems", "det_nm"), QStringList("육류"));
    messages.texts.clear();
    for (const auto& [list, table, code] : {std::tuple("GridIn", "ac_master", "1,"),
                                            {"GridOut", "ac_master", "2,"},
                                            {"GridInItems", "ac_detail", "1,"},
                                            {"GridOutItems", "ac_detail", "2,"}})
        for (const auto& [button, use] : {std::pair("BtnStop", "N"), {"BtnUse", "Y"}}) {
            gridOf(screen, list).setFocus();
            click(screen, button);
            EXPECT_EQ(fetch(table, "acct_gb, use_yn"), QString(code) + use) << list;
        }

    const QByteArray store = GetStoreIdx().toUtf8(), lock = "select lock_owner('" + store + "');";
    ask("insert into ac_master (store_idx, acct_gb, acct_cd, acct_nm) select 'I24010200003', '2', '00' || n, "
        "'남의 분류' from generate_series(4, 9) n");
    ask("insert into ac_detail (store_idx, acct_gb, acct_cd, det_cd, det_nm) select 'I24010200003', '2', "
        "'00' "
        "|| n, '001', '남의 항목' from generate_series(4, 9) n");
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(find<QComboBox>(dialog, "ComboCategory")->count(), 3);
        click(dialog, "BtnDelete1");
        EXPECT_EQ(said(), "명칭을 입력해 주십시오.");
        for (const char* name : {"남의 분류", "기타입금"}) { // of another store, of the other kind
            type(dialog, "acct_nm", name);
            click(dialog, "BtnDelete1");
            EXPECT_TRUE(said().endsWith("자료가 존재하지 않습니다.\n확인해주십시오.")) << name;
        }
        for (const char* name : {"가", "나"}) {
            type(dialog, "acct_nm", name);
            click(dialog, "BtnSave1");
            EXPECT_EQ(find<QLineEdit>(dialog, "acct_nm")->text(), ""); // for the next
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
        type(dialog, "acct_nm", "다");
        click(dialog, "BtnSave1");
        EXPECT_EQ(find<QComboBox>(dialog, "ComboCategory")->currentText(), "나");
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

    ask("delete from ac_master where store_idx = :owner and acct_gb = '1'");
    screen.command(Tool::Refresh);
    EXPECT_EQ(gridOf(screen, "GridIn").lineCount(), 0);
    inNextDialog([](QWidget& dialog) {
        type(dialog, "acct_nm", "운영비"); // also a kind of expense
        click(dialog, "BtnSave1");
    });
    click(screen, "BtnNewIn");
    EXPECT_EQ(column(screen, "GridIn", "acct_nm"), QStringList("운영비"));
    EXPECT_EQ(column(screen, "GridIn", "use_yn"), QStringList("사용"));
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
    ask("update ms_master set cust_grade = case store_idx when :owner then 'x' else "
        "(select min(dc_cd) from dc_code where store_idx = :owner and dcgrp_cd = '0003') end");
    click(screen, "BtnStop");
    EXPECT_EQ(fetch("dc_code", "dcgrp_cd, use_yn"), "0003,N");
}

TEST_F(Tills, EachConditionOfADiscountStandsAtItsCaption)
{
    ask("update dc_code set use_sw = 3, use_p1 = 11, use_p2 = 12, use_p3 = 13, add_p1 = 1, add_p2 = 2, "
        "add_p3 = 3, add_p4 = 4, add_p5 = 5, add_p6 = 6, dc_nm = 'grade' where dc_cd = '700011'");
    ask("insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm, use_yn) values (:owner, '0002', '000009', "
        "'coupon', 'Y')");
    ask("insert into dc_master values (:owner, '000009', '0002', '000009', '2015-01-02', '2015-03-04', "
        "'2015-01-02 05:06', '2015-03-04 07:08', '1', 100, 'N', 9, '2', 0.1, 11, 'note', 'Y', 'N')");
    ask("update dc_master set (prodl1cd, prodl2cd, prodl3cd, prodcd) = (select prod_l1_cd, prod_l2_cd, "
        "prod_l3_cd, prod_cd "
        "from pi_master where store_idx = :owner and prod_nm = '낙지볶음') where dc_cd = '000009'");
    ask("insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, use_yn) "
        "values (:owner, '000001', '0002', '000009', 'N')"); // dropped by head office
    Screen& screen = open(ShowDiscountCodeForm);
    EXPECT_EQ(column(screen, "GridGroups", "dcgrp_nm"), (QStringList{"제휴", "쿠폰", "회원등급"}));
    goTo(screen, "GridGroups", "dcgrp_cd", "0003");
    goTo(screen, "GridCodes", "dc_cd", "700011");
    EXPECT_EQ(gridOf(screen, "GridCodes").lineCount(), 3);
    EXPECT_EQ(captioned(screen, "GridCodes", gridOf(screen, "GridCodes").currentLine()),
              "구분 700011|명칭 grade|현금 1.0|카드 2.0|외상 3.0|현금영수증 4.0|임의포인트 5.0|기타 6.0|선택 "
              "포인트사용시점13|사용여부 사용");
    EXPECT_EQ(
        captioned(*find(screen, "PanelGrade")),
        "무료포인트 11|할인 12|포인트사용시점 13|현금 1|카드 2|외상 3|현금영수증 4|임의포인트 5|기타 6");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog), "*명칭 grade|사용여부 사용/2|무료포인트 11|할인 12|포인트사용시점 "
                                     "13|현금 1|카드 2|외상 3|현금영수증 4|임의포인트 5|할인 6");
    });
    click(screen, "BtnEditCode");
    EXPECT_TRUE(find(screen, "PanelGrade")->isVisible());
    goTo(screen, "GridGroups", "dcgrp_cd", "0002");
    EXPECT_FALSE(find(screen, "PanelGrade")->isVisible());
    goTo(screen, "GridCodes", "dc_cd", "000009");
    EXPECT_EQ(gridOf(screen, "GridGoods").lineCount(), 1);
    EXPECT_EQ(
        captioned(screen, "GridGoods", 0),
        "시작일자 2015-01-02|종료일자 2015-03-04|시작시간 05:06:00|종료시간 07:08:00|할인구분 금액|할인율/액 "
        "100|쿠폰번호체크유무 N|쿠폰사용갯수 9|상품권환급구분 율|환급율/액 10|일 적용상품갯수 11|내용 note");
    EXPECT_EQ(captioned(*find(screen, "PanelDetail")),
              "시작일자 2015-01-02|종료일자 2015-03-04|시작시간 05:06:00|종료시간 07:08:00|쿠폰번호체크유무 "
              "N|쿠폰사용개수 9|할인구분 금액|할인율/액 100|상품권환급구분 율|환급율/액 10|적용상품개수 "
              "11|제외상품 N|대그룹 일품요리|중그룹 볶음|소그룹 볶음|상품 낙지볶음|내용 note");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog),
                  "시작일자 2015-01-02|종료일자 2015-03-04|시작시간 05:06:00|종료시간 07:08:00|할인구분 "
                  "금액/2|할인율/액 100|쿠폰번호체크유무 N/2|쿠폰사용개수 9|상품권환급구분 율/2|환급율/액 "
                  "10|1회성소모 Y/2|적용상품개수 11|제외상품 N/2|대그룹 일품요리/5|중그룹 볶음/4|소그룹 "
                  "볶음/2|상품 낙지볶음| 000013|내용 note");
    });
    screen.command(Tool::Save);
    ask("delete from dc_code where store_idx = :owner and dcgrp_cd = '0002'");
    screen.command(Tool::Refresh);
    goTo(screen, "GridGroups", "dcgrp_cd", "0002");
    const auto none = whenDialogOpens([](QWidget& dialog) {
        ADD_FAILURE() << "nothing to edit";
        dialog.close();
    });
    click(screen, "BtnEditCode");
    delete none;
    inNextDialog([](QWidget& dialog) {
        type(dialog, "dc_nm", "첫 쿠폰");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnNewCode");
    EXPECT_EQ(fetch("dc_code", "dc_nm, dc_seq, use_sw"), "첫 쿠폰,1,0");
}

TEST_F(TillsOfHeadOffice, ANewGoodsRowGivesItsDiscountToTheOlderOnes)
{
    ask("update dc_master set prodcd = '000001' where dc_cd = '700001'");
    ask("insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, prodl1cd, inverse_yn, send_yn) "
        "values (:owner, 'x', '0002', '700001', '0002', 'Y', 'Y'), "
        "('I24010200003', 'x', '0002', '700002', '0002', 'Y', 'Y')");
    tenant().exec(
        "update dc_code set dc_nm = '개점기념' where store_idx = 'I24010200001' and dc_cd = '900013'");
    Screen& screen = open(ShowDiscountCodeForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    ask("insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm) values (:owner, '0003', 'x', '가 "
        "개점기념')");
    for (const char* name : {"없는 이름\n", "개점기념\n"}) // of the first group
        type(screen, "OptionName", name);
    ASSERT_EQ(gridOf(screen, "GridCodes").currentRow()->text("dc_nm"), "개점기념 쿠폰");
    const QString goods = "매실차";
    inNextDialog([&](QWidget& dialog) {
        const auto search = [&] {
            type(dialog, "prod_nm", goods);
            inNextDialog([](QWidget& picker) { click(picker, "BtnOK"); });
            click(dialog, "BtnGoods");
        };
        const auto save = [&] { return click(dialog, "BtnOK"), messages.last(); };
        EXPECT_EQ(
            captioned(dialog).remove(QDate::currentDate().toString(Qt::ISODate)),
            "시작일자 |종료일자 |시작시간 00:00:00|종료시간 00:00:00|할인구분 금액/2|할인율/액 "
            "0|쿠폰번호체크유무 Y/2|쿠폰사용개수 0|상품권환급구분 금액/2|환급율/액 0|1회성소모 "
            "N/2|적용상품개수 0|제외상품 N/2|대그룹 선택하세요/5|중그룹 선택하세요/1|소그룹 선택하세요/1");
        EXPECT_EQ(save(), "할인 율/액을 확인하세요.");
        choose(dialog, "prodl1cd", "일품요리");
        type(dialog, "dc_value", "3000");
        EXPECT_EQ(save(), "등록 작업에 성공하였습니다."); // only the other code names goods
        type(dialog, "dc_value", "3000");
        type(dialog, "tot_use_num", "2");
        for (const auto& [box, text] :
             {std::pair("prodl1cd", "일품요리"), {"prodl2cd", "볶음"}, {"prodl3cd", "볶음"}})
            choose(dialog, box, text);
        type(dialog, "prod_nm", goods);
        inNextDialog([](QWidget& picker) { picker.close(); }); // none chosen
        click(dialog, "BtnGoods");
        EXPECT_EQ(save(), "상품과 분류가 일치하지 않습니다.");
        search();
        EXPECT_EQ(save(), "등록 작업에 성공하였습니다.");
        EXPECT_EQ(save(), "할인쿠폰을 등록 할 수 없습니다.");
        search();
        EXPECT_EQ(save(), "이미 등록된 데이터가 존재합니다.");
        choose(dialog, "prodl1cd", "포장상품"); // without those goods
        EXPECT_EQ(save(), "할인쿠폰을 등록 할 수 없습니다.");
        choose(dialog, "inverse_yn", "Y");
        EXPECT_EQ(save(), "제외상품을 확인하세요.");
    });
    screen.command(Tool::New);
    EXPECT_EQ(column(screen, "GridGoods", "dc_amt_text"), (QStringList{"3,000", "3,000", "3,000"}));
    EXPECT_EQ(fetch("dc_master", "left(dcmst_cd, 1), dc_cd"), "7,700002|7,700002|7,700002");
    ask("insert into dc_master select (jsonb_populate_record(m, '{\"store_idx\": \"I24010200003\"}')).* from "
        "dc_master m "
        "where store_idx = :owner and dc_cd = '700002' on conflict do nothing"); // handed down

    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(find<QLineEdit>(dialog, "tot_use_num")->text(), "2");
        choose(dialog, "dc_gb", "율");
        type(dialog, "dc_value", "15");
        type(dialog, "day_num", "4");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("dc_master", "dc_amt, day_num"), "0.15,4|0.15,4|0.15,4");
    EXPECT_EQ(cell(screen, "GridGoods", 0, "dc_amt_text"), "15");

    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(find<QLineEdit>(dialog, "dc_value")->text(), "15");
        ask("update dc_master set dc_gb = '1', dc_amt = 500 where dc_cd = '700002'"); // a colleague
        type(dialog, "notetext", "개점");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(fetch("dc_master", "dc_amt"), "500");
    gridOf(screen, "GridGoods").setFocus();
    screen.command(Tool::Delete);
    EXPECT_EQ(ask("select count(*) from dc_master where store_idx = 'I24010200003' and dc_cd = '700002'"),
              "4");
    EXPECT_EQ(ask("select dc_cd from dc_master where store_idx = :owner order by 1"),
              "700001|700001|700002|700002");
    EXPECT_EQ(ask("select day_num from dc_master where store_idx = 'I24010200003' and dcmst_cd = 'x'"), "");
}

TEST_F(Tills, AStoreHasDiscountCodesOfItsOwn)
{
    tenant().exec("delete from dc_code where dc_cd < '700000'"); // its numbers begin anew
    ask("insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm, dc_seq) values ('I24010200003', '0003', "
        "'000001', '이웃', 90)");
    Screen& screen = open(ShowDiscountCodeForm);
    click(screen, "BtnNewCode");
    EXPECT_EQ(messages.last(), "제휴는 등록이 불가능합니다.");
    goTo(screen, "GridGroups", "dcgrp_cd", "0002");
    goTo(screen, "GridCodes", "dc_cd", "700001");
    for (const auto& [tool, verb] :
         {std::pair(Tool::New, "등록"), {Tool::Save, "수정"}, {Tool::Delete, "삭제"}}) {
        screen.command(tool);
        EXPECT_EQ(messages.last(), QString("프랜차이즈 코드이므로 %1할 수 없습니다.").arg(verb));
    }

    goTo(screen, "GridGroups", "dcgrp_cd", "0003");
    EXPECT_TRUE(find(screen, "BtnStop")->isVisible());
    goTo(screen, "GridCodes", "dc_cd", "700011");
    picture(screen, "grades");
    click(screen, "BtnStop");
    EXPECT_TRUE(messages.last().startsWith("등급을 사용하고 있는 회원이"));
    inNextDialog([](QWidget& dialog) {
        EXPECT_TRUE(find<QAbstractButton>(dialog, "use_sw1")->isChecked());
        type(dialog, "dc_nm", " vip ");
        click(dialog, "BtnOK");
        type(dialog, "dc_nm", "이웃");
        for (const char* kind : {"use_sw1", "use_sw2"}) {
            click(dialog, kind);
            EXPECT_TRUE(find<QLineEdit>(dialog, "add_p2")->isReadOnly()) << kind;
        }
        click(dialog, "use_sw3");
        EXPECT_FALSE(find<QLineEdit>(dialog, "add_p2")->isReadOnly());
        for (const char* points :
             {"use_p1", "use_p2", "use_p3", "add_p1", "add_p2", "add_p3", "add_p4", "add_p5", "add_p6"})
            type(dialog, points, QString(points + 5) + (*points == 'a' ? ".5" : ""));
        click(dialog, "BtnOK");
    });
    click(screen, "BtnNewCode");
    EXPECT_EQ(fetch("dc_code", "dc_cd, dc_nm, use_yn, dc_seq, use_sw, use_p1, use_p2, use_p3, add_p1, "
                               "add_p2, add_p3, add_p4, add_p5, add_p6"),
              "000001,이웃,Y,4,3,1,2,3,1.5,2.5,3.5,4.5,5.5,6.5");
    inNextDialog([](QWidget& dialog) {
        for (const char* box : {"dc_gb", "rep_gb"})
            choose(dialog, box, "율");
        const auto labels = dialog.findChildren<QLabel*>();
        EXPECT_EQ(std::ranges::count(labels, QString("%"), &QLabel::text), 2) << "units of both";
        choose(dialog, "rep_gb", "금액");
        for (const auto& [box, text] : {std::pair("st_clock", "0910"),
                                        {"end_clock", "2030"},
                                        {"dc_value", "7"},
                                        {"rep_value", "25"},
                                        {"tot_use_num", "3"},
                                        {"day_num", "4"},
                                        {"notetext", "note"}})
            type(dialog, box, text);
        choose(dialog, "num_chk", "N");
        choose(dialog, "onetime_yn", "Y");
        choose(dialog, "prodl1cd", "일품요리");
        choose(dialog, "prodl2cd", "볶음");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(
        fetch("dc_master",
              "dcgrp_cd, dc_cd, st_time::time, end_time::time, dc_gb, dc_amt, rep_gb, rep_rate, num_chk, "
              "tot_use_num, day_num, onetime_yn, inverse_yn, prodl1cd, prodl2cd, prodl3cd, notetext, use_yn"),
        "0003,000001,09:10:00,20:30:00,2,0.07,1,25,N,3,4,Y,N,0002,0005,,note,Y");
    ask("update dc_code set use_sw = 2 where dc_nm = '이웃'"); // with a percentage of its own
    inNextDialog([](QWidget& dialog) {
        type(dialog, "notetext", "own");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(fetch("dc_master", "notetext"), "note|own");
    inNextDialog([](QWidget& dialog) {
        ask("update dc_code set use_yn = 'N' where dc_nm = '이웃'"); // a colleague
        type(dialog, "dc_nm", "친구");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnEditCode");
    EXPECT_EQ(fetch("dc_code", "dc_nm, use_yn"), "친구,N");
    inNextDialog([](QWidget& dialog) {
        choose(dialog, "use_yn", "사용");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnEditCode");
    EXPECT_EQ(fetch("dc_code", "dc_nm, use_yn"), "친구,Y");
    inNextDialog([&](QWidget& dialog) {
        ask("delete from dc_code where dc_nm = '친구'");
        choose(dialog, "prodl1cd", "식사");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "할인 구분자 키값을 가져오지 못했습니다.");
    });
    screen.command(Tool::New);

    ask("update ss_option_pos set op_set_yn = 'Y' where store_idx = :owner and op_idx = '0113'");
    screen.command(Tool::Refresh);
    EXPECT_EQ(screen.tools(), Tools());
    EXPECT_FALSE(find(screen, "BtnStop")->isVisible());
    goTo(screen, "GridGroups", "dcgrp_cd", "0002"); // coupons stay its own
    EXPECT_TRUE(find(screen, "BtnStop")->isVisible());
}
