#include "customers/screens.h"
#include "send_window.h"
#include "support/captions.h"
#include "support/windows.h"

#include <QComboBox>

using namespace test;

namespace {

constexpr int birthday = 0, grade = 6;

class Rules : public OneReport {
  protected:
    Rules() : OneReport("HEAD", {}, &sharedDemo) {}
    ReportScreen* ruleInUse(int line)
    {
        open(ShowSmsAutoSendSetForm);
        doubleClick(*screen, "DBAdvGrid1", line, "MA_OPTION_TITLE");
        choose(*screen, "CbAutoUseYN", "사용");
        type(*screen, "EdCallBack", "15880000");
        memoOf(*screen).setPlainText("축하합니다");
        return screen;
    }
    QString save()
    {
        click(*screen, "bsSkinButton3");
        return messages.last();
    }
    // Each box must be filled.
    void expectNeeded(const QList<std::pair<const char*, QString>>& boxes)
    {
        for (const auto& [box, message] : boxes) {
            type(*screen, box, "");
            EXPECT_EQ(save(), message);
            type(*screen, box, "1");
        }
    }

    const QString saved = "데이터 수정에 성공하였습니다.";
};

} // namespace

TEST_F(Rules, NeedAReplyNumberAPeriodATimeAndASubject)
{
    ruleInUse(birthday);
    type(*screen, "EdCallBack", "1588");
    EXPECT_EQ(save(), "정확한 회신번호를 입력하세요.");
    type(*screen, "EdCallBack", "15880000");
    expectNeeded({{"EdSchedulePeriod", "자동발송 주기를 입력하셔야 합니다."},
                  {"EdCompareData", "검색 기준 시간을 입력하셔야 합니다.[0]은 당일입니다."}});
    choose(*screen, "bsSkinCbSendType", "LMS");
    expectNeeded({{"EdLMSTitle", "제목을 입력하세요."}});
    EXPECT_EQ(save(), saved);
    EXPECT_EQ(ask("select ma_lms_title from directory.msg_auto_option_detail where ma_use_yn = 'Y' and "
                  "msg_user_idx = :user"),
              "1");
}

TEST_F(Rules, WithAnAlarmNeedItsLimitsItsPhoneAndItsText)
{
    ruleInUse(birthday);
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
                  {"EdAlrimMsg", "알림기능을 사용 하시면 알림메세지를 입력하셔야 합니다."}});
    type(*screen, "EdAutoAdminHp", "0120000000");
    choose(*screen, "CbAutoAlrimState", "미사용");
    EXPECT_EQ(save(), saved);
}

TEST_F(Rules, WithACouponNeedItsPlaceInTheTextItsDiscountAndItsDays)
{
    ruleInUse(birthday);
    messages.texts.clear();
    behind(*screen, "btnCombine", [&](QWidget& builder) {
        choose(builder, "CbCombineList", "쿠폰번호");
        EXPECT_EQ(messages.texts, QStringList{"쿠폰발송옵션이 [사용안함]으로 설정되어있습니다."});
        choose(builder, "CbCombineList", "적립포인트");
        EXPECT_EQ(memoOf(builder).toPlainText(), "축하합니다{$적립포인트}");
    });
    choose(*screen, "CbCouponYN", "사용");
    EXPECT_EQ(save(), "쿠폰번호 발송 사용일 경우 조합문구에 쿠폰 번호가 들어가야합니다.");
    memoOf(*screen).setPlainText("{$쿠폰번호}");
    choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(save(), "쿠폰번호에 적용할 할인코드를 선택하세요.");
    choose(*screen, "CbCouponDcCode", "개점기념 쿠폰");
    expectNeeded({{"EdCouponExpiryDate", "쿠폰 유효기간을 확인하시기 바랍니다."}});
    EXPECT_EQ(save(), saved);
    doubleClick(*screen, "DBAdvGrid1", birthday, "MA_OPTION_TITLE");
    type(*screen, "EdCouponExpiryDate", "");
    choose(*screen, "CbAutoUseYN", "미사용"); // as one of an earlier release is stopped
    EXPECT_EQ(save(), saved);
}

