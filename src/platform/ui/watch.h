#pragma once
#include <functional>
#include <QEvent>
#include <QObject>

namespace ui {

// Sees the events of an object before it does; true keeps one from it.
inline void watch(QObject* object, const std::function<bool(QEvent&)>& see)
{
    struct Watcher : QObject {
        Watcher(QObject* object, const std::function<bool(QEvent&)>& see) : QObject(object), see(see) {}
        bool eventFilter(QObject*, QEvent* event) override { return see(*event); }
        std::function<bool(QEvent&)> see;
    };
    object->installEventFilter(new Watcher(object, see));
}

// Runs before the object takes an event of that type.
inline void onEvent(QObject* object, QEvent::Type type, const std::function<void(QEvent&)>& run)
{
    watch(object, [=](QEvent& event) {
        if (event.type() == type) run(event);
        return false;
    });
}

} // namespace ui
