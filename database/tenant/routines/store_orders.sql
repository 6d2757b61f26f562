-- Store orders as lists show them to a `reader`: the own franchise, or the master of its group, whose centres,
-- courses and cars are meant. Orders whose centre or users are unknown are not listed.
create view store_order_list as
select v.*, b.franchise_idx, c.franchise_idx as reader, s.brand_idx, s.store_nm, c.center_name,
       coalesce(v.baesong_idx, e.erp_baesongcourse_idx) as course, e.baesongcar_cd, car.baesongcar_name,
       (select min(k.baesongcourse_name) from ecm_baesongcourse k
        where k.franchise_idx = c.franchise_idx
          and k.baesongcourse_code = coalesce(v.baesong_idx, e.erp_baesongcourse_idx)) as baesongcourse_name,
       maker.us_name as c_user_name, changer.us_name as u_user_name
from erp_store_balju_all v
join directory.ecm_store_info s on s.store_idx = v.store_idx
join directory.ecm_brand b on b.brand_idx = s.brand_idx
join ecm_controlcenter c on c.center_code = v.center_code
join directory.erp_user maker on maker.us_idx = v.reg_id
join directory.erp_user changer on changer.us_idx = v.upd_id
join lateral (select e.erp_baesongcourse_idx, e.baesongcar_cd from directory.edm_store_erp e
              where e.erp_store_idx = v.store_idx order by e.erp_idx limit 1) e on true
left join ecm_baesongcar car on car.franchise_idx = c.franchise_idx and car.baesongcar_code = e.baesongcar_cd;

-- Their lines. The logistics partner of some franchises reports what it packed and what arrived.
create view store_order_line_list as
select l.*, m.franchise_idx as reader, m.jaje_name, m.standard_type, m.release_unit,
       case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as gubun_unit_text,
       coalesce(p.inbox_qty, 0) as inbox_qty, coalesce(p.ipgo_qty, 0) as ipgo_qty
from erp_store_balju_list_all l
join ecm_jaje_master m on m.jaje_code = l.jaje_code
left join lateral (select inbox_qty, ipgo_qty from erp_store_bj_bp_det_pramo where ord_seq = l.balju_list_idx
                   union
                   select inbox_qty, ipgo_qty from erp_store_bj_bp_det_si_pramo where ord_seq = l.balju_list_idx) p
    on true;
