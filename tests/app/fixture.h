#pragma once
#include "app/main_window.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QTimer>

class ProgramTest : public testing::Test {
  protected:
    test::Program program;
    test::Messages& messages = program.messages;
    std::unique_ptr<db::Session> admin = program.database.owner();

    static void fire(const TfmMain& window, const char* timer)
    {
        test::find<QTimer>(window, timer)->start(0);
        QCoreApplication::processEvents();
        QCoreApplication::processEvents();
    }
    static bool isWaiting(const TfmMain& window, const char* timer)
    {
        return test::find<QTimer>(window, timer)->isActive();
    }
};
