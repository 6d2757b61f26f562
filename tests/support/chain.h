#pragma once
#include "support/database.h"

// Variants of the demo chain.
namespace test {

// The franchise of HEAD and STORE1 gets another key in every row and in the running login: now the switches
// of that chain hold for it.
void giveFranchiseKey(const Database& database, const QString& key);

// 아름드리푸드 (MEMBER2, STORE11, STORE12) moves into the schema "member" with its orders, returns and
// disposals. The other member of the group stays beside its master.
void giveMemberOwnSchema(const Database& database);

// Another franchise in the same schema, with HEAD's rows under the same codes.
void addNeighbour(const Database& database);
// The same; a test fails that changes them.
class Neighbour {
  public:
    explicit Neighbour(const Database& database);
    ~Neighbour();

  private:
    QStringList rows() const; // a line for each table
    const std::unique_ptr<db::Session> session_;
    QStringList before_;
};

} // namespace test
