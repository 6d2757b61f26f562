-- The recipes in use, each material once. The yield only shows in their costs.
create view recipe_use as
select store_idx as brand_idx, prod_cd, jaje_code, coalesce(sum(used_qty), 0) as used_qty
from erp_jaje_recipe where use_yn = 'Y' and jaje_code is not null
group by store_idx, prod_cd, jaje_code;

-- Those by which goods take materials out of a store, without what it has switched off.
create function recipes_of_store(store text) returns table (prod_cd text, jaje_code text, used_qty numeric) language sql stable
begin atomic
    select r.prod_cd, r.jaje_code, r.used_qty from recipe_use r
    where r.brand_idx = (select s.brand_idx from directory.ecm_store_info s where s.store_idx = store)
      and not exists (select from erp_store_pi_recipe_mng m where (m.store_idx, m.prod_cd, m.use_yn) = (store, r.prod_cd, 0));
end;
