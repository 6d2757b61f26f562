#include "send_window.h"

using namespace test;

TEST(Credits, AreTakenForEachPartOfALongTextAfterAYes)
{
    SendWindow user;
    QStringList account;
    for (const char* figure : {"EdPrdtType", "EdTarnCash", "EdCallback"})
        account += textOf(user.window, figure);
    EXPECT_EQ(account.join('|'), "선불(2001)|40,000.0|0200001001");
    EXPECT_EQ(user.credits(), "0 500 100 30");
    user.add("01000000001");
    const QString text = "a" + QString(79, u'가');
    user.messages.answers = {2, 2}; // neither as an LMS nor in parts
    user.send(text);
    EXPECT_EQ(waiting(), "0");
    user.messages.answers = {2}; // stays an SMS, in two parts
    EXPECT_EQ(user.send(text), report(1, 1));
    EXPECT_EQ(user.credits() + '|' + waiting(), "0 498 100 30|2");
}

TEST(Credits, AreNotNeededByThoseWhoPayAfterwards)
{
    SendWindow user("HEADBRAND");
    for (const QByteArray product : {"3001", "4001", "4101"}) {
        asMaker("update directory.msg_smsinfo set prdt_cd = '" + product + "'");
        user.add("01000000001");
        EXPECT_EQ(user.send("안녕"), report(1, 1));
        EXPECT_EQ(textOf(user.window, "EdSmsCnt"), "500") << product.constData();
    }
}

TEST(Credits, AreOfNoUseToABarredStore)
{
    SendWindow user("STORE3");
    user.add("01000000001");
    EXPECT_EQ(user.send("안녕"), "문자발송이 실패 하였습니다.\n발송불가 상태입니다.");
    EXPECT_EQ(textOf(user.window, "EdSmsCnt") + ' ' + waiting(), "500 0");
    behind(user.window, "btnTarnCashChange", [&](QWidget& dialog) {
        convert(dialog, "SMS", "10");
        EXPECT_EQ(user.messages.last(), "현재 단문 문자메시지는 발송불가 상태입니다.");
    });
}

TEST(Credits, BelongToRegisteredUsers)
{
    SendWindow user("HEADSTORE");
    user.add("01000000001");
    EXPECT_EQ(user.send("안녕"), "문자메시지 미등록 회원입니다.\n관리자에게 문의 후 사용하시기 바랍니다.");
    EXPECT_EQ(textOf(user.window, "EdSmsCnt") + ' ' + waiting(), "0 0");
    click(user.window, "btnTarnCashChange");
    EXPECT_EQ(user.messages.last(), "문자메시지 사용등록를 하셔야 이용가능합니다.");
}

TEST(Credits, MustBeEnoughForAllAtTheMomentOfSending)
{
    SendWindow user("STORE1");
    user.add("01000000001");
    user.add("01000000002");
    user.useCoupons("문자 감사쿠폰");
    const Rival rival(user.login.database,
                      "update directory.msg_smsinfo set use_cnt = paid_cnt, event_cnt = 1");
    EXPECT_EQ(user.send("{$쿠폰번호}"),
              "문자발송이 실패 하였습니다.\nSMS 잔여건수가 부족합니다. (필요 2건, 잔여 1건)");
    EXPECT_EQ(waiting() + ask("select count(*) from ms_coupon where us_idx = :user"), "00");
}

TEST(Credits, ThatAreFreeGoFirstAndAllComeBackWithWhatStillWaits)
{
    SendWindow user("STORE1");
    asMaker("update directory.msg_smsinfo set use_cnt = paid_cnt - 10, event_cnt = 1");
    user.add("01000000001");
    user.add("01000000002");
    EXPECT_EQ(user.send("안녕"), report(2, 2));
    EXPECT_EQ(user.credits() + '|' + waiting(), "0 9 100 30|2");
    EXPECT_EQ(ask("select tr_etc3, tr_etc4, tr_etc5, tr_etc6 from message.sc_tran order by tr_phone"),
              "1,20,F11062000001,S|2,20,F11062000001,S");

    asMaker("insert into message.sc_tran (tr_id, tr_etc5, tr_sendstat, tr_etc3) "
            "select tr_id, tr_etc5, state, tariff from (table message.sc_tran limit 1) m, "
            "(values ('0', '3'), ('0', '21'), ('1', '2')) other (state, tariff)");
    user.messages.answers = {2};
    user.cancel("btnSmsCancelReserve");
    EXPECT_EQ(waiting(), "5");
    user.cancel("btnSmsCancelReserve");
    EXPECT_EQ(user.credits() + '|' + waiting(), "1 11 100 30|1");
    EXPECT_EQ(user.cancel("btnSmsCancelReserve"), "예약취소 할 항목이 없습니다.");
}
