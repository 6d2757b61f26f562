update dc_master d
set prodl1cd = g.prod_l1_cd, prodl2cd = g.prod_l2_cd, prodl3cd = g.prod_l3_cd, send_yn = 'N'
from pi_master g
where (g.store_idx, g.prod_cd) = (d.store_idx, d.prodcd)
  and (g.prod_l1_cd, g.prod_l2_cd, g.prod_l3_cd) is distinct from (d.prodl1cd, d.prodl2cd, d.prodl3cd);
