#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Sales of taxable and tax-free goods: for every store of the brand, and for each goods.

static List taxOfStores()
{
    return {
        .name = "AdvStringGrid1",
        .title = "매장별조회",
        .columns = {{"STORE_NM", "매장명", Name},
                    {"TAX_QTY", "과세|수량", Money, Sum},
                    {"TAX_VAT", "과세|부가세", Money, Sum},
                    {"TAX_AMT", "과세|매출합계", Money, Sum},
                    {"FREE_QTY", "면세|매출건수", Money, Sum},
                    {"FREE_AMT", "면세|매출합계", Money, Sum}},
        .statement = R"(
            select s.store_nm,
                   coalesce(sum(qty) filter (where not is_free), 0) as tax_qty, coalesce(sum(vat) filter (where not is_free), 0) as tax_vat,
                   coalesce(sum(amtsum) filter (where not is_free), 0) as tax_amt,
                   coalesce(sum(qty) filter (where is_free), 0) as free_qty, coalesce(sum(amtsum) filter (where is_free), 0) as free_amt
            from store_scope(:user, :brand) s
            left join (select store_idx, p.tax_sw = '3' as is_free, l.qty, l.vat, l.amtsum
                       from (select store_idx, prod_cd, sum(qty) as qty, sum(vat) as vat, sum(amtsum) as amtsum from sale_line
                             where count_ymd between :from and :to and store_idx = any(:stores) and not is_component
                               and bill_clr_cd is distinct from '04' and line_clr_cd is null and pay_sw = '1'
                             group by 1, 2, by_hashing()) l
                       join pi_master p using (store_idx, prod_cd)
                       where (p.tax_sw = '3') = :tax_free or :tax_free is null) l using (store_idx)
            where :from <= :to
            group by store_idx, s.store_nm order by s.store_nm, store_idx)",
        .totalLabel = "합 계",
        .sheet = "매장별조회",
        .excelWhenEmpty = true,
    };
}

// Promotions are not taken off here. Components of sets only count, and are not refunded. Subtotals take a
// number too.
static List taxOfGoods()
{
    return {
        .name = "AdvStringGrid8",
        .title = "상품별조회",
        .columns = grid::Columns{{"NO", "No", Count},
                                 {"TAX_NM", "과세/면세", Clock},
                                 {"PROD_L1_NM", "분류명", Centre},
                                 {"PROD_NM", "상품명", Name}} +
                   soldGoodsFigures() + grid::Columns{{"POINT_DC", "서비스", Money, Sum}},
        .statement = R"(
            select row_number() over (order by prod_l1_nm, prod_l1_cd, prod_nm, unit_price, tax_nm)
                       + dense_rank() over (order by prod_l1_nm, prod_l1_cd) - 1 as no,
                   concat(prod_l1_cd, ' ', prod_l1_nm) as class, g.*, amtsum - vat as pureamt
            from (select c.prod_l1_cd, c.prod_l1_nm, case when :latest then coalesce(own.prod_nm, l.prod_nm) else l.prod_nm end as prod_nm,
                         l.unit_price * priced as unit_price, case p.tax_sw when '2' then '과세' when '3' then '면세' end as tax_nm,
                         sum(l.qty) as qty, sum(l.totamt * priced) as totamt, sum((l.amt - l.dc - l.point_dc) * priced) as amtsum,
                         coalesce(sum(l.vat * priced), 0) as vat, sum(l.dc) as dc, sum(l.point_dc) as point_dc
                  from (select store_idx, prod_l1_cd, line_prod_cd, prod_cd, prod_nm, unit_price, (not is_component)::integer as priced,
                               sum(qty) as qty, sum(totamt) as totamt, sum(amt) as amt, sum(vat) as vat, sum(dc) as dc, sum(point_dc) as point_dc
                        from sale_line
                        where count_ymd between :from and :to and store_idx = any(:stores) and is_valid and (sign = 1 or not is_component)
                        group by 1, 2, 3, 4, 5, 6, 7, by_hashing()) l
                  join pi_1 c on (c.store_idx, c.prod_l1_cd) = (l.store_idx, l.prod_l1_cd)
                  join pi_master p on (p.store_idx, p.prod_cd) = (l.store_idx, l.line_prod_cd)
                  left join pi_master own on (own.store_idx, own.prod_cd) = (l.store_idx, l.prod_cd)
                  where (p.tax_sw = '3') = :tax_free or :tax_free is null
                  group by 1, 2, 3, 4, 5) g
            order by no)",
        .breaks = {{"class", "%prod_l1_nm%"}},
        .totalLabel = "합계",
        .band = 1,
        .sheet = "상품별조회",
        .excelWhenEmpty = true,
    };
}

void ShowSaleTaxGoodsForm()
{
    showReport({
        .name = "TfmSaleTaxGoods",
        .title = "과세/면세상품별 매출조회",
        .filters = {filter::brand(), filter::storeByPicker(),
                    filter::choice("tax_free", "TaxGB", "과세/면세",
                                   {{"", "전체"}, {"false", "과세"}, {"true", "면세"}}),
                    filter::period(), filter::flag("latest", "Chk_Last", "최종상품명 적용")},
        .lists = {taxOfStores(), taxOfGoods()},
        .excel = "과세,면세 상품별매출조회(%period%)",
    });
}
