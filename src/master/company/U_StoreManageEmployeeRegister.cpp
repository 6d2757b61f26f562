#include "master/company/U_StoreManageEmployeeRegister.h"

#include "common/dm.h"
#include "screen/reports/row_editor.h"

static const Choices yesNo{{"Y", "Y"}, {"N", "N"}};

static const QList<Field> employeeFields{
    Field("us_code", "EditUsCode", "아이디", 12).capitals().fixed(),
    Field("us_pass", "EditUsPass", "비밀번호", Field::Secret).upTo(12),
    Field("us_name", "EditUsName", "사용자 명", 20),
    Field("us_use_yn", "EditUseYN", "사용여부", yesNo),
    Field("us_part", "EditUsPart", "부서", 40),
    Field("us_telno", "EditUsTelNo", "전화번호", Field::Phone),
    Field("us_cellphone", "EditUsCellNo", "휴대번호", Field::Phone),
    Field("erp_caption", "EditCaption", "ERP 타이틀", 80).apart("title"),
    Field("erp_caption_use", "EditCaptionUse", "사용", yesNo).initially("N").beside().apart("title"),
};

static const QList<Check> employeeChecks{
    required("us_code", "아이디를 확인해주십시오."),
    unique("us_code", "아이디가 이미 존재합니다. 확인해주십시오.", R"(
        select from directory.erp_user where upper(us_code) = :us_code and us_idx is distinct from :us_idx)"),
    required("us_name", "사용자 명을 확인해주십시오."),
    whenNew(required("us_pass", "비밀번호를 확인해주십시오.")),
    required("erp_caption_use", "ERP타이틀을 확인해주십시오."),
};

static constexpr auto storedUser = R"(
    select u.us_idx, u.us_code, u.us_name, u.us_use_yn, u.us_part, u.us_telno, u.us_cellphone,
           i.erp_caption, coalesce(i.erp_caption_use, 'N') as erp_caption_use
    from directory.erp_user u left join directory.erp_user_info i on i.us_idx = u.us_idx
    where u.us_idx = :us_idx and u.franchise_idx = :franchise
      and (u.us_store_idx = :own_store or :own_store is null))";

// What head office's users may see is chosen later: nothing is ticked yet.
static constexpr auto addBrands = R"(
    insert into erp_user_brand_mng (ubm_idx, brand_idx, us_idx, manager_check)
    select sql_get_seq('I', 'USERBRANDMNG', 5), brand_idx, :us_idx, 0
    from directory.ecm_brand where franchise_idx = :franchise)";
static constexpr auto addStores = R"(
    insert into erp_user_store_mng (usm_idx, store_idx, us_idx, manager_check)
    select sql_get_seq('I', 'USERSTOREMNG', 5), s.store_idx, :us_idx, 0
    from directory.ecm_store_info s join directory.ecm_brand b using (brand_idx) where b.franchise_idx = :franchise)";

// The tills of a store show its supervisor, as stored: somebody else may have changed the number.
static constexpr auto tellStores = R"(
    update ss_etc_option
    set note = case title when 'FRANEMPNM' then us_name else us_cellphone end,
        upddt = to_char(sysdate(), 'YYYY-MM-DD'), send_yn = 'N'
    from directory.erp_user
    where us_idx = :us_idx and title in ('FRANEMPNM', 'FRANTELNO') and posno = '001'
      and store_idx in (select store_idx from erp_store_supervisor where is_supervisor = 1 and user_idx = :us_idx))";

static const Stored titles{.table = {"directory", "erp_user_info"},
                           .code = "us_idx",
                           .owner = {},
                           .stamps = {stamp::value("erp_caption_use", "N").whenNew()}};

QString ShowUserEditor(const QString& user, const QString& store)
{
    const bool isStore = !store.isEmpty();
    const auto saveRest = [isStore](const Form& form) {
        StoredRows(titles).put(form.code(), form.values("title"));
        if (form.isNew() && !isStore) {
            form.exec(addBrands);
            form.exec(addStores);
        }
        if (!form.isNew() && (form.hasChanged("us_name") || form.hasChanged("us_cellphone")))
            form.exec(tellStores);
    };
    const auto proposePassword = [](FormDialog& dialog) {
        if (dialog.form().isNew())
            dialog.form().setValue("us_pass", GetInstallationSetting("INITIAL_PASSWORD"));
    };
    return editRow(
        {.name = "TfmStoreManageEmployeeRegister",
         .title = "사용자 관리 등록 / 수정",
         .stored = Stored{.table = {"directory", "erp_user"},
                          .code = "us_idx",
                          .codes = {.by = CodeRule::Sequence, .sequence = "ERPUSER"},
                          .stamps = {stamp::value("us_store_idx", store).whenNew(),
                                     stamp::value("us_cls0", isStore ? "STDU" : "MSTR").whenNew(),
                                     stamp::value("us_fran_or_store", isStore ? "2" : "1").whenNew(),
                                     stamp::value("us_ctrl_store_type", "0").whenNew(),
                                     stamp::time("us_update_date").whenChanged()},
                          .alsoSave = saveRest},
         .fields = employeeFields,
         .checks = employeeChecks,
         .statement = storedUser,
         .texts = {.failed = "등록에 실패하였습니다."},
         .onOpen = proposePassword},
        user);
}
