#include "customers/message_checks.h"
#include "customers/recipients.h"
#include "platform/office/reader.h"
#include "platform/ui/busy.h"
#include "screen/forms/form.h"
#include "send_window.h"
#include "subjects/launchers.h"
#include "support/file_server.h"
#include "support/libreoffice.h"

#include <QComboBox>
#include <QDateEdit>
#include <QTest>
#include <QThread>
#include <QToolButton>

using namespace test;

namespace {

QString report(int targets, int sent)
{
    return QString("대상건수 : [ %1 ] 건\n발송건수 : [ %2 ] 건\n중복제거 : [ %3 ] 건\n문자메시지가 발송 "
                   "되었습니다.")
        .arg(targets)
        .arg(sent)
        .arg(targets - sent);
}

QString waiting()
{
    return ask("select count(*) from message.sc_tran");
}

void cancel(const QWidget& window, const char* button)
{
    behind(window, "btnSendResult", [&](QWidget& results) { click(results, button); });
}

void convert(QWidget& dialog, const QString& kind, const QString& count)
{
    choose(dialog, "CbPrdtUnitFee", kind);
    type(dialog, "EdAddCnt", count);
    type(dialog, "EdTel", "01000000000");
    click(dialog, "BtnOK");
}

// Numbers that end in 9 have opted out. It knows no reply number, and takes only 15880000.
struct WebHost {
    WebHost()
    {
        settings().FilePath = folder.path() + '/';
        settings().WriteString("INSTALLATION", "SMS_SERVICE_ADDRESS", server.address({}));
        settings().WriteString("INSTALLATION", "SMS_OPT_OUT_NUMBER", "0800000000");
    }
    ~WebHost() { settings().FilePath = earlier; }
    static TIniInfo& settings() { return TDM::instance().IniInfo; }

    void serve(QTcpSocket& socket) const
    {
        if (isStopped) return;
        const QString head = readUntil(socket, "\r\n\r\n");
        const int length = head.section("Content-Length: ", 1).section('\r', 0, 0).toInt();
        while (socket.bytesAvailable() < length && socket.waitForReadyRead()) {
        }
        const QByteArray body = socket.readAll();
        QThread::msleep(milliseconds);
        const QByteArray reply = QHash<QString, QByteArray>{
            {"/tarnsms/smswhere", "4711"},
            {"/tarnsms/franfind", " 누리봄\n"},
            {"/tarnlogin/smsreject", body.endsWith('9') ? "Y" : "N"},
            {"/tarnlogin/balsinlist", "N"},
            {"/tarnlogin/balsininput",
             body == "storeidx=I24010220001&usertel=15880000"
                 ? "Y"
                 : "N"}}.value(head.section(' ', 1, 1));
        socket.write("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " +
                     QByteArray::number(reply.size()) + "\r\n\r\n" + reply);
    }

    QTemporaryDir folder;
    const QString earlier = settings().FilePath;
    std::atomic<bool> isStopped = false;
    std::atomic<int> milliseconds = 0; // that an answer takes
    Server server{[this](QTcpSocket& socket) { serve(socket); }};
};

struct Photo {
    explicit Photo(const QString& subject = "신메뉴") : subject(subject)
    {
        QImage image(40, 30, QImage::Format_RGB32);
        image.fill(Qt::darkGreen);
        EXPECT_TRUE(image.save(file, "JPG"));
    }
    void upload(const QWidget& window) const
    {
        behind(window, "bsSkinButton10", [this](QWidget& dialog) {
            type(dialog, "EditImgSubject", subject);
            type(dialog, "EditImgNote", "사진");
            choose(dialog, "EditImgPublicYn", "비공개");
            dialog.findChild<Form*>()->chooseFile("file", file);
            picture(dialog, "upload");
            click(dialog, "BtnOK");
        });
    }

    const QString subject;
    QTemporaryDir folder;
    const QString file = folder.filePath("새 메뉴 #1.JPG");
};

} // namespace

