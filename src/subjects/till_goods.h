#pragma once
#include "common/choice.h"

// The goods that a store or a brand (`owner`) has at its tills.

// For the select list of a statement about goods or their history: what lists show in place of the codes.
inline constexpr auto goodsTexts = R"(
    case upper(use_yn) when 'Y' then '사용' when 'N' then '중지' else '미지정' end as yn_txt,
    coalesce(dccode_use, 'Y') as dccode_use1,
    (select max(pimaster_prodgb_name) from directory.system_option_list where pimaster_prodgb_cd = prod_gb) as pimaster_prodgb_name,
    (select max(pimaster_tax_sw_name) from directory.system_option_list where pimaster_tax_sw_cd = tax_sw) as pimaster_tax_sw_name,
    case svc_gb when '0' then '없음' when '1' then '율' when '2' then '금액' else '미지정' end as svc_gb_txt,
    case svc_gb when '0' then round(svc_amt)::text when '1' then round(svc_amt * 100) || '%' when '2' then round(svc_amt) || '원'
                else '미지정' end as svc_amt_txt,
    round(vat_rate * 100) || '%' as vat_rate_txt)";

struct ClassOffer {
    QString first = {};  // an entry without a code
    bool inUse = false;  // leaves out the stopped ones
    bool byName = false; // else as they stand at the till
};
// The classes of a level (1 to 3) below the class `above`, without the blank keys.
Choices realClasses(const QString& owner, int level, const QString& above, const ClassOffer& offer = {});
