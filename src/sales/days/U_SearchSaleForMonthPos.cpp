#include "common/login.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;
using grid::Centre, grid::Count, grid::Money, grid::Sum;

// The months of a year, and the same for each till: of the store that head office picked, else of the whole
// chain. A store has a row for each of its tills on the left, and empty cells on the right where none sold.
void ShowSearchSaleForMonthPosForm()
{
    showReport(Report{
        .name = "TfmSearchSaleForMonthPos",
        .title = "월별 포스별 매출 조회",
        .filters = {filter::year("조회기간"), filter::brand(), filter::storeByPicker()},
        .lists = {{
                      .name = "DBAdvGrid1",
                      .title = "월별 목록",
                      .columns = grid::Columns{grid::Column("TM", "매출년월", Centre.wide(70))} + billsAndGuests(),
                      .statement = R"(
                          select :year || '-' || mm as tm, coalesce(amtsum, 0) as amtsum, coalesce(pureamt, 0) as pureamt,
                                 coalesce(qty, 0) as qty, sales_per_unit(amtsum, qty) as qtyamt,
                                 coalesce(inwon, 0) as inwon, sales_per_unit(amtsum, inwon) as inwonamt
                          from (select to_char(no, 'FM00') as mm from generate_series(1, 12) no) m
                          left join (select substr(count_ymd, 5, 2) as mm, case when :is_store then pos_no end as till,
                                            sum(amtsum) as amtsum, sum(pureamt) as pureamt, sum(cnt) as qty, sum(inwon) as inwon
                                     from sale_figure
                                     where store_idx = any(:stores) and count_ymd between :from and :to and clr_cd is distinct from '04'
                                     group by 1, 2) f using (mm)
                          order by mm, till)",
                      .excel = "월별매출(%year%년)",
                      .sheet = "%year%년",
                  },
                  {
                      .name = "DBAdvGrid2",
                      .title = "월별 포스별 매출조회",
                      .columns = {{"TM", "매출년월", Centre.wide(70)}},
                      .across = grid::Across{.by = "pos_no",
                                             .caption = "POS-%pos_no%",
                                             .values = {{"AMTSUM", "매출합계", Money, Sum},
                                                        {"PUREAMT", "순매출", Money, Sum},
                                                        {"QTY", "영수건수", Count, Sum},
                                                        {"VAT", "부가세", Money, Sum},
                                                        {"INWON", "고객수", Count, Sum}},
                                             .zeroes = !IsStoreLogin()},
                      .statement = R"(
                          select concat(:year::text, case when not :is_store then '-' end, mm) as tm, pos_no, amtsum, pureamt, qty, vat, inwon
                          from (select to_char(no, 'FM00') as mm from generate_series(1, 12) no) m
                          left join (select distinct t.pos_no
                                     from ss_master t
                                     join directory.ecm_store_info s using (store_idx)
                                     join directory.ecm_brand b using (brand_idx)
                                     where b.franchise_idx = :franchise and (store_idx = any(:named_stores) or :named_stores is null or :is_store)) till on true
                          left join (select substr(count_ymd, 5, 2) as mm, pos_no, sum(amtsum) as amtsum, sum(pureamt) as pureamt,
                                            sum(cnt) as qty, sum(vat) as vat, sum(inwon) as inwon
                                     from sale_figure
                                     where store_idx = any(:stores) and count_ymd between :from and :to and clr_cd is distinct from '04'
                                     group by 1, 2) f using (mm, pos_no)
                          order by mm)",
                      .key = {"tm"},
                      .frozen = 1,
                      .excel = "월별포스별매출(%year%년)",
                      .sheet = "%year%년",
                  }},
        .actions = {exportButton("BtnExcelSub", "상세내역 엑셀전환", 1)},
        .given = {{"is_store", IsStoreLogin()}},
    });
}
