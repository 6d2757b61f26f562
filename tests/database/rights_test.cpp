#include "platform/db/installation.h"
#include "support/database.h"

#include <gtest/gtest.h>
#include <QElapsedTimer>

// Beside the demo chain another tenant with the franchise FX, its brand BX, store SX and user UX.
class Rights : public testing::Test {
  protected:
    struct Tenants {
        Tenants()
        {
            db::Installation(test::server("postgres")).addTenant(database.server().database, "another");
            database.owner()->script(R"(
                set search_path to tenant, directory, message, public;
                update ecm_nameserver set server_pwd = 'key of ' || server_idx;
                insert into ecm_franchise (franchise_idx, brand_nameserver) values ('FX', 'another');
                insert into ecm_brand (brand_idx, franchise_idx) values ('BX', 'FX');
                insert into ecm_store_info (store_idx, brand_idx, biz_no, corp_no)
                values ('SX', 'BX', '9999999999', '8001011999999');
                insert into edm_store_erp (erp_idx, erp_store_idx) values ('EX', 'SX');
                insert into erp_user (us_idx, franchise_idx, us_code, us_pass, us_fran_or_store, us_use_yn)
                values ('UX', 'FX', 'OTHER', 'Readable', '1', 'Y'))");
        }
        const test::Database database;
    };

    explicit Rights(std::shared_ptr<const Tenants> tenants = std::make_shared<Tenants>())
        : tenants_(std::move(tenants))
    {
        maker->script("set search_path to tenant, directory, message, public");
    }
    std::unique_ptr<db::Session> open(const QString& login) const
    {
        db::Server server = database.server();
        server.user = login;
        server.searchPath = QStringList{login, "directory", "message", "public"};
        auto session = std::make_unique<db::Session>();
        session->open(server);
        return session;
    }
    // The rows that it reached; none when it lacks the right.
    static qint64 reach(db::Session& session, const QByteArray& statement)
    {
        try {
            const db::Rows rows = session.query(statement);
            return statement.startsWith("select") ? rows.size() : rows.changed();
        } catch (const db::Error& error) {
            EXPECT_EQ(error.state(), "42501") << error.what();
            return 0;
        }
    }

  private:
    const std::shared_ptr<const Tenants> tenants_;

  protected:
    const test::Database& database = tenants_->database;
    const std::unique_ptr<db::Session> maker = database.owner();
};

// These share a database where several logins work, and nothing is taken back: they write nothing, or what no
// other of them looks at.
class Limits : public Rights {
  protected:
    Limits() : Rights(tenants()) {}

  private:
    static const std::shared_ptr<const Tenants>& tenants()
    {
        static const auto tenants = std::make_shared<const Tenants>();
        return tenants;
    }
};

