-- Makes room for changed tables and new routines: drops all functions, views, types and foreign tables of ours.
do $$
declare
    ours constant regrole := current_user::regrole;
    used text;
    objects text[];
    object text;
begin
    select string_agg(pg_describe_object(d.classid, d.objid, d.objsubid), ', ') into used
    from pg_depend d
    join pg_proc p on d.refclassid = 'pg_proc'::regclass and p.oid = d.refobjid and p.proowner = ours
    where d.classid in ('pg_attrdef'::regclass, 'pg_constraint'::regclass)
       or d.classid = 'pg_class'::regclass and (select relkind from pg_class where oid = d.objid) in ('r', 'i');
    if used is not null then
        raise 'tables must do without our functions: %', used;
    end if;

    select array_agg(name) into objects
    from (select case relkind when 'v' then 'view ' when 'c' then 'type ' else 'foreign table ' end || oid::regclass
          from pg_class where relowner = ours and relkind in ('v', 'c', 'f')
          union all
          select 'routine ' || oid::regprocedure from pg_proc where proowner = ours) as object (name);
    foreach object in array coalesce(objects, '{}') loop
        execute format('drop %s cascade', regexp_replace(object, '^(view|type|foreign table|routine) ', '\1 if exists '));
    end loop;
end $$;
