#include "ordering/orders/order_checks.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/order_dates.h"
#include "common/switches.h"
#include "common/vouchers.h"
#include "platform/ui/message.h"

namespace ordering {

bool isEditable(const Entry& entry)
{
    if (entry.isNew) {
        if (!IsStoreLogin() || !IsOrderAllowedCheckClient()) return true;
        if (LookupFieldValue("select fn_balju_able_check(:store)", {{"store", entry.store}}) == "Y")
            return true;
        ShowMsg("접수시간이 경과되었습니다.");
        return false;
    }
    const QString state =
        readVoucherState({.table = "erp_store_balju", .code = entry.voucher, .key = "balju_idx"});
    const bool isSubmittedLater = IsExtendedOrderKindFranchise();
    if (IsStoreLogin()) return state == (isSubmittedLater ? "N" : "Y");
    return state == "Y" || (isSubmittedLater && state == "N");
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
    if (!hasOwnDeliveryDays(entry.store)) return {};
    return entry.isNew ? GetDeliveryBsCode(entry.store) : GetDeliveryCourseCode(entry.store);
}

static bool isInOrderWindow(const Entry& entry)
{
    if (!IsShipDayCheckedClient()) return true;
    return LookupFieldValue(
               "select chulgo_date::date from open_courses_of_store(:store, :center) limit 1",
               {{"store", entry.store}, {"center", IsClientB() ? entry.givenCenter : QString()}}) ==
           entry.shipDay.toString(Qt::ISODate);
}

// What the store owes and has ordered, with this order, stays within its limit.
static bool isWithinCredit(const Entry& entry)
{
    const db::Rows rows = readRows(
        R"(
        select w.total, e.yeosinhando - receivable(e.erp_store_idx, :center, sysdate() + interval '30 days')
               - coalesce((select sum(o.total_sum) from erp_store_balju o
                           where o.store_idx = e.erp_store_idx and o.jeonpyo_state = any(:open_states)
                             and o.balju_idx <> :voucher and (o.center_code = :center or :center is null)), 0) as rest
        from directory.edm_store_erp e
        cross join (select coalesce(sum(total_sum), 0) as total from erp_store_balju_list_temp
                    where group_temp_idx = :group and (center_code = :center or :center is null)) w
        where e.erp_store_idx = :store and e.yeosin_enabled = 'Y')",
        {{"store", entry.store},
         {"group", entry.group},
         {"voucher", entry.voucher},
         {"center", GetFranchiseCenterIdx()},
         {"open_states", MisuConfirmTypeOption.is("TYPE_B") ? QStringList{"Y", "A"} : QStringList{"Y"}}});
    if (rows.isEmpty() || IsUnlimitedCreditClient() || IsCenterOrderFranchise()) return true;
    const db::Decimal total = rows.first().decimal("total");
    return rows.first().decimal("rest") >= total || (total.isZero() && IsClientGroupD());
}

// One chain has a calendar of holidays, and days on which each kind of order can be shipped.
static bool isShipDayOpen(const Entry& entry)
{
    const QString day = entry.shipDay.toString(Qt::ISODate);
    const QString holiday = LookupFieldValue("select fn_balju_holiday_check(:franchise, :day)",
                                             {{"franchise", GetFranchiseIdx()}, {"day", day}});
    const QString first = GetOrderOutgoingDate(entry.store, entry.orderKind);
    if (holiday != "정상") {
        ShowMsg("발주등록을 할 수 없습니다(" + holiday + ")");
    } else if (first.isEmpty()) {
        ShowMsg("출고일을 확인할 수 없습니다.");
    } else if (day < first) {
        ShowMsg("접수시간이 경과되었습니다.");
    } else {
        const QString notice =
            LookupFieldValue("select fn_balju_create_msg_check(:franchise, 'STOREBALJU', 'F', 'F')",
                             {{"franchise", GetFranchiseIdx()}});
        if (!notice.trimmed().isEmpty()) ShowMsg(notice.trimmed());
        return true;
    }
    return false;
}

bool checkStoreOrder(const Entry& entry)
{
    if (!CountStoreBrandOptions(entry.store)) return false;
    if (!isInOrderWindow(entry)) {
        ShowMsg("접수시간이 아닙니다");
    } else if (!isWithinCredit(entry)) {
        ShowMsg("여신한도를 초과하였습니다.");
    } else if (deliveryOf(entry) != entry.delivery) {
        ShowMsg("발주 등록 시간이 경과하였습니다.");
    } else {
        return !IsCenterOrderFranchiseKey() || isShipDayOpen(entry);
    }
    return false;
}

} // namespace ordering
