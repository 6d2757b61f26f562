#pragma once
#include <QStringList>

// Variants of the demo chain, made as the maker.
namespace test {

// The franchise of HEAD and STORE1 gets another key in every row and in the running login: now the switches
// of that chain hold for it.
void giveFranchiseKey(const QString& key);

// 아름드리푸드 (MEMBER2, STORE11, STORE12) moves into the schema "member" with its orders, returns and
// disposals; of its lists it leaves the old rows behind. The other member of the group stays beside its
// master. No transaction may be open.
void giveMemberOwnSchema();

// Another franchise in the same schema, with HEAD's rows under the same codes.
void addNeighbour();
// The same; a test fails that changes them.
class Neighbour {
  public:
    Neighbour();
    ~Neighbour();

  private:
    static QStringList rows(); // a line for each table
    QStringList before_;
};

} // namespace test
