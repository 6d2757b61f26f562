#include "common/dm.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"
#include "screen/stored.h"
#include "stock/centres/screens.h"
#include "stock/centres/words.h"

using grid::Money;

// A material without a weight shows its quantities as they are, and has no price by the piece.
static constexpr auto statement = R"(
    with moved as (
        select jaje_code, unit_gubun, is_return, sum(unit_qty) as unit_qty, sum(jaje_qty) as jaje_qty, sum(total_sum) as total
        from (select false as is_return, h.ipgo_date, l.jaje_code, l.unit_gubun, l.unit_qty, l.jaje_qty, l.total_sum
              from erp_store_balju h join erp_store_balju_list l using (balju_idx)
              where h.store_idx = :store and h.jeonpyo_state = 'C'
              union all
              select true, h.ipgo_date, l.jaje_code, l.unit_gubun, l.unit_qty, l.jaje_qty, l.total_sum
              from erp_store_banpum h join erp_store_banpum_list l using (balju_idx)
              where h.store_idx = :store and h.jeonpyo_state = 'A') l
        where ipgo_date::date between (:from::date - interval '1 month')::date + 25 and :from::date + 24
        group by jaje_code, unit_gubun, is_return),
    listed as (
        select jaje_code, m.jaje_name, m.standard_type, m.release_unit, m.weight_unit, v.*,
               coalesce(case when b.unit = :unit then b.qty when b.unit = 'R' then b.qty * weight else b.qty / weight end, 0)
                   as late_qty,
               coalesce(case when c.unit = :unit then c.qty when c.unit = 'R' then c.qty * weight else c.qty / weight end, 0)
                   as curr_qty,
               coalesce(b.money, 0) as late_money, coalesce(c.money, 0) as curr_money,
               with_tax(coalesce(p.box_price / case :unit when 'R' then 1 else known_weight(m.release_weight) end, 0), m.tax_sw = '0')
                   as base_price
        from stock_materials(:franchise, null, null, :class_1, :class_2, :class_3, :name, :barcode, :use) m
        cross join box_weight(m.release_weight) weight
        left join store_material_prices(:store) p using (jaje_code)
        left join counted_in(:store, to_char(:from::date - 1, 'YYYYMM')) b using (jaje_code)
        left join counted_in(:store, :month) c using (jaje_code)
        cross join lateral (
            select coalesce(sum(qty) filter (where not is_return), 0) as ipgo_qty,
                   coalesce(sum(total) filter (where not is_return), 0) as ipgo_sum,
                   coalesce(sum(qty) filter (where is_return), 0) as banpum_qty,
                   coalesce(sum(total) filter (where is_return), 0) as banpum_sum
            from moved x,
                 lateral (select case when :unit = 'W' then x.jaje_qty when x.unit_gubun = 'R' then x.unit_qty
                                      else x.jaje_qty / weight end) q (qty)
            where x.jaje_code = m.jaje_code) v)
    select l.*, danga, use_qty, use_qty * danga as use_money, (select takes_counts(:store, :month)) as is_open
    from listed l,
         lateral (select coalesce((late_money + ipgo_sum) / nullif(late_qty + ipgo_qty, 0), base_price),
                         late_qty + ipgo_qty - banpum_qty - curr_qty) u (danga, use_qty)
    order by jaje_name)";

static bool beginYear()
{
    return inTransaction("초기화 생성 실패", [] {
        tenant().exec("call begin_count_year(:store, :user)", {{"store", GetStoreIdx()}});
    });
}

// Throws the reason why the store can't close the month; false when it has no such month.
static bool mayClose(const db::Params& month)
{
    const QString open = tenant().value(R"(
        select min(month) from count_month
        where store_idx = :store and month < :month
          and month > (select coalesce(max(month), '0') from count_month
                       where store_idx = :store and month < :month and close_yn = 'Y'))",
                                        month);
    if (!open.isEmpty())
        throw Refusal(QString("%1년 %2년 자료가 마감되지 않았습니다.\r먼저 마감하여주십시오.")
                          .arg(open.left(4))
                          .arg(open.right(2).toInt()));
    const db::Rows rows = tenant().query(R"(
        select close_yn, month > to_char(current_date, 'YYYYMM') as is_to_come from count_month
        where store_idx = :store and month = :month)",
                                         month);
    if (rows.isEmpty()) return false;
    if (rows.first().flag("is_to_come")) throw Refusal("해당월은 진행할 수 없습니다.");
    if (rows.first().text("close_yn") != "N") throw Refusal("이미 마감되었습니다.");
    return true;
}

