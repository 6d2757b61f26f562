-- From the recipients of a batch to the queues of the telecom agent, and from there to the logs.

-- A text in pieces of at most so many bytes; all but Latin letters take two.
create function message_parts(message text, most integer) returns setof text language plpgsql immutable as $$
declare
    letter text;
    part text := '';
    bytes integer := 0;
    size integer;
begin
    if octet_length(message) <= most then
        return next message;
        return;
    end if;
    foreach letter in array string_to_array(message, null) loop
        size := least(octet_length(letter), 2);
        if bytes + size > most then
            return next part;
            part := '';
            bytes := 0;
        end if;
        part := part || letter;
        bytes := bytes + size;
    end loop;
    return next part;
end $$;

-- Writes the message for each recipient of the batch and pays for it: a credit for each part, free ones first.
-- Returns 'SUCCESS-recipients-reached'; else, with nothing written, a sentence without a dash in the first place.
create function combine_messages(kind text, franchise text, account_user text, batch text, reply_no text, sender_kind text,
                                 subject text, message text, reserve_time text, drop_double text, phrase text,
                                 path_1 text default null, path_2 text default null, path_3 text default null,
                                 picture_1 text default null, picture_2 text default null, picture_3 text default null)
returns text language plpgsql volatile security definer set search_path from current as $$
declare
    placeholders constant text[] := array(select option_nm1 from directory.msg_option_list
                                          where option_type = 'SMS_COMBINE' and use_yn = 'Y' order by option_seq limit 15);
    goes_at constant timestamp := coalesce(nullif(reserve_time, '')::timestamp, sysdate());
    paths constant text[] := array_remove(array_remove(array[path_1, path_2, path_3], null), '');
    pictures constant text[] := array(select path from directory.msg_mms_contents, concat(file_path, '/', file_name) path
                                      where mms_idx in (picture_1, picture_2, picture_3) and top_lev_idx in (franchise, 'ALL')
                                        and path ~* '[.]jpe?g$' and path !~ '[.][.]/');
    account record;
    recipient record;
    filled text;
    part text;
    phones text[] := '{}';
    texts text[] := '{}';
    targets integer := 0;
    reached integer := 0;
    has_empty boolean := false; -- nothing was left of the text once it was filled in
    free integer;
    paid integer;
    tariff text;
