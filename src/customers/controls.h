#pragma once
#include "platform/ui/message.h"

#include <QBoxLayout>
#include <QGroupBox>
#include <QLabel>

namespace customers {

// For the parts of the send window, which are laid out by hand.

template<class Widget, class... Arguments>
Widget* named(const char* name, Arguments&&... arguments)
{
    auto* widget = new Widget(std::forward<Arguments>(arguments)...);
    widget->setObjectName(name);
    return widget;
}

inline QHBoxLayout* rowOf(const QList<QWidget*>& widgets)
{
    auto* row = new QHBoxLayout;
    row->setSpacing(4);
    for (QWidget* widget : widgets)
        row->addWidget(widget, qobject_cast<QLabel*>(widget) ? 0 : 1);
    return row;
}

inline QGroupBox* groupOf(const QString& title, const QList<QLayout*>& rows)
{
    auto* group = new QGroupBox(title);
    auto* column = new QVBoxLayout(group);
    column->setContentsMargins(4, 4, 4, 4);
    column->setSpacing(3);
    for (QLayout* row : rows)
        column->addLayout(row);
    return group;
}

} // namespace customers
