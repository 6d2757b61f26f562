-- Settings of the outside services: goods payment, accounting, mail, label forms.

create table edm_ksanp (
    franchise_idx  text,  -- ref ecm_franchise
    ksanp_compname text,  -- contract company name given by the service
    ksanp_compno   text,  -- code given by the service, 32 letters and digits
    ksanp_bankkey  text,  -- code of the bank account given by the service, one character
    ksanp_use_yn   text  -- 'Y' the franchise uses the goods-payment service, 'N' it does not
);
create index on edm_ksanp (franchise_idx);
comment on table edm_ksanp is 'Goods-payment contract of a franchise';

create table edm_store_duzon (
    dzn_store_idx     text,  -- store key
    dzn_fran_or_store text,  -- '2' (store)
    dzn_ip            text,  -- accounting database: address
    dzn_port          integer,  -- port
    dzn_id            text,  -- login
    dzn_password      text,  -- its password, protected
    dzn_co_cd         text,  -- company
    dzn_div_cd        text,  -- division code
    dzn_send_auto     text,  -- 'Y' automatic, 'N' manual sending
    dzn_jeonja_yn     text,  -- electronic tax invoice: '0' yes, '1' no
    dzn_send_pause    text,  -- 'N' running, 'Y' sending paused
    dzn_acct_cd_left  text,  -- purchase account
    dzn_acct_cd_right text,  -- sales account
    dzn_tax_cd        text,  -- account of the tax, always '25500'
    dzn_use_yn        text  -- 'Y' the link is used, 'N' not
);
create index on edm_store_duzon (dzn_store_idx, dzn_fran_or_store);
comment on table edm_store_duzon is 'iCUBE accounting link of a store';

create table edm_store_duzon_iu (
    dzn_store_idx      text,  -- ref ecm_store_info
    dzn_fran_or_store  text,  -- '2' store
    dzn_ip             text,  -- server address
    dzn_port           integer,  -- server port
    dzn_id             text,  -- login
    dzn_password       text,  -- password
    dzn_co_cd          text,  -- company code
    dzn_div_cd         text,  -- division code
    dzn_acct_cd_left1  text,  -- cash
    dzn_acct_cd_left2  text,  -- card
    dzn_acct_cd_left3  text,  -- gift certificate
    dzn_acct_cd_left4  text,  -- credit
    dzn_acct_cd_right1 text,  -- base amount
    dzn_acct_cd_right2 text,  -- VAT
    dzn_wdept          text,  -- department code
    dzn_write          text,  -- employee code
    dzn_use_yn         text  -- 'Y' in use
);
create index on edm_store_duzon_iu (dzn_store_idx, dzn_fran_or_store);
comment on table edm_store_duzon_iu is 'iU accounting link of a store';

create table edm_duzon_icubu_payment (
    franchise_idx     text,  -- ref ecm_franchise
    dzn_ip            text,  -- server address
    dzn_port          text,  -- server port
    dzn_co_cd         text,  -- company code
    dzn_id            text,  -- login
    dzn_password      text,  -- password
    dzn_database_name text,
    dzn_use_yn        text  -- 'Y' in use
);
create index on edm_duzon_icubu_payment (franchise_idx);
comment on table edm_duzon_icubu_payment is 'iCUBE payment link of a franchise';

create table edm_barcode_form (
    form_type  text,  -- form kind; the goods label uses the rows with 'GOOD_BARCODE'; max 20
    field_code text,  -- pi_master column name that the item prints
    field_name text,  -- item's caption shown to the user
    is_barcode text,  -- 'N' = text item; any other value = barcode item
    is_number  text,  -- 'Y' = numeric item; any other value = plain text
    seq_no     integer,  -- display order of the items
    primary key (form_type, field_code)
);
comment on table edm_barcode_form is 'Goods columns that may stand on a label; entered by the maker';

create table svr_realtime_script (
    scr_code    text,  -- 'BALJU_FORM'
    seq         integer,  -- order
    script_type text,  -- FIELD rows are skipped
    group_name  text,
    script_txt  text,  -- placeholders %USER%, %TABLESPACES%
    primary key (scr_code, seq)
);
comment on table svr_realtime_script is 'Statements that create optional tables; entered by the maker';

create table ecm_email_server (
    email_server_idx text,
    host_name        text,
    port_no          integer,
    user_id          text,  -- sender address
    user_password    text,
    user_name        text,  -- SMTP login name
    daily_limit      integer,  -- mails a day; empty: any number
    sent_day         date,  -- the day that sent_count is about
    sent_count       integer,
    primary key (email_server_idx)
);
comment on table ecm_email_server is 'Mail servers; entered by the maker';
