-- Moves a voucher to another state, but only from the one that the user saw; tells whether it did. The columns
-- `dated` take the time of the move. The log of states names the `mover`; the voucher does so only where it `is_signed`.
--
-- `home` is the schema in which the voucher lies. No login may write in another tenant's schema, so this runs
-- with the rights of the owner: the master of a franchise group moves the store vouchers of its members.
create function move_voucher(home text, vouchers text, key text, code text, from_state text, to_state text,
                             mover text, dated text[], is_signed boolean default true) returns boolean
language plpgsql security definer set search_path from current as $$
declare
    stamps constant text := (select string_agg(format(', %I = sysdate()', name), '') from unnest(dated) name);
    moved integer;
begin
    if home <> current_schema()
       and not (vouchers in ('erp_store_balju', 'erp_store_banpum', 'erp_store_disuse')
                and exists (select from ecm_franchise_group g where g.dbuser_id = home and g.is_use = 'Y')) then
        raise insufficient_privilege using message = format('vouchers of %s', home);
    end if;
    perform set_config('voucher.mover', coalesce(mover, 'nobody'), true);
    execute format('update %I.%I set jeonpyo_state = $1, upd_date = sysdate(), upd_id = coalesce($2, upd_id)%s
                    where %I = $3 and jeonpyo_state = $4', home, vouchers, stamps, key)
    using to_state, case when is_signed then mover end, code, from_state;
    get diagnostics moved = row_count;
    perform set_config('voucher.mover', '', true);
    return moved > 0;
end $$;
