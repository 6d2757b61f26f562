#pragma once
#include "common/login.h"
#include "screen/form.h"

// Centres and consignors log in as users of their own, who are written along with them. Their columns are
// named alike behind the prefix ("center_"): code, id, pw, empnm and use_yn.
struct PartnerLogin {
    QByteArray prefix;
    LoginKind kind;
    const char* group; // class code of such logins
    void operator()(const Form& form, const db::Params& written) const;
};
