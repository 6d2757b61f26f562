#pragma once
#include "platform/db/session.h"

namespace db {

// Builds the database from the files of the folder `database/`.
class Installation {
  public:
    // `server` names a login that may create databases; `files` is the folder with the SQL files.
    explicit Installation(const Server& server, const QString& files = defaultFiles());

    // The chain of restaurants in the folder `demo/`: its stores, the days that it looks back from today, and
    // the bills of a store and day.
    struct Demo {
        int stores = 12, days = 35, bills = 12;
        QDate today = QDate::currentDate();
    };

    // Beside the program, or where it was built.
    static QString defaultFiles();

    // Creates the database with the schemas directory, message and one for the tenant. It appears under its
    // name only when it is complete. False when it exists already; then nothing changes.
    bool create(const QString& database, const QString& tenant = "tenant",
                const std::optional<Demo>& demo = std::nullopt);

  private:
    void createTables(Session& session, const QString& schema, const QString& folder);
    void createRoutines(Session& session, const QString& schema, const QString& folder);
    void addDemo(Session& session, const QString& tenant, const Demo& demo);
    void run(Session& session, const QString& folder);

    Server server_;
    QString files_;
};

} // namespace db