TEST(Sending, CouponsReachEverybodyOnceAndCancellingReturnsTheCredits)
{
    SendWindow user;
    user.add("010-0000-0001", "가");
    user.add("01000000002", "나");
    user.add("010 0000 0003", "다");
    user.batch.run(
        R"(insert into send_new_temp2 (tmp_seq, send_tmp_cd, send_user_idx, send_gubun, send_stat, send_phone, etc1)
                      values (message.send_temp_seq(), :batch, :user, 'F', '0', '010-0000-0001', '가'))");
    user.batch.run("update send_new_temp2 set etc2 = '15', etc3 = '3', etc4 = '4', etc5 = '5', etc6 = '6', "
                   "etc7 = 'VIP' where send_tmp_cd = :batch");
    user.useCoupons("2천원 할인쿠폰");
    ask("insert into send_new_temp2 (tmp_seq, send_tmp_cd, send_user_idx, send_gubun, send_stat, send_phone) "
        "values (message.send_temp_seq(), 'other window', :user, 'F', '0', '01000000009') returning 1");
    ask("insert into message.send_new_temp (send_tmp_cd, send_user_idx, send_gubun, send_phone) "
        "values ('other window', :user, 'F', '01000000009') returning 1");
    picture(user.window, "send");
    QStringList account;
    for (const char* figure :
         {"EdPrdtType", "EdTarnCash", "EdFreeSms", "EdSmsCnt", "EdLmsCnt", "EdMmsCnt", "EdCallback"})
        account += textOf(user.window, figure);
    EXPECT_EQ(account.join('|'), "선불(2001)|40,000.0|0|500|100|30|0200001001");
    EXPECT_TRUE(QRect(0, 0, 1016, 700).contains(QRect({}, user.window.minimumSizeHint())));

    user.messages.answers = {2}; // stays an SMS: the names are longer than what takes their place
    EXPECT_EQ(user.send("{$이름} {$회원등급} {$가용포인트} "
                        "{$총구매액}{$방문횟수}{$생일}{$결혼기념일} '5%' \\\n{$쿠폰번호}"),
              report(4, 3));
    EXPECT_EQ(textOf(user.window, "EdSmsCnt"), "497");
    EXPECT_EQ(ask(R"(select string_agg(left(tr_msg, -10), '|' order by tr_phone) from message.sc_tran
                     join ms_coupon on coupon_num = right(tr_msg, 10)
                     where coupon_dc_cd = '700001' and coupon_pub_type = 'B' and expiry_end_dt = (current_date + 7) || ' 23:59:59')"),
              "가 VIP 15 3456 '5%' \\\r\n|나 VIP 15 3456 '5%' \\\r\n|다 VIP 15 3456 '5%' \\\r\n");
    EXPECT_EQ(gridOf(user.window).lineCount(), 0);
    EXPECT_EQ(ask("select string_agg(send_tmp_cd, ' ') from message.send_new_temp"), "other window");
    EXPECT_EQ(ask("select string_agg(concat(send_tmp_cd, etc8), ' ') from send_new_temp2"), "other window");

    cancel(user.window, "btnSmsCancelReserve");
    EXPECT_EQ(textOf(user.window, "EdSmsCnt") + " " + waiting(), "500 0");
    cancel(user.window, "btnSmsCancelReserve");
    EXPECT_EQ(user.messages.last(), "예약취소 할 항목이 없습니다.");
}

TEST(Sending, WithoutCreditsNothingHappensUntilCashIsConverted)
{
    SendWindow user("STORE1");
    asMaker("update directory.msg_smsinfo set use_cnt = paid_cnt, event_cnt = 1");
    user.add("01000000001");
    user.add("01000000002");
    user.useCoupons("문자 감사쿠폰");
    type(user.window, "EdCallback", "02-555-1234");
    EXPECT_FALSE(find(user.window, "OptionBrand")->isEnabled()); // a store offers its own
    EXPECT_EQ(user.send("{$쿠폰번호}"),
              "문자발송이 실패 하였습니다.\nSMS 잔여건수가 부족합니다. (필요 2건, 잔여 1건)");
    EXPECT_EQ(waiting() + ask("select count(*) from ms_coupon where us_idx = :user"), "00");

    user.messages.texts.clear();
    behind(user.window, "btnTarnCashChange", [&](QWidget& dialog) {
        EXPECT_EQ(user.messages.texts, QStringList());
        for (const auto& [kind, cost] : {std::pair("LMS", "550.0"), {"MMS", "2,200.0"}, {"SMS", "220.0"}}) {
            choose(dialog, "CbPrdtUnitFee", kind);
            type(dialog, "EdAddCnt", "10");
            EXPECT_EQ(textOf(dialog, "EdMinusCash"), cost);
        }
        EXPECT_EQ(textOf(dialog, "EdMoneyLeft"), "39,780.0");
        for (const char* figure : {"EdTarnCash", "EdMinusCash", "EdMoneyLeft"})
            EXPECT_TRUE(find(dialog, figure)->property("readOnly").toBool()) << figure;
        type(dialog, "EdAddCnt", "1819");
        EXPECT_EQ(user.messages.last(), "보유중인 캐쉬보다 많은 금액 입력되었습니다.");
        picture(dialog, "cash");
        convert(dialog, "SMS", "10");
    });
    EXPECT_EQ(textOf(user.window, "EdTarnCash"), "39,780.0");
    EXPECT_EQ(
        ask("select mex_new_tarncash from directory.msg_tarncash_change_log order by reg_date desc limit 1"),
        "39780");
    click(user.window, "btnSendMsg");
    EXPECT_EQ(user.messages.last(), report(2, 2));
    EXPECT_EQ(ask("select min(tr_callback) from message.sc_tran"), "025551234");
    EXPECT_EQ(
        ask("select string_agg(concat_ws(' ', coupon_pub_type, coupon_pub_idx, coupon_dc_cd, "
            "coupon_smssend_yn, "
            "coupon_use_yn, expiry_start_dt::date - current_date), '|') from ms_coupon where us_idx = :user"),
        "S I24010200001 000241 Y N 0|S I24010200001 000241 Y N 0");
    EXPECT_EQ(textOf(user.window, "EdFreeSms") + textOf(user.window, "EdSmsCnt") + waiting(), "092");
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', tr_etc3, tr_etc4, tr_etc5, tr_etc6), '|' order by "
                  "tr_phone) from message.sc_tran"),
              "1 20 F11062000001 S|2 20 F11062000001 S");

    asMaker("insert into message.sc_tran (tr_id, tr_etc5, tr_sendstat, tr_etc3) "
            "select tr_id, tr_etc5, state, tariff from (table message.sc_tran limit 1) m, "
            "(values ('0', '3'), ('0', '21'), ('1', '2')) other (state, tariff)");
    cancel(user.window, "btnSmsCancelReserve");
    EXPECT_EQ(textOf(user.window, "EdFreeSms") + " " + textOf(user.window, "EdSmsCnt") + " " + waiting(),
              "1 11 1");
}

