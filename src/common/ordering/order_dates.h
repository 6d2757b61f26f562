#pragma once
#include <optional>
#include <QDateTime>

// When an order placed now is shipped, by the order windows of the store's delivery course. The centre counts
// only where courses are kept per centre.
struct OrderDates {
    QDateTime ordered, shipped;
};

// The centre whose courses count, or "" where all share them.
QString centerOfCourses(const QString& center);

// Nothing, after a message, when no window is open. Head office gets the present moment then.
std::optional<OrderDates> GetDeliveryDates(const QString& store, const QString& center = {});
// The same for another course than the store's own.
std::optional<QDateTime> GetCourseShipDate(const QString& store, const QString& course,
                                           const QString& center = {});
bool hasOpenOrderWindow(const QString& store, const QString& center = {});
// The same for the store that is logged in.
bool IsStoreOrderWindowOpen(const QString& center = {});

// What the database finds for a store whose delivery days are its own.
bool hasOwnDeliveryDays(const QString& store);
struct StoreDeliveryCourse {
    int count = -1; // 1: found; more: not unique; -1: the question failed
    OrderDates dates;
    QString course, delivery; // codes
};
int CheckStoreDeliveryDay(const QString& store);
StoreDeliveryCourse GetStoreDeliveryCourse(const QString& store);
// Its codes, or "" unless there is exactly one. An order whose delivery has changed meanwhile came too late.
QString GetDeliveryCourseCode(const QString& store);
QString GetDeliveryBsCode(const QString& store);

// The earliest day on which an order of that kind can be shipped, 'YYYY-MM-DD'; "" when there is none.
QString GetOrderOutgoingDate(const QString& store, const QString& orderKind);
