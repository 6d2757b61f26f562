#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"
#include "subjects/deposits.h"

using namespace sales::receipts;

// Money that members left with a store: their balances, or all movements in one list.

static Filter* anyDay(FilterBar& bar)
{
    auto* flag = new FlagFilter(bar, "any_day", "Chk_Date", "조회일자 미적용", true);
    const auto showPeriod = [flag, period = bar.find("period")] { period->setDisabled(flag->isTicked()); };
    showPeriod();
    QObject::connect(flag, &Filter::changed, flag, showPeriod);
    return flag;
}

static QList<MakeFilter> depositFilters(const MakeFilter& last)
{
    const MakeFilter store = filter::emptying(filter::storeByPicker()),
                     customer = filter::text("customer", "Edt_Customer", "고객명");
    return {filter::brand(), store, filter::period(), anyDay, customer, last};
}

void ShowCSBalanceForm()
{
    const List balances{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = depositBalanceColumns(),
        .statement = R"(
            select store_idx, s.store_nm, cust_cd, m.cust_nm, m.cp_no, b.balance_sum
            from cs_balance_sum b
            join (select distinct store_idx, cust_cd from cs_balance
                  where store_idx = any(:stores) and cancel_yn = 'N' and (:any_day or sal_ymd between :from and :to)) c using (store_idx, cust_cd)
            join directory.ecm_store_info s using (store_idx)
            left join ms_master m using (store_idx, cust_cd)
            where (b.balance_sum = 0) = :zero and (strpos(m.cust_nm, :customer) > 0 or :customer is null)
            order by s.store_nm, m.cust_nm, cust_cd)",
        .key = {"store_idx", "cust_cd"},
        .excel = "예치금내역 (%period%)",
        .sheet = "%period%",
        .excelToReport = true,
    };
    const List movements{
        .name = "DBAdvGrid2",
        .filled = List::ByDoubleClick,
        .columns = depositMovementColumns(),
        .statement = R"(
            select sal_ymd, balance_seq, deposit_movement(balance_type) as balance_type, balance_amt, upd_dt, bigo
            from cs_balance
            where store_idx = :store_idx and cust_cd = :cust_cd and cancel_yn = 'N' and (:any_day or sal_ymd between :from and :to)
            order by upd_dt)",
    };
    showReport({
        .name = "TfmCSBalance",
        .title = "예치금 적립 사용 내역",
        .filters = depositFilters(filter::flag("zero", "Chk_Zero", "예치금 잔액 0원고객 조회")),
        .lists = {balances, exported("예치금 적립 사용 내역", movements)},
        .actions = {exportButton("bsSkinButton1", "예치금내역 엑셀출력", 0)},
        .commands = {{Tool::Excel, [](ReportScreen& screen) { screen.exportList(1); }}},
    });
}

void ShowCSBalanceDetailForm()
{
    const List movements{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명"},
                    {"SAL_YMD", "일자", Day},
                    {"CUST_NM", "고객명", Centre},
                    {"CP_NO", "전화번호", Centre.wide(110)},
                    {"BALANCE_SEQ", "예치금번호", Centre.wide(110)},
                    {"BALANCE_TYPE", "예치금 타입", Centre},
                    {"BALANCE_AMT", "금액", Money, Sum},
                    {"UPD_DT", "수정시간", Moment},
                    {"BIGO", "비고"}},
        .statement = R"(
            select s.store_nm, b.sal_ymd, m.cust_nm, m.cp_no, b.balance_seq, deposit_movement(b.balance_type) as balance_type,
                   b.balance_amt, b.upd_dt, b.bigo
            from cs_balance b join ms_master m using (store_idx, cust_cd) join directory.ecm_store_info s using (store_idx)
            where store_idx = any(:stores) and b.cancel_yn = 'N' and (:any_day or b.sal_ymd between :from and :to)
              and (b.balance_type = :type or :type is null) and (strpos(m.cust_nm, :customer) > 0 or :customer is null)
            order by b.sal_ymd, b.upd_dt)",
    };
    showReport({
        .name = "TfmCSBalanceDetail",
        .title = "예치금 상세내역",
        .filters =
            depositFilters(filter::choice("type", "BalanceType", "예치금타입",
                                          {{"", "전체"}, {"0", "적립"}, {"1", "사용"}, {"2", "절사"}})),
        .lists = {exported("예치금 상세내역", movements)},
    });
}
