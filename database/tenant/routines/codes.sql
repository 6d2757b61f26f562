-- Codes that the database gives to new rows. They have a fixed width, so that they sort as text.

-- Links between logins.
create function give_link_key() returns trigger language plpgsql set search_path from current as $$
begin
    new.mst_sub_idx := sql_get_seq('I', 'ERPUSERAUTOLOGIN', 5);
    return new;
end $$;
create trigger key before insert on erp_user_auto_login for each row when (new.mst_sub_idx is null)
execute function give_link_key();

-- Materials and their classes: codes above 20000 belong to the master of a franchise group, whose members use
-- them beside their own.
create function is_group_master(franchise text) returns boolean language sql stable
begin atomic
    select exists (select from edm_franchise_erp_option
                   where franchise_idx = franchise and option_cd = 'FRANCHISE_GROUP_MASTER'
                     and option_01 = 'M' and use_yn = 'Y');
end;

-- Further brands of a new large class join it by its name.
create function join_large_class() returns trigger language plpgsql set search_path from current as $$
begin
    select jaje_l1_cd into new.jaje_l1_cd
    from ecm_jaje_pi_1 where franchise_idx = new.franchise_idx and jaje_l1_nm = new.jaje_l1_nm limit 1;
    return new;
end $$;
create trigger class_of_name before insert on ecm_jaje_pi_1 for each row when (new.jaje_l1_cd is null)
execute function join_large_class();

create trigger code_of_group before insert on ecm_jaje_master for each row
when (new.jaje_code is null and is_group_master(new.franchise_idx))
execute function give_code('jaje_code', '20001', '99999', 'franchise_idx');
create trigger code_of_own before insert on ecm_jaje_master for each row when (new.jaje_code is null)
execute function give_code('jaje_code', '10001', '20000', 'franchise_idx');

create trigger code_of_group before insert on ecm_jaje_pi_1 for each row
when (new.jaje_l1_cd is null and is_group_master(new.franchise_idx))
execute function give_code('jaje_l1_cd', '20001', '99999', 'franchise_idx');
create trigger code_of_own before insert on ecm_jaje_pi_1 for each row when (new.jaje_l1_cd is null)
execute function give_code('jaje_l1_cd', '10001', '20000', 'franchise_idx');

create trigger code_of_group before insert on ecm_jaje_pi_2 for each row
when (new.jaje_l2_cd is null and is_group_master(new.franchise_idx))
execute function give_code('jaje_l2_cd', '20001', '99999', 'franchise_idx');
create trigger code_of_own before insert on ecm_jaje_pi_2 for each row when (new.jaje_l2_cd is null)
execute function give_code('jaje_l2_cd', '10001', '20000', 'franchise_idx');

create trigger code_of_group before insert on ecm_jaje_pi_3 for each row
when (new.jaje_l3_cd is null and is_group_master(new.franchise_idx))
execute function give_code('jaje_l3_cd', '20001', '99999', 'franchise_idx');
create trigger code_of_own before insert on ecm_jaje_pi_3 for each row when (new.jaje_l3_cd is null)
execute function give_code('jaje_l3_cd', '10001', '20000', 'franchise_idx');

-- Regions and trade areas: those of a group leave room for what a member had before it joined.
create trigger code_of_group before insert on ecm_zone for each row
when (new.zone_code is null and is_group_master(new.franchise_idx))
execute function give_code('zone_code', '101', '999', 'franchise_idx', 'zone_type');
create trigger code_of_own before insert on ecm_zone for each row when (new.zone_code is null)
execute function give_code('zone_code', '001', '999', 'franchise_idx', 'zone_type');

-- What names a code of the tills' goods, their classes and their discounts or of a sub-centre, also when its own row is
-- gone. Former states of goods stand for what was sold in their classes.
create view named_code (owner, kind, code, is_past) as
select store_idx, 'prod_cd', prod_cd, false from pi_master
union all select store_idx, 'prod_l1_cd', prod_l1_cd, false from pi_1
union all select store_idx, 'prod_l2_cd', prod_l2_cd, false from pi_2
union all select store_idx, 'prod_l3_cd', prod_l3_cd, false from pi_3
union all select store_idx, 'dc_cd', dc_cd, false from dc_code
union all select store_idx, 'dcmst_cd', dcmst_cd, false from dc_master
union all select store_idx, 'dc_cd', dc_cd, false from dc_master
union all select store_idx, 'prod_cd', prodcd, false from dc_master
union all select store_idx, 'prod_l1_cd', prodl1cd, false from dc_master
union all select store_idx, 'prod_l2_cd', prodl2cd, false from dc_master
union all select store_idx, 'prod_l3_cd', prodl3cd, false from dc_master
union all select brand_idx, 'prod_cd', prod_cd, false from erp_schedule join erp_schedule_type1_goods using (schedule_idx)
union all select brand_idx, 'prod_cd', prod_cd, false from erp_schedule join erp_schedule_type3_sltitem using (schedule_idx)
union all select brand_idx, 'dc_cd', dc_cd, false from erp_schedule join erp_schedule_type2_dccode using (schedule_idx)
union all select store_idx, 'prod_l1_cd', prod_l1_cd, true from pi_master_history
union all select store_idx, 'prod_l2_cd', prod_l2_cd, true from pi_master_history
union all select store_idx, 'prod_l3_cd', prod_l3_cd, true from pi_master_history
union all select franchise_idx, 'sub_center_code', sub_center_code, false from ecm_sub_controlcenter
union all select franchise_idx, 'sub_center_code', jaje_acronym, false from ecm_jaje_master;

