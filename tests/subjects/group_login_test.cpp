#include "subjects/group_login.h"
#include "support/windows.h"

#include <gtest/gtest.h>

TEST(GroupLogin, OffersTheLinkedAccountsOfBothSides)
{
    const test::Login login("HEAD", &test::sharedDemo);
    test::asMaker(R"(
        update directory.erp_user set us_fran_or_store = '3', us_cls0 = 'CNTR', us_store_idx = '101' where us_code = 'MEMBER1';
        insert into erp_user_auto_login (master_franchise_idx, master_user_idx, franchise_idx, franchise_user_idx)
        select m.franchise_idx, m.us_idx, u.franchise_idx, u.us_idx from directory.erp_user m, directory.erp_user u
        where m.us_code = 'GROUP' and u.us_code = 'HEAD')"); // no member of the group any more
    const auto choose = [](const char* as) {
        test::become(as);
        QString shown;
        test::whenDialogOpens([&](QWidget& dialog) {
            test::picture(dialog, QString("group_login_") + as);
            for (int line = 0; line < test::gridOf(dialog).lineCount(); ++line)
                shown += test::cells(dialog, "DBAdvGrid1", line).join(' ') + ", ";
            if (shown.isEmpty()) {
                test::click(dialog, "BtnOK"); // nothing to choose
                return test::click(dialog, "BtnClose");
            }
            test::doubleClick(dialog, "DBAdvGrid1", 0);
        });
        const QString user = ShowFranchiseAutoLogin();
        const QString id =
            ask("select us_code from directory.erp_user where us_idx = :user", {{"user", user}});
        return shown + "> " + id;
    };
    EXPECT_EQ(choose("GROUP"),
              "가온들푸드 센터 대전통합센터 MEMBER1 장지호, 아름드리푸드 본사 MEMBER2 임예빈, > MEMBER1");
    EXPECT_EQ(choose("MEMBER2"), "해든솔외식그룹 본사 GROUP 윤서현, > GROUP");
    EXPECT_EQ(choose("HEAD"), "> ");
}
