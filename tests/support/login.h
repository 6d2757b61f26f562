#pragma once
#include "common/login.h"
#include "support/database.h"

namespace test {

// The program as it stands after a login: the tenant's session open on a database of one's own. The messages
// that the user would see are collected and answered with OK.
class Program {
  public:
    Program();
    ~Program();

    void logIn(LoginKind kind, const QString& franchise, const QString& store = {}, const QString& user = {});
    void loseConnection(); // for good: it can't be opened again

    QStringList messages;

  private:
    Database database_;
};

} // namespace test
