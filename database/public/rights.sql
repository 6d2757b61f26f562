-- Who may do what in the directory and the message service. Runs after all routines, with every upgrade.
--
-- Tenants (darevodu_program) read every table, call every routine and write nothing; the login in the settings of
-- every PC (darevodu_visitor) may do nothing at all. The lists below are the exceptions. The rules for rows bind only
-- tenants: a carrier's agent reaches all rows of the tables that it was granted.

set local search_path to directory, message, public, pg_temp;

-- What a tenant writes, and in which rows (directory/routines/tenants.sql). With `select` it reads only these.
-- No update changes the primary key or the columns named last.
create temp table writing (name regclass, commands text, own_rows text, fixed text) on commit drop;
insert into writing values
    ('ecm_franchise',              'update',               'is_own_franchise(franchise_idx)',
                                                           'brand_nameserver franchise_use'),
    ('ecm_brand',                  'update',               'is_own_franchise(franchise_idx)', 'franchise_idx'),
    -- Written so that reports keep their plans: the planner takes `is not null` to pass all rows, the function alone
    -- a third of them.
    ('ecm_store_info',             'select update',        'case when is_among(brand_idx, (select own_and_member_brands())) then 1 end is not null',
                                                           'brand_idx delete_yn'),
    ('edm_store_erp',              'update',               'is_own_or_member(franchise_of_store(erp_store_idx))',
                                                           'erp_store_idx'),
    ('erp_user',                   'insert update',        'is_own_franchise(franchise_idx)', ''),
    ('erp_user_info',              'insert update',        'is_own_user(us_idx)', ''),
    ('edm_login',                  'insert update',        'is_own_user(employee_idx)', ''),
    ('elg_demon_log',              'insert',               'user_index is null or is_own_franchise(user_index)', ''),
    ('erp_store_consent_list',     'insert update',        'is_own_party(fsv_idx)', ''),

    ('edm_ksanp',                  'select insert update', 'is_own_franchise(franchise_idx)', ''),
    ('edm_store_duzon',            'select insert update', 'is_own_party(dzn_store_idx)', ''),
    ('edm_store_duzon_iu',         'select insert update', 'is_own_party(dzn_store_idx)', ''),
    ('edm_duzon_icubu_payment',    'select insert update', 'is_own_franchise(franchise_idx)', ''),

    ('esv_claim_manager',          'insert update',        'is_own_party(fsv_code_idx) or fsv_gubun = ''V'' and is_own_claim(claim_idx)',
                                                           'fsv_code_idx fsv_gubun fsv_to_code_idx fsv_to_gubun'),
    ('esv_claim_list',             'insert update',        'is_own_party(fsv_code_idx) and is_own_claim(claim_idx)',
                                                           'claim_idx fsv_code_idx fsv_gubun'),
    ('esv_claim_manager_temp',     'insert update delete', 'is_own_claim(claim_idx)', ''),
    ('esv_cust_smart_phone_info',  'update',               'is_own_franchise(sms_franchise_idx)', ''),

    -- Credits, cash and the agent's queues change through routines alone.
    ('msg_smsinfo',                'update',               'is_own_franchise(top_lev_idx)',
                                                           'user_idx top_lev_idx user_type prdt_cd sendable_yn tarncash '
                                                           'paid_cnt use_cnt event_cnt event_use_cnt'),
    ('msg_emoticon',               'insert delete',        'is_own_franchise(top_lev_idx)', ''),
    ('msg_mms_contents',           'insert',               'is_own_franchise(top_lev_idx)', ''),
    ('msg_auto_option_detail',     'update',               'is_own_franchise(msg_top_lev_idx)',
                                                           'msg_user_idx msg_smsinfo_idx ma_compare_view ma_compare_column ma_process'),
    ('send_new_temp',              'select insert delete', 'is_own_user(send_user_idx)', ''),
    ('kakao_al_pos',               'update',               'is_own_party(store_idx) and (pay_user_idx is null or is_own_user(pay_user_idx))',
                                                           'store_idx fran_or_vendor master_idx template_code note_text user_code '
                                                           'use_yn reg_user'),

    -- Long lists. The monthly logs get the rules of their patterns.
    ('sc_tran',                    'select',               'is_among(tr_etc5, (select own_franchises()))', ''),
    ('sc_log_yyyymm',              'select',               'is_among(tr_etc5, (select own_franchises()))', ''),
    ('mms_msg',                    'select',               'is_among(etc3, (select own_franchises()))', ''),
    ('mms_log_yyyymm',             'select',               'is_among(etc3, (select own_franchises()))', ''),
    ('send_cost_info_kakao',       'select',               'is_among(user_idx, (select own_users()))', ''),
    ('kakao_log_yyyymm',           'select',               'is_own_message(msgkey)', ''),
    ('msg_tarncash_change_log',    'select',               'is_among(mex_franchise_idx, (select own_franchises()))', ''),
    ('msg_payment_lgd',            'select',               'is_among(top_lev_idx, (select own_franchises()))', ''),

    ('system_option_list',         'select',               'is_among(option_type, ''{"ADMIN_PASSWORD": null}'') is not true', ''),
    ('remote_call',                'insert',               null, '');

