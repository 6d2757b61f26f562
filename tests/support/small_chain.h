#pragma once
#include "platform/db/session.h"

namespace test {

// For the maker: one franchise with one store, one centre and 60 materials, to which single tests add orders.
extern const char* const smallChain;

// The first line is counted in weight units, the others in release units; line i has i units at 100.
void addOrder(db::Session& session, const QString& key, int lines, const QString& day = "2024-01-15",
              int total = 0);

} // namespace test
