#include "common/choices.h"
#include "common/login.h"
#include "common/lookups.h"
#include "master/company/screens.h"
#include "master/company/U_AdminSetup.h"
#include "master/company/U_StoreManageEmployeeRegister.h"
#include "master/company/U_UserBrandStoreMng.h"
#include "platform/ui/message.h"

#include "screen/reports/report.h"
#include "subjects/filters.h"

using grid::Centre, grid::Moment;

static QString openUser(ReportScreen& screen, const std::optional<db::Row>& user)
{
    // A new one is of head office, whichever kind is listed, and sees what head office sees.
    if (const QString kind = screen.valueOf("kind"); !user && (kind == "3" || kind == "4")) {
        ShowMsg("센터와 위탁업체의 사용자는 센터, 위탁업체와 함께 등록됩니다.\r"
                "본사 사용자는 구분을 '본사'로 선택한 후 등록해주십시오.");
        return {};
    }
    return ShowUserEditor(user ? user->text("us_idx") : QString(), screen.valueOf("store"));
}

// Logins of one kind, or those of head office, its centres and its consignors; those of stores only for one
// store.
static Report usersOf(const QString& title, const QList<MakeFilter>& filters, const db::Params& given,
                      const QList<Action>& actions = {})
{
    return {
        .name = "TfmStoreManageEmployee",
        .title = title,
        .filters = filters,
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"US_FRAN_OR_STORE_TEXT", "구분", Centre},
                        {"US_NAME", "사용자명"},
                        {"US_CODE", "아이디"},
                        {"US_USE_YN", "사용여부", Centre},
                        {"US_CTRL_STORE_TYPE_TXT", "조회조건", Centre},
                        {"US_PART", "부서"},
                        {"US_CREATE_DATE", "등록일", Moment},
                        {"US_UPDATE_DATE", "수정일", Moment}},
            .statement = R"(
                select u.us_idx, u.us_name, u.us_code, u.us_use_yn, u.us_part, u.us_create_date, u.us_update_date,
                       u.us_ctrl_store_type, k.option_nm as us_fran_or_store_text,
                       case u.us_ctrl_store_type
                           when '0' then case u.us_fran_or_store when '2' then '기본' else '미지정' end
                           when '1' then '전체매장' when '2' then '브랜드별' when '3' then '매장별'
                       end as us_ctrl_store_type_txt
                from directory.erp_user u
                left join local_option_list k on k.option_type = 'EMPLOYEE_TYPE' and k.option_cd = u.us_fran_or_store
                where u.franchise_idx = :franchise
                  and (u.us_use_yn = :use or :use is null)
                  and (u.us_fran_or_store = :kind or :kind is null and u.us_fran_or_store <> '2')
                  and (u.us_store_idx = :store or u.us_fran_or_store <> '2')
                order by u.us_fran_or_store, u.us_name)",
            .key = {"US_IDX"},
            .edit = openUser,
        }},
        .actions = actions,
        .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save,
        .check =
            [](ReportScreen& screen) {
                return screen.valueOf("kind") != "2" || !screen.valueOf("store").isEmpty();
            },
        .given = given,
        .searchedBy = {"*"},
    };
}

static const MakeFilter inUse =
    filter::choice("use", "OptionUseYn", "사용여부", Choices{{"", "선택"}} + inUseOrNot, "Y");

static void limitStores(ReportScreen& screen)
{
    const auto user = screen.rowWanted();
    if (!user) return;
    // The list may be older than the limit.
    const db::Rows now = readRows("select us_ctrl_store_type from directory.erp_user where us_idx = :key",
                                  {{"key", user->text("us_idx")}});
    const int type = (now.isEmpty() ? *user : now.first()).integer("us_ctrl_store_type");
    if (ShowUserVisibility(user->text("us_idx"), type)) screen.refresh();
}

static void limitMenu(ReportScreen& screen)
{
    if (const auto user = screen.rowWanted()) ShowMenuRights(user->text("us_idx"), screen.valueOf("store"));
}

static const Action menuRights{"BtnAdmin", "권한 설정", limitMenu};

static const Report usersOfHeadOffice =
    usersOf("본사 사용자 관리",
            {filter::choice("kind", "OptionGubun", "구분",
                            {{"", "전체"}, {"1", "본사"}, {"3", "센터"}, {"4", "위탁"}}, "1"),
             inUse},
            {{"store", ""}}, {{"BtnStoreMng", "조회조건 설정", limitStores}, menuRights});

// Only a store itself withholds menus from its users.
static Report usersOfStore(const QList<Action>& actions)
{
    return usersOf(
        "매장 사용자 관리",
        {filter::brand(filter::BrandFirst::ByLogin), filter::notForStores(filter::oneStore({})), inUse},
        {{"kind", "2"}}, actions);
}
static const Report usersOfAnyStore = usersOfStore({}), usersOfOwnStore = usersOfStore({menuRights});

void ShowStoreManageEmployeeForm(UsersOf whose)
{
    const Report& ofStores = IsStoreLogin() ? usersOfOwnStore : usersOfAnyStore;
    if (ReportScreen* screen = showReport(whose == UsersOf::Stores ? ofStores : usersOfHeadOffice))
        screen->search();
}
