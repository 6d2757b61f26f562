#include "ordering/orders/words.h"

#include "common/choices.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/ordering/order_kinds.h"
#include "common/switches.h"
#include "ordering/orders/entry/order_dialogs.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"
#include "ordering/orders/paper/statement_print.h"
#include "platform/ui/message.h"
#include "subjects/filters.h"

using grid::Column, grid::Day, grid::Moment, grid::Money, grid::Sum;

namespace ordering::orders {

QList<MakeFilter> voucherOwners()
{
    return {filter::member(), filter::memberLink(), filter::brand(filter::BrandFirst::All),
            filter::store({.onEnter = StoreFilter::Pick, .forVouchers = true, .alwaysLimited = true}),
            filter::centers()};
}

MakeFilter allTicked(const QByteArray& name, const char* object, const QString& label, const Choices& choices)
{
    QStringList all;
    for (const Choice& choice : choices)
        all += choice.code;
    return filter::checks(name, object, label, choices, all);
}

MakeFilter orderStates(const Choices& states)
{
    return allTicked("states", "OptionJeonpyoState", "주문 상태", states);
}

MakeFilter orderKinds()
{
    return filter::checks("kinds", "OptionJeonpyoKind", "주문 종류", orderKindChoices(),
                          {"A", "E", "F", "G", "H", "I"});
}

MakeFilter orderCourse()
{
    const auto courses = [](const FilterBar& bar) {
        return choicesOf(R"(select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse_all
            where franchise_idx = coalesce(:member, :franchise) and baesongcourse_use_yn = 'Y' order by baesongcourse_name)",
                         {{"member", bar.codeOf("member")}}, "선택하세요");
    };
    return filter::choice(
        "course",
        {.object = "OptionbaesongCourse", .label = "배송코스", .choices = courses, .after = "member"});
}

MakeFilter orderDays(const char* option, const OptionUse& standard)
{
    return filter::period({.label = "발주 일자",
                           .fromObject = "BaljuStartDate",
                           .toObject = "BaljuEndDate",
                           .from = "ordered_from",
                           .to = "ordered_to",
                           .firstDay = standard.first,
                           .lastDay = standard.second,
                           .useObject = "OptionBaljuDate",
                           .isUsed = standard.use,
                           .option = option,
                           .setupObject = option ? "BtnBaljuDateSetup" : nullptr});
}

MakeFilter shipDays(const char* option, const OptionUse& standard)
{
    return filter::period({.label = "출고 일자",
                           .fromObject = "ChulgoStartDate",
                           .toObject = "ChulgoEndDate",
                           .from = "shipped_from",
                           .to = "shipped_to",
                           .firstDay = standard.first,
                           .lastDay = standard.second,
                           .useObject = "OptionChulgoDate",
                           .isUsed = standard.use,
                           .option = option,
                           .setupObject = option ? "BtnChulgoDateSetup" : nullptr});
}