TEST(Sending, NeitherCreditsNorCashAreSpentTwice)
{
    SendWindow user;
    user.add("01000000001");
    user.add("01000000002");
    {
        const Rival rival(user.login.database, "update directory.msg_smsinfo set use_cnt = paid_cnt - 1");
        EXPECT_TRUE(user.send("안녕").endsWith("SMS 잔여건수가 부족합니다. (필요 2건, 잔여 1건)"));
    }
    behind(user.window, "btnTarnCashChange", [&](QWidget& dialog) {
        choose(dialog, "CbPrdtUnitFee", "LMS");
        type(dialog, "EdAddCnt", "800");
        type(dialog, "EdTel", "1");
        {
            const Rival rival(user.login.database, "update directory.msg_smsinfo set tarncash = 100");
            click(dialog, "BtnOK");
        }
        EXPECT_EQ(user.messages.last() + textOf(dialog, "EdTarnCash"),
                  "중복 수정되었습니다. 다시 시도해 주십시오.100.0");
        asMaker("delete from directory.msg_lmsinfo");
        convert(dialog, "LMS", "1");
        EXPECT_EQ(user.messages.last(), "인증량 전환에 실패하였습니다.");
    });
    EXPECT_EQ(waiting() + " " + ask("select tarncash from directory.msg_smsinfo where user_idx = :user"),
              "0 100");
}

