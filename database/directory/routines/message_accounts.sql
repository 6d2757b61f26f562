-- Accounts of the message service. Tenants change credits and cash only through routines.

create function billing_kind_name(product text) returns text language sql immutable
return case left(product, 2) when '10' then '무료' when '20' then '선불' when '30' then '후불직접'
            when '40' then '후불간접(기본료내)' when '41' then '후불간접(기본료외)' else '기타' end;

-- A row for each user. The counts are what remains; all of a kind is empty without an account for it.
create view view_smsmsginfo_all as
select u.us_idx as user_idx, u.franchise_idx as top_lev_idx, u.us_store_idx as store_idx, u.us_code as login_id,
       u.us_name as login_name, u.us_use_yn as use_yn, u.us_fran_or_store as fran_or_store,
       s.smsinfo_idx, s.paid_cnt - coalesce(s.use_cnt, 0) as sms_paid_cnt,
       s.event_cnt - coalesce(s.event_use_cnt, 0) as sms_event_cnt,
       l.lmsinfo_idx, l.paid_cnt - coalesce(l.use_cnt, 0) as lms_paid_cnt,
       m.mmsinfo_idx, m.paid_cnt - coalesce(m.use_cnt, 0) as mms_paid_cnt,
       s.top_lev_idx as sms_top_lev_idx, s.user_idx as sms_user_idx,
       s.prdt_cd as sms_prdt_cd, l.prdt_cd as lms_prdt_cd, m.prdt_cd as mms_prdt_cd,
       case when s.smsinfo_idx is not null then coalesce(s.sendable_yn, 'N') end as sms_send_yn,
       case when l.lmsinfo_idx is not null then coalesce(s.sendable_yn, 'N') end as lms_send_yn,
       case when m.mmsinfo_idx is not null then coalesce(s.sendable_yn, 'N') end as mms_send_yn,
       coalesce(s.tarncash, 0) as tarncash,
       case u.us_fran_or_store when '1' then 'F' when '2' then 'S' end as user_type,
       case when s.smsinfo_idx is null then '미사용' else '사용중' end as sms_status,
       case u.us_use_yn when 'Y' then '이용중' else '이용불가' end as erp_status,
       u.franchise_idx, billing_kind_name(s.prdt_cd) as prdt_name,
       s.callback_no as sms_callback_no, l.callback_no as lms_callback_no, m.callback_no as mms_callback_no
from erp_user u
left join msg_smsinfo s on s.user_idx = u.us_idx and s.top_lev_idx = u.franchise_idx
left join msg_lmsinfo l on l.user_idx = u.us_idx and l.top_lev_idx = u.franchise_idx
left join msg_mmsinfo m on m.user_idx = u.us_idx and m.top_lev_idx = u.franchise_idx;

-- Won for one message: all franchises ('F') pay one price, all stores ('S') another.
create view view_sms_store as
select party.idx as sms_store_idx, party.kind as fran_store_gubun, fee.*
from (select franchise_idx, 'F' from ecm_franchise union all select store_idx, 'S' from ecm_store_info) party (idx, kind),
     lateral (select min(option_nm1::numeric) filter (where option_cd = party.kind || '_SMS') as sms_store_sms_s,
                     min(option_nm1::numeric) filter (where option_cd = party.kind || '_LMS') as sms_store_lms_s,
                     min(option_nm1::numeric) filter (where option_cd = party.kind || '_MMS') as sms_store_mms_s
              from msg_option_list where option_type = 'UNIT_FEE' and use_yn = 'Y'
              having count(*) > 0) fee;

-- For the maker: gives a user what is missing of the three accounts, without credits, and of the automatic rules,
-- all of them off. Accounts that are there change to a product that is named; without one new ones are prepaid.
create procedure open_message_account(account_user text, product text default null)
language plpgsql set search_path from current as $$
declare
    owner record;
