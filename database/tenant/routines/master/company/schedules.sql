-- Schedules give goods, discount codes or selection menus of a brand to some of its stores at a set time.

-- Copies the brand's rows of a table to the stores, marked for their tills: those that have all values of one of
-- the `wanted`. What a store has under the same key is replaced, but for its `kept` columns, or stays. `own` gives the
-- values that differ at a store, and `condition` tells which rows it gets, both by the brand's row `r` and the `store`.
create procedure hand_down(list regclass, brand text, stores text[], wanted jsonb[], replaces boolean,
                           kept name[] default '{}', own text default $$'{}'$$, condition text default 'true')
language plpgsql as $$
begin
    execute format($q$
        insert into %1$s
        select copy.*
        from %1$s r, unnest($2) store,
             jsonb_populate_record(r, jsonb_build_object('store_idx', store, 'send_yn', 'N', 'upd_dt', sysdate()::text) || %4$s) copy
        where r.store_idx = $1 and to_jsonb(r) @> any ($3) and %5$s
        on conflict on constraint %2$I do %3$s$q$,
        list, (select conname from pg_constraint where conrelid = list and contype = 'p'),
        case when replaces
             then (select 'update set ' || string_agg(format('%1$I = excluded.%1$I', attname), ', ')
                   from pg_attribute where attrelid = list and attnum > 0 and not attisdropped and attname <> all (kept))
             else 'nothing' end,
        own, condition)
    using brand, stores, wanted;
end $$;

-- Where these classes of a brand lie at a store, which may have moved them.
create function classes_at_store(brand text, store text, large text, middle text, small text) returns text[] language sql stable
return (
    select array[coalesce((select prod_l1_cd from pi_2 where store_idx = store and prod_l2_cd = here
                           order by prod_l1_cd = large desc limit 1), large), here]
    from coalesce((select prod_l2_cd from pi_3 s
                   where store_idx = store and prod_l3_cd = small
                     and (prod_l2_cd = middle -- else it may be a namesake: then the brand has both
                          or 2 > (select count(*) from pi_3 b
                                  where (b.store_idx, b.prod_l3_cd) = (brand, small) and b.prod_l2_cd in (middle, s.prod_l2_cd)))
                   order by prod_l2_cd = middle desc limit 1), middle) here);

-- Goods with their names in other languages, and the classes that a store lacks for them or has stopped as empty. A class
-- that head office has renamed is called so there too, unless the store has named it itself. The place
-- and colour of a dish's key, its PLU, its kitchen printer and its stock settings with their vendor are the store's own, and
-- a barcode stays with other goods that have it there, but for those that are replaced as well.
create procedure hand_down_goods(brand text, stores text[], goods text[], replaces boolean)
language plpgsql set search_path from current as $$
declare
    codes constant jsonb[] := array(select jsonb_build_object('prod_cd', code) from unnest(goods) code);
    -- The classes in which a store had something to sell. One that it has stopped without is as good as missing.
    filled constant text[] := array(
        select distinct unnest(array[concat(1, store_idx, prod_l1_cd, prod_l1_cd), concat(2, store_idx, prod_l1_cd, prod_l2_cd),
                                     concat(3, store_idx, prod_l2_cd, prod_l3_cd)])
        from pi_master where store_idx = any (stores) and use_yn = 'Y' and virtual = 'N');
    holds_goods text;
