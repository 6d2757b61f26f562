#include "ordering/orders/entry/order_checks.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/ordering/order_dates.h"
#include "common/ordering/order_kinds.h"
#include "common/ordering/order_rules.h"
#include "common/ordering/vouchers.h"
#include "common/switches.h"
#include "platform/ui/message.h"

namespace ordering::orders {

bool passes(const QList<Gate>& gates)
{
    for (const Gate& gate : gates) {
        if (gate.holds()) continue;
        if (!gate.message.isEmpty()) ShowMsg(gate.message);
        return false;
    }
    return true;
}

bool isOpenState(EntryKind kind, const QString& state)
{
    if (kind != EntryKind::Order) return state == "Y" || (IsStoreLogin() && state == "N");
    if (!IsExtendedOrderKindFranchise()) return state == "Y";
    return state == "N" || (!IsStoreLogin() && state == "Y");
}

namespace {

// A material with a calendar of its own is held by that, all others by the store's course.
struct Deadlines {
    bool hasCourse = true, hasCalendar = false, areCalendarsOpen = true;
};

Deadlines deadlinesOf(const Entry& entry)
{
    if (!IsClientEOrTest()) return {};
    const db::Row found =
        tenant()
            .query(R"(
        select coalesce(bool_or(not is_own), true) as has_course, coalesce(bool_or(is_own), false) as has_calendar,
               coalesce(bool_and(is_open or not is_own), true) as are_open
        from (select jaje_code from erp_store_balju_list_temp where :is_new and group_temp_idx = :group and jaje_qty <> 0
              union select :only::text where :only::text is not null) l
        cross join lateral (
            select l.jaje_code in (select jaje_code from edm_balju_jaje where franchise_idx = :franchise),
                   l.jaje_code in (select jaje_code from open_material_days(:franchise, sysdate()))) c (is_own, is_open))",
                   {{"group", entry.group}, {"is_new", entry.isNew}, {"only", entry.onlyMaterial}})
            .first();
    return {found.flag("has_course"), found.flag("has_calendar"), found.flag("are_open")};
}

// Some chains take no new order after the reception time of the course.
bool isCourseReceiving(const Entry& entry)
{
    return !entry.isNew || !IsOrderAllowedCheckClient() ||
           LookupFieldValue("select fn_balju_able_check(:store)", {{"store", entry.store}}) == "Y";
}

} // namespace

bool isEditable(const Entry& entry)
{
    if (!entry.isNew) return isOpenState(entry.kind, readVoucherState(entry.stored()));
    if (!entry.isOrder() || !IsStoreLogin()) return true;
    return passes({{[&] { return isCourseReceiving(entry) || deadlinesOf(entry).hasCalendar; },
                    "접수시간이 경과되었습니다."}});
}

bool isCopyOfCenter(const Entry& entry)
{
    if (entry.copied.isEmpty() || BaljuCenterOption.is("PART_CENTER")) return true;
    return ExecScalarInt(R"(
        select count(*) from erp_store_balju o
        join directory.edm_store_erp e on e.erp_controlcenter_idx is not distinct from o.center_code
        where o.balju_idx = :copied and e.erp_store_idx = :store)",
                         {{"copied", entry.copied}, {"store", entry.store}}) > 0;
}

QString deliveryOf(const Entry& entry)
{
    if (!entry.isOrder() || !hasOwnDeliveryDays(entry.store)) return {};
    return entry.isNew ? GetDeliveryBsCode(entry.store) : GetDeliveryCourseCode(entry.store);
}

static bool isInOrderWindow(const Entry& entry)
{
    if (!IsShipDayCheckedClient()) return true;
    return LookupFieldValue("select chulgo_date::date from open_courses_of_store(:store, :center) limit 1",
                            {{"store", entry.store}, {"center", centerOfCourses(entry.givenCenter)}}) ==
           entry.shipDay.toString(Qt::ISODate);
}

// The window in which the order was begun is still open.
static bool IsWithinSameOrderWindow(const Entry& entry)
{
    const auto dates = IsStoreOrderWindowOpen(entry.givenCenter)
                           ? GetDeliveryDates(entry.store, entry.givenCenter)
                           : std::nullopt;
    return (dates && dates->shipped.date() == entry.windowDay) ||
           HasOrderKindOutsideWindow({entry.orderKind});
}

