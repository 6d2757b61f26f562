#pragma once
#include <QLabel>

namespace ui {

// All other labels show their text as it is, whatever a name holds.
inline QLabel* htmlLabel(const QString& html = {})
{
    auto* label = new QLabel(html);
    label->setTextFormat(Qt::RichText);
    return label;
}

} // namespace ui
