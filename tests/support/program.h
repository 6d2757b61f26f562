#pragma once
#include "support/screen.h"

#include <QTemporaryDir>

namespace test {

// The program before its first login, on the demo chain, with settings of its own.
struct Program {
    Program();
    ~Program();

    Database database;
    Messages messages;
    QTemporaryDir folder;
};

} // namespace test
