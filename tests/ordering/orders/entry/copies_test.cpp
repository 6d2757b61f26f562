#include "fixture.h"

using Copies = OrderEntry;

TEST_F(Copies, StayWithTheirCentreAndPrices)
{
    const auto copyTo = [this](const char* store) {
        return open({.isNew = true, .copied = "V1", .store = store},
                    [](QWidget& dialog) { test::click(dialog, "BtnOK"); });
    };
    EXPECT_EQ(copyTo("I24010200006"), "");
    EXPECT_EQ(messages.last(), "전표복사할 매장의 센터가 다릅니다.");
    const QString copy = copyTo("I24010200002");
    EXPECT_EQ(ask("select string_agg(distinct buy_price1 || ' ' || buy_price2, ',') "
                  "from erp_store_balju_list where balju_idx = :copy",
                  {{"copy", copy}}),
              "70 50");
    EXPECT_EQ(ask("select concat(store_idx, ' ', total_sum) from erp_store_balju where balju_idx = :copy",
                  {{"copy", copy}}),
              "I24010200002 3300");
    EXPECT_EQ(orders(), untouched);
}

TEST_F(Copies, GoWithTheCourseOfTheStoreThatGetsThem)
{
    BaljuCenterOption.set(1);
    BaljuJajeBaesongOption.set(1);
    tenant().exec("update ecm_jaje_master set center_code = null where jaje_name = '무'");
    const QString copy = open({.isNew = true, .copied = "V1", .store = "I24010200005"}, [](QWidget& dialog) {
        tenant().exec(
            "update erp_store_balju_list_temp set deleting_yn = 'Y' where group_temp_idx <> 'ANOTHER' "
            "and jaje_code not in (select jaje_code from test_material where jaje_name = '무')");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(ask("select concat_ws(' ', center_code, baesong_idx) from erp_store_balju where "
                  "balju_idx = :copy",
                  {{"copy", copy}}),
              "002 002");
}

TEST_F(Copies, NeverGoToAStoreThatWasNotFullyChosen)
{
    open({.isNew = true, .copied = "V1", .store = "I24010200002"}, [this](QWidget& dialog) {
        test::whenDialogOpens([](QWidget& stores) {
            test::asMaker(R"(
                create function refuse() returns trigger language plpgsql as $$ begin raise 'refused'; end $$;
                create trigger refuse before delete on erp_store_balju_list_temp execute function refuse())");
            test::doubleClick(stores, "DBAdvGrid1",
                              test::gridOf(stores).model().find({{"store_idx", "I24010200001"}}));
        });
        test::click(dialog, "BtnStore");
        test::asMaker("drop trigger refuse on erp_store_balju_list_temp");
        test::click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "매장명을 확인해주십시오.");
    });
}
