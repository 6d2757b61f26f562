-- Keys of rows that are inserted without one.

create function give_key() returns trigger language plpgsql set search_path from current as $$
begin
    return jsonb_populate_record(new, jsonb_build_object(tg_argv[0], sql_get_seq('I', tg_argv[1], 5)));
end $$;

create trigger key before insert on erp_user for each row when (new.us_idx is null)
execute function give_key('us_idx', 'ERPUSER');
create trigger key before insert on erp_store_consent_list for each row when (new.consent_list_idx is null)
execute function give_key('consent_list_idx', 'ERP_CONSENT_LIST');
