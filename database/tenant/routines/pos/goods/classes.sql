-- The classes of what the tills sell. Callers have locked the owner.

-- return_value: 1 deleted, 0 not found, -1 refused. The code of the class that followed it comes back at its level.
create procedure pi_delete(storeidx text, pi integer, prodl1cd text, prodl2cd text, prodl3cd text,
                           out return_value integer, out prodl1_next text, out prodl2_next text, out prodl3_next text)
language plpgsql set search_path from current as $$
declare
    code constant text := (array[prodl1cd, prodl2cd, prodl3cd])[pi];
    parent constant text := (array[storeidx, prodl1cd, prodl2cd])[pi];
    siblings constant text := format('store_idx = $1 and %I = $2', (array['store_idx', 'prod_l1_cd', 'prod_l2_cd'])[pi]);
    place integer;
    following text;
begin
    if class_refusal(storeidx, pi, code) is not null then
        return_value := -1;
        return;
    end if;
    execute format('delete from pi_%1$s where %2$s and prod_l%1$s_cd = $3 returning seq', pi, siblings)
    into place using storeidx, parent, code;
    get diagnostics return_value = row_count;
    if return_value = 0 then return; end if;
    execute format('delete from pi_%1$s_alt_lang where %2$s and prod_l%1$s_cd = $3', pi, siblings) using storeidx, parent, code;
    execute format($q$with later as (update pi_%1$s set seq = seq - 1, send_yn = 'N' where %2$s and seq > $3 returning *)
                      select prod_l%1$s_cd from later where upper(virtual) = 'N' order by seq limit 1$q$, pi, siblings)
    into following using storeidx, parent, place;
    case pi when 1 then prodl1_next := following; when 2 then prodl2_next := following; else prodl3_next := following; end case;
end $$;

-- Why a class can't be deleted; null when it can. Reports count what was sold by the large class that it was sold in.
create function class_refusal(owner text, level integer, code text) returns text language sql stable
return case
    when exists (select from pi_master where store_idx = owner and (array[prod_l1_cd, prod_l2_cd, prod_l3_cd])[level] = code)
      or exists (select from pi_2 where level = 1 and store_idx = owner and prod_l1_cd = code)
      or exists (select from pi_3 where level = 2 and store_idx = owner and prod_l2_cd = code)
    then (array['중분류 또는 ', '소분류 또는 ', ''])[level] || E'상품마스터에 자료가 \r존재하여 삭제할 수 없습니다.'
    when level = 1 and exists (select from os_order where store_idx = owner and prod_l1_cd = code)
    then E'판매 내역이 존재하여 삭제할 수 없습니다.\r대신 중지해 주십시오.' end;

-- One place up (arrow 1) or down (2). Blank keys stay where they are.
create procedure prod_seq_change(storeidx text, pi integer, arrow integer, prodl1cd text, prodl2cd text, prodl3cd text)
language plpgsql set search_path from current as $$
begin
    perform move_place(('pi_' || pi)::regclass, 'seq', case arrow when 1 then -1 else 1 end,
                       array['store_idx', storeidx, 'virtual', 'N']
                           || case pi when 2 then array['prod_l1_cd', prodl1cd] when 3 then array['prod_l2_cd', prodl2cd] end,
                       array[format('prod_l%s_cd', pi), (array[prodl1cd, prodl2cd, prodl3cd])[pi]]);
end $$;

-- A middle or small class becomes the last one of another parent, and takes its goods, discounts and foreign names along.
create procedure move_goods_class(owner text, level integer, code text, source text, target text)
language plpgsql set search_path from current as $$
declare
    place integer;
    large text;
    is_there boolean;
begin
    execute format('select prod_l1_cd from pi_%1$s where store_idx = $1 and prod_l%1$s_cd = $2', level - 1)
    into large using owner, target;
    execute format('select seq, true from pi_%1$s where store_idx = $1 and prod_l%2$s_cd = $2 and prod_l%1$s_cd = $3', level, level - 1)
    into place, is_there using owner, source, code;
    if large is null or is_there is null then raise 'the class or its new parent is gone'; end if;

    execute format($q$update pi_%1$s
                      set prod_l%2$s_cd = $4, send_yn = 'N',
                          seq = (select coalesce(max(seq), 0) + 1 from pi_%1$s where store_idx = $1 and prod_l%2$s_cd = $4)
                      where store_idx = $1 and prod_l%2$s_cd = $2 and prod_l%1$s_cd = $3$q$, level, level - 1)
    using owner, source, code, target;
    execute format($q$update pi_%1$s set seq = seq - 1, send_yn = 'N' where store_idx = $1 and prod_l%2$s_cd = $2 and seq > $3$q$,
                   level, level - 1)
    using owner, source, place;
    execute format($q$update pi_%1$s_alt_lang set prod_l%2$s_cd = $4, send_yn = 'N'
                      where store_idx = $1 and prod_l%2$s_cd = $2 and prod_l%1$s_cd = $3$q$, level, level - 1)
    using owner, source, code, target;
    update dc_master
    set prodl1cd = large, prodl2cd = case level when 2 then prodl2cd else target end, send_yn = 'N'
    where store_idx = owner and case level when 2 then prodl2cd = code else prodl2cd = source and prodl3cd = code end;
    update pi_master
    set prod_l1_cd = large, prod_l2_cd = case level when 2 then prod_l2_cd else target end, send_yn = 'N'
    where store_idx = owner and case level when 2 then prod_l2_cd = code else prod_l2_cd = source and prod_l3_cd = code end;