TEST_F(Rights, ATenantReachesItsOwnRowsAndNoOthers)
{
    maker->script(R"(
        insert into esv_cust_smart_phone_info (sms_franchise_idx) values ('FX');
        insert into esv_claim_manager (claim_idx, fsv_code_idx, fsv_gubun, fsv_to_code_idx) values ('CM', 'maker', 'V', 'FX');
        insert into msg_smsinfo (smsinfo_idx, top_lev_idx) values ('X', 'FX');
        insert into msg_auto_option_detail (msg_a_o_detail_idx, msg_top_lev_idx, ma_franchise_idx) values ('X', 'FX', 'FX');
        insert into kakao_al_pos (pos_idx, store_idx) values ('X', 'SX');
        insert into msg_tarncash_change_log (mex_idx, mex_franchise_idx) values ('X', 'FX');
        insert into msg_payment_lgd (top_lev_idx) values ('FX');
        insert into sc_tran (tr_etc5, tr_senddate, tr_rsltstat) values ('FX', '2020-03-01', '06'), ('FX', '-infinity', '06');
        insert into mms_msg (etc3, reqdate, rslt) values ('FX', '2020-02-01', '1000'), ('FX', 'infinity', '1000');
        create table message.sc_log_201912 (like sc_log_yyyymm); -- the agent's own
        set role darevodu_owner;
        call job_message_logs();
        insert into kakao_log_202003 (msgkey) values ('X');
        insert into send_cost_info_kakao (msgkey, user_idx) values ('X', 'UX'))");
    const auto owner = open("another"), stranger = open("tenant");
    for (const char* statement : {
             "update ecm_franchise set franchise_nm = 'x' where franchise_idx = 'FX'",
             "update ecm_brand set brand_nm = 'x' where brand_idx = 'BX'",
             "update ecm_store_info set store_nm = 'x' where store_idx = 'SX'",
             "select corp_no from ecm_store_info where store_idx = 'SX'",
             "select corp_no from store_scope('UX')",
             "select where is_password('UX', 'readable')",
             "update edm_store_erp set yeosinhando = 1 where erp_store_idx = 'SX'",
             "update erp_user set us_pass = password_hash('x') where us_idx = 'UX'",
             "insert into erp_user (franchise_idx) values ('FX')",
             "insert into erp_user_info (us_idx) values ('UX')",
             "insert into edm_login (login_idx, employee_idx) values ('X', 'UX')",
             "update edm_login set logout_date = sysdate() where login_idx = 'X'",
             "insert into elg_demon_log (user_index) values ('FX')",
             "insert into erp_store_consent_list (fsv_idx) values ('SX')",
             "update erp_store_consent_list set check_count = check_count + 1 where fsv_idx = 'SX'",
             "insert into edm_ksanp (franchise_idx) values ('FX')",
             "select ksanp_compno from edm_ksanp where franchise_idx = 'FX'",
             "insert into edm_store_duzon (dzn_store_idx) values ('SX')",
             "insert into edm_store_duzon_iu (dzn_store_idx) values ('SX')",
             "insert into edm_duzon_icubu_payment (franchise_idx) values ('FX')",
             "select dzn_password from edm_store_duzon where dzn_store_idx = 'SX'",
             "select dzn_password from edm_store_duzon_iu where dzn_store_idx = 'SX'",
             "select dzn_password from edm_duzon_icubu_payment where franchise_idx = 'FX'",
             "insert into esv_claim_manager (claim_idx, fsv_code_idx, fsv_gubun, fsv_to_code_idx, "
             "fsv_to_gubun) "
             "values ('CX', 'FX', 'F', '타른홀트코드', 'V')",
             "insert into esv_claim_list (claimlist_idx, claim_idx, fsv_code_idx, fsv_gubun) values ('X', "
             "'CM', 'FX', 'F')",
             "update esv_claim_manager set sub_title_count = 1 where claim_idx = 'CM'",
             "insert into esv_claim_manager_temp (claim_idx) values ('CX')",
             "delete from esv_claim_manager_temp",
             "update esv_cust_smart_phone_info set sms_send_yn = 'N' where sms_franchise_idx = 'FX'",
             "update msg_smsinfo set callback_no = '1' where top_lev_idx = 'FX'",
             "insert into msg_emoticon (emo_idx, top_lev_idx) values ('X', 'FX')",
             "delete from msg_emoticon where emo_idx = 'X'",
             "insert into msg_mms_contents (mms_idx, top_lev_idx, file_name) "
             "select key, 'FX', key || '-UX-사진.JPG' from directory.sql_get_seq('MM', 'MMSCONTENTS', 4) key",
             "update msg_auto_option_detail set ma_use_yn = 'Y' where msg_top_lev_idx = 'FX'",
             "update msg_auto_option_detail set ma_brand_idx = 'BX', ma_store_idx = 'SX'",
             "insert into send_new_temp (send_user_idx) values ('UX')",
             "select from send_new_temp where send_user_idx = 'UX'",
             "delete from send_new_temp where send_user_idx = 'UX'",
             "update kakao_al_pos set pay_user_idx = 'UX' where pos_idx = 'X'",
             "select from admit_within_group('UX') where server_pwd is not null",
             "select from sc_tran where tr_etc5 = 'FX'",
             "select from mms_msg where etc3 = 'FX'",
             "select from sc_log_202003",
             "select from mms_log_202002",
             "select from kakao_log_202003",
             "select from send_cost_info_kakao where msgkey = 'X'",
             "select from msg_tarncash_change_log where mex_franchise_idx = 'FX'",
             "select from msg_payment_lgd where top_lev_idx = 'FX'",
         }) {
        EXPECT_EQ(reach(*stranger, statement), 0) << statement;
        EXPECT_EQ(reach(*owner, statement), 1) << statement;
    }
}

