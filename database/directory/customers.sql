-- Franchises, brands, stores, logins and the servers they work on.

create table ecm_franchise (
    franchise_idx      text,
    franchise_cd       text,  -- company code
    franchise_nm       text,  -- trade name, at most 60 characters, required
    franchise_telno    text,  -- three groups joined by -; max 14
    franchise_telno2   text,  -- same form
    franchise_ceoname  text,  -- name of the representative
    franchise_biz_no   text,  -- business number, 10 digits
    franchise_biz_type text,  -- line of business, as on tax documents
    franchise_biz_kind text,  -- business items, as on tax documents
    franchise_email1   text,
    franchise_homepage text,
    franchise_zipcode  text,  -- post code, at most 7 characters
    franchise_addr     text,
    franchise_use      text,  -- 'Y' may log in
    brand_nameserver   text,  -- tenant database; ref ecm_nameserver
    primary key (franchise_idx)
);
comment on table ecm_franchise is 'Franchises (customers), one row each; new ones are entered by the maker';

create table ecm_brand (
    brand_idx        text,
    franchise_idx    text,  -- ref ecm_franchise
    brand_cd         text,  -- unique over all franchises, in any case of letters
    brand_nm         text,  -- brand name, at most 20 characters
    brand_use        text,  -- 'Y' in use, 'N' not
    homepage         text,  -- home page address, at most 60 characters
    mng_employee_idx text,  -- head-office user in charge, may be empty; ref erp_user
    create_date      timestamp,
    primary key (brand_idx)
);
create index on ecm_brand (franchise_idx);
comment on table ecm_brand is 'Brands of the franchises; new ones are entered by the maker';

create table ecm_store_info (
    store_idx          text,  -- store key
    store_cd           text,  -- store code typed in Excel sheets, compared in upper case
    store_nm           text,  -- every list shows and sorts it; max 40
    brand_idx          text,  -- ref ecm_brand; gives the franchise
    ceo_nm             text,  -- name of the representative
    biz_no             text,  -- business registration number, 10 digits without separators
    corp_no            text,  -- resident or corporate number, 13 digits without separator; max 13
    biz_type           text,  -- business type printed on tax documents
    biz_kind           text,  -- business item
    tel_no             text,  -- store telephone, three parts of up to 4 digits joined with "-"
    cp_no              text,  -- mobile telephone, same form; max 14
    tel_no2            text,  -- home telephone, same form; max 14
    tel_no3            text,  -- fax, same form; max 14
    email_addr         text,
    home_page          text,
    zip_no             text,  -- post code, only as returned by the post-code search; max 7
    addr               text,  -- base address, only as returned by the post-code search
    addr_detail        text,
    store_use          text,  -- 'Y' open, 'N' closed; store logins are refused unless it is 'Y'
    shop_open_date     text,  -- opening date
    shop_close_date    text,  -- "--" when the store is open
    super_employee_idx text,  -- head-office user in charge; ref erp_user
    reg_gubun          text,  -- 'F' when head office saved it last
    mng_employee_idx   text,  -- the maker's employee who looks after the store; ref ecm_employee
    vendor_idx         text,  -- dealer that serves the store; ref ecm_vendor
    van_id             text,  -- not used
    demon_scan_time    text,  -- not used
    demon_delay_time   text,  -- not used
    cpu_deadline       text,  -- not used
    demon_stop_run     text,  -- not used
    reg_employee       text,  -- who saved it last; ref erp_user
    delete_yn          text default 'N',  -- 'N' for a live store
    primary key (store_idx)
);
create index on ecm_store_info (brand_idx);
comment on table ecm_store_info is 'Stores, one row each; new ones are entered by the maker';

create table edm_store_erp (
    erp_idx               text,
    erp_store_idx         text,  -- ref ecm_store_info; a store with more than one row may not use the back office
    erp_use               text,  -- 'Y': the store may use the back office
    erp_master_control    text,  -- 'E' = the store edits its POS master data in this program
    erp_zone_idx          text,  -- region: zone_code of an ecm_zone row of type '1' of the franchise
    erp_sanggun_idx       text,  -- trade area: zone_code of an ecm_zone row of type '2'
    erp_controlcenter_idx text,  -- store's distribution centre: center_code of ecm_controlcenter
    erp_baesongcourse_idx text,  -- store's delivery course: baesongcourse_code of ecm_baesongcourse
    baesongcar_cd         text,  -- store's delivery car: baesongcar_code of ecm_baesongcar
    erp_order_enable_yn   text,  -- 'Y' the store may order, 'N' it may not
    operate_gubun         text,  -- operation form as a word: 직영 own, 가맹 franchised
    chulgodanga_type      text,  -- release price of the store, '1' to '8'; empty = '1'
    bonsa_cd              text,  -- head-office management code, the store's code in the head office's own books
    yeosinhando           numeric,  -- credit limit in won, a whole number
    yeosin_enabled        text,  -- 'Y' the credit limit is used, 'N' not
    pyungsoo              text,  -- floor area in pyeong, as typed
    imdaeryo              text,  -- monthly rent, as typed
    seats                 text,  -- number of seats, as typed
    note                  text,
    erp_pimaster_lock     text,  -- goods lock: '0' none, '1' prices, '2' all; empty = not set
    primary key (erp_idx)
);
create index on edm_store_erp (erp_store_idx);
create index on edm_store_erp (erp_controlcenter_idx);
comment on table edm_store_erp is 'Ordering and back-office settings of a store; new rows are entered by the maker';

