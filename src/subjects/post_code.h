#pragma once
#include "screen/forms/field.h"

#include <optional>
#include <QString>

struct FoundAddress {
    QString postCode, address;
};

// Looks up a road-name address at the public address service and lets the user choose. The service's address
// and the key that it gave out are settings of the installation: `ADDRESS_SERVICE` and `ADDRESS_SERVICE_KEY`.
std::optional<FoundAddress> ShowPostCodeSearch();
// The same behind a button of a form (`Field::filledBy`): the user goes on in the field `next`, if there is
// one.
Field::Reaction findAddress(const QByteArray& postCode, const QByteArray& address,
                            const QByteArray& next = {});
