#pragma once
#include "platform/print/document.h"

#include <QStringList>

namespace test {

// The texts of a sheet from top to bottom, and from left to right: all, or those within an area in
// millimetres.
QStringList texts(const printing::Document& document, int page, const QRectF& area = {});
// In the order in which they were drawn: captions before their values.
QString drawn(const printing::Document& document, int page);

} // namespace test
