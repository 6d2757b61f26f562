#include "common/dm.h"
#include "common/options.h"
#include "platform/ui/message.h"
#include "screen/reports/report.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"

#include "platform/ui/watch.h"
#include <QEvent>

using namespace stock::stores;

namespace {

// A settled line takes no further goods.
bool mayLeaveRest(const db::Row& line)
{
    const db::Decimal rest = line.decimal("yet_c_quamtity") - line.decimal("yet_new_c_quamtity");
    return line.text("yet_state") != "미입고등록" || line.isNull("yet_new_c_quamtity") || rest <= 0 ||
           agrees(QString("남은 수량 %1은(는) 미입고에서 제외됩니다.\r나중에 들어오면 새로 발주하여 "
                          "입고등록해주십시오.\r계속하시겠습니까?")
                      .arg(GetQtyDisplayFormat().text(rest)));
}

// The database books what has arrived.
Action ChangeYetState(const char* name, const QString& state, const QString& settled)
{
    return {name, state, [=](ReportScreen& screen) {
                const auto line = screen.rowWanted();
                if (!line || (state == "입고완료" && !mayLeaveRest(*line))) return;
                inTransaction("저장에 실패하였습니다.", [&] {
                    lockOwner(line->text("store_idx"));
                    db::Params params{{"state", state}};
                    for (const QByteArray& column : screen.grid().key())
                        params += {column, line->text(column)};
                    const db::Rows changed = tenant().query(R"(
                        update erp_yet_stockin_client set yet_state = :state
                        where store_idx = :store_idx and yet_statement_cd = :yet_statement_cd and yet_c_cd = :yet_c_cd
                          and yet_c_mat_cd = :yet_c_mat_cd and yet_state = '미입고등록'
                        returning yet_new_c_quamtity)",
                                                            params);
                    if (changed.isEmpty()) throw Refusal(settled);
                    // Settled for good, the goods would never get into the stock.
                    if (state == "입고완료" && changed.first().isNull("yet_new_c_quamtity"))
                        throw Refusal("입고수량을 확인해주십시오.");
                });
                screen.refresh();
                screen.grid().setFocus(); // Enter must not press the button again
            }};
}

// Lines come from another window, so the list is read again whenever the user returns to it.
void refreshOnReturn(ReportScreen& screen)
{
    ui::onEvent(&screen, QEvent::Show, [&screen](QEvent&) { screen.refresh(); });
}

} // namespace

void ShowYetStockInForm()
{
    const grid::Format quantity = GetQtyDisplayFormat();
    showReport(Report{
        .name = "TfmYetStockIn",
        .title = "미입고 등록",
        .filters = storeFilters() +
                   QList<MakeFilter>{supplierFilter(),
                                     filter::choice("state", "EditStateSh", "상태구분",
                                                    wordChoices({"미입고등록", "반송완료", "입고완료"})),
                                     lastWeek("납품일자", "MDate_Box"), secondLastWeek("등록일자")},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = grid::Columns{{"yet_m_in_date", "발주일자", Day}} + ownerColumns() +
                              grid::Columns{{"com_in_name", "거래처명"},
                                            {"mat_in_name", "자재명"},
                                            {"yet_state", "상태구분", Centre},
                                            {"yet_c_quamtity", "미입고수량", quantity},
                                            {"yet_new_c_quamtity", "입고수량", quantity},
                                            {"yet_c_money", "금액", Amount, Sum},
                                            {"yet_c_tax", "부가세", Amount, Sum},
                                            {"yet_c_sum", "합계", Amount, Sum},
                                            {"yet_m_date", "입고예정일", Day},
                                            {"yet_c_cd", "순번", Count},
                                            {"pimaster_tax_sw_name", "과세구분", Centre}},
                   .statement = R"(
                       select y.*, m.mat_in_name, m.pimaster_tax_sw_name, c.com_in_name, s.store_nm, b.brand_nm
                       from erp_yet_stockin_client y
                       join store_material m on (m.store_idx, m.mat_in_cd) = (y.store_idx, y.yet_c_mat_cd)
                       join erp_company_input c on (c.store_idx, c.com_in_cd) = (y.store_idx, y.yet_m_com_cd)
                       join directory.ecm_store_info s on s.store_idx = y.store_idx
                       join directory.ecm_brand b on b.brand_idx = s.brand_idx
                       where y.store_idx = any(:stores) and (y.yet_state = :state or :state is null)
                         and is_meant(y.yet_m_com_cd, c.com_in_name, :supplier, :supplier_names)
                         and (:from::date is null or y.yet_m_date between :from::date::text and :to::date::text)
                         and (:from_2::date is null or y.yet_create_date between :from_2::date::text and :to_2::date::text)
                       order by m.mat_in_name, y.yet_statement_cd)",
                   .key = {"store_idx", "yet_statement_cd", "yet_c_cd", "yet_c_mat_cd"},
                   .edits = {{.field = "yet_new_c_quamtity",
                              .write = R"(
                                  update erp_yet_stockin_client set yet_new_c_quamtity = :value
                                  where store_idx = :store_idx and yet_statement_cd = :yet_statement_cd and yet_c_cd = :yet_c_cd
                                    and yet_c_mat_cd = :yet_c_mat_cd and yet_state = '미입고등록')",
                              .when =
                                  [](const db::Row& line) {
                                      return line.text("yet_state") == "미입고등록";
                                  }}}}},
        .actions = {ChangeYetState("BtnEdit", "입고완료", "미입고등록 상태만 입고등록이 가능합니다."),
                    ChangeYetState("BtnRetern", "반송완료", "미입고등록 상태만 반송이 가능합니다.")},
        .tools = Tool::Refresh,
        .searchButton = "BtnSearch",
        .fillsAtOnce = true,
        .onOpen = refreshOnReturn});
}
