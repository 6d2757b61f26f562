#pragma once
#include <functional>

// How a thread spends the time until a server answers. By default it sleeps; the program lets its windows
// live meanwhile, but nothing that could ask a second server.
namespace waiting {

// Sleeps for at most so many milliseconds and says whether the answer is there.
using Sleep = std::function<bool(int milliseconds)>;

void wait(const Sleep& sleep);
void waitUntilReadable(int socket);

// For the thread that calls this.
void setWay(std::function<void(const Sleep&)> way);

} // namespace waiting
