// Which templates the tills of a franchise or store send, and whose account pays for them.
#include "common/login.h"
#include "common/messenger.h"
#include "customers/screens.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/dialogs/picker.h"
#include "screen/forms/form.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPushButton>

namespace customers {

namespace {

using namespace grid;

const Choices inUse{{"Y", "사용"}, {"N", "중지"}};

Picker payers(const QString& ownerKind)
{
    return {
        .name = "TfmSmsUserList",
        .title = ownerKind == "F" ? "프랜차이즈 선택" : "매장 선택",
        .columns = {{"US_NAME", "직원명", Centre},
                    {"US_USE_YN", "근무여부", Centre.wide(60)},
                    {"SENDABLE_YN", "전송 여부", Centre.wide(60)},
                    {"CHARGE_FORM_NM", "선/후불", Centre.wide(60)},
                    {"CHARGE_KIND_DESC", "요금 설명"},
                    {"PRDT_NAME", "상품명"},
                    {"DEFAULT_YN", "기본설정", Centre.wide(60)},
                    {"TARNCASH", "충전금액", grid::Money.places(2).wide(120)}},
        .statement = R"(
            select us_idx, us_name, us_use_yn, coalesce(sendable_yn, 'N') as sendable_yn, charge_form_nm, charge_kind_desc,
                   prdt_name, default_yn, coalesce(tarncash, 0) as tarncash
            from directory.erp_user
            left join directory.msg_smsinfo on user_idx = us_idx and user_type = :kind
            left join directory.msg_product_info using (prdt_cd)
            left join directory.msg_charge_kind using (charge_kind_cd)
            left join directory.msg_charge_form using (charge_form_cd)
            where case :kind when 'F' then us_cls0 = 'MSTR' and franchise_idx = :owner
                             else us_cls0 = 'STDU' and us_store_idx = :owner end
            order by sendable_yn desc, us_use_yn desc nulls last, tarncash desc, us_name)",
        .key = {"us_idx"},
        .search = {},
        .cancel = {"BtnCancel", "취소"},
    };
}

struct PayerDialog : PickerDialog {
    using PickerDialog::PickerDialog;
    void accept() override
    {
        const auto user = list().currentRow();
        if (user && !user->isYes("us_use_yn"))
            ShowMsg("퇴사된 직원은 선택할 수 없습니다.");
        else if (user && !user->isYes("sendable_yn"))
            ShowMsg("선택한 사용자는 전송이 불가합니다.");
        else
            PickerDialog::accept();
    }
};

void choosePayer(Form& form)
{
    if (!form.check({required("fran_or_vendor", "지사 / 매장 / 프랜차이즈를 선택해주십시오(1)."),
                     required("store_idx", "지사 / 매장 / 프랜차이즈를 선택해주십시오(2).")}))
        return;
    const Picker picker = payers(form.value("fran_or_vendor"));
    PayerDialog dialog(picker, {},
                       {{"kind", form.value("fran_or_vendor")}, {"owner", form.value("store_idx")}},
                       form.value("pay_user_idx"), &form);
    if (dialog.exec() != QDialog::Accepted) return;
    form.setValue("pay_user_idx", dialog.chosen()->text("us_idx"));
    form.setValue("us_name", dialog.chosen()->text("us_name"));
}

QString editBinding(ReportScreen& screen, const std::optional<db::Row>& binding)
{
    FormDialog dialog(
        "TfmKakaoAlPosReg", "알림톡 포스 등록",
        {Field("master_idx", "EditMasterIdx", "템플릿 마스터",
               kakaoMasterChoices(binding->text("middle_idx"), "선택"))
             .readOnly(),
         Field("template_code", "EditTemplateCode", "템플릿 구분코드").readOnly(),
         Field("use_yn", "EditUseYn", "사용여부", inUse).readOnly(),
         Field("fran_or_vendor", "EditFranOrVendor", "지사 / 매장 구분",
               Choices{{"", "선택"}, {"V", "지사"}, {"S", "매장"}, {"F", "프랜차이즈"}})
             .readOnly(),
         Field("owner_nm", "EditStoreName", "지사 / 매장명").readOnly(), Field("store_idx", "").unseen(),
         Field("us_name", "EditPayUser", "과금 사용자").filledBy("BtnUserSelect", "과금 사용자", choosePayer),
         Field("pay_user_idx", "").unseen(), Field("note_text", "EditNoteText", "설명").readOnly(),
         Field("user_code", "EditUserCode", "사용자 관리코드").readOnly()},
        {required("master_idx", "템플릿 마스터를 확인해주십시오."),
         required("use_yn", "사용여부를 확인해주십시오."),
         required("fran_or_vendor", "지사/매장 구분을 확인해주십시오."),
         required("store_idx", "지사/매장명을 확인해주십시오."),
         required("pay_user_idx", "과금 사용자를 확인해주십시오.")},
        &screen);
    dialog.open(R"(
        select master_idx, p.template_code, case p.use_yn when 'Y' then 'Y' else 'N' end as use_yn, fran_or_vendor,
               p.store_idx, coalesce(s.store_nm, f.franchise_nm) as owner_nm, pay_user_idx, us_name, note_text, user_code
        from message.kakao_al_pos p
        left join directory.ecm_store_info s on fran_or_vendor = 'S' and s.store_idx = p.store_idx
        left join directory.ecm_franchise f on fran_or_vendor = 'F' and f.franchise_idx = p.store_idx
        left join directory.erp_user on us_idx = pay_user_idx
        where pos_idx = :pos_idx)",
                {{"pos_idx", binding->text("pos_idx")}});
    dialog.setButtons({"저장"});
    dialog.okButton->setEnabled(!dialog.form().isNew());
    dialog.form().given += db::Param{"login_kind", IsStoreLogin() ? "S" : "F"};
    dialog.save = [](Form& form) {
        if (form.hasChanged("pay_user_idx") && form.exec(R"(update message.kakao_al_pos
                         set pay_user_idx = :pay_user_idx, upd_date = sysdate(), upd_vfs = :login_kind, upd_user = :user
                         where pos_idx = :pos_idx)") == 0)
            throw Refusal("저장에 실패하였습니다.");
        return true;
    };
    return dialog.exec() == QDialog::Accepted ? binding->text("pos_idx") : QString();
}

void showTemplate(ReportScreen& screen)
{
    const auto binding = screen.rowWanted();
    if (!binding) return;
    QList<Field> fields{
        Field("sender", "EditPlusFriend", "플러스 친구 ID", kakaoSenderChoices("선택"))
            .noted("플친ID는 템플릿코드와 함께 카카오에 신청됩니다."),
        Field("large", "EditLarge", "대분류", kakaoLargeChoices("선택")),
        Field("middle", "EditMiddle", "중분류")
            .after("large", [](const Form& form) { return kakaoMiddleChoices(form.value("large"), "선택"); })
            .beside(),
        Field("command", "EditPosCommand", "포스 코맨드"),
        Field("template_title", "EditTemplateTitle", "템플릿 제목"),
        Field("template_code", "EditTemplateCode", "템플릿 코드"),
        Field("template_name", "EditTemplateName", "템플릿 명칭"),
        Field("template_text", "EditTemplateText", "템플릿 내용", Field::Memo).lines(6),
        Field("json_data", "EditJsonData", "템플릿 JSON", Field::Memo),
        Field("in_use", "EditUseYn", "사용 여부", inUse),
        Field("param_kind", "EditParamKind", "파라미터 타입", 2).beside()};
    for (int i = 1; i <= 10; ++i) {
        const QByteArray no = QByteArray::number(i);
        const auto isUnused = [i](const Form& form) { return form.number("param_kind") < i; };
        fields += Field("param_code" + no, "EditParamCode" + no, "파라미터 " + no).hiddenWhen(isUnused);
        fields += Field("param_text" + no, "EditParamText" + no, "").beside().hiddenWhen(isUnused);
    }
    FormDialog dialog("TfmKakaoAlTemplateReg", "템플릿 등록", fields, {}, &screen);
    dialog.open(R"(
        select t.*, p.*, s.plus_friend_idx as sender, l.large_idx as large, m.middle_idx as middle,
               m.template_code as command, case t.use_yn when 'Y' then 'Y' else 'N' end as in_use
        from message.kakao_al_template t
        left join message.kakao_al_template_param p on p.template_idx = t.template_idx
        left join message.kakao_al_plus_friend s on s.plus_friend_idx = t.plus_friend_idx
        left join message.kakao_al_large l on l.large_idx = t.large_idx
        left join message.kakao_al_middle m on m.middle_idx = t.middle_idx and m.large_idx = l.large_idx
        where t.template_idx = :template)",
                {{"template", binding->text("template_idx")}});
    dialog.form().setViewOnly(true);
    dialog.setButtons({"저장"});
    dialog.okButton->setEnabled(false);
    ui::sizeWindow(dialog, {600, 660});
    dialog.exec();
}

