#include "customers/screens.h"
#include "screen/reports/report.h"
#include "send_window.h"
#include "support/captions.h"
#include "support/windows.h"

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

// The cells of a line, but for days and times.
QString lineOf(const QWidget& window, const char* list, int line)
{
    return test::cells(window, list, line).filter(QRegularExpression("^(?!20)")).join('|');
}

void showTab(const QWidget& dialog, int tab)
{
    find<QTabWidget>(dialog, "bsSkinPageControl1")->setCurrentIndex(tab);
}

// The same codes mean something else to other versions of the agent and in other kinds of messages.
void addResultCodesOfOthers()
{
    asMaker("insert into message.msg_result_code select rslt_code, kind, version, '0' "
            "from message.msg_result_code, "
            "(values ('SMS', 'old'), ('LMS', 'old'), ('MMS', 'ITINT_LGUPLUS_2.1.1')) other (kind, version) "
            "on conflict do nothing");
}

class Rules : public OneReport {
  protected:
    ReportScreen* ruleInUse(int line)
    {
        open(ShowSmsAutoSendSetForm);
        doubleClick(*screen, "DBAdvGrid1", line, "MA_OPTION_TITLE");
        choose(*screen, "CbAutoUseYN", "사용");
        type(*screen, "EdCallBack", "15880000");
        memoOf(*screen).setPlainText("축하합니다");
        return screen;
    }
};
using Notices = OneReport;

} // namespace

TEST(Results, FollowTheCarrierFromTheQueueIntoTheLog)
{
    SendWindow user("STORE1");
    for (const char* number : {"01000000001", "01000000002", "01000000003", "01000000004"})
        user.add(number);
    user.send("안녕");
    asMaker(R"(
        update message.sc_tran set tr_msg = E'하나\n둘\r\n셋';
        update message.sc_tran set tr_senddate = case when tr_phone ~ '1$' then timestamp '2020-05-01' else '2020-05-31 23:59:59' end, tr_sendstat = (array['2', '2', '1', '0'])[right(tr_phone, 1)::integer],
                                   tr_rsltstat = (array['06', '08'])[right(tr_phone, 1)::integer];
        insert into message.sc_tran (tr_senddate, tr_id, tr_etc5, tr_sendstat, tr_rsltstat)
        select tr_senddate, 'I24010220102', tr_etc5, tr_sendstat, tr_rsltstat from message.sc_tran;
        set role darevodu_owner; call message.job_message_logs())");
    addResultCodesOfOthers();

    behind(user.window, "btnSendResult", [](QWidget& dialog) {
        EXPECT_EQ(dialog.windowTitle(), "SMS 전송결과");
        for (const int tab : {1, 2, 3})
            chooseMonth(dialog, {2020, 5, 1}, tab);
        click(dialog, "btnSrch1");
        picture(dialog, "results");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "RESULT").join('|'), "전송 성공|단말기 전원 꺼짐");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "MESSAGE"), "하나 둘 셋");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "TARIFF") + cell(dialog, "DBAdvGrid1", 0, "CALLBACK"),
                  "무료0200001101");
        type(dialog, "SrchPhoneNum1", "02\n");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "PHONE").join('|'), "01000000002");
        type(dialog, "SrchPhoneNum1", "");
        choose(dialog, "OptionDay1_2", "30");
        click(dialog, "btnSrch1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "PHONE").join('|'), "01000000001");
        choose(dialog, "OptionDay1_2", "31");
        choose(dialog, "OptionDay1_1", "02");
        click(dialog, "btnSrch1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "PHONE").join('|'), "01000000002");
        choose(dialog, "OptionDay1_1", "01");
        choose(dialog, "CbRsltType1", "실패");
        click(dialog, "btnSrch1");
        showTab(dialog, 1);
        showTab(dialog, 2);
        EXPECT_EQ((column(dialog, "DBAdvGrid1", "PHONE") + column(dialog, "DBAdvGrid2", "PHONE") +
                   column(dialog, "DBAdvGrid3", "PHONE"))
                      .join(' '),
                  "01000000002 01000000003 01000000004");
    });
}

