-- The maker's own service desk: staff, calls and claims.

create table ecm_vendor (
    vendor_idx text,
    vendor_nm  text,
    primary key (vendor_idx)
);
comment on table ecm_vendor is 'The maker and its branches (dealers); entered by the maker';

create table ecm_employee (
    employee_idx   text,
    employee_nm    text,
    employee_telno text,
    employee_cpno  text,
    primary key (employee_idx)
);
comment on table ecm_employee is 'Staff of the maker; entered by the maker';

create table esv_store_afterservice (
    as_idx          text,
    as_store_idx    text,  -- ref ecm_store_info
    as_state        text,  -- ref local_option_list type AS_STATE
    as_visit_yn     text,  -- ref local_option_list type AS_VISIT
    as_claim        text,  -- ref local_option_list type AS_CLAIM
    as_category     text,  -- keys of esv_as_middle in one text
    as_employee_idx text,  -- ref ecm_employee
    as_create_date  timestamp,
    as_done_date    timestamp,
    as_visit_date   timestamp,
    as_user_nm      text,
    as_user_telno   text,
    as_text         text,
    as_reply        text,
    primary key (as_idx)
);
create index on esv_store_afterservice (as_store_idx, as_create_date);
comment on table esv_store_afterservice is 'A/S requests of stores to the maker; written by the maker''s service tools';

create table esv_store_as_employee (
    ase_as_idx       text,  -- ref esv_store_afterservice
    ase_employee_idx text,  -- ref ecm_employee
    ase_work_type    text,  -- ref local_option_list type AS_WORK
    ase_create_date  timestamp
);
create index on esv_store_as_employee (ase_as_idx);
comment on table esv_store_as_employee is 'Workers assigned to an A/S request; written by the maker''s service tools';

create table esv_store_as_consult (
    asc_as_idx       text,  -- ref esv_store_afterservice
    asc_employee_idx text,  -- ref ecm_employee
    asc_create_date  timestamp,
    asc_title        text,
    asc_note         text
);
create index on esv_store_as_consult (asc_as_idx);
comment on table esv_store_as_consult is 'Consultation notes of an A/S request; written by the maker''s service tools';

create table esv_as_large (
    asl_idx text,
    asl_nm  text,
    asl_seq integer,
    primary key (asl_idx)
);
comment on table esv_as_large is 'Large classes of A/S questions; entered by the maker';

create table esv_as_middle (
    asm_idx     text,
    asm_asl_idx text,  -- ref esv_as_large
    asm_nm      text,
    asm_seq     integer,
    primary key (asm_idx)
);
create index on esv_as_middle (asm_asl_idx);
comment on table esv_as_middle is 'Question items of A/S requests; entered by the maker';

create table esv_claim_manager (
    claim_idx       text,  -- request key
    fsv_code_idx    text,  -- registered by: franchise, store or maker key
    fsv_gubun       text,  -- 'F' franchise, 'S' store, 'V' maker
    user_idx        text,  -- us_idx or employee_idx
    sub_title_count integer default 0,  -- number of comments
    claim_state     text,  -- ref local_option_list type CLAIM_TYPE
    job_state       text,  -- ref local_option_list type STATE_TYPE
    title_text      text,
    fsv_to_code_idx text,  -- addressed to: franchise, store or maker key
    fsv_to_gubun    text,  -- 'F' franchise, 'S' store, 'V' maker
    register_date   timestamp,
    update_date     timestamp,
    primary key (claim_idx)
);
create index on esv_claim_manager (fsv_code_idx, fsv_gubun);
create index on esv_claim_manager (fsv_to_code_idx, fsv_to_gubun);
comment on table esv_claim_manager is 'Work requests of franchises to the maker';

create table esv_claim_list (
    claimlist_idx    text,  -- comment key
    claim_idx        text,  -- ref esv_claim_manager
    fsv_code_idx     text,  -- registered by: franchise, store or maker key
    fsv_gubun        text,  -- 'F' franchise, 'S' store, 'V' maker
    user_idx         text,  -- us_idx or employee_idx
    claimlist_state  text,  -- ref local_option_list type STATE_TYPE
    title_text       text,
    note_text        text,
    add_filename     text,  -- attachment, name shown
    add_fullfilename text,  -- attachment, name on the file server
    register_date    timestamp,
    update_date      timestamp,
    primary key (claimlist_idx)
);
create index on esv_claim_list (claim_idx);
comment on table esv_claim_list is 'Comments on work requests';

create table esv_claim_manager_temp (
    group_idx text,  -- key of one use of the screen
    claim_idx text,  -- ref esv_claim_manager
    from_name text,
    to_name   text,
    user_name text
);
create index on esv_claim_manager_temp (group_idx, claim_idx);
comment on table esv_claim_manager_temp is 'Work table: requests listed on one open screen, with display names';

create table esv_cust_smart_phone_info (
    sms_franchise_idx text,
    sms_fran_or_store text,  -- '2' store rows
    sms_send_yn       text,
    sms_message       text
);
create index on esv_cust_smart_phone_info (sms_franchise_idx, sms_fran_or_store);
comment on table esv_cust_smart_phone_info is 'Smartphone notices to be sent by the maker''s service';