TEST(Sending, CashIsConvertedOnlyAtThePriceThatWasShown)
{
    SendWindow user;
    const QByteArray cash = "select tarncash from directory.msg_smsinfo where user_idx = :user";
    const int before = ask(cash).toInt();
    behind(user.window, "btnTarnCashChange", [&](QWidget& dialog) {
        asMaker("update directory.msg_option_list set option_nm1 = '90' where option_cd = 'F_SMS'");
        convert(dialog, "SMS", "100");
        EXPECT_EQ(user.messages.last() + textOf(dialog, "EdMinusCash"),
                  "중복 수정되었습니다. 다시 시도해 주십시오.9,000.0");
        EXPECT_EQ(ask(cash).toInt(), before);
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask(cash).toInt(), before - 9000);
}

TEST(Sending, AReservedCouponCountsFromItsDayAndAnEmptyTextStaysHere)
{
    SendWindow user;
    user.add("01000000001");
    EXPECT_EQ(user.send("{$이름} {$이름}"), "문자발송이 실패 하였습니다.\n메시지가 없습니다.");
    user.add("01000000002", "가");
    user.useCoupons("2천원 할인쿠폰");
    click(user.window, "CheckReserveYN");
    find<QDateEdit>(user.window, "OptionReserveDate")->setDate({2099, 1, 2});
    choose(user.window, "OptionReserveHour", "09");
    choose(user.window, "OptionReserveMinute", "30");
    EXPECT_EQ(user.send("{$이름}"), report(2, 1));
    EXPECT_EQ(textOf(user.window, "EdSmsCnt") + " " + waiting(), "499 1");
    EXPECT_EQ(ask("select max(expiry_end_dt) from ms_coupon"), "2099-01-09 23:59:59");
}

TEST(Sending, EachKindOfAccountPaysItsWay)
{
    const QList<QStringList> cases{
        {"HEAD", report(1, 1), "498", "2"},
        {"HEADBRAND", report(1, 1), "500", "2"},
        {"STORE3", "문자발송이 실패 하였습니다.\n발송불가 상태입니다.", "500", "0"},
        {"HEADSTORE", "문자메시지 미등록 회원입니다.\n관리자에게 문의 후 사용하시기 바랍니다.", "0", "0"}};
    for (const QStringList& expected : cases) {
        SendWindow user(expected[0]);
        user.add("01000000001");
        const QString text = "a" + QString(79, u'가');
        if (expected[0] == "HEAD") {
            user.messages.answers = {2, 2}; // neither as an LMS nor in parts
            user.send(text);
            EXPECT_EQ(waiting(), "0");
        }
        user.messages.answers = {2}; // stays an SMS, in two parts
        const QString said = user.send(text);
        EXPECT_EQ((QStringList{expected[0], said, textOf(user.window, "EdSmsCnt"), waiting()}), expected);
        if (expected[0] == "HEADBRAND") // the other kinds that are paid afterwards
            for (const QByteArray product : {"4001", "4101"}) {
                asMaker("update directory.msg_smsinfo set prdt_cd = '" + product + "'");
                user.add("01000000001");
                user.send("안녕");
                EXPECT_EQ(textOf(user.window, "EdSmsCnt"), "500") << product.constData();
            }
        if (expected[0] == "STORE3")
            behind(user.window, "btnTarnCashChange", [&](QWidget& dialog) {
                convert(dialog, "SMS", "10");
                EXPECT_EQ(user.messages.last(), "현재 단문 문자메시지는 발송불가 상태입니다.");
            });
        if (expected[0] == "HEADSTORE") {
            click(user.window, "btnTarnCashChange");
            EXPECT_EQ(user.messages.last(), "문자메시지 사용등록를 하셔야 이용가능합니다.");
        }
    }
}

TEST(Sending, ChecksComeInTheirOrder)
{
    SendWindow user;
    click(user.window, "ckadvertis");
    EXPECT_EQ(user.send(""), "수신자 번호가 없습니다.");
    for (const auto& [number, fault] : {std::pair("", "수신번호를 입력하세요."),
                                        {"010123", "정확한 수신번호를 입력하세요."},
                                        {"0100000000001", "정확한 수신번호를 입력하세요."},
                                        {"0100000000a", "숫자만 입력하세요"}}) {
        user.add(number);
        EXPECT_EQ(user.messages.last(), fault);
    }
    user.add("01000000001");
    EXPECT_EQ(user.send(" \n"), "메시지를 입력하세요.");
    EXPECT_EQ(user.send(QString(30, u'가')), "제목을 입력하세요."); // the frame makes it an LMS
    const QString framed = memoOf(user.window).toPlainText();
    EXPECT_EQ(framed, "(광고)\n누리봄에프앤비\n" + QString(30, u'가') + "\n무료수신거부");

    type(user.window, "EdSubject", "안내");
    choose(user.window, "CbCouponYN", "사용");
    choose(user.window, "CbCouponDcCode", "2천원 할인쿠폰");
    choose(user.window, "OptionBrand", "달보드레분식"); // which has others
    EXPECT_EQ(user.send(framed), "쿠폰적용 할인코드를 확인하시기 바랍니다.");
    choose(user.window, "CbCouponDcCode", "2천원 할인쿠폰");
    EXPECT_EQ(user.send(framed), "쿠폰 유효기간을 확인하시기 바랍니다.");
    choose(user.window, "CbCouponYN", "미사용");
    const QString own = textOf(user.window, "EdCallback");
    for (const auto& [number, fault] :
         {std::pair("02-1588-0000", "대표번호 앞에 지역번호가 있으면 안됩니다."),
          {"", "회신번호를 입력하세요."},
          {"1234567", "정확한 회신번호를 입력하세요."},
          {"0200-call-1", "숫자만 입력하세요"}}) {
        type(user.window, "EdCallback", number);
        EXPECT_EQ(user.send(framed), fault);
    }
    type(user.window, "EdCallback", own);
    click(user.window, "CheckReserveYN");
    EXPECT_EQ(user.send(framed), "예약 시간을 설정하세요.");
    choose(user.window, "OptionReserveHour", "09");
    EXPECT_EQ(user.send(framed), "예약 분을 설정하세요.");
    for (const auto& [clock, last] : {std::pair("OptionReserveHour", "23"), {"OptionReserveMinute", "59"}}) {
        const auto* combo = find<QComboBox>(user.window, clock);
        EXPECT_EQ(combo->itemText(combo->count() - 1), last);
    }
    const QDateTime soon = QDateTime::currentDateTime().addSecs(5 * 60);
    find<QDateEdit>(user.window, "OptionReserveDate")->setDate(soon.date());
    choose(user.window, "OptionReserveHour", soon.toString("HH"));
    choose(user.window, "OptionReserveMinute", soon.toString("mm"));
    EXPECT_EQ(user.send(framed), "예약은 10분이상 설정하셔야합니다.");
    const auto boxOf = [&](const char* name) {
        return find<QComboBox>(user.window, name)->currentText().toInt();
    };
    const QDateTime offered(find<QDateEdit>(user.window, "OptionReserveDate")->date(),
                            {boxOf("OptionReserveHour"), boxOf("OptionReserveMinute")});
    EXPECT_NEAR(offered.secsTo(soon), 330, 100); // now
    find<QDateEdit>(user.window, "OptionReserveDate")->setDate({2099, 1, 2});
    choose(user.window, "OptionReserveHour", "09");
    choose(user.window, "OptionReserveMinute", "30");
    EXPECT_EQ(user.send(framed), report(1, 1));
    EXPECT_EQ(ask("select concat(reqdate, subject, file_cnt, replace(msg, E'\\r', '')) from message.mms_msg"),
              "2099-01-02 09:30:00안내0" + framed);
    EXPECT_EQ(ask("select concat_ws(' ', etc1, etc2, etc3, post) from message.mms_msg"),
              "2 20 F11062000001 F");
    user.add("01000000001");
    EXPECT_EQ(user.send(framed), "예약 시간을 설정하세요."); // not once more for that day

    type(user.window, "EdCallback", "1234567");
    click(user.window, "btnCallBackSave");
    EXPECT_EQ(user.messages.last(), "저장 할 회신번호는 8~15 자리 숫자만 가능합니다.");
    type(user.window, "EdCallback", "02-555-1234");
    click(user.window, "btnCallBackSave");
    EXPECT_EQ(user.messages.last() +
                  ask("select string_agg(us_name, ' ') from directory.msg_smsinfo "
                      "join directory.erp_user on us_idx = user_idx where callback_no = '025551234'"),
              "회신번호가 저장 되었습니다.김하늘");

    EXPECT_EQ(faultOfSubject(QString(20, u'가')), "");
    EXPECT_NE(faultOfSubject(QString(20, u'가') + 'a'), "");

    for (const char* good : {"0200001234", "0515551234", "1588-0000", "010-1588-0000"})
        EXPECT_EQ(faultOfReplyForm(good), "") << good;
    for (const char* bad : {"0215880000", "03215880000", "02-1588-0000", "23456789"})
        EXPECT_NE(faultOfReplyForm(bad), "") << bad;
}

TEST(Sending, TheWebHostDecidesAndMustAnswer)
{
    SendWindow user;
    WebHost host;
    user.add("019");
    EXPECT_EQ(user.messages.last(), "문자메시지 수신 거부자 입니다\n발송명단에서 제거하여 주세요.");
    user.add("01000000001");
    click(user.window, "ckadvertis");
    EXPECT_EQ(user.send("할인"), "전화번호가 잘못되었습니다.");

    type(user.window, "EdCallback", "1588-0000");
    host.isStopped = true;
    user.messages.texts.clear();
    user.add("01000000002");
    user.send("할인");
    EXPECT_EQ(user.messages.texts.size(), 2);
    EXPECT_EQ(user.messages.texts.filter("오류:").size(), 2);
    EXPECT_EQ(waiting(), "0");

    host.isStopped = false;
    user.messages.answers = {1, 2};
    EXPECT_EQ(user.send("할인").section('\n', 0, 0), "발신번호가 등록되어있지 않습니다.");
    EXPECT_EQ(user.send("할인"), report(1, 1));
    EXPECT_EQ(ask("select tr_callback || tr_msg from message.sc_tran"),
              "15880000(광고)\r\n누리봄\r\n할인\r\n무료수신거부\r\n0800000000\r\n인증코드\r\n4711");
}

TEST(Recipients, AreImportedCheckedAndGoneWithTheWindow)
{
    SendWindow user;
    WebHost host;
    const QString list = host.folder.filePath("list.csv");
    writeFile(list,
              "phone,name\n010-0000-0001,Kim\n010-0000-0009,Out\n1000000002,Number\n011 000 0003,Lee\n");
    const QString old = test::convert(list, "xls");
    host.isStopped = true;
    user.window.recipients().import(old);
    EXPECT_EQ(user.messages.texts.size(), 1);
    host.isStopped = false;
    {
        const auto colleague = user.login.database.owner();
        const db::Transaction saving(*colleague);
        colleague->exec("select lock_owner('F11062000001')");
        tenant().exec("set lock_timeout = '5s'");
        for (const QString& file : {old, old})
            user.window.recipients().import(file); // waits for nobody, and nobody for it
    }
    EXPECT_EQ(column(user.window, "DBAdvGrid1", "ETC1").join(' '), "Kim Lee Kim Lee");
    EXPECT_EQ(textOf(user.window, "lb1") + textOf(user.window, "lb2") + textOf(user.window, "lb3"),
              "5건2건2건");
    ask("insert into fail_send_msg (send_tmp_cd, send_user_idx, send_phone) "
        "values ('other window', :user, '9') returning 1");
    click(user.window, "bsSkinButton16");
    const auto refused = office::readWorkbook(user.messages.last().section(" : ", 1)).first();
    EXPECT_EQ(refused.cell(1, 0), "1000000002");
    EXPECT_EQ(refused.rows.size(), 4); // of two readings

    doubleClick(user.window, "DBAdvGrid1", 0);
    keys("\n"); // removes nothing
    EXPECT_EQ(column(user.window, "DBAdvGrid1", "ETC1").join(' '), "Lee Kim Lee");
    user.add("0200000001");
    gridOf(user.window).goTo(3);
    click(user.window, "btnErrCheck");
    keys("\n"); // one too many, again
    EXPECT_TRUE(user.messages.texts.contains("오류번호가 1 건 있습니다.\n삭제하시겠습니까?"));
    EXPECT_EQ(column(user.window, "DBAdvGrid1", "ETC1").join(' '), "Lee Kim Lee");
    type(user.window, "EdCallback", "1588-0000");
    click(user.window, "CheckDuplication");
    EXPECT_EQ(user.send("안녕"), report(3, 3));                    // none to the refused numbers
    EXPECT_TRUE(find(user.window, "bsSkinButton16")->isEnabled()); // they can still be saved
    writeFile(host.folder.filePath("damaged.xlsx"), "no workbook");
    user.window.recipients().import(host.folder.filePath("damaged.xlsx"));
    EXPECT_EQ(user.messages.last(), "엑셀 파일이 아닙니다.");
    user.window.close();
    EXPECT_EQ(ask("select count(*) from send_new_temp2 where send_user_idx = :user"), "0");
}

TEST(Recipients, KeepAllDigitsThatAreTypedWhileTheHostThinksOfTheLastOne)
{
    SendWindow user;
    WebHost host;
    host.milliseconds = 250;
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    type(user.window, "EdAddPhone", "01000000001\n01000000002\n");
    EXPECT_EQ(column(user.window, "DBAdvGrid1", "SEND_PHONE").join(' '), "01000000001 01000000002");
}

TEST(Recipients, BelongToOneWindowAndOutlastEsc)
{
    SendWindow user;
    EXPECT_NE(SendBatch::begin().code, SendBatch::begin().code);
    user.add("01000000001");
    memoOf(user.window).setFocus();
    QTest::keyClick(&memoOf(user.window), Qt::Key_Escape);
    EXPECT_TRUE(user.window.isVisible());

    ask("delete from send_new_temp2 returning 1"); // as after a send whose answer was lost
    EXPECT_EQ(user.send("안녕"), "문자발송이 실패 하였습니다.\n수신자가 없습니다.");
    EXPECT_EQ(gridOf(user.window).lineCount(), 0);
}

TEST(Recipients, ComeFromTheSheetThatWasInFront)
{
    SendWindow user;
    const QTemporaryDir folder;
    const QString book = folder.filePath("lists.fods");
    const QByteArray sheet = R"(<table:table table:name="#"><table:table-row>
        <table:table-cell><text:p>01000000001</text:p></table:table-cell>
        <table:table-cell><text:p>#</text:p></table:table-cell></table:table-row></table:table>)";
    writeFile(book, R"(<?xml version="1.0"?>
        <office:document office:mimetype="application/vnd.oasis.opendocument.spreadsheet"
            xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0" xmlns:ooo="http://openoffice.org/2004/office"
            xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"
            xmlns:table="urn:oasis:names:tc:opendocument:xmlns:table:1.0"
            xmlns:text="urn:oasis:names:tc:opendocument:xmlns:text:1.0">
        <office:settings><config:config-item-set config:name="ooo:view-settings">
            <config:config-item-map-indexed config:name="Views"><config:config-item-map-entry>
                <config:config-item config:name="ActiveTable" config:type="string">vip</config:config-item>
            </config:config-item-map-entry></config:config-item-map-indexed>
        </config:config-item-set></office:settings>
        <office:body><office:spreadsheet>)" +
                        QByteArray(sheet).replace('#', "all") + QByteArray(sheet).replace('#', "vip") +
                        "</office:spreadsheet></office:body></office:document>");
    for (const char* format : {"xls", "xlsx"})
        user.window.recipients().import(test::convert(book, format));
    EXPECT_EQ(column(user.window, "DBAdvGrid1", "ETC1").join(' '), "vip vip");
    click(user.window, "bsSkinButton17");
    EXPECT_EQ(gridOf(user.window).lineCount(), 0);
}

