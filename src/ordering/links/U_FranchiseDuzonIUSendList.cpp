// The voucher rows of a month on their way into Douzone iU, and what they were made of.
#include "common/dm.h"
#include "common/switches.h"
#include "ordering/links/bookings.h"
#include "platform/ui/message.h"
#include "screen/reports/buttons.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

#include <QCoreApplication>
#include <QProgressDialog>

namespace ordering::links {

namespace {

// The columns of FI_ADOCU.
const QByteArrayList columns =
    QByteArray("ROW_ID NO_DOCU ROW_NO NO_DOLINE CD_COMPANY CD_WDEPT ID_WRITE CD_PC CD_DOCU DT_ACCT ST_DOCU "
               "NM_PUMM DT_WRITE NO_TAX TP_DRCR CD_ACCT AMT CD_PARTNER NM_PARTNER CD_MNGD1 NM_MNGD1 TP_JOB "
               "CLS_JOB NM_CEO NM_NOTE DT_START AM_TAXSTD AM_ADDTAX TP_TAX NO_COMPANY ST_TAX CD_BIZAREA "
               "MD_TAX1 AM_SUPPLY1 AM_TAX1 CD_MNGD2 NM_MNGD2 CD_MNGD3 NM_MNGD3 CD_MNGD4 NM_MNGD4 NM_MNGD5 "
               "NM_MNGD6 NM_MNGD7 JEONJASEND15_YN")
        .split(' ');
const QByteArrayList integers{"ROW_NO", "NO_DOLINE"},
    numbers{"AMT", "AM_TAXSTD", "AM_ADDTAX", "AM_SUPPLY1", "AM_TAX1", "NM_MNGD5", "NM_MNGD6"};

QByteArray sourceOf(const QByteArray& column)
{
    return column == "CD_BIZAREA" ? "dzn_bizarea" : "dzn_" + column.toLower();
}

void insert(AccountingConnection& accounting, const db::Row& row)
{
    QVariantList values;
    for (const QByteArray& column : columns) {
        const QByteArray source = sourceOf(column);
        values += integers.contains(column)  ? QVariant(row.integer(source))
                  : numbers.contains(column) ? QVariant(row.decimal(source).toDouble())
                  : row.isNull(source)       ? QVariant(QString("")) // not NULL
                                             : QVariant(row.text(source));
    }
    accounting.query("INSERT INTO FI_ADOCU (" + columns.join(",") + ") VALUES (" +
                         QByteArrayList(columns.size(), "?").join(",") + ")",
                     values);
}

// A transfer that was cut off between its two commits has left its rows there.
bool isBooked(AccountingConnection& accounting, const db::Row& row)
{
    const db::Rows booked =
        accounting.query("SELECT AMT FROM FI_ADOCU WHERE CD_COMPANY=? AND ROW_ID=? AND ROW_NO=?",
                         {row.text("dzn_cd_company"), row.text("dzn_row_id"), row.integer("dzn_row_no")});
    if (!booked.isEmpty() && booked.first().decimal("amt") != row.decimal("dzn_amt").rounded(4))
        throw AccountingError("더존에 금액이 다른 전표가 이미 있습니다.");
    return !booked.isEmpty();
}

void markSent(const db::Rows& rows)
{
    const db::Params sent{{"rows", asJson(rows)}};
    // A store whose figures were deleted starts anew: what still waits for it would be booked twice.
    const QString marked = tenant().value(R"(
        with marked as (
            update sim_fran_duzon_server s set send_yn = 'Y'
            from jsonb_populate_recordset(null::sim_fran_duzon_server, :rows::jsonb) r
            where (s.franchise_idx, s.year_month_date, s.store_idx) = (r.franchise_idx, r.year_month_date, r.store_idx)
              and s.dzn_row_id = r.dzn_row_id and s.dzn_row_no = r.dzn_row_no and s.dzn_amt is not distinct from r.dzn_amt
              and s.send_yn = 'N'
              and exists (select from elg_duzon_iu_data_log d
                          where (d.franchise_idx, d.year_month_date, d.store_idx)
                              = (s.franchise_idx, s.year_month_date, s.store_idx) for update)
            returning s.store_idx, s.dzn_row_id, s.dzn_row_no)
        select count(distinct (store_idx, dzn_row_id, dzn_row_no)) from marked)",
                                          sent);
    if (marked.toInt() != rows.size())
        throw db::Error("다른 사용자가 이미 전송했거나 자료가 변경되었습니다. 갱신 후 다시 시도해주십시오.");
    tenant().exec(R"(
        update elg_duzon_iu_data_log set send_yn = 'Y'
        where (franchise_idx, year_month_date, store_idx) in (
            select franchise_idx, year_month_date, store_idx
            from jsonb_populate_recordset(null::sim_fran_duzon_server, :rows::jsonb) where dzn_row_no = 1))",
                  sent);
}

