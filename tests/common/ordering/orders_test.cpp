#include "common/dm.h"
#include "common/options.h"
#include "common/ordering/notices.h"
#include "common/ordering/order_dates.h"
#include "common/ordering/order_kinds.h"
#include "common/ordering/order_rules.h"
#include "support/screen.h"

#include <gtest/gtest.h>

static QString codes(const Choices& choices)
{
    QString codes;
    for (const Choice& choice : choices)
        codes += choice.code;
    return codes;
}

TEST(OrderKinds, FollowTheFranchiseAndTheLogin)
{
    const struct {
        const char* franchise;
        const char *all, *forStores, *states;
        bool late, urgentLate; // kinds "A,E" and "G" outside of the order window
    } cases[] = {
        {"F1", "ABCD", "ABCD", "YABC", false, false},
        {"F16121200003", "AEFB", "EF", "NYABC", true, false},
        {"F17061500001", "AGHI", "G", "NYABC", false, true},
        {"F20081000001", "A", "A", "YABC", false, false},
    };
    for (const auto& c : cases) {
        test::become(LoginKind::Store, c.franchise, "S");
        EXPECT_EQ(codes(orderKindChoices()), c.all) << c.franchise;
        EXPECT_EQ(codes(storeOrderKindChoices()), c.forStores) << c.franchise;
        EXPECT_EQ(codes(orderStateChoices()), c.states) << c.franchise;
        EXPECT_EQ(HasOrderKindOutsideWindow({"A", "E"}), c.late) << c.franchise;
        EXPECT_EQ(HasOrderKindOutsideWindow({"G"}), c.urgentLate) << c.franchise;
        test::become(LoginKind::Center, c.franchise);
        EXPECT_EQ(codes(storeOrderKindChoices()), c.all) << c.franchise;
    }
}

TEST(OrderKinds, StoresOfOneFranchiseGetNoGifts)
{
    test::Messages messages;
    test::become(LoginKind::Store, "F17061500001", "S");
    EXPECT_FALSE(CheckSlipKindAllowed("H", true));
    EXPECT_FALSE(CheckSlipKindAllowed("I", false));
    EXPECT_TRUE(CheckSlipKindAllowed("G", true));
    EXPECT_EQ(messages.texts, QStringList{"전표종류 증정 는(은) 선택할 수 없습니다."});
    test::become(LoginKind::HeadOffice, "F17061500001");
    EXPECT_TRUE(CheckSlipKindAllowed("H", true));
    EXPECT_EQ(GetPriceColumnOfKind("I", "", "1"), "8");
    EXPECT_EQ(GetPriceColumnOfKind("A", "가맹", "2"), "2");
}

TEST(OrderDates, ComeFromTheOpenWindow)
{
    test::Login login("STORE1");
    test::Messages messages;
    const auto openAlways = [](bool open) {
        tenant().exec("update ecm_baesongcourse set baesongcourse_time = :window",
                      {{"window", open ? "01000724" : "01000100"}});
    };
    openAlways(true);
    EXPECT_TRUE(IsStoreOrderWindowOpen());
    const auto dates = GetDeliveryDates(GetStoreIdx());
    ASSERT_TRUE(dates);
    EXPECT_LE(dates->ordered, dates->shipped);
    EXPECT_LT(dates->ordered.daysTo(dates->shipped), 7);
    EXPECT_EQ(GetCourseShipDate(GetStoreIdx(), "001")->time(), dates->shipped.time());
    EXPECT_TRUE(messages.texts.isEmpty());

    openAlways(false);
    EXPECT_FALSE(IsStoreOrderWindowOpen());
    EXPECT_FALSE(GetDeliveryDates(GetStoreIdx()));
    EXPECT_EQ(messages.texts, QStringList{"배송일자가 존재하지 않습니다."});
    const QString store = GetStoreIdx();
    test::become(LoginKind::HeadOffice, GetFranchiseIdx());
    tenant().exec("set timezone to 'AHEAD-72'"); // of this PC, by days
    const auto now = GetDeliveryDates(store);
    ASSERT_TRUE(now);
    EXPECT_GT(std::min(now->ordered, now->shipped), QDateTime::currentDateTime().addDays(1))
        << "its own clock";
    EXPECT_EQ(messages.texts.size(), 2);
}

TEST(OrderDates, MayComeFromTheCoursesOfTheCentre)
{
    test::Login login("STORE1");
    test::Messages messages;
    const QString store = GetStoreIdx();
    tenant().script(R"(
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse
            (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time, center_code, baesongcourse_use_yn)
        values ('F11062000001', '001', to_char(current_date + 1, '"0"D'), '01000724', '001', 'Y'))");
    const struct {
        const char *franchise, *center;
        int days;
    } cases[] = {{"F1", "002", 1}, {"F18031900001", "001", 1}, {"F18031900001", "002", -1}};
    for (const auto& [franchise, center, days] : cases) { // the second has courses of each centre
        test::become(LoginKind::Store, franchise, store);
        const auto found = GetDeliveryDates(store, center);
        EXPECT_EQ(found ? found->ordered.daysTo(found->shipped) : -1, days) << franchise << center;
    }
}

