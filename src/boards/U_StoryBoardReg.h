#pragma once
#include <QString>

class QWidget;

namespace boards {

// Changes the event with this key, or enters a new one. Returns the key of what was saved, or "".
QString OpenPostEditor(QWidget* owner, const QString& post);

} // namespace boards