void transfer(AccountingConnection& accounting, const db::Rows& rows, bool isSimulated, QWidget* owner)
{
    QProgressDialog progress("잠시만 기다리세요.", {}, 0, rows.size() + 1, owner);
    progress.setWindowTitle("더존 전송");
    progress.show();
    // No input from here on: nobody closes anything.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);

    accounting.begin();
    db::Transaction transaction(tenant());
    tenant().exec("call lock_duzon_iu(:franchise)");
    markSent(rows);
    for (const db::Row& row : rows) {
        try {
            if (!isSimulated && !isBooked(accounting, row)) insert(accounting, row);
        } catch (const AccountingError& error) {
            throw AccountingError(
                QString("%1 (%2): %3").arg(row.text("dzn_nm_partner"), row.text("dzn_row_id"), error.what()));
        }
        progress.setValue(row.index() + 1);
    }
    // Stores that this user doesn't look after may still wait.
    tenant().exec(R"(
        update elg_duzon_iu_log l set send_yn = 'Y', resend_count = 0, version_no = :version
        where franchise_idx = :franchise and year_month_date = :month
          and not exists (select from sim_fran_duzon_server s
                          where s.franchise_idx = l.franchise_idx and s.year_month_date = l.year_month_date and s.send_yn = 'N'))",
                  {{"version", bookingVersion}, {"month", rows.first().text("year_month_date")}});
    accounting.commit();
    transaction.commit();
}

void send(ReportScreen& screen, const AccountingServer& server, bool& isSent)
{
    const db::Rows rows = screen.grid().model().rows();
    if (rows.isEmpty() || !IsServerConnected()) return;
    bool isConnected = false;
    try {
        AccountingConnection accounting(server);
        isConnected = true;
        transfer(accounting, rows, screen.valueOf("simulation") == "t", &screen);
    } catch (const std::runtime_error& error) {
        return ShowFailure(isConnected ? "전송 오류:%1" : "더존 서버 연결 오류:%1", error);
    }
    isSent = true;
    screen.updateActions();
    screen.grid().goTo(0);
    ShowMsg("더존 전송 작업에 성공하였습니다.");
}

void show(QWidget* owner, const QString& month, List list, const Action& action,
          const QList<MakeFilter>& filters = {})
{
    list.excel = "더존전송_(%today%)";
    list.sheet = "%today%";
    list.excelToReport = true;
    const Report report{
        .name = "TfmFranchiseDuzonIUSendList",
        .title = "더존 IU 본사 전송 상세내역",
        .filters = filters,
        .lists = {list},
        .actions = {exportButton("BtnExcel", "엑셀출력"), action},
        .given = {{"month", month}},
        .search = "갱신",
        .fillsAtOnce = true,
    };
    ReportDialog(report, owner).exec();
}

} // namespace

void showWaitingBookings(QWidget* owner, const QString& month, const AccountingServer& server)
{
    grid::Columns shown{{"year_month_date", "YEAR_MONTH_DATE"}, {"store_idx", "STORE_IDX"}};
    for (const QByteArray& column : columns) {
        const grid::Format format =
            numbers.contains(column) || integers.contains(column) ? grid::Money : grid::Text;
        const int width =
            column == "NM_PUMM" || column == "NM_NOTE" ? 200 : std::max(100, int(column.size()) * 9 + 12);
        shown += grid::Column(sourceOf(column), column, format.wide(width));
    }
    QList<MakeFilter> filters;
    if (IsMaintenanceMode())
        filters += filter::flag("simulation", "OptionSimulation", "타른 테스트 시뮬레이션", true);
    bool isSent = false;
    const Action sendOnce{.name = "BtnDuzonSend",
                          .caption = "더존 전송",
                          .run = [&](ReportScreen& screen) { send(screen, server, isSent); },
                          .enabled = [&](ReportScreen&) { return !isSent; }};
    show(owner, month,
         {.name = "DBAdvGrid1",
          .columns = shown,
          .statement = R"(
              select v.* from sim_fran_duzon_server v
              join elg_duzon_iu_data_log d using (franchise_idx, year_month_date, store_idx)
              join store_scope(:user, for_vouchers => true) s using (store_idx)
              where v.franchise_idx = :franchise and v.year_month_date = :month and v.send_yn = 'N'
              order by dzn_row_id, dzn_row_no)",
          .fixedOrder = true},
         sendOnce, filters);
}

void showBookedStores(QWidget* owner, const QString& month)
{
    using grid::Centre;
    show(owner, month,
         {.name = "DBAdvGrid1",
          .columns = grid::Columns{bookingState("상태"),
                                   {"year_month_date", "일자", Centre.wide(70)},
                                   {"store_nm", "매장명", grid::Text.wide(150)},
                                   {"dzn_code_company", "더존코드", Centre}} +
                     bookingFigures(grid::Sum),
          .statement = R"(
              select d.*, s.store_nm from elg_duzon_iu_data_log d join store_scope(:user, for_vouchers => true) s using (store_idx)
              where d.franchise_idx = :franchise and d.year_month_date = :month order by s.store_nm)",
          .key = {"store_idx"},
          .remove = Removal{.statement = R"(
                                delete from elg_duzon_iu_data_log
                                where franchise_idx = :franchise and year_month_date = :year_month_date and store_idx = :store_idx)",
                            .question = "선택하신 자료는 ( %year_month_date% : %store_nm% ) 입니다.\n"
                                        "삭제 전에 더존에 대상 데이터가 없거나\n또는 존재시 삭제를 "
                                        "선행해주십시오.\n\n삭제하시겠습니까?",
                            .failed = "삭제 작업에 실패하였습니다:%1"}},
         removeRows("BtnDelete"));
}

} // namespace ordering::links
