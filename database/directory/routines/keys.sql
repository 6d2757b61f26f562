call count_keys(5, '{BRAND, CLAIMADDFILEIDX, CLAIMLISTIDX, CLAIMMANAGERIDX, CLAIMMNGTEMP, DAREVODU_LOGIN, ERPBRANDIMGMNG,
    ERPCONSENT, ERPNOTICE, ERPUSER, ERP_CONSENT_ADDFILE, ERP_CONSENT_LIST, FRANCHISE, STORE, STOREERP, WORK_GROUPWORK}');
call count_keys(4, '{MMSCONTENTS, emoticon, tarncashCng}');

-- A restored server has forgotten keys that rows on other servers still name. So on the day of a start the numbers go on
-- in the day's second half, the later the higher.
create function sql_get_seq(prefix text, seq_name text, width integer) returns text language sql volatile
security definer set search_path from current set timezone from current as $$
select next_key(prefix, seq_name, width, greatest(current_date, start + (start::date + 1 - start) / 2))
from (select pg_postmaster_start_time()::timestamp) as server (start)
$$;

-- Whether a new row may have this key: any but those that sql_get_seq will yet give to others.
create function is_free_key(key text, seq_name text, width integer) returns boolean language sql volatile
security definer set search_path from current as $$
select key !~ format('^[^0-9]*[0-9]{%s}$', 6 + width)
    or right(key, 6 + width) <= key_digits(pg_sequence_last_value(format('directory.%I', format('key_%s_%s', seq_name, width))::regclass), width)
$$;
