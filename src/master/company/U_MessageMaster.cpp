#include "common/login.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "screen/reports/row_editor.h"

using namespace master::company;

static QString putText(const Form& form)
{
    const db::Params both{{"use_yn", form.value("use_yn")}, {"msg_text", form.value("msg_text")}};
    form.rows().put(form.code(), form.rows().read(form.code()).isEmpty() ? both : form.values());
    return form.code();
}

static const DialogEditor message{
    .name = "TfmMessageMasterReg",
    .title = "메시지 등록",
    .stored = Stored{.table = "erp_message_list",
                     .code = "msg_code",
                     .parents = {"fran_store_idx", "fran_or_store"},
                     .write = putText},
    .fields = {Field("use_yn", "EditUseYn", "적용상태", {Field::Radio, {{"Y", "적용"}, {"N", "미적용"}}}),
               Field("msg_text", "EditMsgText", "내용", Field::Memo).lines(10)},
    .checks = {chosen("use_yn", "사용여부를 확인해주십시오."),
               {"msg_text",
                [](const Form& form) {
                    return form.value("use_yn") != "Y" || !form.value("msg_text").isEmpty();
                },
                "내용을 확인해주십시오."}},
    .statement = R"(
        select slot.msg_code, l.msg_text, case when l.use_yn = 'Y' or l.msg_code is null then 'Y' else 'N' end as use_yn
        from (values (:msg_code::text)) slot (msg_code)
        left join erp_message_list l
               on l.franchise_idx = :franchise and l.msg_code = slot.msg_code and l.fran_store_idx = :fran_store_idx
              and l.fran_or_store = :fran_or_store)",
    .texts = {.failed = workFailed},
    .buttons = {"저장"},
};

void ShowMessageMasterForm()
{
    showReport({
        .name = "TfmMessageMaster",
        .title = "메시지 관리",
        .filters = {},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "메시지 목록",
            .columns = {{"NOTE_TEXT", "제목", grid::Text.wide(180)},
                        yesOrNo("USE_YN", "상태", "사용", "미사용"),
                        {"L_MSG_TEXT", "내용", grid::Text.wide(460)},
                        yesOrNo("L_USE_YN", "적용상태", "적용")},
            .statement = R"(
                select m.msg_code, m.note_text, m.use_yn, l.msg_text as l_msg_text, l.use_yn as l_use_yn
                from erp_message_master m
                left join erp_message_list l
                       on m.max_count >= 1 and l.fran_store_idx = :fran_store_idx
                      and (l.franchise_idx, l.msg_code, l.fran_or_store) = (m.franchise_idx, m.msg_code, m.fran_or_store)
                where m.franchise_idx = :franchise and m.fran_or_store = :fran_or_store
                order by m.note_text)",
            .key = {"MSG_CODE"},
            .edit = editIn(message),
        }},
        .tools = Tools(Tool::Refresh) | Tool::Save,
        .given = {{"fran_store_idx", IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx()},
                  {"fran_or_store", IsStoreLogin() ? "S" : "F"}},
        .fillsAtOnce = true,
    });
}
