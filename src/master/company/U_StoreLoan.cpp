#include "master/company/screens.h"
#include "master/company/words.h"

using namespace master::company;

static void ToggleStoreLoanUse(ReportScreen& screen, const db::Row&)
{
    screen.write(R"(
        insert into erp_loan_store (store_idx, store_loan_use_yn, reg_date, reg_user)
        values (:store_idx, case when :store_loan_use = 'Y' then 'N' else 'Y' end, sysdate(), :user)
        on conflict (store_idx) do update
        set store_loan_use_yn = excluded.store_loan_use_yn, update_date = sysdate(), update_user = :user)");
}

void ShowStoreLoanForm()
{
    const List stores{
        .name = "DBAdvGrid1",
        .columns = {{"BRAND_NM", "브랜드명"},
                    {"STORE_NM", "매장명"},
                    {"CEO_NM", "대표자", grid::Centre},
                    yesOrNo("STORE_USE", "개/폐점", "개점", "폐점"),
                    {"REG_DATE", "등록일", grid::Moment},
                    {"UPDATE_DATE", "수정일", grid::Moment},
                    yesOrNo("STORE_LOAN_USE", "제한여부", "제한").marked()},
        .statement = R"(
            select store_idx, b.brand_nm, s.store_nm, s.ceo_nm, s.store_use, l.reg_date, l.update_date,
                   l.store_loan_use_yn as store_loan_use
            from directory.ecm_store_info s
            join directory.ecm_brand b using (brand_idx)
            left join erp_loan_store l using (store_idx)
            where store_idx = any(:stores)
            order by b.brand_nm, brand_idx, s.store_nm, store_idx)",
        .key = {"STORE_IDX"},
        .onDoubleClick = inColumn("STORE_LOAN_USE", ToggleStoreLoanUse),
    };
    showReport(storeMarks("TfmStoreLoan", "매장 물품대금 관리", {storeUseFilter()}, {stores}));
}
