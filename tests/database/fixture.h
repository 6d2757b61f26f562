#pragma once
#include "common/dm.h"
#include "support/screen.h"

#include <gtest/gtest.h>

// Statements with the rights of the program, on the demo chain or another scene.
class DatabaseTest : public testing::Test {
  protected:
    explicit DatabaseTest(test::Scene& scene = test::sharedDemo) : login("HEAD", &scene) {}
    // For tests of what only the maker does.
    static void becomeMaker() { tenant().exec("reset session authorization"); }
    // Each question is a statement without its "select".
    static void expect(std::initializer_list<std::pair<const char*, const char*>> cases)
    {
        for (const auto& [question, answer] : cases)
            EXPECT_EQ(ask(QByteArray("select ") + question), answer) << question;
    }

    test::Login login;
};