TEST(Results, AStoreSeesItsOwnLongMessagesAndPayments)
{
    SendWindow user("STORE1");
    const QDate day =
        QDate::fromString(ask("select max(regdate)::date from directory.msg_payment_lgd"), Qt::ISODate);
    choose(user.window, "cbMsg", "LMS");
    asMaker(R"(
        insert into message.mms_msg (reqdate, id, status, rslt, phone, subject, msg, file_cnt, file_cnt_real, etc1, etc2, etc3)
        select date, 'I24010220101', state, result, phone, '제목', '본문', files, files, '2', '20', 'F11062000001'
        from (values ('3', '1000', '3', 0), ('2', null, '2', 0), ('0', null, '0', 0), ('2', null, '21', 1), ('0', null, '1', 1))
            m (state, result, phone, files),
            unnest(array['2020-05-01', '2020-05-31 23:59:59', '2020-04-30 23:59:59', '2020-06-01']::timestamp[]) date;
        set role darevodu_owner; call message.job_message_logs();
        set role none;
        -- The months around have payments of their own.
        insert into directory.msg_payment_lgd (lgd_respcode, lgd_paytype, top_lev_idx, user_idx, regdate)
        select lgd_respcode, lgd_paytype, top_lev_idx, user_idx, other
        from directory.msg_payment_lgd, date_trunc('month', regdate) month,
             unnest(array[month - interval '1 second', month + interval '1 month']) other;
        insert into directory.msg_tarncash_change_log (mex_idx, mex_franchise_idx, mex_store_idx, mex_type, reg_date)
        select mex_idx || other, mex_franchise_idx, mex_store_idx, mex_type, other
        from directory.msg_tarncash_change_log, date_trunc('month', reg_date) month,
             unnest(array[month - interval '1 second', month + interval '1 month']) other)");
    addResultCodesOfOthers();
    behind(user.window, "btnSendResult", [&](QWidget& dialog) {
        chooseMonth(dialog, day, 1);
        choose(dialog, "CbRsltType1", "성공");
        click(dialog, "btnSrch1");
        EXPECT_EQ(dialog.windowTitle(), "LMS 전송결과");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "RESULT"), QStringList(5, "전송 성공"));
        EXPECT_EQ(
            lineOf(dialog, "DBAdvGrid1", 0),
            "1|01002784015|새 메뉴 안내|0200001101|선불|전송 성공|서하아님, 늘 찾아 주셔서 고맙습니다♥");
        for (const int tab : {1, 2, 3})
            chooseMonth(dialog, {2020, 5, 1}, tab);
        click(dialog, "btnSrch1");
        showTab(dialog, 1);
        showTab(dialog, 2);
        EXPECT_EQ((column(dialog, "DBAdvGrid1", "PHONE") + column(dialog, "DBAdvGrid2", "PHONE") +
                   column(dialog, "DBAdvGrid3", "PHONE"))
                      .join(' '),
                  "3 3 2 2 0 0");
        showTab(dialog, 0);
        choose(dialog, "OptionDay1_1", "02");
        choose(dialog, "OptionDay1_2", "30");
        click(dialog, "btnSrch1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "PHONE").join(' '), "");
    });
    behind(user.window, "bsSkinButton5", [&](QWidget& dialog) {
        chooseMonth(dialog, day, 1);
        chooseMonth(dialog, day, 2);
        choose(dialog, "CbRsltType1", "성공");
        click(dialog, "btnSrch1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "LGD_AMOUNT").join(' '), "20,000 30,000");
        EXPECT_EQ(lineOf(dialog, "DBAdvGrid1", 1), "2|30,000|1,000|0|신용카드|결제성공");
        choose(dialog, "CbPayMethod1", "신용카드");
        click(dialog, "btnSrch1");
        EXPECT_EQ(column(dialog, "DBAdvGrid1", "LGD_AMOUNT").join(' '), "30,000");
        showTab(dialog, 1);
        picture(dialog, "conversions");
        EXPECT_EQ(column(dialog, "DBAdvGrid2", "MEX_CHANGE_USE_CASH").join(' '), "4,400 6,600");
        choose(dialog, "CbMsgType1", "SMS");
        click(dialog, "btnSrch2");
        EXPECT_EQ(lineOf(dialog, "DBAdvGrid2", 0), "1|SMS|6,600|300|44,400|0|22|55|220");
    });
}