TEST(Composing, PhrasesAreBuiltSavedFoundCountedAndDeleted)
{
    SendWindow user;
    user.add("01000000001");
    QWidget &window = user.window, &library = *find(window, "P_LMS");
    choose(window, "cbMsg", "LMS");
    click(library, "vFrm0");
    behind(window, "btnSaveMsg", [](QWidget& dialog) { click(dialog, "bsSkinButton1"); });
    EXPECT_EQ(user.messages.last(), "메시지 삭제가 실패하였습니다."); // it is a shared one

    click(window, "bsSkinButton2");
    behind(window, "btnSaveMsg", [&](QWidget& dialog) {
        click(dialog, "BtnOK");
        EXPECT_EQ(user.messages.last(), "제목을 입력하세요.");
        type(dialog, "EdSaveMsgSubject", "empty");
        click(dialog, "BtnOK");
        EXPECT_EQ(user.messages.last(), "메시지를 입력하세요.");
    });
    behind(window, "btnSpecialChar", [](QWidget& palette) {
        picture(palette, "palette");
        for (const QString entry : {"★", "♥"})
            for (QToolButton* button : palette.findChildren<QToolButton*>())
                if (button->text() == entry) button->click();
    });
    behind(window, "bsSkinButton3", [](QWidget& builder) {
        for (const char* field : {"이름", "적립포인트", "이름", "회원등급"})
            choose(builder, "CbCombineList", field);
        click(builder, "btnPreView");
        EXPECT_EQ(memoOf(builder, "EdMsgPreview").toPlainText(), "★♥홍길동홍길동VIP");
        picture(builder, "combine");
        click(builder, "BtnOK");
    });
    EXPECT_EQ(textOf(window, "EdMsgByte") + textOf(window, "Label13"), "13/ 2000 Byte");
    behind(window, "btnSaveMsg", [](QWidget& dialog) {
        type(dialog, "EdSaveMsgSubject", "it's mine");
        picture(dialog, "save");
        click(dialog, "BtnOK");
    });

    asMaker(
        R"(insert into directory.msg_emoticon (emo_idx, top_lev_idx, user_idx, emo_cate_idx, emo_subject, emo_type, reg_date)
               select kind || owner, top_lev_idx, owner, emo_cate_idx, 'that''s not', kind, now()
               from directory.msg_emoticon, lateral (values ('LMS', 'I24010220002'), ('SMS', user_idx)) other (kind, owner)
               where emo_subject = 'it''s mine')");
    type(library, "EdEmoSearchStr", "t's\n");
    EXPECT_FALSE(library.findChild<QWidget*>("vFrm1"));
    click(library, "vFrm0");
    type(window, "EdSubject", "제목");
    click(window, "btnSendMsg");
    const QByteArray mine =
        "select emo_type || emo_hit || emo_content from directory.msg_emoticon where emo_subject like 'it%'";
    EXPECT_EQ(ask(mine), "LMS1★♥{$이름}{$이름}{$회원등급}");
    click(library, "vFrm0");
    behind(window, "btnSaveMsg", [](QWidget& dialog) {
        type(dialog, "EdSaveMsgSubject", "copy");
        click(dialog, "BtnOK");
    });
    behind(window, "btnSaveMsg", [](QWidget& dialog) { click(dialog, "bsSkinButton1"); });
    EXPECT_NE(ask(mine), ""); // the copy has gone
    click(library, "vFrm0");
    memoOf(window).clear();
    memoOf(window).setPlainText("another");
    behind(window, "btnSaveMsg", [](QWidget& dialog) { click(dialog, "bsSkinButton1"); });
    EXPECT_NE(ask(mine), ""); // it was no longer that phrase
    memoOf(window).clear();
    click(library, "vFrm0");
    behind(window, "btnSaveMsg", [](QWidget& dialog) { click(dialog, "bsSkinButton1"); });
    EXPECT_EQ(ask(mine) + memoOf(window).toPlainText(), "");

    click(library, "OptionPage_2");
    const QByteArray shared =
        "select emo_content from directory.msg_emoticon where emo_cate_idx = 'EC1203120003' order by ";
    click(library, "vFrm0");
    EXPECT_EQ(memoOf(window).toPlainText(), ask(shared + "reg_date desc limit 1").remove('\r'));
    choose(library, "CbSortOption", "전송순");
    click(library, "vFrm0");
    EXPECT_EQ(memoOf(window).toPlainText(), ask(shared + "emo_hit desc limit 1").remove('\r'));
    choose(library, "CbEmoSearchCul", "내용");
    type(library, "EdEmoSearchStr", "새 메뉴가\n");
    EXPECT_TRUE(library.findChild<QWidget*>("vFrm0") && !library.findChild<QWidget*>("vFrm1"));
}

