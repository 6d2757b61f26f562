-- A store's orders to its own suppliers, their receipts, and returns. Whoever saves one has locked the store and
-- made sure of the voucher's state.

-- Orders and returns under the same names. `day` is that of the delivery or return, 'YYYY-MM-DD'.
create view store_purchase as
select v.*, c.com_in_name, s.store_nm, s.brand_idx, b.brand_nm
from (select false as is_return, store_idx, or_statement_cd as voucher, or_m_com_cd as com_in_cd, or_m_date as ordered,
             or_m_in_date as day, or_m_state as stage, or_m_money as money, or_m_tax as tax, or_m_sum as total,
             or_m_sale_money as sale_money, or_m_sale_tax as sale_tax, or_m_sale_sum as sale_total, or_m_bigo as remark
      from erp_order_in_master
      union all
      select true, store_idx, re_statement_cd, re_m_com_cd, null, re_m_date, re_m_state, re_m_money, re_m_tax, re_m_sum,
             re_m_sale_money, re_m_sale_tax, re_m_sale_sum, re_m_bigo
      from erp_return_in_master) v
join erp_company_input c using (store_idx, com_in_cd)
join directory.ecm_store_info s using (store_idx)
join directory.ecm_brand b using (brand_idx);

create view store_purchase_line as
select false as is_return, store_idx, or_statement_cd as voucher, or_c_cd as line, or_c_mat_cd as mat_in_cd,
       or_c_standard as standard, or_c_unit as unit, or_c_cost as price, or_c_quamtity as quantity, or_c_money as money,
       or_c_tax as tax, or_c_sum as total, or_c_sale_money as sale_money, or_c_sale_tax as sale_tax,
       or_c_sale_sum as sale_total, or_c_sale_cost as sale_price
from erp_order_in_client
union all
select true, store_idx, re_statement_cd, re_c_cd, re_c_mat_cd, re_c_standard, re_c_unit, re_c_cost, re_c_quamtity,
       re_c_money, re_c_tax, re_c_sum, re_c_sale_money, re_c_sale_tax, re_c_sale_sum, re_c_sale_cost
from erp_return_in_client;

-- Differs as soon as somebody has changed the voucher or its receipt.
create function store_purchase_version(store text, key text) returns text language sql stable
return md5(concat(
    (select string_agg((day, remark)::text, '') from store_purchase where (store_idx, voucher) = (store, key)),
    (select string_agg((line, mat_in_cd, price, quantity)::text, '' order by line)
     from store_purchase_line where (store_idx, voucher) = (store, key)),
    (select string_agg((st_m_bigo, st_c_cost, st_c_quamtity)::text, '' order by st_c_cd)
     from erp_stockin_master join erp_stockin_client using (store_idx, st_statement_cd)
     where (store_idx, st_statement_cd) = (store, key))));

-- A price that was typed becomes the supplier's: it is neither the one saved before nor the one on offer, nor 0 for
-- goods that came free of charge.
create procedure record_typed_prices(work text, supplier text) language plpgsql set search_path from current as $$
declare
    typed record;
begin
    for typed in
        select w.* from erp_order_work_client w
        join erp_material_input m on (m.store_idx, m.mat_in_cd) = (w.store_idx, w.or_c_mat_cd)
        left join erp_order_in_client o on (o.store_idx, o.or_statement_cd, o.or_c_cd, o.or_c_mat_cd)
                                           = (w.store_idx, w.or_statement_cd, w.or_c_cd, w.or_c_mat_cd)
        left join erp_stockin_client r on (r.store_idx, r.st_statement_cd, r.st_c_cd) = (o.store_idx, o.or_statement_cd, o.or_c_cd)
        where w.or_work_cd = work and w.or_c_cost is distinct from coalesce(r.st_c_cost, o.or_c_cost)
          and w.or_c_cost not in (0, coalesce(store_supplier_price(w.store_idx, w.or_c_mat_cd, supplier), m.mat_in_purchase_money, 0))
        order by w.or_c_cd
    loop
        call material_cost_input_history(typed.store_idx, typed.or_c_mat_cd, supplier, typed.or_c_cost::text);
    end loop;
end $$;

-- Work lines as they are saved, numbered without gaps; sale amounts follow the quantity.
create function store_purchase_work(work text, keeps_empty boolean)
returns table (line integer, mat_in_cd text, standard text, unit text, price numeric, quantity numeric, money numeric,
               tax numeric, total numeric, sale_money numeric, sale_tax numeric, sale_total numeric, sale_price numeric)