List orderList(const Choices& states)
{
    return {
        .name = "GridStoreBalju",
        .columns = {Column::tick(),
                    Column("BALJU_IDX", "전표번호").width(92),
                    {"BALJU_DATE", "발주일자", Moment},
                    Column("STORE_NM", "매장명").width(100),
                    Column("CENTER_NAME", "관할센터").width(90),
                    Column("BAESONGCAR_NAME", "배송차량").width(64),
                    Column("BAESONGCOURSE_NAME", "배송코스").width(70),
                    {"CHULGO_DATE", "출고일자", Day},
                    Column("JEONPYO_STATE", "전표상태", grid::Centre.wide(82)).named(stateLabels(states)),
                    Column("JEONPYO_KIND", "전표종류", grid::Centre.wide(64))
                        .named(codesOf(orderKindChoices()), "미지정"),
                    {"MONEY_SUM", "수주금액", Money, Sum},
                    {"TAX_SUM", "수주세액", Money, Sum},
                    {"TOTAL_SUM", "수주합계", Money, Sum},
                    Column("NOTE", "설명").width(150),
                    Column("C_USER_NAME", "등록자").width(70),
                    {"REG_DATE", "등록일", Moment},
                    Column("U_USER_NAME", "수정자").width(70),
                    {"UPD_DATE", "수정일", Moment}},
        .statement = R"(
            select home, franchise_idx, balju_idx, jeonpyo_code, balju_date, store_idx, store_nm, center_code,
                   center_name, case when :with_driver then car_and_driver else baesongcar_name end as baesongcar_name,
                   baesongcourse_name, chulgo_date, ipgo_date, jeonpyo_state, jeonpyo_kind,
                   case when is_paid then 'D' else jeonpyo_state end as payment_state, pay_date,
                   money_sum * :amounts as money_sum, tax_sum * :amounts as tax_sum,
                   total_sum * :amounts as total_sum, note, c_user_name, reg_date, u_user_name, upd_date
            from store_order_list o
            cross join lateral (select count(*) > 0, min(l.reg_date) from erp_loan l
                                where o.jeonpyo_state = 'C' and l.balju_idx = o.balju_idx and l.state_yn = 'Y'
                                  and o.home = current_schema()) p (is_paid, pay_date)
            where store_idx = any(:stores) and (jeonpyo_kind <> 'N' or :own_store::text is not null)
              and not (:hides_gifts and jeonpyo_state in ('N', 'Y') and jeonpyo_kind in ('H', 'I'))
              and (coalesce(jeonpyo_option, 'A') = :option or :option is null)
              and (is_paid = (:payment = 'Y') or :payment is null)
              and (ipgo_date >= :received_from::date or :received_from is null)
              and (ipgo_date < :received_to::date + 1 or :received_to is null)
              and (center_code = :own_center or :own_center is null)
              and (center_code = any(:centers) or :centers::text[] = '{}')
              and (course = :course or :course is null)
              and jeonpyo_state = any(:states)
              and (jeonpyo_kind = any(:kinds) or :kinds::text[] = '{}')
              and (balju_date >= :ordered_from::date or :ordered_from is null)
              and (balju_date < :ordered_to::date + 1 or :ordered_to is null)
              and (chulgo_date >= :shipped_from::date or :shipped_from is null)
              and (chulgo_date <= :shipped_to::date or :shipped_to is null))",
        .key = {"home", "jeonpyo_code"},
        .order = List::Order{"BALJU_IDX", Qt::DescendingOrder},
    };
}

List orderLines(bool withPartner)
{
    const grid::Format quantity = GetQtyDisplayFormat();
    const bool byPartner = withPartner && IsLogisticsPartnerClient();
    grid::Columns columns{Column("JAJE_NAME", "자재명").width(200)};
    if (byPartner) columns += Column("INBOX_QTY", "발주수량", quantity);
    columns += Column("UNIT_QTY", byPartner ? "출고수량" : "수량", quantity);
    if (byPartner) columns += Column("IPGO_QTY", "입고수량", quantity);
    columns += {Column("GUBUN_UNIT_TEXT", "단위").width(56), Column("STANDARD_TYPE", "규격").width(160),
                Column("GRELEASE_PRICE", "단가", Money),     Column("GMONEY_SUM", "금액", Money, Sum),
                Column("GTAX_SUM", "부가세", Money, Sum),    Column("GTOTAL_SUM", "합계", Money, Sum)};
    return {
        .name = "GridStoreBaljuList",
        .filled = List::ByRow,
        .columns = columns,
        .statement = R"(
            select l.*, l.release_price * :prices as grelease_price, l.money_sum * :prices as gmoney_sum,
                   l.tax_sum * :prices as gtax_sum, l.total_sum * :prices as gtotal_sum
            from store_order_line_list l
            where l.franchise_idx = :franchise_idx and l.home = :home and l.balju_idx = :balju_idx
            order by case :line_order when 'entry' then l.balju_list_idx when 'name' then null else l.jaje_l1_cd end,
                     case :line_order when 'class and code' then l.jaje_code end, l.jaje_name, l.balju_list_idx)",
        .key = {"BALJU_LIST_IDX"},
        .band = 1,
    };
}

db::Params orderValues(const db::Params& own)
{
    db::Params values = own + db::Params{{"line_order", "name"},
                                         {"with_driver", false},
                                         {"hides_gifts", IsStoreLogin() && IsWelfareOrderClient()}};
    for (const char* name :
         {"course", "option", "payment", "ordered_from", "ordered_to", "received_from", "received_to"})
        values += db::Param{name, nullptr};
    return values;
}

