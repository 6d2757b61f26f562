#include "common/choices.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "platform/ui/desktop.h"
#include "screen/reports/report_windows.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

using namespace master::company;

// Each kind of board has exactly one usual entry.
static bool leavesADefault(const Form& form)
{
    return form.value("epbc_default") == "Y" || form.exec(R"(
        select from erp_point_board_config where epbc_type = :epbc_type and epbc_default = 'Y' and epbc_idx <> :epbc_idx)") >
                                                    0;
}

static void settleDefault(const Form& form)
{
    if (form.value("epbc_default") == "Y")
        form.exec(
            R"(update erp_point_board_config set epbc_default = case epbc_idx when :epbc_idx then 'Y' else 'N' end
                     where epbc_type = :epbc_type)");
}

static const RowEditor entry{
    .stored = Stored{.table = "erp_point_board_config",
                     .code = "epbc_idx",
                     .owner = {},
                     .parents = {"epbc_type"},
                     .alsoSave = settleDefault},
    .title = {},
    .loaded = RowEditor::ByRow,
    .fields =
        {Field("epbc_point_use_yn", "EditPointUse", "포인트 사용", inUseOrNot),
         Field("epbc_point_default", "EditPointDefault", "포인트 기본값", Field::Number).mayBeNegative(),
         Field("epbc_default", "EditDefault", "기본값", Choices{{"Y", "기본"}, {"N", "일반"}}),
         Field("epbc_limit_count", "EditLimitCount", "제한 횟수", Field::Number)
             .upTo(9)
             .mayBeNegative()
             .closedWhen([](const Form& form) { return form.value("epbc_limit_editable") != "Y"; }),
         Field("epbc_limit_editable", "").unseen()},
    .checks = {asking("저장하시겠습니까?"),
               chosen("epbc_point_use_yn", "포인트사용을 확인해주십시오."),
               chosen("epbc_default", "기본값을 확인해주십시오."),
               {"epbc_limit_count",
                [](const Form& form) { return form.value("epbc_limit_count").toInt() >= 0; },
                "횟수는 0 또는 그 이상 이어야 합니다."},
               {"epbc_default", leavesADefault, "기본값이 존재하지 않습니다."}},
    .onShown = [](Form& form) { form.setViewOnly(form.isNew()); },
    .texts = {},
};

static Choices boards(const FilterBar&)
{
    return choicesOf("select epbm_cd, epbm_name from erp_point_board_mng order by epbm_seq");
}

static const Report pointBoardConfig{
    .name = "TfmPointBoardConfig",
    .title = "게시판 포인트 설정",
    .filters = {filter::choice("epbc_type", {.object = "OptionGubun", .label = "구분", .choices = boards})},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "목록",
        .columns = {{"EPBC_CODE", "코드", grid::Centre},
                    {"EPBC_NAME", "명칭"},
                    {"EPBC_POINT_USE_YN", "포인트 사용", grid::Centre},
                    {"EPBC_POINT_DEFAULT", "포인트기본값", grid::Money},
                    {"EPBC_DEFAULT", "기본값", grid::Centre},
                    {"EPBC_LIMIT_COUNT", "횟수", grid::Count}},
        .statement = "select * from erp_point_board_config where epbc_type = :epbc_type order by epbc_seq",
        .key = {"EPBC_IDX"},
        .editor = &entry,
    }},
    .actions = {{.name = "BtnSave",
                 .caption = "저장",
                 .run = [](ReportScreen& screen) { editorOf(screen).save(); },
                 .enabled = hasRow()},
                {"BtnOK", "확인", [](ReportScreen& screen) { screen.window()->close(); }}},
    .tools = Tool::Refresh,
    .searchButton = nullptr,
    .fillsAtOnce = true,
    .searchedBy = {"*"},
};

void ShowPointBoardConfigForm()
{
    ReportDialog(Reports{.name = pointBoardConfig.name,
                         .title = pointBoardConfig.title,
                         .tabs = {pointBoardConfig},
                         .closeButton = nullptr},
                 ui::windowInUse())
        .exec();
}
