#include "common/dm.h"
#include "common/lookups.h"
#include "common/options.h"
#include "platform/ui/message.h"
#include "stock/stores/purchases.h"

namespace stock::stores {

namespace {

grid::Columns saleColumns(grid::Footer footer)
{
    return {{"sale_money", "판매금액", Money, footer},
            {"sale_tax", "판매세액", Money, footer},
            {"sale_total", "판매합계", Money, footer}};
}

grid::Columns voucherColumns(Purchase kind)
{
    const bool isReturn = kind == Purchase::Return;
    const QString word = isReturn ? "반품" : "발주";
    const QColor open(0xc0, 0x7d, 0x1c), done(0x2e, 0x7d, 0x4f);
    grid::Columns columns{{"voucher", "전표번호", Centre.wide(100)},
                          {isReturn ? "day" : "ordered", word + "일자", Day}};
    columns += ownerColumns();
    columns += Column("com_in_name", "거래처명");
    if (!isReturn) columns += Column("day", "입고날자", Day);
    columns += {Column("stage", "상태구분", Centre.wide(76))
                    .named({{"발주완료", "발주완료", open},
                            {"입고완료", "입고완료", done},
                            {"반품준비", "반품준비", open},
                            {"반품확정", "반품확정", done}}),
                {"money", word + "금액", Amount, Sum},
                {"tax", word + "세액", Amount, Sum},
                {"total", word + "합계", Amount, Sum}};
    if (kind == Purchase::Receipt)
        columns += {{"st_m_money", "입고금액", Amount, Sum},
                    {"st_m_tax", "입고세액", Amount, Sum},
                    {"st_m_sum", "입고합계", Amount, Sum}};
    return columns + saleColumns(kind == Purchase::Receipt ? Sum : grid::NoFooter) +
           grid::Columns{{"remark", "비고"}};
}

grid::Columns lineColumns(Purchase kind)
{
    const grid::Format quantity = GetQtyDisplayFormat();
    grid::Columns columns{{"line", "순번", Count},      {"mat_in_name", "자재명"},
                          {"standard", "규격", Centre}, {"pimaster_unit_gb_name", "발주단위", Code},
                          {"price", "단가", Amount},    {"quantity", "수량", quantity},
                          {"money", "금액", Amount},    {"tax", "부가세", Amount},
                          {"total", "합계", Amount}};
    if (kind != Purchase::Return) columns += saleColumns(grid::NoFooter);
    return columns + grid::Columns{{"mat_quamtity", "현재고", quantity}};
}

} // namespace

Report purchaseList(Purchase kind)
{
    const bool isReturn = kind == Purchase::Return;
    QList<MakeFilter> filters = storeFilters();
    filters += {supplierFilter(),
                filter::choice("state", "EditStateSh", "상태구분",
                               isReturn ? wordChoices({"반품준비", "반품확정"})
                                        : wordChoices({"발주완료", "입고완료"})),
                lastWeek(isReturn ? "반품일자" : "발주일자", "MDate_Box")};
    if (!isReturn) filters += secondLastWeek("납품일자");
    return {.name = nullptr,
            .title = {},
            .filters = filters,
            .lists = {{.name = "DBAdvGrid1",
                       .columns = voucherColumns(kind),
                       .statement = R"(
                           select v.*, v.voucher as re_statement_cd, r.st_m_money, r.st_m_tax, r.st_m_sum
                           from store_purchase v
                           left join erp_stockin_master r on (r.store_idx, r.st_or_statement_cd) = (v.store_idx, v.voucher)
                           where v.is_return = :returns and v.store_idx = any(:stores)
                             and is_meant(v.com_in_cd, v.com_in_name, :supplier, :supplier_names) and (v.stage = :state or :state is null)
                             and (:from::date is null or coalesce(to_char(v.ordered, 'YYYY-MM-DD'), v.day) between :from::date::text and :to::date::text)
                             and (:from_2::date is null or v.day between :from_2::date::text and :to_2::date::text)
                           order by v.voucher desc)",
                       .key = {"voucher"},
                       .totalLabel = "합 계"},
                      {.name = "DBAdvGrid2",
                       .title = "목록",
                       .filled = List::ByRow,
                       .columns = lineColumns(kind),
                       .statement = R"(
                           select l.*, m.mat_in_name, m.mat_quamtity, u.pimaster_unit_gb_name
                           from store_purchase_line l
                           left join store_material m using (store_idx, mat_in_cd)
                           left join directory.system_option_list u on u.pimaster_unit_gb_cd = l.unit
                           where l.is_return = :returns and l.store_idx = :store_idx and l.voucher = :voucher
                           order by case when :by_name then m.mat_in_name end, l.line)",
                       .key = {"line"},
                       .band = 1,
                       .sheet = "%voucher%",
                       .excelToReport = true}},
            .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save | Tool::Delete | Tool::Excel,
            .given = {{"returns", isReturn},
                      {"by_name", kind != Purchase::Receipt},
                      {"from_2", nullptr},
                      {"to_2", nullptr}},
            .search = isReturn ? "조회" : "검색",
            .searchButton = "BtnSearch",
            .fillsAtOnce = true};
}

static void widenFilters(ReportScreen& list, const QString& voucher)
{
    const db::Rows saved = readRowsToShow(R"(
        select least(ordered::date, day::date) as first_day, greatest(ordered::date, day::date) as last_day
        from store_purchase where store_idx = any(:stores) and voucher = :voucher)",
                                          list.parameters(":stores") + db::Params{{"voucher", voucher}});
    if (saved.isEmpty()) return; // of a store that the list doesn't show
    for (const char* name : {"supplier", "state"})
        list.filters().find(name)->reset();
    for (Filter* filter : list.filters().all())
        if (auto* period = qobject_cast<PeriodFilter*>(filter))
            period->setPeriod(std::min(period->from(), saved.first().date("first_day")),
                              std::max(period->to(), saved.first().date("last_day")));
}

void showVoucher(ReportScreen& list, const QString& voucher)
{
    list.searchAgain();
    if (list.grid().goTo({{"voucher", voucher}})) return;
    widenFilters(list, voucher);
    list.searchAgain();
    list.showSaved({{"voucher", voucher}});
}

bool isInState(const QString& store, const QString& voucher, const QString& state, const QString& message)
{
    if (!IsServerConnected()) return false;
    const bool is =
        !readRows(
             "select from store_purchase where store_idx = :store and voucher = :voucher and stage = :state",
             {{"store", store}, {"voucher", voucher}, {"state", state}})
             .isEmpty();
    if (!is) ShowMsg(message);
    return is;
}

bool isInState(const db::Row& voucher, const QString& state, const QString& message)
{
    return isInState(voucher.text("store_idx"), voucher.text("voucher"), state, message);
}

} // namespace stock::stores