-- What else a row must hold after a tenant has written it.
create temp table checking (name regclass, command text, condition text) on commit drop;
insert into checking values
    ('erp_user',               'insert', 'is_free_key(us_idx, ''ERPUSER'', 5)'),
    ('edm_login',              'insert', 'is_free_key(login_idx, ''DAREVODU_LOGIN'', 5)'),
    ('erp_store_consent_list', 'insert', 'is_free_key(consent_list_idx, ''ERP_CONSENT_LIST'', 5)'),
    ('msg_emoticon',           'insert', 'is_free_key(emo_idx, ''emoticon'', 4)'),
    ('msg_mms_contents',       'insert', 'is_free_key(mms_idx, ''MMSCONTENTS'', 4) '
                                         'and left(file_name, 12) = mms_idx and file_name ~* ''^MM[0-9]{10}-[^/\\]*[.]jpg$'''),
    ('esv_claim_manager',      'insert', 'fsv_gubun in (''F'', ''S'') and (fsv_to_gubun, fsv_to_code_idx) = (''V'', ''타른홀트코드'') '
                                         'and is_free_key(claim_idx, ''CLAIMMANAGERIDX'', 5)'),
    ('esv_claim_list',         'insert', 'fsv_gubun in (''F'', ''S'') and is_free_key(claimlist_idx, ''CLAIMLISTIDX'', 5)'),
    ('msg_auto_option_detail', 'update', 'is_own_franchise(ma_franchise_idx) and (ma_store_idx is null or is_own_store(ma_store_idx)) '
                                         'and (ma_brand_idx is null or is_own_brand(ma_brand_idx))');

-- What no tenant reads: these columns, or without any the whole.
create temp table secret_columns (name regclass, columns text) on commit drop;
insert into secret_columns values
    ('erp_user',       'us_pass us_jumin_no'),
    ('ecm_nameserver', 'server_pwd'),
    ('admission',      null);

-- Routines that are not for tenants: for the program before a login, or (null) for the installation alone.
create temp table calling (name regproc, caller regrole) on commit drop;
insert into calling values
    ('log_in', 'darevodu_visitor'),
    ('find_logins', 'darevodu_visitor'),
    ('reset_passwords', 'darevodu_visitor'),
    ('is_free_login', null),
    ('franchise_of_login', null),
    ('add_franchise', null),
    ('add_brand', null),
    ('add_store', null),
    ('provision_tenant', null),
    ('users_with_numbers', null),
    ('has_password', null),
    ('guard_message_logs', null);
insert into calling (name)
select oid from pg_proc where proname ^@ 'job_' and pronamespace::regnamespace::text in ('directory', 'message');

