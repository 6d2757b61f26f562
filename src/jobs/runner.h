#pragma once
#include "platform/db/installation.h"

#include <thread>

namespace jobs {

// Takes the place of cron: runs the jobs of a database at once and then every minute, on a thread of its own,
// as long as it lives. What fails goes to the log.
class Runner {
  public:
    Runner(const db::Installation& installation, const QString& database,
           std::chrono::milliseconds pause = std::chrono::minutes(1));

  private:
    std::jthread thread_;
};

} // namespace jobs
