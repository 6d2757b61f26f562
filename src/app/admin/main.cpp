// The tool of whoever runs an installation.

#include "jobs/run_mail.h"
#include "platform/db/cluster.h"
#include "platform/db/installation.h"
#include "platform/terminal.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

namespace {

constexpr auto help = R"(Builds the databases of DarevODU and keeps them up to date.

Commands:
  create                       build the installation with its first tenant
  add-tenant NAME              add a tenant, here or with --on on a server of its own
  add-franchise NAME LOGIN     add a franchise with a brand, a store and the login of its head office
  add-brand NAME LOGIN         add a brand to the franchise of that login
  add-store NAME LOGIN         add a store to it; with --brand where it has several
  upgrade                      bring the database up to this version of the program
  jobs                         do what runs by itself; for cron, every minute, in each database
  password                     change the password with which the program asks the directory
  password TENANT              let a tenant's users in again whose login was changed; also with --on
  cluster start|stop FOLDER    start or stop a private server in a folder, which needs no password

Passwords are read from PGPASSWORD or ~/.pgpass, or asked for.)";

void say(const QString& text)
{
    QTextStream(stdout) << text << Qt::endl;
}

void sayAdded(const QString& name, bool isNew)
{
    say(name + (isNew ? " is added." : " exists already; nothing was changed."));
}

QString newPassword(const QString& login)
{
    const QString password = askSecret("New password for " + login);
    if (password.isEmpty()) throw db::Error("no password given");
    if (askSecret("Once more") != password) throw db::Error("the passwords differ");
    return password;
}

// Asks for a password only when the server does.
db::Server admitted(db::Server server)
{
    db::Session session;
    try {
        session.open(server);
    } catch (const db::ConnectionLost& error) {
        if (!error.message().contains("no password supplied")) throw;
        server.password = askSecret(QString("Password of %1 at %2").arg(server.user, server.host));
        session.open(server);
    }
    return server;
}

void create(const db::Server& place, const QCommandLineParser& options)
{
    const QString database = options.value("database"), tenant = options.value("tenant");
    db::Session session;
    session.open(place);
    const bool isPrivate = db::isPrivate(session); // it has the time zone of its machine
    db::Installation installation(place);
    if (options.isSet("time-zone") || !isPrivate) installation.timeZone = options.value("time-zone");
    bool hasAsked = false;
    installation.askDirectoryPassword = [&] {
        hasAsked = true;
        return newPassword("the program's login `directory`");
    };
    if (!installation.create(database, tenant))
        return say(database + " exists already; nothing was changed.");
    say(database + " is built, with the tenant " + tenant + ".");
    if (!hasAsked && !isPrivate) say("The login `directory` keeps the password that it has on this server.");
}

int run(QCommandLineParser& options)
{
    QStringList words = options.positionalArguments();
    const QString command = words.isEmpty() ? QString() : words.takeFirst();
    auto takes = [&](int count) {
        if (words.size() != count) options.showHelp(2);
    };
    const QString database = options.value("database"), tenant = options.value("tenant");
    auto server = [&](const QString& host, const QString& port) {
        return admitted(
            {.host = host, .port = port.toInt(), .database = "postgres", .user = options.value("user")});
    };
    auto here = [&] { return server(options.value("host"), options.value("port")); };
    auto elsewhere = [&] {
        const QStringList place = options.value("on").split(':');
        return server(place[0], place.value(1, "5432"));
    };

    if (command == "create") {
        takes(0);
        create(here(), options);
    } else if (command == "add-tenant") {
        takes(1);
        bool isNew;
        if (options.isSet("on")) {
            const QString place = options.value("on");
            if (!options.isSet("host") && !place.startsWith("localhost"))
                throw db::Error("name this server too, with --host and the address at which " + place +
                                " reaches it");
            db::Server directory = here();
            directory.database = database;
            isNew =
                db::Installation(elsewhere())
                    .addRemoteTenant(options.isSet("on-database") ? options.value("on-database") : words[0],
                                     words[0], directory);
        } else {
            isNew = db::Installation(here()).addTenant(database, words[0]);
        }
        sayAdded(words[0], isNew);
    } else if (command == "add-franchise") {
        takes(2);
        const bool isNew = db::Installation(here()).addFranchise(database, tenant, words[0], words[1],
                                                                 [&] { return newPassword(words[1]); });
        say(isNew ? words[1] + " may log in."
                  : "The login " + words[1] + " exists already; nothing was changed.");
    } else if (command == "add-brand") {
        takes(2);
        sayAdded(words[0], db::Installation(here()).addBrand(database, words[0], words[1]));
    } else if (command == "add-store") {
        takes(2);
        sayAdded(words[0],
                 db::Installation(here()).addStore(database, words[0], words[1], options.value("brand")));
    } else if (command == "upgrade") {
        takes(0);
        for (const QString& change : db::Installation(here()).upgrade(database))
            say(change);
        say(database + " is up to date.");
    } else if (command == "jobs") {
        takes(0);
        db::Installation::Work mail;
        if (options.isSet("web-service"))
            mail = [&](db::Session& session, const QString& schema) {
                return jobs::sendWaitingRunMails(session, schema, options.value("web-service"));
            };
        const QStringList failures = db::Installation(here()).runJobs(database, mail);
        if (!failures.isEmpty()) throw db::Error(failures.join('\n'));
    } else if (command == "password") {
        const db::Server place = here();
        if (words.isEmpty()) {
            db::Installation(place).changeDirectoryPassword(newPassword("the program's login `directory`"));
        } else {
            takes(1);
            db::Server directory = place;
            directory.database = database;
            db::Installation(options.isSet("on") ? elsewhere() : place)
                .renewTenantPassword(words[0], directory);
            say("The users of " + words[0] + " may log in again.");
        }
    } else if (command == "cluster") {
        takes(2);
        db::Cluster cluster(words[1]);
        if (words[0] == "start")
            say(cluster.start() ? "started" : "runs already");
        else if (words[0] == "stop")
            cluster.stop();
        else
            options.showHelp(2);
        if (words[0] == "start") say("Connect with --host " + cluster.server({}).host + " --user darevodu");
    } else {
        options.showHelp(2);
    }
    return 0;
}

} // namespace

int main(int argc, char** argv)
{
    QCoreApplication application(argc, argv);
    QCoreApplication::setApplicationVersion(ODU_VERSION);
    QCommandLineParser options;
    options.setApplicationDescription(help);
    options.addOptions(
        {{"host", "Server, or the folder of its socket (localhost).", "host", "localhost"},
         {"port", "Port (5432).", "port", "5432"},
         {"user", "Login that may do everything there (postgres).", "user", "postgres"},
         {"database", "Database of the installation (darevodu).", "database", "darevodu"},
         {"tenant", "Tenant of the first franchises (tenant).", "tenant", "tenant"},
         {"brand", "Name of the new store's brand.", "name"},
         {"time-zone", "Time zone of a new installation (Asia/Seoul; on a private server the machine's).",
          "zone", "Asia/Seoul"},
         {"web-service", "Through it `jobs` mails the orders that it has confirmed.", "address"},
         {"on", "Server of the tenant, as clients reach it; it reaches this one at --host.", "host[:port]"},
         {"on-database", "Its database there (the tenant's name).", "database"}});
    options.addPositionalArgument("command", "See above.");
    options.addHelpOption();
    options.addVersionOption();
    options.process(application);
    try {
        return run(options);
    } catch (const std::exception& error) {
        QTextStream(stderr) << error.what() << Qt::endl;
        return 1;
    }
}
