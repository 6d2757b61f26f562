update dc_master d
set prodl1cd = g.prod_l1_cd, prodl2cd = g.prod_l2_cd, prodl3cd = g.prod_l3_cd, send_yn = 'N'
from pi_master g
where (g.store_idx, g.prod_cd) = (d.store_idx, d.prodcd)
  and (g.prod_l1_cd, g.prod_l2_cd, g.prod_l3_cd) is distinct from (d.prodl1cd, d.prodl2cd, d.prodl3cd);
-- Classes that lie elsewhere by now: first the small ones, but for namesakes, of which a brand has both; then the
-- middle ones. A code that somebody has in more than ten places is left alone, as the work would grow with their square.
set local enable_nestloop = off;
with pi_3_place as (
    select store_idx, prod_l2_cd, prod_l3_cd
    from (select *, count(*) over (partition by store_idx, prod_l3_cd) as places from pi_3) p where places <= 10)
update dc_master d set prodl2cd = c.prod_l2_cd, send_yn = 'N'
from pi_3_place c
where (c.store_idx, c.prod_l3_cd) = (d.store_idx, d.prodl3cd) and d.prodcd is null
  and not exists (select from pi_3 h where (h.store_idx, h.prod_l2_cd, h.prod_l3_cd) = (d.store_idx, d.prodl2cd, d.prodl3cd))
  and not exists (select from pi_3_place a join pi_3_place b using (store_idx, prod_l3_cd)
                  where store_idx not like 'I%'
                    and (a.prod_l2_cd, b.prod_l2_cd, prod_l3_cd) = (d.prodl2cd, c.prod_l2_cd, c.prod_l3_cd));
with pi_2_place as (
    select store_idx, prod_l1_cd, prod_l2_cd
    from (select *, count(*) over (partition by store_idx, prod_l2_cd) as places from pi_2) p where places <= 10)
update dc_master d set prodl1cd = c.prod_l1_cd, send_yn = 'N'
from pi_2_place c
where (c.store_idx, c.prod_l2_cd) = (d.store_idx, d.prodl2cd) and d.prodcd is null
  and not exists (select from pi_2 h where (h.store_idx, h.prod_l1_cd, h.prod_l2_cd) = (d.store_idx, d.prodl1cd, d.prodl2cd));
reset enable_nestloop;
