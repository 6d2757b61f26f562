#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "master/company/screens.h"
#include "platform/db/table.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"
#include "screen/screen.h"

#include <QKeyEvent>

namespace {

// Any user of head office whose password is known, not only the one logged in.
QString provenUser(const Form& form)
{
    static constexpr auto statement = R"(
        select us_idx from directory.erp_user
        where franchise_idx = :franchise and us_fran_or_store = '1' and upper(us_code) = :id)";
    const QString user = LookupFieldValue(statement, form.parameters(statement));
    const bool isRight = LookupFieldValue("select directory.is_password(:user, :password)",
                                          {{"user", user}, {"password", form.value("old")}}) == "t";
    return isRight ? user : QString();
}

const QList<Field> passwordFields{
    Field("franchise_nm", "EditFranChiseNM", "프랜차이즈 업체 상호").readOnly(),
    Field("id", "EditID", "아이디").capitals().apart(),
    Field("old", "EditOldPass", "기존 비밀번호", Field::Secret).apart(),
    Field("us_pass", "EditNewPass1", "변경 할 비밀번호", Field::Secret),
    Field("again", "EditNewPass2", "비밀번호 확인", Field::Secret).apart(),
};

const QList<Check> passwordChecks{
    required("id", "아이디를 확인해주십시오."),
    required("old", "기존 비밀번호를 확인해주십시오."),
    required("us_pass", "변경 할 비밀번호를 확인해주십시오."),
    {"us_pass",
     [](const Form& form) { return form.value("us_pass").toUpper() == form.value("again").toUpper(); },
     "변경 할 비밀번호와 비밀번호 확인이 일치하지 않습니다."},
    {"old", [](const Form& form) { return !provenUser(form).isEmpty(); },
     "아이디 또는 기존 비밀번호가 일치하지 않습니다."},
};

bool ChangeHeadOfficePassword(Form& form)
{
    if (db::updateRows(tenant(), {"directory", "erp_user"}, {{"us_idx", provenUser(form)}}, form.values()) !=
        1)
        throw db::Error("the user is gone");
    return true;
}

// Only its two buttons close it.
struct TfmFranChisePass : FormDialog {
    using FormDialog::FormDialog;
    void closeEvent(QCloseEvent* event) override { event->ignore(); }
};

} // namespace

void ShowFranChisePassForm()
{
    if (IsStoreLogin()) return;
    TfmFranChisePass dialog("TfmFranChisePass", "본사 비밀번호 관리", passwordFields, passwordChecks,
                            ui::windowInUse());
    dialog.form().setValue(
        "franchise_nm",
        LookupFieldValue("select franchise_nm from directory.ecm_franchise where franchise_idx = :key",
                         {{"key", GetFranchiseIdx()}}));
    dialog.form().focusFirst();
    dialog.staysOnEscape = true;
    dialog.save = ChangeHeadOfficePassword;
    dialog.texts = {"변경에 성공하였습니다.", "변경에 실패하였습니다."};
    if (dialog.exec() != QDialog::Accepted) return;
    ShowMsg("변경한 비밀번호로 다시 로그인하여 사용하세요");
    // Whoever keeps typed work saves it first, and logs out then.
    if (Workspace::instance().CloseAllMdiChildren()) TByteLogin::instance().SetLoginState(false);
}
