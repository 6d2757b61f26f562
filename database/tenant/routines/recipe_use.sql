-- The recipes in use, each material once. The yield only shows in their costs.
create view recipe_use as
select store_idx as brand_idx, prod_cd, jaje_code, coalesce(sum(used_qty), 0) as used_qty
from erp_jaje_recipe where use_yn = 'Y' and jaje_code is not null
group by store_idx, prod_cd, jaje_code;