TEST(Results, ListWhatIsReservedForTheComingYear)
{
    SendWindow user;
    const QDate march(QDate::currentDate().year() + 1, 3, 1);
    user.add("01000000001");
    click(user.window, "CheckReserveYN");
    find<QDateEdit>(user.window, "OptionReserveDate")->setDate(march);
    choose(user.window, "OptionReserveHour", "09");
    choose(user.window, "OptionReserveMinute", "30");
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

TEST_F(Rules, AreCheckedAndStored)
{
    // None of these is in the way.
    asMaker("update directory.msg_auto_option_detail set ma_use_yn = 'Y' "
            "where ma_franchise_idx <> 'F11062000001' "
            "or msg_user_idx = 'I24010220002' and ma_option_title not in ('생일', '등급변경')");
    ruleInUse(0);
    const auto save = [&] {
        click(*screen, "bsSkinButton3");
        return messages.last();
    };
    const auto expectNeeded = [&](const QList<std::pair<const char*, QString>>& boxes) {
        for (const auto& [box, message] : boxes) {
            type(*screen, box, "");
            EXPECT_EQ(save(), message);
            type(*screen, box, "1");
        }
    };
    type(*screen, "EdCallBack", "1588");
    EXPECT_EQ(save(), "정확한 회신번호를 입력하세요.");
    type(*screen, "EdCallBack", "15880000");
    choose(*screen, "CbAutoAlrimState", "사용");
    expectNeeded({{"EdSendAbleSmsCnt", "알림기능을 사용 하시면 SMS 최소 인증 건수를 입력하셔야 합니다."},
                  {"EdSendAbleCash", "알림기능을 사용 하시면  최소 보유 캐쉬 금액을  입력하셔야 합니다."}});
    for (const char* number : {"0120000000", "010123456"}) {
        type(*screen, "EdAutoAdminHp", number);
        EXPECT_EQ(save(), "정확한 휴대폰 번호를 입력하세요.");
    }
    type(*screen, "EdAutoAdminHp", "01000000000");
    expectNeeded({{"EdAlrimInterval", "알림문자 발송 간격을 입력하세요. [0]은 1건만 발송 합니다."},
                  {"EdAlrimSendCnt", "알림문자 발송 건수를 입력하세요. [0]은 1건만 발송 합니다."},
                  {"EdAlrimMsg", "알림기능을 사용 하시면 알림메세지를 입력하셔야 합니다."},
                  {"EdSchedulePeriod", "자동발송 주기를 입력하셔야 합니다."}});
    type(*screen, "EdAutoAdminHp", "0120000000");
    choose(*screen, "CbAutoAlrimState", "미사용");
    choose(*screen, "CbCouponYN", "사용");
    EXPECT_EQ(save(), "쿠폰번호 발송 사용일 경우 조합문구에 쿠폰 번호가 들어가야합니다.");
    memoOf(*screen).setPlainText("{$쿠폰번호}");
    choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(save(), "쿠폰번호에 적용할 할인코드를 선택하세요.");
    choose(*screen, "CbCouponDcCode", "개점기념 쿠폰");
    choose(*screen, "CbReserverMinute", "05");
    type(*screen, "EdCompareData", "");
    EXPECT_EQ(save(), "검색 기준 시간을 입력하셔야 합니다.[0]은 당일입니다.");
    type(*screen, "EdCompareData", "1000");
    for (const auto& [edit, text] : {std::pair("EdSendAbleSmsCnt", "11"),
                                     {"EdSendAbleCash", "12.5"},
                                     {"EdAlrimInterval", "13"},
                                     {"EdAlrimSendCnt", "14"},
                                     {"EdAlrimMsg", "low"},
                                     {"EdSchedulePeriod", "15"},
                                     {"EdCouponExpiryDate", "16"},
                                     {"EdReserverDay", "17"}})
        type(*screen, edit, text);
    choose(*screen, "CdAutoRestore", "사용");
    choose(*screen, "CbCompareScope", "전");
    choose(*screen, "CbReserverScope", "후");
    choose(*screen, "OptionReserveHour", "05");
    choose(*screen, "OptionReserveMinute", "20");
    screen->resize(1010, 640);
    picture(*screen, "rules");
    EXPECT_EQ(save(), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", 0, "IN_USE"), "사용중");
    doubleClick(*screen, "DBAdvGrid1", 0, "IN_USE");
    EXPECT_EQ(captioned(*screen).section('|', 3),
              "자동발송기능사용여부 사용/2|발송타입설정 SMS/2|브랜드선택 달보드레분식/2|알림사용여부 "
              "미사용/2|자동발송복구사용여부 사용/2|SMS인증건수 11|보유캐쉬 12.5|알림문자수신번호 "
              "0120000000| 13| 14|알림문자메시지 low|*자동발송주기 15|자동발송적용시간 05/19| 20/6|회신번호 "
              "15880000|쿠폰발송사용여부 사용/2|쿠폰적용할인코드 개점기념 쿠폰/3|쿠폰유효기간(발송일기준) "
              "16| 생일| 1,000| 전/3| 생일/2| 17| 후/2| 10/15| 05/60");
    const QByteArray rule = R"(
        select concat_ws(' ', ma_sendtype, ma_state, ma_sendcnt, ma_sendcash, ma_admin_hp, ma_interval, ma_reserve_cnt, ma_alrimmsg,
                         ma_restore, ma_schedule_period, ma_schedule_time, ma_reply_no, ma_coupon_expirydate, ma_compare_data,
                         ma_compare_scope, ma_reserve_opt, ma_reserve_day, ma_combine_msg)
        from directory.msg_auto_option_detail where ma_use_yn = 'Y' and msg_user_idx = :user)";
    const QString stored = ask(rule);
    EXPECT_EQ(stored,
              "SMS STOP 11 12.5 0120000000 13 14 low Y 15 05:20:00 15880000 16 1000 H A 17 {$쿠폰번호}");
    EXPECT_EQ(save(), "데이터 수정에 성공하였습니다."); // as it was read
    EXPECT_EQ(ask(rule), stored);

    ruleInUse(6);
    choose(*screen, "bsSkinCbSendType", "LMS");
    EXPECT_EQ(save(), "제목을 입력하세요.");
    type(*screen, "EdLMSTitle", "title");
    asMaker("update directory.msg_auto_option_detail set ma_process = 'N', ma_schedule_lastdate = now()");
    save();
    EXPECT_EQ(lineOf(*screen, "DBAdvGrid1", 6), "등급변경|사용중|완료");
    EXPECT_EQ(
        ask(R"(select string_agg(concat_ws(' ', ma_option_title, ma_lms_title, ma_brand_idx, ma_coupon_dccode, ma_reserve_column, ma_reserve_time),
                                       '|' order by ma_option_idx)
                     from directory.msg_auto_option_detail where ma_use_yn = 'Y' and msg_user_idx = :user)"),
        "생일 B24010200002 700002 BIRTH_YMD 10:05:00|등급변경 title TODAY 10:00:00");

    ruleInUse(6); // by two people with one login
    asMaker("update directory.msg_auto_option_detail set ma_schedule_period = 7");
    EXPECT_EQ(
        save(),
        "데이터 수정에 실패하였습니다.\n다른 사용자가 먼저 저장하였습니다. 항목을 다시 선택해주십시오.");
}

