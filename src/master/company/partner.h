#pragma once
#include "common/login.h"
#include "screen/forms/form.h"

namespace master::company {

// Distribution centres, suppliers and consignors are kept alike: their columns differ by a prefix
// ("center_").
QList<Field> partnerFields(const QByteArray& prefix, const QString& name, const QList<Field>& afterFax,
                           const QList<Field>& afterAddress);
Field partnerInUse(const QByteArray& prefix);

// Centres and consignors log in as users of their own, who are written along with them.
struct PartnerLogin {
    QByteArray prefix;
    LoginKind kind;
    const char* group; // class code of such logins
    void operator()(const Form& form) const;
};

} // namespace master::company
