// Consents that services of the maker need. They are given elsewhere; here they are put before the user.
#include "app/screens.h"
#include "common/choices.h"
#include "common/dm.h"
#include "common/files.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"

#include <QFileDialog>
#include <QPushButton>

namespace {

void saveAttachment(Form& form)
{
    const QString stored = form.value("ftp_path_name");
    if (stored.isEmpty()) return;
    const QString target =
        QFileDialog::getSaveFileName(&form, "첨부파일", PathForDownload(form.value("file_name")));
    if (target.isEmpty() || FtpDownload(target, "/TarnERP/ErpConsent/" + stored)) return;
    if (programFiles().isLocal) ShowMsg("파일을 열 수 없습니다."); // no transfer window has told it
}

QList<Field> consentFields()
{
    const Field::Type used{Field::Radio, inUseOrNot};
    return {
        Field("consent_code", "EditCode", "코드"),
        Field("consent_type", "EditType", "구분").beside(),
        Field("g_franchise", "EditFranchise", "프랜차이즈", used),
        Field("use_yn", "EditUseYn", "사용여부", used).beside(),
        Field("g_store", "EditStore", "매장", used),
        Field("is_popup", "EditPopup", "팝업사용", used).beside(),
        Field("g_vendor", "EditVendor", "지사", used),
        Field("title", "EditTitle", "제목"),
        Field("txt", "EditText", "내용", Field::Memo).lines(18),
        Field("file_name", "EditFileName", "첨부파일").button("BtnFile", "저장", saveAttachment),
        Field("ftp_path_name", "").unseen(),
    };
}

} // namespace

PendingConsent GetPendingConsents(const QString& consentCode, bool record)
{
    const db::Params party{{"side", IsStoreLogin() ? "S" : "F"},
                           {"party", IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx()}};
    PendingConsent pending;
    try {
        const db::Rows rows = readRowsToShow(R"(
            select c.consent_idx, c.is_popup, coalesce(l.data_info, 'N') as state
            from directory.erp_store_consent c
            left join directory.erp_store_consent_list l
                   on l.consent_idx = c.consent_idx and l.g_fsv = :side and l.fsv_idx = :party
            where c.consent_code = :code and c.use_yn = 'Y'
              and case :side when 'F' then c.g_franchise else c.g_store end = 'Y')",
                                             party + db::Params{{"code", consentCode}});
        if (rows.size() != 1) return {};
        const db::Row row = rows.first();
        if (row.text("state") != "N") return {row.text("state")};
        pending = {"N", row.text("consent_idx"), row.isYes("is_popup")};
        if (!record) return pending;
        db::Transaction transaction(tenant());
        tenant().query("select directory.present_consent(:consent, :side, :party)",
                       party + db::Params{{"consent", pending.key}});
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("consent %s: %s", qUtf8Printable(consentCode), error.what());
    }
    return pending;
}

void ShowConsentRegister(QWidget* owner, const QString& consent)
{
    FormDialog dialog("TfmErpConsentReg", "동의서 보기", consentFields(), {}, owner);
    dialog.open(R"(
        select consent_code, consent_type, title, txt, file_name, ftp_path_name,
               case g_franchise when 'Y' then 'Y' else 'N' end as g_franchise,
               case g_store when 'Y' then 'Y' else 'N' end as g_store,
               case g_vendor when 'Y' then 'Y' else 'N' end as g_vendor,
               case use_yn when 'Y' then 'Y' else 'N' end as use_yn,
               case is_popup when 'Y' then 'Y' else 'N' end as is_popup
        from directory.erp_store_consent where consent_idx = :consent)",
                {{"consent", consent}});
    for (const auto& [name, caption] : {std::pair("BtnSave", "저장"), std::pair("BtnDelete", "삭제")})
        dialog.addButton(name, caption, [] {})->setEnabled(false); // only the maker changes a consent
    dialog.setViewOnly();
    dialog.form().button("file_name")->setEnabled(!dialog.form().value("ftp_path_name").isEmpty());
    dialog.setMinimumWidth(640);
    dialog.exec();
}

void ShowPendingConsent(QWidget* owner, const QString& consentCode)
{
    if (const PendingConsent pending = GetPendingConsents(consentCode, true); pending.isPopup)
        ShowConsentRegister(owner, pending.key);
}
