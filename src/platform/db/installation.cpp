#include "platform/db/installation.h"

#include "platform/db/cluster.h"
#include "platform/db/logins.h"
#include "platform/folders.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDir>

namespace db {

namespace {

// Of two programs that change the rights to a database at once, one would fail.
constexpr auto takeTurnWithRights = "select from pg_database where datname = 'template0' for update";

// A temporary table or function could slip its code to a routine that has the owner's rights. A copy or a
// restored dump of a database allows them again.
void forbidTemporaryObjects(Session& session)
{
    Transaction transaction(session);
    session.query(takeTurnWithRights);
    if (session.value("select has_database_privilege('public', current_database(), 'temporary')") == "t")
        session.exec("revoke temporary on database :name from public",
                     {{"name", Name(session.value("select current_database()"))}});
    transaction.commit();
}

// With a single byte at the end of a large object a login would make a dump endless, and with a lock on
// pg_settings it would stop it.
void guardBackup(Session& session)
{
    session.script(
        "revoke execute on function lo_creat(integer), lo_create(oid), lo_from_bytea(oid, bytea) "
        "from public; revoke update on pg_settings from public; "
        "select lo_unlink(l.oid) from pg_largeobject_metadata l join pg_roles r on r.oid = lomowner "
        "where not rolsuper");
}

// What a login leaves in these databases is in no dump, and stops its restore, which drops the logins.
void closeSharedDatabases(Session& session)
{
    Transaction transaction(session);
    session.query(takeTurnWithRights);
    for (const Row row :
         session.query("select datname from pg_database where datname in ('postgres', 'template1') "
                       "and has_database_privilege('public', oid, 'connect')"))
        session.exec("revoke connect on database :name from public", {{"name", Name(row.text("datname"))}});
    transaction.commit();
    endSessions(session);
}

void giveSettings(Session& session, const QString& database, const QString& timeZone)
{
    for (const auto& [setting, value] : plannerSettings)
        session.exec("alter database :name set " + QByteArray(setting) + " = '" + value + '\'',
                     {{"name", Name(database)}});
    if (!timeZone.isEmpty())
        session.exec("alter database :name set timezone to :zone",
                     {{"name", Name(database)}, {"zone", Name(timeZone)}});
}

// Neither a copy nor a restored dump has the settings of its database: its days would begin at another hour.
// The routines remember the time zone, unless an upgrade has made them anew on a server that had none.
// A private server has its settings from its start.
bool restoreSettings(Session& session, const QString& database)
{
    const QString settings = session.value(
        "select array_to_string(setconfig, ' ') from pg_db_role_setting "
        "where setrole = 0 and setdatabase = (select oid from pg_database where datname = :name)",
        {{"name", database}});
    if (isPrivate(session) || settings.contains("jit=")) return false;
    QString timeZone;
    if (!settings.contains("TimeZone="))
        timeZone = session.value(R"(
            select split_part(setting, '=', 2) from pg_proc, unnest(proconfig) setting
            where setting ^@ 'TimeZone=' and setting !~ 'UTC$' and proowner = :owner::text::regrole limit 1)",
                                 {{"owner", owner}});
    giveSettings(session, database, timeZone);
    return true;
}

// Says whose rows stop an upgrade.
template<class Work>
void naming(const QString& schema, const Work& work)
{
    try {
        work();
    } catch (const Error& error) {
        throw Error(schema + ": " + error.message(), error.state());
    }
}

// Jobs and upgrades take turns by the lock on a row: an advisory lock could be held by any login.
constexpr auto takeTurn = "select from public.installed_files for update";

void becomeOwner(Session& session)
{
    session.exec("set local role :owner", {{"owner", Name(owner)}});
}

void enter(Session& session, const QString& schema)
{
    session.exec("set local search_path to :schema, public, pg_temp", {{"schema", Name(schema)}});
}

bool hasSchema(Session& session, const QString& schema)
{
    return !session.query("select from pg_namespace where nspname = :name", {{"name", schema}}).isEmpty();
}

// What runs once in every schema, and the name under which that is noted.
QList<std::pair<QString, QString>> onceOnly(const QStringList& changes, const QStringList& seeds)
{
    QList<std::pair<QString, QString>> scripts;
    for (const QString& script : changes)
        scripts.append({script, QFileInfo(script).completeBaseName()});
    for (const QString& script : seeds)
        scripts.append({script, "seed " + QFileInfo(script).completeBaseName()});
    return scripts;
}

// The folder with the files of a schema.
QString folderOf(const QString& schema)
{
    return schema == "directory" || schema == "message" || schema == "public" ? schema : QString("tenant");
}

// Whether a tenant may write the tables that come next. Its views it only reads: a lock on one would pass on,
// with the owner's rights, to what all tenants need.
void letWrite(Session& session, const QString& schema, bool isAllowed)
{
    if (folderOf(schema) == "tenant")
        session.exec(isAllowed
                         ? "alter default privileges in schema :schema grant insert, update, delete on "
                           "tables to :schema"
                         : "alter default privileges in schema :schema revoke insert, update, delete on "
                           "tables from :schema",
                     {{"schema", Name(schema)}});
}

// Where the program finds the tenant after a login. Without an address it lies in the directory's database.
void registerTenant(Session& session, const QString& tenant, const QString& password,
                    const Server& place = {})
{
    session.exec(R"(
        insert into directory.ecm_nameserver
            (server_idx, server_ip, server_port, server_sid, server_id, server_pwd, server_state,
             server_franchise_or_stand, server_use_yn)
        select :tenant, :host, :port, :database, :tenant, :password, '1', option_cd, 'Y'
        from directory.system_option_list where option_type = 'POS_DIVISION' and option_nm1 = 'SERVICE' limit 1)",
                 {{"tenant", tenant},
                  {"host", place.host},
                  {"port", place.host.isEmpty() ? QString() : QString::number(place.port)},
                  {"database", place.database},
                  {"password", password}});
    session.exec(
        "insert into directory.ecm_nameserver_ext (server_idx) values (:tenant) on conflict do nothing",
        {{"tenant", tenant}});
}

