#include "fixture.h"

// What a user pays for messages and has waiting.
class MessageAccounts : public DatabaseTest {
  protected:
    MessageAccounts() { becomeMaker(); }
};

TEST_F(MessageAccounts, HaveOneProductAndANumberForEachKindOfMessage)
{
    tenant().exec("call directory.open_message_account(:user, '4001')",
                  {{"user", ask("select us_idx from directory.erp_user where us_code = 'HEAD'")}});
    tenant().script(R"(
        update directory.msg_smsinfo set callback_no = '1';
        update directory.msg_lmsinfo set callback_no = '2';
        update directory.msg_mmsinfo set callback_no = '3')");
    EXPECT_EQ(ask(R"(
        select login_id, sms_prdt_cd, lms_prdt_cd, mms_prdt_cd, sms_callback_no, lms_callback_no, mms_callback_no
        from directory.view_smsmsginfo_all where '4001' in (sms_prdt_cd, lms_prdt_cd, mms_prdt_cd))"),
              "HEAD,4001,4001,4001,1,2,3");
}

TEST_F(MessageAccounts, BeginPrepaidWithoutCreditsAndWithAllRulesOff)
{
    tenant().script(R"(
        insert into directory.erp_user (us_idx, us_code, franchise_idx, us_store_idx, us_fran_or_store, us_use_yn)
        values ('U', 'NEW', 'F11062000001', 'I24010200001', '2', 'Y');
        call directory.open_message_account('U');
        delete from directory.msg_auto_option_detail where msg_user_idx = 'U' and ma_option_title = '생일';
        call directory.open_message_account('U'))");
    EXPECT_EQ(ask("select user_type from directory.msg_smsinfo where user_idx = 'U'"), "S")
        << "by which it pays";
    EXPECT_EQ(ask("select user_type, sms_prdt_cd, lms_prdt_cd, mms_prdt_cd, sms_paid_cnt, lms_paid_cnt, "
                  "mms_paid_cnt, "
                  "sms_send_yn, tarncash from directory.view_smsmsginfo_all where login_id = 'NEW'"),
              "S,2001,2001,2001,0,0,0,Y,0");
    EXPECT_EQ(ask("select count(*), ma_use_yn, ma_state, ma_sendtype, ma_franchise_idx, ma_store_idx, "
                  "ma_farnorstore "
                  "from directory.msg_auto_option_detail where msg_user_idx = 'U' group by 2, 3, 4, 5, 6, 7"),
              "11,N,STOP,SMS,F11062000001,I24010200001,2");
}

