-- Moves a row one place up (step -1) or down (1) in the order of the column `place`; false when it is at that end, or
-- gone. `among` names the rows of its list and `which` the row, as pairs of column and value. Places that are empty or
-- repeat are numbered anew. Where the table has send_yn, changed rows are marked for the tills.
create function move_place(list regclass, place text, step integer, among text[], which text[]) returns boolean
language plpgsql as $$
declare
    pairs constant text := $q$select coalesce(string_agg(format(case when value is null then '%I is null' else '%I = %L' end,
                                                                key, value), ' and '), 'true')
                              from jsonb_each_text(jsonb_object($1))$q$;
    in_list text;
    is_meant text;
    ids tid[];
    places integer[];
    is_numbered boolean;
    here integer;
    there integer;
begin
    execute pairs into in_list using among;
    execute pairs into is_meant using which;
    perform pg_advisory_xact_lock(hashtext(in_list), list::oid::integer);
    execute format('select array_agg(id order by place, id), array_agg(place order by place, id),
                           count(distinct place) = count(*), array_position(array_agg(is_meant order by place, id), true)
                    from (select ctid as id, %I::integer as place, %s as is_meant from %s where %s for update) l',
                   place, is_meant, list, in_list)
    into ids, places, is_numbered, here;
    there := here + sign(step);
    if ids[there] is null then return false; end if;
    if not is_numbered then places := array(select generate_series(1, cardinality(ids))); end if;
    execute format('update %1$s t set %2$I = n.place %3$s from unnest($1, $2) n (id, place)
                    where t.ctid = n.id and t.%2$I::integer is distinct from n.place',
                   list, place,
                   (select $s$, send_yn = 'N'$s$ from pg_attribute where attrelid = list and attname = 'send_yn'))
    using ids, array(select places[case i when here then there when there then here else i end]
                     from generate_subscripts(ids, 1) i order by i);
    return true;
end $$;
