#include "master/company/screens.h"
#include "master/company/words.h"
#include "subjects/filters.h"

using namespace master::company;

static const Report storeUserList{
    .name = "TfmStoreUserList",
    .title = "매장 별 사용자 관리",
    .filters = {filter::brand(filter::BrandFirst::ByLogin, {.label = "브랜드"}),
                filter::store({.servesOnce = true}), filter::text("name", "OptionUserName", "사용자"),
                filter::text("id", "OptionID", "아이디"),
                filter::choice("open", "OptionStoreOpen", "개 / 폐점", Choices{{"", "선택"}} + openOrClosed)},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {{"BRAND_NM", "브랜드명"},
                    {"STORE_NM", "매장명"},
                    {"US_NAME", "사용자명"},
                    {"US_CODE", "아이디"},
                    yesOrNo("US_USE_YN", "재직구분", "재직", "퇴사"),
                    {"US_TELNO", "전화번호"},
                    yesOrNo("STORE_USE", "개점", "개점", "폐점")},
        .statement = R"(
            select u.us_idx, b.brand_nm, s.store_nm, u.us_name, u.us_code, u.us_use_yn, u.us_telno, s.store_use
            from directory.ecm_store_info s
            join directory.ecm_brand b using (brand_idx)
            join directory.erp_user u on u.us_store_idx = s.store_idx and u.us_fran_or_store = '2'
            where s.store_idx = any(:stores) and has_plain_text(u.us_name, :name) and has_plain_text(u.us_code, :id)
            order by b.brand_nm, s.store_nm, u.us_name)",
        .key = {"US_IDX"},
        .excel = "매장별사용자_%brand%(%today%)",
        .sheet = "%today%",
        .excelToReport = true,
    }},
    .search = "검색",
    .fillsAtOnce = true,
    .searchedBy = {"*"},
};

void ShowStoreUserListForm()
{
    showReport(storeUserList);
}
