#include "common/rooms.h"

#include <QMultiMap>

static QMultiMap<QString, std::function<void()>>& allWindows()
{
    static QMultiMap<QString, std::function<void()>> windows;
    return windows;
}

room::Windows::Windows(std::initializer_list<Window> windows)
{
    for (const Window& window : windows)
        allWindows().insert(window.item, window.open);
}

QStringList room::items()
{
    return allWindows().keys();
}

std::function<void()> room::windowOf(const QString& item)
{
    return allWindows().value(item);
}
