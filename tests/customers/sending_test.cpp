#include "customers/message_checks.h"
#include "send_window.h"
#include "subjects/launchers.h"
#include "web_host.h"

using namespace test;

TEST(Sending, HasAWindowThatFitsSmallScreensAndOutlastsEsc)
{
    SendWindow user;
    EXPECT_TRUE(QRect(0, 0, 1016, 700).contains(QRect({}, user.window.minimumSizeHint())));
    memoOf(user.window).setFocus();
    QTest::keyClick(&memoOf(user.window), Qt::Key_Escape);
    EXPECT_TRUE(user.window.isVisible());
}

TEST(Sending, OpensWithTheNoticesOfTheMaker)
{
    QStringList notices;
    launch::ShowMakerNotice = [&](const QString& kind) { notices += kind; };
    const SendWindow user;
    auto* timer = find<QTimer>(user.window, "Timer_TarnErpNotice");
    EXPECT_TRUE(timer->isActive());
    timer->start(0);
    EXPECT_TRUE(QTest::qWaitFor([&] { return notices == QStringList{"SMS"}; }));
    launch::ShowMakerNotice = nullptr;
}

TEST(Sending, NeedsRecipientsATextAndForLongOnesASubject)
{
    SendWindow user;
    EXPECT_EQ(user.send(""), "수신자 번호가 없습니다.");
    user.add("01000000001");
    EXPECT_EQ(user.send(" \n"), "메시지를 입력하세요.");
    for (const auto& [kind, memo] : {std::pair("LMS", "EdMsg"), {"MMS", "EdMsg2"}}) {
        choose(user.window, "cbMsg", kind);
        EXPECT_EQ(user.send("안녕", memo), "제목을 입력하세요.") << kind;
    }
    EXPECT_EQ(faultOfSubject(QString(20, u'가')), "");
    EXPECT_NE(faultOfSubject(QString(20, u'가') + 'a'), "");
}

TEST(Sending, GoesOnceToEachNumberWithItsNameAndCoupon)
{
    SendWindow user;
    user.add("010-0000-0001", "가");
    user.add("01000000002", "나");
    user.add("010 0000 0003", "다");
    user.batch.run(
        R"(insert into send_new_temp2 (tmp_seq, send_tmp_cd, send_user_idx, send_gubun, send_stat, send_phone, etc1)
                      values (message.send_temp_seq(), :batch, :user, 'F', '0', '010-0000-0001', '가'))"); // twice
    user.batch.run("update send_new_temp2 set etc2 = '15', etc3 = '3', etc4 = '4', etc5 = '5', etc6 = '6', "
                   "etc7 = 'VIP' where send_tmp_cd = :batch");
    user.useCoupons("2천원 할인쿠폰");
    picture(user.window, "send");
    user.messages.answers = {2}; // stays an SMS: the names are longer than what takes their place
    EXPECT_EQ(user.send("{$이름} {$회원등급} {$가용포인트} "
                        "{$총구매액}{$방문횟수}{$생일}{$결혼기념일} '5%' \\\n{$쿠폰번호}"),
              report(4, 3));
    EXPECT_EQ(ask(R"(select string_agg(left(tr_msg, -10), '|' order by tr_phone) from message.sc_tran
                     join ms_coupon on coupon_num = right(tr_msg, 10)
                     where coupon_dc_cd = '700001' and coupon_pub_type = 'B'
                       and expiry_end_dt = (current_date + 7) || ' 23:59:59')"),
              "가 VIP 15 3456 '5%' \\\r\n|나 VIP 15 3456 '5%' \\\r\n|다 VIP 15 3456 '5%' \\\r\n");
    EXPECT_EQ(user.credits(), "0 497 100 30");
}

TEST(Sending, LeavesOutWhomTheTextIsEmptyFor)
{
    SendWindow user;
    user.add("01000000001");
    EXPECT_EQ(user.send("{$이름} {$이름}"), "문자발송이 실패 하였습니다.\n메시지가 없습니다.");
    user.add("01000000002", "가");
    EXPECT_EQ(user.send("{$이름}"), report(2, 1));
    EXPECT_EQ(textOf(user.window, "EdSmsCnt") + " " + waiting(), "499 1");
}

