#include "platform/db/installation.h"

#include <QCoreApplication>
#include <QDir>

namespace db {

Installation::Installation(const Server& server, const QString& files) : server_(server), files_(files) {}

QString Installation::defaultFiles()
{
    const QString beside = QCoreApplication::applicationDirPath() + "/database";
    return QDir(beside).exists() ? beside : QStringLiteral(ODU_SOURCE_DIR "/database");
}

bool Installation::create(const QString& database, const QString& tenant, const std::optional<Demo>& demo)
{
    Session admin;
    admin.open(server_);
    if (!admin.query("select from pg_database where datname = :name", {{"name", database}}).isEmpty())
        return false;

    const QString unfinished = database + "_unfinished";
    admin.exec("drop database if exists :name", {{"name", Name(unfinished)}});
    admin.exec("create database :name template template0 encoding 'UTF8' locale 'C.UTF-8'",
               {{"name", Name(unfinished)}});
    {
        Server target = server_;
        target.database = unfinished;
        Session session;
        session.open(target);
        Transaction transaction(session);
        session.script("create extension pgcrypto");
        createTables(session, "directory", "directory");
        createTables(session, "message", "message");
        createTables(session, tenant, "tenant");
        createRoutines(session, "public", "public");
        createRoutines(session, "directory", "directory");
        createRoutines(session, "message", "message");
        createRoutines(session, tenant, "tenant");
        if (demo) addDemo(session, tenant, *demo);
        transaction.commit();
    }
    admin.exec("alter database :old rename to :new", {{"old", Name(unfinished)}, {"new", Name(database)}});
    return true;
}

void Installation::createTables(Session& session, const QString& schema, const QString& folder)
{
    session.exec("create schema :name", {{"name", Name(schema)}});
    session.exec("set local search_path to :name, public, pg_temp", {{"name", Name(schema)}});
    run(session, folder);
}

// Routines remember the search path of their creation, and so work for the tables of their own schema.
void Installation::createRoutines(Session& session, const QString& schema, const QString& folder)
{
    session.exec("set local search_path to :name, public, pg_temp", {{"name", Name(schema)}});
    run(session, folder + "/routines");
}

void Installation::addDemo(Session& session, const QString& tenant, const Demo& demo)
{
    session.exec("set local search_path to :name, public, pg_temp", {{"name", Name(tenant)}});
    session.query("select set_config('demo.today', :today, true), set_config('demo.stores', :stores, true), "
                  "set_config('demo.days', :days, true), set_config('demo.bills', :bills, true)",
                  {{"today", demo.today},
                   {"stores", QString::number(demo.stores)},
                   {"days", QString::number(demo.days)},
                   {"bills", QString::number(demo.bills)}});
    run(session, "demo");
}

void Installation::run(Session& session, const QString& folder)
{
    const QDir scripts(files_ + u'/' + folder);
    for (const QString& name : scripts.entryList({"*.sql"}, QDir::Files, QDir::Name)) {
        QFile file(scripts.filePath(name));
        if (!file.open(QFile::ReadOnly)) throw Error("can't read " + file.fileName());
        try {
            session.script(file.readAll());
        } catch (const Error& error) {
            throw Error(folder + u'/' + name + ": " + error.message(), error.state());
        }
    }
}

} // namespace db
