#include "order_road.h"

#include "common/options.h"
#include "ordering/orders/cost_histories.h"
#include "ordering/orders/entry/order_dialogs.h"

// Today T2 was entered, confirmed and taken back; four days ago it was confirmed too.
class StateHistory : public OrderRoad {
  protected:
    StateHistory()
    {
        for (const char* state : {"A", "Y"})
            tenant().exec("update erp_store_balju set jeonpyo_state = :state where balju_idx = 'T2'",
                          {{"state", state}});
        test::asMaker(R"(
            insert into elg_erp_store_balju_state (balju_idx, balju_type, store_idx, from_state, to_state, user_id, create_date)
            select balju_idx, type, store_idx, 'Y', 'A', user_id, create_date - days * interval '1 day'
            from elg_erp_store_balju_state, (values ('BALJU', 4), ('BANPUM', 0), ('GIFT', 0)) more (type, days)
            where balju_idx in ('T2', 'T4') and work_state = 'I')");
    }
    // What is listed of T2 and the type.
    QStringList listed(const char* field, const QString& type)
    {
        ReportScreen& history = open(ShowBaljuStateViewForm);
        test::choose(history, "OptionBaljuType", type);
        test::type(history, "OptionBaljuIdx", "t-2\n"); // with a dash, as on paper
        return test::column(history, "DBAdvGrid1", field);
    }
};

TEST_F(StateHistory, TellsWhoMovedAnOrderInTheLastDays)
{
    EXPECT_EQ(listed("before", "발주"), QStringList({"", "수주예정", "수주확정"}));
    EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "work_state"), QStringList({"등록", "수정", "수정"}));
    EXPECT_EQ(line(*screen, "DBAdvGrid1", 2).section('|', 1),
              "강남점|발주|T2|2020-03-04|본사|김하늘|HEAD|수주확정|수주예정|수정");
}

TEST_F(StateHistory, NamesTheStatesOfEachType)
{
    EXPECT_EQ(listed("after", "반품"), QStringList("반품확정"));
    EXPECT_TRUE(listed("after", "선택").contains("기타")) << "of a type that it doesn't know";
}

TEST_F(StateHistory, IsThatOfTheUsersOwnStores)
{
    become("HEADSTORE");
    open(ShowBaljuStateViewForm).search();
    EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "balju_idx").filter("T"), QStringList({"T4", "T4", "T4"}));
}

using MaterialHistory = OrderRoad;

TEST_F(MaterialHistory, NamesOnlyOrdersOfTheLogin)
{
    tenant().exec("update erp_store_balju set jeonpyo_state = 'B' where balju_idx in ('T1', 'T4')");
    const QString material = ask("select jaje_code from erp_store_balju_list where balju_list_idx = 'T11'");
    for (const auto& [id, listed] : {std::pair("HEAD", "T4 T1"), std::pair("HEADSTORE", "T4"),
                                     std::pair("STORE1", "T1"), std::pair("CENTER2", "T4")}) {
        become(id);
        QStringList shown;
        test::whenDialogOpens([&shown](QWidget& history) {
            shown = test::column(history, "bsSkinDBGrid1", "balju_idx").filter("T");
            EXPECT_EQ(line(history, "bsSkinDBGrid1").section('|', 0, 0) +
                          line(history, "bsSkinDBGrid1").section('|', 2),
                      "2020-03-0418");
            history.close();
        });
        ShowMaterialHistory("F11062000001", material);
        EXPECT_EQ(shown.join(' '), listed) << id;
    }
}

TEST_F(MaterialHistory, TellsEachPriceThatItHad)
{
    for (const int price : {900, 1000})
        tenant().exec("update ecm_jaje_master set release_price3 = :price where franchise_idx = :franchise",
                      {{"price", price}});
    test::asMaker("update ecm_jaje_master set release_price3 = 7 where franchise_idx = 'FX'");
    test::whenDialogOpens([](QWidget& history) {
        test::picture(history, "material_prices");
        EXPECT_EQ(test::column(history, "DBAdvGrid1", "release_price3").mid(0, 2),
                  QStringList({"1,000", "900"}));
        EXPECT_EQ(
            test::captioned(history, "DBAdvGrid1", 0).section('|', 1),
            "박스수량 1|출고중량 18|구매단가 12,500|출고단가1 15,500|출고단가2 16,000|출고단가3 "
            "1,000|출고단가4 15,500|출고단가5 15,500|출고단가6 15,500|출고단가7 15,500|출고단가8 15,500");
        history.close();
    });
    ShowMaterialCostHistory(ask("select jaje_code from erp_store_balju_list where balju_list_idx = 'T11'"));
}
