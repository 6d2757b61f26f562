#include "ordering/orders/order_entry.h"

#include "common/dm.h"
#include "common/lists.h"
#include "common/login.h"
#include "common/options.h"
#include "common/order_dates.h"
#include "common/switches.h"
#include "common/vouchers.h"

namespace ordering {

void loadLines(const Entry& entry)
{
    const bool isCopy = !entry.copied.isEmpty();
    if (entry.isNew && !isCopy) return;
    db::Transaction transaction(tenant());
    tenant().exec(R"(
        insert into erp_store_balju_list_temp
            (group_temp_idx, db_state, change_yn, deleting_yn, create_seq, balju_list_idx, balju_idx, jaje_code,
             unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum,
             center_code, baesong_idx, franchise_idx, release_weight)
        select :group, case when :copy then 'INSERT' else 'UPDATE' end, case when :copy then 'Y' else 'N' end, 'N',
               case when :copy then 1 else 0 end,
               case when :copy then sql_get_seq('I', 'ERPSTOREBALJULIST', 5) else l.balju_list_idx end, :voucher,
               l.jaje_code, l.unit_gubun, l.unit_qty, l.jaje_qty, l.release_price, l.tax_sw, l.buy_price1, l.buy_price2,
               l.money_sum, l.tax_sum, l.total_sum, o.center_code, coalesce(m.course_code, o.baesong_idx), :franchise,
               m.release_weight
        from erp_store_balju o
        join erp_store_balju_list l on l.balju_idx = o.balju_idx
        left join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
        where o.balju_idx = :source)",
                  {{"group", entry.group},
                   {"copy", isCopy},
                   {"voucher", entry.voucher},
                   {"source", isCopy ? entry.copied : entry.voucher},
                   {"franchise", GetFranchiseIdx()}});
    transaction.commit();
}

void clearLines(const QString& group)
{
    clearWorkTable("erp_store_balju_list_temp", "group_temp_idx", group);
}

bool insertOrders(const Entry& entry)
{
    const bool isByCenter = BaljuCenterOption.is("PART_CENTER"),
               isByCourse = BaljuJajeBaesongOption.is("PART_BAESONG");
    db::Transaction transaction(tenant());
    tenant().exec("call hold_royalties(:group)", {{"group", entry.group}});
    const qint64 lines = tenant().exec(
        R"(
        with line as (
            select l.*, s.center, s.course, c.gubun, c.jeonpyo_option,
                   coalesce(case when :by_calendar then own.chulgo_date
                                 when :by_course then (select w.chulgo_date::date
                                                       from open_courses(:franchise, s.course, :given_center, :now) w
                                                       limit 1) end, :ship_day) as ship_day
            from erp_store_balju_list_temp l
            join directory.edm_store_erp e on e.erp_store_idx = :store
            cross join lateral (
                select case when :by_center then l.center_code else e.erp_controlcenter_idx end,
                       case when :by_course then l.baesong_idx
                            when :largest_course then (select max(baesong_idx) from erp_store_balju_list_temp
                                                       where group_temp_idx = :group and deleting_yn = 'N')
                            else coalesce(:own_course, e.erp_baesongcourse_idx) end) s (center, course)
            cross join lateral (
                select :by_calendar and exists (select from edm_balju_jaje b
                                                where b.franchise_idx = :franchise and b.jaje_code = l.jaje_code)) b (is_own)
            cross join lateral (
                select case when is_own then l.jaje_code when :by_calendar then 'GROUP' end,
                       case when is_own then 'B' when :by_calendar then 'A' end) c (gubun, jeonpyo_option)
            left join open_material_days(:franchise, :now) own on own.jaje_code = l.jaje_code
            where l.group_temp_idx = :group and l.deleting_yn = 'N' and l.jaje_qty <> 0),
        voucher as materialized (
            select v.*, case no when 1 then :voucher else sql_get_seq('I', 'ERPSTOREBALJU', 5) end as key
            from (select center, course, gubun, jeonpyo_option, ship_day, sum(money_sum) as money_sum,
                         sum(tax_sum) as tax_sum, sum(total_sum) as total_sum,
                         row_number() over (order by jeonpyo_option, center, course, ship_day, gubun) as no
                  from line group by center, course, gubun, jeonpyo_option, ship_day) v),
        header as (
            insert into erp_store_balju
                (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, note, reg_id,
                 reg_date, upd_id, upd_date, center_code, baesong_idx, group_idx, gubun, jeonpyo_option, money_sum, tax_sum,
                 total_sum)
            select key, key, :store, :state, :kind, :ordered, ship_day, :note, :user, sysdate(), :user, sysdate(), center,
                   course, :group, gubun, jeonpyo_option, money_sum, tax_sum, total_sum
            from voucher)
        insert into erp_store_balju_list
            (balju_list_idx, balju_idx, jaje_code, jaje_qty, release_price, money_sum, tax_sum, total_sum, tax_sw,
             buy_price1, buy_price2, unit_gubun, unit_qty)
        select l.balju_list_idx, v.key, l.jaje_code, l.jaje_qty, l.release_price, l.money_sum, l.tax_sum, l.total_sum,
               l.tax_sw, l.buy_price1, l.buy_price2, l.unit_gubun, l.unit_qty
        from line l
        join voucher v on (v.center, v.course, v.gubun, v.ship_day)
                          is not distinct from (l.center, l.course, l.gubun, l.ship_day))",
        {{"group", entry.group},
         {"voucher", entry.voucher},
         {"store", entry.store},
         {"state", entry.state},
         {"kind", entry.orderKind},
         {"note", entry.note},
         {"ordered", entry.ordered},
         {"ship_day", entry.shipDay},
         {"now", entry.opened},
         {"user", GetLoginUserIdx()},
         {"franchise", GetFranchiseIdx()},
         {"by_center", isByCenter},
         {"by_course", isByCourse},
         {"by_calendar", IsClientEOrTest()},
         {"largest_course", isByCenter && (IsClientB() || IsClientEOrTest())},
         {"own_course", hasOwnDeliveryDays(entry.store) ? GetDeliveryCourseCode(entry.store) : QString()},
         {"given_center", IsClientB() ? entry.givenCenter : QString()}});
    tenant().exec("call tie_royalties(:group, :user)", {{"group", entry.group}, {"user", GetLoginUserIdx()}});
    transaction.commit();
    return lines > 0;
}

