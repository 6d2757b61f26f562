// The runs of the automatic confirmation, their lines and their mails.
#include "common/dm.h"
#include "common/ordering/order_rules.h"
#include "common/switches.h"
#include "jobs/run_mail.h"
#include "ordering/links/screens.h"
#include "ordering/links/U_BaljuAutoConfirmEmailSetup.h"
#include "ordering/links/words.h"
#include "platform/net/error.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

#include <QBoxLayout>

using namespace jobs;
using namespace ordering::links;
using grid::Centre, grid::Text;

// False when trying again is of no use.
static bool send(const RunMail& mail)
{
    if (!IsAutoOrderConfirmOn()) {
        ShowMsg("서비스가 중지상태입니다.");
        return true;
    }
    const QString service = webService();
    if (service.isEmpty() || !agrees("송신하시겠습니까?")) return true;
    try {
        const MailAnswer answer = sendRunMail(mail, service);
        if (answer.isAccepted || !answer.message.isEmpty())
            ShowMsg(answer.isAccepted ? "송신을 완료하였습니다." : answer.message);
        return answer.isAccepted;
    } catch (const net::Error& error) {
        qWarning("mail of the automatic confirmation: %s", error.what());
        return true;
    }
}

static void ShowAutoConfirmEmailSend(QWidget* owner, const QString& sendIdx)
{
    std::optional<RunMail> mail;
    try {
        if (IsServerConnected()) mail = readRunMail(tenant(), sendIdx);
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    const RunMail shown = mail.value_or(RunMail());
    QDialog dialog(owner);
    dialog.setObjectName("TfmBaljuAutoConfirmEmailSend");
    dialog.setWindowTitle("이메일 송신");
    dialog.setMinimumWidth(460);
    auto* rows = new QVBoxLayout(&dialog);
    rows->addWidget(new Form({Field("EditToEmail", "수신이메일").initially(shown.toEmail).readOnly(),
                              Field("EditToName", "수신자명").initially(shown.toName).readOnly(),
                              Field("EditSendSubject", "제목").initially(shown.subject).readOnly(),
                              Field("EditWorkDate", "작업일자").initially(shown.day).readOnly()}));
    auto* buttons = new QHBoxLayout;
    rows->addLayout(buttons);
    QPushButton* button = ui::makeButton("BtnSend", "메일송신", [&] { button->setEnabled(send(shown)); });
    button->setEnabled(mail.has_value());
    buttons->addStretch();
    buttons->addWidget(button);
    buttons->addWidget(ui::makeButton("BtnClose", "닫기", [&] { dialog.accept(); }));
    dialog.exec();
}

static void showLines(ReportScreen& runs)
{
    const auto run = runs.rowWanted();
    if (!run) return;
    const auto mail = [](ReportScreen& screen) {
        ShowAutoConfirmEmailSend(&screen, screen.valueOf("send_idx"));
    };
    const Report report{
        .name = "TfmBaljuAutoConfirmEmailDetail",
        .title = "상세내역",
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"reg_date", "주문일자", Centre},
                        {"chulgo_date", "배송일자", Centre},
                        {"store_idx", "점포코드", Centre.wide(110)},
                        {"store_nm", "점포명", Text.wide(150)},
                        {"biz_no", "사업자번호", Centre.wide(100)},
                        {"barcode_no", "바코드", Centre.wide(120)},
                        {"jaje_name", "상품명", Text.wide(200)},
                        {"unit_qty", "발주수량", grid::Money}},
            .statement = R"(
                select * from auto_confirm_line
                where send_idx = :send_idx and store_idx in (select store_idx from store_scope(:user, for_vouchers => true))
                order by place)",
            .excel = "반찬류_(%work_date%)",
            .sheet = "%work_date%",
            .excelToReport = true,
        }},
        .actions = {{.name = "bsSkinButton2",
                     .caption = "엑셀 출력",
                     .run = [](ReportScreen& screen) { screen.exportList(); },
                     .enabled = hasRow()},
                    {.name = "bsSkinButton3", .caption = "메일 송신", .run = mail, .enabled = hasRow()}},
        .search = "갱신",
        .searchButton = "bsSkinButton1",
        .fillsAtOnce = true,
    };
    ReportDialog(report, &runs, run).exec();
}

void ShowBaljuAutoConfirmEmailForm()
{
    showReport({
        .name = "TfmBaljuAutoConfirmEmail",
        .title = "발주 자동확정 및 전송",
        .filters = {filter::period({.toObject = "OptionEndDate", .firstDay = -6})},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"work_date", "작업일자", Centre},
                        {"reg_date", "등록일자", grid::Moment},
                        {"send_yn", "전송 상태", Centre.wide(70)},
                        {"send_date", "전송일자", grid::Moment},
                        {"send_subject", "제목", Text.wide(250)},
                        {"reg_count", "전표 수량", grid::Money},
                        {"to_email", "수신 이메일", Text.wide(160)},
                        {"to_name", "수신 이름"}},
            .statement = R"(
                select * from auto_confirm_run
                where franchise_idx = :franchise
                  and work_date between to_char(:from::date, 'YYYY-MM-DD') and to_char(:to::date, 'YYYY-MM-DD')
                order by send_idx desc)",
            .key = {"send_idx"},
        }},
        .actions = {{"BtnDetail", "상세내역", showLines},
                    {.name = "BtnSetup",
                     .caption = "환경 설정",
                     .run = [](ReportScreen& screen) { showAutoConfirmSetup(&screen); },
                     .enabled = [](ReportScreen&) { return IsMaintenanceMode(); }}},
        .tools = Tool::Refresh,
        .fillsAtOnce = true,
    });
}
