-- What a store buys for itself: its materials and what they cost.

-- Unit and tax name are null where the code lists lack the code.
create view store_material as
select m.*, l.mat_class_name as lname, c.mat_class_name as mname, s.mat_class_name as sname,
       u.pimaster_unit_gb_name, t.pimaster_tax_sw_name, k.mat_quamtity
from erp_material_input m
left join erp_material_class_input l
    on (l.store_idx, l.mat_class_l1_cd, l.mat_class_m1_cd, l.mat_class_s1_cd) = (m.store_idx, m.mat_in_class_l1_cd, '0000', '0000')
left join erp_material_class_input c
    on (c.store_idx, c.mat_class_l1_cd, c.mat_class_m1_cd, c.mat_class_s1_cd)
       = (m.store_idx, m.mat_in_class_l1_cd, nullif(m.mat_in_class_m1_cd, '0000'), '0000')
left join erp_material_class_input s
    on (s.store_idx, s.mat_class_l1_cd, s.mat_class_m1_cd, s.mat_class_s1_cd)
       = (m.store_idx, m.mat_in_class_l1_cd, m.mat_in_class_m1_cd, nullif(m.mat_in_class_s1_cd, '0000'))
left join directory.system_option_list u on u.pimaster_unit_gb_cd = m.mat_in_purchase_unit
left join directory.system_option_list t on t.pimaster_tax_sw_cd = trim(m.mat_in_tax_division)
left join erp_material k on (k.store_idx, k.mat_cd) = (m.store_idx, m.mat_in_cd);

-- The usual filters. The supplier 'NOT_DEFINE' finds the materials that nobody offers.
create function find_store_materials(store text, class_1 text default null, class_2 text default null,
                                     class_3 text default null, in_use text default null, barcode text default null,
                                     name text default null, supplier text default null)
returns setof store_material language sql stable
begin atomic
    select m.* from store_material m
    where m.store_idx = store and (m.mat_in_class_l1_cd = class_1 or class_1 is null)
      and (m.mat_in_class_m1_cd = class_2 or class_2 is null) and (m.mat_in_class_s1_cd = class_3 or class_3 is null)
      and (m.mat_in_use_yn = in_use or in_use is null) and (m.mat_in_barcode = barcode or barcode is null)
      and has_text(m.mat_in_name, name)
      and (supplier is null or (supplier <> 'NOT_DEFINE') = exists (
               select from erp_material_cost_input c
               where (c.store_idx, c.mc_mat_cd) = (m.store_idx, m.mat_in_cd) and supplier in (c.mc_com_cd, 'NOT_DEFINE')));
end;

-- The newest price; null when the supplier has none.
create function store_supplier_price(store text, material text, supplier text, in_use_only boolean default false)
returns numeric language sql stable
return (select mc_mat_pu_cost from erp_material_cost_input
        where (store_idx, mc_mat_cd, mc_com_cd) = (store, material, supplier) and (mc_in_use_yn = 'Y' or not in_use_only)
        order by mc_acc_cd desc limit 1);

create procedure material_cost_input_history(arg_store_idx text, arg_mc_mat_cd text, mc_com_cd text, mc_mat_pu_cost text)
language sql set search_path from current as $$
insert into erp_material_cost_input (store_idx, mc_mat_cd, mc_com_cd, mc_mat_pu_cost, mc_in_date, mc_in_use_yn)
values ($1, $2, $3, $4::numeric, to_char(current_date, 'YYYY-MM-DD'), 'Y')
$$;

-- Quantity times price, split by the tax kind of the material.
create function store_material_amounts(store text, material text, amount numeric)
returns table (money numeric, tax numeric, total numeric) language sql stable
begin atomic
    select a.money, a.tax, a.total
    from (select (select trim(mat_in_tax_division) from erp_material_input
                  where (store_idx, mat_in_cd) = (store, material))) k (kind)
    cross join lateral split_tax(amount, k.kind = '1', k.kind = '2') a;
end;