begin
    call hand_down('pi_master', brand, stores, codes, replaces,
                   kept => '{seq,bg_color_cd,plu_cd,multiprint_use,multiprint_com,pur_cd,inv_yn,sf_inv_qty,unit_sf_inv_qty,in_qty,
                             unit_in_qty,min_qty,unit_min_qty}',
                   own => format($own$(
        select jsonb_build_object(
            'prod_l1_cd', path[1], 'prod_l2_cd', path[2],
            'bcd_no', case when not exists (select from pi_master g
                                            where g.store_idx = store and g.bcd_no = r.bcd_no
                                              and g.prod_cd <> r.prod_cd and g.prod_cd <> all (%L)) then r.bcd_no end)
        from classes_at_store(r.store_idx, store, r.prod_l1_cd, r.prod_l2_cd, r.prod_l3_cd) path)$own$,
                                 case when replaces then goods else '{}' end));
    if replaces then
        delete from pi_master_alt_lang where store_idx = any (stores) and prod_cd = any (goods);
    end if;
    call hand_down('pi_master_alt_lang', brand, stores, codes, false);
    for level in 1 .. 3 loop
        execute format($q$
            update pi_%1$s c set use_yn = 'Y', send_yn = 'N'
            from pi_master g
            where c.store_idx = any ($1) and c.use_yn = 'N' and g.use_yn = 'Y' and g.virtual = 'N'
              and (c.store_idx, c.prod_l%2$s_cd, c.prod_l%1$s_cd) = (g.store_idx, g.prod_l%2$s_cd, g.prod_l%1$s_cd)
              and concat(%1$s, c.store_idx, c.prod_l%2$s_cd, c.prod_l%1$s_cd) <> all ($2)
              and not exists (select from pi_%1$s b -- hidden everywhere
                              where (b.store_idx, b.prod_l%2$s_cd, b.prod_l%1$s_cd, b.use_yn) = ($3, c.prod_l%2$s_cd, c.prod_l%1$s_cd, 'N'))$q$,
                       level, greatest(level - 1, 1))
        using stores, filled, brand;
        holds_goods := format('exists (select from pi_master g
                                       where g.store_idx = store and g.prod_cd = any (%L)
                                         and (g.prod_l%s_cd, g.prod_l%s_cd) = (r.prod_l%2$s_cd, r.prod_l%3$s_cd))',
                              goods, greatest(level - 1, 1), level);
        call hand_down(format('pi_%s', level)::regclass, brand, stores, '{"{}"}', false, condition => holds_goods);
        call hand_down(format('pi_%s_alt_lang', level)::regclass, brand, stores, '{"{}"}', false, condition => holds_goods);
        if replaces then
            execute format($q$
                update pi_%1$s c set prod_l%1$s_nm = r.prod_l%1$s_nm, send_yn = 'N'
                from pi_%1$s r
                join pi_master b on (b.store_idx, b.prod_l%2$s_cd, b.prod_l%1$s_cd) = (r.store_idx, r.prod_l%2$s_cd, r.prod_l%1$s_cd)
                join pi_master g using (prod_cd)
                where r.store_idx = $1 and g.store_idx = any ($2) and prod_cd = any ($3)
                  and (c.store_idx, c.prod_l%2$s_cd, c.prod_l%1$s_cd) = (g.store_idx, g.prod_l%2$s_cd, r.prod_l%1$s_cd)
                  and c.prod_l%1$s_nm <> r.prod_l%1$s_nm
                  and ($1, %1$s || r.prod_l%1$s_cd, c.prod_l%1$s_nm) in (table pi_former_name)$q$,
                           level, greatest(level - 1, 1))
            using brand, stores, goods;
        end if;
    end loop;
end $$;

-- The groups of sets or selection menus and what they offer. Every store numbers its groups itself; what the brand
-- no longer has is stopped, not deleted, so that the tills learn of it. Groups from 1000 to 3999 are those that the
-- store has added, and go on, but for namesakes of the brand's.
create procedure hand_down_choices(brand text, store text, menus text[]) language plpgsql set search_path from current as $$
declare
    source pi_setgroup;
    number integer;
    given integer[] := '{}';
