-- The groups of set goods and their components. Places run from 1 without gaps. Callers have locked the owner.
-- What a schedule has stopped counts for nothing here, but stays: the tills learn by it.

-- It takes the places of the component `here`. False when some group of the set offers these goods already.
create function add_set_component(owner text, group_no integer, goods text, here text) returns boolean
language plpgsql set search_path from current as $$
declare
    set_goods text;
    other pi_setitem;
begin
    select prod_g_cd into strict set_goods from pi_setgroup where store_idx = owner and setgrp_prod_no = group_no and use_yn = 'Y';
    if exists (select from pi_setgroup g join pi_setitem i on i.store_idx = g.store_idx and setitem_prod_no = setgrp_prod_no
               where g.store_idx = owner and prod_g_cd = set_goods and prod_i_cd = goods and g.use_yn = 'Y' and i.use_yn = 'Y') then
        return false;
    end if;
    select * into other from pi_setitem where store_idx = owner and setitem_prod_no = group_no and prod_i_cd = here and use_yn = 'Y';
    other.seq := coalesce(other.seq, 1);
    other.seq_prt := coalesce(other.seq_prt, 1);
    update pi_setitem
    set seq = seq + (seq >= other.seq)::integer, seq_prt = seq_prt + (seq_prt >= other.seq_prt)::integer, send_yn = 'N'
    where store_idx = owner and setitem_prod_no = group_no and use_yn = 'Y' and (seq >= other.seq or seq_prt >= other.seq_prt);
    update pi_setitem set seq = other.seq, seq_prt = other.seq_prt, use_yn = 'Y', send_yn = 'N'
    where store_idx = owner and setitem_prod_no = group_no and prod_i_cd = goods;
    if found then return true; end if;
    insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, qty, seq, seq_prt, use_yn, send_yn)
    values (owner, group_no, goods, 1, other.seq, other.seq_prt, 'Y', 'N');
    return true;
end $$;

create procedure remove_set_component(owner text, group_no integer, goods text)
language plpgsql set search_path from current as $$
declare
    gone pi_setitem;
begin
    delete from pi_setitem where store_idx = owner and setitem_prod_no = group_no and prod_i_cd = goods and use_yn = 'Y'
    returning * into strict gone;
    update pi_setitem
    set seq = seq - (seq > gone.seq)::integer, seq_prt = seq_prt - (seq_prt > gone.seq_prt)::integer, send_yn = 'N'
    where store_idx = owner and setitem_prod_no = group_no and use_yn = 'Y' and (seq > gone.seq or seq_prt > gone.seq_prt);
end $$;

-- It changes places on the screen with its neighbour in the list, which may stand in the order of print.
create procedure move_set_component(owner text, group_no integer, goods text, step integer, is_in_print_order boolean)
language plpgsql set search_path from current as $$
begin
    if not is_in_print_order then
        perform move_place('pi_setitem', 'seq', step, array['store_idx', owner, 'setitem_prod_no', group_no::text, 'use_yn', 'Y'],
                           array['prod_i_cd', goods]);
        return;
    end if;
    with pair as (select * from (select prod_i_cd, seq, lead(prod_i_cd, step) over w as other, lead(seq, step) over w as other_seq
                                 from pi_setitem where store_idx = owner and setitem_prod_no = group_no and use_yn = 'Y'
                                 window w as (order by seq_prt)) listed
                  where prod_i_cd = goods and other is not null)
    update pi_setitem i set seq = case i.prod_i_cd when goods then other_seq else pair.seq end, send_yn = 'N'
    from pair where store_idx = owner and setitem_prod_no = group_no and i.prod_i_cd in (goods, other);
end $$;

-- False while it has components.
create function remove_set_group(owner text, group_no integer) returns boolean language plpgsql set search_path from current as $$
declare
    gone pi_setgroup;
begin
    if exists (select from pi_setitem where store_idx = owner and setitem_prod_no = group_no and use_yn = 'Y') then
        return false;
    end if;
    delete from pi_setgroup where store_idx = owner and setgrp_prod_no = group_no and use_yn = 'Y' returning * into strict gone;
    update pi_setgroup set seq = seq - 1, send_yn = 'N'
    where store_idx = owner and prod_g_cd = gone.prod_g_cd and use_yn = 'Y' and seq > gone.seq;
    return true;
end $$;
