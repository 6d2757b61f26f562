#include "ordering/store_orders.h"

#include "common/dm.h"
#include "common/options.h"
#include "common/order_kinds.h"
#include "common/switches.h"
#include "ordering/statement_print.h"
#include "platform/ui/message.h"
#include "screen/subjects.h"

namespace ordering {

QList<MakeFilter> voucherOwners()
{
    return {filter::member(), filter::brand(filter::BrandFirst::All),
            filter::store({.onEnter = StoreFilter::Pick, .forVouchers = true}), filter::centers()};
}

MakeFilter orderStates(const Choices& states)
{
    QStringList all;
    for (const Choice& state : states)
        all += state.code;
    return filter::checks("states", "OptionJeonpyoState", "주문 상태", states, all);
}

MakeFilter orderKinds()
{
    return filter::checks("kinds", "OptionJeonpyoKind", "주문 종류", orderKindChoices(),
                          {"A", "E", "F", "G", "H", "I"});
}

List orderLines()
{
    using grid::Column, grid::Money, grid::Sum;
    const grid::Format quantity = GetQtyDisplayFormat();
    const bool byPartner = IsLogisticsPartnerClient();
    grid::Columns columns{Column("JAJE_NAME", "자재명").width(230)};
    if (byPartner) columns += Column("INBOX_QTY", "발주수량", quantity);
    columns += Column("UNIT_QTY", byPartner ? "출고수량" : "수량", quantity);
    if (byPartner) columns += Column("IPGO_QTY", "입고수량", quantity);
    columns += {Column("GUBUN_UNIT_TEXT", "단위").width(byPartner ? 56 : 130),
                Column("STANDARD_TYPE", "규격").width(230),
                Column("GRELEASE_PRICE", "단가", Money),
                Column("GMONEY_SUM", "금액", Money, Sum),
                Column("GTAX_SUM", "부가세", Money, Sum),
                Column("GTOTAL_SUM", "합계", Money, Sum)};
    return {
        .name = "GridStoreBaljuList",
        .filled = List::ByRow,
        .columns = columns,
        .statement = R"(
            select l.*, l.release_price * :prices as grelease_price, l.money_sum * :prices as gmoney_sum,
                   l.tax_sum * :prices as gtax_sum, l.total_sum * :prices as gtotal_sum
            from store_order_line_list l
            where l.reader = :franchise and l.home = :home and l.balju_idx = :balju_idx
            order by l.jaje_name, l.balju_list_idx)",
        .band = 1,
    };
}

db::Params shownMoney()
{
    return {{"amounts", int(!IsClientOrTestA())}, {"prices", int(IsBaljuMoneyShown() && !IsClientOrTestA())}};
}

Action printStatements(StatementKind kind)
{
    return {"BtnBillList", "거래명세서", [kind](ReportScreen& screen) {
                const QList<db::Row> rows = screen.rowsMeant(ReportScreen::Ticked);
                if (rows.isEmpty() || ShowMsg("출력하시겠습니까?", 2) != 1) return;
                QStringList vouchers;
                try {
                    GroupTemp chosen;
                    for (const db::Row& row : rows) {
                        vouchers += row.text("jeonpyo_code");
                        chosen.add(vouchers.last(), row.text("reader"), row.text("franchise_idx"));
                    }
                    ShowStatementPrint(&screen, kind, 2, vouchers, chosen.key());
                } catch (const db::Error& error) {
                    qWarning("statements: %s", error.what());
                    ShowMsg("오류가 발생하였습니다.");
                }
            }};
}

} // namespace ordering
