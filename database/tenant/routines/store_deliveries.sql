-- The stores that were ticked in a selection list (group DIRECT_SELECTED) or belong to a group of stores. With a
-- `login` only those that it may see: groups are shared by all users of a franchise.
create function addressed_stores(list text, store_group text, login text) returns setof text language sql stable
begin atomic
    select store_idx
    from (select t.store_idx from erp_store_list_temp t
          where store_group = 'DIRECT_SELECTED' and t.temp_idx = list and t.check_value = 1
          union
          select s.store_idx
          from erp_store_group g
          join directory.ecm_brand b on b.franchise_idx = g.franchise_idx
          join directory.ecm_store_info s on s.brand_idx = b.brand_idx
          where g.esg_idx = store_group
            and (g.group_type = 'A'
                 or case g.group_type when 'B' then b.brand_idx else s.store_idx end
                    in (select l.brand_or_store_idx from erp_store_group_list l where l.esg_idx = g.esg_idx))) named
    where login is null or store_idx in (select store_idx from store_scope(login))
    order by store_idx;
end;

-- Gives something of head office to the addressed stores: 1 a notice, 2 the text at the foot of receipts, 3 a
-- picture. Stores that have a text or picture get it anew.
create procedure store_select_gen(tempidx text, storegroupno text, funcno integer, func_use_idx text,
                                  login text default null)
language plpgsql set search_path from current as $$
declare
    stores constant text[] := array(select addressed_stores(tempidx, storegroupno, login));
begin
    case funcno
    when 1 then
        insert into erp_notice_list (notice_list_idx, notice_idx, from_franchise_or_store_idx,
                                     to_franchise_or_store_idx, franchise_or_store, read_count)
        select sql_get_seq('I', 'ERPNOTICELIST', 5), n.notice_idx, n.franchise_or_store_idx, store, '2', 0
        from erp_notice n, unnest(stores) store
        where n.notice_idx = func_use_idx
          and not exists (select from erp_notice_list l
                          where l.notice_idx = n.notice_idx and l.to_franchise_or_store_idx = store
                            and l.franchise_or_store = '2');
    when 2 then
        delete from ss_etc_option where title = 'YSMSG' and store_idx = any (stores);
        insert into ss_etc_option (store_idx, title, posno, note, upddt, send_yn)
        select store, 'YSMSG', '001', y.youngsu_text, sysdate_text(), 'N'
        from erp_youngsu_text y, unnest(stores) store where y.youngsu_idx = func_use_idx;
    when 3 then
        insert into ss_image_logo (store_idx, img_idx, img_note, img_filename, img_types, img_fullname, base_folder,
                                   img_use_yn, download_yn, send_yn)
        select store, i.img_idx, i.img_note, i.img_filename, i.img_types, i.img_fullname, i.base_folder,
               i.img_use_yn, 'N', 'N'
        from erp_brand_img_mng i, unnest(stores) store where i.img_idx = func_use_idx
        on conflict (store_idx, img_idx) do update
        set img_note = excluded.img_note, img_filename = excluded.img_filename, img_types = excluded.img_types,
            img_fullname = excluded.img_fullname, base_folder = excluded.base_folder,
            img_use_yn = excluded.img_use_yn, download_yn = 'N', send_yn = 'N';
    end case;
end $$;
