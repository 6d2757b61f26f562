#pragma once
#include "platform/db/session.h"

namespace db {

// What the reports are planned with, on any server: compiling takes longer than most of them run, sums of a
// period fit into memory, even as many as the planner expects, and looking a row up costs little more than
// reading on. A new one reaches older databases by a file in database/changes/tenant.
inline constexpr std::pair<const char*, const char*> plannerSettings[] = {
    {"jit", "off"}, {"work_mem", "32MB"}, {"hash_mem_multiplier", "8"}, {"random_page_cost", "1.1"}};

// Says in one sentence what went wrong and can simply be tried again.
class ClusterError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A private PostgreSQL server in one folder, reached through a socket that only its owner may open. It serves
// the program on a single machine, and every test.
class Cluster {
  public:
    struct Options {
        bool durable = true; // false: faster, and lost with the machine; for tests
        int tcpPort = 0;     // also listen on the loopback address
        int connections = 100;
        QString settings = {}; // of one's own, as the server's command line has them
    };

    explicit Cluster(const QString& folder) : Cluster(folder, Options()) {}
    Cluster(const QString& folder, Options options);

    // The folder that belongs to this user's program.
    static QString defaultFolder();

    bool exists() const;
    bool isRunning() const;
    // Creates it at the first time and starts it when it does not run. True when this call started it.
    bool start();
    void stop();
    // For whoever has lost it: a full disk ends it without a word.
    void requireSpace() const;

    Server server(const QString& database) const;

  private:
    void create();
    void endLostServer() const;
    QString socketFolder() const;
    QString data() const { return folder_ + "/data"; }
    void run(const QString& program, const QStringList& arguments, const char* failure) const;

    QString folder_;
    Options options_;
};

// Whether the server is such a one, and reached through its socket alone: there no login needs a password.
bool isPrivate(Session& session);

} // namespace db
