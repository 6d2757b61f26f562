-- How the stores have set up their tills, and a week at their fingerprint readers.

insert into ss_peripheral (store_idx, pos_gb, dvc_config, dvc_kind, peripheral_nm, port_no, port_rate, use_yn, send_yn)
select store_idx, '001', config, kind, name, port, rate, 'Y', 'Y'
from shop, (values (1, '003', '002', '주방 프린터', null, null), (2, '002', '002', '음료 프린터', null, null),
                   (3, '005', '004', '카운터 단말기', 'COM3', '9600')) d (place, config, kind, name, port, rate)
order by store_idx, place;

-- What has a bar code is not cooked.
do $$
declare
    printer record;
begin
    for printer in select * from linked_printer where label in ('001-주방 프린터', '001-음료 프린터') loop
        execute 'call set_printer_flags($1, $2, $3, ''1'')'
        using printer.store_idx, printer.fieldname,
              array(select prod_cd from pi_master
                    where store_idx = printer.store_idx and (bcd_no is null) = (printer.label = '001-주방 프린터'));
    end loop;
end $$;
update ss_device_link set send_yn = 'Y'; -- the tills have fetched them

create temp table panel_key (no integer, command text, x integer, y integer);
insert into panel_key values
    (1, 'MGR_MENU', 1, 1), (3, 'PLUS_MINUS', 1, 2), (4, 'APP_CANCEL', 1, 3), (6, 'TAKE_OUT', 1, 4), (2, 'SAL_MENU', 2, 1),
    (14, 'DC', 2, 2), (15, 'DC_CANCEL', 2, 3), (19, 'SHIP', 2, 4), (13, 'TOKEN', 3, 1), (17, 'REL_CARD', 3, 2),
    (5, 'PAS_REMARK', 3, 3), (44, 'NONE', 3, 4), (8, 'CARD_LARGE', 4, 1), (29, 'CUST_CARD', 4, 3), (27, 'ADD_FUNC', 4, 4),
    (7, 'CASH_LARGE', 5, 1), (16, 'ORD_DONE_SMALL', 5, 3), (45, 'EXIT', 5, 4);
insert into ss_keymap
    (store_idx, pos_no, key_gb, button_no, button_x, button_y, command, button_width, button_height, send_yn)
select store_idx, '001', mode, k.no, x, y, command, 1, case when command like '%LARGE' then 2 else 1 end, 'Y'
from shop, panel_key k, unnest(array['1', '2']) mode;
insert into ss_keymap_func (store_idx, pos_no, key_gb, button_no, command, button_width, button_height, send_yn)
select store_idx, '001', mode, k.no, command, 1, 1, 'Y'
from shop, unnest(array['1', '2']) mode,
     (values (12, 'CREDIT_SMALL'), (18, 'HOLD_RESTORE'), (20, 'SVC_AMT'), (21, 'SERVICE'), (22, 'CHECK_INQUIRY'),
             (23, 'BILL_REPUB'), (24, 'KIC_REPRINT'), (25, 'GOODS_SEARCH'), (26, 'MONEYCHANGE'), (28, 'CHANGED'),
             (30, 'EMR_REG'), (31, 'DOUBLE_WT'), (32, 'GUESTCOUNT'), (33, 'MANAGERCHANGE'), (34, 'PASTTIME'),
             (35, 'RESERVATION')) k (no, command);

insert into ss_etc_option (store_idx, title, posno, note, upddt, send_yn)
select store_idx, 'YSMSG', '001', '"찾아 주셔서 감사합니다.","포장, 배달도 됩니다."', (today - 30) || ' 10:00:00', 'Y'
from shop, chain;

insert into cm_addr1 (store_idx, addr1_cd, addr1_nm, send_yn)
select store_idx, code, name, 'Y' from shop, (values ('001', '아파트'), ('002', '사무실')) a (code, name);
insert into cm_addr2 (store_idx, addr1_cd, addr2_cd, addr2_nm, send_yn)
select store_idx, above, code, name, 'Y'
from shop, (values ('001', '001', '누리동'), ('001', '002', '한빛동'), ('002', '001', '중앙동')) a (above, code, name);
insert into cm_addr3 (store_idx, addr1_cd, addr2_cd, addr3_cd, addr3_nm, send_yn)
select store_idx, top, '001', code, name, 'Y'
from shop, (values ('001', '001', '누리마을 1단지'), ('001', '002', '누리마을 2단지'), ('002', '001', '중앙빌딩')) a (top, code, name);

insert into cm_idblacklist (store_idx, id) select store_idx, 'admin' from shop;

insert into os_stamp_mode (st_store_idx, st_mode, st_store_qty, st_cut_qty, st_amt, st_exp_month, send_yn)
select brand_idx, '0', 3, 10, 5000, 0, 'Y' from brand
on conflict do nothing;

-- The first of them came late the day before yesterday, and not at all the day before that.
create temp table reader_person as
select store_idx, store_nm, n, '9' || n || '0101' || lpad((no * 10 + n)::text, 7, '0') as juminno,
       pg_temp.person(no * 10 + n + 10002) as name
from shop, generate_series(1, 3) n;
insert into t_secom_person (juminno, name, sabun)
select juminno, case n when 3 then '미등록 사용자' else name end, store_idx from reader_person;
insert into erp_secom
    (secom_idx, work_date, store_idx, store_nm, juminno, name, time_cash, time_s_mg, time_e_mg, secom_s, secom_e, day_s, day_e,
     break_time, time_tot, time_yg, time_car, create_date)
select 'F' || juminno || ago, today - ago, store_idx, store_nm, juminno, name, 12000, '09:00', '19:00', came, went, came, went,
       pause, hours, overtime, fare, today - ago
from reader_person
cross join chain
cross join generate_series(1, 6) ago
join (values (0, '09:00', '19:00', '01:00', '09:00', '01:00', 3000), (2, '09:30', '19:00', '01:00', '08:30', '00:30', 3000),
             (3, '00:00', '00:00', null, '00:00', '00:00', 0)) d (kind, came, went, pause, hours, overtime, fare)
  on kind = case when n = 1 and ago in (2, 3) then ago else 0 end
where n < 3;
