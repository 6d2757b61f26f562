#include "master/company/partner.h"
#include "master/company/screens.h"
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"

using namespace master::company;

static const RowEditor consignor{
    .stored = Stored{.table = "ecm_consignor",
                     .code = "cons_code",
                     .codes = {.by = CodeRule::Proposed},
                     .stamps = {stamp::time("reg_dt").whenNew(), stamp::time("upd_dt")},
                     .alsoSave = PartnerLogin{"cons_", LoginKind::Consignor, "CONS"}},
    .newButton = "bsSkinButton2",
    .saveButton = "bsSkinButton3",
    .fields = partnerFields("cons_", "위탁업체명", {},
                            {Field("pur_cd", "위탁업체코드", 5).unlisted(),
                             Field("cons_commission", "수수료율", 2).unit("%").beside().unlisted(),
                             partnerInUse("cons_")}),
    .checks =
        {
            unique("cons_name", "동일한 위탁업체명이 있습니다."),
            required("cons_name", "위탁처명을 입력하세요."),
            whenNew(required("cons_id", "사용자아이디를 입력하세요.")),
            whenNew(required("cons_pw", "패스워드를 입력하세요.")),
            required("cons_empnm", "담당자를 입력하세요."),
            whenNew(unique("cons_id", "동일한 ID가 있습니다.",
                           "select from ecm_consignor where upper(cons_id) = :cons_id")),
            whenNew(unique("cons_id", "사용자 아이디가 존재하여 사용할 수 없습니다.",
                           "select from directory.erp_user where upper(us_code) = :cons_id")),
        },
    .codeTaken = "동일한 위탁업체코드가 있습니다.",
};

static const Report consignors{
    .name = "TfmDistributionConsignor",
    .title = "위탁업체 관리",
    .filters = {filter::text("name", "EdName", "위탁업체명")},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "* 코드를 클릭하시면 해당 위탁업체 정보가 우측에 출력됩니다.",
        .columns = columnsOf(consignor, 2),
        .statement = R"(
            select row_number() over (order by cons_code) as rownum, :fields
            from ecm_consignor where franchise_idx = :franchise and has_plain_text(cons_name, :name)
            order by cons_code)",
        .key = {"CONS_CODE"},
        .excel = "위탁관리",
        .sheet = "위탁 관리",
        .editor = &consignor,
    }},
    .refusesStores = true,
};

void ShowDistributionConsignorForm()
{
    showReport(consignors);
}
