#pragma once
#include "platform/db/session.h"

namespace db {

// Builds databases from the files of the folder `database/` and keeps them up to date.
//
// A database has the schemas `directory` and `message` and one for each tenant. Each tenant's schema has a
// login of the same name: with it the program reads and writes data, but changes no structure. The login
// `directory` only finds out who a user is.
class Installation {
  public:
    // `server` names a login that may do everything there; `files` is the folder with the SQL files.
    explicit Installation(const Server& server, const QString& files = defaultFiles());

    // Beside the program; for one in its build folder, those of the checkout.
    static QString defaultFiles();

    // Of the databases that it creates: it decides when a day begins. Without one the server's holds.
    QString timeZone;

    // For the login `directory`, which all installations of a server share: `create` asks for the first. A
    // private server needs none.
    std::function<QString()> askDirectoryPassword;

    // The chain of restaurants in the folder `demo/`: its stores, the days that it looks back from today, and
    // the bills of a store and day.
    struct Demo {
        int stores = 12, days = 35, bills = 12;
        QDate today = QDate::currentDate();
    };

    // Creates the database with its first tenant. It appears under its name only when it is complete. False
    // when it exists already; then nothing changes.
    bool create(const QString& database, const QString& tenant = "tenant",
                const std::optional<Demo>& demo = std::nullopt);

    // Adds a tenant. False when it is there already; then nothing changes.
    bool addTenant(const QString& database, const QString& tenant);

    // The same on a server of its own: `database` is created here when it is missing, and reaches the
    // directory and the message service over the network. `directory` names a login that may do everything
    // there, at an address that this server can reach; clients will find the tenant at the address of this
    // server. No two such databases may have one name, even on different servers.
    bool addRemoteTenant(const QString& database, const QString& tenant, const Server& directory);

    // Adds a franchise with a brand, a store and the login of its head office: the program itself creates
    // none of them. False when the login exists; then nothing changes, and nobody is asked for its password.
    bool addFranchise(const QString& database, const QString& tenant, const QString& name,
                      const QString& login, const std::function<QString()>& password);

    // Add to the franchise of a login; a store needs its brand's name where there are several. False when one
    // of that name is there already; then nothing changes.
    bool addBrand(const QString& database, const QString& name, const QString& login);
    bool addStore(const QString& database, const QString& name, const QString& login,
                  const QString& brand = {});

    // Applies the changes since the database was built and renews all routines, as a whole or not at all.
    // Returns the changes. It takes no time when the files are those that the database was built from, unless
    // its directory is on another server.
    QStringList upgrade(const QString& database);

    using Work = std::function<QStringList(Session&, const QString& schema)>;

    // Calls what runs by itself: the procedures named job_… of all schemas, each in a transaction of its own.
    // Returns those that failed, with their reasons; so does one that waits seconds for a lock. `further`
    // does more in each schema, and returns the same. Does nothing while another run or an upgrade is at
    // work; one that is busy with the same schema for half a minute leaves the others to the next run.
    QStringList runJobs(const QString& database, const Work& further = {});

    // Of the login `directory`. Also takes back the settings that it has given itself.
    void changeDirectoryPassword(const QString& password);

    // Of a tenant's login on this server, which can lock its own users out: a new one, which only the
    // directory knows.
    void renewTenantPassword(const QString& tenant, const Server& directory);

  private:
    void open(Session& session, const QString& database) const;
    bool exists(const QString& database) const;
    void build(const QString& database, const std::function<void(Session&)>& content);
    bool call(const QString& database, const QByteArray& routine, const Params& params) const;
    void createSchema(Session& session, const QString& schema);
    QStringList createRoutines(Session& session, const QString& schema);
    void createRoutinesInOrder(Session& session, const QString& schema, const QStringList& order);
    void importDirectory(Session& session);
    void addDemo(Session& session, const QString& tenant, const Demo& demo);

    QString digest() const;
    void noteFiles(Session& session);
    QStringList scripts(const QString& folder) const;
    QStringList scriptsBelow(const QString& folder) const; // with those of the folders in it
    QByteArray read(const QString& script) const;
    void run(Session& session, const QString& script, const char* before = "", const char* after = "") const;

    Server server_;
    QString files_;
};

} // namespace db
