-- Head office's own classes of the goods of a brand ("ERP집계분류"). Whoever changes them locks the brand.

-- The three levels as one list. A code is single within a brand and level.
create view erp_class as
select 1 as level, store_idx as brand_idx, null as parent_cd, prod_l1_cd as code, prod_l1_nm as name, seq, use_yn,
       upper(virtual) = 'N' as is_listed
from pi_1_erp_group
union all
select 2, store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm, seq, use_yn, upper(virtual) = 'N' from pi_2_erp_group
union all
select 3, store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, seq, use_yn, upper(virtual) = 'N' from pi_3_erp_group;

-- Deletes a class that holds neither classes nor goods, returns 1 and names the one that followed it.
create procedure pi_erp_group_delete(storeidx text, pi integer, prodl1cd text, prodl2cd text, prodl3cd text,
                                     out return_value integer, out return_msg text,
                                     out prodl1_next text, out prodl2_next text, out prodl3_next text)
language plpgsql set search_path from current as $$
declare
    meant erp_class;
    following_cd text;
begin
    perform lock_owner(storeidx);
    return_value := 0;
    select * into meant from erp_class
    where brand_idx = storeidx and level = pi and code = (array[prodl1cd, prodl2cd, prodl3cd])[pi]
      and parent_cd is not distinct from (array[null, prodl1cd, prodl2cd])[pi];
    if not found then
        return_msg := '이미 삭제된 분류입니다.';
    elsif exists (select from erp_class where brand_idx = storeidx and level = pi + 1 and parent_cd = meant.code) then
        return_msg := '하위 분류가 존재하여 삭제할 수 없습니다.';
    elsif exists (select from pi_master_erp_group
                  where store_idx = storeidx and (array[prod_l1_cd, prod_l2_cd, prod_l3_cd])[pi] = meant.code) then
        return_msg := '등록된 상품이 존재하여 삭제할 수 없습니다.';
    end if;
    if return_msg is not null then return; end if;

    select code into following_cd from erp_class
    where brand_idx = storeidx and level = pi and parent_cd is not distinct from meant.parent_cd and is_listed
      and (seq, code) > (meant.seq, meant.code)
    order by seq, code limit 1;
    case pi
        when 1 then
            delete from pi_1_erp_group where (store_idx, prod_l1_cd) = (storeidx, prodl1cd);
            prodl1_next := following_cd;
        when 2 then
            delete from pi_2_erp_group where (store_idx, prod_l1_cd, prod_l2_cd) = (storeidx, prodl1cd, prodl2cd);
            prodl2_next := following_cd;
        when 3 then
            delete from pi_3_erp_group where (store_idx, prod_l2_cd, prod_l3_cd) = (storeidx, prodl2cd, prodl3cd);
            prodl3_next := following_cd;
    end case;
    return_value := 1;
end $$;

-- One place up (1) or down (2) among its siblings; at the end it stays.
create procedure prod_erp_group_seq_change(storeidx text, pi integer, arrow integer, prodl1cd text, prodl2cd text, prodl3cd text)
language plpgsql set search_path from current as $$
begin
    perform lock_owner(storeidx);
    perform move_place(format('pi_%s_erp_group', pi)::regclass, 'seq', case arrow when 1 then -1 else 1 end,
                       array['store_idx', storeidx, 'virtual', 'N'] || case pi when 2 then array['prod_l1_cd', prodl1cd]
                                                                               when 3 then array['prod_l2_cd', prodl2cd] end,
                       array[format('prod_l%s_cd', pi), (array[prodl1cd, prodl2cd, prodl3cd])[pi]]);
end $$;

-- Puts those of the goods into a class that are in none yet, and counts them. Null when the class is gone.
create function assign_erp_goods(brand text, large text, middle text, small text, goods text[]) returns integer
language plpgsql set search_path from current as $$
declare
    added integer;
begin
    perform lock_owner(brand);
    if (select count(*) from erp_class
        where brand_idx = brand and code = (array[large, middle, small])[level]
          and parent_cd is not distinct from (array[null, large, middle])[level]) < num_nonnulls(large, middle, small) then
        return null;
    end if;
    insert into pi_master_erp_group (store_idx, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm)
    select store_idx, prod_cd, large, middle, small, prod_nm from pi_master where store_idx = brand and prod_cd = any(goods)
    on conflict do nothing;
    get diagnostics added = row_count;
    return added;
end $$;

-- Locks the brand, and tells whether a class is still the one that its user saw: the code of a deleted one goes to the next.
create function holds_erp_class(brand text, of_level integer, seen_code text, seen_name text) returns boolean
language plpgsql set search_path from current as $$
begin
    perform lock_owner(brand);
    return exists (select from erp_class
                   where brand_idx = brand and level = of_level and code = seen_code and name is not distinct from seen_name);
end $$;