begin
    select franchise_idx, us_fran_or_store = '2' as is_store, us_store_idx into strict owner
    from erp_user where us_idx = account_user for update;

    insert into msg_smsinfo (smsinfo_idx, user_idx, top_lev_idx, paid_cnt, use_cnt, event_cnt, event_use_cnt, prdt_cd,
                             sendable_yn, tarncash, user_type)
    select 'S' || account_user, account_user, owner.franchise_idx, 0, 0, 0, 0, product, 'Y', 0,
           case when owner.is_store then 'S' else 'F' end
    where not exists (select from msg_smsinfo where user_idx = account_user);
    insert into msg_lmsinfo (lmsinfo_idx, user_idx, top_lev_idx, paid_cnt, use_cnt, event_use_cnt, prdt_cd)
    select 'L' || account_user, account_user, owner.franchise_idx, 0, 0, 0, product
    where not exists (select from msg_lmsinfo where user_idx = account_user);
    insert into msg_mmsinfo (mmsinfo_idx, user_idx, top_lev_idx, paid_cnt, use_cnt, event_use_cnt, prdt_cd)
    select 'M' || account_user, account_user, owner.franchise_idx, 0, 0, 0, product
    where not exists (select from msg_mmsinfo where user_idx = account_user);
    update msg_smsinfo set prdt_cd = coalesce(product, prdt_cd, '2001') where user_idx = account_user;
    update msg_lmsinfo set prdt_cd = coalesce(product, prdt_cd, '2001') where user_idx = account_user;
    update msg_mmsinfo set prdt_cd = coalesce(product, prdt_cd, '2001') where user_idx = account_user;

    insert into msg_auto_option_detail
        (msg_a_o_detail_idx, msg_smsinfo_idx, msg_top_lev_idx, msg_user_idx, ma_option_idx, ma_option_title, ma_use_yn,
         ma_sendtype, ma_compare_view, ma_compare_column, ma_compare_data, ma_compare_scope, ma_reserve_column,
         ma_reserve_opt, ma_reserve_day, ma_reserve_time, ma_schedule_time, ma_schedule_period, ma_process, ma_state,
         ma_sendcnt, ma_sendcash, ma_interval, ma_reserve_cnt, ma_restore, ma_coupon_yn, ma_coupon_expirydate,
         ma_franchise_idx, ma_store_idx, ma_farnorstore)
    select concat('A', account_user, event.no), s.smsinfo_idx, owner.franchise_idx, account_user,
           'MA12030200' || event.no, event.title, 'N', 'SMS', 'MS_CUSTOMER', event.compared, 0, 'E',
           case when event.compared in ('BIRTH_YMD', 'WED_YMD') then event.compared else 'TODAY' end,
           'B', 0, '10:00:00', '09:00:00', 1, 'Y', 'STOP', 0, 0, 0, 0, 'N', 'N', 30,
           owner.franchise_idx, case when owner.is_store then owner.us_store_idx end,
           case when owner.is_store then '2' else '1' end
    from msg_smsinfo s,
         (values ('01', '생일', 'BIRTH_YMD'), ('02', '결혼기념일', 'WED_YMD'), ('03', '가용포인트', 'ABLE_POINT'),
                 ('04', '총구매액', 'PUR_AMT'), ('05', '방문횟수', 'TOT_VIS_CNT'), ('06', '신규고객', 'JOINED'),
                 ('07', '등급변경', 'GRADE_CHANGED'), ('08', '포인트적립', 'POINTS_EARNED'),
                 ('09', '포인트차감', 'POINTS_SPENT'), ('10', '배달주문', 'DELIVERY_ORDERED'),
                 ('11', '배달계산', 'DELIVERY_PAID')) event (no, title, compared)
    where s.user_idx = account_user
      and not exists (select from msg_auto_option_detail
                      where msg_user_idx = account_user and ma_option_idx = 'MA12030200' || event.no);
end $$;

