-- Franchise group, options, menu rights, users' scopes, store groups and schedules.

create table ecm_franchise_group (
    master_franchise_idx text,  -- ref ecm_franchise
    franchise_idx        text,  -- member; ref ecm_franchise
    franchise_nm         text,  -- member's name; max 60
    dblink               text,  -- only shown
    dbuser_id            text,  -- schema of the member's tenant; empty: this one
    is_use               text,  -- 'Y' active member
    franchise_biz_no     text,
    franchise_ceoname    text,
    franchise_addr       text,
    sub_no               text,  -- appended to login IDs to name the member
    is_behind            boolean default false,  -- the jobs have yet to bring it what the master changed earlier
    primary key (master_franchise_idx, franchise_idx)
);
comment on table ecm_franchise_group is 'Member franchises of a group master with the schema of each; entered by the maker';

create table edm_franchise_erp_option (
    franchise_idx text,  -- ref ecm_franchise
    option_cd     text,  -- switch, upper case, such as FRANCHISE_GROUP_MASTER
    option_01     text,  -- value; 'M' group master, 'S' member
    use_yn        text,  -- 'Y' on
    primary key (franchise_idx, option_cd)
);
comment on table edm_franchise_erp_option is 'Service switches of a franchise; entered by the maker';

create table erp_config_setup (
    config_idx             text,
    store_idx              text,  -- franchise, store or brand key
    fran_or_store_or_brand text,  -- scope: '1' franchise, '2' store, '3' brand
    option_name            text,  -- option, upper case
    data_01                text,  -- value; may be a list
    use_yn                 text,  -- 'Y' on; may be empty
    primary key (config_idx)
);
create index on erp_config_setup (store_idx, fran_or_store_or_brand, option_name);
comment on table erp_config_setup is 'Options of the back office per franchise, store or brand';

create table local_option_list (
    option_type    text,  -- VIRTUALACCOUNT banks, EMPLOYEE_TYPE, LOGIN_TYPE, MMSHOST, AS_STATE, AS_VISIT, AS_CLAIM, AS_WORK, STATE_TYPE, CLAIM_TYPE, SMART_MESSAGE
    option_cd      text,
    option_nm      text,
    option_seq     integer,  -- order
    option_nm1     text,  -- further value
    option_default text,
    primary key (option_type, option_cd)
);
comment on table local_option_list is 'Code lists of the tenant; entered by the maker';

create table esc_admin (
    esc_store_idx     text,  -- owner key: the franchise key for head-office rights, the store key for store rights
    esc_user_idx      text,  -- user; ref erp_user
    esc_menu          text,  -- component name of the main-menu item (for example MENU_fmBrandManage); max 60
    esc_fran_or_store text,  -- rights kind: '1' head-office user, '2' store user
    esc_master_or_sub text,  -- 'M' for an item that has sub-items (a group), 'S' for an item without (a leaf)
    esc_use_yn        text  -- 'Y' allowed, 'N' blocked
);
create index on esc_admin (esc_store_idx, esc_user_idx, esc_menu);
comment on table esc_admin is 'Menu items blocked or allowed per user';

create table erp_user_auto_login (
    mst_sub_idx          text,  -- given by the database
    master_franchise_idx text,  -- unique with master_user_idx; ref ecm_franchise
    master_user_idx      text,  -- master's user; ref erp_user
    franchise_idx        text,  -- member franchise of the linked user; ref ecm_franchise
    franchise_user_idx   text,  -- linked member user; ref erp_user
    master_use_yn        text default 'Y',  -- 'Y' in use
    franchise_use_yn     text default 'Y',  -- 'Y' in use
    primary key (mst_sub_idx)
);
create index on erp_user_auto_login (master_franchise_idx, master_user_idx);
create index on erp_user_auto_login (franchise_idx, franchise_user_idx);
comment on table erp_user_auto_login is 'Link from a group master''s user to a user of a member franchise';

create table erp_user_brand_mng (
    ubm_idx       text,
    brand_idx     text,  -- ref ecm_brand
    us_idx        text,  -- user; ref erp_user
    manager_check integer default 0,  -- 1 = ticked
    primary key (ubm_idx)
);
create index on erp_user_brand_mng (us_idx, brand_idx);
comment on table erp_user_brand_mng is 'Brands a head-office user looks after';

create table erp_user_store_mng (
    usm_idx       text,
    store_idx     text,  -- ref ecm_store_info
    us_idx        text,  -- user; ref erp_user
    manager_check integer default 0,  -- 1 = ticked
    primary key (usm_idx)
);
create index on erp_user_store_mng (us_idx, store_idx);
create index on erp_user_store_mng (store_idx);
comment on table erp_user_store_mng is 'Stores a head-office user looks after';

