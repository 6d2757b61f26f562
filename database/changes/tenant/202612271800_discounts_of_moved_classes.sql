update dc_master d
set prodl1cd = g.prod_l1_cd, prodl2cd = g.prod_l2_cd, prodl3cd = g.prod_l3_cd, send_yn = 'N'
from pi_master g
where (g.store_idx, g.prod_cd) = (d.store_idx, d.prodcd)
  and (g.prod_l1_cd, g.prod_l2_cd, g.prod_l3_cd) is distinct from (d.prodl1cd, d.prodl2cd, d.prodl3cd);
-- Classes that lie elsewhere by now: first the small ones, but for namesakes, of which a brand has both; then the
-- middle ones.
update dc_master d set prodl2cd = c.prod_l2_cd, send_yn = 'N'
from pi_3 c
where (c.store_idx, c.prod_l3_cd) = (d.store_idx, d.prodl3cd) and d.prodcd is null
  and not exists (select from pi_3 h where (h.store_idx, h.prod_l2_cd, h.prod_l3_cd) = (d.store_idx, d.prodl2cd, d.prodl3cd))
  and not exists (select from pi_3 a join pi_3 b using (store_idx, prod_l3_cd)
                  where store_idx not like 'I%'
                    and (a.prod_l2_cd, b.prod_l2_cd, prod_l3_cd) = (d.prodl2cd, c.prod_l2_cd, c.prod_l3_cd));
update dc_master d set prodl1cd = c.prod_l1_cd, send_yn = 'N'
from pi_2 c
where (c.store_idx, c.prod_l2_cd) = (d.store_idx, d.prodl2cd) and d.prodcd is null
  and not exists (select from pi_2 h where (h.store_idx, h.prod_l1_cd, h.prod_l2_cd) = (d.store_idx, d.prodl1cd, d.prodl2cd));