TEST(Orders, AreConfirmedByThemselvesWhereTheFranchiseWantsIt)
{
    test::Login login("STORE1");
    tenant().exec("insert into erp_config_setup values ('X', 'F1', '1', 'AUTO_BALJU_CONFIRM', '', 'Y')");
    EXPECT_FALSE(IsAutoOrderConfirmOn()) << "only for another franchise";
    for (const char* use : {"N", "Y"}) {
        tenant().exec(
            "update erp_config_setup set (store_idx, use_yn) = (:franchise, :use) where config_idx = 'X'",
            {{"franchise", GetFranchiseIdx()}, {"use", use}});
        EXPECT_EQ(IsAutoOrderConfirmOn(), *use == 'Y');
    }
}

TEST(Orders, ForHolidaysAreTakenWhereTheServerKnowsOfNone)
{
    test::Login login("STORE1");
    test::Messages messages;
    test::become(LoginKind::Store, "F16121200003", GetStoreIdx()); // it closes on holidays
    EXPECT_TRUE(CheckHolidayOrder(QDate::currentDate()));
    test::loseConnection();
    EXPECT_FALSE(CheckHolidayOrder(QDate::currentDate())) << "nobody knows";
}

TEST(OrderDates, MayComeFromTheDeliveryDaysOfTheStore)
{
    test::Login login("STORE1");
    test::Messages messages;
    const QString store = GetStoreIdx();
    EXPECT_EQ(CheckStoreDeliveryDay(store), 0);
    tenant().exec(
        "insert into edm_baesongcourse_day select distinct franchise_idx, baesongcourse_code, 1 from "
        "ecm_baesongcourse");
    EXPECT_EQ(CheckStoreDeliveryDay(store), 1);
    test::become(LoginKind::Store, "F12042300001", store); // the franchise with this way

    tenant().exec("update ecm_baesongcourse set baesongcourse_time = '01000100'");
    EXPECT_EQ(GetStoreDeliveryCourse(store).count, 0);
    EXPECT_FALSE(IsStoreOrderWindowOpen());
    EXPECT_EQ(GetOrderOutgoingDate(store, "A"), "");
    EXPECT_EQ(GetOrderOutgoingDate(store, "E").size(), 10);

    tenant().exec("update ecm_baesongcourse set baesongcourse_time = '01000724' where baesongcourse_day = "
                  "(select min(baesongcourse_day) from ecm_baesongcourse where baesongcourse_code = '001')");
    EXPECT_TRUE(IsStoreOrderWindowOpen());
    EXPECT_EQ(GetDeliveryCourseCode(store), "001");
    EXPECT_TRUE(GetDeliveryBsCode(store).startsWith("001-"));
    EXPECT_EQ(GetDeliveryDates(store)->shipped.toString("yyyy-MM-dd"), GetOrderOutgoingDate(store, "A"));
    EXPECT_TRUE(messages.texts.isEmpty());

    tenant().exec("update ecm_baesongcourse set baesongcourse_time = '01000724'");
    EXPECT_GT(GetStoreDeliveryCourse(store).count, 1);
    EXPECT_FALSE(IsStoreOrderWindowOpen());
    EXPECT_EQ(GetDeliveryBsCode(store), "");
    EXPECT_TRUE(GetDeliveryDates(store));
    EXPECT_EQ(messages.texts, QStringList{"중복된 배송일자가 존재합니다. 확인해주십시오."});
}

TEST(Transfers, AreChangedByTheStoreThatBeganThemUntilTheyAreSent)
{
    test::Login login("STORE1");
    tenant().exec(R"(insert into erp_store_transfer (transfer_idx, store_idx, jeonpyo_state)
                     values ('OWN', :store, 'N'), ('SENT', :store, 'Y'), ('TAKEN', :store, 'A'), ('OTHER', 'I24010200002', 'N'))",
                  {{"store", GetStoreIdx()}});
    EXPECT_TRUE(CheckTransferSlipEditable("OWN", false));
    for (const char* other : {"SENT", "TAKEN", "OTHER", "gone"})
        EXPECT_FALSE(CheckTransferSlipEditable(other, false)) << other;
}

TEST(UnreadNotices, CountByTheKindsThatHeadOfficeChose)
{
    test::Login login("STORE1");
    tenant().script("delete from erp_notice_list; delete from erp_notice");
    tenant().exec(R"(with n as (insert into erp_notice (notice_idx, reg_type, reg_kind)
                       values ('1', '2', '2'), ('2', '1', '1'), ('3', '1', '1') returning notice_idx)
        insert into erp_notice_list (notice_list_idx, notice_idx, to_franchise_or_store_idx, franchise_or_store, read_count)
        select notice_idx, notice_idx, :store, '2', (notice_idx = '3')::integer from n)",
                  {{"store", GetStoreIdx()}});
    const auto unread = [](int kinds) {
        NoticeCheckOption.set(kinds);
        const UnreadNotices found = CountUnreadNotices();
        return QString("%1 %2").arg(found.notices).arg(found.requests);
    };
    EXPECT_EQ(unread(0), "0 0");
    EXPECT_EQ(unread(1), "1 0");
    EXPECT_EQ(unread(2), "0 1");
    EXPECT_EQ(unread(3), "1 1");
    test::become(LoginKind::HeadOffice, GetFranchiseIdx());
    EXPECT_FALSE(CountUnreadNotices());
}
