#include "common/ordering/order_dates.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/switches.h"
#include "platform/ui/message.h"

QString centerOfCourses(const QString& center)
{
    return IsClientB() ? center : QString();
}

bool hasOwnDeliveryDays(const QString& store)
{
    return IsDeliveryDayCheckFranchise() && CheckStoreDeliveryDay(store) == 1;
}

namespace {

// The first window that is open counts.
StoreDeliveryCourse firstOpen(const db::Rows& courses)
{
    if (courses.isEmpty()) return {.count = 0};
    const db::Row first = courses.first();
    return {.count = 1,
            .dates = {first.time("balju_date"), first.time("chulgo_date")},
            .course = first.text("baesongcourse_code")};
}

StoreDeliveryCourse openCourse(const QString& store, const QString& center)
{
    if (hasOwnDeliveryDays(store)) return GetStoreDeliveryCourse(store);
    return firstOpen(readRows("select * from open_courses_of_store(:store, :center)",
                              {{"store", store}, {"center", centerOfCourses(center)}}));
}

std::optional<OrderDates> datesOf(const StoreDeliveryCourse& found)
{
    if (found.count == 1) return found.dates;
    if (found.count > 1) {
        ShowMsg("중복된 배송일자가 존재합니다. 확인해주십시오.");
        return found.dates;
    }
    ShowMsg("배송일자가 존재하지 않습니다.");
    if (IsStoreLogin()) return {};
    const QDateTime now = GetServerDate(); // which is stored
    return OrderDates{now, now};
}

} // namespace

std::optional<OrderDates> GetDeliveryDates(const QString& store, const QString& center)
{
    return datesOf(openCourse(store, center));
}

std::optional<QDateTime> GetCourseShipDate(const QString& store, const QString& course, const QString& center)
{
    const auto dates =
        datesOf(hasOwnDeliveryDays(store)
                    ? GetStoreDeliveryCourse(store)
                    : firstOpen(readRows("select * from open_courses(:franchise, :course, :center)",
                                         {{"course", course}, {"center", centerOfCourses(center)}})));
    return dates ? std::optional(dates->shipped) : std::nullopt;
}

bool hasOpenOrderWindow(const QString& store, const QString& center)
{
    return openCourse(store, center).count == 1;
}

bool IsStoreOrderWindowOpen(const QString& center)
{
    return hasOpenOrderWindow(GetStoreIdx(), center);
}

int CheckStoreDeliveryDay(const QString& store)
{
    try {
        return ExecScalarInt("select fn_store_baesong_day(:store)", {{"store", store}});
    } catch (const db::Error& error) {
        qWarning("delivery day of %s: %s", qUtf8Printable(store), error.what());
        return -1;
    }
}

StoreDeliveryCourse GetStoreDeliveryCourse(const QString& store)
{
    try {
        const db::Rows rows = readRows("call proc_store_baesongcourse(:store, null, null, null, null, null)",
                                       {{"store", store}});
        if (rows.isEmpty()) return {};
        const db::Row row = rows.first();
        return {.count = row.integer("arg_count"),
                .dates = {row.time("arg_balju_date"), row.time("arg_chulgo_date")},
                .course = row.text("arg_baesongcourse_code"),
                .delivery = row.text("arg_bs_code")};
    } catch (const db::Error& error) {
        qWarning("delivery course of %s: %s", qUtf8Printable(store), error.what());
        return {};
    }
}

QString GetDeliveryCourseCode(const QString& store)
{
    const StoreDeliveryCourse found = GetStoreDeliveryCourse(store);
    return found.count == 1 ? found.course : QString();
}

QString GetDeliveryBsCode(const QString& store)
{
    const StoreDeliveryCourse found = GetStoreDeliveryCourse(store);
    return found.count == 1 ? found.delivery : QString();
}

QString GetOrderOutgoingDate(const QString& store, const QString& orderKind)
{
    try {
        return LookupFieldValue("select fn_balju_chulgo_check2(:franchise, :store, :kind)",
                                {{"store", store}, {"kind", orderKind}});
    } catch (const db::Error& error) {
        qWarning("ship date of %s: %s", qUtf8Printable(store), error.what());
        return {};
    }
}
