#include "common/login.h"
#include "platform/ui/message.h"
#include "platform/ui/watch.h"
#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Meal tickets sold: each payment with its tickets, and the tickets of each day. Types 2 and 3 are returns;
// those from 10 on are never listed.

static List payments()
{
    const List list{
        .name = "DBAdvGrid1",
        .columns = {{"STORE_NM", "매장명"},
                    {"SAL_YMD", "일자", Day},
                    {"TYPE", "타입", Clock},
                    {"STATE", "구분", Clock},
                    {"POSNO", "포스번호", Clock},
                    {"UPD_TIME", "정산시간", Clock},
                    {"TICKET_SALE_IDX", "영수증번호", Receipt},
                    {"PAY_KIND", "결제종류", Clock},
                    {"CARD_TYPE", "카드사", Centre},
                    {"TOTAL_SUM", "총매출", Money, Sum},
                    {"VAT", "부가세", Money, Sum}},
        .statement = R"(
            select store_idx, s.store_nm, m.sal_ymd, case when m.sale_type = 1 then '판매' else '반품' end as type,
                   case when m.cancel_yn = 'Y' then '취소' when m.sale_type = 3 then '이전' else '정상' end as state,
                   m.posno, substr(m.upd_dt, 12, 8) as upd_time, m.ticket_sale_idx, case m.pay_kind when '01' then '현금' else '카드' end as pay_kind,
                   m.card_type, sign * m.total_sum as total_sum, sign * m.vat as vat
            from os_ticket_sale_mst m
            join directory.ecm_store_info s using (store_idx)
            cross join lateral (select case when m.sale_type in (2, 3) then -1 else 1 end) r (sign)
            where store_idx = any(:stores) and m.sal_ymd between :from and :to and m.sale_type < 10
              and (m.cancel_yn = :cancelled or :cancelled is null)
            order by s.store_nm, m.sal_ymd, m.upd_dt)",
        .key = {"store_idx", "sal_ymd", "ticket_sale_idx"},
        .rowStyle =
            [](const db::Row& row) {
                return grid::Style{.text = row.text("state") == "취소" ? QColor(Qt::red) : QColor()};
            },
        .tab = "결제 내역",
        .filters = {filter::choice("cancelled", "cbType", "구분",
                                   {{"", "전체"}, {"N", "정상"}, {"Y", "취소"}}, "N")},
    };
    return exported("식권 판매 현황_결제내역", list);
}

static List ticketsOfPayment()
{
    return {
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"TICKET_SALE_IDX", "영수증번호", Receipt},
                    {"DC_MONEY", "단가", Money},
                    {"QTY", "수량", Count, Sum},
                    {"MONEY_SUM", "금액", Money, Sum},
                    {"DC_TICKET_NM", "식권명", Name}},
        .statement = R"(
            select sal_ymd, ticket_sale_idx, dc_money, qty, money_sum, dc_ticket_nm
            from os_ticket_sale_sub
            where store_idx = :store_idx and sal_ymd = :sal_ymd and ticket_sale_idx = :ticket_sale_idx
            order by dc_ticket_nm)",
        .tab = "결제 내역",
        .band = 1,
    };
}

// Returns are not negative here. Tickets paid in two ways stand under both, and count once.
static List ticketsOfDays()
{
    const List list{
        .name = "DBAdvGrid3",
        .columns = {{"STORE_NM", "매장명"},
                    {"SAL_YMD", "일자", Day},
                    {"TYPE", "타입", Clock},
                    {"DC_TICKET_NM", "식권 명", Name},
                    {"DC_MONEY", "단가", Money},
                    Column("QTY", "수량", Count).sumOf("counted_qty"),
                    Column("MONEY_SUM", "금액", Money).sumOf("counted_sum"),
                    {"PAY_KIND", "결제종류", Clock}},
        .statement = R"(
            select s.store_nm, sal_ymd, case m.sale_type when 1 then '판매' when 3 then '이전반품' else '반품' end as type,
                   t.dc_ticket_nm, l.dc_money, sum(l.qty) as qty, sum(l.money_sum) as money_sum,
                   case m.pay_kind when '01' then '현금' else '카드' end as pay_kind,
                   sum(l.qty) filter (where is_first) as counted_qty, sum(l.money_sum) filter (where is_first) as counted_sum
            from (select store_idx, sal_ymd, ticket_sale_idx, sale_type, pay_kind,
                         row_number() over (partition by store_idx, sal_ymd, ticket_sale_idx, sale_type order by pay_kind) = 1 as is_first
                  from os_ticket_sale_mst
                  where store_idx = any(:stores) and sal_ymd between :from and :to and cancel_yn = 'N' and sale_type < 10
                  group by 1, 2, 3, 4, 5) m
            join os_ticket_sale_sub l using (store_idx, sal_ymd, ticket_sale_idx)
            join dc_ticket t using (store_idx, dc_ticket_cd)
            join directory.ecm_store_info s using (store_idx)
            where l.sale_type < 10
            group by store_idx, s.store_nm, sal_ymd, l.dc_money, m.sale_type, dc_ticket_cd, t.dc_ticket_nm, m.pay_kind
            order by 1, 2, 3 desc, 4, 8)",
        .tab = "식권 내역",
    };
    return exported("식권 판매 현황_식권내역", list);
}

static void answerEmptyList(ReportScreen& screen)
{
    ui::onEvent(screen.grid().table().viewport(), QEvent::MouseButtonDblClick, [&screen](QEvent&) {
        if (!wasFilled(screen, 0)) ShowMsg("선택된 데이터가 없습니다.");
    });
}

void ShowSaleTicketListForm()
{
    showReport({
        .name = "TfmSaleTicketList",
        .title = "식권판매현황",
        .filters = {filter::brand(filter::BrandFirst::AllUnlessLimited), filter::emptying(filter::store()),
                    filter::period(), filter::notForStores(filter::openStores(IsStoreLogin() ? "" : "Y"))},
        .lists = {payments(), ticketsOfPayment(), ticketsOfDays()},
        .tabsName = "PGTicket",
        .onOpen = answerEmptyList,
    });
}
