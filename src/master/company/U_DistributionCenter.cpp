#include "common/dm.h"
#include "common/franchise_group.h"
#include "master/company/partner.h"
#include "master/company/screens.h"
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

using namespace master::company;

// In a franchise group the login also stands for every member, whose number follows the ID.
static bool isLoginFree(const Form& form)
{
    return tenant()
        .query("select from directory.erp_user where upper(us_code) = any(:ids)",
               {{"ids", GetFranchiseGroupSeq(form.value("center_id"))}})
        .isEmpty();
}

static const RowEditor center{
    .stored = Stored{.table = "ecm_controlcenter",
                     .code = "center_code",
                     .codes = {.by = CodeRule::Proposed, .last = 100, .ofGroup = true},
                     .stamps = {stamp::time("reg_dt").whenNew(), stamp::time("upd_dt")},
                     .alsoSave = PartnerLogin{"center_", LoginKind::Center, "CNTR"}},
    .newButton = "BtnCenterNew",
    .saveButton = "BtnSaveCenter",
    .fields = partnerFields("center_", "센터명", {}, {partnerInUse("center_")}),
    .checks =
        {
            unique("center_name", "동일한 물류센터명이 있습니다.", {.anyCase = true}),
            required("center_name", "거래처명을 입력하세요."),
            whenNew(required("center_id", "사용자아이디를 입력하세요.")),
            whenNew(required("center_pw", "패스워드를 입력하세요.")),
            required("center_empnm", "담당자를 입력하세요."),
            whenNew(unique("center_id", "동일한 ID가 있습니다.",
                           "select from ecm_controlcenter where upper(center_id) = :center_id")),
            whenNew({"center_id", isLoginFree, "사용자 아이디가 존재하여 사용할 수 없습니다."}),
        },
    .codeTaken = "동일한 물류센터코드가 있습니다.",
    .texts = {"데이터 저장에 성공하였습니다.", "데이터 저장에 실패하였습니다.%1",
              "데이터 수정에 성공하였습니다.", "데이터 수정에 실패하였습니다.%1"},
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
            select row_number() over (order by center_code) as rownum, :fields
            from ecm_controlcenter
            where franchise_idx = :franchise and has_plain_text(center_name, :name)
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
