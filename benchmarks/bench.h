#pragma once
#include <functional>
#include <QByteArray>
#include <QElapsedTimer>

namespace bench {

// Measures what lies between start() and stop(), and how much of it was waiting for a server.
class Clock {
  public:
    void start();
    void stop();
    double milliseconds = 0, waited = 0;
    int trips = 0;    // to a server; a long answer counts as several
    double limit = 0; // a run may set it from what it measured itself

  private:
    QElapsedTimer timer_;
    double waitedBefore_ = 0;
    int tripsBefore_ = 0;
};

// A line of the report. `run` is called several times, on the demo chain and logged out; the middle one
// counts.
struct Measurement {
    Measurement(const QByteArray& name, int limit,
                std::function<void(Clock&)> run); // the limit in milliseconds
};

// What is found out once, after the measurements. `run` prints it, and says whether all is well.
struct Survey {
    Survey(const char* name, std::function<bool()> run);
};

} // namespace bench
