-- What ties the first franchise to a bank, its accountant and a supplier's mailbox.

insert into edm_vbank (franchise_idx, franchise_or_brand, brand_idx, vbank_id, vbank_pwd, vbank_use_yn)
values ('F11062000001', 'F', 'F11062000001', 'NURIBOM', 'demo', 'Y'), ('F11062000001', 'B', 'B24010200002', 'DALBO', 'demo', 'Y')
on conflict do nothing;

-- 강남점 has none yet; 분당점 has changed its bank, and the number of 수원시청점 never arrived.
insert into erp_vbank
    (vbank_idx, franchise_idx, store_idx, store_nm, vb_bank_code, vb_bank_name, vb_account_holder, vb_virtual_account, vb_etc1,
     vb_issue, vb_use_yn, regdate)
select pg_temp.idx('V', date '2024-01-26', n), 'F11062000001', store_idx, store_nm, bank, option_nm, store_nm, account, issuer,
       to_char(today - age, 'YYYYMMDD'), used, today - age
from (values (1, 3, '04', '00000000030001', null, 'N', 300), (2, 3, '88', '00000000030002', null, 'Y', 100),
             (3, 4, '20', null, null, 'Y', 2), (4, 6, '11', '00000000060001', 'B24010200002', 'Y', 200))
     a (n, no, bank, account, issuer, used, age)
join shop using (no) join local_option_list on option_type = 'VIRTUALACCOUNT' and option_cd = bank, chain;

insert into erp_store_info_link_code (franchise_idx, store_idx, dzn_icubu_payment, dzn_icubu_payment_use)
select 'F11062000001', store_idx, (1000 + no)::text, case no when 3 then 'N' else 'Y' end from shop where no in (1, 2, 3, 6)
on conflict do nothing;

insert into edm_store_duzon_iu_partner
    (dzn_store_idx, dzn_fran_or_store, pay_kind, card_type, dzn_partner_nm, dzn_partner_cd, dzn_no_company)
select store_idx, '2', kind, card, name, code, pg_temp.business(2600 + n)
from shop, (values (1, '01', '현금', null, '90001'), (2, '02', '국민카드', '국민카드(주)', '99601'),
                   (3, '02', '신한카드', '신한카드(주)', '99602'), (4, '03', '상품권', '상품권 매출', '90003'),
                   (5, '04', '외상', '외상 매출', '90004')) p (n, kind, card, name, code)
where shop.no = 1;

-- Bookings: an old month is transferred, the last one waits.
insert into edm_franchise_duzon_iu
    (dzn_franchise_idx, dzn_ip, dzn_port, dzn_id, dzn_co_cd, dzn_yesan_danwe, dzn_co_nm, dzn_id_write, dzn_cd_wdept,
     dzn_acct_cd_left1, dzn_acct_cd_right1, dzn_acct_cd_right2, version_no, dzn_use_yn)
values ('F11062000001', '127.0.0.1', 1433, 'nuribom', '1000', '1000', '누리봄에프앤비', 'D100', 'E2001', '10800', '40100', '25500', 2, 'Y');
insert into erp_duzon_iu_store (dzn_store_idx, dzn_duzon_iu_code, dzn_code_company, dzn_no_company, dzn_use_yn)
select store_idx, 'S' || (100 + no), (20000 + no)::text, biz_no, case no when 4 then 'N' else 'Y' end
from shop join directory.ecm_store_info using (store_idx) where no in (1, 2, 3, 4, 6);

do $$
declare
    head constant text := (select us_idx from login where code = 'HEAD');
    old_day constant date := (select today - interval '1 year' from chain);
    old_month constant text := to_char(old_day, 'YYYY-MM');
    last_month constant text := (select to_char(today - interval '1 month', 'YYYY-MM') from chain);
begin
    insert into elg_duzon_iu_log (franchise_idx, year_month_date, version_no, resend_count, create_date, reg_user, send_yn)
    values ('F11062000001', old_month, 2, 0, old_day + 31 + time '10:15', head, 'Y');
    insert into elg_duzon_iu_data_log
        (franchise_idx, year_month_date, store_idx, dzn_code_company, v_cnt, v_money_sum, v_tax_sum, v_total_sum,
         nv_cnt, nv_money_sum, nv_tax_sum, nv_total_sum, send_yn)
    select 'F11062000001', old_month, store_idx, (20000 + no)::text, 30 + no, size * 20000, size * 2000, size * 22000,
           10 + no, size * 9000, 0, size * 9000, 'Y'
    from shop where no in (1, 2, 3, 6);
    call sp_fran_duzon_in_date_sim('F11062000001', old_month, false);
    update sim_fran_duzon_server set send_yn = 'Y' where year_month_date = old_month;

    call sp_fran_duzon_iu_data_gen('F11062000001', last_month, 2, head);
    call sp_fran_duzon_in_date_sim('F11062000001', last_month, false);
end $$;

-- The automatic confirmation is stopped; its last run took tomorrow's orders.
insert into erp_auto_balju_confirm (group_work_idx, balju_idx)
select 'W24012600001', idx from voucher where franchise = 1 and state = 'A';
insert into erp_send_email (send_idx, group_work_idx, to_email, to_name, send_subject, reg_count, work_date, reg_date, send_yn, send_date)
select 'E24012600001', 'W24012600001', 'banchan@example.kr', '발주 담당자', concat('[누리봄에프앤비] ', today, ' 발주 내역'),
       (select count(*) from erp_auto_balju_confirm), today::text, today, 'Y', today
from chain;
insert into erp_config_setup (config_idx, store_idx, fran_or_store_or_brand, option_name, data_01, use_yn)
select 'I24012602601', 'F11062000001', '1', 'AUTO_BALJU_JAJE_L1_CD', mode() within group (order by m.jaje_l1_cd), 'N'
from erp_auto_balju_confirm join erp_store_balju_list using (balju_idx)
join ecm_jaje_master m using (jaje_code) where m.franchise_idx = 'F11062000001';
insert into erp_send_email_list (email_idx, franchise_idx, user_name, user_email, use_yn)
values ('E24012600001', 'F11062000001', '구매팀', 'buying@example.kr', 'Y'), ('E24012600002', 'F11062000001', '물류팀', 'logistics@example.kr', 'Y'),
       ('E24012600003', 'F11062000001', '전임자', 'former@example.kr', 'N'), ('E24012600004', 'F24010200002', '가온들 구매', 'gaondeul@example.kr', 'Y');
