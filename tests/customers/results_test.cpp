#include "send_window.h"
#include "support/captions.h"

#include <QComboBox>
#include <QDateEdit>
#include <QTabWidget>

using namespace test;

namespace {

void chooseMonth(const QWidget& dialog, QDate day, int tab)
{
    const QByteArray no = QByteArray::number(tab);
    choose(dialog, "OptionYear" + no, QString::number(day.year()));
    choose(dialog, "OptionMonth" + no, day.toString("MM"));
    choose(dialog, "OptionDay" + no + "_1", "01");
    choose(dialog, "OptionDay" + no + "_2", "31");
}

void showTab(const QWidget& dialog, int tab)
{
    find<QTabWidget>(dialog, "bsSkinPageControl1")->setCurrentIndex(tab);
}

// But for days and times.
QString textOfLine(const QWidget& dialog, const char* list, int line)
{
    return captioned(dialog, list, line).split('|').filter(QRegularExpression("^(?!.* 20\\d\\d-)")).join('|');
}

const QDate may(2020, 5, 1);

class Results : public testing::Test {
  protected:
    void look(QDate month, const std::function<void(QWidget& dialog)>& act)
    {
        // The same codes mean something else to other versions of the agent and in other kinds of messages.
        asMaker(
            "insert into message.msg_result_code select rslt_code, kind, version, '0' "
            "from message.msg_result_code, "
            "(values ('SMS', 'old'), ('LMS', 'old'), ('MMS', 'ITINT_LGUPLUS_2.1.1')) other (kind, version) "
            "on conflict do nothing");
        behind(user.window, "btnSendResult", [&](QWidget& dialog) {
            for (const int tab : {1, 2, 3})
                chooseMonth(dialog, month, tab);
            click(dialog, "btnSrch1");
            act(dialog);
        });
    }
    static QString numbers(const QWidget& dialog) { return column(dialog, "DBAdvGrid1", "PHONE").join(' '); }
    // Those that are over, on their way, and waiting.
    static QString numbersByState(const QWidget& dialog)
    {
        showTab(dialog, 1);
        showTab(dialog, 2);
        QStringList states;
        for (const char* list : {"DBAdvGrid1", "DBAdvGrid2", "DBAdvGrid3"})
            states += column(dialog, list, "PHONE").join(' ');
        showTab(dialog, 0);
        return states.join('|');
    }

    SendWindow user{"STORE1"};
};

class ResultsOfSms : public Results {
  protected:
    // The first came with the first moment of May, the others went in its last; a colleague sent the same.
    ResultsOfSms()
    {
        for (const char* number : {"01000000001", "01000000002", "01000000003", "01000000004"})
            user.add(number);
        user.send("안녕");
        asMaker(R"(
            update message.sc_tran set tr_msg = E'하나\n둘\r\n셋';
            update message.sc_tran
            set tr_senddate = case when tr_phone ~ '1$' then timestamp '2020-05-01' else '2020-05-31 23:59:59' end,
                tr_sendstat = (array['2', '2', '1', '0'])[right(tr_phone, 1)::integer],
                tr_rsltstat = (array['06', '08'])[right(tr_phone, 1)::integer];
            insert into message.sc_tran (tr_senddate, tr_id, tr_etc5, tr_sendstat, tr_rsltstat)
            select tr_senddate, 'I24010220102', tr_etc5, tr_sendstat, tr_rsltstat from message.sc_tran;
            set role darevodu_owner; call message.job_message_logs())");
    }
};

class ResultsOfLms : public Results {
  protected:
    ResultsOfLms() { choose(user.window, "cbMsg", "LMS"); }
};

// What a store paid for, and which credits it took for its cash; the months around have the same.
class CashHistory : public testing::Test {
  protected:
    void look(const std::function<void(QWidget& dialog)>& act)
    {
        const QDate day =
            QDate::fromString(ask("select max(regdate)::date from directory.msg_payment_lgd"), Qt::ISODate);
        asMaker(R"(
            insert into directory.msg_payment_lgd (lgd_respcode, lgd_paytype, top_lev_idx, user_idx, regdate)
            select lgd_respcode, lgd_paytype, top_lev_idx, user_idx, other
            from directory.msg_payment_lgd, date_trunc('month', regdate) month,
                 unnest(array[month - interval '1 second', month + interval '1 month']) other;
            insert into directory.msg_tarncash_change_log (mex_idx, mex_franchise_idx, mex_store_idx, mex_type, reg_date)
            select mex_idx || other, mex_franchise_idx, mex_store_idx, mex_type, other
            from directory.msg_tarncash_change_log, date_trunc('month', reg_date) month,
                 unnest(array[month - interval '1 second', month + interval '1 month']) other)");
        behind(user.window, "bsSkinButton5", [&](QWidget& dialog) {
            chooseMonth(dialog, day, 1);
            chooseMonth(dialog, day, 2);
            act(dialog);
        });
    }

    SendWindow user{"STORE1"};
};

} // namespace

