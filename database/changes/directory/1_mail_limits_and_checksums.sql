alter table ecm_email_server add daily_limit integer, add sent_day date, add sent_count integer;

create table erp_file_checksum (
    file_name text,
    sha256    text,
    primary key (file_name)
);
comment on table erp_file_checksum is 'Checksums of the downloads that are run or loaded; entered by the maker';
