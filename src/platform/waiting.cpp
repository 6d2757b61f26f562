#include "platform/waiting.h"

#include <poll.h>

namespace waiting {

static thread_local std::function<void(const Sleep&)> way;

void wait(const Sleep& sleep)
{
    if (way) return way(sleep);
    while (!sleep(1000)) {
    }
}

void waitUntilReadable(int socket)
{
    wait([socket](int milliseconds) {
        pollfd descriptor{socket, POLLIN, 0};
        return ::poll(&descriptor, 1, milliseconds) != 0;
    });
}

void setWay(std::function<void(const Sleep&)> function)
{
    way = std::move(function);
}

} // namespace waiting
