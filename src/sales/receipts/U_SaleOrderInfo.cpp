#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

static void exportTables(ReportScreen& screen)
{
    if (wasFilled(screen, 1)) screen.exportList(1);
}

// What is ordered and not yet paid: stores, their tables, the goods at one table.
void ShowSaleOrderInfoForm()
{
    const List stores{
        .name = "DBAdvGrid3",
        .columns = {{"STORE_NM", "매장명"},
                    {"TBLCNT", "테이블수", Count, Sum},
                    {"AMT", "금액합계", Money, Sum}},
        .statement = R"(
            select store_idx, s.store_nm, h.sal_ymd, count(*) as tblcnt, sum(h.amt) as amt
            from os_order_h h join directory.ecm_store_info s using (store_idx)
            where store_idx = any(:stores) and h.sal_ymd = :day and h.pay_sw = '0'
            group by 1, 2, 3 order by s.store_nm, store_idx)",
        .key = {"store_idx"},
        .fixedOrder = true,
    };
    const List tables{
        .name = "DBAdvGrid1",
        .filled = List::ByDoubleClick,
        .columns = {{"TBL_NM", "테이블명", Centre},
                    {"UPD_DT", "주문시간", Moment},
                    {"ELAPSED_TIME", "경과시간", Centre},
                    {"IN_WON", "객수", Count, Sum},
                    {"AMT", "총매출", Money, Sum}},
        // A till whose clock is ahead has not ordered in the future.
        .statement = R"(
            select h.sal_seq, t.tbl_nm, o.upd_dt, minutes / 60 || '시간 ' || minutes % 60 || '분' as elapsed_time, h.in_won, h.amt
            from os_order_h h
            join (select tbl_no, max(tbl_nm) as tbl_nm from ti_master where store_idx = :store_idx group by 1) t using (tbl_no)
            join (select sal_seq, min(upd_dt) as upd_dt from os_order
                  where store_idx = :store_idx and sal_ymd = :sal_ymd and pay_sw = '0' and clr_cd is null group by 1) o using (sal_seq)
            left join lateral (select greatest(0, floor(extract(epoch from sysdate() - ordered) / 60))::integer
                               from written_moment(o.upd_dt) ordered where ordered is not null) e (minutes) on true
            where h.store_idx = :store_idx and h.sal_ymd = :sal_ymd and h.pay_sw = '0'
            order by o.upd_dt, h.sal_seq)",
        .key = {"sal_seq"},
        .fixedOrder = true,
        .excel = "현 주문현황(%day%)",
        .sheet = "%day%",
        .excelWhenEmpty = true,
    };
    const List goods{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = {{"KIC_SEND_NM", "상품명", Name},
                    {"QTY", "수량", Count, Sum},
                    {"AMT", "합계금액", Money, Sum},
                    {"DC", "할인", Money, Sum}},
        .statement = R"(
            select kic_send_nm, sum(qty) as qty, sum(amt) as amt, sum(line_menu_dc + line_code_dc + line_point_dc + line_prom_dc) as dc
            from bill_goods
            where store_idx = :store_idx and sal_ymd = :sal_ymd and sal_seq = :sal_seq and pay_sw = '0' and coalesce(btrim(line_clr_cd), '') = ''
            group by 1 having sum(qty) > 0 order by 1)",
        .fixedOrder = true,
    };
    showReport({
        .name = "TfmSaleOrderInfo",
        .title = "현 주문현황",
        .filters = {filter::brand(), filter::storeByPicker(),
                    filter::day(false, {.object = "OptionStartDate"})},
        .lists = {stores, tables, goods},
        .commands = {{Tool::Excel, exportTables}},
    });
}