TEST(Sending, TellsNobodyOfNoPointsUnasked)
{
    SendWindow user;
    user.add("01000000001", "가");
    user.messages.answers = {2};
    EXPECT_TRUE(user.send("{$이름} {$회원등급} {$가용포인트}").contains("가용포인트, 회원등급 값이 없어"));
    EXPECT_EQ(waiting(), "0");
}

TEST(Sending, WaitsForAnAnswerOfTheWebHost)
{
    SendWindow user;
    user.add("01000000001");
    WebHost host;
    host.isStopped = true;
    user.messages.texts.clear();
    user.add("01000000002");
    user.send("할인");
    EXPECT_EQ(user.messages.texts.size(), 2);
    EXPECT_EQ(user.messages.texts.filter("오류:").size(), 2);
    EXPECT_EQ(waiting(), "0");
}

TEST(Advertisements, SayWhatTheyAreAndHowToRefuseThem)
{
    SendWindow user;
    click(user.window, "ckadvertis");
    user.add("01000000001");
    EXPECT_EQ(user.send(QString(30, u'가')), "제목을 입력하세요."); // the frame makes it an LMS
    const QString framed = memoOf(user.window).toPlainText();
    EXPECT_EQ(framed, "(광고)\n누리봄에프앤비\n" + QString(30, u'가') + "\n무료수신거부");
    type(user.window, "EdSubject", "안내");
    EXPECT_EQ(user.send(framed), report(1, 1));
    EXPECT_EQ(ask("select subject, file_cnt, replace(msg, E'\\r', ''), etc1, etc2, etc3, post from "
                  "message.mms_msg"),
              "안내,0," + framed + ",2,20,F11062000001,F");
}

TEST(Advertisements, LoseTheirFrameWhenTheyAreNone)
{
    SendWindow user;
    for (const auto& [kind, memo, tick] :
         {std::tuple("SMS", "EdMsg", "ckadvertis"), {"MMS", "EdMsg2", "ckadvertismms"}}) {
        choose(user.window, "cbMsg", kind);
        if (!find(user.window, tick)->property("checked").toBool()) click(user.window, tick);
        user.send("hello", memo);
        EXPECT_EQ(memoOf(user.window, memo).toPlainText(), "(광고)\n누리봄에프앤비\nhello\n무료수신거부");
        click(user.window, tick);
        EXPECT_EQ(memoOf(user.window, memo).toPlainText(), "hello");
    }
}

TEST(Advertisements, CarryTheCodeOfTheWebHost)
{
    SendWindow user;
    const WebHost host;
    user.add("01000000001");
    click(user.window, "ckadvertis");
    type(user.window, "EdCallback", "1588-0000");
    EXPECT_EQ(user.send("할인"), report(1, 1));
    EXPECT_EQ(ask("select tr_callback || tr_msg from message.sc_tran"),
              "15880000(광고)\r\n누리봄\r\n할인\r\n무료수신거부\r\n0800000000\r\n인증코드\r\n4711");
}

TEST(Coupons, NeedADiscountOfTheirBrandAndDays)
{
    SendWindow user;
    user.add("01000000001");
    choose(user.window, "CbCouponYN", "사용");
    choose(user.window, "CbCouponDcCode", "2천원 할인쿠폰");
    choose(user.window, "OptionBrand", "달보드레분식"); // which has others
    EXPECT_EQ(user.send("안녕"), "쿠폰적용 할인코드를 확인하시기 바랍니다.");
    choose(user.window, "CbCouponDcCode", "2천원 할인쿠폰");
    EXPECT_EQ(user.send("안녕"), "쿠폰 유효기간을 확인하시기 바랍니다.");
}