// Takes hold of the order as the user saw it, and only then.
static bool updateHeader(const Entry& entry)
{
    const Voucher voucher{.table = "erp_store_balju", .code = entry.voucher, .key = "balju_idx"};
    return moveVoucher(voucher, entry.state, entry.state) &&
           tenant().exec(R"(
        update erp_store_balju set balju_date = :ordered, chulgo_date = :ship_day, group_idx = :group
        where balju_idx = :voucher and group_idx is not distinct from :saved_group)",
                         {{"ordered", entry.ordered},
                          {"ship_day", entry.shipDay},
                          {"group", entry.group},
                          {"voucher", entry.voucher},
                          {"saved_group", entry.savedGroup}}) > 0;
}

bool updateOrderDates(const Entry& entry)
{
    db::Transaction transaction(tenant());
    if (!updateHeader(entry)) return false;
    transaction.commit();
    return true;
}

bool updateOrder(const Entry& entry)
{
    const db::Param voucher{"voucher", entry.voucher};
    db::Transaction transaction(tenant());
    if (!updateHeader(entry)) return false;
    tenant().exec("delete from erp_store_balju_list where balju_idx = :voucher", {voucher});
    tenant().exec(R"(
        insert into erp_store_balju_list
            (balju_list_idx, balju_idx, jaje_code, jaje_qty, release_price, money_sum, tax_sum, total_sum, tax_sw,
             buy_price1, buy_price2, unit_gubun, unit_qty)
        select balju_list_idx, :voucher, jaje_code, jaje_qty, release_price, money_sum, tax_sum, total_sum, tax_sw,
               buy_price1, buy_price2, unit_gubun, unit_qty
        from erp_store_balju_list_temp
        where group_temp_idx = :group and deleting_yn = 'N' and (jaje_qty <> 0 or :keeps_empty))",
                  {voucher, {"group", entry.group}, {"keeps_empty", IsEmptyLineClient()}});
    tenant().exec(R"(
        update erp_store_balju
        set jeonpyo_kind = :kind, note = :note, money_sum = s.money, tax_sum = s.tax, total_sum = s.total
        from (select coalesce(sum(money_sum), 0) as money, coalesce(sum(tax_sum), 0) as tax,
                     coalesce(sum(total_sum), 0) as total
              from erp_store_balju_list where balju_idx = :voucher) s
        where balju_idx = :voucher)",
                  {voucher, {"kind", entry.orderKind}, {"note", entry.note}});
    transaction.commit();
    return true;
}

static void note(const QByteArray& statement, const db::Params& params)
{
    try {
        if (!tenant().isOpen()) return;
        db::Transaction transaction(tenant());
        tenant().exec(statement, params);
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("history of order entry: %s", error.what());
    }
}

EntryHistory::EntryHistory(const Entry& entry, const QString& form) : group_(entry.group), form_(form)
{
    note(R"(
        insert into elg_store_balju
            (franchise_idx, start_date, fran_or_store, store_idx, group_temp_idx, erp_version, computer_name, ip_address,
             login_idx, user_idx, form_name, db_mode)
        values (:franchise, sysdate(), :kind, :store, :group, :version, :computer, :address, :login, :user, :form, :mode))",
         {{"franchise", GetFranchiseIdx()},
          {"kind", IsStoreLogin() ? "2" : "1"},
          {"store", IsStoreLogin() ? GetStoreIdx() : QString()},
          {"group", group_},
          {"version", GetAppVersion()},
          {"computer", GetComputerName()},
          {"address", GetLocalIpAddress()},
          {"login", TByteLogin::instance().DBIndex},
          {"user", GetLoginUserIdx()},
          {"form", form_},
          {"mode", entry.isNew ? "INSERT" : "UPDATE"}});
}

EntryHistory::~EntryHistory()
{
    note(R"(
        update elg_store_balju set end_date = sysdate()
        where user_idx = :user and group_temp_idx = :group and form_name = :form)",
         {{"user", GetLoginUserIdx()}, {"group", group_}, {"form", form_}});
}

} // namespace ordering