TEST_F(ResultsOfSms, SayWhatTheCarrierDidAndAreNarrowedByNumberDayAndOutcome)
{
    look(may, [](QWidget& dialog) {
        picture(dialog, "results");
        EXPECT_EQ(dialog.windowTitle(), "SMS 전송결과");
        EXPECT_EQ(numbersByState(dialog), "01000000001 01000000002|01000000003|01000000004");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "RESULT").join('|'), "전송 성공|단말기 전원 꺼짐");
        EXPECT_EQ(textOfLine(dialog, "DBAdvGrid1", 0), "NO 1|수신번호 01000000001|메시지 하나 둘 셋|회신번호 "
                                                       "0200001101|요금타입 무료|전송결과 전송 성공");

        type(dialog, "SrchPhoneNum1", "0000-0002\n");
        EXPECT_EQ(numbers(dialog), "01000000002");
        type(dialog, "SrchPhoneNum1", "");
        choose(dialog, "OptionDay1_2", "30");
        click(dialog, "btnSrch1");
        EXPECT_EQ(numbers(dialog), "01000000001");
        choose(dialog, "OptionDay1_2", "31");
        choose(dialog, "OptionDay1_1", "02");
        click(dialog, "btnSrch1");
        EXPECT_EQ(numbers(dialog), "01000000002");
        choose(dialog, "OptionDay1_1", "01");
        choose(dialog, "CbRsltType1", "실패");
        click(dialog, "btnSrch1");
        EXPECT_EQ(numbers(dialog), "01000000002");
    });
}

TEST_F(ResultsOfLms, LeaveOutPicturesAndOtherMonths)
{
    asMaker(R"(
        insert into message.mms_msg (reqdate, id, status, rslt, phone, subject, msg, file_cnt, file_cnt_real, etc1, etc2, etc3)
        select date, 'I24010220101', state, result, phone, '제목', '본문', files, files, '2', '20', 'F11062000001'
        from (values ('3', '1000', '3', 0), ('2', null, '2', 0), ('0', null, '0', 0), ('2', null, '21', 1), ('0', null, '1', 1))
            m (state, result, phone, files),
            unnest(array['2020-05-01', '2020-05-31 23:59:59', '2020-04-30 23:59:59', '2020-06-01']::timestamp[]) date;
        set role darevodu_owner; call message.job_message_logs())");
    look(may, [](QWidget& dialog) {
        EXPECT_EQ(numbersByState(dialog), "3 3|2 2|0 0");
        choose(dialog, "OptionDay1_1", "02");
        choose(dialog, "OptionDay1_2", "30");
        click(dialog, "btnSrch1");
        EXPECT_EQ(numbers(dialog), "");
    });
}

TEST_F(ResultsOfLms, OfAStoreAreItsOwn)
{
    const QDate day =
        QDate::fromString(ask("select max(regdate)::date from directory.msg_payment_lgd"), Qt::ISODate);
    look(day, [](QWidget& dialog) {
        choose(dialog, "CbRsltType1", "성공");
        click(dialog, "btnSrch1");
        EXPECT_EQ(dialog.windowTitle(), "LMS 전송결과");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "RESULT"), QStringList(5, "전송 성공"));
        EXPECT_EQ(textOfLine(dialog, "DBAdvGrid1", 0),
                  "NO 1|수신번호 01002784015|제목 새 메뉴 안내|회신번호 0200001101|요금타입 선불|전송결과 "
                  "전송 성공|메시지 서하아님, 늘 찾아 주셔서 고맙습니다♥");
    });
}

TEST(Reservations, ForTheComingYearAreListedAndCancelled)
{
    SendWindow user;
    const QDate march(QDate::currentDate().year() + 1, 3, 1);
    user.add("01000000001");
    click(user.window, "CheckReserveYN");
    user.reserve({march, {9, 30}});
    user.send("새해 복 많이 받으세요");
    behind(user.window, "btnSendResult", [&](QWidget& dialog) {
        EXPECT_EQ(find<QComboBox>(dialog, "OptionYear3")->currentText(),
                  QDate::currentDate().toString("yyyy"));
        chooseMonth(dialog, march.addMonths(-1), 3); // which ends before its 31st
        showTab(dialog, 2);
        EXPECT_EQ(column(dialog, "DBAdvGrid3", "PHONE").join(' '), "");
        chooseMonth(dialog, march, 3);
        click(dialog, "btnSrch3");
        EXPECT_EQ(column(dialog, "DBAdvGrid3", "PHONE").join(' '), "01000000001");
        click(dialog, "btnSmsCancelReserve");
    });
    EXPECT_EQ(user.messages.last(), "정상적으로 예약취소 되었습니다.");
}

TEST_F(CashHistory, ListsThePaymentsOfAMonthByMethodAndItsConversionsByKindOfMessage)
{
    look([](QWidget& dialog) {
        choose(dialog, "CbRsltType1", "성공");
        click(dialog, "btnSrch1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "LGD_AMOUNT").join(' '), "20,000 30,000");
        EXPECT_EQ(textOfLine(dialog, "DBAdvGrid1", 1),
                  "NO 2|결제금액 30,000|보너스 캐쉬 1,000|보너스 SMS 0|결제수단 신용카드|결과 결제성공");
        choose(dialog, "CbPayMethod1", "신용카드");
        click(dialog, "btnSrch1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "LGD_AMOUNT").join(' '), "30,000");

        showTab(dialog, 1);
        picture(dialog, "conversions");
        EXPECT_EQ(column(dialog, "DBAdvGrid2", "MEX_CHANGE_USE_CASH").join(' '), "4,400 6,600");
        choose(dialog, "CbMsgType1", "SMS");
        click(dialog, "btnSrch2");
        EXPECT_EQ(textOfLine(dialog, "DBAdvGrid2", 0),
                  "NO 1|문자종류 SMS|사용된 캐쉬 6,600|전환된 문자수량 300|캐쉬 잔여량 44,400|전환 전 인증량 "
                  "0|SMS단가 22|LMS단가 55|MMS단가 220");
    });
}
