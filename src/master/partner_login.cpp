#include "master/partner_login.h"

#include "common/dm.h"
#include "platform/db/table.h"

void PartnerLogin::operator()(const Form& form, const db::Params& written) const
{
    const db::Name users("directory", "erp_user");
    const db::Params key{{"franchise_idx", GetFranchiseIdx()},
                         {"us_store_idx", form.value(prefix + "code")},
                         {"us_code", form.value(prefix + "id")},
                         {"us_cls0", group},
                         {"us_fran_or_store", QString::number(int(kind))}};
    db::Params values{{"us_name", form.value(prefix + "empnm")},
                      {"us_use_yn", form.value(prefix + "use_yn")}};
    for (const db::Param& param : written)
        if (param.name == prefix + "pw") values += {"us_pass", param.value};
    if (form.isNew())
        db::insertRow(tenant(), users, key + values);
    else
        db::updateRows(tenant(), users, key, values); // older ones have no login
}
