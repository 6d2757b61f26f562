#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Goods given away free of charge: lines of bills with a reason and their list price. Both screens start from
// the stores of a period. service_line and service_reason are in the database.

static const grid::Columns items{{"SAL_YMD", "일자", Day},
                                 {"BILL_NO", "영수증번호", Centre.wide(132)},
                                 {"KIC_SEND_NM", "상품명", Centre.wide(180)},
                                 {"QTY", "수량", Count, Sum},
                                 {"AMT7", "서비스 매출", Money, Sum},
                                 {"TYPE", "구분", Centre},
                                 {"CANCEL_MSG", "상세내역", Centre.wide(240)}};

static const Report saleService{
    .name = "TfmSaleService",
    .title = "서비스 내역",
    .filters = storesAndPeriod(),
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "매장 목록",
                  .columns = {{"STORE_NM", "매장명"},
                              {"AMT1", "고객", Money, Sum},
                              {"AMT2", "직원", Money, Sum},
                              {"AMT3", "접대", Money, Sum},
                              {"AMT4", "손실", Money, Sum},
                              {"AMT5", "행사", Money, Sum},
                              {"AMT6", "기타", Money, Sum},
                              {"AMT7", "합계", Money, Sum}},
                  .statement = R"(
                      select s.store_nm, s.store_idx,
                             sum(l.amt) filter (where l.svc_cd = '01') as amt1, sum(l.amt) filter (where l.svc_cd = '02') as amt2,
                             sum(l.amt) filter (where l.svc_cd = '03') as amt3, sum(l.amt) filter (where l.svc_cd = '04') as amt4,
                             sum(l.amt) filter (where l.svc_cd = '05') as amt5, sum(l.amt) filter (where l.svc_cd = '06') as amt6,
                             sum(l.amt) as amt7
                      from service_line l
                      join directory.ecm_store_info s on s.store_idx = l.store_idx
                      where l.count_ymd between :from and :to and l.store_idx = any(:stores) and l.bill_clr_cd is null and l.is_paid
                      group by s.store_nm, s.store_idx order by s.store_nm)",
                  .key = {"store_idx"},
                  .excel = "서비스 내역(%period%)",
                  .sheet = "%period%",
              },
              {
                  .name = "DBAdvGrid2",
                  .filled = List::ByDoubleClick,
                  .columns = items,
                  .statement = R"(
                      select sal_ymd, receipt as bill_no, kic_send_nm, service_reason(svc_cd) as type, cancel_msg, sum(qty) as qty, sum(amt) as amt7
                      from service_line
                      where store_idx = :store_idx and count_ymd between :from and :to and is_paid
                      group by sal_ymd, receipt, kic_send_nm, type, cancel_msg
                      order by sal_ymd, receipt)",
                  .band = 1,
                  .excel = "서비스 상세내역(%period%)",
                  .sheet = "%period%",
              }},
    .actions = {exportButton("BtnExcelSub", "상세내역 엑셀전환", 1)},
};

// Stores, the reasons of a store, the receipts of a reason, the goods of a receipt. Refunds are not taken
// off.
static const Report saleBillService{
    .name = "TfmSaleBillService",
    .title = "영수증별 서비스내역",
    .filters = storesAndPeriod(),
    .lists = {{
                  .name = "DBAdvGrid1",
                  .columns = {{"STORE_NM", "매장명"}, {"AMT7", "서비스금액", Money, Sum}},
                  .statement = R"(
                      select s.store_nm, s.store_idx, sum(l.amt) as amt7
                      from service_line l
                      join directory.ecm_store_info s on s.store_idx = l.store_idx
                      where l.sign = 1 and l.sal_ymd between :from and :to and l.store_idx = any(:stores) and l.bill_clr_cd is null
                      group by s.store_nm, s.store_idx order by s.store_nm)",
                  .key = {"store_idx"},
              },
              {
                  .name = "DBAdvGrid3",
                  .filled = List::ByDoubleClick,
                  .columns = {{"SVC_NM", "서비스 구분", Centre},
                              {"QTY", "수량", Count, Sum},
                              {"AMT", "서비스금액", Money, Sum}},
                  .statement = R"(
                      select svc_cd, coalesce(service_reason(svc_cd), '기타') as svc_nm, sum(qty) as qty, sum(amt) as amt
                      from service_line
                      where store_idx = :store_idx and sign = 1 and sal_ymd between :from and :to and is_paid
                      group by svc_cd order by svc_cd)",
                  .key = {"svc_cd"},
              },
              {
                  .name = "DBAdvGrid4",
                  .filled = List::ByDoubleClick,
                  .columns = {{"BILL_NO", "영수증번호", Centre.wide(132)},
                              {"QTY", "수량", Count, Sum},
                              {"AMT", "서비스금액", Money, Sum}},
                  .statement = R"(
                      select receipt as bill_no, sum(qty) as qty, sum(amt) as amt
                      from service_line
                      where store_idx = :store_idx and svc_cd is not distinct from :svc_cd and sign = 1 and sal_ymd between :from and :to and is_paid
                      group by receipt order by receipt)",
                  .key = {"bill_no"},
              },
              {
                  .name = "DBAdvGrid2",
                  .filled = List::ByDoubleClick,
                  .columns = items,
                  .statement = R"(
                      select sal_ymd, receipt as bill_no, kic_send_nm, service_reason(svc_cd) as type, cancel_msg, sum(qty) as qty, sum(amt) as amt7
                      from service_line
                      where store_idx = :store_idx and svc_cd is not distinct from :svc_cd and receipt = :bill_no and sign = 1 and sal_ymd between :from and :to
                      group by sal_ymd, receipt, kic_send_nm, svc_cd, cancel_msg
                      order by sal_ymd, receipt)",
                  .band = 1,
              }},
    .tools = Tool::Refresh,
};

void ShowSaleServiceForm()
{
    showReport(saleService);
}

void ShowSaleBillServiceForm()
{
    showReport(saleBillService);
}
