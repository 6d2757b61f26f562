-- On which printers goods are printed: a row of ss_device_link for each goods, a column for each printer.

create function give_printer_flags() returns trigger language plpgsql set search_path from current as $$
begin
    insert into ss_device_link (store_idx, link_cd, prodcd, send_yn)
    select store_idx, prod_cd, prod_cd, 'N' from added a
    where not exists (select from ss_device_link l where l.store_idx = a.store_idx and l.prodcd = a.prod_cd)
    on conflict do nothing;
    return null;
end $$;

create trigger printer_flags after insert on pi_master referencing new table as added
for each statement execute function give_printer_flags();

-- The code may be given again, to goods that must not inherit these printers.
create function drop_printer_flags() returns trigger language plpgsql set search_path from current as $$
begin
    delete from ss_device_link l using removed r where l.store_idx = r.store_idx and l.prodcd = r.prod_cd;
    return null;
end $$;

create trigger printer_flags_gone after delete on pi_master referencing old table as removed
for each statement execute function drop_printer_flags();

create view linked_printer as
select n.store_idx, n.fieldname, p.pos_seq, concat(p.pos_gb, '-', p.peripheral_nm) as label
from tst_name n join ss_peripheral p on p.store_idx = n.store_idx and p.pos_no = n.field_posno;

-- Turns '0' into '1' or back, for the rows with these keys.
create procedure set_printer_flags(store text, printer text, links text[], flag text)
language plpgsql set search_path from current as $$
begin
    if not exists (select from tst_name where store_idx = store and fieldname = printer and printer ~* '^print_\d+$') then
        raise 'the store has no printer column %', printer;
    end if;
    execute format($q$update ss_device_link set %1$I = $3, send_yn = 'N'
                      where store_idx = $1 and link_cd = any ($2) and %1$I = $4$q$, lower(printer))
    using store, links, flag, case flag when '1' then '0' else '1' end;
end $$;

-- A kitchen printer gets a free column. It may have been that of a deleted printer, whose goods it must not inherit.
create function give_printer_column() returns trigger language plpgsql set search_path from current as $$
declare
    free text;
begin
    perform lock_owner(new.store_idx);
    if tg_op = 'INSERT' then -- numbers of deleted devices are given again
        delete from tst_name where store_idx = new.store_idx and field_posno = new.pos_no;
    end if;
    if not exists (select from bf_kind where store_idx = new.store_idx and kind_cd = new.dvc_kind and kind_type = 'KITCHEN')
       or exists (select from tst_name where store_idx = new.store_idx and field_posno = new.pos_no) then
        return null;
    end if;
    select min(name) into free from generate_series(1, 30) n, concat('PRINT_', to_char(n, 'FM00')) name
    where not exists (select from linked_printer where store_idx = new.store_idx and upper(fieldname) = name);
    if free is null then raise 'all printer columns are taken'; end if;
    delete from tst_name where store_idx = new.store_idx and upper(fieldname) = free;
    insert into tst_name (store_idx, fieldname, field_posno) values (new.store_idx, free, new.pos_no);
    execute format($q$update ss_device_link set %1$I = '0', send_yn = 'N'
                      where store_idx = $1 and %1$I is distinct from '0'$q$, lower(free))
    using new.store_idx;
    return null;
end $$;

create trigger printer_column after insert or update of dvc_kind on ss_peripheral
for each row execute function give_printer_column();

-- Goods that are printed on a deleted device must not pass to the next one with its number.
create function leave_printer() returns trigger language plpgsql set search_path from current as $$
begin
    update pi_master set multiprint_com = null, send_yn = 'N' where store_idx = old.store_idx and multiprint_com = old.pos_no;
    return null;
end $$;

create trigger printer_gone after delete on ss_peripheral for each row execute function leave_printer();
