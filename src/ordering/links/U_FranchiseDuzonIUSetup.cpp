// Where head office books, and under which codes its stores are known there.
#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "ordering/links/bookings.h"
#include "ordering/links/words.h"
#include "platform/secret.h"
#include "platform/ui/message.h"
#include "screen/reports/report_windows.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

#include <QLineEdit>
#include <QRegularExpression>

namespace ordering::links {

// The same on every computer of the installation: colleagues need the password too.
static QString passwordKey()
{
    return GetInstallationSetting("ACCOUNTING_KEY");
}
static constexpr auto noKey = "암호화 키(ACCOUNTING_KEY)가 설정되지 않았습니다.\r관리자에게 문의하세요.";

void showBookingSettings()
{
    const QList<Field> fields{Field("dzn_ip", "EditIP", "IP").group("서버"),
                              Field("dzn_port", "EditPort", "PORT", Field::Number).upTo(5).optional(),
                              Field("dzn_id", "EditID", "ID"),
                              Field("password", "EditPassword", "PASSWORD", Field::Secret).apart(),
                              Field("has_password", "").unseen().apart(),
                              Field("dzn_use_yn", "EditUseYn", "사용여부", inUseOrNot),
                              Field("dzn_co_cd", "EditCoCd", "회사코드", 10).group("회사"),
                              Field("dzn_yesan_danwe", "EditYesanDanwe", "예산단위코드", 10),
                              Field("dzn_co_nm", "EditCoNm", "회사명칭"),
                              Field("dzn_id_write", "EditIdWrite", "부서코드", 12),
                              Field("dzn_cd_wdept", "EditCdWdept", "직원코드", 12),
                              Field("dzn_acct_cd_left1", "EditAcctLeft1", "외상매출금", 10).group("계정"),
                              Field("dzn_acct_cd_right1", "EditAcctRight1", "상품매출액", 10),
                              Field("dzn_acct_cd_right2", "EditAcctRight2", "부가세예수금", 10)};
    // An empty box keeps the stored password.
    const auto write = [fields](const Form& form) {
        db::Params values = valuesToPut(form, fields) + db::Params{{"version_no", bookingVersion}};
        if (const QString password = form.value("password"); !password.isEmpty()) {
            if (passwordKey().isEmpty()) throw Refusal(noKey);
            values += {"dzn_password", encrypt(password, passwordKey())};
        }
        form.rows().put(form.code(), values);
        return form.code();
    };
    const auto hasPassword = [](const Form& form) {
        return !form.value("password").isEmpty() || form.value("has_password") == "t";
    };
    editRow({.name = "TfmFranchiseDuzonIUSetup",
             .title = "더존 IU 본사 설정",
             .stored = Stored{.table = "edm_franchise_duzon_iu",
                              .code = "dzn_franchise_idx",
                              .owner = {},
                              .write = write},
             .fields = fields,
             .checks = whileInUse("dzn_use_yn", "사용여부를 확인해주십시오.",
                                  {required("dzn_ip", "IP를 확인해주십시오."),
                                   hasPort("dzn_port", "PORT를 확인해주십시오."),
                                   required("dzn_id", "ID를 확인해주십시오."),
                                   {"password", hasPassword, "PASSWORD를 확인해주십시오.", Check::Always},
                                   required("dzn_co_cd", "회사코드를 확인해주십시오."),
                                   required("dzn_yesan_danwe", "예산단위코드를 확인해주십시오."),
                                   required("dzn_co_nm", "회사명칭을 확인해주십시오."),
                                   required("dzn_id_write", "부서코드를 확인해주십시오."),
                                   required("dzn_cd_wdept", "직원코드를 확인해주십시오."),
                                   required("dzn_acct_cd_left1", "외상매출금을 확인해주십시오."),
                                   required("dzn_acct_cd_right1", "상품매출액을 확인해주십시오."),
                                   required("dzn_acct_cd_right2", "부가세예수금을 확인해주십시오.")}),
             .statement = R"(
                 select dzn_franchise_idx, dzn_ip, dzn_port, dzn_id, dzn_password is not null as has_password, dzn_co_cd,
                        dzn_yesan_danwe, dzn_co_nm, dzn_id_write, dzn_cd_wdept, dzn_acct_cd_left1, dzn_acct_cd_right1,
                        dzn_acct_cd_right2, coalesce(dzn_use_yn, 'Y') as dzn_use_yn
                 from (values (:dzn_franchise_idx::text)) f (dzn_franchise_idx)
                 left join edm_franchise_duzon_iu using (dzn_franchise_idx))",
             .texts = {.failed = "작업에 실패하였습니다."},
             .buttons = {"저장", "닫기"},
             .onOpen =
                 [](FormDialog& dialog) {
                     if (dialog.form().value("has_password") == "t")
                         dialog.form().control<QLineEdit>("password")->setPlaceholderText("●●●●●●●●");
                 }},
            GetFranchiseIdx());
}

std::optional<AccountingServer> readBookingServer()
{
    const db::Rows rows =
        readRows("select * from edm_franchise_duzon_iu where dzn_franchise_idx = :franchise");
    if (rows.isEmpty()) {
        ShowMsg("환경설정을 확인해주십시오.");
        return {};
    }
    const db::Row row = rows.first();
    const QString password = decrypt(row.text("dzn_password"), passwordKey());
    if (!row.isYes("dzn_use_yn"))
        ShowMsg("사용안함으로 설정되어있습니다.");
    else if (row.integer("version_no") != bookingVersion)
        ShowMsg("버전이 일치하지 않습니다.\nDarevODU를 업데이트 하십시오.");
    else if (password.isEmpty())
        ShowMsg(passwordKey().isEmpty() ? noKey : "PASSWORD를 다시 입력해주십시오.");
    else
        return AccountingServer{row.text("dzn_ip"), row.integer("dzn_port"), row.text("dzn_id"), password,
                                "NEOE"};
    return {};
}

