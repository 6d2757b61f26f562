-- Turns a material that was picked with a quantity into a line of the voucher being entered; a material that is
-- there already gets more, at the price of its line. With a typed price, one that is not the material's own, it
-- joins only a line of that price.
-- Amounts are added too: lines with given amounts (auto_calc 'N') don't compute theirs.
create function fn_inserterpstorebaljulisttmp(group_temp_idx text, franchise_idx text, balju_idx text,
                                              jaje_code text) returns integer
language plpgsql set search_path from current as $$
#variable_conflict use_column
begin
    update erp_store_balju_list_temp l
    set unit_qty = l.unit_qty + case when l.unit_gubun = c.unit_gubun then c.unit_qty
                                     when l.unit_gubun = 'W' then c.jaje_qty
                                     else c.jaje_qty / known_weight(l.release_weight) end,
        money_sum = l.money_sum + c.money_sum, tax_sum = l.tax_sum + c.tax_sum,
        total_sum = l.total_sum + c.total_sum, change_yn = 'Y'
    from erp_jaje_master_temp c
    left join ecm_jaje_master m on m.franchise_idx = c.franchise_idx and m.jaje_code = c.jaje_code
    cross join lateral (
        select round(box_price(c.release_price, c.unit_gubun, m.release_weight), 4),
               round(coalesce(release_price_of(m, c.chulgodanga_type), 0), 4)) price (picked, own)
    where c.group_temp_idx = $1 and c.franchise_idx = $2 and c.jaje_code = $4 and l.group_temp_idx = $1
      and l.balju_list_idx = (select min(balju_list_idx) from erp_store_balju_list_temp
                              where group_temp_idx = $1 and jaje_code = $4 and deleting_yn = 'N'
                                and (unit_gubun = c.unit_gubun or known_weight(release_weight) is not null)
                                and price.picked in (price.own,
                                                     round(box_price(release_price, unit_gubun, release_weight), 4)));
    if found then return 1; end if;

    insert into erp_store_balju_list_temp
        (group_temp_idx, balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
         buy_price1, buy_price2, money_sum, tax_sum, total_sum, db_state, change_yn, deleting_yn, create_seq,
         center_code, baesong_idx, franchise_idx, release_weight)
    select $1, sql_get_seq('I', 'ERPSTOREBALJULIST', 5), $3, c.jaje_code, c.unit_gubun, c.unit_qty, c.jaje_qty,
           c.release_price, c.tax_sw, c.buy_price1, c.buy_price2, c.money_sum, c.tax_sum, c.total_sum, 'INSERT',
           'Y', 'N', 1, c.center_code, c.baesong_idx, $2, m.release_weight
    from erp_jaje_master_temp c
    left join ecm_jaje_master m on m.franchise_idx = c.franchise_idx and m.jaje_code = c.jaje_code
    where c.group_temp_idx = $1 and c.franchise_idx = $2 and c.jaje_code = $4
    limit 1;
    return case when found then 1 else 0 end;
end $$;

-- Adds the royalties that are due to a store's new order, each as a line of its material. They stay due until the
-- order is saved.
create procedure sp_store_balju_royalty(arg_group_list_idx text, arg_balju_idx text, arg_franchise_idx text,
                                        arg_store_idx text)
language sql set search_path from current as $$
insert into erp_store_balju_list_temp
    (group_temp_idx, balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
     buy_price1, buy_price2, money_sum, tax_sum, total_sum, db_state, change_yn, deleting_yn, create_seq,
     center_code, baesong_idx, franchise_idx, release_weight, royalty_idx)
select arg_group_list_idx, sql_get_seq('I', 'ERPSTOREBALJULIST', 5), arg_balju_idx, m.jaje_code, 'R', 1,
       box_weight(m.release_weight), due.pay_money, m.tax_sw, m.buy_price1, m.buy_price2,
       split.money, split.tax, split.total, 'INSERT', 'Y', 'N', 1, way.center, way.course, arg_franchise_idx,
       m.release_weight, due.r_idx
from due_royalty due
join ecm_jaje_master m on m.franchise_idx = arg_franchise_idx and m.jaje_code = due.jaje_code
cross join way_to_store(m, arg_store_idx) way
cross join lateral split_tax(due.pay_money, m.tax_sw = '0', m.tax_sw = '2') split
where due.franchise_idx = arg_franchise_idx and due.store_idx = arg_store_idx
order by due.r_idx
$$;

-- Before the lines are saved: holds their royalties, and drops those that another order has charged meanwhile. Where
-- no order may change the price, the amount is the one that is registered by now.
create procedure hold_royalties(work text) language sql set search_path from current as $$
with held as (
    select r_idx from due_royalty
    where r_idx in (select royalty_idx from erp_store_balju_list_temp where group_temp_idx = work)
    order by r_idx for update)
delete from erp_store_balju_list_temp
where group_temp_idx = work and royalty_idx is not null and royalty_idx not in (select r_idx from held);
update erp_store_balju_list_temp w set release_price = r.pay_money
from erp_store_balju_royalty r join ecm_jaje_master m using (franchise_idx, jaje_code)
where w.group_temp_idx = work and w.royalty_idx = r.r_idx and m.store_account_yn = '0'
$$;

-- After it: each belongs to the order that got its line.
create procedure tie_royalties(work text, user_idx text) language sql set search_path from current as $$
update erp_store_balju_royalty r
set balju_idx = l.balju_idx, apply_date = sysdate(), upd_date = sysdate(), upd_user = user_idx
from erp_store_balju_list_temp w join erp_store_balju_list l using (balju_list_idx)
where w.group_temp_idx = work and r.r_idx = w.royalty_idx
$$;

create function free_royalties() returns trigger language plpgsql set search_path from current as $$
begin
    update erp_store_balju_royalty set balju_idx = null, apply_date = null, upd_date = sysdate(), upd_user = old.upd_id
    where balju_idx = old.balju_idx;
    return null;
end $$;

create trigger royalties after delete on erp_store_balju for each row execute function free_royalties();
