#include "boards/screens.h"
#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"

namespace {

// One of the three lists of types.
struct Types {
    int list;
    const char* grid;
    QString title;
    const char* statement;
    RowEditor editor;                   // its fields are code and name
    std::array<const char*, 3> buttons; // add, rename, delete
    QString prefix;                     // of its messages
    QString notFound;
};

RowEditor boxes(const char* table, const char* code, const char* name, const QByteArray& box,
                const QByteArrayList& parents = {})
{
    return {.stored = Stored{.table = table,
                             .code = code,
                             .owner = {},
                             .parents = parents,
                             .codes = {.by = CodeRule::Database}},
            .title = {},
            .isBelow = true,
            .loaded = RowEditor::ByRow,
            .fields = {Field(code, box, "코드", 40).readOnly(), Field(name, box + "Name", "명칭", 40)}};
}

const std::array<Types, 3> allTypes{{
    {0,
     "GridOpinionGroup",
     "의견게진 항목 관리",
     "select * from erp_opinion_type order by opinion_type",
     boxes("erp_opinion_type", "opinion_type", "opinion_type_name", "EditOpinionType"),
     {"BtnOpinionNew", "BtnOpinionUpdate", "BtnOpinionDelete"},
     "",
     "자료를 찾을 수 없습니다."},
    {1,
     "GridMiddleGroup",
     "A/S 접수 항목관리",
     "select * from erp_afterservice_type order by as_type",
     boxes("erp_afterservice_type", "as_type", "as_type_name", "EditASType"),
     {"BtnASNew", "BtnASUpdate", "BtnASDelete"},
     "AS ",
     "AS 구분항목 자료를 찾을 수 없습니다."},
    {2,
     "GridSmallGroup",
     "A/S 접수 상세 항목관리",
     "select * from erp_afterservice_detail_type where as_type = :as_type order by as_detail_type",
     boxes("erp_afterservice_detail_type", "as_detail_type", "as_detail_type_name", "EditASDetailType",
           {"as_type"}),
     {"BtnASDetailNew", "BtnASDetailUpdate", "BtnASDetailDelete"},
     "AS 상세 ",
     "AS 상세 구분항목 자료를 찾을 수 없습니다."},
}};

enum Step { Add, Rename, Delete };

// Each button acts on what the boxes say: "신규" enters the typed name as a further type.
void carryOut(Step step, const Types& types, ReportScreen& screen)
{
    Form& form = editorOf(screen, types.list).form();
    const QByteArray column = types.editor.fields[1].column;
    const QString code = form.code(), name = form.value(column);
    const QString subject = types.prefix + "구분항목 [" + name + "] ";
    form.setValue(column, name);
    if (step == Delete && code.isEmpty()) return void(screen.rowWanted(types.list, types.notFound + "2"));
    if (step != Delete && (name.isEmpty() || (step == Rename && code.isEmpty()))) {
        ShowMsg(types.prefix + "구분 항목 명칭을 입력해 주십시오.");
        return form.focus(column);
    }
    const QStringList failed{"신규 등록이 실패하였습니다.", "수정 실패하였습니다.", "삭제 실패하였습니다."};
    const QStringList done{"신규 등록되었습니다", "수정 되었습니다", "삭제 되었습니다"};
    QString added;
    const bool isDone = inTransaction(subject + failed[step], [&] {
        lockOwner("board types"); // all franchises of the tenant share them
        const StoredRows rows = form.rows();
        if (step == Add) {
            if (!rows.hasParents()) throw Refusal(types.editor.noParent);
            if (rows.isTaken(column, name, {}, {.anyCase = true}))
                throw Refusal(subject + "자료가 중복되었습니다");
            added = rows.insert({{column, name}, {"use_yn", "Y"}});
        } else if (rows.read(code).isEmpty()) {
            throw Refusal(step == Delete ? types.notFound + "1" : "자료를 찾을 수 없습니다.");
        } else {
            step == Delete ? rows.remove(code) : rows.update(code, {{column, name}});
        }
    });
    if (!isDone) return;
    form.startNew();
    screen.refresh(types.list);
    if (step == Add) screen.showSaved({{types.editor.stored.code, added}}, types.list);
    ShowMsg(subject + done[step]);
}

List listOf(const Types& types)
{
    const auto button = [&types](Step step, const QString& caption) {
        return Action{types.buttons[step], caption,
                      [step, &types](ReportScreen& screen) { carryOut(step, types, screen); }};
    };
    const Stored& stored = types.editor.stored;
    return {.name = types.grid,
            .title = types.title,
            .filled = stored.parents.isEmpty() ? List::BySearch : List::ByRow,
            .columns = {{stored.code, "코드", grid::Centre.wide(60)},
                        {types.editor.fields[1].column, "명칭", grid::Text.wide(170)},
                        {"USE_YN", "사용여부", grid::Centre.wide(70)}},
            .statement = types.statement,
            .key = {stored.code},
            .actions = {button(Add, "신규"), button(Rename, "수정"), button(Delete, "삭제")},
            .editor = &types.editor};
}

} // namespace

void ShowOpinionTypeMngForm()
{
    showReport({.name = "TfmOpinionTypeMng",
                .title = "항목관리",
                .lists = {listOf(allTypes[0]), listOf(allTypes[1]), listOf(allTypes[2])},
                .tools = Tool::Refresh,
                .searchButton = nullptr,
                .fillsAtOnce = true});
}
