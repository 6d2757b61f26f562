-- Moves vouchers to another state, but only each from the one that the user saw; returns the keys of those that it did
-- move. The columns `dated` take the time of the move. The log of states names the `mover`; the vouchers do so only where
-- they are `is_signed`.
--
-- `homes` are the schemas in which the vouchers lie. No login may write in another tenant's schema, so this runs with the
-- rights of the owner: the master of a franchise group moves the store vouchers of its members.
create function move_vouchers(homes text[], vouchers text, key text, codes text[], from_states text[], to_state text,
                              mover text, dated text[], is_signed boolean) returns setof text
language plpgsql security definer set search_path from current as $$
declare
    stamps constant text := (select string_agg(format(', %I = sysdate()', name), '') from unnest(dated) name);
    place record;
begin
    perform set_config('voucher.mover', coalesce(mover, 'nobody'), true);
    for place in select coalesce(v.home, current_schema()) as home, array_agg(code) as codes, array_agg(state) as states
                 from unnest(homes, codes, from_states) v (home, code, state) group by 1 order by 1 loop
        if place.home <> current_schema()
           and not (vouchers in ('erp_store_balju', 'erp_store_banpum', 'erp_store_disuse')
                    and exists (select from ecm_franchise_group g where g.dbuser_id = place.home and g.is_use = 'Y')) then
            raise insufficient_privilege using message = format('vouchers of %s', place.home);
        end if;
        -- All of them before the first takes the stock's lock.
        execute format('select from %I.%I where %I = any ($1) order by %3$I for update', place.home, vouchers, key)
        using place.codes;
        return query execute format(
            'update %I.%I set jeonpyo_state = $1, upd_date = sysdate(), upd_id = coalesce($2, upd_id)%s
             from unnest($3, $4) seen (code, state) where %I = seen.code and jeonpyo_state = seen.state returning seen.code',
            place.home, vouchers, stamps, key)
        using to_state, case when is_signed then mover end, place.codes, place.states;
    end loop;
    perform set_config('voucher.mover', '', true);
end $$;

-- A single one; tells whether it has moved.
create function move_voucher(home text, vouchers text, key text, code text, from_state text, to_state text,
                             mover text, dated text[], is_signed boolean default true) returns boolean language sql
return exists (select from move_vouchers(array[home], vouchers, key, array[code], array[from_state], to_state, mover,
                                         dated, is_signed));
