#include "platform/db/logins.h"

#include "platform/db/cluster.h"

#include <QRandomGenerator>

namespace db {

bool createRole(Session& session, const QString& name, const QByteArray& options)
{
    if (!session.query("select from pg_roles where rolname = :name", {{"name", name}}).isEmpty())
        return false;
    try {
        Transaction step(session);
        session.exec("create role :name " + options, {{"name", Name(name)}});
        step.commit();
    } catch (const Error& error) {
        if (error.isDuplicate()) return false; // another installation on this server was faster
        throw;
    }
    return true;
}

// Asked of pg_has_role, a superuser would be a member of everything.
static bool isMember(Session& session, const QString& login, const char* group)
{
    return !session
                .query("select from pg_auth_members m join pg_roles r on r.oid = m.member "
                       "where rolname = :login and not rolsuper and pg_get_userbyid(roleid) = :group",
                       {{"login", login}, {"group", group}})
                .isEmpty();
}

bool createLogin(Session& session, const QString& name, const char* group)
{
    if (createRole(session, name, "login in role " + QByteArray(group))) return true;
    if (!isMember(session, name, group))
        throw Error("the server has a login " + name + " that is not of this program");
    return false;
}

// The login that every PC has in its settings. Older installations gave it the rights of a tenant, and showed
// each PC what the others' statements say, such as the passwords of tills.
void createDirectoryLogin(Session& session)
{
    createRole(session, visitor, "nologin");
    if (isMember(session, "directory", program)) {
        session.exec("revoke :program from directory", {{"program", Name(program)}});
        session.exec("grant :visitor to directory", {{"visitor", Name(visitor)}});
    }
    createLogin(session, "directory", visitor);
    if (session
            .query("select from pg_db_role_setting where setrole = 'directory'::regrole and setdatabase = 0 "
                   "and 'track_activities=off' = any (setconfig)")
            .isEmpty())
        session.script(hideStatements);
}

QString renewPassword(Session& session, const QString& login)
{
    quint32 bytes[6];
    QRandomGenerator::system()->fillRange(bytes);
    const QString password =
        QString::fromLatin1(QByteArray(reinterpret_cast<char*>(bytes), sizeof bytes).toBase64());
    session.changePassword(login, password);
    return password;
}

QString otherDatabaseOf(Session& session, const QString& role)
{
    return session.value(R"(
        select min(d.datname::text)
        from pg_shdepend s join pg_database d on d.oid = s.dbid join pg_roles r on r.oid = s.refobjid
        where r.rolname = :role and d.datname <> current_database())",
                         {{"role", role}});
}

QString createTenantLogin(Session& session, const QString& tenant)
{
    if (!createLogin(session, tenant)) {
        if (tenant.endsWith("_link"))
            throw Error("the login " + tenant + " is that of another server's tenants");
        if (isPrivate(session)) return {};
        if (const QString other = otherDatabaseOf(session, tenant); !other.isEmpty())
            throw Error(
                QString("the database %1 has a tenant %2 already: give this one another name, or drop "
                        "that database")
                    .arg(other, tenant));
    }
    return renewPassword(session, tenant);
}

void endSessions(Session& session, const QString& login)
{
    session.query("select pg_terminate_backend(pid) from pg_stat_activity "
                  "where usename = :login or not has_database_privilege(usesysid, datid, 'connect')",
                  {{"login", login}});
}

void resetSettings(Session& session, const QString& login)
{
    session.exec("alter role :login reset all", {{"login", Name(login)}});
    for (const Row row : session.query(R"(
            select datname from pg_db_role_setting join pg_database d on d.oid = setdatabase
            join pg_roles r on r.oid = setrole where rolname = :login)",
                                       {{"login", login}}))
        session.exec("alter role :login in database :name reset all",
                     {{"login", Name(login)}, {"name", Name(row.text("datname"))}});
}

} // namespace db