end $$;

-- Wherever goods change their class or arrive in one, their discounts name it too: the tills and their editor compare both.
create function move_discounts() returns trigger language plpgsql set search_path from current as $$
begin
    update dc_master set prodl1cd = new.prod_l1_cd, prodl2cd = new.prod_l2_cd, prodl3cd = new.prod_l3_cd, send_yn = 'N'
    where store_idx = new.store_idx and prodcd = new.prod_cd
      and (prodl1cd, prodl2cd, prodl3cd) is distinct from (new.prod_l1_cd, new.prod_l2_cd, new.prod_l3_cd);
    return null;
end $$;

create trigger discounts_go_along after update of prod_l1_cd, prod_l2_cd, prod_l3_cd on pi_master for each row
when ((new.prod_l1_cd, new.prod_l2_cd, new.prod_l3_cd) is distinct from (old.prod_l1_cd, old.prod_l2_cd, old.prod_l3_cd))
execute function move_discounts();

-- The same for all that a schedule brings at once.
create function place_discounts_of_new_goods() returns trigger language plpgsql set search_path from current as $$
begin
    update dc_master d set prodl1cd = g.prod_l1_cd, prodl2cd = g.prod_l2_cd, prodl3cd = g.prod_l3_cd, send_yn = 'N'
    from added g
    where d.store_idx = g.store_idx and d.prodcd = g.prod_cd
      and (d.prodl1cd, d.prodl2cd, d.prodl3cd) is distinct from (g.prod_l1_cd, g.prod_l2_cd, g.prod_l3_cd);
    return null;
end $$;

create trigger waiting_discounts after insert on pi_master referencing new table as added for each statement
execute function place_discounts_of_new_goods();

-- A discount may reach a store before its class, which its brand has moved since.
create function place_discounts() returns trigger language plpgsql set search_path from current as $$
begin
    update dc_master d set prodl1cd = path[1], prodl2cd = path[2], send_yn = 'N'
    from (select dcmst_cd, classes_at_store((select brand_idx from directory.ecm_store_info s where s.store_idx = new.store_idx),
                                            store_idx, prodl1cd, prodl2cd, prodl3cd) as path
          from dc_master
          where store_idx = new.store_idx and prodcd is null and to_jsonb(new) ->> tg_argv[0] in (prodl2cd, prodl3cd)) p
    where (d.store_idx, d.dcmst_cd) = (new.store_idx, p.dcmst_cd) and (d.prodl1cd, d.prodl2cd) is distinct from (path[1], path[2]);
    return null;
end $$;

create trigger waiting_discounts after insert on pi_2 for each row execute function place_discounts('prod_l2_cd');
create trigger waiting_discounts after insert on pi_3 for each row execute function place_discounts('prod_l3_cd');

-- Schedules tell by these whether a store has named a class itself.
create function note_former_name() returns trigger language plpgsql set search_path from current as $$
begin
    insert into pi_former_name
    select old.store_idx, tg_argv[0] || (named ->> format('prod_l%s_cd', tg_argv[0])), named ->> format('prod_l%s_nm', tg_argv[0])
    from to_jsonb(old) named
    on conflict do nothing;
    return null;
end $$;
create trigger former_name after update of prod_l1_nm on pi_1 for each row
when (old.store_idx not like 'I%' and old.prod_l1_nm <> new.prod_l1_nm) execute function note_former_name('1');
create trigger former_name after update of prod_l2_nm on pi_2 for each row
when (old.store_idx not like 'I%' and old.prod_l2_nm <> new.prod_l2_nm) execute function note_former_name('2');
create trigger former_name after update of prod_l3_nm on pi_3 for each row
when (old.store_idx not like 'I%' and old.prod_l3_nm <> new.prod_l3_nm) execute function note_former_name('3');
