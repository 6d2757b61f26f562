#include "pos/tills/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/rights.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "subjects/post_code.h"

#include <QApplication>
#include <QLineEdit>
#include <QScrollArea>
#include <QVBoxLayout>

namespace pos::tills {

Stored tillRows(const char* table, const char* code, const QByteArrayList& parents, const CodeRule& codes)
{
    return {.table = table,
            .code = code,
            .owner = {"store_idx", "owner"},
            .parents = parents,
            .codes = codes,
            .stamps = {stamp::forTills()},
            .mayWrite = masterLock};
}

CodeRule discountCodes()
{
    return {.by = CodeRule::Counted,
            .digits = 6,
            .first = IsStoreLogin() ? 1 : 700001,
            .last = IsStoreLogin() ? 699999 : 899999,
            .isNamed = true};
}

std::function<void(ReportScreen&)> gated(const std::function<void(ReportScreen&)>& command)
{
    return [command](ReportScreen& screen) {
        if (CheckErpMasterControl()) command(screen);
    };
}

QString editTillRow(DialogEditor editor, const QString& code, const db::Params& given, const QString& gone)
{
    editor.buttons = {"저장", "닫기"};
    editor.onOpen = [&, own = editor.onOpen](FormDialog& dialog) {
        if (!code.isEmpty() && dialog.form().isNew()) {
            if (IsServerConnected(false)) ShowMsg(gone);
            QMetaObject::invokeMethod(&dialog, &QDialog::reject, Qt::QueuedConnection);
        } else if (own) {
            own(dialog);
        }
    };
    return editRow(editor, code, given);
}

Field givenCode(const char* column, const QString& label)
{
    return Field(column, label, 10).readOnly().initially("자동생성");
}

Check found(const char* column, const QString& message, const char* statement)
{
    return {column, std::not_fn(noRowIn(column, message, statement).holds), message};
}

Field postCode(const QString& label)
{
    return Field("zip_no", label, 6)
        .filledBy("BtnPostCode", "주소검색", findAddress("zip_no", "addr", "addr"));
}

MakeFilter tillOfOwner()
{
    return filter::choice("pos",
                          {.object = "OptionPos",
                           .label = "POS",
                           .choices = [](const FilterBar& bar) { return posChoices(bar.codeOf("owner")); },
                           .after = "owner"});
}

SettingsScreen::SettingsScreen(const QString& title, Tools tools, const QList<MakeFilter>& header)
    : panel(new QVBoxLayout), header_(new FilterBar(header, this))
{
    setWindowTitle(title);
    setTools(tools, "저장");
    header_->add(ui::makeButton("BtnOpen", "조회", [this] { reload(); }));
    header_->setHidden(header.isEmpty());
    connect(header_, &FilterBar::changed, this, [this] { // what was typed is another brand's or till's
        mayDropChanges() ? SettingsScreen::reload() : header_->goBack();
    });
    connect(header_, &FilterBar::submitted, this, &SettingsScreen::reload);

    auto* body = new QWidget;
    auto* around = new QGridLayout(body);
    around->addLayout(panel, 0, 1);
    around->setColumnStretch(0, 1);
    around->setColumnStretch(2, 1);
    around->setRowStretch(1, 1);
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidgetResizable(true);
    area->setWidget(body);
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->addWidget(header_);
    rows->addWidget(area, 1);
}

void SettingsScreen::command(Tool tool)
{
    if (tool == Tool::Refresh) reload();
    if (tool == Tool::Save && maySave()) save();
}

void SettingsScreen::reload()
{
    isLoaded_ = header_->check() && read([this] { load(); });
    if (isLoaded_) header_->searched();
}

bool SettingsScreen::maySave() const
{
    if (!CheckErpMasterControl()) return false;
    if (!isLoaded_) ShowMsg("데이터 조회에 실패하였습니다.\r다시 조회해주십시오.");
    return isLoaded_;
}

bool SettingsScreen::read(const std::function<void()>& reading)
{
    if (!IsServerConnected()) return false;
    try {
        reading();
        return true;
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return false;
    }
}

} // namespace pos::tills
