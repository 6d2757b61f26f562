-- The mail server that has sent least today and may still send; nothing when there is none. Counts one mail.
create function email_send_check() returns text language sql volatile
security definer set search_path from current set timezone from current as $$
    update ecm_email_server
    set sent_count = case when sent_day = current_date then sent_count + 1 else 1 end, sent_day = current_date
    where email_server_idx = (
        select email_server_idx from ecm_email_server
        where daily_limit is null or case when sent_day = current_date then sent_count else 0 end < daily_limit
        order by case when sent_day = current_date then sent_count else 0 end, email_server_idx
        limit 1 for update)
    returning email_server_idx
$$;
