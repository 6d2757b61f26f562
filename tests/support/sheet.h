#pragma once
#include "platform/print/document.h"

#include <QStringList>

namespace test {

// The texts of a sheet from top to bottom, and from left to right: all, or those within an area in
// millimetres.
QStringList texts(const print::Document& document, int page, const QRectF& area = {});

} // namespace test
