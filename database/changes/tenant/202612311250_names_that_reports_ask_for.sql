-- New stores have these by now. Profit and loss missed what was bought from the cash drawer, and no list had the payments
-- through these partners. A store's own categories keep their codes; the new ones follow the highest below 900, as none
-- follows 999.
insert into ac_master (store_idx, acct_gb, acct_cd, acct_nm, use_yn, send_yn)
select store_idx, '2', lpad((coalesce(last, 0) + n)::text, 3, '0'), name, 'Y', 'N'
from (select store_idx, max(substring(acct_cd from '^[0-8][0-9]{2}$')::integer) filter (where acct_gb = '2') as last,
             array_agg(acct_nm) filter (where acct_gb = '2') as names
      from ac_master group by 1) s,
     (values (1, '본사공급'), (2, '점포자재구입')) a (n, name)
where name = any (names) is not true
on conflict do nothing;
insert into dc_code (store_idx, dcgrp_cd, dc_cd, dc_nm, dc_seq, use_sw, use_yn, send_yn)
select store_idx, '0001', c.*, 0, 'N', 'N'
from (select distinct store_idx from dc_code) s, (values ('900016', '페이코', 17), ('900026', '모바일결제', 27)) c
on conflict do nothing;
