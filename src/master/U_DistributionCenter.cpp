#include "common/dm.h"
#include "common/franchise_group.h"
#include "master/partner_login.h"
#include "master/screens.h"
#include "screen/report.h"
#include "screen/row_editor.h"
#include "screen/subjects.h"

// In a franchise group the login also stands for every member, whose number follows the ID.
static bool isLoginFree(const Form& form)
{
    return tenant()
        .query("select from directory.erp_user where upper(us_code) = any(:ids)",
               {{"ids", GetFranchiseGroupSeq(form.value("center_id"))}})
        .isEmpty();
}

static const RowEditor center{
    .table = "ecm_controlcenter",
    .code = "center_code",
    .codes = {.ofGroup = true, .last = 100},
    .newButton = "BtnCenterNew",
    .saveButton = "BtnSaveCenter",
    .fields =
        {
            Field("center_code", "코드", 3).readOnly(),
            Field("center_name", "센터명", 120),
            Field("center_id", "아이디", 12).capitals().fixed().unlisted(),
            Field("center_pw", "패스워드", Field::Secret).upTo(8).beside(),
            Field("center_ceo_nm", "대표자", 10),
            Field("center_biz_no", "사업자번호", 12),
            Field("center_corporate_no", "주민/법인번호", 15).beside(),
            Field("center_corporate_type", "개인/법인", Choices{{"1", "개인"}, {"2", "법인"}}).initially("2"),
            Field("center_business_type", "업종", 50),
            Field("center_business_condition", "업태", 50),
            Field("center_empnm", "담당자", 12),
            Field("center_emp_telno", "담당자연락처", 20).beside(),
            Field("center_business_telno", "전화번호", 20),
            Field("center_business_fax", "FAX번호", 20).beside(),
            Field("center_zip_no", "우편번호", 7).readOnly(),
            Field("center_addr", "주소", 100).readOnly(),
            Field("center_addrdetail", "상세주소", 100),
            Field("center_use_yn", "사용여부", Choices{{"Y", "사용"}, {"N", "미사용"}}).unlisted(),
            Field("reg_dt", "등록일자", 20).readOnly().beside(),
        },
    .checks =
        {
            required("center_code", "신규등록 버튼을 클릭하세요."),
            unique("center_name", "동일한 물류센터명이 있습니다.", R"(
                select from ecm_controlcenter where franchise_idx = :franchise and center_code <> :center_code
                and upper(center_name) = upper(:center_name))"),
            required("center_name", "거래처명을 입력하세요."),
            whenNew(required("center_id", "사용자아이디를 입력하세요.")),
            whenNew(required("center_pw", "패스워드를 입력하세요.")),
            required("center_empnm", "담당자를 입력하세요."),
            whenNew(unique("center_id", "동일한 ID가 있습니다.",
                           "select from ecm_controlcenter where upper(center_id) = :center_id")),
            whenNew(
                unique("center_code", "동일한 물류센터코드가 있습니다.\r신규버튼을 다시 클릭해 주세요.", R"(
                select from ecm_controlcenter where franchise_idx = :franchise and center_code = :center_code)")),
            whenNew({"center_id", isLoginFree, "사용자 아이디가 존재하여 사용할 수 없습니다."}),
        },
    .createdAt = {"reg_dt"},
    .changedAt = {"upd_dt"},
    .alsoSave = PartnerLogin{"center_", LoginKind::Center, "CNTR"},
    .reason = "%1",
};

static const Report distributionCenters{
    .name = "TfmDistributionCenter",
    .title = "물류센터 관리",
    .filters = {filter::text("name", "EdName", "센터명")},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "* 코드를 클릭하시면 해당 센터정보가 우측에 출력됩니다.",
        .columns = columnsOf(center, 2),
        .statement = R"(
            select row_number() over (order by center_code) as rownum, center_code, center_name, center_id,
                   center_ceo_nm, center_biz_no, center_corporate_no, center_corporate_type, center_business_type,
                   center_business_condition, center_empnm, center_emp_telno, center_business_telno,
                   center_business_fax, center_zip_no, center_addr, center_addrdetail, center_use_yn, reg_dt
            from ecm_controlcenter
            where franchise_idx = :franchise and (strpos(upper(center_name), upper(:name)) > 0 or :name is null)
            order by center_code)",
        .key = {"CENTER_CODE"},
        .excel = "물류센터관리",
        .sheet = "물류센터 관리",
        .editor = &center,
    }},
    .refusesStores = true,
};

void ShowDistributionCenterForm()
{
    showReport(distributionCenters);
}
