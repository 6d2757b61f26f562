#pragma once
#include <functional>
#include <future>

// How a thread spends the time until a server answers. By default it sleeps; the program lets its windows
// live meanwhile, but nothing that could ask a second server.
namespace waiting {

// Sleeps for at most so many milliseconds and says whether the answer is there.
using Sleep = std::function<bool(int milliseconds)>;

void wait(const Sleep& sleep);
void waitUntilReadable(int socket);
// For work that can't be left in between: a thread of its own does it meanwhile.
template<class Work>
auto inThread(const Work& work)
{
    auto result = std::async(std::launch::async, work);
    wait([&](int milliseconds) {
        return result.wait_for(std::chrono::milliseconds(milliseconds)) == std::future_status::ready;
    });
    return result.get();
}

// For the thread that calls this.
void setWay(std::function<void(const Sleep&)> way);

} // namespace waiting
