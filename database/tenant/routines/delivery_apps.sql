-- What bills of delivery apps show in place of a table. Empty: the caller shows the table's name.

create function fn_get_smart_header_info(tbl_no text, servicecode text, servicename text)
returns text language sql immutable
begin atomic
    select nullif(concat_ws(' ', coalesce(servicename, servicecode), tbl_no), '');
end;

-- Kind ORDER_APP_KIND: the app through which a relayed order came.
create function fn_get_spider_info(store_idx text, sal_ymd text, sal_seq integer, kind text)
returns text language sql stable
begin atomic
    select max(c.code_kor_name)
    from spider_order_state b
    join spider_order a on a.store_idx = b.store_idx and a.order_no = b.order_no
    join spider_order_code_info c on c.group_name = $4 and c.code_name = a.order_app_kind
    where b.store_idx = $1 and b.sal_ymd = $2 and b.sal_seq = $3;
end;
