-- Before its other bills 수원시청점 sold a menu in the classes of the operation analysis; they are out of use now.
create temp table former_dish as
select store_idx, n, class, '0040' || lpad(n::text, 2, '0') as prod_cd, title, dish, price
from shop, (values (1, '4000', '파스타', '봉골레 파스타', 13200), (2, '4004', '피자', '마르게리타', 16500),
                   (3, '4002', '리조또', '버섯 리조또', 12100), (4, '4003', '샐러드', '리코타 샐러드', 9900),
                   (5, '4005', '스테이크', '안심 스테이크', 27500), (6, '4006', '디저트', '티라미수', 6600),
                   (7, '4001', '에이드', '자몽 에이드', 5500), (8, '4007', '와인', '하우스 와인', 7700))
               d (n, class, title, dish, price)
where no = 4;
insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, seq, use_yn, send_yn)
select store_idx, class, title, 40 + n, 'N', 'Y' from former_dish;
insert into pi_master
    (store_idx, prod_cd, prod_nm, sal_tot_amt, sal_amt, sal_vat, pur_tot_amt, prod_l1_cd, seq, vat_rate, use_yn, send_yn,
     reg_dt, upd_dt)
select store_idx, prod_cd, dish, price, price / 11 * 10, price / 11, price / 11 * 4, class, 1, 0, 'N', 'Y', today - 600,
       today - 600
from former_dish, chain;

create temp table former_bill as
select d.*, to_char(day, 'YYYYMMDD') as ymd, qty, qty * price as amt, (day + (10 + n + ago % 5) * interval '1 hour')::text as at
from former_dish d cross join chain cross join generate_series(days + 65, days + 124) ago
cross join lateral (select today - ago as day) t
cross join lateral (select 1 + pg_temp.pick(ago * 10 + n, 251, 3) as qty) q;
insert into os_master
    (store_idx, sal_ymd, sal_seq, sal_dt, tbl_no, tot_inwon, sal_amt, svc, svc_charge, menu_dc, code_dc, point_dc, vat,
     cash, card, gcard, sikgwon, cre_amt, gc_rep, ord_empno, cal_empno, pos_no, cal_time, upd_dt)
select store_idx, ymd, n, at, '001', qty, amt, 0, 0, 0, 0, 0, amt / 11, amt, 0, 0, 0, 0, 0, '0002', '0001', '001',
       substr(at, 12), at
from former_bill;
insert into os_order
    (store_idx, sal_ymd, sal_seq, tbl_sal_seq, prod_cd, prod_l1_cd, kic_send_nm, qty, unit_price, amt, vat, menu_dc,
     code_dc, pos_no, pay_sw, ord_time, join_pre_tbl_no, upd_dt, upd_empno)
select store_idx, ymd, n, 1, prod_cd, class, dish, qty, price, amt, amt / 11, 0, 0, '001', '1', substr(at, 12), '001', at,
       '0002'
from former_bill;
insert into os_pay (store_idx, sal_ymd, sal_seq, bill_no, pay_kind, pay_amt, vat, cancel_yn, tbl_no, pos_no, upd_dt, upd_empno)
select store_idx, ymd, n, concat(ymd, '001', lpad(n::text, 5, '0'), '-01'), '01', amt, amt / 11, 'N', '001', '001', at, '0001'
from former_bill;

-- Today's expenses that needed a word.
insert into erp_daily_maintenance_fee
    (store_idx, reg_dt, maintenance_idx, maintenance_gb, maintenance_type, amt, bigo, upd_dt, upd_emp_no)
select store_idx, to_char(today, 'YYYYMMDD'), item, '2', '2', amt, note, today, 'I24010220101'
from shop, chain, (values ('002', 38000, '화구 점검'), ('004', 55000, '후드 청소')) e (item, amt, note)
where closed is null;

-- Thirteen income statements of every open store, made up for the months before the tills' bills. 분당점 still owes
-- the current one.
insert into ecm_incomestate
select statement.*
from shop cross join chain cross join generate_series(0, 12) ago
cross join lateral (select to_char(today - ago * interval '1 month', 'YYYYMM') as month,
                           size * (900 + pg_temp.pick(no * 100 + ago, 252, 200)) as unit) m
cross join lateral (select * from drawn_income_figures(store_idx, month) where ago < 2
                    union all
                    select unit * 20, unit * 74, unit * 2, unit * 3, unit * 99, unit * 9, unit * 5, unit * 14, unit * 30
                    where ago >= 2) f
cross join lateral (select size * 2000 as prime_direct_pay, size * 12000 as main_labor_pay1, unit / 10 * 4 as main_water_pay,
                           unit * 2 as main_electricity_pay, unit as main_gas_pay, 55000 as main_internet_pay,
                           size * 9000 as main_lease_pay, size * 500 as main_insure_pay) typed
cross join lateral (select prime_material_pay + prime_code_pay + prime_direct_pay as prime_total,
                           main_labor_pay1 + main_labor_pay2 + main_water_pay + main_electricity_pay + main_gas_pay
                               + main_internet_pay + main_lease_pay + main_insure_pay + pos_vat as main_total) totals
cross join jsonb_populate_record(null::ecm_incomestate,
               (select jsonb_object_agg(attname, 0) from pg_attribute where attrelid = 'ecm_incomestate'::regclass)
               || to_jsonb(f) || to_jsonb(typed) || to_jsonb(totals)
               || jsonb_build_object('store_idx', store_idx, 'sal_ymd', month, 'upd_dt', today || ' 00:00:00',
                                     'total_benefit', pos_total - prime_total - main_total)) statement
where closed is null and (no, ago) <> (3, 0);
