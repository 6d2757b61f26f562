#include "jobs/runner.h"

#include <condition_variable>
#include <mutex>

namespace jobs {

static void keepRunning(const std::stop_token& stop, db::Installation installation, const QString& database,
                        std::chrono::milliseconds pause)
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    while (!stop.stop_requested()) {
        try {
            for (const QString& failure : installation.runJobs(database))
                qWarning("job %s", qUtf8Printable(failure));
        } catch (const db::Error& error) {
            qWarning("jobs: %s", error.what());
        }
        std::condition_variable_any().wait_for(lock, stop, pause, [] { return false; });
    }
}

Runner::Runner(const db::Installation& installation, const QString& database, std::chrono::milliseconds pause)
    : thread_(keepRunning, installation, database, pause)
{
}

} // namespace jobs
