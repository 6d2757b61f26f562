-- Store orders as lists show them. Their codes are those of the store's own franchise, also in the orders of a group's
-- members. One whose users are unknown is not listed.
create view store_order_list as
select v.*, b.franchise_idx, s.brand_idx, s.store_nm, c.center_name,
       coalesce(v.baesong_idx, e.erp_baesongcourse_idx) as course, e.baesongcar_cd, car.baesongcar_name,
       car.baesongcar_name || coalesce('(' || car.baesongcar_gisa_tel || ')', '') as car_and_driver,
       (select min(k.baesongcourse_name) from ecm_baesongcourse_all k
        where k.franchise_idx = b.franchise_idx
          and k.baesongcourse_code = coalesce(v.baesong_idx, e.erp_baesongcourse_idx)) as baesongcourse_name,
       maker.us_name as c_user_name, changer.us_name as u_user_name
from erp_store_balju_all v
join directory.ecm_store_info s on s.store_idx = v.store_idx
join directory.ecm_brand b on b.brand_idx = s.brand_idx
left join ecm_controlcenter_all c on c.franchise_idx = b.franchise_idx and c.center_code = v.center_code
join directory.erp_user maker on maker.us_idx = v.reg_id
join directory.erp_user changer on changer.us_idx = v.upd_id
join lateral (select e.erp_baesongcourse_idx, e.baesongcar_cd from directory.edm_store_erp e
              where e.erp_store_idx = v.store_idx order by e.erp_idx limit 1) e on true
left join ecm_baesongcar_all car on car.franchise_idx = b.franchise_idx and car.baesongcar_code = e.baesongcar_cd;

-- Their lines, once for each franchise that has a material of their code. The logistics partner of some franchises reports
-- what it packed and what arrived.
create view store_order_line_list as
select l.*, m.franchise_idx, m.jaje_name, m.standard_type, m.release_unit, m.jaje_l1_cd,
       case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as gubun_unit_text,
       coalesce(p.inbox_qty, 0) as inbox_qty, coalesce(p.ipgo_qty, 0) as ipgo_qty
from erp_store_balju_list_all l
join ecm_jaje_master_all m on m.jaje_code = l.jaje_code
cross join lateral (select max(inbox_qty) as inbox_qty, max(ipgo_qty) as ipgo_qty -- it may report a line twice
                    from (select * from erp_store_bj_bp_det_pramo union all select * from erp_store_bj_bp_det_si_pramo) b
                    where ord_seq = l.balju_list_idx) p;

-- What workbooks say about a line. Orders without lines have one row, in which `balju_list_idx` is empty.
create view store_order_sheet_line with (security_invoker) as
select o.home, o.franchise_idx, o.balju_idx, o.store_idx, o.store_nm, o.center_name, o.jeonpyo_state, o.note,
       o.balju_date, o.chulgo_date, o.baesongcar_name, o.car_and_driver, s.biz_no, e.bonsa_cd, e.note as store_note,
       o.money_sum as order_money, o.tax_sum as order_tax, o.total_sum as order_total,
       (select max(k.baesongcourse_name) from ecm_baesongcourse_all k
        where k.franchise_idx = o.franchise_idx and k.baesongcourse_code = e.erp_baesongcourse_idx) as store_course,
       l.balju_list_idx, l.jaje_code, l.unit_gubun, l.unit_qty, l.release_price, l.money_sum, l.tax_sum, l.total_sum,
       case l.unit_gubun when 'R' then l.unit_qty else l.jaje_qty end as quantity,
       case l.unit_gubun when 'R' then m.release_unit else m.weight_unit end as unit, m.release_unit,
       boxes_in(l.unit_gubun, l.unit_qty, l.jaje_qty, m.release_weight) as boxes,
       m.jaje_name, m.jaje_eng_name, m.jaje_acronym, m.new_code, m.barcode_no, m.standard_type, m.box_qty, m.jaje_l1_cd,
       z.center_name as material_center,
       (select min(c.jaje_l1_nm) from ecm_jaje_pi_1_all c
        where c.franchise_idx = o.franchise_idx and c.jaje_l1_cd = m.jaje_l1_cd) as class_name,
       (select min(c.jaje_l1_nm) from ecm_jaje_pi_1_all c
        where c.franchise_idx = o.franchise_idx and c.jaje_l1_cd = m.jaje_l1_cd and c.brand_idx = o.brand_idx) as brand_class_name
from store_order_list o
join directory.ecm_store_info s on s.store_idx = o.store_idx
join directory.edm_store_erp e on e.erp_store_idx = o.store_idx
left join erp_store_balju_list_all l on l.home = o.home and l.balju_idx = o.balju_idx
left join ecm_jaje_master_all m on m.franchise_idx = o.franchise_idx and m.jaje_code = l.jaje_code
left join ecm_controlcenter_all z on z.franchise_idx = o.franchise_idx and z.center_code = m.center_code;

create view ordered_material_supplier as
select p.franchise_idx, p.jaje_code, p.purchase_code, c.purchase_name
from ecm_jaje_purchase_all p left join ecm_purchasecompany_all c using (franchise_idx, purchase_code);