-- The rest carries the lists out.

grant usage on schema directory, message to darevodu_program;
grant usage on schema directory to darevodu_visitor;
revoke all on all routines in schema directory, message from public;
grant execute on all routines in schema directory, message to darevodu_program;
-- The logs of months to come.
alter default privileges in schema directory, message revoke all on tables from darevodu_program;
alter default privileges in schema directory, message grant select on tables to darevodu_program;

create function pg_temp.columns_but(name regclass, left_out text, with_key boolean) returns text language sql
return (select string_agg(quote_ident(attname), ', ') from pg_attribute
        where attrelid = name and attnum > 0 and not attisdropped and attname <> all (string_to_array(left_out, ' '))
          and (with_key or not exists (select from pg_constraint
                                       where conrelid = name and contype = 'p' and attnum = any (conkey))));

do $$
declare
    rule record;
    command text;
begin
    -- A copy that somebody else has made of a table is not open to tenants.
    execute (select format('revoke all on %1$s from darevodu_program, darevodu_visitor, directory;
                            grant select on %1$s to darevodu_program', string_agg(oid::regclass::text, ', '))
             from pg_class where relnamespace in ('directory'::regnamespace, 'message'::regnamespace)
                             and relkind in ('r', 'v') and pg_has_role(relowner, 'usage'));

    for rule in select * from pg_policies where schemaname in ('directory', 'message') loop
        execute format('drop policy %I on %I.%I', rule.policyname, rule.schemaname, rule.tablename);
        execute format('alter table %I.%I disable row level security', rule.schemaname, rule.tablename);
    end loop;

    for rule in select * from writing loop
        foreach command in array string_to_array(rule.commands, ' ') loop
            execute format('grant %s %s on %s to darevodu_program', command,
                           case command when 'update' then '(' || pg_temp.columns_but(rule.name, rule.fixed, false) || ')' end,
                           rule.name);
            continue when rule.own_rows is null;
            execute format('create policy %I on %s as restrictive for %s to darevodu_program %s (%s)',
                           'own_' || command, rule.name, command,
                           case command when 'insert' then 'with check' else 'using' end, rule.own_rows);
        end loop;
        continue when rule.own_rows is null;
        execute format('alter table %s enable row level security', rule.name);
        execute format('create policy as_granted on %s using (true)', rule.name);
    end loop;

    -- By its estimates `explain` tells everybody what statistics hold. Only keys have some, and what all may know.
    for rule in
        select w.name, a.attname
        from writing w join pg_attribute a on a.attrelid = w.name and a.attnum > 0 and not a.attisdropped
        where w.commands ^@ 'select' and a.attstattarget is distinct from 0
          and a.attname !~ '^(store_nm|store_use|delete_yn|pimaster_.*)$' and w.own_rows !~ ('\m' || a.attname || '\M')
          and not exists (select from pg_index where indrelid = w.name and a.attnum = any (indkey))
    loop
        execute format('alter table %s alter %I set statistics 0', rule.name, rule.attname);
    end loop;
    call guard_message_logs();

    for rule in select * from checking loop
        execute format('create policy %I on %s as restrictive for %s to darevodu_program with check (%s)',
                       'checked_' || rule.command, rule.name, rule.command, rule.condition);
    end loop;

    for rule in select * from secret_columns loop
        execute format('revoke select on %s from darevodu_program', rule.name);
        continue when rule.columns is null;
        execute format('grant select (%s) on %s to darevodu_program',
                       pg_temp.columns_but(rule.name, rule.columns, true), rule.name);
    end loop;

    for rule in select * from calling loop
        execute format('revoke execute on routine %s from darevodu_program', rule.name);
        continue when rule.caller is null;
        execute format('grant execute on routine %s to %s', rule.name, rule.caller);
    end loop;
end $$;

drop function pg_temp.columns_but;