TEST_F(Rules, AreLeftWithTypedWorkOnlyAfterAQuestion)
{
    open(ShowSmsAutoSendSetForm);
    QStringList offers; // the first comparison, and the last day to reckon from
    for (int line = 0; line < screen->grid().lineCount(); ++line) {
        doubleClick(*screen, "DBAdvGrid1", line, "MA_OPTION_TITLE");
        const auto *comparisons = find<QComboBox>(*screen, "CbCompareScope"),
                   *days = find<QComboBox>(*screen, "CbRsvScopeList");
        offers += textOf(*screen, "CbCombineList") + ' ' + comparisons->itemText(0) + ' ' +
                  days->itemData(days->count() - 1).toString();
    }
    EXPECT_EQ(offers.join('|'), "생일 전 BIRTH_YMD|결혼기념일 전 WED_YMD|가용포인트 이상 TODAY|총구매액 이상 "
                                "TODAY|방문횟수 이상 TODAY|"
                                "신규고객 전 TODAY|등급변경 전 TODAY|포인트적립 전 TODAY|포인트차감 전 "
                                "TODAY|배달주문 전 TODAY|배달계산 전 TODAY");
    EXPECT_FALSE(find(*screen, "OptionBrand")->isVisible()); // orders for delivery belong to no brand
    EXPECT_FALSE(find(*screen, "CbCouponYN")->isEnabled());
    doubleClick(*screen, "DBAdvGrid1", 0, "MA_OPTION_TITLE");
    EXPECT_TRUE(find(*screen, "OptionBrand")->isVisible());
    doubleClick(*screen, "DBAdvGrid1", 1, "MA_OPTION_TITLE");
    EXPECT_EQ(messages.texts, QStringList());
    behind(*screen, "btnCombine", [&](QWidget& builder) {
        choose(builder, "CbCombineList", "쿠폰번호");
        EXPECT_EQ(messages.texts, QStringList{"쿠폰발송옵션이 [사용안함]으로 설정되어있습니다."});
        choose(builder, "CbCombineList", "적립포인트");
        EXPECT_EQ(memoOf(builder).toPlainText(), "{$적립포인트}");
    });
    messages.texts.clear();
    const QString title = textOf(*screen, "EdAutoOptionTitle");
    type(*screen, "EdMsg", "congratulations");
    messages.answers = {2};
    doubleClick(*screen, "DBAdvGrid1", 2, "MA_OPTION_TITLE");
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", screen->grid().currentLine(), "MA_OPTION_TITLE"), title);
    EXPECT_EQ(textOf(*screen, "EdAutoOptionTitle") + memoOf(*screen).toPlainText(),
              title + "congratulations");
    doubleClick(*screen, "DBAdvGrid1", 2, "MA_OPTION_TITLE");
    EXPECT_NE(textOf(*screen, "EdAutoOptionTitle"), title);
    EXPECT_EQ(messages.texts.size(), 2);
}

