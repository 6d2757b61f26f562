#pragma once
#include "bench.h"
#include "platform/db/session.h"

namespace bench {

// 300 stores with 90 days of 60 bills, made the first time and kept in /var/tmp until the files change that
// build it.
const db::Server& largeChain();

// Lets psql carry out a script on the large chain and takes its time as the limit for what the program does.
void measure(Clock& clock, const QByteArray& script, const std::function<void(db::Session&)>& program);
void limitByPsql(Clock& clock, const QByteArray& script, double factor = 1);

} // namespace bench
