#pragma once
#include "platform/ui/look.h"

#include <functional>
#include <QIcon>

class QLineEdit;

namespace ui {

// The program's own line icons, by name: "new", "refresh", "save" ... They are sharp at every size.
QIcon icon(const QString& name, const QColor& ink = colour::accent);

// A lens in a box that opens what it can be picked from, also by Alt+Down as in a combo box.
void addLens(QLineEdit* box, const QString& tip, const std::function<void()>& pick);

} // namespace ui
