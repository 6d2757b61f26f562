#include "subjects/till_goods.h"

#include "common/choices.h"

Choices realClasses(const QString& owner, int level, const QString& above, const ClassOffer& offer)
{
    return choicesOf(R"(
        select code, name
        from (select 1 as level, store_idx, store_idx as above, prod_l1_cd as code, prod_l1_nm as name, virtual, use_yn, seq from pi_1
              union all select 2, store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm, virtual, use_yn, seq from pi_2
              union all select 3, store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, virtual, use_yn, seq from pi_3) c
        where level = :level and store_idx = :owner and above = :above and upper(virtual) = 'N'
          and (upper(use_yn) = 'Y' or not :in_use)
        order by case when :by_name then name end, seq, code)",
                     {{"level", level},
                      {"owner", owner},
                      {"above", level == 1 ? owner : above},
                      {"in_use", offer.inUse},
                      {"by_name", offer.byName}},
                     offer.first);
}