-- Whether a code of a brand or store is named at one of its stores or its brand: schedules bring codes from one to the other.
create function is_named_nearby(of_owner text, of_kind text, of_code text) returns boolean language sql stable
return exists (select from named_code
               where owner = any (array(select unnest(array[brand_idx, store_idx]) from directory.ecm_store_info
                                        where of_owner in (brand_idx, store_idx)))
                 and kind = of_kind and code = of_code and not is_past);

-- The next code for something new of a store, brand or franchise, which no row names: it follows the highest one, or the
-- range begins anew after its end. A brand has many stores, so these are asked for single codes only.
create function free_code(of_owner text, of_kind text, first_code text, last_code text) returns text
language plpgsql set search_path from current as $$
declare
    next_code text;
begin
    perform pg_advisory_xact_lock(hashtext(of_kind), hashtext(current_schema()));
    for next_code in
        with named as materialized (
            select distinct code from named_code where owner = of_owner and kind = of_kind
        ), own as materialized (
            select code from named
            where code between first_code and last_code and length(code) = length(first_code) and code !~ '\D'
        ), highest (number) as (select coalesce(max(code)::integer, first_code::integer - 1) from own)
        select code
        from (select generate_series(number + 1, last_code::integer) from highest
              union all select generate_series(first_code::integer, number) from highest) candidate (number),
             lpad(number::text, length(first_code), '0') code
        where code not in (table own)
    loop
        if not is_named_nearby(of_owner, of_kind, next_code) then return next_code; end if;
    end loop;
    raise 'no % is left between % and %', of_kind, first_code, last_code;
end $$;

create function give_free_code() returns trigger language plpgsql set search_path from current as $$
begin
    return jsonb_populate_record(new, jsonb_build_object(tg_argv[0], free_code(new.store_idx, tg_argv[0], tg_argv[1], tg_argv[2])));
end $$;

-- Classes of POS goods, and head office's aggregation of them: a code, and the last place among the siblings.
-- A store's own begin with 9, because those of its brand arrive under their codes.
create trigger code_of_store before insert on pi_1 for each row when (new.prod_l1_cd is null and new.store_idx like 'I%')
execute function give_free_code('prod_l1_cd', '9001', '9999');
create trigger code_of_brand before insert on pi_1 for each row when (new.prod_l1_cd is null and new.store_idx not like 'I%')
execute function give_free_code('prod_l1_cd', '0001', '8999');
create trigger place before insert on pi_1 for each row when (new.seq is null)
execute function give_code('seq', '1', '', 'store_idx');
create trigger code_of_store before insert on pi_2 for each row when (new.prod_l2_cd is null and new.store_idx like 'I%')
execute function give_free_code('prod_l2_cd', '9001', '9999');
create trigger code_of_brand before insert on pi_2 for each row when (new.prod_l2_cd is null and new.store_idx not like 'I%')
execute function give_free_code('prod_l2_cd', '0001', '8999');
create trigger place before insert on pi_2 for each row when (new.seq is null)
execute function give_code('seq', '1', '', 'store_idx', 'prod_l1_cd');
create trigger code_of_store before insert on pi_3 for each row when (new.prod_l3_cd is null and new.store_idx like 'I%')
execute function give_free_code('prod_l3_cd', '9001', '9999');
create trigger code_of_brand before insert on pi_3 for each row when (new.prod_l3_cd is null and new.store_idx not like 'I%')
execute function give_free_code('prod_l3_cd', '0001', '8999');
create trigger place before insert on pi_3 for each row when (new.seq is null)
execute function give_code('seq', '1', '', 'store_idx', 'prod_l2_cd');
create trigger code before insert on pi_1_erp_group for each row when (new.prod_l1_cd is null)
execute function give_code('prod_l1_cd', '0001', '9999', 'store_idx');
create trigger place before insert on pi_1_erp_group for each row when (new.seq is null)
execute function give_code('seq', '1', '', 'store_idx');
create trigger code before insert on pi_2_erp_group for each row when (new.prod_l2_cd is null)
execute function give_code('prod_l2_cd', '0001', '9999', 'store_idx');
create trigger place before insert on pi_2_erp_group for each row when (new.seq is null)
execute function give_code('seq', '1', '', 'store_idx', 'prod_l1_cd');
create trigger code before insert on pi_3_erp_group for each row when (new.prod_l3_cd is null)
execute function give_code('prod_l3_cd', '0001', '9999', 'store_idx');
create trigger place before insert on pi_3_erp_group for each row when (new.seq is null)
execute function give_code('seq', '1', '', 'store_idx', 'prod_l2_cd');