TEST(Composing, TypedTextGoesOnlyAfterAQuestion)
{
    SendWindow user;
    const QWidget &window = user.window, &library = *find(window, "P_SMS");
    const auto text = [&] { return memoOf(window).toPlainText(); };
    type(window, "EdMsg", "x");
    QTest::keyClick(&memoOf(window), Qt::Key_Backspace);
    click(window, "bsSkinButton2");
    EXPECT_EQ(user.messages.texts.filter("저장하지"), QStringList()); // nothing is lost
    type(window, "EdMsg", "hello");
    click(window, "ckadvertis");
    click(window, "btnSendMsg");
    EXPECT_EQ(text(), "(광고)\n누리봄에프앤비\nhello\n무료수신거부");
    user.messages.texts.clear();
    user.messages.answers = {2, 2, 2};
    click(library, "vFrm0");
    click(window, "bsSkinButton2");
    user.window.close();
    EXPECT_EQ(user.messages.texts.size(), 3);
    click(window, "ckadvertis");
    EXPECT_EQ(text(), "hello");

    click(library, "vFrm0");
    EXPECT_EQ(user.messages.texts.size(), 4);
    const QString phrase = text();
    click(library, "vFrm1");
    EXPECT_NE(text(), phrase);
    click(window, "bsSkinButton2");
    EXPECT_EQ(text(), "");
    EXPECT_EQ(user.messages.texts.size(), 4);
    type(window, "EdSubject", "title");
    user.messages.answers = {2};
    EXPECT_FALSE(user.window.close()) << "a subject is work too";

    const QByteArray uses = "select sum(emo_hit) from directory.msg_emoticon where emo_type = 'SMS'";
    const int before = ask(uses).toInt();
    user.add("01000000001");
    click(library, "vFrm0");
    click(window, "btnSendMsg");
    EXPECT_EQ(ask(uses).toInt(), before + 1);
}

