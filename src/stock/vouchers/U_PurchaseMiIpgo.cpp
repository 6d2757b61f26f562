#include "stock/vouchers/screens.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "stock/vouchers/purchase_lists.h"
#include "subjects/value_dialogs.h"

using namespace stock::vouchers;
using grid::Column, grid::Day, grid::Money;

static constexpr auto shortfalls = R"(
    select purchase_order_list_idx, purchase_order_idx, jeonpyo_state, form_types_3_rtn_flag, purchase_name, center_name,
           jaje_name, jaje_qty, barcode_no, standard_type, weight_unit, balju_date, ipgo_date,
           weight_price * :purchase_prices as weight_price, money_sum * :purchase_prices as money_sum,
           tax_sum * :purchase_prices as tax_sum, total_sum * :purchase_prices as total_sum
    from purchase_voucher_line l
    where franchise_idx = :franchise and voucher_type = '1' and form_types = '3'
      and (form_types_3_rtn_flag = :state or :state is null)
      and is_meant(purchase_code, purchase_name, :supplier, :supplier_names)
      and is_meant(center_code, center_name, :center, :center_names)
      and (center_code = :own_center or :own_center is null)
      and (balju_date between :first_from::date and :first_to::date or :first_from is null)
      and (ipgo_date between :second_from::date and :second_to::date or :second_from is null)
    order by to_jsonb(l) ->> :sort::text desc, purchase_order_idx desc, jaje_name)";

static grid::Columns columns(const QString& sortMark)
{
    return {Column("jeonpyo_state", "전표상태", grid::Centre.wide(76))
                .named(stateLabels({{"Y", "발주등록"}, {"A", "입고등록"}, {"B", "입고확정"}})),
            Column("form_types_3_rtn_flag", "상태구분", grid::Centre.wide(76))
                .named(stateLabels({{"Y", "반송대기"}, {"A", "반송확정"}})),
            Column("purchase_name", "매입처명").width(100),
            Column("center_name", "물류센터명").width(90),
            {"jaje_name", "자재명"},
            {"jaje_qty", "수량", grid::Quantity.places(2, 3)},
            {"weight_price", "단가", Money.places(0, 2)},
            {"money_sum", "금액", Money},
            {"tax_sum", "부가세", Money},
            {"total_sum", "합계", Money},
            Column("barcode_no", "바코드").width(104),
            Column("standard_type", "규격").width(80),
            Column("weight_unit", "단위").width(44),
            {"balju_date", "발주일자" + sortMark, Day},
            {"ipgo_date", "입고일자" + sortMark, Day}};
}

// Of two users who both saw the same quantity missing, only the first books it.
static void takeIn(ReportScreen& screen)
{
    const auto current = screen.rowWanted();
    if (!current) return;
    const db::Params line{{"line", current->text("purchase_order_list_idx")}};
    const auto seen = readOrSay(R"(
        select jaje_qty, form_types_3_rtn_flag from erp_purchase_order_list where purchase_order_list_idx = :line)",
                                line);
    if (!seen) return;
    if (seen->isEmpty()) return ShowMsg(voucherOvertaken);
    if (!seen->first().isYes("form_types_3_rtn_flag"))
        return ShowMsg("반송 확정된 제품은 입고 등록할 수 없습니다.");
    // Only the current line is booked: the user would take other ticked ones for booked too.
    const QList<db::Row> ticked = screen.grid().model().tickedRows();
    if (std::ranges::any_of(ticked, [&](const db::Row& row) { return row.index() != current->index(); }))
        return ShowMsg(QString("%1 건이 선택되어있습니다.\r선택 해제 후 시도해주십시오.").arg(ticked.size()));

    const db::Decimal missing = seen->first().decimal("jaje_qty");
    const int all = std::max(1, int(missing.toInteger(db::Rounding::HalfUp)));
    int arrived = all;
    if (!InputQuantity(arrived, 1, all)) return;
    const bool isBooked = inTransaction("작업이 실패하였습니다.", [&] {
        tenant().exec("select from erp_purchase_order where purchase_order_idx = :voucher for update",
                      {{"voucher", current->text("purchase_order_idx")}});
        const QString result = tenant().value(R"(
            select jaje_miipgo(:line, :arrived) from erp_purchase_order_list
            where purchase_order_list_idx = :line and jaje_qty = :missing)",
                                              line + db::Params{{"arrived", arrived}, {"missing", missing}});
        if (result != "1")
            throw Refusal(result.isEmpty() ? voucherOvertaken
                                           : "자재 등록에 실패(" + result + ")하였습니다.");
    });
    if (isBooked) screen.grid().model().tickAll(false); // a part of it may still be missing
    screen.refresh();
    screen.grid().setFocus(); // Enter must not press the button again
    if (isBooked) ShowMsg("자재가 등록되었습니다.");
}

static void ExportShortfallLines(ReportScreen& screen)
{
    const QStringList lines = chosen(screen, "purchase_order_list_idx");
    if (lines.isEmpty()) return;
    exportRows("미입고", columns({}), QByteArray("select * from (") + shortfalls + R"() s
        where purchase_order_list_idx = any(:lines) order by purchase_order_idx, purchase_name, center_name, jaje_name)",
               screen.grid().params() + db::Params{{"lines", lines}});
}

static Report missingMaterials()
{
    return {
        .name = "TfmPurchaseMiIpgo",
        .title = "미입고 자재 등록",
        .filters = filtersOf({.stateLabel = "반송상태",
                              .states = {{"Y", "반송예정"}, {"A", "반송확정"}},
                              .state = "Y",
                              .firstPeriod = "발주 일자",
                              .secondPeriod = "입고 일자",
                              .secondOnly = true,
                              .sorts = {{"ipgo_date", "입고일자"},
                                        {"balju_date", "발주일자"},
                                        {"purchase_order_idx", "전표번호"}}}),
        .lists = {{.name = "DBAdvGrid1",
                   .title = "미입고 자재 목록",
                   .columns =
                       grid::Columns{Column::tick(), Column("purchase_order_idx", "전표번호∇").width(96)} +
                       columns("∇"),
                   .statement = shortfalls,
                   .key = {"purchase_order_list_idx"},
                   .fixedOrder = true}},
        .actions = actionsOf({.name = "반송",
                              .confirm = "반송 확정",
                              .cancel = "반송 취소",
                              .from = "Y",
                              .to = "A",
                              .counted = "반송 ",
                              .hasKeys = false,
                              .rows = {"erp_purchase_order_list", "purchase_order_list_idx",
                                       "form_types_3_rtn_flag"}}) +
                   QList{Action{"bsSkinButton1", "입고 등록", takeIn}, resetFilters("BtnOptionInit")},
        .commands = {{Tool::Excel, ExportShortfallLines}},
        .given = {{"center_names", nullptr}},
        .searchButton = "BtnSearch",
        .fillsAtOnce = true,
        .onOpen = sortByCaptions,
    };
}

void ShowPurchaseMiIpgoForm()
{
    showForFranchise(missingMaterials);
}