-- POS goods: a store's own begin with 9.
create trigger code_of_store before insert on pi_master for each row
when (new.prod_cd is null and new.store_idx like 'I%')
execute function give_free_code('prod_cd', '900001', '999999');
create trigger code_of_brand before insert on pi_master for each row
when (new.prod_cd is null and new.store_idx not like 'I%')
execute function give_free_code('prod_cd', '000001', '899999');

create trigger code before insert on ss_peripheral for each row when (new.pos_no is null)
execute function give_code('pos_no', '001', '999', 'store_idx');
create trigger place before insert on ss_peripheral for each row when (new.pos_seq is null)
execute function give_code('pos_seq', '1', '', 'store_idx');

-- Cash in and out: items are numbered through all categories of a kind; 001 is the float of the till.
create trigger code before insert on ac_master for each row when (new.acct_cd is null)
execute function give_code('acct_cd', '001', '999', 'store_idx', 'acct_gb');
create trigger code before insert on ac_detail for each row when (new.det_cd is null)
execute function give_code('det_cd', '002', '999', 'store_idx', 'acct_gb');

create trigger code before insert on ei_employee for each row when (new.emp_no is null)
execute function give_code('emp_no', '0001', '9999', 'store_idx');

create trigger code before insert on cm_addr1 for each row when (new.addr1_cd is null)
execute function give_code('addr1_cd', '001', '999', 'store_idx');
create trigger code before insert on cm_addr2 for each row when (new.addr2_cd is null)
execute function give_code('addr2_cd', '001', '999', 'store_idx', 'addr1_cd');
create trigger code before insert on cm_addr3 for each row when (new.addr3_cd is null)
execute function give_code('addr3_cd', '001', '999', 'store_idx', 'addr1_cd', 'addr2_cd');

-- A store's own materials, suppliers, prices and recipes.
create trigger code before insert on erp_material_input for each row when (new.mat_in_cd is null)
execute function give_code('mat_in_cd', '0001', '9999', 'store_idx');
create trigger code before insert on erp_company_input for each row when (new.com_in_cd is null)
execute function give_code('com_in_cd', '0001', '9999', 'store_idx');
create trigger code before insert on erp_material_cost_input for each row when (new.mc_in_cd is null)
execute function give_code('mc_in_cd', '1', '', 'store_idx');
create trigger place before insert on erp_material_cost_input for each row when (new.mc_acc_cd is null)
execute function give_code('mc_acc_cd', '1', '', 'store_idx', 'mc_mat_cd', 'mc_com_cd');
create trigger code before insert on erp_recipe_input for each row when (new.re_in_cd is null)
execute function give_code('re_in_cd', '1', '', 'store_idx');

-- A new class names its parents only; the levels below its own are 0000.
create function close_levels_below() returns trigger language plpgsql as $$
begin
    if new.mat_class_l1_cd is null then new.mat_class_m1_cd := '0000'; end if;
    if new.mat_class_l1_cd is null or new.mat_class_m1_cd is null then new.mat_class_s1_cd := '0000'; end if;
    return new;
end $$;
create trigger a_levels before insert on erp_material_class_input for each row execute function close_levels_below();
create trigger code_1 before insert on erp_material_class_input for each row when (new.mat_class_l1_cd is null)
execute function give_code('mat_class_l1_cd', '0001', '9999', 'store_idx');
create trigger code_2 before insert on erp_material_class_input for each row when (new.mat_class_m1_cd is null)
execute function give_code('mat_class_m1_cd', '0001', '9999', 'store_idx', 'mat_class_l1_cd');
create trigger code_3 before insert on erp_material_class_input for each row when (new.mat_class_s1_cd is null)
execute function give_code('mat_class_s1_cd', '0001', '9999', 'store_idx', 'mat_class_l1_cd', 'mat_class_m1_cd');
