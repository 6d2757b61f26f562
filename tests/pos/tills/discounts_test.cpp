#include "tills.h"

#include <QAbstractButton>
#include <QComboBox>

// 강남점 has three partners' codes, two coupons of head office and three grades of members.
class Discounts : public Tills {
  protected:
    static Screen& openAt(const QString& group, const QString& code)
    {
        Screen& screen = open(ShowDiscountCodeForm);
        goTo(screen, "GridGroups", "dcgrp_cd", group);
        goTo(screen, "GridCodes", "dc_cd", code);
        return screen;
    }
    // A grade that the store has added itself.
    static Screen& openAtOwnGrade()
    {
        ask("insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm, use_yn, use_sw) values (:owner, '0003', "
            "'000001', '이웃', 'Y', 3)");
        return openAt("0003", "000001");
    }
};

TEST_F(Discounts, AGradeThatMembersHoldIsStoppedNowhere)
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

TEST_F(Discounts, ACouponThatCustomersHaveIsNotStoppedUnasked)
{
    ask("insert into ms_coupon (coupon_idx, coupon_pub_idx, coupon_dc_cd, coupon_use_yn, expiry_end_dt) "
        "values ('1', :owner, '700001', 'N', '2099'), ('2', :owner, '700002', 'Y', '2099'), "
        "('3', :owner, '700002', 'N', '2009'), ('4', 'B24010200002', '700002', 'N', '2099')");
    Screen& screen = openAt("0002", "700001");
    messages.answers = {2, 2};
    click(screen, "BtnStop");
    ask("update ms_coupon set coupon_pub_idx = 'B24010200001' where coupon_idx = '1'"); // head office's
    inNextDialog([](QWidget& dialog) {
        choose(dialog, "use_yn", "중지");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnEditCode");
    goTo(screen, "GridCodes", "dc_cd", "700002"); // spent, expired, and another brand's
    click(screen, "BtnStop");
    EXPECT_EQ(fetch("dc_code", "dc_cd, use_yn"), "700002,N");
    EXPECT_EQ(messages.texts.size(), 2);
}

TEST_F(Discounts, EachConditionOfAGradeStandsAtItsCaption)
{
    ask("update dc_code set use_sw = 3, use_p1 = 11, use_p2 = 12, use_p3 = 13, add_p1 = 1, add_p2 = 2, "
        "add_p3 = 3, add_p4 = 4, add_p5 = 5, add_p6 = 6, dc_nm = 'grade' where dc_cd = '700011'");
    Screen& screen = openAt("0003", "700011");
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
}

TEST_F(Discounts, EachConditionOfACouponStandsAtItsCaption)
{
    ask("insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm, use_yn) values (:owner, '0002', '000009', "
        "'coupon', 'Y')");
    ask("insert into dc_master values (:owner, '000009', '0002', '000009', '2015-01-02', '2015-03-04', "
        "'2015-01-02 05:06', '2015-03-04 07:08', '1', 100, 'N', 9, '2', 0.1, 11, 'note', 'Y', 'N')");
    ask("update dc_master set (prodl1cd, prodl2cd, prodl3cd, prodcd) = (select prod_l1_cd, prod_l2_cd, "
        "prod_l3_cd, prod_cd "
        "from pi_master where store_idx = :owner and prod_nm = '낙지볶음') where dc_cd = '000009'");
    ask("insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, use_yn) "
        "values (:owner, '000001', '0002', '000009', 'N')"); // dropped by head office
    Screen& screen = openAt("0002", "000009");
    EXPECT_EQ(column(screen, "GridGroups", "dcgrp_nm"), (QStringList{"제휴", "쿠폰", "회원등급"}));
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
}

TEST_F(Discounts, TheFirstCouponIsEnteredWithoutBenefitsOfAGrade)
{
    ask("delete from dc_code where store_idx = :owner and dcgrp_cd = '0002'");
    Screen& screen = open(ShowDiscountCodeForm);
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

TEST_F(Discounts, AStoreChangesNeitherPartnersCodesNorTheGoodsOfHeadOffice)
{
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
}

TEST_F(Discounts, ANewGradeHasANameOfItsOwnAndAllItsPoints)
{
    tenant().exec("delete from dc_code where dc_cd < '700000'"); // its numbers begin anew
    ask("insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm, dc_seq) values ('I24010200003', '0003', "
        "'000001', '이웃', 90)");
    Screen& screen = openAt("0003", "700011");
    picture(screen, "grades");
    inNextDialog([this](QWidget& dialog) {
        EXPECT_TRUE(find<QAbstractButton>(dialog, "use_sw1")->isChecked());
        type(dialog, "dc_nm", " vip ");
        EXPECT_EQ(press("BtnOK", &dialog), "명칭이 중복되었습니다.");
        type(dialog, "dc_nm", "이웃"); // another store's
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
}

TEST_F(Discounts, ANewGoodsRowIsStoredWithAllItsConditions)
{
    Screen& screen = openAtOwnGrade();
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
}

TEST_F(Discounts, AGradeWithAPercentageOfItsOwnNeedsNoOther)
{
    Screen& screen = openAtOwnGrade();
    ask("update dc_code set use_sw = 2 where dc_nm = '이웃'");
    inNextDialog([](QWidget& dialog) {
        type(dialog, "notetext", "own");
        click(dialog, "BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(fetch("dc_master", "notetext"), "own");
}

TEST_F(Discounts, ANewNameLeavesACodeStoppedUntilItIsUsedAgain)
{
    Screen& screen = openAtOwnGrade();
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
}

TEST_F(Discounts, ACodeThatIsGoneTakesNoGoodsRow)
{
    Screen& screen = openAtOwnGrade();
    inNextDialog([&](QWidget& dialog) {
        ask("delete from dc_code where dc_nm = '이웃'");
        choose(dialog, "prodl1cd", "식사");
        EXPECT_EQ(press("BtnOK", &dialog), "할인 구분자 키값을 가져오지 못했습니다.");
    });
    screen.command(Tool::New);
}

TEST_F(Discounts, AStoreThatSharesItsMembersChangesOnlyCoupons)
{
    ask("update ss_option_pos set op_set_yn = 'Y' where store_idx = :owner and op_idx = '0113'");
    Screen& screen = openAt("0003", "700011");
    EXPECT_EQ(screen.tools(), Tools());
    EXPECT_FALSE(find(screen, "BtnStop")->isVisible());
    goTo(screen, "GridGroups", "dcgrp_cd", "0002");
    EXPECT_TRUE(find(screen, "BtnStop")->isVisible());
}

// Head office at "개점기념 쿠폰", which has one row for a class. Another coupon names goods.
class DiscountsOfHeadOffice : public TillsOfHeadOffice {
  protected:
    DiscountsOfHeadOffice()
    {
        ask("update dc_master set prodcd = '000001' where dc_cd = '700001'");
        ask("insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, prodl1cd, inverse_yn, send_yn) "
            "values (:owner, 'x', '0002', '700001', '0002', 'Y', 'Y'), "
            "('I24010200003', 'x', '0002', '700002', '0002', 'Y', 'Y')");
        choose(codes, "OptionBrand", "누리봄밥상");
        goTo(codes, "GridGroups", "dcgrp_cd", "0002");
        goTo(codes, "GridCodes", "dc_cd", "700002");
    }
    // The coupon holds for 매실차 too.
    static void addGoods()
    {
        ask("insert into dc_master (store_idx, dcmst_cd, dcgrp_cd, dc_cd, prodl1cd, prodl2cd, prodl3cd, "
            "prodcd, dc_gb, "
            "dc_amt, inverse_yn, use_yn, send_yn) select :owner, '700009', '0002', '700002', prod_l1_cd, "
            "prod_l2_cd, "
            "prod_l3_cd, prod_cd, '1', 2000, 'N', 'Y', 'Y' from pi_master where store_idx = :owner and "
            "prod_nm = '매실차'");
    }
    static void search(const QWidget& dialog)
    {
        type(dialog, "prod_nm", "매실차");
        inNextDialog([](QWidget& picker) { click(picker, "BtnOK"); });
        click(dialog, "BtnGoods");
    }
    Screen& codes = open(ShowDiscountCodeForm);
};

TEST_F(DiscountsOfHeadOffice, ACodeIsFoundByAPartOfItsNameInTheFirstGroup)
{
    tenant().exec(
        "update dc_code set dc_nm = '개점기념' where store_idx = 'I24010200001' and dc_cd = '900013'");
    ask("insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm) values (:owner, '0003', 'x', '가 "
        "개점기념')");
    goTo(codes, "GridCodes", "dc_cd", "700001");
    for (const char* name : {"없는 이름\n", "개점기념\n"})
        type(codes, "OptionName", name);
    EXPECT_EQ(gridOf(codes, "GridCodes").currentRow()->text("dc_nm"), "개점기념 쿠폰");
}

TEST_F(DiscountsOfHeadOffice, ANewGoodsRowNeedsADiscount)
{
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(
            captioned(dialog).remove(QDate::currentDate().toString(Qt::ISODate)),
            "시작일자 |종료일자 |시작시간 00:00:00|종료시간 23:59:59|할인구분 금액/2|할인율/액 "
            "0|쿠폰번호체크유무 Y/2|쿠폰사용개수 0|상품권환급구분 금액/2|환급율/액 0|1회성소모 "
            "N/2|적용상품개수 0|제외상품 N/2|대그룹 선택하세요/5|중그룹 선택하세요/1|소그룹 선택하세요/1");
        EXPECT_EQ(press("BtnOK", &dialog), "할인 율/액을 확인하세요.");
        type(dialog, "end_ymd", "20150131");
        EXPECT_EQ(press("BtnOK", &dialog), "종료일자를 확인하세요.");
        type(dialog, "st_ymd", "20150101"); // both are last month's
        EXPECT_EQ(press("BtnOK", &dialog), "종료일자를 확인하세요.");
    });
    codes.command(Tool::New);
}

TEST_F(DiscountsOfHeadOffice, GoodsAreChosenWithTheirClassAndGoWithIt)
{
    addGoods();
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "dc_value", "3000");
        for (const auto& [box, text] :
             {std::pair("prodl1cd", "일품요리"), {"prodl2cd", "볶음"}, {"prodl3cd", "볶음"}})
            choose(dialog, box, text);
        type(dialog, "prod_nm", "매실차");
        inNextDialog([](QWidget& picker) { picker.close(); }); // none chosen
        click(dialog, "BtnGoods");
        EXPECT_EQ(press("BtnOK", &dialog), "상품과 분류가 일치하지 않습니다.");
        search(dialog);
        EXPECT_EQ(press("BtnOK", &dialog), "이미 등록된 데이터가 존재합니다.");
        choose(dialog, "prodl1cd", "포장상품"); // without those goods
        EXPECT_EQ(press("BtnOK", &dialog), "할인쿠폰을 등록 할 수 없습니다.");
    });
    codes.command(Tool::New);
}

TEST_F(DiscountsOfHeadOffice, AllRowsOfACodeNameGoodsOrExcludeThemOnceOneDoes)
{
    inNextDialog([&](QWidget& dialog) {
        const auto save = [&] {
            type(dialog, "dc_value", "2000"); // like the first row
            type(dialog, "day_num", "1");
            return press("BtnOK", &dialog);
        };
        choose(dialog, "prodl1cd", "일품요리");
        EXPECT_EQ(save(), "등록 작업에 성공하였습니다."); // only the other code names goods
        search(dialog);
        EXPECT_EQ(save(), "등록 작업에 성공하였습니다.");
        EXPECT_EQ(save(), "할인쿠폰을 등록 할 수 없습니다.");
        choose(dialog, "inverse_yn", "Y");
        EXPECT_EQ(save(), "제외상품을 확인하세요.");
    });
    codes.command(Tool::New);
}

TEST_F(DiscountsOfHeadOffice, AllRowsOfACodeGiveTheDiscountThatWasSavedLast)
{
    inNextDialog([](QWidget& dialog) {
        choose(dialog, "prodl1cd", "일품요리");
        type(dialog, "dc_value", "3000");
        type(dialog, "tot_use_num", "2");
        click(dialog, "BtnOK");
    });
    codes.command(Tool::New);
    EXPECT_EQ(column(codes, "GridGoods", "dc_amt_text"), (QStringList{"3,000", "3,000"}));
    EXPECT_EQ(fetch("dc_master", "left(dcmst_cd, 1), dc_cd"), "7,700002|7,700002");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(find<QLineEdit>(dialog, "tot_use_num")->text(), "2");
        choose(dialog, "dc_gb", "율");
        type(dialog, "dc_value", "15");
        type(dialog, "day_num", "4");
        click(dialog, "BtnOK");
    });
    codes.command(Tool::Save);
    EXPECT_EQ(fetch("dc_master", "dc_amt, day_num"), "0.15,4|0.15,4");
    EXPECT_EQ(cell(codes, "GridGoods", 0, "dc_amt_text"), "15");
    EXPECT_EQ(ask("select day_num from dc_master where store_idx = 'I24010200003' and dcmst_cd = 'x'"), "")
        << "a store's row of the same code";
}

TEST_F(DiscountsOfHeadOffice, AskBeforeTheyChangeForOtherGoodsOrInAWaitingSchedule)
{
    inNextDialog([&](QWidget& dialog) {
        choose(dialog, "prodl1cd", "일품요리");
        type(dialog, "dc_value", "500");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnOK", &dialog).startsWith("같은 할인코드의 다른 상품도"));
    });
    codes.command(Tool::New);
    inNextDialog([&](QWidget& dialog) { // the only row
        type(dialog, "dc_value", "500");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnOK", &dialog).startsWith("적용 대기중인 예약에 있는 할인코드입니다."));
    });
    codes.command(Tool::Save);
    EXPECT_EQ(ask("select dc_amt from dc_master where store_idx = :owner and dc_cd = '700002'"), "2000");
}

TEST_F(DiscountsOfHeadOffice, ThatWereStoppedGoOnInTheStoresAndDoNotComeBackByNewDaysAlone)
{
    const QString differs = "매장에는 '할인코드관리(프랜차이즈)'로 전송할 때 적용됩니다.";
    EXPECT_EQ(press("BtnStop", &codes), differs);
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "end_ymd", "20990131");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnOK", &dialog).startsWith("중지된 할인코드입니다."));
    });
    codes.command(Tool::Save);
    EXPECT_EQ(press("BtnUse", &codes), "") << "they never stopped";
    ask("update dc_code set use_yn = 'N' where store_idx <> :owner");
    EXPECT_EQ(press("BtnStop", &codes), "");
    inNextDialog([&](QWidget& dialog) {
        choose(dialog, "use_yn", "사용");
        click(dialog, "BtnOK");
    });
    EXPECT_TRUE(press("BtnEditCode", &codes).endsWith(differs));
    ask("update dc_code set use_yn = 'Y' where store_idx <> :owner");
    ask("update dc_master set end_ymd = current_date - 1 where store_idx <> :owner");
    EXPECT_EQ(press("BtnStop", &codes), "") << "it is over there";
}

