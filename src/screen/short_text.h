#pragma once
#include "screen/filters.h"

namespace filter {

// Like `text`, for at most `limit` characters.
MakeFilter shortText(const QByteArray& name, const char* object, const QString& label, int limit);

} // namespace filter