TEST_F(Limits, ACarriersAgentReachesTheMessagesOfAllTenants)
{
    const db::Transaction undone(*maker); // its role ends with it
    maker->script(R"(
        create role carrier;
        grant usage on schema message to carrier;
        grant select, insert, update on sc_tran to carrier;
        grant select, insert, update (rslt) on kakao_log_yyyymm to carrier;
        insert into sc_tran (tr_etc5, tr_senddate, tr_rsltstat) values ('FX', '2020-03-01', '06'), ('FX', '-infinity', '06');
        set role darevodu_owner;
        call job_message_logs();
        insert into kakao_log_202003 (msgkey) values ('X');
        set role carrier)");
    for (const char* statement :
         {"update sc_tran set tr_sendstat = '1' where tr_etc5 = 'FX'", "select from kakao_log_202003",
          "update kakao_log_202003 set rslt = '100'", "insert into kakao_log_202003 values ('Y')"})
        EXPECT_EQ(reach(*maker, statement), 1) << statement;
}

TEST_F(Limits, WhatNoLoginOfTheProgramMayDo)
{
    const auto tenant = open("tenant"), directory = open("directory");
    tenant->script("set standard_conforming_strings = off"); // changes what a pattern means
    for (const char* statement : {
             "select lo_create(0)", // with a byte at its end no backup would
             "select from pg_settings where name = 'jit' for update",
             "select us_pass from erp_user",
             "select us_jumin_no from erp_user",
             "select server_pwd from ecm_nameserver",
             "select server_pwd from admission",
             "select count(*) from another.erp_store_balju",
             "select from tenant.ecm_store_info_group where store_idx = 'SX' and corp_no::integer > 0",
             "select from tenant.store_order_sheet_line where store_idx = 'SX' and biz_no::integer > 0",
             "update ecm_nameserver set server_ip = 'elsewhere'",
             "update erp_update set update_info_path = 'elsewhere'",
             "update ecm_franchise set brand_nameserver = 'another'",
             "update erp_user set franchise_idx = 'FX'", // and then log in there
             "update erp_user set us_idx = 'taken' where us_code = 'HEAD'",
             "update ecm_store_info set store_idx = 'FX' where store_nm = '강남점'",
             "update tenant.ecm_franchise_group set franchise_nm = 'x'", // it would name its own members
             "update tenant.active_member set member = 'FX'",
             "insert into ecm_store_info (store_idx) values ('new')",
             "insert into message.sc_tran (tr_msg) values ('unpaid')",
             "delete from message.sc_tran",
             "select from tenant.home_franchise for update", // while all others wait
             "select add_brand('x', 'HEAD')",
             "update msg_smsinfo set tarncash = 1000000",
             "update msg_smsinfo set paid_cnt = 1000000",
             "update msg_smsinfo set event_use_cnt = 0",
             "update msg_lmsinfo set use_cnt = 0",
             "update msg_mmsinfo set use_cnt = 0",
             "insert into msg_tarncash_change_log (mex_idx, mex_franchise_idx) values ('X', 'F11062000001')",
             "call book_credits('SMS', 'F11062000001', 'I24010220001', bought => 1000)",
             "select convert_message_cash('FX', 'UX', 'SMS', 1, 'x', 'x', 20)",
             "select message.cancel_reserved_messages('SMS', 'FX', 'UX')",
             "select message.fn_new_combine_sms('FX', 'UX', 'batch', '15880000', 'F', 'x', null, 'Y', null)",
             "insert into msg_emoticon (emo_idx, top_lev_idx) values ('X', 'ALL')",
             "insert into msg_mms_contents (mms_idx, top_lev_idx, file_path, file_name) "
             "select key, 'F24010200001', '..', 'other/secret.jpg' from directory.sql_get_seq('MM', "
             "'MMSCONTENTS', 4) "
             "key",
             "insert into remote_call (place, name, arguments) values ('directory', 'log_in', '{HEAD,demo}')",
             "delete from erp_user",
             "delete from edm_login",
             "select has_password('UX', 'readable')",
             "update msg_smsinfo set user_type = 'F'",
             "update msg_auto_option_detail set ma_compare_view = 'x'",
             "update msg_auto_option_detail set ma_process = 'Y'",
             "update msg_auto_option_detail set ma_franchise_idx = 'FX'",
             "update msg_auto_option_detail set ma_brand_idx = 'BX'",
             "update msg_auto_option_detail set ma_store_idx = 'SX'",
             "update message.kakao_al_pos set master_idx = 'x'",
             "update message.kakao_al_pos set use_yn = 'Y'",
             "update message.kakao_al_pos set template_code = 'x'",
             "insert into esv_claim_manager (claim_idx, fsv_code_idx, fsv_gubun, fsv_to_code_idx, "
             "fsv_to_gubun) "
             "values ('X', 'F24010200001', 'V', '타른홀트코드', 'V')",
             "insert into esv_claim_manager (claim_idx, fsv_code_idx, fsv_gubun, fsv_to_code_idx, "
             "fsv_to_gubun) "
             "values ('X', 'F24010200001', 'F', 'FX', 'V')",
             "insert into esv_claim_list (claimlist_idx, claim_idx, fsv_code_idx, fsv_gubun) "
             "select 'X', min(claim_idx), 'F24010200001', 'V' from esv_claim_manager",
             "update esv_claim_list set fsv_gubun = 'V'",
             "select from installed_files for update",       // the turn of the jobs
             "insert into erp_user (us_idx, franchise_idx) " // the key of a coming user
             "select to_char(current_date, '\"I\"YYMMDD99999'), 'F24010200001'",
         })
        for (db::Session* login : {tenant.get(), directory.get()})
            EXPECT_EQ(reach(*login, statement), 0) << qPrintable(login->server().user) << ": " << statement;
}

