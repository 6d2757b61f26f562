#pragma once
#include "common/dm.h"
#include "support/screen.h"

#include <gtest/gtest.h>

namespace test {

// A scene for all suites of a program.
inline Scene& sceneOfProgram()
{
    struct Held : testing::Environment {
        void TearDown() override { scene.end(); }
        Scene scene;
    };
    auto* held = new Held;
    testing::AddGlobalTestEnvironment(held);
    return held->scene;
}

// While it lives, all that the login's session changes is seen by that session alone, and taken back at the
// end: so tests that write can share a database too. Those with a second user or session can't.
class Passing {
  public:
    Passing()
    {
        db::Server maker = test::server(tenant().server().database);
        maker.searchPath = tenant().server().searchPath;
        tenant().open(maker);
        tenant().script("set session authorization tenant");
        changes_.emplace(tenant());
    }

  private:
    std::optional<db::Transaction> changes_;
};

inline void change(const QByteArray& sql)
{
    asMaker(sql);
}

} // namespace test
