// What became of the messages of one kind, and those that can still be taken back.
#include "common/choices.h"
#include "common/dm.h"
#include "customers/dialogs.h"
#include "customers/histories.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "subjects/filters.h"

namespace customers {

namespace {

using namespace grid;

// `:log` is a month's log or the queue. Codes are numbers for SMS: '6' and '06' are one.
const char* const shortMessages = R"(
    select row_number() over (order by tr_senddate, tr_phone) as no, tr_senddate as sent, tr_phone as phone,
           on_one_line(tr_msg) as message, tr_callback as callback,
           case tr_etc3 when '1' then '무료' when '2' then '선불' when '21' then '선불(캐쉬)' when '3' then '후불'
                else '기타' end as tariff,
           (select min(pcomments) from message.msg_result_code
            where ltrim(rslt_code, '0') = ltrim(tr_rsltstat, '0') and msgtype = :kind
              and rslt_version = :version) as result
    from :log
    where tr_id = :user and tr_etc5 = :franchise and tr_senddate >= :from and tr_senddate < :until
      and (tr_sendstat = :state or :state is null) and has_text(tr_phone, replace(:phone, '-', ''))
      and ((ltrim(tr_rsltstat, '0') = '6') = :arrived or :arrived is null)
    order by no)";

const char* const longMessages = R"(
    select row_number() over (order by reqdate, phone) as no, reqdate as sent, phone, subject,
           on_one_line(msg) as message, callback, directory.billing_kind_name(etc2) as tariff,
           pcomments as result
    from :log
    left join message.msg_result_code on rslt_code = rslt and msgtype = :kind and rslt_version = :version
    where id = :user and etc3 = :franchise and reqdate >= :from and reqdate < :until
      and case :kind when 'LMS' then file_cnt = 0 and file_cnt_real = 0 else file_cnt <> 0 end
      and (status = :state or :state is null) and has_text(phone, replace(:phone, '-', ''))
      and ((rslt = '1000') = :arrived or :arrived is null)
    order by no)";

Columns columnsOf(MessageKind kind)
{
    const Column message{"MESSAGE", "메시지", Text.wide(330)};
    Columns columns{{"NO", "NO", Count},
                    {"SENT", "발송시각", Moment},
                    {"PHONE", "수신번호", Centre},
                    kind == MessageKind::Sms ? message : Column("SUBJECT", "제목"),
                    {"CALLBACK", "회신번호", Centre},
                    {"TARIFF", "요금타입", Centre},
                    {"RESULT", "전송결과"}};
    if (kind != MessageKind::Sms) columns += message;
    return columns;
}

MakeFilter phoneFilter(const char* name)
{
    return filter::text("phone", name, "수신번호", {.limit = 20});
}

// All that wait, whatever the filters say.
void cancelReserved(ReportScreen& screen, MessageKind kind)
{
    if (!insists("목록에 없는 것까지 예약된 " + nameOf(kind) + "가 모두 취소됩니다.\r계속하시겠습니까?"))
        return;
    const bool isDone = inTransaction("예약취소에 실패하였습니다.", [kind] {
        if (tenant().value("select message.cancel_reserved_messages(:kind, :franchise, :user)",
                           {{"kind", nameOf(kind)}}) == "0")
            throw Refusal("예약취소 할 항목이 없습니다.");
    });
    if (!isDone) return;
    ShowMsg("정상적으로 예약취소 되었습니다.");
    acceptDialog(screen);
}

QList<Report> tabsOf(MessageKind kind)
{
    const bool isShort = kind == MessageKind::Sms;
    // What is reserved for the coming year has no log yet.
    Choices years = yearChoices(2012, true);
    const QString next = QString::number(years.first().code.toInt() + 1);
    years.prepend({next, next});
    const Choices logged = smsYearChoices();
    const auto tab = [&](const char* name, const QString& title, const char* grid, const char* button,
                         const QList<MakeFilter>& filters, const db::Params& given) {
        return Report{.name = name,
                      .title = title,
                      .filters = filters,
                      .lists = {{.name = grid,
                                 .columns = columnsOf(kind),
                                 .statement = isShort ? shortMessages : longMessages}},
                      .tools = Tool::Refresh,
                      .given = given + db::Params{{"kind", nameOf(kind)}, {"version", "ITINT_LGUPLUS_2.1.1"}},
                      .searchButton = button};
    };
    const auto queued = [&](const char* state) {
        return db::Params{{"log", db::Name("message", isShort ? "sc_tran" : "mms_msg")},
                          {"state", state},
                          {"arrived", nullptr}};
    };

    Report results = tab(
        "TabResults", "전송결과", "DBAdvGrid1", "btnSrch1",
        {logMonth({logged.isEmpty() ? years : logged, 1, isShort ? "sc_log_" : "mms_log_"}),
         phoneFilter("SrchPhoneNum1"),
         filter::choice("arrived", "CbRsltType1", "전송결과", {{"", "선택"}, {"t", "성공"}, {"f", "실패"}})},
        {{"state", nullptr}});
    if (kind == MessageKind::Lms)
        results.actions = {{"bsSkinButton1", "엑셀 OUT", [](ReportScreen& screen) {
                                const QString today = QDate::currentDate().toString(Qt::ISODate);
                                ExportGridToExcel("전송결과_LMS_(" + today + ")", today, screen.grid());
                            }}};
    const Report handedOver =
        tab("TabHandedOver", "전송대기", "DBAdvGrid2", "btnSrch2",
            {logMonth({years, 2}), phoneFilter("SrchPhoneNum2")}, queued(isShort ? "1" : "2"));
    Report reserved = tab("TabReserved", "예약관리", "DBAdvGrid3", "btnSrch3",
                          {logMonth({years, 3}), phoneFilter("SrchPhoneNum3")}, queued("0"));
    const char* const cancelButtons[]{"btnSmsCancelReserve", "btnLmsCancelReserve", "btnCancelReserve"};
    reserved.actions = {{cancelButtons[int(kind)], "예약취소",
                         [kind](ReportScreen& screen) { cancelReserved(screen, kind); }}};
    return {results, handedOver, reserved};
}

} // namespace

bool ShowSendResult(QWidget* owner, MessageKind kind)
{
    const std::pair<const char*, const char*> windows[]{
        {"TfmSmsSendResult", "SMS 전송결과"},
        {"TfmLmsSendResult", "LMS 전송결과"},
        {"TfmMmsSendResult", "MMS(그림문자) 전송결과 및 예약관리"}};
    const auto [name, title] = windows[int(kind)];
    return showHistories(
        {.name = name, .title = title, .tabs = tabsOf(kind), .tabsName = "bsSkinPageControl1"}, owner);
}

} // namespace customers
