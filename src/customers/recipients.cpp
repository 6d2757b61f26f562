#include "customers/recipients.h"

#include "common/dm.h"
#include "customers/controls.h"
#include "platform/grid/grid.h"
#include "platform/office/reader.h"
#include "platform/office/workbook.h"
#include "platform/ui/busy.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/stored.h"

#include <QFileDialog>
#include <QLineEdit>
#include <QRegularExpression>

namespace customers {

namespace {

const QByteArray ofBatch =
    " where send_tmp_cd = :batch and send_user_idx = :user and send_gubun = :sender_kind";
const QString saveFailed = "저장에 실패하였습니다.";

QString lastImported; // while the program runs

// "Y" or "N"; nothing, after a message, when the host doesn't answer.
std::optional<QString> hasOptedOut(const QString& number)
{
    return hasMessageServiceHost() ? PostMessageServiceOp("smsreject", number) : "N";
}

} // namespace

Recipients::Recipients(const SendBatch& batch, const QList<QLayout*>& further)
    : batch_(batch),
      number_(named<QLineEdit>("EdAddPhone")),
      name_(named<QLineEdit>("EdAddName")),
      list_(named<grid::Grid>("DBAdvGrid1")),
      counts_{named<QLabel>("lb1"), named<QLabel>("lb2"), named<QLabel>("lb3")},
      saveRefused_(ui::makeButton("bsSkinButton16", "실패건 저장", [this] { saveRefused(); })),
      removeAll_(ui::makeButton("bsSkinButton17", "전체 삭제", [this] {
          if (inTransaction("삭제에 실패하였습니다.", [this] { discard(); })) showDiscarded();
      }))
{
    using namespace grid;
    list_->setColumns({{"ROWNUM", "NO", Count},
                       {"SEND_PHONE", "수신번호", Centre, RowCount},
                       Column("REMOVE", "삭제", Centre.wide(36)).marked(),
                       {"ETC1", "이름", Text.wide(48)},
                       {"ETC2", "가용포인트", Money.wide(56)},
                       {"ETC8", "쿠폰번호", Centre.wide(52)}});
    list_->setKey({"TMP_SEQ"});
    list_->setFooterLabel("총건수");
    connect(list_, &Grid::doubleClicked, this, &Recipients::remove);
    for (QLineEdit* edit : {number_, name_})
        connect(edit, &QLineEdit::returnPressed, this, &Recipients::addTyped);

    auto* typed = new QGridLayout;
    typed->addWidget(new QLabel("수신번호 추가"), 0, 0);
    typed->addWidget(number_, 0, 1);
    typed->addWidget(new QLabel("수신자명 추가"), 1, 0);
    typed->addWidget(name_, 1, 1);
    typed->addWidget(ui::makeButton("btnAddPhone", "추가", [this] { addTyped(); }), 0, 2);
    typed->addWidget(ui::makeButton("btnErrCheck", "오류번호 검사", [this] { removeWrongNumbers(); }), 1, 2);

    QPushButton* open = ui::makeButton("bsSkinButton15", "엑셀 열기", [this] {
        if (const QString file = QFileDialog::getOpenFileName(this, "엑셀 열기"); !file.isEmpty())
            import(file);
    });
    auto* counts = new QGridLayout;
    for (int i = 0; const char* caption : {"입력된 번호", "유효한 번호", "유효하지 않은 번호"}) {
        counts->setColumnStretch(i, 1);
        counts->addWidget(new QLabel(caption), 0, i, Qt::AlignHCenter);
        counts->addWidget(counts_[i], 1, i, Qt::AlignHCenter);
        ++i;
    }

    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->addWidget(
        groupOf("수신자 리스트", QList<QLayout*>{typed} + further + QList<QLayout*>{rowOf({list_})}), 1);
    rows->addWidget(groupOf("수신자 정보 불러오기", {counts, rowOf({open, saveRefused_, removeAll_})}));
    showCounts(0, 0, 0);
}

void Recipients::LoadRecipientList()
{
    if (!IsServerConnected()) return;
    try {
        list_->setRows(batch_.run(R"(
            select row_number() over (order by tmp_seq) as rownum, tmp_seq, send_phone, '삭제' as remove, etc1, etc2, etc8
            from send_new_temp2)" +
                                  ofBatch + " and send_stat = '0' order by tmp_seq"));
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

bool Recipients::checkAny(const QString& message)
{
    if (list_->lineCount() > 0) return true;
    number_->clear();
    return refuse(message, number_);
}

void Recipients::stage(const QStringList& numbers, const QStringList& names) const
{
    batch_.run(R"(
        insert into send_new_temp2 (tmp_seq, send_tmp_cd, send_user_idx, send_gubun, send_stat, send_phone, etc1, etc2)
        select message.send_temp_seq(), :batch, :user, :sender_kind, '0', number, name, '0'
        from unnest(:numbers::text[], :names::text[]) r (number, name))",
               {{"numbers", numbers}, {"names", names}});
}

void Recipients::addTyped()
{
    ui::keepInput(); // the next number is often typed without a look
    const QString number = plainNumber(number_->text());
    const auto optedOut = number.isEmpty() ? "N" : hasOptedOut(number);
    if (!optedOut) return;
    const std::pair<bool, const char*> faults[]{
        {number.isEmpty(), "수신번호를 입력하세요."},
        {*optedOut == "Y", "문자메시지 수신 거부자 입니다\r발송명단에서 제거하여 주세요."},
        {number.size() < 10 || number.size() > 12, "정확한 수신번호를 입력하세요."},
        {!IsDigitsOnly(number), "숫자만 입력하세요"}};
    for (const auto& [isSo, message] : faults) {
        if (!isSo) continue;
        number_->clear();
        refuse(message, number_);
        return;
    }
    if (!inTransaction(saveFailed, [&] { stage({number}, {name_->text().trimmed()}); })) return;
    LoadRecipientList();
    number_->clear();
    name_->clear();
    number_->setFocus();
}

// A row that has gone meanwhile, as another list of members was staged, comes back.
void Recipients::remove(const db::Row& row)
{
    const bool isDone = inTransaction("삭제에 실패하였습니다.", [&] {
        if (batch_
                .run("delete from send_new_temp2" + ofBatch + " and tmp_seq = :key",
                     {{"key", row.text("tmp_seq")}})
                .changed() == 0)
            stage({row.text("send_phone")}, {row.text("etc1")});
    });
    if (!isDone) return;
    LoadRecipientList();
}

void Recipients::removeWrongNumbers()
{
    const QByteArray wrong =
        " from send_new_temp2" + ofBatch + " and coalesce(send_phone, '') !~ '^01[016-9].{7,10}$'";
    if (!IsServerConnected()) return;
    int count = 0;
    try {
        count = batch_.run("select count(*)" + wrong).first().integer("count");
    } catch (const db::Error& error) {
        return ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    if (count > 0 && agrees(QString("오류번호가 %1 건 있습니다.\r삭제하시겠습니까?").arg(count)) &&
        inTransaction("오류번호 삭제를 실패하였습니다", [&] { batch_.run("delete" + wrong); }))
        ShowMsg("오류번호가 삭제되었습니다.");
    LoadRecipientList();
    number_->setFocus(); // in the list Enter would remove a good one
}

// The host is asked about everybody first: a file is taken whole or not at all.
void Recipients::import(const QString& file)
{
    office::Table sheet;
    try {
        sheet = office::readActiveSheet(file);
    } catch (const office::Error& error) {
        return ShowMsg(error.message());
    }
    lastImported = file;

    static const QRegularExpression mobile("\\A01[016-9][0-9]{7,8}\\z");
    QStringList valid, names, invalid;
    for (const QStringList& row : sheet.rows) {
        const QString number = plainNumber(row.value(0));
        if (!number.contains(mobile)) {
            invalid += number;
            continue;
        }
        const auto optedOut = hasOptedOut(number);
        if (!optedOut) return;
        if (*optedOut != "N") continue;
        valid += number;
        names += row.value(1).trimmed();
    }

    // Nobody else needs these rows, so nobody waits for them.
    const bool isDone = writeFor(batch_.code, saveFailed, [&] {
        stage(valid, names);
        batch_.run(R"(insert into fail_send_msg (send_tmp_cd, send_user_idx, send_phone, ins_date)
                      select :batch, :user, nullif(number, ''), sysdate() from unnest(:numbers::text[]) number)",
                   {{"numbers", invalid}});
    });
    if (!isDone) return;
    LoadRecipientList();
    showCounts(int(sheet.rows.size()), int(valid.size()), int(invalid.size()));
}

void Recipients::saveRefused()
{
    if (!IsServerConnected()) return;
    const QFileInfo imported(lastImported);
    const QString name = endOfName(imported.completeBaseName()) +
                         QDateTime::currentDateTime().toString("'_Fail_'yyyyMMddHHmmss'.xlsx'");
    try {
        office::Sheet sheet{.name = "Sheet1", .lines = false};
        for (const db::Row& row : batch_.run(
                 "select send_phone from fail_send_msg where send_tmp_cd = :batch and send_user_idx = :user"))
            sheet.rows += office::Row{{{row.text("send_phone"), {.format = "@"}}}};
        ShowMsg("Excel 저장이 성공하였습니다.\r\n저장위치 : " +
                office::writeWorkbook(imported.dir().filePath(name), {sheet}));
    } catch (const std::runtime_error& error) {
        ShowFailure("Excel 저장이 실패하였습니다.", error);
    }
}

void Recipients::discard() const
{
    batch_.run("delete from message.send_new_temp" + ofBatch);
    batch_.run("delete from send_new_temp2" + ofBatch);
    batch_.run("delete from ms_coupon_temp");
}

void Recipients::showDiscarded()
{
    const bool hasRefused = saveRefused_->isEnabled();
    LoadRecipientList();
    countAsRead();
    showCounts(0, 0, 0);
    saveRefused_->setEnabled(hasRefused);
}

bool Recipients::hasChanges() const
{
    return list_->lineCount() != atFirst_;
}

void Recipients::countAsRead()
{
    atFirst_ = list_->lineCount();
}

void Recipients::showCounts(int read, int valid, int invalid)
{
    for (int i = 0; const int count : {read, valid, invalid})
        counts_[i++]->setText(db::Decimal(count).toString(0) + "건");
    saveRefused_->setEnabled(invalid > 0);
    removeAll_->setEnabled(valid > 0);
}

} // namespace customers