begin
    if goes_at < sysdate() - interval '1 day' or goes_at >= '10000-01-01' then -- its month would get a log
        raise invalid_parameter_value using message = format('no message can go at %s', goes_at);
    end if;
    -- The agent takes all this as it is.
    if (reply_no ~ '^[0-9]{8,15}$' and length(concat(subject)) <= 40 and sender_kind in ('F', 'S', 'V')
        and paths <@ pictures) is not true then
        raise invalid_parameter_value using message = 'no message can have this number, title, sender or picture';
    end if;
    call directory.lock_message_account(franchise, account_user);
    select sms_send_yn as send_yn, case kind when 'SMS' then greatest(sms_event_cnt, 0) else 0 end as free,
           left(case kind when 'SMS' then sms_prdt_cd when 'LMS' then lms_prdt_cd when 'MMS' then mms_prdt_cd end, 2) as billing,
           greatest(case kind when 'SMS' then sms_paid_cnt when 'LMS' then lms_paid_cnt else mms_paid_cnt end, 0) as credits
    into account
    from directory.view_smsmsginfo_all where user_idx = account_user and top_lev_idx = franchise;
    if account.billing is null then
        return format('%s 사용등록이 되지 않았습니다.-0-0', kind);
    elsif account.send_yn is distinct from 'Y' then
        return '발송불가 상태입니다.-0-0';
    elsif coalesce(message, '') = '' then
        return '메시지가 없습니다.-0-0';
    end if;

    for recipient in
        select phone, row_number() over (partition by phone order by tmp_seq) > 1 as is_double,
               array[etc1, etc2, etc3, etc4, etc5, etc6, etc7, etc8, etc9, etc10, etc11, etc12, etc13, etc14, etc15] as etc
        from send_new_temp, regexp_replace(send_phone, '[^0-9]', '', 'g') phone
        where send_tmp_cd = batch and send_user_idx = account_user and send_gubun = sender_kind
        order by tmp_seq
    loop
        targets := targets + 1;
        continue when length(recipient.phone) between 1 and 20 is not true or recipient.is_double and drop_double = 'Y';
        filled := message;
        for i in 1 .. cardinality(placeholders) loop
            filled := replace(filled, coalesce(placeholders[i], ''), coalesce(recipient.etc[i], ''));
        end loop;
        if filled !~ '[^[:space:]]' then
            has_empty := true;
            continue;
        end if;
        reached := reached + 1;
        for part in select message_parts(filled, case kind when 'SMS' then 80 else 2000 end) loop
            phones := phones || recipient.phone;
            texts := texts || part;
        end loop;
    end loop;
    if reached = 0 then
        return format('%s 없습니다.-%s-0', case when has_empty then '메시지가' else '수신자가' end, targets);
    end if;

    tariff := case when account.billing in ('30', '40', '41') then '3' else '2' end;
    free := least(account.free, cardinality(texts));
    paid := case tariff when '2' then cardinality(texts) - free else 0 end;
    if paid > account.credits then
        return format('%s 잔여건수가 부족합니다. (필요 %s건, 잔여 %s건)-%s-0', kind, cardinality(texts),
                      trunc(account.free + account.credits), targets);
    end if;
    call directory.book_credits(kind, franchise, account_user, used => paid, free_used => free);

    if kind = 'SMS' then
        insert into sc_tran (tr_senddate, tr_id, tr_sendstat, tr_msgtype, tr_phone, tr_callback, tr_msg, tr_etc3, tr_etc4,
                             tr_etc5, tr_etc6)
        select goes_at, account_user, '0', '0', m.phone, reply_no, m.words, case when m.no <= free then '1' else tariff end,
               account.billing, franchise, sender_kind
        from unnest(phones, texts) with ordinality m (phone, words, no);
    else
        -- The count of files tells the kinds apart, so an MMS without a picture has one too.
        insert into mms_msg (reqdate, id, status, type, phone, callback, subject, msg, file_cnt, file_cnt_real,
                             file_path1, file_path2, file_path3, etc1, etc2, etc3, post)
        select goes_at, account_user, '0', '0', m.phone, reply_no, combine_messages.subject, m.words,
               case kind when 'MMS' then greatest(cardinality(files), 1) else 0 end, cardinality(files),
               files[1], files[2], files[3], tariff, account.billing, franchise, sender_kind
        from unnest(phones, texts) with ordinality m (phone, words, no),
             (select case kind when 'MMS' then paths else '{}' end) sent (files);
    end if;

    update directory.msg_emoticon set emo_hit = coalesce(emo_hit, 0) + 1 where emo_idx = phrase;
    update directory.msg_mms_contents set mms_hit = coalesce(mms_hit, 0) + 1 where mms_idx in (picture_1, picture_2, picture_3);
    return format('SUCCESS-%s-%s', targets, reached);
end $$;

create function fn_new_combine_sms(franchise_idx text, user_idx text, send_tmp_cd text, reply_no text, send_gubun text,
                                   message text, reserve_time text, drop_double text, emo_idx text)
returns text language sql volatile
return combine_messages('SMS', franchise_idx, user_idx, send_tmp_cd, reply_no, send_gubun, null, message, reserve_time,
                        drop_double, emo_idx);

create function fn_new_combine_lms(franchise_idx text, user_idx text, send_tmp_cd text, reply_no text, send_gubun text,
                                   subject text, message text, reserve_time text, drop_double text, emo_idx text)
returns text language sql volatile
return combine_messages('LMS', franchise_idx, user_idx, send_tmp_cd, reply_no, send_gubun, subject, message, reserve_time,
                        drop_double, emo_idx);

create function fn_new_combine_mms(franchise_idx text, user_idx text, send_tmp_cd text, reply_no text, send_gubun text,
                                   subject text, message text, reserve_time text, drop_double text, emo_idx text,
                                   path_1 text, path_2 text, path_3 text, mms_idx_1 text, mms_idx_2 text, mms_idx_3 text)
returns text language sql volatile
return combine_messages('MMS', franchise_idx, user_idx, send_tmp_cd, reply_no, send_gubun, subject, message, reserve_time,
                        drop_double, emo_idx, path_1, path_2, path_3, mms_idx_1, mms_idx_2, mms_idx_3);

-- Takes back all messages of a kind that the agent hasn't touched, each with the credit it cost. Returns how many.
create function cancel_reserved_messages(kind text, franchise text, account_user text) returns integer
language plpgsql volatile security definer set search_path from current as $$
declare
    gone record;