create table erp_store_supervisor (
    ss_idx          text,
    store_idx       text,  -- unique with user_idx; ref ecm_store_info
    user_idx        text,  -- head-office user
    select_yn       integer default 0,  -- 1: looks after the store
    is_supervisor   integer default 0,  -- 1: the store's main supervisor, at most one
    virtualbank_sms integer default 0,  -- 1: gets a message for every deposit to the virtual account of the store
    reg_date        timestamp,  -- set to database time on insert
    update_date     timestamp,  -- database time on insert and on every change
    update_user_idx text,  -- ref erp_user
    primary key (ss_idx)
);
create index on erp_store_supervisor (store_idx, user_idx);
create index on erp_store_supervisor (user_idx);
comment on table erp_store_supervisor is 'Supervisors of a store';

create table ecm_brand_link (
    franchise_idx  text,  -- ref ecm_franchise
    mst_brand_idx  text,  -- brand (brand_idx); ref ecm_brand
    link_brand_idx text,  -- brand's management code, stored trimmed and in upper case
    note           text,  -- description, trimmed
    primary key (franchise_idx, mst_brand_idx)
);
comment on table ecm_brand_link is 'Link code of a brand';

create table erp_brand_img_mng (
    img_idx      text,  -- image
    brand_idx    text,  -- brand; ref ecm_brand
    img_note     text,  -- description, at most 120 characters, required
    img_filename text,  -- picture's file name without folder, in upper case
    img_regdate  timestamp,
    img_types    integer,  -- image kind 1 to 6
    img_fullname text,  -- name on the file server: img_idx + "-" + owner key + "-" + the file name without folder
    base_folder  text,  -- CF
    img_use_yn   text,  -- 'Y' in use, 'N' stopped
    primary key (img_idx)
);
create index on erp_brand_img_mng (brand_idx, img_types);
comment on table erp_brand_img_mng is 'POS and kiosk images of a brand';

create table ss_image_logo (
    store_idx    text,  -- store
    img_idx      text,  -- image
    img_note     text,  -- max 120
    img_filename text,  -- picture's file name without folder, in upper case
    img_types    integer,  -- 1 to 6
    img_fullname text,  -- characters 2 to 7 are read as yymmdd
    base_folder  text,  -- CF
    img_use_yn   text,  -- 'Y' in use, 'N' stopped
    download_yn  text,  -- 'N' after every change made; 'Y' once the store has taken the picture
    send_yn      text,  -- 'N' = the terminals still have to fetch the row
    primary key (store_idx, img_idx)
);
comment on table ss_image_logo is 'POS and kiosk images delivered to a store';

create table erp_youngsu_text (
    youngsu_idx  text,
    youngsu_text text,  -- lines joined by commas, at most 2000 bytes
    user_id      text,  -- writer; ref erp_user
    create_date  timestamp default localtimestamp(0),  -- given by the database
    primary key (youngsu_idx)
);
comment on table erp_youngsu_text is 'Receipt footer texts';

create table erp_youngsu_list (
    youngsu_idx       text,  -- text's key; ref erp_youngsu_text
    fran_or_store_idx text,  -- owner
    primary key (youngsu_idx)
);
create index on erp_youngsu_list (fran_or_store_idx);
comment on table erp_youngsu_list is 'Owner of each receipt footer text';

create table erp_store_group (
    esg_idx       text,
    franchise_idx text,  -- owning franchise; ref ecm_franchise
    group_name    text,  -- name, trimmed, 1 to 80 characters
    group_type    text,  -- 'A' all stores of the franchise, 'B' the stores of the member brands, 'S' the member stores
    group_note    text,  -- description, up to 400 characters, may be empty
    create_user   text,  -- ref erp_user
    register_date timestamp,
    primary key (esg_idx)
);
create index on erp_store_group (franchise_idx);
comment on table erp_store_group is 'Named groups of stores';

create table erp_store_group_list (
    esg_idx            text,  -- group; ref erp_store_group
    brand_or_store_idx text,  -- brand key (brand_idx) for a group of type 'B', a store key (store_idx) for type 'S'
    primary key (esg_idx, brand_or_store_idx)
);
comment on table erp_store_group_list is 'Brands or stores of a store group';

create table erp_schedule (
    schedule_idx   text,
    schedule_title text,  -- title, trimmed, not empty
    schedule_note  text,  -- description, up to 400 characters, may be empty
    schedule_type  integer,  -- kind, a number: 1 goods, 2 discount codes, 3 select-menu items
    franchise_idx  text,  -- franchise; ref ecm_franchise
    notify_date    timestamp,  -- date and time, to the second, at which the schedule is to take effect
    schedule_state text,  -- 'READY' waiting, 'WORKING', 'DONE'
    brand_idx      text,  -- brand whose stores and items the schedule concerns; fixed at creation; ref ecm_brand
    create_date    timestamp,
    create_user    text,  -- ref erp_user
    modify_date    timestamp,  -- database time of the insert and of every later save
    modify_user    text,  -- ref erp_user
    primary key (schedule_idx)
);
create index on erp_schedule (franchise_idx, brand_idx);
create index on erp_schedule (schedule_state, notify_date);
comment on table erp_schedule is 'Dated changes of POS goods, discount codes or select-menu items';

