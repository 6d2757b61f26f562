#include "common/login.h"
#include "common/ordering/vouchers.h"
#include "support/chain.h"
#include "support/windows.h"

TEST(Vouchers, TheLogNamesAGroupMasterThatTheVoucherDoesNot)
{
    test::Login login("GROUP");
    test::asMaker(R"(insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, upd_id)
                     values ('T', 'I24010200011', 'Y', 'STORE'))");
    test::giveMemberOwnSchema();
    const QString home = tenant().value("select home from erp_store_balju_all where balju_idx = 'T'");
    ASSERT_TRUE(moveVoucher({"erp_store_balju", "T", home, "balju_idx"}, "Y", "A"));

    db::Session maker;
    maker.open(test::server(login.database.server().database));
    maker.exec("select set_config('search_path', :home, false)", {{"home", home}});
    EXPECT_EQ(maker.value("select upd_id from erp_store_balju where balju_idx = 'T'"), "STORE");
    EXPECT_EQ(
        maker.value("select user_id from elg_erp_store_balju_state where balju_idx = 'T' and to_state = 'A'"),
        GetLoginUserIdx());
}
