#include "finance/screens.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

using namespace grid;

static Columns columns()
{
    Columns columns{{"STORE_NM", "매장명", Centre.wide(120)}};
    for (int month = 1; month <= 12; ++month) {
        const QByteArray mm = QByteArray::number(month).rightJustified(2, '0');
        const QString above = QString::fromUtf8(mm) + "월|";
        columns += {{QByteArray("AMT_" + mm), above + "매출합계", Money, Sum},
                    {QByteArray("DAYS_" + mm), above + "영업일", Count, Sum},
                    {QByteArray("AVG_" + mm), above + "일 평균", Money, Sum}};
    }
    // The averages are takings, so the footer adds them up too.
    return columns + Columns{{"AMT", "합계|매출합계", Money, Sum},
                             {"MONTH_AVG", "합계|월평균", Money, Sum},
                             {"DAYS", "합계|총 영업일", Count, Sum},
                             {"DAY_AVG", "합계|일 평균", Money, Sum}};
}

// A business day is one that the first till has closed, whatever interim closings came before. A month
// without bills, or with more refunds than sales, counts for nothing.
static QByteArray statement()
{
    QByteArray months;
    for (int month = 1; month <= 12; ++month)
        months += QByteArray(R"(,
            coalesce(sum(net) filter (where mm = '@'), 0) as amt_@,
            coalesce(sum(days) filter (where mm = '@'), 0) as days_@,
            coalesce(sum(round(net / days)) filter (where mm = '@'), 0) as avg_@)")
                      .replace('@', QByteArray::number(month).rightJustified(2, '0'));
    return R"(
        select store_idx, store_nm, coalesce(sum(net), 0) as amt, coalesce(sum(days), 0) as days,
               coalesce(round(sum(net) / nullif(count(nullif(net, 0)), 0)), 0) as month_avg,
               coalesce(round(sum(net) / sum(days)), 0) as day_avg)" +
           months + R"(
        from directory.ecm_store_info
        left join (select store_idx, substr(count_ymd, 5, 2) as mm, sum(net) as net from net_bill
                   where store_idx = any(:stores) and count_ymd between :from and :to
                   group by 1, 2 having sum(net) >= 0) sales using (store_idx)
        left join (select store_idx, substr(sal_ymd, 5, 2) as mm, count(distinct sal_ymd) as days from oc_register
                   where store_idx = any(:stores) and sal_ymd between :from and :to
                     and (pos_no, oc_gb, sum_gb) = ('001', '2', '2') and reg_seq > 1 and tot is not null
                   group by 1, 2) closings using (store_idx, mm)
        where store_idx = any(:stores)
        group by store_idx, store_nm
        order by store_nm, store_idx)";
}

void ShowSaleInquiryForStoreMonthAverageForm()
{
    static const QByteArray twelveMonths = statement();
    showReport({
        .name = "TfmSaleInquiryForStoreMonthAverage",
        .title = "매장 별 일 평균 매출조회",
        .filters = {filter::brand(),
                    filter::store({.notBoth = "매장선택 또는 담당자 선택 한가지만 가능합니다."}),
                    filter::year(), filter::openStores(""), filter::supervisor()},
        .lists = {{
            .name = "AdvStringGrid8",
            .title = "매장별 일 평균 매출조회",
            .columns = columns(),
            .statement = twelveMonths.constData(),
            .key = {"store_idx"},
            .frozen = 1,
            .excel = "매장 별 일 평균 매출 조회(%year%)",
            .sheet = "%year%",
            .excelWhenEmpty = true,
        }},
    });
}