TEST_F(Rules, WithACouponThatNoTillTakesAreAskedAbout)
{
    asMaker("update tenant.dc_master set end_ymd = current_date where store_idx like 'I%'");
    ruleInUse(birthday);
    memoOf(*screen).setPlainText("{$쿠폰번호}");
    choose(*screen, "CbCouponYN", "사용");
    choose(*screen, "CbCouponDcCode", "개점기념 쿠폰");
    messages.answers = {2};
    EXPECT_TRUE(save().startsWith("쿠폰 유효기간 끝까지"));
    EXPECT_EQ(save(), saved);
}

TEST_F(Rules, AreReadAsTheyWereSaved)
{
    ruleInUse(birthday);
    memoOf(*screen).setPlainText("{$쿠폰번호}");
    for (const auto& [box, choice] : {std::pair("CbCouponYN", "사용"),
                                      {"OptionBrand", "달보드레분식"},
                                      {"CbCouponDcCode", "개점기념 쿠폰"},
                                      {"CdAutoRestore", "사용"},
                                      {"CbCompareScope", "전"},
                                      {"CbReserverScope", "후"},
                                      {"CbReserverMinute", "05"},
                                      {"OptionReserveHour", "05"},
                                      {"OptionReserveMinute", "20"}})
        choose(*screen, box, choice);
    for (const auto& [edit, text] : {std::pair("EdSendAbleSmsCnt", "11"),
                                     {"EdSendAbleCash", "12.5"},
                                     {"EdAutoAdminHp", "0120000000"},
                                     {"EdAlrimInterval", "13"},
                                     {"EdAlrimSendCnt", "14"},
                                     {"EdAlrimMsg", "low"},
                                     {"EdSchedulePeriod", "15"},
                                     {"EdCouponExpiryDate", "16"},
                                     {"EdCompareData", "1000"},
                                     {"EdReserverDay", "17"}})
        type(*screen, edit, text);
    screen->resize(1010, 640);
    picture(*screen, "rules");
    EXPECT_EQ(save(), saved);
    EXPECT_EQ(cell(*screen, "DBAdvGrid1", birthday, "IN_USE"), "사용중");
    doubleClick(*screen, "DBAdvGrid1", birthday, "IN_USE");
    EXPECT_EQ(captioned(*screen).section('|', 3),
              "자동발송기능사용여부 사용/2|발송타입설정 SMS/2|브랜드선택 달보드레분식/2|알림사용여부 "
              "미사용/2|자동발송복구사용여부 사용/2|SMS인증건수 11|보유캐쉬 12.5|알림문자수신번호 "
              "0120000000| 13| 14|알림문자메시지 low|*자동발송주기 15|자동발송적용시간 05/19| 20/6|회신번호 "
              "15880000|쿠폰발송사용여부 사용/2|쿠폰적용할인코드 개점기념 쿠폰/3|쿠폰유효기간(발송일기준) "
              "16| 생일| 1,000| 전/3| 생일/2| 17| 후/2| 10/15| 05/60");
    const QByteArray rule = R"(
        select concat_ws(' ', ma_sendtype, ma_state, ma_sendcnt, ma_sendcash, ma_admin_hp, ma_interval,
                         ma_reserve_cnt, ma_alrimmsg, ma_restore, ma_schedule_period, ma_schedule_time, ma_reply_no, ma_coupon_expirydate, ma_compare_data,
                         ma_compare_scope, ma_reserve_opt, ma_reserve_day, ma_combine_msg, ma_brand_idx, ma_coupon_dccode,
                         ma_reserve_column, ma_reserve_time)
        from directory.msg_auto_option_detail where ma_use_yn = 'Y' and msg_user_idx = :user)";
    const QString stored = ask(rule);
    EXPECT_EQ(stored,
              "SMS STOP 11 12.5 0120000000 13 14 low Y 15 05:20:00 15880000 16 1000 H A 17 {$쿠폰번호} "
              "B24010200002 700002 BIRTH_YMD 10:05:00");
    EXPECT_EQ(save(), saved);
    EXPECT_EQ(ask(rule), stored);
}