static const Choices appliedOrNot{{"Y", "적용"}, {"N", "미적용"}};

static QString businessNumber(const Form& form)
{
    return form.value("dzn_no_company").remove('-').remove(' ');
}

// A store that is switched off may keep what it has, or have none.
static bool hasBusinessNumber(const Form& form)
{
    static const QRegularExpression tenDigits(R"(\A[0-9]{10}\z)");
    const QString number = businessNumber(form);
    return number.contains(tenDigits) ||
           (form.value("dzn_use_yn") != "Y" && (number.isEmpty() || !form.hasChanged("dzn_no_company")));
}

static DialogEditor storeEditor()
{
    const QList<Field> fields{Field("store_nm", "EditStoreNm", "매장명").readOnly(),
                              Field("dzn_duzon_iu_code", "EditDznCode", "더존코드", 7),
                              Field("dzn_code_company", "EditDznCodeCompany", "거래처코드", 10),
                              Field("dzn_no_company", "EditDznNoCompany", "사업자번호").latin().apart(),
                              Field("dzn_use_yn", "EditDznUse", "적용여부", appliedOrNot)};
    const auto write = [fields](const Form& form) {
        db::Params values = valuesToPut(form, fields);
        if (form.hasChanged("dzn_no_company")) values += {"dzn_no_company", businessNumber(form)};
        form.rows().put(form.code(), values);
        return form.code();
    };
    return {
        .name = "TfmFranchiseDuzonIUStoreReg",
        .title = "더존 IU 매장 코드 등록",
        .stored = Stored{.table = "erp_duzon_iu_store", .code = "dzn_store_idx", .owner = {}, .write = write},
        .fields = fields,
        .checks = whileInUse("dzn_use_yn", "적용여부를 확인해주십시오.",
                             {required("dzn_duzon_iu_code", "더존코드를 확인해주십시오."),
                              required("dzn_code_company", "거래처코드를 확인해주십시오."),
                              required("dzn_no_company", "사업자번호를 확인해주십시오.")}) +
                  QList<Check>{{"dzn_no_company", hasBusinessNumber, "사업자번호를 확인해주십시오."}},
        .statement = R"(
            select s.store_idx as dzn_store_idx, s.store_nm, dzn_duzon_iu_code, dzn_code_company, dzn_no_company,
                   coalesce(dzn_use_yn, 'Y') as dzn_use_yn
            from directory.ecm_store_info s left join erp_duzon_iu_store z on z.dzn_store_idx = s.store_idx
            where s.store_idx = :dzn_store_idx)",
        .texts = {.failed = "작업에 실패하였습니다."},
        .buttons = {"저장", "닫기"},
    };
}

void showBookingStores(QWidget* owner)
{
    using grid::Centre;
    const Report report{
        .name = "TfmFranchiseDuzonIUStore",
        .title = "더존 IU 본사 매장코드 관리",
        .filters = {filter::choice("brand", "OptionBrand", "브랜드", brandChoices("전체", true)),
                    filter::choice("open", "OptionStoreUse", "개폐점",
                                   {{"", "전체"}, {"Y", "개점"}, {"N", "폐점"}}, "Y"),
                    filter::text("name", "OptionStoreNm", "매장명", {.after = "brand"}),
                    filter::choice("use", "OptionDznUse", "적용구분", Choices{{"", "전체"}} + appliedOrNot)},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"brand_nm", "브랜드명"},
                        {"store_nm", "매장명", grid::Text.wide(180)},
                        {"store_use", "개폐점", Centre},
                        {"dzn_duzon_iu_code", "연동코드", Centre},
                        {"dzn_code_company", "거래처코드", Centre},
                        {"dzn_no_company", "사업자코드", Centre.wide(110)},
                        {"dzn_use_yn", "적용여부", Centre}},
            .statement = R"(
                select s.store_idx as dzn_store_idx, b.brand_nm, s.store_nm,
                       case s.store_use when 'Y' then '개점' else '폐점' end as store_use, dzn_duzon_iu_code, dzn_code_company,
                       substr(dzn_no_company, 1, 3) || '-' || substr(dzn_no_company, 4, 2) || '-' || substr(dzn_no_company, 6, 5) as dzn_no_company,
                       case dzn_use_yn when 'Y' then '적용' end as dzn_use_yn
                from store_scope(:user, :brand, store_name => :name, open => :open, for_vouchers => true) s
                join directory.ecm_brand b using (brand_idx)
                left join erp_duzon_iu_store z on z.dzn_store_idx = s.store_idx
                where coalesce(z.dzn_use_yn, 'N') = :use or :use is null
                order by b.brand_nm, s.store_nm)",
            .key = {"dzn_store_idx"},
            .edit = editIn(storeEditor()),
        }},
        .actions = {{"BtnUpdate", "수정", [](ReportScreen& screen) { screen.command(Tool::Save); }}},
        .search = "갱신",
        .fillsAtOnce = true,
        .searchedBy = {"brand", "open", "use"},
    };
    ReportDialog(
        Reports{.name = report.name, .title = report.title, .tabs = {report}, .closeButton = "BtnCancel"},
        owner)
        .exec();
}

} // namespace ordering::links
