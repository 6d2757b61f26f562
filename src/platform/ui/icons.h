#pragma once
#include "platform/ui/look.h"

#include <QIcon>

namespace ui {

// The program's own line icons, by name: "new", "refresh", "save" ... They are sharp at every size.
QIcon icon(const QString& name, const QColor& ink = colour::accent);

} // namespace ui
