#include "store_vouchers.h"

#include "common/options.h"
#include "ordering/orders/U_BaljuJeonpyoAdd.h"

#include <QTabWidget>

// T01 and T02 are of one store, T10 and T11 of another; only T02 is regular.
class MergedVouchers : public StoreVouchers {
  protected:
    MergedVouchers()
    {
        defineVoucher();
        tenant().script(R"(
            update erp_store_balju set jeonpyo_kind = 'B' where balju_idx = 'T01';
            select pg_temp.voucher('T10', 3, 'A', 'B', null), pg_temp.voucher('T11', 3, 'A', 'B', null);
            insert into ecm_controlcenter (franchise_idx, center_code) values ('FX', '001'))");
        StoreBrandSelectOption.set(0); // whatever the franchise says
    }
    // Returns of how many stores.
    static QString merge(const char* id = "HEAD")
    {
        const QString user = ask("select us_idx from directory.erp_user where us_code = :id", {{"id", id}});
        return ask("call sp_balju_group_add('F11062000001', '2020-03-04', :user)", {{"user", user}});
    }
};

TEST_F(MergedVouchers, BecomeTheRegularOneOrElseTheFirst)
{
    const auto others = [] {
        return ask("select sum(hashtext(o::text)) from erp_store_balju o where balju_idx not in "
                   "('T01', 'T02', 'T10', 'T11')");
    };
    const QString before = others();
    EXPECT_EQ(merge(), "2");
    EXPECT_EQ(state("T01") + state("T11"), "");
    EXPECT_EQ(state("T02") + state("T10"), "AA");
    EXPECT_EQ(ask("select string_agg(concat_ws(' ', balju_idx, lines), ', ' order by balju_idx) "
                  "from (select balju_idx, count(*) as lines from erp_store_balju_list where "
                  "balju_idx like 'T%' group by 1) l"),
              "T02 4, T03 2, T04 2, T05 2, T06 2, T07 2, T08 2, T10 4");
    EXPECT_EQ(others(), before);
    EXPECT_EQ(merge(), "0");
}

TEST_F(MergedVouchers, AreKeptAsTheyWereOnceEach)
{
    merge("HEADSTORE");
    merge();
    EXPECT_EQ(ask("select string_agg(balju_list_idx, ' ' order by balju_list_idx) from "
                  "erp_store_balju_list_add_his"),
              "T011 T012 T021 T022 T101 T102 T111 T112");
}

TEST_F(MergedVouchers, AreOfOneMaterialOnlyWhereAllAre)
{
    tenant().exec("update erp_store_balju set (gubun, jeonpyo_option) = ('Z0001', 'B') "
                  "where balju_idx in ('T02', 'T10', 'T11')");
    merge();
    EXPECT_EQ(
        ask("select string_agg(concat_ws(' ', balju_idx, gubun, jeonpyo_option), ', ' order by balju_idx) "
            "from erp_store_balju where balju_idx in ('T02', 'T10')"),
        "T02 GROUP A, T10 Z0001 B");
}

TEST_F(MergedVouchers, AreOfTheUsersStores)
{
    EXPECT_EQ(merge("HEADSTORE"), "1");
    EXPECT_EQ(state("T01") + state("T02"), "AA");
    EXPECT_EQ(state("T11"), "");
}

using MergedVouchersBesideOthers = MergedVouchers;

TEST_F(MergedVouchersBesideOthers, DoNotWaitForAStoreThatIsSaving)
{
    const auto store = login.database.session();
    const db::Transaction saving(*store);
    store->exec("insert into erp_store_balju (balju_idx) values ('NEW')");
    tenant().exec("set lock_timeout = '5s'");
    EXPECT_EQ(merge(), "2");
}

// Beside T01 and T02: goods taken back, another centre, a paid one, another day, one that isn't confirmed.
class Merging : public StoreVouchers {
  protected:
    Merging()
    {
        defineVoucher();
        tenant().script(R"(
            select pg_temp.voucher('T1' || i, 1, 'A', 'A', null) from generate_series(1, 4) i;
            select pg_temp.voucher('T16', 1, 'Y', 'A', null);
            update erp_store_balju_list set unit_qty = -1 where balju_list_idx = 'T111';
            update erp_store_balju set center_code = '002' where balju_idx = 'T12';
            update erp_store_balju set note = '벨 두 번' where balju_idx = 'T02';
            update erp_store_balju set ipgo_date = '2020-03-03' where balju_idx = 'T01'; -- by mistake
            update erp_store_balju set upd_date = '2020-03-03 09:00' where balju_idx = 'T01';
            insert into erp_loan values ('T13', 'Y', '2020-03-02');
            update erp_store_balju set chulgo_date = '2020-03-05' where balju_idx = 'T14';
            insert into erp_store_balju_royalty (r_idx, balju_idx) values ('1', 'T02'), ('2', 'T13');
            insert into erp_store_balju_add_his (group_temp_idx, balju_idx, store_idx) values ('0', 'T0', 'I24010200001');
            insert into erp_store_balju_list_add_his (group_temp_idx, balju_idx, jaje_code) values ('0', 'T0', 'Z0001'))");
        StoreBrandSelectOption.set(0);
    }
    // In the dialog, on the day on which they ship.
    static void merge(const std::function<void(QWidget&)>& act)
    {
        test::inNextDialog([&](QWidget& dialog) {
            test::find<QDateEdit>(dialog, "ChulgoDate")->setDate({2020, 3, 4});
            act(dialog);
        });
        ShowOrderSlipAdd(nullptr);
    }
    static QStringList candidates(QWidget& dialog)
    {
        test::click(*test::find(dialog, "TabWork"), "BtnOpen");
        return test::column(dialog, "GridDB", "BALJU_IDX");
    }
    static void showHistory(QWidget& dialog)
    {
        dialog.findChild<QTabWidget*>()->setCurrentIndex(1);
        test::click(*test::find(dialog, "TabHistory"), "BtnOpen");
    }
    // T01 with the royalties on it.
    static QString merged()
    {
        return ask(R"(
            select concat_ws(' ', o.note, o.money_sum::float, o.tax_sum::float, o.total_sum::float, count(*),
                             (select string_agg(r_idx, ',') from erp_store_balju_royalty r where r.balju_idx = 'T01'),
                             o.ipgo_date::date)
            from erp_store_balju o join erp_store_balju_list using (balju_idx) where balju_idx = 'T01' group by balju_idx)");
    }
    static constexpr auto before = "문 앞에 놓아 주세요 5000 500 5500 2 2020-03-03";
};