TEST_F(Rules, OneEventHasOneRuleForTheSameMembers)
{
    {
        ruleInUse(0);
        const Rival rival(login.database, R"(set local search_path to tenant, directory, public;
            select lock_owner('F11062000001');
            update msg_auto_option_detail set ma_use_yn = 'Y' where msg_user_idx = 'I24010220002';
            insert into msg_auto_option_detail (msg_a_o_detail_idx, msg_user_idx, ma_franchise_idx, ma_option_idx, ma_use_yn, ma_farnorstore)
            select 'retired ' || ma_option_idx, us_idx, ma_franchise_idx, ma_option_idx, ma_use_yn, ma_farnorstore
            from msg_auto_option_detail join erp_user on us_name = '조은우' where msg_user_idx = 'I24010220002')");
        click(*screen, "bsSkinButton3");
        EXPECT_EQ(messages.last(), "이미 설정되어 있습니다.\n\n[사용자]\n이도윤");
    }
    for (const char* store : {"STORE1", "STORE2"}) {
        become(store);
        click(*ruleInUse(0), "bsSkinButton3");
        EXPECT_EQ(messages.last(), "데이터 수정에 성공하였습니다.") << store;
    }

    // Now its members are those of the chain.
    asMaker(R"(update tenant.ss_option_pos set op_set_yn = 'Y' where op_idx in
                   (select option_idx from tenant.ss_option where set_gb_cd = '01' and set_cd = '13'))");
    click(*ruleInUse(0), "bsSkinButton3");
    EXPECT_EQ(messages.last(), "이미 설정되어 있습니다.\n\n[사용자]\n이도윤");
}

