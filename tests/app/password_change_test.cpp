#include "app/password_change.h"
#include "common/dm.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QTemporaryDir>
#include <QWidget>

class PasswordChange : public testing::Test {
  protected:
    void SetUp() override
    {
        TDM::instance().IniInfo.FilePath = folder.path() + '/';
        TDM::instance().IniInfo.WriteString("INSTALLATION", "INITIAL_PASSWORD", "init");
    }
    bool fits(const char* password)
    {
        return login.database.owner()->value(
                   "select directory.has_password(us_idx, :p) from directory.erp_user where us_code = 'HEAD'",
                   {{"p", password}}) == "t";
    }
    QTemporaryDir folder;
    test::Login login{"HEAD"};
    test::Messages messages;
};

TEST_F(PasswordChange, NeedsAPasswordTypedTwiceThatIsNotTemporary)
{
    test::whenDialogOpens([&](QWidget& dialog) {
        test::picture(dialog, "password_change");
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditID")->text(), "HEAD");
        EXPECT_FALSE(test::find<QPushButton>(dialog, "BtnCancel")->isEnabled());
        const struct {
            const char *password, *again;
            const char* message;
        } cases[] = {
            {"", "", "변경 할 비밀번호를 확인해주십시오."},
            {"abc", "", "변경 할 비밀번호를 확인해주십시오."},
            {"abc", "abd", "변경 할 비밀번호와 비밀번호 확인이 일치하지 않습니다."},
            {"INIT", "init", "초기 발급된 임시 비밀번호는 사용할 수 없습니다."},
            {"abcdefghijklm", "abcdefghijklm", "최대 12자리까지 가능합니다."}, // cut, it would never fit
        };
        for (const auto& c : cases) {
            test::type(dialog, "EditPassNew", c.password);
            test::type(dialog, "EditPassConfirm", c.again);
            test::click(dialog, "BtnOK");
            EXPECT_EQ(messages.last(), c.message) << c.password;
        }
        static_cast<QDialog&>(dialog).reject();
        EXPECT_TRUE(dialog.isVisible()) << "there is no way around it";
        EXPECT_TRUE(fits("DEMO"));
        test::type(dialog, "EditPassNew", "New-1 ");
        test::type(dialog, "EditPassConfirm", "new-1");
        test::click(dialog, "BtnOK");
    });
    EXPECT_TRUE(ShowPasswordChange(GetLoginUserIdx()));
    EXPECT_EQ(messages.last(), "변경에 성공하였습니다.");
    for (const char* typed : {"NEW-1", "New-1 "})
        EXPECT_TRUE(fits(typed)) << typed;
    EXPECT_EQ(TByteLogin::instance().Password, "New-1") << "offered at the next login";
}

TEST_F(PasswordChange, CanBeLeftWhenItFails)
{
    test::whenDialogOpens([&](QWidget& dialog) {
        test::asMaker("update directory.erp_user set franchise_idx = 'gone' where us_code = 'HEAD'");
        test::type(dialog, "EditPassNew", "a");
        test::type(dialog, "EditPassConfirm", "a");
        test::click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "변경에 실패하였습니다.");
        EXPECT_FALSE(test::find<QPushButton>(dialog, "BtnOK")->isEnabled());
        test::click(dialog, "BtnCancel");
    });
    EXPECT_FALSE(ShowPasswordChange(GetLoginUserIdx()));
    EXPECT_TRUE(fits("DEMO"));

    test::whenDialogOpens([&](QWidget& dialog) { test::click(dialog, "BtnCancel"); });
    EXPECT_FALSE(ShowPasswordChange("nobody"));
}
