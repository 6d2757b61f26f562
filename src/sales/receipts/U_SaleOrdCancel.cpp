#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Dishes that were taken back one by one: by store, or by the staff of one store.

static const Report wholeOrder{
    .name = "TfmSaleOrdCancelDetail",
    .title = "전체주문내역",
    .filters = {},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {{"SAL_YMD", "일자", Day},
                    {"BILLNO", "영수증번호", Receipt},
                    {"POS_NO", "포스번호", Clock},
                    {"ORD_TIME", "주문시간", Clock},
                    {"UPD_DT", "취소시간", Moment},
                    {"KIC_SEND_NM", "상품명", Name},
                    {"QTY", "수량", Count, Sum},
                    {"AMT", "금액", Money, Sum}},
        .statement = R"(
            select sal_ymd, :bill_no::text as billno, pos_no, ord_time, case when qty < 0 then upd_dt end as upd_dt, kic_send_nm, qty, amt
            from os_order o
            where store_idx = :store_idx and sal_ymd = :sal_ymd and sal_seq = :sal_seq
            order by o.upd_dt, tbl_sal_seq)",
    }},
    .actions = {closeButton("BtnClose")},
    .searchButton = nullptr,
};

// There is one such window; the next bill takes its place.
static void showWholeOrder(ReportScreen& screen, const db::Row& line, const QByteArray&)
{
    screen.closeDetailWindows();
    ReportScreen* order = screen.openDetail(wholeOrder, line, "store_idx");
    order->setHeadline(screen.expand("%store_nm% 매장의 ", 1) + Day.text(line.text("sal_ymd")) +
                       " 전체주문내역");
    order->show();
    order->search();
}

void ShowSaleOrdCancelForm()
{
    const List stores{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명", Name}, {"AMT", "주문취소 금액", Money, Sum}},
        .statement = R"(
            select store_idx, s.store_nm, l.amt
            from (select store_idx, sum(amt) as amt from cancelled_order_line
                  where sal_ymd between :from and :to and store_idx = any(:stores) group by 1) l
            join directory.ecm_store_info s using (store_idx)
            order by s.store_nm, store_idx)",
        .key = {"store_idx"},
        .onRow = [](ReportScreen& screen, const db::Row&, const QByteArray&) { screen.forgetOrder(1); },
    };
    const List lines{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"BILL_NO", "영수증번호", Receipt, RowCount},
                    {"CLR_NM", "취소사유"},
                    {"ORD_TIME", "주문시간", Clock},
                    {"UPD_DT", "취소시간", Moment},
                    Column("ELAPSE_TIME", "경과시간", Centre).sortedBy("waited"),
                    {"KIC_SEND_NM", "상품명", Name},
                    {"QTY", "수량", Count, Sum},
                    {"AMT", "금액", Money, Sum},
                    {"POS_NO", "포스번호", Clock},
                    {"EMP_NM", "담당자"}},
        .statement = R"(
            select store_idx, sal_ymd, sal_seq, l.receipt as bill_no, r.clr_nm, l.ord_time, l.upd_dt, l.waited,
                   l.waited / 60 || '분 ' || l.waited % 60 || '초' as elapse_time, l.kic_send_nm, l.qty, l.amt, l.pos_no, e.emp_nm,
                   dense_rank() over (partition by l order by r.clr_nm) > 1 as is_repeated
            from cancelled_order_line l
            left join cancellation_reason r using (store_idx, sal_ymd, sal_seq, tbl_sal_seq)
            join ei_employee e using (store_idx)
            where store_idx = :store_idx and sal_ymd between :from and :to and e.emp_no = l.upd_empno
              and l.tbl_no in (select t.tbl_no from ti_master t where t.store_idx = :store_idx)
            order by sal_ymd, l.upd_dt, l.kic_send_nm)",
        .totals = {.repeated = "is_repeated"},
        .band = 1,
        .onRow = showWholeOrder,
    };
    showReport({
        .name = "TfmSaleOrdCancel",
        .title = "주문취소 내역",
        .filters = storesAndPeriod(),
        .lists = {stores, exported("주문취소 내역", lines)},
    });
}

void ShowSaleOrdEmpCancelForm()
{
    const List staff{
        .name = "DBAdvGrid1",
        .columns = {{"EMP_NM", "담당자명", Centre}, {"AMT", "주문취소 금액", Money, Sum}},
        .statement = R"(
            select store_idx, e.emp_no, e.emp_nm, sum(l.amt) as amt
            from cancelled_order_line l join ei_employee e using (store_idx)
            where store_idx = any(:stores) and l.sal_ymd between :from and :to and e.emp_no = l.upd_empno
            group by 1, 2, 3 order by e.emp_nm, e.emp_no)",
        .key = {"store_idx", "emp_no"},
    };
    const List lines{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"BILL_NO", "영수증번호", Receipt, RowCount},
                    {"POS_NO", "포스번호", Clock},
                    {"CLR_NM", "취소사유"},
                    {"ORD_TIME", "주문시간", Clock},
                    {"UPD_DT", "취소시간", Moment},
                    {"KIC_SEND_NM", "상품명", Name},
                    {"QTY", "수량", Count, Sum},
                    {"AMT", "금액", Money, Sum}},
        .statement = R"(
            select sal_ymd, l.receipt as bill_no, l.pos_no, r.clr_nm, l.ord_time, l.upd_dt, l.kic_send_nm, l.qty, l.amt,
                   dense_rank() over (partition by l order by r.clr_nm) > 1 as is_repeated
            from cancelled_order_line l
            left join cancellation_reason r using (store_idx, sal_ymd, sal_seq, tbl_sal_seq)
            where store_idx = :store_idx and l.upd_empno = :emp_no and sal_ymd between :from and :to
            order by sal_ymd, l.ord_time, l.kic_send_nm)",
        .totals = {.repeated = "is_repeated"},
    };
    showReport({
        .name = "TfmSaleOrdEmpCancel",
        .title = "담당자별 주문 취소내역",
        .filters = {filter::brand(), filter::oneStore("매장을 선택하세요."), filter::period()},
        .lists = {staff, exported("담당자별 주문취소 내역", lines)},
    });
}