Column flag(const char* field, const QString& caption)
{
    return {field, caption, Centre.wide(56)};
}

const Report bindings{
    .name = "TfmKakaoAlMng",
    .title = "KAKAO 알림톡 관리",
    .filters = {filter::choice("large",
                               {.object = "OptionLarge3",
                                .label = "대분류",
                                .choices = [](const FilterBar&) { return kakaoLargeChoices("선택"); }}),
                filter::choice("middle", {.object = "OptionMiddle3",
                                          .label = "중분류",
                                          .choices =
                                              [](const FilterBar& bar) {
                                                  return kakaoMiddleChoices(bar.codeOf("large"), "선택");
                                              },
                                          .after = "large"})},
    .lists = {{
        .name = "DBAdvGrid3",
        .title = "포스 목록",
        .columns = {{"LARGE_NAME", "대그룹", Text.wide(60)},
                    {"MIDDLE_NAME", "중그룹", Text.wide(80)},
                    {"NOTE_TEXT", "포스설명"},
                    {"NOTE", "설명", Text.wide(80)},
                    {"TEMPLATE_TITLE", "템플릿 제목"},
                    {"US_NAME", "과금 사용자", Centre},
                    flag("USE_YN", "사용여부"),
                    flag("MASTER_USE_YN", "마스터 사용여부"),
                    flag("STORE_YN", "매장 허용"),
                    flag("FRANCHISE_YN", "프랜차이즈 허용"),
                    flag("VENDOR_YN", "지사 허용"),
                    flag("COMMON_YN", "VFS 공용 허용"),
                    {"TEMPLATE_CODE", "템플릿 구분코드", Centre},
                    {"USER_CODE", "사용자 관리코드", Centre}},
        .statement = R"(
            select p.pos_idx, t.template_idx, t.middle_idx, large_name, middle_name, note_text, e.note, template_title, us_name,
                   p.use_yn, master_use_yn, store_yn, franchise_yn, vendor_yn, common_yn, p.template_code, user_code
            from message.kakao_al_pos p
            join message.kakao_al_master e using (master_idx)
            join message.kakao_al_template t using (template_idx)
            left join message.kakao_al_large l on l.large_idx = t.large_idx
            left join message.kakao_al_middle m on m.middle_idx = t.middle_idx
            left join directory.erp_user on us_idx = pay_user_idx
            where p.store_idx = coalesce(:own_store, :franchise)
              and fran_or_vendor = case when :own_store is null then 'F' else 'S' end
              and (t.large_idx = :large or :large is null) and (t.middle_idx = :middle or :middle is null)
            order by l.seq, m.seq, p.pos_idx)",
        .key = {"POS_IDX"},
        .edit = editBinding,
    }},
    .tools = Tools(Tool::Refresh) | Tool::Save | Tool::Preview,
    .commands = {{Tool::Preview, showTemplate}},
    .fillsAtOnce = true,
};

} // namespace

ReportScreen* ShowKakaoAlMngForm()
{
    return showReport(bindings);
}

} // namespace customers
