#include "common/franchise_group.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "subjects/filters.h"

using namespace master::company;

static grid::Columns userColumns(const grid::Columns& afterKind = {})
{
    using grid::Centre;
    return grid::Columns{grid::Column("US_FRAN_OR_STORE", "구분", Centre.wide(44))
                             .named({{"1", "본사"}, {"3", "센터"}})} +
           afterKind +
           grid::Columns{
               {"US_CODE", "사용자코드", grid::Text.wide(80)}, {"US_NAME", "사용자명", grid::Text.wide(70)},
               {"US_USE_YN", "사용자 사용여부", Centre},       {"US_PART", "부서", grid::Text.wide(70)},
               {"US_STORE_IDX", "센터코드", Centre.wide(60)},  {"CENTER_NAME", "센터명", grid::Text.wide(80)},
               {"CENTER_USE_YN", "센터 사용여부", Centre}};
}

static Choices members(const FilterBar&)
{
    return IsGroupMasterLogin() ? groupFranchiseChoices() : Choices();
}

// A user of the master has one link.
static void SetGroupLink(ReportScreen& screen, const db::Row&)
{
    screen.write(R"(
        with earlier as (delete from erp_user_auto_login
                         where master_franchise_idx = :franchise and master_user_idx = :master_user_idx)
        insert into erp_user_auto_login (master_franchise_idx, master_user_idx, franchise_idx, franchise_user_idx)
        values (:franchise, :master_user_idx, :franchise_idx, :us_idx))",
                 ReportScreen::Current, 1, "설정 작업에 실패하였습니다.");
}

// The select counts as a row: a user without a link is no failure.
static constexpr auto deleteGroupLink = R"(
    with link as (delete from erp_user_auto_login
                  where master_franchise_idx = :franchise and master_user_idx = :master_user_idx
                    and franchise_user_idx = :us_idx)
    select)";

static const Report franGroupLogin{
    .name = "TfmFranGroupLogin",
    .title = "프랜차이즈별 로그인 관리",
    .filters = {filter::text("name", "OptionUserNm", "사용자"),
                filter::choice("kind", "OptionGubun", "구분", {{"", "전체"}, {"1", "본사"}, {"3", "센터"}},
                               "1")},
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "사용자 목록",
                  .columns = userColumns(),
                  .statement = R"(
            select u.us_idx as master_user_idx, u.us_fran_or_store, u.us_code, u.us_name, u.us_use_yn, u.us_part,
                   u.us_store_idx, c.center_name, c.center_use_yn
            from directory.erp_user u
            left join ecm_controlcenter c
                   on c.franchise_idx = :franchise and c.center_code = u.us_store_idx and u.us_cls0 = 'CNTR'
            where u.franchise_idx = :franchise and u.us_fran_or_store in ('1', '3')
              and (u.us_fran_or_store = :kind or :kind is null) and has_plain_text(u.us_name, :name)
            order by u.us_fran_or_store, u.us_name)",
                  .key = {"MASTER_USER_IDX"},
              },
              {
                  .name = "DBAdvGrid2",
                  .title = "프랜차이즈 목록",
                  .filled = List::ByRow,
                  .columns = userColumns({grid::Column("SETVALUE", "설정", grid::Centre.wide(50)).marked()}),
                  .statement = R"(
            select u.us_idx, u.franchise_idx, u.us_fran_or_store, u.us_code, u.us_name, u.us_use_yn, u.us_part,
                   u.us_store_idx, c.center_name, c.center_use_yn,
                   (select min('설정') from erp_user_auto_login l
                    where l.master_franchise_idx = :franchise and l.master_user_idx = :master_user_idx
                      and l.franchise_idx = u.franchise_idx and l.franchise_user_idx = u.us_idx) as setvalue
            from erp_user_group u
            left join ecm_controlcenter_all c
                   on c.franchise_idx = u.franchise_idx and c.center_code = u.us_store_idx and u.us_cls0 = 'CNTR'
            where u.master_franchise_idx = :franchise and u.franchise_idx = :member and u.us_fran_or_store in ('1', '3')
            order by u.us_fran_or_store, u.us_name)",
                  .key = {"US_IDX"},
                  .onDoubleClick = inColumn("SETVALUE", SetGroupLink),
                  .remove = Removal{.statement = deleteGroupLink, .failed = "삭제 작업에 실패하였습니다."},
                  .filters = {filter::choice(
                                  "member",
                                  {.object = "OptionFranchise", .label = "프랜차이즈", .choices = members}),
                              filter::memberLink()},
              }},
    .tools = Tools(Tool::Refresh) | Tool::Delete,
    .search = "갱신",
    .fillsAtOnce = true,
    .refusesStores = true,
    .searchedBy = {"member"},
};

void ShowFranGroupLoginForm()
{
    showReport(franGroupLogin);
}