TEST(Coupons, BelongToAPlaceInTheText)
{
    SendWindow user;
    user.add("01000000001");
    user.messages.answers = {2, 2};
    EXPECT_TRUE(user.send("{$쿠폰번호}").startsWith("쿠폰을 사용하지 않아"));
    user.useCoupons("2천원 할인쿠폰");
    EXPECT_TRUE(user.send("안녕").startsWith("문구에 쿠폰번호가 없습니다."));
    EXPECT_EQ(waiting(), "0");
}

TEST(Coupons, AreAskedAboutWhereNoTillTakesThemOnTheirLastDay)
{
    SendWindow user;
    user.useCoupons("2천원 할인쿠폰");
    for (const auto& [change, sent] :
         {std::pair("update tenant.dc_master set end_ymd = current_date + 7", "1"),
          {"update tenant.dc_master set end_ymd = current_date + 6 where store_idx like 'I%'", "0"},
          {"update tenant.dc_master set end_ymd = null; "
           "update tenant.dc_code set use_yn = 'N' where store_idx like 'I%'",
           "0"}}) {
        asMaker(QByteArray("delete from message.sc_tran; ") + change);
        user.add("01000000001");
        user.messages.answers = {2};
        user.send("{$쿠폰번호}");
        EXPECT_EQ(waiting(), sent) << change;
    }
}

TEST(Coupons, ExpireSoManyDaysAfterTheirMessage)
{
    SendWindow user;
    user.add("01000000001");
    user.useCoupons("2천원 할인쿠폰");
    click(user.window, "CheckReserveYN");
    user.reserve({{2099, 1, 2}, {9, 30}});
    EXPECT_EQ(user.send("안녕"), report(1, 1));
    EXPECT_EQ(ask("select max(expiry_end_dt) from ms_coupon"), "2099-01-09 23:59:59");
}

TEST(Coupons, OfAStoreAreItsOwn)
{
    SendWindow user("STORE1");
    user.add("01000000001");
    user.useCoupons("문자 감사쿠폰");
    EXPECT_FALSE(find(user.window, "OptionBrand")->isEnabled());
    EXPECT_EQ(user.send("{$쿠폰번호}"), report(1, 1));
    EXPECT_EQ(ask("select coupon_pub_type, coupon_pub_idx, coupon_dc_cd, coupon_smssend_yn, coupon_use_yn, "
                  "expiry_start_dt::date - current_date from ms_coupon where us_idx = :user"),
              "S,I24010200001,000241,Y,N,0");
}

TEST(Coupons, OfALimitedUserAreThoseOfOwnBrands)
{
    SendWindow user("HEADBRAND");
    choose(user.window, "CbCouponYN", "사용");
    const auto* brands = find<QComboBox>(user.window, "OptionBrand");
    EXPECT_EQ(brands->count(), 1);
    EXPECT_EQ(brands->currentText(), "달보드레분식");
    EXPECT_GE(find<QComboBox>(user.window, "CbCouponDcCode")->findText("개점기념 쿠폰"), 0);
}

TEST(ReplyNumber, MustBeOneThatCanBeCalled)
{
    SendWindow user;
    user.add("01000000001");
    for (const auto& [number, fault] :
         {std::pair("02-1588-0000", "대표번호 앞에 지역번호가 있으면 안됩니다."),
          {"", "회신번호를 입력하세요."},
          {"1234567", "정확한 회신번호를 입력하세요."},
          {"0200-call-1", "숫자만 입력하세요"}}) {
        type(user.window, "EdCallback", number);
        EXPECT_EQ(user.send("안녕"), fault);
    }
    for (const char* good :
         {"0200001234", "025150000", "0221550000", "0515551234", "1588-0000", "010-1588-0000"})
        EXPECT_EQ(faultOfReplyForm(good), "") << good;
    for (const char* bad : {"0215880000", "03215880000", "02-1588-0000", "23456789"})
        EXPECT_NE(faultOfReplyForm(bad), "") << bad;
}

