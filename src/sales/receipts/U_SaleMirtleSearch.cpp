#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// The points and gifticons of one chain's partner, in three groupings of partner_point_line.

static void showPartnerPoints(const char* name, const QString& title, const grid::Columns& columns,
                              const char* statement)
{
    const List list{.name = "DBAdvGrid1",
                    .columns = grid::Columns{{"STORE_NM", "매장명", Name}} + columns,
                    .statement = statement};
    showReport({
        .name = name,
        .title = title,
        .filters = storesAndPeriod(),
        .lists = {exported(title, list)},
        .searchedBy = {"brand"},
    });
}

void ShowSaleMirtleGSearchForm()
{
    showPartnerPoints("TfmSaleMirtleGSearch", "매장별 기프티콘 조회",
                      {{"SAL_YMD", "영업일자", Day, RowCount},
                       {"DC_AMT", "기프티콘 사용금액", Money, Sum},
                       {"CNT", "기프티콘 사용건수", Count, Sum}},
                      R"(
        select s.store_nm, l.sal_ymd, sum(l.giftamt) as dc_amt, count(l.dc_amt) as cnt
        from partner_point_line l join directory.ecm_store_info s using (store_idx)
        where store_idx = any(:stores) and l.sal_ymd between :from and :to and l.type = '2' and l.cancel_yn = 'N'
        group by s.store_nm, store_idx, l.sal_ymd order by s.store_nm, store_idx, l.sal_ymd)");
}

void ShowSaleMirtlePSearchForm()
{
    showPartnerPoints("TfmSaleMirtlePSearch", "매장별 포인트 조회",
                      {{"SALYMD", "영업일자", Day, RowCount},
                       {"ADDPOINT", "포인트적립", Money, Sum},
                       {"ADDCNT", "포인트적립건수", Count, Sum},
                       {"AMPOINT", "추후적립", Money, Sum},
                       {"AMCNT", "추후적립 건수", Count, Sum},
                       {"USEPOINT", "포인트사용", Money, Sum},
                       {"USECNT", "포인트사용건수", Count, Sum},
                       {"TOTAL", "적립 - 사용", Money, Sum}},
                      R"(
        select s.store_nm, l.sal_ymd as salymd, sum(addpoint) as addpoint, sum(addcnt) as addcnt, sum(ampoint) as ampoint, sum(amcnt) as amcnt,
               sum(usepoint) as usepoint, sum(usecnt) as usecnt, sum(addpoint + ampoint - usepoint) as total
        from partner_point_line l join directory.ecm_store_info s using (store_idx)
        where store_idx = any(:stores) and l.sal_ymd between :from and :to and l.type <> '2'
        group by s.store_nm, store_idx, l.sal_ymd order by s.store_nm, store_idx, l.sal_ymd)");
}

void ShowSaleMirtleTSearchForm()
{
    showPartnerPoints("TfmSaleMirtleTSearch", "전체 매장 조회",
                      {{"GIFTAMT", "기프티콘 사용(금액)", Money, Sum},
                       {"GIFTCNT", "기프티콘 건수", Count, Sum},
                       {"ADDPOINT", "포인트 적립(금액)", Money, Sum},
                       {"ADDCNT", "포인트 적립 건수", Count, Sum},
                       {"AMPOINT", "추후 적립(금액)", Money, Sum},
                       {"AMCNT", "추후 적립 건수", Count, Sum},
                       {"USEPOINT", "포인트 사용(금액)", Money, Sum},
                       {"USECNT", "포인트 사용 건수", Count, Sum},
                       {"TOTAL", "정산금액", Money, Sum}},
                      R"(
        select s.store_nm, sum(giftamt) as giftamt, sum(giftcnt) as giftcnt, sum(addpoint) as addpoint, sum(addcnt) as addcnt,
               sum(ampoint) as ampoint, sum(amcnt) as amcnt, sum(usepoint) as usepoint, sum(usecnt) as usecnt,
               sum(addpoint + ampoint - usepoint - giftamt) as total
        from partner_point_line l join directory.ecm_store_info s using (store_idx)
        where store_idx = any(:stores) and l.sal_ymd between :from and :to
        group by s.store_nm, store_idx order by s.store_nm, store_idx)");
}
