-- Goods name their vendor by its code alone, and an import takes any code: join with the franchise too.
create view franchise_vendor as
select b.franchise_idx, v.store_idx, v.vendor_cd, v.vendor_nm
from cm_vendor v
left join directory.ecm_store_info s using (store_idx)
join directory.ecm_brand b on b.brand_idx = coalesce(s.brand_idx, v.store_idx);
