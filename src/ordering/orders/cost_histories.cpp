#include "ordering/orders/cost_histories.h"

#include "platform/ui/desktop.h"
#include "screen/reports/report_windows.h"

using grid::Column, grid::Moment, grid::Money;

void ShowMaterialCostHistory(const QString& material)
{
    grid::Columns columns{{"create_date", "변경날짜", Moment},
                          {"box_qty", "박스수량", Money},
                          {"release_weight", "출고중량", Money},
                          {"buy_price1", "구매단가", Money}};
    QList<Chart::Series> series{{"buy_price1", "구매단가", false}};
    for (int n = 1; n <= 8; ++n) {
        series +=
            Chart::Series{"release_price" + QByteArray::number(n), QString("출고단가%1").arg(n), n == 1};
        columns += Column(series.last().field, series.last().name, Money);
    }
    const Report history{
        .name = "TfmJajeCostHistory",
        .title = "자재 수정 이력 조회",
        .filters = {},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "변경이력",
            .columns = columns,
            .statement = R"(
                select *, row_number() over (order by create_date, ctid) as place
                from elg_ecm_jaje_master_history where franchise_idx = :franchise and jaje_code = :material
                order by place desc)",
            .charts = {{.name = "Chart1",
                        .kind = Chart::Lines,
                        .label = "create_date",
                        .series = series,
                        .place = "place",
                        .seriesSwitch = {"OptionGraph", "그래프 선택"}}},
            .stacked = true,
        }},
        .given = {{"material", material}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog(history, ui::windowInUse()).exec();
}

void ShowOrderCostHistory(const QString& voucher)
{
    const auto exportList = [](ReportScreen& screen) { screen.exportList(); };
    const Report history{
        .name = "TfmBaljuCostHistory",
        .title = "전표 자재 수정 이력 조회",
        .filters = {filter::period({.label = "검색기간", .firstDay = -1}),
                    filter::choice("only", "OptionJeonpyo", "전표 옵션",
                                   {{voucher, "선택 전표"}, {"", "전체 전표"}}, voucher)},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {Column("balju_idx", "전표번호").width(96),
                        {"store_nm", "매장명"},
                        {"reg_date", "변경날짜", Moment},
                        {"jaje_name", "자재명"},
                        {"price", "단가", Money},
                        {"new_price", "변경단가", Money},
                        {"cost", "구매단가", Money},
                        {"new_cost", "변경구매단가", Money.wide(86)},
                        {"money", "금액", Money},
                        {"new_money", "변경금액", Money},
                        {"tax", "부가세", Money},
                        {"new_tax", "변경부가세", Money},
                        {"total", "합계", Money},
                        {"new_total", "변경합계", Money},
                        Column("us_name", "작업자").width(70)},
            .statement = R"(
                select c.balju_idx, s.store_nm, c.reg_date, m.jaje_name, u.us_name,
                       c.release_price * :amounts as price, c.new_release_price * :amounts as new_price,
                       c.buy_price1 * :amounts * :purchase_prices as cost, c.new_buy_price1 * :amounts * :purchase_prices as new_cost,
                       c.money_sum * :amounts as money, c.new_money_sum * :amounts as new_money,
                       c.tax_sum * :amounts as tax, c.new_tax_sum * :amounts as new_tax,
                       c.total_sum * :amounts as total, c.new_total_sum * :amounts as new_total
                from elg_store_balju_cost_change c
                join erp_store_balju_list l using (balju_list_idx)
                join erp_store_balju o on o.balju_idx = l.balju_idx
                join store_scope(:user, for_vouchers => true) s on s.store_idx = o.store_idx
                join ecm_jaje_master m on m.franchise_idx = c.franchise_idx and m.jaje_code = c.jaje_code
                join directory.erp_user u on u.us_idx = c.reg_user
                where c.franchise_idx = :franchise and c.reg_date >= :from::date and c.reg_date < :to::date + 1
                  and (c.balju_idx = :only or :only is null) and (o.center_code = :own_center or :own_center is null)
                order by c.balju_idx, c.reg_date desc, m.jaje_name)",
            .excel = "전표자재수정이력(%today%)",
            .sheet = "전표",
            .excelToReport = true,
        }},
        .actions = {{.name = "BtnExcel", .caption = "엑셀 출력", .run = exportList, .enabled = hasRow()}},
        .search = "갱신",
        .fillsAtOnce = true,
        .searchedBy = {"only"},
    };
    ReportDialog(history, ui::windowInUse()).exec();
}
