#include "ordering/orders/entry/order_entry.h"

#include "common/dm.h"
#include "common/lists.h"
#include "common/login.h"
#include "common/options.h"
#include "common/ordering/order_dates.h"
#include "common/ordering/order_kinds.h"
#include "common/switches.h"

namespace ordering::orders {

const KindTraits& traitsOf(EntryKind kind)
{
    static const KindTraits traits[]{{"발주", "erp_store_balju", "erp_store_balju_list"},
                                     {"반품", "erp_store_banpum", "erp_store_banpum_list"},
                                     {"폐기", "erp_store_disuse", "erp_store_disuse_list"}};
    return traits[int(kind) - 1];
}

Choices statesOf(EntryKind kind)
{
    if (kind == EntryKind::Order) return IsStoreLogin() ? storeOrderStateChoices() : orderStateChoices();
    const QString& word = traitsOf(kind).word;
    return {{"N", word + "준비중"}, {"Y", word + "등록"}, {"A", word + "확정"}};
}

static db::Params tablesOf(const Entry& entry)
{
    const KindTraits& traits = traitsOf(entry.kind);
    return {{"headers", db::Name(traits.headers)}, {"lines", db::Name(traits.lines)}};
}

// Only orders have a course, only the others reasons: both are looked up by name.
void loadLines(const Entry& entry)
{
    const bool isCopy = !entry.copied.isEmpty();
    if (entry.isNew && !isCopy) return;
    db::Transaction transaction(tenant());
    tenant().exec(R"(
        insert into erp_store_balju_list_temp
            (group_temp_idx, db_state, change_yn, deleting_yn, create_seq, balju_list_idx, balju_idx, jaje_code,
             unit_gubun, unit_qty, jaje_qty, release_price, tax_sw, buy_price1, buy_price2, money_sum, tax_sum, total_sum,
             center_code, baesong_idx, franchise_idx, release_weight, minor_cd, minor_nm)
        select :group, case when :copy then 'INSERT' else 'UPDATE' end, case when :copy then 'Y' else 'N' end, 'N',
               case when :copy then 1 else 0 end,
               case when :copy then sql_get_seq('I', 'ERPSTOREBALJULIST', 5) else l.balju_list_idx end, :voucher,
               l.jaje_code, l.unit_gubun, l.unit_qty, l.jaje_qty, l.release_price, l.tax_sw, l.buy_price1, l.buy_price2,
               l.money_sum, l.tax_sum, l.total_sum, case when :copy then way.center else o.center_code end,
               case when :copy then way.course else coalesce(m.course_code, to_jsonb(o) ->> 'baesong_idx') end,
               :franchise, m.release_weight, to_jsonb(l) ->> 'minor_cd', r.minor_nm
        from :headers o
        join :lines l on l.balju_idx = o.balju_idx
        left join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
        cross join way_to_store(m, :store, :course_center) way
        left join erp_store_banpum_reason_link r on r.franchise_idx = :franchise and r.minor_cd = to_jsonb(l) ->> 'minor_cd'
        where o.balju_idx = :source)",
                  tablesOf(entry) + db::Params{{"group", entry.group},
                                               {"copy", isCopy},
                                               {"store", entry.store},
                                               {"course_center", centerOfCourses(entry.givenCenter)},
                                               {"voucher", entry.voucher},
                                               {"source", isCopy ? entry.copied : entry.voucher}});
    transaction.commit();
}

// What the header of a new voucher is told.
static db::Params headerOf(const Entry& entry)
{
    return {{"group", entry.group},     {"voucher", entry.voucher}, {"store", entry.store},
            {"state", entry.state},     {"kind", entry.orderKind},  {"note", entry.note},
            {"ordered", entry.ordered}, {"ship_day", entry.shipDay}};
}

