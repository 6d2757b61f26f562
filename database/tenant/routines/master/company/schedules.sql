-- Schedules give goods, discount codes or selection menus of a brand to some of its stores at a set time.

-- Copies the brand's rows of a table to the stores, marked for their tills: those that have all values of one of
-- the `wanted`. What a store has under the same key is replaced, or stays.
create procedure hand_down(list regclass, brand text, stores text[], wanted jsonb[], replaces boolean)
language plpgsql as $$
begin
    execute format($q$
        insert into %1$s
        select copy.*
        from %1$s r, unnest($2) store,
             jsonb_populate_record(r, jsonb_build_object('store_idx', store, 'send_yn', 'N', 'upd_dt', sysdate()::text)) copy
        where r.store_idx = $1 and to_jsonb(r) @> any ($3)
        on conflict on constraint %2$I do %3$s$q$,
        list, (select conname from pg_constraint where conrelid = list and contype = 'p'),
        case when replaces
             then (select format('update set (%s) = row(excluded.*)', string_agg(quote_ident(attname), ', ' order by attnum))
                   from pg_attribute where attrelid = list and attnum > 0 and not attisdropped)
             else 'nothing' end)
    using brand, stores, wanted;
end $$;

-- Goods with their names in other languages, and the classes that a store lacks for them.
create procedure hand_down_goods(brand text, stores text[], goods text[], replaces boolean)
language plpgsql set search_path from current as $$
declare
    codes constant jsonb[] := array(select jsonb_build_object('prod_cd', code) from unnest(goods) code);
    classes jsonb[];
begin
    for level in 1 .. 3 loop
        classes := array(select distinct jsonb_build_object(key, to_jsonb(p) -> key)
                         from pi_master p, format('prod_l%s_cd', level) key
                         where p.store_idx = brand and p.prod_cd = any (goods));
        call hand_down(format('pi_%s', level)::regclass, brand, stores, classes, false);
        call hand_down(format('pi_%s_alt_lang', level)::regclass, brand, stores, classes, false);
    end loop;
    call hand_down('pi_master', brand, stores, codes, replaces);
    call hand_down('pi_master_alt_lang', brand, stores, codes, replaces);
end $$;

-- The groups of selection menus and what they offer. Every store numbers its groups itself; what the brand no
-- longer has is stopped, not deleted, so that the tills learn of it.
create procedure hand_down_choices(brand text, store text, menus text[]) language plpgsql set search_path from current as $$
declare
    source pi_setgroup;
    number integer;
    given integer[] := '{}';
begin
    with groups as (update pi_setgroup set use_yn = 'N', send_yn = 'N'
                    where store_idx = store and prod_g_cd = any (menus) returning setgrp_prod_no)
    update pi_setitem set use_yn = 'N', send_yn = 'N' where store_idx = store and setitem_prod_no in (table groups);

    for source in select * from pi_setgroup where store_idx = brand and prod_g_cd = any (menus) order by setgrp_prod_no loop
        number := coalesce(
            (select setgrp_prod_no from pi_setgroup
             where store_idx = store and prod_g_cd = source.prod_g_cd and setgrp_prod_no <> all (given)
               and (prod_g_nm = source.prod_g_nm or setgrp_prod_no = source.setgrp_prod_no)
             order by prod_g_nm = source.prod_g_nm desc limit 1),
            (select max(setgrp_prod_no) + 1 from pi_setgroup where store_idx = store), 1);
        given := given || number;

        delete from pi_setgroup where store_idx = store and setgrp_prod_no = number;
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, qty, seq, use_yn, send_yn)
        values (store, number, source.prod_g_cd, source.prod_g_nm, source.qty, source.seq, source.use_yn, 'N');

        insert into pi_setgroup_alt_lang (store_idx, prod_cd, setgroup_no, alt_lang_type, alt_string, encode, use_yn, send_yn)
        select store, prod_cd, number, alt_lang_type, alt_string, encode, use_yn, 'N'
        from pi_setgroup_alt_lang
        where store_idx = brand and prod_cd = source.prod_g_cd and setgroup_no = source.setgrp_prod_no
        on conflict (store_idx, prod_cd, setgroup_no, alt_lang_type) do update
        set alt_string = excluded.alt_string, encode = excluded.encode, use_yn = excluded.use_yn, send_yn = 'N';

        with item as (select * from pi_setitem where store_idx = brand and setitem_prod_no = source.setgrp_prod_no),
             earlier as (delete from pi_setitem
                         where store_idx = store and setitem_prod_no = number and prod_i_cd in (select prod_i_cd from item))
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, qty, seq, seq_prt, use_yn, send_yn)
        select store, number, prod_i_cd, qty, seq, seq_prt, use_yn, 'N' from item;
    end loop;
end $$;

-- Carries out a schedule that waits and is due; any other is left alone. Editors wait for its lock, and then find
-- it done.
create procedure schedule_proc(arg_scheduleidx text) language plpgsql set search_path from current as $$
declare
    schedule erp_schedule;
    stores text[];
    goods text[];
    wanted jsonb[];
    store text;
begin
    select * into schedule from erp_schedule
    where schedule_idx = arg_scheduleidx and schedule_state = 'READY' and notify_date <= sysdate() for update;
    if not found then
        return;
    end if;
    stores := array(select store_idx from erp_schedule_type1_store join directory.ecm_store_info using (store_idx)
                    where schedule_idx = arg_scheduleidx and brand_idx = schedule.brand_idx order by 1);
    perform lock_owner(owner) from unnest(stores) owner;

    case schedule.schedule_type
    when 1 then
        goods := array(select prod_cd from erp_schedule_type1_goods where schedule_idx = arg_scheduleidx);
        call hand_down_goods(schedule.brand_idx, stores, goods, true);
    when 2 then
        wanted := array(select jsonb_build_object('dcgrp_cd', dcgrp_cd, 'dc_cd', dc_cd)
                        from erp_schedule_type2_dccode where schedule_idx = arg_scheduleidx);
        call hand_down('dc_code', schedule.brand_idx, stores, wanted, true);
        wanted := array(select code - 'dc_cd' from unnest(wanted) code);
        call hand_down('dc_groupcode', schedule.brand_idx, stores, wanted, true);
    when 3 then
        goods := array(select prod_cd from erp_schedule_type3_sltitem where schedule_idx = arg_scheduleidx);
        call hand_down_goods(schedule.brand_idx, stores, goods, true);
        foreach store in array stores loop
            call hand_down_choices(schedule.brand_idx, store, goods);
        end loop;
        -- What they offer, where a store doesn't have it yet.
        goods := array(select i.prod_i_cd
                       from pi_setgroup g join pi_setitem i on (i.store_idx, i.setitem_prod_no) = (g.store_idx, g.setgrp_prod_no)
                       where g.store_idx = schedule.brand_idx and g.prod_g_cd = any (goods));
        call hand_down_goods(schedule.brand_idx, stores, goods, false);
    end case;
    update erp_schedule set schedule_state = 'DONE' where schedule_idx = arg_scheduleidx;
end $$;

-- One that fails goes on waiting, is logged, and holds up no other.
create procedure job_schedules() language plpgsql set search_path from current as $$
declare
    due text;
begin
    for due in select schedule_idx from erp_schedule where schedule_state = 'READY' and notify_date <= sysdate()
               order by notify_date, schedule_idx loop
        begin
            call schedule_proc(due);
        exception when lock_not_available then
            raise; -- each further schedule might wait as long
        when others then
            raise warning 'schedule % of % not carried out: %', due, current_schema(), sqlerrm;
        end;
    end loop;
end $$;