TEST(ReplyNumber, IsForOneMessageUntilItIsSaved)
{
    SendWindow user;
    const auto owners = [] {
        return ask("select us_name from directory.msg_smsinfo join directory.erp_user on us_idx = user_idx "
                   "where callback_no = '025551234'");
    };
    user.add("01000000001");
    type(user.window, "EdCallback", "02-555-1234");
    click(user.window, "btnInfoRefresh"); // which brings the stored one
    EXPECT_EQ(user.send("안녕"), report(1, 1));
    EXPECT_EQ(ask("select tr_callback from message.sc_tran"), "025551234");
    EXPECT_EQ(owners(), "");

    type(user.window, "EdCallback", "1234567");
    click(user.window, "btnCallBackSave");
    EXPECT_EQ(user.messages.last(), "저장 할 회신번호는 8~15 자리 숫자만 가능합니다.");
    type(user.window, "EdCallback", "02-555-1234");
    click(user.window, "btnCallBackSave");
    EXPECT_EQ(user.messages.last() + owners(), "회신번호가 저장 되었습니다.김하늘");
}

TEST(ReplyNumber, IsRegisteredAtTheWebHostAfterAYes)
{
    SendWindow user;
    const WebHost host;
    user.add("01000000001");
    EXPECT_EQ(user.send("할인"), "전화번호가 잘못되었습니다.");
    type(user.window, "EdCallback", "1588-0000");
    user.messages.answers = {2};
    EXPECT_EQ(user.send("할인").section('\n', 0, 0), "발신번호가 등록되어있지 않습니다.");
    EXPECT_EQ(waiting(), "0");
    EXPECT_EQ(user.send("할인"), report(1, 1));
}

TEST(Reservations, AreForTenMinutesFromNowOrLater)
{
    SendWindow user;
    user.add("01000000001");
    click(user.window, "CheckReserveYN");
    EXPECT_EQ(user.send("안녕"), "예약 시간을 설정하세요.");
    choose(user.window, "OptionReserveHour", "09");
    EXPECT_EQ(user.send("안녕"), "예약 분을 설정하세요.");
    for (const auto& [clock, last] : {std::pair("OptionReserveHour", "23"), {"OptionReserveMinute", "59"}}) {
        const auto* combo = find<QComboBox>(user.window, clock);
        EXPECT_EQ(combo->itemText(combo->count() - 1), last);
    }
    const QDateTime soon = QDateTime::currentDateTime().addSecs(5 * 60);
    user.reserve(soon);
    EXPECT_EQ(user.send("안녕"), "예약은 10분이상 설정하셔야합니다.");
    const auto boxOf = [&](const char* name) {
        return find<QComboBox>(user.window, name)->currentText().toInt();
    };
    const QDateTime offered(find<QDateEdit>(user.window, "OptionReserveDate")->date(),
                            {boxOf("OptionReserveHour"), boxOf("OptionReserveMinute")});
    EXPECT_NEAR(offered.secsTo(soon), 330, 100); // now
}

TEST(Reservations, WithoutTheirTickAreAskedAbout)
{
    SendWindow user;
    user.add("01000000001");
    user.reserve({{2099, 1, 2}, {9, 30}});
    user.messages.answers = {2};
    EXPECT_EQ(user.send("안녕"), "예약이 선택되지 않아 바로 발송됩니다.\n그래도 발송하시겠습니까?");
    EXPECT_EQ(waiting(), "0");
    user.reserve(QDateTime::currentDateTime()); // as the window itself does for who was too early
    EXPECT_EQ(user.send("안녕"), report(1, 1));
}

TEST(Reservations, AreForOneMessage)
{
    SendWindow user;
    choose(user.window, "cbMsg", "LMS");
    type(user.window, "EdSubject", "안내");
    user.add("01000000001");
    click(user.window, "CheckReserveYN");
    user.reserve({{2099, 1, 2}, {9, 30}});
    EXPECT_EQ(user.send("안녕"), report(1, 1));
    EXPECT_EQ(ask("select reqdate from message.mms_msg"), "2099-01-02 09:30:00");
    user.add("01000000001");
    EXPECT_EQ(user.send("안녕"), "예약 시간을 설정하세요."); // not once more for that day
}
