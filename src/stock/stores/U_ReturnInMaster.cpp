#include "common/dm.h"
#include "stock/stores/purchases.h"
#include "stock/stores/screens.h"
#include "subjects/voucher_states.h"

using namespace stock::stores;

// A list that shows another state than the voucher has is first read again.
static bool isReady(ReportScreen& screen, const db::Row& voucher, const QString& state,
                    const QString& message)
{
    const bool isShown = voucher.text("stage") == state, isTrue = isInState(voucher, state, message);
    if (isShown != isTrue && IsServerConnected(false)) screen.refresh();
    return isShown && isTrue;
}

static QString EditReturn(ReportScreen& screen, const std::optional<db::Row>& voucher)
{
    if (!voucher) return enterPurchase(Purchase::Return, screen), QString();
    if (!isReady(screen, *voucher, "반품준비",
                 "반품확정된 반품등록은 수정할수 없습니다! 전표취소 후 수정하여 주십시요!"))
        return {};
    return editPurchase(Purchase::Return, &screen, *voucher);
}

static Action moveReturn(const char* name, const QString& caption, const QString& from, const QString& to,
                         const QString& question)
{
    const QString impossible = from + " 상태가 아닙니다.";
    Action move = changeState({.name = name,
                               .caption = caption,
                               .table = "erp_return_in_master",
                               .from = from,
                               .to = to,
                               .done = {},
                               .key = "re_statement_cd",
                               .state = "re_m_state",
                               .texts = {.question = question, .impossible = impossible}});
    move.run = [=, run = move.run](ReportScreen& screen) {
        if (const auto voucher = screen.grid().currentRow();
            voucher && isReady(screen, *voucher, from, impossible))
            run(screen);
    };
    return move;
}

void ShowReturnInMasterForm()
{
    Report report = purchaseList(Purchase::Return);
    report.name = "TfmReturnInMaster";
    report.title = "자재 반품 등록";
    report.lists[0].edit = EditReturn;
    report.lists[0].remove =
        Removal{.statement = "call delete_store_return(:store_idx, :voucher)",
                .question = "경고 : %voucher% 반품전표를 삭제하시겠습니까?",
                .failed = "삭제에 실패하였습니다.\r%1",
                .check = [](ReportScreen& screen, const db::Row& voucher) {
                    return isReady(screen, voucher, "반품준비",
                                   "반품확정된 반품등록은 삭제할수 없습니다! 전표취소 후 삭제하여 주십시요!");
                }};
    report.lists[1].excel = "매장_자재_반품발주(%today%)";
    report.actions = {moveReturn("BtnDec", "전표확정", "반품준비", "반품확정", "반품확정을 하시겠습니까?"),
                      moveReturn("BtnCen", "전표취소", "반품확정", "반품준비", "반품취소을 하시겠습니까?")};
    report.commands = {{Tool::Excel, exportUnopened(1)}};
    showReport(std::move(report));
}