TEST_F(Limits, NoTenantChangesItsTables)
{
    const auto tenant = open("tenant");
    // The last would drop the rules for rows, were not some tables granted by their columns alone.
    tenant->script("set client_min_messages = error");
    for (const char* statement :
         {"alter table erp_store_balju add x integer", "create table mine (x integer)",
          "drop function sysdate()", "drop owned by darevodu_program"})
        EXPECT_THROW(tenant->exec(statement), db::Error) << statement;
}

TEST_F(Limits, NewRowsTakeNoKeyThatIsStillToCome)
{
    EXPECT_EQ(maker->value(R"(
        select string_agg(conrelid::regclass::text, ' ') from pg_constraint
        where contype = 'p' and has_table_privilege('tenant', conrelid, 'insert')
          and connamespace in ('directory'::regnamespace, 'message'::regnamespace)
          and not exists (select from pg_policy where polrelid = conrelid and polcmd = 'a'
                                                  and pg_get_expr(polwithcheck, polrelid) ~ 'is_free_key'))"),
              "erp_user_info")
        << "whose keys are those of users";
}

// Also of what is added later.
TEST_F(Limits, TheLoginInTheSettingsOfEveryPcReadsAndWritesNothing)
{
    EXPECT_EQ(maker->value(R"(
        select string_agg(oid::regclass::text, ' ') from pg_class
        where relowner = 'darevodu_owner'::regrole and relkind in ('r', 'v')
          and has_any_column_privilege('directory', oid, 'select, insert, update'))"),
              "");
    EXPECT_EQ(reach(*open("directory"), "select admit_within_group('UX')"), 0);
}

// See "Who may do what" in database/README.md: errors, the server's work and its estimates tell what they
// look at.
TEST_F(Limits, NothingLooksAtAHiddenRowBeforeItsRule)
{
    const auto tenant = open("tenant");
    const db::Rows tables = maker->query(R"(
        select attrelid::regclass as name, min(attname) as field
        from pg_attribute join pg_policy on polrelid = attrelid and polcmd = 'r'
        where atttypid = 'text'::regtype and attstattarget = 0
        group by 1)");
    EXPECT_GT(tables.size(), 15);
    for (const db::Row table : tables) {
        const QString plan =
            tenant->value("explain (format yaml) select from " + table.text("name").toLatin1() + " where " +
                          table.text("field").toLatin1() + " = any ('{x}')");
        EXPECT_TRUE(plan.contains(" AND (" + table.text("field") + " = ANY ('{x}'::text[])))"))
            << qPrintable(plan);
    }

    // Keys have statistics, and what all tenants may know of each other.
    EXPECT_EQ(maker->value(R"(
        select string_agg(distinct attname, ' ')
        from pg_attribute join pg_policy on polrelid = attrelid and polcmd = 'r'
        where attnum > 0 and attstattarget is distinct from 0 and attname !~ '^pimaster_'
          and not exists (select from pg_index where indrelid = attrelid and attnum = any (indkey)))"),
              "delete_yn etc3 store_nm store_use tr_etc5");

    EXPECT_EQ(maker->value(R"(
        select string_agg(distinct v.oid::regclass || ' shows ' || attname, ', ')
        from pg_class v
        join pg_rewrite r on r.ev_class = v.oid
        join pg_depend d on (d.classid, d.objid, d.refclassid) = ('pg_rewrite'::regclass, r.oid, 'pg_class'::regclass)
        join pg_policy on polrelid = d.refobjid and polcmd = 'r'
        join pg_attribute on attrelid = d.refobjid and attnum = d.refobjsubid
        where v.relkind = 'v' and has_table_privilege('tenant', v.oid, 'select')
          and not coalesce(v.reloptions, '{}') @> '{security_invoker=true}'
          and attname not in ('store_idx', 'brand_idx', 'store_nm', 'mng_employee_idx') and attname !~ '^pimaster_')"),
              "");
}

