-- Goods may still name a vendor that was deleted, so no code is given twice.
create function give_vendor_code() returns trigger language plpgsql set search_path from current as $$
declare
    highest constant text := (select max(vendor_cd) from cm_vendor where vendor_cd ~ '^\d{6}$');
begin
    loop
        new.vendor_cd := to_char(nextval('cm_vendor_code'), 'FM000000');
        exit when highest is null or new.vendor_cd > highest;
    end loop;
    return new;
end $$;

create trigger code before insert on cm_vendor for each row when (new.vendor_cd is null)
execute function give_vendor_code();

create function retire_vendor_code() returns trigger language plpgsql set search_path from current as $$
begin
    while to_char(nextval('cm_vendor_code'), 'FM000000') < old.vendor_cd loop end loop;
    return null;
end $$;

create trigger retired after delete on cm_vendor for each row when (old.vendor_cd ~ '^\d{6}$')
execute function retire_vendor_code();