TEST(Composing, APictureIsStoredWithItsFileOrNotAtAllAndThenSent)
{
    SendWindow user;
    FileServers server;
    const FileServer access = server.access();
    for (const auto& [name, value] :
         QList<std::pair<QString, QString>>{{"URL", access.webAddress},
                                            {"FTP", access.host},
                                            {"PORT", QString::number(access.port)},
                                            {"DIR", access.folder},
                                            {"USER", access.user},
                                            {"PWD", access.password}})
        tenant().exec("insert into local_option_list (option_type, option_cd, option_nm, option_nm1) values "
                      "('MMSHOST', :name, :name, :value)",
                      {{"name", "MMSIMG" + name}, {"value", value}});

    const Photo photo;
    choose(user.window, "cbMsg", "MMS");
    EXPECT_EQ(user.send("보세요", "EdMsg2"), "제목을 입력하세요.");
    type(user.window, "EdSubject", "사진");
    EXPECT_EQ(memoOf(user.window, "EdMsg2").toPlainText(), "(광고)\n누리봄에프앤비\n보세요\n무료수신거부");
    click(user.window, "ckadvertismms");
    EXPECT_EQ(memoOf(user.window, "EdMsg2").toPlainText(), "보세요");
    click(user.window, "SlotButton3");
    EXPECT_EQ(user.messages.last(), "1번부터 이미지를 설정하시기 바랍니다.");
    photo.upload(user.window);
    const QWidget& library = *find(user.window, "P_MMS");
    ASSERT_TRUE(QTest::qWaitFor([&] { return find(library, "vFrm0")->isEnabled(); }));
    click(library, "vFrm0");
    Photo("둘째").upload(user.window);
    ASSERT_TRUE(QTest::qWaitFor([&] { return find(library, "vFrm0")->isEnabled(); }));
    click(user.window, "SlotButton2");
    click(library, "vFrm0");
    click(user.window, "SlotButton3");
    click(library, "vFrm0");
    click(user.window, "btn_MmsImgDel");
    picture(user.window, "mms");
    user.add("01000000001");
    EXPECT_EQ(user.send("보세요", "EdMsg2"), report(1, 1));
    EXPECT_EQ(readFile(ask("select file_path1 from message.mms_msg")), readFile(photo.file));
    EXPECT_EQ(ask(R"(select string_agg(mms_subject, ' ' order by mms_subject)
                     from message.mms_msg join directory.msg_mms_contents on concat(file_path, '/', file_name) in (file_path1, file_path2)
                     where file_cnt = 2 and file_cnt_real = 2)"),
              "둘째 신메뉴");

    // One without a picture stays an MMS, and is given back as such.
    user.add("01000000001");
    EXPECT_EQ(user.send("그림 없이", "EdMsg2"), report(1, 1));
    EXPECT_EQ(textOf(user.window, "EdMmsCnt"), "28");
    EXPECT_EQ(ask("select string_agg(file_cnt_real::text, ' ' order by file_cnt_real) from message.mms_msg"),
              "0 2");
    choose(user.window, "cbMsg", "LMS");
    user.add("01000000001");
    EXPECT_EQ(user.send(QString(1001, u'가')), report(1, 1)); // in two parts
    EXPECT_EQ(textOf(user.window, "EdLmsCnt"), "98");
    choose(user.window, "cbMsg", "MMS");
    cancel(user.window, "btnCancelReserve");
    EXPECT_EQ(textOf(user.window, "EdMmsCnt") + ' ' + textOf(user.window, "EdLmsCnt"), "30 98");
    choose(user.window, "cbMsg", "LMS");
    cancel(user.window, "btnLmsCancelReserve");
    EXPECT_EQ(textOf(user.window, "EdMmsCnt") + ' ' + textOf(user.window, "EdLmsCnt"), "30 100");

    server.stop();
    photo.upload(user.window);
    EXPECT_EQ(user.messages.last(), "등록작업에 실패하였습니다.");
    EXPECT_EQ(ask("select string_agg(mms_hit::text, ' ') from directory.msg_mms_contents where mms_subject = "
                  "'신메뉴'"),
              "1");
}