std::optional<db::Params> chosenOrders(ReportScreen& screen)
{
    const QStringList vouchers = chosen(screen, "balju_idx");
    if (vouchers.isEmpty()) return {};
    return db::Params{{"homes", chosen(screen, "home")}, {"vouchers", vouchers}};
}

Action showStock(const char* name)
{
    return {name, "재고조회", [](ReportScreen& screen) {
                if (const auto line = screen.rowWanted(1))
                    ShowMaterialHistory(GetFranchiseIdx(), line->text("jaje_code"));
            }};
}

void openOrder(ReportScreen& screen)
{
    const auto row = screen.rowWanted();
    if (!row) return;
    if (IsGroupMasterLogin()) {
        ShowMsg("통합에서는 지원하지 않습니다.");
        return;
    }
    const Entry order{.voucher = row->text("balju_idx")};
    const QString saved = ShowStoreBaljuRegisterDialog(&screen, order);
    if (saved.isEmpty()) return;
    screen.refresh();
    screen.showSaved({{"balju_idx", saved}}); // its new ship day may hide it
}

QString currentAlone(ReportScreen& screen)
{
    if (IsStoreLogin()) return {}; // it books its orders one after the other
    const grid::Grid& list = screen.grid();
    const bool isOneOfMany = list.lineCount() > 1 && list.model().tickedRows().isEmpty() && list.currentRow();
    return isOneOfMany ? "선택된 전표가 없어 현재 전표 1건만 출력됩니다.\r" : "";
}

// Goods leave with their papers: a confirmed order that was taken back since it was listed needs none.
static bool isAnyTakenBack(const ReportScreen& screen)
{
    return !readRows(R"(
        select from unnest(:homes::text[], :vouchers::text[], :states::text[]) seen (home, balju_idx, state)
        left join erp_store_balju_all o using (home, balju_idx)
        where state in ('A', 'B', 'C') and coalesce(jeonpyo_state, 'N') in ('N', 'Y') limit 1)",
                     {{"homes", chosen(screen, "home")},
                      {"vouchers", chosen(screen, "balju_idx")},
                      {"states", chosen(screen, "jeonpyo_state")}})
                .isEmpty();
}

// Hands the ticked vouchers, or else the current one, to a print preview.
static Action printChosen(const char* name, const QString& caption,
                          std::function<void(ReportScreen&, const GroupTemp&)> show, bool sumsUp = false)
{
    return {name, caption, [show, sumsUp](ReportScreen& screen) {
                const QStringList vouchers = chosen(screen, "balju_idx");
                const QString alone = sumsUp ? currentAlone(screen) : QString();
                if (vouchers.isEmpty() || !agrees(alone + "출력하시겠습니까?")) return;
                try {
                    if (isAnyTakenBack(screen)) {
                        screen.refresh();
                        return ShowMsg(voucherOvertaken);
                    }
                    show(screen, GroupTemp(vouchers, QStringList(vouchers.size(), GetFranchiseIdx()),
                                           chosen(screen, "franchise_idx")));
                } catch (const db::Error& error) {
                    qWarning("vouchers not printed: %s", error.what());
                    ShowMsg("오류가 발생하였습니다.");
                }
            }};
}

Action printStatements(StatementKind kind)
{
    return printChosen("BtnBillList", "거래명세서", [kind](ReportScreen& screen, const GroupTemp& chosen) {
        ShowStatementPrint(&screen, kind, 2, {}, chosen.key());
    });
}

Action printTaxInvoices(BillKind kind)
{
    const bool perVoucher = kind == BillKind::Voucher;
    return printChosen(
        perVoucher ? "BtnBillListPart" : "BtnBillListSum", perVoucher ? "개별 세금계산서" : "기간 세금계산서",
        [kind](ReportScreen& screen, const GroupTemp& chosen) {
            TfmPrintBillList1(chosen.key(), kind, &screen).exec();
        },
        !perVoucher);
}

} // namespace ordering::orders
