-- Enters a notice or request, or with `thread` a reply, and puts it into the lists of those who are to see it. The
-- writer's own row starts read. `store` is null when head office writes; its notices reach the stores later, by
-- store_select_gen. What it answers below a notice goes to the store that has the `answered` entry.
create procedure add_notice(notice text, kind text, urgency text, title text, note text, file text, stored_file text,
                            link text, thread text, franchise text, store text, login text, answered text default null)
language plpgsql set search_path from current as $$
declare
    asker text := franchise;
begin
    if thread is not null then
        perform lock_owner(concat('notice ', thread));
        -- A store may have deleted its first entry; the rest of the thread still knows the store.
        select coalesce(min(n.franchise_or_store_idx) filter (where n.notice_idx = thread),
                        min(l.to_franchise_or_store_idx) filter (where l.franchise_or_store = '2'), franchise)
        into asker
        from erp_notice n left join erp_notice_list l using (notice_idx)
        where n.base_notice_idx = thread
        having count(*) > 0;
        if not found then raise 'the thread % is gone', thread; end if;
    end if;

    insert into erp_notice (notice_idx, reg_type, reg_kind, title, note, add_filename, add_fullfilename, youtube_link,
                            franchise_or_store_idx, franchise_or_store, write_user, regdate, base_notice_idx,
                            write_type, seq)
    values (notice, kind, urgency, title, note, file, stored_file, link, coalesce(store, franchise),
            case when store is null then '1' else '2' end, login, sysdate(), coalesce(thread, notice),
            case when thread is null then '1' else '2' end,
            (select coalesce(max(seq), 0) + 1 from erp_notice where base_notice_idx = thread));

    insert into erp_notice_list (notice_list_idx, notice_idx, from_franchise_or_store_idx, to_franchise_or_store_idx,
                                 franchise_or_store, read_count)
    select sql_get_seq('I', 'ERPNOTICELIST', 5), notice, sender, receiver, side, readings
    from (values (store is null, franchise, franchise, '1', 1),
                 (store is null and kind = '2', franchise, asker, '2', 0),
                 (store is not null, store, franchise, '1', 0),
                 (store is not null, franchise, store, '2', 1)) delivery (applies, sender, receiver, side, readings)
    where applies
    union all
    select sql_get_seq('I', 'ERPNOTICELIST', 5), notice, franchise, l.to_franchise_or_store_idx, '2', 0
    from erp_notice_list l join erp_notice n using (notice_idx)
    where store is null and kind = '1' and l.notice_idx = answered and l.franchise_or_store = '2' and n.write_type = '2';
end $$;

-- The further files stay while a customer post of the same key shows them.
create procedure delete_notices(notices text[]) language sql
begin atomic
    delete from erp_notice_list where notice_idx = any (notices);
    delete from erp_notice_add_file
    where notice_idx = any (notices) and not exists (select from erp_notice_board where board_idx = notice_idx);
    delete from erp_notice where notice_idx = any (notices);
end;
