#pragma once
#include <functional>
#include <QElapsedTimer>

namespace bench {

// Measures what lies between start() and stop(), and how much of it was waiting for a server.
class Clock {
  public:
    void start();
    void stop();
    double milliseconds = 0, waited = 0;
    double limit = 0; // a run may set it from what it measured itself

  private:
    QElapsedTimer timer_;
    double waitedBefore_ = 0;
};

// A line of the report. `run` is called several times, on the demo chain and logged out; the middle one
// counts.
struct Measurement {
    Measurement(const char* name, int limit, std::function<void(Clock&)> run); // the limit in milliseconds
};

} // namespace bench
