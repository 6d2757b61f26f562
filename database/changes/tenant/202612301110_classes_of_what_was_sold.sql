-- Large classes that were deleted after goods had been sold in them: reports leave out what has no class. They come back
-- stopped, unless goods still lie in them, under the name that their brand has for them.
insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, seq, use_yn)
select lost.store_idx, lost.prod_l1_cd, coalesce(b.prod_l1_nm, lost.prod_l1_cd),
       (select coalesce(max(seq), 0) from pi_1 c where c.store_idx = lost.store_idx)
           + row_number() over (partition by lost.store_idx order by lost.prod_l1_cd),
       case when exists (select from pi_master g where (g.store_idx, g.prod_l1_cd) = (lost.store_idx, lost.prod_l1_cd))
            then 'Y' else 'N' end
from (select store_idx, o.prod_l1_cd
      from (select distinct store_idx, prod_cd, prod_l1_cd from os_order where prod_l1_cd ~ '^[0-9]{4}$') o
      join pi_master using (store_idx, prod_cd)
      except select store_idx, prod_l1_cd from pi_1) lost
left join directory.ecm_store_info s on s.store_idx = lost.store_idx
left join pi_1 b on (b.store_idx, b.prod_l1_cd) = (s.brand_idx, lost.prod_l1_cd);
