#pragma once
#include "screen/forms/form.h"

// What the windows of this room have in common.
namespace ordering::links {

// Scheme and host of the maker's web services: shop, mail and payment pages. Empty, after a message, while
// the installation names none.
QString webService();

// A corrected sheet still holds the lines that were ordered by it before: asks, if there are any.
bool mayOrderAgain(qsizetype orderedBefore);

// -- Editors: a link may be switched off, and is then saved as it is.

// The field `use` must be 'Y' or 'N'; the other checks count for 'Y' only.
QList<Check> whileInUse(const char* use, const QString& unchosen, const QList<Check>& checks);
Check hasPort(const char* column, const QString& message);

// All that the fields hold, changed or not; passwords as they were typed.
db::Params everyValue(const Form& form, const QList<Field>& fields);
db::Params changedValues(const Form& form, const QList<Field>& fields);
// For `StoredRows::put`: of a row that exists, only what the user has changed, and the use that the form
// shows where none is stored.
db::Params valuesToPut(const Form& form, const QList<Field>& fields);

} // namespace ordering::links
