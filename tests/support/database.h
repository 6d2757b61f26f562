#pragma once
#include "platform/db/session.h"
#include "support/print.h"

namespace test {

// The private server of all tests of this checkout; it is started when nobody did.
db::Server server(const QString& database);

// A database of one's own, cloned from the template with the demo chain and dropped at the end.
class Database {
  public:
    Database();
    ~Database();
    db::Server server() const;
    // Opened with the rights and the search path of the program.
    std::unique_ptr<db::Session> session() const;
    // May also change what only the maker enters.
    std::unique_ptr<db::Session> owner() const;

    std::function<void()> beforeOthers; // before another session is opened

  private:
    QString name_;
};

} // namespace test
