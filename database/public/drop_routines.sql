-- Makes room for changed tables and new routines: drops all functions, views, types and foreign tables of ours.
do $$
declare
    ours constant regrole := current_user::regrole;
    used text;
    objects text[];
    object text;
    patience int := 0;
    began timestamptz;
    others constant jsonb := (select jsonb_object_agg(oid, oid::regclass) from pg_class
                              where relkind in ('v', 'm') and relowner <> ours and relpersistence <> 't');
begin
    select string_agg(pg_describe_object(d.classid, d.objid, d.objsubid), ', ') into used
    from pg_depend d
    join pg_proc p on d.refclassid = 'pg_proc'::regclass and p.oid = d.refobjid and p.proowner = ours
    where d.classid in ('pg_attrdef'::regclass, 'pg_constraint'::regclass)
       or d.classid = 'pg_class'::regclass and (select relkind from pg_class where oid = d.objid) in ('r', 'i');
    if used is not null then
        raise 'tables must do without our functions: %', used;
    end if;

    -- First all is locked, so that nobody at work is broken off: when the next lock isn't free soon, all are given back
    -- for at least as long, since its holder may wait for one of them, and others want to save. Views come before the
    -- tables that their readers lock next, and each alone, as `lock table` would lock what it reads, down to the
    -- catalogue. Other programs wait at `installed_files` for their turn.
    loop
        patience := patience + 20;
        perform set_config('lock_timeout', patience::text, true);
        began := clock_timestamp();
        begin
            for object in select oid::regclass from pg_class where relowner = ours and relkind in ('v', 'f') loop
                execute format('alter table %s owner to current_user', object);
            end loop;
            execute (select 'lock table ' || string_agg(oid::regclass::text, ', ') from pg_class
                     where relowner = ours and relkind = 'r' and relname <> 'installed_files');
            exit;
        exception when deadlock_detected or lock_not_available then
            perform pg_sleep(greatest(0.1, extract(epoch from clock_timestamp() - began)));
        end;
    end loop;
    perform set_config('lock_timeout', '0', true);

    select array_agg(name) into objects
    from (select case relkind when 'v' then 'view ' when 'c' then 'type ' else 'foreign table ' end || oid::regclass
          from pg_class where relowner = ours and relkind in ('v', 'c', 'f')
          union all
          select 'routine ' || oid::regprocedure from pg_proc where proowner = ours) as object (name);
    foreach object in array coalesce(objects, '{}') loop
        execute format('drop %s cascade', regexp_replace(object, '^(view|type|foreign table|routine) ', '\1 if exists '));
    end loop;

    -- Nobody could make those of others again.
    select string_agg(name, ', ') into used from jsonb_each_text(others) v (id, name)
    where id::oid not in (select oid from pg_class);
    if used is not null then
        raise 'drop these views first, and create them again afterwards: %', used;
    end if;
end $$;