static void closeMonth(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0) return ShowMsg("조회 후 실행이 가능합니다.");
    const QString failed = "마감 작업에 실패하였습니다.", chosen = screen.valueOf("month");
    const db::Params month{{"store", GetStoreIdx()}, {"month", chosen}};
    bool isPossible = false;
    if (!beginYear() || !inTransaction(failed, [&] { isPossible = mayClose(month); }) || !isPossible) return;
    const QString question =
        "%1년 %2월 마감을 진행합니다.\r마감 취소는 본사에 요청하셔야 합니다.\r진행하시겠습니까?";
    if (!agrees(question.arg(chosen.left(4), chosen.right(2)))) return;
    const auto close = [&] {
        if (!mayClose(month)) throw Refusal(failed);
        tenant().exec("select set_count_month(:store, :month, 'Y', :user)", month);
    };
    if (!inTransaction(failed, close)) return;
    screen.refresh(); // its cells close
    ShowMsg("정상적으로 마감되었습니다.");
}

ReportScreen* ShowStoreSilsaJegoForm()
{
    using namespace stock::centres;
    return showReport({
        .name = "TfmStoreSilsaJego",
        .title = "매장 실사 재고 현황",
        .filters = {brandByLogin(),
                    oneStore({.searchedBy = {"month", "unit"}, .missing = "매장을 선택해주십시오."}),
                    filter::month({.label = "검색기간"}),
                    filter::emptying(filter::materialClasses(
                        {.objects = {"EditLargeGroupSh", "EditMiddleGroupSh", "EditSmallGroupSh"}})),
                    filter::choice("use", "EditMatUseYN", "사용",
                                   {{"", "전체"}, {"0", "사용"}, {"1", "미사용"}}, "0"),
                    filter::text("barcode", "EditBCD_Search", "바코드", {.limit = 13}),
                    filter::text("name", "EditMatNMSh", "자재명", {.limit = 40}),
                    filter::choice("unit", "OptionViewType", "단위변경",
                                   {{"R", "박스단위"}, {"W", "낱개단위"}}, "W")},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"jaje_name", "자재명", grid::Text.wide(150)},
                               {"standard_type", "규격", grid::Text.wide(90)},
                               {"release_unit", "박스단위", grid::Centre.wide(64)},
                               {"weight_unit", "낱개단위", grid::Centre.wide(64)},
                               {"late_qty", "전월수량", Money},
                               {"late_money", "전월금액", Money},
                               {"ipgo_qty", "입고수량", Money},
                               {"ipgo_sum", "입고금액", Money},
                               {"banpum_qty", "반품수량", Money},
                               {"banpum_sum", "반품금액", Money},
                               {"curr_qty", "실사수량", TwoPlaces},
                               {"curr_money", "실사금액", Money},
                               {"use_qty", "사용수량", Money},
                               {"use_money", "사용금액", Money}},
                   .statement = statement,
                   .key = {"jaje_code"},
                   .edits = {{.field = "curr_qty",
                              .write = R"(
                                  select from enter_monthly_count(:store, :month, :jaje_code, :unit, :value, :danga) is_entered
                                  where is_entered)",
                              .when =
                                  [](const db::Row& row) { return IsStoreLogin() && row.flag("is_open"); }}},
                   .frozen = 4,
                   .excel = "매장실사재고현황_%store%(%year%-%mm%)",
                   .sheet = "%year%-%mm%",
                   .excelToReport = true}},
        .actions = {{.name = "OptionClose",
                     .caption = "마감",
                     .run = closeMonth,
                     .enabled = [](ReportScreen&) { return IsStoreLogin(); }}},
        .beforeSearch =
            [](ReportScreen&) {
                if (IsStoreLogin()) beginYear(); // where it can't, the stock is shown all the same
                return true;
            },
        .searchButton = "BtnSearch",
    });
}
