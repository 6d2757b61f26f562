#include "sales/days/store_sales.h"

#include "subjects/sales_figures.h"

namespace sales::days {

Report storeSales(const char* name, const QString& title, Payments payments, const QList<MakeFilter>& filters,
                  const grid::Columns& figures)
{
    return {
        .name = name,
        .title = title,
        .filters = filters,
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "매장 목록",
            .columns = grid::Columns{grid::Column("STORE_NM", "매장명")} + figures,
            .statement = R"(
                select s.store_idx, s.store_nm, cnt, amt, amtsum, pureamt, vat, ncash, soduk, card, gc_rep, cre_amt, dc,
                       point_dc, svc_charge, svc, balance_dc, prom_dc, inwon,
                       cash - change as cash, gcard + change - coalesce(g.used, 0) as gcard,
                       amt - dc - coalesce(point_dc, 0) as discounted,
                       round(sales_per_unit(amt - dc - coalesce(point_dc, 0), inwon), 1) as inwonamt,
                       case when cnt is not null then coalesce(g.used, 0) end as gift_card_use_amt,
                       case when cnt is not null then coalesce(g.refunded, 0) end as gift_card_ref_amt
                from directory.ecm_store_info s
                left join sales_figures(:stores, :from, :to) f using (store_idx)
                left join (select store_idx, sum(gift_card_use_amt) as used, sum(gift_card_ref_amt) as refunded
                           from gift_card_figure
                           where :gift_cards and store_idx = any(:stores) and count_ymd between :from and :to and clr_cd is null
                           group by 1) g using (store_idx)
                cross join lateral (select case when :cards then coalesce(gc_rep, 0) else 0 end) c (change)
                where s.store_idx = any(:stores)
                order by case when :by_opening then s.shop_open_date end, s.store_nm)",
            .key = {"STORE_IDX"},
            .frozen = 1,
        }},
        .given = {{"cards", payments == Payments::WithCards},
                  {"gift_cards", payments == Payments::WithGiftCards},
                  {"by_opening", false}},
    };
}

Report storeSalesWithCards(const char* name, const QString& title, const MakeFilter& days,
                           const QString& span, const QString& word)
{
    Report report =
        storeSales(name, title, Payments::WithCards,
                   {filter::brand(), filter::store(), filter::disabled(filter::supervisor()), days},
                   salesFigures({"CNT", "AMT", "AMTSUM", "PUREAMT", "VAT", "CASH", "CARD", "GCARD", "GC_REP",
                                 "CRE_AMT", "DC", "POINT_DC", "SVC_CHARGE", "SVC", "BALANCE_DC", "PROM_DC"}));
    report.lists.first().sheet = span + ' ' + word;
    report.lists += cardCompanyList(1, "신용카드 " + word);
    report.excel = span + "_신용카드 매출 조회(" + word + ')';
    return report;
}

grid::Columns withColumnsAfter(grid::Columns columns, const QByteArray& field, const grid::Columns& further)
{
    const qsizetype place = std::ranges::find(columns, field, &grid::Column::field) - columns.begin() + 1;
    return columns.first(place) + further + columns.sliced(place);
}

} // namespace sales::days
