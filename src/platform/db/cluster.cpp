#include "platform/db/cluster.h"

#include "platform/folders.h"

#include <csignal>
#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QLockFile>
#include <QProcess>
#include <QStandardPaths>
#include <QStorageInfo>
#include <QThread>
#include <QTimeZone>

#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

namespace db {

namespace {

constexpr auto superuser = "darevodu";

// PostgreSQL refuses to run as root: then the server runs as the user that Debian made for it.
bool isRoot()
{
    return ::geteuid() == 0;
}

// Only a server of the version that has made a cluster can start it; a new one gets the latest.
QString binary(const QString& name, const QString& version)
{
    const QDir versions("/usr/lib/postgresql");
    QStringList folders;
    for (const QString& found : versions.entryList({version.isEmpty() ? "[1-9][0-9]" : version}, QDir::Dirs,
                                                   QDir::Name | QDir::Reversed))
        folders += versions.filePath(found + "/bin");
    const QString found = QStandardPaths::findExecutable(name, folders);
    const QString program = found.isEmpty() ? QStandardPaths::findExecutable(name) : found;
    if (program.isEmpty())
        throw ClusterError("The package postgresql" + (version.isEmpty() ? "" : "-" + version.toStdString()) +
                           " is not installed.");
    return program;
}

uid_t serverUser()
{
    if (!isRoot()) return ::geteuid();
    const passwd* user = ::getpwnam("postgres");
    if (!user) throw ClusterError("The system has no user postgres to run the database server.");
    return user->pw_uid;
}

// Starts a program as the user that the server has.
void startAsServer(QProcess& process, const QString& program, const QStringList& arguments)
{
    process.setWorkingDirectory("/"); // it may not enter ours
    if (isRoot())
        process.start("runuser", QStringList{"-u", "postgres", "--", program} + arguments);
    else
        process.start(program, arguments);
}

// Whoever owns the socket's folder gets in as superuser, and below /tmp anybody may have made it first.
void refuseStrangersFolder(const QString& folder)
{
    struct stat found {};
    if (::lstat(QFile::encodeName(folder), &found) != 0 || !S_ISDIR(found.st_mode) ||
        (found.st_uid != ::geteuid() && found.st_uid != serverUser()))
        throw ClusterError("The folder " + folder.toStdString() + " belongs to another user. Remove it.");
}

void giveToServer(const QString& folder)
{
    if (isRoot() && ::chown(QFile::encodeName(folder), serverUser(), gid_t(-1)) != 0)
        throw ClusterError("The folder " + folder.toStdString() + " can't be handed to the database server.");
}

} // namespace

Cluster::Cluster(const QString& folder, Options options)
    : folder_(QDir(folder).absolutePath()), options_(options)
{
}

QString Cluster::defaultFolder()
{
    // The server's user can't enter root's home folder.
    if (isRoot()) return "/var/lib/darevodu";
    return usersFolder();
}

// A socket's path must be short, a user's folder may be long.
QString Cluster::socketFolder() const
{
    if (folder_.toUtf8().size() < 80) return folder_ + "/socket";
    const auto hash = QCryptographicHash::hash(folder_.toUtf8(), QCryptographicHash::Sha1).toHex().left(12);
    return "/tmp/darevodu-" + QString::fromLatin1(hash);
}

Server Cluster::server(const QString& database) const
{
    return {.host = socketFolder(),
            .port = options_.tcpPort ? options_.tcpPort : 5432,
            .database = database,
            .user = QString::fromLatin1(superuser)};
}

bool Cluster::exists() const
{
    return QFile::exists(data() + "/PG_VERSION");
}

void Cluster::requireSpace() const
{
    if (QStorageInfo(folder_).bytesAvailable() < 64 * 1024 * 1024)
        throw ClusterError("There is no space left on the disk that holds " + folder_.toStdString() + ".");
}

void Cluster::run(const QString& program, const QStringList& arguments, const char* failure) const
{
    QProcess process;
    process.setProcessChannelMode(QProcess::MergedChannels);
    const QString output = folder_ + "/setup.log";
    process.setStandardOutputFile(output);
    QFile version(data() + "/PG_VERSION");
    startAsServer(process, binary(program, version.open(QFile::ReadOnly) ? version.readLine().trimmed() : ""),
                  arguments);
    process.waitForFinished(-1);
    if (process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0) return;
    requireSpace();
    throw ClusterError(std::string(failure) + " See " + output.toStdString() + ".");
}

void Cluster::create()
{
    // A half-created cluster has another name and is simply made again.
    const QString fresh = folder_ + "/data.new";
    if (!QDir(fresh).removeRecursively())
        throw ClusterError("The folder " + fresh.toStdString() + " can't be removed.");
    run("initdb",
        {"-D", fresh, "-U", QString::fromLatin1(superuser), "--encoding=UTF8", "--locale=C.UTF-8",
         "--auth-local=trust", "--auth-host=scram-sha-256", "--no-sync", "--no-instructions"},
        "The database server could not be set up.");
    // A deletion leaves something over where a server still writes.
    const QString remains = folder_ + "/data.old";
    if (QFile::exists(data()) && QDir(remains).removeRecursively()) QDir().rename(data(), remains);
    if (!QDir().rename(fresh, data()))
        throw ClusterError("The folder " + data().toStdString() + " can't be created.");
}

bool Cluster::isRunning() const
{
    if (!exists()) return false;
    Session session;
    try {
        session.open(server("postgres"));
        return true;
    } catch (const ConnectionLost&) {
        return false;
    }
}

// A server that has lost its folder or its socket keeps the other from the next one, and one that has lost
// both removes the next one's socket when it ends. One that holds both is only getting ready.
void Cluster::endLostServer() const
{
    const auto holder = [](const QString& lock) {
        QFile file(lock);
        const int process = file.open(QFile::ReadOnly) ? file.readLine().trimmed().toInt() : 0;
        QFile name(QString("/proc/%1/comm").arg(process));
        // Another program's since a power failure; PostgreSQL would take it for a server.
        if (!name.open(QFile::ReadOnly) || name.readLine() == "postgres\n") return process;
        file.remove();
        return 0;
    };
    const int ofFolder = holder(data() + "/postmaster.pid"),
              ofSocket = holder(QString("%1/.s.PGSQL.%2.lock").arg(socketFolder()).arg(server({}).port));
    QList<int> lost;
    if (ofFolder != ofSocket) lost = {ofFolder, ofSocket};
    QProcess find; // in a container not even root sees where another user's programs work
    startAsServer(find, "find",
                  {"/proc", "-mindepth", "2", "-maxdepth", "2", "-name", "cwd", "-lname", "* (deleted)"});
    find.waitForFinished();
    for (const QString& folder : QString::fromUtf8(find.readAllStandardOutput()).split(u'\n'))
        lost += folder.section(u'/', 2, 2).toInt();
    for (const int process : lost) {
        const auto isOurs = [&] { // its number may be another program's by now
            QFile command(QString("/proc/%1/cmdline").arg(process));
            return command.open(QFile::ReadOnly) &&
                   command.readAll().split('\0').mid(1, 2) == QByteArrayList{"-D", QFile::encodeName(data())};
        };
        if (!isOurs()) continue;
        ::kill(process, SIGQUIT);
        for (int i = 0; i < 100 && isOurs(); ++i)
            QThread::msleep(100);
    }
}

bool Cluster::start()
{
    for (const QString& folder : {folder_, socketFolder()}) {
        if (!QDir().mkpath(folder))
            throw ClusterError("The folder " + folder.toStdString() + " can't be created.");
        if (folder == socketFolder()) refuseStrangersFolder(folder);
        QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        giveToServer(folder);
    }
    if (isRunning()) return false;
    QLockFile lock(folder_ + "/start.lock");
    if (!lock.lock()) throw ClusterError("The folder " + folder_.toStdString() + " can't be written.");
    if (isRunning()) return false;
    endLostServer();
    if (!exists()) create();

    // pg_ctl takes the server's options as one text that a shell reads.
    QString options =
        QString("-c unix_socket_directories='%1' -c listen_addresses='%2' -c port=%3 -c max_connections=%4 "
                "-c max_locks_per_transaction=%5 -c shared_buffers=512MB "
                "-c max_wal_size=2GB -c log_min_messages=error -c timezone=%6")
            .arg(socketFolder(), options_.tcpPort ? "127.0.0.1" : QString())
            .arg(options_.tcpPort ? options_.tcpPort : 5432)
            .arg(options_.connections)
            .arg(409600 / options_.connections) // they share room for 300 tenants, as docs/installation.md
            .arg(QString::fromLatin1(QTimeZone::systemTimeZoneId()));
    for (const auto& [setting, value] : plannerSettings)
        options += QString(" -c %1=%2").arg(setting, value);
    if (!options_.durable) options += " -c fsync=off -c synchronous_commit=off -c full_page_writes=off";
    options += ' ' + options_.settings;
    run("pg_ctl", {"-D", data(), "-l", folder_ + "/server.log", "-w", "-t", "60", "-o", options, "start"},
        "The database server does not start.");
    return true;
}

void Cluster::stop()
{
    if (!exists() || !QFile::exists(data() + "/postmaster.pid")) return;
    QLockFile lock(folder_ + "/start.lock"); // who starts it again meanwhile waits
    lock.lock();
    run("pg_ctl", {"-D", data(), "-m", "fast", "-w", "stop"}, "The database server does not stop.");
}

bool isPrivate(Session& session)
{
    return session.value("select setting = '' and source = 'command line' from pg_settings "
                         "where name = 'listen_addresses'") == "t";
}

} // namespace db
