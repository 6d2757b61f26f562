#include "finance/screens.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

using namespace grid;

// Cash that went into or out of the drawer besides sales: stores, their accounts, the entries. The book of
// withdrawals goes by item and shows the memos.
static Report cashBook(const char* name, const QString& title, bool isOut)
{
    const Column store("STORE_NM", "매장명"), amount("AMT", "금액", Money.wide(90), Sum);
    Columns entries{{"REG_DT", "날짜", Day}, {"DET_NM", "항목", Text.wide(90), RowCount}, amount};
    if (isOut) entries += Column("BIGO", "상세내역");
    return {
        .name = name,
        .title = title,
        .filters = {filter::brand(), filter::store(), filter::period()},
        .lists =
            {
                {
                    .name = "DBAdvGrid1",
                    .title = "매장 목록",
                    .columns = {store, amount},
                    .statement = R"(
                    select store_idx, store_nm, sum(amt) as amt
                    from ac_info join directory.ecm_store_info using (store_idx)
                    where store_idx = any(:stores) and acct_gb = :kind and reg_dt between :from and :to
                    group by store_idx, store_nm
                    order by store_nm, store_idx)",
                    .key = {"store_idx"},
                },
                {
                    .name = "DBAdvGrid2",
                    .title = "계정",
                    .filled = List::ByDoubleClick,
                    .columns = isOut ? Columns{store,
                                               {"ACCT_NM", "계정", Text.wide(90)},
                                               {"DET_NM", "항목명", Text.wide(90), RowCount},
                                               amount}
                                     : Columns{store,
                                               {"ACCT_CD", "코드", Centre.wide(50)},
                                               {"ACCT_NM", "계정", Text, RowCount},
                                               amount},
                    .statement = R"(
                    select :store_nm::text as store_nm, i.acct_cd, acct_nm, d.det_cd, det_nm, sum(amt) as amt
                    from ac_info i
                    join ac_master m using (store_idx, acct_gb, acct_cd)
                    left join ac_detail d on :by_item and (d.store_idx, d.acct_gb, d.acct_cd, d.det_cd)
                                                        = (i.store_idx, i.acct_gb, i.acct_cd, i.det_cd)
                    where i.store_idx = :store_idx and i.acct_gb = :kind and reg_dt between :from and :to
                      and (d.det_cd is not null or not :by_item)
                    group by i.acct_cd, acct_nm, d.det_cd, det_nm
                    order by case when not :by_item then i.acct_cd end, acct_nm, det_nm)",
                    .key = {"acct_cd", "det_cd"},
                    .excel = title + "(%from%~%to%)",
                    .sheet = "%from%~%to%",
                    .excelWhenEmpty = true,
                },
                {
                    .name = "DBAdvGrid3",
                    .title = "상세내역",
                    .filled = List::ByDoubleClick,
                    .columns = entries,
                    .statement = R"(
                    select reg_dt, det_nm, case when :by_item then bigo end as bigo, sum(amt) as amt
                    from ac_info join ac_detail using (store_idx, acct_gb, acct_cd, det_cd)
                    where store_idx = :store_idx and acct_gb = :kind and acct_cd = :acct_cd
                      and (det_cd = :det_cd or not :by_item) and reg_dt between :from and :to
                    group by 1, 2, 3
                    order by 1, 2, 3)",
                    .excel = title + " 상세내역(%from%~%to%)",
                    .sheet = "%from%~%to%",
                    .excelWhenEmpty = true,
                },
            },
        .actions = {{"btnExcel", "상세내역 엑셀출력", [](ReportScreen& screen) { screen.exportList(2); }}},
        .given = {{"kind", isOut ? "2" : "1"}, {"by_item", isOut}},
    };
}

void ShowSaleDepositForm()
{
    showReport(cashBook("TfmSaleDeposit", "입금관리", false));
}

void ShowSaleWithDrawForm()
{
    showReport(cashBook("TfmSaleWithDraw", "출금관리", true));
}
