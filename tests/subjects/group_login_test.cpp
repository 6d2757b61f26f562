#include "subjects/group_login.h"
#include "support/screen.h"

#include <gtest/gtest.h>

TEST(GroupLogin, OffersTheLinkedAccountsOfBothSides)
{
    const auto choose = [](const char* as) {
        test::Login login(as);
        QString shown;
        test::whenDialogOpens([&](QWidget& dialog) {
            test::picture(dialog, QString("group_login_") + as);
            shown = test::column(dialog, "DBAdvGrid1", "us_code").join(',');
            if (shown.isEmpty()) {
                test::click(dialog, "BtnOK"); // nothing to choose
                return test::click(dialog, "BtnClose");
            }
            test::doubleClick(dialog, "DBAdvGrid1", 0);
        });
        const QString user = ShowFranchiseAutoLogin();
        const QString id = login.database.session()->value(
            "select us_code from directory.erp_user where us_idx = :user", {{"user", user}});
        return shown + " > " + id;
    };
    EXPECT_EQ(choose("GROUP"), "MEMBER1,MEMBER2 > MEMBER1");
    EXPECT_EQ(choose("MEMBER2"), "GROUP > GROUP");
    EXPECT_EQ(choose("HEAD"), " > ");
}
