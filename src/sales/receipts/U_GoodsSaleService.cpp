#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

#include "common/choices.h"

using namespace sales::receipts;

// Goods given away, and the receipts on which one of them stands. Refunds are not taken off.
void ShowGoodsSaleServiceForm()
{
    const Choices reasons = choicesOf("select svc_cd, svc_nm from service_kind order by 1", {}, "전체");
    const List goods{
        .name = "DBAdvGrid1",
        .title = "상품 목록",
        .columns = {{"KIC_SEND_NM", "상품명", Name},
                    {"SVC_QTY", "서비스 수량", Count, Sum},
                    {"SVC_SUM", "서비스 합계", Money, Sum}},
        .statement = R"(
            select prod_cd, l.kic_send_nm, p.bcd_no, l.ord_gb, sum(l.qty) as svc_qty, sum(l.amt) as svc_sum
            from service_line l join pi_master p using (store_idx, prod_cd)
            where store_idx = any(:stores) and l.sign = 1 and l.sal_ymd between :from and :to and l.bill_clr_cd is null
              and (l.svc_cd = :reason or :reason is null)
            group by 1, 2, 3, 4 having sum(l.qty) > 0 and sum(l.amt) > 0
            order by 2, 1, 4)",
        .key = {"prod_cd", "kic_send_nm", "bcd_no", "ord_gb"},
        .excel = "상품별 서비스 내역(%period%)",
        .sheet = "%period%",
    };
    const List receipts{
        .name = "AdvStringGrid8",
        .filled = List::ByDoubleClick,
        .columns = {{"SAL_YMD", "일자", Day},
                    {"STORE_NM", "매장명"},
                    {"BILL_NO", "영수증 번호", Receipt},
                    {"SVC_QTY", "서비스 수량", Count, Sum},
                    {"SVC_SUM", "서비스 합계", Money, Sum},
                    {"SVC_NM", "서비스 구분", Centre}},
        .statement = R"(
            select l.sal_ymd, s.store_nm, p.bill_no, sum(l.qty) as svc_qty, sum(l.amt) as svc_sum, service_reason(l.svc_cd) as svc_nm
            from service_line l
            join directory.ecm_store_info s using (store_idx)
            cross join lateral (select max(substr(bill_no, 1, 16)) as bill_no from os_pay p
                                where (p.store_idx, p.sal_ymd, p.sal_seq) = (l.store_idx, l.sal_ymd, l.sal_seq) and p.cancel_yn = 'N'
                                having count(*) > 0) p
            where store_idx = any(:stores) and l.sign = 1 and l.sal_ymd between :from and :to and l.bill_clr_cd is null
              and l.prod_cd = :prod_cd and l.kic_send_nm is not distinct from :kic_send_nm and (l.svc_cd = :reason or :reason is null)
            group by l.sal_ymd, store_idx, s.store_nm, p.bill_no, l.svc_cd
            having sum(l.qty) > 0 and sum(l.amt) > 0
            order by 1, 2, 3)",
        .breaks = {{"sal_ymd", "소   계"}},
        .totalLabel = "총  합  계",
    };
    showReport({
        .name = "TfmGoodsSaleService",
        .title = "상품별 서비스내역",
        .filters = storesAndPeriod({}, {filter::choice("reason", "SVCGB", "서비스 구분", reasons)}),
        .lists = {goods, exported("상품별 서비스 상세내역", receipts)},
        .actions = {exportButton("BtnExcelSub", "상세내역 엑셀전환", 1)},
    });
}
