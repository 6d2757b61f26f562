#include "sales/days/bill_list.h"
#include "sales/days/screens.h"

#include "screen/sales_figures.h"
#include "screen/subjects.h"

// One row for each store: the sales of one day, refunds of earlier days taken off.
static const Report saleInquiryForToday{
    .name = "TfmSaleInquiryForToday",
    .title = "금일매출조회",
    .filters = {filter::brand(filter::BrandFirst::All), filter::store(), filter::supervisor(),
                filter::openStores(), filter::day()},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = grid::Columns{grid::Column("STORE_NM", "매장명")} + salesFigures({"CNT"}) + salesFigures(),
        .statement = R"(
            select * from (select store_idx, store_nm from directory.ecm_store_info) s
            left join sales_figures(:stores, :day, :day) using (store_idx)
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
