#pragma once
#include <functional>
#include <QPushButton>

namespace ui {

// A button that Enter doesn't press by the way.
inline QPushButton* makeButton(const char* name, const QString& caption, const std::function<void()>& press)
{
    auto* button = new QPushButton(caption);
    button->setObjectName(name);
    button->setAutoDefault(false);
    QObject::connect(button, &QPushButton::clicked, button, press);
    return button;
}

} // namespace ui
