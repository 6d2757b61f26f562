#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Column, grid::Moment, grid::Money, grid::Sum;

// Openings and closings as the tills registered them; of a closing only the row of amounts. Once a till has
// closed its day, that has the sales of its interim closings too.
static const Report registrations{
    .name = "TfmSaleDeadlineSearch",
    .title = "개점마감조회",
    .filters = {filter::brand(), filter::store(),
                filter::choice("kind", "OC_GB_Combo", "구분",
                               {{"", "전체"}, {"1", "개점조회"}, {"3", "중간마감"}, {"2", "일일마감"}}),
                filter::period({.toObject = "OptionEndDate"})},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명"},
                    {"SAL_YMD", "영업일자", grid::Day},
                    Column("OC_GB", "마감구분", grid::Centre.wide(70), grid::RowCount)
                        .named({{"1", "개점"}, {"2", "일일마감"}, {"3", "중간마감"}}),
                    {"TOT", "총매출", Money, Sum},
                    {"OPEN_DT", "개점시간", Moment},
                    {"CLOSE_DT", "마감시간", Moment},
                    {"CASH", "현금", Money, Sum},
                    {"CARD", "카드", Money, Sum},
                    {"CRE", "외상", Money, Sum},
                    {"CRE_RCV", "외상수금현금", Money, Sum},
                    {"CRE_RCV_CARD", "외상수금카드", Money, Sum},
                    {"DEP", "예약금(현금)", Money, Sum},
                    {"DEP_CARD", "예약금(카드)", Money, Sum},
                    {"USE_DEP", "선수금", Money, Sum},
                    {"RTN_GCARD", "상품권", Money, Sum},
                    {"GC_REP", "상품권환불액", Money, Sum},
                    {"DC", "할인", Money, Sum},
                    {"POINT_DC", "포인트할인", Money, Sum},
                    {"FROM_DEPOSIT", "예치금", Money, Sum},
                    {"SVC", "서비스", Money, Sum},
                    {"SVC_CHARGE", "봉사료", Money, Sum},
                    {"TOT_SUM", "매출합계", Money, Sum},
                    {"VAT", "부가세", Money, Sum},
                    {"PURE_SUM", "순매출", Money, Sum},
                    {"SAL_CLR", "매출취소", Money, Sum},
                    {"ORD_CLR", "주문취소", Money, Sum},
                    {"CARD_CLR", "카드취소", Money, Sum},
                    {"CARD_MNU", "카드수동승인", Money, Sum},
                    {"CASHBILL_APV", "현금영수증승인", Money, Sum},
                    {"CASHBILL_CLR", "현금영수증취소", Money, Sum},
                    {"GC_SAL", "상품권판매매출", Money, Sum},
                    {"GC_RTN", "상품권반품", Money, Sum},
                    {"PROMOTION", "프로모션할인", Money, Sum}},
        .statement = R"(
            select s.store_nm, r.*, coalesce(r.balance_dc, 0) as from_deposit, coalesce(r.prom_dc, 0) as promotion,
                   r.oc_gb = '3' and :kind::text is null
                   and exists (select from oc_register d
                               where (d.store_idx, d.sal_ymd, d.pos_no) = (r.store_idx, r.sal_ymd, r.pos_no)
                                 and d.oc_gb = '2' and d.sum_gb = '2' and d.cancel_yn = 'N') as is_repeated
            from oc_register r
            join directory.ecm_store_info s using (store_idx)
            where r.store_idx = any(:stores) and r.sal_ymd between :from and :to and r.cancel_yn = 'N'
              and (r.oc_gb = '1' or r.oc_gb in ('2', '3') and r.sum_gb = '2') and (r.oc_gb = :kind or :kind is null)
            order by s.store_nm, r.store_idx, r.sum_gb, r.oc_gb desc, r.sal_ymd, r.pos_no, r.reg_seq)",
        .totals = {.repeated = "is_repeated"},
        .frozen = 1,
        .excel = "개점 마감조회(%from%)",
        .sheet = "%from%",
    }},
};

void ShowSaleDeadlineSearchForm()
{
    showReport(registrations);
}
