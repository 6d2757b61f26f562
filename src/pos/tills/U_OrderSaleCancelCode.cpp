// The reasons that the tills offer for cancelling an order or a sale.
#include "pos/tills/codes.h"
#include "pos/tills/screens.h"

#include "platform/ui/message.h"

namespace pos::tills {

namespace {

const Choices kinds{{"01", "주문취소"}, {"03", "매출취소"}}; // one list each

CodeLevel reason()
{
    CodeLevel level{
        .stored = tillRows("cm_cancel", "clr_cd", {"clr_gb"},
                           {.by = CodeRule::Counted, .digits = 1, .first = 10, .last = 99999}),
        .name = "clr_nm",
        .codeLabel = "코드",
        .nameLabel = "명칭",
        .empty = "명칭을 확인해주십시오.",
        .taken = "중복된 명칭을 사용하였습니다.",
        .texts = {.failed = "등록 작업이 실패하였습니다.", .changeFailed = "수정 작업이 실패하였습니다."}};
    level.stored.stamps += stamp::value("use_yn", "Y").whenNew();
    return level;
}

List reasons(const char* name, int kind)
{
    static const QByteArray select = "select * from cm_cancel where store_idx = :owner and clr_gb = ",
                            order = " order by use_yn desc, clr_nm";
    static const QByteArray statements[] = {select + "'01'" + order, select + "'03'" + order};
    const auto edit = [kind](ReportScreen& screen, const std::optional<db::Row>& row) {
        const CodeLevel level = reason();
        QList<Field> fields = level.fields();
        fields.first().group(kinds[kind].text + (row ? " - 수정" : " - 신규등록"));
        return editTillRow({.name = "TfmOrderSaleCancelDetail",
                            .title = "주문/매출취소 사유",
                            .stored = level.stored,
                            .fields = fields,
                            .checks = level.checks(),
                            .texts = level.texts,
                            .staysOpen = true},
                           row ? row->text("clr_cd") : QString(),
                           {{"owner", screen.valueOf("owner")}, {"clr_gb", kinds[kind].code}});
    };
    return {.name = name,
            .title = kinds[kind].text,
            .columns = {useColumn("사용/중지", "미지정"), grid::Column("clr_nm", "계정명칭").width(300)},
            .statement = statements[kind].constData(),
            .key = {"clr_cd"},
            .edit = edit};
}

void switchReason(ReportScreen& screen, const QString& use)
{
    if (const int list = focusedList(screen); list >= 0)
        switchUse(screen, list, reason().stored, use);
    else
        ShowMsg("주문취소/매출취소 항목이 선택되지 않았습니다.\r분류 항목을 선택을 해주십시오.");
}

void editReason(ReportScreen& screen)
{
    if (const int list = focusedList(screen); list >= 0 && screen.rowWanted(list))
        screen.edit(list, screen.grid(list).currentRow());
}

} // namespace

void ShowOrderSaleCancelCodeForm()
{
    showReport({
        .name = "TfmOrderSaleCancelCode",
        .title = "주문취소사유코드",
        .filters = {filter::owner()},
        .lists = {reasons("GridOrder", 0), reasons("GridSale", 1)},
        .actions =
            useButtons(switchReason) +
            QList<Action>{{"BtnNewOrder", "주문취소 등록", [](ReportScreen& screen) { screen.edit(0, {}); }},
                          {"BtnNewSale", "매출취소 등록", [](ReportScreen& screen) { screen.edit(1, {}); }}},
        .tools = Tool::Refresh | Tool::Save,
        .commands = {{Tool::Save, gated(editReason)}},
        .fillsAtOnce = true,
        .searchedBy = {"owner"},
        .buttonsTakeFocus = false,
        .onOpen = [](ReportScreen& screen) { screen.grid(0).setFocus(); },
    });
}

} // namespace pos::tills
