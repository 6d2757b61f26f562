#pragma once
#include "bench.h"
#include "platform/db/session.h"

#include <QDate>

class QWidget;

namespace bench {

// 300 stores with 90 days of 60 bills. Made the first time, then upgraded like any installation; delete
// /var/tmp/darevodu-bench to have it made anew.
const db::Server& largeChain();
QDate lastDay();
// Sets the filters of time in a window. One for a month gets the last whole one.
void chooseLastDays(QWidget& window, int days);

// Lets psql carry out a script on the large chain and takes its time as the limit for what the program does.
void measure(Clock& clock, const QByteArray& script, const std::function<void(db::Session&)>& program);
void limitByPsql(Clock& clock, const QByteArray& script, double factor = 1);

} // namespace bench
