#include "sales/days/U_SaleStateList.h"

#include "platform/grid/sheet.h"
#include "platform/print/list.h"
#include "platform/print/preview.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"
#include "subjects/sales_figures.h"

using namespace sales::days;
using grid::Centre, grid::Column, grid::Columns, grid::Count, grid::Money, grid::Sum;

printing::Document sales::days::voucherSummaryOf(ReportScreen& screen)
{
    QStringList days = screen.expand("%period%").split('~');
    for (QString& day : days)
        day = QDate::fromString(day, Qt::ISODate).toString("yyyy년MM월dd일");
    printing::List list{.title = "전표집계표",
                        .left = screen.expand("매장명: %store%\n일  자: ") + days.join(" ~ "),
                        .right =
                            "\n출력일자: " + QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm:ss"),
                        .tables = {}};
    for (int table = 0; table < screen.report().lists.size(); ++table)
        list.tables += grid::sheetOf(screen.grid(table), {});
    return printing::documentOf(list);
}

static void preview(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0) return;
    printing::Preview window("전표집계표", &screen);
    window.setDocument(voucherSummaryOf(screen));
    window.exec();
}

static const QByteArray storeTotals = QByteArray(R"(
    select cnt, amt, amtsum + balance_dc + prom_dc as amtsum, pureamt + balance_dc + prom_dc as pureamt, vat,
           cash - coalesce(gc_rep, 0) as cash, card, gcard_only + coalesce(gc_rep, 0) as gcard, gc_rep, cre_amt, dc, svc
    from directory.ecm_store_info s
    left join (select store_idx, )") + figureSums +
                                      R"(
               from sale_figure
               where store_idx = any(:stores) and count_ymd between :from and :to and clr_cd is null
               group by 1) f using (store_idx)
    where s.store_idx = any(:stores)
    order by s.store_nm)";

// The accounts of the bookkeeper's voucher: payments are debited; sales, tax and discounts come from the day
// closings, and so does the change given on certificates, which moves from the cash to them. The totals below
// are before deposits and promotions.
static const Report voucherSummary{
    .name = "TfmSaleStateList",
    .title = "전표집계표",
    .filters = {filter::brand(), filter::oneStore(chooseStore), filter::period()},
    .lists = {{
                  .name = "DBAdvGrid1",
                  .title = "매장 목록",
                  .columns = {{"CARDNO", "NO", Centre.wide(50)},
                              {"STORENM", "회계단위", Centre.wide(140)},
                              {"CARDNAME", "계정과목", grid::Text.wide(170)},
                              {"PAY_CNT", "차변건수", Count.wide(80), Sum},
                              {"PAY_AMT", "차변금액", Money.wide(110), Sum},
                              {"RGCNT", "대변건수", Count.wide(80), Sum},
                              {"RGAMT", "대변금액", Money.wide(110), Sum}},
                  .statement = R"(
                      with paid as (
                          select case when pay_kind = '01' then '001' when pay_kind = '03' then '009'
                                      when pay_kind is distinct from '02' then '010'
                                      when card_type ~ '비씨|EDC' then '006' when card_type ~ '국민' then '003'
                                      when card_type ~ '외환|하나' then '005' when card_type ~ '삼성' then '002'
                                      when card_type ~ '신한' then '004' when card_type ~ '현대' then '007'
                                      when card_type ~ '롯데' then '008' else '009' end as cardno,
                                 sum(sign) as cnt, sum(sign * pay_amt) as amt
                          from listed_payment where store_idx = :store and count_ymd between :from and :to
                          group by 1
                      ), closed as (
                          select sum_gb, sum(tot) as tot, coalesce(sum(vat), 0) as vat, sum(gc_rep) as change,
                                 sum(coalesce(dc, 0) + coalesce(point_dc, 0) + coalesce(svc, 0)) as discount
                          from oc_register
                          where store_idx = :store and sal_ymd between :from and :to and oc_gb = '2' and cancel_yn = 'N'
                          group by 1
                      ), open_days as (
                          select concat('마감되지 않은 영업일은 부가세, 총매출액, 매출에누리에 포함되지 않았습니다: ', written_day(min(sal_ymd)),
                                        ' 외 ' || nullif(count(*) - 1, 0) || '일') as remark
                          from (select sal_ymd from os_master
                                where store_idx = :store and sal_ymd between :from and :to and clr_cd is null and sal_ymd < to_char(business_day(), 'YYYYMMDD')
                                except
                                select sal_ymd from oc_register
                                where store_idx = :store and sal_ymd between :from and :to and oc_gb = '2' and cancel_yn = 'N') d
                          having count(*) > 0
                      )
                      select (select remark from open_days), cardno, cardname,
                             (select store_nm from directory.ecm_store_info where store_idx = :store) as storenm,
                             coalesce(case cardno when '013' then counts.discount else p.cnt end, 0) as pay_cnt,
                             case cardno when '001' then coalesce(p.amt, 0) - coalesce(amounts.change, 0)
                                         when '010' then coalesce(p.amt, 0) + coalesce(amounts.change, 0)
                                         when '011' then 0 when '012' then 0 when '013' then amounts.discount else p.amt end as pay_amt,
                             coalesce(case cardno when '011' then counts.vat when '012' then counts.tot end, 0) as rgcnt,
                             coalesce(case cardno when '011' then amounts.vat when '012' then amounts.tot - amounts.vat end, 0) as rgamt
                      from (values ('001', '현금매출현금'), ('002', '외상매출금삼성카드'), ('003', '외상매출금국민카드'),
                                   ('004', '외상매출금신한카드'), ('005', '외상매출금하나카드'), ('006', '외상매출금비씨카드'),
                                   ('007', '외상매출금현대카드'), ('008', '외상매출금롯데카드'), ('009', '외상매출금기타'),
                                   ('010', '미수금자사상품권'), ('011', '부가세'), ('012', '총매출액'), ('013', '매출에누리'))
                           account (cardno, cardname)
                      left join paid p using (cardno)
                      left join closed counts on counts.sum_gb = '1'
                      left join closed amounts on amounts.sum_gb = '2'
                      order by cardno)",
                  .remark = "remark",
                  .fixedOrder = true,
                  .excel = "전표집계표(%period%)",
                  .sheet = "%period%",
              },
              {
                  .name = "DBAdvGrid2",
                  .columns = Columns{Column("CNT", "건수", Count)} +
                             salesFigures({"AMT", "AMTSUM", "PUREAMT", "VAT", "CASH", "CARD", "GCARD"}) +
                             Columns{Column("GC_REP", "환불", Money, Sum)} +
                             salesFigures({"CRE_AMT", "DC", "SVC"}),
                  .statement = storeTotals.constData(),
                  .fixedOrder = true,
                  .band = 1,
              },
              cardCompanyList(2)},
    .tools = Tools(Tool::Refresh) | Tool::Preview | Tool::Excel,
    .commands = {{Tool::Preview, preview}},
    .heights = {7, 2, 4},
};

void ShowSaleStateListForm()
{
    showReport(voucherSummary);
}
