// A month's deliveries to the stores, to be booked in Douzone iU.
#include "common/choices.h"
#include "common/dm.h"
#include "common/lookups.h"
#include "ordering/links/bookings.h"
#include "ordering/links/screens.h"
#include "platform/ui/message.h"
#include "screen/reports/report_windows.h"
#include "screen/stored.h"
#include "subjects/filters.h"

using namespace ordering::links;
using grid::Centre;

grid::Columns ordering::links::bookingFigures(grid::Footer footer)
{
    const grid::Format count = grid::Count.wide(64), money = grid::Money.wide(90);
    return {{"v_cnt", "과세건수", count, footer},           {"v_money_sum", "과세공급가", money, footer},
            {"v_tax_sum", "과세부가세", money, footer},     {"v_total_sum", "과세합계금액", money, footer},
            {"nv_cnt", "면세건수", count, footer},          {"nv_money_sum", "면세공급가", money, footer},
            {"nv_total_sum", "면세합계금액", money, footer}};
}

grid::Column ordering::links::bookingState(const QString& caption, const QString& unprepared)
{
    return grid::Column("send_yn", caption, Centre.wide(64))
        .named({{"Y", "완료"}, {"N", "대기"}}, unprepared);
}

namespace {

struct Sending {
    QString label;
    bool isAddition = false;
};

// Nothing, after a message, when all of the month is booked.
std::optional<Sending> findSending(const db::Params& month)
{
    const auto readLog = [&] {
        return readRows(
            "select * from elg_duzon_iu_log where franchise_idx = :franchise and year_month_date = :month",
            month);
    };
    const db::Rows log = readLog();
    if (log.isEmpty()) return Sending{"전송"};
    const QString prepared = grid::Moment.text(log.first().text("create_date"));
    if (log.first().text("send_yn") == "N") {
        ShowMsg(prepared + " 미전송 이력이 존재합니다.");
        return Sending{"재전송"};
    }
    if (!log.first().isYes("send_yn")) return {};
    const bool hasAdditions =
        inTransaction("더존 추가확인 작업에 실패하였습니다.",
                      [&] { tenant().exec("call sp_fran_duzon_iu_data_add(:franchise, :month)", month); }) &&
        readLog().first().integer("resend_count") > 0;
    ShowMsg(prepared + (hasAdditions ? " 추가 전송 이력이 존재합니다." : " 전송 이력이 존재합니다."));
    return hasAdditions ? std::optional(Sending{"추가전송", true}) : std::nullopt;
}

// Nothing, unless stores have no code there: a new store's month would be missing in the books.
QString whatIsLeftOut(const db::Params& month)
{
    return tenant().value(R"(
        select concat('매장코드가 없는 ', min(store_nm), case when count(*) > 1 then format(' 외 %s곳', count(*) - 1) end,
                      '의 출고는 전송되지 않습니다.')
        from duzon_iu_month(:franchise, :month) join store_scope(:user, for_vouchers => true) using (store_idx)
        where store_idx not in (select dzn_store_idx from erp_duzon_iu_store)
        having count(*) > 0)",
                          month);
}

// Nobody looks at a month again that is booked, and an order that moved to this one would be booked in both.
QString whatWaitsElsewhere(const db::Params& month)
{
    return tenant().value(R"(
        select concat(string_agg(year_month_date, ', ' order by year_month_date), '에 전송되지 않은 내역이 있습니다.')
        from elg_duzon_iu_log
        where franchise_idx = :franchise and year_month_date < :month
          and year_month_date >= to_char(to_date(:month, 'YYYY-MM') - interval '3 months', 'YYYY-MM')
          and exists (select from duzon_iu_unsent(:franchise, year_month_date)
                      join store_scope(:user, for_vouchers => true) using (store_idx))
        having count(*) > 0)",
                          month);
}

void sendMonth(ReportScreen& screen)
{
    const db::Rows& listed = screen.grid().model().rows();
    if (listed.isEmpty() || !IsServerConnected()) return;
    const QString month = listed.first().text("year_month_date");
    const db::Params key{{"month", month}};
    try {
        const auto server = readBookingServer();
        const auto sending = server ? findSending(key) : std::nullopt;
        if (!sending) return;
        QStringList question{whatIsLeftOut(key), whatWaitsElsewhere(key),
                             sending->label + " 작업을 진행하겠습니까?"};
        question.removeAll("");
        if (!agrees(question.join('\r'))) return;
        const auto prepare = [&] {
            if (!sending->isAddition)
                tenant().exec("call sp_fran_duzon_iu_data_gen(:franchise, :month, :version, :user)",
                              key + db::Params{{"version", bookingVersion}});
            tenant().exec("call sp_fran_duzon_in_date_sim(:franchise, :month, false)", key);
        };
        if (inTransaction("생성작업에 실패하였습니다:%1", prepare))
            showWaitingBookings(&screen, month, *server);
    } catch (const db::Error& error) {
        ShowFailure("환경설정을 확인해주십시오.", error);
    }
}