static bool insertOrders(const Entry& entry)
{
    const bool isByCenter = BaljuCenterOption.is("PART_CENTER"),
               isByCourse = BaljuJajeBaesongOption.is("PART_BAESONG");
    const bool takesLargestCourse = isByCenter && (IsClientB() || (IsClientEOrTest() && !entry.isByTouch));
    QStringList courseDays;
    for (const QDate day : entry.courseDays)
        courseDays += day.toString(Qt::ISODate);
    db::Transaction transaction(tenant());
    tenant().exec("call hold_royalties(:group)", {{"group", entry.group}});
    const qint64 lines = tenant().exec(
        R"(
        with placed as (
            select l.*, case when :by_center then l.center_code end as center,
                   e.erp_baesongcourse_idx as store_course, c.gubun, c.jeonpyo_option,
                   coalesce(case when :by_calendar then own.chulgo_date else course.day end, :ship_day) as ship_day
            from erp_store_balju_list_temp l
            join directory.edm_store_erp e on e.erp_store_idx = :store
            cross join lateral (
                select :by_calendar and exists (select from edm_balju_jaje b
                                                where b.franchise_idx = :franchise and b.jaje_code = l.jaje_code)) b (is_own)
            cross join lateral (
                select case when is_own then l.jaje_code when :by_calendar then 'GROUP' end,
                       case when is_own then 'B' when :by_calendar then 'A' end) c (gubun, jeonpyo_option)
            left join open_material_days(:franchise, :now) own on own.jaje_code = l.jaje_code
            left join unnest(:courses::text[], :course_days::date[]) course (code, day) on course.code = l.baesong_idx
            where l.group_temp_idx = :group and l.deleting_yn = 'N' and l.jaje_qty <> 0),
        line as (
            select *, coalesce(case when :by_course then baesong_idx
                                    when :largest_course then max(baesong_idx) over (partition by center, gubun, ship_day)
                               end, store_course) as course
            from placed),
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
            select key, key, :store, :state, :kind, :ordered, ship_day, :note, :user, sysdate(), :user, sysdate(),
                   shipping_center(:store, center), course, :group, gubun, jeonpyo_option, money_sum, tax_sum, total_sum
            from voucher)
        insert into erp_store_balju_list
            (balju_list_idx, balju_idx, jaje_code, jaje_qty, release_price, money_sum, tax_sum, total_sum, tax_sw,
             buy_price1, buy_price2, unit_gubun, unit_qty)
        select l.balju_list_idx, v.key, l.jaje_code, l.jaje_qty, l.release_price, l.money_sum, l.tax_sum, l.total_sum,
               l.tax_sw, l.buy_price1, l.buy_price2, l.unit_gubun, l.unit_qty
        from line l
        join voucher v on (v.center, v.course, v.gubun, v.ship_day)
                          is not distinct from (l.center, l.course, l.gubun, l.ship_day))",
        headerOf(entry) + db::Params{{"now", entry.opened},
                                     {"by_center", isByCenter},
                                     {"by_course", isByCourse},
                                     {"by_calendar", IsClientEOrTest()},
                                     {"largest_course", takesLargestCourse},
                                     {"courses", QStringList(entry.courseDays.keys())},
                                     {"course_days", courseDays}});
    tenant().exec("call tie_royalties(:group, :user)", {{"group", entry.group}});
    transaction.commit();
    return lines > 0;
}

// Returns and disposals: one for each centre at most.
static bool insertReturns(const Entry& entry)
{
    db::Transaction transaction(tenant());
    const qint64 lines = tenant().exec(
        R"(
        with line as (
            select l.*, case when :by_center then l.center_code end as center
            from erp_store_balju_list_temp l
            where l.group_temp_idx = :group and l.deleting_yn = 'N' and l.jaje_qty <> 0),
        voucher as materialized (
            select v.*, case no when 1 then :voucher else sql_get_seq('I', 'ERPSTOREBALJU', 5) end as key
            from (select center, sum(money_sum) as money_sum, sum(tax_sum) as tax_sum, sum(total_sum) as total_sum,
                         row_number() over (order by center) as no
                  from line group by center) v),
        header as (
            insert into :headers
                (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date, note, reg_id,
                 reg_date, upd_id, upd_date, center_code, group_idx, money_sum, tax_sum, total_sum)
            select key, key, :store, :state, :kind, :ordered, :ship_day, :note, :user, sysdate(), :user, sysdate(),
                   shipping_center(:store, center), :group, money_sum, tax_sum, total_sum
            from voucher)
        insert into :lines
            (balju_list_idx, balju_idx, jaje_code, jaje_qty, release_price, money_sum, tax_sum, total_sum, tax_sw,
             buy_price1, buy_price2, unit_gubun, unit_qty, minor_cd)
        select l.balju_list_idx, v.key, l.jaje_code, l.jaje_qty, l.release_price, l.money_sum, l.tax_sum, l.total_sum,
               l.tax_sw, l.buy_price1, l.buy_price2, l.unit_gubun, l.unit_qty, l.minor_cd
        from line l join voucher v on v.center is not distinct from l.center)",
        headerOf(entry) + tablesOf(entry) + db::Params{{"by_center", BaljuCenterOption.is("PART_CENTER")}});
    transaction.commit();
    return lines > 0;
}

