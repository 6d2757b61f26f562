#include "common/choices.h"
#include "common/switches.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

using namespace master::company;

static Choices managers(const Form& form)
{
    return form.choicesOf(R"(select us_idx, us_name from directory.erp_user
                             where franchise_idx = :franchise and us_fran_or_store = '1' order by us_name)",
                          "선택하세요");
}

static const Check codeIsFree = unique("brand_cd", "이미 존재합니다. 확인해주십시오.", R"(
                   select from directory.ecm_brand where upper(brand_cd) = upper(:brand_cd) and brand_idx <> :brand_idx)");

// The save has locked only the own franchise; another one may be taking the same code.
static void claimCode(const Form& form)
{
    lockOwner("brand codes");
    if (form.hasChanged("brand_cd") && !codeIsFree.holds(form)) throw Refusal(codeIsFree.message);
}

static const DialogEditor brand{
    .name = "TfmBrandManageRegister",
    .title = "브랜드 관리 등록 / 수정",
    .stored = Stored{.table = {"directory", "ecm_brand"}, .code = "brand_idx", .alsoSave = claimCode},
    .fields = {Field("brand_cd", "EditBrandCD", "브랜드 코드", 12),
               Field("brand_nm", "EditBrandNM", "브랜드 명칭", 20),
               Field("brand_use", "EditBrandUse", "사용여부", Choices{{"Y", "Y"}, {"N", "N"}}),
               Field("homepage", "EditHomepage", "홈페이지", 60),
               Field("mng_employee_idx", "EditMngEmployeeIdx", "담당자").offering(managers)},
    .checks = {required("brand_cd", "브랜드 코드를 확인해주십시오."),
               required("brand_nm", "브랜드 명칭을 확인해주십시오."), codeIsFree},
    .texts = {"저장에 성공하였습니다."},
};

static const DialogEditor linkCode{
    .name = "TfmBrandBonsaCode",
    .title = "브랜드 본사 관리코드",
    .stored = Stored{.table = "ecm_brand_link", .code = "mst_brand_idx", .write = putRow},
    .fields = {Field("link_brand_idx", "EditLinkBrandIdx", "관리코드")
                   .capitals()
                   .group("본사와 협의 후 등록해주십시오"),
               Field("note", "EditNote", "설명")},
    .statement = R"(
        select mst_brand_idx, link_brand_idx, note
        from (values (:franchise::text, :mst_brand_idx::text)) brand (franchise_idx, mst_brand_idx)
        left join ecm_brand_link using (franchise_idx, mst_brand_idx))",
    .texts = {.failed = workFailed},
    .buttons = {"저장"},
};

static void editLinkCode(ReportScreen& screen)
{
    if (const auto row = screen.rowWanted()) editRow(linkCode, row->text("brand_idx"));
}

static const Report brandManage{
    .name = "TfmBrandManage",
    .title = "브랜드 관리",
    .filters = {filter::text("name", "OptionBrandName", "브랜드명"),
                filter::choice("use", "OptionUse", "사용여부", Choices{{"", "전체"}} + inUseOrNot, "Y"),
                filter::choice("managed", "OptionManager", "담당자지정",
                               {{"", "전체"}, {"Y", "지정"}, {"N", "미지정"}})},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {{"BRAND_CD", "브랜드 코드", grid::Centre},
                    {"BRAND_NM", "브랜드 명칭"},
                    {"US_NAME", "담당자", grid::Centre},
                    {"US_TELNO", "담당자 연락처"},
                    {"BRAND_USE", "사용여부", grid::Centre},
                    {"HOMEPAGE", "홈페이지 주소"},
                    {"CREATE_DATE", "등록일자", grid::Day}},
        .statement = R"(
            select b.*, u.us_name, u.us_telno
            from directory.ecm_brand b left join directory.erp_user u on u.us_idx = b.mng_employee_idx
            where b.franchise_idx = :franchise and has_plain_text(b.brand_nm, :name)
              and (b.brand_use = :use or :use is null)
              and ((b.mng_employee_idx is not null) = (:managed = 'Y') or :managed is null)
            order by b.brand_nm)",
        .key = {"BRAND_IDX"},
        .edit = editIn(brand),
    }},
    .actions = {{.name = "BtnBrandBonsaCode",
                 .caption = "브랜드 본사 관리코드",
                 .run = editLinkCode,
                 .shown = [](ReportScreen&) { return HasBrandLinkCodes(); }}},
    .tools = Tools(Tool::Refresh) | Tool::Save,
    .fillsAtOnce = true,
    .refusesStores = true,
    .searchedBy = {"*"},
};

void ShowBrandManageForm()
{
    showReport(brandManage);
}