// See "Routines with the owner's rights" in database/README.md.
TEST_F(Limits, RoutinesWithTheOwnersRightsTrustNoNameOfTheirCaller)
{
    const db::Rows routines = maker->query(R"(
        select oid::regprocedure as name,
               case when prosqlbody is null and not exists (select from unnest(proconfig) s where s ~ '^search_path=.*, pg_temp$')
                        then 'lacks `set search_path from current`'
                    when prorettype = 'trigger'::regtype
                        then (select 'may be attached by ' || min(login) from unnest('{tenant,another,directory}'::text[]) login
                              where has_function_privilege(login, oid, 'execute'))
                    when proargtypes::oid[] && '{regclass,regproc,regprocedure,regtype,anyelement,record}'::regtype[]::oid[]
                        then 'takes an object of its caller'
                    when prosqlbody is null and prosrc ~ '\\[dswmDSWMyY]'
                        then 'has a pattern whose meaning hangs on standard_conforming_strings'
                    when prosrc ~* '\m(from|join|into|update|table|call)\s+%(\d\$)?I(?!\.)'
                        then 'makes a name without its schema'
               end as fault
        from pg_proc where prosecdef)");
    EXPECT_GT(routines.size(), 20);
    for (const db::Row routine : routines)
        EXPECT_EQ(routine.text("fault"), "") << qPrintable(routine.text("name"));
}

// A view of a single table can be written, with the rights of its owner.
TEST_F(Limits, NoViewWritesWhatItsUserMayNot)
{
    EXPECT_EQ(maker->value(R"(
        select string_agg(distinct v.oid::regclass || ' writes ' || t.oid::regclass, ', ')
        from pg_class v
        join pg_rewrite r on r.ev_class = v.oid
        join pg_depend d on (d.classid, d.objid, d.refclassid) = ('pg_rewrite'::regclass, r.oid, 'pg_class'::regclass)
        join pg_class t on t.oid = d.refobjid
        where has_table_privilege('tenant', v.oid, 'update') and pg_relation_is_updatable(v.oid, false) <> 0
          and not coalesce(v.reloptions, '{}') @> '{security_invoker=true}'
          and not has_table_privilege('tenant', t.oid, 'update'))"),
              "");
}

