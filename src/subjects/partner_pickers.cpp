#include "subjects/partner_pickers.h"

#include "screen/dialogs/picker.h"
#include "subjects/filters.h"

static const Picker purchaseCompanySelect{
    .name = "TfmPurchaseCompanySelect",
    .title = "매입처 목록 선택",
    .filters = {filter::text("search", "EditPurchaseName", "매입처명")},
    .columns = {{"PURCHASE_CODE", "매입처 코드", grid::Centre}, {"PURCHASE_NAME", "매입처명"}},
    .statement = R"(
        select purchase_code, purchase_name from ecm_purchasecompany
        where franchise_idx = :owner and has_text(purchase_name, :search)
        order by purchase_name)",
    .key = {"purchase_code"},
    .grid = "bsSkinDBGrid1",
    .cancel = {"BtnCancel", "취소"},
};

static const Picker controlCenterSelect{
    .name = "TfmControlCenterSelect",
    .title = "물류센터 목록 선택",
    .filters = {filter::text("search", "EditCenterName", "물류센터명")},
    .columns = {{"CENTER_CODE", "물류센터 코드", grid::Centre}, {"CENTER_NAME", "물류센터명"}},
    .statement = R"(
        select center_code, center_name from ecm_controlcenter_all
        where franchise_idx = :owner and has_text(center_name, :search)
          and (center_code = :own_center or :own_center is null)
        order by center_name)",
    .key = {"center_code"},
    .grid = "bsSkinDBGrid1",
    .cancel = {"BtnCancel", "취소"},
};

static const Picker companySearch{
    .name = "TfmCompanySearch",
    .title = "거래처 검색",
    .filters = {filter::choice("use", "EditUseSearch", "사용", {{"", "선택"}, {"Y", "Y"}, {"N", "N"}}, "Y"),
                filter::text("search", "EditProdNMSh", "거래처명"),
                filter::text("phone", "EditTelSh", "담당자연락처")},
    .columns = {{"COM_IN_CD", "코드", grid::Centre},
                {"COM_IN_NAME", "거래처명"},
                {"COM_IN_CEO_NAME", "대표자명", grid::Centre},
                {"COM_IN_BUSINESS_LICENSE", "사업자번호"},
                {"COM_IN_RESPONSIBILITY_TEL", "담당자연락처"},
                {"COM_IN_TEL", "전화번호"},
                {"KIND_TXT", "개인/법인", grid::Centre},
                {"COM_IN_REGISTRATION_NUMBER", "주민/법인번호"},
                {"COM_IN_BUSINESS_TYPE", "업종"},
                {"COM_IN_BUSINESS_CONDITION", "업태"},
                {"COM_IN_RESPONSIBILITY", "담당자", grid::Centre},
                {"COM_IN_FAX", "팩스번호"},
                {"COM_IN_EMAIL", "EMail"},
                {"COM_IN_REMARK", "REMARK"},
                {"COM_IN_POSTAL_CODE", "우편번호", grid::Centre},
                {"COM_IN_ADDRESS", "주소"},
                {"COM_IN_DETAIL_ADDRESS", "상세주소"},
                {"COM_IN_BANK", "은행"},
                {"COM_IN_ACCOUNT_NUMBER", "계좌번호"},
                {"YN_TXT", "사용여부", grid::Centre},
                {"COM_IN_USER_CODE", "관리코드", grid::Centre},
                {"COM_IN_DATE", "등록일자", grid::Day}},
    .statement = R"(
        select *, case upper(com_in_use_yn) when 'Y' then '사용' when 'N' then '중지' else '에러' end as yn_txt,
               case upper(com_in_business_kind) when '1' then '개인' when '2' then '법인' else '미지정' end as kind_txt
        from erp_company_input
        where store_idx = :owner and has_text(com_in_name, :search)
          and (com_in_use_yn = :use or :use is null)
          and (com_in_responsibility_tel = :phone or :phone is null)
        order by com_in_cd)",
    .key = {"com_in_cd"},
    .grid = "GridLargeGroup",
    .accept = {"BtnOK", "확인"},
    .cancel = {"BtnCancel", "취소"},
};

static const Picker franStoreUserView{
    .name = "TfmFranStoreUserView",
    .title = "직원 조회",
    .filters = {filter::text("search", "EditUserName", "사용자")},
    .columns = {{"US_CODE", "사용자코드"},
                {"US_NAME", "사용자명"},
                {"US_USE_YN_TXT", "근무여부", grid::Centre}},
    .statement = R"(
        select us_idx, us_code, us_name, case us_use_yn when 'Y' then '사용' else '중지' end as us_use_yn_txt
        from directory.erp_user
        where franchise_idx = :owner and us_cls0 = :class and has_text(us_name, :search)
        order by us_name)",
    .key = {"us_idx"},
    .search = {"BtnSelect", "갱신"},
    .cancel = {"BtnCancel", "닫기"},
};

static bool findOrPick(const Picker& picker, const QString& owner, QString& code, QString& name)
{
    const auto row = findOrPickRow(picker, name, {{"owner", owner}}, code);
    if (!row) return false;
    code = row->text(picker.columns[0].field);
    name = row->text(picker.columns[1].field);
    return true;
}

bool SelectPurchaseCompany(const QString& franchise, QString& code, QString& name)
{
    return findOrPick(purchaseCompanySelect, franchise, code, name);
}

bool SelectControlCenter(const QString& franchise, QString& code, QString& name)
{
    return findOrPick(controlCenterSelect, franchise, code, name);
}

bool SearchClientCompany(const QString& store, QString& code, QString& name)
{
    return findOrPick(companySearch, store, code, name);
}

bool ShowFranStoreUserView(const QString& franchise, const QString& userClass, QString& user, QString& name)
{
    const auto row = pickRow(franStoreUserView, {}, {{"owner", franchise}, {"class", userClass}}, user);
    if (!row) return false;
    user = row->text("us_idx");
    name = row->text("us_name");
    return true;
}