bool findCourseDays(Entry& entry)
{
    if (!entry.isOrder() || !BaljuJajeBaesongOption.is("PART_BAESONG") || entry.isOutsideWindow ||
        (IsClientEOrTest() && entry.isByTouch && !IsStoreLogin()))
        return true;
    for (const db::Row& line : tenant().query(R"(
             select distinct baesong_idx from erp_store_balju_list_temp l
             where group_temp_idx = :group and jaje_qty <> 0 and baesong_idx is not null
               and not (:by_calendar and exists (select from edm_balju_jaje b
                                                 where b.franchise_idx = l.franchise_idx and b.jaje_code = l.jaje_code)))",
                                              {{"group", entry.group}, {"by_calendar", IsClientEOrTest()}})) {
        const auto day = GetCourseShipDate(entry.store, line.text("baesong_idx"), entry.givenCenter);
        if (!day) return false;
        entry.courseDays[line.text("baesong_idx")] = day->date();
    }
    return true;
}

// Of the lines being entered; without a centre of all.
static db::Decimal GetCenterOrderTotal(const QString& group, const QString& center = {})
{
    return tenant()
        .query(R"(select sum(total_sum) as total from erp_store_balju_list_temp
                             where group_temp_idx = :group and (center_code = :center or :center is null))",
               {{"group", group}, {"center", center}})
        .first()
        .decimal("total");
}

// What the store owes and has ordered beyond its limit.
static db::Decimal GetStoreCreditCheckMoney(const QString& store)
{
    return tenant()
        .query(R"(select sum(receivables + open_orders - credit_limit * is_checked::integer) as money
                             from store_credit(:store, null, null))",
               {{"store", store}})
        .first()
        .decimal("money");
}

db::Decimal creditTakenBy(const Entry& entry)
{
    return GetCenterOrderTotal(entry.group, GetFranchiseCenterIdx());
}

// What the store owes and has ordered, with this order, stays within its limit.
static bool isWithinCredit(const Entry& entry)
{
    const auto credit = GetStoreCreditStatus(entry.store, entry.voucher);
    if (!credit || !credit->isChecked || IsUnlimitedCreditClient() || IsCenterOrderFranchise()) return true;
    const db::Decimal total = creditTakenBy(entry);
    return credit->available >= total || (total.isZero() && IsClientGroupD());
}

bool submitsItself(const Entry& entry)
{
    return GetStoreCreditCheckMoney(entry.store) + GetCenterOrderTotal(entry.group) <= 0;
}

// One chain has a calendar of holidays, and days on which each kind of order can be shipped.
static bool isShipDayOpen(const Entry& entry)
{
    if (!CheckHolidayOrder(entry.shipDay)) return false;
    const QString first = GetOrderOutgoingDate(entry.store, entry.orderKind);
    if (first.isEmpty()) {
        ShowMsg("출고일을 확인할 수 없습니다.");
    } else if (entry.shipDay.toString(Qt::ISODate) < first) {
        ShowMsg("접수시간이 경과되었습니다.");
    } else {
        const QString notice =
            LookupFieldValue("select fn_balju_create_msg_check(:franchise, 'STOREBALJU', 'F', 'F')");
        if (!notice.trimmed().isEmpty()) ShowMsg(notice.trimmed());
        return true;
    }
    return false;
}

static bool isDeliveryOpen(const Entry& entry)
{
    return passes({{[&] { return deliveryOf(entry) == entry.delivery; }, "발주 등록 시간이 경과하였습니다."},
                   {[&] { return !IsCenterOrderFranchiseKey() || isShipDayOpen(entry); }}});
}

bool checkStoreOrder(const Entry& entry)
{
    if (!CountStoreBrandOptions(entry.store)) return false;
    if (!entry.isOrder()) return true;
    const Deadlines due = deadlinesOf(entry);
    return passes({{[&] { return !due.hasCourse || isCourseReceiving(entry); }, "접수시간이 경과되었습니다."},
                   {[&] { return due.areCalendarsOpen && isInOrderWindow(entry); }, "접수시간이 아닙니다"},
                   {[&] { return isWithinCredit(entry); }, "여신한도를 초과하였습니다."},
                   {[&] { return isDeliveryOpen(entry); }}});
}

bool checkTouchOrder(const Entry& entry, bool isCreditShown)
{
    const QString hint = isCreditShown ? "" : "\r여신 정보를 활성화 후 확인해주세요.";
    const Deadlines due = deadlinesOf(entry);
    return passes(
        {{[&] { return isWithinCredit(entry); }, "여신한도를 초과하였습니다." + hint},
         {[&] { return due.areCalendarsOpen && (!due.hasCourse || IsWithinSameOrderWindow(entry)); },
          entry.isNew ? "접수시간이 아닙니다." : "접수시간이 아닙니다"},
         {[&] { return CountStoreBrandOptions(entry.store); }},
         {[&] { return isDeliveryOpen(entry); }}});
}

} // namespace ordering::orders