-- Whoever spends or returns credits or cash holds this lock, that of the SMS account, whatever the kind.
create procedure lock_message_account(franchise text, account_user text)
language plpgsql set search_path from current as $$
begin
    if is_own_franchise(franchise) is not true then
        raise insufficient_privilege using message = 'the message account belongs to another tenant';
    end if;
    perform from msg_smsinfo where user_idx = account_user and top_lev_idx = franchise for update;
end $$;

-- Changes the counts of the account of a kind by these numbers. Of use only to routines with the owner's rights.
create procedure book_credits(kind text, franchise text, account_user text, bought bigint default 0,
                              used bigint default 0, free_used bigint default 0)
language plpgsql set search_path from current as $$
begin
    if kind is null or kind not in ('SMS', 'LMS', 'MMS') then
        raise invalid_parameter_value using message = format('there are no credits for %s', kind);
    end if;
    execute format('update directory.%I
                    set paid_cnt = coalesce(paid_cnt, 0) + $1, use_cnt = coalesce(use_cnt, 0) + $2,
                        event_use_cnt = coalesce(event_use_cnt, 0) + $3
                    where user_idx = $4 and top_lev_idx = $5', 'msg_' || lower(kind) || 'info')
    using bought, used, free_used, account_user, franchise;
end $$;

-- Buys credits of a kind ('SMS', 'LMS', 'MMS') with prepaid cash. Returns 'SUCCESS', 'BARRED' or 'NO_CASH'; or
-- 'PRICE 90' when that is the price of one, and not what the user has seen.
create function convert_message_cash(franchise text, account_user text, kind text, credits integer, applicant text,
                                     phone text, seen_price numeric) returns text
language plpgsql volatile security definer set search_path from current as $$
declare
    account record;
    cost numeric;
begin
    call lock_message_account(franchise, account_user);
    select a.tarncash, p.*,
           case kind when 'SMS' then sms_send_yn when 'LMS' then lms_send_yn when 'MMS' then mms_send_yn end as send_yn,
           case kind when 'SMS' then sms_paid_cnt when 'LMS' then lms_paid_cnt else mms_paid_cnt end as remaining,
           case kind when 'SMS' then sms_store_sms_s when 'LMS' then sms_store_lms_s else sms_store_mms_s end as price
    into account
    from view_smsmsginfo_all a
    -- The price follows the kind of the account: that of its user is the tenant's to change.
    join msg_smsinfo s using (smsinfo_idx)
    cross join lateral (select coalesce(s.user_type, a.user_type) = 'S') payer (is_store)
    join view_sms_store p on p.fran_store_gubun = case when is_store then 'S' else 'F' end
                         and p.sms_store_idx = case when is_store then a.store_idx else a.top_lev_idx end
    where a.user_idx = account_user and a.top_lev_idx = franchise;
    cost := account.price * credits;
    if account.send_yn is null or cost is null or credits < 1 then
        raise '% credits for % cannot be bought for this account', credits, kind;
    elsif account.send_yn <> 'Y' then
        return 'BARRED';
    elsif account.price is distinct from seen_price then
        return 'PRICE ' || account.price;
    elsif cost > account.tarncash then
        return 'NO_CASH';
    end if;

    update msg_smsinfo set tarncash = account.tarncash - cost where user_idx = account_user and top_lev_idx = franchise;
    call book_credits(kind, franchise, account_user, bought => credits);
    insert into msg_tarncash_change_log
        (mex_idx, mex_franchise_idx, mex_store_idx, mex_type, mex_original_cnt, mex_change_cnt, mex_change_use_cash,
         mex_old_tarncash, mex_new_tarncash, mex_sms_unitfee, mex_lms_unitfee, mex_mms_unitfee, mex_name, mex_tel,
         mex_rsltcode, reg_date)
    values (sql_get_seq('Rk', 'tarncashCng', 4), franchise, account_user, kind, coalesce(account.remaining, 0), credits,
            cost, account.tarncash, account.tarncash - cost, account.sms_store_sms_s, account.sms_store_lms_s,
            account.sms_store_mms_s, applicant, phone, '0', sysdate());
    return 'SUCCESS';
end $$;