create table erp_schedule_type1_store (
    schedule_type1_sidx text,
    schedule_idx        text,  -- unique with store_idx; ref erp_schedule
    store_idx           text,  -- store of the schedule's brand; ref ecm_store_info
    primary key (schedule_type1_sidx)
);
create index on erp_schedule_type1_store (schedule_idx, store_idx);
comment on table erp_schedule_type1_store is 'Stores a schedule applies to';

create table erp_schedule_type1_goods (
    schedule_type1_gidx text,
    schedule_idx        text,  -- unique with prod_cd; ref erp_schedule
    prod_cd             text,  -- goods code from the brand's head-office POS goods; ref pi_master
    primary key (schedule_type1_gidx)
);
create index on erp_schedule_type1_goods (schedule_idx, prod_cd);
comment on table erp_schedule_type1_goods is 'Goods of a schedule';

create table erp_schedule_type2_dccode (
    schedule_type2_didx text,
    schedule_idx        text,  -- unique with both codes; ref erp_schedule
    dcgrp_cd            text,  -- discount group code (dc_groupcode of the brand key)
    dc_cd               text,  -- discount code within that group (dc_code of the brand key)
    primary key (schedule_type2_didx)
);
create index on erp_schedule_type2_dccode (schedule_idx, dcgrp_cd, dc_cd);
comment on table erp_schedule_type2_dccode is 'Discount codes of a schedule';

create table erp_schedule_type3_sltitem (
    schedule_type3_gidx text,
    schedule_idx        text,  -- unique with prod_cd; ref erp_schedule
    prod_cd             text,  -- goods code of a select-menu item of the brand; ref pi_master
    primary key (schedule_type3_gidx)
);
create index on erp_schedule_type3_sltitem (schedule_idx, prod_cd);
comment on table erp_schedule_type3_sltitem is 'Select-menu items of a schedule';

create table erp_point_board_config (
    epbc_idx            text,
    epbc_type           text,  -- board kind (epbm_cd of erp_point_board_mng)
    epbc_seq            integer,  -- order within the kind
    epbc_code           text,
    epbc_name           text,  -- entry name
    epbc_point_default  numeric,  -- points for such an entry
    epbc_default        text,  -- 'Y': the kind's usual entry
    epbc_limit_count    integer,  -- limit count
    epbc_limit_editable text,  -- 'Y': head office may change epbc_limit_count
    epbc_point_use_yn   text,  -- points are awarded or not
    primary key (epbc_idx)
);
create index on erp_point_board_config (epbc_type, epbc_seq);
comment on table erp_point_board_config is 'Entries of the point events per board kind; rows are entered by the maker';

create table erp_point_board_mng (
    epbm_cd   text,
    epbm_name text,
    epbm_seq  integer,
    primary key (epbm_cd)
);
comment on table erp_point_board_mng is 'Kinds of boards that give points; entered by the maker';

create table erp_event_calendar (
    franchise_idx text,  -- ref ecm_franchise
    date_value    text,  -- date as 'YYYY-MM-DD'
    balju_able    integer,  -- 0: stores may not order for this day; 1: they may
    bigo          text,  -- note shown beside the day
    primary key (franchise_idx, date_value)
);
comment on table erp_event_calendar is 'Days on which a franchise opens or closes ordering';

create table erp_message_master (
    franchise_idx text,  -- ref ecm_franchise
    msg_code      text,  -- slot code
    fran_or_store text,  -- 'F' franchise, 'S' store
    note_text     text,  -- title of the slot
    max_count     integer,  -- longest text
    use_yn        text,  -- 'Y' in use
    primary key (franchise_idx, msg_code)
);
comment on table erp_message_master is 'Message slots of a franchise; entered by the maker';

create table erp_message_list (
    franchise_idx  text,  -- ref ecm_franchise
    msg_code       text,  -- slot (msg_code of erp_message_master)
    fran_store_idx text,  -- owner key: the franchise key for 'F', the store key for 'S'
    fran_or_store  text,  -- 'F' franchise, 'S' store
    msg_text       text,  -- message text
    use_yn         text,  -- 'Y' applied, 'N' not applied
    primary key (franchise_idx, msg_code, fran_store_idx, fran_or_store)
);
comment on table erp_message_list is 'Message texts per slot and owner';
