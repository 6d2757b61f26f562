#include "subjects/group_login.h"

#include "common/authentication.h"
#include "platform/ui/busy.h"
#include "screen/dialogs/picker.h"

static const Picker TfmFranAutoLogin{.name = "TfmFranAutoLogin",
                                     .title = "프랜차이즈 로그인",
                                     .columns = {{"franchise_nm", "프랜차이즈", grid::Text},
                                                 {"us_fran_or_store_txt", "구분", grid::Centre},
                                                 {"us_code", "사용자코드", grid::Text},
                                                 {"us_name", "사용자명", grid::Text}},
                                     .statement = R"(
        select u.us_idx, f.franchise_nm, u.us_code, u.us_name,
               case u.us_fran_or_store when '1' then '본사' when '2' then '매장' when '4' then '업체'
                   when '3' then concat_ws(' ', '센터', c.center_name) else '기타' end as us_fran_or_store_txt
        from erp_user_auto_login l
        join directory.erp_user u
          on u.us_idx = case when l.master_user_idx = :user then l.franchise_user_idx else l.master_user_idx end
        join directory.ecm_franchise f on f.franchise_idx = u.franchise_idx
        left join ecm_controlcenter_all c
          on c.franchise_idx = u.franchise_idx and c.center_code = u.us_store_idx and u.us_cls0 = 'CNTR'
        where :user in (l.master_user_idx, l.franchise_user_idx)
          and u.us_idx in (select other_idx from linked_user where us_idx = :user)
        order by f.franchise_nm, u.us_code)"};

QString ShowFranchiseAutoLogin()
{
    const std::optional<db::Row> account = pickRow(TfmFranAutoLogin, {});
    return account ? account->text("us_idx") : QString();
}

Action switchLoginButton(const QString& menuItem)
{
    return {"BtnAutoLogin", "로그인 변경", [menuItem](ReportScreen&) {
                if (const QString user = ShowFranchiseAutoLogin(); !user.isEmpty()) {
                    ui::keepInput(false); // it was meant for the windows of this login
                    ReLoginAndOpen(user, menuItem);
                }
            }};
}
