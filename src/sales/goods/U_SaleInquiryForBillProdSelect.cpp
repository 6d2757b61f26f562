#include "sales/goods/screens.h"

#include "screen/reports/report.h"
#include "subjects/filters.h"

#include <QCheckBox>

using grid::Centre, grid::Money;

namespace {

// One day or one week: each end drags the other along.
class DayOrWeek : public PeriodFilter {
  public:
    explicit DayOrWeek(FilterBar& bar) : PeriodFilter(bar, {}), week_(new QCheckBox("일주일 간격"))
    {
        place(week_, "CheckBox1", 0);
    }

  private:
    void moved(End end) override
    {
        const int days = week_->isChecked() ? 6 : 0;
        end == First ? setPeriod(from(), from().addDays(days)) : setPeriod(to().addDays(-days), to());
    }

    QCheckBox* week_;
};

// The lines of each bill of a store, and once more, negative, at the time of its refund.
Report describe()
{
    return {
        .name = "TfmSaleInQuiryForbillProdSelect",
        .title = "영수증별 상품 조회",
        .filters = {filter::brand(), filter::store({.isOne = true, .required = "매장 선택은 필수 입니다."}),
                    [](FilterBar& bar) { return new DayOrWeek(bar); }},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "매장 목록",
            .columns = {{"BILL_NO", "영수증번호", Centre.wide(128)},
                        {"STORE_NM1", "매장명", Centre},
                        {"STORE_CD1", "매장코드", Centre},
                        {"STORE_NM2", "매장명", Centre},
                        {"STORE_CD2", "매장코드", Centre},
                        {"UPD_DT", "일자", grid::Moment},
                        {"KINDSELECT", "구분", Centre.wide(44)},
                        {"TBL_NM", "테이블", Centre.wide(64)},
                        {"PROD_NM", "품목"},
                        {"UNIT_PRICE", "단가", Money},
                        {"QTY", "수량", grid::Count},
                        {"DC", "할인", Money.wide(60)},
                        {"AMTSUM", "금액", Money}},
            // A refund leaves payment rows of its own ('Z') on its day; a till that writes none stamps those
            // of the bill.
            .statement = R"(
                select left(p.bill_no, 16) as bill_no, store_nm as store_nm1, b.store_idx as store_cd1, store_nm as store_nm2,
                       b.store_idx as store_cd2, case sign when 1 then sal_dt else coalesce(z.upd_dt, p.marked_dt) end as upd_dt,
                       case sign when 1 then '정상' else '반품' end as kindselect, t.tbl_nm, m.prod_nm, unit_price,
                       signed(sign, qty) as qty, signed(sign, d.dc) as dc, signed(sign, amt - d.dc) as amtsum
                from counted_bill b
                join directory.ecm_store_info s on s.store_idx = b.store_idx and s.store_use = 'Y'
                cross join lateral (select tbl_nm from ti_master t where (t.store_idx, t.tbl_no) = (b.store_idx, b.tbl_no)
                                    order by floor limit 1) t
                cross join lateral (select max(bill_no) as bill_no, max(upd_dt) filter (where refund_ymd = count_ymd) as marked_dt
                                    from os_pay p
                                    where (p.store_idx, p.sal_ymd, p.sal_seq) = (b.store_idx, b.sal_ymd, b.sal_seq)) p
                cross join lateral (select max(upd_dt) as upd_dt from os_pay z
                                    where sign < 0 and (z.store_idx, z.sal_ymd, z.cancel_yn) = (b.store_idx, count_ymd, 'Z')
                                      and left(z.bill_no, 16) = left(p.bill_no, 16)) z
                join bill_goods l on (l.store_idx, l.sal_ymd, l.sal_seq) = (b.store_idx, b.sal_ymd, b.sal_seq)
                cross join lateral (select line_menu_dc + line_code_dc + line_point_dc + line_prom_dc as dc) d
                join pi_master m on (m.store_idx, m.prod_cd) = (l.store_idx, l.prod_cd)
                join pi_1 c on (c.store_idx, c.prod_l1_cd) = (l.store_idx, l.prod_l1_cd)
                where b.store_idx = any(:stores) and count_ymd between :from and :to
                  and b.clr_cd is distinct from '04' and line_clr_cd is null
                order by 6, 1, b.sal_seq, sign desc, tbl_sal_seq)",
            .excel = "영수증별 상품 조회%brand%_%store%(%from%_%to%)",
            .sheet = QDate::currentDate().toString("yyyy_MM"),
        }},
    };
}

} // namespace

void ShowSaleInQuiryForbillProdSelectForm()
{
    showReport(describe());
}
