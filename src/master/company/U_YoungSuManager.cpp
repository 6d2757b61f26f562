#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "platform/text/comma_text.h"
#include "platform/text/korean.h"
#include "platform/ui/message.h"
#include "screen/reports/row_editor.h"
#include "subjects/store_group_picker.h"

#include <QFontDatabase>

using namespace master::company;

// The lines as they were typed: blanks before them centre them on the receipt.
static QString writeFooter(const Form& form)
{
    const QStringList lines = form.value("youngsu_text").split('\n');
    const db::Params text{{"youngsu_text", korean::left(toCommaText(lines), 2000)}};
    if (!form.isNew()) {
        form.rows().update(form.code(), form.hasChanged("youngsu_text") ? text : db::Params());
        return form.code();
    }
    const QString key = form.rows().insert(text);
    tenant().exec("insert into erp_youngsu_list (youngsu_idx, fran_or_store_idx) values (:key, :owner)",
                  {{"key", key}, {"owner", GetFranchiseIdx()}});
    return key;
}

static void showLines(FormDialog& dialog)
{
    Form& form = dialog.form();
    form.setValue("youngsu_text", fromCommaText(form.value("youngsu_text")).join('\n'));
    form.control("youngsu_text")->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
}

static const DialogEditor footer{
    .name = "TfmYoungSuManagerRegister",
    .title = "영수증 하단 문구",
    .stored = Stored{.table = "erp_youngsu_text",
                     .code = "youngsu_idx",
                     .owner = {},
                     .codes = {.by = CodeRule::Sequence, .sequence = "YOUNGSU_TEXT"},
                     .stamps = {stamp::user("user_id").whenNew()},
                     .write = writeFooter},
    .fields = {Field("youngsu_text", "EditYoungSuText", "", Field::Memo).untrimmed().upTo(1900).lines(16)},
    .checks = {required("youngsu_text", "하단 문구를 확인해주십시오.")},
    .texts = {"정상적으로 등록하였습니다.", "등록에 실패하였습니다."},
    .onOpen = showLines,
};

static QString EditYoungSuText(ReportScreen& screen, const std::optional<db::Row>& row)
{
    if (!row || row->text("us_fran_or_store") == "1") return editIn(footer)(screen, row);
    ShowMsg("권한이 없습니다.");
    return {};
}

// A text that one store alone has is what it has typed itself, and is kept nowhere else.
static QString chooseStores(const QString& list)
{
    const QString group = ShowStoreGroupPicker(list);
    if (group.isEmpty()) return {};
    const db::Rows typed = readRows(R"(
        select distinct store_idx from ss_etc_option own
        where title = 'YSMSG' and store_idx in (select addressed_stores(:list, :group, :user)) and trim(note) <> ''
          and note not in (select youngsu_text from erp_youngsu_text where youngsu_text is not null)
          and not exists (select from ss_etc_option other
                          where other.title = 'YSMSG' and other.note = own.note and other.store_idx <> own.store_idx))",
                                    {{"list", list}, {"group", group}});
    const QString question = "%1개 매장이 직접 입력한 하단 문구가 지워집니다.\r적용하시겠습니까?";
    return typed.isEmpty() || insists(question.arg(typed.size())) ? group : QString();
}

static void BtnSendMsgClick(ReportScreen& screen)
{
    const auto row = screen.rowWanted();
    if (row && confirmsDelivery() &&
        deliverToStores(Delivery::ReceiptFooter, row->text("youngsu_idx"), chooseStores))
        screen.refresh();
}

static const Report youngSuManager{
    .name = "TfmYoungSuManager",
    .title = "영수증 하단문구 관리",
    .filters = {},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "영수증 문구 목록",
        .columns = {{"US_NAME", "등록자 명", grid::Centre},
                    {"CREATE_DATE", "등록날짜", grid::Moment},
                    {"YOUNGSU_TEXT", "영수증 하단 문구", grid::Text.wide(600)}},
        .statement = R"(
            select t.*, u.us_name, u.us_fran_or_store
            from erp_youngsu_text t join erp_youngsu_list l using (youngsu_idx)
            left join directory.erp_user u on u.us_idx = t.user_id
            where l.fran_or_store_idx = :franchise
            order by t.create_date desc, youngsu_idx desc)",
        .key = {"YOUNGSU_IDX"},
        .edit = EditYoungSuText,
    }},
    .actions = {{"BtnSendMsg", "적용", BtnSendMsgClick}},
    .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save,
    .searchButton = nullptr,
    .fillsAtOnce = true,
};

void ShowYoungSuManagerForm()
{
    showReport(youngSuManager);
}
