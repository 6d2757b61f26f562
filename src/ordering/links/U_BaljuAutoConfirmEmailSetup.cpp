#include "ordering/links/U_BaljuAutoConfirmEmailSetup.h"

#include "common/keys.h"
#include "common/login.h"
#include "common/options.h"
#include "ordering/links/words.h"
#include "platform/ui/window_size.h"
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"

namespace ordering::links {

static Field useField()
{
    return Field("use_yn", "EditUseYn", "사용여부", {Field::Radio, {{"Y", "사용"}, {"N", "중지"}}})
        .initially("Y");
}

static const DialogButtons setupButtons{.ok = "저장", .okName = "BtnOk"};

static QString writeRecipient(const Form& form)
{
    if (form.isNew())
        return form.rows().insert(form.values() +
                                  db::Params{{"email_idx", GetSeqValue("E", "ERPSENDEMAILLIST")}});
    form.rows().update(form.code(), form.values());
    return form.code();
}

static Report recipients()
{
    const DialogEditor editor{
        .name = "TfmBaljuAutoConfirmEmailList",
        .title = "수신 이메일 등록",
        .stored = Stored{.table = "erp_send_email_list", .code = "email_idx", .write = writeRecipient},
        .fields = {Field("user_name", "EditUserName", "수신자명"),
                   Field("user_email", "EditUserEmail", "수신이메일"), useField()},
        .checks = whileInUse("use_yn", "사용여부를 확인해주십시오.",
                             {required("user_name", "수신자명을 확인해주십시오."),
                              required("user_email", "수신이메일을 확인해주십시오.")}),
        .texts = {.failed = "등록 작업에 실패하였습니다.", .changeFailed = "수정 작업에 실패하였습니다."},
        .buttons = setupButtons,
    };
    const auto pressing = [](Tool tool) { return [tool](ReportScreen& screen) { screen.command(tool); }; };
    return {
        .name = "Recipients",
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"user_name", "수신자명"},
                        {"user_email", "수신 이메일", grid::Text.wide(220)},
                        {"use_yn", "사용여부", grid::Centre}},
            .statement =
                "select * from erp_send_email_list where franchise_idx = :franchise order by user_name",
            .key = {"email_idx"},
            .edit = editIn(editor),
        }},
        .actions = {{"BtnInsert", "등록", pressing(Tool::New)},
                    {"BtnUpdate", "수정", pressing(Tool::Save)},
                    {"BtnOpen", "갱신", pressing(Tool::Refresh)}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
}

void showAutoConfirmSetup(QWidget* owner)
{
    const auto classes = [](const Form& form) {
        return form.choicesOf("select distinct jaje_l1_cd, jaje_l1_nm from ecm_jaje_pi_1 where franchise_idx "
                              "= :franchise order by 1",
                              "선택");
    };
    const Report list = recipients();
    FormDialog dialog("TfmBaljuAutoConfirmEmailSetup", "환경 설정",
                      {useField(), Field("email", "EditEmail", "수신이메일", 80),
                       Field("class", "EditJajeL1Cd", "대분류").offering(classes)},
                      whileInUse("use_yn", "사용여부를 확인해주십시오.",
                                 {required("email", "수신이메일을 확인해주십시오."),
                                  required("class", "대분류를 확인해주십시오.")}) +
                          QList<Check>{asking("저장하시겠습니까?")},
                      owner);
    dialog.setButtons(setupButtons);
    dialog.open(R"(
        select case when o.config_idx is null or o.use_yn = 'Y' then 'Y' else 'N' end as use_yn, o.data_01 as email,
               (select min(jaje_l1_cd) from ecm_jaje_pi_1
                where franchise_idx = :franchise and jaje_l1_cd = franchise_option(:franchise, 'AUTO_BALJU_JAJE_L1_CD')) as class
        from (select) f
        left join erp_config_setup o on o.store_idx = :franchise and o.fran_or_store_or_brand = '1' and o.option_name = 'AUTO_BALJU_CONFIRM'
        limit 1)",
                {{"franchise", GetFranchiseIdx()}});
    dialog.save = [](Form& form) {
        const bool use = form.value("use_yn") == "Y";
        if (!UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_CONFIRM", form.value("email"), use) ||
            !UpdateConfigOption(OptionOwner::Franchise, "AUTO_BALJU_JAJE_L1_CD", form.value("class"), use))
            throw db::Error("an option wasn't saved");
        return true;
    };
    dialog.add(new ReportScreen(list));
    ui::sizeWindow(dialog, {540, 460});
    dialog.exec();
}

} // namespace ordering::links