TEST_F(DiscountsOfHeadOffice, ANewNoteLeavesTheDiscountThatAColleagueHasChanged)
{
    ask("update dc_master set dc_gb = '2', dc_amt = 0.15 where dc_cd = '700002'");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(find<QLineEdit>(dialog, "dc_value")->text(), "15");
        ask("update dc_master set dc_gb = '1', dc_amt = 500 where dc_cd = '700002'");
        type(dialog, "notetext", "개점");
        click(dialog, "BtnOK");
    });
    codes.command(Tool::Save);
    EXPECT_EQ(fetch("dc_master", "dc_amt"), "500");
}

TEST_F(DiscountsOfHeadOffice, OneGoodsRowIsDeletedAtATime)
{
    addGoods();
    ask("insert into dc_master select (jsonb_populate_record(m, '{\"store_idx\": \"I24010200003\"}')).* from "
        "dc_master m where store_idx = :owner and dc_cd = '700002' on conflict do nothing"); // handed down
    codes.command(Tool::Refresh);
    gridOf(codes, "GridGoods").setFocus();
    codes.command(Tool::Delete);
    EXPECT_EQ(ask("select dc_cd from dc_master where store_idx = :owner order by 1"), "700001|700001|700002");
    EXPECT_EQ(ask("select count(*) from dc_master where store_idx = 'I24010200003' and dc_cd = '700002'"),
              "3");
}