bool insertVouchers(const Entry& entry)
{
    return entry.isOrder() ? insertOrders(entry) : insertReturns(entry);
}

// Takes hold of the voucher as the user saw it, and only then.
static bool updateHeader(const Entry& entry)
{
    return moveVoucher(entry.stored(), entry.state, entry.state) &&
           tenant().exec(R"(
        update :headers set balju_date = :ordered, chulgo_date = :ship_day, group_idx = :group
        where balju_idx = :voucher and group_idx is not distinct from :saved_group)",
                         {{"headers", db::Name(entry.stored().table)},
                          {"ordered", entry.ordered},
                          {"ship_day", entry.shipDay},
                          {"group", entry.group},
                          {"voucher", entry.voucher},
                          {"saved_group", entry.saved->text("group_idx")}}) > 0;
}

bool updateVoucherDates(const Entry& entry)
{
    db::Transaction transaction(tenant());
    if (!updateHeader(entry)) return false;
    transaction.commit();
    return true;
}

bool updateVoucher(const Entry& entry)
{
    const db::Param voucher{"voucher", entry.voucher}, lines{"lines", db::Name(traitsOf(entry.kind).lines)};
    db::Transaction transaction(tenant());
    if (!updateHeader(entry)) return false;
    // Also what the user has deleted has its work row: without any, these are not the rows that were opened.
    const qint64 replaced = tenant().exec(R"(
        delete from :lines l using erp_store_balju_list_temp w
        where l.balju_idx = :voucher and w.group_temp_idx = :group and w.balju_list_idx = l.balju_list_idx)",
                                          {lines, voucher, {"group", entry.group}});
    if (replaced == 0 &&
        tenant().value("select count(*) from :lines where balju_idx = :voucher", {lines, voucher}) != "0")
        return false;
    // A line takes those columns of its work row that its table has.
    tenant().exec(R"(
        insert into :lines
        select l.* from erp_store_balju_list_temp w, jsonb_populate_record(cast(null as :lines), to_jsonb(w)) l
        where w.group_temp_idx = :group and w.deleting_yn = 'N' and (w.jaje_qty <> 0 or :keeps_empty))",
                  {lines, {"group", entry.group}, {"keeps_empty", entry.isOrder() && IsEmptyLineClient()}});
    tenant().exec(R"(
        update :headers
        set jeonpyo_kind = :kind, note = :note, money_sum = s.money, tax_sum = s.tax, total_sum = s.total
        from (select coalesce(sum(money_sum), 0) as money, coalesce(sum(tax_sum), 0) as tax,
                     coalesce(sum(total_sum), 0) as total
              from :lines where balju_idx = :voucher) s
        where balju_idx = :voucher)",
                  tablesOf(entry) + db::Params{voucher, {"kind", entry.orderKind}, {"note", entry.note}});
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
         {{"kind", IsStoreLogin() ? "2" : "1"},
          {"store", IsStoreLogin() ? GetStoreIdx() : QString()},
          {"group", group_},
          {"version", GetAppVersion()},
          {"computer", GetComputerName()},
          {"address", GetLocalIpAddress()},
          {"login", TByteLogin::instance().DBIndex},
          {"form", form_},
          {"mode", entry.isNew ? "INSERT" : "UPDATE"}});
}

EntryHistory::~EntryHistory()
{
    note(R"(
        update elg_store_balju set end_date = sysdate()
        where user_idx = :user and group_temp_idx = :group and form_name = :form)",
         {{"group", group_}, {"form", form_}});
}

} // namespace ordering::orders