TEST_F(Merging, OffersConfirmedOrdersThatShipTogetherUnlessPaidOrReturned)
{
    test::inNextDialog([this](QWidget& dialog) {
        EXPECT_EQ(press("BtnApply", &dialog), "적용할 데이터가 없습니다."); // of today
    });
    ShowOrderSlipAdd(nullptr);
    merge([](QWidget& dialog) {
        EXPECT_EQ(candidates(dialog), QStringList({"T01", "T02"}));
        EXPECT_EQ(line(dialog, "GridDB"),
                  "1|T01|강남점|용인물류센터|2020-03-02 10:30:00|2020-03-04|2|5,000|500|5,500");
        EXPECT_EQ(sums(dialog, "GridDB"), "10,000|1,000|11,000");
    });
}

TEST_F(Merging, IsForTheUsersOwnStores)
{
    become("HEADSTORE");
    merge([](QWidget& dialog) {
        EXPECT_EQ(candidates(dialog), QStringList());
        showHistory(dialog);
        EXPECT_EQ(test::gridOf(dialog, "GridWork").lineCount(), 0);
    });
}

TEST_F(Merging, MakesOneOrderOfThemOnce)
{
    merge([this](QWidget& dialog) {
        candidates(dialog);
        messages.answers = {2};
        EXPECT_EQ(press("BtnApply", &dialog), "발주전표 작업을 하시겠습니까?");
        EXPECT_EQ(merged(), before);
        EXPECT_TRUE(press("BtnApply", &dialog).endsWith("적용작업이 완료되었습니다."));
        EXPECT_EQ(merged(), "문 앞에 놓아 주세요 / 벨 두 번 10000 1000 11000 4 1");
        tenant().exec("select pg_temp.voucher('T15', 1, 'A', 'A', null)");
        EXPECT_EQ(candidates(dialog), QStringList()) << "the merged order is not merged again";
    });
}

TEST_F(Merging, LeavesEverythingAsItWasWhenItFails)
{
    test::asMaker(
        "alter table tenant.erp_store_balju add constraint small check (total_sum < 11000) not valid");
    merge([this](QWidget& dialog) {
        candidates(dialog);
        EXPECT_TRUE(press("BtnApply", &dialog).endsWith("작업에 실패하였습니다."));
    });
    EXPECT_EQ(merged(), before);
}

TEST_F(Merging, RemembersTheOrdersAsTheyWere)
{
    merge([](QWidget& dialog) {
        candidates(dialog);
        test::click(dialog, "BtnApply");
        showHistory(dialog);
        EXPECT_EQ(test::column(dialog, "GridWork", "CNT"), QStringList({"2", "1"}));
        test::doubleClick(dialog, "GridWork", 0);
        EXPECT_EQ(test::column(dialog, "GridList", "BALJU_IDX"), QStringList({"T01", "T01", "T02", "T02"}));
        EXPECT_EQ(line(dialog, "GridList"), "강남점|T01|2020-03-02 10:30:00|2020-03-04|2020-03-02 "
                                            "10:30:00|2020-03-03 09:00:00|가래떡|1|1,000|100|1,100");
        EXPECT_EQ(test::column(dialog, "GridList", "JAJE_NAME"),
                  QStringList({"가래떡", "국수", "가래떡", "국수"}));
        EXPECT_EQ(sums(dialog, "GridList"), "10,000|1,000|11,000");
    });
}

TEST_F(Merging, RefreshesTheListAndStopsWhoStillEditsAnOrder)
{
    Screen& screen = list(ShowStoreSujuForm);
    EXPECT_TRUE(orders(screen).contains("T02"));
    const auto group = [] { return ask("select group_idx from erp_store_balju where balju_idx = 'T01'"); };
    const QString seen = group();
    test::inNextDialog([](QWidget& dialog) {
        test::find<QDateEdit>(dialog, "ChulgoDate")->setDate({2020, 3, 4});
        candidates(dialog);
        test::click(dialog, "BtnApply");
    });
    test::click(screen, "BtnJeonpyoAdd");
    EXPECT_FALSE(orders(screen).contains("T02")) << "the list was read again";
    EXPECT_NE(group(), seen) << "whoever edits the order as it was can't save it";
}