// A copy of a database, like this one, allows temporary objects.
TEST_F(Limits, ArgumentsLeadNoRoutineAstray)
{
    const auto tenant = open("tenant");
    tenant->script(R"(
        create temp table msg_xinfo (like msg_smsinfo);
        create temp view mine as select '1' as opinion_type;
        create temp sequence "key_ERPCONSENT_5" start 2000000007;
        set timezone = '<+167>-167';
        grant all on msg_xinfo, mine, "key_ERPCONSENT_5" to public)");
    maker->exec("insert into msg_mms_contents (mms_idx, top_lev_idx, file_path, file_name) values "
                "('other', 'FX', '/mms', 'secret.jpg'), ('above', 'F24010200001', '/mms', '../secret.jpg'), "
                "('text', 'F24010200001', '/mms', 'secret.txt')");
    for (const auto& [statement, state] : std::initializer_list<std::pair<const char*, const char*>>{
             {"create trigger t instead of insert on mine for each row execute function "
              "give_unused_code('opinion_type')",
              "42501"},
             {"select cancel_reserved_messages('x', 'F24010200001', null)", "22023"},
             {"select fn_new_combine_sms('F24010200001', 'I24010220001', 'B', '15880000', 'F', 'x', "
              "'-infinity', 'Y', null)",
              "22023"},
             {"select fn_new_combine_sms('F24010200001', 'I24010220001', 'B', '15880000', 'F', 'x', "
              "'0044-03-15 BC', 'Y', null)",
              "22023"},
             {"select fn_new_combine_sms('F24010200001', 'I24010220001', 'B', '15880000', 'F', 'x', "
              "'10000-01-01', 'Y', null)",
              "22023"},
             {"select fn_new_combine_sms('F24010200001', 'I24010220001', 'B', repeat('1', 100), 'F', 'x', "
              "null, 'Y', null)",
              "22023"},
             {"select fn_new_combine_lms('F24010200001', 'I24010220001', 'B', '15880000', 'F', repeat('x', "
              "41), 'x', null, 'Y', null)",
              "22023"},
             {"select fn_new_combine_mms('F24010200001', 'I24010220001', 'B', '15880000', 'F', 'x', 'x', "
              "null, 'Y', null, '/etc/passwd', '', '', 'MM2401020001', '', '')",
              "22023"},
             {"select fn_new_combine_mms('F24010200001', 'I24010220001', 'B', '15880000', 'F', 'x', 'x', "
              "null, 'Y', null, '/mms/secret.jpg', '', '', 'other', '', '')",
              "22023"},
             {"select fn_new_combine_mms('F24010200001', 'I24010220001', 'B', '15880000', 'F', 'x', 'x', "
              "null, 'Y', null, '', '/mms/../secret.jpg', '', '', 'above', '')",
              "22023"},
             {"select fn_new_combine_mms('F24010200001', 'I24010220001', 'B', '15880000', 'F', 'x', 'x', "
              "null, 'Y', null, '', '', '/mms/secret.txt', '', '', 'text')",
              "22023"},
             {"select fn_new_combine_sms('F24010200001', 'I24010220001', 'B', '15880000', 'x', 'x', null, "
              "'Y', null)",
              "22023"},
         }) {
        try {
            tenant->query(statement);
            ADD_FAILURE() << statement;
        } catch (const db::Error& error) {
            EXPECT_EQ(error.state(), state) << error.what();
        }
    }
    EXPECT_EQ(tenant->value("select left(directory.sql_get_seq('I', 'ERPCONSENT', 5), 7)"),
              maker->value("select to_char(current_date, '\"I\"YYMMDD')"));
}

TEST_F(Limits, NoJobLocksTheStoresOfAnotherTenant)
{
    open("tenant")->script(R"(
        insert into erp_schedule (schedule_idx, brand_idx, schedule_type, schedule_state, notify_date)
        values ('X', 'BX', 1, 'READY', sysdate());
        insert into erp_schedule_type1_store (schedule_type1_sidx, schedule_idx, store_idx) values ('X', 'X', 'SX');
        insert into erp_material_input (store_idx, mat_in_cd, prodcd) values ('SX', 'X', 'X');
        insert into erp_material_day_sum (store_idx, mat_in_cd, base_day, sale_qty) values ('SX', 'X', current_date, 1))");
    const db::Transaction jobs(*maker);
    maker->script("set local role darevodu_owner; set local search_path to tenant, public; "
                  "call job_schedules(); call job_store_material_sales()");
    const auto another = open("another");
    another->script("set lock_timeout = '1s'");
    EXPECT_EQ(reach(*another, "select lock_owner('SX')"), 1);
}

TEST_F(Rights, AStorePaysThePriceOfStoresWhateverItCallsItself)
{
    maker->exec("update msg_option_list set option_nm1 = case option_cd when 'S_SMS' then '20' else '1' end "
                "where option_type = 'UNIT_FEE'");
    maker->exec("update msg_smsinfo set tarncash = 60"); // just enough
    const auto tenant = open("tenant");
    tenant->script(R"(
        update erp_user set us_fran_or_store = '1' where us_code = 'STORE1';
        select convert_message_cash(franchise_idx, us_idx, 'SMS', 3, 'cheat', '1', 20) from erp_user where us_code = 'STORE1')");
    EXPECT_EQ(tenant->value("select string_agg(mex_change_use_cash::text, ' ') from msg_tarncash_change_log "
                            "where mex_name = 'cheat'"),
              "60");
}

TEST_F(Limits, TheRuleForStoresLeavesReportsParallel)
{
    const auto tenant = open("tenant");
    tenant->script(
        "set parallel_setup_cost = 0; set parallel_tuple_cost = 0; set min_parallel_table_scan_size = 0");
    const QString plan = tenant->value(R"(
        explain (format yaml)
        select store_nm, sum(amt) from sale_figure join ecm_store_info using (store_idx) group by store_nm)");
    EXPECT_TRUE(plan.contains(R"(Partial Mode: "Partial")")) << qPrintable(plan);
}