void showHistory(ReportScreen& owner)
{
    grid::Columns figures = bookingFigures(grid::Sum);
    figures.removeIf([](const grid::Column& column) { return column.field == "nv_money_sum"; });
    const auto showDetails = [](ReportScreen& screen) {
        const auto row = screen.rowWanted();
        if (!row) return;
        showBookedStores(&screen, row->text("year_month_date"));
        screen.refresh();
    };
    const Report report{
        .name = "TfmFranchiseDuzonIUSendHis",
        .title = "더존 전송 이력",
        .filters = {filter::period({.firstDay = 1 - QDate::currentDate().dayOfYear()})},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = grid::Columns{bookingState("전송상태"),
                                     {"year_month_date", "발행일자", Centre.wide(70)},
                                     {"create_date", "작업일자", grid::Moment},
                                     {"us_name", "작업자", Centre},
                                     {"version_no", "버전", grid::Count}} +
                       figures,
            .statement = R"(
                select coalesce(l.send_yn, 'N') as send_yn, l.year_month_date, l.create_date, u.us_name, l.version_no, d.*
                from elg_duzon_iu_log l
                join directory.erp_user u on u.us_idx = l.reg_user
                cross join lateral (
                    select sum(v_cnt) as v_cnt, sum(v_money_sum) as v_money_sum, sum(v_tax_sum) as v_tax_sum,
                           sum(v_total_sum) as v_total_sum, sum(nv_cnt) as nv_cnt, sum(nv_total_sum) as nv_total_sum
                    from elg_duzon_iu_data_log d
                    where d.franchise_idx = l.franchise_idx and d.year_month_date = l.year_month_date) d
                where l.franchise_idx = :franchise
                  and l.year_month_date between to_char(:from::date, 'YYYY-MM') and to_char(:to::date, 'YYYY-MM')
                order by l.year_month_date desc)",
            .key = {"year_month_date"},
        }},
        .actions = {{"BtnDetail", "상세내역", showDetails}},
        .search = "갱신",
        .fillsAtOnce = true,
    };
    ReportDialog(report, &owner).exec();
}

Choices yearsWithOrders()
{
    const int ofLastMonth = QDate::currentDate().addMonths(-1).year(),
              first =
                  LookupFieldValue("select extract(year from min(chulgo_date)) from erp_store_balju").toInt();
    return yearChoices(first > 0 ? std::min(first, ofLastMonth) : ofLastMonth, true);
}

} // namespace

void ShowFranchiseDuzonIUForm()
{
    showReport({
        .name = "TfmFranchiseDuzonIU",
        .title = "더존 IU 관리",
        .filters = {filter::month({.firstMonth = -1, .years = yearsWithOrders(), .namesMonths = true})},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = grid::Columns{bookingState("상태", "미정"),
                                     {"year_month_date", "일자", Centre.wide(70)},
                                     {"store_nm", "매장명", grid::Text.wide(160)},
                                     {"dzn_duzon_iu_code", "더존코드", Centre}} +
                       bookingFigures(grid::NoFooter),
            .statement = R"(
                select case when d.send_yn = 'Y' and s.store_idx in (
                                select store_idx from duzon_iu_unsent(:franchise, to_char(:from::date, 'YYYY-MM')))
                            then 'N' else coalesce(d.send_yn, '-') end as send_yn,
                       to_char(:from::date, 'YYYY-MM') as year_month_date, s.store_nm,
                       z.dzn_duzon_iu_code, m.*
                from duzon_iu_month(:franchise, to_char(:from::date, 'YYYY-MM')) m
                join store_scope(:user, for_vouchers => true) s on s.store_idx = m.store_idx
                join erp_duzon_iu_store z on z.dzn_store_idx = m.store_idx
                left join elg_duzon_iu_data_log d
                    on d.franchise_idx = :franchise and d.year_month_date = to_char(:from::date, 'YYYY-MM') and d.store_idx = m.store_idx
                order by s.store_nm)",
            .key = {"store_idx"},
            .excel = "더존전송_(%today%)",
            .sheet = "%today%",
            .excelToReport = true,
        }},
        .actions = {{"BtnSetup", "환경설정", [](ReportScreen&) { showBookingSettings(); }},
                    {"BtnStoreLink", "매장코드 설정",
                     [](ReportScreen& screen) { showBookingStores(&screen); }},
                    {"BtnSendHistory", "전송이력", showHistory}},
        .tools = Tool::New | Tool::Refresh | Tool::Excel,
        .commands = {{Tool::New, sendMonth}},
    });
}
