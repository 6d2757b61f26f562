-- What the master of a franchise group sets for its members. No login may write in another tenant's schema, so the
-- routines that do run with the rights of the owner, for active members only.

-- The group's materials with the prices of each member: its setting, and without one the master's own.
create view member_price as
select g.master_franchise_idx, g.franchise_idx, g.franchise_nm, coalesce(g.is_use, 'N') as franchise_is_use,
       m.jaje_code, m.jaje_name, m.standard_type,
       m.release_price1, m.release_price2, m.release_price3, m.release_price4,
       m.release_price5, m.release_price6, m.release_price7, m.release_price8,
       coalesce(valid.s_release_price1, m.release_price1) as s_release_price1,
       coalesce(valid.s_release_price2, m.release_price2) as s_release_price2,
       coalesce(valid.s_release_price3, m.release_price3) as s_release_price3,
       coalesce(valid.s_release_price4, m.release_price4) as s_release_price4,
       coalesce(valid.s_release_price5, m.release_price5) as s_release_price5,
       coalesce(valid.s_release_price6, m.release_price6) as s_release_price6,
       coalesce(valid.s_release_price7, m.release_price7) as s_release_price7,
       coalesce(valid.s_release_price8, m.release_price8) as s_release_price8,
       case when s.use_yn = 'Y' then '설정' when s.use_yn = 'N' then '취소'
            when s.jaje_code is not null then '기타' end as reg_type,
       s.upd_date, s.apply_date, s.user_idx
from ecm_franchise_group g
join ecm_jaje_master m on m.franchise_idx = g.master_franchise_idx and is_groups('jaje_code', m.jaje_code)
left join ecm_jaje_master_group s
       on (s.master_franchise_idx, s.franchise_idx, s.jaje_code) = (g.master_franchise_idx, g.franchise_idx, m.jaje_code)
left join lateral (select s.* where s.use_yn is distinct from 'N') valid on true;

-- The schema in which `master` may write the rows of `member`, which may be itself.
create function writable_home(master text, member text) returns text language plpgsql stable
set search_path from current as $$
declare
    home text := (select coalesce(g.dbuser_id, current_schema()) from ecm_franchise_group g
                  where g.master_franchise_idx = master and g.franchise_idx = member and g.is_use = 'Y');
begin
    if member = master then return current_schema(); end if;
    if home is null then raise insufficient_privilege using message = format('rows of %s', member); end if;
    return home;
end $$;

-- Notes the prices under the key of the `run` and gives them to those of the materials that the member has.
create procedure apply_member_prices(master text, member text, materials text[], run text, sender text)
language plpgsql security definer set search_path from current as $$
declare
    home constant text := writable_home(master, member);
begin
    insert into ecm_jaje_master_group_apply
        (group_temp_idx, apply_date, master_franchise_idx, franchise_idx, jaje_code, user_idx,
         release_price1, release_price2, release_price3, release_price4,
         release_price5, release_price6, release_price7, release_price8,
         s_release_price1, s_release_price2, s_release_price3, s_release_price4,
         s_release_price5, s_release_price6, s_release_price7, s_release_price8)
    select run, sysdate(), master, member, jaje_code, sender,
           release_price1, release_price2, release_price3, release_price4,
           release_price5, release_price6, release_price7, release_price8,
           s_release_price1, s_release_price2, s_release_price3, s_release_price4,
           s_release_price5, s_release_price6, s_release_price7, s_release_price8
    from member_price where master_franchise_idx = master and franchise_idx = member and jaje_code = any (materials);
    execute format(
        'update %I.ecm_jaje_master m
         set release_price1 = a.s_release_price1, release_price2 = a.s_release_price2,
             release_price3 = a.s_release_price3, release_price4 = a.s_release_price4,
             release_price5 = a.s_release_price5, release_price6 = a.s_release_price6,
             release_price7 = a.s_release_price7, release_price8 = a.s_release_price8,
             upd_dt = sysdate_text()
         from ecm_jaje_master_group_apply a
         where a.group_temp_idx = $1 and a.franchise_idx = $2 and m.franchise_idx = $2 and m.jaje_code = a.jaje_code', home)
    using run, member;
end $$;

-- Changes a store-material group or, without a code, makes one. Returns the code.
create function save_material_group(master text, member text, code text, name text, note text) returns text
language plpgsql security definer set search_path from current as $$
declare
    saved text;
begin
    execute format(
        case when code is null then
            'insert into %1$I.erp_storejaje_group (franchise_idx, sj_group_code, sj_group_name, sj_group_note, sj_group_use_yn)
             values ($1, %1$I.sql_get_seq(''G'', ''STOREJAJE_GROUP'', 5), $3, $4, ''Y'') returning sj_group_code'
        else
            'update %1$I.erp_storejaje_group set sj_group_name = $3, sj_group_note = $4
             where franchise_idx = $1 and sj_group_code = $2 returning sj_group_code'
        end, writable_home(master, member))
    into strict saved using member, code, name, note;
    return saved;
end $$;

create procedure put_stores_in_group(master text, member text, code text, stores text[])
language plpgsql security definer set search_path from current as $$
begin
    execute format(
        'insert into %I.erp_storejaje_store (store_idx, sj_group_code)
         select store_idx, $2 from directory.ecm_store_info join directory.ecm_brand b using (brand_idx)
         where b.franchise_idx = $1 and store_idx = any ($3)
         on conflict (store_idx) do update set sj_group_code = excluded.sj_group_code', writable_home(master, member))
    using member, code, stores;
end $$;

create procedure put_materials_in_group(master text, member text, code text, materials text[], belong boolean)
language plpgsql security definer set search_path from current as $$
begin
    execute format(
        case when belong then
            'insert into %I.erp_storejaje_jaje (franchise_idx, sj_group_code, jaje_code)
             select $1, $2, unnest($3) on conflict do nothing'
        else
            'delete from %I.erp_storejaje_jaje where franchise_idx = $1 and sj_group_code = $2 and jaje_code = any ($3)'
        end, writable_home(master, member))
    using member, code, materials;
end $$;
