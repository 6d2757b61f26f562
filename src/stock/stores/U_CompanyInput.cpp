#include "common/choices.h"
#include "screen/filters/filters.h"
#include "screen/reports/row_editor.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"
#include "subjects/post_code.h"

using namespace stock::stores;

// Unlike those of head office's partners, its numbers are stored with their dashes.
static DialogEditor supplierEditor()
{
    return {
        .name = "TfmCompanyInputDetail",
        .title = "거래처 등록 / 수정",
        .stored = Stored{.table = "erp_company_input",
                         .code = "com_in_cd",
                         .owner = ownStore,
                         .codes = {CodeRule::Database},
                         .stamps = {stamp::time("com_in_date", "yyyy-MM-dd").whenNew()}},
        .fields =
            {Field("com_in_cd", "EditProdCD", "코드", 8).readOnly().initially("자동생성").group("사업자"),
             Field("com_in_name", "EditProdNM", "거래처명", 20),
             Field("com_in_ceo_name", "EditCeoName", "대표자", 20),
             Field("com_in_business_license", "EditBNLicense", "사업자번호")
                 .inParts({3, 2, 5}, Field::WithDashes),
             Field("com_in_business_kind", "EditBizKind", "개인/법인",
                   {Field::Radio, {{"1", "개인"}, {"2", "법인"}}})
                 .initially("1"),
             Field("com_in_registration_number", "EditRegistrationNb", "주민/법인번호")
                 .inParts({6, 7}, Field::WithDashes),
             Field("com_in_business_type", "EditBNType", "업종", 30),
             Field("com_in_business_condition", "EditBNCondition", "업태", 30),
             Field("com_in_user_code", "EditUseCode", "관리코드", 4),
             Field("com_in_use_yn", "EditUseYN", "사용여부", inUseOrNot),
             Field("com_in_date", "EditDate", "등록일자", 10)
                 .readOnly()
                 .initially(QDate::currentDate().toString(Qt::ISODate)),
             Field("com_in_responsibility", "EditRes", "담당자", 20).groupBeside("연락처"),
             Field("com_in_responsibility_tel", "EditResTel", "담당자연락처", 15),
             Field("com_in_tel", "EditTel", "전화번호", 15),
             Field("com_in_fax", "EditFax", "팩스번호", 15),
             Field("com_in_email", "EditEmail", "E-MAIL", 20),
             Field("com_in_postal_code", "EditPost", "우편번호", 7)
                 .button("BtnFind", "찾기",
                         findAddress("com_in_postal_code", "com_in_address", "com_in_detail_address")),
             Field("com_in_address", "EditAddress", "주소", 50),
             Field("com_in_detail_address", "EditDetailAdd", "상세주소", 70),
             Field("com_in_bank", "EditBank", "은행", 30),
             Field("com_in_account_number", "EditAccNum", "계좌번호", 20),
             Field("com_in_remark", "EditREMARK", "REMARK", 50)},
        .checks = {required("com_in_name", "거래처명을 확인해주십시오."),
                   unique("com_in_name", "거래처명이 존재합니다.", StoredRows::Among{.anyCase = true})},
        .texts = {.failed = "등록 작업에 실패하였습니다.", .changeFailed = "수정 작업에 실패하였습니다."}};
}

void ShowCompanyInputForm()
{
    showToStore({.name = "TfmCompanyInput",
                 .title = "거래처등록",
                 .filters = {filter::disabled(filter::brand()), useFilter("EditUseSearch"),
                             filter::text("name", "EditProdNMSh", "거래처명", {.limit = 40})},
                 .lists = {{.name = "GridLargeGroup",
                            .columns = supplierColumns(),
                            .statement = R"(
                                select * from erp_company_input
                                where store_idx = :own_store and (com_in_use_yn = :use or :use is null) and has_text(com_in_name, :name)
                                order by com_in_name)",
                            .key = {"com_in_cd"},
                            .frozen = 2,
                            .edit =
                                [](ReportScreen& screen, const std::optional<db::Row>& row) {
                                    return editIn(supplierEditor())(screen, row); // with the day of now
                                }}},
                 .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save,
                 .searchButton = "BtnSearch",
                 .fillsAtOnce = true,
                 .searchedBy = {"use"}});
}