begin
    with groups as (update pi_setgroup g set use_yn = 'N', send_yn = 'N'
                    where store_idx = store and prod_g_cd = any (menus)
                      and (setgrp_prod_no not between 1000 and 3999
                           or exists (select from pi_setgroup b where (b.store_idx, b.prod_g_cd, b.prod_g_nm) = (brand, g.prod_g_cd, g.prod_g_nm)))
                    returning setgrp_prod_no)
    update pi_setitem set use_yn = 'N', send_yn = 'N' where store_idx = store and setitem_prod_no in (table groups);

    for source in select * from pi_setgroup where store_idx = brand and prod_g_cd = any (menus) order by setgrp_prod_no loop
        number := coalesce(
            (select setgrp_prod_no from pi_setgroup
             where store_idx = store and prod_g_cd = source.prod_g_cd and setgrp_prod_no <> all (given)
               and setgrp_prod_no not between 1000 and 3999
               and (prod_g_nm = source.prod_g_nm or setgrp_prod_no = source.setgrp_prod_no)
             order by prod_g_nm = source.prod_g_nm desc limit 1),
            (select greatest(max(setgrp_prod_no) + 1, 4000) from pi_setgroup where store_idx = store));
        given := given || number;

        delete from pi_setgroup where store_idx = store and setgrp_prod_no = number;
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, qty, seq, use_yn, send_yn)
        values (store, number, source.prod_g_cd, source.prod_g_nm, source.qty, source.seq, source.use_yn, 'N');

        delete from pi_setgroup_alt_lang where store_idx = store and prod_cd = source.prod_g_cd and setgroup_no = number;
        insert into pi_setgroup_alt_lang (store_idx, prod_cd, setgroup_no, alt_lang_type, alt_string, encode, use_yn, send_yn)
        select store, prod_cd, number, alt_lang_type, alt_string, encode, use_yn, 'N'
        from pi_setgroup_alt_lang
        where store_idx = brand and prod_cd = source.prod_g_cd and setgroup_no = source.setgrp_prod_no;

        with item as (select * from pi_setitem where store_idx = brand and setitem_prod_no = source.setgrp_prod_no),
             earlier as (delete from pi_setitem
                         where store_idx = store and setitem_prod_no = number and prod_i_cd in (select prod_i_cd from item))
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, qty, seq, seq_prt, use_yn, send_yn)
        select store, number, prod_i_cd, qty, seq, seq_prt, use_yn, 'N' from item;
    end loop;
end $$;

-- The same for several stores, with the offered goods that a store doesn't have yet.
create procedure hand_down_contents(brand text, stores text[], menus text[]) language plpgsql set search_path from current as $$
declare
    offered constant text[] := array(
        select i.prod_i_cd
        from pi_setgroup g join pi_setitem i on (i.store_idx, i.setitem_prod_no) = (g.store_idx, g.setgrp_prod_no)
        where g.store_idx = brand and g.prod_g_cd = any (menus));
    store text;
begin
    foreach store in array stores loop
        call hand_down_choices(brand, store, menus);
    end loop;
    call hand_down_goods(brand, stores, offered, false);
end $$;

-- Discount codes with their groups and conditions. Conditions above 700000 are head office's: those that the brand
-- has dropped are stopped. A store that has chosen a stamp card of its own keeps it.
create procedure hand_down_discounts(brand text, stores text[], codes jsonb[]) language plpgsql set search_path from current as $$
declare
    groups constant jsonb[] := array(select code - 'dc_cd' from unnest(codes) code);
    conditions constant jsonb[] := array(select jsonb_build_object('dcmst_cd', dcmst_cd) from dc_master m
                                         where store_idx = brand and dcmst_cd > '700000' and to_jsonb(m) @> any (codes));
begin
    call hand_down('dc_groupcode', brand, stores, groups, true);
    call hand_down('dc_code', brand, stores, codes, true, condition => $condition$
        not exists (select from dc_code own where (own.store_idx, own.dcgrp_cd, own.dc_cd) = (store, r.dcgrp_cd, r.dc_cd)
                                              and own.dc_cd = '900070' and own.bigo in ('STORE', 'STNBR'))$condition$);
    update dc_master m set use_yn = 'N', send_yn = 'N'
    where store_idx = any (stores) and dcmst_cd > '700000' and use_yn is distinct from 'N' and to_jsonb(m) @> any (codes);
    call hand_down('dc_master', brand, stores, conditions, true, own => $own$(
        select case when g.prod_cd is null then jsonb_build_object('prodl1cd', path[1], 'prodl2cd', path[2])
                    else jsonb_build_object('prodl1cd', g.prod_l1_cd, 'prodl2cd', g.prod_l2_cd, 'prodl3cd', g.prod_l3_cd) end
        from classes_at_store(r.store_idx, store, r.prodl1cd, r.prodl2cd, r.prodl3cd) path
        left join pi_master g on (g.store_idx, g.prod_cd) = (store, r.prodcd))$own$);
