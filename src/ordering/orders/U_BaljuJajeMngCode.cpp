#include "ordering/orders/screens.h"

#include "common/options.h"
#include "common/ordering/order_kinds.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"
#include "subjects/voucher_states.h"

#include "platform/ui/watch.h"
#include <QContextMenuEvent>
#include <QMenu>
#include <QPushButton>

using grid::Column, grid::Money;

namespace {

enum { Lines, Traces };

const QByteArray tracedLines = R"(
    select o.balju_list_idx, o.store_nm, o.center_name, o.jeonpyo_state, o.balju_date, o.chulgo_date, o.jaje_name, t.cnt,
           o.quantity, o.unit, o.money_sum * :amounts as money_sum, o.tax_sum * :amounts as tax_sum,
           o.total_sum * :amounts as total_sum,
           row_number() over (order by o.chulgo_date, o.store_nm, o.store_idx, o.center_name, o.balju_idx desc, o.jaje_name,
                                       o.jaje_code) as place
    from store_order_sheet_line o
    join ecm_jaje_master_ext x on x.franchise_idx = :franchise and x.jaje_code = o.jaje_code and x.mng_code_use = 'Y'
    cross join lateral (select count(*), bool_or(upper(mng_code) = upper(:trace)) from erp_store_balju_list_ext2
                        where balju_list_idx = o.balju_list_idx) t (cnt, has_trace)
    where o.home = current_schema()
      -- The orders come first, as an array: joined, the view would read all that there ever were.
      and o.balju_idx = any(array(
          select balju_idx from erp_store_balju
          where store_idx = any(:stores) and jeonpyo_state = any(:states) and chulgo_date between :from::date and :to::date
            and (center_code = :center or :center is null) and (center_code = :own_center or :own_center is null)))
      and has_text(o.jaje_name, :material) and (t.has_trace or :trace is null)
      and ((t.cnt > 0) = (:is_set = 'Y') or :is_set is null)
    order by place)";

grid::Columns lineColumns()
{
    return {Column("store_nm", "매장명").width(150),
            Column("center_name", "센터명").width(100),
            Column("jeonpyo_state", "전표상태", grid::Centre).named(stateLabels(orderStateChoices())),
            {"balju_date", "발주날짜", grid::Day},
            {"chulgo_date", "출고날짜", grid::Day},
            {"jaje_name", "자재명"},
            {"cnt", "등록건수", grid::Count.wide(60)},
            {"quantity", "수량", GetQtyDisplayFormat().wide(50)},
            Column("unit", "단위").width(44),
            {"money_sum", "금액", Money},
            {"tax_sum", "부가세", Money},
            {"total_sum", "합계", Money}};
}

// A row for each trace number; what is said of its line stands only in the first.
void exportTraces(ReportScreen& screen)
{
    const QByteArray statement = "with line as (" + tracedLines + R"()
        select shown.*, t.rk, t.mng_code, t.qty
        from (select line.place, e.mng_code, e.qty, row_number() over (partition by line.place order by e.mng_code) as rk
              from line left join erp_store_balju_list_ext2 e using (balju_list_idx)) t
        left join line shown on shown.place = t.place and t.rk = 1
        order by t.place, t.rk)";
    if (screen.grid(Lines).lineCount() == 0) return;
    grid::Columns columns = lineColumns();
    columns.removeIf([](const Column& column) { return column.field == "cnt"; });
    LiveGrid grid;
    grid.setColumns(columns + grid::Columns{{"rk", "순차번호", grid::Count},
                                            {"mng_code", "이력번호"},
                                            {"qty", "이력수량", Money}});
    if (grid.load(statement, screen.grid(Lines).params()))
        ExportGridToExcel(screen.expand("이력번호설정_(%from%_%to%)"), screen.expand("%today%"), grid);
}

// The lines count their traces.
void recount(ReportScreen& screen, bool isSaved)
{
    grid::Grid& lines = screen.grid(Lines);
    const auto line = lines.keyOf(*lines.currentRow());
    screen.refresh(Lines);
    if (isSaved) screen.showSaved(line, Lines);
}

