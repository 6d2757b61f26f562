-- Digits that nobody can guess and no coupon has. The plan is made while there may be hardly any coupon.
create function make_couponrandom(length integer) returns text language plpgsql volatile set search_path from current
set enable_seqscan = off as $$
declare
    number text;
begin
    loop
        select string_agg((('x' || encode(gen_random_bytes(3), 'hex'))::bit(24)::integer % 10)::text, '') into number
        from generate_series(1, length);
        exit when not exists (select from ms_coupon where coupon_num = number);
    end loop;
    return number;
end $$;

-- Whether the tills of a store, or of any open one of a brand, give a discount on a day. Those of a brand reach them by a
-- schedule only.
create function is_discount_given(publisher text, discount text, on_day date) returns boolean language sql stable
begin atomic
    select exists (
        select from directory.ecm_store_info s
        join dc_code c on c.store_idx = s.store_idx and c.dcgrp_cd = '0002' and c.dc_cd = discount and c.use_yn = 'Y'
        join dc_master m on (m.store_idx, m.dcgrp_cd, m.dc_cd) = (c.store_idx, c.dcgrp_cd, c.dc_cd)
        where (s.store_idx = publisher or s.brand_idx = publisher and s.store_use = 'Y')
          and m.use_yn is distinct from 'N' and (m.end_ymd >= on_day or m.end_ymd is null));
end;

-- A coupon for each staged recipient of a batch, valid until the end of the day so many days after its message goes:
-- today, unless it is reserved. The publisher is a brand ('B') or a store ('S').
create procedure issue_sms_coupons(batch text, account_user text, sender_kind text, days integer, publisher_type text,
                                   publisher text, discount text, reserved_for date)
language plpgsql set search_path from current as $$
declare
    issued constant text := sysdate_text();
    recipient cursor for select from send_new_temp2
                         where send_tmp_cd = batch and send_user_idx = account_user and send_gubun = sender_kind for update;
    number text;
begin
    for staged in recipient loop
        number := make_couponrandom(10);
        update send_new_temp2 set etc8 = number, etc9 = null where current of recipient;
        insert into ms_coupon (coupon_idx, coupon_num, coupon_smssend_yn, coupon_use_yn, coupon_pub_type, coupon_pub_idx,
                               coupon_dc_cd, expiry_start_dt, expiry_end_dt, us_idx, regdate)
        values (sql_get_seq('C', 'AUSMS_COUPON', 6), number, 'Y', 'N', publisher_type, publisher, discount, issued,
                to_char(coalesce(reserved_for, current_date) + days, 'YYYY-MM-DD "23:59:59"'),
                account_user, issued);
    end loop;
end $$;
