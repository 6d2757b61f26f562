#include "subjects/card_companies.h"

using grid::Count, grid::Money, grid::Sum;

grid::Columns cardCompanyColumns()
{
    return {{"CARD_COMPANY", "카드사명", grid::Centre.wide(120)},
            {"APPROVED_LUMP", "승인정보(A)|일시불", Money.wide(90), Sum},
            {"APPROVED_INSTALMENT", "승인정보(A)|할부", Money.wide(90), Sum},
            {"APPROVED_CNT", "승인정보(A)|건수", Count, Sum},
            {"CANCELLED_LUMP", "취소정보(B)|일시불", Money.wide(90), Sum},
            {"CANCELLED_INSTALMENT", "취소정보(B)|할부", Money.wide(90), Sum},
            {"CANCELLED_CNT", "취소정보(B)|건수", Count, Sum},
            {"NET_LUMP", "합계(A-B)|일시불", Money.wide(90), Sum},
            {"NET_INSTALMENT", "합계(A-B)|할부", Money.wide(90), Sum},
            {"NET_CNT", "합계(A-B)|건수", Count, Sum},
            {"NET_AMT", "승인계", Money.wide(90), Sum}};
}

// A payment without its number of months has an amount, but isn't counted.
QByteArray perCardCompany(const QByteArray& payments)
{
    return R"(
        select coalesce(nullif(btrim(card_company), ''), '백업단말기') as card_company,
               sum(approved * lump) as approved_lump, sum(approved * instalment) as approved_instalment,
               sum(approved * cnt) as approved_cnt,
               sum(cancelled * lump) as cancelled_lump, sum(cancelled * instalment) as cancelled_instalment,
               sum(cancelled * cnt) as cancelled_cnt,
               sum((approved - cancelled) * lump) as net_lump, sum((approved - cancelled) * instalment) as net_instalment,
               sum((approved - cancelled) * cnt) as net_cnt, sum((approved - cancelled) * (lump + instalment)) as net_amt
        from (select card_company, state, count(card_month) as cnt,
                     coalesce(sum(amt) filter (where not is_instalment), 0) as signed_lump,
                     coalesce(sum(amt) filter (where is_instalment), 0) as signed_instalment
              from ()" +
           payments + R"() payment
              group by 1, 2) stored
        join (values ('paid', 1, 0, 1), ('cancelled', 1, 1, 1), ('refunded', 0, 1, -1)) side (state, approved, cancelled, sign) using (state)
        cross join lateral (values (sign * signed_lump, sign * signed_instalment)) unsigned (lump, instalment)
        group by 1
        order by 1)";
}