language sql stable
begin atomic
    select row_number() over (order by or_c_cd)::integer, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity,
           or_c_money, or_c_tax, or_c_sum, a.money, a.tax, a.total, or_c_sale_cost
    from erp_order_work_client w
    left join lateral store_material_amounts(w.store_idx, or_c_mat_cd, or_c_quamtity * or_c_sale_cost) a
        on or_c_sale_cost is not null
    where or_work_cd = work and (keeps_empty or or_c_quamtity <> 0);
end;

create procedure sum_store_order(store text, key text) language sql set search_path from current as $$
update erp_order_in_master
set (or_m_money, or_m_tax, or_m_sum, or_m_sale_money, or_m_sale_tax, or_m_sale_sum) = (
    select coalesce(sum(or_c_money), 0), coalesce(sum(or_c_tax), 0), coalesce(sum(or_c_sum), 0),
           coalesce(sum(or_c_sale_money), 0), coalesce(sum(or_c_sale_tax), 0), coalesce(sum(or_c_sale_sum), 0)
    from erp_order_in_client where (store_idx, or_statement_cd) = (store, key))
where (store_idx, or_statement_cd) = (store, key)
$$;

create procedure save_store_order(work text, store text, key text, supplier text, day text, remark text)
language plpgsql set search_path from current as $$
declare
    existed boolean;
begin
    call record_typed_prices(work, supplier);
    update erp_order_in_master set or_m_in_date = day, or_m_bigo = remark where (store_idx, or_statement_cd) = (store, key);
    existed := found;
    if not existed then
        insert into erp_order_in_master (store_idx, or_statement_cd, or_m_com_cd, or_m_in_date, or_m_date, or_m_state, or_m_bigo)
        values (store, key, supplier, day, sysdate(), '발주완료', remark);
    end if;
    delete from erp_order_in_client where (store_idx, or_statement_cd) = (store, key);
    insert into erp_order_in_client
        (store_idx, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity, or_c_money,
         or_c_tax, or_c_sum, or_c_sale_money, or_c_sale_tax, or_c_sale_sum, or_c_sale_cost)
    select store, key, * from store_purchase_work(work, existed);
    call sum_store_order(store, key);
end $$;

create procedure save_store_return(work text, store text, key text, supplier text, day text, remark text)
language plpgsql set search_path from current as $$
declare
    existed constant boolean := exists (select from erp_return_in_master where (store_idx, re_statement_cd) = (store, key));
    materials integer;
begin
    if existed then
        call erp_material_save_roof(store, work, '반품삭제', materials);
        delete from erp_return_in_client where (store_idx, re_statement_cd) = (store, key);
    else
        insert into erp_return_in_master (store_idx, re_statement_cd, re_m_com_cd, re_m_state) values (store, key, supplier, '반품준비');
    end if;
    insert into erp_return_in_client
        (store_idx, re_statement_cd, re_c_cd, re_c_mat_cd, re_c_standard, re_c_unit, re_c_cost, re_c_quamtity, re_c_money,
         re_c_tax, re_c_sum, re_c_sale_money, re_c_sale_tax, re_c_sale_sum, re_c_sale_cost)
    select store, key, * from store_purchase_work(work, existed);
    update erp_return_in_master
    set re_m_date = day, re_m_bigo = remark, (re_m_money, re_m_tax, re_m_sum, re_m_sale_money, re_m_sale_tax, re_m_sale_sum) = (
        select sum(money), sum(tax), sum(total), coalesce(sum(sale_money), 0), coalesce(sum(sale_tax), 0), coalesce(sum(sale_total), 0)
        from store_purchase_work(work, false))
    where (store_idx, re_statement_cd) = (store, key);
    call erp_material_save_roof(store, work, case when existed then '반품수정' else '반품입고' end, materials);
end $$;

-- What came short waits in a line of its own. Settled lines stay as they are.
create procedure note_missing_lines(store text, key text) language sql set search_path from current as $$
delete from erp_yet_stockin_client y
where (store_idx, yet_or_statement_cd, yet_state) = (store, key, '미입고등록')
  and not exists (select from erp_order_in_client o
                  join erp_stockin_client r on (r.store_idx, r.st_statement_cd, r.st_c_cd) = (store, key, o.or_c_cd)
                  where (o.store_idx, o.or_statement_cd, o.or_c_cd) = (store, key, y.yet_c_cd) and st_c_quamtity < or_c_quamtity);
insert into erp_yet_stockin_client as y
    (store_idx, yet_statement_cd, yet_or_statement_cd, yet_c_cd, yet_c_mat_cd, yet_c_standard, yet_c_unit, yet_c_cost,
     yet_c_quamtity, yet_c_money, yet_c_tax, yet_c_sum, yet_state, yet_m_com_cd, yet_m_in_date, yet_m_date, yet_create_date)
