#include "send_window.h"

using namespace test;

static const QByteArray cash = "select tarncash from directory.msg_smsinfo where user_idx = :user";

TEST(Cash, BuysCreditsAtThePriceOfTheirKind)
{
    SendWindow user("STORE1");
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
    EXPECT_EQ(textOf(user.window, "EdTarnCash") + '|' + user.credits(), "39,780.0|20 510 100 30");
    EXPECT_EQ(
        ask("select mex_new_tarncash from directory.msg_tarncash_change_log order by reg_date desc limit 1"),
        "39780");
}

TEST(Cash, IsSpentOnceAndOnlyForAnAccountThatTakesTheCredits)
{
    SendWindow user;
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
    EXPECT_EQ(ask(cash), "100");
}

TEST(Cash, IsConvertedOnlyAtThePriceThatWasShown)
{
    SendWindow user;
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
