#include "sales/days/bill_list.h"
#include "sales/days/screens.h"

#include "screen/subjects.h"

using grid::Count, grid::Money, grid::Sum;

// One row for each store: the sales of one day, refunds of earlier days taken off.
static const Report saleInquiryForToday{
    .name = "TfmSaleInquiryForToday",
    .title = "금일매출조회",
    .filters = {filter::brand(filter::BrandFirst::All), filter::store(), filter::supervisor(),
                filter::openStores(), filter::day()},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명"},
                    {"CNT", "건수", Count, Sum},
                    {"AMT", "총매출", Money, Sum},
                    {"AMTSUM", "매출합계", Money, Sum},
                    {"PUREAMT", "순매출", Money, Sum},
                    {"VAT", "부가세", Money, Sum},
                    {"CASH", "현금", Money, Sum},
                    {"NCASH", "현금일반", Money, Sum},
                    {"SODUK", "소득공제", Money, Sum},
                    {"CARD", "카드", Money, Sum},
                    {"GCARD", "상품권", Money, Sum},
                    {"CRE_AMT", "외상", Money, Sum},
                    {"DC", "할인", Money, Sum},
                    {"POINT_DC", "P할인", Money, Sum},
                    {"SVC_CHARGE", "봉사료", Money, Sum},
                    {"SVC", "서비스", Money, Sum},
                    {"BALANCE_DC", "예치금", Money, Sum},
                    {"PROM_DC", "프로모션할인", Money, Sum}},
        .statement = R"(
            select s.store_nm, s.store_idx, f.*,
                   case when f.cnt is not null then coalesce(r.soduk, 0) end as soduk, f.cash - coalesce(r.soduk, 0) as ncash
            from directory.ecm_store_info s
            left join (select store_idx, sum(cnt) as cnt, sum(amt) as amt, sum(amtsum) as amtsum,
                              sum(pureamt) as pureamt, sum(vat) as vat, sum(cash) as cash, sum(card) as card,
                              sum(gcard) as gcard, sum(cre_amt) as cre_amt, sum(dc) as dc, sum(point_dc) as point_dc,
                              sum(svc_charge) as svc_charge, sum(svc) as svc, sum(balance_dc) as balance_dc,
                              sum(prom_dc) as prom_dc
                       from sale_figure
                       where count_ymd = :day and clr_cd is null and store_idx = any(:stores)
                       group by store_idx) f using (store_idx)
            left join (select store_idx, sum(soduk) as soduk from cash_receipt
                       where count_ymd = :day and store_idx = any(:stores)
                       group by store_idx) r using (store_idx)
            where s.store_idx = any(:stores)
            order by s.store_nm)",
        .key = {"STORE_IDX"},
        .excel = "금일 매출조회(%day%,%brand%%store%)",
        .sheet = "%day%,%brand%%store%",
        .heading = "%brand% %store% %day%",
        .onRow = [](ReportScreen& screen, const db::Row& store,
                    const QByteArray&) { showBillList(screen, store); },
    }},
};

void ShowSaleInquiryForTodayForm()
{
    showReport(saleInquiryForToday);
}