end $$;

-- Carries out a schedule that waits and is due; any other is left alone. Editors wait for its lock, and then find
-- it done.
create procedure schedule_proc(arg_scheduleidx text) language plpgsql set search_path from current as $$
declare
    schedule erp_schedule;
    stores text[];
    goods text[];
    owned text[];
    menus text[];
    beginners text[];
    discounts jsonb[];
begin
    select * into schedule from erp_schedule
    where schedule_idx = arg_scheduleidx and schedule_state = 'READY' and notify_date <= sysdate() for update;
    if not found then
        return;
    end if;
    stores := array(select store_idx from erp_schedule_type1_store join home_store using (store_idx)
                    where schedule_idx = arg_scheduleidx and brand_idx = schedule.brand_idx order by 1);
    perform lock_owner(owner) from unnest(stores) owner;

    case schedule.schedule_type
    when 1 then
        goods := array(select prod_cd from erp_schedule_type1_goods where schedule_idx = arg_scheduleidx);
        owned := array(select store_idx || prod_cd from pi_master
                       where store_idx = any (stores) and prod_cd = any (goods) and prod_gb in ('01', '09'));
        call hand_down_goods(schedule.brand_idx, stores, goods, true);
        -- What a menu offers has schedules of its own, but a new one would be sold without any choice.
        for menus, beginners in
            select array_agg(prod_cd), lacking
            from (select prod_cd, array_agg(store order by store) as lacking from pi_master g, unnest(stores) store
                  where g.store_idx = schedule.brand_idx and prod_cd = any (goods) and prod_gb in ('01', '09')
                    and store || prod_cd not in (select unnest(owned))
                  group by prod_cd) m
            group by lacking loop
            call hand_down_contents(schedule.brand_idx, beginners, menus);
        end loop;
        goods := array(select prod_cd from pi_master
                       where store_idx = schedule.brand_idx and prod_cd = any (goods) and prod_gb = '02');
        call hand_down_contents(schedule.brand_idx, stores, goods);
    when 2 then
        discounts := array(select jsonb_build_object('dcgrp_cd', dcgrp_cd, 'dc_cd', dc_cd)
                           from erp_schedule_type2_dccode where schedule_idx = arg_scheduleidx);
        call hand_down_discounts(schedule.brand_idx, stores, discounts);
    when 3 then
        goods := array(select prod_cd from erp_schedule_type3_sltitem where schedule_idx = arg_scheduleidx);
        call hand_down_goods(schedule.brand_idx, stores, goods, true);
        call hand_down_contents(schedule.brand_idx, stores, goods);
    end case;
    update erp_schedule set schedule_state = 'DONE' where schedule_idx = arg_scheduleidx;
end $$;

-- One that fails goes on waiting, is logged, and holds up no other.
create procedure job_schedules() language plpgsql set search_path from current as $$
declare
    due text;
    failed integer := 0;
begin
    for due in select schedule_idx from erp_schedule where schedule_state = 'READY' and notify_date <= sysdate()
               order by notify_date, schedule_idx loop
        begin
            call schedule_proc(due);
        exception when others then
            if sqlstate = '55P03' then
                set local lock_timeout = '100ms'; -- each further schedule might wait as long
            end if;
            failed := failed + 1;
            if failed <= 10 then
                raise warning '%: schedule % not carried out: %', current_schema(), left(due, 20), left(sqlerrm, 200);
            end if;
        end;
    end loop;
end $$;