create table erp_user (
    us_idx             text,  -- user key; older rows hold plain numbers
    franchise_idx      text,  -- ref ecm_franchise
    us_store_idx       text,  -- store key, centre code or consignor code, by login kind
    us_code            text,  -- login ID, upper case, unique over all franchises
    us_name            text,  -- max 20
    us_pass            text,  -- hash of the upper-cased password: directory.password_hash and is_password
    us_cls0            text,  -- 'MSTR', 'STDU' head office and store, 'CNTR' centre, 'CONS' consignor
    us_fran_or_store   text,  -- '1' head office, '2' store, '3' centre, '4' consignor
    us_part            text,  -- department, free text, at most 40 characters
    us_ctrl_store_type text default '0',  -- stores seen: '0' default, '1' all, '2' by brand, '3' by store
    us_telno           text,  -- telephone number: three parts of at most 4 characters joined with "-"
    us_cellphone       text,  -- mobile number in the same form; max 14
    us_jumin_no        text,  -- resident number; read only by the search for a forgotten ID
    us_use_yn          text,  -- 'Y' when the login is approved
    us_create_date     timestamp default localtimestamp(0),
    us_update_date     timestamp,
    primary key (us_idx)
);
create index on erp_user (franchise_idx, us_store_idx);
create unique index on erp_user (upper(us_code));
comment on table erp_user is 'Logins of head office, stores, centres and consignors of all franchises';

create table erp_user_info (
    us_idx                   text,  -- ref erp_user
    erp_caption              text,  -- window title; max 80
    erp_caption_use          text default 'N',  -- 'Y' or 'N'; a missing row counts as 'N'
    erp_login_first_menu     text,  -- top menu item opened after login
    erp_login_first_sub_menu text,  -- menu item opened after login
    erp_login_first_use      text,  -- 'Y' open it after login
    primary key (us_idx)
);
comment on table erp_user_info is 'Window title and first screen of a user';

create table ecm_nameserver (
    server_idx                text,
    server_ip                 text,  -- empty: the tenant lies in the database of the directory
    server_port               integer,
    server_sid                text,  -- database name
    server_id                 text,  -- login, and name of the tenant's schema
    server_pwd                text,  -- only the directory's login may read it
    server_state              text,  -- '2' under maintenance
    server_franchise_or_stand text,  -- service kind; ref system_option_list type POS_DIVISION
    server_tablespaces        text,
    server_use_yn             text,  -- 'Y' in use
    primary key (server_idx)
);
comment on table ecm_nameserver is 'Tenant databases with address and account; entered by the maker';

create table ecm_nameserver_ext (
    server_idx  text,  -- ref ecm_nameserver
    use_unicode text,  -- not used with PostgreSQL
    char_set    text,  -- not used with PostgreSQL
    is_demo     text default 'N',  -- 'N' = live server
    primary key (server_idx)
);
comment on table ecm_nameserver_ext is 'Character set and demo mark of a tenant database; entered by the maker';

create table system_option_list (
    option_type           text,  -- list, such as POS_DIVISION or ERP_NOTICE; empty in rows of the column triples
    option_cd             text,
    option_nm             text,  -- of type ADMIN_PASSWORD: a password_hash, in a row that no tenant sees
    option_seq            integer,  -- order
    option_nm1            text,  -- SERVICE = this program may be used
    option_nm4            text,  -- display name
    pimaster_unit_gb_name text,  -- units: name; empty = row is no entry of the list
    pimaster_unit_gb_cd   text,  -- units: code
    pimaster_unit_gb_seq  integer,  -- units: order
    pimaster_tax_sw_seq   integer,  -- tax kinds of goods: order
    pimaster_tax_sw_cd    text,  -- tax kinds of goods: code; '1' tax on top, '2' tax included, '3' tax-free
    pimaster_tax_sw_name  text,  -- tax kinds of goods: name; empty = row is no entry of the list
    pimaster_prodgb_seq   integer,  -- goods kinds: order
    pimaster_prodgb_cd    text,  -- goods kinds: code; '00' ordinary, '01', '02', '09' set and selection goods
    pimaster_prodgb_name  text  -- goods kinds: name; empty = row is no entry of the list
);
create index on system_option_list (option_type, option_cd);
comment on table system_option_list is 'System-wide code lists: ordinary rows by type and code, and goods lists kept in column triples; entered by the maker';

create table edm_login (
    login_idx     text,
    employee_idx  text,  -- ref erp_user
    login_date    timestamp,  -- login
    logout_date   timestamp,  -- logout; equals login_date until then
    login_type    text,  -- program; '3' = this program
    app_version   text,  -- program's file version
    computer_name text,  -- computer's name
    ip_address    text,  -- computer's IP address
    primary key (login_idx)
);
create index on edm_login (employee_idx, login_date);
comment on table edm_login is 'Login log, one row per login';

create table elg_edm_login (
    login_idx     text,  -- ref edm_login
    employee_idx  text,  -- ref erp_user
    login_date    timestamp,  -- login
    logout_date   timestamp,  -- logout; equals login_date until then
    login_type    text,  -- program; '3' = this program
    app_version   text,  -- program's file version
    computer_name text,  -- computer's name
    ip_address    text  -- computer's IP address
);
create index on elg_edm_login (employee_idx, login_date);
comment on table elg_edm_login is 'Older login rows moved here from edm_login by the database';

create table elg_demon_log (
    program_name   text,  -- program's file name without folder, upper-cased
    version_no     text,  -- program's file version
    ip_addr        text,  -- computer's IP address
    user_index     text,  -- ref ecm_franchise
    title_name     text,  -- caller's title text
    form_name      text,  -- caller's form name
    procedure_name text,  -- caller's routine name
    msg_info       text  -- message text
);
create index on elg_demon_log (program_name);
comment on table elg_demon_log is 'Error messages shown to users of all installations';
