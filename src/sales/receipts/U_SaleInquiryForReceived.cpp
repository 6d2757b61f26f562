#include "common/dm.h"
#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"
#include "screen/filters/filters.h"

using namespace sales::receipts;

// What the members of one store owe, and their credit sales and collections of a period.

// Without credit in the period its collections don't count either. Members of the store bring forward all
// credit that is still marked; those of the brand are reckoned backwards from their latest balance.
static const char* const debts = R"(
    select b.store_idx, cust_cd, m.cust_nm, before as pre_amt, within as period_amt, before + within as tot_amt
    from (select distinct on (cust_cd) store_idx, cust_cd, coalesce(tot_nrcv_amt, 0) as balance from cs_master_sum
          where store_idx = :store and store_idx = any(:stores) order by cust_cd, mdate desc nulls last, 3 desc) b
    join credit_customers(:store, :integrated) m using (cust_cd)
    left join (select cust_cd, sum(cre_amt) filter (where sal_ymd between :from and :to) as credit,
                      sum(cre_amt) filter (where sal_ymd < :from) as earlier
               from cs_master where store_idx = :store and use_yn = 'Y' group by 1) c using (cust_cd)
    left join (select cust_cd, sum(coalesce(rcv_amt, 0) + coalesce(cut_amt, 0)) as collected from cs_received
               where store_idx = :store and cancel_yn = 'N' and sal_ymd between :from and :to group by 1) r using (cust_cd)
    cross join lateral (select coalesce(c.credit - coalesce(r.collected, 0), 0)) w (within)
    cross join lateral (select case when :integrated then b.balance - within else coalesce(c.earlier, 0) end) f (before)
    where (strpos(m.cust_nm, :customer) > 0 or :customer is null) and :from <= :to
    order by m.cust_nm, cust_cd)";

static List ledger()
{
    return {
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = {{"CUST_NM", "고객명", Centre},
                    {"SAL_YMD", "매출일자", Day},
                    {"BILL_NO", "영수증번호", Receipt, RowCount},
                    {"CRE_AMT", "외상금액", Money, Sum},
                    {"CASH_AMT", "현금수금", Money, Sum},
                    {"CARD_AMT", "카드수금", Money, Sum},
                    {"CUT_AMT", "절사", Money, Sum}},
        .statement = R"(
            select :cust_nm::text as cust_nm, *
            from (select store_idx, cust_cd, sal_ymd, upd_dt, bill_no, cre_amt, 0 as cash_amt, 0 as card_amt, 0 as cut_amt
                  from cs_master where use_yn = 'Y'
                  union all
                  select store_idx, cust_cd, sal_ymd, upd_dt, bill_no, 0, case pay_kind when '01' then rcv_amt else 0 end,
                         case pay_kind when '02' then rcv_amt else 0 end, cut_amt
                  from cs_received where cancel_yn = 'N') l
            where store_idx = :store_idx and cust_cd = :cust_cd and sal_ymd between :from and :to
            order by upd_dt)",
    };
}

// One workbook with a sheet for each customer.
static void exportLedgers(ReportScreen& screen)
{
    const db::Rows customers = screen.grid().model().rows();
    if (customers.isEmpty() || !IsServerConnected()) return;
    const List list = ledger();
    QList<office::Sheet> sheets;
    try {
        for (const db::Row& customer : customers) {
            const auto value = [&](const QByteArray& name) -> std::optional<db::Value> {
                if (customer.has(name)) return customer.text(name);
                return valueIn(screen.grid().params(), name);
            };
            const auto sheet = std::make_shared<grid::Grid>();
            sheet->setColumns(list.columns);
            sheet->setRows(tenant().query(list.statement, collectValues(list.statement, {value})));
            sheets += grid::sheetOf(sheet, grid::expand("%cust_nm%(%cust_cd%)", customer));
        }
    } catch (const db::Error& error) {
        return ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    ExportWorkbookToExcel(screen.expand("외상관리(%period%)"), sheets, {.toReport = false});
}

static Report creditLedgers(bool integrated)
{
    grid::Columns columns{{"CUST_NM", "고객명", Centre},
                          {"PRE_AMT", "전일미수금", Money, Sum},
                          {"PERIOD_AMT", "기간미수금", Money, Sum},
                          {"TOT_AMT", "총미수금", Money, Sum}};
    if (!integrated) columns.prepend({"CUST_CD", "회원코드", Clock});
    const List customers{.name = "DBAdvGrid1",
                         .title = "매장 목록",
                         .columns = columns,
                         .statement = debts,
                         .key = {"cust_cd"}};
    const StoreFilter::Options store{.isOne = true,
                                     .onEnter = integrated ? StoreFilter::Pick : StoreFilter::Search,
                                     .required = "매장을 선택해 주세요."};
    return {
        .name = integrated ? "TfmSaleInquiryForReceived_Merge" : "TfmSaleInquiryForReceived",
        .title = integrated ? "통합회원 외상관리" : "외상관리",
        .filters = {filter::brand(), filter::store(store), filter::period(),
                    filter::text("customer", "EditCustNM", "고객명", {.limit = 10})},
        .lists = {exported("외상합계", customers), ledger()},
        .actions = integrated ? QList<Action>() : QList{exportButton("btnExcel", "합계 엑셀출력", 0)},
        .commands = {{Tool::Excel, exportLedgers}},
        .given = {{"integrated", integrated}},
    };
}

void ShowSaleInquiryForReceivedForm()
{
    showReport(creditLedgers(false));
}

void ShowSaleInquiryForReceived_MergeForm()
{
    showReport(creditLedgers(true));
}
