#include "master/company/screens.h"
#include "screen/reports/report.h"

static const Report loginView{
    .name = "TfmLoginView",
    .title = "로그인 정보",
    .filters = {filter::period({.label = "날짜 조건", .toObject = "OptionEndDate", .firstDay = -1}),
                filter::flag("with_older", "OptionAllView", "전체 보기")},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {{"OPTION_NM", "프로그램 구분", grid::Centre},
                    {"US_NAME", "사용자명"},
                    {"LOGIN_DATE", "로그인 시간", grid::Moment},
                    {"LOGOUT_DATE", "로그아웃 시간", grid::Moment},
                    {"APP_VERSION", "버젼", grid::Centre},
                    {"COMPUTER_NAME", "컴퓨터명"},
                    {"IP_ADDRESS", "IP 주소"}},
        .statement = R"(
            select p.option_nm, u.us_name, l.login_date, nullif(l.logout_date, l.login_date) as logout_date,
                   l.app_version, l.computer_name, l.ip_address
            from (select * from directory.edm_login
                  union all
                  select * from directory.elg_edm_login where :with_older) l
            join directory.erp_user u on u.us_idx = l.employee_idx
            join local_option_list p on p.option_type = 'LOGIN_TYPE' and p.option_cd = l.login_type
            where u.franchise_idx = :franchise and l.login_date >= :from::date and l.login_date < :to::date + 1
              and (u.us_store_idx = :own_store and u.us_fran_or_store = '2'
                   or :own_store is null and u.us_fran_or_store in ('1', '3', '4'))
            order by l.login_date desc, u.us_name)",
    }},
    .tools = Tool::Refresh,
    .fillsAtOnce = true,
};

void ShowLoginViewForm()
{
    showReport(loginView);
}
