#include "sales/days/figure_rows.h"

namespace sales::days {

QByteArray figureRowsOf(const QByteArray& members)
{
    return "with member as (" + members + R"()
        select l.place, l.label, m.store_idx || '-' || coalesce(m.key, '') as member, m.head, m.rank, coalesce(l.value, 0) as value
        from (select) always
        left join member m on true
        cross join lateral (select case when :all_figures then 0 else balance_dc + prom_dc end) unlisted (deductions)
        cross join lateral (values
            (1, '총매출', amt), (2, '매출합계', amtsum + deductions), (3, '순매출', pureamt + deductions), (4, '부가세', vat),
            (5, '현금', cash), (6, '카드', card), (7, '외상', cre_amt), (8, '외상수금', cre_rcv), (9, '예약금', dep), (10, '선수금', usedep),
            (11, '상품권', gcard), (12, '상품권환불', gc_rep), (13, '할인', dc), (14, '포인트할인', point_dc),
            (15, '봉사료', svc_charge), (16, '서비스', svc), (17, '매출취소', salclr), (18, '예치금', balance_dc),
            (19, '프로모션할인', prom_dc)) l (place, label, value)
        where l.place <= 17 or :all_figures
        order by l.place, m.rank)";
}

void showFigureRows(const FigureRows& rows)
{
    showReport(Report{
        .name = rows.name,
        .title = rows.title,
        .filters = {filter::brand(), filter::storeByPicker(chooseStore), filter::period()},
        .lists = {{
            .name = "AdvStringGrid6",
            .title = "매장 목록",
            .columns = {{"LABEL", rows.corner, grid::Centre.wide(110)}},
            .across = grid::Across{.by = "member",
                                   .caption = "%head%",
                                   .values = {{"VALUE", "", grid::Money.wide(100)}},
                                   .total = "합계",
                                   .order = {"rank"}},
            .statement = rows.statement,
            .key = {"place"},
            .frozen = 1,
            .fixedOrder = true,
            .excel = rows.excel + "(%period%)",
            .sheet = "%period%",
        }},
        .given = {{"per", rows.per}, {"all_figures", rows.hasDepositsAndPromotions}},
        .onOpen = blankForm(),
    });
}

} // namespace sales::days