// Programs compare their own version with it.
void noteRelease(Session& session)
{
    session.exec(R"(
        insert into directory.erp_update (gubun, version) values ('2', :version)
        on conflict (gubun) do update set version = excluded.version)",
                 {{"version", ODU_VERSION}});
    session.exec(R"(
        insert into directory.ess_upgrade (upgrade_type, upgrade_version, upgrade_create_date)
        values ('2', :version, sysdate()) on conflict do nothing)",
                 {{"version", ODU_VERSION}});
}

} // namespace

Installation::Installation(const Server& server, const QString& files) : server_(server), files_(files) {}

QString Installation::defaultFiles()
{
    return isInBuildFolder() ? QStringLiteral(ODU_SOURCE_DIR "/database")
                             : QCoreApplication::applicationDirPath() + "/database";
}

void Installation::open(Session& session, const QString& database) const
{
    Server server = server_;
    server.database = database;
    session.open(server);
    // Passwords travel as parameters. What an administrator sets for all sessions must not stop this one.
    session.script("set statement_timeout = 0; set log_parameter_max_length = 0; set search_path to public; "
                   "select set_config(name, '0', false) from pg_settings where name in "
                   "('lock_timeout', 'transaction_timeout', 'idle_in_transaction_session_timeout')");
}

bool Installation::exists(const QString& database) const
{
    Session session;
    session.open(server_);
    return !session.query("select from pg_database where datname = :name", {{"name", database}}).isEmpty();
}

void Installation::build(const QString& database, const std::function<void(Session&)>& content)
{
    Session admin;
    admin.open(server_);
    createRole(admin, owner, "nologin");
    createRole(admin, program, "nologin");
    closeSharedDatabases(admin);
    const QString unfinished = database + "_unfinished";
    admin.exec("drop database if exists :name", {{"name", Name(unfinished)}});
    admin.exec("create database :name owner :owner template template0 encoding 'UTF8' locale 'C.UTF-8'",
               {{"name", Name(unfinished)}, {"owner", Name(owner)}});
    try {
        giveSettings(admin, unfinished, timeZone);
        Session session;
        open(session, unfinished);
        forbidTemporaryObjects(session);
        Transaction transaction(session);
        guardBackup(session);
        session.script("create extension pgcrypto");
        content(session);
        transaction.commit();
    } catch (const Error&) {
        admin.exec("drop database :name with (force)", {{"name", Name(unfinished)}});
        throw;
    }
    admin.exec("alter database :old rename to :new", {{"old", Name(unfinished)}, {"new", Name(database)}});
}

