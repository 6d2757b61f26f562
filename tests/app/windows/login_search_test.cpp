/*
 * Tests the recovery of forgotten ids and passwords through the search dialog. The fixture's
 * search types both numbers, confirms, and cuts the answer out of the last message; the tests
 * compare it and then try it with AuthenticateUser or a real login. The password test continues
 * through the forced change to the saved password, so its steps depend on one another.
 */
#include "app/main_window.h"
#include "app/screens.h"
#include "common/authentication.h"
#include "common/dm.h"
#include "opens.h"
#include "platform/secret.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QLineEdit>

class Forgotten : public testing::Test {
  protected:
    // The answer stands between "[ " and " ]" at the end of the message, so "... [ LOST1 ]" gives
    // "LOST1". A message without brackets comes back whole, which lets refusals be compared in the
    // same way.
    QString search(LoginSearch mode, const QString& business, const QString& resident)
    {
        opens([&] { ShowLoginSearch(nullptr, mode); },
              [&](QWidget& dialog) {
                  test::type(dialog, "EditBizNo", business);
                  test::type(dialog, "EditJuminNo", resident);
                  test::click(dialog, "BtnOK");
                  test::picture(dialog, "search");
              });
        return program.messages.last().section("[ ", -1).section(" ]", 0, 0);
    }
    test::Program program;
};

TEST_F(Forgotten, IdsAreFoundByBothNumbers)
{
    const QString nobody = "사업자번호 또는 주민번호를 확인해주십시오.";
    // Hyphens make no difference, and both numbers must belong together: each may exist and the
    // pair still finds nobody. Quotes are taken as plain text. An empty field has a message of its
    // own, whereas a lone hyphen counts as a number that matches nobody.
    const struct {
        QString business, resident, answer;
    } cases[] = {
        {"999-88-00101", "991301-1000001", "LOST1"}, {"9998800001", "9913011000003", "LOST3"},
        {"9998800001", "9913011000001", nobody},     {"9998800103", "9913011000001", nobody},
        {"9998800002", "9913011000003", nobody}, // the number of another franchise
        {"' or true --", "' or true --", nobody},    {"9998800101", "-", nobody},
        {"", "1", "사업자번호를 확인해주십시오."},   {"1", "", "주민번호를 확인해주십시오."},
    };
    for (const auto& [business, resident, answer] : cases)
        EXPECT_EQ(search(LoginSearch::Id, business, resident), answer) << business.toStdString();
    // Gives several users the same pair of numbers; the answer then lists their codes in order,
    // separated by commas.
    program.database.owner()->script(R"(
        update directory.ecm_store_info set biz_no = '9998800001';
        update directory.erp_user set us_jumin_no = '991301-1000001' where us_code in ('LOST3', 'CENTER1', 'CONSIGN1'))");
    EXPECT_EQ(search(LoginSearch::Id, "9998800001", "9913011000001"), "CENTER1,CONSIGN1,LOST1,LOST3");
    // Looking up an id must leave the password as it was. The reset function itself is closed to
    // the program's session.
    EXPECT_TRUE(AuthenticateUser("LOST1", "demo"));
    EXPECT_THROW(program.database.session()->query("select directory.reset_passwords('1', '1')"), db::Error);
}

TEST_F(Forgotten, ANewPasswordReplacesTheOldOneAndMustBeChanged)
{
    const QString answer = search(LoginSearch::Password, "9998800101", "9913011000001");
    ASSERT_TRUE(answer.startsWith("LOST1 : ")) << answer.toStdString();
    // "LOST1 : " has eight characters; the password follows.
    const QString password = answer.mid(8);
    EXPECT_FALSE(AuthenticateUser("LOST1", "demo"));
    EXPECT_TRUE(AuthenticateUser("LOST2", "demo"));
    EXPECT_NE(search(LoginSearch::Password, "9998800101", "9913011000002").mid(8), password);

    TfmMain window;
    // The issued password is accepted in lower case too.
    ASSERT_TRUE(window.start({"LOST1", password.toLower()}));
    // With this set, the changed password is also written to the local settings, which is read
    // back below.
    TByteLogin::instance().LogPassSave = true;
    test::whenDialogOpens([&](QWidget& dialog) {
        // The issued password is offered as the new one first. It must be refused with the dialog
        // still open, or the second round could not set "mine".
        for (const QString& chosen : {password, QString("mine")}) {
            test::type(dialog, "EditPassNew", chosen);
            test::type(dialog, "EditPassConfirm", chosen);
            test::click(dialog, "BtnOK");
        }
    });
    // Fires the timer by hand instead of waiting for it; the handler for the dialog is registered
    // before.
    QMetaObject::invokeMethod(test::find<QTimer>(window, "CheckMessageTimer"), "timeout");
    EXPECT_TRUE(AuthenticateUser("LOST1", "mine"));
    EXPECT_EQ(unprotect(TDM::instance().IniInfo.ReadString("SETUP", "DAREVODU_PASSWORD")), "mine");

    // The first call logs off, the second brings the login dialog, which must be filled from the
    // settings since the flag has been cleared in between.
    window.DoLogonLogoff();
    TByteLogin::instance().LogPassSave = false; // as in a program just started
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "Password_Edit")->text(), "mine");
        test::click(dialog, "CancelButton");
    });
    window.DoLogonLogoff();
    window.close();
}
