#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"
#include "screen/filters/filters.h"

using namespace sales::receipts;

// What members bought, line by line: once for each record of points that the bill has. The receipt is a key
// of the window only for the parallel workers to look it up.
static const char* const boughtGoods = R"(
    select m.cust_nm, m.cp_no, l.count_ymd, s.store_nm, r.bill_no, c.prod_l1_nm,
           n.name as prod_nm, l.unit_price, l.qty, l.amtsum - l.balance_dc as amt, l.dc + l.point_dc + l.balance_dc + l.prom_dc as dc, l.svc,
           dense_rank() over (partition by l.store_idx, l.sal_ymd, l.sal_seq, l.sign, r.bill_no order by d.ctid) > 1 as is_repeated
    from sale_line l
    join ms_point_detail d on (d.store_idx, d.sal_ymd, d.sal_seq) = (l.store_idx, l.sal_ymd, l.sal_seq)
    join ms_master m on (m.store_idx, m.cust_cd) = (d.store_idx, d.cust_cd)
    join pi_1 c on (c.store_idx, c.prod_l1_cd) = (l.store_idx, l.prod_l1_cd)
    join pi_master p on (p.store_idx, p.prod_cd) = (l.store_idx, l.prod_cd)
    join directory.ecm_store_info s on s.store_idx = l.store_idx
    cross join lateral (select paid_receipt(l.store_idx, l.sal_ymd, l.sal_seq)) r (bill_no)
    cross join lateral (select case when :latest then p.prod_nm else l.prod_nm end) n (name)
    where l.store_idx = any(:stores) and l.count_ymd between :from and :to and l.bill_clr_cd is null and l.line_clr_cd is null
      and (m.cust_nm = :customer or :customer is null)
      and (strpos(replace(m.cp_no, '-', ''), translate(:phone, ',-', '')) > 0 or :phone is null)
      and (exists (select from ms_card k where (k.store_idx, k.cust_cd) = (m.store_idx, m.cust_cd) and k.card_no = :card) or :card is null)
      and (strpos(p.bcd_no, :barcode) > 0 or :barcode is null)
      and (c.prod_l1_nm = :class or :class is null)
      and (strpos(upper(n.name), upper(:goods)) > 0 or :goods is null)
    order by l.count_ymd, m.cust_nm, bill_no, c.prod_l1_nm, n.name)";

// It is emptied when the name of a picked store changes.
static Filter* goodsName(FilterBar& bar)
{
    Filter* goods = filter::text("goods", "edtGoods", "상품명", {.limit = 40})(bar);
    Filter* store = bar.find("store");
    QObject::connect(store, &Filter::textChanged, goods, [goods, store, wasPicked = false]() mutable {
        if (wasPicked) goods->reset();
        wasPicked = !store->code().isEmpty();
    });
    return goods;
}

void ShowSaleInquiryForCustGoodsForm()
{
    const MakeFilter goodsClass = nameInStores("class", "CbPiCode", "대분류", R"(
        select prod_l1_nm, prod_l1_nm as name from pi_1
        where store_idx = any(:stores)
        group by 1 order by 1)");
    const List lines{
        .name = "AdvStringGrid1",
        .title = "매장 목록",
        .columns = {{"CUST_NM", "고객명", Centre},
                    {"CP_NO", "핸드폰번호", Centre.wide(110)},
                    {"COUNT_YMD", "구매일자", Day},
                    {"STORE_NM", "구매매장", Centre},
                    {"BILL_NO", "영수증번호", Receipt},
                    {"PROD_L1_NM", "대분류", Centre},
                    {"PROD_NM", "상품명", Name},
                    {"UNIT_PRICE", "판매가", Money, Sum},
                    {"QTY", "수량", Count, Sum},
                    {"AMT", "매출합계", Money, Sum},
                    {"DC", "할인금액", Money, Sum},
                    {"SVC", "서비스", Money, Sum}},
        .statement = boughtGoods,
        .totals = {.repeated = "is_repeated"},
    };
    showReport({
        .name = "TfmSaleInquiryForCustGoods",
        .title = "고객별 상품별 매출조회",
        .filters = {filter::brand(), filter::storeByPicker(), goodsClass, filter::period(),
                    filter::text("barcode", "edtBcd", "바코드", {.limit = 40}), goodsName,
                    filter::flag("latest", "Chk_Last", "최종상품명 적용"),
                    filter::text("customer", "edCustNm", "고객명", {.limit = 40}),
                    filter::text("phone", "edCPNo", "전화번호", {.limit = 40}),
                    filter::text("card", "edCardNo", "카드번호", {.limit = 40})},
        .lists = {exported("고객별상품별매출조회", lines)},
    });
}