bool Installation::create(const QString& database, const QString& tenant, const std::optional<Demo>& demo)
{
    if (exists(database)) return false;
    build(database, [&](Session& session) {
        createDirectoryLogin(session);
        const QString password = createTenantLogin(session, tenant);
        if (askDirectoryPassword && !isPrivate(session) && otherDatabaseOf(session, visitor).isEmpty())
            session.changePassword("directory", askDirectoryPassword());
        becomeOwner(session);
        run(session, "public/changes.sql");
        const QStringList schemas{"directory", "message", tenant};
        for (const QString& schema : schemas)
            createSchema(session, schema);
        createRoutines(session, "public");
        for (const QString& schema : schemas)
            createRoutines(session, schema);
        run(session, "public/rights.sql");
        registerTenant(session, tenant, password);
        noteRelease(session);
        noteFiles(session);
        if (demo) addDemo(session, tenant, *demo);
    });
    return true;
}

bool Installation::addTenant(const QString& database, const QString& tenant)
{
    Session session;
    open(session, database);
    if (hasSchema(session, tenant)) return false;
    Transaction transaction(session);
    const QString password = createTenantLogin(session, tenant);
    becomeOwner(session);
    createSchema(session, tenant);
    createRoutines(session, tenant);
    registerTenant(session, tenant, password);
    transaction.commit();
    return true;
}

bool Installation::addRemoteTenant(const QString& database, const QString& tenant, const Server& directory)
{
    Session home;
    Installation(directory).open(home, directory.database);
    const QString link = database + "_link";
    const auto connect = [&](Session& session) {
        session.query("select set_config('link.' || key, value, true) from unnest(:keys::text[], "
                      ":values::text[]) "
                      "as setting (key, value)",
                      {{"keys", QStringList{"host", "port", "database", "user", "password"}},
                       {"values", QStringList{directory.host, QString::number(directory.port),
                                              directory.database, link, renewPassword(home, link)}}});
        run(session, "remote/link.sql");
        // It has this right anyway, but another installation on this server now sees whose it is.
        home.exec("grant usage on schema directory to :link", {{"link", Name(link)}});
    };
    if (!exists(database)) {
        timeZone = home.value("show timezone");
        // The directory tells databases apart by this login alone. One that no other place uses is left of a
        // command that was ended, or of a database that is lost.
        if (!createLogin(home, link) &&
            (!otherDatabaseOf(home, link).isEmpty() ||
             !home.query("select from directory.ecm_nameserver where server_sid = :database "
                         "and (server_ip, server_port) <> (:host, :port)",
                         {{"database", database}, {"host", server_.host}, {"port", server_.port}})
                  .isEmpty()))
            throw Error(
                QString("another database is linked as %1: the name %2 is taken").arg(link, database));
        build(database, [&](Session& session) {
            session.script("create extension postgres_fdw");
            connect(session);
            run(session, "remote/patience.sql");
            becomeOwner(session);
            run(session, "public/changes.sql");
            createRoutines(session, "public");
            importDirectory(session);
            noteFiles(session);
        });
    }

    Session session;
    open(session, database);
    // The tenants of another one would get new passwords. A restored dump has other options first.
    const QString found = session.value(
        "select string_agg(option, ' ' order by option) from pg_foreign_server, unnest(srvoptions) option "
        "where srvname = 'directory' and option ~ '^(dbname|host|port)='");
    if (found != QString("dbname=%3 host=%1 port=%2")
                     .arg(directory.host, QString::number(directory.port), directory.database))
        throw Error(QString("the database %1 belongs to another directory: %2").arg(database, found));
    // A restored directory may have lost the tenant, and the link too.
    const bool isThere = hasSchema(session, tenant);
    if (isThere &&
        !home.query("select from directory.ecm_nameserver where server_id = :tenant", {{"tenant", tenant}})
             .isEmpty())
        return false;
    Transaction registration(home), transaction(session);
    if (createLogin(home, link)) connect(session);
    const QString password = createTenantLogin(session, tenant);
    becomeOwner(session);
    if (!isThere) {
        createSchema(session, tenant);
        createRoutines(session, tenant);
    }
    session.exec("grant connect on database :database to :tenant",
                 {{"database", Name(database)}, {"tenant", Name(tenant)}});
    Server place = server_;
    place.database = database;
    // It is known already when its database was lost.
    home.exec("delete from directory.ecm_nameserver "
              "where (server_idx, server_ip, server_port, server_sid) = (:tenant, :host, :port, :database)",
              {{"tenant", tenant}, {"host", place.host}, {"port", place.port}, {"database", database}});
    registerTenant(home, tenant, password, place);
    transaction.commit(); // first, as one that is known is not added again
    registration.commit();
    return true;
}

