#pragma once
#include "screen/screen.h"

#include <gtest/gtest.h>

namespace test {

// Presses a button of the toolbar, which has to offer it.
inline void command(Screen& screen, Tool tool)
{
    EXPECT_TRUE(screen.tools().testFlag(tool)) << "no tool " << int(tool);
    screen.command(tool);
}

} // namespace test