begin
    call directory.lock_message_account(franchise, account_user);
    with short as (delete from sc_tran
                   where kind = 'SMS' and tr_id = account_user and tr_etc5 = franchise and tr_sendstat = '0'
                   returning tr_etc3 as tariff),
         long as (delete from mms_msg
                  where id = account_user and etc3 = franchise and status = '0'
                    and case kind when 'LMS' then file_cnt = 0 and file_cnt_real = 0 when 'MMS' then file_cnt <> 0 end
                  returning etc1)
    select count(*) as messages, count(*) filter (where tariff = '1') as free, count(*) filter (where tariff = '2') as paid,
           count(*) filter (where tariff = '21') as bought
    into gone from (table short union all table long) cancelled;
    call directory.book_credits(kind, franchise, account_user, gone.bought, -gone.paid, -gone.free);
    return gone.messages;
end $$;

-- The messenger logs don't name their sender. See directory/routines/tenants.sql.
create function is_own_message(key text) returns boolean language sql stable cost 0.01 security definer
return exists (select from send_cost_info_kakao
               join directory.erp_user on us_idx = user_idx
               join directory.own_franchise using (franchise_idx)
               where msgkey = key);

-- Gives the monthly logs that have no rules for their rows those of their pattern (public/rights.sql), and keeps as
-- few statistics of them.
create procedure guard_message_logs() language plpgsql set search_path from current as $$
declare
    log record;
    rule record;
    secret text;
begin
    for log in select tablename as name, left(tablename, -6) || 'yyyymm' as pattern from pg_tables
               where schemaname = 'message' and tablename ~ '^(sc|mms|kakao)_log_\d+$' and not rowsecurity
                 and pg_has_role(tableowner, 'usage')
    loop
        for rule in select * from pg_policies where schemaname = 'message' and tablename = log.pattern loop
            execute format('create policy %I on message.%I as %s for %s to %s using (%s)', rule.policyname, log.name,
                           rule.permissive, rule.cmd, array_to_string(rule.roles, ', '), rule.qual);
        end loop;
        for secret in select attname from pg_attribute
                      where attrelid = log.pattern::regclass and attnum > 0 and attstattarget = 0 loop
            execute format('alter table message.%I alter %I set statistics 0', log.name, secret);
        end loop;
        execute format('alter table message.%I enable row level security', log.name);
    end loop;
end $$;

-- Makes the logs of this month, and moves the messages for which the agent has a result to the log of theirs.
create procedure job_message_logs() language plpgsql set search_path from current as $$
declare
    month text;
    log text;
    allowed record;
begin
    for month in select done from (select to_char(sysdate(), 'YYYYMM')
                                   union select to_char(tr_senddate, 'YYYYMM') from sc_tran where tr_rsltstat <> ''
                                   union select to_char(reqdate, 'YYYYMM') from mms_msg where rslt <> '') months (done)
                 where length(done) = 6 -- neither infinite nor behind the year 9999
    loop
        foreach log in array array['sc_log_', 'mms_log_', 'kakao_log_'] loop
            if to_regclass(log || month) is null then
                execute format('create table %I (like %I including indexes)', log || month, log || 'yyyymm');
                -- A carrier's agent has a login of its own.
                for allowed in
                    select privilege_type as what, grantee::regrole as whom
                    from pg_class, aclexplode(relacl) where oid = (log || 'yyyymm')::regclass and grantee <> 0
                    union all
                    select format('%s (%I)', privilege_type, attname), grantee::regrole
                    from pg_attribute, aclexplode(attacl) where attrelid = (log || 'yyyymm')::regclass and grantee <> 0
                loop
                    execute format('grant %s on %I to %s', allowed.what, log || month, allowed.whom);
                end loop;
            end if;
        end loop;
        execute format($move$with done as (delete from sc_tran where tr_rsltstat <> '' and to_char(tr_senddate, 'YYYYMM') = $1
                                           returning *)
                             insert into %I table done$move$, 'sc_log_' || month) using month;
        execute format($move$with done as (delete from mms_msg where rslt <> '' and to_char(reqdate, 'YYYYMM') = $1
                                           returning *)
                             insert into %I table done$move$, 'mms_log_' || month) using month;
    end loop;
    call guard_message_logs();
end $$;