TEST_F(MessageAccounts, BuyCreditsWithTheirOwnCashAtTheirOwnPrice)
{
    tenant().exec("call directory.open_message_account(:user, '4001')",
                  {{"user", ask("select us_idx from directory.erp_user where us_code = 'HEAD'")}});
    const struct {
        const char *login, *kind;
        int credits, seenPrice;
        const char* answer;
    } cases[] = {{"STORE1", "SMS", 1819, 22, "NO_CASH"},
                 {"STORE1", "SMS", 10, 20, "PRICE 22"},
                 {"STORE3", "SMS", 10, 22, "BARRED"},
                 {"STORE1", "LMS", 10, 55, "SUCCESS"},
                 {"HEAD", "MMS", 200, 200, "SUCCESS"}};
    for (const auto& [login, kind, credits, seenPrice, answer] : cases)
        EXPECT_EQ(ask("select directory.convert_message_cash(franchise_idx, us_idx, :kind, :credits, "
                      "us_name, '010', :price) "
                      "from directory.erp_user where us_code = :login",
                      {{"login", login}, {"kind", kind}, {"credits", credits}, {"price", seenPrice}}),
                  answer)
            << login << ' ' << kind;
    for (const auto& [franchise, credits] :
         {std::pair("F11062000001", "0"), {"F11062000001", "-10"}, {"F24010200001", "10"}}) {
        const db::Transaction refused(tenant());
        EXPECT_THROW(ask("select directory.convert_message_cash(:franchise, us_idx, 'SMS', "
                         ":credits, us_name, '010', 22) "
                         "from directory.erp_user where us_code = 'STORE1'",
                         {{"franchise", franchise}, {"credits", credits}}),
                     db::Error)
            << franchise << ' ' << credits;
    }
    EXPECT_EQ(ask("select login_id, user_type, prdt_name, tarncash, sms_paid_cnt, sms_event_cnt, "
                  "lms_paid_cnt, mms_paid_cnt, sms_send_yn, sms_status, erp_status "
                  "from directory.view_smsmsginfo_all "
                  "where tarncash not in (0, 40000) or login_id = 'HEAD' order by 1"),
              "HEAD,F,후불간접(기본료내),0,500,0,100,230,Y,사용중,이용중|STORE1,S,선불,39450,500,20,110,30,Y,"
              "사용중,이용중");
    EXPECT_EQ(ask("select mex_type, mex_original_cnt, mex_change_cnt, mex_change_use_cash, "
                  "mex_old_tarncash, mex_new_tarncash, mex_sms_unitfee, mex_lms_unitfee, "
                  "mex_mms_unitfee, mex_tel from directory.msg_tarncash_change_log where mex_tel = '010' "
                  "order by mex_idx"),
              "LMS,100,10,550,40000,39450,22,55,220,010|MMS,30,200,40000,40000,0,20,50,200,010");
}

TEST_F(MessageAccounts, SendABatchToItsOwnRecipients)
{
    tenant().script(R"(
        update directory.msg_smsinfo set use_cnt = paid_cnt - 1, event_cnt = event_use_cnt; -- just enough
        insert into directory.msg_option_list (option_type, option_cd, option_nm1, option_seq, use_yn)
        values ('SMS_COMBINE', 'retired', '{$옛것}', 0, 'N'), ('another', 'another', '{$다른것}', 0, 'Y');
        insert into message.send_new_temp (send_tmp_cd, send_user_idx, send_gubun, send_phone, etc1)
        values ('B', 'I24010220101', 'S', '01000000001', '가'), ('other', 'I24010220101', 'S', '01000000002', null),
               ('B', 'other', 'S', '01000000003', null), ('B', 'I24010220101', 'F', '01000000004', null))");
    for (const auto& [franchise, answer] :
         {std::pair("F24010200001", "SMS 사용등록이 되지 않았습니다.-0-0"), {"F11062000001", "SUCCESS-1-1"}})
        EXPECT_EQ(ask("select message.fn_new_combine_sms(:franchise, 'I24010220101', 'B', "
                      "'15880000', 'S', '{$이름}님', null, 'Y', null)",
                      {{"franchise", franchise}}),
                  answer);
    EXPECT_EQ(ask("select tr_phone, tr_msg from message.sc_tran where tr_callback = '15880000'"),
              "01000000001,가님");
}

TEST_F(MessageAccounts, TakeBackOnlyWhatTheyHaveWaiting)
{
    tenant().script(R"(
        truncate message.sc_tran, message.mms_msg;
        insert into message.sc_tran (tr_id, tr_etc5, tr_sendstat)
        values ('I24010220101', 'F11062000001', '0'), ('other', 'F11062000001', '0'),
               ('I24010220101', 'other', '0'), ('I24010220101', 'F11062000001', '1');
        insert into message.mms_msg (id, etc3, status, file_cnt, file_cnt_real)
        select tr_id, tr_etc5, tr_sendstat, files, files from message.sc_tran, unnest('{0, 1}'::integer[]) files)");
    for (const char* kind : {"LMS", "MMS", "SMS"})
        EXPECT_EQ(ask("select message.cancel_reserved_messages(:kind, 'F11062000001', 'I24010220101')",
                      {{"kind", kind}}),
                  "1")
            << kind;
}
