#include "ordering/orders/order_road.h"

#include "components/controls/month_calendar.h"
#include "ordering/orders/entry/order_dialogs.h"

using ShippingCalendar = OrderRoad;

TEST_F(ShippingCalendar, RefusesPastAndClosedDays)
{
    tenant().exec(R"(
        insert into erp_event_calendar (franchise_idx, date_value, balju_able)
        values ('F11062000001', '2099-01-05', 0), ('F11062000001', '2099-01-10', 1), ('FX', '2099-01-05', 1), ('FX', '2099-01-10', 0))");
    test::whenDialogOpens([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "MsgBox")->text(), "지정발주불가");
        for (const QDate day :
             {QDate(2020, 3, 2), QDate(2099, 1, 3), QDate(2099, 1, 5), QDate(2099, 1, 10)}) {
            test::find<MonthCalendar>(dialog, "MonthCalendar")->setDay(day);
            test::click(dialog, "BtnOK");
        }
        dialog.close();
    });
    EXPECT_EQ(ShowFranchiseCalendar(nullptr, {2099, 1, 5}), QDate(2099, 1, 10));
    EXPECT_TRUE(messages.texts.value(0).endsWith("부터 선택이 가능합니다."));
    EXPECT_EQ(messages.texts.mid(1), QStringList(2, "출고일이 아닙니다."));
}

TEST_F(ShippingCalendar, OfAStoreBeginsWithTheNextDayOfItsCourse)
{
    tenant().script(R"(
        insert into erp_event_calendar (franchise_idx, date_value, balju_able) -- whatever weekdays these are
        select 'F11062000001', to_char(sysdate() + days * interval '1 day', 'YYYY-MM-DD'), 1 from generate_series(0, 3) days;
        delete from ecm_baesongcourse;
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        values ('F11062000001', '001', to_char(sysdate() + interval '3 days', '"0"D'), '01000724'))");
    const QDate first = QDate::currentDate().addDays(3);
    test::whenDialogOpens([first](QWidget& dialog) {
        for (const QDate day : {first.addDays(-1), first}) {
            test::find<MonthCalendar>(dialog, "MonthCalendar")->setDay(day);
            test::click(dialog, "BtnOK");
        }
        dialog.close();
    });
    EXPECT_EQ(ShowFranchiseCalendar(nullptr, first, "I24010200001", "A"), first);
    EXPECT_EQ(messages.last(), first.toString(Qt::ISODate) + "부터 선택이 가능합니다.");
}