TEST_F(Limits, GuessingAResidentNumberTakesTime)
{
    const auto directory = open("directory");
    for (const char* guess : {"select find_logins('1', '1')", "select reset_passwords('1', '1')"}) {
        QElapsedTimer timer;
        timer.start();
        directory->query(guess);
        EXPECT_GE(timer.elapsed(), 900) << guess;
    }
}

TEST_F(Rights, AGroupMasterReachesStoresAndAccountsOfActiveMembers)
{
    const auto master = open("tenant");
    maker->exec("insert into ecm_franchise_group (master_franchise_idx, franchise_idx, dbuser_id) "
                "values ('F24010200001', 'FX', 'another')");
    maker->script(R"(
        insert into another.erp_store_balju (balju_idx, store_idx, jeonpyo_state) values ('V', 'SX', 'N');
        insert into another.erp_purchase_order (purchase_order_idx, franchise_idx, jeonpyo_state) values ('P', 'FX', 'N'))");
    const auto move = [&](const QByteArray& vouchers, const QByteArray& key, const QByteArray& code) {
        return reach(*master, "select from move_vouchers('{another}', '" + vouchers + "', '" + key + "', '{" +
                                  code + "}', '{N}', 'N', 'U', '{}', false)");
    };
    for (const bool isActive : {true, false}) {
        maker->exec("update ecm_franchise_group set is_use = :use where franchise_idx = 'FX'",
                    {{"use", isActive ? "Y" : "N"}});
        EXPECT_EQ(move("erp_store_balju", "balju_idx", "V"), isActive);
        EXPECT_EQ(move("erp_purchase_order", "purchase_order_idx", "P"), 0) << "not a store's";
        for (const char* statement :
             {"update ecm_store_info set store_nm = 'x' where store_idx = 'SX'",
              "select corp_no from ecm_store_info where store_idx = 'SX'",
              "update edm_store_erp set seats = '9' where erp_store_idx = 'SX'",
              "select from admit_within_group('UX') where server_pwd = 'key of another'"})
            EXPECT_EQ(reach(*master, statement), isActive) << statement;
        EXPECT_EQ(reach(*master, "update erp_user set us_name = 'x' where us_idx = 'UX'"), 0);
    }
}

TEST_F(Limits, TheConnectionIsForThoseWhoMayLogIn)
{
    const auto directory = open("directory");
    const auto logIn = [&](const char* id, const QString& password) {
        return directory->value("select concat(server_pwd, refusal) from log_in(:id, :password)",
                                {{"id", id}, {"password", password}});
    };
    EXPECT_EQ(logIn("head", "Demo"), "key of tenant");
    EXPECT_EQ(logIn("HEADOFF", "demo"), "not approved");
    EXPECT_EQ(logIn("NOBODY", "demo"), "");
}

TEST_F(Limits, APasswordThatWasTakenOverReadableIsHashedAtTheFirstLogin)
{
    const auto directory = open("directory");
    const auto logIn = [&](const char* id, const QString& password) {
        return directory->value("select concat(server_pwd, refusal) from log_in(:id, :password)",
                                {{"id", id}, {"password", password}});
    };
    const auto stored = [&] { return maker->value("select us_pass from erp_user where us_idx = 'UX'"); };
    maker->exec("insert into erp_user (us_idx, franchise_idx, us_code, us_pass, us_use_yn) "
                "values ('UY', 'FX', 'SECOND', 'Second', 'Y'), ('UZ', 'FX', 'BLANK', '', 'Y')");
    EXPECT_EQ(directory->value("select count(us_idx) from log_in('BLANK', '')"), "0");
    EXPECT_EQ(logIn("OTHER", "wrong"), "");
    EXPECT_EQ(logIn("OTHER", ""), "");
    EXPECT_EQ(stored(), "Readable");
    EXPECT_EQ(logIn("OTHER", "readable"), "key of another");
    EXPECT_TRUE(stored().startsWith("$2"));
    EXPECT_EQ(maker->value("select us_pass from erp_user where us_idx = 'UY'"), "Second");
    EXPECT_EQ(logIn("OTHER", "READABLE"), "key of another");
    EXPECT_EQ(logIn("OTHER", stored()), "");
}