TEST_F(Notices, OnlyAUserWhoMaySendPaysForABinding)
{
    nameColumns("message.kakao_al_master", "store_yn franchise_yn vendor_yn common_yn master_use_yn", "true");
    nameColumns("message.kakao_al_pos", "use_yn", "true");
    open(ShowKakaoAlMngForm);
    EXPECT_EQ(column(*screen, "DBAdvGrid3", "USER_CODE").join(' '), "HEAD-1 HEAD-2 HEAD-3");
    EXPECT_EQ(captioned(*screen, "DBAdvGrid3", 1),
              "대그룹 회원|중그룹 포인트적립|포스설명 포인트적립 때 발송|설명 기본 문구|템플릿 제목 "
              "포인트적립 안내|과금 사용자 김하늘|"
              "사용여부 use_yn|마스터 사용여부 master_use_yn|매장 허용 store_yn|프랜차이즈 허용 "
              "franchise_yn|지사 허용 vendor_yn|"
              "VFS 공용 허용 common_yn|템플릿 구분코드 POINT|사용자 관리코드 HEAD-2");
    choose(*screen, "OptionLarge3", "회원");
    screen->search();
    EXPECT_EQ(column(*screen, "DBAdvGrid3", "USER_CODE").join(' '), "HEAD-1 HEAD-2");
    choose(*screen, "OptionMiddle3", "포인트적립");
    screen->search();
    EXPECT_EQ(column(*screen, "DBAdvGrid3", "USER_CODE").join(' '), "HEAD-2");
    choose(*screen, "OptionLarge3", "선택");
    screen->search();
    screen->grid().goTo(1);
    whenDialogOpens([&](QWidget& binding) {
        EXPECT_EQ(find<QComboBox>(binding, "EditMasterIdx")->currentText(), "회원 : 포인트적립 : 기본 문구");
        EXPECT_EQ(find<QComboBox>(binding, "EditFranOrVendor")->currentText(), "프랜차이즈");
        behind(binding, "BtnUserSelect", [](QWidget& payers) {
            picture(payers, "payers");
            EXPECT_EQ(column(payers, "DBAdvGrid1", "US_NAME").join(' '),
                      "강태호 김하늘 이도윤 정유진 최민준 조은우 박서연 신예준");
            EXPECT_EQ(captioned(payers, "DBAdvGrid1", 0),
                      "직원명 강태호|근무여부 Y|전송 여부 Y|선/후불 선불|요금 설명 선불|상품명 선불 "
                      "충전|기본설정 Y|충전금액 40,000.00");
            for (const char* name : {"조은우", "박서연", "이도윤"})
                doubleClick(payers, "DBAdvGrid1", int(column(payers, "DBAdvGrid1", "US_NAME").indexOf(name)));
        });
        picture(binding, "binding");
        click(binding, "BtnOK");
        binding.close();
    });
    command(*screen, Tool::Save);
    EXPECT_EQ(messages.texts,
              (QStringList{"퇴사된 직원은 선택할 수 없습니다.", "선택한 사용자는 전송이 불가합니다."}));
    EXPECT_EQ(column(*screen, "DBAdvGrid3", "US_NAME").join(' '), "김하늘 이도윤 김하늘");
    EXPECT_EQ(
        ask("select string_agg(concat_ws(' ', user_code, upd_vfs, upd_date::date - current_date), '|') from "
            "message.kakao_al_pos where upd_user = :user"),
        "HEAD-2 F 0");
    whenDialogOpens([](QWidget& binding) {
        tenant().exec("update message.kakao_al_pos set pay_user_idx = (select us_idx from directory.erp_user "
                      "where us_name = '김하늘' limit 1)"); // a colleague
        click(binding, "BtnOK");
    });
    command(*screen, Tool::Save);
    EXPECT_EQ(column(*screen, "DBAdvGrid3", "US_NAME").join(' '), "김하늘 김하늘 김하늘");

    whenDialogOpens([](QWidget& view) {
        picture(view, "template");
        EXPECT_EQ(textOf(view, "EditTemplateCode") + textOf(view, "EditPosCommand") +
                      textOf(view, "EditParamText2"),
                  "NRB_POINTPOINT매장 이름");
        QStringList choices;
        for (const char* choice : {"EditPlusFriend", "EditLarge", "EditMiddle", "EditUseYn"})
            choices += find<QComboBox>(view, choice)->currentText();
        EXPECT_EQ(choices.join('|') + textOf(view, "EditTemplateTitle") + textOf(view, "EditTemplateName"),
                  "@누리봄|회원|포인트적립|사용포인트적립 안내누리봄 포인트적립");
        EXPECT_FALSE(find(view, "EditParamCode3")->isVisible());
        view.close();
    });
    command(*screen, Tool::Preview);

    become("STORE1");
    open(ShowKakaoAlMngForm);
    EXPECT_EQ(column(*screen, "DBAdvGrid3", "USER_CODE").join(' '), "STORE1-1 STORE1-2 STORE1-3");
    whenDialogOpens([](QWidget& binding) {
        behind(binding, "BtnUserSelect", [](QWidget& payers) {
            EXPECT_EQ(column(payers, "DBAdvGrid1", "US_NAME").join(' '), "장서빈 오수아 한도현");
        });
        binding.close();
    });
    command(*screen, Tool::Save);
}