bool Installation::addFranchise(const QString& database, const QString& tenant, const QString& name,
                                const QString& login, const std::function<QString()>& password)
{
    const Params place{{"tenant", tenant}, {"login", login}};
    return call(database, "select directory.is_free_login(:tenant, :login)", place) &&
           call(database, "select directory.add_franchise(:tenant, :name, :login, :password)",
                place + Params{{"name", name}, {"password", password()}});
}

bool Installation::addBrand(const QString& database, const QString& name, const QString& login)
{
    return call(database, "select directory.add_brand(:name, :login)", {{"name", name}, {"login", login}});
}

bool Installation::addStore(const QString& database, const QString& name, const QString& login,
                            const QString& brand)
{
    return call(database, "select directory.add_store(:name, :login, :brand)",
                {{"name", name}, {"login", login}, {"brand", brand}});
}

bool Installation::call(const QString& database, const QByteArray& routine, const Params& params) const
{
    Session session;
    open(session, database);
    Transaction transaction(session);
    becomeOwner(session);
    const bool answer = session.value(routine, params) == "t";
    transaction.commit();
    return answer;
}

QStringList Installation::upgrade(const QString& database)
{
    Session session;
    open(session, database);
    closeSharedDatabases(session);
    forbidTemporaryObjects(session);
    Transaction restoring(session);
    session.query(takeTurnWithRights);
    // A copy belongs to whoever made it.
    session.exec("alter database :name owner to :owner", {{"name", Name(database)}, {"owner", Name(owner)}});
    const bool isRestored = restoreSettings(session, database);
    restoring.commit();
    if (isRestored) open(session, database);
    // A tenants' server follows its directory, which may have changed since.
    const bool hasDirectory =
        !session.query("select from public.schema_change where schema_name = 'directory'").isEmpty();
    const auto isUpToDate = [&] {
        return hasDirectory && session.value("select digest from public.installed_files") == digest();
    };
    if (isUpToDate()) {
        noteRelease(session); // it may have changed the program alone
        return {};
    }
    Transaction transaction(session);
    session.query(takeTurn);
    if (isUpToDate()) return {}; // since another program has just done it, and works there by now
    guardBackup(session);
    if (hasDirectory)
        createDirectoryLogin(session);
    else
        run(session, "remote/patience.sql");
    session.script("set local deadlock_timeout = '1ms'"); // the upgrade gives way, not who is saving
    becomeOwner(session);
    run(session, "public/drop_routines.sql");
    if (!hasDirectory) importDirectory(session); // changes read it too
    QStringList schemas, applied;
    for (const Row row : session.query("select schema_name from schema_change "
                                       "join pg_namespace on nspname = schema_name where change = 'created' "
                                       "order by schema_name not in ('directory', 'message'), schema_name"))
        schemas += row.text("schema_name");
    for (const QString& schema : schemas) {
        enter(session, schema);
        letWrite(session, schema, true);
        for (const auto& [script, change] :
             onceOnly(scripts("changes/" + folderOf(schema)), scripts("seed/" + folderOf(schema)))) {
            if (session.exec(
                    "insert into public.schema_change values (:schema, :change) on conflict do nothing",
                    {{"schema", schema}, {"change", change}}) == 0)
                continue;
            naming(schema, [&] { run(session, script); });
            applied += schema + ' ' + change;
        }
        letWrite(session, schema, false);
    }
    createRoutines(session, "public");
    if (hasDirectory) noteRelease(session);
    QStringList order;
    for (const QString& schema : schemas)
        naming(schema, [&] {
            if (folderOf(schema) != "tenant")
                createRoutines(session, schema);
            else if (order.isEmpty())
                order = createRoutines(session, schema);
            else
                createRoutinesInOrder(session, schema, order);
        });
    if (hasDirectory) run(session, "public/rights.sql");
    noteFiles(session);
    // What was gathered before rights.sql forbade it. Only a superuser can drop it.
    session.script("reset role; delete from pg_statistic using pg_attribute "
                   "where (attrelid, attnum) = (starelid, staattnum) and attstattarget = 0");
    transaction.commit();
    endSessions(session);
    return applied;
}

