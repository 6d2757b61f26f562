// In orders, the quantity of a sub-material follows that of the materials linked to it.
#include "common/choices.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "screen/reports/row_editor.h"
#include "subjects/goods_pickers.h"

using namespace master::materials;

static const QByteArray links = R"(
    select l.*, m.jaje_name, m.standard_type, s.jaje_name as sub_jaje_name, s.standard_type as sub_standard_type,
           creator.us_name as reg_name, editor.us_name as upd_name
    from ecm_jaje_master_sub l
    join ecm_jaje_master m using (franchise_idx, jaje_code)
    join ecm_jaje_master s on (s.franchise_idx, s.jaje_code) = (l.franchise_idx, l.sub_jaje_code)
    join directory.erp_user creator on (creator.franchise_idx, creator.us_idx) = (l.franchise_idx, l.reg_user)
    join directory.erp_user editor on (editor.franchise_idx, editor.us_idx) = (l.franchise_idx, l.upd_user)
    where l.franchise_idx = :franchise )";
static const QByteArray oneLink = links + "and ejms_idx = :ejms_idx";
static const QByteArray foundLinks = links + R"(
    and has_text(m.jaje_name, :material)
    order by m.jaje_name, l.jaje_code, s.jaje_name, l.sub_jaje_code)";

// A material leads one link at most, and none if it follows others.
static constexpr auto linksInTheWay = R"(
    select from ecm_jaje_master_sub
    where franchise_idx = :franchise and ejms_idx is distinct from :ejms_idx
      and (jaje_code in (:jaje_code, :sub_jaje_code) or sub_jaje_code = :jaje_code))";

static Field::Reaction picking(const QByteArray& prefix)
{
    return [prefix](Form& form) {
        QString code = form.value(prefix + "jaje_code"), name = form.value(prefix + "jaje_name");
        if (!ShowMaterialSelect(code, name)) return;
        form.setValue(prefix + "jaje_code", code);
        form.setValue(prefix + "jaje_name", name);
    };
}

static DialogEditor linkEditor()
{
    return {
        .name = "TfmEcmJajeMasterSubReg",
        .title = "자재 연계코드 등록 / 수정",
        .stored = Stored{.table = "ecm_jaje_master_sub",
                         .code = "ejms_idx",
                         .codes = {.by = CodeRule::Sequence, .sequence = "ECMJAJEMASTERSUBIDX"},
                         .stamps = {stamp::user("reg_user").whenNew(), stamp::user("upd_user"),
                                    stamp::time("upd_date").whenChanged()}},
        .fields = {Field("jaje_name", "EditJajeIdx", "자재")
                       .filledBy("BtnJajeSearch", "검색", picking(""))
                       .fixed()
                       .apart(),
                   Field("jaje_code", QString()).unseen(),
                   Field("sub_jaje_name", "EditSubJajeIdx", "하부 자재")
                       .filledBy("BtnSubJajeSearch", "검색", picking("sub_"))
                       .apart(),
                   Field("sub_jaje_code", QString()).unseen(),
                   Field("use_yn", "사용여부", {Field::Radio, inUseOrNot}),
                   Field("bigo", "EditBigo", "비고")},
        .checks = {required("jaje_name", "자재를 선택해주십시오."),
                   required("sub_jaje_name", "하부 자재를 선택해주십시오."),
                   {"sub_jaje_name",
                    [](const Form& form) { return form.value("jaje_code") != form.value("sub_jaje_code"); },
                    "자재와 하부자재가 동일합니다."},
                   whenNew(noRowIn("jaje_name", "이미 등록된 자재입니다.(1)", linksInTheWay)),
                   noRowIn("sub_jaje_name", "이미 등록된 자재입니다.(2)", linksInTheWay)},
        .statement = oneLink,
        .texts = {.failed = "등록 작업에 실패하였습니다.", .changeFailed = "수정 작업에 실패하였습니다."},
        .buttons = {"저장"},
    };
}

void ShowEcmJajeMasterSubForm()
{
    showReport({
        .name = "TfmEcmJajeMasterSub",
        .title = "자재 연계코드 관리",
        .filters = {nameFilter()},
        .lists = {{.name = "DBAdvGrid1",
                   .title = "목록",
                   .columns = {{"JAJE_CODE", "자재코드", Centre},
                               {"JAJE_NAME", "자재명"},
                               {"STANDARD_TYPE", "규격", Text.wide(80)},
                               {"SUB_JAJE_CODE", "하부 자재코드", Centre},
                               {"SUB_JAJE_NAME", "하부 자재명"},
                               {"SUB_STANDARD_TYPE", "하부 규격", Text.wide(80)},
                               Column("USE_YN", "사용여부", Centre.wide(64)).named({{"Y", "사용"}}, "미사용"),
                               {"BIGO", "비고"},
                               {"REG_DATE", "등록일", grid::Moment},
                               {"REG_NAME", "등록자", Centre},
                               {"UPD_DATE", "수정일", grid::Moment},
                               {"UPD_NAME", "수정자", Centre}},
                   .statement = foundLinks,
                   .key = {"EJMS_IDX"},
                   .edit = editIn(linkEditor())}},
        .tools = Tool::New | Tool::Refresh | Tool::Save,
        .fillsAtOnce = true,
        .refusesStores = true,
    });
}
