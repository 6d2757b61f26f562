#include "master/company/U_StoreManageEmployeeRegister.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"
#include "platform/db/table.h"
#include "platform/ui/message.h"
#include "screen/form.h"

#include <QApplication>

static const Choices yesNo{{"Y", "Y"}, {"N", "N"}};

static const QList<Field> fields{
    Field("us_code", "EditUsCode", "아이디", 12).capitals().fixed(),
    Field("us_pass", "EditUsPass", "비밀번호", Field::Secret).upTo(12),
    Field("us_name", "EditUsName", "사용자 명", 20),
    Field("us_use_yn", "EditUseYN", "사용여부", yesNo),
    Field("us_part", "EditUsPart", "부서", 40),
    Field("us_telno", "EditUsTelNo", "전화번호", Field::Phone),
    Field("us_cellphone", "EditUsCellNo", "휴대번호", Field::Phone),
    Field("erp_caption", "EditCaption", "ERP 타이틀", 80),
    Field("erp_caption_use", "EditCaptionUse", "사용", yesNo).initially("N").beside(),
};

static const QList<Check> checks{
    required("us_code", "아이디를 확인해주십시오."),
    unique("us_code", "아이디가 이미 존재합니다. 확인해주십시오.", R"(
        select from directory.erp_user where upper(us_code) = :us_code and us_idx is distinct from :us_idx)"),
    required("us_name", "사용자 명을 확인해주십시오."),
    whenNew(required("us_pass", "비밀번호를 확인해주십시오.")),
    required("erp_caption_use", "ERP타이틀을 확인해주십시오."),
};

static constexpr auto stored = R"(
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

// The tills of a store show its supervisor.
static constexpr auto tellStores = R"(
    update ss_etc_option
    set note = case title when 'FRANEMPNM' then :us_name else :us_cellphone end,
        upddt = to_char(sysdate(), 'YYYY-MM-DD'), send_yn = 'N'
    where title in ('FRANEMPNM', 'FRANTELNO') and posno = '001'
      and store_idx in (select store_idx from erp_store_supervisor where is_supervisor = 1 and user_idx = :us_idx))";

static void insertUser(Form& form, const QString& user, const QString& store)
{
    const bool isStore = !store.isEmpty();
    db::insertRow(tenant(), {"directory", "erp_user"},
                  form.values("us_") + db::Params{{"us_idx", user},
                                                  {"franchise_idx", GetFranchiseIdx()},
                                                  {"us_store_idx", store},
                                                  {"us_cls0", isStore ? "STDU" : "MSTR"},
                                                  {"us_fran_or_store", isStore ? "2" : "1"},
                                                  {"us_ctrl_store_type", "0"}});
    if (isStore) return;
    for (const char* statement : {addBrands, addStores})
        tenant().exec(statement, {{"us_idx", user}, {"franchise", GetFranchiseIdx()}});
}

static bool updateUser(Form& form, const QString& user)
{
    if (db::updateRows(tenant(), {"directory", "erp_user"}, {{"us_idx", user}},
                       form.values("us_") + db::Params{{"us_update_date", GetServerDate()}}) != 1)
        return false;
    if (form.hasChanged("us_name") || form.hasChanged("us_cellphone"))
        tenant().exec(tellStores, form.parameters(tellStores));
    return true;
}

QString ShowUserEditor(const QString& user, const QString& store)
{
    FormDialog dialog("TfmStoreManageEmployeeRegister", "사용자 관리 등록 / 수정", fields, checks,
                      QApplication::activeWindow());
    QString saved = user;
    dialog.failure = "등록에 실패하였습니다.";
    dialog.save = [&](Form& form) {
        if (!form.isNew()) {
            if (!updateUser(form, user)) throw db::Error("the user is gone");
        } else {
            saved = GetNameServerLinkSeq("I", "ERPUSER");
            if (saved.isEmpty()) {
                ShowMsg("자동키 생성에 실패하였습니다.");
                return false;
            }
            insertUser(form, saved, store);
        }
        const db::Params key{{"us_idx", saved}}, title = form.values("erp_");
        const db::Name titles("directory", "erp_user_info");
        if (db::updateRows(tenant(), titles, key, title) == 0) db::insertRow(tenant(), titles, key + title);
        return true;
    };
    dialog.open(stored, {{"us_idx", user}});
    if (user.isEmpty()) dialog.form().setValue("us_pass", GetInstallationSetting("INITIAL_PASSWORD"));
    return dialog.exec() == QDialog::Accepted ? saved : QString();
}
