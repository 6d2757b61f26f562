#include "common/mail.h"
#include "support/mailbox.h"
#include "support/screen.h"

#include <gtest/gtest.h>

class Mail : public testing::Test {
  protected:
    static bool send()
    {
        return SendMailViaErpServer("강남점", "a@example.kr, b@example.kr; c@example.kr,", "발주", "내용");
    }

    const test::Login login{"STORE1"};
    test::Messages messages;
    test::Mailbox mailbox{login.database};
};

TEST_F(Mail, GoesThroughTheServiceUntilTheLimitOfTheDay)
{
    test::asMaker(
        "update directory.ecm_email_server set daily_limit = 2, sent_count = 2, sent_day = '2020-01-01'");
    ASSERT_TRUE(send());
    const test::Mailbox::Mail mail = mailbox.mails().value(0);
    EXPECT_EQ(mail.recipients, QStringList({"a@example.kr", "b@example.kr", "c@example.kr"}));
    EXPECT_EQ(mail.from + mail.subject + mail.text, "강남점 <erp@example.kr>발주내용");
    EXPECT_TRUE(send());
    EXPECT_TRUE(messages.texts.isEmpty());
    EXPECT_FALSE(send());
    EXPECT_TRUE(messages.last().startsWith("DarevODU 일일 EMail 전송 제한이 초과"));
    EXPECT_EQ(mailbox.mails().size(), 2);
}

TEST_F(Mail, GoesThroughTheServiceThatHasSentLeast)
{
    test::asMaker(
        "update directory.ecm_email_server set daily_limit = 2, sent_count = 2, sent_day = current_date");
    test::asMaker("insert into directory.ecm_email_server (email_server_idx, host_name, port_no, user_id) "
                  "select 'spare', host_name, port_no, user_id from directory.ecm_email_server");
    EXPECT_EQ(GetEmailServerIdx(), "spare") << "the other has reached its limit";
    test::asMaker("update directory.ecm_email_server set daily_limit = null");
    EXPECT_EQ(GetEmailServerIdx(), "spare");
}

TEST_F(Mail, ThatCannotGoIsReported)
{
    mailbox.stop();
    EXPECT_FALSE(send());
    EXPECT_TRUE(messages.last().startsWith("ERROR: "));
    test::loseConnection();
    EXPECT_FALSE(send());
    EXPECT_EQ(messages.last(), "서버접속에 실패하였습니다.");
}
