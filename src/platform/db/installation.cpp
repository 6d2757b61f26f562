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

bool Installation::create(const QString& database, const QString& tenant)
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
        build(session, "directory", "directory");
        build(session, "message", "message");
        build(session, tenant, "tenant");
        transaction.commit();
    }
    admin.exec("alter database :old rename to :new", {{"old", Name(unfinished)}, {"new", Name(database)}});
    return true;
}

void Installation::build(Session& session, const QString& schema, const QString& folder)
{
    session.exec("create schema :name", {{"name", Name(schema)}});
    session.exec("set local search_path to :name, public", {{"name", Name(schema)}});
    const QDir tables(files_ + u'/' + folder);
    for (const QString& name : tables.entryList({"*.sql"}, QDir::Files, QDir::Name)) {
        QFile file(tables.filePath(name));
        if (!file.open(QFile::ReadOnly)) throw Error(QString("can't read ") + file.fileName());
        session.script(file.readAll());
    }
}

} // namespace db