select store, key, key, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, st_c_cost, or_c_quamtity - st_c_quamtity, a.*,
       '미입고등록', or_m_com_cd, to_char(or_m_date, 'YYYY-MM-DD'), or_m_in_date, to_char(current_date, 'YYYY-MM-DD')
from erp_order_in_master h
join erp_order_in_client o using (store_idx, or_statement_cd)
join erp_stockin_client r on (r.store_idx, r.st_statement_cd, r.st_c_cd) = (store, key, o.or_c_cd)
cross join lateral store_material_amounts(store, or_c_mat_cd, (or_c_quamtity - st_c_quamtity) * st_c_cost) a
where (h.store_idx, h.or_statement_cd) = (store, key) and st_c_quamtity < or_c_quamtity
on conflict (store_idx, yet_statement_cd, yet_c_cd, yet_c_mat_cd) do update
set (yet_c_cost, yet_c_quamtity, yet_c_money, yet_c_tax, yet_c_sum, yet_m_date)
    = (excluded.yet_c_cost, excluded.yet_c_quamtity, excluded.yet_c_money, excluded.yet_c_tax, excluded.yet_c_sum, excluded.yet_m_date),
    yet_new_c_quamtity = case when y.yet_c_quamtity = excluded.yet_c_quamtity then y.yet_new_c_quamtity end
where y.yet_state = '미입고등록';
$$;

create procedure save_store_receipt(work text, store text, key text, supplier text, day text, remark text)
language plpgsql set search_path from current as $$
declare
    existed constant boolean := exists (select from erp_stockin_master where (store_idx, st_statement_cd) = (store, key));
    materials integer;
begin
    call record_typed_prices(work, supplier);
    call erp_material_save_roof(store, work, '자재삭제', materials);
    delete from erp_stockin_client where (store_idx, st_statement_cd) = (store, key);
    delete from erp_stockin_master where (store_idx, st_statement_cd) = (store, key);
    insert into erp_stockin_master
        (store_idx, st_statement_cd, st_or_statement_cd, st_m_com_cd, st_m_date, st_m_bigo, st_m_money, st_m_tax, st_m_sum)
    select store, key, key, supplier, day, remark, sum(or_c_money), sum(or_c_tax), sum(or_c_sum)
    from erp_order_work_client where or_work_cd = work;
    insert into erp_stockin_client
        (store_idx, st_statement_cd, st_or_statement_cd, st_c_cd, st_c_mat_cd, st_c_standard, st_c_unit, st_c_cost,
         st_c_quamtity, st_c_money, st_c_tax, st_c_sum)
    select store, key, key, or_c_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity, or_c_money, or_c_tax, or_c_sum
    from erp_order_work_client where or_work_cd = work;
    update erp_order_in_master set or_m_state = '입고완료', or_m_in_date = day where (store_idx, or_statement_cd) = (store, key);
    call erp_material_save_roof(store, work, case when existed then '자재수정' else '자재입고' end, materials);
    call note_missing_lines(store, key);
end $$;

-- These three lock the store themselves, and fail when the voucher has left its state.

create procedure delete_store_order(store text, key text) language plpgsql set search_path from current as $$
begin
    perform lock_owner(store);
    delete from erp_order_in_master where (store_idx, or_statement_cd, or_m_state) = (store, key, '발주완료');
    if not found then raise '이미 변경되었거나 삭제된 자료입니다.'; end if;
    delete from erp_order_in_client where (store_idx, or_statement_cd) = (store, key);
end $$;

create procedure delete_store_return(store text, key text) language plpgsql set search_path from current as $$
declare
    materials integer;
begin
    perform lock_owner(store);
    perform from erp_return_in_master where (store_idx, re_statement_cd, re_m_state) = (store, key, '반품준비') for update;
    if not found then raise '이미 변경되었거나 삭제된 자료입니다.'; end if;
    call erp_material_save_roof(store, key, '반품삭제', materials);
    delete from erp_return_in_client where (store_idx, re_statement_cd) = (store, key);
    delete from erp_return_in_master where (store_idx, re_statement_cd) = (store, key);
end $$;

create procedure delete_store_receipt(store text, key text) language plpgsql set search_path from current as $$
declare
    materials integer;
begin
    perform lock_owner(store);
    update erp_order_in_master set or_m_state = '발주완료' where (store_idx, or_statement_cd, or_m_state) = (store, key, '입고완료');
    if not found then raise '이미 변경되었거나 삭제된 자료입니다.'; end if;
    call erp_material_save_roof(store, key, '자재삭제', materials);
    delete from erp_yet_stockin_client where (store_idx, yet_or_statement_cd) = (store, key);
    delete from erp_stockin_client where (store_idx, st_statement_cd) = (store, key);
    delete from erp_stockin_master where (store_idx, st_statement_cd) = (store, key);
end $$;