QString editTrace(ReportScreen& screen, const std::optional<db::Row>& row)
{
    static const DialogEditor editor{
        .name = "TfmBaljuJajeMngCodeReg",
        .title = "이력번호",
        .stored = Stored{.table = "erp_store_balju_list_ext2",
                         .code = "mng_idx",
                         .owner = {},
                         .parents = {"balju_list_idx"},
                         .codes = {.by = CodeRule::Sequence, .digits = 5, .sequence = "ERPSTOREBALJUEXT2"}},
        // A scanner ends its code with Enter, which must not save it without a quantity.
        .fields = {Field("mng_code", "EditMngCode", "이력번호", 20).latin().onEnter(&Form::focusNext),
                   Field("qty", "EditQty", "수량", Field::Number).upTo(9).initially("0")},
        .checks = {required("mng_code", "이력번호를 확인해주십시오.")},
        .texts = {.failed = "등록작업에 실패하였습니다.", .changeFailed = "수정작업에 실패하였습니다."},
        .buttons = {"저장"},
        .onOpen =
            [](FormDialog& dialog) {
                dialog.setWindowTitle(dialog.windowTitle() + (dialog.form().isNew() ? " - 신규" : " - 수정"));
            },
    };
    const QString saved = editIn(editor, Traces)(screen, row);
    if (!saved.isEmpty() && !row) recount(screen, true);
    return saved;
}

void deleteTrace(ReportScreen& screen)
{
    if (screen.remove(Traces)) recount(screen, false);
}

// The menu of the right mouse button; and a double click into the empty list begins its first row.
void followMouse(ReportScreen& screen)
{
    ui::watch(screen.grid(Traces).table().viewport(), [&screen](QEvent& event) {
        if (event.type() == QEvent::MouseButtonDblClick && screen.grid(Traces).lineCount() == 0) {
            screen.command(Tool::New);
            return true;
        }
        if (event.type() != QEvent::ContextMenu) return false;
        QMenu menu(&screen);
        const auto add = [&](const QString& caption, Tool tool, int needed) {
            menu.addAction(caption, [&screen, tool] { screen.command(tool); })
                ->setEnabled(hasRow(needed)(screen));
        };
        add("신규등록", Tool::New, Lines);
        add("수정", Tool::Save, Traces);
        add("삭제", Tool::Delete, Traces);
        menu.exec(static_cast<QContextMenuEvent&>(event).globalPos());
        return true;
    });
}

} // namespace

// Which trace numbers went out with the order lines of materials that must be traced.
void ShowBaljuJajeMngCodeForm()
{
    showReport({
        .name = "TfmBaljuJajeMngCode",
        .title = "이력번호 설정",
        .filters = {filter::brand(filter::BrandFirst::All, {.label = "브랜드"}),
                    filter::store({.forVouchers = true}), filter::ownCenter({.label = "센터선택"}),
                    filter::period({.label = "출고기간", .firstDay = -3, .lastDay = 3}),
                    filter::checks("states", "OptionJeonpyoState", "주문 상태", orderStateChoices(),
                                   {"N", "Y", "A", "B"}),
                    filter::text("material", "OptionJajeNM", "자재명"),
                    filter::text("trace", "OptionMngCode", "이력번호"),
                    filter::choice("is_set", "OptionRegState", "설정여부",
                                   {{"", "전체"}, {"Y", "설정"}, {"N", "미설정"}})},
        .lists = {{.name = "GridLines",
                   .columns = lineColumns(),
                   .statement = tracedLines.constData(),
                   .key = {"balju_list_idx"}},
                  {
                      .name = "GridTraces",
                      .title = "이력목록",
                      .filled = List::ByRow,
                      .columns = {{"mng_code", "이력번호"}, {"qty", "수량", grid::Count}},
                      .statement = R"(
                          select *, :jaje_name::text as jaje_name from erp_store_balju_list_ext2
                          where balju_list_idx = :balju_list_idx order by mng_code)",
                      .key = {"mng_idx"},
                      .edit = editTrace,
                      .remove =
                          Removal{.statement =
                                      "delete from erp_store_balju_list_ext2 where mng_idx = :mng_idx",
                                  .question = "%jaje_name% \r이력번호 : %mng_code% (을)를 삭제하시겠습니까?",
                                  .failed = "삭제 작업이 실패하였습니다."},
                  }},
        .tools = Tool::New | Tool::Refresh | Tool::Save | Tool::Delete | Tool::Excel,
        .commands = {{Tool::Delete, deleteTrace}, {Tool::Excel, exportTraces}},
        .fillsAtOnce = true,
        .refusesStores = true,
        .onOpen = followMouse,
    });
}