TEST(Composing, WithoutAPictureServerPicturesStayOnThisComputer)
{
    SendWindow user("STORE2");
    choose(user.window, "cbMsg", "MMS");
    Photo().upload(user.window);
    EXPECT_EQ(user.messages.texts, QStringList());
    EXPECT_EQ(ask("select concat_ws(' ', mms_content, mms_thema, use_yn, public_yn) from "
                  "directory.msg_mms_contents where mms_subject = '신메뉴'"),
              "사진 저장문구 Y N");
    const QWidget* card = find(*find(user.window, "P_MMS"), "vFrm0");
    EXPECT_TRUE(QTest::qWaitFor([card] { return card->isEnabled(); })); // else it couldn't be read

    tenant().exec("insert into local_option_list (option_type, option_cd, option_nm, option_nm1) values "
                  "('MMSHOST', 'MMSIMGFTP', 'MMSIMGFTP', 'localhost')"); // but no port
    Photo("둘째").upload(user.window);
    EXPECT_EQ(user.messages.last(), "등록작업에 실패하였습니다.");
}

TEST(Composing, ALimitedUserOffersTheCouponsOfOwnBrands)
{
    QStringList notices;
    launch::ShowMakerNotice = [&](const QString& kind) { notices += kind; };
    SendWindow user("HEADBRAND");
    choose(user.window, "CbCouponYN", "사용");
    const auto* brands = find<QComboBox>(user.window, "OptionBrand");
    EXPECT_EQ(brands->count(), 1);
    EXPECT_EQ(brands->currentText(), "달보드레분식");
    EXPECT_GE(find<QComboBox>(user.window, "CbCouponDcCode")->findText("개점기념 쿠폰"), 0);
    EXPECT_TRUE(QTest::qWaitFor([&] { return notices == QStringList{"SMS"}; }));
    launch::ShowMakerNotice = nullptr;
}
