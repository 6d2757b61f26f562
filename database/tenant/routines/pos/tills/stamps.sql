-- What may collect stamps, and whether it does. A blank key is no goods.
create view stamp_goods as
select store_idx, prod_cd, prod_nm, prod_l1_cd, use_yn, coalesce(dccode_use, 'Y') = 'Y' as collects
from pi_master where virtual is distinct from 'Y';

-- Makes the stores collect stamps by the rules of their brand. Their tills get statements, which they carry out
-- in the order of the queue; the goods of the stores on the server stay as they are.
create procedure send_stamps(brand text, stores text[]) language plpgsql set search_path from current as $$
declare
    job constant text := sql_get_seq('I', 'ERPSTAMPSEND', 6);
    moment constant text := sysdate_text();
    goods_on constant text[] := array(
        select $q$ Update PI_Master Set  DcCode_Use = 'Y',  Send_Yn = 'Y'  Where Prod_Cd In ( $q$
               || string_agg('''' || replace(prod_cd, '''', '''''') || '''', ',' order by prod_cd) || ' ) '
        from (select prod_cd, (row_number() over (order by prod_cd) - 1) / 300 as batch
              from stamp_goods where store_idx = brand and collects) g
        group by batch order by batch);
    store text;
begin
    insert into erp_stamp_prodcd_send (idx, prod_cd, reg_dt)
    select job, prod_cd, moment from stamp_goods where store_idx = brand and use_yn = 'Y' and collects;
    foreach store in array stores loop
        insert into erp_stamp_store_send (idx, store_idx, reg_dt) values (job, store, moment);
        update dc_code set bigo = 'BRAND', use_yn = 'Y', send_yn = 'Y' where store_idx = store and dc_cd = '900070';
        insert into os_trans_bigdata (store_idx, tb_id, func, key_field)
        select store, case n when 1 then 'DC_CODE' else 'PI_MASTER' end, '1', command
        from unnest(array[$q$ Update DC_CODE Set  Bigo = 'BRAND',  Use_Yn = 'Y',  Send_Yn = 'Y'  Where DC_CD = '900070' $q$,
                          $q$ Update PI_Master Set  DcCode_Use = 'N',  Send_Yn = 'Y' $q$] || goods_on)
             with ordinality c (command, n)
        order by n;
    end loop;
end $$;
