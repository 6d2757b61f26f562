-- Days and times as tills and readers write them. A text that is none becomes null, so that it stops no list or job.

-- 'YYYYMMDD'
create function written_day(written text) returns date language sql stable parallel safe
return case when written ~ '^[12]\d{3}(0[1-9]|1[0-2])\d\d$'
                 and to_char(to_date(left(written, 6), 'YYYYMM') + right(written, 2)::integer - 1, 'YYYYMMDD') = written
            then to_date(written, 'YYYYMMDD') end;

-- 'HH24:MI' or 'HH24:MI:SS', which may go on after 24:00
create function second_of_day(written text) returns integer language sql immutable parallel safe
return case when written ~ '^\d?\d:[0-5]\d(:[0-5]\d)?$'
            then split_part(written, ':', 1)::integer * 3600 + split_part(written, ':', 2)::integer * 60
                 + concat('0', split_part(written, ':', 3))::integer end;

-- 'YYYY-MM-DD HH24:MI:SS'
create function written_moment(written text) returns timestamp language sql stable parallel safe
return written_day(replace(left(written, 10), '-', '')) + second_of_day(substr(written, 12)) * interval '1 second';
