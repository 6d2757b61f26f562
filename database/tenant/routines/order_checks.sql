-- Whether a store may order, and for which days.

-- What the store may still order after the voucher; below 0 its credit is exceeded. Without a limit: 0.
create function fn_balju_yeosin_check(balju_idx text) returns numeric language sql stable
return coalesce((
    select c.available - o.total_sum
    from erp_store_balju o, store_credit(o.store_idx, null, o.balju_idx) c
    where o.balju_idx = fn_balju_yeosin_check.balju_idx and c.is_checked), 0);

-- The text that head office wants a store to read before a new order.
create function fn_balju_create_msg_check(franchise_idx text, msg_code text, slot_kind text, owner_kind text)
returns text language sql stable
return (
    select l.msg_text
    from erp_message_master m
    join erp_message_list l on l.franchise_idx = m.franchise_idx and l.msg_code = m.msg_code
    where m.franchise_idx = $1 and m.msg_code = $2 and m.fran_or_store = $3 and m.use_yn = 'Y'
      and l.fran_store_idx = $1 and l.fran_or_store = $4 and l.use_yn = 'Y');

-- Goods can be ordered for weekdays, unless the calendar of the franchise says otherwise.
create function fn_balju_holiday_check(arg_franchise_idx text, arg_date text) returns text language sql stable
return (
    select case when not exists (select from erp_config_setup
                                 where store_idx = arg_franchise_idx and fran_or_store_or_brand = '1'
                                   and option_name = 'BALJU_HOLIDAY_USE' and use_yn = 'Y')
                  or coalesce(c.balju_able <> 0, extract(isodow from arg_date::date) < 6) then '정상'
                else coalesce(c.bigo, case when c.balju_able = 0 then '지정발주불가' else '공휴일' end) end
    from (select) as day
    left join erp_event_calendar c on c.franchise_idx = arg_franchise_idx and c.date_value = arg_date);

create function fn_store_balju_check(store_idx text) returns text language sql stable
return coalesce((
    select case when s.store_use <> 'Y' then '중지된 매장입니다.'
                when e.erp_order_enable_yn <> 'Y' then '주문이 중지된 매장입니다.'
                when exists (select from erp_store_balju_ctrl c join erp_store_balju o using (store_idx)
                             where c.store_idx = s.store_idx and c.ipgo_check = 'Y' and o.jeonpyo_state = 'B')
                    then '입고하지 않은 주문이 있습니다.'
                else '정상' end
    from directory.ecm_store_info s join directory.edm_store_erp e on e.erp_store_idx = s.store_idx
    where s.store_idx = $1 limit 1), '등록되지 않은 매장입니다.');

-- The centre that the logistics partner runs; the maker enters it as an option of the franchise.
create function pramo_sync_center_code() returns text language sql stable
return coalesce((select min(data_01) from erp_config_setup where option_name = 'PRAMO_SYNC_CENTER'), 'NULL');
