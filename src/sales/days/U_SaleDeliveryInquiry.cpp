#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Count, grid::Money, grid::Sum;

// A table's number has three characters in the hall and four for a delivery; other bills are neither.
static grid::Columns hallAndDelivery(const grid::Column& first, const char* bills, const char* gross)
{
    return {first,
            {bills, "총건수", Count, Sum},
            {gross, "총매출", Money, Sum},
            {"AMTSUM", "매출합계", Money, Sum},
            {"PUREAMT", "순매출", Money, Sum},
            {"VAT", "부가세", Money, Sum},
            {"CNT_TBL1", "배달건수", Count, Sum},
            {"TBL1", "배달매출", Money, Sum},
            {"G_TBL1", "배달 구성비(%)", TwoPlaces},
            {"CNT_TBL", "일반건수", Count, Sum},
            {"TBL", "일반매출", Money, Sum},
            {"G_TBL", "일반 구성비(%)", TwoPlaces}};
}

// Unlike in the list, promotions aren't taken off here, 매출합계 has the service charge, and only cancel code
// 04 is left out.
static const Report deliveryDays{
    .name = "TfmSaleDeliveryInquiryDetail",
    .title = "배달매출 기간 상세조회",
    .filters = {filter::period()},
    .lists = {{
        .name = "DBAdvGrid2",
        .title = "목록",
        .columns = hallAndDelivery({"SAL_YMD", "날짜", grid::Day}, "QTY", "SAL_AMT"),
        .statement = R"(
            select *, amtsum - vat as pureamt, round(tbl * 100 / nullif(amtsum, 0), 2) as g_tbl,
                   round(tbl1 * 100 / nullif(amtsum, 0), 2) as g_tbl1
            from (select count_ymd as sal_ymd, sum(cnt) as qty, sum(amt) as sal_amt, coalesce(sum(vat), 0) as vat,
                         sum(amtsum + prom_dc + coalesce(svc_charge, 0)) as amtsum,
                         sum(case length(tbl_no) when 3 then amtsum + prom_dc else 0 end) as tbl,
                         sum(case length(tbl_no) when 4 then amtsum + prom_dc else 0 end) as tbl1,
                         sum(case length(tbl_no) when 3 then cnt else 0 end) as cnt_tbl,
                         sum(case length(tbl_no) when 4 then cnt else 0 end) as cnt_tbl1
                  from sale_figure
                  where store_idx = :store_idx and count_ymd between :from and :to and clr_cd is distinct from '04'
                  group by 1) d
            order by sal_ymd)",
        .key = {"sal_ymd"},
        .frozen = 1,
        .excel = "배달매출 기간 상세조회(%period%)",
        .sheet = "%period%",
    }},
    .actions = {exportButton("BtnExcel", "엑셀"), closeButton("bsSkinButton1")},
    .searchButton = "bsSkinButton2",
};

static const Report deliveryStores{
    .name = "TfmSaleDeliveryInquiry",
    .title = "배달매출 기간조회",
    .filters = {filter::brand(filter::BrandFirst::AllUnlessLimited), filter::store(), filter::openStores(),
                filter::period()},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = hallAndDelivery({"STORE_NM", "매장명"}, "CNT", "AMT"),
        .statement = R"(
            select *, round(tbl * 100 / nullif(amtsum, 0), 2) as g_tbl, round(tbl1 * 100 / nullif(amtsum, 0), 2) as g_tbl1
            from (select store_idx, store_nm from directory.ecm_store_info where store_idx = any(:stores)) s
            left join (select store_idx, sum(cnt) as cnt, sum(amt) as amt, sum(amtsum) as amtsum, sum(pureamt) as pureamt,
                              sum(vat) as vat,
                              sum(case length(tbl_no) when 3 then amtsum else 0 end) as tbl,
                              sum(case length(tbl_no) when 4 then amtsum else 0 end) as tbl1,
                              sum(case length(tbl_no) when 3 then cnt else 0 end) as cnt_tbl,
                              sum(case length(tbl_no) when 4 then cnt else 0 end) as cnt_tbl1
                       from sale_figure
                       where store_idx = any(:stores) and count_ymd between :from and :to and clr_cd is null
                       group by 1) f using (store_idx)
            order by store_nm)",
        .key = {"store_idx"},
        .frozen = 1,
        .excel = "배달매출 기간조회(%period%)",
        .sheet = "%period%",
        .onRow =
            [](ReportScreen& screen, const db::Row& store, const QByteArray&) {
                showStoreDetail(screen, store, deliveryDays, "배달매출 기간 상세 조회 입니다.");
            },
    }},
};

void ShowSaleDeliveryInquiryForm()
{
    showReport(deliveryStores);
}