TEST_F(Notices, TheHistoryShowsEachOwnMessageOnce)
{
    become("STORE1");
    asMaker(R"(set role darevodu_owner; set search_path to message;
        create table kakao_log_202003 (like kakao_log_yyyymm);
        insert into kakao_log_202003 (msgkey, rslt, alim_templatecode, phone, subject, msg)
        values ('9', '201', 'NRB_JOIN', '010', '가입', E'둘\n셋'), ('10', '299', 'LOST', null, null, null), ('11', '100', null, null, null, null),
               ('12', '100', null, null, null, null), ('13', '100', null, null, null, null);
        insert into send_cost_info_kakao (msgkey, user_idx, fran_or_vendor, al_fr, cost_vfs_al, cost_vfs_fr, etc1)
        values ('9', 'I24010220101', 'S', 'AL', 9.5, 18, 1), ('10', 'I24010220101', 'S', 'FR', 9.5, 18, 0),
               ('11', 'I24010220102', 'S', 'AL', 1, 1, 0), ('12', 'I24010220001', 'F', 'AL', 1, 1, 0);
        update send_cost_info_kakao set reg_date = '1999-12-31 08:30', pay_type = '20' where msgkey = '9';
        insert into kakao_al_template (template_idx, template_code, template_title) values ('twin', 'NRB_JOIN', '회원가입 안내 2');
        insert into send_cost_info_kakao (msgkey, user_idx, fran_or_vendor, al_fr, cost_vfs_al)
        select '13', us_idx, 'F', 'AL', 13 from directory.erp_user where us_code = 'GROUP')");
    open(ShowKakaoAlFrSendListForm);
    choose(*screen, "OptionYear", "2020");
    for (const char* month : {"03", "04"}) {
        choose(*screen, "OptionStartMonth", month);
        command(*screen, Tool::Refresh);
    }
    EXPECT_EQ(messages.texts, QStringList{"기간에 해당 데이터가 존재하지 않습니다(2)."});
    QStringList shown;
    for (const char* field : {"TEMPLATE_TITLE", "COST", "REFUND"})
        shown += column(*screen, "DBAdvGrid1", field);
    EXPECT_EQ(shown.join('|'), "템플릿 오류|회원가입 안내|18|9.5|정산대기|");

    EXPECT_EQ(captioned(*screen, "DBAdvGrid1", 1),
              "구분 매장|프랜/지사명 누리봄에프앤비|매장명 강남점|사용자 장서빈|MSGKEY 9|등록일자 1999-12-31 "
              "08:30:00|알림/친구 알림톡|"
              "전송 제목 가입|전화번호 010|템플릿 제목 회원가입 안내|내용 둘 셋|전송결과 실패|실패 사유 "
              "메신저를 사용하지 않는 번호|요금제 선불|금액 9.5");
    doubleClick(*screen, "DBAdvGrid1", 1, "MESSAGE");
    EXPECT_EQ(messages.last(), "둘\n셋");

    become("HEAD"); // which doesn't see the stores' own
    open(ShowKakaoAlFrSendListForm);
    choose(*screen, "OptionYear", "2020");
    choose(*screen, "OptionStartMonth", "03");
    command(*screen, Tool::Refresh);
    EXPECT_EQ(column(*screen, "DBAdvGrid1", "COST").join('|'), "1");

    loseConnection();
    command(*screen, Tool::Refresh);
    EXPECT_EQ(messages.last(), "서버가 연결되지 않았습니다.");
    EXPECT_EQ(screen->grid().lineCount(), 0);
}