TEST_F(Rules, OfEachEventOfferTheirOwnComparisonsDaysAndBrand)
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
    EXPECT_FALSE(find(*screen, "OptionBrand")->isVisible()) << "orders for delivery belong to no brand";
    EXPECT_FALSE(find(*screen, "CbCouponYN")->isEnabled());
    doubleClick(*screen, "DBAdvGrid1", birthday, "MA_OPTION_TITLE");
    EXPECT_TRUE(find(*screen, "OptionBrand")->isVisible());
    ruleInUse(grade);
    EXPECT_EQ(save(), saved);
    EXPECT_EQ(ask("select ma_brand_idx, ma_coupon_dccode, ma_reserve_column, ma_reserve_time "
                  "from directory.msg_auto_option_detail where ma_use_yn = 'Y' and msg_user_idx = :user"),
              ",,TODAY,10:00:00");
}

TEST_F(Rules, AreLeftWithTypedWorkOnlyAfterAQuestion)
{
    open(ShowSmsAutoSendSetForm);
    doubleClick(*screen, "DBAdvGrid1", 0, "MA_OPTION_TITLE");
    doubleClick(*screen, "DBAdvGrid1", 1, "MA_OPTION_TITLE");
    EXPECT_EQ(messages.texts, QStringList());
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

TEST_F(Rules, AreNotSavedOverAChangeThatTheUserHasNotSeen)
{
    ruleInUse(grade);
    asMaker("update directory.msg_auto_option_detail set ma_process = 'N', "
            "ma_schedule_lastdate = now()"); // notes of the service, which count for nothing
    EXPECT_EQ(save(), saved);
    EXPECT_EQ(captioned(*screen, "DBAdvGrid1", grade),
              "자동발송 항목 등급변경|사용여부 사용중|현재상태 완료");

    ruleInUse(grade); // by two people with one login
    asMaker("update directory.msg_auto_option_detail set ma_schedule_period = 7");
    EXPECT_EQ(
        save(),
        "데이터 수정에 실패하였습니다.\n다른 사용자가 먼저 저장하였습니다. 항목을 다시 선택해주십시오.");
}

TEST_F(Rules, OneEventHasOneRuleForTheSameMembers)
{
    asMaker("update directory.msg_auto_option_detail set ma_use_yn = 'Y' "
            "where ma_franchise_idx <> 'F11062000001' "                        // of another chain
            "or msg_user_idx = 'I24010220002' and ma_option_title <> '생일'"); // for other events
    ruleInUse(birthday);
    EXPECT_EQ(save(), saved);
    {
        ruleInUse(birthday);
        const Rival rival(login.database, R"(set local search_path to tenant, directory, public;
            select lock_owner('F11062000001');
            update msg_auto_option_detail set ma_use_yn = 'Y' where msg_user_idx = 'I24010220002';
            insert into msg_auto_option_detail
                (msg_a_o_detail_idx, msg_user_idx, ma_franchise_idx, ma_option_idx, ma_use_yn, ma_farnorstore)
            select 'retired ' || ma_option_idx, us_idx, ma_franchise_idx, ma_option_idx, ma_use_yn, ma_farnorstore
            from msg_auto_option_detail join erp_user on us_name = '조은우' where msg_user_idx = 'I24010220002')");
        EXPECT_EQ(save(), "이미 설정되어 있습니다.\n\n[사용자]\n이도윤");
    }
    for (const char* store : {"STORE1", "STORE2"}) {
        become(store);
        ruleInUse(birthday);
        EXPECT_EQ(save(), saved) << store;
    }

    // Now its members are those of the chain.
    asMaker(R"(update tenant.ss_option_pos set op_set_yn = 'Y' where op_idx in
                   (select option_idx from tenant.ss_option where set_gb_cd = '01' and set_cd = '13'))");
    ruleInUse(birthday);
    EXPECT_EQ(save(), "이미 설정되어 있습니다.\n\n[사용자]\n김하늘\n이도윤");
}