QStringList Installation::runJobs(const QString& database, const Work& further)
{
    Session turn, session;
    std::optional<Transaction> held;
    const auto take = [&](const QByteArray& patience) {
        held.reset();
        open(turn, database);
        // None is broken off, as those of a large chain can take minutes. But after half a minute in one
        // schema the server ends this connection, and the next run does the others.
        turn.script("set idle_in_transaction_session_timeout = '30s'");
        held.emplace(turn);
        turn.query(takeTurn + patience);
    };
    const auto hold = [&] {
        if (!turn.isAlive()) take({});
    };
    try {
        take(" nowait");
    } catch (const Error& error) {
        if (error.state() == "55P03") return {};
        throw;
    }
    open(session, database);
    QStringList failures;
    // A dump that is being restored gives a schema its default privileges last.
    for (const Row place : session.query(R"(
            select nspname, concat('jobs of ', oid) as work from pg_namespace n
            where exists (select from pg_default_acl where defaclnamespace = n.oid) order by nspname)")) {
        const QString schema = place.text("nspname");
        hold();
        turn.query("select"); // the time begins anew
        // Passes over where another run is still busy. One tenant's open transaction must not hold up others.
        if (session.exec(R"(
                select set_config('application_name', :work, false), set_config('lock_timeout', '3s', false)
                where not exists (select from pg_stat_activity
                                  where (datname, usename, application_name) = (current_database(), session_user, :work)))",
                         {{"work", place.text("work")}}) == 0)
            continue;
        for (const Row job : session.query(R"(
                select proname from pg_proc
                where proname ^@ 'job_' and prokind = 'p' and pronargs = 0 and proowner = :owner::text::regrole
                  and pronamespace in ('public'::regnamespace, quote_ident(:schema)::regnamespace)
                order by proname)",
                                           {{"owner", owner}, {"schema", schema}})) {
            hold();
            try {
                Transaction transaction(session);
                becomeOwner(session);
                enter(session, schema);
                session.exec("call :job()", {{"job", Name(job.text("proname"))}});
                transaction.commit();
            } catch (const ConnectionLost&) {
                throw;
            } catch (const std::exception& error) { // also when its message is too long for the memory
                const QByteArray start(error.what(), qstrnlen(error.what(), 1000));
                failures += QString("%1.%2: %3").arg(schema, job.text("proname"), start.simplified());
            }
        }
        hold();
        if (further) failures += further(session, schema);
    }
    return failures;
}

void Installation::changeDirectoryPassword(const QString& password)
{
    Session session;
    session.open(server_);
    endSessions(session, "directory");
    Transaction transaction(session);
    session.changePassword("directory", password);
    resetSettings(session, "directory");
    session.script(hideStatements);
    transaction.commit();
    endSessions(session, "directory");
}

void Installation::renewTenantPassword(const QString& tenant, const Server& directory)
{
    Session home, session;
    Installation(directory).open(home, directory.database);
    session.open(server_);
    if (home.query("select from directory.ecm_nameserver where server_id = :tenant", {{"tenant", tenant}})
            .isEmpty())
        throw Error("there is no tenant " + tenant);
    endSessions(session, tenant);
    Transaction registration(home), transaction(session);
    resetSettings(session, tenant);
    home.exec("update directory.ecm_nameserver set server_pwd = :password where server_id = :tenant",
              {{"password", renewPassword(session, tenant)}, {"tenant", tenant}});
    transaction.commit();
    registration.commit();
    endSessions(session, tenant);
}

void Installation::createSchema(Session& session, const QString& schema)
{
    const QString folder = folderOf(schema);
    const Params name{{"schema", Name(schema)}};
    session.exec("create schema :schema", name);
    if (folder == "tenant") // its login has the same name
        for (const char* grant :
             {"grant usage on schema :schema to :schema",
              "alter default privileges in schema :schema grant select on tables to :schema",
              "alter default privileges in schema :schema grant usage on sequences to :schema"})
            session.exec(grant, name);
    enter(session, schema);
    letWrite(session, schema, true);
    for (const QString& script : scripts(folder))
        run(session, script);
    letWrite(session, schema, false);
    for (const QString& script : scripts("seed/" + folder))
        run(session, script);
    // The files hold the current structure, so the changes that led to it are done.
    QStringList changes{"created"};
    for (const auto& [script, change] : onceOnly(scripts("changes/" + folder), scripts("seed/" + folder)))
        changes += change;
    session.exec("insert into public.schema_change select :schema, unnest(:changes::text[])",
                 {{"schema", schema}, {"changes", changes}});
}

