#pragma once
#include <QString>

namespace customers {

// Each returns what the user is told, or nothing when all is well.

QString faultOfSubject(const QString& subject);
QString faultOfReplyLength(const QString& typed);
// Area codes and the numbers that have none (15…, 16…, 18…), by their places in the number as it was typed.
QString faultOfReplyForm(const QString& typed);

} // namespace customers
