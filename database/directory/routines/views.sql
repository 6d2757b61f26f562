create view view_storeinfo_all as
select b.franchise_idx, s.brand_idx, s.store_idx, s.store_nm
from ecm_store_info s join ecm_brand b using (brand_idx);
