-- The months for which the message service has log tables.

create view view_kakao_table_list as
select right(tablename, 6) collate "default" as year_month, tablename::text collate "default" as kakao_name
from pg_tables where schemaname = 'message' and tablename ~ '^kakao_log_\d{6}$';

create view view_kakao_table_year_list as
select distinct left(year_month, 4) as year_list from view_kakao_table_list;

create view view_sms_table_year_list as
select distinct left(right(tablename, 6), 4) collate "default" as year_list
from pg_tables where schemaname = 'message' and tablename ~ '^(sc|mms)_log_\d{6}$';