// Routines remember the search path of their creation, and so work on the tables of their own schema. A file
// that needs another one waits for it. Returns the order that was found. The server catches the errors, as
// its log holds all that reach this program.
QStringList Installation::createRoutines(Session& session, const QString& schema)
{
    enter(session, schema);
    QStringList order;
    QStringList waiting = scriptsBelow(folderOf(schema) + "/routines");
    while (!waiting.isEmpty()) {
        QStringList later;
        for (const QString& script : waiting) {
            run(session, script, "set local routines.missing = ''; do $all$ begin execute $routines$",
                "$routines$; exception when undefined_function or undefined_table or undefined_object then "
                "perform set_config('routines.missing', sqlerrm, true); end $all$");
            const QString missing = session.value("show routines.missing");
            (missing.isEmpty() ? order : later) += script;
            if (later.size() == waiting.size()) throw Error(script + ": " + missing);
        }
        waiting = later;
    }
    return order;
}

// As one statement: at the end of each the server looks through all locks, and an upgrade of hundreds of
// tenants holds hundreds of thousands.
void Installation::createRoutinesInOrder(Session& session, const QString& schema, const QStringList& order)
{
    enter(session, schema);
    QByteArray text;
    for (const QString& script : order)
        text += read(script) + '\n';
    session.script("do $all$ begin execute $routines$" + text + "$routines$; end $all$");
}

// The directory and the message service of another server, as foreign tables and functions that call theirs.
void Installation::importDirectory(Session& session)
{
    run(session, "remote/import.sql");
}

void Installation::addDemo(Session& session, const QString& tenant, const Demo& demo)
{
    enter(session, tenant);
    session.query("select set_config('demo.today', :today, true), set_config('demo.stores', :stores, true), "
                  "set_config('demo.days', :days, true), set_config('demo.bills', :bills, true)",
                  {{"today", demo.today},
                   {"stores", QString::number(demo.stores)},
                   {"days", QString::number(demo.days)},
                   {"bills", QString::number(demo.bills)}});
    for (const QString& script : scripts("demo") + scriptsBelow("demo/rooms"))
        run(session, script);
}

QString Installation::digest() const
{
    QCryptographicHash hash(QCryptographicHash::Sha1);
    for (const char* folder : {"public", "directory", "message", "tenant", "remote", "changes", "seed"})
        for (const QString& script : scriptsBelow(folder))
            hash.addData(read(script));
    return QString::fromLatin1(hash.result().toHex());
}

void Installation::noteFiles(Session& session)
{
    // Who waits for its turn gets the lock of a row that is changed, not of one that is replaced.
    session.exec(
        "merge into public.installed_files using (select) f on true "
        "when matched then update set digest = :digest when not matched then insert values (:digest)",
        {{"digest", digest()}});
}

// Numbered files come in the order of their numbers.
QStringList Installation::scripts(const QString& folder) const
{
    QStringList names = QDir(files_ + u'/' + folder).entryList({"*.sql"}, QDir::Files, QDir::Name);
    std::ranges::stable_sort(names, {},
                             [](const QString& name) { return name.section(u'_', 0, 0).toLongLong(); });
    for (QString& name : names)
        name.prepend(folder + u'/');
    return names;
}

QStringList Installation::scriptsBelow(const QString& folder) const
{
    QStringList names = scripts(folder);
    for (const QString& inner :
         QDir(files_ + u'/' + folder).entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name))
        names += scriptsBelow(folder + u'/' + inner);
    return names;
}

QByteArray Installation::read(const QString& script) const
{
    QFile file(files_ + u'/' + script);
    if (!file.open(QFile::ReadOnly)) throw Error("can't read " + file.fileName());
    return file.readAll();
}

void Installation::run(Session& session, const QString& script, const char* before, const char* after) const
{
    try {
        session.script(before + read(script) + after);
    } catch (const Error& error) {
        throw Error(script + ": " + error.message(), error.state());
    }
}

} // namespace db
