#pragma once
#include "common/dm.h"
#include "support/screen.h"

#include <optional>

namespace test {

// What a test does is undone after it, so that all tests of a suite can share a database.
class Undone {
  public:
    explicit Undone(Scene& scene) : scene_(scene), transaction_(std::in_place, tenant()) {}
    // For tests with a second user, who is to see what has been done so far. The next test gets another
    // database.
    void showToOthers()
    {
        if (!transaction_) return;
        transaction_->commit();
        transaction_.reset();
        scene_.end();
    }

  private:
    Scene& scene_;
    std::optional<db::Transaction> transaction_;
};

} // namespace test
